/** A formula that goes on naming the same cells when others are put in or taken out around them, on whichever sheet. */

import { columnName } from '../../../src/geometry/sheet/columnName';
import type { Places } from '../axes/Axis';
import { type CellRange, isSame, nameOf } from '../cells/addresses';
import { type Axes, KeptCells } from '../cells/KeptCells';
import { type Reference, referencesIn, withRenamedSheet, withSheets } from './formulas';

/** The sheets of a document, as formulas name them. */
export interface NamedSheets {
	sheetNamed(name: string): Axes | undefined;
	/** Also one that is gone. */
	everNamed(name: string): Axes | undefined;
	/** What the sheet of some cells is called, if it is there and no other has its name. */
	sheetNameOf(cells: KeptCells): string | undefined;
}

export class KeptFormula {
	private readonly home: Axes;
	/**
	 * What each reference means. There may be hundreds of thousands of formulas: most name cells of their own sheet that
	 * nobody had moved yet, and go without.
	 */
	private cells?: readonly (KeptCells | undefined)[];

	/** For those that have had several meanings: all of them, the first one first. */
	private meant?: (KeptCells | undefined)[][];

	constructor(
		private formula: string,
		/** Without a name, its own. */
		sheetFor: (name?: string) => Axes | undefined,
		/** That it stands in, by its id. In a sorted table it may be elsewhere when that row is taken out. */
		private readonly row?: number,
	) {
		this.home = sheetFor()!;
		const { columns, rows } = this.home;
		const references = referencesIn(formula);
		const areFirst = references.every(({ sheet, range: { first, last } }) => {
			if (sheet !== undefined) return false;
			return columns.areFirst(first.column, last.column) && rows.areFirst(first.row, last.row);
		});
		if (areFirst) return;
		const ownRow = row === undefined ? undefined : rows.countBefore(row);
		this.cells = references.map(({ sheet: name, range }) => {
			const sheet = sheetFor(name);
			const down = name === undefined && this.rowsFrom(range, ownRow);
			return sheet && new KeptCells(down ? { columns, rows: down } : sheet, range);
		});
	}

	/** For a range that begins or ends in the row of the formula: it goes on doing so, wherever that is. */
	private rowsFrom({ first, last }: CellRange, ownRow = this.row): Places | undefined {
		const [beginsHere, endsHere] = [first.row === ownRow, last.row === ownRow];
		if (!beginsHere && !endsHere) return undefined;
		const { rows } = this.home;
		return {
			spanOf: (start, end) => rows.spanOf(start, end),
			findSpan: (span) => {
				const own = rows.countBefore(this.row!);
				const start = span.first === undefined ? 0 : rows.countBefore(span.first);
				const end = span.last === undefined ? rows.count - 1 : rows.countTo(span.last) - 1;
				const found = { start: beginsHere ? own : start, end: endsHere ? own : end };
				return found.start <= found.end ? found : undefined;
			},
		};
	}

	renameSheet(before: string, now: string): void {
		this.formula = withRenamedSheet(this.formula, before, now);
	}

	/**
	 * While a sheet is gone, another one may have its name: then the cells of that one are meant. Once it is back, it is
	 * named again, whatever the other one is called by now.
	 */
	followNames(sheets: NamedSheets): void {
		const { cells } = this;
		if (!cells) return;
		this.formula = withSheets(this.formula, (sheet, i) => {
			const first = this.meant?.[i] ? this.meant[i][0] : cells[i];
			const name = first && sheets.sheetNameOf(first);
			return name?.toLowerCase() === sheet.toLowerCase() ? undefined : name;
		});
		this.cells = referencesIn(this.formula).map(({ sheet: name, range }, i) => {
			const before = cells[i];
			if (name === undefined) return before;
			const meant = this.meant?.[i] ?? [before];
			const sheet = sheets.sheetNamed(name);
			if (!sheet) return meant[0];
			const known = meant.find((cells) => cells?.areOn(sheet));
			const now = before ? before.range : range;
			if (known || !now) return known ?? before;
			const other = new KeptCells(sheet, now);
			this.meant ??= [];
			this.meant[i] = [...meant, other];
			return other;
		});
	}

	get text(): string {
		const { formula, home, cells } = this;
		return withCells(formula, referencesIn(formula), ({ range }, i) => {
			if (cells) return cells[i] ? cells[i].range : range;
			const { first, last } = range;
			// The names that cells had from the start are their ids.
			const down = this.rowsFrom(range)?.findSpan({ first: first.row, last: last.row });
			return firstCells(home, range, down);
		});
	}
}

/** Where those are now that had these names from the start. */
function firstCells(
	{ columns, rows }: Axes,
	{ first, last }: CellRange,
	down = rows.findFirst(first.row, last.row),
): CellRange | undefined {
	const across = columns.findFirst(first.column, last.column);
	return (
		across &&
		down && {
			first: { column: across.start, row: down.start },
			last: { column: across.end, row: down.end },
		}
	);
}

/** The formula with the names of other cells in their places. Cells that are gone have none. */
export function withCells(
	formula: string,
	references: readonly Reference[],
	cellsFor: (reference: Reference, index: number) => CellRange | undefined,
): string {
	let text = '';
	let end = 0;
	for (const [index, reference] of references.entries()) {
		const { from, to, range } = reference;
		text += formula.slice(end, from) + renamed(formula.slice(from, to), range, cellsFor(reference, index));
		end = to;
	}
	return text + formula.slice(end);
}

/** "$" and the sheet stay as they were written. */
function renamed(name: string, before: CellRange, now?: CellRange): string {
	if (!now) return '#REF!';
	if (isSame(now.first, before.first) && isSame(now.last, before.last)) return name;
	if (name === nameOf(before.first)) return nameOf(now.first);
	const [sheet] = /^(?:.*[.!])?/s.exec(name)!;
	const ends = [now.first, now.last];
	const cells = name
		.slice(sheet.length)
		.split(':')
		.map((end, i) =>
			end.replace(/[a-z]+/i, columnName(ends[i].column)).replace(/\d+/, String(ends[i].row + 1)),
		);
	return sheet + cells.join(':');
}
