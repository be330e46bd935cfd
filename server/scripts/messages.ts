/** Functions of extensions that people call, from a menu or a panel. Each call gets one result. */

import {
	type ExtensionCall,
	extensionCall,
	proxyReturn,
	type ScriptResult,
	scriptResult,
} from '../../src/protocol/extensions';
import { on } from '../messages/handler';
import { Translator } from '../translation/Translator';
import type { View } from '../View';
import { isOurs } from './failures';
import { documentEvents } from './Proxies';
import { Run } from './Run';
import { readPlatform } from './sandbox/platform';
import { runScripts, type Script, ScriptFailure } from './sandbox/Sandbox';

export const scripts = [
	on(extensionCall, (view, call) => void answer(view, call)),
	on(proxyReturn, (view, { callId, value }) => view.proxies.answer(callId, value)),
];

async function answer(view: View, call: ExtensionCall): Promise<void> {
	const { signal, results } = view.proxies;
	if (results.has(call.callId)) {
		// The page is back after a cut, and doesn't know how it went.
		const line = results.get(call.callId);
		if (line) view.client.send(line);
		return;
	}
	results.set(call.callId, '');
	let result: Omit<ScriptResult, 'id'>;
	try {
		result = { ok: await run(view, call, signal) };
	} catch (error) {
		const err = error instanceof ScriptFailure ? error.error : (error as Error).message;
		result = { err: isOurs(err) ? Translator.say(view.language, err) : err };
	}
	const line = scriptResult.write({ id: call.callId, ...result });
	view.proxies.keepResult(call.callId, line);
	view.client.send(line);
}

function run(view: View, call: ExtensionCall, signal: AbortSignal): Promise<unknown> | null {
	const { kind, name, proxyId } = call;
	if (kind === 'listen' || kind === 'unlisten') {
		const event = documentEvents.find((known) => known === name);
		if (!event || !proxyId) throw new Error(`Nobody can listen to "${name}"`);
		if (kind === 'listen') view.proxies.listen(proxyId, event);
		else view.proxies.unlisten(proxyId);
		return null;
	}
	return runFunction(view, call, signal);
}

/** Where an extension names its scripts, and what they find beside the language. Commands go by their ids. */
const kinds = {
	remote: { file: 'manifest.json', list: 'remote', platform: ['vyx.js'], owner: 'remote' },
	gas: { file: '_vexa-gas.json', list: 'scripts', platform: ['vyx.js', 'addOn.js'], owner: 'globalThis' },
};
/** Collects the menu of an add-on, before anybody has asked for anything. */
const MENU = '__vexaGasMenu';

async function runFunction(view: View, call: ExtensionCall, signal: AbortSignal): Promise<unknown> {
	const isAddOn = call.kind === 'gas';
	const { file, list, platform, owner } = kinds[isAddOn ? 'gas' : 'remote'];
	const own = await view.extensions.scriptsOf(call.extensionId, file, list);
	const all = [...(await readPlatform(...platform)), ...own, callOf(owner, call)];
	const { host } = new Run(view, call, call.name === MENU);
	const value = await view.proxies.turnsOf(call.extensionId).take(() => runScripts(all, host, signal));
	return isAddOn ? { __vexaGas: true, value } : value;
}

/** Gives a promise of the result, as JSON. */
function callOf(owner: string, { name, args }: ExtensionCall): Script {
	const quoted = JSON.stringify(name);
	const code = `(async () => {
	if (!Object.hasOwn(${owner}, ${quoted})) throw new Error('There is no function ' + ${quoted});
	return JSON.stringify(await ${owner}[${quoted}](...${JSON.stringify(args)})) ?? 'null';
})()`;
	return { name: 'call', code };
}
