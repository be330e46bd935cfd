/**
 * Who only reads scrolls through all slides, one below the other. The one that takes most of the window is the
 * selected part. Who edits sees one slide at a time.
 */

import { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import { ViewLayoutSlidra } from '../../../app/view/ViewLayoutSlidra';
import { app, type Permission } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { SlidraTileLayer } from './SlidraTileLayer';

export const fileBasedView = {
	_switchToFileBasedView(this: SlidraTileLayer): void {
		this._switchView(true);
	},

	_switchToPartBasedView(this: SlidraTileLayer): void {
		this._switchView(false);
	},

	_switchView(this: SlidraTileLayer, stacked: boolean): void {
		app.file.fileBasedView = stacked;
		app.activeDocument.swapLayout(stacked ? new ViewLayoutFileBased() : new ViewLayoutSlidra());
		this._layOutParts();
		this._scrollToSelectedPart();
		this._updateScrollLimits();
		// They stand elsewhere.
		this._refreshAnnotationsForLayout();
	},

	/** The size of the document is that of the slide in view, or that of them all. */
	_layOutParts(this: SlidraTileLayer): void {
		const { activeDocument } = app;
		const { activeLayout } = activeDocument;
		if (activeLayout instanceof ViewLayoutFileBased) {
			activeDocument.fileSize = activeLayout.reset();
			return;
		}
		activeDocument.fileSize = new SimplePoint(this._partWidthTwips, this._partHeightTwips);
		activeLayout.viewSize = activeDocument.fileSize.clone();
		activeLayout.refreshVisibleAreaRectangle();
	},

	_scrollToSelectedPart(this: SlidraTileLayer): void {
		const { activeLayout } = app.activeDocument;
		if (activeLayout instanceof ViewLayoutFileBased) activeLayout.scrollToPart(this._selectedPart);
	},

	/** On phones and tablets somebody reads until they want to edit. */
	onUpdatePermission(this: SlidraTileLayer, permission: Permission): void {
		if (app.file.readOnly || window.mode.isDesktop()) return;
		const reads = permission !== 'edit';
		if (reads !== app.file.fileBasedView) this._switchView(reads);
	},

	/** The user has scrolled the stack: the most visible part is the selected one, and the view stays where it is. */
	_checkSelectedPart(this: SlidraTileLayer): void {
		const part = this._getMostVisiblePart();
		if (part === this._selectedPart) return;
		this._requestPart(this.getPartFromIndex(part));
		this._showPart(part);
		const { _parts: parts, _docType: docType } = this;
		this._map.fire('setpart', { selectedPart: part, parts, docType });
		this._preview._scrollToPart();
		this._preview._updateMarks();
	},

	_getMostVisiblePart(this: SlidraTileLayer): number {
		let most = this._selectedPart;
		let largest = 0;
		for (const { part, area } of app.activeDocument.activeLayout.getPanes()) {
			const { x, y } = area.getSize();
			const index = this.getIndexFromPart(part);
			if (x * y < largest || (x * y === largest && index !== this._selectedPart)) continue;
			most = index;
			largest = x * y;
		}
		return most;
	},
};
