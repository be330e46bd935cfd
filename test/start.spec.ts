/*
 * Loads the editor's page as a browser gets it and checks what happens before anybody edits. It
 * uses Playwright's own `test`, without the helpers for people and servers that the other suites
 * share. Whatever listens to or changes the traffic is set up before `goto`, since it would miss
 * the first responses otherwise. Where a document is expected to open, `#map.initialized` is the
 * sign that the start is over, and only then are the collected findings or the state of the page
 * compared.
 */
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

test('scripts and styles travel compressed', async ({ page }) => {
	const encodings = new Map<string, string | undefined>();
	page.on('response', (response) => {
		// `\w+` ends at the first dash or dot, so a file such as `assets/main-x1.js` is noted as
		// `main`, whatever follows in its name.
		const name = /assets\/(\w+)/.exec(response.url())?.[1];
		if (name) encodings.set(name, response.headers()['content-encoding']);
	});
	await page.goto('/');
	await expect(page.locator('#map.initialized')).toBeAttached();
	// Other assets may come along, but each of these four has to be among them: one that wasn't
	// loaded has no entry and fails as well.
	expect(Object.fromEntries(encodings)).toMatchObject({
		vexa: 'br',
		main: 'br',
		style: 'br',
		tileWorker: 'br',
	});
});

// Each pair becomes a test of its own. `%zz` is no valid percent escape and gets the same answer
// as a missing parameter, while a path that climbs out of its folder is told that access was
// denied.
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

test('the first paint is dark when the address asks for it, and a preference survives the loss of the storage', async ({
	page,
}) => {
	// `%3F` is an encoded question mark, so the user name travels within the value of `WOPISrc`
	// and isn't a parameter of the page itself.
	await page.goto('/browser/dist/vexa.html?darkTheme=true&WOPISrc=samples/welcome.txt%3Fusername=Dora');
	await expect(page.locator('#map.initialized')).toBeAttached();
	expect(await page.evaluate(() => document.documentElement.dataset.theme)).toBe('dark');
	// The update is sent at once because the reload follows immediately. With the local storage
	// emptied, the value can't be read back from there.
	await page.evaluate(() => {
		window.prefs.set('smartZoom', false);
		window.prefs.sendPendingBrowserSettingsUpdate();
		localStorage.clear();
	});
	await page.reload();
	await expect(page.locator('#map.initialized')).toBeAttached();
	// The preference was set as a boolean and comes back as a string.
	expect(await page.evaluate(() => window.prefs.get('smartZoom'))).toBe('false');
});

test('a server address that the browser refuses leaves no blank page', async ({ page }) => {
	await page.route(/vexa\.html/, async (route) => {
		const response = await route.fetch();
		// A port has to be a number, so the browser throws as soon as a WebSocket is made with
		// this address.
		const body = (await response.text()).replace(/data-host="[^"]*"/, 'data-host="ws://a:b"');
		await route.fulfill({ response, body });
	});
	await page.goto('/browser/dist/vexa.html?WOPISrc=samples/welcome.txt');
	await expect(page.getByRole('alert')).toHaveText('The editor could not start. Please reload the page.');
});
