/*
 * Holds the faces made for each kind of solid against counts and corners worked out by hand.
 * `forEachFace` hands over one face at a time and goes on while the callback returns true;
 * `facesOf` gathers them all into a list. `latheSlices` is called directly where the
 * cross-sections of a turned body matter rather than the faces between them.
 */
import { expect, test } from 'vitest';
import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import type { PolyPolygon3D } from '../polygons/polyPolygons';
import { forEachFace, kindsMade } from './faces';
import { latheSlices } from './slices';

/** Counter-clockwise, with y up. */
const square = [{ points: [0, 0, 4, 0, 4, 4, 0, 4] }];
const solid = (type: string, fields: Partial<SolidPrimitive> = {}): SolidPrimitive => ({ type, ...fields });
const closed = { closeFront: true, closeBack: true };

function facesOf(primitive: SolidPrimitive): PolyPolygon3D[] {
	const faces: PolyPolygon3D[] = [];
	// `push` returns the new length, which is above 0, so the walk goes on to the end.
	forEachFace(primitive, (face) => faces.push(face) > 0);
	return faces;
}

/**
 * The first polygon is the outer one; holes would be left out here.
 */
const cornersOf = (face: PolyPolygon3D) => face.polygons[0].points.map(({ x, y, z }) => [x, y, z]);
const near = (corners: number[][]) =>
	corners.map((corner) => corner.map((value) => expect.closeTo(value, 12)));

// The counts follow from the square's four edges. A tube has 4 sides, two lids make it 6, and a
// bevel along each edge at both ends adds 8, which gives 14. Nine steps of a turned body give 4 ·
// 9 = 36 faces; the arch has its two ends besides, while the full ring has none, although both are
// asked for.
test.each<[string, SolidPrimitive, number]>([
	['a cube', solid('cube'), 6],
	['a sphere', solid('sphere'), 288],
	['a sphere with too many pieces', solid('sphere', { horizontalSegments: 1000, verticalSegments: 1 }), 512],
	['a sphere with too few', solid('sphere', { horizontalSegments: -3, verticalSegments: 2 }), 2],
	[
		'a polygon with a hole',
		solid('polyPolygon', { polygons: [{ points: [0, 0, 0, 1, 0, 0, 1, 1, 0] }, {}] }),
		1,
	],
	[
		'a polygon that begins with a line',
		solid('polyPolygon', { polygons: [{ points: [0, 0, 0, 1, 0, 0] }] }),
		0,
	],
	['a tube', solid('extrude', { outline: square, depth: 5 }), 4],
	['a box', solid('extrude', { outline: square, depth: 5, ...closed }), 6],
	['a box with bevels', solid('extrude', { outline: square, depth: 5, diagonal: 0.1, ...closed }), 14],
	['a flat box', solid('extrude', { outline: square, ...closed }), 1],
	['a wall', solid('extrude', { outline: [{ points: [0, 0, 1, 0, 1, 1], closed: false }], depth: 5 }), 2],
	['a box without an outline', solid('extrude', { depth: 5, ...closed }), 0],
	['a flat box without an outline', solid('extrude'), 0],
	[
		'a ring',
		solid('lathe', { outline: square, rotation: 2 * Math.PI, horizontalSegments: 9, ...closed }),
		36,
	],
	['an arch', solid('lathe', { outline: square, rotation: 1, horizontalSegments: 9, ...closed }), 38],
	['a body turned in no steps', solid('lathe', { outline: square, rotation: 1 }), 1],
	['what only the engine can make', solid('teapot'), 0],
])('%s has its faces', (_, primitive, count) => {
	expect(facesOf(primitive)).toHaveLength(count);
});

// The fields serve every kind at once, so that each has at least one face to offer. The callback
// refuses the first, so a count of 0 would mean no face, and 2 a walk that went on.
test('the walk ends when it is told to', () => {
	const fields = {
		outline: square,
		polygons: [{ points: [0, 0, 0, 1, 0, 0, 1, 1, 0] }],
		depth: 1,
		rotation: 1,
		horizontalSegments: 4,
		diagonal: 1,
	};
	for (const type of kindsMade) {
		let count = 0;
		forEachFace(solid(type, { ...fields, ...closed }), () => ++count < 1);
		// The type stands in the comparison so that a failure names the kind.
		expect([type, count]).toEqual([type, 1]);
	}
});

test('corners come in the order of the engine', () => {
	// The first two corners are both the pole, so this face is really a triangle, yet it keeps
	// four corners. Like the faces of the box below, it runs clockwise when seen from outside.
	expect(cornersOf(facesOf(solid('sphere', { horizontalSegments: 4, verticalSegments: 2 }))[0])).toEqual(
		near([
			[0.5, 1, 0.5],
			[0.5, 1, 0.5],
			[0.5, 0.5, 0],
			[1, 0.5, 0.5],
		]),
	);
	// The bevels take 0.4 of the depth 5, that is 1 at each end, so the body reaches from z = 1 to
	// 4. A corner of the lid moves in by 1 along the diagonal, which is √½ in x and in y.
	const box = facesOf(solid('extrude', { outline: square, depth: 5, diagonal: 0.4, ...closed }));
	// One bevel at the front, both lids, one face of the body.
	expect([0, 4, 9, 10].map((at) => cornersOf(box[at]))).toEqual(
		[
			[
				[0, 0, 4],
				[Math.SQRT1_2, Math.SQRT1_2, 5],
				[4 - Math.SQRT1_2, Math.SQRT1_2, 5],
				[4, 0, 4],
			],
			[
				[Math.SQRT1_2, 4 - Math.SQRT1_2, 5],
				[4 - Math.SQRT1_2, 4 - Math.SQRT1_2, 5],
				[4 - Math.SQRT1_2, Math.SQRT1_2, 5],
				[Math.SQRT1_2, Math.SQRT1_2, 5],
			],
			[
				[Math.SQRT1_2, Math.SQRT1_2, 0],
				[4 - Math.SQRT1_2, Math.SQRT1_2, 0],
				[4 - Math.SQRT1_2, 4 - Math.SQRT1_2, 0],
				[Math.SQRT1_2, 4 - Math.SQRT1_2, 0],
			],
			[
				[0, 0, 1],
				[0, 0, 4],
				[4, 0, 4],
				[4, 0, 1],
			],
		].map(near),
	);
});

// Scaling goes about the middle of the outline, here (2, 2): at half size, 0 moves to 1 and 4 to
// 3. In a turned body the size changes step by step, 1, 0.75 and 0.5, so the corner at 4 comes to
// 3.5 and then 3, while it turns from x towards -z.
test('the front of a drawn out body takes the back scale, and the end of a turned one', () => {
	const drawn = facesOf(solid('extrude', { outline: square, depth: 5, backScale: 0.5 }));
	expect(cornersOf(drawn[0])).toEqual([
		[0, 0, 0],
		[1, 1, 5],
		[3, 1, 5],
		[4, 0, 0],
	]);
	const half = { outline: square, rotation: Math.PI, horizontalSegments: 2, backScale: 0.5 };
	const turned = latheSlices(solid('lathe', half)).map(({ outline }) => cornersOf(outline)[2]);
	expect(turned).toEqual(
		near([
			[4, 4, 0],
			[0, 3.5, -3.5],
			[-3, 3, 0],
		]),
	);
});

test('letters keep their size in a bevel', () => {
	const letter = { outline: square, depth: 10, diagonal: 0.2, characterMode: true, ...closed };
	const [bevel] = facesOf(solid('extrude', letter));
	// A square grown by √½ on each side is 4 + √2 wide. Brought back to a width of 4, its inner
	// corner lies at about 0.52 instead of 0.71, and the outer one stays at 0.
	const inside = (4 * Math.SQRT1_2) / (4 + Math.SQRT2);
	expect(cornersOf(bevel).slice(0, 2)).toEqual(
		near([
			[0, 0, 9],
			[inside, inside, 10],
		]),
	);
});

test('a body that goes all round has no ends, unless it changes its size on the way', () => {
	const ring = { outline: square, rotation: 2 * Math.PI, horizontalSegments: 5, ...closed };
	const kindsOf = (fields: Partial<SolidPrimitive>) =>
		latheSlices(solid('lathe', fields)).map(({ kind }) => kind[0]);
	// Five steps need five slices when the last leads back to the first. With a back scale the two
	// no longer match, so there is a sixth slice, and an end on either side.
	expect([kindsOf(ring).join(''), kindsOf({ ...ring, backScale: 0.5 }).join('')]).toEqual([
		'rrrrr',
		'frrrrrrb',
	]);
});
