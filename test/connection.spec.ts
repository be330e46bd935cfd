import { expect, type Page, test } from '@playwright/test';
import { type DocumentServer, startDocumentServer } from '../server/DocumentServer';

let server: DocumentServer;

test.beforeEach(async () => {
	server = await startDocumentServer({ port: 0 });
});
test.afterEach(() => server.stop());

const notice = (page: Page) => page.getByText('The server has been disconnected. Reconnecting...');

test('a lost server comes back, and typing goes on in the same place', async ({ page, context }) => {
	await context.grantPermissions(['clipboard-read', 'clipboard-write']);
	await page.goto(server.welcomePage);
	await page.locator('#map.initialized').waitFor({ state: 'attached' });
	await page.keyboard.press('Control+End');
	await page.keyboard.press('Enter');
	await page.keyboard.type('before');
	await page.waitForFunction('app.socket._unansweredInput === undefined');

	await server.stop();
	await expect(notice(page)).toBeVisible();
	await page.keyboard.type('meanwhile');

	server = await startDocumentServer({ port: server.port });
	await expect(notice(page)).toBeHidden();
	await page.keyboard.type(' and after');
	await page.keyboard.press('Shift+Home');
	await page.keyboard.press('Control+c');
	await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('before and after');
});
