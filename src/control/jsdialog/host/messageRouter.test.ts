/*
 * Checks what the router holds back for the ribbon until it is flushed; the listeners note each
 * delivery in the order it comes.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import { MessageRouter } from './messageRouter';

test('a bar that comes late hears the last word about each widget, in order', () => {
	const { map } = createTestMap();
	const heard: unknown[] = [];
	map.on('jsdialogupdate', ({ data }) => heard.push(data.control.text));
	map.on('jsdialogaction', ({ data }) => heard.push(data.data.action_type));
	const window = { id: 1, jsontype: 'notebookbar' };
	const say = (id: string, text: string) =>
		MessageRouter.processMessage({ ...window, action: 'update', control: { id, type: 'edit', text } });
	const order = (action_type: string) =>
		MessageRouter.processMessage({ ...window, action: 'action', data: { control_id: 'a', action_type } });
	say('a', 'first');
	say('b', 'other');
	// The second show replaces the first and goes to the end, which leaves hide before show until
	// the last hide moves behind the new text.
	for (const type of ['show', 'hide', 'show']) order(type);
	say('a', 'last');
	order('hide');
	expect(heard).toEqual([]);
	MessageRouter.flushPending('notebookbar');
	expect(heard).toEqual(['other', 'show', 'last', 'hide']);
});
