/*
 * Checks how objects and pieces of text are paired between two slides, and how a frame glides from
 * one place to the other, through `MorphMatcher`. Small builders make the slides and the nested
 * text primitives, so that each case states only what matters to it. Expected ids follow from an
 * entry's place in its list, and expected positions from the fixed size and spacing of the
 * letters. The last test joins matching, gliding and mapping by drawing on a real canvas and
 * reading pixels back.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import { VectorPrimitiveRenderer } from '../../vector/VectorPrimitiveRenderer';
import { MorphMatcher } from './MorphMatcher';

/** Letters 200 high, each 100 wide, with the baseline at 2000. */
function run(text: string, x = 1000, more: Partial<RunPrimitive> = {}): RunPrimitive {
	// One advance for each UTF-16 unit, as many as taking a run apart asks for. `more` comes last,
	// so that a case can replace them.
	const advances = Array(text.length).fill(100);
	return { type: 'textSimplePortion', text, matrix: [200, 0, 0, 200, x, 2000], advances, ...more };
}

const paragraph = (...children: Primitive[]): Primitive => ({ type: 'textHierarchyParagraph', children });
const block = (...children: Primitive[]): Primitive => ({ type: 'textHierarchyBlock', children });

/**
 * Ids count from 1 in the order of the entries, which is also the order from back to front. What
 * an entry gives itself wins over the defaults.
 */
function slide(...entries: Partial<VectorEntry>[]) {
	const objects = new Map(
		entries.map((entry, at) => [at + 1, { id: at + 1, objectKind: 1, width: 10, height: 10, ...entry }]),
	);
	return { order: [...objects.keys()], objects };
}

const reading = (text: string) => ({ objectKind: 3, primitives: [block(paragraph(run(text)))] });

test('only what stands on the slide itself, and shows, takes part', () => {
	const { candidates } = MorphMatcher;
	const all = slide(
		{ kind: 'page' },
		{},
		{ parent: 2 },
		{ emptyPlaceholder: true },
		{},
		{ kind: 'texteditoverlay' },
	);
	// 1 and 6 have a `kind`, 3 lies in a group and 4 is an empty placeholder.
	expect(candidates(all)).toEqual([2, 5]);
	expect(candidates(all, new Set([5]))).toEqual([2]);
});

// Rows go from the surest key to the weakest; numbers in the pairs are ids. In the first, the
// forced name joins 1 to 2 despite their kinds, and the two left over meet by distance. In the row
// of the nearest, the distances 5 (50 to 55) and 10 (10 to 0) are taken first, so the object at 90
// stays alone. Equal distances keep the order of the leaving objects, as the sort is stable.
test.each([
	[
		'a name that asks for it',
		[{ name: '!!a', objectKind: 4 }, {}],
		[{}, { name: '!!a' }],
		[
			[1, 2],
			[2, 1],
		],
	],
	[
		'a name',
		[{ name: 'a' }, { name: 'b' }],
		[{ name: 'b' }, { name: 'a' }],
		[
			[1, 2],
			[2, 1],
		],
	],
	['a name, but not for another shape', [{ name: 'a', shapeType: 'ellipse' }], [{ name: 'a' }], []],
	['the same picture', [{ graphicChecksum: 5 }, { graphicChecksum: 6 }], [{ graphicChecksum: 6 }], [[2, 1]]],
	[
		'the same text',
		[reading('one'), reading('two')],
		[reading('two'), reading('one')],
		[
			[1, 2],
			[2, 1],
		],
	],
	['a blank text, by its place', [{ ...reading(' '), x: 90 }, reading(' ')], [reading(' ')], [[2, 1]]],
	[
		'the nearest of its kind',
		[{ x: 90 }, { x: 50 }, { x: 10 }],
		[{ x: 0 }, { x: 55 }],
		[
			[2, 2],
			[3, 1],
		],
	],
	['the first of several as near', [{ x: 10 }, { x: 30 }], [{ x: 20 }], [[1, 1]]],
] as const)('objects go by %s', (_what, leaving, entering, pairs) => {
	const match = MorphMatcher.match(slide(...leaving), slide(...entering));
	expect(match.pairs).toEqual(pairs);
	// Whatever no expected pair names has to be left over, in the order of its slide.
	const alone = (list: readonly object[], side: number) =>
		list.map((_, at) => at + 1).filter((id) => !pairs.some((pair) => pair[side] === id));
	expect([match.leavingOnly, match.enteringOnly]).toEqual([alone(leaving, 0), alone(entering, 1)]);
});

/** From left to right, in twips. */
const across = (frame: Matrix2D) => [frame.apply(0, 0.5).x, frame.apply(1, 0.5).x].map(Math.round);

test('a text is taken apart into words, and into letters', () => {
	// The shadow comes first: if the search went into it, it would find "no" instead of the real
	// text.
	const object = {
		id: 1,
		primitives: [{ type: 'shadow', children: [block(paragraph(run('no')))] }, block(paragraph(run('ab cd')))],
	};
	const { pieces, paragraphCount } = MorphMatcher.textPiecesOf(object, false)!;
	expect(paragraphCount).toBe(1);
	// A word's clip takes half of the blank beside it: the blank from 1200 to 1300 is shared at
	// 1250. At the ends of the run nothing is added.
	expect(pieces.map(({ text, frame, clip }) => [text, across(frame), across(clip)])).toEqual([
		['ab', [1000, 1200], [1000, 1250]],
		['cd', [1300, 1500], [1250, 1500]],
	]);
	// From 1.15 font sizes above the baseline to 0.4 below: 2000 - 230 and 2000 + 80.
	expect([0, 1].map((y) => Math.round(pieces[0].frame.apply(0, y).y))).toEqual([1770, 2080]);
	const letters = MorphMatcher.textPiecesOf(object, true)!.pieces;
	expect(letters.map(({ text }) => text)).toEqual(['a', 'b', 'c', 'd']);
	expect(letters.every(({ frame, clip }) => frame === clip)).toBe(true);
});

// `undefined` means that the text stays whole, while an empty list means that there was nothing to
// take apart. An empty run passes even from right to left, since its text is looked at first. The
// last run shows 4 units from the second on: "b", both halves of the emoji, and a blank that is
// dropped.
test.each([
	['runs from right to left', run('ab', 0, { rtl: true }), undefined],
	['has too few places', run('ab', 0, { advances: [100] }), undefined],
	['is empty', run('', 0, { rtl: true }), []],
	['shows a piece of its paragraph', run('ab😀 cd', 0, { textPosition: 1, textLength: 4 }), ['b', '😀']],
])('a run that %s', (_what, primitive, letters) => {
	const found = MorphMatcher.textPiecesOf({ id: 1, primitives: [block(paragraph(primitive))] }, true);
	expect(found?.pieces.map(({ text }) => text)).toEqual(letters);
});

test('the same words find each other, in their order and as near as they can', () => {
	const wordsAt = (...places: [text: string, x: number][]) =>
		places.flatMap(([text, x]) => {
			const object = { id: 1, primitives: [block(paragraph(run(text, x)))] };
			return MorphMatcher.textPiecesOf(object, false)!.pieces;
		});
	// The old "sea" at 5000 is 1000 away from the new one, the other 4000. "land" goes 3000 to the
	// right rather than 6000 to the left.
	const match = MorphMatcher.matchPieces(
		wordsAt(['sea', 0], ['and', 500], ['sea', 5000], ['land', 6000]),
		wordsAt(['land', 0], ['land', 9000], ['sea', 4000]),
	);
	expect(match).toEqual({
		pairs: [
			[2, 2],
			[3, 1],
		],
		leavingOnly: [0, 1],
		enteringOnly: [0],
	});
	// Crossing would be shorter in sum, 8900 against 9100, but words that read the same keep their
	// order.
	const far = MorphMatcher.matchPieces(wordsAt(['a', 0], ['a', 100]), wordsAt(['a', 9000], ['a', 0]));
	expect(far.pairs).toEqual([
		[0, 0],
		[1, 1],
	]);
	// Both are 100 away, and the earlier one wins.
	const asNear = MorphMatcher.matchPieces(wordsAt(['a', 0], ['a', 200]), wordsAt(['a', 100]));
	expect(asNear.pairs).toEqual([[0, 0]]);
});

test('a frame turns the shorter way, and one without an area leads nowhere', () => {
	const turned = (degrees: number) =>
		Matrix2D.IDENTITY.scale(30, 20)
			.rotateAround(0, 0, (degrees * Math.PI) / 180)
			.translate(5, 6);
	const { interpolate, partsOf, frameOf, mapping } = MorphMatcher;
	// From 170 to -170 degrees it turns by 20, not by -340, and is at 180 halfway. The sign there
	// may be either, hence the absolute value.
	expect(Math.abs(partsOf(interpolate(turned(170), turned(-170), 0.5)).rotation)).toBeCloseTo(Math.PI);
	// Sheared as well as turned and scaled, so that the way through the parts and back tests them
	// all.
	const slanted = new Matrix2D(3, 1, -2, 5, 7, 8);
	expect(frameOf(partsOf(slanted)).equals(slanted, 1e-9)).toBe(true);
	expect(mapping(new Matrix2D(1, 0, 0, 0, 0, 0), slanted)).toBeNull();
	const corner = turned(30).apply(1, 1);
	// The far corner of one frame lands on that of the other: (3 - 2 + 7, 1 + 5 + 8).
	expect(mapping(turned(30), slanted)!.apply(corner.x, corner.y).distanceTo({ x: 8, y: 14 })).toBeCloseTo(0);
});

test('halfway, an object is drawn halfway, in both of its looks', () => {
	const square = (x: number, size: number, color: string): Partial<VectorEntry> => ({
		...{ name: 'square', x, y: 0, width: size, height: size },
		primitives: [{ type: 'filledRectangle', bounds: [x, 0, x + size, size], color } as Primitive],
	});
	const [leaving, entering] = [slide(square(0, 20, '#ff0000')), slide({}, square(60, 40, '#0000ff'))];
	const context = document.createElement('canvas').getContext('2d')!;
	const renderer = new VectorPrimitiveRenderer();
	const { pairs } = MorphMatcher.match(leaving, entering);
	expect(pairs).toEqual([[1, 2]]);
	for (const [id, other] of pairs) {
		const copies = [leaving.objects.get(id)!, entering.objects.get(other)!];
		const [from, to] = copies.map(
			({ x = 0, y = 0, width, height }) => new Matrix2D(width, 0, 0, height, x, y),
		);
		// Halfway between 0 to 20 and 60 to 100 lies a square from 30 to 60.
		const target = MorphMatcher.interpolate(from, to, 0.5);
		for (const [at, source] of [from, to].entries()) {
			context.save();
			// The new copy is drawn at half strength over the opaque old one, so the mix stays
			// opaque.
			context.globalAlpha = at ? 0.5 : 1;
			// The primitives have their places on the slide in them, so they are carried from
			// their own frame, not from the unit square.
			MorphMatcher.mapping(source, target)!.applyTo(context);
			for (const primitive of copies[at].primitives!) renderer.renderPrimitive(context, primitive);
			context.restore();
		}
	}
	const alphaAt = (x: number) => context.getImageData(x, 15, 1, 1).data[3];
	expect([29, 30, 59, 60].map(alphaAt)).toEqual([0, 255, 255, 0]);
	// Half red and half blue, about 128 each; in steps of 64, small differences in rounding don't
	// count.
	expect([...context.getImageData(45, 15, 1, 1).data].map((value) => Math.round(value / 64))).toEqual([
		2, 0, 2, 4,
	]);
});
