/*
 * Checks the order, failure handling and time budget of the layout queue with real timers and
 * frames. A test queues its tasks synchronously, so that one batch gathers them, and then awaits
 * `drained`, which resolves through the queue's own drain callbacks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../core/app';
import { initDocumentState } from './state/documentState';

beforeEach(initDocumentState);

const drained = () => new Promise<void>((done) => app.layoutingService.onDrain(done));

test('tasks run in order in one frame, then those who wait for it', async () => {
	const ran: string[] = [];
	const { layoutingService: service } = app;
	service.appendLayoutingTask(() => {
		ran.push('first');
		service.appendLayoutingTask(() => ran.push('inner'));
	});
	service.cancelLayoutingTask(service.appendLayoutingTask(() => ran.push('cancelled')));
	service.onDrain(() => ran.push('drained'));
	// Tasks are still queued, so this must return without calling anyone. Nothing has run yet
	// either, as a frame is only asked for after the gathering delay.
	service.triggerDrainCallbacks();
	expect([ran.length, service.hasTasksPending()]).toEqual([0, true]);
	await drained();
	expect(ran).toEqual(['first', 'inner', 'drained']);
});

test('a task that fails is reported, and the next one runs', async () => {
	const error = vi.spyOn(console, 'error').mockImplementation(() => {});
	const failure = new Error('no element');
	const next = vi.fn();
	app.layoutingService.appendLayoutingTask(() => {
		throw failure;
	});
	app.layoutingService.appendLayoutingTask(next);
	await drained();
	expect(error).toHaveBeenCalledExactlyOnceWith('LayoutingTask exception:', failure);
	expect(next).toHaveBeenCalledOnce();
	error.mockRestore();
});

test('a frame ends when its time is up, and the rest runs in the next', async () => {
	let time = 0;
	const clock = vi.spyOn(performance, 'now').mockImplementation(() => time);
	const frames: number[] = [];
	for (let task = 0; task < 3; task++) {
		app.layoutingService.appendLayoutingTask(() => {
			// The clock of the page's timeline stands still within a frame.
			frames.push(document.timeline.currentTime as number);
			// After the first task 20 ms have passed, within the budget of 35. The second makes it
			// 40, so the third has to wait for another frame.
			time += 20;
		});
	}
	await drained();
	clock.mockRestore();
	expect(frames[1]).toBe(frames[0]);
	expect(frames[2]).toBeGreaterThan(frames[0]);
});
