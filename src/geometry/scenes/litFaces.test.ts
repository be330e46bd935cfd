import { expect, test } from 'vitest';
import type { SolidPrimitive, SolidSurface } from '../../protocol/vectors/scenes';
import { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import { facesOnThePage, type LitFace, litFacesOf, objectsInTheEye } from './litFaces';
import { planeNormal } from './normals';
import { SCENE, scenePage, solid, view } from './scenePage.fixture';

/** Counter-clockwise, with y up. */
const square = [{ points: [0, 0, 1, 0, 1, 1, 0, 1] }];
const closed = { closeFront: true, closeBack: true };
const box: SolidPrimitive = { type: 'extrude', outline: square, depth: 1 };
const textured = { fill: { gradient: {} } };

type Triple = [number, number, number];
const near = (points: Triple[]) => points.map((point) => point.map((value) => expect.closeTo(value, 9)));
const normalsOf = ({ normals }: LitFace, polygon = 0) => normals?.[polygon].map(({ x, y, z }) => [x, y, z]);
const cornersOf = ({ face }: LitFace) => face.polygons[0].points.map(({ x, y, z }) => [x, y, z]);
const texturesOf = ({ textures }: LitFace) => textures?.[0].map(({ x, y }) => [x, y]);
const times = <T>(count: number, value: T): T[] => Array(count).fill(value);

test('a plane knows where it looks, unless its points lie on one line', () => {
	const [a, b, c, d] = [0, 1, 2, 3].map((at) => new Point3D(at % 2, at >> 1, 0));
	expect([planeNormal([a, b, d, c]), planeNormal([d, d, c, a, a, b])]).toEqual([
		new Point3D(0, 0, -1),
		new Point3D(0, 0, -1),
	]);
	const line = [a, new Point3D(1, 1, 1), new Point3D(3, 3, 3)];
	expect([line, [a, a, a, a], [a, b]].map((points) => planeNormal(points).length())).toEqual([0, 0, 0]);
});

test('a cube is lit as a ball, flat or from inside, as its surface says', () => {
	const lit = (surface: SolidSurface) => normalsOf(litFacesOf({ type: 'cube', surface })[0])?.[0];
	const part = 1 / Math.sqrt(3);
	expect([lit({}), lit({ normalsKind: 2 }), lit({ normalsInvert: true })]).toEqual(
		near([
			[part, -part, -part],
			[part, -part, -part],
			[-part, part, part],
		]),
	);
	expect([
		lit({ normalsKind: 1 }),
		lit({ normalsKind: 1, normalsInvert: true }),
		lit({ normalsKind: 5 }),
	]).toEqual(times(3, undefined));
});

test('a polygon is lit by the normals that it brings, when each point has one', () => {
	const polygon = { points: [0, 0, 0, 1, 0, 0, 1, 1, 0], normals: [0, 0, 1, 0, 1, 0, 1, 0, 0] };
	const lit = (...polygons: object[]) => normalsOf(litFacesOf({ type: 'polyPolygon', polygons })[0]);
	expect(lit(polygon)).toEqual([
		[0, 0, 1],
		[0, 1, 0],
		[1, 0, 0],
	]);
	expect([lit(polygon, { ...polygon, normals: [] }), lit({ ...polygon, normals: [0, 0, 1] })]).toEqual([
		undefined,
		undefined,
	]);
});

test('the sides of a box are lit halfway between those that meet, its lids straight from outside', () => {
	const faces = litFacesOf({ ...box, ...closed });
	expect(faces).toHaveLength(6);
	const [front, back, side] = faces;
	expect([normalsOf(front), normalsOf(back)]).toEqual([
		near(times(4, [0, 0, 1])),
		near(times(4, [0, 0, -1])),
	]);
	const half = Math.SQRT1_2;
	expect(cornersOf(side)).toEqual([
		[0, 0, 0],
		[0, 0, 1],
		[1, 0, 1],
		[1, 0, 0],
	]);
	expect(normalsOf(side)).toEqual(
		near([
			[-half, -half, 0],
			[-half, -half, 0],
			[half, -half, 0],
			[half, -half, 0],
		]),
	);
	const [flat] = litFacesOf({ ...box, depth: 0 });
	expect([cornersOf(flat)[1], normalsOf(flat)]).toEqual([[0, 1, 0], near(times(4, [0, 0, 1]))]);
});

test('lids come first, then bevels and the body; lids run smoothly into them where asked', () => {
	const bevelled = { ...box, diagonal: 0.2, ...closed };
	const faces = litFacesOf(bevelled);
	expect(faces.map((face) => Math.max(...cornersOf(face).map(([, , z]) => z)).toFixed(1)).join(' ')).toBe(
		['1.0 0.0', ...times(4, '1.0'), ...times(4, '0.1'), ...times(4, '0.9')].join(' '),
	);
	// The bevel joins the body at its first corner, and the lid at its second.
	const half = Math.SQRT1_2;
	expect(normalsOf(faces[2])?.slice(0, 2)).toEqual(
		near([
			[-half, -half, 0],
			[0, 0, 1],
		]),
	);
	const [smooth] = litFacesOf({ ...bevelled, smoothLids: true });
	const [x, y, z] = normalsOf(smooth)?.[0] ?? [];
	expect([x < -0.1, y < -0.1, z > 0.8]).toEqual([true, true, true]);
});

test('without a bevel, smooth lids and bodies share their corners', () => {
	const [front, , side] = litFacesOf({ ...box, ...closed, smoothNormals: true, smoothLids: true });
	// The second corner of a side is the first of the lid.
	expect(cornersOf(side)[1]).toEqual(cornersOf(front)[0]);
	expect(normalsOf(side)?.[1]).toEqual(normalsOf(front)?.[0]);
});

test('the normals of a turned body go around with it', () => {
	const ring: SolidPrimitive = {
		type: 'lathe',
		outline: [{ points: [1, 0, 1, 1], closed: false }],
		rotation: 2 * Math.PI,
		horizontalSegments: 24,
		smoothNormals: true,
	};
	for (const face of litFacesOf(ring)) {
		cornersOf(face).forEach(([x, , z], at) => {
			const [nx, ny, nz] = normalsOf(face)?.[at] ?? [];
			expect([Math.abs(nx * x + nz * z) > 0.99, ny]).toEqual([true, expect.closeTo(0)]);
		});
	}
	const two = { ...ring, horizontalSegments: 2 };
	expect(litFacesOf(two).map((face) => normalsOf(face))).toEqual(
		litFacesOf({ ...two, smoothNormals: false }).map((face) => normalsOf(face)),
	);
});

// --- Textures

test('only what has more than a colour has places on a texture', () => {
	expect(litFacesOf({ type: 'cube', fill: { color: '#FF0000' } })[0].textures).toBeUndefined();
});

test.each<[string, SolidSurface, number[][]]>([
	[
		'whole',
		{},
		[
			[0, 0],
			[200, 0],
			[200, 100],
			[0, 100],
		],
	],
	// The face at the bottom has no height.
	[
		'from the front',
		{ textureProjectionX: 1, textureProjectionY: 1 },
		[
			[200, 100],
			[0, 100],
			[0, 100],
			[200, 100],
		],
	],
	['as it was', { textureProjectionX: 3, textureProjectionY: 3 }, times(4, [0, 0])],
])('the face of a cube shows a texture %s', (_, surface, places) => {
	const [face] = litFacesOf({ type: 'cube', ...textured, surface, textureSize: [200, 100] });
	expect(texturesOf(face)).toEqual(places);
});

test('a globe shows its texture once around, with poles between their neighbours', () => {
	const around = { textureProjectionX: 2, textureProjectionY: 2 };
	const faces = litFacesOf({ type: 'sphere', ...textured, surface: around });
	// From the right to the back, a piece is a 24th of the way and a ring a 12th.
	const piece = (x: number, y: number) => [expect.closeTo(0.5 + x / 24), expect.closeTo(y / 12)];
	expect(texturesOf(faces[24])).toEqual([piece(0, 1), piece(1, 1), piece(1, 2), piece(0, 2)]);
	expect(texturesOf(faces[0])).toEqual([piece(0, 0), piece(1, 0), piece(1, 1), piece(0, 1)]);
	for (const face of faces) {
		const places = texturesOf(face)?.map(([x]) => x) ?? [];
		expect(Math.max(...places) - Math.min(...places)).toBeCloseTo(1 / 24);
	}
	// The object's own way begins 165 degrees further on.
	const [, own] = texturesOf(litFacesOf({ type: 'sphere', ...textured, horizontalSegments: 24 })[24]) ?? [];
	expect(own).toEqual([expect.closeTo(0.5 + 1 / 24 + 11 / 24), expect.closeTo(1 / 12)]);
});

test('a texture lies along the outline of a body, as often as it keeps its proportions', () => {
	const [lid, , side] = litFacesOf({ ...box, ...closed, ...textured });
	expect(texturesOf(lid)).toEqual([
		[0, 1],
		[0, 0],
		[1, 0],
		[1, 1],
	]);
	// The first of four sides, of a texture that comes twice.
	expect(texturesOf(side)).toEqual([
		[2, 0],
		[2, 1],
		[1.5, 1],
		[1.5, 0],
	]);
	const turned = { ...box, type: 'lathe', rotation: 1, horizontalSegments: 2, ...textured };
	expect(texturesOf(litFacesOf(turned)[0])?.[0]).toEqual([expect.closeTo(0.5), 1]);
	const projected = { ...box, ...textured, surface: { textureProjectionX: 1, textureProjectionY: 1 } };
	expect(texturesOf(litFacesOf(projected)[0])?.[0]).toEqual([0, 1]);
});

test('a polygon brings its own places along', () => {
	const points = [0, 0, 0, 1, 0, 0, 1, 1, 0];
	const polygons = [{ points, textureCoordinates: [0.5, 0.5, 1, 0, 1] }, { points }];
	const [{ textures }] = litFacesOf({ type: 'polyPolygon', polygons, ...textured });
	expect(textures).toEqual([
		[
			{ x: 0.5, y: 0.5 },
			{ x: 1, y: 0 },
			{ x: 0, y: 0 },
		],
		times(3, { x: 0, y: 0 }),
	]);
});

// --- In a scene

test('the camera sees what has a fill or a line', () => {
	const cube = { type: 'cube' };
	const page = scenePage([solid(11, cube), solid(12, { ...cube, fill: undefined })]);
	const seen = objectsInTheEye(page, SCENE);
	expect(seen?.map(({ id, toTheEye }) => [id, toTheEye])).toEqual([[11, Matrix3D.translation(0, 0, -4)]]);
	expect(
		objectsInTheEye(scenePage([solid(11, cube)], { ...view, orientation: undefined }), SCENE),
	).toBeUndefined();
});

test('faces lie on the page where the scene shows them', () => {
	const page = scenePage([solid(11, { type: 'cube' }), solid(12, { type: 'sphere' }), { id: 30 }]);
	expect([SCENE, 12, 30].map((id) => facesOnThePage(page, id)?.length)).toEqual([294, 288, undefined]);
	expect(facesOnThePage(page, 11)?.[5].range().toArray()).toEqual([1000, 5000, 2000, 6000]);
});
