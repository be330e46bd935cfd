/*
 * Checks the path of a caption's tail first as bare points and then inside the primitives of an
 * object. The table gives `laidOut` a caption, an end and a box; the later tests move or scale a
 * caption with `changedBy` or `layAnew` and extract the lines to see where the tail would be
 * drawn. The end must stay at its place on the page while the other point follows the box. The
 * last test draws moved objects with the renderer and reads pixels.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import { Range2D } from '../../geometry/Range2D';
import type { CaptionValues, VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import { extract } from '../hits/VectorLineGeometryExtractor';
import { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { changedBy, laidOut, layAnew } from './CaptionTail';

const box = new Range2D(0, 0, 1000, 500);
/**
 * Halfway along a side, as 5000 counts in ten-thousandths: x is 500 and y is 250. With the gap of
 * 100, tails leave at -100 or 1100 across and at -100 or 600 down.
 */
const middle = { gap: 100, escapeRelative: 5000, lineLength: 200 };

// From (-1000, 800) the nearer sides are the left and the bottom one. In the first case the tail
// leaves at (-100, 250) and bends 200 further out, at -300; with `fitLineLength` the bend lies
// midway instead, at 700 between 600 and 800. Type 1 swaps the meaning of the direction. An end
// midway between two sides takes the right or the bottom one.
test.each<[CaptionValues, [number, number], string]>([
	[{ ...middle, type: 3, escapeDirection: 0 }, [-1000, 800], '-1000,800 -300,250 -100,250'],
	[{ ...middle, type: 3, escapeDirection: 1 }, [-1000, 800], '-1000,800 500,800 500,600'],
	[
		{ ...middle, type: 3, escapeDirection: 1, fitLineLength: true },
		[-1000, 800],
		'-1000,800 500,700 500,600',
	],
	[{ ...middle, type: 1, escapeDirection: 0 }, [-1000, 800], '-1000,600 500,600'],
	[{ ...middle, type: 1, escapeDirection: 1 }, [-1000, 800], '-100,800 -100,250'],
	[{ ...middle, type: 2, escapeDirection: 2 }, [-1000, 800], '-1000,800 -100,250'],
	[{ ...middle, type: 1, escapeDirection: 2 }, [-1000, 800], '-1000,600 500,600'],
	// Midway between two sides
	[{ type: 2, escapeDirection: 0, gap: 0 }, [500, 900], '500,900 1000,0'],
	[{ type: 2, escapeDirection: 1, gap: 0 }, [900, 250], '900,250 0,500'],
	[{ type: 2, escapeDirection: 0, gap: 0, escapeRelative: 0, escapeAbsolute: 70 }, [-9, 9], '-9,9 0,0'],
	[{ type: 2, escapeDirection: 0, gap: 0, escapeAbsolute: 70 }, [-9, 9], '-9,9 0,70'],
	[{ type: 3, escapeDirection: 0, gap: 0 }, [-9, 9], '-9,9 0,0 0,0'],
])('the tail of %o to %s', (caption, [x, y], points) => {
	expect(
		laidOut(caption, new Point(x, y), box)
			.map((point) => `${point.x},${point.y}`)
			.join(' '),
	).toBe(points);
});

const line = {
	type: 'polygonStroke',
	path: 'M-200 50L0 50',
	line: { color: '#FF0000', width: 9 },
} as Primitive;
/**
 * Stands for an arrow head, which isn't laid anew with the line.
 */
const head = { type: 'polyPolygonColor', path: 'M0 0H9V9Z', color: '#000000' } as Primitive;
/**
 * The box is 100 by 100 at the origin, and the handle of kind 9 is the tail's end. The tail sits
 * inside an effect with bounds, so the tests see how its parents are copied.
 */
const captionOf = (...tail: Primitive[]): VectorEntry => ({
	id: 1,
	transform: [100, 0, 0, 100, 0, 0],
	handles: [
		{ kind: 1, x: 0, y: 0 },
		{ kind: 9, x: -200, y: 50 },
	],
	caption: { type: 2, escapeDirection: 0, escapeRelative: 5000, gap: 0 },
	primitives: [
		{
			type: 'glow',
			bounds: [-200, 0, 100, 100],
			children: [
				{ type: 'polyPolygonColor', path: 'M0 0H100V100H0Z', color: '#00FF00' } as Primitive,
				{ type: 'captionTail', children: tail },
			],
		} as Primitive,
	],
});
/**
 * Puts primitives under a change as they would be drawn, so that the extracted points are places
 * on the page again.
 */
const under = (matrix: Matrix2D, children: readonly Primitive[] | undefined) =>
	({ type: 'transform', matrix: matrix.toArray(), children }) as Primitive;
/** Where the tail is drawn. */
const tailIn = (primitive: Primitive) =>
	extract([primitive])
		.flatMap(({ points }) => points)
		.map(({ x, y }) => `${Math.round(x)},${Math.round(y)}`)
		.join(' ');

test('a caption that is moved or resized keeps the end of its tail', () => {
	const caption = captionOf({ type: 'polygonStrokeArrow', children: [line, head] });
	// Taken before the changes, to show that `changedBy` returns new primitives and leaves the
	// object alone.
	const before = JSON.stringify(caption);
	const right = new Matrix2D(1, 0, 0, 1, 30, 0);
	expect(tailIn(under(right, changedBy(caption, right)))).toBe('-200,50 30,50');
	// The box now reaches to 200, so the tail meets its left side at (0, 100). Within the doubling
	// transform that is written as (0, 50), and the end as (-100, 25).
	const larger = new Matrix2D(2, 0, 0, 2, 0, 0);
	const changed = changedBy(caption, larger)!;
	expect(tailIn(under(larger, changed))).toBe('-200,50 0,100');
	// Its look stays, its heads don't. No effect cuts it off where it was.
	expect(changed[0].children![1].children).toEqual([{ ...line, path: 'M -100 25 L 0 50' }]);
	expect(changed[0]).not.toHaveProperty('bounds');
	expect(JSON.stringify(caption)).toBe(before);

	// The first move hasn't been answered when the next one begins.
	Object.assign(caption, {
		primitives: [under(right, caption.primitives)],
		transform: [100, 0, 0, 100, 30, 0],
	});
	// The object already has its new transform, but the tail below the earlier move is still the
	// old one. It is laid again so that its end returns to -200.
	layAnew(caption);
	expect(tailIn(caption.primitives![0])).toBe('-200,50 30,50');
	const down = new Matrix2D(1, 0, 0, 1, 0, 20);
	// Both changes have to be undone in the path: the box has moved by 30 across and 20 down, and
	// the end hasn't moved.
	expect(tailIn(under(down, changedBy(caption, down)))).toBe('-200,50 30,70');
});

test('a hidden tail stays hidden, and what has no tail moves as a whole', () => {
	const right = new Matrix2D(1, 0, 0, 1, 30, 0);
	// The move adds 30 to whatever lies below it, so the end is written as -230 to appear at -200.
	const path = 'M -230 50 L 0 50';
	const tailOf = (...old: Primitive[]) => changedBy(captionOf(...old), right)![0].children![1].children;
	expect(tailOf({ type: 'hiddenGeometry', children: [line] })).toEqual([
		{ type: 'hiddenGeometry', children: [{ type: 'polygonHairline', path }] },
	]);
	// With no old stroke to copy the look from, the tail becomes a hairline.
	expect(tailOf()).toEqual([{ type: 'polygonHairline', path }]);
	for (const missing of ['handles', 'caption', 'transform', 'primitives'])
		expect(changedBy({ ...captionOf(line), [missing]: undefined }, right)).toBeUndefined();
	const answered = captionOf(line);
	const { primitives } = answered;
	layAnew(answered);
	// Its primitives don't hang below a single transform, so there is nothing to lay anew and the
	// same array stays.
	expect(answered.primitives).toBe(primitives);
});

test('objects are drawn moved, on the background of the page below their new place', () => {
	const context = canvases.make(100, 100).getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	renderer.setSlideBounds(100, 100);
	// Only the right half of the page is blue. The window starts over the empty left half and is
	// moved onto the blue one, so blue in it shows that the background stayed with the page.
	const ground = { type: 'filledRectangle', bounds: [50, 0, 100, 100], color: '#0000FF' } as Primitive;
	const window = { type: 'slideBackgroundFill', path: 'M10 10H30V30H10Z' } as Primitive;
	const shape = { type: 'polyPolygonColor', path: 'M10 60H30V80H10Z', color: '#FF0000' } as Primitive;
	renderer.setUpPageColors({ primitives: [ground] });
	const at = (x: number, y: number) => context.getImageData(x, y, 1, 1).data.join();
	const objects = new Map<number, VectorEntry>([
		[1, { id: 1, primitives: [window] }],
		[2, { id: 2, primitives: [shape] }],
		[3, { id: 3 }],
	]);
	// An id without an object, 7, and an object without primitives, 3, are passed over.
	renderer.renderObjectsMoved(context, objects, [7, 3, 1, 2], new Matrix2D(1, 0, 0, 1, 50, 0));
	expect([at(70, 70), at(20, 70), at(70, 20)]).toEqual(['255,0,0,255', '0,0,0,0', '0,0,255,255']);
	// The move must not linger in the renderer, or later drawings would take their background from
	// the wrong place.
	expect(renderer._pageTransform).toBeUndefined();
});
