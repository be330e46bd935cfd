/** People work with extensions, by their panels and the questions that they ask. */

import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

declare const app: typeof clientState;

// The letter is to land behind Ada's words although the text in front of them grows between the
// question and the answer.
test('an add-on asks for whom a letter is, and writes it while others write too', async ({
	page,
	open,
	joinToWrite,
	server,
}) => {
	const ada = await open('Monday. ');
	const { text } = server;
	await ada.press('End');
	await page.getByRole('tab', { name: 'Extensions' }).click();
	await page.getByRole('button', { name: 'Write a Letter' }).press('Enter');
	// One that has just been closed may still end what it does, out of sight.
	const panel = page.getByRole('region', { name: 'Letters' }).frameLocator('iframe');
	const name = panel.getByRole('textbox', { name: 'Who is the letter for?' });
	await name.fill('Grace');
	expect(await accessibilityFindings(page)).toEqual([]);
	await name.press('Enter');

	// The answer has the focus by itself, so a plain Enter is enough to agree.
	await expect(page.getByRole('button', { name: 'Yes' })).toBeFocused();
	const ben = await joinToWrite('Ben');
	// These nine letters go in at the start while the question is open, and move the place where
	// the letter belongs.
	await ben.type('Notes of ');
	await ada.press('Enter');
	await expect(panel.getByRole('status')).toHaveText('The letter is in the document.');
	const letter = 'Hello Grace,\nThank you for your letter.\nSee you soon!\n';
	await expect.poll(text).toBe(`Notes of Monday. ${letter}`);
	// Whoever has answered goes on in the panel.
	await ada.type(' and Ada');
	await expect(name).toHaveValue('Grace and Ada');

	await page.getByRole('tab', { name: 'Home' }).click();
	// One step takes back all three lines of the letter, and leaves what Ben has written.
	await page.getByRole('button', { name: 'Undo' }).click();
	await expect.poll(text).toBe('Notes of Monday. ');

	// The name is kept for the next letter, and an answer that nobody gives writes none.
	await page.getByRole('tab', { name: 'Extensions' }).click();
	await page.getByRole('button', { name: 'Write a Letter' }).click();
	// What is kept is the name that the letter was written with, without the " and Ada" that was
	// typed afterwards.
	await expect(name).toHaveValue('Grace');
	await name.press('Enter');
	await expect(page.getByRole('button', { name: 'Yes' })).toBeFocused();
	await ada.press('Escape');
	// An empty status tells this apart from the earlier round, which ended with a message.
	await expect(panel.getByRole('status')).toHaveText('');
	await name.press('Enter');
	await expect(page.getByRole('button', { name: 'Yes' })).toBeFocused();
	// The question goes away without any key from Ada, and that has to count as no answer, just
	// like Escape.
	await page.evaluate(() => app.map.fire('closealldialogs'));
	await expect(panel.getByRole('status')).toHaveText('');

	await name.press('Enter');
	await expect(page.getByRole('button', { name: 'Yes' })).toBeFocused();
	// The server goes while the question is open. The Enter that follows comes too late, and
	// mustn't write a letter into the document that is back.
	await server.stop();
	await server.start();
	await expect(panel.getByRole('status')).toHaveText('The connection to the document was lost');
	await ada.press('Enter');
	await expect.poll(text).toBe('Notes of Monday. ');
});

// The group keeps the language to this one test.
test.describe(() => {
	test.use({ parameters: '&lang=de' });

	test('a panel speaks the language of the editor, and what is typed there never lands in the text', async ({
		page,
		open,
		joinToWrite,
		server,
	}) => {
		const ada = await open('Monday. ');
		const { text } = server;
		await ada.press('End');
		const panel = page.frameLocator('iframe[title="Notizen"]');
		const note = panel.getByRole('textbox', { name: 'Notiz' });
		// The command is sent again until the note has the focus, since a single one could come
		// before the panel can take it.
		await expect(async () => {
			await dispatch(page, 'ext:notes:write');
			await expect(note).toBeFocused({ timeout: 1000 });
		}).toPass();
		await ada.type('Tuesday.');
		const ben = await joinToWrite('Ben');
		// Both write at once, in either order: Ben at the start, the note at Ada's cursor at the
		// end. The text has to come out the same.
		await Promise.all([
			ben.type('Notes of '),
			panel.getByRole('button', { name: 'Einfügen' }).press('Enter'),
		]);
		await expect(panel.getByRole('status')).toHaveText('Die Notiz steht im Dokument.');
		// Read once, without waiting: when the status says that the note is there, it has to be.
		expect(await text()).toBe('Notes of Monday. Tuesday.');
		// The focus has to leave the panel first, or the keys would undo the typing in the note
		// instead of the document.
		await page.locator('#document-canvas').click();
		await ada.press('Control+z');
		await expect.poll(text).toBe('Notes of Monday. ');
		await note.click();

		// Half of the word is typed before the server goes and half after it is back, with no
		// click between them, so both the focus and the "Wednes" have to survive.
		await ada.type('Wednes');
		await server.stop();
		await expect(page.locator('#blocked-ui')).toBeVisible();
		await server.start();
		await expect(page.locator('#blocked-ui')).toBeHidden();
		await ada.type('day.');
		await expect(note).toHaveValue('Wednesday.');
		await dispatch(page, 'extension-toggle-notes');
		await ada.type('!');
		// With the panel gone the keys go to the text again. Nothing of "Wednesday." is in it.
		await expect.poll(text).toBe('Notes of Monday. !');
	});
});
