/*
 * Presses made-up keys against the shortcut tables and checks which action comes out, if one does.
 * The tests steer a stub map through the variables `docType`, `edits` and `sorterHasFocus`, which
 * it reads at the moment of a lookup. A mock dispatcher and the stub's hint both report to `done`,
 * so its calls show in order what a key led to. `beforeEach` builds the tables anew, as the
 * extension test appends rows to them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { features, Platform, setFeatureFlags } from '../../initialization/featureflags';
import { setPageGlobals } from '../../initialization/pageGlobals';
import type { DocumentType } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';
import { parseEngineShortcut } from './extensionShortcuts';
import { keyboardShortcuts, keyCodeOf } from './Shortcuts';
import { Mod, type ShortcutDescriptor, shortcutTables } from './shortcutTables';

const done = vi.fn();
const warnings = vi.fn();
let docType: DocumentType;
let edits: boolean;
let sorterHasFocus: boolean;

/**
 * Functions instead of values, so that a test can change the state after `initialize` has been
 * given the map.
 */
const map = {
	getDocType: () => docType,
	isEditMode: () => edits,
	uiManager: { showViewModeAttention: () => done('hint') },
	_docLayer: { _preview: { hasKeyboard: () => sorterHasFocus } },
	wholeRowSelected: true,
	_extensions: new Map(),
} as unknown as DocumentView;

beforeEach(() => {
	setPageGlobals();
	setFeatureFlags(Browser);
	// A text being edited, with the focus elsewhere, is where a test starts unless it says
	// otherwise.
	[docType, edits, sorterHasFocus] = ['text', true, false];
	app.map = map;
	app.dispatcher = { dispatchKey: done } as never;
	app.UI = { language: { fromURL: '' } };
	Object.assign(app.console, { warn: warnings, debug() {} });
	keyboardShortcuts.initialize(map);
	// Without this, `lastCall` could still show a key of the test before.
	done.mockClear();
	warnings.mockClear();
});

/** The event of a shortcut's key on the page's platform. */
function press({ modifier, key, keyCode }: ShortcutDescriptor): KeyboardEvent {
	// On Apple's platforms `Mod.CTRL` is pressed as the Meta key and `Mod.MACCTRL` as Control;
	// elsewhere `Mod.CTRL` is Control and `Mod.MACCTRL` presses nothing.
	const apple = window.detect(features.apple);
	return new KeyboardEvent('keydown', {
		key: key ?? 'Dead',
		keyCode: keyCode ?? keyCodeOf(key),
		ctrlKey: (modifier & (apple ? Mod.MACCTRL : Mod.CTRL)) !== 0,
		metaKey: apple && (modifier & Mod.CTRL) !== 0,
		altKey: (modifier & Mod.ALT) !== 0,
		shiftKey: (modifier & Mod.SHIFT) !== 0,
	});
}

// Presses the key of each row in its own table, for the platforms, types of documents and states
// below. A lookup that finds more than one row is a clash; what is found at least once counts as
// live.
test('on every platform and in every type of document, each key means one thing', () => {
	const sheetTab = document.createElement('button');
	sheetTab.className = 'spreadsheet-tab';
	document.body.append(sheetTab);
	// `ALL` is taken out so that the loop sets one platform at a time.
	const { ALL, ...platforms } = Platform;
	const clashes = new Set<string>();
	const live = new Set<ShortcutDescriptor>();
	for (const [platform, bit] of Object.entries(platforms)) {
		window.platform = bit;
		// Assigns the variable of the module, not a new one, so the stub map reports the type
		// being tried.
		for (docType of ['text', 'spreadsheet', 'presentation', 'drawing'] as const) {
			// Two yes-or-no conditions in one number: 0 and 1 only read, 2 and 3 edit; 0 and 2
			// have the focus in the sorter and on the sheet tab, 1 and 3 don't.
			for (const state of [0, 1, 2, 3]) {
				edits = state > 1;
				// What conditions ask for
				sorterHasFocus = state % 2 === 0;
				if (sorterHasFocus) sheetTab.focus();
				else sheetTab.blur();
				for (const [table, rows] of keyboardShortcuts.definitions) {
					for (const row of rows) {
						const found = keyboardShortcuts.shortcutsFor(table, press(row));
						if (found.length > 1) clashes.add(`${platform} ${docType} ${table}: ${row.modifier} ${row.key}`);
						for (const shortcut of found) live.add(shortcut);
					}
				}
			}
		}
	}
	expect([...clashes]).toEqual([]);
	// None is out of reach but the grid's, which the client doesn't show yet.
	const rows = [...keyboardShortcuts.definitions.values()].flat();
	expect(new Set(rows.filter((row) => !live.has(row)).map(({ key }) => key))).toEqual(new Set(['F9']));
});

test.each<[pressed: string, language: string, event: KeyboardEventInit, result?: unknown[]]>([
	[
		'the key of a letter, whatever it types',
		'fr',
		{ key: 'и', keyCode: 66, ctrlKey: true },
		['.vyx:Bold', undefined],
	],
	['one modifier more', '', { key: 'B', keyCode: 66, ctrlKey: true, shiftKey: true }],
	['a language of its own', 'da', { key: 'b', keyCode: 66, ctrlKey: true }, ['home-search', undefined]],
	['its region', 'da-DK', { key: 'b', keyCode: 66, ctrlKey: true }, ['home-search', undefined]],
	['what the language leaves', 'da', { key: 'i', keyCode: 73, ctrlKey: true }, ['.vyx:Italic', undefined]],
	['what goes with an action', '', { key: 's', keyCode: 83, ctrlKey: true }, ['save', 'keyboard']],
])('%s', (_, language, event, result) => {
	const taken = keyboardShortcuts.processEvent(language, new KeyboardEvent('keydown', event));
	expect([taken, done.mock.lastCall]).toEqual([result !== undefined, result]);
});

test('who only reads is told how to edit, and can still do what changes nothing', () => {
	edits = false;
	// Fixed here, since the test before leaves `window.platform` at the last one it tried.
	window.platform = Platform.APP_LINUX;
	for (const [modifier, key] of [
		[Mod.CTRL, 'b'],
		[Mod.CTRL | Mod.SHIFT, 'V'],
		[Mod.CTRL | Mod.SHIFT, 'E'],
		[Mod.CTRL, 'w'],
		[Mod.NONE, 'PageDown'],
	] as const) {
		keyboardShortcuts.processEvent('', press({ modifier, key }));
	}
	// The two keys that would edit give the hint in place of their action; the other three run
	// although `edits` is false.
	expect(done.mock.calls.map(([what]) => what)).toEqual([
		'hint',
		'hint',
		'switchtoedit',
		'.vyx:CloseWin',
		'scrollpagedown',
	]);
});

test('extensions get the keys that are free, the first one first', () => {
	const extension = (...keybindings: [command: string, key: string, ...modifier: string[]][]) => ({
		options: {
			manifest: {
				contributes: {
					commands: [{ id: 'run' }],
					keybindings: keybindings.map(([command, key, ...modifier]) => ({ command, key, modifier })),
				},
			},
		},
		addressOf: () => undefined,
		toggle() {},
		invokeCommand() {},
	});
	// "two" was registered first, yet Alt+J goes to "one", so the order of registration doesn't
	// decide.
	map._extensions.set('two', extension(['run', 'j', 'ctrl', 'alt'], ['run', 'J', 'alt']));
	map._extensions.set('one', extension(['run', 'j', 'alt'], ['gone', 'k', 'alt'], ['run', 'k', 'shift']));
	map._extensions.set('three', extension(['run', 'b', 'ctrl'], ['run', 'Enter', 'ctrl']));
	// The engine's own keys count as taken too: "Return" is read as "Enter", which leaves
	// Ctrl+Enter unavailable to "three".
	window.vyxShortcutsMap = { '.vyx:InsertPagebreak': 'Ctrl+Return', '.vyx:None': '' };
	window.enableExperimentalFeatures = false;
	// With the experimental features off the bindings aren't even examined, hence no warning.
	keyboardShortcuts.applyExtensionKeybindings();
	expect(warnings).not.toHaveBeenCalled();

	window.enableExperimentalFeatures = true;
	keyboardShortcuts.applyExtensionKeybindings();
	// Rows of extensions come after the built-in ones, so cutting off the length of a fresh table
	// leaves just those.
	const added = keyboardShortcuts.definitions.get('default')!.slice(shortcutTables(features).default.length);
	expect(added.map(({ modifier, key, dispatchAction }) => [modifier, key, dispatchAction])).toEqual([
		[Mod.ALT, 'j', 'ext:one:run'],
		[Mod.CTRL | Mod.ALT, 'j', 'ext:two:run'],
	]);
	// Of seven bindings two are added. The others are Alt+J for "two", the undeclared command
	// "gone", Shift+K, and the keys Ctrl+B and Ctrl+Enter that are already in use.
	expect(warnings).toHaveBeenCalledTimes(5);
	window.vyxShortcutsMap = undefined;
});

// A plus both separates and can be the key: "Ctrl+Shift++" ends in the key "+", while "Ctrl+" has
// no key left and gives nothing. An unknown modifier such as "Super" voids the whole shortcut.
test.each([
	['Ctrl+Shift++', { modifier: Mod.CTRL | Mod.SHIFT, key: '+' }],
	['Shift+Return', { modifier: Mod.SHIFT, key: 'Enter' }],
	['F7', { modifier: Mod.NONE, key: 'F7' }],
	['Super+A', undefined],
	['Ctrl+', undefined],
	['', undefined],
])('the engine writes %s', (text, shortcut) => {
	expect(parseEngineShortcut(text)).toEqual(shortcut);
});
