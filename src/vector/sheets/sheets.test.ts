/*
 * Tests how blocks of sheet rows are updated, stripped of cell text and cut into strips, and how
 * cell positions become places on whole pixels. A position is a pair of index and offset in twips,
 * or "index:offset" within a path. Blocks come from tavloUpdatedBlock, fed with hand-made updates,
 * and a real SheetGeometry of uniform cells gives the places at a zoom. The tests share helpers
 * but no changing state, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import { SheetGeometry } from '../../geometry/sheet/SheetGeometry';
import type { Primitive } from '../../protocol/vectors/primitives';
import type { BlockPart, CellPositionRange, SheetBlockUpdate } from '../../protocol/vectors/sheets';
import {
	joinCellRanges,
	type PlacedRange,
	type SheetBlock,
	tavloApplyTextStyles,
	tavloBlockWithoutCellText,
	tavloTextStrips,
	tavloUpdatedBlock,
} from './blocks';
import { tavloCellMap, tavloIndexShift } from './cellMaps';
import { tavloHeldBlocks } from './heldBlocks';
import { mirrorTextRun } from './mirroredText';
import { Placer, tavloPlacedBlock } from './placement';
import { onWholePixels } from './wholePixels';

const range = (column: number, row: number): CellPositionRange => ({
	x: [column, 0],
	y: [row, 0],
	right: [column, 1000],
	bottom: [row, 250],
});
const text = (column: number, row: number, type = 'tavloCellText') => ({ type, column, row }) as Primitive;
const row = (row: number, ...layers: Primitive[]) => ({
	row,
	version: 1,
	content: { ink: range(0, row), layers: { text: layers } },
});
/**
 * Without `from` an update describes a whole block, and with it a change on top of that version.
 * `more` is spread last, so it overrides the defaults.
 */
const update = (rows: SheetBlockUpdate['rows'], more: Partial<SheetBlockUpdate> = {}): SheetBlockUpdate => ({
	...{ blockRow: 0, blockColumn: 0, startRow: 0, startColumn: 0, endRow: 63, endColumn: 15 },
	...{ version: 5, bounds: range(0, 0), rows },
	...more,
});

test('a change keeps the rows that it leaves alone, and only fits what it was made for', () => {
	const borders: BlockPart = { version: 1, content: { layers: { borders: [text(0, 0, 'polygonStroke')] } } };
	// The rows come as 7 before 3, but the block must have them in ascending order. The third
	// argument, 6, becomes `current`, not the update's own version 5.
	const whole = tavloUpdatedBlock(
		undefined,
		update([row(7, text(1, 7)), row(3, text(1, 3))], { borders }),
		6,
	)!;
	expect([...whole.rows.keys()]).toEqual([3, 7]);
	expect([whole.current, whole.content.layers.text]).toEqual([6, [text(1, 3), text(1, 7)]]);
	// A change needs a block that is at least as new as its `from`: one held at 6 can't take a
	// change from 7, and with nothing held there is no base at all.
	for (const [held, from] of [
		[whole, 7],
		[undefined, 1],
	] as const) {
		expect(tavloUpdatedBlock(held, update([], { from }), 8)).toBeUndefined();
	}
	// A row with empty content is taken out, so 3 goes and 9 comes in. Row 7 has to stay the very
	// same object, hence `toBe`.
	const gone = { row: 3, version: 8, content: {} };
	const next = tavloUpdatedBlock(whole, update([gone, row(9)], { from: 6, version: 8 }), 8)!;
	expect([...next.rows.keys()]).toEqual([7, 9]);
	expect(next.rows.get(7)).toBe(whole.rows.get(7));
	expect(next.borders).toBe(whole.borders);
	// Borders with empty content remove the ones held, while an empty list of rows removes
	// nothing.
	const bare = tavloUpdatedBlock(next, update([], { from: 8, borders: { version: 9, content: {} } }), 9)!;
	expect([bare.borders, bare.rows.size]).toEqual([undefined, 2]);

	// Only row 3 has text in a named cell. Row 7 has its text in column 1, not 2, so it isn't even
	// copied.
	const written = tavloBlockWithoutCellText(whole, [
		{ column: 1, row: 3 },
		{ column: 2, row: 7 },
	]);
	expect(written.rows.get(3)!.content.layers!.text).toEqual([]);
	expect(written.rows.get(7)).toBe(whole.rows.get(7));
});

test('ranges of cells go by the index first', () => {
	const [a, b] = [range(2, 3), { ...range(3, 3), x: [3, 5] as const }];
	// In the same column the smaller offset wins, 5 before 10. Below, column 2 comes before column
	// 3 although its offset of 900 is larger than 5.
	expect(joinCellRanges({ ...a, x: [3, 10] }, b)!.x).toEqual([3, 5]);
	expect(joinCellRanges({ ...a, x: [2, 900] }, b)).toEqual({ ...b, x: [2, 900] });
});

test('runs of text take the looks that they name, at any depth', () => {
	const run = { type: 'textSimplePortion', style: 'a', x: [1, 40], y: [3, 200] };
	const placed = { type: 'textSimplePortion', style: 'a', matrix: [1, 0, 0, 1, 0, 0] };
	const unknown = { type: 'textSimplePortion', style: 'b', x: [1, 40] };
	// The styles are written into the list itself, so a clone keeps `unknown` as it was for the
	// comparison. A run with `x` and `y` gets a matrix scaled by its font size, one with a matrix
	// keeps it, and a style without an entry leaves the run alone.
	const list = structuredClone([{ type: 'tavloCellText', children: [run, placed, unknown] }]);
	tavloApplyTextStyles(list, { a: { fontSize: 200, weight: 8 } });
	expect(list[0].children).toEqual([
		{ type: 'textSimplePortion', fontSize: 200, weight: 8, matrix: [200, 0, 0, 200, [1, 40], [3, 200]] },
		{ type: 'textSimplePortion', fontSize: 200, weight: 8, matrix: [1, 0, 0, 1, 0, 0] },
		unknown,
	]);
});

test('strips begin with the block, and are as large as their rows', () => {
	const part = (y: number, layers = { text: [text(0, 0)] }): BlockPart<PlacedRange> => ({
		version: 1,
		content: { ink: { x: 0, y, width: 100, height: 10 }, layers },
	});
	// Strips of 16 rows count from row 64: 64 to 79 are strip 0, 80 to 95 strip 1. Row 64 has no
	// text and doesn't count, so strip 0 is only as high as row 79. Strip 1 reaches from 160 to
	// 310 + 10, which is 160.
	const rows = new Map([
		[64, part(0, { text: [] })],
		[79, part(150)],
		[80, part(160)],
		[95, part(310)],
	]);
	const strips = tavloTextStrips({ rows, startRow: 64 }, 16);
	expect(strips.map(({ strip, parts, ink }) => [strip, parts.length, ink.height])).toEqual([
		[0, 1, 10],
		[1, 2, 160],
	]);
});

/** 100 columns of 1024 twips and as many rows of 255; some are hidden. */
function geometryOf(twipsPerPixel: number, hidden = '0:99 ', hiddenRows = hidden): SheetGeometry {
	const geometry = new SheetGeometry();
	geometry.setTileGeometryData(twipsPerPixel, twipsPerPixel, 1);
	// Flags are written as the first state with the last index it holds for, then the last index
	// of each following state, which flips every time. '0:1 3 99 ' shows 0 and 1, hides 2 and 3
	// and shows 4 to 99.
	const plain = { filtered: '0:99 ' };
	geometry.update({
		...{ part: 0, maxtiledcolumn: '99', maxtiledrow: '99' },
		columns: { ...plain, sizes: '1024:99 ', hidden },
		rows: { ...plain, sizes: '255:99 ', hidden: hiddenRows },
	});
	return geometry;
}

test('each cell begins on its pixel, and what is in it keeps its share', () => {
	// Columns 2 and 3 are hidden.
	const map = tavloCellMap(geometryOf(15, '0:1 3 99 ').getColumnsGeometry(), 15);
	// 1024 twips are 68.27 pixels of 15, cut to 68, so column 1 begins at 1020 and ends at 2040.
	// Offset 512 is half of the column and lands at 1020 + 510. Hidden columns have no width: each
	// place in them is 2040, where column 4 begins.
	expect([map(1, 0), map(1, 512), map(1, 1024), map(2, 0), map(3, 500), map(4, 0)]).toEqual([
		...[1020, 1530, 2040],
		...[2040, 2040, 2040],
	]);
	// The last column is 99.
	expect(map(100, 0)).toBeNaN();
});

test('indexes follow what was put in and taken out, one after the other', () => {
	const shift = (...steps: [at: number, by: number][]) =>
		tavloIndexShift(
			steps.map(([at, by]) => ({ axis: 'rows', at, by })),
			'rows',
		);
	// A removal names the index behind what goes: 5, 6 and 7 are taken out, and 8 becomes 5. The
	// flag marks indexes that are gone themselves; they all point to the place where the gap
	// closed.
	const removed = shift([8, -3]);
	expect([4, 5, 7, 8].map((index) => Object.values(removed(index)))).toEqual([
		...[
			[4, false],
			[5, true],
			[5, true],
			[5, false],
		],
	]);
	expect(shift([5, 2])(5).index).toBe(7);
	// Each step takes the result of the one before: 12 becomes 14 by the insertion, then 13 by the
	// removal.
	expect(shift([10, 2], [5, -1])(12).index).toBe(13);
});

const identity = { a: 1, d: 1, e: 0, f: 0 };
/**
 * Both maps ignore the index and return the offset, so expected places can be read straight from
 * the input.
 */
const plain = (pixel: number) =>
	new Placer({
		mapColumn: (_, offset) => offset,
		mapRow: (_, offset) => offset,
		printColumn: () => 0,
		printRow: () => 0,
		tileOrigin: { x: 0, y: 0 },
		pixel,
		mirrored: false,
	});

test.each([
	['a thin area', 'M0 0L100 0L100 10L0 10Z', 15, 'M0 5L100 5'],
	['one that is thicker than a pixel', 'M0 0L100 0L100 10L0 10Z', 10, undefined],
	['one with five corners', 'M0 0L50 0L100 0L100 10L0 10Z', 15, undefined],
	['one of two pieces', 'M0 0L100 0M100 10L0 10Z', 15, undefined],
	['a curve', 'M0 0C100 0 100 10 0 10Z', 15, undefined],
])('%s of a border is a line or none', (_, path, pixel, line) => {
	// The area is 10 thick. With a pixel of 15 it becomes a line along its middle, y = 5, as wide
	// as the pixel; with a pixel of 10 it is no longer thinner than one and stays an area.
	const found = plain(pixel).thinBorderLine(path, '#FF0000', identity);
	expect(found).toEqual(
		line && { type: 'polygonStroke', path: line, line: { color: '#FF0000', width: pixel } },
	);
});

test('borders are whole pixels wide, and transforms keep their children in place', () => {
	const stroke = (width: number) => ({ type: 'polygonStroke', line: { width } }) as Primitive;
	const widthOf = (width: number, borders: boolean) =>
		(plain(15).primitive(stroke(width), identity, borders) as unknown as { line: { width: number } }).line
			.width;
	// As borders, 7 is raised to one pixel and 23 rounds to two, but 0 stays 0. Other strokes keep
	// their width.
	expect([widthOf(7, true), widthOf(23, true), widthOf(0, true), widthOf(7, false)]).toEqual([15, 30, 0, 7]);

	const child = { type: 'polyPolygonColor', path: 'M0:300 0:100L0:500 0:100Z' } as Primitive;
	const upright = { type: 'transform', matrix: [2, 0, 0, 1, 100, 0], children: [child] } as Primitive;
	// The matrix stays, so the child's places are taken back through it: 300 becomes (300 - 100) /
	// 2 = 100, and 500 becomes 200.
	expect(plain(15).primitive(upright, identity, false)).toEqual({
		...upright,
		children: [{ ...child, path: 'M100 100L200 100Z' }],
	});
	const turned = { ...upright, matrix: [0, 1, 1, 0, [0, 70], [0, 80]] } as Primitive;
	// With a turned matrix only its own shift is placed; the children keep their cell positions.
	expect(plain(15).primitive(turned, identity, false)).toEqual({ ...turned, matrix: [0, 1, 1, 0, 70, 80] });
});

test.each([
	[{ text: 'abc', advances: [100, 120, 80] }, 1300],
	[{ text: 'abc', advances: [100, 120] }, 1000],
	[{ textLength: 2, advances: [100, 120, 80] }, 1220],
])('a run on a sheet from right to left ends where it began: %j', (fields, x) => {
	const run = { type: 'textSimplePortion', matrix: [240, 0, 0, 240, 1000, 500], ...fields };
	// The run is changed in place. Its start moves by the sum of the advances of its letters: 300
	// for all three, 220 for a length of 2. With fewer advances than letters it is mirrored but
	// not moved.
	mirrorTextRun(run);
	expect(run.matrix).toEqual([-240, 0, 0, 240, x, 500]);
});

test('a block has its places at each zoom, with its fills and borders on whole pixels', () => {
	const fill = {
		type: 'filledRectangle',
		bounds: [
			[1, 0],
			[1, 0],
			[1, 1024],
			[1, 255],
		],
	} as unknown as Primitive;
	const line = { width: 15, linecap: 'square' };
	// The centre is half a width inside the cell, so the line's upper edge lies on the top of row
	// 1.
	const border = { type: 'polygonStroke', path: 'M1:7.5 1:7.5L1:1031.5 1:7.5', line } as Primitive;
	const borders: BlockPart = { version: 1, content: { ink: range(1, 1), layers: { borders: [border] } } };
	const part = { row: 1, version: 1, content: { ink: range(1, 1), layers: { background: [fill] } } };
	const block = tavloUpdatedBlock(undefined, update([part], { borders }), 5) as SheetBlock;
	for (const pixel of [15, 12, 7.5, 11.3]) {
		const placed = onWholePixels(tavloPlacedBlock(block, geometryOf(pixel), pixel)!, pixel);
		// Cells are cut to whole pixels, not rounded: at 11.3 twips a column has 90 pixels and a
		// row 22.
		const [width, height] = [Math.floor(1024 / pixel), Math.floor(255 / pixel)];
		const { bounds } = placed.rows.get(1)!.content.layers!.background![0] as unknown as { bounds: number[] };
		// Rounded because a quotient such as 89.9999999 would leave a remainder close to 1 below,
		// not to 0.
		const inPixels = (twips: number) => Math.round((twips / pixel) * 1e6) / 1e6;
		expect(bounds.map(inPixels)).toEqual([width, height, 2 * width, 2 * height]);
		const drawn = placed.borders!.content.layers!.borders![0] as unknown as typeof border & {
			path: string;
			line: { width: number };
		};
		const top = Number(/ ([\d.]+)L/.exec(drawn.path)![1]) - drawn.line.width / 2;
		expect(inPixels(top) % 1).toBeCloseTo(0);
	}
	// Row 100 is behind the last one, so the block has no place. Taking out row 1 instead leaves a
	// block that has no rows.
	expect(tavloPlacedBlock({ ...block, startRow: 100 }, geometryOf(15), 15)).toBeUndefined();
	const shifted = tavloPlacedBlock(block, geometryOf(15), 15, [{ axis: 'rows', at: 2, by: -1 }])!;
	expect(shifted.rows.size).toBe(0);
});

test.each([
	['blocks around those in sight', '0:99 ', 20, 30, { lastShown: 30, view: [2, 3], held: [1, 2, 3, 4] }],
	['the next ones that show', '0:29 59 99 ', 20, 29, { lastShown: 29, view: [2], held: [1, 2, 3, 6] }],
	['none below the last that shows', '0:29 99 ', 20, 99, { lastShown: 29, view: [2], held: [1, 2] }],
	['nothing where all is hidden', '0:9 99 ', 20, 99, { lastShown: 9, view: [], held: [] }],
])('a pane holds %s', (_, hidden, first, end, expected) => {
	const rows = geometryOf(15, '0:99 ', hidden).getRowsGeometry();
	// Blocks have 10 rows. With rows 30 to 59 hidden, block 6 is the next one that shows, and it
	// is held besides the direct neighbours 1 and 3.
	expect(tavloHeldBlocks(rows, first, end, 10)).toEqual(expected);
});
