/*
 * Drives the settings, welcome and feedback pages, which the editor shows in iframes, through a
 * real browser. A test opens such a page by an action or a call on `app`, works in it through a
 * frame locator, and then looks for the effect in the page around it, in the document's text on
 * the server or in a second browser. In the settings the fields lie inside the frame, while Save
 * and Cancel belong to the dialog outside it, so both sides have to work together. The helpers on
 * top are shared by the tests, and each test opens a document of its own.
 */
import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, type Person, test } from './editor';

/** In the page. */
declare const app: AppState;

/**
 * The callback runs in the browser and can't see variables from here, so the action is handed over
 * as an argument.
 */
const dispatch = (page: Page, action: string) =>
	page.evaluate((action) => app.dispatcher.dispatch(action), action);

/** Opens the settings and waits for their page. */
async function openSettings({ page }: Person) {
	await dispatch(page, 'zoomSettings');
	await expect(page.getByRole('dialog', { name: 'Options' })).toBeVisible();
	// A frame locator is looked up at each use, so it goes on working when the settings are closed
	// and opened again.
	return page.frameLocator('#iframe-settings-frame');
}

/**
 * Reads once and doesn't wait, so the document has to be open already.
 */
const zoomPercent = ({ page }: Person) => page.evaluate(() => app.activeDocument.getZoomPercent());

test('what is changed in the settings is kept, for every browser of the user', async ({ open, join }) => {
	const person = await open('A text');
	const settings = await openSettings(person);
	await settings.getByRole('checkbox', { name: 'Smart Zoom' }).uncheck();
	await settings.getByRole('combobox', { name: 'Default Zoom' }).selectOption('69 %');
	expect(await accessibilityFindings(person.page)).toEqual([]);
	await person.page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
	// The message and the closed dialog are awaited before the document is opened again, which
	// could otherwise outrun the saving.
	await expect(person.page.getByText('Settings saved')).toBeVisible();
	await expect(person.page.getByRole('dialog')).toHaveCount(0);

	await person.open();
	expect(await zoomPercent(person)).toBe(69);
	const again = await openSettings(person);
	await expect(again.getByRole('checkbox', { name: 'Smart Zoom' })).not.toBeChecked();
	// Without a name `join` brings another browser of the same user, with one another user: the
	// first must get the 69 %, the second must not.
	expect(await zoomPercent(await join())).toBe(69);
	expect(await zoomPercent(await join('Ada'))).not.toBe(69);
});

test('the keyboard goes into the settings and comes back to the document', async ({ open, server }) => {
	const person = await open('');
	const { page } = person;
	await person.type('before');
	const settings = await openSettings(person);
	// Nothing is clicked: the checkbox can only change if the focus has gone into the frame.
	await person.press('Tab', 'Space');
	await expect(settings.getByRole('checkbox', { name: 'Smart Zoom' })).not.toBeChecked();
	// This "1", and the "x" pressed on Cancel below, must not end up in the document.
	await person.type('1');
	await page.getByRole('button', { name: 'Cancel' }).focus();
	await person.press('x', 'Shift+Tab', 'Escape');
	await expect(page.getByRole('dialog')).toHaveCount(0);
	// Typed without a click into the document, so it arrives only if closing gave the focus back.
	await person.type(' and after');

	await openSettings(person);
	await page.getByRole('button', { name: 'Cancel' }).click();
	await person.type('!');

	// File, Options
	await person.press('Alt', 'f', 't');
	await expect(settings.getByRole('checkbox', { name: 'Smart Zoom' })).toBeVisible();
	await person.press('Escape');
	await person.type('?');
	// The text below is read once, without polling, so all that was typed has to have reached the
	// server.
	await person.settled();
	expect(await server.text()).toBe('before and after!?');
});

test("words, an assistant and a look of one's own are there the next day, and the key nowhere to be read", async ({
	open,
	join,
	server,
}) => {
	const person = await open('We recieve it');
	const settings = await openSettings(person);
	await settings.getByRole('checkbox', { name: 'Use the AI provider set on the server' }).uncheck();
	// The address is built from the origin of the open page, so it fits whatever port the server
	// has.
	await settings
		.getByLabel('API URL')
		.first()
		.fill(`${new URL(person.page.url()).origin}/browser/dist/ai/v1`);
	const key = settings.locator('#aiProviderAPIKey');
	await key.fill('test');
	await key.press('Tab');
	// The model is not chosen here: it fills in after the key field is left.
	await expect(settings.getByLabel('Model').first()).toHaveValue('stand-in');
	// Without `exact`, "Add" would match every button whose name contains it.
	await settings.getByRole('button', { name: 'Add', exact: true }).click();
	const word = settings.getByLabel('Type to add a word');
	await word.fill('recieve');
	await word.press('Enter');
	await settings.getByLabel('Show Grid').check();
	expect(await accessibilityFindings(person.page)).toEqual([]);
	await person.page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
	await expect(person.page.getByText('Settings saved')).toBeVisible();

	const again = await openSettings(await join());
	await expect(again.getByText('words1.dic', { exact: true })).toBeVisible();
	await expect(again.getByLabel('Show Grid')).toBeChecked();
	// The field comes back empty, and only dots in its placeholder tell that a key is kept.
	await expect(again.locator('#aiProviderAPIKey')).toHaveValue('');
	await expect(again.locator('#aiProviderAPIKey')).toHaveAttribute('placeholder', /•/);
	expect(await server.text()).toBe('We recieve it');
});

test('a settings page that shows nothing leaves nothing behind', async ({ open }) => {
	const { page } = await open('');
	// Playwright's clock takes over the page's timers, so the wait for the settings can be run
	// through by hand.
	await page.clock.install();
	await page.route('**/adminIntegratorSettings.html*', (route) => route.fulfill({ body: 'Out of order' }));
	await dispatch(page, 'zoomSettings');
	// The frame has to be seen first, or the count of zero at the end would prove nothing.
	await expect(page.locator('iframe')).toHaveCount(1);
	// Each round moves the page's clock on by two seconds and then looks for the message, so the
	// test needn't know how long the editor waits: ten seconds, for example, would take about five
	// rounds.
	await expect(async () => {
		await page.clock.runFor(2000);
		await expect(page.getByText('The settings could not be opened.')).toBeVisible({ timeout: 500 });
	}).toPass();
	await expect(page.locator('iframe')).toHaveCount(0);
});

test('the welcome and the feedback form open, answer and close', async ({ open }) => {
	const { page } = await open('');
	// `void` drops the promise, so `evaluate` returns at once instead of waiting for the dialog's
	// call to finish.
	await page.evaluate(() => void app.map.welcome?.showWelcomeDialog());
	const welcome = page.frameLocator('iframe[title="Welcome Dialog"]');
	await expect(welcome.getByRole('heading', { name: 'Welcome to version 1.0' })).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	// The button is in the frame and the dialog around it, so the click inside has to close
	// something outside.
	await welcome.getByRole('button', { name: 'Close' }).click();
	await expect(page.getByRole('dialog')).toHaveCount(0);

	await page.evaluate(() => void app.map.feedback?.showFeedbackDialog());
	const form = page.frameLocator('iframe[title="Send Feedback"]');
	await form.getByRole('textbox').fill('Good');
	expect(await accessibilityFindings(page)).toEqual([]);
	await form.getByRole('button', { name: 'Send' }).click();
	await expect(form.getByText('Thank you!')).toBeVisible();
	await form.getByRole('button', { name: 'Close' }).click();
	await expect(page.getByRole('dialog')).toHaveCount(0);
});
