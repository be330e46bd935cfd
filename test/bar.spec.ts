/** The bar above the document. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('a press in the bar formats the text and leaves the keyboard there', async ({ server, open }) => {
	const ada = await open('one two');
	const button = (name: string) => ada.page.getByRole('button', { name, exact: true });
	// Selects "one " with its blank, which is why the blank moves along in the texts expected
	// below.
	await ada.press('Control+Shift+ArrowRight');
	await button('Bold').click();
	await expect(button('Bold')).toHaveAttribute('aria-pressed', 'true');
	await button('Cut').click();
	// The key goes to the text although a button was pressed just before. Were the focus still in
	// the bar, the caret wouldn't reach the end, and the paste would land in front of "two".
	await ada.press('End');
	await button('Paste').click();
	await expect.poll(server.text).toBe('two<b>one </b>');
	// The letter takes the bold look of what was pasted, and the single undo below removes it
	// alone.
	await ada.type('!');
	await expect.poll(server.text).toBe('two<b>one !</b>');
	await button('Undo').click();
	await expect.poll(server.text).toBe('two<b>one </b>');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
});

test('a word takes a colour, and the next one the same with one press', async ({ server, open, join }) => {
	const ada = await open('one two three');
	const ben = await join('Ben');
	// Taken before the change, so that the comparison below shows the colour reaching the other
	// person's page as well.
	const before = await ben.picture(0, 300);
	const color = ada.page.locator('#home-color');
	await ada.press('Control+Shift+ArrowRight');
	await color.locator('.arrowbackground').click();
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	const red = ada.page.getByRole('radio', { name: 'Plain Red' });
	// With the keys, from the automatic colour on
	await ada.press('Tab', 'Tab', 'ArrowRight');
	// Puts the focus on the wanted colour directly, wherever the arrow keys led, so the test
	// doesn't depend on the arrangement of the palette.
	await red.focus();
	await ada.press('Enter');
	await expect(red).toBeHidden();
	await expect.poll(server.text).toBe('<font color="#e53935">one </font>two three');
	await expect.poll(() => ben.picture(0, 300)).not.toBe(before);

	// The first key drops the selection and leaves the caret behind "one ", and the second selects
	// "two ".
	await ada.press('ArrowRight', 'Control+Shift+ArrowRight');
	// This is the button itself and not its arrow: it applies the colour chosen last without
	// opening the palette. Both words then share one `font` element.
	await color.getByRole('button').click();
	await expect.poll(server.text).toBe('<font color="#e53935">one two </font>three');
	// Each colouring is a single step to undo.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe('one two three');
});

test('a narrow bar keeps every control, the focus and what is open', async ({ server, open }) => {
	const ada = await open('one two');
	const { page } = ada;
	const button = (name: string) => page.getByRole('button', { name, exact: true });
	// Takes the ids in document order, hidden buttons included. Equal lists therefore mean that no
	// control was lost, doubled or moved to another place.
	const controls = () =>
		page.locator('#notebookbar .toolbox button').evaluateAll((buttons) => buttons.map(({ id }) => id));
	const resize = (width: number) => page.setViewportSize({ width, height: 600 });
	// Starts wide enough for the groups to be unfolded, so that Bold can take the focus.
	await resize(1920);
	await ada.press('Control+Shift+ArrowRight');
	// The document takes the keyboard with each answer to what was done there.
	await ada.settled();
	await button('Bold').focus();
	const all = await controls();

	for (const width of [900, 600, 400]) {
		await resize(width);
		expect(await controls()).toEqual(all);
	}
	// Bold has disappeared into its folded group, so the focus has moved to the button that opens
	// the group instead of getting lost.
	await expect(button('Font')).toBeFocused();
	await expect(button('Bold')).toBeHidden();
	await ada.press('Enter');
	await expect(page.getByRole('combobox', { name: 'Font Name' })).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Going one step right and one left has to end on Bold again, so the arrow keys also work
	// inside the opened group. The selection of "one " has lasted until now and becomes bold.
	await button('Bold').focus();
	await ada.press('ArrowRight', 'ArrowLeft', 'Enter');
	await expect(button('Bold')).toHaveAttribute('aria-pressed', 'true');
	await expect.poll(server.text).toBe('<b>one </b>two');
	await ada.settled();

	// Still too narrow for the group to unfold, so its dialog has to survive the change of size.
	await resize(420);
	await expect(page.getByRole('dialog', { name: 'Font' })).toBeVisible();
	expect(await controls()).toEqual(all);
	await resize(1920);
	await expect(page.getByRole('dialog', { name: 'Font' })).toBeHidden();
	// The group is back in the bar, and the focus stays on the same control. Enter then takes the
	// bold away again.
	await expect(button('Bold')).toBeFocused();
	expect(await controls()).toEqual(all);
	await ada.press('Enter');
	await expect.poll(server.text).toBe('one two');

	await page.locator('#home-color .arrowbackground').click();
	await expect(page.getByRole('dialog')).toBeVisible();
	// The palette was opened from a control that gets folded away here, so it closes. The group
	// dialog above could stay, as its button remained.
	await resize(400);
	await expect(page.getByRole('dialog')).toBeHidden();
	await button('Clipboard').click();
	// The selection has outlasted the changes of size and the dialogs: "one " is cut.
	await button('Cut').click();
	await expect.poll(server.text).toBe('two');
	expect(await controls()).toEqual(all);

	// Who only looks into a group goes on writing.
	const group = page.getByRole('dialog', { name: 'Clipboard' });
	await ada.press('Escape');
	await expect(group).toBeHidden();
	await button('Clipboard').click();
	await expect(group.locator(':focus')).toBeVisible();
	await ada.press('Escape');
	await expect(group).toBeHidden();
	// The text arrives in front of "two", where the cut left the caret, so Escape has given the
	// keyboard back to the document.
	await ada.type('only ');
	await expect.poll(server.text).toBe('only two');
});

test('a step of resizing costs one layout, and one more where something folds', async ({ open }) => {
	const { page } = await open('one two');
	await expect(page.locator('#notebookbar .toolbox').first()).toBeVisible();
	// What others do with their new size doesn't count here.
	await page.addStyleTag({
		content: '.main-nav, #main-document-content, #toolbar-down { display: none !important; }',
	});
	const session = await page.context().newCDPSession(page);
	// The metrics are collected only once this is enabled. The session speaks the DevTools
	// protocol, so the test needs Chromium.
	await session.send('Performance.enable');
	const layouts = async () => {
		// What follows a step comes within a few frames.
		await page.evaluate(async () => {
			for (let frame = 0; frame < 6; frame++) await new Promise(requestAnimationFrame);
		});
		const { metrics } = await session.send('Performance.getMetrics');
		// The count grows for as long as the page lives, so only the difference between two
		// readings says something.
		return metrics.find(({ name }) => name === 'LayoutCount')!.value;
	};
	const gallery = page.locator('.ui-iconview-root');
	/** The groups that are folded and the width of the gallery, which change together, and then the arrows. */
	const look = async () => {
		// Folding and the gallery's width are joined in one string, so that a change of both
		// counts as one allowed layout. The number of arrows is a second part and allows another.
		const folded = await page.locator('.ui-overflow-group-button:not(.hidden)').count();
		const width = await gallery.evaluate((element) => element.clientWidth);
		return [`${folded} ${width}`, await page.locator('.ui-scroll-arrow').count()];
	};
	// Small steps and large ones, down and up again. The last width is the one at the start, which
	// makes the comparison with `atFirst` possible.
	const widths = [1200, 1190, 1000, 990, 900, 600, 590, 400, 600, 1000, 1200, 1920];
	await page.setViewportSize({ width: 1920, height: 600 });
	// Pictures come as they are first seen, each with a layout.
	await gallery.getByRole('button', { name: 'More Options' }).click();
	await expect(page.getByRole('dialog').locator('.ui-iconview-entry > img')).toHaveCount(9);
	await page.keyboard.press('Escape');
	// Its tooltip would be laid out too.
	await page.mouse.move(600, 500);
	// The two readings are equal only when no layout happened between them, so the measuring
	// starts on a page at rest.
	await expect.poll(async () => (await layouts()) - (await layouts())).toBe(0);
	const atFirst = await look();
	/** The layouts beside those that are allowed. */
	const excessOf = async (width: number) => {
		const [before, lookBefore] = [await layouts(), await look()];
		await page.setViewportSize({ width, height: 600 });
		const cost = (await layouts()) - before;
		const changes = (await look()).filter((part, at) => part !== lookBefore[at]).length;
		// One layout is free, and each changed part of the look allows one more. Two layouts with
		// a group folding give 2 - 1 - 1 = 0, while three with no visible change give 2.
		return cost - 1 - changes;
	};
	let last = 1920;
	for (const width of widths) {
		let excess = await excessOf(width);
		// Something else may have come at the same time. It won't again.
		for (let again = 0; again < 2 && excess > 0; again++) {
			// The step has to be repeated from the same width as before, so the page first goes
			// back to it. A real excess shows up in all three attempts, a chance one doesn't.
			await excessOf(last);
			excess = await excessOf(width);
		}
		expect(excess, `to ${width} pixels`).toBeLessThanOrEqual(0);
		last = width;
	}
	expect(await look()).toEqual(atFirst);
});

test('a line becomes a heading for everybody, with the keyboard alone', async ({ server, open, join }) => {
	const ada = await open('one');
	const ben = await join('Ben');
	const before = await ben.ink(0, 300);
	const style = (name: string) => ada.page.getByRole('radio', { name });
	await style('Text').focus();
	// The arrows only move the focus among the styles. The line changes with Enter.
	await ada.press('ArrowRight', 'ArrowRight', 'ArrowRight');
	await expect(style('Heading 1')).toBeFocused();
	await ada.press('Enter');
	await expect(style('Heading 1')).toBeChecked();
	// The larger letters of a heading leave more ink on the other person's page.
	await expect.poll(() => ben.ink(0, 300)).toBeGreaterThan(before);
	await ada.press('End');
	await ada.type('s');
	await expect.poll(server.text).toBe('## ones');
	// One undo for the typed "s", one for the heading.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe('one');
});

test('what is copied can take the look of its new place', async ({ server, open }) => {
	const ada = await open('one <b>two</b>');
	// Copies the plain "one " and puts the caret behind the bold word, so that the two ways to
	// paste would give different texts.
	await ada.press('Control+Shift+ArrowRight', 'Control+c', 'Control+End');
	await ada.page.locator('#home-paste .arrowbackground').click();
	const focused = ada.page.locator(':focus');
	await expect(focused).toHaveText('Paste');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	await ada.press('Escape');
	await ada.press('F6', 'ArrowDown');
	// Walks along the bar until the paste button has the focus. The limit of 15 steps ends the
	// loop when the button is never reached, and the check below then fails.
	for (let i = 0; i < 15 && (await focused.getAttribute('id')) !== 'home-paste-button'; i++) {
		await ada.press('ArrowRight');
	}
	await ada.press('Alt+ArrowDown');
	await expect(focused).toHaveText('Paste');
	// The last entry of the menu is the one that drops the old look: the pasted "one " ends up
	// inside the `b` element, although it was copied from plain text.
	await ada.press('End', 'Enter');
	await expect.poll(server.text).toBe('one <b>twoone </b>');
});
