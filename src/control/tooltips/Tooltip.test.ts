/*
 * Drives the tooltip with real keyboard, pointer and focus input and reads what the open popover
 * says. Each test starts with a fresh map, tooltip and pair of buttons, which the tests reach
 * through `buttons`.
 */
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../test/testMap';
import { Tooltip } from './Tooltip';

let buttons: HTMLButtonElement[];
beforeEach(() => {
	const { map } = createTestMap();
	map.tooltip = new Tooltip();
	buttons = ['one', 'two'].map((name) => {
		const button = document.createElement('button');
		button.dataset.vexatip = name;
		Tooltip.attachEventListener(button, map);
		document.body.append(button);
		return button;
	});
});

/**
 * A hidden tooltip stays in the page but doesn't match `:popover-open`, so `undefined` means that
 * none shows.
 */
const shown = () => document.querySelector('.vexa-tooltip:popover-open')?.textContent;

test('keys that go on take the text along at once, and a focus that a press has moved shows none', async () => {
	await userEvent.keyboard('{Tab}');
	await expect.poll(shown).toBe('one');
	await userEvent.keyboard('{Tab}');
	// No polling here: the key press hides the old text at once, and the next needs its 500 ms.
	expect(shown()).toBeUndefined();
	await expect.poll(shown).toBe('two');

	await userEvent.click(document.body);
	await expect.poll(shown).toBeUndefined();
	buttons[0].focus({ focusVisible: true } as FocusOptions);
	// Longer than the 500 ms of rest, so a text that was wrongly started would be seen.
	await new Promise((rested) => setTimeout(rested, 600));
	expect(shown()).toBeUndefined();
});

test('a text goes as soon as somebody types, though the pointer rests on its button', async () => {
	await userEvent.hover(buttons[0]);
	await expect.poll(shown).toBe('one');
	await userEvent.keyboard('a');
	expect(shown()).toBeUndefined();
});
