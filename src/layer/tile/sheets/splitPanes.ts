/**
 * The columns and rows of a sheet that stay in place. The server keeps for each sheet which they are, the same for
 * everybody. How much room they take in this window is the matter of `_splitPanesContext`.
 */

import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import type { CommandStatus } from '../../../map/handler/StateChanges';
import { type Cell, freezeColumnsCommand, freezeRowsCommand } from '../../../protocol/cells';
import type { TavloTileLayer } from './TavloTileLayer';

export const splitPanes = {
	/** The server says how many stay in place on the sheet that it has described last. */
	_onFrozenCells(this: TavloTileLayer, axis: 'x' | 'y', { value, isEnabled }: CommandStatus): void {
		if (!isEnabled) return;
		if (!/^\d+$/.test(String(value))) {
			app.console.warn(`Cells to freeze aren't counted: ${value}`);
			return;
		}
		const cell = this._splitCells.get(this._describedSheet) ?? new Point(0, 0);
		this._splitCells.set(this._describedSheet, cell);
		cell[axis] = Number(value);
		this._showSplit();
	},

	_splitCellState(this: TavloTileLayer): Point | undefined {
		return this._splitCells.get(this._sheetId(this._selectedPart));
	},

	/** The shown sheet is frozen elsewhere, or has other sizes. */
	_showSplit(this: TavloTileLayer): void {
		const { x, y } = this._splitCellState() ?? new Point(0, 0);
		this._splitPanesContext.setSplitCol(x);
		this._splitPanesContext.setSplitRow(y);
		this._splitPanesContext.setSplitPosFromCell();
	},

	/** The user has frozen the sheet elsewhere. False when the server has nothing to hear. */
	sendSplitIndex(this: TavloTileLayer, index: number, isColumn: boolean): boolean {
		const frozenAt = this._splitCellState();
		if (!frozenAt || !this._map.isEditMode()) return false;
		if (index === (isColumn ? frozenAt.x : frozenAt.y)) return false;
		this._map.sendVyxCommand(isColumn ? freezeColumnsCommand : freezeRowsCommand, {
			Index: { type: 'int32', value: index },
		});
		return true;
	},

	/** The first cell may stay in place, and be in sight already: who goes there wants to see the others from the start. */
	_scrollBackWith(this: TavloTileLayer, cell: Cell | undefined): void {
		if (!this._scrollFreePaneToTopOnA1) return;
		this._scrollFreePaneToTopOnA1 = false;
		if (cell?.column === 0 && cell.row === 0) app.activeDocument.activeLayout.scrollTo(0, 0);
	},

	/** Where the column begins that holds a position, in core pixels. */
	getSnapDocPosX(this: TavloTileLayer, position: number): number {
		return this.sheetGeometry?.getColumnsGeometry().getSnapPos(position, 'corepixels') ?? position;
	},

	getSnapDocPosY(this: TavloTileLayer, position: number): number {
		return this.sheetGeometry?.getRowsGeometry().getSnapPos(position, 'corepixels') ?? position;
	},
};
