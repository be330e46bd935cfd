/*
 * Lets several clients open one presentation and checks that a text has one writer at a time.
 * Clients get view numbers in the order they enter, and these numbers are in the locks, notices
 * and commands. Tests look at both sides: the messages that each client gets, and the text of the
 * shape as the server stores it. Input is sent without waiting, so a test must wait for an answer
 * or a lock report before it reads the stored text.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stateChanged, vyxCommandResult } from '../../src/protocol/commands';
import { cursorVisible, invalidateCursor, textSelection, viewLock } from '../../src/protocol/cursors';
import { jsDialog } from '../../src/protocol/dialogs/windows';
import { key, removeTextContext, textInput, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { selectObjects } from '../../src/protocol/objects/selection';
import { TEXT_EDIT_LOCKED, textEditArguments, textEditCommands } from '../../src/protocol/objects/textLocks';
import { load, status, viewInfo } from '../../src/protocol/session';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

/** Beside the slide's own text. Nobody here looks at the page. */
const SHAPE = 3;

let server: TestServer;
beforeEach(async () => {
	// What comes within a second of something else does so on a busy machine, too.
	vi.useFakeTimers({ toFake: ['Date'] });
	// There from the start, as a document is only stored once somebody has changed it.
	server = await TestServer.start({ 'shapes.slides': readFileSync('samples/shapes.slides', 'utf8') });
});
afterEach(async () => {
	// The real clock is back before the server ends, so the next test starts without a faked one.
	vi.useRealTimers();
	await server.end();
});

const enter = (name: string) => TestClient.open(server.address, `samples/shapes.slides?username=${name}`);

/**
 * Sends one message for each letter, so a refused word is refused once per letter.
 */
function write(client: TestClient, text: string): void {
	for (const letter of text) client.input(textInput, { id: '0', text: letter });
}

/**
 * Selecting alone doesn't lead into the text; F2 does, and with it the shape gets locked if nobody
 * else has it.
 */
function openShape(client: TestClient): void {
	client.send(selectObjects.write({ ids: [SHAPE] }));
	client.input(key, { type: 'input', char: 0, key: VYXKey.F2 });
}

/**
 * Waits for the cursor report that carries the number of this input. Whatever the client sent
 * before has then been dealt with, also where it changed nothing.
 */
async function answered(client: TestClient, sequence: number): Promise<void> {
	await client.next(invalidateCursor, ({ inputSequence }) => Number(inputSequence) === sequence);
}

/**
 * The state tells which other view it is about, as a string, and the reason.
 */
async function notice(client: TestClient): Promise<unknown> {
	return (await client.next(stateChanged, ({ commandName }) => commandName === TEXT_EDIT_LOCKED)).state;
}

async function run(
	client: TestClient,
	name: keyof typeof textEditCommands,
	viewId: number,
): Promise<boolean> {
	const command = textEditCommands[name];
	// A rejection names only the view that asked, not the object.
	const args = textEditArguments(viewId, name === 'reject' ? undefined : String(SHAPE));
	client.send(vyx.write({ command, arguments: args }));
	const { success } = await client.next(vyxCommandResult, ({ commandName }) => commandName === command);
	return success === true;
}

/**
 * Stores the document first, as the file otherwise lags behind what was typed. Gives the first
 * paragraph of the shape, and throws if the shape is gone from the file.
 */
function shapeText(): string {
	server.store();
	const stored = readFileSync(join(server.storage, 'shapes.slides'), 'utf8');
	return stored.match(/"id":3,.*?"paragraphs":\["([^"]*)"/)![1];
}

test('one writes in an object; what another types there meanwhile changes nothing', async () => {
	const [ada, ben] = [await enter('Ada'), await enter('Ben')];
	openShape(ada);
	// An empty rectangle means that the view writes nowhere, so this waits for the lock to begin.
	const begun = await ben.next(viewLock, ({ rectangle }) => rectangle !== 'EMPTY');
	expect(begun).toMatchObject({ viewId: 1, objectId: '3' });
	// A lock begins unchanged and is told again, as changed, with the first letter.
	expect(begun.changed).toBeUndefined();
	write(ada, '!');
	expect(await ben.next(viewLock)).toMatchObject({ viewId: 1, changed: true });
	expect(await ada.next(viewLock, ({ changed }) => changed === true)).toMatchObject({ viewId: 1 });
	const before = shapeText();

	openShape(ben);
	expect(await notice(ben)).toEqual({ viewId: '1', reason: 'refused' });
	write(ben, 'xy');
	// One notice for each of the two letters.
	for (let letter = 0; letter < 2; letter++) await notice(ben);
	// These were meant for the text: the shape stays, and where it is.
	ben.input(removeTextContext, { id: '0', before: 1, after: 0 });
	// Without this wait the stored text could be read before the keys had any effect, and the
	// comparison would prove nothing.
	await answered(ben, ben.input(key, { type: 'input', char: 0, key: VYXKey.DELETE }));
	expect(shapeText()).toBe(before);
	const eve = await TestClient.connect(server.address);
	eve.send(load.write({ url: 'samples/shapes.slides?username=Eve' }));
	await eve.next(status);
	// Whoever comes later is told of locks that began before.
	expect(await eve.next(viewLock, ({ viewId }) => viewId === 1)).toMatchObject({ existing: true });

	ada.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE });
	expect(await ben.next(viewLock, ({ viewId }) => viewId === 1)).toMatchObject({ rectangle: 'EMPTY' });
	// Ben's attempt has left him at the shape, so he writes as soon as it is free, without opening
	// it again. His letter goes to the end.
	write(ben, 'z');
	expect(await ben.next(cursorVisible, (visible) => visible)).toBe(true);
	expect(shapeText()).toBe(`${before}z`);
});

test('a text is asked for, refused, taken over and given back', async () => {
	const [ada, ben] = [await enter('Ada'), await enter('Ben')];
	openShape(ada);
	await ben.next(viewLock, ({ viewId, rectangle }) => viewId === 1 && rectangle !== 'EMPTY');
	expect(await run(ben, 'request', 1)).toBe(true);
	expect(await notice(ada)).toEqual({ viewId: '2', reason: 'requested' });
	await run(ada, 'reject', 2);
	expect(await notice(ben)).toEqual({ viewId: '1', reason: 'rejected' });
	// It had left before that was heard.
	expect(await run(ben, 'takeOver', 1)).toBe(false);

	// The rejection has ended the first request, so taking over needs a new one. This time it
	// works without an answer from Ada.
	await run(ben, 'request', 1);
	expect(await run(ben, 'takeOver', 1)).toBe(true);
	const lock = await ada.next(viewLock, ({ viewId, rectangle }) => viewId === 2 && rectangle !== 'EMPTY');
	expect(lock.objectId).toBe('3');
	expect(await notice(ada)).toEqual({ viewId: '2', reason: 'takenover' });
	write(ben, 'B');
	await ada.next(viewLock, ({ changed }) => changed === true);
	expect(shapeText()).toMatch(/B$/);

	// Nobody gives away what they haven't taken.
	expect(await run(ada, 'giveBack', 2)).toBe(false);
	// Ben did take it over, so he can return it to view 1. Ada then writes on without opening the
	// shape again.
	expect(await run(ben, 'giveBack', 1)).toBe(true);
	expect(await notice(ada)).toEqual({ viewId: '2', reason: 'returned' });
	write(ada, 'A');
	await ben.next(viewLock, ({ viewId, changed }) => viewId === 1 && changed === true);
});

test('whoever undoes their own words in a text that another one has now leaves it to them', async () => {
	const [ada, ben] = [await enter('Ada'), await enter('Ben')];
	openShape(ada);
	write(ada, 'A');
	await answered(ada, ada.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE }));
	openShape(ben);
	write(ben, 'B');
	await ada.next(viewLock, ({ viewId, changed }) => viewId === 2 && changed === true);
	const before = shapeText();
	ada.send(vyx.write({ command: '.vyx:Undo' }));
	await ada.next(vyxCommandResult);
	// Only Ada's own letter goes, from the middle of the text: "AB" at its end becomes "B". This
	// counts on hers being the first "A" in it.
	expect(shapeText()).toBe(before.replace('A', ''));
	// Ben opened a free text and took it from nobody, and Ada's undo hasn't changed that.
	expect(await run(ben, 'giveBack', 1)).toBe(false);
	write(ben, 'C');
	await ada.next(viewLock, ({ viewId, changed }) => viewId === 2 && changed === true);
	// Ben's caret has moved along with the undo, so "C" comes right after "B".
	expect(shapeText()).toBe(before.replace('A', '').replace('B', 'BC'));
});

test('a search shows what it finds in a text that another one has, and asks nobody for it', async () => {
	const [ada, ben] = [await enter('Ada'), await enter('Ben')];
	// Typing without opening anything goes to object 2 and locks it.
	write(ada, '!');
	await ben.next(viewLock, ({ objectId }) => objectId === '2');
	const phrase = { 'SearchItem.SearchString': { type: 'string', value: 'Fills' } };
	ben.send(vyx.write({ command: '.vyx:ExecuteSearch', arguments: phrase }));
	expect((await ben.next(textSelection, ({ rectangles }) => rectangles.length > 0)).rectangles).toHaveLength(
		1,
	);
	// Only now somebody wants to write there.
	write(ben, 'x');
	expect(await notice(ben)).toEqual({ viewId: '1', reason: 'refused' });
});

test('what was typed without a connection in a text that was taken meanwhile goes nowhere, and is told of', async () => {
	const ben = await enter('Ben');
	const enterAgain = async () => {
		const ada = await TestClient.connect(server.address);
		// The same page id each time lets the server know the second connection as a return of the
		// first.
		ada.send(load.write({ url: 'samples/shapes.slides?username=Ada', options: { pageid: 'page' } }));
		await ada.next(status);
		return ada;
	};
	const cut = await enterAgain();
	openShape(cut);
	// Ben entered first and is view 1 here, so Ada is view 2.
	await ben.next(viewLock, ({ viewId, rectangle }) => viewId === 2 && rectangle !== 'EMPTY');
	cut.close();
	// The view outlives its connection as a parked one and still has the text until Ben takes it.
	await ben.next(viewInfo, (views) => views.some(({ parked }) => parked === 'true'));
	// No request came before this, unlike with a holder who is connected.
	expect(await run(ben, 'takeOver', 2)).toBe(true);
	write(ben, 'B');
	// Ben has left the text when Ada returns, so it is free again. Her input must still not go
	// into it.
	await answered(ben, ben.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE }));
	const before = shapeText();

	const ada = await enterAgain();
	write(ada, 'Lost');
	const deletion = ada.input(key, { type: 'input', char: 0, key: VYXKey.DELETE });
	expect(await notice(ada)).toEqual({ viewId: '1', reason: 'takenover' });
	expect(await ada.next(jsDialog, (window) => 'type' in window && window.type === 'snackbar')).toBeTruthy();
	// Delete was sent after the letters, so its answer shows that they have been dealt with too.
	await answered(ada, deletion);
	expect(shapeText()).toBe(before);
});
