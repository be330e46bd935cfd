/*
 * Takes handles of upright, turned, mirrored and flat squares to a point and applies the resulting
 * change to both the handle and the place facing it. The first has to arrive, the second to stay.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../Matrix2D';
import { scaledByHandle } from './scaling';

const upright = new Matrix2D(1000, 0, 0, 500, 100, 100);
const turned = upright.rotateAround(600, 350, Math.PI / 6);
const mirrored = new Matrix2D(-1000, 0, 0, 500, 1100, 100);
/**
 * Its second side has no length and couldn't be inverted, so scaling counts that side as one twip.
 */
const line = new Matrix2D(1000, 0, 0, 0, 100, 100);

test.each([
	['a corner', upright, [1, 1]],
	['the middle of a side', upright, [0, 0.5]],
	['a corner of a turned square', turned, [1, 0]],
	['a corner of a mirrored one', mirrored, [0, 0]],
	['an end of a line', line, [1, 0.5]],
])('%s goes where it is taken, and what faces it stays', (_name, square, [x, y]) => {
	const { x: fromX, y: fromY } = square.apply(x, y);
	// Along the side of the square, as handles in the middle of one go no other way.
	const way = square.apply(x + (x - 0.5) * 0.4, y + (y - 0.5) * 0.4);
	const change = scaledByHandle(square, { x, y }, way)!;
	const moved = change.apply(fromX, fromY);
	expect(moved.x).toBeCloseTo(way.x, 3);
	expect(moved.y).toBeCloseTo(way.y, 3);
	const facing = square.apply(1 - x, 1 - y);
	const kept = change.apply(facing.x, facing.y);
	expect(kept.x).toBeCloseTo(facing.x, 3);
	expect(kept.y).toBeCloseTo(facing.y, 3);
});

test('the ratio is kept by the larger factor, and nothing gets too small or stays over itself', () => {
	const scaled = scaledByHandle(upright, { x: 1, y: 1 }, { x: 2100, y: 150 }, { keepsRatio: true })!;
	// The pointer asks for 2 across and 0.1 down; 2 counts for both.
	expect(upright.then(scaled).toArray()).toEqual([2000, 0, 0, 1000, 100, 100]);
	const least = scaledByHandle(upright, { x: 1, y: 0.5 }, { x: 95, y: 0 }, { least: 15 })!;
	// The factor asked for is -0.005. It is raised to 15/1000 but keeps its sign, so the side ends
	// up mirrored.
	expect(upright.then(least).a).toBeCloseTo(-15);
	const over = scaledByHandle(upright, { x: 1, y: 0.5 }, { x: -400, y: 0 })!;
	expect(upright.then(over).a).toBeCloseTo(-500);
});
