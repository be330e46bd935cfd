/**
 * The client's own shortcuts by language, "default" for all. Every other shortcut is the engine's, which gets
 * the key. In one table, no key may mean two things on the same platform, in the same type of document and
 * mode of the view.
 */

import type { features as Features } from '../../initialization/featureflags';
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
	/** An action of the dispatcher. */
	dispatchAction?: string;
	/** False lets the browser or the system do what it does on this key. */
	preventDefault?: false;

	// Where it holds; everywhere by default
	docType?: DocumentType;
	viewType?: 'edit' | 'readonly';
	/** Bits of `Platform`. */
	features?: number;
}

const { NONE, CTRL, ALT, SHIFT, MACCTRL } = Mod;

/** The key is the browser's or the system's. */
const passedOn = { preventDefault: false } as const;

export function shortcutTables({ apple }: typeof Features): Record<string, ShortcutDescriptor[]> {
	return {
		default: [
			{ modifier: CTRL, key: 'b', vyxAction: '.vyx:Bold' },
			{ modifier: CTRL, key: 'i', vyxAction: '.vyx:Italic' },
			{ modifier: CTRL, key: 'u', vyxAction: '.vyx:Underline' },
			{ modifier: CTRL | SHIFT | ALT, key: 'v', dispatchAction: '.vyx:PasteSpecial' },
			{ modifier: CTRL | SHIFT, key: 'n' },
			{ modifier: MACCTRL, key: 's', features: apple },

			{
				docType: 'text',
				viewType: 'readonly',
				modifier: NONE,
				key: 'PageUp',
				dispatchAction: 'scrollpageup',
			},
			{
				docType: 'text',
				viewType: 'readonly',
				modifier: NONE,
				key: 'PageDown',
				dispatchAction: 'scrollpagedown',
			},
			// It would open a formula bar.
			{ docType: 'text', modifier: NONE, key: 'F2' },
			{ docType: 'text', modifier: NONE, key: 'F3', vyxAction: '.vyx:ExpandGlossary' },
			{ docType: 'text', modifier: CTRL, key: 'F3' },
			{ docType: 'text', modifier: NONE, key: 'F4', vyxAction: '.vyx:GraphicDialog' },
			{ docType: 'text', modifier: SHIFT, key: 'F4', vyxAction: '.vyx:JumpToNextFrame' },

			// Windows and tabs
			{ ...passedOn, modifier: CTRL, key: 'n' },
			{ ...passedOn, modifier: CTRL, key: 't' },
			{ ...passedOn, modifier: CTRL, key: 'w' },
			{ ...passedOn, modifier: CTRL, key: 'm', features: apple },
			{ ...passedOn, modifier: CTRL, key: 'q', features: apple },
			{ ...passedOn, modifier: CTRL, key: '`', features: apple },
			// The developer tools. On a Mac, Option and I are a dead key.
			{ ...passedOn, modifier: CTRL | SHIFT, key: 'i', features: ~apple },
			{ ...passedOn, modifier: CTRL | ALT, keyCode: 73, features: apple },
			// The emoji picker
			{ ...passedOn, modifier: CTRL | MACCTRL, key: ' ', features: apple },
		],
		de: [{ ...passedOn, modifier: CTRL | SHIFT, key: '`', features: apple }],
	};
}
