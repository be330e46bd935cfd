/** Selecting whole columns and rows: by a click, and by a drag along the header. */

import { app } from '../../../core/app';
import { noteWholeLines } from '../../../layer/tile/sheets/wholeRows';
import { VYXModifier } from '../../../protocol/modifiers';
import type { PressEvent } from '../../CanvasSectionObject';
import type { Header } from './Header';

const { SHIFT, CTRL } = VYXModifier;

/** A press beside the borders. */
export interface SelectingDrag {
	from: number;
	/** As far as the selection has come; nothing before the first move. */
	to?: number;
	modifier: number;
}

export const selecting = {
	/** The selection follows the pointer, which may be beyond the header's ends: there the sheet scrolls on. */
	_dragSelection(this: Header, drag: SelectingDrag, place: number): void {
		const { _map: map, size, myTopLeft } = this;
		const along = this._isColumn ? 0 : 1;
		const hit = this._hitAt(Math.max(0, Math.min(place, size[along] - 1)));
		const before = drag.to ?? drag.from;
		if (drag.to === undefined) this.selectIndex(drag.from, drag.modifier);
		drag.to = hit?.entry.index ?? before;
		if (drag.to !== before) this.selectIndex(drag.to, drag.modifier | SHIFT);

		const { cX, cY } = app.activeDocument.activeLayout.frameSize;
		const pointer = (place + myTopLeft[along]) / app.dpiScale;
		const pos = this._isColumn ? { x: pointer, y: cY / 2 } : { x: cX / 2, y: pointer };
		map.fire('handleautoscroll', { pos, map });
	},

	_selectRow(this: Header, row: number, modifier: number): void {
		if (typeIntoDialog(String(row + 1))) return;
		noteWholeLines(this._map, { rows: true, columns: modifier & CTRL ? undefined : false });
		this._select('.vyx:SelectRow ', { Row: { type: 'long', value: row } }, modifier);
	},

	_selectColumn(this: Header, column: number, modifier: number): void {
		if (typeIntoDialog(this.nameOf(column))) return;
		noteWholeLines(this._map, { columns: true, rows: modifier & CTRL ? undefined : false });
		this._select('.vyx:SelectColumn ', { Col: { type: 'unsigned short', value: column } }, modifier);
	},

	_select(this: Header, command: string, target: object, modifier: number): void {
		this._map.sendVyxCommand(command, { ...target, Modifier: { type: 'unsigned short', value: modifier } });
		// What is typed from now on goes to another place.
		this._map._textInput._emptyArea();
		this._map.focus();
	},

	/**
	 * Whether what is done to the selection is done to this column or row too. While whole rows are selected, every
	 * column has cells in them, and still none of them is meant.
	 */
	_isRowColumnInSelectedRange(this: Header, index: number): boolean {
		const { wholeColumnSelected, wholeRowSelected } = this._map;
		const [own, others] = this._isColumn
			? [wholeColumnSelected, wholeRowSelected]
			: [wholeRowSelected, wholeColumnSelected];
		const entry = this._headerInfo.getElementData(index);
		return !!entry && (own || !others) && (entry.isCurrent || entry.isHighlighted);
	},
};

/** The keys that are held. */
export function modifierOf({ shiftKey, ctrlKey, metaKey }: PressEvent): number {
	return (shiftKey ? SHIFT : 0) | (ctrlKey || metaKey ? CTRL : 0);
}

/** While the engine's formula dialog is open, whole columns and rows go into its formula. Other dialogs keep them all. */
function typeIntoDialog(name: string): boolean {
	const { dialog, _textInput } = app.map;
	if (!dialog?.hasOpenedDialog()) return false;
	const { uniqueId } = dialog.getCurrentDialogContainer()?.dataset ?? {};
	if (uniqueId === 'FormulaDialog') _textInput._sendText(`${name}:${name}`);
	return true;
}
