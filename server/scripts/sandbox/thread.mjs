/**
 * The thread in which a foreign script runs: in an engine of its own, which has nothing of Node. All that the script can
 * reach is `askServer`, and it stands still until the answer is there. `Sandbox.ts` starts and ends the thread.
 */

import { receiveMessageOnPort, workerData } from 'node:worker_threads';
import variant from '@jitl/quickjs-wasmfile-release-asyncify';
import { newQuickJSAsyncWASMModuleFromVariant, newVariant } from 'quickjs-emscripten-core';

/**
 * @type {{
 * 	port: import('node:worker_threads').MessagePort,
 * 	answered: Int32Array,
 * 	scripts: import('./Sandbox').Script[],
 * }}
 */
const { port, answered, scripts } = workerData;

/** In pages of 64 KB. The engine has a limit of its own, but doesn't see how much it uses. */
const wasmMemory = new WebAssembly.Memory({ initial: 256, maximum: 1024 });
/** Endless recursion ends as an error of the script, before it is one of the engine. */
const STACK = 200_000;
/** Letters that go to the server at once: others wait while it reads them. */
const MOST_LETTERS = 5_000_000;

const engine = await newQuickJSAsyncWASMModuleFromVariant(newVariant(variant, { wasmMemory }));
const runtime = engine.newRuntime();
runtime.setMaxStackSize(STACK);
const context = runtime.newContext();
const parseJson = context.getProp(context.getProp(context.global, 'JSON'), 'parse');

const askServer = context.newFunction('askServer', (...question) => {
	port.postMessage({ question: limited(JSON.stringify(question.map((value) => context.dump(value)))) });
	Atomics.wait(answered, 0, 0);
	Atomics.store(answered, 0, 0);
	const { json, error } = receiveMessageOnPort(port)?.message ?? {};
	if (error !== undefined) throw new Error(error);
	return context.callFunction(parseJson, context.undefined, context.newString(json));
});
context.setProp(context.global, 'askServer', askServer);

port.postMessage({ isReady: true });
port.postMessage(run());

/** @param {string} text */
function limited(text) {
	if (text.length <= MOST_LETTERS) return text;
	throw new Error(`Too long: a script can hand over ${MOST_LETTERS.toLocaleString('en')} letters at once`);
}

/** The last script gives a promise of the result, as JSON. */
function run() {
	try {
		let last = context.undefined;
		for (const { name, code } of scripts) {
			const result = context.evalCode(code, name, { type: 'global' });
			if (result.error) return { error: readError(result.error) };
			last = result.value;
		}
		runtime.executePendingJobs();
		const result = context.getPromiseState(last);
		if (result.type === 'fulfilled') return { json: limited(context.getString(result.value)) };
		if (result.type === 'rejected') return { error: readError(result.error) };
		return { error: 'The script waits for something that never comes' };
	} catch (error) {
		// The engine itself has given up. As long as it isn't optimised, its stack may end before that of the script.
		return { error: error instanceof RangeError ? 'stack overflow' : /** @type {Error} */ (error).message };
	}
}

/**
 * Scripts can throw whatever they like.
 *
 * @param {import('quickjs-emscripten-core').QuickJSHandle} handle
 */
function readError(handle) {
	const error = context.dump(handle);
	if (typeof error !== 'object' || error === null) return limited(String(error));
	const { name, message, stack } = error;
	const text = typeof message === 'string' ? message : JSON.stringify(error);
	return JSON.parse(limited(JSON.stringify({ name, message: text, stack })));
}
