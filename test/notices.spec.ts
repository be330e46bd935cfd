/** What the page says to its user, and how they answer with the keyboard. */

import type { UIManager } from '../src/control/shell/UIManager';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

/** As the page publishes it. */
declare const app: { map: { uiManager: UIManager } };

test('notices wait for each other, take no letter, and are answered with F6', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('');
	// Both are raised in one go, so the second finds the first still showing and has to wait.
	await page.evaluate(() => {
		const { uiManager } = app.map;
		uiManager.showSnackbar('Somebody presents', 'Follow', () => uiManager.showSnackbar('Following'), -1);
		uiManager.showSnackbar('Second notice');
	});
	await ada.type('a b');
	await expect.poll(server.text).toBe('a b');
	const follow = page.getByRole('button', { name: 'Follow' });
	// Presses F6 until the button has the focus, nine times at most. If it is never reached, the
	// loop ends and the steps below fail instead of hanging.
	for (let i = 0; i < 9 && !(await follow.evaluate((it) => it.matches(':focus'))); i++) await ada.press('F6');
	expect(await accessibilityFindings(page)).toEqual([]);
	// The answer raises a third notice, which queues behind the second. That is why the second
	// shows next, and why the last line allows more time.
	await ada.press('Enter');
	await expect(page.getByText('Second notice')).toBeVisible();
	// After the answer the keyboard is back in the text, right behind "a b".
	await ada.type('c');
	await expect.poll(server.text).toBe('a bc');
	await expect(page.getByText('Following')).toBeVisible({ timeout: 10_000 });
});

test('the about box copies which server it is, and leaves the document as it was', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('');
	await dispatch(page, '.vyx:About');
	await expect(page.getByRole('button', { name: 'OK' })).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// One step back from OK is the button that copies.
	await ada.press('Shift+Tab', 'Enter');
	// The clipboard is read only once the page has said that it is filled.
	await expect(page.getByText('Version information has been copied')).toBeVisible();
	expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
		/^Version: 1\.0 \(git hash: sample\)\nServed by: .+\n$/,
	);
	await ada.press('Escape');
	await expect(page.getByRole('dialog')).toBeHidden();
	// Neither Enter nor Escape has left a trace: the text is just these two letters.
	await ada.type('on');
	await expect.poll(server.text).toBe('on');
});
