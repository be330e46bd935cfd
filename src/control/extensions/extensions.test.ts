/*
 * Runs the discovery of extensions and the calls of add-ons against a test map, with plain data in
 * place of the server. What a test puts in files is what fetch finds, and other paths answer 404.
 * Lines to the server pile up in sent, and a test plays the server's part by firing proxycall and
 * executescriptresult on the map. Nothing resets files between tests, so a test fills it before it
 * loads.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { extensionCall, proxyReturn } from '../../protocol/extensions';
import { catalogCandidates } from './catalogues';
import { loadExtensions } from './discovery';
import { ScriptServices } from './ScriptServices';

let map: DocumentView;
let sent: string[];
let files: Record<string, unknown>;
let warnings: string[];

beforeEach(() => {
	const page = createTestMap();
	({ map } = page);
	sent = page.sent as string[];
	window.enableExperimentalFeatures = true;
	vi.spyOn(app, 'isReadOnly').mockReturnValue(false);
	warnings = [];
	vi.spyOn(app.console, 'warn').mockImplementation((text) => warnings.push(String(text)));
	vi.spyOn(window, 'fetch').mockImplementation(async (address) => {
		// Cuts off what comes before the first preset/ or extensions/, so the keys of files need
		// no host. As the first match counts, preset/a%20b/extensions/index.json stays whole.
		const path = String(address).replace(/^.*?((preset|extensions)\/)/, '$1');
		// Looks for the key and not for a value, since null is one of the contents under test and
		// must arrive as a file.
		return path in files ? Response.json(files[path]) : new Response('', { status: 404 });
	});
});

// Catalogues stay cached by folder across these tests, so a test about translations needs folders
// that no earlier one has loaded.
afterEach(() => {
	vi.restoreAllMocks();
	window.langParam = '';
	app.presetConfigId = undefined;
	localStorage.clear();
});

const manifest = (fields: object = {}) => ({ manifestVersion: '0.2', name: 'Notes', ...fields });
const load = () => loadExtensions(map, 'text', new ScriptServices(map));

test('extensions load in the order of their lists, those of the preset in place of others, and no bad one costs another', async () => {
	window.langParam = 'pt-BR';
	app.presetConfigId = 'a b';
	// The preset's a replaces the folder but keeps the earlier place, so the order is a, b, old,
	// sheets, c, missing. Of these, old and missing drop out with a warning, and sheets without
	// one, as it is for another type of document; b stays, without its contributions.
	files = {
		'extensions/index.json': ['a', 'b', 'old', 'sheets'],
		'extensions/a/manifest.json': manifest({ name: 'Not this one' }),
		'extensions/b/manifest.json': manifest({ contributes: 'gone.json' }),
		'extensions/old/manifest.json': manifest({ manifestVersion: '0.1' }),
		'extensions/sheets/manifest.json': manifest({ supports: ['spreadsheet'] }),
		'preset/a%20b/extensions/index.json': ['c', 'a', 'missing'],
		'preset/a%20b/extensions/c/manifest.json': manifest({ contributes: 'c.json' }),
		'preset/a%20b/extensions/c/c.json': { commands: [{ id: 'go', title: 'constructor' }] },
		'preset/a%20b/extensions/a/manifest.json': manifest(),
		'preset/a%20b/extensions/a/l10n/pt.json': { Notes: 'Notas' },
		'preset/a%20b/extensions/c/l10n/pt_BR.json': { Notes: '' },
	};
	const found = await load();
	// For pt-BR, pt_BR is preferred to pt. The a of the preset has just pt.json and becomes Notas;
	// c has pt_BR.json, but its empty text counts as no translation.
	expect([...found].map(([id, { options }]) => [id, options.manifest.name])).toEqual([
		['a', 'Notas'],
		['b', 'Notes'],
		['c', 'Notes'],
	]);
	expect(found.get('c')!.options.manifest.contributes!.commands![0].title).toBe('constructor');
	// Sorted, because the folders load side by side and warn in no fixed order.
	expect(warnings.map((text) => text.split(':')[0]).sort()).toEqual([
		'extension b',
		'extension missing',
		'extension old',
	]);
	expect(catalogCandidates('en-GB')).toEqual([]);
	// The first stays in the folder of b. The others climb out of it, name another host, use
	// another scheme or can't be parsed.
	const places = [
		'icon.svg',
		'../a/icon.svg',
		'..%2Fa/icon.svg',
		'//other.test/extensions/b/icon.svg',
		'javascript:alert()',
		'http://[',
	];
	const addresses = places.map((path) => found.get('b')!.addressOf(path));
	expect(addresses).toEqual([
		expect.stringMatching(/\/extensions\/b\/icon\.svg$/),
		...Array(5).fill(undefined),
	]);
});

test('what is malformed in an extension reaches neither menus nor ribbon nor keys', async () => {
	const malformed = [
		null,
		{ commands: [{ title: 'No id' }] },
		{ extensionsMenu: {} },
		{ menus: { insert: 'go' } },
		{ notebookbar: [{ tab: 'A', groups: [null] }] },
		{ keybindings: null },
	];
	files = { 'extensions/index.json': ['odd', ...malformed.keys()].map(String) };
	// An object with a length would pass for a filled list and then fail at includes, so its shape
	// has to be checked before.
	files['extensions/odd/manifest.json'] = manifest({ supports: { length: 1 } });
	for (const [i, contributions] of malformed.entries()) {
		files[`extensions/${i}/manifest.json`] = manifest({ contributes: 'c.json' });
		files[`extensions/${i}/c.json`] = contributions;
	}
	const found = [...(await load()).values()].map(({ options }) => options.manifest);
	expect(found).toEqual(malformed.map(() => manifest()));
	expect(warnings).toHaveLength(malformed.length + 1);
});

test('whoever may only read gets none, and the server is asked for nothing', async () => {
	vi.spyOn(app, 'isReadOnly').mockReturnValue(true);
	expect((await load()).size).toBe(0);
	expect(fetch).not.toHaveBeenCalled();
});

test('an add-on has the menu that its code builds, and what it asks meanwhile is answered without people', async () => {
	files = {
		'extensions/index.json': ['letters'],
		'extensions/letters/appsscript.json': {},
		'extensions/letters/_vexa-gas.json': { name: 'Letters', scripts: ['a.gs'] },
	};
	// Not awaited yet: the menu comes from the answer fired further down, which waiting here would
	// hold back.
	const loading = load();
	await expect.poll(() => sent.some((line) => line.startsWith('callextension'))).toBe(true);
	const call = extensionCall.read(sent.find((line) => line.startsWith('callextension'))!);
	expect(call).toMatchObject({ extensionId: 'letters', kind: 'gas', name: '__vexaGasMenu', args: [] });
	const proxyId = call.proxyId!;
	map.fire('proxycall', { proxyId, method: 'alert', args: ['Hello', '?', 'OK'], callId: '7' });
	await expect.poll(() => sent.at(-1)).toBe(proxyReturn.write({ callId: '7', value: 'CLOSE' }));
	// Entries without a function separate. They vanish at both ends, two in a row become one, and
	// the second f becomes f:2 to keep the commands apart.
	const menu = [{}, { functionName: 'f', caption: 'F' }, {}, {}, { functionName: 'f' }, {}];
	map.fire('executescriptresult', { id: 'of somebody else', ok: [] });
	map.fire('executescriptresult', { id: call.callId, ok: { __vexaGas: true, value: menu } });
	const { options } = (await loading).get('letters')!;
	expect(options.manifest).toMatchObject({ name: 'Letters', isGasExtension: true });
	expect(options.manifest.contributes!.extensionsMenu).toEqual([
		{ command: 'f' },
		{ separator: true },
		{ command: 'f:2' },
	]);
});

test('what an add-on keeps stays, and its cache gives way', async () => {
	const services = new ScriptServices(map);
	services.proxies.register('p', { extensionId: 'letters' });
	let asked = 0;
	const ask = async (method: string, ...args: unknown[]) => {
		const callId = String(++asked);
		map.fire('proxycall', { proxyId: 'p', method, args, callId });
		await expect.poll(() => sent.at(-1)).toContain(`proxyreturn ${callId} `);
		return proxyReturn.read(sent.at(-1)!).value;
	};
	await ask('userPropSetProperty', 'name', 'Ada');
	expect(await ask('userPropGetProperty', 'name')).toEqual({ IsPresent: true, Value: 'Ada' });
	expect(await ask('userPropGetKeys')).toEqual(['name']);
	await ask('cachePut', 's', 'soon', 'x'.repeat(600_000), 60);
	// Together the two exceed the budget of 1,000,000 characters, so the one that ends first,
	// after 60 seconds, makes room.
	await ask('cachePut', 's', 'late', 'y'.repeat(600_000), 600);
	expect(await ask('cacheGet', 's', 'soon')).toEqual({ IsPresent: false, Value: '' });
	expect(await ask('cacheGet', 's', 'late')).toMatchObject({ IsPresent: true });
	// Zero seconds end it at once, as an entry counts just while its end lies ahead.
	await ask('cachePut', 's', 'over', 'z', 0);
	expect(await ask('cacheGet', 's', 'over')).toEqual({ IsPresent: false, Value: '' });
	expect(await ask('translate')).toBe(null);
});
