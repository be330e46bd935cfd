/** Typed text and keys in a spreadsheet. While a cell is written, they move its caret; else the cell cursor. */

import type { SheetDimension } from '../../../src/geometry/sheet/SheetDimension';
import type { IndexDirection } from '../../../src/geometry/sheet/SpanList';
import { key, removeTextContext, textInput } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { KEY_MASK, VYXModifier } from '../../../src/protocol/modifiers';
import { FindInSheet } from '../../dialogs/FindInSheet';
import { on } from '../../messages/handler';
import { takeKeyForSelected } from '../../objects/keys';
import { characterEnd, characterStart } from '../../text/movement';
import { setHidden } from '../axes/axisCommands';
import { selectAll } from '../axes/headerCommands';
import type { Address } from '../cells/addresses';
import { openContextMenu } from '../contextMenu';
import { anchorReference } from '../formulas/formulaCommands';
import { commandKeys } from '../looks/formatCommands';
import type { SheetView } from '../SheetView';
import { openFilter } from '../tables/openFilter';
import { breakLine, chooseNext, clearCells, removeAround, type } from './editing';
import { pickByKey } from './picking';
import type { Writing } from './Writing';

/**
 * What clients send as text, as removals and as keys. A key goes through a fixed order: selected
 * objects, the two Alt combinations, choosing cells for a formula, the caret in a written cell,
 * moves of the cursor, and at last the commands. A key taken at one stage doesn't reach the next,
 * so the order decides what it means.
 */
export const typing = [
	on(textInput, (view: SheetView, { text }) => {
		const { isEmpty, objects } = view.objectSelection;
		const isForCell = isEmpty || view.isWriting;
		// A label for a shape, which has none here, must not take the text of a cell.
		const isLabel =
			objects.some(({ fields }) => fields.kind === 'shape') && view.sheet.textAt(view.cursor) !== '';
		// A cell that is being written takes the text even while an object is selected. Otherwise,
		// with an object selected, the cursor's cell must be in sight, and beside a shape it must
		// be empty too.
		if (isForCell || (!isLabel && isCursorInSight(view))) type(view, text);
	}),

	on(removeTextContext, (view: SheetView, { before, after }) => {
		// Selected objects are asked first, as if Delete had been pressed. If they take it, the
		// text around the caret stays.
		if (!pressForObjects(view, VYXKey.DELETE)) removeAround(view, before, after);
	}),

	on(key, (view: SheetView, message) => {
		if (message.type !== 'input' || pressForObjects(view, message.key)) return;
		// The message holds the key and its modifiers in one number. The maps here are looked up
		// by the bare code, but `commandKeys` by the whole number.
		const code = message.key & KEY_MASK;
		const shift = (message.key & VYXModifier.SHIFT) !== 0;
		const ctrl = (message.key & VYXModifier.CTRL) !== 0;
		// Must come before the moves, where Down with Alt would simply go to the next row.
		if (code === VYXKey.DOWN && message.key & VYXModifier.ALT) {
			if (view.isWriting || !openFilter(view, view.cursor)) chooseNext(view);
			return;
		}
		// When no cell is written, Alt+Enter passes on and does the same as Enter.
		if (code === VYXKey.RETURN && message.key & VYXModifier.ALT && view.isWriting) {
			breakLine(view);
			return;
		}
		// In a cell that is typed over, Left and Right without Shift leave it for the next cell.
		// With Shift they still select text inside.
		const isOver = view.writing.isTypedOver && !shift && sideways.has(code);
		// Up and Down are not among the caret keys, so while writing they finish the cell and move
		// on.
		const inCell = !view.isWriting || isOver ? undefined : caretKeys.get(code);
		// Turns the moves between cells alone. The caret keys are looked up by the code as it was
		// pressed.
		const turned = view.sheet.isRightToLeft ? otherSides.get(code) : undefined;
		const move = (ctrl ? ctrlMoves : moves).get(turned ?? code);
		// Comes before the caret and before `finish`, so that a key that picks a cell leaves the
		// writing open.
		if (move && pickByKey(view, code, move, shift)) return;
		if (inCell) inCell(view, shift);
		else if (move) {
			view.writing.finish();
			// With Shift the step starts from the end of the selection, which moves, while the
			// cursor's cell stays where it is.
			view.moveTo(move(view, shift ? view.end : view.cursor), shift);
		} else ((ctrl ? ctrlKeys : keys).get(code) ?? commandKeys.get(message.key))?.(view, shift);
	}),
];

/** Whoever types letters or presses Enter goes on in the cells. */
function pressForObjects(view: SheetView, pressed: number): boolean {
	return !view.objectSelection.isEmpty && takeKeyForSelected(view, pressed);
}

/** Whoever has selected an object and types doesn't mean a cell that is far away. */
function isCursorInSight({ places, cursor, sheet: { frozen }, tiles: { visible } }: SheetView): boolean {
	// Nobody has said yet what shows.
	if (!visible.bottom) return true;
	const at = { x: cursor.column, y: cursor.row };
	const [left, top, width, height] = places.getCellsArea(at, at, 'tiletwips');
	// Frozen columns and rows show however far the rest is scrolled, so they aren't compared with
	// the visible area. A cell that merely touches its edge is out of sight: one from 1000 to 1500
	// doesn't count when the area starts at 1500.
	const isAcross = cursor.column < frozen.column || (left < visible.right && left + width > visible.left);
	const isDown = cursor.row < frozen.row || (top < visible.bottom && top + height > visible.top);
	return isAcross && isDown;
}

const sideways = new Set<number>([VYXKey.LEFT, VYXKey.RIGHT]);
/** Where the first column stands at the right, each leads to the cells of the other. */
const otherSides = new Map<number, number>([
	[VYXKey.LEFT, VYXKey.RIGHT],
	[VYXKey.RIGHT, VYXKey.LEFT],
]);

const caretKeys = new Map<number, (view: SheetView, extend: boolean) => void>([
	[
		VYXKey.LEFT,
		({ writing }, extend) => {
			// Without Shift, selected text collapses to the side of the arrow and the caret takes
			// no further step: with 2 to 5 selected, Left goes to 2 and Right to 5. The caret is
			// there, because these keys are looked up while a cell is being written.
			const { from, to } = writing.selected;
			if (from < to && !extend) writing.setCaret(from);
			else setCaret(writing, characterStart(writing.text, writing.caret!), extend);
		},
	],
	[
		VYXKey.RIGHT,
		({ writing }, extend) => {
			const { from, to } = writing.selected;
			if (from < to && !extend) writing.setCaret(to);
			else setCaret(writing, characterEnd(writing.text, writing.caret!), extend);
		},
	],
	[VYXKey.HOME, ({ writing }, extend) => setCaret(writing, writing.line.start, extend)],
	[VYXKey.END, ({ writing }, extend) => setCaret(writing, writing.line.end, extend)],
	[VYXKey.BACKSPACE, (view) => removeAround(view, 1, 0)],
	[VYXKey.DELETE, (view) => removeAround(view, 0, 1)],
]);

function setCaret(writing: Writing, caret: number, extend: boolean): void {
	// The anchor is the end of the selection that stays. Setting it to the caret selects nothing.
	writing.setCaret(caret, extend ? writing.anchor : caret);
}

/** Where a key takes the end of the selection. */
type Move = (view: SheetView, from: Address) => Address;

/**
 * One step from a cell, where merged cells count as one. It starts at their far edge in the
 * direction of the step, or it would land inside them again: from B2:C3, Right starts at column C
 * and reaches D2. If D2 is itself merged, `firstAt` leads to the first cell there.
 */
const by =
	(columns: IndexDirection | 0, rows: IndexDirection | 0): Move =>
	({ places, sheet: { merged } }, from) => {
		const { first, last } = merged.cellsAt(from);
		const [{ column }, { row }] = [columns > 0 ? last : first, rows > 0 ? last : first];
		return merged.firstAt({
			column: columns ? stepFrom(places.getColumnsGeometry(), column, columns) : column,
			row: rows ? stepFrom(places.getRowsGeometry(), row, rows) : row,
		});
	};

/** Over what is hidden. */
function stepFrom(axis: SheetDimension, index: number, step: IndexDirection): number {
	const next = axis.getNextVisibleIndex(index, step);
	// A negative index means that nothing visible follows, so the cursor stays.
	return next < 0 ? index : next;
}

const byScreen =
	(step: -1 | 1): Move =>
	({ places, tiles: { visible } }, { column, row }) => {
		const rows = places.getRowsGeometry();
		const { startpos, size } = rows.getElementData(row, 'tiletwips')!;
		// A screen less the height of the current row, so that some of the old screen still shows:
		// with 10000 visible and a row of 250 it goes 9750. It is at least one row, also while the
		// visible area is still empty.
		const way = step * Math.max(size, visible.bottom - visible.top - size);
		return { column, row: rows.getIndexFromPos(startpos + way, 'tiletwips') };
	};

/** To the end of the filled cells, or over the empty ones to the next that is filled. */
const toEdge =
	(columns: number, rows: number): Move =>
	({ sheet }, from) => {
		const next = ({ column, row }: Address) => {
			let to = { column: column + columns, row: row + rows };
			// Rows that a filter hides are passed over. Sideways `rows` is 0, and without that
			// check the loop would stay on a filtered row forever.
			while (rows && sheet.rows.isFiltered(to.row)) to = { column, row: to.row + rows };
			return to;
		};
		const isFilled = (at: Address) => sheet.textAt(at) !== '';
		const isInside = ({ column, row }: Address) =>
			column >= 0 && row >= 0 && column <= sheet.end.column && row <= sheet.end.row;
		let at = next(from);
		// Decides what ends the run. If this cell and its neighbour are filled, it stops at the
		// last filled one; otherwise at the next filled one. With rows 0, 1, 2 and 6 filled, Down
		// goes from 0 to 2, and from 2 to 6.
		const inBlock = isFilled(from) && isFilled(at);
		// In a block it looks one cell ahead, so as to stop before the gap; over empty cells it
		// looks at the cell itself, so as to stop on the filled one.
		while (isInside(at) && isFilled(inBlock ? next(at) : at) === inBlock) at = next(at);
		return at;
	};

const moves = new Map<number, Move>([
	[VYXKey.LEFT, by(-1, 0)],
	[VYXKey.RIGHT, by(1, 0)],
	[VYXKey.UP, by(0, -1)],
	[VYXKey.DOWN, by(0, 1)],
	[VYXKey.PAGEUP, byScreen(-1)],
	[VYXKey.PAGEDOWN, byScreen(1)],
	[VYXKey.HOME, (_, { row }) => ({ column: 0, row })],
	[VYXKey.END, ({ sheet }, { row }) => ({ column: sheet.end.column, row })],
]);

/**
 * Replaces `moves` while Ctrl is held. Page Up and Page Down have no entry here, which lets them
 * reach `ctrlKeys` and change the sheet.
 */
const ctrlMoves = new Map<number, Move>([
	[VYXKey.LEFT, toEdge(-1, 0)],
	[VYXKey.RIGHT, toEdge(1, 0)],
	[VYXKey.UP, toEdge(0, -1)],
	[VYXKey.DOWN, toEdge(0, 1)],
	[VYXKey.HOME, () => ({ column: 0, row: 0 })],
	[VYXKey.END, ({ sheet }) => sheet.nearestShown(sheet.end)],
]);

type Press = (view: SheetView, shift: boolean) => void;

/** The cell gets its text back. */
export function cancelWriting(view: SheetView): void {
	view.brush = undefined;
	// Without a cell being written there is nothing to take back, and Escape just puts away the
	// brush and finishes.
	if (view.isWriting) view.history.cancel();
	view.writing.finish();
}

/**
 * Keys that neither the caret nor a move has taken. Backspace and Delete get here when no cell is
 * written, so they clear whole cells instead of characters.
 */
const keys = new Map<number, Press>([
	[
		VYXKey.RETURN,
		(view, shift) => {
			// Finished first, so that the text belongs to the cell the cursor is about to leave.
			view.writing.finish();
			if (shift) view.moveTo(by(0, -1)(view, view.cursor));
			else view.moveByEnter(by(0, 1)(view, view.cursor));
		},
	],
	[
		VYXKey.TAB,
		(view, shift) => {
			view.writing.finish();
			if (shift) view.moveTo(by(-1, 0)(view, view.cursor));
			else view.moveByTab(by(1, 0)(view, view.cursor));
		},
	],
	[VYXKey.ESCAPE, cancelWriting],
	[
		VYXKey.F2,
		({ isWriting, writing }) => {
			if (!isWriting) writing.start();
			else {
				// Pressed while writing, F2 switches whether keys pick cells. It also ends typing
				// over, after which Left and Right no longer leave the cell.
				writing.picksByKeys = !writing.picksByKeys;
				writing.isTypedOver = false;
			}
		},
	],
	[VYXKey.F4, anchorReference],
	[VYXKey.BACKSPACE, clearCells],
	[VYXKey.DELETE, clearCells],
	[VYXKey.CONTEXTMENU, openContextMenu],
	[
		VYXKey.SPACE,
		(view, shift) => {
			const { row } = view.cursor;
			// Infinity stands for the whole row, however far the sheet is filled.
			const last = { column: Number.POSITIVE_INFINITY, row };
			// The client may not know yet whether a cell is being written.
			if (view.isWriting) type(view, ' ');
			else if (shift) view.select({ first: { column: 0, row }, last });
		},
	],
]);

/** Also in the middle of a formula, to choose cells there. */
function showNextSheet(view: SheetView, step: 1 | -1): void {
	const { sheets } = view.document;
	let part = view.part + step;
	// Passes over hidden sheets. Asking for `sheets[part]` first ends the loop beyond the first or
	// last sheet.
	while (sheets[part] && !view.document.isVisible(sheets[part])) part += step;
	view.show(part);
}

const ctrlKeys = new Map<number, Press>([
	[VYXKey.PAGEUP, (view) => showNextSheet(view, -1)],
	[VYXKey.PAGEDOWN, (view) => showNextSheet(view, 1)],
	[VYXKey.NUM8, (view) => setHidden(view, 'column', true)],
	[VYXKey.NUM9, (view) => setHidden(view, 'row', true)],
	[VYXKey.A, selectAll],
	[VYXKey.H, (view) => new FindInSheet(view).show()],
	[
		VYXKey.SPACE,
		(view, shift) => {
			// Ctrl+Shift+Space selects everything, Ctrl+Space the column of the cursor.
			if (shift) {
				selectAll(view);
				return;
			}
			const { column } = view.cursor;
			const last = { column, row: Number.POSITIVE_INFINITY };
			view.select({ first: { column, row: 0 }, last });
		},
	],
]);
