/**
 * Runs foreign scripts, on a thread of their own: nobody else waits for them, and one that never ends can be ended.
 */

import { MessageChannel, receiveMessageOnPort, Worker } from 'node:worker_threads';
import type { ScriptError } from '../../../src/protocol/extensions';
import { failures } from '../failures';
import { workFor } from '../serverTime';

export interface Script {
	/** As errors name it. */
	name: string;
	code: string;
}

/** Answers what a script asks; the script waits. What it throws is thrown in the script. */
export type Host = (method: string, ...args: unknown[]) => unknown;

interface FromThread {
	/** Its scripts begin now. */
	isReady?: true;
	/** A method and what it is given, as JSON. */
	question?: string;
	json?: string;
	error?: ScriptError;
}

/** What a script has thrown, or why it was ended. */
export class ScriptFailure extends Error {
	constructor(readonly error: ScriptError) {
		super(typeof error === 'string' ? error : error.message);
	}
}

export const limits = {
	/**
	 * Milliseconds for which a script may work, and the server for it. Those in which it waits for people, their pages or
	 * other scripts don't count, nor those in which its thread begins, which are many on a busy machine.
	 */
	time: 5000,
};
/** For endless recursion, of which the engine makes an error of the script. Until it is optimised it takes a lot. */
const STACK_MB = 16;

/** Gives what the last script gives: a promise of JSON. */
export async function runScripts(
	scripts: readonly Script[],
	host: Host,
	signal: AbortSignal,
): Promise<unknown> {
	signal.throwIfAborted();
	const { port1: port, port2 } = new MessageChannel();
	const answered = new Int32Array(new SharedArrayBuffer(4));
	const thread = new Worker(new URL('thread.mjs', import.meta.url), {
		workerData: { port: port2, answered, scripts },
		transferList: [port2],
		env: {},
		execArgv: [],
		resourceLimits: { stackSizeMb: STACK_MB },
	});
	const clock = new Clock(limits.time);
	const done = new AbortController();
	const ask = (question: string) => {
		done.signal.throwIfAborted();
		clock.start();
		try {
			const [method, ...args] = JSON.parse(question);
			return host(method, ...args);
		} finally {
			clock.stop();
		}
	};
	const answer = async (question: string) => {
		clock.stop();
		try {
			const { result } = await workFor(() => ask(question));
			// Whoever does nothing but ask comes to an end, too.
			if (result instanceof Promise) clock.left--;
			port.postMessage({ json: JSON.stringify((await result) ?? null) });
		} catch (error) {
			port.postMessage({ error: (error as Error).message });
		}
		clock.start();
		Atomics.store(answered, 0, 1);
		Atomics.notify(answered, 0);
	};
	try {
		const result = await new Promise<string>((resolve, reject) => {
			const fail = (error: ScriptError) => reject(new ScriptFailure(error));
			const take = ({ isReady, question, json, error }: FromThread) => {
				if (isReady) clock.start();
				else if (question) void answer(question);
				else if (error === undefined) resolve(json!);
				else fail(error);
			};
			port.on('message', take);
			clock.onEnd = () => fail(failures.tooLong);
			thread.on('error', (error) => fail(error.message));
			thread.on('exit', () => {
				// Its result may still be under way.
				for (let last = receiveMessageOnPort(port); last; last = receiveMessageOnPort(port))
					take(last.message);
				fail('The script was ended');
			});
			signal.addEventListener('abort', () => fail('The script was ended'), { signal: done.signal });
		});
		// The script has written it, and may have written anything.
		return JSON.parse(result);
	} finally {
		done.abort();
		clock.end();
		port.close();
		void thread.terminate();
	}
}

class Clock {
	onEnd = () => {};
	private timer?: NodeJS.Timeout;
	private startedAt = 0;
	private hasEnded = false;

	constructor(public left: number) {}

	start(): void {
		if (this.hasEnded) return;
		this.startedAt = performance.now();
		this.timer = setTimeout(() => this.onEnd(), this.left);
	}

	stop(): void {
		clearTimeout(this.timer);
		this.left -= performance.now() - this.startedAt;
	}

	end(): void {
		this.hasEnded = true;
		clearTimeout(this.timer);
	}
}
