/*
 * Draws small trees of primitives on a canvas of 200 by 200 pixels and reads single pixels back,
 * to pin down what each effect leaves there. `drawn` takes a new canvas and a new renderer for
 * each call, so nothing carries over from one drawing to the next. Tests that need a paragraph
 * filter or a page set up their renderer themselves. Where a blur or a fade spreads the edge, the
 * expected values are limits rather than exact numbers. The check for a single thing and the one
 * for the box blur work without a canvas.
 */
import { expect, test } from 'vitest';
import type { Primitive } from '../../protocol/vectors/primitives';
import { type Context, canvases } from '../canvases';
import { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { _drawsAtMostOne } from './transparences';
import { VectorImageBlur } from './VectorImageBlur';

const SIZE = 200;

const primitive = (type: string, children: Primitive[], more: object = {}) =>
	({ type, children, ...more }) as Primitive;
const box = (x: number, y: number, width: number, height: number, color = '#FF0000') =>
	({ type: 'polyPolygonColor', path: `M${x} ${y}h${width}v${height}h${-width}Z`, color }) as Primitive;

interface Setting {
	isDark?: boolean;
	/** As in Safari. */
	hasNoFilters?: boolean;
	place?: (context: Context) => void;
}

/** Twips are pixels here. */
function drawn(primitives: Primitive[], { isDark, hasNoFilters, place }: Setting = {}) {
	const context = canvases.make(SIZE, SIZE).getContext('2d')!;
	// Only this context loses its filter. It is the one that `_renderReflection` asks about before
	// it chooses to blur pixel by pixel.
	if (hasNoFilters) Object.defineProperty(context, 'filter', { value: undefined });
	// This comes before any drawing, so that effects find the transform on their target and have
	// to carry it over to their scratch canvases.
	place?.(context);
	const renderer = new VectorPrimitiveRenderer();
	renderer.setSlideBounds(SIZE, SIZE);
	if (isDark) renderer.setDocumentBackground('#1E1E1E');
	for (const each of primitives) renderer.renderPrimitive(context, each);
	const { data } = context.getImageData(0, 0, SIZE, SIZE);
	const at = (x: number, y: number) => Array.from(data.subarray((y * SIZE + x) * 4, (y * SIZE + x) * 4 + 4));
	return { data, at, alpha: (x: number, y: number) => at(x, y)[3] };
}

test('a see-through group is one sheet, and opacities within each other multiply', () => {
	const overlapping = [box(10, 10, 50, 50), box(40, 10, 50, 50)];
	const half = { transparence: 0.5 };
	const { alpha } = drawn([primitive('unifiedTransparence', overlapping, half)]);
	// The middle point lies in both boxes. Were each laid down at half by itself, it would have
	// about 191 there instead of 128.
	expect([alpha(20, 20), alpha(50, 20), alpha(80, 20)]).toEqual([128, 128, 128]);
	const nested = primitive(
		'unifiedTransparence',
		[primitive('unifiedTransparence', overlapping, half)],
		half,
	);
	expect(drawn([nested]).alpha(50, 20)).toBe(64);
});

test('one thing at most can be laid down see-through as it is', () => {
	const group = (...children: Primitive[]) => primitive('group', children);
	const run = (more: object) => ({ type: 'textSimplePortion', text: 'a', ...more }) as Primitive;
	const one = [[], [group(group(box(0, 0, 1, 1)))], [run({})]];
	// Even an empty group beside a run counts as more than one, and so does a single run with an
	// outline or a shadow.
	const more = [
		[run({}), run({})],
		[group(), run({})],
		[run({ outline: true })],
		[run({ shadow: true })],
		[{ type: 'textDecoratedPortion' }],
	];
	expect(one.map(_drawsAtMostOne)).toEqual([true, true, true]);
	expect(more.map(_drawsAtMostOne)).toEqual([false, false, false, false, false]);
});

test('a mask hides by its brightness, on a dark view and for a single paragraph too', () => {
	const mask = [box(0, 0, 50, 100, '#000000'), box(50, 0, 50, 100, '#808080')];
	const seen = primitive('transparence', [box(0, 0, SIZE, SIZE)], { transparence: mask });
	for (const isDark of [false, true]) {
		const { alpha } = drawn([seen], { isDark });
		// Black keeps all, and grey 128 leaves 255 - 128 = 127. At 120 the mask has nothing, which
		// hides as white would.
		expect([alpha(20, 20), alpha(70, 20), alpha(120, 20)]).toEqual([255, 127, 0]);
	}
	expect(drawn([primitive('transparence', [box(0, 0, SIZE, SIZE)])]).alpha(20, 20)).toBe(0);

	const context = canvases.make(SIZE, SIZE).getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	renderer.setParagraphFilter({ only: 0 });
	const paragraph = primitive('textHierarchyParagraph', [box(0, 0, SIZE, SIZE)]);
	const text = primitive('textHierarchyBlock', [paragraph]);
	renderer.renderPrimitive(context, primitive('transparence', [text], { transparence: mask }));
	// The mask's boxes lie in no paragraph, yet they have to be drawn while the filter is on:
	// without them this pixel would be hidden, as beyond the mask above.
	expect(context.getImageData(20, 20, 1, 1).data[3]).toBe(255);
});

test('a path cuts off what is outside of it and in its holes', () => {
	// Both squares run the same way round, so the inner one is a hole only under the even-odd
	// rule.
	const clip = 'M10 10h80v80h-80ZM30 30h40v40h-40Z';
	const { alpha } = drawn([primitive('mask', [box(0, 0, SIZE, SIZE)], { clip })]);
	expect([alpha(5, 5), alpha(20, 20), alpha(50, 50)]).toEqual([0, 255, 0]);
});

test('a shadow is the shape in its colour, moved and softened; a glow surrounds it', () => {
	const shape = [box(50, 50, 50, 50)];
	const moved = { color: '#0000FF', matrix: [1, 0, 0, 1, 20, 0] };
	const sharp = drawn([primitive('shadow', shape, moved)]);
	// The box moves from 50–100 to 70–120. The object itself isn't drawn, so nothing shows at 68.
	expect([sharp.alpha(68, 70), sharp.at(72, 70), sharp.alpha(122, 70)]).toEqual([0, [0, 0, 255, 255], 0]);
	const soft = drawn([primitive('shadow', shape, { ...moved, blur: 15 })]);
	// A blur of 15 is a deviation of 5. The edge at 70 has about half the colour, and 52 is more
	// than three deviations away.
	expect(soft.alpha(70, 75)).toBeGreaterThan(100);
	expect(soft.alpha(70, 75)).toBeLessThan(160);
	expect(soft.alpha(52, 75)).toBeLessThan(5);

	const { alpha } = drawn([primitive('glow', shape, { color: '#00FF00', radius: 30, transparency: 0.4 })]);
	expect(alpha(75, 75)).toBe(153);
	// The shape grows by half the radius, from 50 out to 35, and is blurred around that line. A
	// precision of 0.5 digits allows a difference of about 0.16.
	expect(alpha(35, 75) / 153).toBeCloseTo(0.5, 0.5);
	expect(alpha(18, 75)).toBeLessThan(5);
});

test('a soft edge fades inwards, but not where the canvas ends', () => {
	// The shape goes on above and below the canvas, so its rows at 1 and 198 are far from its real
	// edges and must stay full.
	const shape = primitive('softEdge', [box(20, -300, 100, 800)], {
		radius: 15,
		bounds: [20, -300, 120, 500],
	});
	const { alpha } = drawn([shape]);
	expect([alpha(21, 100) < 10, alpha(70, 100), alpha(70, 1), alpha(70, 198)]).toEqual([true, 255, 255, 255]);
	// Half is reached one radius inside the edge: 20 + 15 = 35.
	expect(Math.abs(alpha(35, 100) - 128)).toBeLessThan(30);
});

test('the middle of a see-through object with a soft edge is as see-through as it was', () => {
	const sheet = primitive('unifiedTransparence', [box(40, 40, 120, 120)], { transparence: 0.7 });
	const { alpha } = drawn([primitive('softEdge', [sheet], { radius: 15 })]);
	// A transparence of 0.7 leaves 0.3 * 255 = 76.5, which the soft edge must not lower in the
	// middle.
	expect(alpha(100, 100)).toBeGreaterThan(70);
	expect(alpha(100, 100)).toBeLessThan(80);
	expect(alpha(42, 100)).toBeLessThan(10);
});

test('a reflection is mirrored, fades along its range, and looks the same without filters', () => {
	// A height y goes to 200 - y, so the box from 20 to 100 comes to lie at 100 to 180. That is
	// why 98 and 190 are empty, although the range goes on to 200.
	const mirrored = {
		matrix: [1, 0, 0, -1, 0, 200],
		range: [0, 100, 200, 200],
		startTransparency: 0,
		endTransparency: 1,
	};
	const sharp = drawn([primitive('reflection', [box(50, 20, 100, 80)], mirrored)]);
	expect([sharp.alpha(100, 98), sharp.alpha(100, 190)]).toEqual([0, 0]);
	expect(sharp.alpha(100, 101)).toBeGreaterThan(245);
	expect(Math.abs(sharp.alpha(100, 150) - 127)).toBeLessThan(4);

	const blurred = [primitive('reflection', [box(50, 20, 100, 80)], { ...mirrored, blur: 8 })];
	const [filtered, byPixel] = [drawn(blurred), drawn(blurred, { hasNoFilters: true })];
	let largest = 0;
	// Starts at 3 and steps by 4, so that alpha alone is compared.
	for (let at = 3; at < filtered.data.length; at += 4) {
		largest = Math.max(largest, Math.abs(filtered.data[at] - byPixel.data[at]));
	}
	expect(largest).toBeLessThan(11);
	// Two empty pictures would agree as well, so this makes sure that something was drawn.
	expect(byPixel.alpha(100, 120)).toBeGreaterThan(150);
});

test('white turns what is below it, on a dark view too, and nothing where nothing is below', () => {
	const invert = primitive('invert', [box(0, 0, 100, 100, '#FFFFFF')]);
	for (const isDark of [false, true]) {
		const { at } = drawn([box(0, 0, 50, 50, '#000000'), invert], { isDark });
		// White over black gives 255 ^ 0 = 255. At 70 the content takes the alpha of 0 from below,
		// so the white leaves no trace.
		expect([at(20, 20), at(70, 20)]).toEqual([
			[255, 255, 255, 255],
			[0, 0, 0, 0],
		]);
	}
});

test('a shape that shows the page shows it where it lies, within an effect and as a mask', () => {
	// Black up to the middle of the page, then white.
	const colorStops = [
		{ offset: 0, color: '#000000' },
		{ offset: 0.5, color: '#000000' },
		{ offset: 0.5, color: '#FFFFFF' },
		{ offset: 1, color: '#FFFFFF' },
	];
	// The gradient spans the page, so it turns white at 100. Fitted to the shape, which is 80 to
	// 180, it would turn at 130, and 110 would still be black.
	const pageFill = {
		type: 'fillGradient',
		gradient: { style: 'linear', angle: 90, colorStops },
		outputRange: [0, 0, SIZE, SIZE],
	} as Primitive;
	const showsPage = { type: 'slideBackgroundFill', path: 'M80 40h100v100h-100Z' } as Primitive;
	const bounds = [80, 40, 180, 140];
	const seen = (effect: Primitive) => {
		const context = canvases.make(SIZE, SIZE).getContext('2d')!;
		const renderer = new VectorPrimitiveRenderer();
		renderer.setSlideBounds(SIZE, SIZE);
		renderer.notePage(context);
		renderer.setUpPageColors({ primitives: [pageFill] });
		renderer.renderPrimitive(context, effect);
		return [90, 110].map((x) => Array.from(context.getImageData(x, 60, 1, 1).data));
	};
	// The second box makes the group more than one thing, so it can't simply be laid down as it
	// is.
	const sheet = primitive('unifiedTransparence', [showsPage, box(0, 0, 1, 1)], { bounds });
	expect(seen(sheet)).toEqual([
		[0, 0, 0, 255],
		[255, 255, 255, 255],
	]);
	const masked = primitive('transparence', [box(80, 40, 100, 100)], { bounds, transparence: [showsPage] });
	expect(seen(masked).map(([, , , alpha]) => alpha)).toEqual([255, 0]);
});

test('effects lie three deep in each other, and in the right place', () => {
	const within = (depth: number): Primitive =>
		depth ? primitive('softEdge', [within(depth - 1)]) : box(60, 60, 40, 40);
	const place = (context: Context) => context.translate(30, 10);
	const shadow = (depth: number): Primitive =>
		depth ? primitive('softEdge', [shadow(depth - 1)]) : primitive('shadow', [box(60, 60, 40, 40)]);
	// The box is moved to 90–130 across and 70–110 down. The fourth soft edge has no canvases
	// left, yet its children must still appear in place.
	for (const depth of [1, 2, 3, 4]) {
		const { alpha } = drawn([within(depth)], { place });
		expect([alpha(89, 80), alpha(91, 71), alpha(129, 109), alpha(131, 80)]).toEqual([0, 255, 255, 0]);
	}
	// Two soft edges and the shadow fill the three levels. With three around it the shadow is the
	// fourth, and having no fallback it paints nothing.
	expect([2, 3].map((depth) => drawn([shadow(depth)]).alpha(80, 80))).toEqual([255, 0]);
});

test('boxes make a Gaussian, and colours don’t darken where it thins out', () => {
	// For 2, the widest box is floor(sqrt(17)) = 4, so the lower odd width is 3; 1.5 rounds to two
	// narrow boxes, and the third gets 5.
	expect([1, 2, 2.5, 10].map(VectorImageBlur.boxSizes)).toEqual([
		[1, 1, 3],
		[3, 3, 5],
		[5, 5, 5],
		[19, 19, 21],
	]);
	const data = new Uint8ClampedArray(21 * 21 * 4);
	data.set([200, 100, 0, 255], (10 * 21 + 10) * 4);
	VectorImageBlur.blur(data, 21, 21, 1);
	// A deviation of 1 leaves a single box of 3 by 3, so alpha is 255 / 9, or 28. The red is
	// thinned to 200 / 9 too, and dividing by alpha brings back 200.
	expect(Array.from(data.subarray((10 * 21 + 11) * 4, (10 * 21 + 11) * 4 + 4))).toEqual([200, 100, 0, 28]);
	expect(Array.from(data.subarray(0, 4))).toEqual([0, 0, 0, 0]);
});
