/*
 * Runs a real `Socket` through whole sessions, with a scripted `Connection` in place of the
 * browser's WebSocket and a recording `DocumentLayer` in place of the drawn document. What reaches
 * the layer, the map or the app lands in `calls` in the order it happened, what goes to the server
 * lands in `sent` of its connection, and warnings land in `snackbars`. Before each test these are
 * emptied and a new map and socket are made, so that sessions of one test do not show in the next.
 * Most tests open a document, break the line, bring it back with an "online" event and compare
 * both records.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { IdleHandler } from '../../control/IdleHandler';
import { app } from '../../core/app';
import { Evented } from '../../core/Evented';
import { RequestTracker } from '../../core/RequestTracker';
import { setPageGlobals } from '../../initialization/pageGlobals';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { selectCellRange, sheetGeometryTaken } from '../../protocol/cells';
import { invalidateCursor } from '../../protocol/cursors';
import { leadingWord } from '../../protocol/forms';
import { type DocumentStatus, handover, status } from '../../protocol/session';
import { RenderManager } from '../tiles/RenderManager';
import { sessionMessages } from './messages';
import { addMessages } from './messageTable';
import { Socket } from './Socket';
import { sendLatestInput } from './sendInput';

// The table is filled once for the whole module. `Socket._onMessage` looks a line up there, and a
// line without a row that can do without the layer waits for a layer.
addMessages(sessionMessages);

/** Stands in for the WebSocket: the test says what the server does. */
class Connection {
	/**
	 * The socket compares `readyState` with `WebSocket.OPEN`, and the global is replaced by this
	 * class, so the numbers have to be those of the browser.
	 */
	static readonly CONNECTING = 0;
	static readonly OPEN = 1;
	/**
	 * In the order they were made. Its length tells whether the socket has tried a new connection
	 * or left the old one alone.
	 */
	static all: Connection[] = [];

	readyState = Connection.CONNECTING;
	closedWith?: number;
	/**
	 * Read through `Socket.unsentBytes`. The silence watch takes a falling number as a sign that a
	 * large message is still moving.
	 */
	bufferedAmount = 0;
	readonly sent: unknown[] = [];
	onopen?: () => void;
	onmessage?: (event: { data: unknown }) => void;
	onclose?: () => void;

	constructor(readonly url: string) {
		Connection.all.push(this);
	}
	static get latest(): Connection {
		return Connection.all[Connection.all.length - 1];
	}
	send(message: unknown): void {
		this.sent.push(message);
	}
	/**
	 * State 3 is closed. No `onclose` follows as it would in a browser, which makes no difference
	 * to the socket: `_letGo` takes its handlers off before it closes. `closedWith` tells an end
	 * that the socket chose from one that `breaks` brought about.
	 */
	close(code?: number): void {
		this.readyState = 3;
		this.closedWith = code;
	}

	/**
	 * The state changes before the handler runs, because the load request goes out from there and
	 * `_transmit` sends nothing while `connected()` is false.
	 */
	opens(): void {
		this.readyState = Connection.OPEN;
		this.onopen?.();
	}
	/** The messages arrive together; afterwards they have been handled. */
	async says(...messages: unknown[]): Promise<void> {
		// Listening begins before the first message is handed over, so that the end of the batch
		// can not be missed. On a connection that the socket has let go, `onmessage` is null and
		// the messages vanish; the wait then lasts until some other batch ends.
		const handled = new Promise<void>((done) => map.once('messagesdone', () => done()));
		for (const data of messages) this.onmessage?.({ data });
		await handled;
	}
	/**
	 * An end that comes from outside: the socket hears of it at once, within this call, and
	 * `closedWith` stays undefined.
	 */
	breaks(): void {
		this.readyState = 3;
		this.onclose?.();
	}
}

/** What the socket does with the document layer, in order. */
let calls: unknown[];
/** A new view can go where the old one wrote. */
let hasCaret: boolean;

class DocumentLayer {
	_viewId = 4;

	/**
	 * True takes the message out of the batch. That is why an invalidation sent third can be the
	 * first entry in `calls`.
	 */
	filterSlurpedMessage({ textMsg }: { textMsg: string }): boolean {
		const taken = textMsg.startsWith('invalidatetiles:');
		if (taken) calls.push(`at once: ${textMsg}`);
		return taken;
	}
	_onStatusMsg(_status: DocumentStatus, textMsg: string): void {
		calls.push(textMsg);
	}
	/**
	 * The line "broken:" throws before anything is recorded, to show that the rest of its batch is
	 * still handled. A cursor message hands its sequence number back to the socket, which is how
	 * `answer(7)` settles the input with number 7.
	 */
	_onMessage(textMsg: string, payload?: Uint8Array): void {
		if (textMsg === 'broken:') throw new Error('broken');
		calls.push(payload ? [textMsg, payload] : textMsg);
		if (textMsg.startsWith(invalidateCursor.prefix)) {
			socket._onInputAnswered(Number(invalidateCursor.read(textMsg).inputSequence));
		}
	}
	_clearSelections(): void {}
	_noteReturn(): void {}
	/**
	 * The click is recorded with its place in `calls`, but only the bare words go to the server,
	 * so `sent` shows "buttondown" and "buttonup". False means that there was no caret to return
	 * to, and nothing is sent.
	 */
	_returnToCaret(): boolean {
		if (!hasCaret) return false;
		for (const type of ['buttondown', 'buttonup']) {
			calls.push(`${type} 1500 3150`);
			socket.sendMessage(type);
		}
		return true;
	}
	removeAllViews(): void {
		calls.push('removeAllViews');
	}
	_resetClientVisArea(): void {}
	_resetCanonicalIdStatus(): void {}
	_resetViewId(): void {}
	_resetDocumentInfo(): void {}
	_forgetToolbarCommandsRequests(): void {}
}

/**
 * Tests spread this and add what matters to them: `reattached` where the server kept the view, and
 * `received` for how many messages it had taken in.
 */
const opened: DocumentStatus = {
	type: 'text',
	width: 12240,
	height: 15840,
	viewid: 3,
	partscount: 1,
	selectedpart: '0',
};

/**
 * Its number is that of `app.file.inputSequence` at the start of a test. Other letters are made by
 * replacing the 7, which occurs once in the line.
 */
const letter = 'textinput id=0 text=a sequence=7';

let map: DocumentView;
let socket: Socket;
const snackbars: string[] = [];

beforeEach(() => {
	calls = [];
	hasCaret = true;
	snackbars.length = 0;
	Connection.all = [];
	// This has to be in place before a test connects. `connect` asks whether `window.socket` is an
	// instance of `WebSocket`: a `Connection` is then an ordinary one, while a plain object counts
	// as the lasting connection of a native app.
	vi.stubGlobal('WebSocket', Connection);
	setPageGlobals();
	for (const name of ['beginTransaction', 'endTransaction', 'refreshTilesInBackground', 'update'] as const) {
		vi.spyOn(RenderManager, name).mockImplementation(() => {});
	}
	Object.assign(app, {
		idleHandler: new IdleHandler(),
		definitions: { documentLayers: { text: DocumentLayer } },
		file: { inputSequence: 7 },
		QFButtons: { left: 1 },
		initExportFormats() {},
		setFollowingOff: () => calls.push('follow nobody'),
		setFollowingUser: (viewId: number) => calls.push(`follow ${viewId}`),
	});
	map = Object.assign(new Evented<MapEvents>(), {
		options: { server: 'ws://server', doc: 'a b', docParams: { access_token: 'secret' } },
		initTextInput: () => calls.push('initTextInput'),
		addLayer: () => calls.push('addLayer'),
		hideBusy() {},
		_textInput: { hasAccessibilitySupport: () => true },
		screenReading: { tellServer: (on: boolean) => calls.push(`read out: ${on}`) },
		uiManager: {
			showSnackbar: (text: string) => snackbars.push(text),
			isBackgroundDark: () => false,
			rememberThemeSentWithLoad() {},
		},
	}) as unknown as DocumentView;
	map.on('blockUI', () => calls.push('blockUI'));
	map.on('unblockUI', () => calls.push('unblockUI'));
	map.on('messagesdone', () => calls.push('messagesdone'));
	socket = new Socket(map);
	Object.assign(app, { map, socket });
});

afterEach(() => {
	// Closing comes before the real timers return, so that the silence watch clears its timer
	// under the same clock that set it.
	socket.close();
	// A plain object left here would be taken by the next test's `connect` for a native app's
	// connection, and no `Connection` would be made.
	window.socket = undefined;
	vi.useRealTimers();
	vi.unstubAllGlobals();
	vi.restoreAllMocks();
});

test('a session begins with the load request, and the first status makes the document layer', async () => {
	socket.connect();
	const connection = Connection.latest;
	expect(connection.url).toBe('ws://server/vexa/ws?WOPISrc=a%20b&access_token=secret');
	// Nothing may leave before the connection is open; the load request is sent from `onopen`.
	expect(connection.sent).toEqual([]);
	connection.opens();
	expect(connection.sent).toEqual([expect.stringMatching(/^load url=a%20b pageid=\S{10,}$/)]);

	// The state change arrives ahead of the status but needs a layer, which the status brings into
	// being. So it is kept, and the layer gets the status first.
	await connection.says('statechanged: .vyx:Bold=true', status.write(opened));
	expect(calls).toEqual([
		'initTextInput',
		'addLayer',
		status.write(opened),
		'statechanged: .vyx:Bold=true',
		'messagesdone',
	]);
});

// Here the definition is a function that loads the layer's module, and the test decides with
// `arrive` when that is done. Until then both batches end without a word to the layer. Afterwards
// the status goes first, though "first:" came before it, and the rest follows across the batches
// in the order of arrival.
test('the layer of a rare type is loaded first; all messages for it come after, in their order', async () => {
	let arrive = (_module: object) => {};
	const load = () => new Promise<object>((resolve) => (arrive = resolve));
	Object.assign(app.definitions, { documentLayers: { spreadsheet: load } });
	socket.connect();
	Connection.latest.opens();
	const line = status.write({ ...opened, type: 'spreadsheet' });
	await Connection.latest.says('first:', line, 'second:');
	await Connection.latest.says('third:');
	expect(calls).toEqual(['messagesdone', 'messagesdone']);

	calls.length = 0;
	const handled = new Promise((done) => map.once('messagesdone', done));
	arrive({ DocumentLayer });
	await handled;
	expect(calls).toEqual(['initTextInput', 'addLayer', line, 'first:', 'second:', 'third:', 'messagesdone']);
});

test('the server says whether its documents are drawn from tiles', async () => {
	for (const vector of [true, undefined]) {
		// Without a layer, the status of the second round is again a first one and makes a layer
		// of its own.
		app.map._docLayer = undefined as never;
		socket.connect();
		Connection.latest.opens();
		await Connection.latest.says(status.write({ ...opened, vector }));
		expect(window.startsDrawnFromVectors('text')).toBe(vector === true);
		Connection.latest.breaks();
	}
});

// The module arrives when its session is already over. "old:" must not turn up in the new session,
// and the layer is set up once, with the status whose `viewid` is 5.
test('a drop while the layer is loading leaves the document to the next session', async () => {
	let arrive = (_module: object) => {};
	const load = () => new Promise<object>((resolve) => (arrive = resolve));
	Object.assign(app.definitions, { documentLayers: { text: load } });
	socket.connect();
	Connection.latest.opens();
	await Connection.latest.says(status.write(opened), 'old:');
	Connection.latest.breaks();
	arrive({ DocumentLayer });
	// Gives what waits for the module a turn before the next session begins.
	await Promise.resolve();
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	calls.length = 0;
	const line = status.write({ ...opened, viewid: 5 });
	await Connection.latest.says(line, 'new:');
	expect(calls).toEqual(['initTextInput', 'addLayer', line, 'unblockUI', 'new:', 'messagesdone']);
});

test('takes over the connection that the page opened early, unless it has closed', () => {
	const early = new Connection('early');
	early.readyState = Connection.OPEN;
	socket.connect(early as unknown as WebSocket);
	// An open connection fires no `onopen` any more, so `connect` begins the session itself. After
	// `breaks` its state is above `OPEN`, and `connect` makes a new one.
	expect(early.sent).toEqual([load()]);

	early.breaks();
	socket.connect(early as unknown as WebSocket);
	expect(Connection.latest).not.toBe(early);
});

test("a native app's connection lasts: each session takes it again", () => {
	const sent: unknown[] = [];
	const close = vi.fn();
	const shell = { readyState: 1, close, send: (message: unknown) => sent.push(message) };
	window.socket = shell as unknown as WebSocket;
	socket.connect(window.socket);
	socket.connect();
	// Two load requests on the same object, no close between them and no `Connection` made:
	// `connect` passes the shell's object to `_letGo` as the lasting one. `close` passes none, so
	// that there it is closed after all.
	expect([sent, close.mock.calls, Connection.all]).toEqual([[load(), load()], [], []]);
	socket.close();
	expect(close).toHaveBeenCalled();
});

test("a session on a native app's connection goes on once it has been taken up again", () => {
	vi.useFakeTimers();
	const sent: unknown[] = [];
	window.socket = { readyState: 1, close() {}, send: (message: unknown) => sent.push(message) } as never;
	socket.connect(window.socket);
	socket.reconnect();
	// A minute is twice the longest silence that the watch allows, and still no third load request
	// goes out.
	vi.advanceTimersByTime(60_000);
	expect(sent).toEqual([load(), load()]);
});

test('handles what has arrived in one batch, and skips what it can not read', async () => {
	const errors = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	const connection = await openDocument();
	// In a binary message the text ends at the first line break and the rest is payload: the layer
	// gets "delta: x=1" and the bytes 97 and 98, for "ab".
	const bytes = new TextEncoder().encode('delta: x=1\nab').buffer;
	// The JSON of the second message is cut off. It costs one logged error, and what follows it in
	// the batch is handled all the same.
	await connection.says('first:', 'progress: {"sta', 'invalidatetiles: EMPTY', bytes, 'no prefix');
	expect(calls).toEqual([
		'at once: invalidatetiles: EMPTY',
		'first:',
		['delta: x=1', new Uint8Array([97, 98])],
		'no prefix',
		'messagesdone',
	]);
	expect(errors).toHaveBeenCalledTimes(1);
});

test('a broken line ahead of the first status costs nothing but itself, also after a wait', async () => {
	const errors = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	socket.connect();
	Connection.latest.breaks();
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	calls.length = 0;
	await Connection.latest.says('broken:', 'second:', status.write(opened));
	expect(calls.slice(-3)).toEqual(['unblockUI', 'second:', 'messagesdone']);
	expect(errors).toHaveBeenCalledTimes(1);
});

test('a session is taken up while the user is away', async () => {
	const connection = await openDocument();
	app.idleHandler._active = false;
	socket.sendMessage('first');
	connection.breaks();
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	await Connection.latest.says(status.write(opened));
	socket.sendMessage('second');
	// While `_opening` is set everything leaves, so the load request and the click for the caret
	// go out though nobody is there. "first" and "second" fall outside that time and are dropped
	// by `sendMessage`, since neither is something that leaves at rest.
	const taken = [load(), 'buttondown', 'buttonup', 'userinactive'];
	expect([...connection.sent, ...Connection.latest.sent]).toEqual([load(), ...taken]);
	expect(calls).not.toContain('blockUI');
});

test.each(['beforeinput', 'drop'])('what comes without a key or press wakes the page: %s', async (type) => {
	const connection = await openDocument();
	vi.spyOn(RenderManager, 'askAgain').mockImplementation(() => {});
	Object.assign(map, { focus() {} });
	Object.assign(map.uiManager, { pushThemeToCore() {} });
	app.idleHandler.watch(map);
	app.idleHandler._active = false;
	document.body.dispatchEvent(new Event(type, { bubbles: true }));
	// The letter is the proof that the page is awake: `sendMessage` would drop it while the idle
	// handler is inactive.
	socket.sendMessage(letter);
	expect(connection.sent).toContain(letter);
});

test('while the document goes to another server people read, and come back to it there, or by the controller', async () => {
	const connection = await openDocument();
	const permissions: string[] = [];
	const setPermission = (_permission: string) => {
		Object.assign(map, { _permission });
		permissions.push(_permission);
	};
	Object.assign(map, { _permission: 'edit', setPermission });
	Object.assign(map.uiManager, { closeSnackbarWithLabel() {} });
	// Only with this does `_address` put the route token into the address, where the test reads
	// it.
	window.indirectSocket = true;
	const fetched = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('asked'));
	await connection.says(handover.write({ state: 'begins' }));
	await connection.says(handover.write({ state: 'moved', routeToken: 'told' }));
	await resume(status.write(opened));
	expect(Connection.latest.url).toContain('RouteToken=told');
	// The token came with the "moved" message, so nothing had to be fetched. Editing is taken away
	// when the handover begins and given back in the new session.
	expect([fetched.mock.calls.length, permissions]).toEqual([0, ['readonly', 'edit']]);

	// The next server never says that it has the document.
	vi.useFakeTimers();
	socket.handover.follow({ state: 'begins' });
	// When the whole time for a handover has passed, the page asks for the token itself; the
	// mocked `fetch` answers "asked", which then shows in the address. Real timers return before
	// the poll, which has to wait for that answer.
	vi.advanceTimersByTime(Socket.MigrationTimeoutMs);
	vi.advanceTimersByTime(200);
	vi.useRealTimers();
	await expect.poll(() => Connection.latest.url).toContain('RouteToken=asked');
	expect(permissions).toEqual(['readonly', 'edit', 'readonly', 'edit']);
	window.indirectSocket = false;
});

test('who comes back to a document that was put away has it opened once, and what they typed follows the caret', async () => {
	const connection = await openDocument();
	app.idleHandler._active = false;
	await connection.says('documentidle');
	connection.breaks();
	window.dispatchEvent(new Event('online'));
	// A document that was put away is not opened again by a drop and a returning network, but only
	// by the person, in the next step.
	expect(Connection.all).toHaveLength(1);

	app.idleHandler.notifyActive();
	socket.sendMessage(letter);
	app.idleHandler.notifyActive();
	socket.sendMessage(letter.replace('7', '8'));
	expect(Connection.all).toHaveLength(2);
	// The letters were typed as 7 and 8. With the counter at 9 when the view is new, they leave as
	// 10 and 11, behind the click that puts the caret back. Coming back twice made one connection,
	// not two.
	app.file.inputSequence = 9;
	Connection.latest.opens();
	await Connection.latest.says(status.write(opened));
	const [tenth, eleventh] = [10, 11].map((number) => letter.replace('7', String(number)));
	expect(Connection.latest.sent).toEqual([load(), 'buttondown', 'buttonup', tenth, eleventh]);
	expect(snackbars).toEqual([]);
});

test('who comes back while the next session begins loses no letter, though the server has forgotten the view', async () => {
	const connection = await openDocument();
	app.idleHandler._active = false;
	connection.breaks();
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	app.idleHandler.notifyActive();
	socket.sendMessage(letter);
	await Connection.latest.says(status.write(opened));
	// The letter was typed between the load request and the status. It gets the next number after
	// 7, and no warning is shown because it is not lost.
	expect(Connection.latest.sent.at(-1)).toBe(letter.replace('7', '8'));
	expect(snackbars).toEqual([]);
});

test.each([
	['Dead', true],
	['Process', true],
	['ß', true],
	['Delete', false],
])('the key %s goes on to the document that it wakes: %s', async (key, goesOn) => {
	await openDocument();
	Object.assign(map, { focus() {} });
	Object.assign(map.uiManager, { pushThemeToCore() {} });
	vi.spyOn(RenderManager, 'askAgain').mockImplementation(() => {});
	app.idleHandler.watch(map);
	Object.assign(app.idleHandler, { _active: false, _dimming: document.createElement('dialog') });
	const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
	// `dispatchEvent` returns false when a handler has prevented the default. Keys that write or
	// compose text go on, "Delete" is swallowed, and either kind wakes the page.
	expect(document.body.dispatchEvent(event)).toBe(goesOn);
	expect(app.idleHandler._active).toBe(true);
});

test('tries again with growing waits until the server is back', async () => {
	const connection = await openDocument();
	vi.useFakeTimers();
	connection.breaks();
	// Most drops heal before anybody has to know.
	vi.advanceTimersByTime(99);
	expect(calls).toEqual([]);

	// Starts at 99 because that much of the first wait has already passed above. Each wait is one
	// and a half times the one before, up to 5000, and the fraction is carried along: 337.5 gives
	// 506.25, where a cut 337 would give 505.
	const waits = [99];
	for (let attempt = 0; attempt < 12; attempt++) {
		const { length } = Connection.all;
		while (Connection.all.length === length) {
			vi.advanceTimersByTime(1);
			waits[attempt]++;
		}
		waits.push(0);
		Connection.latest.breaks();
	}
	// The last entry belongs to a wait that was not measured.
	waits.pop();
	expect(calls).toContain('blockUI');
	expect(waits).toEqual([100, 150, 225, 337, 506, 759, 1139, 1708, 2562, 3844, 5000, 5000]);

	const attempts = Connection.all.length;
	// The browser's word that the network is back cuts the current wait short.
	window.dispatchEvent(new Event('online'));
	expect(Connection.all.length).toBe(attempts + 1);
});

test.each([
	[true, ['unblockUI']],
	[
		undefined,
		[
			...['read out: true', 'follow 4', 'buttondown 1500 3150', 'buttonup 1500 3150', 'follow nobody'],
			'unblockUI',
		],
	],
])('takes the document up again; the server kept the view: %s', async (reattached, restored) => {
	(await openDocument()).breaks();
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	const line = status.write({ ...opened, viewid: 4, reattached });
	await Connection.latest.says(line);
	expect(Connection.latest.sent[0]).toBe(load());
	// A busy machine may take so long that the page says so.
	const done = calls.filter((call) => call !== 'blockUI');
	expect(done).toEqual(['removeAllViews', line, ...restored, 'messagesdone']);

	// Without a kept view, the page follows its caret again once that is back in its place.
	calls.length = 0;
	// Number 6 belongs to older input and changes nothing. Only after 7 does the page follow its
	// own view again; following sooner would take it along before the caret is back.
	await Connection.latest.says(answer(6), answer(7));
	const follows = reattached ? [] : ['follow 4'];
	expect(calls).toEqual([answer(6), answer(7), ...follows, 'messagesdone']);
});

/**
 * Stands above the next table, which calls it while the module loads.
 */
const answer = (inputSequence: number) => `invalidatecursor: {"viewId":3,"inputSequence":${inputSequence}}`;

// A letter counts as arrived when its own number 7 is answered, not with 6. A mouse press has a
// number too but is no typing, and a blob has none and counts as missing. In no case is the input
// sent again to the new view.
test.each([
	['unanswered', [letter], [], 1],
	['answered', [letter], [answer(7)], 0],
	['an older one answered', [letter], [answer(6)], 1],
	['no typing', ['mouse type=buttondown sequence=7'], [], 0],
	['a paste', [new Blob()], [], 1],
])(
	'says that the last input may be missing when the view is gone: %s',
	async (_case, input, answers, warnings) => {
		const connection = await openDocument();
		for (const message of input) socket.sendMessage(message);
		// Not awaited: the line drops in the same turn, and an answer that has arrived by then
		// still counts.
		for (const data of answers) connection.onmessage?.({ data });
		connection.breaks();
		await resume(status.write(opened));
		expect([snackbars.length, Connection.latest.sent]).toEqual([
			warnings,
			[load(), 'buttondown', 'buttonup'],
		]);
	},
);

test('what a new view is told at its start is not missing, and arrives also when the line drops again', async () => {
	hasCaret = false;
	const opensSidebar = 'vyx .vyx:SidebarShow';
	// Only a session that replaces a lost one sends this, so the first opening stays without it.
	map.on('viewreplaced', () => socket._reconnecting && socket.sendMessage(opensSidebar));
	(await openDocument()).breaks();
	await resume(status.write(opened));
	expect([snackbars, Connection.latest.sent]).toEqual([[], [load(), opensSidebar]]);
	Connection.latest.breaks();
	// With `received` at 0 the server has taken in nothing since the view was made, so the sidebar
	// command is sent once more. The view was kept, so the handler above does not add a second
	// one.
	await resume(status.write({ ...opened, reattached: true, received: 0 }));
	expect(Connection.latest.sent).toEqual([load(), opensSidebar]);
});

test('a view that was kept gets what the server has not applied, in its order, before anything newer', async () => {
	const connection = await openDocument();
	const insertion = 'insertfile name=picture.png type=graphic';
	const [first, second, third, late] = [8, 9, 10, 12].map((n) => letter.replace('7', String(n)));
	for (const message of [letter, first, second]) socket.sendMessage(message);
	connection.breaks();
	socket.sendMessage(third);
	Object.assign(app.file, { inputSequence: 10 });
	socket.sendWhenHeard(insertion);
	// The server has taken in two messages, the letters 7 and 8, so 9 and 10 are sent again. The
	// picture waits for the end of the reconnection and comes after them, and 12 was typed last.
	await resume(status.write({ ...opened, reattached: true, received: 2 }));
	socket.sendMessage(late);
	expect([calls.includes('unblockUI'), snackbars]).toEqual([true, []]);
	expect(Connection.latest.sent).toEqual([load(), second, third, insertion, late]);
});

test('a picture that waits for the connection would be lost with the page', async () => {
	const connection = await openDocument();
	expect(socket.wouldLoseWork()).toBe(false);
	connection.breaks();
	socket.sendWhenHeard('insertfile name=picture.png type=graphic');
	// What `sendWhenHeard` holds back counts as work by itself, whatever the outbox has. Once the
	// session is taken up again it has been sent.
	expect(socket.wouldLoseWork()).toBe(true);
	await resume(status.write({ ...opened, reattached: true, received: 0 }));
	expect(socket.wouldLoseWork()).toBe(false);
});

test('what has no answer when the connection drops can be asked for again, and so can what was asked since', async () => {
	const requests = new RequestTracker();
	const ask = () => requests.request('picture', () => {});
	const connection = await openDocument();
	ask();
	connection.breaks();
	expect(requests.isOut('picture')).toBe(false);
	// Asked in the gap between two connections, after the drop has already cleared the tracker.
	// The opening of the next connection therefore has to clear it again, or the picture would
	// count as asked for without ever arriving.
	ask();
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	expect(requests.isOut('picture')).toBe(false);
});

test('a connection that has died without a word is given up, once it owes an answer', async () => {
	const connection = await openDocument();
	vi.useFakeTimers();
	vi.advanceTimersByTime(60_000);
	socket.sendMessage(letter);
	vi.advanceTimersByTime(20_000);
	// It lives, however slowly.
	connection.onmessage?.({ data: 'first:' });
	vi.advanceTimersByTime(20_000);
	socket.sendMessage(letter);
	expect(calls).toEqual([]);
	expect(connection.closedWith).toBeUndefined();
	// Nothing was owed in the first minute, so silence did no harm. The message restarted the
	// watch, but the second letter did not, since an answer was already due. That makes 31.2
	// seconds since the message: 30 of silence and 1 for answers that a busy page has not heard
	// yet.
	vi.advanceTimersByTime(11_200);
	// The server must not take it for the end.
	expect(connection.closedWith).toBeGreaterThanOrEqual(4000);
});

test('and sooner where the server says what has arrived, unless something large is on its way', async () => {
	const connection = await openDocument();
	// From here on the outbox expects receipts, which shortens the allowed silence from 30 seconds
	// to 7.
	socket.outbox.takeUp(0);
	vi.useFakeTimers();
	connection.bufferedAmount = 9_000_000;
	socket.sendMessage(new Blob());
	// The watch looks every 7 seconds and begins anew while the unsent amount has fallen. After 54
	// seconds nothing is left; at 56 it still sees the fall from one million to 0, at 63 it sees
	// no change, and at 64 it gives up, within the 20 seconds below.
	for (let i = 0; i < 9; i++) {
		vi.advanceTimersByTime(6000);
		connection.bufferedAmount -= 1_000_000;
	}
	expect(connection.closedWith).toBeUndefined();
	vi.advanceTimersByTime(20_000);
	expect(connection.closedWith).toBeGreaterThanOrEqual(4000);
});

test('a refused document is not asked for again', async () => {
	const messages: (string | undefined)[] = [];
	map.on('blockUI', ({ message }) => messages.push(message));
	socket.connect();
	Connection.latest.opens();
	await Connection.latest.says('error: cmd=load kind=accessdenied');
	Connection.latest.breaks();
	expect(messages).toEqual(['The document could not be loaded because access to it was denied.']);
});

test('a document that is refused after a drop stays refused, and the page says why', async () => {
	const messages: (string | undefined)[] = [];
	map.on('blockUI', ({ message }) => messages.push(message));
	(await openDocument()).breaks();
	await resume('error: cmd=load kind=accessdenied');
	Connection.latest.breaks();
	// Real time, well beyond the 100 milliseconds of a first wait, so that another attempt or a
	// second message would have shown by now.
	await new Promise((done) => setTimeout(done, 1100));
	expect(messages).toEqual(['The document could not be loaded because access to it was denied.']);

	const attempts = Connection.all.length;
	app.idleHandler._active = false;
	// Coming back to the page does not open a refused document either.
	app.idleHandler.notifyActive();
	expect(Connection.all).toHaveLength(attempts);
});

/**
 * The page id stays the same for the life of a socket, so the request reads the same in each
 * session of a test.
 */
function load(): string {
	return `load url=a%20b pageid=${socket._pageId}`;
}

/** The line is back, and the server answers. */
async function resume(...messages: string[]): Promise<void> {
	// The socket answers this event with a new connection at once, without its wait, so `latest`
	// below is already that one.
	window.dispatchEvent(new Event('online'));
	Connection.latest.opens();
	await Connection.latest.says(...messages);
}

async function openDocument(): Promise<Connection> {
	socket.connect();
	const connection = Connection.latest;
	connection.opens();
	await connection.says(status.write(opened));
	// Only `calls` is emptied. The load request stays the first entry in `sent`, which is why
	// tests skip it with `slice(1)`.
	calls.length = 0;
	return connection;
}

test('a server that has lost the view can ask for a password before it opens the document again', async () => {
	const connection = await openDocument();
	connection.breaks();
	socket.sendMessage(letter);
	const question = 'jsdialog: {"id":1,"jsontype":"dialog"}';
	await resume(question);
	const answer = 'dialogevent 1 {"id":"password","cmd":"change","data":"a","type":"edit"}';
	socket.sendMessage(answer);
	// No status has come yet, but the password has to reach the server before one can. The letter
	// typed during the drop has no view to go to any more; it is not sent, and one warning says
	// so.
	expect([Connection.latest.sent, snackbars.length]).toEqual([[load(), answer], 1]);
});

test('what the user did goes ahead of the news that the page has taken in since', async () => {
	const connection = await openDocument();
	// `sendLatestInput` may hold a selection back. `sendMessage` lets waiting input go before
	// anything that is not a mere request, so the second selection still leaves ahead of the
	// receipt for the sheet's geometry.
	for (const row of [1, 2]) sendLatestInput(selectCellRange.write({ from: [0, row], to: [0, row] }));
	socket.sendMessage(sheetGeometryTaken.write({ number: 1 }));
	const words = connection.sent.slice(1).map((line) => leadingWord(String(line)));
	expect(words).toEqual(['selectcellrange', 'selectcellrange', 'sheetgeometrytaken']);
});

test('a new token reaches the server also while nobody is at the page: it saves the document with it', async () => {
	const connection = await openDocument();
	Object.assign(map.uiManager, { closeSnackbarWithLabel() {} });
	app.idleHandler._active = false;
	socket.replaceAccessToken('new', 0);
	// `sendMessage` drops most things while nobody is there, but lets a message with the prefix of
	// the access token through.
	expect(connection.sent.slice(1)).toEqual(['accesstoken token=new ttl=0']);
});

test('the warning that the session ends goes when the host brings a new token', async () => {
	vi.useFakeTimers();
	const warnings: string[] = [];
	Object.assign(map.uiManager, {
		showSnackbar: (text: string) => warnings.push(text),
		closeSnackbarWithLabel: (text: string) => warnings.splice(warnings.indexOf(text), 1),
	});
	socket.replaceAccessToken('old', Date.now() + 60_000);
	// Ten seconds are left of the first token's minute, and the warning is up. The fake clock
	// moves `Date.now` as well, so the new token runs for a full minute from here.
	vi.advanceTimersByTime(50_000);
	expect(warnings).toHaveLength(1);
	socket.replaceAccessToken('new', Date.now() + 60_000);
	expect(warnings).toEqual([]);
});
