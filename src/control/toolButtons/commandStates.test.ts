/*
 * Checks that a tool button and a checkbox for the same command agree on whether it is on and
 * enabled. State changes are fired on a test map, and the result is read from the DOM, once for
 * widgets that stood when the event came and once for widgets built after it. The second test
 * covers a description that disables the box against a command state that enables it.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { LayoutingService } from '../../app/LayoutingService';
import { app } from '../../core/app';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../jsdialog/builder/widgetTable';
import { checkWidgets } from '../jsdialog/buttons/checkbox';
import { firstWidgets } from '../jsdialog/widgets';
import { toolWidgets } from './toolWidgets';

// Fills the widget table before any builder runs, so that "toolitem" and "checkbox" can be built.
addWidgets(firstWidgets, toolWidgets, checkWidgets);

// Each row holds the event, then whether the widgets are on, then whether they are enabled. An
// event without a state counts as off, and the state "disabled" both turns off and disables.
test.each([
	[{ state: 'true' }, true, true],
	[{ state: '{"Default":true}' }, true, true],
	[{ state: { Default: false } }, false, true],
	[{ state: 'true', enabled: false }, true, false],
	[{ enabled: false }, false, false],
	[{ state: 'disabled' }, false, false],
])('%j shows on what stands as on what is built later', async (event, isOn, isEnabled) => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	// Waits until the layouting service has drained before reading, as widgets may be updated
	// through its tasks.
	const look = async () => {
		await new Promise<void>((done) => app.layoutingService.onDrain(done));
		const button = document.querySelector('#tool')!;
		const box = document.querySelector<HTMLInputElement>('#check input')!;
		return [
			button.classList.contains('selected'),
			box.checked,
			...[button, box].map((element) => !element.hasAttribute('disabled')),
		];
	};
	const build = () => {
		const bar = document.createElement('div');
		document.body.append(bar);
		const command = '.vyx:Bold';
		const [tool, check] = [
			{ id: 'tool', type: 'toolitem', command },
			{ id: 'check', type: 'checkbox', command },
		];
		new JSDialogBuilder({ map, cssClass: 'bar' }).build(bar, [tool, check]);
		return bar;
	};
	const bar = build();
	map.fire('commandstatechanged', { commandName: '.vyx:Bold', ...event });
	const expected = [isOn, isOn, isEnabled, isEnabled];
	expect(await look()).toEqual(expected);
	// The first bar has to go, or the ids would exist twice and the queries would find the old
	// widgets.
	bar.remove();
	build();
	expect(await look()).toEqual(expected);
});

test('a box that the engine describes as disabled is, though its command was enabled before', () => {
	const { map } = createTestMap();
	const command = '.vyx:Bold';
	// Fired once before the box exists and once after, with the same content.
	const tell = () => map.fire('commandstatechanged', { commandName: command, state: 'true' });
	tell();
	const described = { id: 'check', type: 'checkbox', command, enabled: false };
	new JSDialogBuilder({ map, cssClass: 'bar' }).build(document.body, [described]);
	const box = document.querySelector<HTMLInputElement>('#check input')!;
	expect([box.checked, box.disabled]).toEqual([true, true]);
	// The description holds only until the next state: a fresh event enables the box.
	tell();
	expect(box.disabled).toBe(false);
});
