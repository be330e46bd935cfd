/*
 * Opens dialogs over a document and checks where keys, focus and changes go. Most tests open one
 * by its command, work in it by keyboard or mouse, and then poll the page or the text on the
 * server, because a change arrives some time after the key press has returned. Several compare the
 * whole text at the end, so a key that went to the wrong place shows there. One test stands
 * between page and server on the web socket, and sends dialogs of its own making.
 */
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

test('a window stays open beside the text, and counts its words while two people write', async ({
	server,
	open,
	joinToWrite,
}) => {
	const anna = await open('one two three');
	const ben = await joinToWrite('Ben');
	await dispatch(anna.page, '.vyx:WordCountDialog');
	const dialog = anna.page.getByRole('dialog', { name: 'Word Count' });
	// Words and characters: "one two three" has 3 and 13. "zero " makes it 4 and 18, then "minus "
	// and "and " together 6 and 28.
	await expect(dialog).toContainText('3 / 13');
	await ben.type('zero ');
	await expect(dialog).toContainText('4 / 18');
	// New counts must not take the focus from the button.
	await expect(dialog.getByRole('button', { name: 'Close' }).last()).toBeFocused();

	// Leaves the window open and goes to the text, where Anna's caret is still in front of what
	// Ben wrote.
	await anna.press('Shift+F6');
	await anna.type('minus ');
	await ben.type('and ');
	await expect(dialog).toContainText('6 / 28');
	await anna.type('one ');
	await expect(dialog).toContainText('7 / 32');
	// F6 comes back to the button that had the focus, and Enter presses it.
	await anna.press('F6', 'Enter');
	await expect(dialog).toBeHidden();
	await anna.type('or ');
	await expect.poll(server.text).toBe('minus one or zero and one two three');
});

test('a window that was moved stays in sight, and comes above others when it is used', async ({ open }) => {
	const { page } = await open('text');
	await dispatch(page, '.vyx:WordCountDialog');
	const counts = page.getByRole('dialog', { name: 'Word Count' });
	const title = counts.getByRole('heading');
	const { x, y } = (await title.boundingBox())!;
	await page.mouse.move(x + 5, y + 5);
	await page.mouse.down();
	// Far outside the page, so that the window is held back at the edge. The smaller viewport then
	// has to bring it in again.
	await page.mouse.move(5000, 5000, { steps: 3 });
	await page.mouse.up();
	await page.setViewportSize({ width: 700, height: 500 });
	await expect(title).toBeInViewport();

	await dispatch(page, '.vyx:FontDialog');
	await expect(page.getByRole('combobox', { name: 'Style' })).toBeFocused();
	// Measured anew, since the smaller viewport may have moved the window.
	const kept = (await title.boundingBox())!;
	await page.mouse.move(kept.x + 5, kept.y + 5);
	await page.mouse.down();
	await page.mouse.move(350, 200, { steps: 3 });
	await page.mouse.up();
	// The click waits until nothing covers the button, so it succeeds only if the drag has brought
	// this window above the other.
	await counts.getByRole('button', { name: 'Close' }).last().click();
	await expect(counts).toBeHidden();
});

test('in the desktop app a dialog has a window to itself, and its lists are there too', async ({
	server,
	open,
	context,
}) => {
	const anna = await open('text');
	await anna.page.evaluate(() => {
		// The page now takes itself for the desktop app. window.open is bound, as it fails when
		// called on another object.
		Object.assign(window, { ThisIsTheQtApp: true, origOpen: window.open.bind(window) });
	});
	await anna.press('Control+a');
	// Waiting starts before the command is sent, and is not awaited here, or the new window could
	// open unnoticed.
	const opening = context.waitForEvent('page');
	await dispatch(anna.page, '.vyx:FontDialog');
	const popout = await opening;
	await popout.getByRole('button', { name: 'Open Style' }).click();
	await popout.keyboard.press('ArrowDown');
	await expect(popout.getByRole('option', { name: 'Regular' })).toBeFocused();
	await popout.keyboard.press('ArrowDown');
	await popout.keyboard.press('ArrowDown');
	await popout.keyboard.press('Enter');
	await expect(popout.getByRole('combobox', { name: 'Style' })).toHaveValue('Bold');
	const answers = await popout.getByRole('button', { name: 'OK' }).boundingBox();
	const form = await popout.locator('form').boundingBox();
	// The bottom of the button may not lie below that of the form, or the answers would be cut
	// off.
	expect(answers!.y + answers!.height).toBeLessThanOrEqual(form!.y + form!.height);
	await popout.getByRole('button', { name: 'OK' }).click();
	await expect.poll(server.text).toBe('<b>text</b>');
});

test('with the keyboard alone, each key is for the window, the menu or the text that has the focus', async ({
	server,
	open,
}) => {
	const anna = await open('text');
	// A method taken from its object loses its this, hence the bind.
	const { page, press } = { page: anna.page, press: anna.press.bind(anna) };
	const button = (name: string) => page.getByRole('button', { name, exact: true });
	const entry = (name: string) => page.getByRole('option', { name });
	await press('Control+a');
	await dispatch(page, '.vyx:WidgetTestDialog');
	await expect(page.getByRole('tab', { name: 'Basic' })).toBeFocused();

	// Nothing that is pressed in the window formats or replaces the text that is selected behind it.
	await press('Tab', 'Control+b');
	await anna.type('!');
	// A heading takes no text, so these letters have to vanish and not fall through to the
	// document.
	await page.getByRole('heading', { name: 'Widgets' }).click();
	await anna.type('lost');
	await press('Control+b', 'Shift+Tab');
	await expect(button('Close').last()).toBeFocused();
	// From the last button, Tab comes round to the first tab: the focus stays in the window.
	await press('Tab', 'Tab');
	await expect(page.getByRole('tab', { name: 'Basic' })).toBeFocused();

	await press('ArrowDown', 'Enter');
	await button('Edit').focus();
	await press('Enter');
	await expect(entry('Bold')).toBeFocused();
	await press('ArrowDown', 'ArrowRight');
	await expect(entry('Underline')).toBeFocused();
	// Escape closes one level at a time: first the submenu, back to the entry that opened it, then
	// the menu, back to its button. Only a later Escape closes the window.
	await press('End', 'Escape');
	await expect(entry('More')).toBeFocused();
	await press('Escape');
	await expect(button('Edit')).toBeFocused();

	// ArrowRight drops the selection and puts the caret behind "text", so "!" is added and
	// replaces nothing.
	await press('Shift+F6', 'ArrowRight');
	await anna.type('!');
	await press('F6');
	await expect(button('Edit')).toBeFocused();
	await press('Escape');
	await expect(page.getByRole('dialog')).toHaveCount(0);
	await anna.type('?');
	// Had an earlier key reached the text, it would be bold or replaced here.
	await expect.poll(server.text).toBe('text!?');
});

test('every widget can be seen in one window, and nobody is shut out', async ({ open }) => {
	const { page } = await open('text');
	await dispatch(page, '.vyx:WidgetTestDialog');
	// Only the outer row of tabs, not those that are among the samples.
	const topics = page.locator('#topics > [role="tablist"] > [role="tab"]');
	await expect(topics.first()).toBeVisible();
	for (const topic of await topics.all()) {
		await topic.click();
		// A tab names the id of its panel in aria-controls. It is clicked first, so that its
		// samples are shown when they are examined.
		const samples = `#${await topic.getAttribute('aria-controls')}`;
		expect(await accessibilityFindings(page, samples), (await topic.textContent())!).toEqual([]);
	}
	expect(await accessibilityFindings(page)).toEqual([]);
});

test('a font is found by a few letters, and numbers are written as at home', async ({ server, join }) => {
	await server.write('text');
	const { page } = await join('Anna', { locale: 'de' });
	await dispatch(page, '.vyx:WidgetTestDialog');
	await page.getByRole('tab', { name: 'Fields' }).click();
	await page.getByRole('button', { name: 'Open Font', exact: true }).click();
	await expect(page.getByRole('searchbox', { name: 'Filter entries' })).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// The letters match in the middle of a name: "face 17" finds "Typeface 17".
	await page.keyboard.type('face 17');
	await page.keyboard.press('Enter');
	await expect(page.getByRole('combobox', { name: 'Font:' })).toHaveValue('Typeface 17');

	const width = page.getByRole('spinbutton', { name: 'Width:', exact: true });
	await expect(width).toHaveValue('2,5 cm');
	await width.selectText();
	await page.keyboard.type('1,5');
	await page.keyboard.press('Enter');
	// As the server has taken it.
	await expect(width).toHaveValue('1,5 cm');
	await expect(width).toBeFocused();
	await width.hover();
	// Turning the wheel up adds one step of 0,1.
	await page.mouse.wheel(0, -120);
	await expect(width).toHaveValue('1,6 cm');
});

test('words are formatted from a dialog with the keyboard alone, and others see it', async ({
	server,
	open,
	join,
}) => {
	const anna = await open('one two');
	const ben = await join('Ben');
	const before = await ben.ink(0, 300);
	// The blank after the word is selected too, which is why it stands inside the tags below.
	await anna.press('Control+Shift+ArrowRight');
	await dispatch(anna.page, '.vyx:FontDialog');
	const style = anna.page.getByRole('combobox', { name: 'Style' });
	await expect(style).toBeFocused();
	await style.selectText();
	// The box adds the rest, and Enter takes it.
	await anna.type('bold i');
	await expect(style).toHaveValue('Bold Italic');
	// The first Enter takes the style, Tab goes on to the next field, Space turns on the underline
	// there, and the last Enter confirms the dialog.
	await anna.press('Enter', 'Tab', 'Space', 'Enter');
	await expect.poll(server.text).toBe('<b><i><u>one </u></i></b>two');
	await expect.poll(() => ben.ink(0, 300)).toBeGreaterThan(before);
	// One undo takes back all three formats, as the dialog applies them in one step.
	await anna.press('Control+z');
	await expect.poll(server.text).toBe('one two');
});

test('what is broken in a window costs only itself, and it closes without the server', async ({
	page,
	open,
}) => {
	const log: string[] = [];
	page.on('console', (line) => {
		// That a bar has no place for the label is told at the start, once the server has answered.
		const isOurs = ['error', 'warning'].includes(line.type()) && !line.text().includes('SecurityLabel');
		if (isOurs) log.push(line.text());
	});
	page.on('pageerror', (error) => log.push(`uncaught: ${error}`));
	let send!: (line: string) => void;
	const events: string[] = [];
	const latestEvent = () => events.at(-1) ?? '';
	let isSilent = false;
	// Has to be set before the document is opened, since only sockets made afterwards are routed.
	await page.routeWebSocket(/ws/, (client) => {
		const server = client.connectToServer();
		// Writes to the page as if the server had sent it. It is set only when the page connects.
		send = (line) => client.send(line);
		// While isSilent is true, nothing from the server gets through.
		server.onMessage((message) => isSilent || client.send(message));
		client.onMessage((message) => {
			// Those of the panes have ids below zero.
			if (/^dialogevent \d/.test(String(message))) events.push(String(message));
			else if (!isSilent) server.send(message);
		});
	});
	const anna = await open('text');
	const sendJSON = (message: object) =>
		send(`jsdialog: ${JSON.stringify({ jsontype: 'dialog', ...message })}`);
	const dialog = page.getByRole('dialog', { name: 'Sound' });

	const brokenLines = [
		'jsdialog: {"id":1,',
		'jsdialog: null',
		'jsdialog: {"jsontype":"dialog","type":"dialog"}',
		'jsdialog: {"id":1,"jsontype":"dialog","action":"update"}',
		'jsdialog: {"id":1,"jsontype":"dialog","action":"action","data":5}',
	];
	// Each broken line has to be reported exactly once, and the line is given along to name it in
	// a failure.
	for (const line of brokenLines) {
		log.length = 0;
		send(line);
		await expect.poll(() => log.length, line).toBe(1);
	}

	const brokenWidgets = [
		null,
		{ type: 'nonsense', id: 'x' },
		{ type: 'grid', id: 'x', children: [null] },
		{ type: 'treelistbox', id: 'x', entries: [null] },
		{ type: 'combobox', id: 'x', entries: 5 },
		{ type: 'customwidget', id: 'x', name: 'nonsense' },
		{ type: 'customwidget', id: 'x', name: 'editengine', data: { paragraphs: [null] } },
		{ type: 'toolitem', id: 'x', text: 'Tool', icon: 'nowhere.svg' },
	];
	for (const [at, broken] of brokenWidgets.entries()) {
		// Every round has an id of its own, 100 for the first and 103 for the treelistbox, so an
		// event from the round before cannot pass for this one.
		const id = 100 + at;
		const fine = { type: 'pushbutton', id: 'fine', text: 'Fine' };
		log.length = 0;
		sendJSON({ id, type: 'dialog', title: 'Sound', hasClose: true, children: [broken, fine] });
		// The button beside the broken widget must still be shown and still tell its click.
		await dialog.getByRole('button', { name: 'Fine' }).click();
		await expect.poll(latestEvent, JSON.stringify(broken)).toContain(`dialogevent ${id} {"id":"fine"`);
		await expect.poll(() => log.length, JSON.stringify(broken)).toBeGreaterThan(0);
		expect(log.join()).not.toContain('uncaught');
		sendJSON({ id, action: 'close' });
		await expect(dialog).toBeHidden();
	}

	// The last one is closed. What still comes for it is passed over.
	log.length = 0;
	sendJSON({ id: 100, action: 'update', control: { type: 'pushbutton', id: 'fine', text: 'Late' } });
	sendJSON({ id: 100, action: 'action', data: { control_id: 'fine', action_type: 'grab_focus' } });
	sendJSON({ id: 100, action: 'close' });
	// Shown letter by letter. If it were read as HTML, only "bold" would be left as text.
	const markup = '<img src=x onerror=alert(1)><b>bold</b>';
	// From here no answer comes, so the page has to close the window by itself.
	isSilent = true;
	for (const close of [
		() => anna.press('Escape'),
		() => dialog.getByRole('button', { name: 'Close' }).click(),
	]) {
		const text = { type: 'fixedtext', id: 'text', text: markup };
		sendJSON({ id: 200, type: 'dialog', title: 'Sound', hasClose: true, children: [text] });
		await expect(dialog).toContainText(markup);
		const hasFocus = () => dialog.evaluate((element) => element.contains(document.activeElement));
		// Escape counts for the window only once the focus is inside it.
		await expect.poll(hasFocus).toBe(true);
		// Otherwise the close event of the first round would satisfy the second.
		events.length = 0;
		await close();
		await expect(dialog).toBeHidden();
		await expect.poll(latestEvent).toContain('"id":"__DIALOG__","cmd":"close"');
	}
	// Covers everything since the log was emptied: the late messages for dialog 100 and both
	// closings without an answer.
	expect(log).toEqual([]);
});
