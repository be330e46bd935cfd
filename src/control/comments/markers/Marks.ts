/** What comments are about is marked in the document: words have their author's colour, cells a corner. */

import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { Quad } from '../../../geometry/SimpleRectangle';
import { coreToTwips, twipsToCore } from '../../../geometry/units';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type Place, Places } from './Places';

const OPACITY = 0.25;
/** Core pixels: what is narrower could hardly be seen. */
const LEAST_WIDTH = 3;

export class Marks {
	/** Of these cards, and made anew when there are others. */
	private known?: { cards: readonly Comment[]; inOrder: Places };

	constructor(private readonly list: CommentSection) {}

	/** Where the comments are that the server has: a new one may still move. */
	get places(): Places {
		const { commentList: cards } = this.list;
		if (this.known?.cards !== cards) {
			const places = cards.flatMap((card): Place[] => {
				const { cellRange, rectangles } = card.data;
				if (card.isLocal || !this.list.isOnShownSheet(card.data)) return [];
				const areas = cellRange ? [cellsFrom(cellRange)] : rectangles;
				return areas.map((area) => ({ card, area }));
			});
			this.known = { cards, inOrder: new Places(places) };
		}
		return this.known.inOrder;
	}

	draw(): void {
		const { context, map } = this.list;
		const isSheet = map._docLayer.isTavlo();
		if (!isSheet && !map.isText()) return;
		for (const pane of app.activeDocument.activeLayout.getPanes()) {
			context.save();
			context.resetTransform();
			context.beginPath();
			const [x, y, width, height] = pane.area.toRectangle();
			const left = app.sectionContainer.mirrorOnRTLSheet(x + pane.origin[0], width);
			context.rect(left, y + pane.origin[1], width, height);
			context.clip();
			if (isSheet) this.drawCorners(pane);
			else this.drawWords(pane);
			context.restore();
		}
	}

	private drawWords({ area: { min, max }, origin }: Pane): void {
		const { list } = this;
		const { context, openCard } = list;
		context.globalAlpha = OPACITY;
		const draw = ({ card, area }: Place) => {
			// What was changed looks different already.
			if (card.data.trackchange || !list.isCardShown(card)) return;
			// Answers are about the same words, which would be the darker the more there are.
			const root = list.threads.rootOf(card);
			if (root !== card && list.isCardShown(root)) return;
			const [x, y, width, height] = area.map(twipsToCore);
			context.fillStyle = card.authorColor();
			context.fillRect(x + origin[0], y + origin[1], Math.max(width, LEAST_WIDTH), height);
		};
		for (const place of this.places.between(coreToTwips(min.y), coreToTwips(max.y))) draw(place);
		if (openCard?.isLocal) for (const area of openCard.data.rectangles) draw({ card: openCard, area });
	}

	private drawCorners({ area: { min, max }, origin }: Pane): void {
		const { sheetGeometry: geometry } = this.list.map._docLayer;
		if (!geometry) return;
		const [first, last] = [min, max].map(({ x, y }) =>
			geometry.getCellFromPos({ x: coreToTwips(x), y: coreToTwips(y) }, 'tiletwips'),
		);
		this.list.context.fillStyle = themeColor('--color-tavlo-comment');
		for (const { card, area } of this.places.between(first.y, last.y + 1)) {
			const [column, row, columns, rows] = area;
			if (column > last.x || column + columns <= first.x || !this.list.isCardShown(card)) continue;
			const end = { x: column + columns - 1, y: row + rows - 1 };
			const cells = geometry.getCellsArea({ x: column, y: row }, end, 'tiletwips');
			const [x, y, width, height] = cells.map(twipsToCore);
			if (width && height) this.drawCorner([x + origin[0], y + origin[1], width, height], card.data.threaded);
		}
	}

	/** At the end of the cell's first line: a triangle, or a speech bubble where people talk to each other. */
	private drawCorner([left, top, width]: Quad, isThreaded: boolean): void {
		const { context } = this.list;
		// Larger ones would hide the last digit of a number.
		const size = (1 + this.list.map.getZoom() / 2) * app.dpiScale;
		const isMirrored = this.list.isTavloRTL();
		const end = app.sectionContainer.mirrorOnRTLSheet(left, width) + (isMirrored ? 1 : width - 1);
		const shape = isThreaded ? BUBBLE : TRIANGLE;
		context.beginPath();
		for (const [inward, down] of shape) {
			context.lineTo(end + (isMirrored ? inward : -inward) * size, top + down * size);
		}
		context.fill();
	}
}

/** Points by how far they lie inward and down from the cell's corner, in parts of the mark's size. */
const TRIANGLE = [
	[0, 0],
	[1, 0],
	[0, 1],
];
const BUBBLE = [
	[0, 0],
	[1, 0],
	[1, 1.1],
	[0.5, 0.7],
	[0, 0.7],
];

/** From the first and the last cell. */
function cellsFrom([column, row, lastColumn, lastRow]: Quad): Quad {
	return [column, row, lastColumn - column + 1, lastRow - row + 1];
}
