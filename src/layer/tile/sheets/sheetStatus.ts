/**
 * What the server's status says of the sheets: which there are, which one this view shows, and how large it is.
 * After a drop of the connection, the view goes back to the sheet and the cell that it was at.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { setClientPart } from '../../../protocol/parts';
import { type DocumentStatus, type SheetPart, status as statusForm } from '../../../protocol/session';
import type { TavloTileLayer } from './TavloTileLayer';

export const sheetStatus = {
	_takeStatus(this: TavloTileLayer, status: DocumentStatus, textMsg: string): void {
		const { _lastStatusJSON: before, _selectedPart: shown } = this;
		const isAnew = app.socket._reconnecting && (!status.reattached || app.socket._isServerNew);
		if (before) {
			this._followSheets(sheetsIn(before), isAnew ? sheetsFoundAgain(before, status) : sheetsIn(status));
		}
		this._documentInfo = textMsg.slice(textMsg.indexOf(':') + 2);
		this._lastStatusJSON = status;
		this._parts = status.partscount;
		app.tavlo.partIds = Array.from(status.parts ?? [], (_, index) => this._sheetId(index));
		this._viewId ??= status.viewid;
		const isFirst = textMsg.startsWith(statusForm.prefix);
		const isOwn = isFirst || status.viewid === this._viewId;
		if (isOwn) {
			this._viewId = status.viewid;
			app.activeDocument.setActiveViewID(status.viewid);
			this._serverPart = status.selectedpart;
		}
		if (isFirst) this.requestSheetGeometryData();
		const ofServer = Math.max(0, this.getIndexFromPart(status.selectedpart));
		const part = (isOwn ? this._sheetAfterDrop(status) : undefined) ?? this._sheetChosen(shown) ?? ofServer;

		const areOthers = JSON.stringify(status.parts) !== JSON.stringify(before?.parts);
		if (before && part !== this._selectedPart) this._map.setPart(part, true);
		else if (part !== shown || areOthers) {
			this._selectedPart = part;
			if (part !== shown) this._onShownPartChanged();
			this._map._tellParts();
		}
		if (isOwn && part === ofServer) this._takeSize(new SimplePoint(status.width, status.height));
		this._map.fire('statusupdated');
		if (!this._gotFirstCellCursor) this.requestCellCursor();
	},

	/** Whatever others have done to the order of the sheets, this view stays with its own. One that is gone has no index. */
	_followSheets(this: TavloTileLayer, before: string[], now: string[]): void {
		const order = [...before];
		for (const sheet of before) {
			if (now.includes(sheet)) continue;
			this._sheetSwitch.updateOnSheetDeleted(order.indexOf(sheet));
			order.splice(order.indexOf(sheet), 1);
		}
		for (const [index, sheet] of now.entries()) {
			if (order[index] === sheet) continue;
			const from = order.indexOf(sheet);
			if (from < 0) this._sheetSwitch.updateOnSheetInsertion(index);
			else {
				this._sheetSwitch.updateOnSheetMoved(from, index);
				order.splice(from, 1);
			}
			order.splice(index, 0, sheet);
		}
		const places = before.map((sheet) => now.indexOf(sheet));
		this._commentSection()?.followSheets(places);
		const partOf = (index: number) => (index < 0 ? undefined : this.getPartFromIndex(index));
		const moved = [...places.entries()].filter(([index, place]) => index !== place);
		RenderManager.moveParts(new Map(moved.map(([index, place]) => [partOf(index)!, partOf(place)])));

		const { cellCursor } = app.tavlo;
		this._selectedPart = places[this._selectedPart] ?? -1;
		cellCursor.sheet = places[cellCursor.sheet] ?? -1;
		if (this._selectedPart >= 0) this.sheetGeometry?.setPart(this._selectedPart);
		// What the server answers then is its own choice.
		else this._pendingPartPicks = [];
	},

	/** The user has chosen a sheet of which the server hasn't heard yet, or not where it stands now. */
	_sheetChosen(this: TavloTileLayer, before: number): number | undefined {
		if (!this._pendingPartPicks.length) return undefined;
		const sheet = this.getPartFromIndex(this._selectedPart);
		if (app.socket._reconnecting) {
			// The answer may have gone with the line. This brings another.
			this._pendingPartPicks = this._pendingPartPicks.filter((pick) => pick !== sheet);
			this._requestPart(sheet);
		} else if (this._selectedPart !== before) this._requestPart(sheet);
		return this._selectedPart;
	},

	/** Another sheet is shown, ahead of the server, which says next where the cell cursor stands on it. */
	_onSheetShown(this: TavloTileLayer): void {
		app.tavlo.updateActiveSheetView(this._selectedPart);
		app.sectionContainer.followSheetDirection();
		this._updateReferenceMarks();
		if (app.tavlo.cellCursor.sheet === this._selectedPart) return;
		this.hideCellCursor();
		this._recallGeometry();
		this._sheetSwitch.restoreOnSwitch();
	},

	/** "setpart:" has named the sheet. */
	_onSheetConfirmed(this: TavloTileLayer, part: number): void {
		if (!this._pendingPartPicks.length) this._sheetSwitch.gotSetPart(part);
		if (!app.tavlo.cellCursor.visible) this.requestCellCursor();
	},

	// After a drop of the connection

	/** The sheet that this view goes on with; none where the server knows best. */
	_sheetAfterDrop(this: TavloTileLayer, status: DocumentStatus): number | undefined {
		if (!app.socket._reconnecting || status.reattached) return undefined;
		this._pendingPartPicks = [];
		this._geometryReports.clear();
		if (this._selectedPart < 0) {
			this.hideCellCursor();
			this.requestCellCursor();
			return undefined;
		}
		const part = this.getPartFromIndex(this._selectedPart);
		if (part === status.selectedpart) this._sheetSwitch.gotSetPart(this._selectedPart);
		else app.socket.sendMessage(setClientPart.write({ part }));
		return this._selectedPart;
	},

	/**
	 * The new view of the server stands in the first cell. What was half written into a cell is gone; letters that
	 * were to follow it would take the place of what the cell has now.
	 */
	_returnToCell(this: TavloTileLayer, cellAtReturn?: Point): boolean {
		if (app.file.textCursor.visible) {
			this._onCursorVisibleMsg(false);
			app.socket.outbox.forgetUnsent();
			app.socket._warnOfMissingInput();
		}
		if (!app.tavlo.cellCursor.visible) return false;
		const cell = cellAtReturn ?? this._cursorCell();
		this._sendCells(cell, cell);
		return true;
	},
};

/** What each is known by, in their order. */
function sheetsIn({ parts = [] }: DocumentStatus): string[] {
	return (parts as SheetPart[]).map(idOf);
}

/**
 * A server that has opened the document anew gives the sheets new hashes, and one may get that of another: what people
 * write next must not land there. So names tell first which sheet is which.
 */
function sheetsFoundAgain({ parts: before = [] }: DocumentStatus, { parts = [] }: DocumentStatus): string[] {
	const now = parts as SheetPart[];
	const [known, renamed] = [new Map<string, string>(), new Set<string>()];
	for (const sheet of before as SheetPart[]) {
		const isThere = now.some(({ name }) => name === sheet.name);
		if (isThere) known.set(sheet.name, idOf(sheet));
		else renamed.add(idOf(sheet));
	}
	return now.map((sheet) => {
		const id = idOf(sheet);
		return known.get(sheet.name) ?? (renamed.has(id) ? id : `new ${id}`);
	});
}

function idOf({ hash, name }: SheetPart): string {
	return hash ?? name;
}
