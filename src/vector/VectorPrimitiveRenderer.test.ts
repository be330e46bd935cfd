/*
 * Draws small trees of primitives and checks single pixels read back from the canvas. Most tests
 * go through `drawn`, which sets up a canvas and a renderer, lets the test change that renderer,
 * renders the primitives in order and hands back a reader of colours by place. The last two are
 * about failure: a primitive that throws, and a child that is missing.
 */
import { expect, test, vi } from 'vitest';
import { console } from '../core/console';
import { Matrix2D } from '../geometry/Matrix2D';
import type { VectorEntry } from '../protocol/vectors/pages';
import type { Primitive } from '../protocol/vectors/primitives';
import { canvases } from './canvases';
import { hit } from './hits/VectorHitTest';
import { kinds } from './kinds';
import { changedBy } from './previews/CaptionTail';
import { collect } from './text/paragraphs';
import { VectorPrimitiveRenderer } from './VectorPrimitiveRenderer';

/**
 * Runs clockwise from the top left corner. Two squares in one path thus turn the same way: the
 * inner one is a hole under the even-odd rule, but not under nonzero.
 */
const square = (x: number, y: number, size: number) => `M${x} ${y}h${size}v${size}h${-size}Z`;
const area = (path: string, more: object = {}): Primitive =>
	({ type: 'polyPolygonColor', path, color: '#FF0000', ...more }) as Primitive;

/** A page of 100 by 100 twips, 2 pixels each; the colours at some places as "r,g,b,a". */
function drawn(primitives: Primitive[], set: (renderer: VectorPrimitiveRenderer) => void = () => {}) {
	const context = canvases.make(200, 200).getContext('2d')!;
	context.scale(2, 2);
	const renderer = new VectorPrimitiveRenderer();
	renderer.setSlideBounds(100, 100);
	// Takes the page's transform from the context, so the scale has to be set before.
	renderer.notePage(context);
	set(renderer);
	for (const primitive of primitives) renderer.renderPrimitive(context, primitive);
	// getImageData counts in pixels and ignores the context's scale, hence the factor 2. Half a
	// twip is one pixel: y 71.5 reads row 143.
	return (x: number, y: number) => context.getImageData(x * 2, y * 2, 1, 1).data.join();
}

test('paths are filled with their holes, lines have their width, points are a pixel each', () => {
	const withHole = square(10, 10, 40) + square(20, 20, 20);
	const at = drawn([
		area(withHole),
		area(square(60, 10, 10), { transparency: 0.5 }),
		{ type: 'polygonStroke', path: 'M0 70H100', line: { color: '#0000FF', width: 4 } } as Primitive,
		{ type: 'pointArray', points: [{ x: 10.2, y: 90 }], color: '#00FF00' } as Primitive,
	]);
	expect([at(12, 12), at(30, 30), at(65, 15)]).toEqual(['255,0,0,255', '0,0,0,0', '255,0,0,128']);
	// A width of 4 around y 70 covers 68 to 72, which is rows 136 to 143; 72 is row 144, the first
	// one outside.
	expect([at(50, 68), at(50, 71.5), at(50, 72)]).toEqual(['0,0,255,255', '0,0,255,255', '0,0,0,0']);
	expect([at(10, 90), at(10.5, 90)]).toEqual(['0,255,0,255', '0,0,0,0']);

	const filled = drawn([area(withHole, { fillRule: 'nonzero' })]);
	expect(filled(30, 30)).toBe('255,0,0,255');
});

test('fills turn dark and lines light on a dark view, unless they are the document’s own', () => {
	const onDark = (renderer: VectorPrimitiveRenderer) => renderer.setDocumentBackground('#1E1E1E');
	const fill = { type: 'backgroundColor', color: '#FFFFFF' } as Primitive;
	const line = { type: 'polygonStroke', path: 'M0 50H100', line: { width: 4 } } as Primitive;
	const head = { type: 'polyPolygonColor', path: 'M80 70H100V90H80Z', color: '#000000' } as Primitive;
	const dark = drawn([fill, line, { type: 'polygonStrokeArrow', children: [head] }], onDark);
	expect([dark(10, 10), dark(50, 50)]).toEqual(['30,30,30,255', '255,255,255,255']);
	// As a plain area, black would count as dark already and stay; within a line it follows the
	// rule for lines and turns white.
	expect(dark(90, 80)).toBe('255,255,255,255');
	const authored = drawn([fill, line], (renderer) => {
		onDark(renderer);
		renderer.setAuthoredColors(true);
	});
	expect([authored(10, 10), authored(50, 50)]).toEqual(['255,255,255,255', '0,0,0,255']);
	const renderer = new VectorPrimitiveRenderer();
	onDark(renderer);
	// The yellow highlight is the surface behind the run and is not dark, so black stays. Without
	// it the dark document is the surface, and the automatic colour becomes white.
	expect(renderer.ownTextColor({ type: '', fontcolor: '#000000', fillcolor: '#FFFF00' })).toBe('#000000');
	expect(renderer.ownTextColor({ type: '' })).toBe('#FFFFFF');
});

test('a shape shows the fill of the page where it lies, also when it was moved', () => {
	const gradient = area(square(0, 0, 50));
	const shape: Primitive = {
		type: 'transform',
		matrix: [1, 0, 0, 1, 30, 0],
		children: [{ type: 'slideBackgroundFill', path: square(0, 10, 30) } as Primitive],
	} as Primitive;
	const at = drawn([shape], (renderer) => {
		renderer.setUpPageColors({ primitives: [gradient, { type: 'backgroundColor' }] });
	});
	// Moved by 30, the shape spans x 30 to 60. Red is expected up to its edge, although the path
	// of the page's fill ends at 50.
	expect([at(20, 20), at(40, 20), at(59, 20), at(61, 20)]).toEqual([
		'0,0,0,0',
		'255,0,0,255',
		'255,0,0,255',
		'0,0,0,0',
	]);
});

test('a shape beyond the edge of a hatched page shows the hatch there, too', () => {
	const bounds = [0, 0, 50, 50];
	const hatch = { distance: 10, fillBackground: true };
	const fill = {
		type: 'polyPolygonHatch',
		path: square(0, 0, 50),
		bounds,
		hatch,
		backgroundColor: '#FF0000',
	};
	const at = drawn([{ type: 'slideBackgroundFill', path: square(60, 60, 30) } as Primitive], (renderer) => {
		renderer.setSlideBounds(50, 50);
		renderer.setUpPageColors({ primitives: [fill as Primitive] });
	});
	// The lines go on from the middle of the page, at 25.
	expect([at(80, 80), at(80, 85)]).toEqual(['255,0,0,255', expect.not.stringMatching('255,0,0,255')]);
});

test('unknown kinds show their children, and each is reported once', () => {
	const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
	const inside = [area(square(0, 0, 50))];
	const tree: Primitive[] = [
		{ type: 'module:1', children: inside },
		{ type: 'novelty', children: inside },
	];
	expect(drawn(tree)(10, 10)).toBe('255,0,0,255');
	// A new renderer draws the same tree, but the set of reported types is shared, so no second
	// warning comes. The type with a colon is not reported at all.
	drawn(tree);
	expect(warn.mock.calls).toEqual([
		['VectorPrimitiveRenderer: no drawing for primitive type "novelty", only its children are drawn'],
	]);
	expect(drawn([{ type: 'hiddenGeometry', children: inside }])(10, 10)).toBe('0,0,0,0');
	expect(drawn([{ type: 'exclusiveEditView', children: inside }])(10, 10)).toBe('0,0,0,0');
	warn.mockRestore();
});

test('a scene draws its shadow, then itself, and its picture where nobody can draw it', () => {
	// The blue channel numbers the areas 1 to 4, side by side in strips 10 wide, so one sample per
	// strip tells which were drawn; 0 is an empty pixel.
	const [a, b, c, d] = ['#000001', '#000002', '#000003', '#000004'].map((color, index) =>
		area(square(index * 10, 0, 10), { color }),
	);
	const scene: Primitive = { type: 'scene', children: [a, b, { type: 'group', children: [c, d] }] };
	const seen = (draws: boolean) => {
		const at = drawn([scene], (renderer) => renderer.noteScene(() => draws));
		return [5, 15, 25, 35].map((x) => at(x, 5).split(',')[2]);
	};
	expect(seen(true)).toEqual(['1', '2', '3', '0']);
	expect(seen(false)).toEqual(['1', '2', '3', '4']);
});

test('what throws leaves the canvas and the renderer as they were', () => {
	const context = canvases.make(10, 10).getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	// A symbol can't become a string, so building the path throws while the doubled transform is
	// in force.
	const broken = { type: 'polyPolygonColor', color: '#FF0000', path: Symbol('path') } as unknown as Primitive;
	const tree = { type: 'transform', matrix: [2, 0, 0, 2, 0, 0], children: [broken] } as Primitive;
	expect(() => renderer.renderPrimitive(context, tree)).toThrow();
	expect(context.getTransform().a).toBe(1);
});

// The list comes from the registered kinds, so a new one is tested without a change here. There is
// no expectation: a test passes when none of the walks below throws on the null child.
test.each([...kinds.keys()])('a gap among the children of a %s costs nothing else', (type) => {
	const children = [null, area(square(0, 0, 50))] as Primitive[];
	const primitive = { type, children, transparence: 0.5, bounds: [0, 0, 50, 50] } as Primitive;
	drawn([primitive]);
	drawn([primitive], (renderer) => renderer.setTextOverride({ sizeScale: 2 }));
	collect([primitive]);
	hit([primitive], { x: 1, y: 1, toleranceX: 1, toleranceY: 1 });
	const caption = {
		...{ id: 1, caption: { type: 1 }, primitives: [primitive] },
		...{ transform: [1, 0, 0, 1, 0, 0], handles: [{ kind: 9, x: 1, y: 1 }] },
	};
	changedBy(caption as VectorEntry, Matrix2D.IDENTITY);
});
