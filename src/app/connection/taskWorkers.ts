/**
 * The background workers that decode tiles. They belong to the connection; the tile manager sends them work
 * and registers who takes the answers. Where there are none, it decodes on the page.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

/** Gets the worker's message event; `data.message` is the name that the handler was registered for. */
export type WorkerMessageHandler = (event: MessageEvent) => void;

/** One thread is left to the page itself. More than two would wait for the network, and slow the start. */
const workerCount = () => Math.max(1, Math.min(2, navigator.hardwareConcurrency - 1));

export const taskWorkers = {
	/** The running workers, always in the same order; none once they have failed or were disabled. */
	getTaskWorkers(this: Socket): Worker[] {
		return this.workers;
	},

	/** The first handler starts the workers, so that they are up by the time that there is work. */
	setTaskHandler(this: Socket, name: string, handler: WorkerMessageHandler): void {
		this.workerMessageHandlers.set(name, handler);
		if (!this.workers.length && !this._workersDisabled) this._startWorkers();
	},

	addTaskErrorHandler(this: Socket, handler: (error: unknown) => void): void {
		this.workerErrorHandlers.push(handler);
	},

	disableTaskWorkers(this: Socket): void {
		this.onWorkerError();
	},

	/** Ends the workers. With an error, whoever waits for their answers is told. */
	onWorkerError(this: Socket, error?: unknown): void {
		if (error) app.console.error('Worker-related error encountered', error);
		this._workersDisabled = true;
		for (const worker of this.workers.splice(0)) worker.terminate();
		this.workerMessageHandlers.clear();
		const handlers = this.workerErrorHandlers.splice(0);
		if (error) for (const handler of handlers) handler(error);
	},

	_startWorkers(this: Socket): void {
		try {
			for (let i = 0; i < workerCount(); i++) {
				const worker = new Worker(new URL('../tiles/tileWorker.ts', import.meta.url), { type: 'module' });
				worker.onmessage = (event) => this.workerMessageHandlers.get(event.data.message)?.(event);
				worker.onerror = (event) => this.onWorkerError(event);
				this.workers.push(worker);
			}
		} catch (error) {
			// The page forbids workers, or the browser has none.
			this.onWorkerError(error);
		}
	},
};
