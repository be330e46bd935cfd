/**
 * What the server's status says of the sheets: which there are, which one this view shows, and how large it is.
 * After a drop of the connection, the view goes back to the sheet and the cell that it was at.
 */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { setClientPart } from '../../../protocol/parts';
import { type DocumentStatus, type SheetPart, status as statusForm } from '../../../protocol/session';
import type { TavloTileLayer } from './TavloTileLayer';

export const sheetStatus = {
	_takeStatus(this: TavloTileLayer, status: DocumentStatus, textMsg: string): void {
		const { _lastStatusJSON: before, _selectedPart: shown } = this;
		this._documentInfo = textMsg.slice(textMsg.indexOf(':') + 2);
		this._lastStatusJSON = status;
		this._parts = status.partscount;
		this._viewId ??= status.viewid;
		if (textMsg.startsWith(statusForm.prefix) || status.viewid === this._viewId) {
			this._viewId = status.viewid;
			app.activeDocument.setActiveViewID(status.viewid);
			if (textMsg.startsWith(statusForm.prefix)) this.requestSheetGeometryData();
			const ofServer = Math.max(0, this.getIndexFromPart(status.selectedpart));
			this._selectedPart = this._sheetAfterDrop(status, before) ?? this._sheetChosen(status) ?? ofServer;
			if (this._selectedPart === ofServer) this._takeSize(new SimplePoint(status.width, status.height));
		}

		const { _selectedPart: selectedPart, _parts: parts, _docType: docType } = this;
		const { cellCursor } = app.tavlo;
		// Others may have put sheets in before it.
		if (cellCursor.sheet === shown && isSame(sheetAt(before, shown), sheetAt(status, selectedPart))) {
			cellCursor.sheet = selectedPart;
		}
		if (selectedPart !== shown || JSON.stringify(status.parts) !== JSON.stringify(before?.parts)) {
			this._map.fire('updateparts', { selectedPart, parts, docType });
		}
		this._map.fire('statusupdated');
		if (!this._gotFirstCellCursor) this.requestCellCursor();
	},

	/** The user has chosen another sheet, of which the server hasn't heard yet. */
	_sheetChosen(this: TavloTileLayer, { partscount }: DocumentStatus): number | undefined {
		const isAhead = this._pendingPartPicks.length > 0 && this._selectedPart < partscount;
		return isAhead ? this._selectedPart : undefined;
	},

	/** Another sheet is shown, ahead of the server, which says next where the cell cursor stands on it. */
	_onSheetShown(this: TavloTileLayer): void {
		app.tavlo.updateActiveSheetView(this._selectedPart);
		this._updateReferenceMarks();
		if (app.tavlo.cellCursor.sheet === this._selectedPart) return;
		this.hideCellCursor();
		this._recallGeometry();
	},

	/** "setpart:" has named the sheet. */
	_onSheetConfirmed(this: TavloTileLayer, part: number): void {
		this._sheetSwitch.gotSetPart(part);
		if (!app.tavlo.cellCursor.visible) this.requestCellCursor();
	},

	// After a drop of the connection

	/** The sheet that this view goes on with; none where the server knows best. */
	_sheetAfterDrop(this: TavloTileLayer, status: DocumentStatus, before?: DocumentStatus): number | undefined {
		if (!app.socket._reconnecting || !before) return undefined;
		if (status.reattached) return undefined;
		this._pendingPartPicks = [];
		const shown = sheetAt(before, this._selectedPart);
		const place = (status.parts as SheetPart[] | undefined)?.findIndex((sheet) => isSame(shown, sheet)) ?? -1;
		if (place < 0) {
			this.hideCellCursor();
			this.requestCellCursor();
			return undefined;
		}
		const part = this.getPartFromIndex(place);
		if (part !== status.selectedpart) app.socket.sendMessage(setClientPart.write({ part }));
		return place;
	},

	/** The new view of the server stands in the first cell. What was half written into a cell is gone. */
	_returnToCell(this: TavloTileLayer): boolean {
		if (app.file.textCursor.visible) {
			this._onCursorVisibleMsg(false);
			app.socket._warnOfMissingInput();
		}
		if (!app.tavlo.cellCursor.visible) return false;
		const cell = this._cursorCell();
		this._sendCells(cell, cell);
		return true;
	},
};

function sheetAt(status: DocumentStatus | undefined, index: number): SheetPart | undefined {
	return status?.parts?.[index] as SheetPart | undefined;
}

function isSame(a: SheetPart | undefined, b: SheetPart | undefined): boolean {
	return !!a && !!b && (a.hash ? a.hash === b.hash : a.name === b.name);
}
