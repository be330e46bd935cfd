/*
 * Checks the way of a colour in both directions: which command a colour widget sends for a picked
 * colour, and which colour is read back from the state of a command. The last test joins the two
 * through a toolbar button that shows the colour sent. Each test gets a new map and builder, with
 * a gradient already in the state.
 */
import { beforeEach, expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { colorPickerButton } from '../toolButtons/colorButton';
import { getCurrentColor, sendColorCommand } from './colorCommands';

let builder: JSDialogBuilder;
let sent: (string | Blob)[];
beforeEach(() => {
	const test = createTestMap();
	sent = test.sent;
	test.map.setPermission('edit');
	// The steps are there to show that sending a new start colour keeps the rest of the gradient.
	test.map.stateChangeHandler.setItemValue('.vyx:FillGradient', { startcolor: '000000', steps: 3 });
	builder = new JSDialogBuilder({ cssClass: 'jsdialog', map: test.map });
});

// Plain colours go out as decimal numbers: FF0000 is 16711680, 000010 is 16, and transparent is
// -1. Gradient and glow go out as JSON with the colour in hex. Their ids decide the command,
// whatever command the widget names.
test.each<[string, string, string, string | undefined, string]>([
	[
		'a',
		'.vyx:FontColor',
		'FF0000',
		undefined,
		'.vyx:FontColor {"FontColor.Color":{"type":"long","value":16711680}}',
	],
	[
		'a',
		'.vyx:CharBackColor',
		'transparent',
		undefined,
		'.vyx:CharBackColor {"CharBackColor.Color":{"type":"long","value":-1}}',
	],
	[
		'fillattr',
		'',
		'000010',
		undefined,
		'.vyx:FillPageColor {"FillPageColor.Color":{"type":"long","value":16}}',
	],
	[
		'fillgrad1:ColorPickerMenu',
		'.vyx:X',
		'FF0000',
		undefined,
		'.vyx:FillGradient?FillGradientJSON:string={"startcolor":"FF0000","steps":3}',
	],
	[
		'LB_GLOW_COLOR',
		'.vyx:X',
		'00FF00',
		'{"ThemeIndex":4}',
		'.vyx:GlowEffect?GlowEffect.JSON:string={"Color":{"ThemeIndex":4,"RGB":"00FF00"}}',
	],
])('the widget "%s" for "%s" sends %s with the theme %s', (id, command, color, theme, expected) => {
	sendColorCommand(builder, { type: 'colorlistbox', id, command }, color, theme);
	expect(sent).toEqual([`vyx ${expected}`]);
});

// A state of '0' is black and '255' is #0000ff, since the numbers are decimal. With no state the
// result is black too, while 'disabled' gives -1.
test.each([
	['.vyx:CharBackColor', '0', '#000000'],
	['.vyx:CharBackColor', 'disabled', '-1'],
	['.vyx:FontColor', undefined, '#000000'],
	['.vyx:FontColor', '255', '#0000ff'],
	['.vyx:FillGradient', { startcolor: '00ff00', endcolor: '0a0b0c' }, '#0a0b0c', 'fillgrad2'],
	['.vyx:GlowEffect', { Color: { RGB: '123456' } }, '#123456', 'LB_GLOW_COLOR:ColorPickerMenu'],
	['.vyx:GlowEffect', {}, '#000000', 'LB_GLOW_COLOR'],
])('%s in the state %j has the colour %s', (command, state, color, id?: string) => {
	// The row without a state leaves the command unset, to test the fallback.
	if (state) app.map.stateChangeHandler.setItemValue(command, state);
	expect(getCurrentColor({ type: 'colorlistbox', id, command }, builder)).toBe(color);
});

test('a button shows the colour that was sent for its command, until it is replaced', () => {
	const command = '.vyx:FontColor';
	const bar = document.createElement('div');
	colorPickerButton(bar, { type: 'toolitem', id: 'FontColor', command, text: 'Font Color' }, builder);
	const sample = bar.querySelector<HTMLElement>('.selected-color')!;
	sendColorCommand(builder, { type: 'colorlistbox', command }, '0000ff');
	expect(sample.style.background).toBe('rgb(0, 0, 255)');
	// From here on the button must no longer follow, so the red sent next leaves the sample blue.
	builder.end();
	sendColorCommand(builder, { type: 'colorlistbox', command }, 'ff0000');
	expect(sample.style.background).toBe('rgb(0, 0, 255)');
});
