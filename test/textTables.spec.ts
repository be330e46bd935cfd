/** A table in a text, from its tab in the ribbon. */

import { expect, test } from './editor';

// Each change made from the ribbon is followed by one typed letter: "ab" lands before "one" only
// if both clicks give the keyboard back to the text, with the caret where it was.
test('a table gets a style and other lines, and people write on after each', async ({ server, open }) => {
	const ada = await open('<p columns=2>one\t');
	const { page } = ada;
	await page.getByRole('tab', { name: 'Table Design' }).click();
	await page.getByRole('radio', { name: 'Blue Header', exact: true }).click();
	await ada.type('a');
	await page.getByRole('button', { name: 'Borders', exact: true }).click();
	await page.getByText('Bottom Border', { exact: true }).click();
	await ada.type('b');
	await expect.poll(server.text).toBe('<p ground=10274047 columns=2 borders=4e,0,0,0,9081500>abone\t');
});
