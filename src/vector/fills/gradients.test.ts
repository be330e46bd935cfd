/*
 * Checks gradient fills on two levels: the pixels they leave on a small page, and the numbers
 * worked out on the way there. The pixel tests go through `drawn`, which renders primitives on a
 * fresh canvas and hands back a function that reads one pixel. The others ask
 * `VectorGradientFrame` for its geometry, or call `_rampStops` and `_addSvgStops` on one shared
 * renderer, so that bands and repeats can be compared exactly. Colours read from pixels are mostly
 * compared with some leeway, as a pixel shows the ramp at its centre and not at its edge.
 */
import { expect, test } from 'vitest';
import { Range2D } from '../../geometry/Range2D';
import type { ColorStop, Gradient, Primitive } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { VectorGradientFrame } from './VectorGradientFrame';
import { VectorGradientPrimitiveRenderer } from './VectorGradientPrimitiveRenderer';

/**
 * Only for calling the stop-making methods directly; neither of them touches the scratch canvases
 * here.
 */
const gradients = new VectorGradientPrimitiveRenderer(new VectorScratchCanvases());
const black = { offset: 0, color: '#000000' };
const white = { offset: 1, color: '#FFFFFF' };
const red = { offset: 0, color: '#FF0000' };
const blue = { offset: 1, color: '#0000FF' };

/** A page of 100 by 100 twips, a pixel each; the colours at some places as "r,g,b,a". */
function drawn(...primitives: object[]) {
	const context = canvases.make(100, 100).getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	for (const primitive of primitives) renderer.renderPrimitive(context, primitive as Primitive);
	// Pixel 50 spans 50 to 51, so a reading belongs to 50.5. The bytes have their alpha divided
	// out again: a half transparent red still reads 255 in its first byte.
	return (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data];
}

// Each row has a gradient, a point in the gradient's own space, where it lies on an area of 1000
// by 500, and the aspect ratio. A border of 0.2 moves the start of a linear ramp to 0.2 * 500 =
// 100, but that of an axial one to 50, as it has only half the height. The radial circle goes
// through the corners: its radius is hypot(1000, 500) / 2 = 559.02, which puts [1, 0] at 500 +
// 559.02. The rectangle turned by 30 degrees must grow to 1116.03 by 933.01 to cover the area,
// hence 1.1962.
test.each<[Gradient, [x: number, y: number], [x: number, y: number], aspectRatio: number]>([
	[{}, [0, 1], [0, 500], 2],
	[{ border: 0.2 }, [0, 0], [0, 100], 2],
	[{ style: 'axial', border: 0.2 }, [0, -1], [0, 50], 2],
	[{ angle: 90 }, [0.5, 0], [0, 250], 0.5],
	[{ angle: 45 }, [0.5, 1], [875, 625], 1],
	[{ style: 'radial', angle: 30 }, [1, 0], [1059.02, 250], 1],
	[{ style: 'radial', offsetX: 0 }, [0, 0], [0, 250], 1],
	[{ style: 'elliptical', angle: 90 }, [1, 0], [500, -457.11], 2],
	[{ style: 'square', angle: 45 }, [1, 1], [1207.11, 250], 1],
	[{ style: 'rect', angle: 90 }, [1, 1], [1000, 0], 0.5],
	[{ style: 'rect', angle: 30 }, [0, 0], [500, 250], 1.1962],
])('%o lies where the engine has it', (gradient, [x, y], expected, aspectRatio) => {
	const frame = VectorGradientFrame.create(gradient, new Range2D(0, 0, 1000, 500))!;
	const place = frame.matrix.apply(x, y);
	expect(place.x).toBeCloseTo(expected[0], 1);
	expect(place.y).toBeCloseTo(expected[1], 1);
	expect(frame.aspectRatio).toBeCloseTo(aspectRatio, 4);
	// A range that isn't finite gives no frame at all, rather than one full of NaN.
	expect(VectorGradientFrame.create(gradient, new Range2D(0, 0, Number.NaN, 500))).toBeUndefined();
});

test('a ramp in steps has flat bands, no more of them than can be told apart', () => {
	// Only offset and red are kept, as the colours used here are greys, with three equal channels.
	const bands = (steps: number, ...colorStops: ColorStop[]) =>
		gradients._rampStops({ steps, colorStops }).map(({ offset, red }) => [offset, red]);
	// Four bands mix at 0, 1/3, 2/3 and 1, so that both end colours appear pure: 0, 85, 170, 255.
	// Each band is two stops of one colour, and neighbours share an offset, which makes the edge
	// hard.
	expect(bands(4, black, white)).toEqual([
		[0, 0],
		[0.25, 0],
		[0.25, 85],
		[0.5, 85],
		[0.5, 170],
		[0.75, 170],
		[0.75, 255],
		[1, 255],
	]);
	// Black to white differs by 255, and half of that rounds to 128 bands, however many steps are
	// asked for.
	expect(bands(200, black, white)).toHaveLength(2 * 128);
	// A difference of 3 gives 1.5, rounded up to two bands.
	expect(bands(10, black, { offset: 1, color: '#030303' })).toHaveLength(2 * 2);
	// A difference of 2 gives one band, which has the colour of the first stop throughout.
	expect(bands(10, black, { offset: 1, color: '#020202' })).toHaveLength(2);
	// The two stops at 0.5 are a hard edge and get no band between them. With one step each
	// remaining stretch takes its first colour, so the grey of 128 never shows.
	const edge = bands(1, black, { offset: 0.5, color: '#808080' }, { ...white, offset: 0.5 }, white);
	expect(edge).toEqual([
		[0, 0],
		[0.5, 0],
		[0.5, 255],
		[1, 255],
	]);
});

test('stops that a canvas refuses cost nothing but themselves', () => {
	const area = { type: 'fillGradient', outputRange: [0, 0, 100, 100] };
	// Three bands over 0.08 to 1 have a width that is no exact binary fraction. Adding it up may
	// end just above 1, where `addColorStop` throws, unless the end is capped.
	const rounded = { steps: 3, colorStops: [{ ...red, offset: 0.08 }, blue] };
	// The stop without an offset is dropped, so no green may show, and the offset of 7 is pulled
	// back to 1.
	const broken = { colorStops: [red, { color: '#00FF00' }, { ...blue, offset: 7 }] };
	expect(drawn({ ...area, gradient: rounded })(50, 99)).toEqual([0, 0, 255, 255]);
	expect(drawn({ ...area, gradient: broken })(50, 50)[1]).toBe(0);
	expect(drawn({ ...area, gradient: { colorStops: [] } })(50, 50)).toEqual([0, 0, 0, 0]);
});

test.each(['linear', 'axial', 'radial', 'elliptical', 'square', 'rect'])(
	'see-through ramps are equally so all over: %s',
	(style) => {
		// Both ends have the same colour, so that only the alpha could vary from place to place.
		const colorStops = [red, { ...red, offset: 1 }];
		const range = { outputRange: [0, 0, 100, 100] };
		const half = drawn({
			type: 'fillGradient',
			...range,
			transparency: 0.5,
			gradient: { style, colorStops },
		});
		// The same transparency once more, now given by each stop and not by the primitive.
		const byStops = colorStops.map((stop) => ({ ...stop, opacity: 0.5 }));
		const stops = drawn({ type: 'fillGradient', ...range, gradient: { style, colorStops: byStops } });
		// Were see-through layers to overlap anywhere, the alpha there would rise: two at one half
		// give about 191 and not 128. The places lie in the middle, towards two sides, on a
		// diagonal and near a corner.
		for (const [x, y] of [
			[50, 50],
			[50, 10],
			[10, 50],
			[20, 20],
			[1, 99],
		]) {
			// A precision of -1 allows a difference of less than 5.
			expect(half(x, y)[3]).toBeCloseTo(128, -1);
			expect(stops(x, y)[3]).toBeCloseTo(128, -1);
		}
		// A border that leaves next to nothing of the ramp is painted itself.
		expect(
			drawn({ type: 'fillGradient', ...range, gradient: { style, border: 1, colorStops } })(2, 2)[3],
		).toBe(255);
	},
);

test('no line runs around the box of a turned ramp', () => {
	const gradient = { style: 'square', angle: 20, border: 0.5, colorStops: [red, blue] };
	const at = drawn({ type: 'fillGradient', outputRange: [0, 0, 100, 100], gradient });
	// Across the left edge, from outside to the middle, it only gets bluer.
	const blues = Array.from({ length: 40 }, (_, x) => at(x, 50)[2]);
	// `toSorted` leaves `blues` as it is, so the readings are compared with their own sorted copy.
	// The comparing function is needed, as numbers are otherwise sorted as text.
	expect(blues).toEqual(blues.toSorted((a, b) => a - b));
	// Without this, a row that stays at 0 would pass as well.
	expect(blues[39]).toBeGreaterThan(100);
});

test('a transparency is laid over colours, and over a single one, each with its own style', () => {
	// Brightness stands for transparency: black at the edge of the square is opaque, white in the
	// middle lets everything through.
	const alphaGradient = { style: 'square', colorStops: [black, white] };
	const path = 'M0 0H100V100H0Z';
	const bounds = [0, 0, 100, 100];
	const ramp = drawn({
		type: 'polyPolygonGradient',
		path,
		bounds,
		gradient: { angle: 90, colorStops: [red, blue] },
		alphaGradient,
	});
	const flat = drawn({ type: 'polyPolygonAlphaGradient', path, bounds, color: '#FF0000', alphaGradient });
	for (const at of [ramp, flat]) {
		// The centre of the outermost pixel is 0.5 / 50 = 0.01 into the ramp, which leaves 0.99 *
		// 255, about 252.
		expect([at(50, 0)[3], at(0, 50)[3]]).toEqual([252, 252].map((alpha) => expect.closeTo(alpha, -1)));
		expect([at(50, 25)[3], at(25, 50)[3]]).toEqual([126, 126].map((alpha) => expect.closeTo(alpha, -1)));
		expect(at(50, 50)[3]).toBeLessThan(6);
	}
	// The colours run from left to right while the transparency runs inwards from the edges, so
	// the two ramps must not share a frame.
	expect(ramp(0, 50)[0]).toBeGreaterThan(240);
	expect(ramp(99, 50)[2]).toBeGreaterThan(240);

	// The range on which it is laid out needn't hold all of the area.
	const curved = { path: 'M20 80C20 0 80 0 80 80Z', bounds: [30, 60, 70, 80], color: '#FF0000' };
	// The curve rises to y = 20, far above the bounds, which begin at 60. Inside the path but
	// outside the bounds the outermost stop goes on, here opaque; at y = 10 the path itself has
	// ended.
	const beyond = drawn({ type: 'polyPolygonAlphaGradient', ...curved, alphaGradient });
	expect([beyond(50, 25)[3], beyond(25, 70)[3], beyond(50, 10)[3]]).toEqual([255, 255, 0]);

	const inSteps = { steps: 2, colorStops: [black, white] };
	// Two bands have the pure end colours, so the upper half is opaque and the lower one clear,
	// with nothing between.
	const stepped = drawn({ type: 'polyPolygonAlphaGradient', path, bounds, alphaGradient: inSteps });
	expect([stepped(50, 20)[3], stepped(50, 80)[3]]).toEqual([255, 0]);
});

test('gradients of SVG pictures repeat, also mirrored, and stop where it would be too often', () => {
	// Records the stops instead of painting them, with offsets from 0 to 1 over the stretch from
	// `start` to `end`.
	const stopsOf = (spreadMethod: string, start: number, end: number) => {
		const stops: [number, string][] = [];
		const ramp = { addColorStop: (offset: number, color: string) => void stops.push([offset, color]) };
		gradients._addSvgStops(ramp, [red, blue], { spreadMethod }, start, end);
		return stops.map(([offset, color]) => `${offset} ${color.startsWith('rgba(255') ? 'red' : 'blue'}`);
	};
	// Each unit adds its first and last colour once more at its bounds, so eight stops arrive. The
	// set leaves the distinct ones, in the order in which they came.
	expect([...new Set(stopsOf('repeat', -1, 1))]).toEqual(['0 red', '0.5 blue', '0.5 red', '1 blue']);
	// Units with an odd number are mirrored, -1 among them: it runs from blue to red and meets
	// unit 0 in red.
	expect([...new Set(stopsOf('reflect', -1, 1))]).toEqual(['0 blue', '0.5 red', '1 blue']);
	// 513 units are one more than `MAXIMUM_REPEATS`, so the two stops are added just once.
	expect(stopsOf('repeat', 0, 513)).toHaveLength(2);

	const circle = {
		type: 'svgRadialGradient',
		path: 'M0 0H100V100H0Z',
		bounds: [0, 0, 100, 100],
		unitToObject: [40, 0, 0, 40, 50, 50],
		colorStops: [red, blue],
	};
	const at = drawn(circle);
	// The circle has a radius of 40 around (50, 50). Pixel 95 lies outside it and keeps the last
	// colour.
	expect([at(50, 50)[0] > 240, at(95, 50)]).toEqual([true, [0, 0, 255, 255]]);
	// This matrix squashes everything into one point and can't be inverted, so there is no
	// gradient space to paint in.
	expect(drawn({ ...circle, unitToObject: [0, 0, 0, 0, 0, 0] })(50, 50)[3]).toBe(0);
});
