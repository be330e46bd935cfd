/** What the headers of a sheet ask for: whole columns and rows selected, or made as large as somebody has drawn them. */

import { IndexDirection } from '../../../src/geometry/sheet/SpanList';
import { VYXModifier } from '../../../src/protocol/modifiers';
import { argumentIn } from '../../messages/arguments';
import type { Address, CellRange } from '../cells/addresses';
import { optimalHeight } from '../looks/cellTexts';
import { optimalWidth, type Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';
import { currentPick } from '../writing/picking';
import type { Axis } from './Axis';

export type Along = 'column' | 'row';
type HeaderCommand = [name: string, run: (view: SheetView, args?: unknown) => unknown];

const TWIPS_PER_HUNDREDTH_OF_MM = 72 / 127;

export const headerCommands: readonly HeaderCommand[] = [
	['.vyx:SelectAll', selectAll],
	['.vyx:SelectColumn', (view, args) => selectWhole(view, 'column', Number(argumentIn(args, 'Col')), args)],
	['.vyx:SelectRow', (view, args) => selectWhole(view, 'row', Number(argumentIn(args, 'Row')), args)],
	[
		'.vyx:SetOptimalColumnWidth',
		(view, args) => {
			const extra = twipsIn(args, 'aExtraWidth') || 0;
			return resize(view, 'column', args, (column) => optimalWidth(view.sheet, column) + extra);
		},
	],
	[
		'.vyx:SetOptimalRowHeight',
		(view, args) => {
			const extra = twipsIn(args, 'aExtraHeight') || 0;
			const heightFor = (row: number) => optimalHeight(view.sheet, row) + extra;
			return resize(view, 'row', args, heightFor, extra > 0);
		},
	],
];

/** The text that is being written, or the whole sheet. */
export function selectAll(view: SheetView): void {
	if (view.isWriting) {
		view.writing.setCaret(view.writing.text.length, 0);
		return;
	}
	const { columns, rows } = view.sheet;
	view.selectAround({
		cursor: { column: firstInSight(view, 'column'), row: firstInSight(view, 'row') },
		start: { column: 0, row: 0 },
		end: { column: columns.count - 1, row: rows.count - 1 },
	});
}

/** With Shift from the cursor or the last pick on, with Ctrl beside what is selected. The cursor stays in sight. */
function selectWhole(view: SheetView, along: Along, seenAt: number, args: unknown): boolean {
	if (!isIndexOn(axisOf(view, along), seenAt)) return false;
	const index = view.seen.cellNow(view.sheet, cellAt(along, seenAt, 0))[along];
	const modifier = Number(argumentIn(args, 'Modifier') ?? 0);
	const isExtended = (modifier & VYXModifier.SHIFT) !== 0;
	const from = isExtended ? (currentPick(view)?.anchor ?? view.cursor)[along] : index;
	const across = along === 'column' ? 'row' : 'column';
	const last = axisOf(view, across).count - 1;
	const [, ...others] = view.selections;
	view.selectAround({
		cursor: cellAt(along, from, firstInSight(view, across)),
		start: cellAt(along, from, 0),
		end: cellAt(along, index, last),
		further: isExtended ? others : modifier & VYXModifier.CTRL ? view.selections : [],
	});
	return true;
}

/** The first that is in sight whole. Frozen ones always are. */
function firstInSight({ places, sheet, tiles: { visible } }: SheetView, along: Along): number {
	const [axis, start] =
		along === 'column'
			? [places.getColumnsGeometry(), visible.left]
			: [places.getRowsGeometry(), visible.top];
	if (start <= 0 || sheet.frozen[along]) return 0;
	const passed = axis.getIndexFromPos(start - 1, 'tiletwips');
	return Math.max(0, axis.getNextVisibleIndex(passed, IndexDirection.Forward));
}

/** Nothing when the arguments give no size. */
export function resizeNamed(view: SheetView, along: Along, args: unknown): boolean | undefined {
	const name = along === 'column' ? 'ColumnWidth' : 'RowHeight';
	if (argumentIn(args, name) === undefined) return undefined;
	return resize(view, along, args, () => twipsIn(args, name));
}

export function resizeSelected(view: SheetView, along: Along, size: number): boolean {
	return resize(view, along, undefined, () => size);
}

/** One column or row that the arguments name, or all that are selected. Those that get no size are hidden. */
function resize(
	view: SheetView,
	along: Along,
	args: unknown,
	sizeFor: (index: number) => number,
	isChosen = true,
): boolean {
	const { document, history, sheet, cursor } = view;
	const axis = axisOf(view, along);
	const named = argumentIn(args, along === 'column' ? 'Column' : 'Row');
	const indexes = named === undefined ? selectedAlong(view, along) : [Number(named) - 1];
	if (!indexes.every((index) => isIndexOn(axis, index))) return false;
	const sizes = indexes.map((index) => Math.round(sizeFor(index)));
	if (!sizes.every((size) => size >= 0)) return false;

	const looks = new Map(
		indexes.map((index, i) => {
			const size = sizes[i];
			// Only who makes a hidden one larger has shown it: somebody may hide it again by a redo.
			const sized = { size, isChosen, ...(axis.isHidden(index) && { isHidden: false }) };
			return [axis.idAt(index), size ? sized : { isHidden: true }];
		}),
	);
	view.writing.stop();
	history.close();
	const edit = history.edit('sizes');
	const wrapped = along === 'column' ? wrappedRows(sheet, indexes) : [];
	document.keepRowsFitting(edit, sheet, wrapped, () =>
		document.change(edit, {
			...axis.changeLooks(edit, looks),
			place: { sheet, at: cellAt(along, indexes[0], cursor[along === 'column' ? 'row' : 'column']) },
		}),
	);
	history.close();
	return true;
}

/** Their texts have other lines once these columns have another width. */
function wrappedRows({ formats, end }: Sheet, columns: readonly number[]): number[] {
	if (!formats.hasTallCells) return [];
	const rows = Array.from({ length: end.row + 1 }, (_, row) => row);
	return rows.filter((row) => columns.some((column) => formats.at({ column, row }).isWrapped));
}

/** Of a whole sheet, as far as it has a content. */
function selectedAlong(view: SheetView, along: Along): number[] {
	const indexes = view.selections.flatMap((range) => {
		const { first, last } = range;
		const end = isWhole(view, along, range) ? view.sheet.end[along] : last[along];
		return Array.from({ length: end - first[along] + 1 }, (_, i) => first[along] + i);
	});
	return [...new Set(indexes)];
}

/** Whether a block has cells in every column, or in every row. */
export function isWhole(view: SheetView, along: Along, { first, last }: CellRange): boolean {
	return first[along] === 0 && last[along] === axisOf(view, along).count - 1;
}

function twipsIn(args: unknown, name: string): number {
	return Number(argumentIn(args, name)) * TWIPS_PER_HUNDREDTH_OF_MM;
}

export function axisOf({ sheet: { columns, rows } }: Pick<SheetView, 'sheet'>, along: Along): Axis {
	return along === 'column' ? columns : rows;
}

function cellAt(along: Along, index: number, across: number): Address {
	return along === 'column' ? { column: index, row: across } : { column: across, row: index };
}

function isIndexOn(axis: Axis, index: number): boolean {
	return Number.isInteger(index) && index >= 0 && index < axis.count;
}
