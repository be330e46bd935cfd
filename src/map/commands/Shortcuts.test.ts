import { beforeEach, expect, test, vi } from 'vitest';
import { Browser } from '../../dom/Browser';
import { features, Platform, setFeatureFlags } from '../../initialization/featureflags';
import { setPageGlobals } from '../../initialization/pageGlobals';
import type { DocumentView } from '../DocumentView';
import { keyboardShortcuts, keyCodeOf } from './Shortcuts';
import { Mod, type ShortcutDescriptor, shortcutTables } from './shortcutTables';

const sendVyxCommand = vi.fn();

beforeEach(() => {
	setPageGlobals();
	setFeatureFlags(Browser);
	keyboardShortcuts.initialize({
		sendVyxCommand,
		getDocType: () => 'text',
		isEditMode: () => true,
	} as unknown as DocumentView);
	sendVyxCommand.mockClear();
});

test('no key means two things in one table', () => {
	const meet = (a: ShortcutDescriptor, b: ShortcutDescriptor) =>
		a.modifier === b.modifier &&
		(a.key?.toLowerCase() === b.key?.toLowerCase() ||
			(a.keyCode ?? keyCodeOf(a.key)) === (b.keyCode ?? keyCodeOf(b.key) ?? Number.NaN)) &&
		(!a.docType || !b.docType || a.docType === b.docType) &&
		(!a.viewType || !b.viewType || a.viewType === b.viewType) &&
		((a.features ?? Platform.ALL) & (b.features ?? Platform.ALL)) !== 0;
	for (const table of Object.values(shortcutTables(features))) {
		const clashes = table.filter((a, i) => table.slice(i + 1).some((b) => meet(a, b)));
		expect(clashes).toEqual([]);
	}
});

test.each<[pressed: string, language: string, event: KeyboardEventInit, command?: string]>([
	['the key of a letter, whatever it types', 'fr', { key: 'и', keyCode: 66, ctrlKey: true }, '.vyx:Bold'],
	['one modifier more', '', { key: 'B', keyCode: 66, ctrlKey: true, shiftKey: true }],
	['a language of its own', 'xx', { key: 'b', keyCode: 66, ctrlKey: true }, '.vyx:Search'],
	['its region', 'xx-YY', { key: 'b', keyCode: 66, ctrlKey: true }, '.vyx:Search'],
	['what the language leaves', 'xx-YY', { key: 'i', keyCode: 73, ctrlKey: true }, '.vyx:Italic'],
])('%s', (_, language, event, command) => {
	keyboardShortcuts.definitions.set('xx', [{ modifier: Mod.CTRL, key: 'b', vyxAction: '.vyx:Search' }]);
	const taken = keyboardShortcuts.processEvent(language, new KeyboardEvent('keydown', event));
	expect([taken, sendVyxCommand.mock.lastCall?.[0]]).toEqual([command !== undefined, command]);
});
