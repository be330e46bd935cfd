/**
 * How sheets look, as it is stored beside their texts: a member for each matter, which stands on a line of its own in the
 * file. Copies of a sheet come by their look in the same way. What a file doesn't have is as in every new sheet.
 */

import { readTableSettings, type TableSettings } from '../../../src/protocol/tableStyles';
import { log } from '../../log';
import { isFontName, type LetterLook, limitSize, lookOf, withLook } from '../../text/looks/letterLooks';
import { isPageChoice, type PageChoice } from '../../text/pageSetup';
import { Mark } from '../../text/TextModel';
import { longAgo } from '../../undo/edits';
import { Axis, type StoredAxis } from '../axes/Axis';
import type { CellRange } from '../cells/addresses';
import { COLUMN_WIDTH, COLUMNS, ROWS } from '../cells/WrittenCells';
import { isFormula } from '../formulas/formulas';
import type { StoredTotal } from '../formulas/GrowingSums';
import { type Lined, placesAt } from '../looks/Borders';
import { readConditions } from '../looks/conditions/Condition';
import { type CellFormat, type Formats, plainFormat } from '../looks/Formats';
import { PADDING, widthOfText } from '../looks/letterSizes';
import { MOST_DECIMALS, type NumberFormat } from '../looks/numberFormats';
import type { Sheet } from '../Sheet';
import type { StoredFilter } from '../tables/SheetFilter';
import { tableStyleIn } from '../tables/TableStyles';
import type { Table } from '../tables/Tables';
import type { StoredBesides } from './csv';

type Texts = readonly (readonly string[])[];

interface Matter<Stored = unknown> {
	/** Nothing where the sheet is as a new one with these texts would be. */
	write(sheet: Sheet, texts: Texts): Stored | undefined;
	/** Comes before there are objects. What a file has may be anything: it may throw, and then nothing counts. */
	read(sheet: Sheet, stored: Stored): void;
	/** For a sheet that nothing is stored of. */
	begin?(sheet: Sheet, texts: Texts): void;
}

/**
 * Each matter is checked against its own type here and then fits into one record. Nothing is
 * checked at run time: read has to do that itself.
 */
const matterOf = <Stored>(matter: Matter<Stored>) => matter as Matter;

/** In the order in which they are read. */
const matters: Readonly<Record<string, Matter>> = {
	tab: matterOf<{ colour?: string; isHidden?: boolean; isProtected?: boolean }>({
		write({ colour, isHidden, isProtected }) {
			if (!colour && !isHidden && !isProtected) return undefined;
			return {
				...(colour && { colour }),
				...(isHidden && { isHidden }),
				...(isProtected && { isProtected }),
			};
		},
		read(sheet, { colour = '', isHidden, isProtected }) {
			if (/^[\da-f]{6}$/i.test(colour)) sheet.colour = colour;
			sheet.isHidden = isHidden === true;
			sheet.isProtected = isProtected === true;
		},
	}),
	isRightToLeft: matterOf<boolean>({
		write: ({ isRightToLeft }) => isRightToLeft || undefined,
		read(sheet, stored) {
			sheet.isRightToLeft = stored === true;
		},
	}),
	columns: matterOf<StoredAxis>({
		write({ columns }, texts) {
			const usual = new Axis(COLUMNS, COLUMN_WIDTH);
			fitColumns(usual, texts);
			// Widths that come from fitting the texts aren't stored, as begin works them out
			// again. Where the texts would widen a column but the axis has nothing to store, {} is
			// written: that counts as stored, so begin doesn't widen the column when the sheet is
			// read.
			return unlessUsual(columns.toStored() ?? {}, usual.toStored() ?? {});
		},
		read: ({ columns }, stored) => columns.read(stored),
		begin: ({ columns }, texts) => fitColumns(columns, texts),
	}),
	rows: matterOf<StoredAxis>({
		write: ({ rows }) => rows.toStored(),
		read: ({ rows }, stored) => rows.read(stored),
	}),
	frozen: matterOf<Sheet['frozen']>({
		write: ({ frozen }) => (frozen.column || frozen.row ? frozen : undefined),
		read(sheet, frozen) {
			if (isCell([frozen.column, frozen.row])) sheet.frozen = frozen;
		},
	}),
	formats: matterOf<readonly StoredFormat[]>({
		write({ formats: { blocks } }) {
			// The list of blocks is itself the key, so what was made of it serves as long as the
			// formats hold the same list. This relies on other formats coming with another list.
			let stored = writtenFormats.get(blocks);
			if (!stored) {
				stored = blocks.flatMap(writeFormat);
				writtenFormats.set(blocks, stored);
			}
			// A sheet with nothing but the bold first row stores no formats. Where that row is
			// plain too, the empty list is stored, since its length differs from that of
			// [heading], and begin then doesn't make the row bold again.
			return unlessUsual(stored, [heading]);
		},
		read({ formats }, stored) {
			for (const { cells, ...format } of stored) {
				const read = readFormat(format);
				for (const range of readRanges(cells)) formats.change(longAgo, range, () => read);
				formats.hasTallCells ||= isTall(read);
			}
		},
		begin({ formats }) {
			// The first row tells what stands below it.
			for (const range of readRanges(heading.cells))
				formats.change(longAgo, range, () => readFormat(heading));
		},
	}),
	borders: matterOf<readonly StoredLine[]>({
		write: ({ borders }) => unlessUsual(writeLines(borders.lined), []),
		read({ borders }, stored) {
			for (const { edge, cells, line } of stored) {
				// Only own members of placesAt are edges, so a name such as toString doesn't pass.
				// A line that fails these checks is left out alone, and those after it still
				// count.
				const isLine = Object.hasOwn(placesAt, edge) && line.length === 4 && line.every(isCount);
				const [colour, outer, distance, inner] = line;
				if (!isLine || colour > 0xffffff) continue;
				for (const range of readRanges(cells)) {
					borders.addLines({ edge, cells: range, line: { colour, outer, distance, inner } });
				}
			}
		},
	}),
	tables: matterOf<readonly StoredTable[]>({
		write: ({ tables }) =>
			unlessUsual(
				tables.counting.map(({ range, settings, style }) => {
					const cells = [writeRange(range)];
					return style ? { cells, settings, style } : { cells };
				}),
				[],
			),
		read({ tables }, stored) {
			for (const { cells, settings, style } of stored) {
				for (const range of readRanges(cells)) {
					tables.set({}, { range, settings: readSettings(settings), style: tableStyleIn(style) });
				}
			}
		},
	}),
	merged: matterOf<readonly StoredRange[]>({
		write: ({ merged }) => unlessUsual(merged.all.map(writeRange), []),
		read({ merged }, stored) {
			for (const range of readRanges(stored)) merged.set({}, range, true);
		},
	}),
	filter: matterOf<StoredFilter>({
		write: ({ filter }) => filter.toStored(),
		read: ({ filter }, stored) => filter.read(stored),
	}),
	sums: matterOf<readonly StoredTotal[]>({
		write: ({ sums }) => unlessUsual(sums.toStored(), []),
		read({ sums }, stored) {
			for (const total of stored) {
				const [column, row, added, along = 'row'] = total;
				const before = { column, row }[along];
				// What a total has added can't be more than what lies before it: in row 5, counted
				// from 0, an added of 5 passes and 6 doesn't. An unknown along finds no number to
				// compare with, so that total is left out.
				if (isCell([column, row]) && isCount(added) && added <= before) sums.read(total);
			}
		},
	}),
	pages: matterOf<Partial<PageChoice> & { printed?: readonly StoredRange[] }>({
		write({ pages: { changed, ranges } }) {
			const printed = ranges.length ? ranges.map(writeRange) : undefined;
			// Without printed ranges the member is undefined, which JSON leaves out, so unchanged
			// pages come to {} and aren't stored.
			return unlessUsual({ ...changed, printed }, {});
		},
		read({ pages }, { printed = [], ...stored }) {
			// Unknown names are dropped first, so that they don't count against the rest. If what
			// remains is no page choice, it is passed over as a whole, but the printed ranges are
			// still read.
			const known = Object.entries(stored).filter(([name]) => Object.hasOwn(pages.chosen, name));
			const choice = Object.fromEntries(known);
			if (isPageChoice(choice)) pages.choose({}, choice);
			pages.print({}, readRanges(printed));
		},
	}),
};

/**
 * Matters that are as usual stay in the result as undefined. The names of the matters are also
 * those in what is stored: after renaming one, looks stored before would count as having nothing
 * for it.
 */
export function writeLook(sheet: Sheet, texts: Texts): StoredBesides {
	return Object.fromEntries(
		Object.entries(matters).map(([name, matter]) => [name, matter.write(sheet, texts)]),
	);
}

export function readLook(sheet: Sheet, texts: Texts, stored: StoredBesides = {}): void {
	for (const [name, matter] of Object.entries(matters)) {
		try {
			// Only undefined means that nothing is stored: false, an empty list and {} are read,
			// and keep begin from running.
			if (stored[name] === undefined) matter.begin?.(sheet, texts);
			else matter.read(sheet, stored[name]);
		} catch (failure) {
			// A matter that fails doesn't keep the others from being read, and its begin isn't
			// called instead.
			log(`Passed over the ${name} of a stored sheet: ${(failure as Error).message}`);
		}
	}
}

function unlessUsual<Stored>(stored: Stored, usual: Stored): Stored | undefined {
	// There may be a hundred thousand of them.
	if (Array.isArray(stored) && stored.length !== (usual as unknown[]).length) return stored;
	// Members that are undefined don't count in this comparison, but the order of members does:
	// both sides have to name them in the same order.
	return JSON.stringify(stored) === JSON.stringify(usual) ? undefined : stored;
}

// --- Columns

const WIDEST_COLUMN = 4500;
/**
 * Fitted widths aren't stored, so another number here also changes the columns of sheets that were
 * stored before.
 */
const MEASURED_ROWS = 100;

/** They are as wide as the texts in their first rows. */
function fitColumns(columns: Axis, texts: Texts): void {
	const measured = texts.slice(0, MEASURED_ROWS);
	const count = Math.min(COLUMNS, Math.max(0, ...measured.map(({ length }) => length)));
	for (let column = 0; column < count; column++) {
		// Results may need other sheets, which come later.
		const widths = measured.map(
			({ [column]: text = '' }) => widthOfText(isFormula(text) ? '' : text, Mark.bold) + 4 * PADDING,
		);
		// The limit is whole and comes before rounding, so 4499.2 becomes 4500, and so does 6000.
		// Texts are measured in bold, which is how a new sheet shows its first row.
		const widest = Math.ceil(Math.min(WIDEST_COLUMN, Math.max(0, ...widths)));
		if (widest > columns.sizeOf(column)) columns.begin(column, { size: widest });
	}
}

// --- Blocks of cells

/** The first column and row, and the last ones. */
type StoredRange = readonly [column: number, row: number, lastColumn: number, lastRow: number];

function writeRange({ first, last }: CellRange): StoredRange {
	// Both ends belong to the range and count from 0: B2:D5 becomes [1, 1, 3, 4].
	return [first.column, first.row, last.column, last.row];
}

/** Those that lie on a sheet. */
function readRanges(stored: readonly StoredRange[]): CellRange[] {
	return stored.flatMap(([column, row, lastColumn, lastRow]) => {
		const isRange = isCell([column, row]) && isCell([lastColumn, lastRow]);
		// Ranges are dropped, not cut or turned round: one that reaches past the sheet or ends
		// before it begins gives nothing. A single cell such as [2, 3, 2, 3] passes.
		if (!isRange || column > lastColumn || row > lastRow) return [];
		return { first: { column, row }, last: { column: lastColumn, row: lastRow } };
	});
}

function isCell([column, row]: readonly unknown[]): boolean {
	return isCount(column) && isCount(row) && column < COLUMNS && row < ROWS;
}

function isCount(value: unknown): value is number {
	return Number.isInteger(value) && (value as number) >= 0;
}

/** Without a style, the cells belong to no table any more. */
interface StoredTable extends Partial<Omit<Table, 'range'>> {
	cells: readonly StoredRange[];
}

function readSettings(stored: Partial<TableSettings> = {}): TableSettings {
	const usual = readTableSettings(undefined);
	// The usual settings tell which names there are and of what type each is. Other names are
	// dropped, and a value of another type gives way to the usual one.
	const members = Object.entries(usual).map(([name, value]) => {
		const known = stored[name as keyof TableSettings];
		return [name, typeof known === typeof value ? known : value];
	});
	return Object.fromEntries(members);
}

// --- Formats

/** Letters have their marks, and a look that is written out: its number counts in this process only. */
interface StoredFormat extends Partial<CellFormat>, Pick<LetterLook, 'colour' | 'font' | 'size'> {
	cells: readonly StoredRange[];
}

/**
 * Serves both as what begin puts into a new sheet and as what write compares with. Its members
 * stand in the order that writeFormat gives them, marks before cells, or the two would seem
 * different.
 */
const heading: StoredFormat = { marks: Mark.bold, cells: [[0, 0, COLUMNS - 1, 0]] };

/** They stay the same while people write into cells. */
const writtenFormats = new WeakMap<Formats['blocks'], readonly StoredFormat[]>();

function writeFormat({ value, blocks }: { value: CellFormat; blocks: readonly CellRange[] }): StoredFormat[] {
	// The marks carry the number of a look beside their own bits. The look is written out as
	// colour, font and size, and the number is cut off with ALL_MARKS; readFormat puts both
	// together again with withLook.
	const { colour, font, size } = lookOf(value.marks);
	const { marks, fill, across, acrossApart, down, isWrapped, number, conditions } = value;
	const format = {
		marks: marks & ALL_MARKS || undefined,
		colour,
		font,
		size,
		fill,
		across,
		acrossApart,
		down,
		isWrapped: isWrapped || undefined,
		number: number && { ...number, isGrouped: number.isGrouped || undefined },
		conditions: conditions?.length ? conditions : undefined,
	};
	// Only undefined counts as plain: a fill of 0, which is black, is still stored.
	const isPlain = Object.values(format).every((member) => member === undefined);
	return isPlain ? [] : [{ ...format, cells: blocks.map(writeRange) }];
}

const ALL_MARKS = Object.values(Mark).reduce((all, mark) => all | mark, 0);
const isColour = (value: unknown): value is number => isCount(value) && value <= 0xffffff;
/**
 * Unknown as a type lets includes take whatever was stored, a number or an object too.
 */
const sides: readonly unknown[] = ['left', 'center', 'right'];
const numberKinds: readonly unknown[] = ['number', 'percent', 'currency', 'scientific', 'date', 'time'];

function readFormat(stored: Omit<StoredFormat, 'cells'>): CellFormat {
	const { marks = 0, colour, font, size, fill, down, isWrapped, number, conditions } = stored;
	const [across, acrossApart] = [stored.across, stored.acrossApart].map((side) =>
		sides.includes(side) ? side : undefined,
	);
	const look: LetterLook = {
		colour: isColour(colour) ? colour : undefined,
		font: typeof font === 'string' && isFontName(font) ? font : undefined,
		size: Number.isFinite(size) ? limitSize(size!) : undefined,
	};
	// Each member is checked by itself, so a bad one falls back to the plain format and the others
	// stay. Marks that are no number become NaN, and NaN & ALL_MARKS is 0.
	return {
		...plainFormat,
		marks: withLook(Number(marks) & ALL_MARKS, look),
		...(isColour(fill) && { fill }),
		...(across && { across }),
		...(acrossApart && { acrossApart }),
		...((down === 'top' || down === 'middle') && { down }),
		...(isWrapped === true && { isWrapped }),
		...(number && { number: readNumberFormat(number) }),
		...(conditions && { conditions: readConditions(conditions) }),
	};
}

function readNumberFormat({ kind, decimals, isGrouped, currency }: NumberFormat): NumberFormat | undefined {
	// Without a known kind and a possible number of decimals the whole number format is dropped. A
	// currency that isn't three capitals, as in EUR, is only left out itself.
	if (!numberKinds.includes(kind) || !isCount(decimals) || decimals > MOST_DECIMALS) return undefined;
	return {
		kind,
		decimals,
		...(isGrouped === true && { isGrouped }),
		...(/^[A-Z]{3}$/.test(currency ?? '') && { currency }),
	};
}

/** Its cells may need more room than a plain row has. */
function isTall({ marks, isWrapped }: CellFormat): boolean {
	const { font, size } = lookOf(marks);
	// A colour doesn't count, as it takes no room.
	return isWrapped === true || font !== undefined || size !== undefined;
}

// --- Borders

interface StoredLine extends Pick<Lined, 'edge'> {
	line: readonly [colour: number, outer: number, distance: number, inner: number];
	cells: readonly StoredRange[];
}

/** Cells with the same line stand together. */
function writeLines(lined: readonly Lined[]): StoredLine[] {
	const lines = new Map<string, StoredLine & { cells: StoredRange[] }>();
	for (const { edge, line, cells } of lined) {
		const widths = [line.colour, line.outer, line.distance, line.inner] as const;
		// Edge and all four numbers make the key: two ranges with 255, 20, 0, 0 on the same edge
		// become one entry with two cells. The map keeps the order in which lines are first met,
		// so the same borders are written the same way.
		const key = [edge, ...widths].join();
		if (!lines.has(key)) lines.set(key, { edge, line: widths, cells: [] });
		lines.get(key)!.cells.push(writeRange(cells));
	}
	return [...lines.values()];
}
