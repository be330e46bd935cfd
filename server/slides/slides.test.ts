/*
 * Tests slides in two ways. Those that call `open` run a server with clients that speak the
 * protocol, and wait for a message or poll the stored file before they compare, since input is
 * handled asynchronously. The others build a `SlidesDocument` from a short text and call it
 * directly, some with views whose clients drop what they are sent. There a plain `{}` stands for
 * an edit, and passing the same object to `setUndone` takes back what was done under it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCanvas } from '@napi-rs/canvas';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { cursorVisible, graphicViewSelection, invalidateCursor } from '../../src/protocol/cursors';
import { jsDialog } from '../../src/protocol/dialogs/windows';
import { key, mouse, textInput, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { setClientPart, setPart, viewPart } from '../../src/protocol/parts';
import { type DocumentStatus, load, status, statusUpdate } from '../../src/protocol/session';
import { invalidateTiles, previewRequest, tile, tileGone } from '../../src/protocol/tiles';
import { insertPictureOnSlide } from '../objects/creating/files';
import { deleteObjects } from '../objects/editing';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';
import { characterFor } from '../text/pictures/pictures';
import { NotesPane } from './NotesPane';
import type { Slide } from './Slide';
import { SlidesDocument } from './SlidesDocument';
import { readSlides, writeSlides } from './stored';

let server: TestServer;

beforeEach(async () => {
	server = await TestServer.start();
});

afterEach(() => server.end());

/**
 * The ids come from the first status after loading, in the order of the slides. Tests address
 * slides by them, as positions shift with insertions.
 */
async function open(): Promise<{ client: TestClient; ids: string[] }> {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/deck.slides' }));
	return { client, ids: idsOf(await client.next(status)) };
}

const idsOf = ({ parts }: DocumentStatus) => parts!.map(({ part }) => part as string);

test('slides are inserted, copied, hidden and deleted, and each step is undone', async () => {
	const { client, ids } = await open();
	// Waits for the status that follows a command before the next one is sent, so that each result
	// belongs to its own step.
	const run = async (command: string, args?: unknown) => {
		client.send(vyx.write({ command, arguments: args }));
		return client.next(statusUpdate);
	};
	const [first, ...others] = ids;
	const inserted = await run('.vyx:InsertPage');
	// Without a position, the new slide goes behind the one that is shown, and is shown itself.
	expect(idsOf(inserted)).toEqual([first, inserted.selectedpart, ...others]);
	// Positions count from 0. With six slides there, 6 is behind the last.
	const last = await run('.vyx:InsertPage', { Position: { type: 'long', value: 6 } });
	expect(idsOf(last).indexOf(last.selectedpart)).toBe(6);
	// The 0 at index 4 belongs to a slide that the sample already hides; the last one is the slide
	// just hidden.
	expect((await run('.vyx:HideSlide')).parts!.map(({ visible }) => visible)).toEqual([1, 1, 1, 1, 0, 1, 0]);
	expect(idsOf(await run('.vyx:DeletePage'))).toEqual(idsOf(inserted));
	expect(idsOf(await run('.vyx:DuplicatePage'))).toHaveLength(7);
	// Backwards: the copy goes (6), the deleted slide returns (7), it is shown again in shows
	// (still 7), then both inserted slides go (6, 5).
	for (const count of [6, 7, 7, 6, 5]) expect(idsOf(await run('.vyx:Undo'))).toHaveLength(count);
	expect(idsOf(await run('.vyx:Redo'))).toEqual(idsOf(inserted));
});

test('who types without a click goes on behind the title, on the first slide as on the others', async () => {
	const { client, ids } = await open();
	client.input(textInput, { id: '0', text: ' one' });
	client.send(setClientPart.write({ part: ids[1] }));
	client.input(textInput, { id: '0', text: ' two' });
	// Stores before reading, as otherwise the file may lack the latest letters. The first two
	// lines with "# " are the titles of the first two slides.
	const titles = () => {
		server.store();
		const stored = readFileSync(join(server.storage, 'deck.slides'), 'utf8');
		return stored.match(/^# .*/gm)!.slice(0, 2);
	};
	// The patterns want a character before the space, so letters that went to the start of a title
	// would not match.
	await expect.poll(titles).toEqual([expect.stringMatching(/. one$/), expect.stringMatching(/. two$/)]);
});

test('letters for a slide that somebody else has just deleted go to no other one', async () => {
	const { client: ada, ids } = await open();
	const { client: ben } = await open();
	for (const client of [ada, ben]) client.send(setClientPart.write({ part: ids[1] }));
	// Within the text area, which begins at 900, 900. The caret shows that Ada is writing before
	// Ben deletes the slide.
	ada.input(mouse, { type: 'buttondown', x: 900, y: 1000, count: 1, buttons: 1, modifier: 0 });
	expect(await ada.next(cursorVisible, (visible) => visible)).toBe(true);
	ben.send(vyx.write({ command: '.vyx:DeletePage' }));
	// Waiting for the message makes sure that Ada's next letters reach a server on which the slide
	// has gone.
	expect(await ada.next(jsDialog, (window) => 'type' in window && window.type === 'snackbar')).toBeTruthy();
	ada.input(textInput, { id: '0', text: 'Lost' });
	// Who looks for another place writes there at once.
	ada.input(mouse, { type: 'buttondown', x: 900, y: 1000, count: 1, buttons: 1, modifier: 0 });
	ada.input(textInput, { id: '0', text: 'Found' });
	const stored = () => {
		server.store();
		return readFileSync(join(server.storage, 'deck.slides'), 'utf8');
	};
	// Found has to be awaited first. Ada's input is handled in order, so once it is there, Lost
	// has been dealt with too, and its absence means something.
	await expect.poll(stored).toContain('Found');
	expect(stored()).not.toContain('Lost');
});

test('a click on a slide writes in its text, which others see there, and one beside it ends that', async () => {
	const { client: ada, ids } = await open();
	const { client: ben } = await open();
	ada.send(setClientPart.write({ part: ids[1] }));
	expect(await ada.next(setPart, ({ part }) => part === ids[1])).toBeTruthy();
	// Ben stays on his own slide and is told where the view with id 1, Ada's, has gone.
	expect(await ben.next(viewPart, ({ part }) => part === ids[1])).toMatchObject({ viewId: 1 });
	ada.input(mouse, { type: 'buttondown', x: 900, y: 1000, count: 1, buttons: 1, modifier: 0 });
	expect(await ada.next(cursorVisible, (visible) => visible)).toBe(true);
	const typed = ada.input(textInput, { id: '0', text: 'W' });
	expect((await ada.next(invalidateTiles)).part).toBe(ids[1]);
	// The caret carries the number of the input that moved it, by which a client can match it to
	// what it has sent.
	expect((await ada.next(invalidateCursor)).inputSequence).toBe(typed);
	// The fourth of the numbers between commas is the height.
	const heightOf = (frame: string) => Number(frame.split(',')[3]);
	const frame = await ben.next(graphicViewSelection, ({ selection }) => selection !== 'EMPTY');
	expect(frame).toMatchObject({ viewId: 1, part: ids[1] });
	ada.input(key, { type: 'input', char: 0, key: VYXKey.RETURN });
	// The paragraph added by Return makes the text taller, and the frame that others see around it
	// grows along.
	const { selection: larger } = await ben.next(graphicViewSelection);
	expect(heightOf(larger)).toBeGreaterThan(heightOf(frame.selection));
	// Ends the writing. After that Page Down turns to the next slide, which the second half relies
	// on.
	ada.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE });
	expect(await ada.next(cursorVisible)).toBe(false);
	ada.input(key, { type: 'input', char: 0, key: VYXKey.PAGEDOWN });
	expect((await ada.next(setPart)).part).toBe(ids[2]);

	ada.input(mouse, { type: 'buttondown', x: 900, y: 1000, count: 1, buttons: 1, modifier: 0 });
	expect(await ada.next(cursorVisible, (visible) => visible)).toBe(true);
	// A negative x lies left of the slide. Page Up turning the slide shows that the writing has
	// ended.
	ada.input(mouse, { type: 'buttondown', x: -300, y: 1000, count: 1, buttons: 1, modifier: 0 });
	ada.input(key, { type: 'input', char: 0, key: VYXKey.PAGEUP });
	expect((await ada.next(setPart)).part).toBe(ids[1]);
});

test('a preview is a picture of its slide, and of one that has gone there is none', async () => {
	const { client, ids } = await open();
	// The tile covers a whole slide of the usual size, in twips. A width of 180 pixels gives 180 *
	// 8910 / 15840 = 101 for the height.
	const place = { nviewid: 0, mode: 0, tileposx: 0, tileposy: 0, tilewidth: 15840, tileheight: 8910 };
	const request = { ...place, width: 180, height: 101 };
	client.send(previewRequest.write({ ...request, part: ids[1], id: '7' }));
	const { line, payload } = await client.nextRaw(tile.prefix);
	expect(tile.read(line)).toMatchObject({ ...request, part: ids[1], id: '7' });
	// Read as latin1, each byte becomes one character, so the dot stands for the first byte of the
	// PNG signature, which is no letter.
	expect(Buffer.from(payload!).toString('latin1')).toMatch(/^.PNG/);
	client.send(previewRequest.write({ ...request, part: 'gone', id: '8' }));
	// The request is answered even so, with its id, so that a client does not go on waiting for
	// the picture.
	expect(await client.next(tileGone)).toEqual({ part: 'gone', id: '8' });
});

test('slides that an undo has brought to the same place keep their order', () => {
	const deck = new SlidesDocument('presentation', 'deck.slides', 'One\n---\nTwo\n---\nThree\n', () => 1);
	const [one, two, three] = deck.slides;
	const [toEnd, toStart] = [{}, {}];
	deck.place(toEnd, [one], three);
	deck.place(toStart, [three], undefined, two);
	// This brings One back to the start, where Three has been put in the meantime. Both now claim
	// the same place.
	deck.setUndone(toEnd, true);
	const before = deck.slides;
	// Undone and done again, the move must not swap the two, so ties have to be settled the same
	// way whenever the order is worked out.
	for (const undone of [true, false]) deck.setUndone(toStart, undone);
	expect(deck.slides.map(({ id }) => id)).toEqual(before.map(({ id }) => id));
});

test('slides are stored as they were, whatever their text looks like', () => {
	// A line without text becomes a paragraph without runs, which is what reading the file gives.
	const slide = (text: string, isHidden = false) => ({
		isHidden,
		paragraphs: text
			.split('\n')
			.map((line) => ({ style: 'text', runs: line ? [{ text: line, marks: 0 }] : [] }) as const),
	});
	const notes = slide('--- notes\n---').paragraphs;
	// Texts here look like separators, with and without marks, also in the notes. Further down, a
	// duration is written as 1e-7, and a footer holds a percent sign, spaces and something like a
	// transition, which must not be taken for a mark.
	const slides = [
		slide('---\n--- hidden', true),
		slide(''),
		{ ...slide('one\n\n# two'), notes },
		{ ...slide('--- transition=wipe', true), effects: { transition: 'wipe', duration: '2.5' } },
		{ ...slide('--- way=-1'), effects: { transition: 'fade', duration: String(0.0000001) } },
		{ ...slide('three'), hidesMaster: true, footer: '5 % more, transition=none' },
	];
	// `toEqual` passes over properties that are undefined, and `readSlides` sets many of those.
	expect(readSlides(writeSlides(slides))).toEqual(slides);
	// Now the empty slide leads. It has no marks, so as the first one it is written without a
	// "---" line, and reading has to find it all the same.
	expect(readSlides(writeSlides(slides.slice(1)))).toEqual(slides.slice(1));
});

test('on a dark slide, a photo keeps its light and its shadows', () => {
	const photo = createCanvas(4, 4);
	const paint = photo.getContext('2d');
	paint.fillStyle = 'white';
	paint.fillRect(0, 0, 4, 4);
	const deck = new SlidesDocument('presentation', 'deck.slides', 'One\n---\nTwo\n', () => 1);
	// The first slide stays without a picture, to show that the ground does turn dark.
	deck.setBackground({}, deck.slides[1], characterFor(photo.toBuffer('image/png'))!);
	const [ground, light] = deck.slides.map((slide) => {
		const context = createCanvas(160, 90).getContext('2d');
		slide.paint(context, 0.01, { onDark: true });
		// At 0.01 pixels per twip this is 15000, 8000 on the slide, right of the text area, which
		// ends at 14940. So it shows the background and no letters.
		const { data } = context.getImageData(150, 80, 1, 1);
		return data[0];
	});
	// Red alone will do, as the photo is white: inverted like the ground, it would be near 0.
	expect(ground).toBeLessThan(50);
	expect(light).toBe(255);
});

test('a picture behind the text is painted, stored and undone', () => {
	const red = createCanvas(4, 4);
	const paint = red.getContext('2d');
	paint.fillStyle = 'red';
	paint.fillRect(0, 0, 4, 4);
	const deck = new SlidesDocument('presentation', 'deck.slides', 'One\n---\nTwo\n', () => 1);
	const edit = {};
	deck.setBackground(edit, deck.slides[1], characterFor(red.toBuffer('image/png'))!);
	const colourOf = (slide: Slide) => {
		const context = createCanvas(160, 90).getContext('2d');
		slide.paint(context, 0.01);
		return [...context.getImageData(150, 80, 1, 1).data.subarray(0, 3)];
	};
	// Read back from the written file, so that the colours below also prove that the picture was
	// stored.
	const stored = new SlidesDocument('presentation', 'deck.slides', deck.write(), () => 1);
	// Two slides of the deck, then the same two as read again. The first of each pair stays white,
	// as a background belongs to one slide.
	expect([...deck.slides, ...stored.slides].map(colourOf)).toEqual([
		[255, 255, 255],
		[255, 0, 0],
		[255, 255, 255],
		[255, 0, 0],
	]);
	deck.setUndone(edit, true);
	expect(colourOf(deck.slides[1])).toEqual([255, 255, 255]);
});

test('whoever leaves with the notes open leaves no caret there', () => {
	const deck = new SlidesDocument('presentation', 'deck.slides', 'One\n', () => 1);
	const view = deck.join({ send() {}, sendBinary() {} }, undefined);
	// The set is taken before the notes are shown, and leaving has to empty this very one. A
	// follower left behind would be a caret of somebody who has gone.
	const { followers } = deck.slides[0].notes.text;
	NotesPane.show(view);
	expect(followers.size).toBe(2);
	deck.leave(view);
	expect(followers.size).toBe(0);
});

test('who undoes one setting of a slide leaves the others, which somebody else has chosen', () => {
	const document = new SlidesDocument('presentation', 'test', 'One\n', () => 1);
	const [slide] = document.slides;
	const [ada, ben] = ['Ada', 'Ben'].map((name) => document.join({ send() {}, sendBinary() {} }, name));
	// The edits of Ada and Ben alternate on the same slide, and both calls are used by both.
	// Undoing must therefore take back single settings, not put back an earlier state of the whole
	// slide.
	document.setMasterParts(ada.history.edit('slides'), slide, { footer: 'Spring' });
	document.setEffects(ada.history.edit('slides'), slide, { transition: 'wipe' });
	document.setMasterParts(ben.history.edit('slides'), slide, { layout: 20 });
	document.setEffects(ben.history.edit('slides'), slide, { duration: '2' });
	ada.history.undo();
	// One undo has taken back the footer and the transition of Ada. The layout and the duration of
	// Ben remain, in the order in which marks are written.
	expect(document.write()).toBe('--- layout=20 duration=2\nOne\n');
});

test('where one deletes a slide and another undoes the only other one, the deleted one is there with its text', () => {
	const document = new SlidesDocument('presentation', 'test', 'One\n', () => 1);
	const [ada, ben] = ['Ada', 'Ben'].map((name) => document.join({ send() {}, sendBinary() {} }, name));
	const [slide] = document.slides;
	document.insert(ada.history.edit('slides'), 0, { isHidden: false, paragraphs: [] });
	// Ben may delete this one because the slide from Ada is still there. Her undo takes that away
	// too, and a presentation without slides must not result, so One returns.
	document.remove(ben.history.edit('slides'), slide);
	ada.history.undo();
	expect(document.write()).toBe('One\n');
});

/** With a client that hears nothing. */
const joinTo = (document: SlidesDocument, name?: string) =>
	document.join({ send() {}, sendBinary() {} }, name);
const newSlide = (text: string) => ({
	isHidden: false,
	paragraphs: [{ style: 'text' as const, runs: [{ text, marks: 0 }] }],
});

test('whoever undoes a new slide is on the one before it, and who undoes a move on the first that was moved', () => {
	const deck = new SlidesDocument('presentation', 'test', 'One\n---\nTwo\n---\nThree\n', () => 1);
	const [one, two, three] = deck.slides;
	const inserted = {};
	deck.insert(inserted, 3, newSlide('Four'));
	// What `setUndone` returns tells the view where to go. The undone slide itself has gone, so it
	// is the one before it.
	expect(deck.setUndone(inserted, true)).toEqual({ part: three });
	const moved = {};
	deck.place(moved, [two, three], undefined, one);
	// Moved slides still exist, so here it is the first of them, wherever it lands.
	expect(deck.setUndone(moved, true)).toEqual({ part: two });
	expect(deck.slides).toEqual([one, two, three]);
});

test('slides that nobody can bring back are forgotten', () => {
	const deck = new SlidesDocument('presentation', 'test', 'One\n', () => 1);
	const ada = joinTo(deck, 'Ada');
	// Every round leaves an undone slide behind, and the next edit makes it impossible to redo.
	// Without clearing up, 701 slides would be kept in the end.
	for (let i = 0; i < 700; i++) {
		deck.insert(ada.history.edit('slides'), 1, newSlide(String(i)));
		ada.history.undo();
	}
	// `all` also holds slides that are not shown at present, which `slides` would not reveal; the
	// cast gets at it from outside.
	const { all } = deck as unknown as { all: readonly Slide[] };
	expect([deck.slides.length, all.length < 310]).toEqual([1, true]);
});

test('a picture is an object, also for who has just typed the title', () => {
	const deck = new SlidesDocument('presentation', 'test', 'One\n', () => 1);
	const view = joinTo(deck);
	// Puts the caret into the title, as if somebody had just typed there. The picture could then
	// land in the text as a character.
	view.write(view.slide.ownText);
	insertPictureOnSlide(view, characterFor(createCanvas(20, 10).toBuffer('image/png'))!);
	// Inserting ends the writing, so that keys pressed next do not go to the title.
	expect(view.isWriting).toBe(false);
	expect(view.slide.objects.objects.map(({ fields }) => fields.kind)).toEqual(['text', 'picture']);
	expect(view.slide.text.paragraphs[0].text).toBe('One');
});

test('what is put on the master page is on all slides, is stored, and can be deleted like a video there', () => {
	const deck = new SlidesDocument('presentation', 'test', 'One\n', () => 1);
	const view = joinTo(deck);
	// From here on `objectPage` is that of the master, so the insertion below goes there and not
	// onto the slide.
	view.lookAt('master');
	const before = deck.write();
	const version = deck.slides[0].version;
	const logo = view.objectPage!.insert(view.history.edit('objects'), {
		...{ kind: 'shape', shape: 'BasicShapes.ellipse', transform: [900, 0, 0, 900, 14000, 300] },
	});
	deck.master.setVideo(view.history.edit('objects'), 'data:video/mp4;base64,AAAA', 'video/mp4');
	// Slides show what the master has, so their versions must rise with it although nothing of
	// their own has changed.
	expect(deck.slides[0].version).toBeGreaterThan(version);
	expect(deck.slides[0].entries().map(({ entry }) => entry.id)).toContain(logo.id);
	expect(deck.write()).toContain('BasicShapes.ellipse');
	expect(deleteObjects(view, [logo, deck.master.video!])).toEqual([]);
	expect(deck.master.video).toBeUndefined();
	// With both deleted, the file has no part for the master again, as before anybody changed it.
	expect(deck.write()).toBe(before);
});

test('shows hear of other transitions, videos and backgrounds that play', () => {
	const deck = new SlidesDocument('presentation', 'test', 'One\n', () => 1);
	const [slide] = deck.slides;
	// A set keeps equal values once. So it grows to four, the first outline and one after each
	// change, only if no change leaves the outline as it was.
	const told = new Set([deck.outline]);
	const media = { file: 'data:video/mp4;base64,AAAA', mimeType: 'video/mp4' };
	for (const change of [
		() => deck.setEffects({}, slide, { transition: 'push' }),
		() => slide.objects.insert({}, { kind: 'media', transform: [900, 0, 0, 900, 0, 0], media }),
		() => deck.master.setVideo({}, media.file, media.mimeType),
	]) {
		change();
		told.add(deck.outline);
	}
	expect(told.size).toBe(4);
});

test('the next server knows slides and objects by the same ids, and writes the same file', () => {
	// Handing over `ids` of the earlier document is what lets the new one give the same ids, as
	// the file need not contain them.
	const open = (file: string, before?: SlidesDocument) =>
		new SlidesDocument('presentation', 'deck.slides', file, () => 1, before?.ids);
	const first = open('# One\n--- section=Two\n# Two\n--- notes\nHello');
	// Inserted in the middle and given an object, so that ids which simply followed the order in
	// the file would differ.
	first.insert({}, 1, { isHidden: false, paragraphs: [{ style: 'text', runs: [] }], footer: 'Below' });
	first.slides[2].objects.insert({}, { kind: 'shape', transform: [100, 0, 0, 100, 0, 0] });
	const idsIn = ({ slides, master }: SlidesDocument) =>
		[...slides, master].map((slide) => [
			slide.id,
			slide.notes.objectId,
			slide.entries().map(({ entry }) => entry.id),
		]);
	const before = idsIn(first);
	const next = open(first.write(), first);
	expect(idsIn(next)).toEqual(before);
	expect(next.sections).toEqual(first.sections);
	expect(next.write()).toBe(first.write());
	// The next number to be given out agrees as well, so new objects do not get an id that is in
	// use.
	expect(next.counters.take()).toBe(first.counters.take());
});
