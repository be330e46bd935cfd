/*
 * Clicks through the picker in a browser and checks what its owner is told, in order. Choosing a
 * basic colour must also choose its equal among the tints and switch the checkbox off.
 */
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { ColorPicker } from './tintPicker';

test('a colour brings its tints, and the one that is chosen is marked alone', async () => {
	const chosen: string[] = [];
	const picker = new ColorPicker(document.body, (color) => chosen.push(color), 'Automatic');
	const automatic = document.querySelector<HTMLInputElement>('[type="checkbox"]')!;
	const marked = () => document.querySelectorAll('.colors-container-mark:not([hidden])').length;
	automatic.click();
	await userEvent.click(picker._getSampleElement(3, 'BASIC_COLOR')!);
	expect([picker._selectedTintIndex, picker._selectedColor, automatic.checked]).toEqual([
		3,
		'#ff9900',
		false,
	]);
	picker._getSampleElement(7, 'TINT')!.click();
	picker._getSampleElement(6, 'TINT')!.click();
	// One mark is on the basic colour and one on the tint; the mark of tint 7 is hidden again.
	expect(marked()).toBe(2);
	picker._getSampleElement(0, 'BASIC_COLOR')!.click();
	expect(marked()).toBe(2);
	expect(chosen).toEqual(['transparent', 'ff9900', 'ffffff', 'fce5cd', '000000']);
});
