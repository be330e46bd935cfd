/*
 * Plays people at work on a slide: clients send presses, keys and commands to a real server, and
 * the tests check what it reports to them and to others who have the same file open. Each test has
 * a server of its own. Clients from open() know no objects, while those from openDrawn() have
 * asked for the page and then follow its changes as deltas. Answers are awaited in the order in
 * which the server sends them, so the order of the steps in a test matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { a11ySelectionChanged } from '../../src/protocol/accessibility';
import { commandValues } from '../../src/protocol/commands';
import { contextMenu } from '../../src/protocol/contextMenu';
import { cursorVisible, graphicViewSelection, invalidateCursor } from '../../src/protocol/cursors';
import { jsDialog } from '../../src/protocol/dialogs/windows';
import { key, mouse, removeTextContext, textInput, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { context } from '../../src/protocol/notices';
import {
	convertObjects,
	deleteObjects,
	deleteObjectsRefused,
	setObjectTransform,
} from '../../src/protocol/objects/changes';
import {
	graphicSelection,
	renderShapeSelection,
	type SelectionReport,
	selectObjects,
	shapeSelectionContent,
} from '../../src/protocol/objects/selection';
import { setClientPart } from '../../src/protocol/parts';
import { a11yState, load, status, viewReadOnly } from '../../src/protocol/session';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

let server: TestServer;

// Date alone is faked: the clock stands still, while real timers and connections go on working.
beforeEach(async () => {
	// What comes within a second of something else does so on a busy machine, too.
	vi.useFakeTimers({ toFake: ['Date'] });
	server = await TestServer.start();
});

afterEach(async () => {
	vi.useRealTimers();
	await server.end();
});

/** The first slide of the sample has the slide's own text, 2, and twenty-four shapes from 3 on. */
async function open(): Promise<{ client: TestClient; parts: string[] }> {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/shapes.slides' }));
	const { parts } = await client.next(status);
	return { client, parts: parts!.map(({ part }) => String(part)) };
}

/**
 * Waits for the whole page before it returns, so that a delta which a test awaits later is a
 * change to a page that the client has.
 */
async function openDrawn() {
	const { client, parts } = await open();
	client.send(vectorPrimitivesRequest({ partId: parts[0], mode: 0 }));
	await client.next(commandValues, (values) => typeOf(values) === 'vectorprimitives');
	return { client, parts };
}

const typeOf = ({ commandValues }: { commandValues: unknown }): string =>
	(commandValues as VectorPrimitives)?.type;

/**
 * Deltas that accept turns down are passed over, which helps where several changes come in a row.
 * The sequence of the input stands beside the delta in the message, so it is copied in for the
 * tests to compare.
 */
async function nextDelta(client: TestClient, accept: (delta: VectorPrimitivesDelta) => boolean = () => true) {
	const answer = await client.next(
		commandValues,
		(values) =>
			typeOf(values) === 'vectorprimitivesdelta' && accept(values.commandValues as VectorPrimitivesDelta),
	);
	return { ...(answer.commandValues as VectorPrimitivesDelta), inputSequence: answer.inputSequence };
}

/**
 * A report without objects, such as the state "none", gives an empty list, so tests can compare it
 * like any other selection.
 */
const idsOf = (report: SelectionReport) => ('info' in report && report.info?.uniqueIds) || [];

test('each selection is reported as it was asked for, and others see where it is', async () => {
	const { client: ada, parts } = await openDrawn();
	const { client: ben } = await open();
	ada.send(selectObjects.write({ ids: [3] }));
	// Compared as raw text, because the form of the line counts here: left, top, width, height, a
	// number, and then the details as JSON.
	expect((await ada.nextRaw(graphicSelection.prefix)).line).toBe(
		'graphicselection: 900, 2200, 2160, 1440, 0, {"id":3,"uniqueIds":[3]}',
	);
	expect(await ada.next(context)).toEqual({ appId: 'presentation', contexts: ['Draw'] });
	const seen = await ben.next(graphicViewSelection, ({ selection }) => selection !== 'EMPTY');
	expect(seen).toMatchObject({ viewId: 1, part: parts[0], selection: '900, 2200, 2160, 1440' });

	// The order asked for is kept, the same selection is reported again when it is asked for
	// again, and 99, which no object has, leaves nothing selected.
	for (const ids of [[5, 3], [3, 5], [3, 5], [99], [4]]) {
		ada.send(selectObjects.write({ ids }));
		expect(idsOf(await ada.next(graphicSelection))).toEqual(ids.filter((id) => id !== 99));
	}
	ada.send(setClientPart.write({ part: parts[1] }));
	expect(await ada.next(graphicSelection)).toEqual({ state: 'none' });
	expect((await ada.next(context)).contexts).toEqual(['DrawPage']);
});

test('what somebody else moves is reported again, behind the change of the page', async () => {
	const { client: ada } = await openDrawn();
	const { client: ben } = await open();
	ada.send(selectObjects.write({ ids: [3] }));
	await ada.next(graphicSelection);
	const transform = [2160, 0, 0, 1440, 1000, 3000] as const;
	// The unknown 99 must not keep 3 from moving. The last two numbers of a transform are left and
	// top, the first and fourth width and height, hence the rectangle 1000, 3000, 2160, 1440
	// below.
	ben.input(setObjectTransform, {
		to: [
			{ id: 3, transform },
			{ id: 99, transform },
		],
	});
	// Takes whichever of the two messages comes first. That it is the delta shows that the page
	// changes before the selection is reported.
	const { line } = await ada.nextRaw('commandvalues:', graphicSelection.prefix);
	expect(line).toContain('vectorprimitivesdelta');
	expect(await ada.next(graphicSelection)).toMatchObject({ rectangle: [1000, 3000, 2160, 1440] });
	ben.send(vyx.write({ command: '.vyx:Undo' }));
	expect(await ada.next(graphicSelection)).toMatchObject({ rectangle: [900, 2200, 2160, 1440] });
});

test('objects are deleted together, and a placeholder is emptied and stays', async () => {
	const { client } = await openDrawn();
	client.send(selectObjects.write({ ids: [3, 4] }));
	await client.next(graphicSelection);
	// The sequence of this input comes back with the delta and with the cursor, so the client can
	// tell which input they answer. The unknown 99 is passed over.
	const sequence = client.input(deleteObjects, { ids: [3, 4, 99] });
	expect(await nextDelta(client)).toMatchObject({ removed: [3, 4], inputSequence: sequence });
	expect(await client.next(graphicSelection)).toEqual({ state: 'none' });
	expect((await client.next(invalidateCursor)).inputSequence).toBe(sequence);
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect((await nextDelta(client)).objects.map(({ id }) => id)).toEqual([3, 4]);

	// Object 2 holds the text of the slide. The client is told that it can't be deleted, and yet
	// the delta brings it without its words and removes nothing.
	client.input(deleteObjects, { ids: [2] });
	expect(await client.next(deleteObjectsRefused)).toEqual({ objectIds: [2] });
	const { objects, removed } = await nextDelta(client);
	expect(removed).toEqual([]);
	expect(JSON.stringify(objects)).not.toContain('Fills');
});

test('clients that draw from tiles are told where to take hold, and get a picture to drag', async () => {
	const { client } = await open();
	client.send(selectObjects.write({ ids: [3, 5] }));
	const report = await client.next(graphicSelection);
	const { rectangle, rotate } = ('info' in report && report.info?.handles?.kinds) || {};
	// The lower right corners, one for each object: shape 3 starts at 900, 2200 and measures 2160
	// by 1440, which gives 3060, 3640.
	expect(rectangle?.['8'].map(({ point }) => point)).toEqual([
		{ x: 3060, y: 3640 },
		{ x: 7780, y: 3640 },
	]);
	expect(rotate?.['24']).toHaveLength(2);
	client.send(renderShapeSelection.write({ mimetype: 'image/svg+xml' }));
	expect(await client.next(shapeSelectionContent)).toMatch(/^<svg .*<image .*<\/svg>$/);
});

test('the mouse and the arrow keys of somebody who is only reading leave objects where they are', async () => {
	const { client } = await open();
	const lefts: number[] = [];
	for (const isReading of ['true', 'false']) {
		client.send(viewReadOnly.write(isReading));
		client.send(selectObjects.write({ ids: [3] }));
		// An arrow key moves by 57 and the drag below by 1000, from 1500 to 2500. So the left edge
		// goes from 900 to 1957 for somebody who may edit, and stays at 900 for a reader.
		client.input(key, { type: 'input', char: 0, key: VYXKey.RIGHT });
		const at = { count: 1, buttons: 1, modifier: 0 };
		client.input(mouse, { ...at, type: 'buttondown', x: 1500, y: 2500 });
		client.input(mouse, { ...at, type: 'buttonup', x: 2500, y: 2500 });
		// Selecting 4 in between marks the place in the stream: the report on 3 that follows it
		// was surely made after the key and the drag, and none of the earlier ones is mistaken for
		// it.
		client.send(selectObjects.write({ ids: [4] }));
		client.send(selectObjects.write({ ids: [3] }));
		await client.next(graphicSelection, (report) => idsOf(report)[0] === 4);
		const report = await client.next(graphicSelection, (report) => idsOf(report)[0] === 3);
		if ('rectangle' in report && report.rectangle) lefts.push(report.rectangle[0]);
	}
	expect(lefts).toEqual([900, 1957]);
});

test('any object is written in, under the eyes of others, and Undo finds its text again', async () => {
	const { client: ada } = await openDrawn();
	const { client: ben } = await openDrawn();
	press(ada, 1000, 2300);
	expect(idsOf(await ada.next(graphicSelection))).toEqual([3]);
	// The second press has a count of 2, a double click, and opens the text of the shape that the
	// first one selected.
	press(ada, 1000, 2300, 2);
	const caret = await ada.next(invalidateCursor, ({ object }) => object === 3);
	expect(caret).toMatchObject({ paragraph: 0 });
	// The caret goes to the end first, so that the mark lands behind "Plain".
	pressKey(ada, VYXKey.END);
	ada.input(textInput, { id: '0', text: '!' });
	const { objects } = await nextDelta(ben, (delta) => JSON.stringify(delta).includes('Plain!'));
	// The other client gets an overlay that hangs on shape 3 and names the view that is writing
	// there.
	expect(objects.find(({ kind }) => kind === 'texteditoverlay')).toMatchObject({ parent: 3, viewId: 1 });

	pressKey(ada, VYXKey.ESCAPE);
	expect(await ada.next(cursorVisible)).toBe(false);
	// It is still selected: letters go on where they ended, and Delete is for the object.
	ada.input(textInput, { id: '0', text: '?' });
	expect(await ada.next(cursorVisible)).toBe(true);
	await nextDelta(ben, (delta) => JSON.stringify(delta).includes('Plain!?'));
	// The first Escape leaves the text and keeps the shape selected, so Delete then takes the
	// whole shape and not a letter.
	pressKey(ada, VYXKey.ESCAPE);
	pressKey(ada, VYXKey.DELETE);
	expect((await nextDelta(ben, ({ removed }) => removed.includes(3))).removed).toEqual([3]);
	ada.send(vyx.write({ command: '.vyx:Undo' }));
	await nextDelta(ben, (delta) => JSON.stringify(delta).includes('Plain!?'));
	// Pressed beside the slide, so nothing is selected any more. Undo takes back the "?" and must
	// open shape 3 by itself, with the caret at 6, right behind "Plain!".
	press(ada, -500, 100);
	ada.send(vyx.write({ command: '.vyx:Undo' }));
	await ada.next(invalidateCursor, ({ object, index }) => object === 3 && index === 6);
});

test('whoever writes in an object that somebody else deletes is told, and types into no other text', async () => {
	const { client: ada } = await openDrawn();
	const { client: ben } = await openDrawn();
	press(ada, 1000, 2300, 2);
	await ada.next(cursorVisible, (visible) => visible);
	ben.input(deleteObjects, { ids: [3] });
	expect(await ada.next(jsDialog, (window) => 'type' in window && window.type === 'snackbar')).toBeTruthy();
	// Typed after the object is gone. The report on shape 4 shows that the server has dealt with
	// these letters, so the page fetched afterwards would have them if they had gone anywhere.
	ada.input(textInput, { id: '0', text: 'Lost' });
	ada.send(selectObjects.write({ ids: [4] }));
	await ada.next(graphicSelection, (report) => idsOf(report)[0] === 4);
	ben.send(vectorPrimitivesRequest({ partId: '0', mode: 0 }));
	const page = await ben.next(commandValues, (values) => typeOf(values) === 'vectorprimitives');
	expect(JSON.stringify(page)).not.toContain('Lost');
});

test('whoever takes back a letter for which an object has no text keeps the object', async () => {
	const { client } = await openDrawn();
	const ids = [24];
	client.send(selectObjects.write({ ids }));
	// The letter gives the object a text, and removing it leaves that text empty. Waiting for
	// sequence 2 makes sure that both are done before the object is selected again, which fails if
	// it went away with its text.
	client.send(textInput.write({ id: '0', text: 'a', sequence: 1 }));
	client.send(removeTextContext.write({ id: '0', before: 1, after: 0, sequence: 2 }));
	await client.next(invalidateCursor, ({ inputSequence }) => Number(inputSequence) === 2);
	client.send(selectObjects.write({ ids }));
	expect(await client.next(graphicSelection)).toMatchObject({ info: { uniqueIds: ids } });
});

test('without knowing the objects, the client selects, carries and steps through them', async () => {
	const { client } = await open();
	const selected = async () => idsOf(await client.next(graphicSelection));
	press(client, 1000, 2300);
	expect(await selected()).toEqual([3]);
	press(client, 6000, 2300, 1, VYXModifier.SHIFT);
	expect(await selected()).toEqual([3, 5]);
	// The drag goes on from the press at 6000, 2300 and ends at 6100, 2500. Both shapes move by
	// 100 and 200, so their common corner goes from 900, 2200 to 1000, 2400.
	client.input(mouse, { type: 'move', x: 6100, y: 2300, count: 1, buttons: 1, modifier: 0 });
	client.input(mouse, { type: 'buttonup', x: 6100, y: 2500, count: 1, buttons: 1, modifier: 0 });
	expect(await client.next(graphicSelection)).toMatchObject({ rectangle: [1000, 2400, 6880, 1440] });
	pressKey(client, VYXKey.RIGHT);
	expect(await client.next(graphicSelection)).toMatchObject({ rectangle: [1057, 2400, 6880, 1440] });
	// With Shift a step is 567 instead of 57: 2400 becomes 2967.
	pressKey(client, VYXKey.DOWN | VYXModifier.SHIFT);
	expect(await client.next(graphicSelection)).toMatchObject({ rectangle: [1057, 2967, 6880, 1440] });
	// Steps in a row are undone together.
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect(await client.next(graphicSelection)).toMatchObject({ rectangle: [1000, 2400, 6880, 1440] });
	// Tab goes on from the last of the selected objects, 5, to 6.
	pressKey(client, VYXKey.TAB);
	expect(await selected()).toEqual([6]);
	// The text of the slide and its twenty-four shapes make 25.
	pressKey(client, VYXKey.A | VYXModifier.CTRL);
	expect(await selected()).toHaveLength(25);
	pressKey(client, VYXKey.ESCAPE);
	expect(await selected()).toEqual([]);
	// The title is written in at once, and a press beside everything ends that.
	press(client, 1000, 1400);
	await client.next(invalidateCursor, ({ object }) => object === 2);
	press(client, 15500, 5000);
	expect(await client.next(cursorVisible, (visible) => !visible)).toBe(false);
});

test('a group is taken as a whole, and whoever has entered it takes what is in it', async () => {
	const { client } = await open();
	const selected = async () => idsOf(await client.next(graphicSelection));
	client.send(selectObjects.write({ ids: [3, 4] }));
	await selected();
	client.send(vyx.write({ command: '.vyx:FormatGroup' }));
	const [group] = await selected();
	press(client, 1000, 8900);
	expect(await selected()).toEqual([]);
	press(client, 1000, 2300);
	expect(await selected()).toEqual([group]);
	// Shrinks the group, and what is in it must shrink along. Shape 3 used to reach from 900 to
	// 3060, so a press at 2500 would have hit it. Now shape 4 is found there.
	const transform = [2260, 0, 0, 720, 900, 2200] as const;
	client.input(setObjectTransform, { to: [{ id: group, transform }] });
	expect(await client.next(graphicSelection)).toMatchObject({ rectangle: [900, 2200, 2260, 720] });
	// A double click enters the group and takes the shape under the mouse. After that a single
	// press is enough for its neighbour, and Escape leads back to the group.
	press(client, 1000, 2300, 2);
	expect(await selected()).toEqual([3]);
	press(client, 2500, 2500);
	expect(await selected()).toEqual([4]);
	pressKey(client, VYXKey.ESCAPE);
	expect(await selected()).toEqual([group]);
});

test('formats go to all text of what is selected, as one step, and Undo opens none of it', async () => {
	const { client } = await openDrawn();
	client.send(selectObjects.write({ ids: [3, 4] }));
	client.send(vyx.write({ command: '.vyx:Bold' }));
	const change = await nextDelta(client);
	expect(change.objects.map(({ id }) => id)).toEqual([3, 4]);
	// One match for each shape: a single delta has both, and a single Undo takes both back.
	expect(JSON.stringify(change.objects).match(/latin-700/g)).toHaveLength(2);
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect(JSON.stringify((await nextDelta(client)).objects)).not.toContain('latin-700');
	// Had Undo opened one of the texts, this key would delete in it. Instead both shapes go, so
	// they are still selected as objects.
	pressKey(client, VYXKey.DELETE);
	expect((await nextDelta(client)).removed).toEqual([3, 4]);
	// Once more, it isn't for the text of the slide.
	pressKey(client, VYXKey.DELETE);
	client.input(textInput, { id: '0', text: 'x' });
	expect(JSON.stringify((await nextDelta(client)).objects)).toContain('Fillsx');
});

test('what is typed right after an object was left goes nowhere, until somebody presses the text of the slide', async () => {
	const { client } = await openDrawn();
	client.send(selectObjects.write({ ids: [3] }));
	pressKey(client, VYXKey.ESCAPE);
	client.input(textInput, { id: '0', text: 'lost' });
	pressKey(client, VYXKey.RETURN);
	press(client, 1500, 1000);
	client.input(textInput, { id: '0', text: 'x' });
	// The "x" must stand before "ills", inside the text where the press put the caret, and not
	// behind it.
	await nextDelta(client, (delta) => /"text":"[^"]*x[^"]*ills/.test(JSON.stringify(delta)));
});

test('the right button offers to delete what is selected, which phones have no key for', async () => {
	const { client } = await openDrawn();
	// The value 4 is the right button. Nothing was selected before, so this press also selects
	// shape 3, which the command then deletes.
	client.input(mouse, { type: 'buttondown', x: 1000, y: 2300, count: 1, buttons: 4, modifier: 0 });
	const { menu } = await client.next(contextMenu);
	expect(menu.map(({ command }) => command)).toContain('.vyx:Delete');
	client.send(vyx.write({ command: '.vyx:Delete' }));
	expect((await nextDelta(client)).removed).toEqual([3]);
});

test('a shape becomes a path of straight edges under its old id', async () => {
	const { client } = await openDrawn();
	const sequence = client.input(convertObjects, { ids: [4], to: 'polygon' });
	const { objects, inputSequence } = await nextDelta(client);
	expect([objects.map(({ id }) => id), inputSequence]).toEqual([[4], sequence]);
	// In path data C starts a curve, so a path without one has no curves of that kind left.
	expect(JSON.stringify(objects[0].primitives)).not.toMatch(/"path":"M[^"]*C/);
});

test('screen readers hear what is selected, and what no longer is', async () => {
	const { client } = await open();
	client.send(a11yState.write('true'));
	// Each step starts from the selection that the one before left. The first object is announced
	// as "create", further ones as "add", one of several that goes as "remove", and the last one
	// as "delete", still with its name.
	const steps: [ids: number[], said: [string, string][]][] = [
		[[3], [['create', 'Shape 3']]],
		[[3, 4], [['add', 'Shape 4']]],
		[[4], [['remove', 'Shape 3']]],
		[[], [['delete', 'Shape 4']]],
	];
	for (const [ids, said] of steps) {
		client.send(selectObjects.write({ ids }));
		for (const [action, name] of said) {
			expect(await client.next(a11ySelectionChanged)).toEqual({ cell: 0, action, name });
		}
	}
});

/**
 * Sends the button going down and no release. Tests that drag send the rest themselves.
 */
function press(client: TestClient, x: number, y: number, count = 1, modifier = 0): void {
	client.input(mouse, { type: 'buttondown', x, y, count, buttons: 1, modifier });
}

/**
 * Modifiers are combined into the code with |, unlike those of the mouse, which have a field of
 * their own.
 */
function pressKey(client: TestClient, code: number): void {
	client.input(key, { type: 'input', char: 0, key: code });
}
