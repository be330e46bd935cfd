/** Modes on a slide that is drawn from its objects, with a scripted server. */

import { beforeEach, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { addMessages, rowOf } from '../../app/connection/messageTable';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Point } from '../../geometry/Point';
import { Range2D } from '../../geometry/Range2D';
import { documentMessages } from '../../layer/tile/messages';
import { SlidraTileLayer } from '../../layer/tile/slides/SlidraTileLayer';
import { VYXModifier } from '../../protocol/modifiers';
import { type DocumentStatus, status as statusForm } from '../../protocol/session';
import { ObjectKind, type VectorEntry } from '../../protocol/vectors/pages';

// As on the page, where the document view is there first.
Object.assign(window, { vexa: {} });
// Static imports run before any statement of a module, so the ones that need `window.vexa` and a
// map at load time are awaited below instead. Moving them up to the static imports would load them
// before either is there.
createTestMap();
await import('../../canvas/sections/vector/slides');
const { startObjects } = await import('../feature');
const { Interaction } = await import('../Interaction');
const { selection } = await import('../selection');
const { currentPart, objectOf } = await import('../objects/page');
const { ClassicCreateContext } = await import('./ClassicCreateContext');
const { ClassicFormControlCreateContext } = await import('./ClassicFormControlCreateContext');
const { ClassicLineCreateContext } = await import('./ClassicLineCreateContext');
const { ClassicShapeCreateContext } = await import('./ClassicShapeCreateContext');
const { ClassicTextCreateContext } = await import('./ClassicTextCreateContext');
const { ReservedObjectIds } = await import('./ReservedObjectIds');
const { ShapeLookStore } = await import('./ShapeLookStore');
addMessages(documentMessages);

const { SHIFT, ALT } = VYXModifier;
const RECTANGLE = 'BasicShapes.rectangle';
/**
 * An empty range of ids. It leaves nothing in reserve during the setup, and as the active range it
 * makes a test run without any id.
 */
const none = { first: 0, count: 0 };
let opened: TestMap;

// The classes are loaded once and keep their static fields from one test to the next, so what they
// remember is put back by hand here. A static field that a test changes and that isn't listed has
// to be restored by that test.
beforeEach(() => {
	vi.restoreAllMocks();
	// Tests that fake the clock don't turn it back themselves.
	vi.useRealTimers();
	localStorage.removeItem(ShapeLookStore.storageName);
	opened = createTestMap();
	vi.spyOn(window, 'startsDrawnFromVectors').mockReturnValue(true);
	resizeDocumentArea(1000, 600);
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(opened.map.uiManager, { initializeSpecializedUI() {} });
	Object.assign(opened.map, { userList: { followUser() {}, hideUserList: () => true } });
	opened.map.initTextInput('presentation');
	const layer = new SlidraTileLayer({ docType: 'presentation', viewId: 1 });
	opened.map._docLayer = layer;
	opened.map.addLayer(layer);
	opened.map._docLoaded = true;
	const deck: DocumentStatus = {
		...{ type: 'presentation', width: 15840, height: 8910, viewid: 1 },
		...{ partscount: 1, selectedpart: 'a', parts: [{ part: 'a', visible: 1 }] },
	};
	layer._onStatusMsg(deck, statusForm.write(deck));
	// The first object made in a test gets id 100, the next 101, and so on. The numbers expected
	// throughout the tests count on this start.
	Object.assign(ReservedObjectIds, { active: { first: 100, count: 50 }, reserve: none, asked: 0 });
	Object.assign(ReservedObjectIds, { following: false });
	Object.assign(ClassicShapeCreateContext, { followingTheGhosts: false, styleKey: '', madeHere: null });
	ClassicShapeCreateContext.forgetTheLooks();
	startObjects();
	vi.spyOn(opened.map, 'isEditMode').mockReturnValue(true);
	const page = { type: 'vectorprimitives', partId: 'a', mode: 0, epoch: 1, version: 5, objects: [] };
	// The page starts empty, at epoch 1 and version 5. Deltas in the tests therefore say `since:
	// 5` and `version: 6`.
	tell({ ...page, slideWidth: 15840, slideHeight: 8910 });
	selection.selectedObjectIDs = [];
	// Emptied last, so that what the setup itself sends isn't counted by `asked` or found by
	// `sentCommand`.
	opened.sent.length = 0;
});

/**
 * Takes the way of a real message: the table finds the row for the line, and its handler gets the
 * layer. A line that no row takes throws here.
 */
function tell(page: object): void {
	const line = `commandvalues: inputSequence=0 ${JSON.stringify(page)}`;
	rowOf(line)!.handle(opened.map._docLayer, line);
}
const answer = (commandName: string, commandValues: unknown) =>
	opened.map.fire('commandvalues', { commandName, commandValues });

/** A square of 1000 twips, with an empty text in its middle. */
const run = {
	...{ type: 'textSimplePortion', text: '', paragraph: 0, fontSize: 300, familyname: 'serif' },
	...{ matrix: [300, 0, 0, 300, 500, 550], lineAscent: 250, lineHeight: 350, textAreaWidth: 800 },
	...{ lineWidth: 800, align: 'center' },
};
/**
 * `more` is spread last and so replaces what is above it: a text box passes its own height of 400,
 * and a connector its own `objects`.
 */
const ghostOf = (shape: string, more: object = {}) => ({
	...{ shape, styleKey: 'k1', x: 0, y: 0, width: 1000, height: 1000 },
	objects: [
		{
			...{ id: 0, transform: [1000, 0, 0, 1000, 0, 0] },
			primitives: [{ type: 'polyPolygonColor', path: 'M0 0H1000V1000H0Z', color: '#729FCF' }],
		},
		{ id: -3, kind: 'texteditoverlay', x: 0, y: 0, width: 1000, height: 1000, primitives: [run] },
	],
	...more,
});
/**
 * Reads the first command in the list, not the latest, so a test that sends several empties
 * `opened.sent` in between. Each argument is reduced to its value: `vyx .vyx:Text
 * {"X":{"type":"long","value":2000}}` gives `{ command: 'Text', X: 2000 }`. Without any command,
 * the result only has an undefined `command`.
 */
const sentCommand = () => {
	const line = opened.sent.map(String).find((text) => text.startsWith('vyx '));
	const [, command, values] = /^vyx \.vyx:(\S+) (.*)$/s.exec(line ?? '') ?? [];
	const args: Record<string, { value: unknown }> = JSON.parse(values ?? '{}');
	return { command, ...Object.fromEntries(Object.entries(args).map(([name, { value }]) => [name, value])) };
};
/**
 * Counts by substring. The blank in 'vyx ' matters: it matches a command that was sent, but not a
 * `.vyx:` name inside another request.
 */
const asked = (what: string) => opened.sent.filter((line) => String(line).includes(what)).length;

/**
 * The mode is fetched once, before the press, since the release may end it. With `from` equal to
 * `to` this is a click, though the mode is still told of a move.
 */
function drag(from: [number, number], to: [number, number], modifier = 0): void {
	const mode = Interaction.modeOn() as InstanceType<typeof ClassicShapeCreateContext>;
	mode.mouseDown(new Point(...from), modifier);
	mode.mouseAt(new Point(...to), modifier, true);
	mode.mouseUp(new Point(...to), modifier, true);
}
/**
 * Gives back object 100, whatever id the new shape has got. A second call in the same test makes
 * 101 and returns the first shape again, unless the ids were set back.
 */
function makeShape(): VectorEntry {
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	answer('.vyx:ShapeGhost', ghostOf(RECTANGLE));
	drag([2000, 2000], [5000, 4000]);
	return objectOf(100)!;
}

test('a command begins a mode, whose shape is on the page and selected as soon as it was drawn', () => {
	// What follows isn't for the notes that were written before.
	const release = vi.fn();
	Object.assign(opened.map, { editedText: { release, focus: () => false } });
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	expect(release).toHaveBeenCalled();
	// Beginning the mode sends nothing to the server; the command only goes out when the drag
	// ends.
	expect([asked('vyx '), Interaction.modeOn()]).toEqual([0, expect.any(ClassicShapeCreateContext)]);
	answer('.vyx:ShapeGhost', ghostOf(RECTANGLE));
	drag([2000, 2000], [5000, 4000]);
	const box = { X: 2000, Y: 2000, Width: 3000, Height: 2000 };
	expect(sentCommand()).toEqual({ command: RECTANGLE, ...box, ObjectId: 100 });
	expect(Interaction.modeOn()).toBeUndefined();
	expect(selection.selectedObjectIDs).toEqual([100]);
	// The transform maps a unit square to the dragged box: 3000 by 2000, starting at 2000, 2000.
	expect(objectOf(100)).toMatchObject({ x: 2000, width: 3000, transform: [3000, 0, 0, 2000, 2000, 2000] });

	// What the server tells of it takes its place.
	const made = { id: 100, x: 2000, y: 2000, width: 3000, height: 2000, primitives: [] };
	const delta = { type: 'vectorprimitivesdelta', partId: 'a', mode: 0, epoch: 1, since: 5, version: 6 };
	tell({ ...delta, objects: [made], removed: [], order: [100] });
	// The whole entry is replaced, not merged: the transform of the local one is gone, as
	// `toEqual` would show it.
	expect(objectOf(100)).toEqual(made);

	// With arguments, it is the server's, and so it is for who may only read.
	opened.sent.length = 0;
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`, { X: { type: 'long', value: 1 } });
	expect([asked('vyx '), Interaction.modeOn()]).toEqual([1, undefined]);
	vi.mocked(opened.map.isEditMode).mockReturnValue(false);
	expect(ClassicCreateContext.canCreate(RECTANGLE)).toBe(false);
});

test('without an id or a look, the shape waits for the server, and shows until then', () => {
	vi.useFakeTimers();
	ReservedObjectIds.active = none;
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	drag([2000, 2000], [5000, 4000]);
	expect(sentCommand()).not.toHaveProperty('ObjectId');
	// Without an id nothing can be put on the page, so its order stays empty, and the dragged box
	// is kept in `waiting`: 5000 - 2000 = 3000 wide.
	expect([currentPart()!.order, ClassicCreateContext.waiting?.box.width]).toEqual([[], 3000]);
	vi.advanceTimersByTime(ClassicCreateContext.longestWait);
	expect(ClassicCreateContext.waiting).toBeNull();

	ReservedObjectIds.active = { first: 300, count: 50 };
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	drag([2000, 2000], [5000, 4000]);
	// No look was answered in this test either, yet an id is enough for the object to be on the
	// page at once, with nothing left waiting.
	expect([objectOf(300)?.width, ClassicCreateContext.waiting]).toEqual([3000, null]);
	// The server has never told of it.
	vi.advanceTimersByTime(30_000);
	// An object that the server doesn't confirm is provisional: after 30 seconds it leaves the
	// page and the selection with it.
	expect([objectOf(300), selection.selectedObjectIDs]).toEqual([undefined, []]);
});

test('a drag that is too short makes nothing, and neither does one that is called off', () => {
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	const pixel = ClassicCreateContext.twips(1);
	// The drag is 40 pixels wide but only 2 high, so one short side is enough to make nothing. The
	// mode stays on, and the next press can try again.
	drag([2000, 2000], [2000 + 40 * pixel, 2000 + 2 * pixel]);
	expect([asked('vyx '), Interaction.modeOn()]).toEqual([0, expect.anything()]);
	const mode = Interaction.modeOn() as InstanceType<typeof ClassicShapeCreateContext>;
	mode.mouseDown(new Point(2000, 2000), 0);
	// The button is still down here. The key counts as handled, and the mode ends without a
	// command.
	expect(mode.keyEvent(new KeyboardEvent('keydown', { key: 'Escape' }), 0)).toBe(true);
	expect([asked('vyx '), Interaction.modeOn()]).toEqual([0, undefined]);
});

test('modifier keys hold a drag to its shape or direction', () => {
	const boxOf = (Mode: typeof ClassicShapeCreateContext | typeof ClassicLineCreateContext, shape: string) => {
		const mode = new Mode(shape);
		return (modifier: number, to: [number, number] = [1400, 1100]) =>
			mode
				.dragTo(new Point(1000, 1000), new Point(...to), modifier)
				.toArray()
				.map(Math.round);
	};
	// The drag goes 400 across and 100 down from 1000, 1000. Shift takes the longer side for both,
	// which ends at 1400, 1400. Alt makes the start the middle, so the box also reaches 400 to the
	// left and 100 up: 600, 900.
	const rectangle = boxOf(ClassicShapeCreateContext, RECTANGLE);
	expect([0, SHIFT, ALT].map((modifier) => rectangle(modifier))).toEqual([
		[1000, 1000, 1400, 1100],
		[1000, 1000, 1400, 1400],
		[600, 900, 1400, 1100],
	]);
	// Shift keeps the direction of each side: 400 to the left and 100 down becomes 400 to the left
	// and 400 down. The box is given from its smallest corner, hence 600 first.
	expect(rectangle(SHIFT, [600, 1100])).toEqual([600, 1000, 1000, 1400]);
	// Shift means the opposite for these two: `Line` is free until it is held, and `Line_Diagonal`
	// is held to a direction until Shift frees it. The drag is about 14° off the horizontal, so
	// the held line ends at the height of its start.
	const [line, diagonal] = ['Line', 'Line_Diagonal'].map((name) => boxOf(ClassicLineCreateContext, name));
	expect([line(0), line(SHIFT), diagonal(0), diagonal(SHIFT)]).toEqual([
		[1000, 1000, 1400, 1100],
		[1000, 1000, 1400, 1000],
		[1000, 1000, 1400, 1000],
		[1000, 1000, 1400, 1100],
	]);
	expect(line(ALT, [1400, 1000])).toEqual([600, 1000, 1400, 1000]);
});

test('lines tell their length and angle, and go from end to end', () => {
	const line = new ClassicLineCreateContext('LineArrowEnd');
	const reading = (x: number, y: number) => {
		// The reading comes from the ends that `dragTo` remembers, so this call has to go first;
		// the size passed to `readingOf` is zero and plays no part.
		line.dragTo(new Point(0, 0), new Point(x, y), 0);
		return line.readingOf({ width: 0, height: 0 });
	};
	// An inch is 1440 twips, and 1440 both ways gives √2, or 1.41 inches. On the page y grows
	// downwards while angles are counted upwards, so -1440 reads as 90° and +1440 as 270°.
	expect([reading(1440, -1440), reading(0, -1440), reading(-1440, 0), reading(0, 1440)]).toEqual([
		'1.41", 45.0°',
		'1", 90.0°',
		'1", 180.0°',
		'1", 270.0°',
	]);
	opened.map.sendVyxCommand('.vyx:LineArrowEnd');
	// Drawn from right to left on purpose: a box would lose which end is the start, and the arrow
	// would be at the wrong one.
	drag([5000, 2000], [2000, 2000]);
	const ends = { StartX: 5000, StartY: 2000, EndX: 2000, EndY: 2000 };
	expect(sentCommand()).toEqual({ command: 'LineArrowEnd', ...ends, ObjectId: 100 });
	expect(selection.selectedObjectIDs).toEqual([100]);
});

test('what the server refuses to make leaves the page, with what was written in it', () => {
	// Results name the command but no id, so they are matched with the sent ids in their order.
	// Ids left by tests that never had a result would take the ones meant for these shapes.
	ClassicCreateContext.sentIds = [];
	const [first] = [makeShape(), makeShape()];
	opened.map._textInput._sendText('a');
	const tell = (success: boolean) =>
		opened.map.fire('commandresult', { commandName: `.vyx:${RECTANGLE}`, success });
	tell(true);
	// Two shapes and the text that was begun in the second one. The first result belongs to the
	// first shape and takes nothing away.
	expect(currentPart()!.order).toHaveLength(3);
	tell(false);
	// The second result removes shape 101 together with its text, and the selection that was on
	// it.
	expect([currentPart()!.order, selection.selectedObjectIDs]).toEqual([[first.id], []]);
});

test('a text box is as wide as its drag, or grows from a click, and is written in at once', () => {
	const look = ghostOf('Text', { height: 400, grows: ghostOf('Text', { width: 600, height: 400 }) });
	opened.map.sendVyxCommand('.vyx:Text');
	answer('.vyx:ShapeGhost', look);
	// Only the width counts for a text box. The drag is 10 twips high, yet the box gets the 400 of
	// its look.
	drag([2000, 2000], [5000, 2010]);
	expect(sentCommand()).toEqual({
		...{ command: 'Text', X: 2000, Y: 2000, Width: 3000, Height: 400 },
		...{ Grow: false, ObjectId: 100 },
	});
	opened.map._textInput._sendText('a');
	// As the socket does.
	RenderManager.inputSent(opened.sent.at(-1)!);
	const texts = () => [...currentPart()!.objects.values()].filter(({ kind }) => kind === 'texteditoverlay');
	expect(texts()).toMatchObject([{ parent: 100, viewId: 1 }]);
	expect(JSON.stringify(texts())).toContain('"text":"a"');
	expect(selection.textIsBeingEdited()).toBe(true);

	opened.sent.length = 0;
	opened.map.sendVyxCommand('.vyx:Text');
	// Straight down is no width at all, so this counts as a click. The box begins where the button
	// comes up, at 5000, and has the 600 of the `grows` look.
	drag([9000, 2000], [9000, 5000]);
	expect(sentCommand()).toMatchObject({ X: 9000, Y: 5000, Grow: true, ObjectId: 101 });
	expect(objectOf(101)).toMatchObject({ x: 9000, y: 5000, width: 600 });

	// A click on a shape is for its text.
	const { x, y } = makeShapeWithId(102);
	opened.sent.length = 0;
	opened.map.sendVyxCommand('.vyx:Text');
	drag([x! + 100, y! + 100], [x! + 100, y! + 100]);
	// No object is made; the press and the release are sent on as two mouse messages, and the mode
	// ends.
	expect([asked('vyx '), asked('mouse type=button'), Interaction.modeOn()]).toEqual([0, 2, undefined]);

	// A picture has none: the text box lies over it.
	currentPart()!.objects.set(102, { ...objectOf(102)!, objectKind: ObjectKind.picture });
	opened.map.sendVyxCommand('.vyx:Text');
	drag([x! + 100, y! + 100], [x! + 100, y! + 100]);
	expect(sentCommand()).toMatchObject({ command: 'Text', Grow: true });
});

/**
 * `id` doesn't choose the id, it only reads the object back: it has to be the next one of the
 * reserved range, or the result is undefined.
 */
function makeShapeWithId(id: number): VectorEntry {
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	answer('.vyx:ShapeGhost', ghostOf(RECTANGLE));
	drag([2000, 5000], [5000, 7000]);
	return objectOf(id)!;
}

test('letters go into the shape that was just made, wherever it has been moved to', () => {
	const [a, e] = [1.5, 300];
	const changed = (transform: number[]) => {
		const entry = makeShape();
		currentPart()!.objects.set(100, { ...entry, transform } as VectorEntry);
		// The first letter opens the text and the call says so. The second finds it open already
		// and returns false.
		const begins = ClassicShapeCreateContext.beginTheEditByTyping('a');
		const again = ClassicShapeCreateContext.beginTheEditByTyping('b');
		const text = [...currentPart()!.objects.values()].find(({ kind }) => kind === 'texteditoverlay');
		currentPart()!.objects.clear();
		// `makeShape` and the line that changes the transform both rely on id 100, so the next
		// round has to start from it again.
		ReservedObjectIds.active = { first: 100, count: 50 };
		return [begins, again, JSON.stringify(text)];
	};
	// Its lines have got as much longer as the shape has.
	const [begins, again, text] = changed([3000 * a, 0, 0, 2000, 2000 + e, 2000]);
	expect([begins, again]).toEqual([true, false]);
	expect(text).toContain(`"textAreaWidth":${800 * 3 * a}`);
	// This matrix is a quarter turn. Local text isn't begun in a turned shape.
	expect(changed([0, 2000, -3000, 0, 2000, 2000])[0]).toBe(false);
});

test('looks are asked for once, and hold as long as the style of new shapes', () => {
	vi.useFakeTimers();
	for (let i = 0; i < 2; i++) ClassicShapeCreateContext.lookAhead(RECTANGLE);
	ClassicShapeCreateContext.lookAhead('Text');
	ClassicShapeCreateContext.lookAhead('.rectangle');
	// Four calls while nothing has been answered lead to a single request for a look and a single
	// one for the style key.
	expect([asked('ShapeGhost'), asked('ShapeStyleKey')]).toEqual([1, 1]);
	makeShape();
	vi.advanceTimersByTime(1000);
	opened.map.fire('commandstatechanged', { commandName: '.vyx:ShapeStyleKey', state: 'k2' } as never);
	// Looks belong to one style, so another key empties the library at once. When the answer below
	// says k1 again, the look returns without a new request.
	expect(ClassicShapeCreateContext.library.size).toBe(0);
	answer('.vyx:ShapeStyleKey', { styleKey: 'k1' });
	// From the store.
	expect([...ClassicShapeCreateContext.library.keys()]).toEqual([RECTANGLE]);
	// Turning this off clears the memory as well as the store. It is static and not part of the
	// setup, so it is turned on again at the end.
	ClassicShapeCreateContext.keepTheLooks(false);
	expect([ClassicShapeCreateContext.library.size, ShapeLookStore.read()]).toEqual([0, []]);
	ClassicShapeCreateContext.keepTheLooks(true);
});

test('the store keeps the latest four styles, and passes over what is broken', () => {
	vi.useFakeTimers();
	const look = { box: new Range2D(0, 0, 9, 9), primitives: [], asWideAsHigh: true, entry: {} };
	// Something is stored already, under `k0`. With the five saves below that makes six keys, of
	// which the four latest remain, newest first.
	localStorage.setItem(ShapeLookStore.storageName, '{"format":2,"keys":[{"key":"k0","looks":{}}]}');
	for (const key of ['k1', 'k2', 'k3', 'k4', 'k5']) {
		ShapeLookStore.save(key, new Map([[RECTANGLE, { ...look, grows: look }]]));
		vi.advanceTimersByTime(1000);
	}
	expect(ShapeLookStore.read().map(({ key }) => key)).toEqual(['k5', 'k4', 'k3', 'k2']);
	expect(ShapeLookStore.load('k5').get(RECTANGLE)).toEqual({ ...look, grows: look });
	const stored = JSON.parse(localStorage.getItem(ShapeLookStore.storageName)!);
	stored.keys[0].looks.other = {
		...structuredClone(stored.keys[0].looks[RECTANGLE]),
		grows: { box: [1, 2, 3] },
	};
	stored.keys[0].looks[RECTANGLE].box.pop();
	localStorage.setItem(ShapeLookStore.storageName, JSON.stringify(stored));
	// A `box` needs four numbers. In `other` only the one of `grows` is short, so just that part
	// is dropped; the rectangle's own is short, so the whole look is passed over.
	expect([...ShapeLookStore.load('k5')]).toEqual([['other', look]]);
	localStorage.setItem(ShapeLookStore.storageName, 'no JSON');
	expect(ShapeLookStore.read()).toEqual([]);
});

test('controls of forms are made by their numbers, and have the label of their command', () => {
	opened.map.sendVyxCommand('.vyx:CheckBox');
	drag([2000, 2000], [5000, 3000]);
	// The command that goes out isn't the one that began the mode: `CheckBox` becomes
	// `CreateControl`, with its numbers sent as strings.
	expect(sentCommand()).toMatchObject({
		...{ command: 'CreateControl', Identifier: '305', Inventor: '825249094', ObjectId: 100 },
		...{ X: 2000, Width: 3000 },
	});
	expect(objectOf(100)).toMatchObject({
		objectKind: 32,
		primitives: [{ kind: 'checkBox', label: 'Check Box' }],
	});
	const field = new ClassicFormControlCreateContext('Edit').primitiveIn(new Range2D(0, 0, 9, 9));
	// `toEqual` also shows that this kind has no label. The matrix maps a unit square to the box
	// of 9 by 9.
	expect(field).toEqual({ type: 'formControl', kind: 'textBox', matrix: [9, 0, 0, 9, 0, 0] });
});

test('a text that was open before shows without ending the mode', () => {
	makeShape();
	opened.map.sendVyxCommand('.vyx:Text');
	const delta = { type: 'vectorprimitivesdelta', partId: 'a', mode: 0, epoch: 1, since: 5, version: 6 };
	const made = { id: 100, x: 2000, y: 2000, width: 3000, height: 2000, primitives: [] };
	const written = { id: -1, kind: 'texteditoverlay', viewId: 1, parent: 100, primitives: [run] };
	// The overlay has the view id 1 that the status gave to this view, so it counts as this view's
	// own text.
	tell({ ...delta, objects: [made, written], removed: [], order: [100, -1] });
	expect(selection.objectUnderTextEdit()).toBe(100);
	expect(Interaction.modeOn()).toBeInstanceOf(ClassicTextCreateContext);
});

test('Enter makes the object in the middle of the view', () => {
	opened.map.sendVyxCommand(`.vyx:${RECTANGLE}`);
	answer('.vyx:ShapeGhost', ghostOf(RECTANGLE));
	const mode = Interaction.modeOn()!;
	const enter = (repeat: boolean) => mode.keyEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat }), 0);
	// A repeated Enter is handled but makes nothing. A key still held down from choosing the
	// command thus doesn't create an object.
	expect([enter(true), asked('vyx ')]).toEqual([true, 0]);
	// Without a drag the size is that of the look, 1000 by 1000.
	expect([enter(false), sentCommand()]).toMatchObject([true, { Width: 1000, Height: 1000 }]);
	expect(ClassicTextCreateContext.makes('Text')).toBe(true);
});

test('the pane of animations has a path drawn, and its objects are selected again once they have it', () => {
	const askFor = (state: object) =>
		opened.map.fire('commandstatechanged', { commandName: '.vyx:DrawMotionPath', state });
	const targets = [{ id: '7' }, { id: 8 }];
	// An unknown kind, an empty list of targets and a missing one: none of them begins a mode.
	for (const state of [{ kind: 'spiral', targets }, { kind: 'curve', targets: [] }, { kind: 'curve' }]) {
		askFor(state);
	}
	expect(Interaction.modeOn()).toBeUndefined();

	askFor({ kind: 'polygon', targets, duration: 2 });
	for (const x of [1000, 4000]) drag([x, 2000], [x, 2000]);
	Interaction.modeOn()!.keyEvent(new KeyboardEvent('keydown', { key: 'Enter' }), 0);
	const { Path, ...others } = sentCommand() as Record<string, string>;
	const values = { Kind: 'polygon', Targets: JSON.stringify({ targets }), Duration: '2' };
	// Ids go out as they came in, one a string and one a number, while the selection below has
	// both as numbers.
	expect(others).toEqual({ command: 'AddMotionPath', ...values });
	expect(JSON.parse(Path).path[0].points.map(({ x }: { x: number }) => x)).toEqual([1000, 4000]);

	let version = 5;
	const change = (...objects: object[]) => {
		// Each delta has to follow on the version before: the first goes from 5 to 6, the second
		// from 6 to 7.
		const since = version++;
		const order = objects.map((object) => (object as VectorEntry).id);
		const delta = { type: 'vectorprimitivesdelta', partId: 'a', mode: 0, epoch: 1, since, version };
		tell({ ...delta, objects, removed: [], order });
	};
	const motionPaths = [{ path: [] }];
	change({ id: 7, primitives: [] }, { id: 8, primitives: [], motionPaths });
	// Object 7 has no path yet. The selection waits until each target has one.
	expect(selection.selectedObjectIDs).toEqual([]);
	change({ id: 7, primitives: [], motionPaths }, { id: 8, primitives: [], motionPaths });
	expect([selection.selectedObjectIDs, ClassicCreateContext.waiting]).toEqual([[7, 8], null]);
});

const sentPath = () => JSON.parse((sentCommand() as unknown as { Path: string }).Path).path;

test('a second click at the same place ends a polygon, and a later one or one beside it goes on', () => {
	vi.useFakeTimers();
	const pixel = ClassicCreateContext.twips(1);
	// `after` is in milliseconds and `beside` in pixels, both counted from the third corner. The
	// corners are a second apart, so that none of them is taken for a second click. The result is
	// empty while the mode goes on.
	const lastClick = (after: number, beside: number) => {
		opened.sent.length = 0;
		opened.map.sendVyxCommand('.vyx:Polygon');
		const corners: [number, number][] = [
			[2000, 2000],
			[5000, 2000],
			[5000, 4000],
		];
		for (const corner of corners) {
			vi.advanceTimersByTime(1000);
			drag(corner, corner);
		}
		vi.advanceTimersByTime(after);
		const [x, y] = corners[2];
		drag([x + beside * pixel, y], [x + beside * pixel, y]);
		return Interaction.modeOn() ? {} : sentCommand();
	};
	expect(lastClick(500, 4)).toMatchObject({ command: 'Polygon', ObjectId: 100 });
	// The click that ends the polygon adds no point of its own: three corners, three points.
	expect(sentPath()).toMatchObject([{ closed: true, points: { length: 3 } }]);
	expect(objectOf(100)).toMatchObject({ x: 2000, width: 3000, height: 2000 });
	// The limits belong to the ending click: 500 milliseconds and 4 pixels still end it, 501
	// milliseconds or 5 pixels don't.
	expect([lastClick(501, 0), lastClick(100, 5)]).toEqual([{}, {}]);
});

test('what is drawn point by point becomes an object when people go on to something else', () => {
	// The test before ends with a polygon still being drawn, and the setup doesn't end modes.
	// Leaving it makes its object, so this comes before the sent lines are emptied.
	Interaction.leaveMode();
	for (const goOn of [() => Interaction.leaveMode(), () => Interaction.modeOn()!.pageIsLeft()]) {
		opened.sent.length = 0;
		opened.map.sendVyxCommand('.vyx:Polygon_Unfilled');
		for (const place of [2000, 5000]) drag([place, 2000], [place, 2000]);
		goOn();
		expect(sentPath()).toMatchObject([{ closed: false, points: [{ x: 2000 }, { x: 5000 }] }]);
		expect([asked('vyx '), Interaction.modeOn()]).toEqual([1, undefined]);
	}
});

test('Enter during a stroke makes the line as far as it was drawn', () => {
	// What is drawn so far is kept.
	Interaction.leaveMode();
	opened.sent.length = 0;
	opened.map.sendVyxCommand('.vyx:Freeline_Unfilled');
	const mode = Interaction.modeOn() as InstanceType<typeof ClassicShapeCreateContext>;
	mode.mouseDown(new Point(2000, 2000), 0);
	mode.mouseAt(new Point(4000, 2000), 0, true);
	mode.keyEvent(new KeyboardEvent('keydown', { key: 'Enter' }), 0);
	// The release comes after the line was made: it adds no point at 9000 and sends no second
	// command.
	mode.mouseUp(new Point(9000, 2000), 0, true);
	expect(sentPath()).toEqual([
		{
			closed: false,
			points: [
				{ x: 2000, y: 2000 },
				{ x: 4000, y: 2000 },
			],
		},
	]);
	expect(asked('vyx ')).toBe(1);
});

test('connectors name what their ends hold on to, and are straight until it is known how they run', () => {
	makeShape();
	const connect = (to: [number, number]) => {
		opened.sent.length = 0;
		opened.map.sendVyxCommand('.vyx:ConnectorCurve');
		// The shape covers 2000 to 5000 by 2000 to 4000, so the middle of its right side is 5000,
		// 3000. The press is 40 and 20 twips off and is drawn to it.
		drag([5040, 3020], to);
		return sentCommand();
	};
	const id = { command: 'ConnectorCurve', ObjectId: 101 };
	// `Ties` holds an object and a point for each end: the start is on point 1 of object 100, and
	// the end, over the empty page, has 0 and -1.
	expect(connect([9000, 6000])).toMatchObject({ ...id, StartX: 5000, StartY: 3000, Ties: '100 1 0 -1' });
	expect(objectOf(101)!.primitives).toMatchObject([{ path: 'M5000 3000L9000 6000' }]);

	const routing = { kind: 'bezier', lineDeltas: [], nodeDistances: [283, 283, 283, 283] };
	const entry = { id: 0, routing, line: { color: '#000000', width: 0 }, primitives: [] };
	answer('.vyx:ShapeGhost', ghostOf('ConnectorCurve', { width: 0, height: 0, objects: [entry] }));
	// The middle of the shape leaves the side open.
	expect(connect([3500, 3000])).toMatchObject({ Ties: '100 1 100 -1' });
	expect(connect([9000, 6000])).toMatchObject({ ObjectId: 103 });
	// The transform is the box between the ends: 9000 - 5000 = 4000 wide and 6000 - 3000 = 3000
	// high, from 5000, 3000.
	expect(objectOf(103)).toMatchObject({ tiedToAtStart: 100, transform: [4000, 0, 0, 3000, 5000, 3000] });
	// With the routing known, the path has a curve in it, where the first connector only had a
	// straight line.
	expect(JSON.stringify(objectOf(103)!.primitives)).toContain('C');
});
