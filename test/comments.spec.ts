/** People talk about a text beside it. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('a comment stays with its words while others write above it, and is answered and taken back', async ({
	open,
	join,
}) => {
	const ada = await open('First line\n\nA good word\n');
	// Another time zone makes a wrongly converted time visible, which the age of the comment is
	// used for below.
	const bob = await join('Bob', { timezoneId: 'Asia/Tokyo' });
	const card = (person: typeof ada) => person.page.getByRole('article', { name: /.*/ }).first();

	await ada.press('Control+End', 'ArrowUp', 'Control+Shift+ArrowRight');
	await ada.settled();
	await ada.press('Control+Alt+c');
	await expect(ada.page.getByRole('textbox', { name: 'Edit comment' })).toBeFocused();
	await ada.type('Is it?');
	await ada.press('Control+Enter');
	await expect(card(bob)).toContainText('Is it?');
	expect(await accessibilityFindings(ada.page, '.vexa-annotation')).toEqual([]);

	// Runs in Bob's browser, where a time without a zone is read as Tokyo time. Had the card shown
	// UTC, the comment would seem 9 hours, or 540 minutes, old and miss the limit of 10.
	const age = (date: Element) => Date.now() - new Date(date.textContent).getTime();
	// Its minute has begun before.
	expect(await card(bob).locator('.vexa-annotation-date').evaluate(age)).toBeLessThan(10 * 60_000);

	const top = async () => (await card(bob).boundingBox())!.y;
	const before = await top();
	// Bob's caret is above the commented words, so three new lines push them down, and the card
	// has to follow by more than 30 pixels.
	await bob.press('Enter', 'Enter', 'Enter');
	await expect.poll(top).toBeGreaterThan(before + 30);

	await bob.page.getByRole('button', { name: 'Open menu' }).click();
	await bob.page.getByRole('option', { name: 'Reply' }).click();
	await expect(bob.page.getByRole('textbox', { name: 'Reply comment' })).toBeFocused();
	await bob.type('It <b>is</b>');
	await bob.press('Control+Enter');
	// The tags are searched for as letters. Taken as markup they would vanish, and the text would
	// read “It is”.
	const answer = ada.page.locator('.vexa-annotation-content', { hasText: 'It <b>is</b>' });
	await expect(answer).toBeVisible();
	await bob.press('Control+z');
	await expect(answer).toBeHidden();
	// Bob's undo takes back his answer alone, not the comment that it belonged to.
	await expect(card(ada)).toContainText('Is it?');
});

test('who may only read answers, and the words look the same however many do', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('A good word\n');
	const { page } = ada;
	// Bob joins as usual first; his page then opens the same document again with the right to
	// comment only.
	const reader = (await join('Bob')).page;
	await ada.press('Control+Shift+ArrowRight');
	await ada.settled();
	await ada.press('Control+Alt+c');
	await expect(page.getByRole('textbox', { name: 'Edit comment' })).toBeFocused();
	await ada.type('Is it?');
	// Control+End takes the selection off the words, so that it doesn't colour the pictures
	// compared later.
	await ada.press('Control+Enter', 'Control+End');
	await expect(page.getByRole('article')).toBeVisible();
	const words = () => ada.picture(100, 150);

	// What cleans their markup may come last.
	await reader.route(/sanitizer/, (route) => setTimeout(() => void route.continue(), 4000));
	await reader.goto(server.pageOf('notes.txt?permission=comment'));
	// The script is held back for 4 seconds, and the comment has to show its text all the same
	// once it arrives.
	await expect(reader.getByRole('article')).toContainText('Is it?');
	await reader.getByRole('button', { name: 'Open menu' }).click();
	await ada.settled();
	// Taken while there is one comment, so that the picture after the answer can be held against
	// it.
	const before = await words();
	await reader.getByRole('option', { name: 'Reply' }).click();
	await reader.keyboard.type('It is');
	await reader.keyboard.press('Control+Enter');
	await expect(page.locator('.vexa-annotation-content', { hasText: 'It is' })).toBeVisible();
	await ada.settled();
	// The answer is about the same words. If it tinted them a second time, the pictures would
	// differ.
	expect(await words()).toBe(before);
});
