/*
 * Checks that the two descriptions of each mask agree, and that transitions without a mask move
 * their slides to the right place. A black and a red slide are drawn through the real shaders, and
 * the red channel of the pixels read back tells which one shows. For masks, each pixel's middle is
 * also tested against the shapes from ShapeTransitionMask, and the pixels that disagree are
 * counted. The other transitions are sampled at a few points of the middle row.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import type { ClipPiece } from '../../../app/vector/slides/drawStates';
import { RenderContextGl } from '../../context/RenderContextGl';
import { createTransition } from '../createTransition';
import { TransitionFilterInfo } from '../TransitionFilterInfo';
import { TransitionSubType as Sub, TransitionType as Type } from '../types';

import { ShapeTransitionMask } from './ShapeTransitionMask';

/** An odd number: few edges fall on the middle of a pixel. */
const SIZE = 101;

/**
 * Names and not values, so that they can be read in the title and in the list of failures. A mask
 * added to both tables needs a row here to be compared.
 */
const cases: [type: keyof typeof Type, subtypes: (keyof typeof Sub)[]][] = [
	['BARWIPE', ['LEFTTORIGHT', 'TOPTOBOTTOM']],
	['PINWHEELWIPE', ['ONEBLADE', 'THREEBLADE', 'EIGHTBLADE']],
	['RANDOMBARWIPE', ['VERTICAL', 'HORIZONTAL']],
	['CHECKERBOARDWIPE', ['ACROSS', 'DOWN']],
	['FOURBOXWIPE', ['CORNERSIN', 'CORNERSOUT']],
	['IRISWIPE', ['DIAMOND', 'RECTANGLE']],
	['ELLIPSEWIPE', ['CIRCLE', 'VERTICAL']],
	['FANWIPE', ['CENTERTOP']],
	['BLINDSWIPE', ['VERTICAL', 'HORIZONTAL']],
	['DISSOLVE', ['DEFAULT']],
	['BARNDOORWIPE', ['VERTICAL', 'HORIZONTAL']],
	['WATERFALLWIPE', ['HORIZONTALLEFT', 'HORIZONTALRIGHT']],
];

/**
 * Stands in for the clip an object is drawn with: whether a point is in one piece, each kind by
 * its own formula.
 */
function contains({ rectangle, ellipse, slice, polygon = [] }: ClipPiece, x: number, y: number): boolean {
	if (rectangle) {
		const [left, top, width, height] = rectangle;
		return x >= left && x <= left + width && y >= top && y <= top + height;
	}
	if (ellipse) {
		const [cx, cy, rx, ry] = ellipse;
		return Math.hypot((x - cx) / rx, (y - cy) / ry) <= 1;
	}
	if (slice) {
		// The radius is left out, as slices reach beyond the corners of the square.
		const [cx, cy, , start, end] = slice;
		// The angle from the start of the slice, clockwise as y runs down. The two full turns
		// added keep it positive, because % in JavaScript keeps the sign of its left side.
		const turn = (Math.atan2(y - cy, x - cx) - start + 4 * Math.PI) % (2 * Math.PI);
		return turn <= end - start;
	}
	// Counts the edges to the right of the point: with an odd number it is inside.
	let isInside = false;
	// The polygon is a flat list of x and y, and j is the corner before i, at first the last one.
	for (let i = 0, j = polygon.length - 2; i < polygon.length; j = i, i += 2) {
		const [ax, ay, bx, by] = [polygon[i], polygon[i + 1], polygon[j], polygon[j + 1]];
		// The first half holds only for edges with ends on both sides of y, so the division never
		// meets a level edge.
		if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) isInside = !isInside;
	}
	return isInside;
}

/** Red is where the entering slide shows. */
function draw(context: RenderContextGl, info: TransitionFilterInfo, time: number): Uint8Array {
	// One opaque pixel, stretched over the whole slide.
	const slide = (red: number) => context.createTextureWithColor(new Uint8Array([red, 0, 0, 255]))!;
	const transition = createTransition(
		{ context, transitionFilterInfo: info, current: slide(0), next: slide(255) },
		true,
	)!;
	// The time must be above 0, or perform draws nothing.
	transition.start();
	transition.perform(time);
	const gl = context.getGl()!;
	const pixels = new Uint8Array(SIZE * SIZE * 4);
	// This comes before the end, which releases what the transition holds. The rows arrive from
	// the bottom up.
	gl.readPixels(0, 0, SIZE, SIZE, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
	transition.end();
	return pixels;
}

test.each(cases)(
	'%s shows the same on the graphics card and as shapes, whichever way it plays',
	(type, subtypes) => {
		createTestMap();
		// The canvas is square, as is the box below, so masks with one scale across and down
		// aren't shrunk on either side, and places can be compared as they are.
		const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE });
		const context = new RenderContextGl(canvas, {
			preserveDrawingBuffer: true,
			failIfMajorPerformanceCaveat: false,
		});
		// Collected over all subtypes and directions, so that one run names every mask that
		// differs.
		const differing: string[] = [];
		for (const subtype of subtypes) {
			for (const [isForward, isIn] of [
				[true, true],
				[false, true],
				[true, false],
			]) {
				const info = new TransitionFilterInfo(Type[type], Sub[subtype], isForward, isIn);
				// At 0.37 the masks are partly open, so a wrong edge or direction shows.
				const pixels = draw(context, info, 0.37);
				const clip = new ShapeTransitionMask(info).clipAt(0.37, { x: 0, y: 0, width: 1, height: 1 })!;
				// Up to 151 pixels may differ: one line of 101 along an edge passes, two lines
				// don't.
				let wrong = 0;
				for (let i = 0; i < SIZE * SIZE; i++) {
					const [x, row] = [i % SIZE, Math.floor(i / SIZE)];
					// The middle of the pixel, with v turned over because row 0 is the lowest: it
					// gives v = 0.995.
					const [u, v] = [(x + 0.5) / SIZE, 1 - (row + 0.5) / SIZE];
					// Inverted, the pieces cover the old picture, and what lies outside them is
					// new.
					const isShown = clip.pieces.some((piece) => contains(piece, u, v)) !== clip.inverted;
					if (isShown !== pixels[i * 4] > 127) wrong++;
				}
				// One line of them does.
				if (wrong > SIZE * 1.5) differing.push(`${type} ${subtype} ${isForward} ${isIn}: ${wrong}`);
			}
		}
		expect(differing).toEqual([]);
	},
);

test.each<[string, keyof typeof Type, keyof typeof Sub, boolean, number, number[]]>([
	['push', 'PUSHWIPE', 'FROMLEFT', true, 0.25, [1, 0, 0, 0]],
	['cover', 'SLIDEWIPE', 'FROMRIGHT', true, 0.5, [0, 0, 1, 1]],
	['uncover', 'SLIDEWIPE', 'FROMLEFT', false, 0.5, [1, 1, 0, 0]],
	['comb', 'PUSHWIPE', 'COMBHORIZONTAL', true, 1, [1, 1, 1, 1]],
	['cut', 'BARWIPE', 'FADEOVERCOLOR', true, 0.99, [0, 0, 0, 0]],
])('a %s shows the entering slide where it has come', (_name, type, subtype, isForward, time, shown) => {
	createTestMap();
	const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE });
	const context = new RenderContextGl(canvas, {
		preserveDrawingBuffer: true,
		failIfMajorPerformanceCaveat: false,
	});
	const pixels = draw(context, new TransitionFilterInfo(Type[type], Sub[subtype], isForward, true), time);
	// The width of one sample's strip: with four samples 25.25 pixels, which puts them at the
	// pixels 12, 37, 63 and 88.
	const quarter = SIZE / shown.length;
	// The index of the first pixel in the middle row, 50 * 101.
	const row = Math.floor(SIZE / 2) * SIZE;
	const found = shown.map((_, i) => (pixels[(row + Math.floor((i + 0.5) * quarter)) * 4] > 127 ? 1 : 0));
	expect(found).toEqual(shown);
});
