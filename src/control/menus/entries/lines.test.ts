/*
 * Builds the widgets for cell borders and line widths through the real dialog builder and checks
 * the commands that they send and the states that they show. Before each test a new map is made,
 * whose outgoing messages collect in sent, and an empty parent is put into the page. The helper
 * build renders widget descriptions into that parent, while tell plays the engine's part by
 * reporting a command's state. A state told before build decides how a widget starts; one told
 * afterwards checks that the widget follows it.
 */
import { beforeEach, expect, test } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import { LocaleService } from '../../../app/LocaleService';
import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../../jsdialog/builder/widgetTable';
import { firstWidgets } from '../../jsdialog/widgets';
import { menuEntryWidgets } from './widgets';

addWidgets(firstWidgets, menuEntryWidgets);

let sent: (string | Blob)[];
let parent: HTMLElement;
beforeEach(() => {
	const created = createTestMap();
	sent = created.sent;
	created.map.setPermission('edit');
	app.localeService = new LocaleService();
	// The preference would otherwise carry over from an earlier run, and the entry for the last
	// width has to start without one.
	window.prefs.remove('lastCustomLineWidth');
	parent = document.createElement('div');
	document.body.replaceChildren(parent);
});

const build = (...widgets: WidgetJSON[]) => {
	const children = [{ type: 'container', id: 'all', children: widgets }];
	new JSDialogBuilder({ cssClass: 'jsdialog' }).build(parent, children);
};
/**
 * The state is stored before the event is fired, because the border buttons read the stored states
 * again when they mark the current choice.
 */
const tell = (commandName: string, state: unknown) => {
	app.map.stateChangeHandler.setItemValue(commandName, state);
	app.map.fire('commandstatechanged', { commandName, state });
};

// A state from the engine wins over the chosen colour. The hexadecimal 3465A4 is 3433892 in
// decimal, and "transparent" isn't six hexadecimal digits, so it doesn't count as a choice.
test.each([
	['black when no colour is known', undefined, undefined, '&Color:long=0'],
	['the colour that was chosen last', undefined, '3465A4', '&Color:long=3433892'],
	['the colour of those that there are', '255', '3465A4', '&Color:long=255'],
	['black after "No fill"', undefined, 'transparent', '&Color:long=0'],
])('a new border gets %s', (_, state, chosen, expected) => {
	// The last colours are kept on the app and not on the map, so each case clears those of the
	// case before.
	app.colorLastSelection.clear();
	if (chosen) app.colorLastSelection.set('.vyx:FrameLineColor', chosen);
	if (state) tell('.vyx:FrameLineColor', state);
	// The second widget stands in the same container and carries the colour command, which is how
	// the border buttons find their picker.
	build({ type: 'borderstyle', id: 'b' }, { type: 'fixedtext', id: 'c', command: '.vyx:FrameLineColor' });
	parent.querySelector<HTMLElement>('[aria-label="Left Border"]')!.click();
	const lines = 'Left:bool=true&Right:bool=false&Bottom:bool=false&Top:bool=false';
	expect(sent.at(-1)).toBe(
		`vyx .vyx:SetBorderStyle?${lines}&Horizontal:bool=false&Vertical:bool=false${expected}`,
	);
});

test('the borders of the selected cells are marked among the choices', () => {
	build({ type: 'borderstyle', id: 'b' });
	const marked = () => parent.querySelector('[aria-checked="true"]')?.ariaLabel;
	expect(marked()).toBeUndefined();
	// One of the two states alone marks nothing, since all six lines must agree with a preset.
	tell('.vyx:BorderInner', { horizontal: true, vertical: false });
	tell('.vyx:BorderOuter', { left: false, right: false, bottom: true, top: true });
	expect(marked()).toBe('All Horizontal Lines');
	tell('.vyx:BorderOuter', { left: false, right: true, bottom: true, top: true });
	expect(marked()).toBeUndefined();
});

test('the width of a line is set in points, and the last one can be had again', () => {
	tell('.vyx:LineWidth', '35');
	build({ type: 'linewidthfield', id: 'width' }, { type: 'linewidthcustom', id: 'none' });
	const field = parent.querySelector('input')!;
	const write = (text: string) => {
		field.value = text;
		field.dispatchEvent(new Event('change'));
	};
	expect(field.value).toBe('1.0 pt');
	// No width is stored yet, so this click must send nothing, just like the two inputs after it:
	// one is negative, the other no number.
	parent.querySelector<HTMLElement>('#none-lastcustom')!.click();
	write('-1');
	write('-');
	expect(sent).toEqual([]);
	write('1.5');
	// Zero goes to the engine but doesn't replace 1.5 as the last width.
	write('0');
	tell('.vyx:LineWidth', '79');
	expect(field.value).toBe('2.2 pt');
	tell('.vyx:LineWidth', 'disabled');
	expect(field.value).toBe('2.2 pt');

	// A second entry is needed because the first read the preference when it was built.
	build({ type: 'linewidthcustom', id: 'last' });
	const last = parent.querySelector<HTMLElement>('#last-lastcustom')!;
	expect(last).toHaveAccessibleName('Last Custom Value: 1.5 pt');
	last.click();
	expect(sent).toEqual([53, 0, 53].map((width) => `vyx .vyx:LineWidth?LineWidth:long=${width}`));
});
