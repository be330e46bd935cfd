/** People have the assistant work in their documents, and go on with the keyboard where it leaves them. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

test('a sentence becomes slides that one has gone over, and Ctrl+Z takes them back', async ({
	page,
	server,
}) => {
	// Starts from an empty file, so that the undo at the end has an exact state to come back to.
	await server.write('', 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides');
	await dispatch(page, 'aichat');
	// The assistant asks before its first use, and the question has the focus, so Enter alone
	// answers it.
	await expect(page.getByRole('button', { name: 'Continue', exact: true })).toBeFocused();
	await ada.press('Enter');
	const box = page.locator('#aichat-input');
	await expect(box).toBeFocused();
	await ada.type('Four slides about tea');
	await ada.press('Enter');

	const title = page.getByLabel('Slide 2 title');
	await title.fill('Leaves');
	// One of the four slides goes, which is why three are announced and three headings are
	// expected.
	await page.getByLabel('Remove slide 3').press('Enter');
	await page.getByRole('button', { name: 'Blue' }).press('Enter');
	expect(await accessibilityFindings(page, '#aichat-panel')).toEqual([]);
	await page.getByRole('button', { name: 'Approve' }).press('Enter');
	await expect(page.getByText('Your deck is ready: 3 slides')).toBeVisible();
	const written = () => server.read('deck.slides');
	// Takes the lines that begin with a single # and cuts out anything in angle brackets, so only
	// the words of the titles are compared.
	expect((await written()).match(/^# .*/gm)?.map((line) => line.replace(/<.*?>/g, ''))).toEqual([
		'# Tea',
		'# Leaves',
		'# What comes next',
	]);

	await expect(box).toBeFocused();
	// Escape leaves the panel first, so that Ctrl+Z goes to the document and not to the input box.
	// One step takes back the whole deck.
	await ada.press('Escape', 'Control+z');
	await expect.poll(written).toBe('');
});

test('a failing formula is explained and mended, and who asks again writes nothing into the sheet', async ({
	page,
	server,
}) => {
	// Puts 4 in A1, 0 in B1 and the formula in A2, which divides 4 by 0 and fails.
	await server.write('4,0\n=A1/B1', 'sums.csv');
	const ada = new Person(page, server);
	await ada.open('sums.csv');
	await page.getByLabel('Name Box').fill('A2');
	await ada.press('Enter');
	await page.getByLabel('Formula error').click();
	await page.getByRole('button', { name: 'Diagnose formula error', exact: true }).click();
	await page.getByRole('button', { name: 'Continue', exact: true }).press('Enter');
	await expect(page.getByText(': A1, B1')).toBeVisible();
	expect(await accessibilityFindings(page, '#aichat-panel')).toEqual([]);
	// The cells are named first and sent only when this is pressed. The answer about the 0 needs
	// them.
	await page.getByRole('button', { name: 'Send these cells', exact: true }).press('Enter');
	await expect(page.getByText('is at fault: it is 0')).toBeVisible();
	await page.getByRole('button', { name: 'Approve action' }).press('Enter');
	await expect.poll(() => server.read('sums.csv')).toContain('=IFERROR(A1/B1,0)');

	await expect(page.locator('#aichat-input')).toBeFocused();
	await ada.type('fail');
	await ada.press('Enter');
	await page.getByRole('button', { name: 'Retry' }).press('Enter');
	// The focus has to be in the panel after the retry. Neither the numbers nor the mended formula
	// has a small x, so one in the file could only come from here.
	await ada.type('x');
	expect(await server.read('sums.csv')).not.toContain('x');
});
