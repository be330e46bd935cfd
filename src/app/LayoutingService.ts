/**
 * The queue through which controls, dialogs and panels change the page: their tasks run together in an
 * animation frame, within a time budget. Code that needs the settled page waits with `onDrain`.
 */

import { app } from '../core/app';
import { console } from '../core/console';

interface LayoutTask {
	taskId: string;
	func: () => void;
}

export class LayoutingService {
	/** A frame ends after the task that passes this, which keeps at least some 25 frames a second. */
	readonly MAX_TASK_DURATION_MS = 35;
	/** Work that arrives in a burst is gathered for this long. */
	readonly MIN_TIMER_DELAY_MS = 10;

	private readonly _layoutTasks: LayoutTask[] = [];
	private _lastTaskId = 0;
	private _drainCallbacks: (() => void)[] = [];
	private _layoutTaskFlush?: number;
	private _requestedFrame?: number;

	appendLayoutingTask(task: () => void): string {
		const taskId = String(this._lastTaskId++);
		this._layoutTasks.push({ taskId, func: task });
		this._schedule();
		return taskId;
	}

	/** A task that has run, or never was, is passed over. */
	cancelLayoutingTask(id: string): void {
		const at = this._layoutTasks.findIndex((task) => task.taskId === id);
		if (at >= 0) this._layoutTasks.splice(at, 1);
	}

	hasTasksPending(): boolean {
		return this._layoutTasks.length > 0;
	}

	/** Calls back once, as soon as no task is queued; about 10 ms from now when none is. */
	onDrain(callback: () => void): void {
		this._drainCallbacks.push(callback);
		this._schedule();
	}

	/** False when there was none. */
	runTheTopTask(): boolean {
		const task = this._layoutTasks.shift();
		if (!task) return false;
		app.enterRAF();
		run(task.func, 'LayoutingTask exception:');
		app.exitRAF();
		return true;
	}

	cancelFrame(): void {
		app.timerRegistry.cancelAnimationFrame(this._requestedFrame);
		this._requestedFrame = undefined;
	}

	/** For who has just done layout work of its own: the page has settled, unless tasks are queued. */
	triggerDrainCallbacks(): void {
		if (this.hasTasksPending() || !this._drainCallbacks.length) return;
		const callbacks = this._drainCallbacks;
		// What these register waits for the next time.
		this._drainCallbacks = [];
		app.enterRAF();
		for (const callback of callbacks) run(callback, 'Drain callback exception:');
		app.exitRAF();
	}

	private _schedule(): void {
		this._layoutTaskFlush ??= app.timerRegistry.setTimeout(
			'layouttasks',
			() => {
				this._layoutTaskFlush = undefined;
				if (this.hasTasksPending()) this._requestFrame();
				else this.triggerDrainCallbacks();
			},
			this.MIN_TIMER_DELAY_MS,
		);
	}

	private _requestFrame(): void {
		this._requestedFrame ??= app.timerRegistry.requestAnimationFrame('layouttasks', () => {
			this._requestedFrame = undefined;
			this._runFrame();
		});
	}

	private _runFrame(): void {
		const start = performance.now();
		while (this.runTheTopTask()) {
			if (performance.now() - start > this.MAX_TASK_DURATION_MS) {
				this._schedule();
				return;
			}
		}
		this.triggerDrainCallbacks();
	}
}

function run(work: () => void, failure: string): void {
	try {
		work();
	} catch (error) {
		console.error(failure, error);
	}
}
