/** Texts in dialogs that the server edits: every key lands where the caret blinks. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

// Two texts in one dialog and the document behind it take the keyboard in turn. The same Bold
// button serves whichever was clicked last: first a word in the notes, later the next letter in
// the document. The last checks show that writing in the document left both dialog texts alone.
test('formatted text is written in a dialog, with the bar and an input method, and then in the document', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('document');
	await dispatch(page, '.vyx:WidgetTestDialog');
	await page.getByRole('tab', { name: 'Texts' }).click();
	const notes = page.getByRole('textbox', { name: 'Notes', exact: true });
	const more = page.getByRole('textbox', { name: 'More notes' });
	const bold = page.getByRole('button', { name: 'Bold' });

	await notes.click();
	await ada.press('Control+a');
	await ada.type('one two');
	await ada.press('Enter');
	// Playwright's own keyboard has no unfinished input, so the composition is sent through the
	// browser's debugging protocol, which Chromium offers.
	const keyboard = await page.context().newCDPSession(page);
	const compose = (text: string) =>
		keyboard.send('Input.imeSetComposition', {
			text,
			selectionStart: text.length,
			selectionEnd: text.length,
		});
	// Each composition replaces the one before it, as it does while somebody chooses characters.
	// If a step stayed behind, the text would hold a "k" or "か" beside "漢字".
	for (const text of ['k', 'か', 'かn', 'かんじ', '漢字']) await compose(text);
	await keyboard.send('Input.insertText', { text: '漢字' });
	await ada.type(' é!');
	// Enter made a second paragraph, but the text of the two is read without a break between them.
	await expect(notes).toHaveText('one two漢字 é!');

	// A click without a position would go to the middle of the line. Near its left edge it hits
	// "one", which the double click selects; the "1" typed later replaces that word.
	await notes.getByText('one two').dblclick({ position: { x: 5, y: 5 } });
	await bold.click();
	await expect(notes.getByText('one', { exact: true })).toHaveCSS('font-weight', '700');
	await expect(bold).toHaveAttribute('aria-pressed', 'true');
	await ada.type('1');
	await expect(notes).toHaveText('1 two漢字 é!');

	await more.click();
	await ada.press('End');
	await ada.type('!');
	await expect(more).toHaveText('A second text!');

	// From here on the keys and the bar belong to the document, though the dialog stays open.
	await page.locator('#document-canvas').click({ position: { x: 300, y: 500 } });
	await ada.type(' goes on');
	await bold.click();
	await ada.type('!');
	await expect.poll(server.text).toBe('document goes on<b>!</b>');
	await expect(notes).toHaveText('1 two漢字 é!');
	await expect(more).toHaveText('A second text!');
});

test('the bar copies and pastes between formatted texts, and keys lead out of them', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('document');
	await dispatch(page, '.vyx:WidgetTestDialog');
	await page.getByRole('tab', { name: 'Texts' }).click();
	const notes = page.getByRole('textbox', { name: 'Notes', exact: true });
	const more = page.getByRole('textbox', { name: 'More notes' });
	const cut = page.getByRole('button', { name: 'Cut' });
	await notes.click();
	// With only a caret and no selection there is nothing to cut.
	await expect(cut).toBeDisabled();
	await notes.getByText('question').dblclick();
	await cut.click();
	await expect(notes).toHaveText('Begin with a .End with thanks.');
	// Tab and Shift+Tab move between the texts and write nothing into them.
	await ada.press('Tab');
	await expect(more).toBeFocused();
	await page.getByRole('button', { name: 'Paste' }).click();
	await expect(more).toHaveText('questionA second text');
	// One undo takes the whole pasted word out again and leaves the first text as it is.
	await ada.press('Control+z');
	await expect(more).toHaveText('A second text');
	await ada.press('Shift+Tab');
	await expect(notes).toBeFocused();
	// Escape leads out of the text to the next one without closing the dialog. Shift+F6 then gives
	// the keyboard back to the document, where "My " lands in front.
	await ada.press('Escape');
	await expect(more).toBeFocused();
	await ada.press('Shift+F6');
	await ada.type('My ');
	await expect.poll(server.text).toBe('My document');
});

test('a section is written in a dialog, and stands in the document as it was formatted', async ({
	page,
	server,
	open,
	joinToWrite,
}) => {
	const ada = await open('document');
	const ben = await joinToWrite('Ben');
	await dispatch(page, '.vyx:InsertSection');
	const heading = page.getByRole('textbox', { name: 'Heading' });
	await expect(heading).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.type('News');
	// A click on the label has to bring the caret into its box.
	await page.getByText('Text:').click();
	await expect(page.getByRole('textbox', { name: 'Text:' })).toBeFocused();
	await ada.type('All ');
	// Ben changes the document while Ada's dialog is open. His words must stay in front of the
	// section that she inserts later.
	await ben.type('My ');
	await dispatch(page, '.vyx:FontDialog');
	await page.getByRole('combobox', { name: 'Style' }).selectText();
	await ada.type('Italic');
	await ada.press('Enter');
	await page.getByRole('button', { name: 'OK' }).click();
	// The font dialog lies over the first one. Once it closes, "good" must go on where "All "
	// ended, now in italics.
	await expect(page.getByRole('textbox', { name: 'Text:' })).toBeFocused();
	await ada.type('good');
	await page.getByRole('button', { name: 'Insert' }).click();
	await expect.poll(server.text).toBe('My document\n## News\nAll <i>good</i>');
	await expect(heading).toBeHidden();
	// The caret stands behind the inserted section and takes on its italics, so the "!" comes out
	// both italic and underlined.
	await ada.press('Control+u');
	await ada.type('!');
	await expect.poll(server.text).toBe('My document\n## News\nAll <i>good</i><i><u>!</u></i>');
});
