/*
 * Checks that connectors keep to the objects their ends are tied to while these move, grow, are
 * removed, copied or brought back by an undo. `open` builds a deck of one slide from stored
 * objects and returns ways to look at it; its `run` gives the drawn track of the connector as "x
 * y" strings. The cases change the page directly or pass a client's line to the handlers in
 * objectMessages, then compare tracks, ids or versions. The key object given to a change is what
 * setUndone later needs to find it.
 */
import { createCanvas } from '@napi-rs/canvas';
import { expect, test, vi } from 'vitest';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import { insertObjectGluePoint, setObjectHandle } from '../../src/protocol/objects/handles';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import { trackOf } from '../../src/vector/previews/connectorCheck';
import { SlidesDocument } from '../slides/SlidesDocument';
import { readStored } from '../text/files/stored';
import { movedBy } from './editing';
import { objectMessages } from './messages';

/**
 * A square with sides of 1000. Number 3 at 1000, 1000 reaches to 2000, so the middle of its right
 * side is the "2000 1500" where the tracks start.
 */
const box = (id: number, x: number, y: number) => ({
	id,
	kind: 'shape',
	transform: [1000, 0, 0, 1000, x, y],
});
/**
 * Tied to the objects 3 and 4, so a test that uses it as it is has to open those two as well.
 */
const connector = {
	id: 5,
	kind: 'connector',
	line: { color: '#FF0000', width: 40 },
	routing: {
		kind: 'ortho',
		tieAtStart: { bestVertex: true },
		tieAtEnd: { bestVertex: true },
		lineDeltas: [],
		nodeDistances: [283, 283, 283, 283],
		againstSnapRectangles: true,
	},
	tiedToAtStart: 3,
	tiedToAtEnd: 4,
};

/**
 * Objects are stored as one line of JSON apiece under "--- objects", the way a file of slides has
 * them.
 */
function open(...objects: object[]) {
	const lines = objects.map((object) => JSON.stringify(object)).join('\n');
	const deck = new SlidesDocument('presentation', 'deck.slides', `# One\n--- objects\n${lines}\n`, () => 1);
	const [slide] = deck.slides;
	// Looked up at every call, so that it shows the connector as drawn after the latest change.
	const entry = () => slide.entries().find(({ entry: { objectKind } }) => objectKind === 24)!.entry;
	return {
		deck,
		slide,
		page: slide.objects,
		find: (id: number) => slide.objects.find([id])[0],
		entry,
		run: () => trackOf(entry())!.map(({ x, y }) => `${x} ${y}`),
	};
}

test('a connector follows its objects, also when that is undone, and others hear of it', () => {
	const { deck, page, find, run, slide } = open(box(3, 1000, 1000), box(4, 4000, 1000), connector);
	expect(run()).toEqual(['2000 1500', '4000 1500']);
	// `moved` is the key of the change: the same object has to go to setUndone below.
	const [before, moved] = [slide.version, {}];
	// Emptied so that the first area in it comes from the change that follows.
	deck.changedAreas.length = 0;
	page.change(moved, find(4), { transform: [1000, 0, 0, 1000, 4000, 3000] });
	// The second box goes down by 2000, so its end moves from 1500 to 3500. The line bends halfway
	// between 2000 and 4000.
	const after = ['2000 1500', '3000 1500', '3000 3500', '4000 3500'];
	expect(run()).toEqual(after);
	const changed = slide.entries().filter(({ version }) => version > before);
	// Just 4 was changed, but 5 has a newer version too and so is sent again; 3 is not.
	expect(changed.map(({ entry }) => entry.id)).toEqual([4, 5]);
	// Where the old line was, too.
	expect(deck.changedAreas[0].left).toBeLessThan(2000);
	deck.setUndone(moved, true);
	expect(run()).toEqual(['2000 1500', '4000 1500']);
	deck.setUndone(moved, false);
	expect(run()).toEqual(after);
	const context = createCanvas(500, 500).getContext('2d');
	slide.paint(context, 0.1);
	// Painted at a tenth, this pixel is the point 3000, 2500, on the upright part of the new
	// track. It has the connector's own red.
	expect([...context.getImageData(300, 250, 1, 1).data]).toEqual([255, 0, 0, 255]);
});

test('a line of a connector stays where it was taken, wherever its objects go', () => {
	const { deck, page, find, entry, run } = open(box(3, 1000, 1000), box(4, 4000, 3000), connector);
	const view = deck.join({ send() {}, sendBinary() {} }, 'Ada');
	// The last handle is the one of the upright line, as the x in the tracks below shows.
	const { kind, polygon = 0, point = 0, x, y } = entry().handles!.at(-1)!;
	// Taken 400 across and 70 down. The line is upright, so the 70 leaves no trace in the track.
	const line = setObjectHandle.write({ id: 5, kind, polygon, point, at: -1, x: x + 400, y: y + 70 });
	objectMessages.find(({ word }) => line.startsWith(word))!.handle(view, line, new Uint8Array());
	expect(run()).toEqual(['2000 1500', `${x + 400} 1500`, `${x + 400} 3500`, '4000 3500']);
	// Moving the box moves the end, but the line keeps the x it was dragged to.
	page.change({}, find(4), { transform: [1000, 0, 0, 1000, 4000, 3100] });
	expect(run()[1]).toBe(`${x + 400} 1500`);
	// Takes back the drag, although the box was moved later: that change was made with a key of
	// its own and not by this view.
	view.history.undo();
	expect(run()[1]).toBe(`${x} 1500`);
});

test('a connector follows a text box and a table that grow with what is written there', () => {
	const text = { paragraphs: ['One'] };
	const cell = { paragraphs: ['One'] };
	// Point 2 is the middle of the lower side here: 1000 + 3000 / 2 across and 1000 + 600 down,
	// hence "2500 1600".
	const below = { ...connector.routing, tieAtStart: { autoVertex: true, point: 2 } };
	for (const growing of [
		{ id: 3, kind: 'text', text: { ...text, grows: 'down' } },
		{ id: 3, kind: 'table', table: { columns: [1], rows: [1], cells: [[cell]] } },
	]) {
		const placed = { ...growing, transform: [3000, 0, 0, 600, 1000, 1000] };
		const { page, find, run } = open(placed, box(4, 6000, 1000), { ...connector, routing: below });
		// A table keeps its text in a cell, a text box in itself.
		const { text } = find(3).cells[0]?.[0] ?? find(3);
		const before = page.version;
		expect(run()[0]).toBe('2500 1600');
		// Five paragraphs need more than the height of 600, which makes the object grow.
		text!.insert({}, { paragraph: 0, offset: 0 }, readStored('a\nb\nc\nd\ne'));
		const [, , , height] = find(3).fields.transform!;
		expect(height).toBeGreaterThan(600);
		expect(run()[0]).toBe(`2500 ${1000 + height}`);
		// Without a newer version, views would not hear that the connector changed along with the
		// text.
		expect(find(5).version).toBeGreaterThan(before);
	}
});

test('an end whose object is removed stays where it was, and holds on to it again after an undo', () => {
	const { deck, page, find, run, entry } = open(box(3, 1000, 1000), box(4, 4000, 1000), connector);
	const removed = {};
	page.remove(removed, find(4));
	expect(run()).toEqual(['2000 1500', '4000 1500']);
	// The end that lost its object holds a point instead, the place where it last was; the other
	// is still tied.
	expect(entry()).toMatchObject({ tiedToAtStart: 3, routing: { tieAtEnd: { x: 4000, y: 1500 } } });
	expect(entry().tiedToAtEnd).toBeUndefined();
	// So it is in the file.
	const stored = new SlidesDocument('presentation', 'deck.slides', deck.write(), () => 1);
	const again = stored.slides[0].entries().find(({ entry: { id } }) => id === 5)!.entry;
	expect(again.primitives).toEqual(entry().primitives);
	const moved = {};
	// The start stays at box 3, and the free end alone goes 500 to the right.
	page.changeAll(moved, new Map(movedBy(page, [find(5)], Matrix2D.IDENTITY.translate(500, 0))));
	expect(run()).toEqual(['2000 1500', '4500 1500']);
	// Undone in reverse order, the move before the removal, until the end is tied to 4 again.
	deck.setUndone(moved, true);
	deck.setUndone(removed, true);
	expect(entry()).toMatchObject({ tiedToAtEnd: 4 });
});

test('a copy holds on to the copied objects', () => {
	const { deck, slide } = open(box(3, 1000, 1000), box(4, 4000, 1000), connector);
	const copies = deck.insert({}, 1, slide.toStored()).objects.objects;
	// The copies come last on the new slide, in the order they were stored.
	const [start, end, copied] = copies.slice(-3);
	expect(copied.fields).toMatchObject({ tiedToAtStart: start.id, tiedToAtEnd: end.id });
	// Six different ids: none of the copies shares one with its original.
	expect(new Set([3, 4, 5, start.id, end.id, copied.id]).size).toBe(6);
});

test('a connector that is copied alone ends where it did, also when an object of it was moved and removed', () => {
	const { deck, page, find, slide, entry } = open(box(3, 1000, 1000), box(4, 4000, 1000), connector);
	// Moved before it is removed, so that the end has to stay at the last place of the box and not
	// at the first.
	page.change({}, find(4), { transform: [1000, 0, 0, 1000, -4000, -4000] });
	page.remove({}, find(4));
	const stored = slide.toStored();
	// Neither of the tied objects comes along, so the copy has to find both ends without them.
	const alone = stored.objects!.filter(({ kind }) => kind === 'connector');
	const copy = deck
		.insert({}, 1, { ...stored, objects: alone })
		.entries()
		.at(-1)!;
	// Compares the first and last points; the way between them is left open.
	const endsOf = (drawn: VectorEntry) => [0, -1].map((end) => trackOf(drawn)!.at(end));
	expect(endsOf(copy.entry)).toEqual(endsOf(entry()));
});

test('one without ends is passed over, and told', () => {
	// Keeps the expected message out of the test's output and counts it.
	const told = vi.spyOn(console, 'error').mockImplementation(() => {});
	const { page } = open(box(3, 1000, 1000), { ...connector, routing: { kind: 'ortho' } });
	expect([page.objects.length, told.mock.calls.length]).toEqual([2, 1]);
	told.mockRestore();
});

test('one that holds on to nothing, or to itself, is moved by itself', () => {
	// Object 5 is the connector itself and 77 doesn't exist. Both count as no tie, and the ends
	// lie at these points.
	const free = { ...connector.routing, tieAtStart: { x: 500, y: 500 }, tieAtEnd: { x: 900, y: 500 } };
	const { run, page, find, entry } = open({ ...connector, routing: free, tiedToAtStart: 5, tiedToAtEnd: 77 });
	expect(run()).toEqual(['500 500', '900 500']);
	// The box spans the two ends: 900 - 500 = 400 wide. Its height would be 0 and is given as 1.
	expect(entry().transform).toEqual([400, 0, 0, 1, 500, 500]);
	page.changeAll({}, new Map(movedBy(page, [find(5)], new Matrix2D(1, 0, 0, 1, 50, 100))));
	expect(run()).toEqual(['550 600', '950 600']);
});

test('two people who put a point on an object at the same time get two', () => {
	const { deck, find } = open(box(3, 1000, 1000));
	for (const x of [0.25, 0.75]) {
		const view = deck.join({ send() {}, sendBinary() {} }, `Person ${x}`);
		// Both people send the same glue number; the second point gets id 2 and doesn't replace
		// the first.
		const line = insertObjectGluePoint.write({ id: 3, glue: 1, x, y: 0 });
		objectMessages.find(({ word }) => line.startsWith(word))!.handle(view, line, new Uint8Array());
	}
	expect(find(3).fields.gluePoints).toEqual([
		{ id: 1, x: 0.25, y: 0 },
		{ id: 2, x: 0.75, y: 0 },
	]);
});
