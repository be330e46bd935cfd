/** The page and the document in it, light and dark. */

import { dispatch, expect, type Person, test } from './editor';

// The test starts on a dark system, then lets the system, the buttons of the page and a reload
// decide in turn. After each step the page's theme and the brightness of the paper are read as one
// phrase, polled until it fits, since a change may take a moment to be drawn.
test.use({ colorScheme: 'dark' });

async function looks(person: Person): Promise<string> {
	const theme = await person.page.evaluate(() => document.documentElement.dataset.theme);
	// One value stands for the paper, the first after 300 are skipped; below 100 it counts as
	// dark.
	const [paper] = (await person.pixelRow(40)).slice(300);
	return `${theme} page, ${paper < 100 ? 'dark' : 'light'} paper`;
}

test('the system has the say until somebody chooses, and what they choose stays', async ({ page, open }) => {
	const commands: string[] = [];
	// Listening begins before the document opens, so that commands sent during the start are
	// caught too.
	page.on('websocket', (socket) =>
		socket.on('framesent', ({ payload }) => {
			if (/ChangeTheme|InvertBackground/.test(String(payload))) commands.push(String(payload));
		}),
	);
	const ada = await open('Some text');
	const look = () => looks(ada);
	await expect.poll(look).toBe('dark page, dark paper');
	// The load request has said it.
	expect(commands).toEqual([]);
	await page.emulateMedia({ colorScheme: 'light' });
	await expect.poll(look).toBe('light page, light paper');

	await page.getByRole('tab', { name: 'View', exact: true }).click();
	await page.getByRole('button', { name: 'Dark Mode' }).click();
	await expect(page.getByRole('button', { name: 'Dark Mode' })).toHaveAttribute('aria-pressed', 'true');
	await page.getByRole('button', { name: 'Invert Background' }).click();
	await expect.poll(look).toBe('dark page, light paper');
	await page.reload();
	await expect.poll(look).toBe('dark page, light paper');
	await dispatch(page, 'toggledarktheme');
	// Each theme has a ground of its own.
	await expect.poll(look).toBe('light page, light paper');
});
