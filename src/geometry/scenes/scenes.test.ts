/*
 * Builds small pages in memory and checks what the scene functions read from them: which objects a
 * scene holds, how their points travel outwards to the page, and how a view is fitted again after
 * a change. The tests share `nested` and only read it, so their order doesn't matter. Most
 * expected numbers follow from the fixture's view of 4 units on a square of 4000 twips, so
 * changing that view changes them.
 */
import { expect, test } from 'vitest';
import { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import { SCENE, scenePage, solid, view } from './scenePage.fixture';
import {
	eyeToView,
	liesIn,
	membersOf,
	middleInItsOwnSpace,
	objectsOf,
	outerTransformOf,
	scaleOf,
	sceneOf,
	takes,
	transformOf,
	twipsPerUnit,
	viewAfter,
} from './scenes';

const { IDENTITY, scaling, translation } = Matrix3D;
const cube = { type: 'cube' };
const INNER = 20;

/** A cube, and an inner scene, moved and shrunk, with another one. */
const nested = [
	solid(11, cube),
	{ id: INNER, parent: SCENE, objectKind: 202, transform3D: translation(1, 2, 0).toArray() },
	solid(21, { ...cube, transform: scaling(2, 2, 2).toArray() }, scaling(0.5, 0.5, 0.5), INNER),
];

test('a scene holds what lies in its inner scenes too, which have no view of their own', () => {
	const page = scenePage([...nested, { id: 30 }, { id: 31, parent: 30, primitives3D: [cube] }]);
	// The inner scene itself isn't listed, since only entries with a 3D primitive count as
	// objects.
	expect(objectsOf(page, SCENE)).toEqual([11, 21]);
	expect([takes(page, SCENE), takes(page, INNER), takes(page, 11), membersOf(page, INNER)]).toEqual([
		true,
		false,
		false,
		undefined,
	]);
	expect([21, INNER, SCENE, 31].map((id) => sceneOf(page, id))).toEqual([SCENE, SCENE, SCENE, undefined]);
	expect([SCENE, INNER, 11].map((holder) => liesIn(page, 21, holder))).toEqual([true, true, false]);
});

// An empty scene needs its own check, because `every` would pass on an empty list. 4001 segments
// is one more than the most that are made here.
test.each([
	['nothing in it', scenePage([])],
	['an object that only the engine can make', scenePage([solid(11, cube), solid(12, { type: 'teapot' })])],
	['a matrix that lacks a value', scenePage(nested, { ...view, projection: view.projection?.slice(1) })],
	['millions of steps', scenePage([solid(11, { type: 'lathe', rotation: 1, horizontalSegments: 4001 })])],
])('a scene with %s is left to the engine', (_, page) => {
	expect(takes(page, SCENE)).toBe(false);
});

// No walk up the parents meets a view or the scene here, so only the limit on levels ends it.
test('parents that go round in a circle end', () => {
	const page = scenePage([
		{ id: 30, parent: 31 },
		{ id: 31, parent: 30, primitives3D: [cube] },
	]);
	expect([sceneOf(page, 30), objectsOf(page, SCENE), outerTransformOf(page, 30)]).toEqual([
		undefined,
		[],
		IDENTITY,
	]);
});

test('points go from the inside out onto the page, with what is dragged in its new place', () => {
	const corner = new Point3D(1, 1, 1);
	const page = scenePage(nested, { ...view, transformation: translation(1, 0, 0).toArray() });
	const member = membersOf(page, SCENE)?.[1];
	// Scaled by 2, then by 0.5, the corner is back at (1, 1, 1), and the inner scene moves it by
	// (1, 2, 0).
	expect(member?.toRoot.apply(corner)).toEqual(new Point3D(2, 3, 1));
	expect(member?.toScene.apply(corner)).toEqual(new Point3D(3, 3, 1));
	// x = 3 of 4 gives 0.75. The view turns y over, so y = 3 gives 0.25.
	expect(member?.toView.apply(corner)).toEqual(new Point3D(0.75, 0.25, 0.75));
	const turned = new Map([
		[SCENE, IDENTITY],
		[INNER, translation(0, 0, 3)],
	]);
	// The given transforms replace those of the entries, so the moves by (1, 2, 0) and (1, 0, 0)
	// both drop out.
	expect(membersOf(page, SCENE, turned)?.[1].toScene.apply(corner)).toEqual(new Point3D(1, 1, 4));

	// The entry's own scaling by 0.5 is left out; (1, 2, 0) and (1, 0, 0) add up.
	expect(outerTransformOf(page, 21)).toEqual(translation(2, 2, 0));
	expect(outerTransformOf(page, SCENE)).toEqual(IDENTITY);
	expect([transformOf(page, SCENE), transformOf(page, INNER), transformOf(page, 99)]).toEqual([
		translation(1, 0, 0),
		translation(1, 2, 0),
		undefined,
	]);
	expect(eyeToView(page, SCENE)?.apply(new Point3D(4, 4, -4))).toEqual(new Point3D(1, 0, 1));
});

// For 21 the primitive's scaling by 2 counts, but the entry's 0.5 doesn't: the cube runs from 0 to
// 2. In the scene both cubes together reach (2, 3, 1), hence (1, 1.5, 0.5).
test('the middle of an object is that before its own transform', () => {
	const page = scenePage(nested);
	expect([21, INNER, SCENE, 99].map((id) => middleInItsOwnSpace(page, id))).toEqual([
		new Point3D(1, 1, 1),
		new Point3D(0.5, 0.5, 0.5),
		new Point3D(1, 1.5, 0.5),
		undefined,
	]);
});

test('a scale is what lengths grow by, taken over all directions', () => {
	const scales = [scaling(2, 3, 4), IDENTITY.turned(1, 2, 3), scaling(1, 1, 0)].map(scaleOf);
	expect(scales).toEqual([Math.cbrt(24), 1, 0].map((scale) => expect.closeTo(scale)));
});

// Across, 2000 to 4000 twips is 3527.8 to 7055.6 units, widened to 3527 and 7056, so 3529 wide.
test('after a change a scene is as large as its content looks, in whole hundredths of a millimetre', () => {
	const page = scenePage([solid(11, cube)]);
	const after = viewAfter(page, SCENE, new Map([[11, scaling(2, 2, 2).then(translation(1, 1, 1))]]));
	// From (1, 1) to (3, 3) of 4, y up, in a square of 4000 twips at (1000, 2000).
	expect(after?.placement?.map((length) => length / twipsPerUnit)).toEqual(
		[3529, 0, 0, 3529, 3527, 5291].map((units) => expect.closeTo(units)),
	);
	// The camera sees z from -3 to -1, which makes the near plane 1 and the far one 3.
	expect(after?.projection).toEqual(Matrix3D.ortho(1, 3, 1, 3, 1, 3).toArray());
	expect(after).toEqual({ ...view, placement: after?.placement, projection: after?.projection });
	expect(viewAfter(scenePage([solid(11, { type: 'teapot' })]), SCENE, new Map())).toBeUndefined();
});

// The near side at depth 2 reaches 0.5, while the far side at depth 3 shrinks to a third there, so
// the near side sets the bounds.
test('a perspective fits what is nearest to the eye', () => {
	const far = { ...view, perspective: true, orientation: translation(-0.5, -0.5, -3).toArray() };
	const after = viewAfter(scenePage([solid(11, cube)], far), SCENE, new Map());
	expect(after?.projection).toEqual(
		Matrix3D.frustum(-0.5, 0.5, -0.5, 0.5, 2, 3)
			.toArray()
			.map((value) => expect.closeTo(value)),
	);
});

// A turned placement isn't rounded to whole units, so the expected twips are exact quarters of
// 4000.
test('a scene that is turned on its page stays so', () => {
	const turned = { ...view, placement: [0, 4000, -4000, 0, 5000, 2000] };
	const after = viewAfter(scenePage([solid(11, cube)], turned), SCENE, new Map());
	// The cube is the lower left quarter of each side, seen from the scene itself.
	expect(after?.placement).toEqual([0, 1000, -1000, 0, 2000, 2000].map((twips) => expect.closeTo(twips)));
});
