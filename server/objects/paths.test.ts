/*
 * Sends the messages that change the points of an outline straight to their handlers, without a
 * server, and reads from the page where the points ended up. Each test opens a deck whose one
 * shape is a triangle, with one or two people joined to it. Places are compared on the page, so
 * they hold whatever path and transform are stored behind them. Undo belongs to each view, which
 * is how the tests tell apart whose changes are taken back.
 */
import { expect, test } from 'vitest';
import { setObjectTransform } from '../../src/protocol/objects/changes';
import { setObjectPath, setObjectPoints } from '../../src/protocol/objects/handles';
import { SlidesDocument } from '../slides/SlidesDocument';
import { objectMessages } from './messages';

/**
 * Three corners of the unit square. The transform given to `open` decides where on the page they
 * lie.
 */
const corners = [
	[0, 0],
	[1, 0],
	[1, 1],
].map(([x, y]) => ({ x, y }));

function open(transform: number[]) {
	const object = { id: 4, kind: 'shape', transform, path: [{ closed: true, points: corners }] };
	const stored = `# One\n--- objects\n${JSON.stringify(object)}\n`;
	const deck = new SlidesDocument('presentation', 'deck.slides', stored, () => 1);
	const view = deck.join({ send() {}, sendBinary() {} }, 'Ada');
	// The word that a line begins with picks its handler. Unless told otherwise, Ada is the one
	// who sends.
	const send = (line: string, by = view) =>
		objectMessages.find(({ word }) => line.startsWith(word))!.handle(by, line, new Uint8Array());
	const entry = () => deck.slides[0].entries().find(({ entry: { id } }) => id === 4)!.entry;
	const points = () =>
		entry().path!.map((polygon) => polygon.points.map(({ x, y }) => [Math.round(x), Math.round(y)]));
	return { deck, view, send, entry, points };
}

test('points are changed by their places, and the object lies around them, turned as it was', () => {
	const { view, send, entry, points } = open([0, 1000, -1000, 0, 3000, 500]);
	const before = points();
	expect(before).toEqual([
		[
			[3000, 500],
			[3000, 1500],
			[2000, 1500],
		],
	]);
	// The changes are made one after the other, and each index counts in what the one before has
	// left. Corner 1 moves to (3000, 2500), then the new point takes index 1 and pushes it to 2,
	// so that `remove` at 3 hits the old last corner. The change for polygon 2 finds nothing and
	// is passed over without spoiling the rest.
	const at = { polygon: 0, point: 1 };
	send(
		setObjectPoints.write({
			id: 4,
			changes: [
				{ ...at, does: 'move', part: 'point', at: { x: 3000, y: 2500 }, continuity: 0 },
				{ ...at, does: 'add', at: { x: 3200, y: 1000 } },
				{ ...at, does: 'move', part: 'ahead', at: { x: 3300, y: 1200 }, continuity: 1 },
				{ polygon: 0, point: 3, does: 'remove' },
				// Somebody else has taken it away.
				{ polygon: 2, point: 1, does: 'remove', part: 'behind' },
			],
		}),
	);
	expect(points()[0]).toEqual([
		[3000, 500],
		[3200, 1000],
		[3000, 2500],
	]);
	// The first side of the box still points straight down, so the quarter turn was kept, and it
	// is now 2000 long: from y 500 to the lowest point at 2500.
	const [a, b, , , , y] = entry().transform!;
	expect([a, b, y]).toEqual([expect.closeTo(0), expect.closeTo(2000), expect.closeTo(500)]);
	send(setObjectPath.write({ id: 4, path: [{ points: [0, 900].map((x) => ({ x, y: 70 })) }] }));
	expect(points()[0]).toEqual([
		[0, 70],
		[900, 70],
	]);
	// One step for each message, however many changes it held: first the new path goes, then all
	// the edits of points.
	view.history.undo();
	view.history.undo();
	expect(points()).toEqual(before);
});

test('each takes back only their own changes of a path, and nobody disturbs who has moved the object', () => {
	const { deck, view, send, entry, points } = open([1000, 0, 0, 1000, 0, 0]);
	const ben = deck.join({ send() {}, sendBinary() {} }, 'Ben');
	const move = (point: number, x: number, y: number) =>
		setObjectPoints.write({
			id: 4,
			changes: [{ polygon: 0, point, does: 'move', part: 'point', at: { x, y }, continuity: 0 }],
		});
	const addition = { polygon: 0, point: 1, does: 'add', at: { x: 500, y: -500 } } as const;
	send(setObjectPoints.write({ id: 4, changes: [addition] }));
	send(move(3, 2000, 3000), ben);
	// Before this the points span 2000 by 3500, from y -500 to 3000. The new transform doubles the
	// widths and shifts by 100, so x 500 becomes 1100.
	send(setObjectTransform.write({ to: [{ id: 4, transform: [4000, 0, 0, 3500, 100, -500] }] }), ben);
	expect(points()).toEqual([
		[
			[100, 0],
			[1100, -500],
			[2100, 0],
			[4100, 3000],
		],
	]);
	// Only Ada's added point goes. It was the highest, so the box shrinks from 3500 to 3000 and
	// begins at y 0, while the points that Ben has moved stay where they are.
	view.history.undo();
	expect(points()).toEqual([
		[
			[100, 0],
			[2100, 0],
			[4100, 3000],
		],
	]);
	expect(entry().transform!.map(Math.round)).toEqual([4000, 0, 0, 3000, 100, 0]);
	// What is stored has its square around it, too.
	const again = new SlidesDocument('presentation', 'deck.slides', deck.write(), () => 1);
	expect(again.slides[0].entries().at(-1)!.entry.transform).toEqual(entry().transform);
	view.history.redo();
	// Ben takes back the transform and then his corner. What remains is the triangle as it was,
	// with Ada's point in it.
	ben.history.undo();
	ben.history.undo();
	expect(points()).toEqual([
		[
			[0, 0],
			[500, -500],
			[1000, 0],
			[1000, 1000],
		],
	]);
});

test('changes are made to the points that their author saw, whatever is on its way to them', () => {
	const { deck, view: ada, send, points } = open([1000, 0, 0, 1000, 0, 0]);
	const ben = deck.join({ send() {}, sendBinary() {} }, 'Ben');
	const { version } = deck.slides[0];
	const at = { polygon: 0, point: 1 };
	send(setObjectPoints.write({ id: 4, changes: [{ ...at, does: 'add', at: { x: 500, y: -500 } }] }), ben);
	const add = { ...at, point: 2, does: 'add', at: { x: 1500, y: 500 } } as const;
	// Ada hasn't seen Ben's point yet, so her index 2 means the gap before the last corner. With
	// his point ahead of it, it has to become 3.
	send(setObjectPoints.write({ id: 4, changes: [add], version }), ada);
	// The version is still the old one, but her own addition counts for her: 3 is the last corner
	// as she sees it, and 4 in the path as it now is.
	const move = {
		...at,
		point: 3,
		does: 'move',
		part: 'point',
		at: { x: 0, y: 2000 },
		continuity: 0,
	} as const;
	send(setObjectPoints.write({ id: 4, changes: [move], version }), ada);
	expect(points()).toEqual([
		[
			[0, 0],
			[500, -500],
			[1000, 0],
			[1500, 500],
			[0, 2000],
		],
	]);
});

test.each([
	'setobjectpoints id=4 changes=0,1,3,5,5,0',
	'setobjectpoints id=4 changes=0,1,0,5,,0',
	'setobjectpoints id=4 changes=+0,1;-0',
	'setobjectpoints id=4 changes=',
	'setobjectpath id=4 path=%7B%22path%22%3A%5B%5D%7D',
	'setobjectpath id=4 path=%7B%22path%22%3A%5B%7B%22points%22%3A%5B%7B%22x%22%3A1%7D%5D%7D%5D%7D',
])('"%s" is no change', (line) => {
	const { send, points } = open([1000, 0, 0, 1000, 0, 0]);
	const before = points();
	expect(() => send(line)).toThrow(/without a usable/);
	// The error alone wouldn't show that nothing had been changed before it was thrown.
	expect(points()).toEqual(before);
});
