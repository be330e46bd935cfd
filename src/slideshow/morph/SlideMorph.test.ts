/*
 * Builds small slides by hand and checks where `SlideMorph` has their objects and words at a given
 * time, and how opaque they are. `states` gives two maps, for the leaving and the entering slide;
 * objects are found in them by their ids from 1 up, pieces of text by negative keys, so the two
 * can't collide. Places are compared by sending points of an object through its transform with
 * `placeOf`. The turning of objects is tried on `places` alone.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import { places } from './places';
import { type PieceEntry, SlideMorph } from './SlideMorph';

function slide(...entries: Partial<VectorEntry>[]) {
	// Ids follow the order of the arguments from 1 on, so a page that is given first has id 1. An
	// entry may override the kind.
	const objects = new Map(
		entries.map((entry, at) => [at + 1, { id: at + 1, objectKind: 1, ...entry } as VectorEntry]),
	);
	return { order: [...objects.keys()], objects, version: 1 };
}

const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });
const nobody: ReadonlySet<number> = new Set();

const piece = (key: number, owner: number, text: string, x: number, y = 0): PieceEntry => {
	// The frame maps the unit square to a box of 10 by 10 whose corner is at x, y.
	const frame = new Matrix2D(10, 0, 0, 10, x, y);
	return { key, owner, piece: { text, paragraph: 0, frame, clip: frame } };
};

/** Where a point of an object is at that time. */
const placeOf = (transform: Matrix2D | undefined, x: number, y: number) => {
	// Something without a transform stays where it is.
	const point = (transform ?? Matrix2D.IDENTITY).apply(x, y);
	return [point.x, point.y].map(Math.round);
};

test('what both slides have glides and grows from the one place to the other, and the rest fades', () => {
	// The object named a has id 2 here and id 3 on the entering slide. The other two have
	// different kinds and no name, so they find no partner.
	const leaving = slide({ kind: 'page' }, { name: 'a', ...box(0, 0, 100, 100) }, { objectKind: 4 });
	const entering = slide({ kind: 'page' }, { objectKind: 5 }, { name: 'a', ...box(200, 0, 300, 100) });
	const morph = new SlideMorph(leaving, entering, nobody, nobody);
	expect(morph.paintOrder).toEqual([
		{ leaving: false, id: 2 },
		{ leaving: true, id: 2 },
		{ leaving: false, id: 3 },
		{ leaving: true, id: 3 },
	]);
	const alphas = [0.25, 0.5, 0.75].map((t) =>
		morph.states(t).map((side) => [2, 3].map((id) => side.get(id)?.alpha)),
	);
	// For each time the leaving side comes first, then the entering one, each with ids 2 and 3.
	// What is alone fades evenly, as 1 - t or t. Of a pair, the entering one is full from half
	// time on and the leaving one until then: at 0.25 they have 1 and 0.5, at 0.75 they have 0.5
	// and 1. So one of the two is opaque at each of these times.
	expect(alphas).toEqual([
		[
			[1, 0.75],
			[0.25, 0.5],
		],
		[
			[1, 0.5],
			[0.5, 1],
		],
		[
			[0.5, 0.25],
			[0.75, 1],
		],
	]);
	const [old, next] = morph.states(0.5);
	// Halfway between 0 to 100 and 200 to 500 lies 100 to 300. Both partners must cover this same
	// box, each starting from its own corners.
	expect([placeOf(old.get(2)?.transform, 0, 0), placeOf(old.get(2)?.transform, 100, 100)]).toEqual([
		[100, 0],
		[300, 100],
	]);
	expect([placeOf(next.get(3)?.transform, 200, 0), placeOf(next.get(3)?.transform, 500, 100)]).toEqual([
		[100, 0],
		[300, 100],
	]);

	expect(morph.isBetween(leaving, entering)).toBe(true);
	// The slide is the same object as before, but a new version makes the morph out of date.
	entering.version++;
	expect(morph.isBetween(leaving, entering)).toBe(false);
	// An effect has taken it away.
	expect(new SlideMorph(leaving, entering, new Set([2]), nobody).pairs).toEqual([]);
});

test('objects turn the shorter way, and flip over without spinning', () => {
	const turned = (degrees: number, height = 10) => ({
		...{ centerX: 0, centerY: 0, width: 10, height },
		angle: (degrees * Math.PI) / 180,
	});
	const degreesAt = (...way: Parameters<typeof places.placeAt>) =>
		Math.round((places.placeAt(...way).angle * 180) / Math.PI);
	// By way of 180 it is 20 degrees, the other way it would be 340.
	expect(degreesAt(turned(170), turned(-170), 0.5)).toBe(180);
	// A half turn with the height flipped looks the same as the width flipped without a turn. So
	// the angle stays, and the width passes through 0 on its way from 10 to -10.
	expect(degreesAt(turned(0), turned(180, -10), 0.5) % 360).toBe(0);
	expect(places.placeAt(turned(0), turned(180, -10), 0.5)).toMatchObject({ width: 0, height: 10 });
	// At a quarter turn, flipping the width would save nothing, so it is the height that passes
	// through 0.
	expect(places.placeAt(turned(0), turned(90, -10), 0.5)).toMatchObject({ width: 10, height: 0 });
	// A line has no width to divide by. Its points must keep their finite places, so 5 stays 5.
	const line = { ...turned(0), width: 0 };
	expect(places.moving(line, turned(0)).apply(5, 0).x).toBe(5);
});

test('words keep their size in an object that grows, and those that only one slide has are gone at half time', () => {
	const leaving = slide({ name: 'a', ...box(0, 0, 100, 100) });
	const entering = slide({ name: 'a', ...box(100, 0, 300, 300) });
	const text = {
		leaving: [piece(-1, 1, 'tide', 0), piece(-2, 1, 'low', 20)],
		entering: [piece(-1, 1, 'high', 100), piece(-2, 1, 'tide', 140)],
		splitsText: false,
	};
	const morph = new SlideMorph(leaving, entering, nobody, nobody, text);
	expect([morph.leavingSplit, morph.enteringSplit]).toEqual([new Set([1]), new Set([1])]);
	const [old, next] = morph.states(0.5);
	// The word tide goes from x 0 to 140 and is at 70 at half time. It is still 10 wide, though
	// its object grows from 100 to 300.
	for (const [state, x] of [[old.get(-1), 0] as const, [next.get(-2), 140] as const]) {
		expect([placeOf(state?.transform, x, 0), placeOf(state?.transform, x + 10, 10)]).toEqual([
			[70, 0],
			[80, 10],
		]);
		expect(state?.alpha).toBe(1);
	}
	expect([old.get(-2)?.alpha, next.get(-1)?.alpha]).toEqual([0, 0]);
	// Another text object with the same lists still fits; a different list of pieces doesn't.
	expect(morph.isBetween(leaving, entering, { ...text })).toBe(true);
	expect(morph.isBetween(leaving, entering, { ...text, entering: [] })).toBe(false);
});

test('a word travels from object to object where the transition goes by words', () => {
	const leaving = slide({ name: 'a', ...box(0, 0, 100, 100) }, { name: 'b', ...box(0, 0, 100, 100) });
	const entering = slide({ name: 'a', ...box(0, 0, 100, 100) });
	const text = {
		leaving: [piece(-1, 1, 'ebb', 0), piece(-2, 2, 'tide', 20)],
		entering: [piece(-1, 1, 'tide', 60, 80)],
		splitsText: true,
	};
	const morph = new SlideMorph(leaving, entering, nobody, nobody, text);
	// Both slides have an object named a, yet no objects are paired here: the words travel on
	// their own.
	expect([morph.pairs, morph.leavingAlone, morph.leavingSplit]).toEqual([[], [1, 2], new Set([1, 2])]);
	const [old, next] = morph.states(0.25);
	// A quarter of the way from 20, 0 to 60, 80.
	expect(placeOf(old.get(-2)?.transform, 20, 0)).toEqual([30, 20]);
	// At 0.25, ebb has lost half its alpha, since it must be gone at 0.5. The entering tide has
	// reached half of its own, while the leaving one is still full.
	expect([old.get(-1)?.alpha, old.get(-2)?.alpha, next.get(-1)?.alpha]).toEqual([0.5, 1, 0.5]);
});
