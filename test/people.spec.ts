/** Who else is in the document, and how it stands with saving, as the header tells. */

import { accessibilityFindings } from './accessibility';
import { expect, lines, test } from './editor';

// The "<b>" in the name has to be shown as it is. Taken for markup, it would be missing from the
// notice, the list and the cursor's label, and the lookups would fail.
test('others are seen in the header, followed from there, and missed when they leave', async ({
	open,
	join,
	server,
}) => {
	// With this many lines the end is out of view while Ada is at the start, so seeing Bob's
	// cursor proves that her view went after him.
	const ada = await open(lines(85));
	const { page } = ada;
	const people = page.getByRole('button', { name: 'Also here' });
	await expect(people).toBeHidden();
	const notice = page.getByRole('status').filter({ hasText: 'Bob <b> has joined' });
	// It goes after a while.
	const [bob] = await Promise.all([join('Bob <b>'), expect(notice).toBeVisible()]);
	await expect(people).toHaveAccessibleName('Also here: Bob <b>');

	await people.click();
	await expect(page.getByText('You', { exact: true })).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await page.getByRole('button', { name: 'Bob <b>', exact: true }).click();
	await bob.press('Control+End');
	const bobAtAda = page.getByText('Bob <b>', { exact: true });
	await expect(bobAtAda).toBeInViewport();

	// Whoever writes is where they write.
	await ada.type('Here ');
	// Her cursor was still at the start, so writing takes the view back there and ends the
	// following, as the unpressed button confirms.
	await expect.poll(server.text).toMatch(/^Here /);
	await expect(bobAtAda).not.toBeInViewport();
	await people.click();
	await expect(page.getByRole('button', { name: 'Bob <b>', exact: true })).toHaveAttribute(
		'aria-pressed',
		'false',
	);
	await page.keyboard.press('Escape');

	await bob.leave();
	await expect(page.getByRole('status').filter({ hasText: 'Bob <b> has left' })).toBeVisible();
	await expect(people).toBeHidden();
});

test('the header says whether the document is saved', async ({ open }) => {
	const ada = await open('one');
	const header = ada.page.getByRole('navigation', { name: 'Main' });
	await ada.type('Another ');
	await expect(header).toContainText('Not saved');
	await ada.press('Control+s');
	// The match heeds case: "Not saved" doesn't contain "Saved", so this can't pass on the earlier
	// state.
	await expect(header).toContainText('Saved');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
});

test('the document gets another name in the header, for everybody and for good', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('one');
	const { page } = ada;
	const bob = await join('Bob');
	const name = page.getByRole('textbox', { name: 'Document name' });
	await expect(name).toHaveValue('notes.txt');
	await name.click();
	// The slash is dropped and the ending, which wasn't typed, is kept: "../Shopping list" becomes
	// "..Shopping list.txt".
	await ada.type('../Shopping list');
	await ada.press('Enter');
	await expect(name).toHaveValue('..Shopping list.txt');
	await expect(bob.page.getByRole('heading', { name: '..Shopping list.txt' })).toBeAttached();
	// Enter gives the keyboard back to the document, so this goes into the text and not into the
	// name.
	await ada.type('Still ');
	await expect.poll(server.text).toBe('Still one');

	await name.click();
	await ada.type('Nothing');
	// Escape drops what was typed and brings back the last name that was accepted.
	await ada.press('Escape');
	await expect(name).toHaveValue('..Shopping list.txt');
	expect(await accessibilityFindings(page)).toEqual([]);
	await page.reload();
	await expect(name).toHaveValue('..Shopping list.txt');
});
