/*
 * Moves, sizes, turns and straightens objects in a 3D scene by distances and places on the page.
 * Each operation gives a map from object ids to new matrices, which `cornerOf` applies to a corner
 * of the cube. Results are in the space of the object's holder, so an object in the turned inner
 * group gets other numbers than one directly in the scene.
 */
import { expect, test } from 'vitest';
import { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import { Range2D } from '../Range2D';
import { SCENE, scenePage, solid } from '../scenes/scenePage.fixture';
import type { Turned } from '../scenes/scenes';
import { inOneScene, movedInSpace, scaledInSpace, turnedInSpace, uprightInSpace } from './spaces';

const { translation } = Matrix3D;
const cube = { type: 'cube' };
const INNER = 20;
/** A twip of the page is a thousandth in the scene. The inner one is turned by a quarter, and twice as large. */
const page = scenePage([
	solid(11, cube, translation(1, 1, 1)),
	{
		id: INNER,
		parent: SCENE,
		objectKind: 202,
		transform3D: Matrix3D.turnAboutZ(Math.PI / 2)
			.then(Matrix3D.scaling(2, 2, 2))
			.then(translation(3, 1, 0))
			.toArray(),
	},
	solid(21, cube, Matrix3D.IDENTITY, INNER),
]);
const first = { sceneId: SCENE, objectIds: [11] };
const inner = { sceneId: SCENE, objectIds: [21] };

/** Where a corner of the cube goes, in its holder. */
const cornerOf = (turned: Turned | undefined, id: number, corner = new Point3D(0, 0, 0)) => {
	const { x, y, z } = turned!.get(id)!.apply(corner);
	// Adding 0 turns -0 into 0, which `toEqual` tells apart.
	return [x, y, z].map((value) => Number(value.toFixed(4)) + 0);
};

test('a change works on a scene, or on what lies in one', () => {
	expect(inOneScene(page, [SCENE])).toEqual({ sceneId: SCENE, objectIds: [SCENE] });
	expect(inOneScene(page, [11, 21])).toEqual({ sceneId: SCENE, objectIds: [11, 21] });
	// A scene together with an object in it, no ids at all and an unknown id give nothing.
	expect([[SCENE, 11], [], [99]].map((ids) => inOneScene(page, ids))).toEqual([
		undefined,
		undefined,
		undefined,
	]);
});

test('objects go along with the pointer, whatever holds them, and with Alt in depth', () => {
	const way = { x: 1000, y: -2000 };
	// The page's y points down and the scene's up, so -2000 twips become 2 upwards.
	expect(cornerOf(movedInSpace(page, first, way), 11)).toEqual([2, 3, 1]);
	expect(cornerOf(movedInSpace(page, first, way, { inDepth: true }), 11)).toEqual([2, 1, 3]);
	// The scene's way (1, 2) is turned back by a quarter to (2, -1), then halved, as the holder is
	// twice as large.
	expect(cornerOf(movedInSpace(page, inner, way), 21)).toEqual([1, -0.5, 0]);
	const turned = movedInSpace(page, first, way);
	// Starts from the earlier result instead of the page: (2, 3) goes on by (1, 2).
	expect(cornerOf(movedInSpace(page, first, way, { turned }), 11)).toEqual([3, 5, 1]);
});

test('objects are sized from the place that faces the handle, or from their middle, and never to nothing', () => {
	// The cube from (1, 1) to (2, 2), y up, on a square of 4000 twips at (1000, 2000).
	const box = new Range2D(2000, 4000, 3000, 5000);
	const far = new Point3D(1, 1, 1);
	const scale = (to: [number, number], place: [number, number], more = {}) => {
		const [[x, y], [placeX, placeY]] = [to, place];
		const options = { box, place: { x: placeX, y: placeY }, least: 15, ...more };
		const turned = scaledInSpace(page, first, { x, y }, options);
		return [cornerOf(turned, 11), cornerOf(turned, 11, far)];
	};
	// The upper right corner goes to the right, and up.
	expect(scale([4000, 3500], [1, 0])).toEqual([
		[1, 1, 1],
		[3, 2.5, 2],
	]);
	// The factors are 2 across and 1.5 up. The larger counts for both, while the depth stays as it
	// is.
	expect(scale([4000, 3500], [1, 0], { keepsRatio: true })[1]).toEqual([3, 3, 2]);
	expect(scale([4000, 100], [1, 0.5])[1]).toEqual([3, 2, 2]);
	// The pointer is at 2.5 in the scene, 1 from the middle at 1.5, so the half side of 0.5
	// doubles both ways.
	expect(scale([3500, 4500], [1, 0.5], { aboutTheMiddle: true })).toEqual([
		[0.5, 1, 1],
		[2.5, 2, 2],
	]);
	// The handle is taken onto the place that faces it; 15 twips, or 0.015 in the scene, remain.
	expect(scale([2000, 5000], [1, 0])[1]).toEqual([1.015, 1.015, 2]);
});

test('what is in front follows the pointer as objects turn about their middle', () => {
	const front = new Point3D(0.5, 0.5, 1);
	const turn = (axis: 'x' | 'y' | 'z', point = front) =>
		cornerOf(turnedInSpace(page, first, [[axis, 90]]), 11, point);
	// The middle is (1.5, 1.5, 1.5).
	expect(turn('y')).toEqual([2, 1.5, 1.5]);
	expect(turn('x')).toEqual([1.5, 1, 1.5]);
	expect(turn('z', new Point3D(0.5, 1, 0.5))).toEqual([2, 1.5, 1.5]);
	const scene = turnedInSpace(page, { sceneId: SCENE, objectIds: [SCENE] }, [['z', 180]])!.get(SCENE)!;
	expect(scene.get(0, 0)).toBeCloseTo(-1);
});

test('upright objects keep their place and their size', () => {
	const turned = Matrix3D.scaling(2, 2, 2)
		.turned(0.4, 0.2, 1)
		.then(translation(1, 1, 1));
	const own = scenePage([solid(11, cube, turned), solid(12, cube)]);
	const upright = uprightInSpace(own, { sceneId: SCENE, objectIds: [11, 12] })!;
	// Object 12 already stands upright and is left out of the result.
	expect([...upright.keys()]).toEqual([11]);
	const middle = new Point3D(0.5, 0.5, 0.5);
	// The cube is 2 wide, so once upright its first corner lies 1 below the middle on each axis.
	const { x, y, z } = turned.apply(middle).minus(new Point3D(1, 1, 1));
	expect(cornerOf(upright, 11)).toEqual([x, y, z].map((value) => expect.closeTo(value, 3)));
	expect(cornerOf(upright, 11, middle)).toEqual([x, y, z].map((value) => expect.closeTo(value + 1, 3)));
});
