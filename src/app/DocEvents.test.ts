/*
 * Checks the event bus of the document area against a real element: the order and removal of
 * listeners, the report of a new size, and what happens without the container. The bus looks for
 * the container by its id, so makeContainer comes before the constructor.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DocEvents, type DocumentEventListener } from './DocEvents';

afterEach(() => document.body.replaceChildren());

function makeContainer(): HTMLElement {
	const container = document.createElement('div');
	container.id = DocEvents.documentContainerId;
	document.body.append(container);
	return container;
}

test('listeners get the payload in order, each function once, until they go', () => {
	makeContainer();
	const events = new DocEvents();
	const log: string[] = [];
	const first: DocumentEventListener<'updatepermission'> = (event) => {
		// Goes while the event is still being given out, and the second listener must get that
		// event all the same.
		log.push(`first ${event.detail.perm}`);
		events.off('updatepermission', first);
	};
	events.on('updatepermission', first);
	events.on('updatepermission', first);
	events.on('updatepermission', (event) => log.push(`second ${event.detail.perm}`));
	events.fire('updatepermission', { perm: 'readonly' });
	events.fire('updatepermission', { perm: 'edit' });
	expect(log).toEqual(['first readonly', 'second readonly', 'second edit']);
});

test('a new size of the document area is told', async () => {
	const container = makeContainer();
	const events = new DocEvents();
	const resized = vi.fn();
	events.on('resize', resized);
	// The first call comes without a change, as observing an element reports its size once at the
	// start.
	await expect.poll(() => resized.mock.calls.length).toBe(1);
	container.style.height = '300px';
	await expect.poll(() => resized.mock.calls.length).toBe(2);
	expect(resized.mock.lastCall?.[0].detail[0].contentRect.height).toBe(300);
});

test('without its element the bus says so once and does nothing', () => {
	// No container is made here, and afterEach has removed those of other tests.
	const error = vi.spyOn(console, 'error').mockImplementation(() => {});
	const events = new DocEvents();
	events.on('viewmoved', () => expect.unreachable());
	events.fire('viewmoved');
	expect(error).toHaveBeenCalledExactlyOnceWith('DocEvents initation failed.');
	error.mockRestore();
});
