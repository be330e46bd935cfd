/*
 * Checks which canvases nested effects get, how much of a canvas an effect covers, and where tiles
 * begin, with numbers that can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { canvases } from '../canvases';
import { VectorScratchCanvases } from './VectorScratchCanvases';

const target = () => canvases.make(100, 50).getContext('2d')!;

test('effects within effects have canvases of their own, three levels deep', () => {
	const scratch = new VectorScratchCanvases();
	const slots: (number | string)[] = [];
	const nest = () =>
		scratch.withEffectSlots(
			() => slots.push('none'),
			(slot) => {
				slots.push(slot);
				nest();
			},
		);
	nest();
	scratch.withEffectSlots(undefined, (slot) => slots.push(slot));
	expect(slots).toEqual([0, 3, 6, 'none', 0]);
	expect(() =>
		scratch.withEffectSlots(undefined, () => {
			throw new Error('broken');
		}),
	).toThrow('broken');
	// The depth went back to zero although the work threw; otherwise this slot would be 3.
	scratch.withEffectSlots(undefined, (slot) => expect(slot).toBe(0));
});

test('an effect covers its bounds, and no more of the canvas than its blur can reach', () => {
	const { effectRegion } = VectorScratchCanvases;
	// The reach of 500 is cut to the longer side, 100, and 1 is added: the region begins at -101
	// and is 100 + 2 * 101 wide.
	expect(effectRegion(target(), undefined, 500)).toEqual({ x: -101, y: -101, width: 302, height: 252 });
	const scaled = target();
	scaled.setTransform(2, 0, 0, 2, 5, 5);
	// The box lands on 5 to 25 and grows by 1 on each side.
	expect(effectRegion(scaled, [0, 0, 10, 10], 0)).toEqual({ x: 4, y: 4, width: 22, height: 22 });
	expect(effectRegion(scaled, [500, 0, 510, 10], -3)).toBeUndefined();
});

test.each([
	[
		0,
		0,
		[
			[-0.25, 0],
			[0.25, 0],
			[0.75, 0],
			[-0.25, 0.5],
			[0.25, 0.5],
			[0.75, 0.5],
		],
	],
	[
		0.5,
		0,
		[
			[-0.25, 0],
			[0.25, 0],
			[0.75, 0],
			[-0.5, 0.5],
			[0, 0.5],
			[0.5, 0.5],
		],
	],
])('tiles that are shifted by %s and %s', (offsetX, offsetY, expected) => {
	const visited: number[][] = [];
	// The second row has index 1, so it begins at -0.25 - 0.5 + 0.5 * 0.5 = -0.5.
	VectorScratchCanvases.iterateTiles([0.25, 0, 0.75, 0.5], offsetX, offsetY, (x, y) => visited.push([x, y]));
	expect(visited).toEqual(expected);
});
