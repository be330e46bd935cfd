/*
 * Takes objects on slides through their whole life: read from the stored text, edited, copied,
 * undone, written again, painted and sent to clients. Most tests build a deck in memory with
 * `open`, act on the objects of a slide and then compare either the fields, the text that `write`
 * gives back or the pixels of a canvas. An edit is known by the object passed as its first
 * argument, so a test that wants to undo one keeps that object. The last two tests start a server
 * instead and talk to it as clients, where the order in which messages arrive is part of what is
 * checked.
 */
import { readFileSync } from 'node:fs';
import { createCanvas } from '@napi-rs/canvas';
import { expect, test, vi } from 'vitest';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import { commandValues } from '../../src/protocol/commands';
import { commandValuesRequest, key, mouse, textInput } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { load, status } from '../../src/protocol/session';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { kinds } from '../../src/vector/kinds';
import { convert } from '../files/formats';
import type { Slide } from '../slides/Slide';
import { SlidesDocument } from '../slides/SlidesDocument';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';
import type { StoredObject } from './fields';
import { storedMoved } from './storedPlaces';

/**
 * `--- objects` opens a list with one JSON object to a line, and a bare `---` begins the next
 * slide. The child 3 stands after its group 5 although its id is lower: the order of the lines has
 * to survive, not that of the ids. Its transform maps the unit square to a box 3000 wide and 1500
 * high at (900, 5000).
 */
const STORED = `# The harbour
--- objects
{"id":2,"kind":"text"}
{"id":5,"kind":"group"}
{"id":3,"kind":"shape","parent":5,"transform":[3000,0,0,1500,900,5000],"fill":{"color":"#729FCF"},"text":{"paragraphs":["Lighthouse"]}}
---
# Plain
`;

/**
 * Each call reads the text anew, so no test sees what another has edited.
 */
const open = (file = STORED) => new SlidesDocument('presentation', 'deck.slides', file, () => 1);

test('objects are stored as they were, and plain slides stay plain', () => {
	expect(open().write()).toBe(STORED);
	// Objects of a master have a section of their own, and must come back under that heading and
	// not under `--- objects`.
	const withMaster =
		'# One\n---\n# Two\n--- master\n{"id":3,"z":1,"kind":"shape","transform":[1,0,0,1,0,0]}\n';
	expect(open(withMaster).write()).toBe(withMaster);
	const plain = open('# One\n---\nTwo\n');
	expect(plain.write()).toBe('# One\n---\nTwo\n');
	// Also what follows another.
	plain.takeOver({}, plain.slides[1], plain.slides[0].toStored());
	// The second slide has become a copy of the first, and still no `--- objects` section is
	// written for it.
	expect(plain.write()).toBe('# One\n---\n# One\n');
});

/** Arrays in each other. */
const nested = (levels: number) => '['.repeat(levels) + ']'.repeat(levels);

// Each line is valid JSON, so it is the content that has to be refused and not the syntax. The
// last case nests arrays 3000 deep, where `nested(2)` would give `[[]]`: whatever walks such a
// value by recursion may run out of stack.
test.each([
	['a place that is none', '{"id":7,"kind":"shape","transform":[1,0,0,null,0,0]}'],
	['a picture without a file', '{"id":7,"kind":"picture","picture":{}}'],
	['a way through nothing', '{"id":7,"kind":"shape","effects":[{"kind":"motion","path":[null]}]}'],
	['what nobody could write any more', `{"id":7,"kind":"shape","primitives":${nested(3000)}}`],
])('an object with %s is passed over, and the others stay', (_what, line) => {
	const log = vi.spyOn(console, 'error').mockImplementation(() => {});
	// The bad line goes in between objects 2 and 5. Getting exactly STORED back shows both that it
	// was dropped and that its neighbours on either side were kept.
	expect(open(STORED.replace('{"id":5', `${line}\n{"id":5`)).write()).toBe(STORED);
	log.mockRestore();
});

test('groups that hold each other hold nothing up', () => {
	// 5 lies in 6 and 6 in 5, so following parents upwards would have no end. It is enough to cut
	// one link: the test asks only that 5 has lost its parent.
	const [a, b] = ['{"id":5,"kind":"group","parent":6}', '{"id":6,"kind":"group","parent":5}'];
	expect(open(STORED.replace('{"id":5,"kind":"group"}', `${a}\n${b}`)).write()).not.toContain('"parent":6');
});

test('of each field the last edit that counts holds', () => {
	const deck = open();
	const { objects } = deck.slides[0];
	const shape = objects.objects.find(({ id }) => id === 3)!;
	// These empty objects stand for two separate edits. Identity tells them apart, so they must be
	// two literals and not one that is shared.
	const [moved, coloured] = [{}, {}];
	objects.change(moved, shape, { transform: [3000, 0, 0, 1500, 9000, 5000] });
	objects.change(coloured, shape, { fill: { color: '#FF0000' } });
	// Emptied here so that the first area found below comes from the undo, not from the two
	// changes before. The undo takes the left edge from 9000 back to 900, and with a width of 3000
	// both places together reach from 900 to 12000.
	deck.changedAreas.length = 0;
	// The move is the older edit. Taking it back must leave the later colour alone, as each field
	// is settled by itself.
	deck.setUndone(moved, true);
	expect(shape.fields).toMatchObject({
		transform: [3000, 0, 0, 1500, 900, 5000],
		fill: { color: '#FF0000' },
	});
	// Both the old place and the new one look different.
	expect(deck.changedAreas[0]).toMatchObject({ left: 900, right: 12000, top: 5000, bottom: 6500 });
	const removed = {};
	// Removing the group takes its child 3 along, which leaves only the text 2. Undoing that one
	// edit brings both back, in their old order.
	objects.remove(removed, objects.objects.find(({ id }) => id === 5)!);
	expect(objects.objects.map(({ id }) => id)).toEqual([2]);
	deck.setUndone(removed, true);
	expect(objects.objects.map(({ id }) => id)).toEqual([2, 5, 3]);
});

test('a copy has ids of its own, and what is in a group follows', () => {
	const deck = open();
	const copy = deck.insert({}, 1, deck.slides[0].toStored()).objects.objects;
	const [, group, shape] = copy;
	// Three objects on each slide make six different ids only if the copy shares none with its
	// source.
	expect(new Set([...deck.slides[0].objects.objects, ...copy].map(({ id }) => id)).size).toBe(6);
	// The stored parent is 5, the id of the group on the first slide. It has to be replaced by the
	// new id of the copied group, or the shape would point to an object of another slide.
	expect(shape.fields.parent).toBe(group.id);
});

test('what came with its drawing, or with a tail, has them beside it when its copy lies elsewhere', () => {
	const square = { type: 'lineRectangle', bounds: [900, 1000, 1900, 2000], color: '#000000' };
	const object: StoredObject = {
		kind: 'shape',
		transform: [1000, 0, 0, 1000, 900, 1000],
		primitives: [square],
		caption: { end: { x: 3000, y: 4000 } },
	};
	// Moving the transform alone would leave the drawing and the tail behind, since both are given
	// in places of the page. The drawing is wrapped in a shift by (400, 400) and left as it is
	// inside, while the end of the tail is counted on: 3000 + 400 and 4000 + 400.
	const { primitives, caption } = storedMoved(object, 400, 400);
	expect(primitives).toEqual([{ type: 'transform', matrix: [1, 0, 0, 1, 400, 400], children: [square] }]);
	expect(caption?.end).toEqual({ x: 3400, y: 4400 });
});

test('how an empty shape is to be written in is stored, and nothing where nobody has said so', () => {
	const deck = open('One\n--- objects\n{"id":3,"kind":"shape"}\n');
	// The text of the slide comes first among the objects even though the stored list names only
	// the shape, so it is skipped here.
	const [, shape] = deck.slides[0].objects.objects;
	const before = deck.write();
	deck.slides[0].objects.openText(shape);
	// Opening the text for writing is no edit yet: what is stored changes only once somebody has
	// formatted or written something.
	expect(deck.write()).toBe(before);
	shape.text!.formatParagraphs({}, 0, 0, { alignment: 'right' });
	expect(deck.write()).toContain('alignment=right');
});

test('the texts of objects are stored to their last empty line, and so is a copy of the empty text of a slide', () => {
	const deck = open(
		'\n--- objects\n{"id":2,"kind":"text"}\n{"id":3,"kind":"text","text":{"paragraphs":["a",""]}}\n',
	);
	const { objects } = deck.slides[0];
	// The slide's own text is still empty when it is copied. The copy must remain a text that can
	// be written in, and not vanish for having no letters.
	const [copy] = objects.insertCopies({}, objects.copy([objects.text]));
	expect(copy.takesText).toBe(true);
	const textsOf = ({ slides: [slide] }: SlidesDocument) =>
		slide.objects.objects.map(({ text }) => text!.paragraphs.map((paragraph) => paragraph.text));
	expect(textsOf(deck)).toEqual([[''], ['a', ''], ['']]);
	// Written through the slide, this lands in the first object, as the slide's text and that
	// object are the same. The copy made before stays empty.
	deck.slides[0].text.insert({}, { paragraph: 0, offset: 0 }, [
		{ style: 'text', runs: [{ text: 'Title', marks: 0 }] },
	]);
	// Reading what was written shows that the empty last paragraph of `['a', '']` and the wholly
	// empty copy are both kept in the file.
	expect(textsOf(open(deck.write()))).toEqual([['Title'], ['a', ''], ['']]);
});

test('no slide from elsewhere takes an id that was reserved for a new object', () => {
	const deck = open();
	const { objects } = deck.slides[0];
	// The id is handed out before any object has it. The slide inserted next brings an object with
	// the same number, which has to give way, so that the number is still free when its owner uses
	// it at last.
	const reserved = deck.counters.reserveNext(5);
	const line = { id: reserved, kind: 'line' } as const;
	const slide = deck.insert({}, 1, { isHidden: false, paragraphs: [], objects: [line] });
	expect(slide.objects.objects.map(({ id }) => id)).not.toContain(reserved);
	expect(objects.insert({}, line, reserved).id).toBe(reserved);
});

test('on the copy of a slide all lies where it does on the slide, and in the same order', () => {
	// It stands last in the file but has a `z` of 0.5, so a copy that went by the order of lines
	// alone could come out stacked differently.
	const behind = '{"id":4,"kind":"line","z":0.5,"transform":[900,0,0,900,0,0]}';
	const deck = open(STORED.replace('---\n# Plain', `${behind}\n---\n# Plain`));
	// Ids are left out of the comparison on purpose, because a copy has its own.
	const looks = ({ objects }: Slide) =>
		objects.objects.map(({ fields: { kind, z, transform, placeholder } }) => [
			kind,
			z,
			transform,
			placeholder,
		]);
	const [slide] = deck.slides;
	expect(looks(deck.insert({}, 1, slide.toStored()))).toEqual(looks(slide));
});

test('a shape without a path has the outline of its name, and lines on it leave no holes', () => {
	const fill = { color: '#FF0000' };
	const object = {
		id: 2,
		kind: 'shape',
		shape: 'BasicShapes.can',
		transform: [1000, 0, 0, 1000, 0, 0],
		fill,
	};
	const [slide] = open(`# One\n--- objects\n${JSON.stringify(object)}\n`).slides;
	const context = createCanvas(100, 100).getContext('2d');
	slide.paint(context, 0.1);
	// Pure red has no green in it, while the white page has 255, so the green byte alone tells
	// them apart.
	const redAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[1] === 0;
	// At 0.1 pixels per twip the shape fills the canvas of 100 by 100. Its corners stay white, and
	// both points down the middle must be filled, though lines of the outline cross there.
	expect([redAt(1, 1), redAt(50, 10), redAt(50, 25), redAt(98, 98)]).toEqual([false, true, true, false]);
});

test('what a turned object covers is no more than that, also without a text', () => {
	// The box reaches from (1000, 1000) to (3000, 2000), and is turned by a quarter around its
	// middle (2000, 1500). Width and height swap: 1000 by 2000, with the corner at (1500, 500).
	// The sine and cosine of the turn aren't exact, hence the rounding below.
	const turned = new Matrix2D(2000, 0, 0, 1000, 1000, 1000).rotateAround(2000, 1500, Math.PI / 2);
	const object = { id: 2, kind: 'shape', fill: { color: '#FF0000' }, transform: turned.toArray() };
	const [slide] = open(`# One\n--- objects\n${JSON.stringify(object)}\n`).slides;
	const { x, y, width, height } = slide.entries().find(({ entry: { id } }) => id === 2)!.entry;
	expect([x, y, width, height].map((twips) => Math.round(twips!))).toEqual([1500, 500, 1000, 2000]);
});

test("what can't be drawn costs only its own object, and is told once", () => {
	const told = vi.spyOn(console, 'error').mockImplementation(() => {});
	// The broken ones that have a place cover 900 twips, which is 9 pixels at the scale below, and
	// so stay clear of the pixel that is looked at. Only object 9 fills the page, although its
	// parent 8 has a kind that plain objects inherit as a property name.
	const bad = [
		'{"id":3,"kind":"shape","transform":[900,0,0,900,0,0],"path":"M0 0","fill":{"color":"#FF0000"}}',
		'{"id":4,"kind":"picture","transform":[900,0,0,900,0,0],"picture":{"file":"data:image/png;base64,AAAA"}}',
		'{"id":5,"kind":"shape","transform":[900,0,0],"text":{"paragraphs":["No place"]}}',
		'{"id":6,"kind":"shape","text":{"paragraphs":7}}',
		'{"id":7,',
		'{"id":11,"kind":"shape","transform":7,"text":{"paragraphs":["No place"]}}',
		'{"id":12,"kind":"shape","transform":[900,0,0,900,0,0],"text":{"paragraphs":["No room"],"insets":null}}',
		'{"id":10,"kind":"table","transform":[900,0,0,900,0,0],"table":{"columns":[1],"rows":[1],"cells":[[]]}}',
		'{"id":8,"kind":"constructor","transform":[900,0,0,900,0,0]}',
		'{"id":9,"kind":"shape","parent":8,"transform":[15840,0,0,8910,0,0],"fill":{"color":"#00FF00"}}',
	];
	const [slide] = open(`# One\n--- objects\n${bad.join('\n')}\n`).slides;
	for (let i = 0; i < 2; i++) {
		const context = createCanvas(160, 90).getContext('2d');
		slide.paint(context, 0.01);
		expect([...context.getImageData(80, 80, 1, 1).data]).toEqual([0, 255, 0, 255]);
	}
	// The slide was painted twice, so a failure reported at each painting would push the count
	// above seven.
	expect(told).toHaveBeenCalledTimes(7);
	told.mockRestore();
});

test('the sample has every kind of drawing, and all of it comes into tiles and files', async () => {
	const told = vi.spyOn(console, 'error').mockImplementation(() => {});
	const deck = open(readFileSync('samples/shapes.slides', 'utf8'));
	const missing = new Set(kinds.keys());
	// Only sheets have cells.
	missing.delete('tavloCellText');
	// The replacer serves as a walk through everything nested in the entries: it strikes off each
	// `type` it meets, and the resulting string is thrown away.
	JSON.stringify(
		deck.slides.map((slide) => slide.entries()),
		(_, value) => {
			missing.delete(value?.type);
			return value;
		},
	);
	expect([...missing]).toEqual([]);
	const context = createCanvas(1584, 891).getContext('2d');
	for (const slide of deck.slides) slide.paint(context, 0.1);
	expect(await convert(deck, 'deck', 'pdf')).toBeTruthy();
	// A failing object is logged and passed over, so neither painting nor converting would throw.
	// Only this shows that nothing failed.
	expect(told).not.toHaveBeenCalled();
	told.mockRestore();
});

test('who has asked for a page hears of each change to it, ahead of the carets', async () => {
	const server = await TestServer.start();
	const connect = async () => {
		const client = await TestClient.connect(server.address);
		client.send(load.write({ url: 'samples/deck.slides' }));
		const { selectedpart } = await client.next(status);
		return { client, part: String(selectedpart) };
	};
	const { client: ada, part } = await connect();
	const { client: ben } = await connect();
	ben.send(vectorPrimitivesRequest({ partId: part, mode: 0, requestId: 7 }));
	const typeOf = (answer: { commandValues: unknown }) => (answer.commandValues as VectorPrimitives).type;
	const answer = await ben.next(commandValues, (values) => typeOf(values) === 'vectorprimitives');
	const page = answer.commandValues as VectorPrimitives;
	expect(page).toMatchObject({ partId: part, requestId: 7, slideWidth: 15840 });
	expect(page.objects.map(({ kind, objectKind }) => kind ?? objectKind)).toEqual(['page', 3]);

	ada.input(mouse, { type: 'buttondown', x: 900, y: 1000, count: 1, buttons: 1, modifier: 0 });
	ada.input(textInput, { id: '0', text: 'W' });
	// It takes whichever of the two messages comes first. If the caret came ahead of the change,
	// the line would not read as command values.
	const { line } = await ben.nextRaw('commandvalues:', 'invalidateviewcursor:');
	const change = commandValues.read(line).commandValues as VectorPrimitivesDelta;
	expect(change).toMatchObject({ type: 'vectorprimitivesdelta', since: page.version, removed: [] });
	// Ada's text stands above its object as long as she writes in it.
	const { id: parent, primitives } = page.objects[1];
	// The delta holds two entries: the object, emptied of its drawing, and the overlay with the
	// text. The page's own entry has not changed, so it is not sent again.
	const [object, written, ...others] = change.objects;
	expect([object, others]).toEqual([{ ...page.objects[1], primitives: [] }, []]);
	expect(written).toMatchObject({ kind: 'texteditoverlay', parent, viewId: -2 - written.id });
	expect(change.order).toEqual([1, parent, written.id]);
	ada.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE });
	// Other command values may arrive meanwhile and have no `removed` at all.
	const hasLeft = (values: unknown) => (values as VectorPrimitivesDelta).removed?.length > 0;
	const left = await ben.next(commandValues, (answer) => hasLeft(answer.commandValues));
	const after = left.commandValues as VectorPrimitivesDelta;
	expect(after).toMatchObject({ removed: [written.id], objects: [{ id: parent }] });
	// Only the number of primitives is compared, as the text has a W more than before.
	expect(after.objects[0].primitives).toHaveLength(primitives!.length);
	await server.end();
});

test('an unknown page has no answer, and an unknown picture comes without bytes', async () => {
	const server = await TestServer.start();
	const client = await TestClient.open(server.address, 'samples/deck.slides');
	client.send(vectorPrimitivesRequest({ partId: '', mode: 0 }));
	client.send(commandValuesRequest.write({ command: '.vyx:VectorRenderingGraphics?checksum=7' }));
	// The page was asked for first, so an answer to it would be caught here ahead of the
	// picture's.
	const { line, payload } = await client.nextRaw('commandvalues: inputSequence=0 {"type"', 'vectorgraphics:');
	expect(line).toBe('vectorgraphics: {"checksum":7}');
	expect(payload).toBeUndefined();
	await server.end();
});
