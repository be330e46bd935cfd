/*
 * Runs the changes to the find and replace dialog and to the table of contents on small pieces of
 * markup, with real focus and keys, and compares the messages that reach the socket. Each test
 * gets a new map and with it a new list of messages, so nothing sent by one test counts in the
 * next. A dialog has to be modified before its fields get the focus or a key, because the
 * listeners on its container do the reporting.
 */
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import type { BuiltDialog } from './dialogModifications';
import { modifyFindReplaceDialog } from './findReplaceDialog';
import { pendingSearch } from './pendingSearch';
import { modifyTocDialog } from './tocDialog';

let sent: (string | Blob)[];
beforeEach(() => {
	sent = createTestMap().sent;
});

/**
 * The container has to be in the document, or its fields could take neither focus nor keys. The id
 * 7 comes back in the messages that `event` expects.
 */
function show(markup: string): BuiltDialog & { container: HTMLElement } {
	const container = document.createElement('div');
	container.innerHTML = markup;
	document.body.append(container);
	return { id: 7, container };
}

/**
 * Messages are compared as text, so the order of the keys counts: `id`, `cmd`, `data`, `type`,
 * with the window's number ahead of the JSON.
 */
const event = (id: string, cmd: string, data: string, type: string) =>
	`dialogevent 7 ${JSON.stringify({ id, cmd, data, type })}`;

// The first dialog empties `pendingSearch.term` as it takes it, so the second finds an empty one,
// keeps its field as it was and reports nothing.
test('what is to be found stands in the next dialog, and in no other one', () => {
	const dialogs = [1, 2].map(() => show('<input id="searchterm-input-">'));
	pendingSearch.term = 'needle';
	dialogs.forEach(modifyFindReplaceDialog);
	expect(dialogs.map(({ container }) => container.querySelector('input')!.value)).toEqual(['needle', '']);
	expect(sent).toEqual([event('searchterm', 'change', 'needle', 'combobox')]);
});

// NumpadEnter has a `code` other than "Enter", and the id of "other" names neither term, so both
// end without a click.
test.each([
	['searchterm', '{Enter}', 'search'],
	['searchterm', '{Shift>}{Enter}{/Shift}', 'backsearch'],
	['replaceterm', '{Enter}', 'replace'],
	['searchterm', '{NumpadEnter}', undefined],
	['other', '{Enter}', undefined],
])('in the field "%s" %s presses "%s"', async (field, keys, pressed) => {
	const buttons = ['search', 'backsearch', 'replace'].map((id) => `<div id="${id}"><button></button></div>`);
	const dialog = show(`<input id="${field}-input-">${buttons.join('')}`);
	modifyFindReplaceDialog(dialog);
	const clicked: string[] = [];
	dialog.container.addEventListener('click', ({ target }) =>
		clicked.push((target as Element).parentElement!.id),
	);
	dialog.container.querySelector('input')!.focus();
	await userEvent.keyboard(keys);
	expect(clicked).toEqual(pressed ? [pressed] : []);
});

const tokens = `
	<div id="entry" class="ui-toggle checked"><button></button></div>
	<div id="text" class="ui-edit-container"><input id="text-input"></div>
	<div id="page" class="ui-toggle"><button></button></div>`;

test('tokens of a table of contents are deleted, and fields between them say where people write', async () => {
	const dialog = show(tokens);
	modifyTocDialog(dialog);
	const { container } = dialog;
	container.querySelector('input')!.focus();
	await userEvent.keyboard('{Delete}');
	expect(sent).toEqual([event('text', 'grab_focus', '', 'edit')]);

	// Emptied in place, so that the next expectation covers one step alone.
	sent.length = 0;
	container.querySelector<HTMLElement>('#entry button')!.focus();
	await userEvent.keyboard('{Delete}');
	expect(sent).toEqual([event('entry', 'keypress', '1286', 'pushbutton')]);

	sent.length = 0;
	const page = container.querySelector<HTMLElement>('#page button')!;
	const openMenu = () => {
		page.focus();
		page.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
	};
	// Escape mustn't send anything: the list isn't emptied before Enter, so a message from here
	// would show up in the last expectation.
	openMenu();
	await userEvent.keyboard('{Escape}');
	expect(document.querySelector('[role="menu"]')).toBeNull();
	expect(document.activeElement).toBe(page);
	openMenu();
	await userEvent.keyboard('{Enter}');
	expect(document.querySelector('[role="menu"]')).toBeNull();
	expect(sent).toEqual([
		event('page', 'toggle', '', 'pushbutton'),
		event('page', 'keypress', '1286', 'pushbutton'),
	]);
});
