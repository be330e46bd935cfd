/**
 * The pages that cards stand beside, in each way to show a document. All lengths are CSS pixels; heights count from the
 * top of all that can be scrolled through.
 */

import type { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import type { ViewLayoutMultiPage } from '../../../app/view/ViewLayoutMultiPage';
import { app } from '../../../core/app';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { twipsToCss } from '../../../geometry/units';
import type { RawRectangle } from '../../../protocol/rectangles';
import type { Comment } from '../Comment';
import { anchorOf } from '../records/CommentData';

export interface Span {
	top: number;
	bottom: number;
}

const viewLayout = () => app.activeDocument.activeLayout;
const isStack = () => viewLayout().type === 'ViewLayoutFileBased';

/** In twips. Pages beside each other share one column. */
function pagesBelowEachOther(): readonly RawRectangle[] {
	if (isStack())
		return (viewLayout() as ViewLayoutFileBased).documentRectangles.map((page) => page.toArray());
	return viewLayout().type === 'ViewLayoutPennar' ? app.file.pennar.pageRectangleList : [];
}

/** Where all that can be scrolled through begins on the canvas. */
export function viewCorner(): Pair {
	const { scrollProperties, documentAnchorPosition } = viewLayout();
	const [besideX, besideY] = viewLayout().getCenteringOffset();
	const [frameX, frameY] = documentAnchorPosition;
	const x = frameX + besideX - Math.round(scrollProperties.viewX);
	const y = frameY + besideY - Math.round(scrollProperties.viewY);
	return [x / app.dpiScale, y / app.dpiScale];
}

/** The index of the page that a comment lies on. */
export function pageOf({ data }: Comment): number {
	if (isStack()) return app.slidra.getIndexFromPart(data.part ?? '');
	const pages = pagesBelowEachOther();
	const [, top] = anchorOf(data);
	let [first, last] = [0, pages.length - 1];
	while (first < last) {
		const middle = (first + last + 1) >> 1;
		if (pages[middle][1] <= top) first = middle;
		else last = middle - 1;
	}
	return first;
}

/** Between which heights cards may stand beside a page. */
export function spanOfPage(index: number): Span {
	const page = pagesBelowEachOther()[index];
	if (page) return { top: twipsToCss(page[1]), bottom: twipsToCss(page[1] + page[3]) };
	// Also above and below a slide, as far as there is room.
	const { frameSize, viewSize } = viewLayout();
	const above = viewLayout().getCenteringOffset()[1] / app.dpiScale;
	return { top: -above, bottom: Math.max(frameSize.cY - above, viewSize.cY) };
}

/** The height of what a comment is about. */
export function anchorHeight(card: Comment): number {
	const [left, top] = anchorOf(card.data);
	if (isStack()) return twipsToCss((pagesBelowEachOther()[pageOf(card)]?.[1] ?? 0) + top);
	return new SimplePoint(left, top).vY / app.dpiScale - viewCorner()[1];
}

/** The free room on the side of the cards, and where the pages end on the canvas. */
export function besidePages(): { room: number; end: number } {
	const layout = viewLayout();
	const width = layout.frameSize.cX;
	const frameEnd = layout.documentAnchorPosition[0] / app.dpiScale + width;
	const { fileSize } = app.activeDocument;
	if (layout.type === 'ViewLayoutMultiPage') {
		const room = (layout as ViewLayoutMultiPage).getTotalSideSpace() / 2 / app.dpiScale;
		return { room, end: frameEnd - room };
	}
	const end = new SimplePoint(fileSize.x, 0).vX / app.dpiScale;
	// A text moves aside for them.
	return { room: layout.type === 'ViewLayoutPennar' ? width - fileSize.cX : frameEnd - end, end };
}
