/** A document is written with a screen reader: it finds the paragraph and the caret where the focus is. */

import { dispatch, expect, Person, test } from './editor';

test('the focused text is the paragraph with the caret, and is written in like any other', async ({
	page,
	server,
	open,
}) => {
	// Runs before the page's own scripts, so the setting is already there when the editor starts.
	await page.addInitScript(() => localStorage.setItem('accessibilityState', 'true'));
	const ada = await open('Hello\nsecond line');
	const area = page.getByRole('textbox', { name: 'Document text' });
	// The area holds all paragraphs, and the one with the caret is the child without a
	// `contenteditable` attribute. A single expected text also requires that there is exactly one.
	const paragraph = area.locator('> :not([contenteditable])');
	await expect(paragraph).toHaveText('Hello');
	await expect(area.getByRole('paragraph')).toHaveText(['Hello', 'second line']);
	await page.locator('#document-canvas').click({ position: { x: 300, y: 300 } });
	await ada.press('Control+Home', 'ArrowRight', 'ArrowRight');
	await ada.type('y');
	// From "He|llo" the typed letter makes "Hey|llo". Two steps left and Delete give "H|yllo", and
	// the "a" makes it "Hayllo".
	await ada.press('ArrowLeft', 'ArrowLeft', 'Delete');
	await ada.type('a');
	await expect(paragraph).toHaveText('Hayllo');
	await ada.press('ArrowDown', 'End');
	await expect(paragraph).toHaveText('second line');
	await ada.type('s');
	await ada.press('Enter');
	await ada.type('third');
	await expect(paragraph).toHaveText('third');
	// Home and ArrowLeft lead from "third" back over the line break, behind "second lines".
	// Backspace takes the "s" away again, so both edits have to reach the paragraph that now has
	// the focus.
	await ada.press('Home', 'ArrowLeft', 'Backspace');
	await ada.type('!');
	await expect(paragraph).toHaveText('second line!');

	// As screen readers do it
	await area.getByRole('paragraph').filter({ hasText: 'third' }).dispatchEvent('click');
	// The dispatched click carries no position on the canvas, so the caret can only follow from
	// the paragraph that was clicked.
	await expect(paragraph).toHaveText('third');
	await expect.poll(server.text).toBe('Hayllo\nsecond line!\nthird');
});

test('people hear which cell they are in, and what is written there', async ({ page, server }) => {
	await page.addInitScript(() => localStorage.setItem('accessibilityState', 'true'));
	await server.write('Goods,Barrels\nTar,10\nTea,20', 'cargo.csv');
	const ada = new Person(page, server);
	await ada.open('cargo.csv');
	// The last child is the newest announcement.
	const said = page.locator('.vexa-announcements > :last-child');
	await expect(said).toHaveText('Goods A1');
	await ada.press('ArrowDown', 'ArrowRight');
	await expect(said).toHaveText('10 B2');
	await ada.press('Shift+ArrowDown');
	// The cell that was just reached is read first, then the whole range.
	await expect(said).toHaveText('20 B2:B3 selected');
	await ada.press('ArrowLeft', 'F2');
	// The pattern leaves the row open; "Tar" and "Tea" both begin with T.
	await expect(said).toHaveText(/^Editing A\d, T/);
	await ada.press('Enter');
	await expect(said).toHaveText(/A\d$/);
});

for (const document of ['notes.txt', 'cargo.csv', 'deck.slides']) {
	test(`an input method writes in ${document} while reading aloud is switched on and off`, async ({
		page,
		server,
	}) => {
		const isSheet = document === 'cargo.csv';
		await server.write(isSheet ? 'Goods,Barrels' : '# Title\ntext', document);
		const ada = new Person(page, server);
		await ada.open(document);
		// On a slide, a double click is needed to get into the text before anything can be
		// written.
		if (document === 'deck.slides') await page.locator('#document-canvas').dblclick();
		else await ada.press('Control+Home');
		if (!isSheet) await ada.press('End');
		const keyboard = await page.context().newCDPSession(page);
		// Each text replaces the composition before it instead of adding to it, with the caret at
		// its end. Waiting after each lets the page deal with every stage.
		const compose = async (...texts: string[]) => {
			for (const text of texts) {
				const end = text.length;
				await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
				await ada.settled();
			}
		};
		const letters = 'abcdefghij'.repeat(3);
		let written = '';
		// Reading aloud starts switched off, so the first round switches it on and the second off
		// again, each time in the middle of a composition.
		for (const isReadOut of [true, false]) {
			await compose('か', 'かn');
			await dispatch(page, 'togglea11ystate');
			await compose('かんじ');
			// Ends the composition: the characters take the place of the syllables, which must not
			// stay in the document.
			await keyboard.send('Input.insertText', { text: '漢字' });
			// Typed right behind the composition, where a lost or misplaced letter would show.
			await ada.type(letters);
			const support = () => page.locator('.vexa-announcements').count();
			await expect.poll(support).toBe(isReadOut ? 1 : 0);
			// A dead key
			await compose('´');
			await keyboard.send('Input.insertText', { text: 'é' });
			written += `漢字${letters}é`;
		}
		// Both rounds went into the same cell, which hands over its text only now.
		if (isSheet) await ada.press('Enter');
		// Both rounds have to stand there in one piece, without leftovers such as the lone accent.
		await expect.poll(() => server.read(document)).toContain(written);
	});
}
