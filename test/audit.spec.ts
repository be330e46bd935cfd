/** What administrators hear of their server. */

import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

/** As the page publishes it. */
declare const app: typeof clientState;

test('an administrator is told of alerts, and reads all findings by the keyboard alone', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('welcome.txt', 'Ada&admin=true');
	await expect(page.getByText('Check warnings of your server')).toBeVisible();
	// F6 moves the focus to the notice, and Enter opens the dialog from there.
	await ada.press('F6', 'Enter');
	const dialog = page.getByRole('dialog', { name: 'Server Audit' });
	// Rows of findings have an icon, which keeps a row of headings out.
	const rows = dialog.getByRole('row').filter({ has: page.getByRole('img') });
	// Three words are enough to tell the findings apart. Punctuation at the end is cut, so "No
	// WOPI host:" would become "No WOPI host".
	const firstWords = async () =>
		(await rows.allTextContents()).map((text) => text.split(' ', 3).join(' ').replace(/\W+$/, ''));
	await expect
		.poll(firstWords)
		.toEqual([
			'Documents are not',
			'Integrator is not',
			'No WOPI host',
			expect.stringMatching(/Hardware resources/),
			'Connected with the',
			'The IsAdminUser user',
			'Document container started',
			'Direct network connection',
		]);
	await expect(dialog.getByRole('img', { name: 'Warning' })).toHaveCount(1);
	await expect(dialog.getByText('Alerts: 2')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect(dialog).toBeHidden();

	// What makes no sense is passed over, and a newer audit takes the place of the one before.
	const count = await page.evaluate(() => {
		// Hands the page a message as if it had come from the server, so the usual handling of
		// messages runs.
		const tell = (findings: unknown) =>
			app.socket._onMessage({ textMsg: `serveraudit: ${JSON.stringify({ serverAudit: findings })}` });
		// Every plain object inherits toString and constructor. A careless lookup in a table of
		// known codes or statuses would find something under these names.
		const strange = { code: 'toString', status: '<b>' };
		tell([strange, { code: 'seccomp', status: 'constructor' }, { code: 'certwarning', status: 'ok' }]);
		return app.map.serverAuditDialog!.getEntries(app.serverAudit).length;
	});
	// Of the three entries two are passed over, and none of the eight from before is left.
	expect(count).toBe(1);
});
