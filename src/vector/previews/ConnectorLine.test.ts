/*
 * Builds connector lines from short runs and compares the primitives and bounds that come back.
 * The looks of line and shadow come first, since the builder takes widths, dashes and matrices
 * from them. A table then compares only how primitive types nest, and the tests after it look at
 * coordinates: line ends, heads, bounds and closing points. The defaults of a line are shared
 * state, put back after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { LineLook } from '../../geometry/curves/LineLook';
import type { Primitive } from '../../protocol/vectors/primitives';
import { extract } from '../hits/VectorLineGeometryExtractor';
import { build, polygonsOf, primitivesOf, seeThroughOf } from './ConnectorLine';
import { ShadowLook } from './ShadowLook';

const { defaults } = LineLook;
// The defaults are static, so without this the width of 20 taken below would carry over into later
// tests.
afterEach(() => {
	LineLook.defaults = defaults;
});

const straight = [
	{ x: 0, y: 0 },
	{ x: 1000, y: 0 },
];
const corner = [...straight, { x: 1000, y: 1000 }];
/** Its tip at the origin, 300 high and 200 wide. */
const arrow = { path: 'M0 0L100 300L-100 300L0 0Z', consumed: 240, width: 150 };

/** "group[polygonStroke]" */
function shape({ type, children }: Primitive): string {
	return children ? `${type}[${children.map(shape).join()}]` : type;
}

test('what a line leaves out comes from the defaults', () => {
	expect({ ...new LineLook() }).toEqual({
		color: '#000000',
		width: 0,
		transparence: 0,
		join: 'round',
		cap: 'butt',
		dashes: [],
		dashesLength: 0,
	});
	expect(new LineLook().isDashed()).toBe(false);
	expect(new LineLook({ stroke: { dotDashArray: [100, 50] } }).dashesLength).toBe(150);
	expect(new LineLook({ stroke: { dotDashArray: [100, 50], fullDotDashLen: 300 } }).dashesLength).toBe(300);

	LineLook.takeDefaults({ width: 20 });
	LineLook.takeDefaults(undefined);
	const widths = [{}, { width: 0 }, { width: null as unknown as number }].map(
		(line) => new LineLook(line).width,
	);
	// Only a missing width falls back to the default of 20; null counts as given and becomes 0.
	expect(widths).toEqual([20, 0, 0]);
	expect(new LineLook().color).toBe('#000000');
});

test('a shadow is scaled about the point that stays in place', () => {
	expect(new ShadowLook({ offsetX: 5, offsetY: 7 }).matrixFor(100, 50, 10, 10).toArray()).toEqual([
		1, 0, 0, 1, 5, 7,
	]);
	const doubled = new ShadowLook({ sizeX: 2, sizeY: 2, alignX: 0.5, alignY: 0.5 }).matrixFor(100, 50, 10, 10);
	// The fixed point is 10 + 0.5 * 100 = 60 across and 10 + 0.5 * 50 = 35 down.
	expect(doubled.apply(60, 35)).toEqual({ x: 60, y: 35 });
	expect(doubled.apply(10, 10)).toEqual({ x: -40, y: -15 });
});

// Two equal points leave a line without length, so no head is placed, though the arrow primitive
// stays. Dashes of 700 with gaps of 200 start at 0, 900 and 1800 on a run of 2000; the second
// spans the corner at 1000 and gives two areas, which makes four.
test.each([
	['plain', corner, {}, undefined, 'group[polygonStroke]'],
	[
		'with heads',
		corner,
		{ lineStart: arrow, lineEnd: arrow },
		undefined,
		'group[polygonStrokeArrow[group[polygonStroke,polyPolygonColor,polyPolygonColor]]]',
	],
	[
		'with a head that has no outline',
		corner,
		{ lineEnd: { consumed: 100 } },
		undefined,
		'group[polygonStrokeArrow[group[polygonStroke]]]',
	],
	[
		'in one place',
		[straight[0], straight[0]],
		{ lineEnd: arrow },
		undefined,
		'group[polygonStrokeArrow[group[polygonStroke]]]',
	],
	['see-through', corner, { transparence: 0.5 }, undefined, 'group[unifiedTransparence[polygonStroke]]'],
	['with a shadow', corner, {}, {}, 'group[shadow[polygonStroke],group[polygonStroke]]'],
	[
		'with a see-through shadow',
		corner,
		{},
		{ transparence: 0.3 },
		'group[unifiedTransparence[shadow[polygonStroke]],group[polygonStroke]]',
	],
	// A canvas draws what has no corner.
	['without joins', straight, { linejoin: 'none', width: 30 }, undefined, 'group[polygonStroke]'],
	[
		'without joins around a corner',
		corner,
		{ linejoin: 'none', width: 30, linecap: 'round' },
		undefined,
		'group[group[group[polyPolygonColor,polyPolygonColor]]]',
	],
	[
		// The second dash goes around the corner.
		'dashed without joins',
		corner,
		{ linejoin: 'none', width: 30, stroke: { dotDashArray: [700, 200] } },
		undefined,
		'group[group[group[polyPolygonColor,polyPolygonColor,polyPolygonColor,polyPolygonColor]]]',
	],
])('a line %s', (_, run, line, shadow, expected) => {
	expect(primitivesOf(run, line, shadow).map(shape)).toEqual([expected]);
});

test('a line ends under its heads, and the bounds hold them', () => {
	const { primitives, bounds } = build(straight, { width: 10, lineStart: arrow, lineEnd: { consumed: 100 } });
	// The line runs on under a head by a fifteenth of the head's width: 240 - 150 / 15 = 230. The
	// end head gives no width, so its full 100 is cut.
	expect(extract(primitives)[0].points).toEqual([
		{ x: 230, y: 0 },
		{ x: 900, y: 0 },
	]);
	// The head reaches 100 to each side, and five line widths, 50, are added all round.
	expect(bounds).toEqual([-50, -150, 1050, 150]);
	const head = JSON.stringify(primitives).match(/"path":"(M0 0[^"]*)"/)?.[1];
	expect(head).toBe('M0 0L300 -100L300 100Z');
});

test('bounds hold the shadow with its blur', () => {
	const { bounds, primitives } = build(straight, { width: 10 }, { offsetX: 100, offsetY: 200, blur: 30 });
	// The line's range moves by the offset and grows by the blur, so its right edge of 1050
	// becomes 1050 + 100 + 30 = 1180.
	expect(bounds).toEqual([-50, -50, 1180, 280]);
	expect(primitives[0].children?.[0]).toMatchObject({
		bounds: [20, 120, 1180, 280],
		matrix: [1, 0, 0, 1, 100, 200],
	});
});

test('a line that is being drawn is see-through as a whole', () => {
	expect(seeThroughOf(straight, {}, undefined, 0)).toEqual(primitivesOf(straight, {}));
	expect(seeThroughOf(straight, { width: 2 }, undefined, 0.5)).toMatchObject([
		{ type: 'unifiedTransparence', transparence: 0.5, bounds: [-10, -10, 1010, 10] },
	]);
	expect(primitivesOf([], {})).toEqual([]);
	expect(seeThroughOf([], {}, {}, 0.5)).toEqual([
		{ type: 'unifiedTransparence', transparence: 0.5, children: [] },
	]);
});

test('a head that closes about where it began repeats no point', () => {
	// The control point before the end moves by the same 1e-10 as the end itself, so the curve
	// arrives from the same direction.
	const [head] = polygonsOf('M0 0L9 0C9 9 1 9 1e-10 1e-10Z');
	expect(head.toSvgPath()).toBe(`M0 0L9 0C9 9 ${1 - 1e-10} ${9 - 1e-10} 0 0Z`);
});
