/*
 * Works through documents on a touch screen the size of a phone, from reading and writing to
 * menus, dialogs, search, cells and slides. A document opens for reading, so a test that changes
 * something first switches to editing, mostly with the Edit button. Controls are tapped by name,
 * while some dialogs are opened by sending their command. The browser's way back stands for that
 * of the phone and has to undo one level at a time: a submenu, a panel, then editing itself.
 * Results are read from the page and from what the server has stored, which is polled because it
 * follows the typing with a delay.
 */
import type { Locator, Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, lines, Person, test } from './editor';

// Holds for each test in the file. Playwright refuses to tap in a context without hasTouch.
test.use({
	viewport: { width: 390, height: 844 },
	screen: { width: 390, height: 844 },
	hasTouch: true,
	isMobile: true,
});

/**
 * Without "exact", a name would also match as a part of longer ones and regardless of case, and a
 * tap that finds several buttons fails.
 */
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

test('a document opens for reading, and a button leads to editing', async ({ server, open }) => {
	const anna = await open('text');
	const { page } = anna;
	// Typed while the document is only read, this brings up the notice instead. The text later is
	// "btext", with no "a" in it.
	await anna.type('a');
	await expect(page.getByText('You are currently in View mode')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await tap(page, 'Edit');
	await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeHidden();
	await anna.type('b');
	await expect.poll(server.text).toBe('btext');
	// Switching to editing counts as a step in the browser's history, so the way back leads to
	// reading and doesn't leave the document.
	await page.goBack();
	await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible();
});

test('a dialog is one panel with levels, and each way back goes up', async ({ open }) => {
	const { page } = await open('text');
	await tap(page, 'Edit');
	await dispatch(page, '.vyx:WidgetTestDialog');
	const at = (title: string) => expect(page.getByRole('dialog', { name: title, exact: true })).toBeVisible();
	await at('Widgets');
	await tap(page, 'Layout');
	await at('Layout');
	await tap(page, 'Tab 5');
	await at('Tab 5');
	// Lookups by role pass over what is hidden. One text box means that the fields of the levels
	// above, such as "Above" in Layout, are out of reach here.
	await expect(page.getByRole('dialog').getByRole('textbox')).toHaveCount(1);
	await page.goBack();
	await at('Layout');
	await expect(page.getByRole('textbox', { name: 'Above' })).toBeVisible();
	// A message comes up over the open panel. Its OK may close only the message: the panel has to
	// be at Layout still.
	await page.evaluate(() => {
		const { map } = (window as unknown as { app: AppState }).app;
		map.uiManager.showInfoModal('saved', 'Saved', 'As a copy', '', 'OK');
	});
	await tap(page, 'OK');
	await at('Layout');
	await tap(page, 'Back');
	await at('Widgets');

	await tap(page, 'Basic');
	await page.goBack();
	await at('Widgets');
	// The levels were left partly by the Back button and partly by the browser. If either had left
	// a step in the history, this one would be spent on it and the panel would stay open.
	await page.goBack();
	await expect(page.getByRole('dialog')).toHaveCount(0);
	await expect(page.locator('#map')).toBeVisible();
});

test('the panel stays at its level while others write, and formats what is selected', async ({
	server,
	open,
	join,
}) => {
	const { page } = await open('one two');
	const ben = await join('Ben');
	for (const person of [page, ben.page]) await tap(person, 'Edit');
	await dispatch(page, '.vyx:SelectAll');
	await dispatch(page, 'mobile_wizard');
	await tap(page, 'Statistics');
	const panel = page.getByRole('dialog');
	await expect(panel).toContainText('2 words');
	// Ben's word changes the count from 2 to 3 while the panel is open. The new content must not
	// throw the reader back to the top level.
	await ben.type('zero ');
	await expect(panel).toContainText('3 words');
	await expect(panel).toHaveAccessibleName('Statistics');
	await tap(page, 'Back');
	await tap(page, 'Character');
	await tap(page, 'Bold');
	// Ben's "zero" is bold as well: it was written at the start of a text that was selected as a
	// whole.
	await expect.poll(server.text).toBe('<b>zero one two</b>');
	// The command that opened the panel also closes it.
	await dispatch(page, 'mobile_wizard');
	await expect(panel).toBeHidden();
});

test('a question is answered by touch', async ({ page, server }) => {
	await new Person(page, server).open('long-deck.slides');
	await tap(page, 'Edit');
	// Counts the slides as the page knows them, so it follows only once the deletion has come back
	// from the server.
	const count = () =>
		page.evaluate(() => (window as unknown as { app: AppState }).app.slidra.partList!.length);
	const before = await count();
	await page.evaluate(() => {
		const { map } = (window as unknown as { app: AppState }).app;
		map.selectParts([4, 5, 6]);
	});
	const question = page.getByRole('dialog');
	// Cancel has to come first. It must leave the slides and their selection alone, since the
	// second round asks about the same 3 slides again.
	for (const [answer, left] of [
		['Cancel', before],
		['Delete', before - 3],
	] as const) {
		await dispatch(page, 'deletepage');
		await expect(question).toContainText('Delete 3 slides?');
		await tap(page, answer);
		await expect(question).toBeHidden();
		await expect.poll(count).toBe(left);
	}
});

test('a long list is searched, and what is written stays above the keyboard', async ({ server, open }) => {
	const { page } = await open('text');
	await tap(page, 'Edit');
	await dispatch(page, '.vyx:WidgetTestDialog');
	await tap(page, 'Fields');
	await tap(page, 'Open Font');
	await page.getByRole('searchbox', { name: 'Filter entries' }).tap();
	// The filter finds the words anywhere in a name and regardless of case: "face 17" keeps
	// "Typeface 171" and hides "Georgia".
	await page.keyboard.type('face 17');
	await expect(page.getByRole('button', { name: 'Georgia' })).toBeHidden();
	await tap(page, 'Typeface 171');
	const font = page.getByRole('textbox', { name: 'Font:' });
	await expect(font).toHaveValue('Typeface 171');
	// The next time the list is whole, and begins at what is chosen.
	await tap(page, 'Open Font');
	await expect(page.getByRole('button', { name: 'Typeface 171' })).toBeInViewport();
	// "Typeface 169" doesn't contain "face 17", so seeing it proves that the filter is gone. It
	// stands near the chosen entry, so the list has also scrolled there.
	await expect(page.getByRole('button', { name: 'Typeface 169' })).toBeInViewport();
	await page.goBack();

	const remarks = page.getByRole('textbox', { name: 'Remarks', exact: true });
	await remarks.tap();
	// As phones do for their keyboard.
	await page.setViewportSize({ width: 390, height: 500 });
	await page.keyboard.type('More. ');
	// The whole field has to fit into the 500 pixels that the keyboard leaves of 844, not just a
	// part of it.
	await expect(remarks).toBeInViewport({ ratio: 1 });
	await expect(remarks).toHaveValue(/More\. /);
	// The keys went to the field in the dialog, and none of them to the document behind it.
	expect(await server.text()).toBe('text');
});

test('a paragraph is found by its words and gone to by touch', async ({ server, open }) => {
	const anna = await open(lines(400));
	const { page } = anna;
	await tap(page, 'Edit');
	await dispatch(page, '.vyx:GoToParagraphDialog');
	await page.getByRole('searchbox').tap();
	await page.keyboard.type('399');
	await expect(page.getByRole('option')).toHaveCount(1);
	expect(await accessibilityFindings(page)).toEqual([]);
	await page.getByRole('option').tap();
	// The entry is marked before the dialog is left, so that the way back doesn't overtake the
	// tap.
	await expect(page.getByRole('option', { selected: true })).toBeVisible();
	await page.goBack();
	await expect(page.getByRole('dialog')).toHaveCount(0);
	await anna.type('here ');
	await expect.poll(server.text).toContain('\nhere Line 399, ');
});

test('who reads turns to writing and back by touch, with the usual formats at hand', async ({
	open,
	join,
	server,
}) => {
	const anna = await open('one');
	const { page } = anna;
	for (const name of ['Ben', 'Cem']) await join(name);
	const formats = page.getByRole('contentinfo', { name: 'Formats' });
	await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
	await expect(formats).toBeHidden();
	expect(await accessibilityFindings(page)).toEqual([]);
	await tap(page, 'Edit');
	await expect(formats).toBeVisible();
	// Even with two others in the document, both buttons have to fit wholly into the width of 390
	// pixels.
	for (const name of ['Insert', 'Properties']) {
		await expect(page.getByRole('button', { name, exact: true })).toBeInViewport({ ratio: 1 });
	}
	expect(await accessibilityFindings(page)).toEqual([]);
	await anna.canvas.tap({ position: { x: 120, y: 60 } });
	// Nothing is selected, so Bold counts for what is typed next: "two" becomes bold and "one"
	// stays plain.
	await formats.getByRole('button', { name: 'Bold' }).tap();
	await anna.type('two');
	await expect.poll(server.text).toContain('<b>two</b>');
	await tap(page, 'Undo');
	await expect.poll(server.text).toBe('one');
	await tap(page, 'Done');
	await expect(formats).toBeHidden();
	await expect(page.getByRole('button', { name: 'Edit' })).toBeVisible();
});

test('what is written in a cell is taken back or kept by touch', async ({ page, server }) => {
	await server.write('tar,tea', 'cargo.csv');
	const anna = new Person(page, server);
	await anna.open('cargo.csv');
	await tap(page, 'Edit');
	// Waits until the cell shows the text. A tap on Accept or Cancel that came earlier could act
	// on a cell that nobody writes in yet.
	const type = async (text: string) => {
		await anna.type(text);
		await expect(page.locator('#sc_input_window')).toContainText(text);
	};
	await type('no');
	// While a cell is being written, Insert makes room for Cancel and Accept. Its return shows
	// that the writing has ended.
	await expect(page.getByRole('button', { name: 'Insert', exact: true })).toBeHidden();
	await tap(page, 'Cancel');
	await expect(page.getByRole('button', { name: 'Insert', exact: true })).toBeVisible();
	await type('ale');
	await tap(page, 'Accept');
	await type('oil');
	await tap(page, 'Accept');
	// "no" was cancelled and left nothing. "ale" replaced "tar", Accept went on to the cell below,
	// and "oil" landed there.
	await expect.poll(() => server.read('cargo.csv')).toBe('# Sheet1\nale,tea\noil');

	// A tap selects a cell, the next one brings the keyboard, also where the cell has its handle.
	const input = page.locator('.vexa-text-input');
	const tapCell = () => page.touchscreen.tap(60, 400);
	await tapCell();
	// The input mode "none" tells the browser to bring no on-screen keyboard, though the field has
	// the focus.
	await expect(input).toHaveAttribute('inputmode', 'none');
	// The tap itself is repeated, not only the check. The short timeout makes room for another try
	// when a tap had no effect.
	await expect(async () => {
		await tapCell();
		await expect(input).not.toHaveAttribute('inputmode', 'none', { timeout: 1000 });
	}).toPass();
});

test('a command is found in the menus, and the way back leads out of them', async ({ open, server }) => {
	const { page } = await open('one');
	await expect(page.locator('#mobile-edit-button')).toBeVisible();
	const openMenus = () => tap(page, 'Menu');
	await openMenus();
	const at = (title: string) => expect(page.getByRole('dialog', { name: title, exact: true })).toBeVisible();
	// The menu has to be there first, since a count of 0 would also hold with no menu at all.
	await at('Menu');
	// Who only reads isn't offered what changes the text.
	await expect(page.getByRole('button', { name: 'Page Style...' })).toHaveCount(0);
	expect(await accessibilityFindings(page)).toEqual([]);
	await tap(page, 'File');
	await at('File');
	await page.goBack();
	await at('Menu');
	await page.goBack();
	await expect(page.getByRole('dialog')).toHaveCount(0);

	await dispatch(page, 'switchtoedit');
	await openMenus();
	await tap(page, 'Language');
	await tap(page, 'For All Text');
	await tap(page, 'Polish');
	await openMenus();
	// The Edit button is hidden while editing, so this name now finds the entry of the menu.
	await tap(page, 'Edit');
	await tap(page, 'Select All');
	await tap(page, 'Insert');
	await at('Insert');
	await tap(page, 'Field');
	await tap(page, 'Date');
	// The date replaced the selected "one". The pattern covers the whole text, so nothing may be
	// left around a date like 1/2/2000.
	await expect.poll(server.text).toMatch(/^\d+\/\d+\/\d+$/);
});

test('a phrase is found with the on-screen keyboard in view, and the way back closes the search', async ({
	open,
	server,
}) => {
	// The 200 lines before them put both hits far below the first screen.
	const anna = await open(`${lines(200)}\nThe needle, once and\nthe needle again`);
	const { page } = anna;
	await tap(page, 'Edit');
	await tap(page, 'Menu');
	await tap(page, 'Search');
	const field = page.getByRole('searchbox', { name: 'Search in the document' });
	await expect(field).toBeFocused();
	// As phones do for their keyboard.
	await page.setViewportSize({ width: 390, height: 500 });
	await page.keyboard.type('needle');
	const bar = page.getByRole('search');
	await expect(bar).toContainText('2 found');
	expect(await accessibilityFindings(page)).toEqual([]);
	await tap(page, 'Next');
	await expect(bar).not.toContainText('2 found');
	// The tap on Next leaves the keyboard in the field: the "s" makes "needles", which isn't
	// found, and goes neither into the text nor over the hit.
	await page.keyboard.type('s');
	await expect(bar).toContainText('Not found');
	await page.keyboard.press('Backspace');
	await expect(bar).toContainText('2 found');
	await tap(page, 'Next');
	await expect(field).toBeFocused();
	await page.goBack();
	await expect(bar).toBeHidden();
	await expect(page.getByRole('button', { name: 'Undo' })).toBeVisible();
	// The search was at the second hit when it closed, and that is still selected. "thread"
	// replaces it, while the first "needle" stays.
	await anna.type('thread');
	await expect.poll(server.text).toMatch(/The needle, once and\nthe thread again$/);
});

test('a deployment says on phones where its accessibility is described', async ({ page, open }) => {
	// Has to be set before the page is opened, as it runs at the start of each load. The observer
	// watches for new elements only, so the attribute it sets doesn't call it again.
	await page.addInitScript(() => {
		// As the server fills in the page.
		new MutationObserver(() => {
			document
				.getElementById('initial-variables')
				?.setAttribute('data-accessibility-statement-url', 'https://example.org/statement');
		}).observe(document, { childList: true, subtree: true });
	});
	await open('one');
	const statement = page.getByRole('link', { name: 'Accessibility statement' });
	await expect(statement).toHaveAttribute('href', 'https://example.org/statement');
	await expect(page.getByRole('alert')).toHaveText('This mobile view is not fully accessible.');
	expect(await accessibilityFindings(page)).toEqual([]);
	await tap(page, 'Dismiss');
	await expect(statement).toBeHidden();
});

for (const colorScheme of ['light', 'dark'] as const) {
	test(`in ${colorScheme}, people read, write, find a command and go back, and a scanner finds no fault`, async ({
		page,
		open,
		server,
	}) => {
		// Called at each stop on the way, because the scanner sees only what is on the screen at
		// that moment.
		const check = async () => expect(await accessibilityFindings(page)).toEqual([]);
		await page.emulateMedia({ colorScheme });
		const anna = await open('one');
		await check();
		await tap(page, 'Edit');
		await anna.type('two ');
		await expect.poll(server.text).toBe('two one');
		const insert = page.getByRole('dialog', { name: 'Insert', exact: true });
		await tap(page, 'Insert');
		await expect(insert).toBeVisible();
		await check();
		// The button that opened the panel closes it again. It is looked up within the top bar, so
		// that nothing of that name in the panel can be meant.
		await page.locator('#mobile-top-bar').getByRole('button', { name: 'Insert' }).tap();
		await expect(insert).toBeHidden();
		await tap(page, 'Menu');
		await tap(page, 'Language');
		await tap(page, 'For All Text');
		await tap(page, 'More...');
		await expect(page.getByRole('option', { name: 'English (USA)' })).toBeInViewport();
		await check();
		await tap(page, 'Cancel');
		await tap(page, 'Menu');
		await tap(page, 'Show Tour');
		await expect(page.getByRole('dialog', { name: 'All commands' })).toBeVisible();
		await check();
		await tap(page, 'Close');
		// One step back has to be enough to end editing. The panels and dialogs opened before may
		// leave no steps of their own behind.
		await page.goBack();
		await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible();
	});
}

test('a slide that is held goes along with the finger to its new place', async ({ page, server }) => {
	await server.write(['a', 'b', 'c'].map((name) => `--- name=${name}\n# ${name}`).join('\n'), 'deck.slides');
	await new Person(page, server).open('deck.slides');
	await tap(page, 'Edit');
	const slides = page.getByRole('option');
	await expect(slides).toHaveCount(3);
	expect(await accessibilityFindings(page)).toEqual([]);
	// Takes the last character of each preview's description, which is the slide's name, so that
	// the order reads as a word like "abc".
	const order = () =>
		slides.evaluateAll((all) => all.map((slide) => slide.getAttribute('alt')!.at(-1)).join(''));
	// Playwright's touchscreen can tap but not hold and move. The raw events need a session of the
	// DevTools protocol, which only Chromium offers.
	const fingers = await page.context().newCDPSession(page);
	const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...touchPoints: Point[]) =>
		fingers.send('Input.dispatchTouchEvent', { type, touchPoints });
	// Waits after each event for what it brings about: the slide must be lifted before the finger
	// moves, and a place to drop must show before it ends. For the end and for cancelling, the
	// list of touch points is empty, as the protocol asks.
	const carry = async (from: number, to: Locator, end: 'touchEnd' | 'touchCancel') => {
		await touch('touchStart', await centre(slides.nth(from)));
		await expect(page.locator('.carried-slide')).toBeVisible();
		await touch('touchMove', await centre(to));
		await expect(page.locator('.preview-img-dropsite')).toBeVisible();
		await touch(end);
		await expect(page.locator('.carried-slide')).toHaveCount(0);
	};
	// Dropped on the second slide, the first one goes behind it: "abc" becomes "bac".
	await carry(0, slides.nth(1), 'touchEnd');
	await expect.poll(order).toBe('bac');
	await carry(0, slides.nth(1), 'touchCancel');
	// This also proves that cancelling moved nothing. From "bac" the second slide is "a", and
	// putting it first gives "abc". Had the cancelled move counted, "b" would have been second and
	// the result "bac".
	await carry(1, page.locator('#first-drop-site'), 'touchEnd');
	await expect.poll(order).toBe('abc');
	await expect.poll(() => server.read('deck.slides')).toMatch(/name=a\n.*\n.* name=b\n.*\n.* name=c/);
	// A short touch selects the slide and doesn't lift it.
	await slides.nth(1).tap();
	await expect(slides.nth(1)).toHaveAttribute('aria-selected', 'true');
});

type Point = { x: number; y: number };

/**
 * Gives the middle in pixels of the viewport, as touch events take it: a box at x 10 with a width
 * of 100 gives 60. An element that isn't visible has no box, and the call then fails.
 */
async function centre(element: Locator): Promise<Point> {
	const { x, y, width, height } = (await element.boundingBox())!;
	return { x: x + width / 2, y: y + height / 2 };
}
