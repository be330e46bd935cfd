/** What follows when the view shows another part of the document: another sheet or slide, or another mode of it. */

import { app } from '../../../core/app';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const shownPart = {
	/** The server has been asked for it, or has chosen it by itself. */
	_showPart(this: CanvasTileLayer, index: number, _external = false): void {
		this._clearSelections();
		this._selectedPart = index;
		this._onShownPartChanged();
	},

	_onShownPartChanged(this: CanvasTileLayer): void {
		app.activeDocument.activeLayout.updateViewData();
		this._updateOtherViewMarks();
		app.sectionContainer.requestReDraw();
	},

	/** Tells those who show parts that they have other sizes: all of them, or only the one in view. */
	_updateScrollLimits(this: CanvasTileLayer, allPages = true): void {
		const { x, y } = app.activeDocument.fileSize;
		if (x && y) this._map.fire(allPages ? 'scrolllimits' : 'scrolllimit');
	},
};
