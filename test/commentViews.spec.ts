/** What people see of the comments: all or none, without the resolved ones, and those of the slide in view. */

import { dispatch, expect, Person, test } from './editor';

const cards = ({ page }: Person) => page.locator('.vexa-annotation-content:visible');

async function comment(person: Person, text: string): Promise<void> {
	const box = person.page.getByRole('textbox', { name: 'Edit comment' });
	await person.press('Control+Alt+c');
	await expect(box).toBeFocused();
	await person.type(text);
	await person.press('Control+Enter');
	// Where there is no room for the card, only a face stays.
	await expect(box).toBeHidden();
}

test('resolved comments step aside, the keyboard goes on at the next one, and all can be hidden', async ({
	open,
}) => {
	const ada = await open('First line\nSecond line\n');
	const { page } = ada;
	await comment(ada, 'One');
	await ada.press('ArrowDown');
	await comment(ada, 'Two');
	await dispatch(page, '.vyx:ShowResolvedAnnotations');

	await ada.press('Control+Home');
	await ada.settled();
	await ada.press('F6', 'Shift+Tab', 'Enter');
	await page.getByRole('option', { name: 'Resolve', exact: true }).press('Enter');
	await expect(cards(ada)).toHaveText(['Two']);
	await expect(cards(ada)).toBeFocused();

	await dispatch(page, 'showannotations');
	await expect(cards(ada)).toHaveCount(0);
	await ada.type('Ada ');
	// Whoever asks for the resolved ones has all of them.
	await dispatch(page, '.vyx:ShowResolvedAnnotations');
	await expect(cards(ada)).toHaveText(['One', 'Two']);
});

test('the navigator leads from one comment to the other', async ({ open }) => {
	const ada = await open('First line\nSecond line\n');
	const { page } = ada;
	await comment(ada, 'One');
	await ada.press('ArrowDown');
	await comment(ada, 'Two');
	const menuOf = (text: string) =>
		page.locator('.vexa-annotation', { hasText: text }).getByRole('button', { name: 'Open menu' });
	await menuOf('Two').click();
	await page.getByRole('option', { name: 'Show in navigator' }).click();
	const rows = page.getByRole('treeitem');
	await expect(rows.filter({ hasText: 'UserA: Two' })).toHaveAttribute('aria-selected', 'true');
	await rows.filter({ hasText: 'UserA: One' }).click();
	await expect(menuOf('One')).toBeFocused();
});

test('buttons and keys lead to the slides that have comments', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('deck.slides');
	await comment(ada, 'On the first');
	await ada.press('PageDown', 'PageDown');
	await expect(cards(ada)).toHaveCount(0);
	await comment(ada, 'On the third');
	await page.getByRole('button', { name: 'Previous slide with comments' }).click();
	await expect(page.getByRole('button', { name: 'Slide 1 of 5' })).toBeVisible();
	await ada.press('F6');
	await expect(cards(ada)).toHaveText(['On the first']);
	await ada.press('ArrowDown');
	await expect(cards(ada)).toHaveText(['On the third']);
	await expect(cards(ada)).toBeFocused();
});
