/*
 * Starts one server with three listed sample extensions and one unlisted, then calls their
 * functions over client connections, as pages do. Most checks compare what comes back as the
 * result with what the document or a second client shows afterwards. The server and `limits` are
 * shared by the tests, so a changed time has to be put back. Three tests need no document: they
 * use `Turns`, `workFor` and `runScripts` directly.
 */
import { getEventListeners } from 'node:events';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { invalidateCursor } from '../../src/protocol/cursors';
import { proxyCall } from '../../src/protocol/extensions';
import { getTextSelection, textInput, textSelectionContent, vyx } from '../../src/protocol/input';
import { load, status } from '../../src/protocol/session';
import { TestClient } from '../TestClient';
import { limits, runScripts } from './sandbox/Sandbox';
import { workFor } from './serverTime';
import { call, resultOf, saidBy, TestExtensions } from './TestExtensions';
import { MOST_RUNS, Turns } from './Turns';

/**
 * The doubled backslash leaves `\n` for the script itself to read. `note` awaits none of its
 * inserts, since `askServer` stands still until each is answered, so its log comes after the last
 * insert. The `undefined` in its result is there to become null in JSON.
 */
const notes = `
remote.selection = () => vyx.selection();
remote.note = async (text, count) => {
	for (let i = 0; i < count; i++) vyx.insert(text + '\\n');
	console.log('done', { count });
	return [text, undefined];
};
remote['r:1'] = ({ lang }) => lang;
remote.fill = (address, value) => vyx.cell(address, value);
`;
/**
 * The sizes are chosen to meet different limits: `letters` asks for 1,000,000, which passes the
 * thread's 5,000,000 but not the 500,000 of an insert, while `log` and `result` exceed the
 * thread's own with 10,000,000. Looking up `json` through the replaced `Object.hasOwn` swaps
 * `JSON.stringify`, so that a result turns into the broken text `{`. `10n` is a value that JSON
 * can't hold.
 */
const evil = `
remote.loop = () => { for (;;); };
remote.memory = () => { const all = []; for (;;) all.push(new Uint8Array(1e6)); };
remote.recursion = () => remote.recursion() + 1;
remote.reach = () => [typeof process, typeof require, typeof fetch, remote.constructor.constructor('return typeof process')()];
remote.module = () => import('node:fs');
remote.letters = () => vyx.insert('x'.repeat(1e6));
remote.lines = () => vyx.insert('\\n'.repeat(1e5));
remote.log = () => console.log('x'.repeat(1e7));
remote.result = () => 'x'.repeat(1e7);
const { hasOwn } = Object;
remote.json = () => {};
Object.hasOwn = (owner, name) => {
	if (name === 'json') JSON.stringify = () => '{';
	return hasOwn(owner, name);
};
remote.nothing = () => { throw undefined; };
remote.null = () => { throw null; };
remote.number = () => { throw 10n; };
`;

let extensions: TestExtensions;
/**
 * Reads the address when called, as `extensions` is empty until `beforeAll` has run.
 */
const open = (document = 'samples/welcome.txt') => TestClient.open(extensions.server.address, document);

beforeAll(async () => {
	// A busy machine may take long for what ends by itself.
	limits.time = 60_000;
	// `thief` is listed but names a file outside its folder. `unlisted` has a manifest, but the
	// index doesn't name it.
	extensions = await TestExtensions.start({
		'extensions/index.json': '["notes", "evil", "thief"]',
		'extensions/notes/manifest.json': '{ "remote": ["r.js"] }',
		'extensions/notes/r.js': notes,
		'extensions/evil/manifest.json': '{ "remote": ["evil.js"] }',
		'extensions/evil/evil.js': evil,
		'extensions/thief/manifest.json': '{ "remote": ["../notes/r.js"] }',
		'extensions/unlisted/manifest.json': '{ "remote": [] }',
	});
});

afterAll(() => extensions.end());

/**
 * Asks for the selection, so everything is selected first, and stays so for this client
 * afterwards.
 */
async function textOf(client: TestClient): Promise<string> {
	client.send(vyx.write({ command: '.vyx:SelectAll' }));
	client.send(getTextSelection.write({ mimetype: 'text/plain;charset=utf-8' }));
	return (await client.next(textSelectionContent))['text/plain;charset=utf-8'];
}

test('a script writes at the caret, for all to see, and one undo takes it back', async () => {
	const [writer, reader] = [await open(), await open()];
	const before = await textOf(reader);
	expect(await resultOf(writer, call(writer, 'r:1', { kind: 'command', args: [{ lang: 'de' }] }))).toBe('de');
	// The id is kept, as the log is to be read before the result.
	const id = call(writer, 'note', { args: ['Buy milk', 3] });
	expect(await saidBy(writer)).toBe('done {"count":3}');
	expect(await resultOf(writer, id)).toEqual(['Buy milk', null]);
	expect(await textOf(reader)).toBe(`${'Buy milk\n'.repeat(3)}${before}`);
	writer.send(vyx.write({ command: '.vyx:Undo' }));
	// Also waits until the server has dealt with the undo, before the reader's text is compared.
	// The writer has just a caret, hence the empty text.
	expect(await resultOf(writer, call(writer, 'selection'))).toBe('');
	expect(await textOf(reader)).toBe(before);
	// The reader still has everything selected from `textOf`, while the writer had nothing: each
	// call sees the selection of its own client.
	expect(await resultOf(reader, call(reader, 'selection'))).toBe(before);
});

test('a call whose answer was lost with the connection is answered again, and never runs twice', async () => {
	// Opens the same document with the same `pageid` each time, as a page does that connects
	// again.
	const comeBack = async () => {
		const client = await TestClient.connect(extensions.server.address);
		client.send(load.write({ url: 'samples/review.txt', options: { pageid: 'page' } }));
		await client.next(status);
		return client;
	};
	const first = await comeBack();
	call(first, 'note', { args: ['Buy milk', 1], callId: 'once' });
	// The log follows the insert, so the text is in the document when the connection closes, with
	// the result not yet read.
	await saidBy(first);
	first.close();
	const second = await comeBack();
	// The first round asks after the loss, the second once more on a connection that has already
	// had the answer.
	for (let i = 0; i < 2; i++) {
		call(second, 'note', { args: ['Buy milk', 1], callId: 'once' });
		expect(await resultOf(second, 'once')).toEqual(['Buy milk', null]);
	}
	expect((await textOf(second)).match(/Buy milk/g)).toHaveLength(1);
});

test('cells are written by their names', async () => {
	const client = await open('samples/numbers.csv');
	expect(await resultOf(client, call(client, 'fill', { args: ['A1', 7] }))).toBeNull();
	expect(await resultOf(client, call(client, 'selection'))).toBe('7');
	expect(await resultOf(client, call(client, 'fill', { args: ['A0', 7] }))).toBe('Not a cell: A0');
});

test('on a slide, text goes behind what is there, unless somebody else writes in it', async () => {
	const client = await open('samples/deck.slides');
	await resultOf(client, call(client, 'note', { args: [' Buy milk', 1] }));
	const text = extensions.server.documentAt('samples/deck.slides').write();
	// The text begins with a space and is found right behind `next spring`, so nothing there was
	// replaced.
	expect(text).toContain('next spring Buy milk\n');

	client.input(textInput, { id: '0', text: 'x' });
	// An answer to this call means that the typed letter has arrived before the other client opens
	// the slide.
	await resultOf(client, call(client, 'selection'));
	const other = await open('samples/deck.slides');
	const refused = await resultOf(other, call(other, 'note', { args: ['y', 1] }));
	expect(refused).toBe('Somebody else is writing there');
});

test('a script does only what its user may do', async () => {
	const client = await open('samples/welcome.txt?permission=readonly');
	const result = await resultOf(client, call(client, 'note', { args: ['x', 1] }));
	expect(result).toBe('This document can only be read');
});

test.each([
	['loop', 'The script took too long'],
	['memory', 'out of memory'],
	['recursion', 'stack overflow'],
	['reach', ['undefined', 'undefined', 'undefined', 'undefined']],
	['module', "could not load module 'node:fs'"],
	['letters', 'Too long: insert 500,000 letters or 5,000 lines at most, and the rest after them'],
	['lines', 'Too long: insert 500,000 letters or 5,000 lines at most, and the rest after them'],
	['log', 'Too long: a script can hand over 5,000,000 letters at once'],
	['result', 'Too long: a script can hand over 5,000,000 letters at once'],
	['json', expect.stringContaining('JSON')],
	['nothing', 'undefined'],
	['null', 'null'],
	['number', '10'],
	['constructor', 'There is no function constructor'],
])('a script that means harm comes to an end: %s', async (name, result) => {
	const [client, other] = [await open(), await open()];
	// `loop` is the one that ends by the clock. The rest have the full minute to fail by
	// themselves, so that their own errors are seen.
	if (name === 'loop') limits.time = 1000;
	const id = call(client, name, { extensionId: 'evil' });
	// Nobody waits for it.
	const sequence = other.input(textInput, { id: '0', text: 'x' });
	// The cursor that belongs to this very input shows that the server goes on serving others
	// while the script runs.
	await other.next(invalidateCursor, ({ inputSequence }) => inputSequence === sequence);
	expect(await resultOf(client, id)).toEqual(result);
	limits.time = 60_000;
});

test('of many scripts that a page calls at once, most wait for their turn', async () => {
	const turns = new Turns();
	const ends: (() => void)[] = [];
	// A run ends when its entry in `ends` is called, so the length of `ends` tells how many have
	// started.
	const run = () => new Promise<void>((resolve) => ends.push(resolve));
	const all = Array.from({ length: MOST_RUNS + 2 }, () => turns.take(run));
	// Checked without waiting: free turns start their runs within `take` itself.
	expect(ends).toHaveLength(MOST_RUNS);
	ends[0]();
	await expect.poll(() => ends).toHaveLength(MOST_RUNS + 1);
	ends[1]();
	await expect.poll(() => ends).toHaveLength(MOST_RUNS + 2);
	// The first two are resolved a second time here, which does nothing to a promise.
	for (const end of ends) end();
	await Promise.all(all);
	// With all turns given back, another run starts at once, as number MOST_RUNS + 3.
	void turns.take(run);
	expect(ends).toHaveLength(MOST_RUNS + 3);
});

test('while scripts have the server work, others get their turn between any two tasks', async () => {
	const order: string[] = [];
	const work = (name: string) => {
		// Holds the thread for 20 ms, so no timer can fire meanwhile.
		for (const start = performance.now(); performance.now() < start + 20; );
		order.push(name);
	};
	// Its promise never settles. If `workFor` waited for it, the only turn would stay taken and
	// neither `one` nor `two` would run.
	void workFor(() => new Promise(() => {}));
	const all = [workFor(() => work('one')), workFor(() => work('two'))];
	// Due after 1 ms, but `one` blocks for 20. The rest that follows is about as long, and there
	// the timer gets in before `two`.
	setTimeout(() => order.push('other'), 1);
	await Promise.all(all);
	expect(order).toEqual(['one', 'other', 'two']);
});

test('a script that has run leaves nothing with the connection', async () => {
	const { signal } = new AbortController();
	const script = { name: 'one', code: 'Promise.resolve("1")' };
	// The promise gives the JSON text `1`, which arrives as the number 1.
	expect(await runScripts([script], () => {}, signal)).toBe(1);
	expect(getEventListeners(signal, 'abort')).toEqual([]);
});

test.each([
	['thief', 'Not a file of the extension: ../notes/r.js'],
	['unlisted', 'There is no extension "unlisted"'],
])('only files of listed extensions run: %s', async (extensionId, result) => {
	const client = await open();
	expect(await resultOf(client, call(client, 'selection', { extensionId }))).toBe(result);
});

test('a page hears of what it listens to, until it no longer does', async () => {
	const client = await open();
	const listener = { kind: 'listen', proxyId: 'p1' } as const;
	expect(await resultOf(client, call(client, 'selectionChanged', listener))).toBeNull();
	await resultOf(client, call(client, 'modified', { ...listener, proxyId: 'p2' }));
	client.input(textInput, { id: '0', text: 'x' });
	const heard = [await client.next(proxyCall), await client.next(proxyCall)];
	expect(heard).toEqual([
		{ proxyId: 'p1', method: 'selectionChanged', args: [] },
		{ proxyId: 'p2', method: 'modified', args: [] },
	]);
	// `p1` was told before `p2` above, so when the next call is for `p2`, the first listener is
	// gone and the second still there.
	await resultOf(client, call(client, 'selectionChanged', { ...listener, kind: 'unlisten' }));
	client.input(textInput, { id: '0', text: 'x' });
	expect((await client.next(proxyCall)).proxyId).toBe('p2');
});
