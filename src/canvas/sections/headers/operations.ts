/**
 * What can be done to whole columns and rows. It is meant for all that are selected when the given one is among them,
 * and else for that one alone.
 */

import type { Header } from './Header';

export const operations = {
	insertColumnBefore(this: Header, index: number): void {
		this._operateOn(index, '.vyx:InsertColumns');
	},

	insertColumnAfter(this: Header, index: number): void {
		this._operateOn(index, '.vyx:InsertColumnsAfter');
	},

	deleteColumn(this: Header, index: number): void {
		this._operateOn(index, '.vyx:DeleteColumns');
	},

	hideColumn(this: Header, index: number): void {
		this._operateOn(index, '.vyx:HideColumn');
	},

	showColumn(this: Header, index: number): void {
		this._operateOn(index, '.vyx:ShowColumn');
	},

	optimalWidth(this: Header, index: number): void {
		this._operateOn(index, '.vyx:SetOptimalColumnWidth');
	},

	insertRowAbove(this: Header, index: number): void {
		this._operateOn(index, '.vyx:InsertRows');
	},

	insertRowBelow(this: Header, index: number): void {
		this._operateOn(index, '.vyx:InsertRowsAfter');
	},

	deleteRow(this: Header, index: number): void {
		this._operateOn(index, '.vyx:DeleteRows');
	},

	hideRow(this: Header, index: number): void {
		this._operateOn(index, '.vyx:HideRow');
	},

	showRow(this: Header, index: number): void {
		this._operateOn(index, '.vyx:ShowRow');
	},

	optimalHeight(this: Header, index: number): void {
		this._operateOn(index, '.vyx:SetOptimalRowHeight');
	},

	/** The server knows what is selected; commands don't name it. */
	_operateOn(this: Header, index: number, command: string): void {
		if (!this._isRowColumnInSelectedRange(index)) this.selectIndex(index, 0);
		this._map.sendVyxCommand(command);
	},
};
