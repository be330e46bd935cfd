/** Merge and Center: the selected cells become one, or several again; and what does not work with such cells. */

import { LostWordsNotice } from '../../dialogs/LostWordsNotice';
import { MergeQuestion } from '../../dialogs/MergeQuestion';
import type { Edit } from '../../undo/edits';
import { followMoved, rewriteFormulas } from '../copying/movedCells';
import type { CellFormat } from '../looks/Formats';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';
import { type Address, type CellRange, cellsIn, isSame, isWithin, movedBy, onlyCell } from './addresses';
import { KeptCells } from './KeptCells';

const COMMAND = '.vyx:ToggleMergeCells';

export const mergeCommands: [name: string, run: (view: SheetView) => boolean][] = [[COMMAND, toggle]];

export function mergeStates({ sheet, selection }: SheetView): Record<string, string> {
	return { [COMMAND]: String(sheet.merged.in(selection).length > 0) };
}

function toggle(view: SheetView): boolean {
	view.history.checkProtection();
	view.writing.stop();
	const { sheet, selections } = view;
	if (selections.some((range) => isOthers(view, range))) return false;
	if (sheet.merged.in(view.selection).length) {
		split(view, selections);
		return true;
	}
	const ranges = selections.filter(
		(range, i) =>
			!isSame(range.first, range.last) &&
			!selections.slice(0, i).some((other) => [...cornersOf(range)].some((at) => isWithin(other, at))),
	);
	if (!ranges.length) return false;
	if (ranges.every((range) => filledIn(sheet, range).length <= 1)) {
		merge(view, ranges);
		return true;
	}
	// Others may move them meanwhile.
	const kept = ranges.map((range) => new KeptCells(sheet, range));
	new MergeQuestion(view, () => {
		const now = kept.flatMap(({ range }) => range ?? []);
		if (view.sheet === sheet && !now.some((range) => isOthers(view, range))) merge(view, now);
	}).open();
	return true;
}

function* cornersOf({ first, last }: CellRange): Generator<Address> {
	yield first;
	yield last;
	yield { column: first.column, row: last.row };
	yield { column: last.column, row: first.row };
}

/** Somebody else writes there, or has just merged cells that the person may have seen apart. */
export function isOthers(view: SheetView, range: CellRange): boolean {
	const { sheet } = view;
	const isWritten = sheet.openCells.some((at) => isWithin(range, at));
	if (!isWritten && !hasUnseen(view, range)) return false;
	new LostWordsNotice(view, 'Somebody else is changing these cells just now.').open();
	return true;
}

function hasUnseen({ sheet, history }: SheetView, range: CellRange): boolean {
	return sheet.merged.hasUnseenIn(range, (edit) => history.steps.some((step) => step === edit));
}

/** Letters that come now were meant for a cell that somebody else has just merged with others. */
export function isJustCovered(view: SheetView, at: Address): boolean {
	return view.sheet.merged.isCovered(at) && hasUnseen(view, onlyCell(at));
}

function filledIn(sheet: Sheet, { first, last }: CellRange): Address[] {
	const { end } = sheet;
	const used = { column: Math.min(last.column, end.column), row: Math.min(last.row, end.row) };
	return [...cellsIn({ first, last: used })].filter((at) => sheet.textAt(at) !== '');
}

/** What is there of a text goes to the first cell, with its look. */
function merge(view: SheetView, ranges: readonly CellRange[]): void {
	const { document, sheet, part, history } = view;
	for (const other of document.views.values()) {
		const isInside = ({ first, last }: CellRange) =>
			isWithin({ first, last }, other.cursor) && !isSame(first, other.cursor);
		if (other !== view && other.sheet === sheet && ranges.some(isInside)) other.writing.loseCell();
	}
	history.together('merge', () => {
		const edit = history.edit('merge');
		for (const range of ranges) {
			const { first } = range;
			const [kept = first, ...lost] = filledIn(sheet, range);
			const look = sheet.formats.at(kept);
			if (!isSame(kept, first)) {
				rewriteFormulas(document, edit, followMoved(sheet, { first: kept, last: kept }, first));
			}
			const texts: [Address, string][] = lost.map((at) => [at, '']);
			if (!isSame(kept, first)) texts.push([first, sheet.textAt(kept)], [kept, '']);
			if (texts.length) document.writeCells(edit, part, texts);
			document.setMerged(edit, part, [range], true);
			const centred: CellFormat = { ...look, across: 'center', acrossApart: look.across };
			document.format(edit, part, [range], () => centred, sheet.formats.hasTallCells);
		}
	});
}

export function split(
	{ document, sheet, part, history }: Pick<SheetView, 'document' | 'sheet' | 'part' | 'history'>,
	ranges: readonly CellRange[],
): void {
	if (!ranges.some((range) => sheet.merged.in(range).length)) return;
	history.together('merge', () => {
		const edit = history.edit('merge');
		const merged = sheet.merged.inAny(ranges);
		document.setMerged(edit, part, merged, false);
		const asBefore = ({ acrossApart, ...format }: CellFormat) =>
			format.across === 'center' ? { ...format, across: acrossApart } : format;
		document.format(edit, part, merged, asBefore, false);
	});
}

/** Of the selected cells, from their first one on. */
export function mergedIn({ sheet, selection }: SheetView): CellRange[] {
	const { column, row } = selection.first;
	return sheet.merged.in(selection).map((range) => movedBy(range, { column: -column, row: -row }));
}

/** Cells have been pasted at these places: what was merged there is no longer, and what was where they come from is again. */
export function pasteMerged(
	{ document, sheet, part }: SheetView,
	edit: Edit,
	places: readonly Address[],
	{ width, height }: { width: number; height: number },
	copied: readonly CellRange[],
): void {
	const pasted = places.flatMap((place) => copied.map((range) => movedBy(range, place)));
	const filled = places.map((first) => ({
		first,
		last: { column: first.column + width - 1, row: first.row + height - 1 },
	}));
	document.setMerged(edit, part, sheet.merged.inAny([...filled, ...pasted]), false);
	// Copies end with the last text of their sheet.
	const hidden = pasted.flatMap((range) => filledIn(sheet, range).filter((at) => !isSame(at, range.first)));
	if (hidden.length)
		document.writeCells(
			edit,
			part,
			hidden.map((at) => [at, '']),
		);
	document.setMerged(edit, part, pasted, true);
}

/** Tells why nothing happens. */
export function refuseMerged(view: SheetView, range: CellRange): boolean {
	if (!view.sheet.merged.in(range).length) return false;
	new LostWordsNotice(view, 'Merged cells cannot be sorted or filled in.').open();
	return true;
}

/** Columns or rows are taken out. What is left of merged cells stays one, and shows the same text. */
export function keepMerged(
	view: SheetView,
	along: keyof Address,
	ids: readonly number[],
	takeOut: () => void,
): void {
	const { document, sheet, part, history } = view;
	const axis = along === 'column' ? sheet.columns : sheet.rows;
	const gone = new Set(ids.flatMap((id) => axis.indexOf(id) ?? []));
	const cut = sheet.merged.all.flatMap(({ first, last }) => {
		const [start, end] = [first[along], last[along]];
		let next = start;
		while (next <= end && gone.has(next)) next++;
		const isCut = next <= end && (next > start || gone.has(end));
		return isCut ? [{ first, next: { ...first, [along]: next }, last }] : [];
	});
	if (!cut.length) {
		takeOut();
		return;
	}
	view.writing.stop();
	history.together('axis', () => {
		const edit = history.edit('axis');
		const moved = cut.filter(({ first, next }) => !isSame(first, next));
		const texts = moved.map(({ first, next }) => [next, sheet.textAt(first)] as const);
		if (texts.length) document.writeCells(edit, part, texts);
		const kept = cut.map((range) => new KeptCells(sheet, range));
		takeOut();
		// What is put in at their edge later belongs to them no more.
		const left = kept.flatMap(({ range }) => range ?? []);
		document.setMerged(edit, part, left, true);
	});
}
