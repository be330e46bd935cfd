/**
 * The client's own shortcuts by language, "default" for all. Every other shortcut is the engine's, which gets
 * the key. In one table, no key may mean two things on the same platform, in the same type of document and
 * mode of the view.
 */

import { app } from '../../core/app';
import type { features as Features } from '../../initialization/featureflags';
import { PageGridSettings } from '../../layer/overlay/PageGridSettings';
import type { DocumentType } from '../../protocol/session';

/** What is held with the key. */
export const Mod = {
	NONE: 0,
	/** Command on Apple's systems, Ctrl elsewhere. */
	CTRL: 1,
	ALT: 2,
	SHIFT: 4,
	/** The Ctrl key of Apple's keyboards. */
	MACCTRL: 8,
} as const;

export interface ShortcutDescriptor {
	/** Exactly these are held. */
	modifier: number;
	/** As `event.key` names it. A letter or digit stands for its place on the keyboard too. */
	key?: string;
	/** The browser's number for the key, where its name isn't enough. */
	keyCode?: number;

	// What it runs. With neither, the document doesn't get the key, and that is all.
	/** A command of the engine. */
	vyxAction?: string;
	/** An action of the dispatcher, and what goes with it. */
	dispatchAction?: string;
	dispatchData?: unknown;
	/** False lets the browser or the system do what it does on this key. */
	preventDefault?: false;
	/** False for commands that change nothing in the document: they run in a view that doesn't edit, too. */
	showViewModeAttention?: false;

	// Where it holds; everywhere by default
	docType?: DocumentType;
	viewType?: 'edit' | 'readonly';
	/** Bits of `Platform`. */
	features?: number;
	/** Asked last, at each press. */
	condition?: () => boolean;
}

const { NONE, CTRL, ALT, SHIFT, MACCTRL } = Mod;

/** The key is the browser's or the system's. */
const passedOn = { preventDefault: false } as const;
const reading = { viewType: 'readonly' } as const;
const withoutHint = { showViewModeAttention: false } as const;

/** A view that doesn't edit has no caret that these would move. */
const pagingWhileReading: ShortcutDescriptor[] = [
	{ ...reading, modifier: NONE, key: 'PageUp', dispatchAction: 'scrollpageup' },
	{ ...reading, modifier: NONE, key: 'PageDown', dispatchAction: 'scrollpagedown' },
];

const ruler: ShortcutDescriptor = { modifier: CTRL | SHIFT, key: 'R', dispatchAction: 'showruler' };

/** Presentations and drawings. */
const slideKeys: ShortcutDescriptor[] = [
	ruler,
	{ ...reading, modifier: NONE, key: 'PageUp', dispatchAction: 'previouspart' },
	{ ...reading, modifier: NONE, key: 'PageDown', dispatchAction: 'nextpart' },
	{ viewType: 'edit', modifier: SHIFT, key: 'F3', vyxAction: '.vyx:CopyObjects' },
	{ viewType: 'edit', modifier: NONE, key: 'F4', vyxAction: '.vyx:TransformDialog' },
	{
		...withoutHint,
		modifier: SHIFT,
		key: 'F9',
		dispatchAction: PageGridSettings.showCommand,
		condition: () => PageGridSettings.givesTheState(PageGridSettings.showCommand),
	},
	{
		modifier: CTRL,
		key: 'a',
		dispatchAction: 'selectallslides',
		condition: () => app.map._docLayer?._preview?.hasKeyboard() ?? false,
	},
];

export function shortcutTables(features: typeof Features): Record<string, ShortcutDescriptor[]> {
	const { apple, browser, multiWindow, tabsKeybinds } = features;
	const apps = features.app;
	/** The app shows its documents in tabs, and has the keys of browser tabs for them. */
	const ofTabs = { ...withoutHint, features: tabsKeybinds };
	return {
		default: [
			{ modifier: CTRL, key: 'b', vyxAction: '.vyx:Bold' },
			{ modifier: CTRL, key: 'i', vyxAction: '.vyx:Italic' },
			{ modifier: CTRL, key: 'u', vyxAction: '.vyx:Underline' },
			{ modifier: CTRL | SHIFT | ALT, key: 'V', dispatchAction: '.vyx:PasteSpecial', features: browser },
			{ modifier: CTRL | SHIFT, key: 'V', dispatchAction: '.vyx:PasteSpecial', features: apps },
			// It would switch on caret browsing there.
			{ modifier: NONE, key: 'F7', vyxAction: '.vyx:SpellingAndGrammarDialog', features: apps },
			{ modifier: SHIFT, key: 'F7', vyxAction: '.vyx:SpellOnline' },
			{ ...reading, modifier: CTRL | SHIFT, key: 'E', dispatchAction: 'switchtoedit' },

			{ modifier: NONE, key: 'F1', dispatchAction: 'showhelp' },
			{ modifier: ALT, key: 'F1', dispatchAction: 'focustonotebookbar' },
			{ modifier: NONE, key: 'F6', dispatchAction: 'focusnextregion' },
			{ modifier: SHIFT, key: 'F6', dispatchAction: 'focuspreviousregion' },
			{ modifier: CTRL, key: 'f', dispatchAction: 'home-search' },
			{ modifier: CTRL | ALT, key: 'p', dispatchAction: 'userlist' },
			{ modifier: CTRL, key: 'p', dispatchAction: 'print' },
			{ modifier: CTRL, key: 's', dispatchAction: 'save', dispatchData: 'keyboard' },
			// Only Command saves on a Mac.
			{ modifier: MACCTRL, key: 's', features: apple },
			// The engine would offer its templates.
			{ modifier: CTRL | SHIFT, key: 'N' },

			...inType('spreadsheet', [
				...pagingWhileReading,
				{ ...ofTabs, modifier: CTRL | SHIFT, key: 'PageUp', vyxAction: '.vyx:JumpToPrevTable' },
				{ ...ofTabs, modifier: CTRL | SHIFT, key: 'PageDown', vyxAction: '.vyx:JumpToNextTable' },
				// Elsewhere no key adds sheets to the selection.
				{ modifier: CTRL | SHIFT, key: 'PageUp', features: ~tabsKeybinds },
				{ modifier: CTRL | SHIFT, key: 'PageDown', features: ~tabsKeybinds },
				{ modifier: NONE, key: 'F4', dispatchAction: 'togglerelative' },
				{ modifier: NONE, key: 'F9', vyxAction: '.vyx:Calculate' },
				{ modifier: CTRL, key: ',', vyxAction: '.vyx:InsertCurrentDate' },
				{ modifier: CTRL, key: ';', vyxAction: '.vyx:InsertCurrentDate' },
				{ modifier: SHIFT, key: 'F10', dispatchAction: 'sheettabmenu', condition: isSheetTabFocused },
				{
					modifier: SHIFT,
					key: 'F10',
					dispatchAction: 'rowcolumnheadermenu',
					condition: () => !isSheetTabFocused() && (app.map.wholeColumnSelected || app.map.wholeRowSelected),
				},
			]),

			...inType('text', [
				...pagingWhileReading,
				ruler,
				// It would open a formula bar.
				{ modifier: NONE, key: 'F2' },
				{ modifier: NONE, key: 'F3', vyxAction: '.vyx:ExpandGlossary' },
				{ modifier: CTRL, key: 'F3' },
				{ modifier: NONE, key: 'F4', vyxAction: '.vyx:GraphicDialog' },
				{ modifier: SHIFT, key: 'F4', vyxAction: '.vyx:JumpToNextFrame' },
			]),

			...inType('presentation', [
				...slideKeys,
				{ modifier: NONE, key: 'F5', dispatchAction: 'presentation' },
				{ modifier: SHIFT, key: 'F5', dispatchAction: 'presentation-currentslide' },
			]),
			...inType('drawing', [
				...slideKeys,
				{ ...reading, modifier: NONE, key: 'Home', dispatchAction: 'firstpart' },
				{ ...reading, modifier: NONE, key: 'End', dispatchAction: 'lastpart' },
			]),

			// Files, windows and tabs: those of an app, or else the browser's
			{
				...withoutHint,
				modifier: CTRL,
				key: 'o',
				vyxAction: '.vyx:Open',
				features: features.fileLocalShortcuts,
			},
			{ modifier: CTRL, key: 'n', dispatchAction: 'backstage-new', features: features.backstage },
			{ ...passedOn, modifier: CTRL, key: 'n', features: browser },
			{
				...withoutHint,
				modifier: CTRL,
				key: 'w',
				vyxAction: '.vyx:CloseWin',
				features: apps & multiWindow & ~apple,
			},
			{ ...passedOn, modifier: CTRL, key: 'w', features: browser | apple },
			{ ...passedOn, modifier: CTRL, key: 't' },
			{ ...ofTabs, modifier: CTRL, key: 'PageDown', vyxAction: '.vyx:NextDocumentTab' },
			{ ...ofTabs, modifier: CTRL, key: 'PageUp', vyxAction: '.vyx:PreviousDocumentTab' },
			{ ...ofTabs, modifier: CTRL, key: 'Tab', vyxAction: '.vyx:RecentlyUsedDocumentTab' },
			{ ...passedOn, modifier: CTRL, key: 'm', features: apple },
			{ ...passedOn, modifier: CTRL, key: 'q', features: apple },
			{ ...passedOn, modifier: CTRL, key: '`', features: apple },
			// The developer tools. On a Mac, Option and I are a dead key.
			{ ...passedOn, modifier: CTRL | SHIFT, key: 'I', features: ~(apps | apple) },
			{ ...passedOn, modifier: CTRL | ALT, keyCode: 73, features: apple & ~apps },
			// The emoji picker
			{ ...passedOn, modifier: CTRL | MACCTRL, key: ' ', features: apple },
		],

		de: [
			{ modifier: NONE, key: 'F12', dispatchAction: 'saveas' },
			{ ...passedOn, modifier: CTRL | SHIFT, key: '`', features: apple },
			...inType('text', [{ modifier: CTRL | ALT, key: 's', dispatchAction: 'home-search' }]),
			...inType('spreadsheet', [
				{ modifier: SHIFT, key: 'F2', dispatchAction: 'insertcomment' },
				{ modifier: NONE, key: 'F5', dispatchAction: 'focusonaddressinput' },
			]),
		],
		// These two are exchanged there.
		da: [
			{ modifier: CTRL, key: 'b', dispatchAction: 'home-search' },
			{ modifier: CTRL, key: 'f', vyxAction: '.vyx:Bold' },
		],
	};
}

function inType(docType: DocumentType, rows: ShortcutDescriptor[]): ShortcutDescriptor[] {
	return rows.map((row) => ({ ...row, docType }));
}

function isSheetTabFocused(): boolean {
	return document.activeElement?.classList.contains('spreadsheet-tab') ?? false;
}
