/**
 * Runs foreign scripts, on a thread of their own: nobody else waits for them, and one that never ends can be ended.
 */

import { MessageChannel, receiveMessageOnPort, Worker } from 'node:worker_threads';
import type { ScriptError } from '../../../src/protocol/extensions';
import { failures } from '../failures';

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
	question?: [method: string, ...args: unknown[]];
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
	 * Milliseconds for which a script may work. Those in which it waits for people or their pages don't count, nor those in
	 * which its thread begins, which are many on a busy machine.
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
	const answer = async ([method, ...args]: [string, ...unknown[]]) => {
		try {
			const given = host(method, ...args);
			const value = given instanceof Promise ? await clock.stopFor(given) : given;
			port.postMessage({ json: JSON.stringify(value ?? null) });
		} catch (error) {
			port.postMessage({ error: (error as Error).message });
		}
		Atomics.store(answered, 0, 1);
		Atomics.notify(answered, 0);
	};
	try {
		return await new Promise((resolve, reject) => {
			const fail = (error: ScriptError) => reject(new ScriptFailure(error));
			const take = ({ isReady, question, json, error }: FromThread) => {
				if (isReady) clock.start();
				else if (question) void answer(question);
				else if (error === undefined) resolve(JSON.parse(json!));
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

	constructor(private left: number) {}

	async stopFor<Value>(task: Promise<Value>): Promise<Value> {
		clearTimeout(this.timer);
		// Whoever does nothing but ask comes to an end, too.
		this.left -= 1 + performance.now() - this.startedAt;
		try {
			return await task;
		} finally {
			if (!this.hasEnded) this.start();
		}
	}

	end(): void {
		this.hasEnded = true;
		clearTimeout(this.timer);
	}

	start(): void {
		this.startedAt = performance.now();
		this.timer = setTimeout(() => this.onEnd(), this.left);
	}
}
