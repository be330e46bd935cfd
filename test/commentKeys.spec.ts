/** People go through comments, answer and resolve them with the keyboard alone, while others type. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, lines, Person, test } from './editor';

/**
 * This exists only in the browser. The declaration gives types to the functions that evaluate runs
 * there.
 */
declare const app: AppState;

/** Where the keyboard is: the author and text of a card, or the label of a box. */
const focused = ({ page }: Person) =>
	page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);

/**
 * Waits until the saved text is visible, so that the next key finds a finished card and not an
 * open box.
 */
async function comment(person: Person, text: string): Promise<void> {
	await person.press('Control+Alt+c');
	await expect(person.page.getByRole('textbox', { name: 'Edit comment' })).toBeFocused();
	await person.type(text);
	await person.press('Control+Enter');
	await expect(person.page.locator('.vexa-annotation-content', { hasText: text })).toBeVisible();
}

test('the keyboard leads through all comments, and back to the text, while others type', async ({
	open,
	join,
	server,
}) => {
	const ada = await open(lines(120));
	const bob = await join('Bob');
	await comment(ada, 'At the top');
	await ada.press('Control+End');
	await comment(ada, 'At the end');
	await ada.press('Control+Home', 'Control+Shift+ArrowRight');
	await ada.settled();

	await ada.press('F6');
	// This check is not repeated, so the focus must have moved by the time the key press is done.
	// A card without a label of its own is known by its text.
	expect(await focused(ada)).toBe('At the top');
	await ada.press('ArrowDown');
	expect(await focused(ada)).toBe('At the end');
	await expect(ada.page.locator('.vexa-annotation-content', { hasText: 'At the end' })).toBeInViewport();
	await bob.type('Bob writes');
	await comment(bob, 'Between them');
	// Its card is made once it comes into sight.
	const count = () => ada.page.evaluate(() => app.map._docLayer._commentSection()?.commentList.length);
	// Counting cards on the page would leave out those not made yet, so the page's own list is
	// counted. Until there is a comment section the result is undefined, and the poll goes on.
	await expect.poll(count).toBe(3);
	// The list has grown by a comment before this one, and the focus must not slip to a neighbour.
	expect(await focused(ada)).toBe('At the end');
	await ada.press('PageUp');
	expect(await focused(ada)).toBe('Between them');

	await ada.press('Enter');
	await ada.type('Bold words');
	// Escape doesn't throw the words away: a hint appears, and Control+Enter can still save them.
	await ada.press('Control+a', 'Control+b', 'Escape');
	const hint = ada.page.getByRole('status').filter({ hasText: 'or Cancel to discard' });
	await expect(hint).toBeVisible();
	expect(await accessibilityFindings(ada.page, '.vexa-annotation.annotation-active')).toEqual([]);
	await ada.press('Control+Enter');
	await expect(bob.page.locator('.vexa-annotation', { hasText: 'Bold words' })).toBeVisible();
	await ada.press('F6', 'Escape');
	await ada.type('Ada ');
	await expect.poll(server.text).toContain('Ada ');
	// The bold letters were meant for the comment alone, so no such markup may turn up in the
	// document.
	expect(await server.text()).not.toContain('<b>');
});

test('recorded changes are accepted one after the other with the keyboard', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('review.txt');
	// The thread only has to exist; “attached” doesn't ask for it to be visible.
	await page.locator('.annotation-thread').first().waitFor({ state: 'attached' });
	// The selector follows the keyboard: it finds the caption of whichever card holds the focus at
	// that moment.
	const cards = page.locator('.vexa-annotation:focus-within .vexa-annotation-caption');
	await ada.press('F6');
	await expect(cards).toHaveText('Deleted “six”');
	await expect(page.getByRole('button', { name: 'Accept change' }).first()).toBeFocused();
	await ada.press('Enter');
	await expect(cards).toHaveText('Inserted “half past six”');
	// One Tab leads from the focused button to the next one, so this Enter settles the insertion
	// in another way than the Enter before.
	await ada.press('Tab', 'Enter');
	await expect(cards).toHaveText('Inserted “old ”');
	await ada.press('Escape');
	// No card holds the focus any more, which doesn't mean that no card is left.
	await expect(cards).toHaveCount(0);
	// Two spaces stand between “at” and “and”: the deletion of “six” was carried out, and “half
	// past six” was not kept either.
	expect(await server.read('review.txt')).toContain('The meeting began at  and was held');
});
