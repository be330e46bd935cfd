/*
 * Runs one model through a description, updates and orders, then compares its snapshot with what
 * the server said last.
 */
import { expect, test } from 'vitest';
import { JSDialogModelState } from './JSDialogModelState';

test('a panel that is built again looks as the server last said', () => {
	const model = new JSDialogModelState('deck');
	expect(model.getSnapshot()).toBeNull();
	// Without a description there is no list to put this in, so it is dropped.
	model.widgetUpdate({ type: 'edit', id: 'name' });
	const [name, size] = [
		{ type: 'edit', id: 'name', text: 'a' },
		{ type: 'edit', id: 'size' },
	];
	model.fullUpdate({ type: 'deck', children: [{ type: 'container', id: 'box', children: [name, size] }] });
	const update = { type: 'edit', id: 'name', text: 'b' };
	model.widgetUpdate(update);
	// The model keeps a clone, so the snapshot still says "b".
	update.text = 'changed by its owner';
	const order = (control_id: string, action_type: string) =>
		model.widgetAction({ data: { control_id, action_type } });
	order('size', 'hide');
	order('size', 'disable');
	// Unknown ids change nothing and add no widget.
	order('nothing', 'hide');
	model.widgetUpdate({ type: 'edit', id: 'unknown' });
	expect(model.getSnapshot()?.children?.[0].children).toEqual([
		{ type: 'edit', id: 'name', text: 'b' },
		{ type: 'edit', id: 'size', visible: false, enabled: false },
	]);
});
