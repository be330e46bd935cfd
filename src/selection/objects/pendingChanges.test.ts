/*
 * Checks that changes laid on objects ahead of the server hold until its answers include them. A
 * test lays changes on with changeObject, each under a ticket, then plays the server through
 * answer, which puts an entry on the page and has takeUpTheAnswers lay the changes still waiting
 * on top of it. The tests share the page and the list of ids reported as unforeseen, and
 * beforeEach sets up both anew.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { InputTicket } from '../../app/connection/InputSequence';
import { RenderManager } from '../../app/tiles/RenderManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { RunPrimitive, Transform } from '../../protocol/vectors/primitives';
import type { GraphicSelection } from '../GraphicSelection';
import { registerSelection } from '../selection';
import { awaitsAnAnswer, changeObject, forgetTheChanges, takeUpTheAnswers } from './pendingChanges';

const SHAPE = 3;
const OTHER = 4;
const CONNECTOR = 5;
const TEXT_IN_SHAPE = -3;

const moved = (x: number, y = 0) => new Matrix2D(1, 0, 0, 1, x, y);
/**
 * The number is there from the start, as if the input had already gone out. The test of the held
 * key uses a bare ticket instead, which gets its number later.
 */
const sentAs = (sequence?: number) => Object.assign(new InputTicket(), { sequence });

/** As the server sends it: 200 by 100, with a letter in its middle. */
const shapeAt = (x: number, id = SHAPE): VectorEntry => ({
	id,
	x,
	y: 0,
	width: 200,
	height: 100,
	transform: [200, 0, 0, 100, x, 0],
	primitives: [
		{ type: 'fill' },
		{ type: 'textSimplePortion', text: 'a', fontSize: 12, matrix: [12, 0, 0, 12, x + 97, 54.2] },
	] as never,
	handles: [{ kind: 1, x, y: 0 }],
});

let page: VectorPartData;
let unforeseen: number[];

/**
 * The entry has to be on the page first, as takeUpTheAnswers is told ids and not contents. Without
 * a number, the answer doesn't say which input it includes.
 */
const answer = (entry: VectorEntry, inputSequence?: number) => {
	page.objects.set(entry.id, entry);
	takeUpTheAnswers([entry.id], inputSequence);
};
/**
 * The fifth number of a transform is its shift to the right.
 */
const left = () => page.objects.get(SHAPE)!.transform![4];

beforeEach(() => {
	page = {
		partId: 'slide',
		order: [SHAPE, OTHER],
		objects: new Map([
			[SHAPE, shapeAt(0)],
			[OTHER, shapeAt(500, OTHER)],
		]),
	} as never;
	unforeseen = [];
	registerSelection({
		unpredictedAnswer: (ids: readonly number[]) => unforeseen.push(...ids),
	} as unknown as GraphicSelection);
	// Without a layer, a document and a file outside the file based view, currentPart finds no
	// page.
	Object.assign(app, {
		map: { _docLayer: {} },
		activeDocument: { activeModes: [0] },
		file: { fileBasedView: false },
	});
	// Reads the variable at each call, so it gives the page of the test that is running.
	vi.spyOn(RenderManager, 'requestPart').mockImplementation(() => page);
	vi.spyOn(RenderManager, 'changeBelowTyping').mockImplementation((change) => change());
	// Changes that wait are kept in the module and would otherwise reach into the next test.
	forgetTheChanges();
});

// The shifts add up to 30 + 10 = 40 and 7 + 0 = 7, and the primitives are wrapped once, not once
// for each change.
test('two changes before any answer lie in one transform, and all of the object goes along', () => {
	const sent = page.objects.get(SHAPE)!;
	changeObject(SHAPE, moved(30, 7), sentAs(1));
	changeObject(SHAPE, moved(10), sentAs(2));
	const { transform, x, y, width, handles, primitives } = page.objects.get(SHAPE)!;
	expect({ transform, x, y, width, handles }).toEqual({
		transform: [200, 0, 0, 100, 40, 7],
		x: 40,
		y: 7,
		width: 200,
		handles: [{ kind: 1, x: 40, y: 7 }],
	});
	expect(primitives).toEqual([{ type: 'transform', matrix: [1, 0, 0, 1, 40, 7], children: sent.primitives }]);
	// What the server has sent stays as it is, for whoever holds it.
	expect(sent).toEqual(shapeAt(0));
});

// Changes of 10, 1 and 100 wait as numbers 5, 6 and 7. An answer with 5 at 10 leaves 1 + 100 to
// lay on, which gives 111; at 300 it gives 401 and is reported. Without a number the place
// decides: 11 is 10 + 1, so the last change still waits, while 300 fits no step and the waiting
// changes are dropped.
test.each([
	{ name: 'includes the first of three', number: 5, at: 10, shows: 111, foreseen: true, waits: true },
	{ name: 'includes none of them', number: 4, at: 0, shows: 111, foreseen: true, waits: true },
	{ name: 'includes all', number: 7, at: 111, shows: 111, foreseen: true, waits: false },
	{
		name: 'includes one, and what somebody else has done',
		number: 5,
		at: 300,
		shows: 401,
		foreseen: false,
		waits: true,
	},
	{
		name: 'has no number, and is where the second change led',
		at: 11,
		shows: 111,
		foreseen: true,
		waits: true,
	},
	{ name: 'has no number, and is elsewhere', at: 300, shows: 300, foreseen: false, waits: false },
])('an answer that $name', ({ number, at, shows, foreseen, waits }) => {
	changeObject(SHAPE, moved(10), sentAs(5));
	changeObject(SHAPE, moved(1), sentAs(6));
	changeObject(SHAPE, moved(100), sentAs(7));
	answer(shapeAt(at), number);
	expect([left(), awaitsAnAnswer(SHAPE), unforeseen]).toEqual([shows, waits, foreseen ? [] : [SHAPE]]);
});

// Nothing waits here, so both ids are unforeseen, and they come in one call.
test('the selection hears once of all that an undo has changed', () => {
	const unpredictedAnswer = vi.fn();
	registerSelection({ unpredictedAnswer } as unknown as GraphicSelection);
	takeUpTheAnswers([SHAPE, OTHER], 4);
	expect(unpredictedAnswer.mock.calls).toEqual([[[SHAPE, OTHER]]]);
});

test('whatever the server says of other objects and pages, a change is laid on once', () => {
	changeObject(SHAPE, moved(10), sentAs(5));
	answer(shapeAt(600, OTHER), 4);
	expect(unforeseen).toEqual([OTHER]);
	// Another page has come, and this one is as it was.
	takeUpTheAnswers(undefined, 4);
	// Neither call names the shape, whose entry already has the change in it. Laid on again, it
	// would stand at 20.
	takeUpTheAnswers([]);
	expect(left()).toBe(10);
	// For an object that is gone from the page there is nothing left to wait for.
	page.objects.delete(SHAPE);
	takeUpTheAnswers([SHAPE], 4);
	expect(awaitsAnAnswer(SHAPE)).toBe(false);
});

test('a held key is one change that grows; without an answer for it the object goes back', () => {
	const held = new InputTicket();
	// All 50 steps share one ticket without a number: 50 · 2 = 100, and answer 9 can't include
	// them.
	for (let i = 0; i < 50; i++) changeObject(SHAPE, moved(2), held);
	answer(shapeAt(0), 9);
	expect(left()).toBe(100);
	// Number 10 comes after answer 9, so the change still waits until it is forgotten, and the
	// object goes back to the 0 that was last answered.
	held.goesOutAs(10);
	answer(shapeAt(0), 9);
	forgetTheChanges();
	expect([left(), awaitsAnAnswer(SHAPE)]).toEqual([0, false]);
});

// The start holds on to the middle of the shape's right side, the end is free. After a move by 100
// the run starts at 100 + 200 = 300, and at half the height, 50.
test('a connector follows its object at once, and however often others change the page', () => {
	const connector: VectorEntry = {
		id: CONNECTOR,
		tiedToAtStart: SHAPE,
		routing: {
			kind: 'one',
			tieAtStart: { point: 1, autoVertex: true },
			tieAtEnd: { x: 1000, y: 50 },
			lineDeltas: [],
			nodeDistances: [],
		},
	};
	page.objects.set(CONNECTOR, connector);
	// A new array instead of a push, since what is kept by the order, such as the groups in
	// membersByGroup, compares the array itself.
	page.order = [...page.order, CONNECTOR];
	const run = () => page.objects.get(CONNECTOR)!.transform?.slice(4);
	changeObject(SHAPE, moved(100), sentAs(5));
	expect(run()).toEqual([300, 50]);
	changeObject(SHAPE, moved(20), sentAs(6));
	answer(shapeAt(600, OTHER), 5);
	expect(run()).toEqual([320, 50]);
	// The server's old run comes back without being named in the answer. The shape is at 100 with
	// 20 still waiting, so the connector has to start at 320 again.
	page.objects.set(CONNECTOR, connector);
	answer(shapeAt(100), 5);
	expect(run()).toEqual([320, 50]);
	forgetTheChanges();
	// Compares identity: the very entry that the server sent is back, not a copy with the same
	// values.
	expect(page.objects.get(CONNECTOR)).toBe(connector);
});

test('what is being written in an object goes along', () => {
	const text: VectorEntry = { ...shapeAt(0, TEXT_IN_SHAPE), kind: 'texteditoverlay', parent: SHAPE };
	page.objects.set(TEXT_IN_SHAPE, text);
	page.order = [...page.order, TEXT_IN_SHAPE];
	changeObject(SHAPE, moved(10), sentAs(1));
	expect(page.objects.get(TEXT_IN_SHAPE)!.x).toBe(10);
});

// Each change leaves the middle of the shape, (100, 50), where it is: the stretch takes 100 to 3 ·
// 100 − 200 and 50 to 2 · 50 − 50.
test.each([
	{
		name: 'a turn turns letters about their middle',
		change: Matrix2D.IDENTITY.rotateAround(100, 50, Math.PI / 6),
		turn: Math.PI / 6,
	},
	{
		name: 'a flip takes them along without mirroring them',
		change: new Matrix2D(-1, 0, 0, 1, 200, 0),
		turn: 0,
	},
	{ name: 'a stretched shape leaves them their size', change: new Matrix2D(3, 0, 0, 2, -200, -50), turn: 0 },
])('$name', ({ change, turn }) => {
	changeObject(SHAPE, change, sentAs(1));
	const [wrap] = page.objects.get(SHAPE)!.primitives as readonly Transform[];
	const run = wrap.children![1] as RunPrimitive;
	// The letter's own matrix applies first, then the one of the wrapping transform; neither alone
	// tells how it is shown.
	const shown = Matrix2D.fromArray(run.matrix)!.then(Matrix2D.fromArray(wrap.matrix)!);
	expect([shown.lengthOfXAxis(), shown.lengthOfYAxis()].map(Math.round)).toEqual([12, 12]);
	expect(shown.rotation()).toBeCloseTo(turn);
	// Half a letter's width to the right, and a third of its height above the line.
	const middle = shown.apply(0.25, -0.35);
	// As sent, the letter's middle is at 97 + 0.25 · 12 = 100 and 54.2 − 0.35 · 12 = 50.
	expect([middle.x, middle.y].map(Math.round)).toEqual([100, 50]);
});

test('on a slow line the object is always where its user has put it, and in the end where the server has it', () => {
	let server = 0;
	const line: { number: number; to: number }[] = [];
	// A fixed start gives the same order of answers in each run. The products stay below 2^53 and
	// so are exact.
	let random = 1;
	const chance = (part: number) => {
		random = (random * 48271) % 2147483647;
		return random / 2147483647 < part;
	};
	let own = 0;
	for (let number = 1; number <= 200; number++) {
		// Each seventh change moves by 0 and is still sent and answered.
		own += number % 7;
		changeObject(SHAPE, moved(number % 7), sentAs(number));
		line.push({ number, to: own });
		// About 0.45 / 0.55 ≈ 0.8 answers come for each change, so the line tends to grow and many
		// changes wait at once.
		while (line.length && chance(0.45)) {
			const { number, to } = line.shift()!;
			server = to;
			answer(shapeAt(server), number);
			// The place in the answer and the changes still waiting have to add up to all that the
			// user has done so far.
			expect(left()).toBe(own);
		}
	}
	// The rest arrives in order. The steps sum to 28 · 21 + 1 + 2 + 3 + 4 = 598, and no answer on
	// the way may count as unforeseen.
	for (const { number, to } of line) answer(shapeAt(to), number);
	expect([left(), awaitsAnAnswer(SHAPE), unforeseen]).toEqual([own, false, []]);
});
