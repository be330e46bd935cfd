/*
 * Checks hatches and pattern fills by single pixels of a small page. `drawn` renders one primitive
 * and returns a reader of pixels; its second argument can change the renderer beforehand, which is
 * how the slower way of drawing tiles is forced. Both kinds of fill share a path with a hole, so
 * the clipping is tested along with the lines and tiles.
 */
import { expect, test } from 'vitest';
import type { Primitive } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

/** A page of 100 by 100 twips, a pixel each. */
function drawn(primitive: object, set: (renderer: VectorPrimitiveRenderer) => void = () => {}) {
	const context = canvases.make(100, 100).getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	set(renderer);
	renderer.renderPrimitive(context, primitive as Primitive);
	return (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data].join();
}

/**
 * The inner square counts as a hole by the even-odd rule, from 40 to 60 both ways.
 */
const withHole = 'M0 0H100V100H0ZM40 40H60V60H40Z';
const bounds = [0, 0, 100, 100];

test('a hatch lays its lines through the middle, over its ground, and leaves holes free', () => {
	const hatch = { distance: 20, color: '#0000FF', fillBackground: true };
	const area = { type: 'polyPolygonHatch', path: withHole, bounds, backgroundColor: '#FFFF00' };
	// The middle is at y = 10.5, the centre of pixel row 10, so the line fills that row alone.
	// Further ones follow every 20, at rows 30 and 90 too.
	const definitionRange = [0, 0, 100, 21];
	const at = drawn({ ...area, definitionRange, hatch });
	expect([at(10, 10), at(10, 30), at(10, 90)]).toEqual(Array(3).fill('0,0,255,255'));
	expect([at(10, 20), at(50, 50)]).toEqual(['255,255,0,255', '0,0,0,0']);

	// Both middles are at 10.5 now, so row 10 and column 10 are lines and (15, 15) is ground.
	const double = drawn({ ...area, definitionRange: [0, 0, 21, 21], hatch: { ...hatch, style: 'double' } });
	expect([double(10, 15), double(15, 10), double(15, 15)]).toEqual([
		'0,0,255,255',
		'0,0,255,255',
		'255,255,0,255',
	]);
	// Neither a distance nor a ground colour is given, so there is nothing to paint.
	const without = drawn({ type: 'fillHatch', outputRange: bounds, hatch: { fillBackground: true } });
	expect(without(50, 50)).toBe('0,0,0,0');
});

test('a pattern repeats its tile from where the first one lies, however it is drawn', () => {
	const tile = [
		{ type: 'polyPolygonColor', path: 'M0 0H1V1H0Z', color: '#FF0000' },
		{ type: 'polyPolygonColor', path: 'M0 0H0.5V1H0Z', color: '#0000FF' },
	];
	// The first tile goes from x = 10 to 30, blue in its left half. Pixel 5 therefore lies in the
	// red half of the tile before it, and 95 in the blue half of the one that starts at 90.
	const fill = {
		type: 'patternFill',
		path: withHole,
		bounds,
		referenceRange: [0.1, 0, 0.3, 0.2],
		children: tile,
	};
	const once = drawn(fill);
	const each = drawn(fill, (renderer) => {
		// As if the canvas could not repeat the tile, so that each one is drawn by itself.
		renderer._fillWithPatternTile = () => false;
	});
	for (const at of [once, each]) {
		expect([at(5, 50), at(15, 50), at(25, 50), at(95, 95)]).toEqual([
			'255,0,0,255',
			'0,0,255,255',
			'255,0,0,255',
			'0,0,255,255',
		]);
		expect(at(50, 50)).toBe('0,0,0,0');
	}
	// A tile of 200 by 200 pixels is larger than the canvas and is drawn directly; its blue half
	// covers the page.
	expect(drawn({ ...fill, referenceRange: [0, 0, 2, 2] })(90, 10)).toBe('0,0,255,255');
	// At 0.8 of a pixel the tile is too narrow, and the fill is left out.
	expect(drawn({ ...fill, referenceRange: [0, 0, 0.008, 1] })(10, 10)).toBe('0,0,0,0');
});
