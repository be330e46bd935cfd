/*
 * Sets out short lists of runs with the places, indexes and refusals expected for them.
 */
import { expect, test } from 'vitest';
import { SheetDimension } from './SheetDimension';

test('elements lie one behind the other, and hidden ones take no room', () => {
	// The number behind the colon is the last index of a run: 100 up to element 4, then 30 up to
	// 9. Elements 2, 3 and 9 don't show.
	const columns = new SheetDimension({ sizes: '100:4 30:9 ', hidden: '0:1 3 9 ', filtered: '0:8 9 ' });
	const places = [0, 1, 2, 4, 5, 8, 9].map((index) => Object.values(columns.getElementData(index)));
	expect(places).toEqual([
		[0, 100],
		[100, 100],
		[200, 0],
		[200, 100],
		[300, 30],
		[390, 30],
		[420, 0],
	]);
	// Position 200 belongs to 4, as 2 and 3 take no room.
	expect([-5, 0, 199, 200, 299, 330, 419].map((position) => columns.getIndexFromPos(position))).toEqual([
		0, 0, 1, 4, 4, 6, 8,
	]);
	expect([columns.getNextVisibleIndex(1, 1), columns.getNextVisibleIndex(4, -1)]).toEqual([4, 1]);
	expect([columns.getNextVisibleIndex(8, 1), columns.getNextVisibleIndex(0, -1)]).toEqual([-1, -1]);
});

test.each([
	['no list', ''],
	['another end', '0:5 '],
	['runs that go back', '0:5 3 9 '],
])('%s is refused', (_, hidden) => {
	// The other two lists both end at 9, so only `hidden` is at odds.
	expect(() => new SheetDimension({ sizes: '100:9 ', hidden, filtered: '0:9 ' })).toThrow();
});
