import { expect, test } from '@playwright/test';

test('the page starts the client', async ({ page }) => {
	await page.goto('/browser/dist/vexa.html');
	await expect(page.locator('body')).toHaveAttribute('data-started', 'true');
});
