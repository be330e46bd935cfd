/**
 * Cells that people choose for the formula that they are writing, with the mouse or the arrow keys, on whichever sheet.
 * Their name comes into the formula where the caret is, and changes as long as nothing else is written.
 */

import { VYXKey } from '../../../src/protocol/keys';
import { VYXModifier } from '../../../src/protocol/modifiers';
import { type Address, isSame, rangeBetween } from '../cells/addresses';
import { isFormula, writeReference } from '../formulas/formulas';
import { separatorIn } from '../formulas/languages';
import type { SheetView } from '../SheetView';
import { replace } from './editing';

export interface Pick {
	/** The corner where it was begun, and the one that moves. */
	anchor: Address;
	end: Address;
	/** Where the name stands in the formula. */
	from: number;
	name: string;
}

/** What the names of cells can stand behind. */
const BEFORE_CELLS = /[=(,;:+\-*/^&<>]\s*$/;

const pickingKeys = new Set([
	VYXKey.LEFT,
	VYXKey.RIGHT,
	VYXKey.UP,
	VYXKey.DOWN,
	VYXKey.PAGEUP,
	VYXKey.PAGEDOWN,
]);

/** The last pick, if the caret is still behind it. */
export function currentPick({ writing: { caret, anchor, pick, text } }: SheetView): Pick | undefined {
	if (!pick || caret !== anchor || caret !== pick.from + pick.name.length) return undefined;
	return text.startsWith(pick.name, pick.from) ? pick : undefined;
}

function canPick(view: SheetView): boolean {
	const { text, selected } = view.writing;
	if (!view.isWriting || !(isFormula(text) || text === '=')) return false;
	const isBeforeName = /^[\p{L}\p{N}_$'"(]/u.test(text.slice(selected.to));
	return (
		currentPick(view) !== undefined || (BEFORE_CELLS.test(text.slice(0, selected.from)) && !isBeforeName)
	);
}

/** Puts the cells between two into the formula, in the place of those that were picked last. */
export function pickCells(view: SheetView, anchor: Address, end: Address): boolean {
	if (!canPick(view)) return false;
	const { writing } = view;
	const { from, to } = writing.selected;
	const before = currentPick(view);
	const start = before?.from ?? from;
	const isSecondCorner = writing.text[start - 1] === ':';
	const sheet = writing.isHere || isSecondCorner ? undefined : view.sheet.name;
	const name = writeReference({ sheet, range: rangeBetween(anchor, end) });
	replace(view, start, to, name);
	writing.pick = { anchor, end, from: start, name };
	return true;
}

/** False when the press is for something else, such as the text itself. */
export function pickByMouse(view: SheetView, type: string, cell: Address, modifier: number): boolean {
	const { writing } = view;
	if (type === 'buttondown') {
		if (writing.isHere && isSame(cell, writing.cell.at)) return false;
		const pick = currentPick(view);
		if (pick && modifier & VYXModifier.CTRL) {
			replace(view, writing.caret!, writing.caret!, separatorIn(view.language));
		}
		const anchor = pick && modifier & VYXModifier.SHIFT ? pick.anchor : cell;
		writing.isPicking = pickCells(view, anchor, cell);
		return writing.isPicking;
	}
	if (!writing.isPicking) return false;
	const pick = currentPick(view);
	if (pick && !isSame(pick.end, cell)) pickCells(view, pick.anchor, cell);
	if (type === 'buttonup') writing.isPicking = false;
	return true;
}

/** Who has come to change a text moves its caret with the arrow keys; F2 lets them pick cells there too. */
export function pickByKey(
	view: SheetView,
	code: number,
	move: (view: SheetView, from: Address) => Address,
	extend: boolean,
): boolean {
	const { writing } = view;
	if (!writing.picksByKeys || !pickingKeys.has(code) || !canPick(view)) return false;
	const pick = currentPick(view);
	const from = pick?.end ?? (writing.isHere ? writing.cell.at : view.cursor);
	const end = view.sheet.nearest(move(view, from));
	return pickCells(view, extend && pick ? pick.anchor : end, end);
}
