/**
 * The background workers that decode tiles. They belong to the connection; the tile manager sends them work
 * and registers who takes the answers. Where there are none, it decodes on the page.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

/** Gets the worker's message event; `data.message` is the name that the handler was registered for. */
export type WorkerMessageHandler = (event: MessageEvent) => void;

export const taskWorkers = {
	/** The running workers, always in the same order; none once they have failed or were disabled. */
	getTaskWorkers(this: Socket): Worker[] {
		return this.workers;
	},

	setTaskHandler(this: Socket, name: string, handler: WorkerMessageHandler): void {
		this.workerMessageHandlers.set(name, handler);
	},

	addTaskErrorHandler(this: Socket, handler: (error: unknown) => void): void {
		this.workerErrorHandlers.push(handler);
	},

	disableTaskWorkers(this: Socket): void {
		this.onWorkerError();
	},

	/** Ends the workers, and tells whoever waits for their answers. */
	onWorkerError(this: Socket, error?: unknown): void {
		if (error) app.console.error('Worker-related error encountered', error);
		for (const worker of this.workers.splice(0)) worker.terminate();
		this.workerMessageHandlers.clear();
		const handlers = this.workerErrorHandlers.splice(0);
		for (const handler of handlers) handler(error);
	},

	/** The page starts them before there is a connection. */
	_takeOverWorkers(this: Socket, workers: Worker[]): void {
		this.workers = workers;
		for (const worker of workers) {
			worker.onmessage = (event) => this.workerMessageHandlers.get(event.data.message)?.(event);
			worker.onerror = (event) => this.onWorkerError(event);
		}
	},
};
