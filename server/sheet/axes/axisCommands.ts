/** Columns and rows are put in, taken out, hidden and shown again: as many as are selected, and for everybody. */

import type { Edit } from '../../undo/edits';
import { usable } from '../../View';
import { keepMerged } from '../cells/mergeCommands';
import type { Sheet } from '../Sheet';
import type { SheetChange, SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { type Along, axisOf, isWhole } from './headerCommands';

type AxisCommand = [name: string, run: (view: SheetView) => boolean];

export const axisCommands: AxisCommand[] = [...commandsFor('column', 'Column'), ...commandsFor('row', 'Row')];

export function hiddenStates({ columns, rows }: Sheet): Record<string, string> {
	return { '.vyx:ShowColumn': usable(columns.hasHidden), '.vyx:ShowRow': usable(rows.hasHidden) };
}

function commandsFor(along: Along, name: string): AxisCommand[] {
	return [
		[`.vyx:Insert${name}s`, (view) => insert(view, along, 'before')],
		[`.vyx:Insert${name}sBefore`, (view) => insert(view, along, 'before')],
		[`.vyx:Insert${name}sAfter`, (view) => insert(view, along, 'after')],
		[`.vyx:Delete${name}s`, (view) => remove(view, along)],
		[`.vyx:Hide${name}`, (view) => setHidden(view, along, true)],
		[`.vyx:Show${name}`, (view) => setHidden(view, along, false)],
	];
}

/** The new ones are selected where they stand before those that were. Without any, the cell cursor says where. */
function insert(view: SheetView, along: Along, side: 'before' | 'after'): boolean {
	const { sheet, place, cursor } = view;
	const axis = axisOf(view, along);
	const selected = selectedSpans(view, along);
	if (!selected.length) selected.push({ start: cursor[along], end: cursor[along] });
	const spans = selected.map(({ start, end }) => ({
		at: side === 'before' ? start : end + 1,
		count: end + 1 - start,
	}));
	const total = spans.reduce((sum, { count }) => sum + count, 0);
	// Nothing is pushed out of the sheet.
	if (Math.max(sheet.end[along], ...spans.map(({ at }) => at)) + total >= axis.count) return false;
	const ids = spans.flatMap(({ at, count }) => axis.reserve(at, count));
	putIn(view, along, ids);
	sheet.sums.noteNew(along, ids);
	view.selectAround(place);
	return true;
}

function remove(view: SheetView, along: Along): boolean {
	const axis = axisOf(view, along);
	const ids = selectedIds(view, along).filter((id) => !axis.isFiltered(axis.indexOf(id)!));
	if (ids.length) keepMerged(view, along, ids, () => takeOut(view, along, ids));
	return ids.length > 0;
}

/** Taken back, it leaves those in which others have written meanwhile, until these take that back too. */
function putIn(view: SheetView, along: Along, ids: readonly number[]): void {
	const { document, sheet } = view;
	/** Those that aren't there, as this isn't made yet or was taken back. */
	let out: readonly number[] = ids;
	let areNew = true;
	const leaveOut = (now: readonly number[]) => {
		const [before, after] = [new Set(out), new Set(now)];
		const back = out.filter((id) => !after.has(id));
		const gone = now.filter((id) => !before.has(id));
		out = now;
		if (back.length) setGone(document, sheet, along, back, false, areNew);
		if (gone.length) setGone(document, sheet, along, gone, true);
		areNew = false;
	};
	edit(view, along, ids, () => ({
		make: () => leaveOut([]),
		takeBack: () => leaveOut(sheet.emptyAmong(along, ids)),
		follow(other) {
			const written = sheet.writtenBy(other, along);
			// What is taken out of a sorted table, or comes back, may have others show elsewhere.
			const isConcerned = (id: number) => written.has(id) || (along === 'row' && sheet.sorted.has(id));
			const concerned = ids.filter(isConcerned);
			if (!concerned.length) return;
			leaveOut([...out.filter((id) => !isConcerned(id)), ...sheet.emptyAmong(along, concerned)]);
			document.noteSheet(sheet);
		},
	}));
}

function takeOut(view: SheetView, along: Along, ids: readonly number[]): void {
	const { document, sheet } = view;
	const rows = along === 'row' ? ids.map((id) => sheet.sorted.wholeRowAt(id)) : ids;
	let out = ids;
	edit(view, along, ids, () => ({
		make() {
			// They may have been sorted since they were taken out first.
			if (along === 'row') out = rows.map((row) => sheet.sorted.placeOfWhole(row));
			setGone(document, sheet, along, out, true);
		},
		takeBack: () => setGone(document, sheet, along, out, false),
	}));
}

function setGone(
	document: SheetDocument,
	sheet: Sheet,
	along: Along,
	ids: readonly number[],
	areGone: boolean,
	areNew = false,
): void {
	const axis = axisOf({ sheet }, along);
	if (areGone) for (const view of document.views.values()) view.writing.leaveCellIn(sheet, along, ids);
	document.moveCells(() => axis.setGone(ids, areGone));
	// Formulas may name them whose results don't know it: those that had lost them, or others in their place.
	if (!areGone && (!areNew || axis.areBesideGone(ids))) document.calculate();
}

export function setHidden(view: SheetView, along: Along, isHidden: boolean): boolean {
	const axis = axisOf(view, along);
	const ids = selectedIds(view, along);
	if (ids.every((id) => axis.isHidden(axis.indexOf(id)!) === isHidden)) return false;
	const look = { isHidden };
	edit(view, along, ids, (edit) => axis.changeLooks(edit, new Map(ids.map((id) => [id, look]))));
	return true;
}

function edit(
	view: SheetView,
	along: Along,
	[id]: readonly number[],
	changeFor: (edit: Edit) => Omit<SheetChange, 'place'>,
): void {
	const { document, history, sheet } = view;
	view.writing.stop();
	history.close();
	const edit = history.edit('axis');
	document.change(edit, {
		...changeFor(edit),
		get place() {
			const at = sheet.nearest({ ...view.cursor, [along]: axisOf({ sheet }, along).countBefore(id) });
			return { sheet, at: sheet.nearestShown(at) };
		},
	});
	history.close();
}

function selectedIds(view: SheetView, along: Along): number[] {
	const axis = axisOf(view, along);
	return selectedSpans(view, along).flatMap(({ start, end }) =>
		Array.from({ length: end + 1 - start }, (_, i) => axis.idAt(start + i)),
	);
}

/** Whole columns have cells in every row, and still no row is meant. */
function selectedSpans(view: SheetView, along: Along): { start: number; end: number }[] {
	const spans: { start: number; end: number }[] = [];
	const selected = view.selections.filter((range) => !isWhole(view, along, range));
	selected.sort((a, b) => a.first[along] - b.first[along]);
	for (const { first, last } of selected) {
		const [start, end] = [first[along], last[along]];
		const before = spans.at(-1);
		if (before && start <= before.end) before.end = Math.max(before.end, end);
		else spans.push({ start, end });
	}
	return spans;
}
