/** Signing a document with an electronic identity, in the window of the service. */

import type { Page } from '@playwright/test';
import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

/** As the page publishes it. */
declare const app: typeof clientState;

/** Up to the window, by the keyboard alone. */
async function beginToSign(page: Page): Promise<Page> {
	// The dialog has to be open already. Its first field has the focus, and two tabs lead from
	// there to the button that Enter then presses.
	await expect(page.getByRole('dialog', { name: 'Insert Electronic Signature' })).toBeVisible();
	await expect(page.getByLabel('Country:')).toBeFocused();
	await page.keyboard.press('Tab');
	await page.keyboard.press('Tab');
	// Waiting and pressing start together, so that the window can't open before somebody waits for
	// it.
	const [window] = await Promise.all([page.waitForEvent('popup'), page.keyboard.press('Enter')]);
	// With Sign in focus, Enter alone is enough to sign in this window, which the last attempt
	// makes use of.
	await expect(window.getByRole('button', { name: 'Sign' })).toBeFocused();
	return window;
}

test('who gives up, loses the signing window or has it blocked goes on, and signs in the end', async ({
	page,
	open,
	server,
}) => {
	const warnings: string[] = [];
	page.on('console', (message) => message.type() === 'warning' && warnings.push(message.text()));
	await open('A contract');
	// The signing part isn't there as soon as the document opens, and the steps below reach for
	// it.
	await page.waitForFunction(() => app.map.eSignature);
	await dispatch(page, '.vyx:Signature');
	// The line for the signature has to be in the text before the signing is finished by the
	// button.
	await expect.poll(server.text).toContain('Signature: ___');
	await page.getByRole('button', { name: 'Finish electronic signing' }).click();
	const dialog = page.getByRole('dialog', { name: 'Insert Electronic Signature' });
	await expect(dialog).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);

	// The providers are those of the country.
	await page.getByLabel('Country:').selectOption('Estonia');
	await expect(page.getByLabel('Provider:').getByRole('option')).toHaveText(['Estonian ID card', 'Smart-ID']);
	await page.keyboard.press('Escape');
	await expect(dialog).toBeHidden();

	const notSigned = page.getByText('The document has not been signed.');
	const again = page.getByRole('button', { name: 'Try again' });
	const busy = page.getByText('The document is being signed');
	// This begins directly, without the button, and leads to the same dialog.
	const begin = () => page.evaluate(() => app.map.eSignature!.insert());
	await begin();
	const first = await beginToSign(page);
	await expect(busy).toBeVisible();
	// Neither another window nor another page can say that it is done.
	await page.evaluate(() => window.postMessage({ type: 'SUCCESS' }));
	// The page sends the success message to itself. It has to be refused with a warning, and the
	// attempt goes on: Cancel in the window is what ends it.
	await expect.poll(() => warnings.join()).toContain("not the service's");
	await first.getByRole('link', { name: 'Cancel' }).click();
	await expect(busy).toBeHidden();
	await first.close();
	await expect(notSigned).toBeVisible();

	await again.click();
	// This time the window is closed without Cancel, so the page has to notice by itself that it
	// is gone.
	await (await beginToSign(page)).close();
	await expect(notSigned).toBeVisible();
	await expect(busy).toBeHidden();

	await page.evaluate(() => {
		const { open } = window;
		// This stands in for a blocked window: null is what a browser returns then. The real
		// function is put back by the first call, so the attempt after this one gets its window.
		window.open = () => {
			window.open = open;
			return null;
		};
	});
	await again.click();
	// No window can be waited for here, so the dialog is confirmed by hand and not by the helper.
	await expect(dialog).toBeVisible();
	await page.getByRole('button', { name: 'OK' }).click();
	await expect(notSigned).toBeVisible();

	await again.click();
	const last = await beginToSign(page);
	// After three failed attempts the same way still has to work to the end. The window closes by
	// itself once the document is signed.
	await last.keyboard.press('Enter');
	await expect(page.getByText('The document has been signed.')).toBeVisible();
	await expect(page.getByText('Signed by UserA')).toBeVisible();
	expect(last.isClosed()).toBe(true);
});
