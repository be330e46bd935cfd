/** Works in the document with nobody at the keyboard: one task after the other, as long as it is switched on. */

import { app } from '../../../core/app';
import type { Task } from './tasks';

/** Milliseconds until it looks again for something to do. */
const WAIT = 1000;

export class AutomatedUser {
	/** Whose turn it is next, by name. */
	private queue: string[] = [];
	private readonly tasks = new Map<string, Task>();
	private task?: string;
	private step = 0;
	private timer?: number;

	addTask(name: string, task: Task): void {
		this.tasks.set(name, task);
		if (!this.queue.includes(name)) this.queue.push(name);
	}

	/** If it is under way, it is still done to its end. */
	removeTask(name: string): void {
		this.queue = this.queue.filter((other) => other !== name);
	}

	start(): void {
		this.goOn();
	}

	stop(): void {
		app.timerRegistry.clearTimeout(this.timer);
		this.task = undefined;
	}

	private goOn(): void {
		this.timer = app.timerRegistry.setTimeout('automateduser', () => this.goOn(), this.doNextStep());
	}

	/** Gives the milliseconds to wait afterwards. */
	private doNextStep(): number {
		if (this.task === undefined) {
			app.console.log('Automated User: Pick a new task. Current queue: ', this.queue);
			this.task = this.queue.shift();
			this.step = 0;
			if (this.task === undefined) {
				app.console.log('Automated User: Waiting for tasks');
				return WAIT;
			}
			app.console.log(`Automated User: Starting task ${this.task}`);
			this.queue.push(this.task);
		}
		app.console.log(`Automated User: Current task: ${this.task} Current phase: ${this.step}`);
		const step = this.tasks.get(this.task)![this.step++];
		if (!step) {
			app.console.log(`Automated User: Task complete: ${this.task}`);
			this.task = undefined;
			return 0;
		}
		const [description, run, wait] = step;
		app.console.log(`Automated User: ${description}`);
		run();
		return wait;
	}
}
