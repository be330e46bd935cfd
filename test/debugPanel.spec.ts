/** Who looks for a fault switches tools on and off, and people go on writing meanwhile. */

import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

/** As the page publishes it. */
declare const app: typeof clientState;

/** They type, click or stop the page by themselves. */
const BUSY = /Typer|automated user|Randomize|breakpoint/;

// Each pair becomes a test of its own. The parameters are part of the title, which keeps the two
// tests for notes.txt apart.
for (const [document, parameters] of [
	['notes.txt', ''],
	['notes.txt', '&vector=false'],
	['numbers.csv', ''],
	['deck.slides', ''],
] as const) {
	test(`${document}${parameters}: letters arrive whatever the debug panel is told between them`, async ({
		page,
		server,
	}) => {
		const failures: string[] = [];
		page.on('pageerror', ({ message }) => failures.push(message));
		if (document === 'notes.txt') await server.write('Some text');
		const ada = new Person(page, server);
		await ada.open(document, 'Ada', parameters);
		// On a busy machine it would ask for attention, and take the letters.
		await page.evaluate(() => Object.assign(app.map.uiManager, { showInfoModal() {} }));
		const panel = page.locator('#debug-panel');
		// The brackets are typed before the panel opens and after it has closed, so the text in
		// the file also shows that nothing was lost at either end.
		await ada.type('(');
		await ada.press('Control+Shift+Alt+d');
		await expect(panel).toBeVisible();
		expect(await accessibilityFindings(page, '#debug-panel')).toEqual([]);

		let typed = '(';
		for (const tool of await panel.locator('label').all()) {
			const checkbox = tool.getByRole('checkbox');
			const isBusy = BUSY.test((await tool.textContent())!);
			// Each tool is switched before "a" and switched back before "b", so letters are typed
			// in both states. Two tools give "(abab)". A disabled one is not clicked but gets its
			// letters all the same, and a busy one is passed over.
			for (const letter of isBusy ? [] : 'ab') {
				if (await checkbox.isEnabled()) await checkbox.click();
				await ada.type(letter);
				typed += letter;
			}
		}
		await ada.press('Control+Shift+Alt+d');
		await expect(panel).toBeHidden();
		await ada.type(')');
		// A cell takes what was typed only when the entry is finished.
		if (document === 'numbers.csv') await ada.press('Enter');
		await expect.poll(() => server.read(document)).toContain(`${typed})`);
		expect(failures).toEqual([]);
	});
}

test('the log has nothing of a password, and the document nothing of what is typed in the panel', async ({
	page,
	server,
	open,
}) => {
	const log: string[] = [];
	page.on('console', (message) => log.push(message.text()));
	const ada = await open('Some text');
	// On a busy machine it would ask for attention, and take the letters.
	await page.evaluate(() => Object.assign(app.map.uiManager, { showInfoModal() {} }));
	await ada.press('Control+Shift+Alt+d');
	await dispatch(page, '.vyx:WidgetTestDialog');
	await page.locator('input[type=password]').click();
	await ada.type('Zq');
	await ada.press('Tab');
	await ada.settled();
	// Without this, an empty log would pass the next check.
	expect(log.filter((line) => /OUTGOING dialogevent/.test(line))).not.toEqual([]);
	// Finds a key message with one of the letters between spaces, and the two letters together, as
	// in the value of the field.
	expect(log.filter((line) => /key.* [Zq] |Zq/.test(line))).toEqual([]);
	await ada.press('Escape');

	const delay = page.getByRole('spinbutton', { name: 'Delay messages' });
	await delay.press('Control+a');
	await ada.type('301');
	await ada.press('Control+Shift+Alt+d');
	await expect(page.locator('#debug-panel')).toBeHidden();
	await ada.press('Control+Shift+Alt+d');
	await expect(delay).toHaveValue('301');
	expect(await server.text()).toBe('Some text');

	const hasKeyboard = () => page.evaluate(() => document.activeElement?.closest('#debug-panel') !== null);
	// F6 goes from one area to the next. Nine steps are the limit, so a panel that is never
	// reached fails the next check instead of looping forever.
	for (let steps = 0; steps < 9 && !(await hasKeyboard()); steps++) await ada.press('F6');
	expect(await hasKeyboard()).toBe(true);
	await ada.press('Escape');
	await ada.type('On: ');
	await expect.poll(server.text).toBe('On: Some text');

	await page.getByRole('checkbox', { name: 'Combine typed text' }).check();
	// Letters that are held back to be combined must go out before the caret moves. "then", a step
	// left and "?" make "the?n"; if the letters came late, the order would differ.
	await ada.type('then');
	await ada.press('ArrowLeft');
	await ada.type('?');
	await ada.press('Home');
	await ada.type('And ');
	await expect.poll(server.text).toBe('And On: the?nSome text');
	await page.getByRole('checkbox', { name: 'Combine typed text' }).uncheck();
	await page.getByRole('checkbox', { name: 'Changes in flight' }).check();
	const most = page.getByRole('spinbutton', { name: 'Changes in flight' });
	await most.fill('1');
	// Escape gives the keyboard back to the text, so Home and the sentence do not end up in the
	// number field.
	await most.press('Escape');
	await ada.press('Home');
	await ada.type('No letter is lost. ');
	await expect.poll(server.text).toBe('No letter is lost. And On: the?nSome text');
});
