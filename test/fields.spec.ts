/** Links and fields in a text, by keyboard alone, and searching. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('a link shows where it leads, gives its address away, and is made, changed and removed', async ({
	open,
	server,
}) => {
	const ada = await open('See https://example.org/a?b=1, please.');
	const link = ada.page.getByRole('link');
	// The first jump ends in front of the address, the second one within it.
	await ada.press('Control+ArrowRight', 'Control+ArrowRight');
	// The comma that follows in the text isn't part of the address.
	await expect(link).toHaveAttribute('href', 'https://example.org/a?b=1');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	// The keys go from the text to what is shown for the link, and on to the button that copies.
	await ada.press('F6', 'Tab', 'Enter');
	await expect
		.poll(() => ada.page.evaluate(() => navigator.clipboard.readText()))
		.toBe('https://example.org/a?b=1');
	await ada.press('Escape', 'Home');
	await expect(link).toBeHidden();

	// The jump selects the first word, which is to become the link.
	await ada.press('Control+Shift+ArrowRight', 'Control+k');
	const address = ada.page.getByLabel('Link:');
	await expect(address).toBeFocused();
	await ada.type('a.example');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	await ada.press('Enter');
	await expect(address).toBeHidden();
	await ada.type(' it');
	await expect.poll(server.text).toMatch(/^<a href="https:\/\/a.example">See<\/a> it https/);
	// One letter in, the cursor is within the link again, so that it is shown with its buttons.
	await ada.press('Home', 'ArrowRight');
	// Names are matched by a part of them unless `exact` is set, so other buttons with this word
	// in their names would be found, too.
	await ada.page.getByRole('button', { name: 'Edit', exact: true }).click();
	await expect(address).toHaveValue('https://a.example');
	// This time the text has the focus, not the address as when the link was made.
	await expect(ada.page.getByLabel('Text:')).toBeFocused();
	await ada.press('Escape');
	await expect(address).toBeHidden();
	await ada.page.getByRole('button', { name: 'Remove', exact: true }).click();
	await expect.poll(server.text).toMatch(/^See it https/);
});

test('fields are filled in from a calendar and from a list', async ({ open, server }) => {
	// What stands in brackets is a field: the first has a list, the second a calendar.
	const ada = await open('On [Sunday], [2024-01-31]');
	const calendar = ada.page.getByRole('dialog', { name: 'Choose a date' });
	// From the end of the line one step to the left leads over the bracket and into the date.
	await ada.press('End', 'ArrowLeft', 'Alt+ArrowDown');
	await expect(calendar.getByRole('button', { name: 'January 31' })).toBeFocused();
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	// A month on from January 31 there is no such day, so it is the last one of February, the 29th
	// in the leap year 2024.
	await ada.press('PageDown');
	await expect(calendar.getByRole('button', { name: 'February 29' })).toBeFocused();
	await ada.press('Home');
	// Without `exact`, February 10 to 19 would match as well.
	await expect(calendar.getByRole('button', { name: 'February 1', exact: true })).toBeFocused();
	// The document gets none of these keys, and not even a chord of them.
	await ada.press('Alt+ArrowDown', 'Enter');
	await expect(calendar).toBeHidden();
	await expect.poll(server.text).toBe('On [Sunday], [2024-02-01]');

	// The jump passes "On ", and the next step the bracket, into the first field.
	await ada.press('Home', 'Control+ArrowRight', 'ArrowRight', 'Alt+ArrowDown');
	await expect(ada.page.getByRole('option', { name: 'Sunday', selected: true })).toBeVisible();
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	// The letter goes on to the next day that begins with it: first Tuesday, then Thursday.
	await ada.press('t', 't', 'Enter');
	await expect.poll(server.text).toBe('On [Thursday], [2024-02-01]');
	await ada.type('!');
	// The cursor is left within the field, so the typing goes on inside the brackets.
	await expect.poll(server.text).toBe('On [Thursday!], [2024-02-01]');
});

test('a click on the place of a picture asks for one', async ({ open, server }) => {
	const ada = await open('[picture]');
	await ada.press('ArrowRight');
	const caret = await ada.caret();
	// Waiting begins before the click, or the event could be over before anybody listens.
	const choosing = ada.page.waitForEvent('filechooser');
	// A little right of the cursor and below its top, which is on the place for the picture.
	await ada.page.mouse.click(caret.x + 10, caret.y + 5);
	const buffer = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
	await (await choosing).setFiles({ name: 'dot.svg', mimeType: 'image/svg+xml', buffer });
	await expect.poll(server.text).toMatch(/^\[<img src="data:image\/svg\+xml;base64,[^"]+">\]$/);
});

test('a search goes from result to result', async ({ open }) => {
	// Eighty lines lie between the two, so the second one has to be scrolled to. They differ in
	// their first letter, by which the copied text tells which one was found.
	const ada = await open(`needle${'\nhay'.repeat(80)}\nNeedle`);
	const search = (phrase: string) =>
		ada.page.evaluate(
			(value) =>
				new Promise<number>((found) => {
					const { map } = (window as unknown as { app: typeof import('../src/core/app').app }).app;
					// The listener is there before the command goes out, and `once` keeps it from
					// answering for a later search.
					map.once('search', ({ count }) => found(count));
					map.sendVyxCommand('.vyx:ExecuteSearch', {
						'SearchItem.SearchString': { type: 'string', value },
					});
				}),
			phrase,
		);
	// The number isn't that of all places in the text: there are two, and each search counts the
	// one that it goes to.
	expect(await search('needle')).toBe(1);
	expect(await ada.copied()).toBe('needle');
	expect(await search('needle')).toBe(1);
	expect(await ada.copied()).toBe('Needle');
	await expect(ada.page.locator('.tarnel-cursor')).toBeInViewport();
	expect(await search('pin')).toBe(0);
});
