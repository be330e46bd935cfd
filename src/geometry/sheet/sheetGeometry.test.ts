/*
 * Checks how the server's text lists for columns and rows become places in core pixels, tile twips
 * and print twips, and how a position leads back to an element. The tests of places build a single
 * axis through the dimension helper. Those of rejected or shortened reports go through
 * SheetGeometry, which updates both axes together, and outline groups are read and walked on their
 * own.
 */
import { expect, test } from 'vitest';
import { DimensionOutlines } from './DimensionOutlines';
import { type DimensionReport, SheetDimension } from './SheetDimension';
import { SheetGeometry } from './SheetGeometry';

function dimension(report: DimensionReport, twipsPerPixel = 15): SheetDimension {
	const made = new SheetDimension();
	made.setTwipsPerPixel(twipsPerPixel);
	made.take(made.read(report));
	return made;
}

/** Two columns of 100 twips, two hidden ones, one of 100 and five of 30: of 6 and of 2 pixels. */
const columns = { sizes: '100:4 30:9 ', hidden: '0:1 3 9 ', filtered: '0:9 ' };

test('elements lie one behind the other in every unit, and hidden ones take no room', () => {
	const across = dimension(columns);
	const place = (index: number, unit: 'corepixels' | 'tiletwips' | 'printtwips') =>
		Object.values(across.getElementData(index, unit)!);
	// At 15 twips a pixel, 100 twips become 6 whole pixels. So column 4 begins at 12 pixels and at
	// 12 * 15 = 180 tile twips, but at 200 print twips, which keep the unrounded sizes.
	expect([
		place(4, 'corepixels'),
		place(4, 'tiletwips'),
		place(4, 'printtwips'),
		place(2, 'corepixels'),
	]).toEqual([
		[12, 6],
		[180, 90],
		[200, 100],
		[12, 0],
	]);
	expect([across.getElementData(-1), across.getElementData(10)]).toEqual([undefined, undefined]);
	// The hidden columns 2 and 3 begin at pixel 12 too, but the visible column 4 is found there.
	// Positions outside the axis, which ends at 18 + 5 * 2 = 28, give its first or last column.
	expect([11, 12, -5, 28, 99].map((pixel) => across.getIndexFromPos(pixel, 'corepixels'))).toEqual([
		1, 4, 0, 9, 9,
	]);
	expect([199, 200, 450].map((twips) => across.getIndexFromPos(twips, 'printtwips'))).toEqual([1, 4, 9]);
	// Snapping goes to the start of the column, not to the nearer edge: column 4 covers 180 to
	// 270, and 250 still gives 180.
	expect([across.getSnapPos(14, 'corepixels'), across.getSnapPos(250, 'tiletwips')]).toEqual([12, 180]);
	expect([across.getNextVisibleIndex(1, 1), across.getNextVisibleIndex(4, -1)]).toEqual([4, 1]);
	expect([across.getNextVisibleIndex(9, 1), across.getNextVisibleIndex(0, -1)]).toEqual([-1, -1]);
	const lines: number[] = [];
	across.forEachInCorePixelRange(7, 25, (position) => lines.push(position));
	expect(lines).toEqual([12, 18, 20, 22, 24]);
	const shown: number[] = [];
	across.forEachInRange(1, 5, (index) => shown.push(index));
	expect(shown).toEqual([1, 4, 5]);
});

test('what lies on cells keeps its share of them in the other measure, and comes back from there', () => {
	const across = dimension(columns);
	// 250 lies halfway through column 4, hence 180 + 90 / 2 = 225. Behind the end twips count one
	// to one: 420 + 50 = 470.
	expect([0, 250, 450, 500].map((twips) => across.getTileTwipsPosFromPrint(twips))).toEqual([
		0, 225, 420, 470,
	]);
	expect([0, 225, 420].map((twips) => across.getPrintTwipsPosFromTile(twips))).toEqual([0, 250, 450]);
	expect(across.getTileTwipsRangeFromPrint(0, 299)).toEqual([0, 270]);
	expect(across.getTileTwipsRangeFromPrint(250, 250)).toEqual([180, 195]);
});

test.each([15, 12.5, 1.74, 0.9])(
	'with %d twips on a pixel, each element is found where it begins',
	(twips) => {
		const rows = dimension(
			{ sizes: '255:4 10:9 300:99999 ', hidden: '0:99999 ', filtered: '0:7 8 99999 ' },
			twips,
		);
		// Row 8 is left out because it is filtered. Rows 5 and 9 have 10 twips, less than a pixel
		// at the two coarser scales, and must still take room, or their start would belong to
		// another row.
		for (const index of [0, 1, 4, 5, 9, 10, 11, 5000, 99999]) {
			const { startpos, size } = rows.getElementData(index, 'tiletwips')!;
			expect([startpos, startpos + size - 1].map((at) => rows.getIndexFromPos(at, 'tiletwips'))).toEqual([
				index,
				index,
			]);
		}
	},
);

test.each([
	['no blank at the end', { hidden: '0:9' }],
	['another end', { hidden: '0:5 ' }],
	['spans that go back', { hidden: '0:5 3 9 ' }],
	['letters', { sizes: 'a:9 ' }],
	['no value', { sizes: '9 ' }],
	['half a group', { groups: '0:5:0, ' }],
	['no list', { sizes: undefined }],
])('a report with %s changes nothing', (_, changes) => {
	const geometry = new SheetGeometry();
	const ends = { maxtiledcolumn: '9', maxtiledrow: '9', part: 2 };
	geometry.update({ ...ends, columns, rows: columns });
	// The columns of this report are fine and only its rows are not. Had the columns been taken
	// before the rows were read, the width would now be 8 * 50 = 400.
	expect(() =>
		geometry.update({ ...ends, part: 3, columns: { sizes: '50:9 ' }, rows: changes as object }),
	).toThrow('response has');
	expect([geometry.getPart(), geometry.getSize('printtwips').x]).toEqual([2, 450]);
	// What is left out stays.
	geometry.update({ ...ends, columns: { sizes: '50:9 ' } });
	expect(geometry.getSize('printtwips')).toMatchObject({ x: 400, y: 450 });
});

test('a sheet may end before its lists do, but not behind them', () => {
	const geometry = new SheetGeometry();
	const report = { maxtiledcolumn: '5', maxtiledrow: '9', part: 2, columns, rows: columns };
	geometry.update(report);
	expect([geometry.getColumnsGeometry().getMaxIndex(), geometry.getRowsGeometry().getMaxIndex()]).toEqual([
		5, 9,
	]);
	expect(() => geometry.update({ ...report, maxtiledcolumn: '10' })).toThrow('response has');
});

test('the groups of a range come from the inside out', () => {
	const outlines = DimensionOutlines.read('0:5:0:1,10:3:1:0, 2:2:0:1, ')!;
	const found = (first: number, last: number) => {
		const groups: unknown[] = [];
		outlines.forEachGroupInRange(first, last, ({ level, index, hidden }) =>
			groups.push([level, index, hidden]),
		);
		return groups;
	};
	expect(found(0, 11)).toEqual([
		[1, 0, false],
		[0, 0, false],
		[0, 1, true],
	]);
	// The second number of a group is a count: 0:5 covers 0 to 4 and 10:3 begins at 10, so 5 to 9
	// touches neither.
	expect(found(5, 9)).toEqual([]);
	expect(DimensionOutlines.read('')?.getLevels()).toBe(0);
});
