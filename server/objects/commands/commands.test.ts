/*
 * Tries the commands for selected objects from end to end: a client sends them over the protocol
 * to a running server, and the slide is read back as vector entries. A new server, a loaded deck
 * and three boxes are there before each test, kept in shared variables that the helpers read. The
 * tests name boxes by their place in that list, so selecting, running and checking go by small
 * numbers and not by ids. Replies are waited for after each command, since what is read next
 * depends on its effect.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { commandValues, stateChanged, vyxCommandResult } from '../../../src/protocol/commands';
import {
	getTextSelection,
	key,
	pasteHeader,
	textInput,
	textSelectionContent,
	vyx,
} from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { VYXModifier } from '../../../src/protocol/modifiers';
import {
	graphicSelection,
	type SelectionReport,
	selectObjects,
} from '../../../src/protocol/objects/selection';
import { load, status } from '../../../src/protocol/session';
import {
	type VectorEntry,
	type VectorPrimitives,
	vectorPrimitivesRequest,
} from '../../../src/protocol/vectors/pages';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';

let server: TestServer;
let client: TestClient;
/**
 * The slide that was selected when the deck had been loaded. Pages are asked for by it.
 */
let part: string;
/** Three boxes of different sizes, from back to front. */
let ids: number[];

beforeEach(async () => {
	server = await TestServer.start();
	client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/deck.slides' }));
	part = String((await client.next(status)).selectedpart);
	for (const [X, Y, Width, Height] of [
		[1000, 1000, 1000, 500],
		[2500, 3000, 2000, 1000],
		[6000, 2000, 1000, 2000],
	]) {
		await run('BasicShapes.rectangle', { X, Y, Width, Height });
	}
	// The slide has two entries of its own before anything is added, so the boxes start at the
	// third.
	ids = (await page()).slice(2).map(({ id }) => id);
});

afterEach(() => server.end());

/**
 * Sends a command and waits for the result that bears its name, so whatever is asked afterwards
 * comes after it. Numbers go as `long`, strings as `string`.
 */
async function run(name: string, values: Record<string, number | string> = {}): Promise<boolean> {
	const entries = Object.entries(values).map(([key, value]) => [
		key,
		{ type: typeof value === 'string' ? 'string' : 'long', value },
	]);
	client.send(vyx.write({ command: `.vyx:${name}`, arguments: Object.fromEntries(entries) }));
	const { success } = await client.next(
		vyxCommandResult,
		({ commandName }) => commandName === `.vyx:${name}`,
	);
	// A result that says nothing of success counts as a failure.
	return success === true;
}

async function page(): Promise<readonly VectorEntry[]> {
	// Other values come back in the same kind of message, so the answer is picked out by its type.
	client.send(vectorPrimitivesRequest({ partId: part, mode: 0 }));
	const isPage = ({ commandValues: page }: { commandValues: unknown }) =>
		(page as VectorPrimitives).type === 'vectorprimitives';
	return ((await client.next(commandValues, isPage)).commandValues as VectorPrimitives).objects;
}

async function select(...places: number[]): Promise<void> {
	const asked = places.map((place) => ids[place]);
	client.send(selectObjects.write({ ids: asked }));
	// The report has to name the same ids in the order asked for. Without this wait, a later
	// `selected()` could take this report for its own.
	await client.next(graphicSelection, (report) => idsOf(report).join() === asked.join());
}

/**
 * A report without `info` means that nothing is selected, and gives an empty list.
 */
const idsOf = (report: SelectionReport) => ('info' in report && report.info?.uniqueIds) || [];
const selected = async () => idsOf(await client.next(graphicSelection));

/** Where the boxes lie, by their ids. */
async function boxes(): Promise<(readonly number[])[]> {
	const entries = await page();
	// In the order in which the boxes were made, whatever lies in front now. A box that has gone
	// would make this throw.
	return ids.map((id) => entries.find((entry) => entry.id === id)!.transform!);
}

/**
 * From back to front, as places in `ids`: [1, 2, 0] says that the first box is now the foremost.
 * Other entries are left out.
 */
const order = async () => (await page()).flatMap(({ id }) => (ids.includes(id) ? ids.indexOf(id) : []));

test('objects change places with those before and behind them, and undo brings them back', async () => {
	// Several objects keep their order among themselves: moving 0 and 1 forward passes 2 and gives
	// [2, 0, 1]. Reversing 0 and 2 swaps those two and leaves 1 between them.
	const cases: [command: string, selected: number[], order: number[]][] = [
		['BringToFront', [0], [1, 2, 0]],
		['SendToBack', [1, 2], [1, 2, 0]],
		['Forward', [0, 1], [2, 0, 1]],
		['ObjectBackOne', [2], [0, 2, 1]],
		['ReverseOrder', [0, 2], [2, 1, 0]],
		['BringToFront', [2], [0, 1, 2]],
	];
	for (const [command, places, expected] of cases) {
		await select(...places);
		await run(command);
		expect(await order(), command).toEqual(expected);
		// The last case brings the foremost box to the front, which changes nothing, so there is
		// no step of its own to undo.
		if (expected.join() !== '0,1,2') await run('Undo');
		expect(await order(), `${command}, undone`).toEqual([0, 1, 2]);
	}
});

test('objects are aligned with each other, or one with its slide, and distributed', async () => {
	// A transform is [a, b, c, d, x, y]: the place is in its last two numbers.
	const lefts = async () => (await boxes()).map(([, , , , x]) => x);
	const tops = async () => (await boxes()).map((transform) => transform[5]);
	// One object goes by the slide, several by the box around them. Boxes 0 and 2 reach from 1000
	// to 7000, so their centre is 4000 and both start at 3500. For equal gaps, 6000 less the
	// widths of 4000 leaves two gaps of 1000, which puts box 1 at 3000. By vertical centres, box 2
	// is the middle one: between 1250 and 3500 lies 2375, so its top is 1375.
	const cases: [command: string, selected: number[], places: () => Promise<number[]>, expected: number[]][] =
		[
			['ObjectAlignLeft', [0, 1], lefts, [1000, 1000, 6000]],
			['ObjectAlignRight', [0], lefts, [14840, 2500, 6000]],
			['AlignCenter', [0, 2], lefts, [3500, 2500, 3500]],
			['AlignDown', [0, 1, 2], tops, [3500, 3000, 2000]],
			['AlignMiddle', [1], tops, [1000, 3955, 2000]],
			['DistributeHorzLeft', [0, 1, 2], lefts, [1000, 3500, 6000]],
			['DistributeHorzDistance', [2, 1, 0], lefts, [1000, 3000, 6000]],
			['DistributeVertCenter', [0, 1, 2], tops, [1000, 3000, 1375]],
		];
	for (const [command, places, read, expected] of cases) {
		await select(...places);
		expect(await run(command), command).toBe(true);
		expect(await read(), command).toEqual(expected);
		await run('Undo');
	}
	// With two there is nothing between the outer ones to distribute.
	await select(0, 1);
	expect(await run('DistributeHorzLeft')).toBe(false);
});

test('a group is selected, moved and taken apart again, and keeps its place among the others', async () => {
	await select(0, 1);
	// The shortcut for grouping, which takes the path of pressed keys and not that of commands.
	client.input(key, { type: 'input', char: 0, key: VYXKey.G | VYXModifier.CTRL | VYXModifier.SHIFT });
	const [group] = await selected();
	expect((await page()).filter(({ parent }) => parent === group).map(({ id }) => id)).toEqual(
		ids.slice(0, 2),
	);
	// The group started at 1000, 1000, so both members move by 1000 to the right. The third box
	// isn't in it and stays.
	await run('TransformDialog', { TransformPosX: 2000, TransformPosY: 1000 });
	expect((await boxes()).map((transform) => transform.slice(4))).toEqual([
		[2000, 1000],
		[3500, 3000],
		[6000, 2000],
	]);
	await run('FormatUngroup');
	expect(await order()).toEqual([0, 1, 2]);
	expect((await page()).some(({ id }) => id === group)).toBe(false);
	// Ungrouping is one step: a single undo brings back the group with both members in it.
	await run('Undo');
	expect((await page()).filter(({ parent }) => parent === group)).toHaveLength(2);
});

test('whoever undoes a group has selected what was in it, and letters go to none of that', async () => {
	await select(0, 1);
	await run('FormatGroup');
	const [group] = await selected();
	await run('Undo');
	expect(await selected()).toEqual(ids.slice(0, 2));
	// Typing with several objects selected must not write into one of them, nor into the slide's
	// own text.
	client.input(textInput, { id: '0', text: 'Lost' });
	expect(JSON.stringify(await page())).not.toContain('Lost');
	await run('Redo');
	expect(await selected()).toEqual([group]);
	await run('Undo');
	await selected();
	await run('Delete');
	expect(await order()).toEqual([2]);
	await run('Undo');
	expect(await order()).toEqual([0, 1, 2]);
	// What had gone isn't selected: this is for the slide's text.
	client.input(textInput, { id: '0', text: 'Found' });
	const written = (await page()).find(({ kind }) => kind === 'texteditoverlay');
	// The second entry of the page is the slide's own text, where letters go when no object is
	// selected.
	expect(written?.parent).toBe((await page())[1].id);
	expect(JSON.stringify(written)).toContain('Found');
});

test('a turned group is sized along its own sides, and nothing in it gets slanted', async () => {
	await select(0, 1);
	await run('FormatGroup');
	// Angles are hundredths of a degree, and are set, not added: 2000 and then 3000 end at 30
	// degrees.
	await run('TransformDialog', { TransformAngle: 2000 });
	await run('TransformDialog', { TransformAngle: 3000 });
	// The middle of its right side, by a thousand twips.
	await run('MoveShapeHandle', { HandleNum: 4, NewPosX: 5131, NewPosY: 1125 });
	for (const [a, b, c, d] of (await boxes()).slice(0, 2)) {
		// The y axis points down, so a turn to the left has a negative angle in the transform.
		expect((-Math.atan2(b, a) * 180) / Math.PI).toBeCloseTo(30, 1);
		// The cosine between the two sides, which is 0 as long as they are at right angles.
		expect((a * c + b * d) / (Math.hypot(a, b) * Math.hypot(c, d))).toBeCloseTo(0, 3);
	}
	const [[a, b]] = await boxes();
	// The group went from 3500 to 4500 in width, and its members grow by the same factor, to about
	// 1286.
	expect(Math.hypot(a, b)).toBeCloseTo((1000 * 4500) / 3500, -1);
});

test('a turned object has sides of its own, and goes by its handles as people see them', async () => {
	// Width and height along the object's own sides, and its angle in degrees, all rounded.
	const look = async () => {
		const [a, b, c, d] = (await boxes())[0];
		const angle = Math.round((-Math.atan2(b, a) * 180) / Math.PI);
		return [Math.round(Math.hypot(a, b)), Math.round(Math.hypot(c, d)), angle];
	};
	await select(0);
	await run('TransformDialog', { TransformAngle: 3000 });
	expect(await look()).toEqual([1000, 500, 30]);
	await run('TransformDialog', { TransformWidth: 2000 });
	expect(await look()).toEqual([2000, 500, 30]);
	await run('TransformDialog', { TransformAngle: 0 });
	await run('FlipVertical');
	// Upside down, the transform starts at the lower edge, so 200 below `y` makes the height of
	// 500 into 700.
	const [, , , , x, y] = (await boxes())[0];
	// The lower right handle, also where the object itself is upside down.
	await run('MoveShapeHandle', { HandleNum: 7, NewPosX: x + 2500, NewPosY: y + 200 });
	expect((await look()).slice(0, 2)).toEqual([2500, 700]);
	// There is no such handle. The refusal leaves no step behind, so the undo after it takes back
	// the sizing.
	expect(await run('MoveShapeHandle', { HandleNum: 70, NewPosX: 0, NewPosY: 0 })).toBe(false);
	await run('Undo');
	expect((await look()).slice(0, 2)).toEqual([2000, 500]);
});

test('looks go to all in a group, and clients hear of them', async () => {
	await select(0, 1);
	await run('FormatGroup');
	await run('FillColor', { 'FillColor.Color': 0xcc0000 });
	const isFill = ({ commandName }: { commandName: string }) => commandName === '.vyx:FillColor';
	expect((await client.next(stateChanged, isFill)).state).toBe(String(0xcc0000));
	await run('LineWidth', { LineWidth: 106 });
	const colours = (await page()).slice(2).map(({ primitives }) => JSON.stringify(primitives));
	// Both members have the new looks, while the third box keeps its own.
	expect(colours.filter((drawn) => drawn.includes('#cc0000'))).toHaveLength(2);
	expect(colours.filter((drawn) => drawn.includes('"width":60'))).toHaveLength(2);
});

test('copies go by the clipboard of the browser, also to other slides, with all that is in them', async () => {
	await select(0, 1);
	await run('FormatGroup');
	client.send(getTextSelection.write({ mimetype: 'text/html,text/plain;charset=utf-8' }));
	const { 'text/html': html } = await client.next(textSelectionContent);
	expect(html).toMatch(/^<div data-objects="/);
	const paste = pasteHeader.write({ mimetype: 'text/html' });
	// Browsers may put a `meta` tag before what they hand over, and the objects have to be found
	// behind it.
	client.send(Buffer.from(`${paste}\n<meta charset="utf-8">${html}`));
	const [copy] = await selected();
	const members = (await page()).filter(({ parent }) => parent === copy);
	// Beside what is there already.
	expect(members.map(({ transform }) => transform!.slice(4))).toEqual([
		[1400, 1400],
		[2900, 3400],
	]);
	// Here nothing has been copied yet.
	await run('Paste', { 'text/html': html });
	// Two entries of the slide, three boxes and a group made six. Each paste adds a group with its
	// two members.
	expect(await page()).toHaveLength(12);
	await run('Cut');
	expect(await page()).toHaveLength(9);
	// What was cut on the server goes before the text that comes with the command.
	await run('Paste', { 'text/html': 'before' });
	expect(await page()).toHaveLength(12);
	await run('SelectAll');
	// The six members of the three groups aren't selected by themselves, as they go with their
	// groups.
	expect(await selected()).toHaveLength(5);
});

test('what lies too far away to be moved is copied all the same', async () => {
	await run('BasicShapes.rectangle', { X: 1e30, Y: 1e30, Width: 1000, Height: 1000 });
	// A new shape is selected at once, so it needs no selecting here.
	expect(await run('CopyObjects')).toBe(true);
	expect(await page()).toHaveLength(7);
});

test('shapes are made into one, in the place of the one behind the others, and the text of the slide stays', async () => {
	// It covers the right half of box 1: that one reaches from 2500 to 4500, this one from 3500 to
	// 5500.
	await run('BasicShapes.rectangle', { X: 3500, Y: 3000, Width: 2000, Height: 1000 });
	const [, ownText, ...shapes] = await page();
	// Place 3 is the new box, and place 4 the slide's own text.
	ids = [...shapes, ownText].map(({ id }) => id);
	for (const [command, width, left] of [
		['Merge', 3000, 2500],
		['Combine', 3000, 2500],
		['Substract', 1000, 2500],
		['Intersect', 1000, 3500],
	] as const) {
		// The one in front is named first, to show that the order on the page decides which one
		// stays, not that of the selection.
		await select(3, 1);
		expect(await run(command)).toBe(true);
		const entries = await page();
		expect(entries.find(({ id }) => id === ids[1])?.transform, command).toEqual([
			width,
			0,
			0,
			1000,
			left,
			3000,
		]);
		expect(entries.some(({ id }) => id === ids[3])).toBe(false);
		await run('Undo');
	}
	for (const places of [
		[0, 1],
		[1, 4],
	]) {
		await select(...places);
		// Boxes 0 and 1 have nothing in common, and the slide's text can't be combined. Both must
		// leave the page as it was.
		expect(await run('Intersect')).toBe(false);
	}
	expect(await page()).toHaveLength(6);
});
