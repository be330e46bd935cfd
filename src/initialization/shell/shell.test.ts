/*
 * Drives `startInShell` from outside, with a fake document view, bridge and collaboration client,
 * and checks what reaches them. Nearly everything is written to `calls` in the order it happens,
 * so a test compares either the whole record or the names it picks from it. Time is faked: uploads
 * and waits move only when a test advances the clock. What is to fail is queued in `uploads` and
 * `signIns` before the action that meets it. Tests about saves call `openRemote` first, and then
 * fire the engine's save results by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DocEvents } from '../../app/DocEvents';
import { app } from '../../core/app';
import { Evented } from '../../core/Evented';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { Bridge, CollabClient, CollabNotice, RemoteInfo } from '../nativeShell';
import { PageParameters } from '../PageParameters';
import { setPageGlobals } from '../pageGlobals';
import { serverOf } from './bridge';
import { startInShell } from './start';

const remote: RemoteInfo = {
	wopiSrc: 'https://storage/files/1',
	accessToken: 'secret',
	vexaServer: 'https://server',
	vexaPath: '/office/browser/dist/vexa.html',
};
const bytesOf = (text: string) => new TextEncoder().encode(text);

/** What reaches the user, the shell, the engine and the server, in order. */
let calls: unknown[][];
let collab: CollabClient;
let notify: ((notice: CollabNotice) => void)[];
let end: AbortController;
/** What the next calls of the collaboration client fail with; an empty record for one that succeeds. */
let uploads: object[];
let signIns: object[];
let savedText: string;

/**
 * `void` drops the new length that `push` gives, so that a noted function returns undefined.
 */
const note =
	(name: string) =>
	(...values: unknown[]) =>
		void calls.push([name, ...values]);
const named = (...names: string[]) => calls.filter(([name]) => names.includes(name as string));

/**
 * Takes one record for each call, so `[{ status: 500 }]` fails the first call and lets the second
 * succeed, as an empty queue does. The record itself is thrown, not an `Error`, which keeps its
 * `status` readable.
 */
async function next(failures: object[]): Promise<void> {
	const failure = failures.shift();
	if (failure && Object.keys(failure).length) throw failure;
}

beforeEach(() => {
	vi.useFakeTimers();
	vi.spyOn(app.console, 'log').mockImplementation(() => {});
	vi.spyOn(app.console, 'error').mockImplementation(() => {});
	setPageGlobals();
	calls = [];
	notify = [];
	uploads = [];
	signIns = [];
	savedText = 'saved';
	end = new AbortController();
	const client = {
		signedIn: true,
		left: false,
		switchedToServer: false,
		editingActive: false,
		isLocalEdit: () => true,
		fetchFile: async () => ({ url: 'data:,file', filename: 'a.odt', fileInfo: { UserCanWrite: true } }),
		async uploadFile(bytes: Uint8Array, force: boolean) {
			note('upload begins')(new TextDecoder().decode(bytes), force);
			// The upload lasts 100 ms of faked time, long enough for another save to arrive
			// meanwhile. Two that overlapped would show as two "upload begins" in a row. A failing
			// one notes its end as well, because the failure is thrown after it.
			await new Promise((done) => setTimeout(done, 100));
			note('upload ends')();
			await next(uploads);
		},
		async connect(...values: string[]) {
			note('connect')(...values);
			await next(signIns);
			// Reached only when `next` hasn't thrown, so a failed sign-in leaves the client signed
			// out.
			Object.assign(collab, { signedIn: true });
		},
		addNotificationListener: (listener: (notice: CollabNotice) => void) => notify.push(listener),
		sendMessage: note('sendMessage'),
		resendRequests: note('resendRequests'),
		checkForSleep() {},
		dropSilentConnection() {
			// Signed out before the handler runs, so that the handler finds the connection already
			// gone.
			Object.assign(collab, { signedIn: false });
			collab.onDisconnect?.();
		},
	};
	collab = client as unknown as CollabClient;
	// The answers come at once, within the call. There is no `applyAccountPresetList`, so the sync
	// of account presets returns early and adds nothing to `calls`, and no `useServerEditor`,
	// which one case below relies on.
	const bridge: Partial<Bridge> = {
		getRemoteInfo: (answer) => answer(JSON.stringify(remote)),
		writeRemoteDocFile(name, bytes, answer) {
			note('write')(name, atob(bytes));
			answer('/tmp/a.odt');
		},
		// `savedText` is read at each call, so a test can change what the next save uploads; an
		// empty one is a copy that can't be read.
		readLocalDocBytes: (answer) => answer(btoa(savedText)),
	};
	Object.assign(window, {
		ThisIsAnApp: true,
		ThisIsTheQtApp: true,
		bridgeReady: true,
		bridge,
		collab,
		socket: { readyState: 1 },
		postMobileMessage: note('shell'),
		brandProductName: 'Vexa',
	});
	Object.assign(app, {
		definitions: {},
		events: new DocEvents(),
		setPermission: note('setPermission'),
	});
});

afterEach(() => {
	// Comes before the real timers return: on this signal `Uploads` clears its retry timer, which
	// was made with the faked ones.
	end.abort();
	vi.useRealTimers();
	vi.restoreAllMocks();
	for (const name of [
		...['ThisIsAnApp', 'ThisIsTheQtApp', 'ThisIsTheEmscriptenApp', 'druvRemotePage', 'bridgeReady', 'bridge'],
		...['collab', 'socket', 'postMobileMessage', '_druvRemoteInfo', 'docURL', 'switchToServerMode'],
		...['_switchToServerAfterSave', '_druvForceNextUpload', 'createOnlineModule', 'collabSaveToServer'],
	]) {
		Reflect.deleteProperty(window, name);
	}
});

/** The document view with all that the start calls; the rest is noted. */
function start(options = {}, query = ''): DocumentView {
	window.vexaParams = new PageParameters(query);
	const snackbars = new Map<string, unknown[]>();
	const map = Object.assign(new Evented<MapEvents>(), {
		signal: end.signal,
		options: { doc: 'file', docParams: {}, ...options },
		wopi: {},
		hideBusy() {},
		isEditMode: () => true,
		// Notes the socket only when it is the page's present one, and `false` for another.
		// Undefined in an expected call therefore means that none was passed and that the page has
		// none.
		loadDocument: (socket?: object) =>
			note('loadDocument')(map.options.doc, socket === window.socket && socket),
		uiManager: {
			initializeBackstageView: note('backstage'),
			hasSnackbar: (label: string) => snackbars.has(label),
			closeSnackbarWithLabel: (label: string) => snackbars.delete(label),
			// Keeps what follows the label, so that a test can call the handler among these
			// values.
			showSnackbar(label: string, ...values: unknown[]) {
				note('offline')();
				snackbars.set(label, values);
			},
		},
		...Object.fromEntries(
			['_nativeSaveSucceeded', '_nativeSaveFailed', '_showConflictOfUploadRetry'].map((name) => [
				name,
				note(name),
			]),
		),
		editingTogether: Object.fromEntries(
			['tellOfEditing', 'onUserJoined', 'onUserLeft', 'onOtherEditing'].map((name) => [name, note(name)]),
		),
		_closeUploadFailedPrompt() {},
		snackbars,
	});
	map.on('wopiprops', () => note('wopiprops')());
	startInShell({
		map: map as unknown as DocumentView,
		initUI: note('initUI'),
		endWithPage: note('endWithPage'),
	});
	return map as unknown as DocumentView;
}

/** Lets everything happen that needs no timer. */
const settle = () => vi.advanceTimersByTimeAsync(0);

/**
 * The fetch of the `data:` address isn't driven by the faked clock, so real time runs until the
 * document is loaded, and the clock is faked again for the uploads that follow.
 */
async function openRemote(): Promise<DocumentView> {
	const map = start();
	// A download is no timer.
	vi.useRealTimers();
	await expect.poll(() => named('loadDocument')).toHaveLength(1);
	vi.useFakeTimers();
	return map;
}

const save = (map: DocumentView, result = {}) =>
	map.fire('commandresult', { commandName: '.vyx:Save', success: true, ...result });

test('a document on this computer is opened once the bridge can be called', async () => {
	Object.assign(window, { bridgeReady: false });
	// An empty answer means that the document isn't remote: the page is built and the engine's
	// document loaded, with no fetch and no local copy.
	window.bridge!.getRemoteInfo = (answer) => answer('');
	start();
	await settle();
	expect(calls).toEqual([['endWithPage'], ['shell', 'SYNCSETTINGS']]);
	window.dispatchEvent(new Event('bridgeready'));
	await settle();
	expect(calls.slice(2)).toEqual([['initUI'], ['loadDocument', 'file', window.socket]]);
});

test('a remote document is copied to this computer, and the copy opened', async () => {
	collab.fetchFile = async (...values) => {
		note('fetchFile')(...values);
		// Without `UserCanWrite` the document must become read-only, and that before `initUI`,
		// since the bars depend on it.
		return { url: 'data:,file', filename: 'a.odt', fileInfo: {} };
	};
	await openRemote();
	expect(calls.slice(2)).toEqual([
		['fetchFile', remote.wopiSrc, 'secret', 'https://server/office'],
		['setPermission', 'readonly'],
		['wopiprops'],
		['initUI'],
		['write', 'a.odt', 'file'],
		['shell', 'HULLO'],
		['loadDocument', 'file:///tmp/a.odt', window.socket],
	]);
	expect(document.title).toBe('a.odt - Vexa');
});

// The path counts up to `/browser/`. At position 0 nothing is left of it. Where it is missing,
// `indexOf` gives -1, which is raised to 0; `slice(0, -1)` would keep all but the last character.
test.each([
	['/browser/x', 'https://server'],
	['/other/x', 'https://server'],
	[undefined, 'https://server'],
])('the server of the editor page %s', (vexaPath, server) => {
	expect(serverOf({ ...remote, vexaPath })).toBe(server);
});

test.each([
	['no JSON', 'oops', {}, ['shell', expect.stringMatching(/^REMOTEBOOTSTRAPFAILED .*JSON/)]],
	[
		'too old, and the shell has no other',
		'',
		{ tooOld: 'server', message: 'old' },
		['shell', 'REMOTEBOOTSTRAPFAILED old'],
	],
	['no copy allowed', '', { cleanExport: false }, ['loadDocument', remote.wopiSrc, undefined]],
])('a remote document that can not be copied: %s', async (_case, info, failure, last) => {
	// An empty `info` keeps the bridge's usual answer. With "oops" the parsing fails before
	// `fetchFile` is called, so the empty failure of that case is never used.
	if (info) window.bridge!.getRemoteInfo = (answer) => answer(info);
	collab.fetchFile = () => Promise.reject(failure);
	const map = start();
	await settle();
	expect(calls.at(-1)).toEqual(last);
	if (last[0] !== 'loadDocument') return;
	// The server's editor needs a connection of its own, so the one to the local engine must be
	// gone, and addresses must now lead to the server.
	expect(window.socket).toBeUndefined();
	expect(map.options).toMatchObject({ server: 'wss://server', docParams: { access_token: 'secret' } });
	expect(window.makeHttpUrl('/x')).toBe('https://server/office/x');
});

test('saves are uploaded one after the other, and the page that closes says that they are', async () => {
	Object.assign(window, { druvRemotePage: {} });
	const map = await openRemote();
	calls = [];
	window.dispatchEvent(new Event('pagehide'));
	save(map);
	// The upload hasn't begun yet, but the save already counts as pending while its bytes are
	// being read.
	window.dispatchEvent(new Event('pagehide'));
	await settle();
	savedText = 'saved again';
	save(map, { isAutosave: true });
	// Just enough for both: the second upload waits for the first, so they run from 0 to 100 ms
	// and from 100 to 200 ms.
	await vi.advanceTimersByTimeAsync(200);
	window.dispatchEvent(new Event('pagehide'));
	expect(calls).toEqual([
		['shell', 'REMOTEUNSAVED uploadpending=0'],
		['shell', 'REMOTEUNSAVED uploadpending=1'],
		['upload begins', 'saved', false],
		['upload ends'],
		['_nativeSaveSucceeded', false],
		['upload begins', 'saved again', false],
		['upload ends'],
		['_nativeSaveSucceeded', true],
		['shell', 'REMOTEUNSAVED uploadpending=0'],
	]);
});

test('a remote document closes once the storage has it all, and stays open when that fails', async () => {
	Object.assign(window, { druvRemotePage: {} });
	const map = await openRemote();
	map.save = note('save');
	Object.assign(app, { isReadOnly: () => false, file: { modified: true } });
	const closed = vi.fn();
	// An earlier save has not reached the storage yet, and something was written since.
	save(map);
	// Asks for the first of the two saves. The second is asked for when the earlier upload ends
	// and the document is still modified, since that upload lacks the latest changes.
	map._saveAndClose!(closed);
	await vi.advanceTimersByTimeAsync(200);
	expect([named('save'), closed.mock.calls]).toEqual([Array(2).fill(['save', false, true]), []]);
	// Now the save holds everything, so the page closes as its upload ends: not yet after 50 ms,
	// but by 150 ms.
	Object.assign(app.file, { modified: false });
	save(map);
	await vi.advanceTimersByTimeAsync(50);
	expect(closed).not.toHaveBeenCalled();
	await vi.advanceTimersByTimeAsync(100);
	expect(closed).toHaveBeenCalledOnce();

	// The failure of this save withdraws the wish to close. Neither the retry, which succeeds
	// within the first 5 seconds, nor the next save may then call `closed` a second time.
	uploads = [{ status: 500 }];
	map._saveAndClose!(closed);
	save(map);
	await vi.advanceTimersByTimeAsync(5000);
	save(map);
	await vi.advanceTimersByTimeAsync(5000);
	expect(closed).toHaveBeenCalledOnce();
});

test('a failed upload is tried again with growing waits, until the storage has another version', async () => {
	const map = await openRemote();
	// Seven failures that pass and one that doesn't make eight uploads: the save's own and seven
	// retries. The conflict ends the series.
	uploads = [...Array(7).fill({ status: 500, message: 'down' }), { status: 409, message: 'newer' }];
	save(map);
	const begun: number[] = [];
	for (let second = 0; second < 300; second++) {
		const before = named('upload begins').length;
		await vi.advanceTimersByTimeAsync(1000);
		if (named('upload begins').length > before) begun.push(second);
	}
	// Subtracts from each start the one before it, as `at` lags by one after the `slice`. The
	// uploads' own 100 ms add up to 0.7 s by the eighth start, too little to shift the whole
	// seconds.
	expect(begun.slice(1).map((second, at) => second - begun[at])).toEqual([2, 4, 8, 16, 32, 60, 60]);
	// The retries that fail with 500 stay silent: the user hears of the failed save and then only
	// of the conflict.
	expect(named('_nativeSaveFailed', '_showConflictOfUploadRetry')).toEqual([
		['_nativeSaveFailed', false, 'down', undefined, true],
		['_showConflictOfUploadRetry', 'newer'],
	]);
});

test('an upload without a valid token waits for the next one; until then nothing counts as saved', async () => {
	const map = await openRemote();
	uploads = [{ status: 403 }, { status: 403 }];
	save(map);
	await vi.advanceTimersByTimeAsync(100_000);
	// A 403 sets no timer, so even 100 seconds bring no second try.
	expect(named('upload begins')).toHaveLength(1);
	// The engine has nothing new to write, but its last save is still missing in the storage, so
	// "unmodified" must upload again instead of reporting success.
	save(map, { success: false, result: { value: 'unmodified' } });
	await vi.advanceTimersByTimeAsync(1000);
	expect(named('upload begins')).toHaveLength(2);
	for (const listener of notify) listener({ type: 'access_token', accepted: true });
	await vi.advanceTimersByTimeAsync(1000);
	expect(named('upload begins')).toHaveLength(3);
	// The third upload does succeed, but as a retry, which closes the prompt of the failure and
	// doesn't report a save.
	expect(named('_nativeSaveSucceeded')).toEqual([]);
});

test.each([
	[
		'the engine could not write',
		{ success: false, result: { value: 'disk full' } },
		{},
		[false, 'disk full'],
	],
	[
		'nothing to read',
		{ isAutosave: true },
		{ savedText: '' },
		[true, 'The saved document could not be read.', undefined, true],
	],
	['a newer version', {}, { status: 409, message: 'newer' }, [false, 'newer', { wasSwitching: false }, true]],
])('a save that fails: %s', async (_case, result, failure, told) => {
	const map = await openRemote();
	// Empty bytes from the shell end the save before any upload, so the record queued on the next
	// line isn't thrown in that case.
	if ('savedText' in failure) savedText = '';
	uploads = [failure];
	save(map, result);
	await vi.advanceTimersByTimeAsync(100_000);
	expect(named('_nativeSaveFailed', '_nativeSaveSucceeded')).toEqual([['_nativeSaveFailed', ...told]]);
	// 100 seconds are far longer than the first wait of a retry, so a conflict, or a save that
	// never came to an upload, must have planned none.
	expect(named('upload begins').length).toBeLessThan(2);
});

test('after the save that was asked for it, the document moves to the server', async () => {
	const map = await openRemote();
	// Both flags hold for one save only. The force is taken and reset before the upload, the
	// switch after it has succeeded.
	Object.assign(window, { _switchToServerAfterSave: true, _druvForceNextUpload: true });
	save(map);
	await vi.advanceTimersByTimeAsync(1000);
	// `slice(1)` drops the loading of the local copy. The others are told before the page moves.
	expect(named('upload begins', 'sendMessage', 'loadDocument').slice(1)).toEqual([
		['upload begins', 'saved', true],
		['sendMessage', { type: 'saved_and_switching' }],
		['loadDocument', remote.wopiSrc, undefined],
	]);
	expect([window._switchToServerAfterSave, window._druvForceNextUpload]).toEqual([false, false]);
});

test('a dropped connection comes back, and the user hears that it is gone until they close the notice', async () => {
	const map = await openRemote();
	calls = [];
	// Enough for the first four sign-ins; the fifth finds the queue empty and succeeds.
	signIns = Array(4).fill({ message: 'no network' });
	window.dispatchEvent(new Event('offline'));
	await settle();
	const { snackbars } = map as unknown as { snackbars: Map<string, unknown[]> };
	const [notice] = snackbars.values();
	await vi.advanceTimersByTimeAsync(2000);
	expect(named('connect', 'offline')).toEqual([
		['connect', remote.wopiSrc, 'secret', 'https://server/office'],
		['offline'],
		['connect', remote.wopiSrc, 'secret', 'https://server/office'],
	]);
	// The user closes it.
	snackbars.clear();
	// The seventh value after the label is called as the notice's closing. From then on further
	// failures must not show it again, though the sign-ins go on: three by now, and still one
	// notice.
	(notice[6] as () => void)();
	await vi.advanceTimersByTimeAsync(4000);
	expect([named('connect').length, named('offline').length]).toEqual([3, 1]);
	// Being online again tries at once instead of waiting. The first of these events uses up the
	// last failure, the second signs in, and a third must do nothing, as the connection is back.
	window.dispatchEvent(new Event('online'));
	await settle();
	window.dispatchEvent(new Event('online'));
	await settle();
	expect(named('connect')).toHaveLength(5);
	expect(calls.slice(-2)).toEqual([['tellOfEditing'], ['resendRequests']]);
	window.dispatchEvent(new Event('online'));
	expect(named('connect')).toHaveLength(5);
});

test('tells what the others in the document do', async () => {
	await openRemote();
	calls = [];
	const user = { name: '', id: 'u1', avatar: 'face' };
	for (const notice of [
		{ type: 'user_joined', user },
		{ type: 'user_joined' },
		{ type: 'editing_started', user: { ...user, name: 'Ann' } },
		{ type: 'user_left' },
		{ type: 'else', user },
	]) {
		// Goes to all listeners, as the client would. A notice of another type, or a `user_joined`
		// without its user, must leave no trace.
		for (const listener of notify) listener(notice);
	}
	expect(calls).toEqual([
		['onUserJoined', 'u1', 'face', 'u1'],
		['onOtherEditing', 'Ann', 'face'],
		['onUserLeft', undefined],
	]);
});

const docParams = { access_token: 'a b' };

test.each([
	['a local file', '', undefined, ['local', 'file']],
	['a copy', '?WOPISrc=x%3Fy', undefined, ['collab', 'data:,file']],
	[
		'no copy',
		'?WOPISrc=x%3Fy',
		{ message: 'down' },
		['server', encodeURIComponent('x?y&access_token=a%20b')],
	],
	['no copy allowed', '?WOPISrc=x%3Fy', { cleanExport: false }, undefined],
])('the engine inside the page opens %s', async (_case, query, failure, source) => {
	Object.assign(window, { ThisIsTheEmscriptenApp: true, ThisIsTheQtApp: undefined, bridge: undefined });
	// Only notes its arguments. The test itself reports the runtime as ready further down, which
	// is what loads the document.
	window.createOnlineModule = (module) => note('engine')(...module.arguments);
	if (failure) collab.fetchFile = () => Promise.reject(failure);
	start(query ? { doc: 'x?y', docParams } : {}, query);
	await settle();
	expect(named('engine')).toEqual(source ? [['engine', ...source]] : []);
	if (source) window.Module!.onRuntimeInitialized();
	expect(calls.slice(0, 2)).toEqual([['endWithPage'], ['initUI']]);
	// Holds on both roads: the engine's runtime loads the document, or the move to the server does
	// where no copy is allowed.
	expect(named('loadDocument')).toHaveLength(1);
	// A local file has no `collabSaveToServer`, so there is no upload to check.
	if (!query) return;
	uploads = [{ status: 500, message: 'down' }];
	const saving = window.collabSaveToServer!(bytesOf('saved'));
	await vi.advanceTimersByTimeAsync(100);
	// Must resolve although the upload fails: the engine counts the document as saved, and the
	// user hears of the failure through the document view.
	await saving;
	expect(calls.at(-1)).toEqual(['_nativeSaveFailed', false, 'down', undefined, true]);
});

test('the start screen has no document', async () => {
	start({}, '?starterMode=true');
	await settle();
	// Neither the bridge nor the engine is asked for a document, and the bars aren't built.
	expect(calls).toEqual([['backstage']]);
});
