/**
 * The cells of a sheet as drawing primitives: fills, texts and borders, each at its place in a cell. Clients draw them
 * at any zoom, and the server its tiles.
 */

import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import type {
	ColoredArea,
	ColoredRectangle,
	LineValues,
	Primitive,
	RunPrimitive,
} from '../../src/protocol/vectors/primitives';
import type {
	BlockPart,
	BlockPlace,
	CellPosition,
	CellPositionRange,
	CellText,
	GridCover,
	PlainText,
	RowPart,
	SheetTextEdit,
} from '../../src/protocol/vectors/sheets';
import { ASCENT, DESCENT } from '../layout/fonts';
import type { Letter } from '../layout/lines';
import { Placed } from '../layout/Placed';
import { piecesOf, textRun, type Writing } from '../layout/textRuns';
import { type Address, type CellRange, isSame, isWithin } from '../sheet/cells/addresses';
import { isFormula, referencesIn } from '../sheet/formulas/formulas';
import type { Line } from '../sheet/looks/Borders';
import {
	lettersOf,
	lineHeightOf,
	linesOf,
	roomBelow,
	turnedInLine,
	writtenLines,
} from '../sheet/looks/cellTexts';
import { drawnCondition } from '../sheet/looks/conditions/drawing';
import type { CellFormat } from '../sheet/looks/Formats';
import { PADDING, sizeOf, widthOfText } from '../sheet/looks/letterSizes';
import { MOST_DECIMALS, writeNumber } from '../sheet/looks/numberFormats';
import type { Sheet } from '../sheet/Sheet';
import { colourOf, hexOf } from '../text/looks/letterLooks';
import { Mark } from '../text/TextModel';
import { drawnArrow } from './filterArrows';
import { styled } from './textStyles';

/** A text goes on over the empty cells behind its own, up to so many. */
export const OVERFLOW = 8;
/** A line of the grid, at a zoom of one. */
const LINE = 15;

/** The cells of one row between two columns; nothing when they are empty. */
export function drawnRow(
	sheet: Sheet,
	row: number,
	{ startColumn, endColumn }: Pick<BlockPlace, 'startColumn' | 'endColumn'>,
	version: number,
	showsCodes: boolean,
): RowPart | undefined {
	// A hidden row has size 0 and gives no part at all, before any of its cells is looked at.
	const height = shownSize(sheet, 'row', row);
	if (!height) return undefined;
	const [background, text, areas]: [Primitive[], CellText[], { rect: CellPositionRange }[]] = [[], [], []];
	/** Signs stand on paper too, and arrows don't. */
	const [extras, marks]: [Primitive[], Primitive[]] = [[], []];
	// The furthest place drawn so far. Columns are compared first and offsets only within the same
	// column, so [4, 10] lies beyond [3, 900].
	let reach: CellPosition | undefined;
	const reachTo = (position: CellPosition) => {
		if (!reach || position[0] > reach[0] || (position[0] === reach[0] && position[1] > reach[1]))
			reach = position;
	};
	// The first column that draws something. Together with `reach` it decides whether the row has
	// ink; a cell that only says how its next text will look sets neither.
	let start: number | undefined;
	const { headings } = sheet.filter;
	// Tells whether an arrow was drawn, so that a heading without text or fill still counts as
	// ink.
	const arrowAt = (at: Address) => {
		const width = shownSize(sheet, 'column', at.column);
		if (!width || !headings || !isWithin(headings, at)) return false;
		return marks.push(...drawnArrow(at, width, height, sheet.filter.isFiltering(at.column))) > 0;
	};
	// Filtered once for the row, so that the loop below searches only the ranges that cross it.
	const merged = sheet.merged.all.filter(({ first, last }) => row >= first.row && row <= last.row);
	for (let column = startColumn; column <= endColumn; column++) {
		const at = { column, row };
		const cells = merged.find((range) => isWithin(range, at));
		if (cells) {
			// The piece ends at the block's last column even where the merged cells go on; the
			// block behind draws its own.
			const piece = drawnPiece(
				sheet,
				cells,
				row,
				[column, Math.min(cells.last.column, endColumn)],
				showsCodes,
			);
			background.push(...piece.background);
			extras.push(...piece.extras);
			if (piece.text) text.push(piece.text);
			areas.push({ rect: piece.area });
			// Must come before the loop for the arrows, which moves `column` on.
			start ??= column;
			// Each column has its own arrow, also where several share a heading.
			for (; column <= piece.right[0]; column++) arrowAt({ column, row });
			// The loop for the arrows has left `column` one too far. It goes back to the last
			// column of the piece, and the outer loop then steps to the first cell behind it.
			column = piece.right[0];
			reachTo(piece.right);
			continue;
		}
		const width = shownSize(sheet, 'column', column);
		// Hidden columns are passed over only here, after the merged cells: a range whose first
		// column is hidden can still show in its others.
		if (!width) continue;
		if (arrowAt(at)) {
			reachTo([column, width]);
			start ??= column;
		}
		const look = sheet.conditions.lookAt(at);
		// The fill of a condition goes before the cell's own.
		const fill = look?.fill === undefined ? sheet.fillAt(at) : hexOf(look.fill);
		if (fill) {
			background.push(filledCells([column, 0], [row, 0], [column, width], [row, height], fill));
			reachTo([column, width]);
			start ??= column;
		}
		// The bar is pushed after the fill and so lies over it. What remains, the room that a sign
		// takes and a colour for the letters, goes on to the layout of the text.
		const { bar, sign, ...ofText } = drawnCondition(look, placesIn(at), width, height);
		background.push(...bar);
		extras.push(...sign);
		// An empty cell gives a text without letters, and only where its look differs from a plain
		// one. That adds no ink.
		if (!sheet.shownAt(at)) {
			if (fill || hasOwnLook(sheet.formats.at(at))) text.push(emptyText(sheet, at, height, fill));
			continue;
		}
		const drawn = drawnText(sheet, at, { width, height, fill, ...ofText }, showsCodes);
		if (!drawn) continue;
		start ??= column;
		text.push(drawn.text);
		reachTo(drawn.right);
		// A text that stays in its own cell leaves the grid as it is. One that runs on needs a
		// cover over all the columns it crosses, or the lines between them would cut through its
		// letters.
		if (drawn.covered === column) continue;
		const right: CellPosition = [drawn.covered, shownSize(sheet, 'column', drawn.covered)];
		areas.push({ rect: { x: [column, 0], y: [row, 0], right, bottom: [row, height] } });
	}
	// Without ink there may still be empty texts, which are sent as the only layer. With neither,
	// the row counts as empty.
	if (start === undefined || !reach)
		return text.length ? { row, version, content: { layers: { text } } } : undefined;
	const ink = { x: [start, 0], y: [row, 0], right: reach, bottom: [row, height] } as const;
	// Layers with nothing in them are left out: a length of 0 spreads to no key.
	const layers = {
		...(areas.length && { gridCover: [{ type: 'gridCover', areas } as GridCover] }),
		...(background.length && { background }),
		...(text.length && { text }),
		...(extras.length && { extras }),
		...(marks.length && { marks }),
	};
	return { row, version, content: { ink, layers } };
}

/** 0 for what is hidden. */
export function shownSize(sheet: Sheet, along: keyof Address, index: number): number {
	// Sizes are those at a zoom of one, where a pixel is as wide as a line of the grid. All
	// offsets here are in the same print twips.
	const places = sheet.placesAt(LINE);
	const axis = along === 'column' ? places.getColumnsGeometry() : places.getRowsGeometry();
	return axis.getElementData(index, 'printtwips')?.size ?? 0;
}

function filledCells(
	left: CellPosition,
	top: CellPosition,
	right: CellPosition,
	bottom: CellPosition,
	color: string,
): ColoredRectangle {
	// A bound is a pair of index and offset instead of a plain number, which the type doesn't
	// know; hence the cast.
	return { type: 'filledRectangle', bounds: [left, top, right, bottom] as never, color };
}

function hasOwnLook({ marks, across, down, isWrapped }: CellFormat): boolean {
	return marks !== 0 || across !== undefined || down !== undefined || isWrapped === true;
}

/** Where text will begin, and what it will look like. */
function emptyText(sheet: Sheet, at: Address, height: number, fill: string | undefined): CellText {
	const { column, row } = at;
	const format = sheet.formats.at(at);
	const { marks } = format;
	const [cellLeft] = sheet.areaOf(at);
	// Worked out as for the last line in `laidText`, so that letters typed later stand where this
	// run promised.
	const baseline = height - roomBelow(sheet, at) - baselineAbove(marks);
	const look = lookIn(sheet, format, fill);
	// There are no letters to take a place from, so one is given. The matrix is then dropped, as
	// `styled` gets the place in terms of the cell.
	const run = textRun([], { marks, size: sizeOf(marks), baseline, spacing: 0, look }, inCorner, [0, 0]);
	const { matrix: _, ...rest } = run;
	const children = [styled(rest, [column, sheet.textLeftOf(at, '') - cellLeft], [row, baseline])];
	return { type: 'tavloCellText', column, row, children };
}

/** Without `align`, the text says by itself where it stands. */
function lookIn(sheet: Sheet, format: CellFormat, fill?: string): Partial<RunPrimitive> {
	// Keys without a value are left out instead of being undefined: callers spread this over other
	// looks, and an undefined colour would wipe out the one that a condition chose.
	const [{ marks }, align] = [format, sheet.sideOf(format)];
	return {
		...(colourOf(marks) && { fontcolor: hexOf(colourOf(marks)) }),
		...(fill && { backdrop: fill }),
		...(align && { align }),
	};
}

/**
 * What the layout needs to know of a cell, or of several merged into one, in which case the sizes
 * are those of the whole range.
 */
interface Cell {
	width: number;
	height: number;
	fill?: string;
	/** At its left, by a sign. */
	taken: number;
	/** Where no other was chosen. */
	fontcolor?: string;
}

interface DrawnText {
	text: CellText;
	/** Where it ends, and the column of that. */
	right: CellPosition;
	/**
	 * The last column that the text reaches into; the cell's own when it doesn't run on.
	 */
	covered: number;
}

/** With as many decimals as there is room for. Nothing when the whole number has none. */
function rounded(sheet: Sheet, at: Address, marks: number, room: number): string | undefined {
	// Tries one decimal less at a time, rounding from the full text each time and not from the
	// last try. With 3.14159 the tries are 3.1416, 3.142, 3.14, 3.1 and 3, if MOST_DECIMALS allows
	// five. A text without decimals never enters the loop.
	const text = sheet.shownAt(at);
	const decimals = /^-?\d+\.(\d+)$/.exec(text)?.[1].length ?? 0;
	for (let count = Math.min(decimals, MOST_DECIMALS) - 1; count >= 0; count--) {
		const shorter = writeNumber(Number(text).toFixed(count), undefined, sheet.language);
		if (widthOfText(shorter, marks) <= room) return shorter;
	}
	return undefined;
}

function drawnText(sheet: Sheet, at: Address, cell: Cell, showsCodes: boolean): DrawnText | undefined {
	const { width, height } = cell;
	const { column, row } = at;
	const { isWrapped } = sheet.formats.at(at);
	// Offsets are kept relative to this cell, also where they go beyond its width; the loop below
	// finds the column in which the text really ends.
	const laid = laidText(sheet, at, cell, showsCodes, placesIn(at));
	if (!laid) return undefined;
	const { children, left, right, height: textHeight } = laid;

	/** The next cell that has a content: there the text ends. */
	let end = column + 1;
	let [last, inLast] = [column, right];
	let lastWidth = width;
	// Goes over empty neighbours until the text ends, turning its right end into an offset within
	// the column reached. With columns of 1000 and a right end at 2300, it becomes 1300 in the
	// next column and 300 in the one after, where the loop stops. A wrapped text stays in its
	// cell.
	if (!isWrapped) {
		while (inLast > lastWidth && end <= column + OVERFLOW && end < sheet.columns.count) {
			const next = { column: end, row };
			// Merged cells stop the text even when they are empty.
			if (sheet.shownAt(next) || sheet.merged.at(next)) break;
			inLast -= lastWidth;
			last = end++;
			lastWidth = shownSize(sheet, 'column', last);
		}
	}
	// A text that comes within a grid line of the last edge is cut too, as is one that begins left
	// of its cell or is higher than the row. Others go without a mask.
	const isCut = inLast > lastWidth - LINE || left < 0 || textHeight > height;
	const edge: CellPosition = [last, Math.min(inLast, lastWidth)];
	if (!isCut) return { text: { type: 'tavloCellText', column, row, children }, right: edge, covered: last };
	// Ends one line short at the right and below, so that the cut text leaves the grid visible
	// there.
	const clip = rectangle([column, 0], [row, 0], [last, lastWidth - LINE], [row, height - LINE]);
	const cut = [{ type: 'mask', clip, children } as Primitive];
	return { text: { type: 'tavloCellText', column, row, children: cut }, right: edge, covered: last };
}

/** From a place in a cell, or in several that are one, to that of the grid. */
export interface Places {
	across(x: number): CellPosition;
	down(y: number): CellPosition;
}

/**
 * The offset is taken as it is, even past the edge of the cell. Merged cells need `placesAcross`
 * instead, since their text is cut by row and block.
 */
const placesIn = ({ column, row }: Address): Places => ({
	across: (x) => [column, x],
	down: (y) => [row, y],
});

interface LaidText {
	children: Primitive[];
	/** From the corner of the cell. */
	left: number;
	right: number;
	/**
	 * From the top of the cell, or of the whole merged range. Below zero when the text is higher
	 * than its room.
	 */
	top: number;
	height: number;
}

/** Nothing where there is nothing to see. */
function laidText(
	sheet: Sheet,
	at: Address,
	{ width, height, fill, taken, fontcolor }: Cell,
	showsCodes: boolean,
	places: Places,
): LaidText | undefined {
	const format = sheet.formats.at(at);
	const { marks, isWrapped } = format;
	// With codes shown, a formula appears as it was written, and is then treated as text: no
	// rounding, no number signs, and always at the left.
	const formula = showsCodes && isFormula(sheet.textAt(at)) ? sheet.ownTextAt(at, sheet.language) : undefined;
	const lines = linesOf(sheet, at, formula);
	const [cellLeft] = sheet.areaOf(at);
	const wide = widthOfText(lines[0], marks);
	const room = width - 2 * PADDING - taken;
	// Only numbers are made to fit; a wide text runs on or is cut. The first line alone is
	// measured and replaced.
	if (!isWrapped && !formula && wide > room && sheet.isNumberAt(at)) {
		// A chosen number format or a time fixes how the value must look, so only plain numbers
		// may lose decimals.
		const isNumber = !format.number && sheet.timeAt(at) === undefined;
		const shorter = isNumber ? rounded(sheet, at, marks, room) : undefined;
		// A number that can't be shortened may still use the padding, and gives way to signs only
		// when it is wider than that too. With a room of 500 and a sign 120 wide there are 4 of
		// them; at least one is drawn even when the room is below zero.
		if (shorter !== undefined) lines[0] = shorter;
		// Part of a number would be another number.
		else if (wide > width - taken)
			lines[0] = '#'.repeat(Math.max(1, Math.floor(room / widthOfText('#', marks))));
	}
	const lineHeight = lineHeightOf(marks);
	// The lower edge of the last line. The other lines are counted upwards from it.
	const ground = height - roomBelow(sheet, at, lines.length);
	const children: Primitive[] = [];
	let [left, right] = [0, 0];
	for (const [index, line] of lines.entries()) {
		// A blank line draws nothing but keeps its height, since the baselines go by the index and
		// the total height by the number of lines.
		if (!line.trim()) continue;
		const indent = Math.max(taken, formula ? PADDING : sheet.textLeftOf(at, line) - cellLeft);
		// Three lines of 300 on a ground of 1000 have their lower edges at 400, 700 and 1000; the
		// letters stand `baselineAbove` higher.
		const baseline = ground - (lines.length - 1 - index) * lineHeight - baselineAbove(marks);
		// The order matters: a colour set on the cell itself replaces the one from the condition.
		const look = { ...(fontcolor && { fontcolor }), ...lookIn(sheet, format, fill) };
		const letters = lettersOf(line, marks, indent);
		const writing = { marks, size: sizeOf(marks), baseline, spacing: 0, look };
		children.push(...runsOf(sheet, letters, writing, places));
		left = Math.min(left, indent);
		right = Math.max(right, rightOf(letters));
	}
	if (!children.length) return undefined;
	const textHeight = lines.length * lineHeight;
	return { children, left, right, top: ground - textHeight, height: textHeight };
}

/** What one row of a block shows of merged cells. */
interface Piece {
	/**
	 * Reaches to the end of the whole merged range, not just of this row's piece.
	 */
	area: CellPositionRange;
	background: Primitive[];
	text?: CellText;
	extras: Primitive[];
	right: CellPosition;
}

/** Each row has its own piece of the text: any of them may be out of sight, or in another pane. */
function drawnPiece(
	sheet: Sheet,
	cells: CellRange,
	row: number,
	[from, to]: readonly [from: number, to: number],
	showsCodes: boolean,
): Piece {
	const { first, last } = cells;
	const sizeAlong = (along: keyof Address, index: number) => shownSize(sheet, along, index);
	const right: CellPosition = [to, sizeAlong('column', to)];
	const bottom: CellPosition = [row, sizeAlong('row', row)];
	// Look, fill and text all come from the first cell of the range, whichever row is drawn.
	const look = sheet.conditions.lookAt(first);
	const color = look?.fill === undefined ? sheet.fillAt(first) : hexOf(look.fill);
	// The line of the grid behind each of them is covered by the one before.
	const area: CellPositionRange = {
		...{ x: [from, 0], y: [row, 0] },
		right: [last.column, sizeAlong('column', last.column)],
		bottom: [last.row, sizeAlong('row', last.row)],
	};
	// Leaves the line of the grid free only at the outer edges of the range. Within it the pieces
	// of neighbouring rows and blocks must meet without a gap.
	const inLine = (position: CellPosition, isLast: boolean): CellPosition =>
		isLast ? [position[0], Math.max(0, position[1] - LINE)] : position;
	const ends = [inLine(right, to === last.column), inLine(bottom, row === last.row)] as const;
	const clip = rectangle([from, 0], [row, 0], ...ends);
	const cut = (children: Primitive[]): Primitive[] =>
		children.length ? [{ type: 'mask', clip, children } as Primitive] : [];
	// Bar, sign and text are laid out once for the size of the whole range, then cut to this
	// piece. That way the pieces of all rows fit together.
	const [, top, width, height] = sheet.areaBetween(cells);
	const places = placesAcross(sheet, cells);
	const { bar, sign, ...ofText } = drawnCondition(look, places, width, height);
	const fill = color ? [filledCells([from, 0], [row, 0], right, bottom, color)] : [];
	const piece: Piece = { area, right, background: [...fill, ...cut(bar)], extras: cut(sign) };
	const cell = { width, height, fill: color, ...ofText };
	// No width means that all the columns are hidden.
	const laid = width ? laidText(sheet, first, cell, showsCodes, places) : undefined;
	const [, rowTop, , rowHeight] = sheet.areaBetween({ first: { ...first, row }, last: { ...first, row } });
	const children: Primitive[] = [];
	// The text goes only to rows that it touches. Text from 200 to 500 in rows of 300 shows in the
	// first two; one that ends exactly at 300 doesn't reach the second.
	if (laid && laid.top < rowTop + rowHeight - top && laid.top + laid.height > rowTop - top) {
		children.push(...cut(laid.children));
	}
	// Clients find there what the next text will look like.
	if (row === first.row && from === first.column) {
		children.push(...emptyText(sheet, first, height, color).children!);
	}
	if (!children.length) return piece;
	// The text carries the address of the first cell, even on a piece for a later row.
	return { ...piece, text: { type: 'tavloCellText', ...first, endColumn: last.column, children } };
}

/**
 * Offsets from the corner of the range become places in the column or row where they fall. With
 * two columns of 1000, an offset of 1300 is 300 in the second.
 */
function placesAcross(sheet: Sheet, { first, last }: CellRange): Places {
	const places = sheet.placesAt(LINE);
	const along = (axis: SheetDimension, start: number, end: number) => {
		const begin = axis.getElementData(start, 'printtwips')?.startpos ?? 0;
		return (offset: number): CellPosition => {
			const place = begin + offset;
			// Kept within the range: beyond its end the last index stays and the offset grows past
			// its size, and before its start the offset goes below zero.
			const index = Math.max(start, Math.min(end, axis.getIndexFromPos(place, 'printtwips')));
			return [index, place - (axis.getElementData(index, 'printtwips')?.startpos ?? 0)];
		};
	};
	return {
		across: along(places.getColumnsGeometry(), first.column, last.column),
		down: along(places.getRowsGeometry(), first.row, last.row),
	};
}

const rightOf = (letters: readonly Letter[]) => letters.reduce((most, { right }) => Math.max(most, right), 0);

/**
 * Neither moves nor scales, so runs keep their distances from the corner of the cell.
 */
const inCorner = new Placed({ left: 0, top: 0, scale: 1 });

/** Letters that look the same, at their place in the cell. */
function runsOf(
	sheet: Sheet,
	letters: readonly Letter[],
	writing: Writing,
	{ across, down }: Places,
): Primitive[] {
	// Printable ASCII needs no splitting and makes a single run. One other character, such as an
	// é, sends the whole line through `piecesOf`.
	const isPlain = letters.every(({ character }) => character >= ' ' && character <= '~');
	const pieces = isPlain ? [letters] : piecesOf(letters, writing);
	return Array.from(pieces, (own) => {
		const piece = sheet.isRightToLeft ? turnedInLine(own, letters) : own;
		const { matrix, ...run } = textRun(piece, writing, inCorner);
		// The last two of the matrix's six numbers are the place of the run. They are given as
		// places in cells instead, and the matrix is left out.
		const [x, y] = matrix!.slice(4);
		const rules = rulesAlong(piece, writing).map(
			([left, top, right, bottom]): ColoredArea => ({
				type: 'polyPolygonColor',
				path: rectangle(across(left), down(top), across(right), down(bottom)),
			}),
		);
		return styled({ ...run, ...decorated(rules, writing) }, across(x), down(y));
	});
}

function decorated(rules: readonly Primitive[], { marks }: Writing): Partial<RunPrimitive> {
	if (!rules.length) return {};
	// The flags go with the rules themselves; a run without rules stays an ordinary text.
	const [underline, strikeout] = [Mark.underline, Mark.strikeout].map((mark) => Boolean(marks & mark));
	return { type: 'textDecoratedPortion', decorationsInTextColor: rules, underline, strikeout };
}

/** The lines under and through letters. */
function rulesAlong(letters: readonly Letter[], { marks, size, baseline }: Writing): number[][] {
	// At a size of 200 and a baseline of 1000, the underline lies from 1020 to 1033 and the
	// strikeout from 950 to 963, after rounding.
	const tops = [
		...(marks & Mark.underline ? [baseline + size / 10] : []),
		...(marks & Mark.strikeout ? [baseline - size / 4] : []),
	];
	const [left, right] = [letters[0]?.left ?? 0, letters.at(-1)?.right ?? 0];
	return tops.map((top) => [left, top, right, top + size / 16].map(Math.round));
}

function rectangle(left: CellPosition, top: CellPosition, right: CellPosition, bottom: CellPosition): string {
	// Each corner is written as index:offset, first the column and then the row. From column 2 to
	// 400 within column 3, and down to 300 in row 5, this gives M2:0 5:0L3:400 5:0L3:400 5:300L2:0
	// 5:300Z.
	const [x1, y1, x2, y2] = [left, top, right, bottom].map(
		([index, offset]) => `${index}:${Math.round(offset)}`,
	);
	return `M${x1} ${y1}L${x2} ${y1}L${x2} ${y2}L${x1} ${y2}Z`;
}

/** From the lower edge of a line up to where its letters stand. */
function baselineAbove(marks: number): number {
	const size = sizeOf(marks);
	// Half of what the line has more than its letters lies below them, and then comes their
	// descent. If ASCENT were 0.9 and DESCENT 0.2, a size of 200 in a line of 300 would give 40 +
	// 40 = 80.
	return (lineHeightOf(marks) - (ASCENT + DESCENT) * size) / 2 + DESCENT * size;
}

/** The borders of a block's cells, and those that its neighbours begin with: they lie on the same lines of the grid. */
export function drawnBorders(sheet: Sheet, place: BlockPlace, version: number): BlockPart {
	const { startRow, startColumn, endRow, endColumn } = place;
	const drawnAt = sheet.borders.find();
	if (!drawnAt) return { version, content: {} };
	// Looks one column and row further than the block, because the lines at its far edges are the
	// left and top sides of the next cells.
	const merged = sheet.merged.in({
		first: { column: startColumn, row: startRow },
		last: { column: endColumn + 1, row: endRow + 1 },
	});
	/** There are none within merged cells. */
	const lineAt = (side: 'left' | 'top', at: Address) => {
		// A line is asked for as the left or top side of a cell, so the cell before it is the
		// other one that it touches. Only when one range holds both does the line fall away.
		const before = side === 'left' ? { ...at, column: at.column - 1 } : { ...at, row: at.row - 1 };
		const isInside = merged.some((range) => isWithin(range, at) && isWithin(range, before));
		return isInside ? undefined : drawnAt(side, at);
	};
	const [lines, gaps]: Primitive[][] = [[], []];
	const last = sheet.nearest({ column: endColumn + 1, row: endRow + 1 });
	for (const side of ['left', 'top'] as const) {
		const isLeft = side === 'left';
		// `along` is the direction in which a line runs, and `across` the one in which the lines
		// are counted: a left side runs along the rows, at a column.
		const [along, across] = isLeft ? (['row', 'column'] as const) : (['column', 'row'] as const);
		const [from, to] = isLeft ? [startRow, last.row] : [startColumn, last.column];
		const [first, end] = isLeft ? [startColumn, last.column] : [startRow, last.row];
		for (let index = first; index <= end; index++) {
			/** Cells beside each other mostly have the same line. */
			let stretch: { line: Line; start: number } | undefined;
			// One step more than there are cells. It has no line, and so closes a stretch that
			// lasts to the end.
			for (let cell = from; cell <= to + 1; cell++) {
				const at = { [along]: cell, [across]: index } as unknown as Address;
				const line = cell <= to ? lineAt(side, at) : undefined;
				// Goes on while the line stays the same, also while there is none. If cells 3 to 5
				// are alike and 6 differs, one stroke is drawn at 6, from the start of 3 to the
				// end of 5.
				if (line === stretch?.line || (line && stretch && isSameLine(line, stretch.line))) continue;
				if (stretch) {
					const size = shownSize(sheet, along, cell - 1);
					const ends: CellPosition[] = [
						[stretch.start, 0],
						[cell - 1, size],
					];
					lines.push(drawnLine(isLeft, index, ends, stretch.line));
					if (stretch.line.inner) gaps.push(drawnGap(isLeft, index, ends, stretch.line));
				}
				stretch = line && { line, start: cell };
			}
		}
	}
	if (!lines.length) return { version, content: {} };
	const ink = {
		x: [startColumn, 0],
		y: [startRow, 0],
		right: [endColumn, shownSize(sheet, 'column', endColumn)],
		bottom: [endRow, shownSize(sheet, 'row', endRow)],
	} as const;
	// The gaps of double lines go on around the corners.
	return { version, content: { ink, layers: { borders: [...lines, ...gaps] } } };
}

/**
 * By value, as cells may have equal lines in separate objects.
 */
function isSameLine(a: Line, b: Line): boolean {
	return a.colour === b.colour && a.outer === b.outer && a.inner === b.inner && a.distance === b.distance;
}

/** Where a line of the grid has its middle, behind the edge that its cells have for the client. */
const MIDDLE = LINE / 2;

/** On the edge of a column or row, from one place along it to another. */
function drawnLine(isLeft: boolean, edge: number, ends: readonly CellPosition[], line: Line): Primitive {
	// The left side of column 4 along rows 2 and 3, with row 3 300 high, runs from 4:7.5 2:7.5 to
	// 4:7.5 3:307.5.
	const [start, end] = ends.map(([index, offset]) => {
		const [along, across] = [`${index}:${offset + MIDDLE}`, `${edge}:${MIDDLE}`];
		return isLeft ? `${across} ${along}` : `${along} ${across}`;
	});
	const look: LineValues = {
		color: hexOf(line.colour),
		width: Math.max(LINE, widthOfLine(line)),
		linecap: 'square',
	};
	return { type: 'polygonStroke', path: `M${start}L${end}`, line: look } as Primitive;
}

function drawnGap(isLeft: boolean, edge: number, ends: readonly CellPosition[], line: Line): Primitive {
	// A double line is one wide stroke with a strip of paper laid over its middle. With outer,
	// distance and inner of 15 each, the stroke is 45 wide around 7.5, and the strip goes from 0
	// to 15.
	const start = MIDDLE - widthOfLine(line) / 2 + line.outer;
	const end = start + line.distance;
	const [[first, from], [last, to]] = ends;
	// Lengthwise the strip begins and ends where a crossing gap of the same line would, so that
	// the two meet at a corner.
	const along: CellPosition[] = [
		[first, from + start],
		[last, to + end],
	];
	const across: CellPosition[] = [
		[edge, start],
		[edge, end],
	];
	const [[left, right], [top, bottom]] = isLeft ? [across, along] : [along, across];
	return filledCells(left, top, right, bottom, PAPER);
}

function widthOfLine({ outer, distance, inner }: Line): number {
	// Without an inner line it is a single one, and the distance doesn't count.
	return inner ? outer + distance + inner : outer;
}

const PAPER = '#FFFFFF';

/** The text that somebody writes in a cell. It lies over the cells behind it; names of cells have their colours there. */
export function drawnEdit(sheet: Sheet, at: Address): Omit<SheetTextEdit, 'viewId'> {
	const [cellLeft, cellTop, width] = sheet.areaOf(at);
	const format = sheet.formats.at(at);
	const { marks } = format;
	const text = sheet.ownTextAt(at);
	const references = referencesIn(text);
	const [grounds, runs]: [Primitive[], Primitive[]] = [[], []];
	// These lines are placed on the sheet; taking off the corner of the cell makes them relative
	// to it, like everything else drawn here.
	for (const [paragraph, { start, end, left, top, height }] of writtenLines(sheet, at).entries()) {
		const line = text.slice(start, end);
		const letters = lettersOf(line, marks, left - cellLeft);
		const lineTop = top - cellTop;
		const right = rightOf(letters);
		// Only a line that leaves the cell needs a ground of its own, from the cell's right edge
		// to just behind its last letter.
		if (right > width) {
			const bounds = [width - LINE, lineTop, right + LINE, lineTop + height - LINE];
			grounds.push({ type: 'filledRectangle', bounds, color: PAPER } as ColoredRectangle);
		}
		const baseline = lineTop + height - baselineAbove(marks);
		// Draws the letters from one offset of the line up to, but not including, another. Without
		// letters it still makes one empty run, which needs its place given.
		const write = (from: number, to: number, fontcolor?: string) => {
			const place = { paragraph, lineHeight: height, lineAscent: baseline - lineTop };
			const look = { ...lookIn(sheet, format), ...place, ...(fontcolor && { fontcolor }) };
			const own = letters.filter(({ offset }) => offset >= from && offset < to);
			const writing = { marks, size: sizeOf(marks), baseline, spacing: 0, look };
			for (const next of own.length ? piecesOf(own, writing) : [[]]) {
				const piece = sheet.isRightToLeft ? turnedInLine(next, letters) : next;
				const run = textRun(piece, writing, inCorner, piece.length ? undefined : [0, left - cellLeft]);
				const [textPosition, textLength] = [piece[0]?.offset ?? from, run.text!.length];
				const rules = rulesAlong(piece, writing).map(
					(bounds): ColoredRectangle => ({ type: 'filledRectangle', bounds }),
				);
				// Holds the text of the whole line, with position and length saying which part of
				// it this run draws.
				runs.push({ ...run, text: line, textPosition, textLength, ...decorated(rules, writing) });
			}
		};
		let written = 0;
		// The parts between names are written without a colour of their own. For =A1+B2 with both
		// names found, the runs cover 0 to 1, 1 to 3, 3 to 4 and 4 to 6. The names must come in
		// the order of the text, as `written` only moves on.
		for (const { from, to, colour } of references) {
			if (from < start || to > end) continue;
			if (from - start > written) write(written, from - start);
			write(from - start, to - start, `#${colour}`);
			written = to - start;
		}
		// The rest behind the last name. An empty line gets its run here too.
		if (written < line.length || !line) write(written, line.length);
	}
	const { last: end } = sheet.merged.cellsAt(at);
	const place = isSame(end, at) ? at : { ...at, endColumn: end.column, endRow: end.row };
	// The grounds go first, or they would cover the letters.
	return { ...place, background: PAPER, primitives: [...grounds, ...runs] };
}

/**
 * The same line height and ascent that `drawnEdit` gives to unmarked text, here with the baseline
 * at 0.
 */
const plainWriting: Writing = {
	...{ marks: 0, size: sizeOf(0), baseline: 0, spacing: 0 },
	look: { lineHeight: lineHeightOf(0), lineAscent: lineHeightOf(0) - baselineAbove(0) },
};

/** For typing that shows ahead of the server. */
export const plainText: PlainText = {
	run: textRun([], plainWriting, inCorner, [0, 0]),
	left: PADDING,
	above: baselineAbove(0),
};
