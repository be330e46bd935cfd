/** The ribbon of a text: all of its tabs, and a page that is written and formatted from there. */

import type { DropdownEntry } from '../src/control/jsdialog/dropdown/DropdownEntry';
import type { OverflowGroupJSON } from '../src/control/notebookbar/overflowGroup';
import type { AppState } from '../src/core/app';
import type { WidgetJSON } from '../src/protocol/dialogs/widgets';
import { expect, test } from './editor';

/** Commands that the engine refuses, though their buttons can be pressed. */
async function tryCommands(): Promise<string[]> {
	// This function is handed to the page by `page.evaluate`, so its body can use only its own
	// variables and what hangs on the page's window. The imported names in it are types, which are
	// gone at run time.
	const { app, JSDialog } = window as unknown as {
		app: AppState;
		JSDialog: { MenuDefinitions: Map<string, DropdownEntry[]> };
	};
	const { map } = app;
	const commands = new Set<string | undefined>();
	const walk = (widget: WidgetJSON) => {
		// The part of an id behind the first colon names a menu: "a:b" asks for the entries of
		// "b". An id without a colon gives undefined, for which no entries are expected.
		const [, menu] = (widget.id ?? '').split(':');
		const entries = JSDialog.MenuDefinitions.get(menu);
		// Taking the prefix off and putting it on again gives "Bold" and ".vyx:Bold" the same
		// form, so the set keeps one of them. Entries without a command add undefined, which the
		// loop below passes over.
		for (const { vyx } of entries ?? []) commands.add(vyx && `.vyx:${vyx.replace('.vyx:', '')}`);
		// The boxes and colours have values to send.
		const sendsItself = widget.type !== 'combobox' && (!entries || typeof widget.applyCallback === 'string');
		// A widget that opens a known menu counts itself only if it also has a callback in text
		// form. Without callback and command this adds the word "undefined", which is skipped
		// later for lack of the prefix.
		if (sendsItself) commands.add(String(widget.applyCallback ?? widget.command));
		commands.add((widget as OverflowGroupJSON).more?.command);
		widget.children?.forEach(walk);
	};
	map.uiManager.notebookbar!.getFullJSON().children!.forEach(walk);

	const run = async (command: string) => {
		// The listener is set before the command goes out, so that a quick answer isn't missed. It
		// takes the next result, whichever command that belongs to, so commands must run one after
		// another, as the loop does by awaiting each.
		const answered = new Promise<{ success?: boolean }>((resolve) => map.once('commandresult', resolve));
		map.sendVyxCommand(command, undefined, true);
		return (await answered).success;
	};
	const refused: string[] = [];
	for (const command of commands) {
		// Only the name counts for the look-ups: ".vyx:A?B=1" is looked up as ".vyx:A", but sent
		// whole. An undefined command becomes an empty name and is skipped.
		const [name] = (command ?? '').split('?');
		// The client does some of them itself, and what goes through the clipboard is the browser's.
		const isOwn = !name.startsWith('.vyx:') || app.dispatcher.actionsMap.has(name);
		if (isOwn || /:(Cut|Copy|Paste)/.test(name)) continue;
		// Asked right before each command, because those run earlier may have changed what is
		// enabled.
		if (map.stateChangeHandler.getItemValue(name) === 'disabled') continue;
		// An answer that has no `success` counts as refused, too.
		if (!(await run(command!))) refused.push(command!);
		// Back to the text: a note can have none of its own.
		if (/:Insert(Foot|End)note$/.test(name)) await run('.vyx:Undo');
	}
	return refused;
}

test('every button and menu of every tab does something, or says that it can not', async ({ open }) => {
	const { page } = await open('# Title\none two');
	// The commands are gathered from the ribbon, so it has to be there before they are tried.
	await expect(page.locator('#Home-container')).toBeAttached();
	expect(await page.evaluate(tryCommands)).toEqual([]);
});

test('a line is formatted with the mouse and by letters, which others see, and undone step by step', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('one');
	const ben = await join('Ben');
	const { page } = ada;
	const button = (name: string) => page.getByRole('button', { name, exact: true });
	// Measured while the text is still small and plain, to compare with what Ben sees after the
	// formatting.
	const before = await ben.ink(0, 300);
	await ada.press('Control+a');
	await button('Strikethrough').click();
	await button('Center').click();
	const size = page.getByRole('combobox', { name: 'Font Size' });
	await expect(size).toHaveValue('12 pt');
	await size.fill('30');
	await ada.press('Enter');
	await expect(size).toHaveValue('30 pt');
	// To the tab, and there to the bullets. The document has the keyboard again afterwards.
	await ada.press('Alt', 'h', 'u');
	await expect(button('Unordered List')).toHaveAttribute('aria-pressed', 'true');
	await ada.press('End');
	await ada.type('!');

	const big = (text: string) => `<font style="font-size: 30pt"><s>${text}</s></font>`;
	// Newest state first: the list begins with everything applied, and each further entry is the
	// text after one more undo. The five undos take back the "!", the bullets, the size, the
	// centring and the strikethrough, in that order.
	const steps = [
		`<p alignment=center list=bullets>${big('one!')}`,
		`<p alignment=center list=bullets>${big('one')}`,
		`<p alignment=center>${big('one')}`,
		'<p alignment=center><s>one</s>',
		'<s>one</s>',
		'one',
	];
	await expect.poll(server.text).toBe(steps[0]);
	// From 12 to 30 points the letters grow 2.5 times in height, so even a rough count of ink more
	// than doubles.
	await expect.poll(() => ben.ink(0, 300)).toBeGreaterThan(2 * before);
	for (const step of steps.slice(1)) {
		await ada.press('Control+z');
		await expect.poll(server.text).toBe(step);
	}
	// From the plain "one", two redos bring back the strikethrough and then the centring. These
	// are the two buttons that must show as pressed after the reload.
	await ada.press('Control+y', 'Control+y');
	await page.reload();
	await expect(button('Center')).toHaveAttribute('aria-pressed', 'true');
	await expect(button('Strikethrough')).toHaveAttribute('aria-pressed', 'true');

	// Who has left the focus in the bar writes in the document after a press, too.
	for (const control of [size, button('Center')]) {
		// Each round types one "x". Both must land side by side in the text, whichever control had
		// the focus before the press.
		await control.focus();
		await button('Justified').click();
		await ada.type('x');
	}
	await expect.poll(server.text).toContain('xx');
});

test('keys alone insert a table from the grid and save it, while somebody else writes', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('Plan\n\nBen: ');
	const ben = await join('Ben');
	const { page } = ada;
	await ben.press('Control+End');
	let isDone = false;
	// Ben's typing runs beside Ada's keys until the flag is set. He writes at the end of the last
	// line, she in the empty line above it, so the edits meet in one document but not in one
	// place.
	const writing = (async () => {
		while (!isDone) await ben.type('word ');
	})();
	await ada.press('ArrowDown', 'Alt', 'n', 'i', 't');
	await expect(page.getByRole('button', { name: '1 × 1 Table' })).toBeFocused();
	await ada.press('ArrowRight', 'ArrowDown');
	await expect(page.getByRole('button', { name: '2 × 2 Table' })).toBeFocused();
	await ada.press('Enter');
	await expect(page.getByRole('tab', { name: 'Table', exact: true })).toHaveAttribute(
		'aria-selected',
		'true',
	);
	await ada.type('Who');
	await ada.press('Tab');
	await ada.type('When');
	// The pattern has no end, because Ben's line below the table is still growing. The second row
	// is there with both cells empty, hence the lone tab.
	await expect.poll(server.text).toMatch(/^Plan\n<p columns=2>Who\tWhen\n<p columns=2>\t\n/);
	isDone = true;
	// The loop may be in the middle of a word when the flag changes. Waiting for it, and for Ben's
	// edits to settle, keeps late words from following the save.
	await writing;
	await ben.settled();
	await ada.press('Control+s');
	await expect(page.locator('.vexa-tooltip').getByText('Saved')).toBeVisible();
});

test('what is typed goes into the text again after a window, a font size and the page number', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('one');
	const { page } = ada;
	await page.getByRole('button', { name: 'More Options for Font' }).dblclick();
	const title = page.getByRole('heading', { name: 'Character' });
	// The double click must open one dialog, not two.
	await expect(title).toHaveCount(1);
	await page.getByRole('button', { name: 'OK' }).click();
	await expect(title).toHaveCount(0);
	await ada.type('a ');
	const { x, y } = (await page.getByText('Page 1 of 1').boundingBox())!;
	await page.mouse.click(x + 4, y + 4);
	await ada.type('b ');
	const size = page.getByRole('combobox', { name: 'Font Size' });
	await size.click();
	await ada.type('31');
	await ada.press('Enter');
	await expect(size).toHaveValue('31 pt');
	await ada.type('c ');
	// The size was chosen with nothing selected, so it holds for what is typed next, "c ", and
	// leaves "one" as it was.
	await expect.poll(server.text).toBe('a b <font style="font-size: 31pt">c </font>one');
	const ben = await join('Ben');
	await expect(ben.page.locator('#document-last-saved')).toHaveText('Not saved');
});
