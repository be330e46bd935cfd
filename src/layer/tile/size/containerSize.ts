/** Keeps the canvas the size of its place on the page, and brings positions of the document into view. */

import { CSections } from '../../../canvas/CSections';
import type { ScrollSection } from '../../../canvas/sections/scrolling/ScrollSection';
import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { twipsToCore } from '../../../geometry/units';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const containerSize = {
	/** Width and height of the document's place on the page, in CSS pixels. */
	_getDocumentContainerSize(this: CanvasTileLayer): [width: number, height: number] {
		const box = document.getElementById('document-container')?.getBoundingClientRect();
		return [box?.width ?? 0, box?.height ?? 0];
	},

	/** Runs on every "resize" of `app.events`, through the active layout. */
	_syncTileContainerSize(this: CanvasTileLayer): void {
		if (!this._container) return;
		const layout = app.activeDocument.activeLayout;
		const before = layout.frameSize;
		app.sectionContainer.onResize(...this._getDocumentContainerSize());
		const after = layout.frameSize;
		this._fitWidthZoom();
		if (after.pX > before.pX || after.pY > before.pY) {
			app.sectionContainer.requestReDraw();
			this._map.fire('sizeincreased');
		}
		// The on-screen keyboard has opened, perhaps over the very line that it is to write.
		const isCovered = after.pY < before.pY && !window.mode.isDesktop() && this._map.canAcceptKeyboardInput();
		if (isCovered && !this.isPickingFormulaReference()) {
			layout.refreshVisibleAreaRectangle();
			this._onUpdateCursor();
		}
	},

	/**
	 * Scrolls so that the position is in sight. An axis on which it is already stays; on the other one the
	 * position comes to the middle.
	 */
	scrollToPos(this: CanvasTileLayer, position: SimplePoint): void {
		const layout = app.activeDocument.activeLayout;
		const { viewedRectangle, frameSize } = layout;
		const [coveredX, coveredY] = layout.coveredBefore(position);
		const { visible, rectangle } = app.file.textCursor;
		const margin = visible ? rectangle.height : 0;
		const seenX = app.isXVisibleInTheDisplayedArea(position.x);
		const seenY =
			app.isYVisibleInTheDisplayedArea(position.y + margin) &&
			app.isYVisibleInTheDisplayedArea(position.y - margin);
		if (seenX && seenY) return;
		// What lies half a frame before it in the text may be on another page, elsewhere.
		if (layout.isPennarLayout() && layout.hasSeveralPanes()) {
			if (!isPointerBusy()) layout.bringIntoSight(position, twipsToCore(margin));
			return;
		}
		scrollUnlessClicking({
			x: seenX ? viewedRectangle.pX1 : centred(position.pX, frameSize.pX + coveredX),
			y: seenY ? viewedRectangle.pY1 : centred(position.pY, frameSize.pY + coveredY),
		});
	},

	/** Scrolls no further than it takes to have all in sight from one position to the other. */
	scrollUntilWhole(this: CanvasTileLayer, start: SimplePoint, end: SimplePoint): void {
		const layout = app.activeDocument.activeLayout;
		if (layout.type === 'ViewLayoutMultiPage') return;
		const { viewedRectangle, frameSize } = layout;
		const [coveredX, coveredY] = layout.coveredBefore(start);
		const { pX1, pY1 } = viewedRectangle;
		scrollUnlessClicking({
			x: app.isXOrdinateInFrozenPane(start.pX)
				? pX1
				: nearest(pX1, frameSize.pX, start.pX - coveredX, end.pX),
			y: app.isYOrdinateInFrozenPane(start.pY)
				? pY1
				: nearest(pY1, frameSize.pY, start.pY - coveredY, end.pY),
		});
	},

	/** Asks the server to jump to a named place of the document. */
	goToTarget(this: CanvasTileLayer, target: string): void {
		this._map.sendVyxCommand('.vyx:OpenHyperlink', {
			Name: { type: 'string', value: 'URL' },
			URL: { type: 'string', value: `#${target}` },
		});
	},
};

/** The view has to stay under a pointer that drags or may click again. */
function isPointerBusy(): boolean {
	return (
		app.activeDocument.mouseControl.clickTimer !== undefined || app.sectionContainer.isDraggingSomething()
	);
}

/** The second click of a double click has to find the same text under the pointer. */
function scrollUnlessClicking(place: { x: number; y: number }): void {
	const scroll = app.sectionContainer.getSectionWithName(CSections.Scroll.name) as ScrollSection;
	if (app.activeDocument.mouseControl.clickTimer !== undefined) scroll.pendingScrollEvent = place;
	else scroll.onScrollTo(place);
}

/** Where a frame begins that has moved just far enough to hold all between two positions. */
function nearest(begin: number, frame: number, from: number, to: number): number {
	return Math.min(from, Math.max(begin, to - frame));
}

/** Where a frame begins that has the position in its middle; never before the document. Covered parts count twice. */
function centred(position: number, frame: number): number {
	return Math.max(Math.round(position - frame / 2), 0);
}
