/** The spelling dialog, with the keyboard alone. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

test('mistakes are corrected one after the other, by a suggestion and by hand, while somebody else writes', async ({
	server,
	open,
	joinToWrite,
}) => {
	// Four sentences with one mistake each, so that every step of the dialog shows another
	// sentence. The bold word shows at the end whether a correction keeps the formatting.
	const ada = await open('<b>Helo</b> there. I like the the rain. It is wierd. Teh end');
	const ben = await joinToWrite('Ben');
	const { page } = ada;
	await dispatch(page, '.vyx:SpellingAndGrammarDialog');
	const sentence = page.getByRole('textbox', { name: 'Sentence' });
	await expect(sentence).toBeFocused();
	await expect(sentence).toHaveText('Helo there.');
	await ada.press('Tab');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect(sentence).toHaveText('I like the the rain.');

	await ben.type('Oh! ');
	await ada.press('Shift+Tab', 'Home', 'Control+ArrowRight', 'Control+ArrowRight', 'Shift+End');
	await ada.type(' snow.');
	await expect(sentence).toHaveText('I like snow.');
	// In the sentence that is being corrected.
	await ben.press(...Array(13).fill('ArrowRight'));
	// Ben stood behind "Oh! ". Thirteen steps cross "Hello there. ", which is one letter longer
	// since the correction, so "Now " lands right before the "I". Ada's dialog has to take it in
	// without losing what she has typed but not yet applied.
	await ben.type('Now ');
	await expect(sentence).toHaveText('Now I like snow.');
	await ada.press('Tab', 'Enter');
	await expect(sentence).toHaveText('It is wierd.');
	await page.getByRole('button', { name: 'Ignore', exact: true }).press('Enter');
	await expect(sentence).toHaveText('Teh end');
	await page.getByRole('button', { name: 'Correct' }).press('Enter');
	await expect(page.getByText('There are no more mistakes')).toBeVisible();
	await ada.press('Enter');
	// "wierd" stays because it was ignored.
	await expect.poll(server.text).toBe('<b>Oh! Hello</b> there. Now I like snow. It is wierd. The end');
});
