/*
 * Drags a box of 60 by 40 between two standing ones and checks how far it is moved on and which
 * guides show why.
 */
import { expect, test } from 'vitest';
import { Range2D } from '../Range2D';
import { lineUp, StandingBoxes } from './lineUp';

const boxes = [new Range2D(100, 100, 200, 200), new Range2D(400, 120, 500, 180)];
const others = new StandingBoxes(boxes, false);
const box = (x: number, y = 110) => new Range2D(x, y, x + 60, y + 40);

test.each([
	['its left edge on the left edge of another', box(104), -4],
	['its right edge on a left one', box(337), 3],
	['its middle on a middle', box(123), -3],
	['between two others, as far from each', box(266), 4],
	['nothing that is near enough', box(240), undefined],
])('%s', (_name, dragged, by) => {
	// From 266 no line is within 5, so the gaps decide: (200 + 400 - 60) / 2 = 270, which is 4
	// further.
	expect(lineUp(dragged, others, 5, false)?.by).toBe(by);
});

test('lines reach over all that they touch, and gaps are shown on both sides', () => {
	expect(lineUp(box(100, 300), others, 5, false)?.guides).toEqual([{ at: 100, from: 100, to: 340 }]);
	const gaps = lineUp(box(266), others, 5, false)?.guides;
	expect(gaps?.map(({ from, to }) => to - from)).toEqual([70, 70]);
	// A handle takes one side along, and no gap counts for it.
	expect(lineUp(new Range2D(198, 0, 198, 0), others, 5, false, [true, false, false])?.by).toBe(2);
	// The same box finds nothing here, because even gaps need all three lines to count.
	expect(lineUp(box(266), others, 5, false, [true, false, false])).toBeUndefined();
});
