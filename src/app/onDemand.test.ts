/*
 * Checks that calls made before a feature is there have it loaded, wait, and run in their order.
 * `onDemand` first registers rows that only queue; once loaded, the feature's own rows replace
 * them and the queue is sent through the socket and the dispatcher again.
 */
import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../test/testMap';
import { app } from '../core/app';
import { Dispatcher } from '../map/commands/Dispatcher';
import { textForm } from '../protocol/forms';
import { onAnytime, rowOf } from './connection/messageTable';
import { onDemand } from './onDemand';

/** As the connection does, when there is no layer. */
const receive = (textMsg: string) => rowOf(textMsg)?.handle(undefined as never, textMsg);

function openMap() {
	const opened = createTestMap();
	app.definitions.dispatcher = Dispatcher;
	app.dispatcher = new Dispatcher();
	// Queued messages are replayed through `_onMessage`, so it has to look up the row anew to
	// reach the feature's own.
	Object.assign(app.socket, { _onMessage: ({ textMsg }: { textMsg: string }) => receive(textMsg) });
	return opened;
}

test('what is meant for a feature has it loaded once, and is done in its order', async () => {
	const slide = textForm('slide:');
	const done: unknown[] = [];
	const load = vi.fn(async () => ({
		messages: [onAnytime(slide, (text) => done.push(text))],
		actions: [['show', (data: unknown) => done.push(data)] as const],
	}));
	const get = onDemand(load, { messages: [slide], actions: ['show'] });
	openMap();

	receive('slide: 1');
	app.dispatcher.dispatch('show', 2);
	receive('slide: 3');
	expect(done).toEqual([]);
	await get();
	// The queue runs only after the load has settled, so `get()` alone doesn't guarantee that it
	// is done.
	await expect.poll(() => done).toEqual(['1', 2, '3']);
	receive('slide: 4');
	expect(done).toHaveLength(4);
	expect(load).toHaveBeenCalledOnce();
});

test('a feature that can not be loaded is tried again', async () => {
	vi.spyOn(app.console, 'warn').mockReturnValue();
	const run = vi.fn();
	const load = vi.fn(async () => ({ actions: [['play', run] as const] }));
	// Only the first try fails; `loadPart` repeats it after a real wait of 500 ms, hence the
	// polling.
	load.mockRejectedValueOnce(new Error('offline'));
	onDemand(load, { actions: ['play'] });
	openMap();

	app.dispatcher.dispatch('play');
	await expect.poll(() => run.mock.calls.length).toBe(1);
});
