/*
 * Drives an extension's frame with a real page in it, from both sides. The test posts objects to
 * the page, which passes them on to the frame as text or loads itself anew; text from the frame
 * comes back to the test in heard. Calls to the server are read from sent, and their answers are
 * fired on the map. Messages between windows arrive later, so most steps poll before the next one.
 */
import { beforeEach, expect, test } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import type { DocumentView } from '../../../map/DocumentView';
import { extensionCall, proxyReturn } from '../../../protocol/extensions';
import type { FromExtension, ToExtension } from '../../../protocol/windowMessages/extensionFrames';
import { ExtensionControl } from '../ExtensionControl';
import { ScriptServices } from '../ScriptServices';
import { ExtensionFrame } from './ExtensionFrame';

/** Says what the test has it say, and tells the test what it hears. */
const page = `data:text/html,<script>
	const tell = (what) => parent.postMessage(what, '*');
	onmessage = ({ data }) => {
		if (typeof data === 'string') tell({ heard: JSON.parse(data) });
		else if (data.say) tell(JSON.stringify(data.say));
		else location.reload();
	};
	onload = () => tell({ heard: 'load' });
</script>`;

let map: DocumentView;
let sent: string[];
let heard: unknown[];
let frame: ExtensionFrame;

/**
 * The page has to send it, since the frame drops messages whose source isn't its own window.
 */
const say = (say: FromExtension) => frame.window!.postMessage({ say }, '*');
const listen = (id: string) =>
	say({ msgId: 'Extension_Call', callId: id, kind: 'listen', name: 'modified', args: [id] });
/**
 * The id is 0 each time, as for a page that counts anew after loading, so calls from before and
 * after a reload collide.
 */
const callRemote = (name: string) =>
	say({ msgId: 'Extension_Call', callId: '0', kind: 'remote', name, args: [] });
const calls = () =>
	sent.filter((line) => line.startsWith('callextension')).map((line) => extensionCall.read(line));

async function callOf(name: string) {
	await expect.poll(() => calls().at(-1)?.name).toBe(name);
	return calls().at(-1)!;
}
const hears = (message: unknown) => expect.poll(() => heard.at(-1)).toEqual(message);

/**
 * An object without say makes the page reload. Emptying heard first keeps an earlier load from
 * ending the wait.
 */
async function reload(): Promise<void> {
	heard = [];
	frame.window!.postMessage({}, '*');
	await hears('load');
}

beforeEach(async () => {
	const testMap = createTestMap();
	({ map } = testMap);
	sent = testMap.sent as string[];
	heard = [];
	window.addEventListener('message', ({ data }) => data.heard && heard.push(data.heard), {
		signal: map.signal,
	});
	const services = new ScriptServices(map);
	const extension = new ExtensionControl(map, 'notes', {}, 'extensions/notes/', services);
	frame = new ExtensionFrame(extension, services, page, 'Notes', () => {});
	document.body.append(frame.element);
	const command: ToExtension = { msgId: 'Extension_Command', commandId: 'go' };
	frame.post(command);
	// Also what was said before the page was there.
	await hears(command);
});

test('an answer for a page that has loaded anew since is no answer to its next question', async () => {
	callRemote('before');
	const before = await callOf('before');
	await reload();
	callRemote('after');
	const after = await callOf('after');
	map.fire('executescriptresult', { id: before.callId, ok: 'late' });
	map.fire('executescriptresult', { id: after.callId, ok: 'right' });
	await hears({ msgId: 'Extension_CallResult', callId: '0', ok: 'right' });
	// The load and the right answer. The late one was fired first and would have made it three.
	expect(heard).toHaveLength(2);
});

test('listeners last as long as their page, and the view of the server', async () => {
	listen('p0');
	await expect.poll(() => calls()).toHaveLength(1);
	const [first] = calls();
	await reload();
	listen('p0');
	// The same id again makes the frame end the old listener before it attaches the new one:
	// listen, unlisten, listen.
	await expect.poll(() => calls()).toHaveLength(3);
	const [, gone, second] = calls();
	expect(gone).toMatchObject({ kind: 'unlisten', proxyId: first.proxyId });
	map.fire('executescriptresult', { id: second.callId, ok: null });
	// Listening yields undefined, which JSON leaves out, so the answer has no ok.
	await hears({ msgId: 'Extension_CallResult', callId: 'p0' });
	map.fire('viewreplaced');
	expect(calls().slice(3)).toMatchObject([{ kind: 'listen', proxyId: second.proxyId }]);

	const event = { method: 'modified', args: [], callId: '7' };
	// This listener was ended after the reload, so its event finds nobody. The next one arrives
	// under the page's own id, p0.
	map.fire('proxycall', { ...event, proxyId: first.proxyId! });
	map.fire('proxycall', { ...event, proxyId: second.proxyId! });
	await hears({ msgId: 'Extension_ProxyCall', ...event, proxyId: 'p0' });
	// A page that goes leaves nobody waiting.
	void frame.close();
	// Ends the wait in close ahead of its limit of 1000 milliseconds. Ending the listener then
	// answers its open call 7 with null, before unlisten goes out.
	say({ msgId: 'Extension_TeardownDone' });
	await expect.poll(() => sent).toContain(proxyReturn.write({ callId: '7', value: null }));
	expect(calls().at(-1)).toMatchObject({ kind: 'unlisten', proxyId: second.proxyId });
});
