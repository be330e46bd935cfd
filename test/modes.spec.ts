/** The forms of the bars above the document, and the switch between viewing, editing and reviewing. */

import { dispatch, expect, test } from './editor';

test('the bars keep the form that was chosen last', async ({ open }) => {
	const ada = await open('one');
	const { page } = ada;
	const tab = page.getByRole('tab', { name: 'Home' });
	const reload = async () => {
		await page.reload();
		await expect(page.locator('#map.initialized')).toBeAttached();
	};
	await expect(tab).toBeVisible();
	await dispatch(page, 'toggleuimode');
	await expect(tab).toBeHidden();
	await reload();
	await expect(page.locator('body')).toHaveAttribute('data-userinterfacemode', 'classic');
	await dispatch(page, 'toggleuimode');
	await expect(tab).toBeVisible();
	await reload();
	await expect(tab).toBeVisible();
});
