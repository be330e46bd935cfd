/** On a phone people read comments in a list, and write them in a dialog. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

// Holds for the pages of the whole file, which is why Bob's window has to set all of this back for
// himself.
test.use({
	viewport: { width: 390, height: 844 },
	screen: { width: 390, height: 844 },
	hasTouch: true,
	isMobile: true,
});

test('comments are written, answered, changed and removed by touch, and none is lost on the way', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('First line\n\nA good word\n');
	const { page } = ada;
	const bob = await join('Bob', { viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false });
	const panel = page.getByRole('dialog');
	// Without “exact”, “Comment” would also match “Insert Comment” and “Edit comment”, and a
	// strict locator fails on several matches.
	const tap = (name: string) => panel.getByRole('button', { name, exact: true }).tap();
	// The options are looked for on the whole page, not within the dialog as the button is.
	const choose = async (name: string) => {
		await tap('Open menu');
		await page.getByRole('option', { name, exact: true }).tap();
	};
	const box = page.getByRole('textbox', { name: 'Edit comment' });
	const reply = page.getByRole('textbox', { name: 'Reply comment' });
	const card = (text: string) => bob.page.locator('.vexa-annotation', { hasText: text });

	await page.getByRole('button', { name: 'Edit', exact: true }).tap();
	await ada.press('Control+End', 'ArrowUp', 'Control+Shift+ArrowRight');
	await ada.settled();
	await page.getByRole('button', { name: 'Insert', exact: true }).tap();
	await tap('Comment');
	await expect(box).toBeFocused();
	await ada.type('Is it?');
	expect(await accessibilityFindings(page)).toEqual([]);
	await tap('Save');
	await expect(card('Is it?')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);

	// A button and the text box share this name, and only the role tells them apart.
	await tap('Edit comment');
	await expect(box).toBeFocused();
	// The result “Is it? Really?” needs the caret behind the old text when the box opens.
	await ada.type(' Really?');
	await tap('Save');
	await expect(card('Is it? Really?')).toBeVisible();

	// Whoever leaves the dialog finds their words saved.
	await choose('Reply');
	await expect(reply).toBeFocused();
	await ada.type('It is');
	// This is the browser's way back, not the button of the dialog. Save is never tapped, so the
	// answer reaches Bob only if leaving saves it.
	await page.goBack();
	await expect(card('It is')).toBeVisible();
	await tap('Back');
	await panel.getByRole('button', { name: /1 reply/ }).tap();

	// With the answer there is more than one menu in the thread, which the strict helper above
	// would refuse. The first belongs to the comment that began it.
	await panel.getByRole('button', { name: 'Open menu' }).first().tap();
	await page.getByRole('option', { name: 'Remove Thread', exact: true }).tap();
	await expect(card('It is')).toHaveCount(0);
	await expect(panel.getByText('No Comments')).toBeVisible();

	await tap('Insert Comment');
	await expect(box).toBeFocused();
	await ada.type('Sent into nothing');
	// The server goes before Save is tapped, so the words exist only in the box.
	await server.stop();
	await page.getByText('Reconnecting').waitFor();
	await server.start();
	await expect(page.getByText('Reconnecting')).toBeHidden({ timeout: 20_000 });
	// The dialog has to stay open, with its text, through the loss and the return of the
	// connection.
	await expect(box).toHaveText('Sent into nothing');
	await tap('Save');
	await expect(card('Sent into nothing')).toBeVisible();
});
