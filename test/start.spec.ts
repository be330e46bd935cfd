import { expect, test } from '@playwright/test';

test('a document opens, and nothing goes wrong on the way', async ({ page }) => {
	const complaints: string[] = [];
	page.on('console', (line) => {
		if (['error', 'warning'].includes(line.type())) complaints.push(line.text());
	});
	page.on('pageerror', (error) => complaints.push(String(error)));
	await page.goto('/');
	await expect(page.locator('#map.initialized')).toBeAttached();
	await expect(page.getByRole('img', { name: 'Online Editor' })).toBeVisible();
	await expect(page).toHaveTitle('welcome.txt');
	expect(complaints).toEqual([]);
});

for (const [address, message] of [
	['', 'Wrong or missing WOPISrc parameter, please contact support.'],
	['?WOPISrc=%zz', 'Wrong or missing WOPISrc parameter, please contact support.'],
	['?WOPISrc=../secret.txt', 'The document could not be loaded because access to it was denied.'],
]) {
	test(`the address "${address}" gets an answer that says what is wrong`, async ({ page }) => {
		await page.goto(`/browser/dist/vexa.html${address}`);
		await expect(page.getByText(message)).toBeVisible();
	});
}
