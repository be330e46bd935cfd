/**
 * Scrolls so that the selected objects can be seen, with room for their handles. What was pressed is in sight already;
 * this is for what keys and commands select. All lengths are twips.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { TextSelections } from '../../layer/TextSelections';
import type { GraphicSelection } from '../GraphicSelection';
import { HandleLook } from '../handles/HandleLook';
import { boxOfAll } from '../objects/boxes';

/** How far from its edge a view may show something that is longer than itself, before it goes on. */
const BORDER = 0.15;

export const bringingIntoSight = {
	/** False where the client has none of them. */
	showTheObjects(this: GraphicSelection, objectIds: readonly number[]): boolean {
		const box = boxOfAll(objectIds);
		if (!box) return false;
		const room = 1.5 * HandleLook.widthOf('framing') * app.pixelsToTwips;
		const { minX, minY, width, height } = box.expand(room, room);
		this.scrollRectangleIntoView(new SimpleRectangle(minX, minY, width, height));
		return true;
	},

	scrollPointIntoView(this: GraphicSelection, { x, y }: { x: number; y: number }): void {
		const size = HandleLook.widthOf('framing') * app.pixelsToTwips;
		this.scrollRectangleIntoView(new SimpleRectangle(x - 1.5 * size, y - 1.5 * size, 3 * size, 3 * size));
	},

	scrollRectangleIntoView(this: GraphicSelection, { x1, y1, width, height }: SimpleRectangle): void {
		const { activeLayout } = app.activeDocument;
		const viewed = activeLayout.viewedRectangle;
		if (viewed.containsRectangle([x1, y1, width, height])) return;
		const x = scrolledStart(viewed.x1, viewed.width, x1, width) - viewed.x1;
		const y = scrolledStart(viewed.y1, viewed.height, y1, height) - viewed.y1;
		activeLayout.scroll(Math.round(x * app.twipsToPixels), Math.round(y * app.twipsToPixels));
	},

	/** The server has told of another selection, or again of the same. */
	scrollToReport(this: GraphicSelection, hasChanged: boolean): void {
		const { rectangle } = this;
		const { map } = app;
		if (!rectangle || TextSelections.getEndRectangle() || followsOthers()) return;
		if (RenderManager.drawsFromObjects()) {
			if (hasChanged && !this.showTheObjects(this.selectedObjectIDs)) this.scrollRectangleIntoView(rectangle);
		} else if (hasChanged && !map._docLayer.isPennar() && !map.tavloInputBarHasFocus()) {
			this.scrollRectangleIntoView(rectangle);
		}
	},
};

const followsOthers = () => !app.isFollowingOff() && app.getFollowedViewId() !== app.map._docLayer._viewId;

/** Where a view begins that shows a stretch, having gone there by whole steps: so some room is left behind it. */
export function scrolledStart(viewStart: number, viewLength: number, start: number, length: number): number {
	if (viewLength < length) {
		const border = Math.round(viewLength * BORDER);
		const half = Math.round(viewLength / 2);
		if (viewStart + border > start + length) return viewStart - half;
		return viewStart + viewLength - border < start ? viewStart + half : viewStart;
	}
	const step = Math.min(viewLength - length, length);
	if (step <= 0) return viewStart;
	let scrolled = viewStart;
	const beyondEnd = start + length - scrolled - viewLength;
	if (beyondEnd > 0) scrolled += (Math.floor(beyondEnd / step) + 1) * step;
	const beforeStart = scrolled - start;
	if (beforeStart > 0) scrolled -= (Math.floor(beforeStart / step) + 1) * step;
	return scrolled;
}
