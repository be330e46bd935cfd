/** The letters of the columns, above the cells. */

import { columnName } from '../../../geometry/sheet/columnName';
import { CSections } from '../../CSections';
import { Header } from './Header';
import { columnMenu } from './menu';

/**
 * Tells the shared header what is special about columns: their letters, where their border can be
 * grabbed, and how they are selected and sized. The base class finds the column under the pointer
 * and hands its index to the methods here. That index counts from 0, while the sizing commands
 * count from 1.
 */
export class ColumnHeader extends Header {
	override anchor = [
		[CSections.ColumnGroup.name, 'bottom', 'top'],
		[CSections.CornerHeader.name, 'right', 'left'],
	] as const;
	override expand = ['right'] as const;
	override readonly _isColumn = true;
	override readonly _resizeCommand = '.vyx:ColumnWidth';
	override readonly _headerMenuID = 'col-header-menu';
	override readonly _menu = columnMenu;

	constructor() {
		super(CSections.ColumnHeader.name, CSections.ColumnHeader);
	}

	override nameOf(index: number): string {
		return columnName(index);
	}

	override isMouseOverResizeArea(
		start: number,
		end: number,
		position: number,
		entryIsCurrent: boolean,
	): boolean {
		const isWide = entryIsCurrent || window.mode.isSmallScreenDevice();
		const band = isWide ? this.resizeHandleSize : this.borderResizeHandle;
		// A mirrored column ends at its left edge, so the band lies after `start` there. Otherwise
		// it lies before `end`: with an end of 100 and a band of 3, places from 97 on resize.
		return this._isMirrored() ? position < start + band : position >= end - band;
	}

	override selectIndex(index: number, modifier: number): void {
		this._selectColumn(index, modifier);
	}

	override resizeIndex(index: number, width: number): void {
		this._map.sendVyxCommand(this._resizeCommand, {
			ColumnWidth: { type: 'unsigned short', value: width },
			Column: { type: 'unsigned short', value: index + 1 },
		});
	}

	override setOptimalSize(index: number): void {
		this._map.sendVyxCommand('.vyx:SetOptimalColumnWidth', {
			aExtraWidth: { type: 'unsigned short', value: 200 },
			Column: { type: 'unsigned short', value: index + 1 },
		});
	}
}
