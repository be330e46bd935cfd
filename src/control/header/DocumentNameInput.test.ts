/*
 * Runs the name field and the note on saving in a page with the header's elements. Events fired on
 * a test map stand for the host and the server, and `userEvent` for the keyboard.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { DocumentNameInput } from './DocumentNameInput';

let page: TestMap;
beforeEach(() => {
	page = createTestMap();
	// Has to be there before the constructor runs, which puts its field right behind the heading.
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="document-titlebar"><h1 id="document-name"></h1><span id="document-last-saved"></span></div>',
	);
});

test('a save whose end the line has lost is over when it is back', () => {
	new DocumentNameInput(page.map).showProgressBar();
	const shown = () => document.getElementById('document-titlebar')!.textContent;
	expect([shown(), document.querySelector('progress')]).toEqual(['Saving...', expect.anything()]);
	page.map.fire('statusindicator', { statusType: 'reconnected' });
	expect([shown(), document.querySelector('progress')]).toEqual(['Saved', null]);
});

test('a name that is being written stays when the host tells of its document again', async () => {
	const { map, sent } = page;
	vi.spyOn(map, 'isEditMode').mockReturnValue(true);
	// Enter only moves the focus to the map, and the name is sent on the change event that
	// follows. Without this blur nothing would be sent.
	vi.spyOn(map, 'focus').mockImplementation(() => (document.activeElement as HTMLElement).blur());
	const tell = (BaseFileName: string) =>
		map.fire('wopiprops', { BaseFileName, SupportsRename: true, UserCanRename: true });
	tell('Plan.odt');
	new DocumentNameInput(map);
	const field = document.querySelector<HTMLInputElement>('#document-name-input')!;

	await userEvent.click(field);
	tell('Plans.odt');
	expect(field.value).toBe('Plans.odt');
	// Replaces the extension as well, so ".odt" in the sent name comes from the host's latest
	// name, "Draft.odt".
	await userEvent.keyboard('{Control>}a{/Control}Budget');
	tell('Draft.odt');
	expect(field.value).toBe('Budget');
	// It ends what an input method has written, and not the name.
	field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing: true }));
	expect(document.activeElement).toBe(field);
	await userEvent.keyboard('{Enter}');
	expect(sent.filter((line) => String(line).startsWith('renamefile'))).toEqual([
		'renamefile filename=Budget.odt',
	]);
	tell('Budget.odt');
	expect(field.value).toBe('Budget.odt');
});
