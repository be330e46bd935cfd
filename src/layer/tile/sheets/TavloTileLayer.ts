/** The document layer of spreadsheets: the sheet that is shown, its size, and the cell cursor on it. */

import { ViewLayoutTavlo } from '../../../app/view/ViewLayoutTavlo';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { DocumentView } from '../../../map/DocumentView';
import { cellCursorCommand, readCell } from '../../../protocol/cells';
import type { CommandValues } from '../../../protocol/commands';
import { commandValuesRequest } from '../../../protocol/input';
import { type DocumentStatus, status as statusForm } from '../../../protocol/session';
import { CanvasTileLayer } from '../CanvasTileLayer';
import type { CellCursorSection } from './CellCursorSection';
import { cellCursor } from './cellCursor';

const topics = joinTopics(cellCursor);
type Topics = typeof topics;

export interface TavloTileLayer extends Topics {}

export class TavloTileLayer extends CanvasTileLayer {
	static {
		addTopics(TavloTileLayer, topics);
	}

	/** Made when the layer is added. */
	_cellCursorSection!: CellCursorSection;
	/** No visible area is sent before. */
	_gotFirstCellCursor = false;

	override beforeAdd(map: DocumentView): void {
		map.uiManager.initializeSpecializedUI('spreadsheet');
	}

	override onAdd(map: DocumentView): void {
		super.onAdd(map);
		this._addCellCursor();
	}

	override _createLayout(): ViewLayoutTavlo {
		return new ViewLayoutTavlo();
	}

	override isTavloRTL(): boolean {
		return app.tavlo.isRTL();
	}

	override _onStatusMsg(status: DocumentStatus, textMsg: string): void {
		const isOwn = textMsg.startsWith(statusForm.prefix) || status.viewid === this._viewId;
		this._documentInfo = textMsg.slice(textMsg.indexOf(':') + 2);
		this._lastStatusJSON = status;
		this._parts = status.partscount;
		if (isOwn) {
			this._viewId = status.viewid;
			app.activeDocument.setActiveViewID(status.viewid);
			this._selectedPart = Math.max(0, this.getIndexFromPart(status.selectedpart));
		}
		const { activeLayout } = app.activeDocument;
		app.activeDocument.fileSize = new SimplePoint(status.width, status.height);
		activeLayout.viewSize = new SimplePoint(status.width, status.height);
		activeLayout.refreshVisibleAreaRectangle();
		app.layoutingService.appendLayoutingTask(() => app.activeDocument.activeLayout.rebuildSingleWindowView());

		const { _selectedPart: selectedPart, _parts: parts, _docType: docType } = this;
		this._map.fire('updateparts', { selectedPart, parts, docType });
		this._map.fire('statusupdated');
		// The server reports the cell cursor only when it moves.
		if (isOwn) this._askForCellCursor();
	}

	override _onCommandValuesMsg(values: CommandValues): void {
		if (values.commandName === cellCursorCommand.name)
			this.setCellCursor(readCell(String(values.commandValues)));
		else super._onCommandValuesMsg(values);
	}

	/** "setpart:" */
	override _onSetPartMsg(part: string): void {
		const index = this.getIndexFromPart(part);
		if (index >= 0 && index !== this._selectedPart) this._map.setPart(index, true);
		const { _selectedPart: selectedPart, _parts: parts, _docType: docType } = this;
		this._map.fire('setpart', { selectedPart, parts, docType });
	}

	_askForCellCursor(): void {
		const size = app.tile.size;
		const command = cellCursorCommand.write(size.pX, [size.x, size.y]);
		app.socket.sendMessage(commandValuesRequest.write({ command }));
	}
}

/** For `onDemand`. */
export { TavloTileLayer as DocumentLayer };
