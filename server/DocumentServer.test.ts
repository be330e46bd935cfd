/*
 * Drives a running document server through test clients that speak its protocol, and checks what
 * people see, what is stored and who is turned away. A new server is started before a test and
 * ended after it, and the helpers reach it through one shared variable. Helpers for input send a
 * message and wait for the cursor report that carries its number, so its effect can be checked
 * right after. Pictures are rebuilt from keyframes and deltas and then hashed, so that two ways to
 * the same picture can be compared. Tests that provoke refusals silence console.error, and several
 * count its lines.
 */
import { createHash } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { connect } from 'node:net';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CanvasTileUtils } from '../src/app/tiles/CanvasTileUtils';
import { commandValues, stateChanged, vyxCommandResult } from '../src/protocol/commands';
import {
	invalidateCursor,
	invalidateViewCursor,
	textViewSelection,
	viewCursorVisible,
} from '../src/protocol/cursors';
import { jsDialog } from '../src/protocol/dialogs/windows';
import {
	commandValuesRequest,
	getTextSelection,
	key,
	mouse,
	pasteHeader,
	removeTextContext,
	textInput,
	textSelectionContent,
	vyx,
} from '../src/protocol/input';
import { VYXKey } from '../src/protocol/keys';
import { VYXModifier } from '../src/protocol/modifiers';
import { error, load, status, storageWarnings, stored, viewInfo, warning } from '../src/protocol/session';
import { type BrowserSettings, browserSetting, browserSettingUpdate } from '../src/protocol/settings';
import { themeIcon } from '../src/protocol/themeIcon';
import { delta, invalidateTiles, tile, tileCombine } from '../src/protocol/tiles';
import { TestClient } from './TestClient';
import { TestServer } from './TestServer';

let server: TestServer;

beforeEach(async () => {
	server = await TestServer.start();
});

// The server ends first, while console.error may still be replaced. The next test then starts with
// the real one and a count from zero.
afterEach(async () => {
	await server.end();
	vi.restoreAllMocks();
});

/**
 * Without an address this opens the same welcome text as "samples/welcome.txt"; tests with two
 * people rely on that.
 */
const open = (document?: string) => TestClient.open(server.address, document);

/** Clicks on the first line below the title. */
async function click(client: TestClient, x = 5000, y = 2500): Promise<void> {
	const event = { x, y, buttons: 1, modifier: 0 };
	const sequence = client.input(mouse, { ...event, type: 'buttondown', count: 1 });
	// Reports about earlier input may still be on their way. Only the one with this number shows
	// that the server has handled the click.
	await client.next(invalidateCursor, (report) => report.inputSequence === sequence);
}

async function type(client: TestClient, text: string): Promise<void> {
	const sequence = client.input(textInput, { id: '0', text });
	await client.next(invalidateCursor, (report) => report.inputSequence === sequence);
}

async function press(client: TestClient, code: number): Promise<void> {
	// The code holds the key and its modifiers in one number, as in A | CTRL, so there is no field
	// for modifiers.
	const sequence = client.input(key, { type: 'input', char: 0, key: code });
	await client.next(invalidateCursor, (report) => report.inputSequence === sequence);
}

/**
 * Leaves the whole text selected in this client's view, so what the client types next replaces
 * everything. It also counts as input of that client and moves its cursor.
 */
async function textOf(client: TestClient): Promise<string> {
	await press(client, VYXKey.A | VYXModifier.CTRL);
	client.send(getTextSelection.write({ mimetype: 'text/plain;charset=utf-8' }));
	return (await client.next(textSelectionContent))['text/plain;charset=utf-8'];
}

/** One tile, decoded as the client does it, on top of the picture that it holds. */
async function fetchTile(client: TestClient, held = { wid: 0, image: new Uint8ClampedArray(256 * 256 * 4) }) {
	// The tile starts at 3840 from the left and 0 from the top, so it is the second one in the
	// first row. The number of the picture that is held goes along as a possible base for a delta;
	// 0 stands for none.
	const place = { tileposx: [3840], tileposy: [0], oldwid: [held.wid], tilewidth: 3840, tileheight: 3840 };
	client.send(tileCombine.write({ nviewid: 0, part: '0', width: 256, height: 256, ...place }));
	const { line, payload } = await client.nextRaw(tile.prefix, delta.prefix);
	// Works on a copy: the picture passed in stays as it was, so a test can use it again as a
	// base.
	const image = held.image.slice();
	const isDelta = line.startsWith(delta.prefix);
	if (payload && isDelta) CanvasTileUtils.updateImageFromDeltas(image, payload, 0, 256);
	else if (payload) CanvasTileUtils.unrle(payload, 256, 256, image);
	// An answer without a payload means that the held picture is still right. The copy then stays
	// untouched, and its hash equals the old one.
	const kind = payload ? (isDelta ? 'delta' : 'keyframe') : 'unchanged';
	const look = createHash('sha1').update(image).digest('hex');
	return { kind, image, look, wid: (isDelta ? delta : tile).read(line).wid };
}

test('a typed letter invalidates its line, and the delta gives the picture of a fresh keyframe', async () => {
	const client = await open();
	const before = await fetchTile(client);
	expect(before.kind).toBe('keyframe');
	await click(client);
	const sequence = client.input(textInput, { id: '0', text: 'W' });
	const change = await client.next(invalidateTiles);
	expect(change).toMatchObject({ part: '0', mode: 0 });
	expect(change.wid).toBeGreaterThan(before.wid);
	// A tile is 3840 high, so a change below 1200 shows that the line is redrawn and not the page.
	expect(change.height).toBeLessThan(1200);
	expect((await client.next(invalidateCursor)).inputSequence).toBe(sequence);

	const changed = await fetchTile(client, before);
	expect(changed.kind).toBe('delta');
	expect(changed.wid).toBeGreaterThan(change.wid!);
	expect(changed.look).not.toBe(before.look);
	// The same request is made twice on purpose. This first answer takes the place of the held one
	// as the last that the view got, which is why the second can't build on it.
	expect(await fetchTile(client, changed)).toMatchObject({ kind: 'unchanged', look: changed.look });
	// An answer that this view didn't get last is no base for a delta.
	expect(await fetchTile(client, changed)).toMatchObject({ kind: 'keyframe', look: changed.look });
});

test('rows that have moved come as a delta too', async () => {
	const client = await open();
	await click(client);
	const before = await fetchTile(client);
	await press(client, VYXKey.RETURN);
	const moved = await fetchTile(client, before);
	expect(moved.kind).toBe('delta');
	// A new client holds nothing and gets a keyframe. Equal hashes show that moving rows by a
	// delta gives the same pixels as drawing them anew.
	expect(moved.look).toBe((await fetchTile(await open())).look);
});

test('two people see each other, and each undoes only what is their own', async () => {
	const ada = await open('samples/welcome.txt?username=Ada');
	const ben = await open();
	const everybody = await ada.next(viewInfo, (views) => views.length === 2);
	expect(everybody.map(({ username }) => username)).toEqual(['Ada', 'UserA']);
	expect(await ben.next(invalidateViewCursor)).toMatchObject({ viewId: 1, part: '0' });
	expect(await ben.next(viewCursorVisible)).toEqual({ viewId: 1, visible: 'true' });

	// Both click on the same line, Ben further right. What Ada types there pushes his cursor
	// along, so he gets a report about his own view 2 that names her view 1 as the editor.
	await click(ben, 5000);
	await click(ada, 1440);
	await type(ada, 'from Ada ');
	expect(await ben.next(invalidateCursor, ({ editorViewId }) => editorViewId === 1)).toMatchObject({
		viewId: 2,
	});
	await type(ben, 'from Ben ');
	// Ben's edit is the latest one in the document, so an undo that took back the latest of
	// anybody would remove his words instead of hers.
	ada.send(vyx.write({ command: '.vyx:Undo' }));
	expect(await ada.next(vyxCommandResult)).toEqual({ commandName: '.vyx:Undo', success: true });
	const text = await textOf(ben);
	expect(text).toContain('from Ben ');
	expect(text).not.toContain('from Ada');
	// textOf has just selected everything in Ben's view, and Ada is told where that selection
	// lies.
	expect((await ada.next(textViewSelection)).selection).toContain(';');

	ben.close();
	expect(await ada.next(viewInfo, (views) => views.length === 1)).toMatchObject([{ id: 1 }]);
});

test('typing, deleting, formatting and pasting change the text as a typist expects', async () => {
	const client = await open();
	await press(client, VYXKey.A | VYXModifier.CTRL);
	await type(client, 'one two');
	// "one two" loses two characters and becomes "one t". Ctrl+Shift+Left then selects the "t",
	// which is made bold.
	const removal = client.input(removeTextContext, { id: '0', before: 2, after: 0 });
	await client.next(invalidateCursor, ({ inputSequence }) => inputSequence === removal);
	await press(client, VYXKey.LEFT | VYXModifier.CTRL | VYXModifier.SHIFT);
	client.send(vyx.write({ command: '.vyx:Bold' }));
	expect(await client.next(stateChanged)).toEqual({ commandName: '.vyx:Bold', state: 'true' });
	// Ends the selection. Otherwise the paste would replace the "t".
	await press(client, VYXKey.END);
	// A paste is a header line, a line break and then the content. Its first paragraph joins the
	// line with the cursor, "one t" + "a b", and the second starts a new line.
	client.send(Buffer.from(`${pasteHeader.write({ mimetype: 'text/html' })}\n<p>a <i>b</i></p><p>c</p>`));
	expect(await textOf(client)).toBe('one ta b\nc');
});

test('who may only read changes nothing, whatever their page sends', async () => {
	const log = vi.spyOn(console, 'error').mockImplementation(() => {});
	const writer = await open();
	const reader = await open('samples/welcome.txt?permission=readonly');
	const before = await textOf(writer);
	// Refused input is still answered with a cursor report that has its number. Without that, this
	// helper would wait in vain.
	await type(reader, 'x');
	await press(reader, VYXKey.DELETE);
	for (const command of ['.vyx:InsertPagebreak', '.vyx:TrackChanges']) {
		reader.send(vyx.write({ command }));
		expect(await reader.next(vyxCommandResult)).toEqual({ commandName: command, success: false });
	}
	expect(await textOf(writer)).toBe(before);
	// One line for each refusal: the letter, the Delete key and two commands.
	expect(log).toHaveBeenCalledTimes(4);
});

test('the icon theme answers with a picture, or with the path alone', async () => {
	const client = await open();
	// The second name has a letter outside ASCII and an equals sign, and must come back unchanged
	// although there is no picture for it.
	for (const path of ['sd/cmd/transition-wipe.png', 'sd/cmd/ä=b.png']) {
		client.send(commandValuesRequest.write({ command: themeIcon.write(path) }));
		const isIcon = ({ commandName }: { commandName: string }) => commandName === themeIcon.commandName;
		const { commandValues: icon } = await client.next(commandValues, isIcon);
		const svg = path.includes('wipe') ? expect.stringContaining('>T</text>') : undefined;
		expect(icon).toEqual({ path, svg });
	}
});

test('a page finds its view again after a cut, and gives it up when it is left', async () => {
	const comeBack = async () => {
		const client = await TestClient.connect(server.address);
		// The page id is what lets the server recognise the page. A second connection with the
		// same id takes over the view of the first.
		client.send(load.write({ url: 'samples/welcome.txt', options: { pageid: 'page' } }));
		return { client, status: await client.next(status) };
	};
	const other = await open();
	const { client: first } = await comeBack();
	const typed = first.input(textInput, { id: '0', text: 'Mine. ' });
	// Once the other person sees the change, the server has surely taken the text in, so the count
	// below doesn't depend on timing.
	await other.next(invalidateTiles);
	first.send(vyx.write({ command: '.vyx:SearchDialog' }));
	const { id } = await first.next(jsDialog);

	// The old line still seems open. What it brings comes too late.
	const second = await comeBack();
	// Two messages were received, the text and the command; the load isn't counted. The other
	// client has view 1, so this page has view 2.
	expect(second.status).toMatchObject({ viewid: 2, reattached: true, received: 2 });
	expect((await second.client.next(jsDialog)).id).toBe(id);
	expect((await second.client.next(invalidateCursor)).inputSequence).toBe(typed);
	first.input(textInput, { id: '0', text: 'Doubled. ' });
	first.close();
	// The history of edits has moved along with the view: the new connection takes back what the
	// old one typed.
	second.client.send(vyx.write({ command: '.vyx:Undo' }));
	await second.client.next(vyxCommandResult);
	expect(await textOf(other)).not.toMatch(/Mine|Doubled/);

	second.client.close();
	// A connection that merely closes leaves its view parked for the page. Leaving on purpose, as
	// below, removes it at once.
	await other.next(viewInfo, (views) => views[1]?.parked === 'true');
	const third = await comeBack();
	expect(third.status).toMatchObject({ viewid: 2, reattached: true });
	third.client.leave();
	await other.next(viewInfo, (views) => views.length === 1);
	// The number 2 isn't given out again, even though its view is gone.
	expect((await comeBack()).status).toMatchObject({ viewid: 3 });
});

test('a document opens again after a restart with all that was typed', async () => {
	const client = await open();
	const last = Number((await fetchTile(client)).wid);
	await type(client, 'Still here. ');
	await server.restart();
	const again = await open();
	expect(await textOf(again)).toMatch(/^Still here\. /);
	// Numbers must keep growing across a restart. One that came again could stand for another
	// picture than the one that a page still holds.
	expect((await fetchTile(again)).wid).toBeGreaterThan(last);
});

test('a page finds its view in the next server, with what that has taken in and where the person was', async () => {
	const comeBack = async () => {
		const client = await TestClient.connect(server.address);
		client.send(load.write({ url: 'samples/welcome.txt', options: { pageid: 'page' } }));
		return { client, status: await client.next(status) };
	};
	const first = await comeBack();
	const typed = first.client.input(textInput, { id: '0', text: 'Mine. ' });
	// The server says this after it has written the views, so from here on a restart can't lose
	// the message.
	expect(await first.client.next(stored)).toBe(1);
	await server.restart();
	const other = await open();
	await type(other, 'Theirs. ');

	const second = await comeBack();
	const { viewid, run } = first.status;
	expect(second.status).toMatchObject({ viewid, reattached: true, received: 1 });
	// The run is chosen at random by each Library. A page sees by it that its view was read from
	// the storage and has not lived on.
	expect(second.status.run).not.toBe(run);
	expect((await second.client.next(invalidateCursor)).inputSequence).toBe(typed);
	await type(second.client, 'And mine. ');
	// The stored place was behind "Mine. ". The other person's text in front moves it along, so
	// the new words follow there and not at the old distance from the start.
	expect(await textOf(other)).toMatch(/^Theirs. Mine. And mine. /);

	// Another text than the one that was stored with the views has other places.
	await server.restart(() => writeFileSync(join(server.storage, 'welcome.txt'), 'Changed by hand\n'));
	// KeptViews.read compares a digest of the text with the stored one, and gives no views when
	// they differ.
	expect((await comeBack()).status.reattached).toBeUndefined();
});

test('the preferences of a user come back at the next load, and nobody else gets them', async () => {
	const settingsOf = async (user: string) => {
		const client = await TestClient.connect(server.address);
		client.send(load.write({ url: `samples/welcome.txt?username=${user}` }));
		return client.next(browserSetting);
	};
	const log = vi.spyOn(console, 'error').mockImplementation(() => {});
	const client = await open('samples/welcome.txt?username=Ada');
	const change = (settings: BrowserSettings) =>
		client.send(browserSettingUpdate.write({ settings, upload: true }));
	change({ darkTheme: 'true', smartZoom: 'false' });
	// Settings are merged: this changes one of them, and smartZoom keeps the value from the
	// message before.
	change({ darkTheme: 'false' });
	// A boolean where a string belongs is refused with one line in the log, and changes nothing.
	change({ smartZoom: true } as unknown as BrowserSettings);
	// Messages are handled in order, so the answer to this letter shows that the three before it
	// are done.
	await type(client, 'a');
	expect(log).toHaveBeenCalledTimes(1);
	expect(await settingsOf('Ada')).toEqual({ darkTheme: 'false', smartZoom: 'false' });
	expect(await settingsOf('Ben')).toEqual({});

	// The settings page of another site
	const body = new URLSearchParams({
		wopi_setting_base_url: 'Ada',
		browser_settings: '{"smartZoom":"true"}',
	});
	const headers = { Origin: 'https://elsewhere.example' };
	const upload = `${server.address}/browser/dist/upload-settings`;
	expect((await fetch(upload, { method: 'POST', headers, body })).status).toBe(403);

	await server.restart();
	// Also shows that the refused upload, which had smartZoom as "true", has left no trace.
	expect(await settingsOf('Ada')).toEqual({ darkTheme: 'false', smartZoom: 'false' });
});

test('a text that can not be stored for a moment is stored later', async () => {
	const log = vi.spyOn(console, 'error').mockImplementation(() => {});
	const client = await open();
	// A file where the folder should be.
	const { storage } = server;
	rmSync(storage, { recursive: true, force: true });
	writeFileSync(storage, '');
	await type(client, 'Still due. ');
	// Stores without waiting for the delay. The attempt fails, and the text stays due, which is
	// why the second call below writes it without another edit.
	server.store();
	expect(log).toHaveBeenCalled();
	expect(await client.next(warning)).toBe(storageWarnings.fails);
	// Who comes meanwhile hears of it too.
	expect(await (await open()).next(warning)).toBe(storageWarnings.fails);
	rmSync(storage);
	server.store();
	expect(await client.next(warning)).toBe(storageWarnings.works);
	expect(readFileSync(join(storage, 'welcome.txt'), 'utf8')).toContain('Still due. ');
});

// The library opens a path only when it is "/samples/" plus a plain name. "..%2F" survives the
// parsing of the address and is decoded later to "/samples/../package.json", which isn't
// "/samples/package.json", so it is refused. A plain name with a known ending that lies nowhere is
// merely not found.
test.each([
	['samples/../package.json', 'accessdenied'],
	['file:///etc/passwd', 'accessdenied'],
	['samples/..%2Fpackage.json', 'accessdenied'],
	['samples/missing.txt', 'notfound'],
	['', 'accessdenied'],
])('the document %j fails to load: %s', async (url, kind) => {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url }));
	expect(await client.next(error)).toEqual({ cmd: 'load', kind });
});

test('bad messages cost a line in the log each, and the next one is handled', async () => {
	const log = vi.spyOn(console, 'error').mockImplementation(() => {});
	const client = await open();
	const bad = [
		'nonsense',
		'',
		'textinput',
		'vyx',
		'vyx .vyx:Bold {',
		'key type=input',
		'tilecombine nviewid=0',
		'load url=x',
	];
	for (const line of bad) client.send(line);
	const place = { tileposx: [0], tileposy: [0], oldwid: [0], tilewidth: 3840, tileheight: 3840 };
	// At four bytes a pixel, such a tile would need 4,000,000,000,000 bytes, so the size has to be
	// refused before anything is drawn.
	client.send(tileCombine.write({ nviewid: 0, part: '0', width: 1e6, height: 1e6, ...place }));
	// The bytes ff and fe never occur in UTF-8, and the line break between them would split a log
	// line that repeated them as they are.
	client.send(Buffer.from([0xff, 0x0a, 0xfe]));
	client.send(Buffer.from(`${pasteHeader.write({ mimetype: 'image/png' })}\nPNG`));
	await type(client, 'fine');
	// Eight lines of text, the tile, the bytes and the picture make eleven.
	expect(log.mock.calls.map(([line]) => line)).toHaveLength(bad.length + 3);
	expect(await textOf(client)).toMatch(/^fine/);
	expect(log.mock.calls.every(([line]) => !line.includes('\n'))).toBe(true);
});

test('who asks and does not read loses the connection, and nobody else does', async () => {
	const log = vi.spyOn(console, 'error').mockImplementation(() => {});
	const [ada, eve] = [await open('samples/long.txt'), await open('samples/long.txt')];
	await ada.next(viewInfo, (views) => views.length === 2);
	// Selects the whole long text, so that each request below asks for all of it and the unread
	// answers pile up quickly.
	await textOf(eve);
	eve.stopReading();
	for (let i = 0; i < 200; i++) eve.send(getTextSelection.write({ mimetype: 'text/plain;charset=utf-8' }));
	await ada.next(viewInfo, (views) => views.length === 1);
	expect(log.mock.calls).toHaveLength(1);
	await type(ada, 'fine');
});

/**
 * Sends the path exactly as written. The built-in fetch would resolve ".." and "%2e%2e" before
 * sending, and doesn't let a caller choose headers such as Host.
 */
function fetchPath(path: string, options = {}): Promise<{ status?: number; body: string }> {
	return new Promise((resolve, reject) => {
		get({ port: server.port, path, ...options }, async (response) => {
			let body = '';
			for await (const chunk of response) body += chunk;
			resolve({ status: response.statusCode, body });
		}).on('error', reject);
	});
}

test('the page gets its values as attributes, whatever they hold, and no file outside it is served', async () => {
	const form = new URLSearchParams({ access_token: `"><script>alert('1')</script>&`, access_token_ttl: '5' });
	const response = await fetch(`${server.address}/browser/dist/vexa.html`, { method: 'POST', body: form });
	const page = await response.text();
	expect(page).toContain('&#34;&#62;&#60;script&#62;alert(&#39;1&#39;)&#60;/script&#62;&#38;');
	// No placeholder of the page's template may be left unfilled.
	expect(page).not.toMatch(/%[A-Z_]+%/);
	for (const path of [
		'/browser/dist/../package.json',
		'/browser/dist/..%2fpackage.json',
		'/browser/dist/%2e%2e/package.json',
		'/package.json',
	]) {
		expect(await fetchPath(path)).toMatchObject({ status: 404 });
	}
	expect((await fetchPath('/')).status).toBe(302);
	// "//" can't be parsed as an address, and is answered before any of the handlers sees it.
	expect((await fetchPath('//')).status).toBe(400);
});

test.each([
	['elsewhere', { Origin: 'https://elsewhere.example' }],
	['a name of their own for this machine', { Origin: 'http://rebound.example', Host: 'rebound.example' }],
])('pages of other sites are refused, from %s', async (_, foreign) => {
	// The handshake is otherwise complete, so the refusal can only come from the foreign origin.
	// In the second case Origin and Host agree with each other, so comparing just these two
	// wouldn't be enough.
	const headers = {
		Connection: 'Upgrade',
		Upgrade: 'websocket',
		'Sec-WebSocket-Version': 13,
		'Sec-WebSocket-Key': `${'A'.repeat(22)}==`,
	};
	vi.spyOn(console, 'error').mockImplementation(() => {});
	const answer = await fetchPath('/vexa/ws', {
		headers: { ...headers, ...foreign },
	});
	expect(answer.status).toBe(401);
});

test('who asks for a connection by a broken address, or is gone when it is refused, ends nothing', async () => {
	for (const path of ['//', '/nowhere']) {
		await new Promise((resolve) => {
			const socket = connect(server.port, '127.0.0.1', () => {
				socket.write(
					`GET ${path} HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`,
				);
				// Breaks the connection at once, so the server may write its refusal to a socket
				// that is gone. An error event without a listener would end the whole process.
				socket.resetAndDestroy();
			});
			socket.on('close', resolve);
		});
	}
	// Succeeds only if the server is still running.
	await open();
});
