/** Views of pictures: the styles of paragraphs in the bar, and the window with all characters. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('a line gets its style from the whole gallery, in a wide and in a narrow window', async ({
	server,
	open,
}) => {
	const ada = await open('one');
	const { page } = ada;
	const dialog = page.getByRole('dialog', { name: 'Styles' });
	// Looked up at each use, so it serves each time the dialog is opened.
	const style = (name: string) => dialog.getByRole('radio', { name });
	await page.getByRole('button', { name: 'More Options', exact: true }).click();
	// The focus starts on the style that the line has now: "Text" here, "Heading 2" once that was
	// chosen.
	await expect(style('Text')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// This one lies over the document.
	await style('Quotation').click({ trial: true });
	await style('Heading 2').click();
	await expect(dialog).toBeHidden();
	await ada.type('A ');
	// Heading 2 is written with three signs, and the "A " typed after the choice lands before
	// "one": the caret has stayed where it was.
	await expect.poll(server.text).toBe('### A one');

	// The button of the folded gallery, with the keyboard alone
	await page.setViewportSize({ width: 600, height: 600 });
	await page.getByRole('button', { name: 'Styles' }).focus();
	await ada.press('Enter');
	await expect(style('Heading 2')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Escape');
	// Escape has to give the focus back to the button, as the next Enter opens the gallery from
	// there.
	await expect(page.getByRole('button', { name: 'Styles' })).toBeFocused();
	await ada.press('Enter');
	await expect(style('Heading 2')).toBeFocused();
	// One step down from "Heading 2" is "Quotation", which Enter takes.
	await ada.press('ArrowDown', 'Enter');
	await expect(dialog).toBeHidden();
	await ada.type('bad ');
	await expect.poll(server.text).toBe('#quotation A bad one');

	await page.setViewportSize({ width: 1280, height: 600 });
	await expect(page.getByRole('radio', { name: 'Quotation' })).toBeChecked();
});

test('one of thousands of characters comes into the text, and pictures only of those in sight', async ({
	server,
	open,
}) => {
	const ada = await open('one');
	const { page } = ada;
	await page.getByRole('button', { name: 'Symbol', exact: true }).click();
	const symbols = page.getByRole('radiogroup', { name: 'Characters' });
	const pictures = symbols.locator('img');
	// Waits for a first picture, since a count of zero would also pass as less than 200.
	await expect(pictures.first()).toBeVisible();
	expect(await symbols.getByRole('radio').count()).toBeGreaterThan(2000);
	expect(await pictures.count()).toBeLessThan(200);
	expect(await accessibilityFindings(page)).toEqual([]);

	await page.getByLabel('Go to:').selectOption('Greek letters');
	await expect(symbols.locator('img[alt="Ω"]')).toBeVisible();
	await symbols.getByRole('radio', { name: 'Ω', exact: true }).dblclick();
	await expect.poll(server.text).toBe('Ωone');
	// In the alphabet Ψ stands before Ω and Χ before Ψ, so each ArrowLeft takes one letter back,
	// and each is inserted behind the last one.
	await ada.press('ArrowLeft', 'Enter');
	await expect.poll(server.text).toBe('ΩΨone');
	// The one with the focus is the one that the button takes.
	await ada.press('ArrowLeft', 'Tab', 'Tab', 'Enter');
	await expect.poll(server.text).toBe('ΩΨΧone');
	await ada.press('Escape');
	// After Escape the typing goes on in the document, behind the inserted letters.
	await ada.type('!');
	await expect.poll(server.text).toBe('ΩΨΧ!one');
});
