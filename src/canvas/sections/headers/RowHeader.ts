/** The numbers of the rows, beside the cells. */

import { CSections } from '../../CSections';
import { Header } from './Header';
import { rowMenu } from './menu';

/**
 * Gives the shared header its vertical side: numbers for names, a resize band at the lower edge,
 * and the commands for rows. Indexes count from 0; names and the height command count from 1.
 */
export class RowHeader extends Header {
	override anchor = [
		[CSections.CornerHeader.name, 'bottom', 'top'],
		[CSections.RowGroup.name, 'right', 'left'],
	] as const;
	override expand = ['top', 'bottom'] as const;
	override readonly _isColumn = false;
	override readonly _resizeCommand = '.vyx:RowHeight';
	override readonly _headerMenuID = 'row-header-menu';
	override readonly _menu = rowMenu;

	constructor() {
		super(CSections.RowHeader.name, CSections.RowHeader);
	}

	override nameOf(index: number): string {
		return String(index + 1);
	}

	override isMouseOverResizeArea(
		start: number,
		end: number,
		position: number,
		entryIsCurrent: boolean,
	): boolean {
		const isHigh = entryIsCurrent || window.mode.isSmallScreenDevice();
		// Rows are low, so the wide band takes a quarter at most: of 20 pixels it gets 5, and the
		// other 15 still select.
		const band = isHigh ? Math.min(this.resizeHandleSize, (end - start) / 4) : this.borderResizeHandle;
		return position >= end - band;
	}

	override selectIndex(index: number, modifier: number): void {
		this._selectRow(index, modifier);
	}

	override resizeIndex(index: number, height: number): void {
		// The row is a `long` because a sheet can have more rows than the 65535 that an unsigned
		// short holds.
		this._map.sendVyxCommand(this._resizeCommand, {
			RowHeight: { type: 'unsigned short', value: height },
			Row: { type: 'long', value: index + 1 },
		});
	}

	/** The command is for the selected rows. */
	override setOptimalSize(index: number): void {
		// A row that is already selected keeps the selection, so the others in it are fitted too.
		if (!this._isRowColumnInSelectedRange(index)) this.selectIndex(index, 0);
		this._map.sendVyxCommand('.vyx:SetOptimalRowHeight', {
			aExtraHeight: { type: 'unsigned short', value: 0 },
		});
	}
}
