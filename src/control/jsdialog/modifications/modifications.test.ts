import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import type { BuiltDialog } from './dialogModifications';
import { modifyFindReplaceDialog } from './findReplaceDialog';
import { pendingSearch } from './pendingSearch';

let sent: (string | Blob)[];
beforeEach(() => {
	sent = createTestMap().sent;
});

function show(markup: string): BuiltDialog & { container: HTMLElement } {
	const container = document.createElement('div');
	container.innerHTML = markup;
	document.body.append(container);
	return { id: 7, container };
}

const event = (id: string, cmd: string, data: string, type: string) =>
	`dialogevent 7 ${JSON.stringify({ id, cmd, data, type })}`;

test('what is to be found stands in the next dialog, and in no other one', () => {
	const dialogs = [1, 2].map(() => show('<input id="searchterm-input-">'));
	pendingSearch.term = 'needle';
	dialogs.forEach(modifyFindReplaceDialog);
	expect(dialogs.map(({ container }) => container.querySelector('input')!.value)).toEqual(['needle', '']);
	expect(sent).toEqual([event('searchterm', 'change', 'needle', 'combobox')]);
});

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
