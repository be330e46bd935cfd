/*
 * Checks which shortcut is shown for a command, how it is put into the user's language, and how it
 * is found again in tooltips and help pages. Small tables on `window` are set before each test and
 * cleared after it, because `ShortcutsUtil` reads them from there.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createTestMap } from '../../test/testMap';
import { app } from '../core/app';
import { Browser } from '../dom/Browser';
import { setFeatureFlags } from '../initialization/featureflags';
import { keyboardShortcuts } from '../map/commands/Shortcuts';
import * as engineShortcuts from '../protocol/shortcuts';
import { ShortcutsUtil } from './ShortcutsUtil';

beforeEach(() => {
	createTestMap();
	setFeatureFlags(Browser);
	keyboardShortcuts.initialize(app.map);
	app.UI.language.fromURL = 'de-DE';
	window.vyxShortcutsMap = { '.vyx:Bold': 'Ctrl+B', '.vyx:Print': 'Ctrl+P', '.vyx:Zoom': 'Ctrl++' };
	window.vyxShortcutsDocType = { spreadsheet: { '.vyx:Bold': '' } };
	window.vyxShortcutsL10N = { de: { text: { '.vyx:Bold': 'Ctrl+Shift+F' } } };
	window.vyxShortcutsModifierL10N = { de: { Ctrl: 'Strg', Shift: 'Umschalt' } };
});
afterEach(() => {
	window.vyxShortcutsMap = window.vyxShortcutsDocType = undefined;
	window.vyxShortcutsL10N = window.vyxShortcutsModifierL10N = undefined;
	app.UI.language.fromURL = '';
});

test('the type of document and the language have the last word on a shortcut', () => {
	// Calls `buildMap` directly, as `map()` keeps its result for each type of document and would
	// miss tables exchanged later.
	const bold = (docType: string) => ShortcutsUtil.buildMap(docType).get('.vyx:Bold');
	expect([bold('text'), bold('spreadsheet'), bold('drawing')]).toEqual(['Ctrl+Shift+F', '', 'Ctrl+B']);
	expect(ShortcutsUtil.getTooltipLabel('~Print', 'print')).toBe('Print (Strg+P)');
	// Without a shortcut the label comes back untouched, with its tilde.
	expect(ShortcutsUtil.getTooltipLabel('~Other', 'other')).toBe('~Other');
});

test.each([
	['de-DE', 'spreadsheet', 'InsertAnnotation', 'Umschalt+F2'],
	['de', 'presentation', 'SubScript', 'Strg++'],
	['sl', 'spreadsheet', 'InsertAnnotation', 'Krmilka+Izmenjalka+M'],
	['pt-BR', 'spreadsheet', 'InsertCurrentDate', 'Ctrl+,'],
	['en', 'text', 'SpacePara1', ''],
	// The client makes bold letters on Ctrl+B everywhere.
	['de', 'text', 'JustifyPara', ''],
	['es', 'text', 'Underline', 'Ctrl+U'],
	// Nobody gets this key. On Ctrl+Shift+V the browser pastes.
	['en', 'text', 'DefaultNumbering', ''],
	['en', 'text', 'PasteSpecial', 'Ctrl+Shift+Alt+V'],
])('in "%s", a %s has %s on "%s"', (language, docType, command, shown) => {
	// Replaces the small tables with the engine's own; `buildMap` and `localizeModifiers` look
	// them up on `window`.
	Object.assign(window, engineShortcuts);
	app.UI.language.fromURL = language;
	// A command whose key was taken out of the map and one with an empty key both count as having
	// none.
	const shortcut = ShortcutsUtil.buildMap(docType).get(`.vyx:${command}`) ?? '';
	expect(ShortcutsUtil.localizeModifiers(shortcut)).toBe(shown);
});

// With a plus, the first part must be a modifier: "Strg" is known from the German names, "100" is
// not. Without one, only function keys pass.
test.each([
	['Bold (Strg+B)', 'Bold'],
	['Help (F1)', 'Help'],
	['Save (⌘+S)', 'Save'],
	['Red (dark)', undefined],
	['Zoom (100+%)', undefined],
])('of "%s" the label is %s', (tooltip, label) => {
	expect(ShortcutsUtil.splitTooltip(tooltip)?.label).toBe(label);
});

test('keys with a plus between them are one shortcut', () => {
	const help = document.createElement('p');
	const plus = '<span class="kbd--plus">+</span>';
	help.innerHTML = `<kbd>Shift</kbd>${plus}<kbd>F10</kbd> or <kbd>Ctrl</kbd>${plus}<kbd>+</kbd>`;
	ShortcutsUtil.groupKeys(help);
	// The word between the groups ends the first one. In "Ctrl++" the last plus is itself a key,
	// as nothing follows it.
	expect(Array.from(help.children, ({ textContent }) => textContent)).toEqual(['Shift+F10', 'Ctrl++']);
});
