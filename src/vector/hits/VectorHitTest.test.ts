/*
 * Checks that a point hits what a user sees there. The broadest tests render primitives and
 * compare each pixel with `isHit`, passing over the edges; the later ones give single points whose
 * answer can be worked out by hand. They cover tolerances, what the surrounding primitives add to
 * a hit, and primitives that lack their data. The last test is about whole objects: which of
 * several stacked ones `topmostEntryAt` returns, and in what order it asks them.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { type HitPosition, hit, isHit, isHitText, isInUnitSquare, topmostEntryAt } from './VectorHitTest';

/**
 * One tolerance serves both directions unless a second is given.
 */
const at = (x: number, y: number, toleranceX = 0, toleranceY = toleranceX): HitPosition => ({
	x,
	y,
	toleranceX,
	toleranceY,
});
/**
 * `children` is left out entirely when there are none, since a primitive with children can be hit
 * differently from one without.
 */
const made = (type: string, fields: object, ...children: Primitive[]): Primitive =>
	({ type, ...fields, ...(children.length && { children }) }) as Primitive;
const area = (path: string, more: object = {}) =>
	made('polyPolygonColor', { path, color: '#FF0000', ...more });
const stroke = (path: string, line: object) => made('polygonStroke', { path, line });

const SIZE = 100;

/**
 * Where a point is hit but nothing is painted, or the other way round. Pixels at the edge of what is painted are passed
 * over.
 */
function disagreements(primitives: Primitive[]): { painted: number; unhit: string[]; unpainted: string[] } {
	const drawing = canvases.make(SIZE, SIZE).getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	// The renderer and, through `page`, the hit test get the same size; a background has no extent
	// of its own.
	renderer.setSlideBounds(SIZE, SIZE);
	for (const primitive of primitives) renderer.renderPrimitive(drawing, primitive);
	const { data } = drawing.getImageData(0, 0, SIZE, SIZE);
	// Four bytes a pixel, the last of them alpha; any trace of paint counts.
	const isPainted = (x: number, y: number) => data[(y * SIZE + x) * 4 + 3] > 0;
	const page = new Range2D(0, 0, SIZE, SIZE);
	const found = { painted: 0, unhit: [] as string[], unpainted: [] as string[] };
	// The outermost pixels are left out, so that each one tested has all eight neighbours.
	for (let y = 1; y < SIZE - 1; y++) {
		for (let x = 1; x < SIZE - 1; x++) {
			const painted = isPainted(x, y);
			const around = [-1, 0, 1].flatMap((down) => [-1, 0, 1].map((right) => isPainted(x + right, y + down)));
			// Next to an edge, smoothing may colour a pixel whose centre lies outside the shape,
			// so neither answer would be wrong.
			if (around.some((other) => other !== painted)) continue;
			if (painted) found.painted++;
			// The centre of the pixel is what gets tested, not its corner.
			if (painted === isHit(primitives, at(x + 0.5, y + 0.5), page)) continue;
			(painted ? found.unhit : found.unpainted).push(`${x},${y}`);
		}
	}
	return found;
}

/**
 * Its lines cross, and the middle is encircled twice: empty by the even-odd rule, filled by the
 * nonzero one.
 */
const star = 'M50 5L80 95L5 35H95L20 95Z';

test.each<[string, Primitive[]]>([
	['an area with a hole', [area('M10 10H90V90H10ZM30 30H60V60H30Z')]],
	['a star by the even-odd rule', [area(star)]],
	['a star by the other rule', [area(star, { fillRule: 'nonzero' })]],
	['a curve', [area('M10 50C10 0 90 0 90 50Q50 120 10 50Z')]],
	['a wide line with flat ends', [stroke('M20 20L80 30L40 80', { width: 16 })]],
	['a round one', [stroke('M20 20L80 30L40 80', { width: 16, linecap: 'round', linejoin: 'round' })]],
	['a square one', [stroke('M20 20L80 30L40 80', { width: 16, linecap: 'square', linejoin: 'bevel' })]],
	['a rectangle', [made('filledRectangle', { bounds: [20, 30, 70, 60], color: '#00FF00' })]],
	['the background', [made('backgroundColor', { color: '#00FF00' })]],
	[
		'shapes in turned groups',
		[
			made(
				'transform',
				{ matrix: [0.8, 0.6, -0.6, 0.8, 40, 0] },
				made('transform', { matrix: [2, 0, 0, 0.5, 0, 0] }, area('M5 20H25V120H5Z')),
				made('group', {}, stroke('M0 80H60', { width: 10 })),
			),
		],
	],
])('%s is hit where it is painted', (_name, primitives) => {
	const { painted, unhit, unpainted } = disagreements(primitives);
	// If nothing were painted and nothing hit, the comparison below would pass without testing
	// anything.
	expect(painted).toBeGreaterThan(100);
	expect({ unhit, unpainted }).toEqual({ unhit: [], unpainted: [] });
});

test('text is hit wherever it has ink, also where the engine made it wider, larger than any font, or turned', () => {
	// `textPosition` skips the x, which leaves "Hil" and matches the three advances.
	const run = (fields: object) => made('textSimplePortion', { text: 'xHil', textPosition: 1, ...fields });
	// The first run starts at x = 5 and its advances add up to 80, so it ends at 85, between the
	// two points asked for below.
	const texts = [
		run({ fontSize: 40, matrix: [40, 0, 0, 40, 5, 60], advances: [40, 20, 20] }),
		run({ fontSize: 40, matrix: [0, 40, -40, 0, 40, 5] }),
		run({ fontSize: 4000, matrix: [40, 0, 0, 40, 5, 60] }),
	];
	for (const text of texts) {
		// `unpainted` is ignored, since text may also be hit between and beside its strokes.
		const { painted, unhit } = disagreements([text]);
		expect(painted).toBeGreaterThan(20);
		expect(unhit).toEqual([]);
	}
	// The advances say where a line ends, whatever the browser's font.
	expect([84, 86].map((x) => isHitText(texts, at(x, 55)))).toEqual([true, false]);
	// Without a font size or advances, the matrix alone has to give the text its extent.
	expect(isHit([run({ matrix: [12, 0, 0, 12, 0, 12] })], at(2, 8))).toBe(true);
});

test('tolerances reach as far as they do on the screen', () => {
	const line = stroke('M0 0H1000', { width: 100 });
	const square = stroke('M0 0H1000', { width: 100, linecap: 'square' });
	// Half the width is 50, and the tolerance adds 10: 55 is within 60, 65 is not.
	expect([isHit([line], at(500, 55, 10)), isHit([line], at(500, 65, 10))]).toEqual([true, false]);
	// The tolerance widens a line but doesn't lengthen it: the flat end stays at 1000, while the
	// square one reaches 1050 by itself.
	expect([isHit([line], at(1005, 0, 10)), isHit([square], at(1005, 0, 10))]).toEqual([false, true]);
	const twice = made('transform', { matrix: [2, 0, 0, 2, 0, 0] }, line);
	// The group doubles the line to a half width of 100 but leaves the tolerance at 10, so the
	// limit is 110 and not 120.
	expect([isHit([twice], at(500, 108, 10)), isHit([twice], at(500, 112, 10))]).toEqual([true, false]);
	const hairline = made('polygonHairline', { path: 'M0 0H1000' });
	// A hairline has no width to hit. Without a tolerance, even a point right on it misses.
	expect([isHit([hairline], at(500, 9, 10)), isHit([hairline], at(500, 0))]).toEqual([true, false]);
	// The point is 5 outside the area and hits by tolerance alone, which `edge` reports.
	expect(hit([area('M0 0H100V100H0Z')], at(105, 50, 10))).toMatchObject({ kind: 'fill', edge: true });
	const text = made('textSimplePortion', { text: 'H', fontSize: 100, advances: [80] });
	// The advance ends at 80 and the tolerance carries it to 120, so 110 hits and 130 doesn't.
	expect(isHit([text], at(110, 0, 40, 0))).toBe(true);
	expect(isHit([text], at(130, 0, 40, 0))).toBe(false);
	// The matrix takes (u, v) to (-10v, 10u), so (-5, 5) is the middle of the square.
	expect(isInUnitSquare(new Matrix2D(0, 10, -10, 0, 0, 0), at(-5, 5))).toBe(true);
});

test('what is around a primitive tells what a hit means', () => {
	// They overlap from 40 to 60, and the later one is in front.
	const [low, high] = [area('M0 0H60V60H0Z'), area('M40 40H99V99H40Z')];
	const top = hit([low, made('transform', { matrix: [1, 0, 0, 1, 0, 0] }, high)], at(50, 50));
	const measuring = canvases.make(1, 1).getContext('2d')!;
	// (90, 90) lies in `high` alone, which shows whose path came back.
	expect(measuring.isPointInPath(top!.path!, 90, 90)).toBe(true);

	const run = made('textSimplePortion', { text: 'HHH', fontSize: 40, matrix: [40, 0, 0, 40, 0, 40] });
	// The field holds an area as well as text, and the text sits one group deeper.
	const link = made('textHierarchyField', { fieldType: 'url' }, low, made('group', {}, run));
	expect(hit([link], at(20, 20))).toMatchObject({ kind: 'text', link: true, field: true });
	// Below the text only the area is hit, and that doesn't count as part of the link or the
	// field.
	expect(hit([link], at(20, 58))).toMatchObject({ kind: 'fill', link: false, field: false });
	expect(isHitText([link], at(20, 58))).toBe(false);

	expect(hit([made('hiddenGeometry', {}, low)], at(5, 5))).toMatchObject({ hidden: true });
	expect(hit([made('exclusiveEditView', {}, low)], at(5, 5))).toMatchObject({ editView: true });
	const masked = made('mask', { clip: 'M0 0H10V10H0Z' }, low);
	// The clip ends at 10: x = 12 misses it by 2, which a tolerance of 4 makes up for.
	expect([isHit([masked], at(5, 5)), isHit([masked], at(20, 5)), isHit([masked], at(12, 5, 4))]).toEqual([
		true,
		false,
		true,
	]);
	// Children of a shadow take no hits, although they are painted.
	expect(isHit([made('shadow', {}, low)], at(5, 5))).toBe(false);
	expect(isHit([made('module:1', {}, low)], at(5, 5))).toBe(true);
	// The point is 3 and 4 away, 5 in a straight line, which is just the tolerance.
	expect(isHit([made('pointArray', { points: [{ x: 5, y: 5 }] })], at(8, 9, 5))).toBe(true);

	const matrix = [50, 0, 0, 50, 0, 0];
	expect(hit([made('bitmap', { matrix })], at(5, 5))?.kind).toBe('bitmap');
	// With a matrix too short to use, the bitmap is hit nowhere, and its child doesn't step in.
	expect(isHit([made('bitmap', { matrix: [1] }, low)], at(5, 5))).toBe(false);
	expect(isHit([made('graphic', { vector: true }, low)], at(5, 5))).toBe(true);

	const gradient = { path: 'M0 0H99V99H0Z' };
	// The path is enough, even without any colour stops.
	expect(isHit([made('svgLinearGradient', gradient)], at(80, 5))).toBe(true);
	// Given children, the gradient is hit through them and not by its own path: `low` ends at x =
	// 60, short of 80.
	expect(isHit([made('svgLinearGradient', gradient, low)], at(80, 5))).toBe(false);
});

test('a scene in space is hit by its picture and not by its shadow', () => {
	const shadow = area('M0 0H60V60H0Z');
	// Covers 70 to 90 both ways, clear of the shadow. The scene states this place itself in one
	// case and has the bitmap as its last child in the other.
	const picture = made('bitmap', { matrix: [20, 0, 0, 20, 70, 70] });
	for (const scene of [
		made('scene', { pictureArea: [20, 0, 0, 20, 70, 70] }, shadow),
		made('scene', {}, shadow, picture),
	]) {
		expect([isHit([scene], at(80, 80)), isHit([scene], at(30, 30))]).toEqual([true, false]);
	}
});

test('primitives without what they need are hit nowhere', () => {
	const types = ['polyPolygonColor', 'polygonStroke', 'filledRectangle', 'fillGradient', 'mask', 'bitmap'];
	// Each type comes with no fields at all. The generous tolerance would reveal any that falls
	// back to a shape at the origin.
	const bare = [...types, 'transform', 'textSimplePortion', 'pointArray', 'scene'].map((type) =>
		made(type, {}),
	);
	// Entries that are undefined or have no type must be passed over without throwing.
	expect(isHit([...bare, undefined as never, {} as Primitive], at(0, 0, 10))).toBe(false);
	expect(isHit([made('backgroundColor', {})], at(0, 0, 10))).toBe(false);
});

test('the frontmost object that takes the point answers', () => {
	const box = (id: number, x: number): [number, VectorEntry] => [id, { id, x, y: 0, width: 10, height: 10 }];
	// `order` runs from back to front. Number 9 has no object behind it and must be skipped.
	const part = { order: [1, 2, 3, 4, 9], objects: new Map([box(1, 0), box(2, 5), box(3, 5), box(4, 40)]) };
	const asked: number[] = [];
	// Object 4 is turned away by the filter and 3 gets no place, so only 1 and 2 are ever asked.
	const find = (x: number, takes = (id: number) => id < 3) =>
		topmostEntryAt(
			part,
			at(x, 0, 2),
			(_entry, id) => id !== 4,
			({ id }) => (id === 3 ? undefined : { x: 5, y: 0 }),
			({ id }) => {
				asked.push(id);
				return takes(id);
			},
		);
	// Object 2 is placed at 5, so x = 8 becomes 3 in its own space, and the tolerance is passed on
	// unchanged.
	expect(find(8)).toMatchObject({ id: 2, position: { x: 3, toleranceX: 2 }, range: { minX: 0, maxX: 10 } });
	// 17 is 12 from the start of the object, exactly its width of 10 plus the tolerance of 2; 17.5
	// is too far.
	expect(find(17)?.id).toBe(2);
	expect(find(17.5)).toBeUndefined();
	expect(find(45)).toBeUndefined();
	// The searches above have filled the list too.
	asked.length = 0;
	find(8, () => false);
	// When the front object declines, the search goes on to the one behind it.
	expect(asked).toEqual([2, 1]);
});
