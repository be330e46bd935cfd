/*
 * Checks the catalogue of emojis, and then the picker's search, keyboard and recent entries in a
 * real browser. "show" builds a new picker on each call and leaves earlier ones on the page, so
 * its helpers look only inside their own parent. Recent entries outlive a picker in the
 * preferences, and are therefore cleared before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../test/testMap';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { EmojiPickerWidget, emojiPicker } from './EmojiPickerWidget';

const { CATEGORIES, DEFAULT_MAX_RECENTS, DEFAULT_RECENTS_KEY } = EmojiPickerWidget;

beforeEach(() => {
	createTestMap();
	window.prefs.remove(DEFAULT_RECENTS_KEY);
});

function show(more = {}) {
	const callback = vi.fn();
	const parent = document.createElement('div');
	document.body.append(parent);
	emojiPicker(
		parent,
		{ type: 'emojipicker', id: 'mood', ...more },
		new JSDialogBuilder({ cssClass: '', callback }),
	);
	// Asked anew on each call, since a search hides entries.
	const shown = () =>
		[...parent.querySelectorAll<HTMLElement>('.ui-emoji')].filter((entry) => entry.checkVisibility());
	return { parent, callback, shown, chosen: () => callback.mock.lastCall?.slice(0, 4) };
}

test('the catalogue has every emoji once, in colour, with words to find it', () => {
	expect(CATEGORIES.map(({ emojis }) => emojis.length)).toEqual([40, 30, 40, 30, 30]);
	const all = CATEGORIES.flatMap(({ emojis }) => emojis);
	expect(new Set(all.map(({ e }) => e)).size).toBe(170);
	for (const { e, k } of all) {
		// Characters that are drawn as text by default need U+FE0F behind them to appear in
		// colour.
		expect(e).toMatch(/^(\p{Emoji_Presentation}|\p{Emoji}\uFE0F)$/u);
		expect(k, e).toMatch(/^[a-z]+( [a-z]+)*$/);
	}
});

test('an emoji is found by the beginnings of its words, and chosen with the keyboard', async () => {
	const { parent, shown, chosen } = show();
	const field = parent.querySelector('input')!;
	// Case is ignored, and the two beginnings may belong to words in any order.
	await userEvent.type(field, 'PEN wri');
	expect(shown().map(({ textContent }) => textContent)).toEqual(['✍️', '✏️']);
	// The first press leaves the field for the first emoji found, the second goes on to the next.
	await userEvent.keyboard('{ArrowDown}{ArrowDown}');
	expect(document.activeElement?.textContent).toBe('✏️');
	await userEvent.keyboard('{Enter}');
	expect(chosen()).toEqual(['emojipicker', 'change', expect.objectContaining({ id: 'mood' }), '✏️']);

	await userEvent.fill(field, 'nothing like it');
	expect(shown()).toEqual([]);
	expect(parent.querySelector('[role="status"]')?.textContent).toBe('No emoji found');
});

test('the last ones stand first, apart for each key', () => {
	// Chooses one more than the list holds, so the first of them has to fall out.
	for (const { textContent } of show()
		.shown()
		.slice(0, DEFAULT_MAX_RECENTS + 1)) {
		const { shown } = show();
		// The same emoji may also stand among the recent ones above, so the last match is the
		// catalogue's.
		shown()
			.findLast((entry) => entry.textContent === textContent)!
			.click();
	}
	const recents = (more?: object) =>
		[...show(more).parent.querySelector('[role="group"][aria-label="Recent"]')!.children].map(
			(entry) => entry.textContent,
		);
	const smileys = CATEGORIES[0].emojis.map(({ e }) => e);
	// Newest first, and without the entry at 0, which was chosen longest ago.
	expect(recents()).toEqual(smileys.slice(1, DEFAULT_MAX_RECENTS + 1).reverse());
	expect(recents({ recentsPrefsKey: 'another' })).toEqual([]);
});
