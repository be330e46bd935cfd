/*
 * Checks which lines stand for a 3D object: all edges of its kind, its own line with width and
 * dashes, and the smaller choice that shows its shape. Most tests reduce each line to its number
 * of points, with an "o" when it is closed, so "4o" is a loop of four edges and "4" an open line
 * of three.
 */
import { expect, test } from 'vitest';
import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix2D } from '../Matrix2D';
import { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import type { Polygon3D } from '../polygons/Polygon3D';
import { chainsOf, edgesOf } from './edges';
import { onTheSphere } from './faces';
import { linesOf, ownLines } from './lines';
import { SCENE, scenePage, solid } from './scenePage.fixture';
import { membersOf, type SceneMember, twipsPerUnit } from './scenes';
import { linesOfALathe, linesOfASphere, linesOfTheShape } from './shapeLines';

const memberOf = (primitive: SolidPrimitive, place?: Matrix3D) =>
	membersOf(scenePage([solid(11, primitive, place)]), SCENE)?.[0] as SceneMember;
const lengthsOf = (lines: Polygon3D[]) =>
	lines.map(({ points, closed }) => `${points.length}${closed ? 'o' : ''}`);
const edgeCountOf = (lines: Polygon3D[]) =>
	lines.reduce((count, { points, closed }) => count + points.length - (closed ? 0 : 1), 0);

const outline = [{ points: [1, 0, 3, 0, 3, 2, 1, 2] }];
const closed = { closeFront: true, closeBack: true };

// The box has four slices, a lid and a body slice at either end: four lines of 4 points run along
// it, then four outlines go around. The ring has three slices and no lids, and its lines along the
// body close because the last slice joins the first.
test.each<[string, SolidPrimitive, string[]]>([
	['a cube', { type: 'cube' }, ['4o', '4o', '2', '2', '2', '2']],
	['a sphere', { type: 'sphere', horizontalSegments: 3, verticalSegments: 3 }, ['3o', '3o', '4', '4', '4']],
	['a polygon', { type: 'polyPolygon', polygons: [{ points: [0, 0, 0, 1, 1, 1], closed: false }] }, ['2']],
	[
		'a closed box',
		{ type: 'extrude', outline, depth: 1, ...closed },
		[...Array(4).fill('4'), ...Array(4).fill('4o')],
	],
	[
		'a ring',
		{ type: 'lathe', outline, rotation: 2 * Math.PI, horizontalSegments: 3 },
		[...Array(4).fill('3o'), ...Array(3).fill('4o')],
	],
	['what only the engine can make', { type: 'teapot' }, []],
])('the line of %s runs along its edges', (_, primitive, lengths) => {
	expect(lengthsOf(linesOf(primitive))).toEqual(lengths);
});

test('width and dashes are as long as they say at the size of the object', () => {
	// The transform enlarges by 4, so the radius is 10 / 2 / 4 = 1.25 in the object's own space.
	// Dashes are cut at full size, where an edge of 4 holds two of length 1, and are then scaled
	// back to 0.25; twelve edges give 24.
	const line = { width: 10 * twipsPerUnit, stroke: { dotDashArray: [twipsPerUnit, twipsPerUnit] } };
	const cube = { type: 'cube', transform: Matrix3D.scaling(4, 4, 4).toArray(), line };
	const { lines = [], radius } = ownLines(cube) ?? {};
	expect(radius).toBeCloseTo(10 / 2 / 4);
	// Edges of 4 have two dashes each.
	expect([lines.length, lines[0].longestEdge()]).toEqual([24, expect.closeTo(0.25)]);
	expect(ownLines({ ...cube, line: { width: 0 } })).toMatchObject({ radius: 0, lines: { length: 6 } });
	expect(ownLines({ type: 'cube' })).toBeUndefined();
});

// By default there are 24 pieces around and 12 down, so every third meridian is shown, and the
// second ring shown is ring 4. With only 5 around and 3 down, all meridians and both rings between
// the poles remain.
test('a sphere shows eight meridians and five rings, or as many as it has', () => {
	const lines = linesOfASphere({ type: 'sphere' });
	expect(lengthsOf(lines)).toEqual([...Array(8).fill('13'), ...Array(5).fill('24o')]);
	expect([lines[1].points[4], lines[9].points[0]]).toEqual([
		onTheSphere(3, 24, 4, 12),
		onTheSphere(0, 24, 4, 12),
	]);
	const few = linesOfASphere({ type: 'sphere', horizontalSegments: 5, verticalSegments: 3 });
	expect(lengthsOf(few)).toEqual([...Array(5).fill('4'), '5o', '5o']);
});

// An eighth of 12 slices is 1.5, so the places 0, 1.5, 3, 4.5 and so on are rounded up to whole
// slices where they fall halfway.
test('a turned body shows its outline at each eighth of the turn, and rings', () => {
	const ring = { type: 'lathe', outline, rotation: 2 * Math.PI, horizontalSegments: 12 };
	const lines = linesOfALathe(ring);
	// The first point of the outline is both the lowest and the nearest to the axis.
	expect(lengthsOf(lines)).toEqual([...Array(8).fill('4o'), ...Array(3).fill('12o')]);
	// The turn goes from the right to the back, where z is negative, hence the minus; adding 360
	// brings negative angles into 0 to 359.
	const angleOf = ({ points: [{ x, z }] }: Polygon3D) =>
		Math.round((Math.atan2(-z, x) / Math.PI) * 180 + 360) % 360;
	// The slices 0, 2, 3, 5, 6, 8, 9 and 11, of which the first has made a step already.
	expect(lines.slice(0, 8).map(angleOf)).toEqual([30, 90, 120, 180, 210, 270, 300, 0]);

	const arch = { ...ring, rotation: Math.PI / 2, horizontalSegments: 6 };
	expect(linesOfALathe(arch).slice(0, 3).map(angleOf)).toEqual([0, 45, 90]);

	const bowl = { ...ring, outline: [{ points: [0, 0, 3, 1, 4, 5], closed: false }] };
	// The end on the axis has no ring, and the upper end is the highest and the farthest point.
	expect(lengthsOf(linesOfALathe(bowl))).toEqual([...Array(8).fill('3'), '12o']);
});

test('other bodies show their silhouette, their rims and where they bend sharply', () => {
	const points = Array.from({ length: 24 }, (_, at) => [
		Math.cos((at * Math.PI) / 12),
		Math.sin((at * Math.PI) / 12),
	]);
	const tube = { type: 'extrude', outline: [{ points: points.flat() }], depth: 4 };
	// From above and in front: both rims, and the two lines where the tube turns away.
	const turned = Matrix3D.turnAboutX(1).then(Matrix3D.translation(2, 2, 1));
	// Neighbouring sides meet at 15 degrees, too little for a crease, so of the 24 edges along the
	// tube only the two on the silhouette count.
	expect(edgeCountOf(edgesOf(memberOf(tube, turned)))).toBe(24 + 24 + 2);
	expect(edgeCountOf(edgesOf(memberOf({ type: 'cube' })))).toBe(12);

	const square = {
		type: 'polyPolygon',
		polygons: [{ points: [0, 0, 0, 1, 0, 0, 1, 1, 0, 0, 1, 0], closed: false }],
	};
	// The outline is open, yet its face has an edge on all four sides, so the line closes.
	expect(lengthsOf(edgesOf(memberOf(square)))).toEqual(['4o']);
	const [line] = linesOfTheShape(memberOf(square), new Matrix2D(4000, 0, 0, 4000, 1000, 2000));
	expect(line.points.map(({ x, y }) => [x, y])).toEqual([
		[1000, 6000],
		[2000, 6000],
		[2000, 5000],
		[1000, 5000],
	]);
});

test.each([
	[29, false],
	[31, true],
])('whether two faces that meet at %d degrees show a crease: %s', (degrees, isShown) => {
	// Two strips side by side, the second one bent back.
	const bend = (degrees * Math.PI) / 180;
	const [x, z] = [1 + Math.cos(bend), -Math.sin(bend)];
	const roof = { type: 'extrude', outline: [{ points: [0, 0, 1, 0, x, z], closed: false }], depth: 1 };
	const lying = Matrix3D.turnAboutX(Math.PI / 2);
	const lines = edgesOf(memberOf(roof, lying.then(Matrix3D.translation(0, 2, 2))));
	const crease = lines.some(({ points, closed }) =>
		points.some((point, at) => {
			// An open line's last point is compared with itself and never counts. The crease is
			// the edge at x = 1 that runs along z; the edges of the rims keep their z.
			const next = points[at + 1] ?? (closed ? points[0] : point);
			return point.x === 1 && next.x === 1 && point.z !== next.z;
		}),
	);
	expect(crease).toBe(isShown);
});

// Coming from point 0, the way on to 3 bends by about 6 degrees and the way to 2 by 90. The edge 3
// to 1 is taken against its given direction, and 1 to 2 is left as a line of its own.
test('where several edges meet, a line takes the one that bends least', () => {
	const points = [new Point3D(0, 0, 0), new Point3D(1, 0, 0), new Point3D(1, 1, 0), new Point3D(2, 0.1, 0)];
	const chains = chainsOf(
		[
			[0, 1],
			[1, 2],
			[3, 1],
		],
		(number) => points[number],
	);
	expect(chains.map((chain) => chain.map((point) => points.indexOf(point)))).toEqual([
		[0, 1, 3],
		[1, 2],
	]);
});
