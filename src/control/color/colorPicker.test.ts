/*
 * Runs the picker in a browser with one palette of a single red. A custom colour is typed and
 * ended first with Enter, then by a click on the palette. Both must store it, and the click must
 * still reach the red.
 */
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { colorPicker } from './colorPicker';

test("a colour of one's own is kept, and the click that ends its writing chooses another", async () => {
	const { map, sent } = createTestMap();
	map.setPermission('edit');
	app.colorPalettes = new Map([['StandardColors', { name: 'Standard', colors: [[{ Value: 'FF0000' }]] }]]);
	const builder = new JSDialogBuilder({ cssClass: 'jsdialog', map, callback: () => {} });
	colorPicker(document.body, { type: 'colorpicker', id: 'color', command: '.vyx:FontColor' }, builder);
	const field = document.querySelector<HTMLInputElement>('#ui-color-picker-custom-input')!;
	const shown = () => document.querySelector<HTMLInputElement>('[name="custom-color"]')!.value;
	await userEvent.type(field, '#11aa22{Enter}');
	expect([shown(), document.activeElement]).toEqual(['11AA22', field]);
	// No Enter here: the field's change event fires only as the click takes the focus away.
	await userEvent.type(field, '#11aa33');
	await userEvent.click(document.querySelector('[name="palette-color"]')!);
	expect(shown()).toBe('11AA33');
	// The red's FF0000 is 16711680 as a number.
	expect(sent.at(-1)).toContain('"value":16711680');
});
