/** Nothing is lost of a comment that somebody is still writing. */

import { expect, Person, test } from './editor';

/**
 * Playwright's locators are strict: an action or a text check fails if two such boxes are open, so
 * each use also checks that the person has just one.
 */
const box = ({ page }: Person) => page.getByRole('textbox', { name: 'Edit comment' });
/**
 * hasText looks for a part of the text, so “Half wri” would also find a card that reads “Half
 * written”, but not the other way round.
 */
const card = ({ page }: Person, text: string) => page.locator('.vexa-annotation', { hasText: text });

/**
 * Leaves the box open and unsaved. The wait for the focus matters, since letters typed before it
 * would go into the document.
 */
async function beginComment(person: Person, text: string): Promise<void> {
	await person.press('Control+Alt+c');
	await expect(box(person)).toBeFocused();
	await person.type(text);
}

test('a half-written comment is saved as its writer goes on in the text, and can be taken back', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('First line\n\nA good word\n');
	const bob = await join('Bob');
	// The caret goes from the empty last line up to the start of “A good word”, and the selection
	// then takes in “A ”.
	await ada.press('Control+End', 'ArrowUp', 'Control+Shift+ArrowRight');
	await ada.settled();
	await beginComment(ada, 'Half wri');
	const { x, y } = (await ada.canvas.boundingBox())!;
	// A click in the text takes the focus from the box. No key that saves is pressed, so Bob can
	// see the card only if leaving the box saves it.
	await ada.page.mouse.click(x + 400, y + 300);
	await expect(card(bob, 'Half wri')).toBeVisible();
	await expect(box(ada)).toHaveText('Half wri');
	await expect(ada.page.getByRole('button', { name: 'Saved' })).toBeVisible();

	// It is still the same box: what follows belongs to the same comment.
	await box(ada).click();
	// The click may put the caret anywhere in the box, and “tten” has to follow “Half wri”.
	await ada.press('End');
	await ada.type('tten');
	await ada.press('Control+Enter');
	await expect(card(bob, 'Half written')).toBeVisible();
	// The text alone would not show a second comment left over from the first saving; the count
	// does.
	await expect(bob.page.locator('.vexa-annotation')).toHaveCount(1);

	await beginComment(ada, 'Never mind');
	await ada.page.mouse.click(x + 400, y + 300);
	await expect(card(bob, 'Never mind')).toBeVisible();
	// Bob has this comment already, so Delete has to take back what was saved, not just close the
	// box.
	await ada.page.getByRole('button', { name: 'Delete', exact: true }).click();
	await expect(card(bob, 'Never mind')).toHaveCount(0);
	await expect(card(ada, 'Never mind')).toHaveCount(0);

	// A new footnote is written in next.
	await beginComment(ada, 'Why');
	await ada.page.getByRole('tab', { name: 'References' }).click();
	await ada.page.getByRole('button', { name: 'Footnote', exact: true }).click();
	await ada.type('An aside');
	await expect.poll(server.text).toContain('An aside');
	await expect(card(bob, 'Why')).toBeVisible();
	// Had the letters of the footnote gone into the comment, the box would now hold more than
	// “Why”.
	await expect(box(ada)).toHaveText('Why');
});

test('whoever turns to other words, or to another device, writes where they are now', async ({
	page,
	browser,
	server,
}) => {
	await server.write('First line\n\nA good word\n');
	const ada = new Person(page, server);
	await ada.open('notes.txt', 'Ada');
	// browser.newPage makes a context of its own, so the same name is at work on two devices that
	// share nothing in the browser.
	const phone = new Person(await browser.newPage(), server);
	await phone.open('notes.txt', 'Ada');
	const { x, y } = (await ada.canvas.boundingBox())!;

	await beginComment(ada, 'One');
	await page.mouse.click(x + 400, y + 300);
	await expect(card(phone, 'One')).toBeVisible();
	await beginComment(ada, 'Two');
	await ada.press('Control+Enter');
	// A list of texts checks number and order as well: the draft “One” stayed a comment of its own
	// when “Two” was begun.
	await expect(phone.page.locator('.vexa-annotation-content')).toHaveText(['One', 'Two']);

	// Both boxes are opened on the same comment before either is saved, so the phone's saving
	// meets unsaved words at the desk.
	for (const [person, text] of [
		[ada, ' at the desk'],
		[phone, ' on the way'],
	] as const) {
		await card(person, 'One').getByRole('button', { name: 'Edit comment' }).click();
		await expect(box(person)).toBeFocused();
		await person.type(text);
	}
	await phone.press('Control+Enter');
	// Nothing was sent before the answer.
	await page.getByRole('button', { name: 'Update' }).click();
	// Update takes over what the phone saved, and “ at the desk” is dropped.
	await expect(card(ada, 'One on the way')).toBeVisible();
	await ada.settled();
	await expect(card(phone, 'One on the way')).toBeVisible();
});

test('what others do to a comment, and a lost connection, leave its writer with their text', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('First line\n\nA good word\n');
	const bob = await join('Bob');
	await ada.press('Control+End', 'ArrowUp', 'Control+Shift+ArrowRight');
	await ada.settled();
	await beginComment(ada, 'Mine');
	await ada.press('Control+Enter');
	// Bob's menu is opened beforehand, so that a single click removes the comment while Ada is
	// writing in it.
	await card(bob, 'Mine').getByRole('button', { name: 'Open menu' }).click();

	await ada.press('Control+Home');
	await ada.page.getByRole('button', { name: 'Open menu' }).click();
	await ada.page.getByRole('option', { name: 'Modify' }).click();
	await expect(box(ada)).toBeFocused();
	await ada.type(' and more');
	await bob.page.getByRole('option', { name: 'Remove', exact: true }).click();
	await ada.page.getByRole('button', { name: 'OK' }).click();
	await expect(box(ada)).toBeFocused();
	await ada.press('Control+Enter');
	// Bob has removed the comment, so saving has to make a new one from the whole text, “Mine”
	// included.
	await expect(card(bob, 'Mine and more')).toBeVisible();
	// The new one is about the same words, and they aren't selected.
	await ada.type('very ');
	// Had “A ” still been selected, “very ” would have replaced it and left “very good word”.
	await expect.poll(server.text).toBe('First line\n\nA very good word\n');

	// The server goes before it has heard of the next one.
	await ada.press('Control+Home');
	await beginComment(ada, 'Sent into nothing');
	await server.stop();
	await ada.page.getByText('Reconnecting').waitFor();
	await server.start();
	await expect(ada.page.getByText('Reconnecting')).toBeHidden({ timeout: 20_000 });
	await expect(box(ada)).toHaveText('Sent into nothing');
	// Nobody clicks into the box after the restart: text and focus both have to outlast the lost
	// connection.
	await expect(box(ada)).toBeFocused();
	await ada.press('Control+Enter');
	await expect(card(bob, 'Sent into nothing')).toBeVisible();
});
