/** The ribbon, by keyboard and with a second person in the document. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

/**
 * Base64 has neither quotes nor angle brackets, so the drawing can't end the attribute that holds
 * it.
 */
const PICTURE = `<img src="data:image/svg+xml;base64,${btoa(
	'<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><rect width="40" height="40"/></svg>',
)}">`;

// Ben writes between the keys of one path, so the letters on the screen and Ada's selection both
// have to outlast a change that comes from elsewhere.
test('letters lead to every button while somebody else writes, also into a group that has folded', async ({
	server,
	open,
	joinToWrite,
}) => {
	const ada = await open('one two');
	const ben = await joinToWrite('Ben');
	const { page } = ada;
	const tips = page.locator('.accessibility-info-box:visible');
	const focused = page.locator(':focus');
	await ada.press('Control+Shift+ArrowRight', 'Alt');
	// The pattern is anchored because a plain string would match any tip that contains an "h", in
	// either case.
	await expect(tips.filter({ hasText: /^H$/ })).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ben.press('End');
	await ben.type(' three');
	await ada.settled();
	await ada.press('h');
	await expect(tips.filter({ hasText: /^1$/ })).toBeVisible();
	await ben.type(' four');
	await ada.settled();
	// The key works on what Ada selected at the start, "one " with its space, although Ben has
	// added two words to the same paragraph since.
	await ada.press('1');
	await expect(tips).toHaveCount(0);
	await expect.poll(server.text).toBe('<b>one </b>two three four');

	// Neither a shortcut nor a click on the way shows them, and letters that lead nowhere lead back.
	await ada.press('Alt+Shift+F12', 'Alt', 'j');
	// What is typed replaces the selected "one " and stays bold. That shows both that the keyboard
	// is back in the text and that the selection has survived the detours.
	await ada.type('!');
	await expect.poll(server.text).toBe('<b>!</b>two three four');

	// In a narrow window the font group folds, and its dialog is then reached by a tip of two
	// letters, each pressed as a key of its own.
	await page.setViewportSize({ width: 500, height: 600 });
	await ada.settled();
	await ada.press('Alt', 'h');
	await expect(tips.filter({ hasText: /^FF$/ })).toBeVisible();
	await ada.press('f', 'f');
	await expect(page.getByRole('dialog', { name: 'Font' })).toBeVisible();
	await expect(focused).toHaveAccessibleName('Font Name');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Escape', 'Escape');
	// The question mark lands behind the "!" and inside the bold part, so the caret is where it
	// was before the dialog opened.
	await ada.type('?');
	await expect.poll(server.text).toBe('<b>!?</b>two three four');

	// One that has no letters goes by those of its gallery.
	await ada.press('Alt', 'h', 's', 'd');
	await expect(page.getByRole('dialog', { name: 'Styles' })).toBeVisible();
	await expect(focused).toHaveAccessibleName('Text');
	// One step right of "Text" is the style that the server writes as "# ". It applies to the
	// paragraph and leaves the bold part as it is.
	await ada.press('ArrowRight', 'Enter');
	await ada.type('.');
	await expect.poll(server.text).toBe('# <b>!?.</b>two three four');
});

test('a picture brings its tab, and the arrow keys lead along and back', async ({ open, joinToWrite }) => {
	const ada = await open(`one ${PICTURE}`);
	const ben = await joinToWrite('Ben');
	const { page } = ada;
	const tab = (name: string) => page.getByRole('tab', { name, exact: true });
	const focused = page.locator(':focus');
	// View is opened first so that the end of the test can tell a return to the earlier tab from a
	// fall back to some default.
	await tab('View').click();
	// The picture counts as one character: from the end of the line, one step left with Shift
	// selects just that.
	await ada.press('End', 'Shift+ArrowLeft');
	await expect(tab('Picture')).toHaveAttribute('aria-selected', 'true');
	expect(await accessibilityFindings(page)).toEqual([]);

	await ada.press('F6');
	await expect(focused).toHaveText('Picture');
	await ada.press('ArrowDown');
	await expect(focused).toHaveText('Brightness');
	// Ben's caret is still at the start, so his word moves the picture along. The focus has to
	// stay on Brightness, or the next arrow wouldn't lead to Contrast.
	await ben.type('zero ');
	await ada.settled();
	await ada.press('ArrowRight');
	await expect(focused).toHaveText('Contrast');
	// ArrowUp leads from the buttons back to the tabs. The last ArrowRight comes after Escape and
	// is meant for the document: it leaves the picture, and the Picture tab goes with it.
	await ada.press('ArrowUp', 'ArrowRight', 'ArrowRight', 'Enter', 'Escape', 'ArrowRight');
	await expect(tab('Picture')).toBeHidden();
	await expect(tab('View')).toHaveAttribute('aria-selected', 'true');
});

test('letters lead through the classic menus and their toolbar, and the keyboard is back in the document', async ({
	server,
	open,
	joinToWrite,
}) => {
	const ada = await open('one two');
	const ben = await joinToWrite('Ben');
	const { page } = ada;
	const tips = page.locator('.accessibility-info-box:visible');
	const focused = page.locator(':focus');
	await ada.press('Control+Shift+ArrowRight');
	await dispatch(page, 'toggleuimode');
	await expect(page.getByRole('menubar')).toBeVisible();
	await ada.press('Alt');
	await expect(tips.filter({ hasText: /^MF$/ })).toBeVisible();
	// None of them is typed on the way to another one.
	const letters = await tips.allTextContents();
	// With "M" and "MF" on the screen, "MF" could never be finished, as its first letter already
	// chooses the other. Places are compared rather than texts, so two equal tips count as a fault
	// too.
	const isHidden = (own: string, at: number) =>
		letters.some((other, place) => place !== at && own.startsWith(other));
	expect(letters.filter(isHidden)).toEqual([]);
	expect(await accessibilityFindings(page)).toEqual([]);
	await ben.press('End');
	await ben.type(' three');
	await ada.settled();
	await ada.press('1');
	await expect(tips).toHaveCount(0);
	await expect.poll(server.text).toBe('<b>one </b>two three');
	// The next path ends on the Undo entry, so the page must first know that there is something to
	// undo.
	await expect(page.getByRole('button', { name: 'Undo' })).toBeEnabled();

	await ada.press('Alt', 'm', 'e');
	await expect(focused).toHaveText(/^Undo/);
	await ben.type(' four');
	await ada.settled();
	await ada.press('Enter');
	// Only Ada's bold is taken back. Both words that Ben wrote, before and after it, remain.
	await expect.poll(server.text).toBe('one two three four');

	await ada.press('Control+End', 'Enter');
	await ada.settled();
	await ada.press('Alt', 'i', 't');
	await expect(focused).toHaveAccessibleName('1 × 1 Table');
	// The grid starts at one cell, and a step right makes it two columns. Hence the tab behind
	// "cell" in the text.
	await ada.press('ArrowRight', 'Enter');
	await ada.type('cell');
	await expect.poll(server.text).toContain('cell\t');
	// The menus stand in a button while their row is away.
	await dispatch(page, 'togglemenubar');
	await ada.press('Alt', 'd');
	await expect(focused).toHaveText('File');
	await ada.press('Escape', 'Alt', 'ArrowDown');
	await expect(focused).toHaveAccessibleName('Menu');
	await ada.press('Escape');
	// The "!" must end up in the same cell, directly behind the word: opening and leaving the
	// menus hasn't moved the caret.
	await ada.type('!');
	await expect.poll(server.text).toContain('cell!\t');
});
