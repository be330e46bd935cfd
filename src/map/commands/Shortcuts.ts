/**
 * The client's own keyboard shortcuts, ahead of the engine's: `processEvent` finds the one that a key event
 * means and runs it. What there is stands in `shortcutTables.ts`.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../DocumentView';
import { Mod, type ShortcutDescriptor, shortcutTables } from './shortcutTables';

/** A shortcut's key on a US keyboard, for letters and digits. */
export function keyCodeOf(key = ''): number | undefined {
	return /^[a-z\d]$/i.test(key) ? key.toUpperCase().charCodeAt(0) : undefined;
}

class KeyboardShortcuts {
	/** By language; "default" holds for all. */
	definitions = new Map<string, readonly ShortcutDescriptor[]>();
	map?: DocumentView;

	initialize(map: DocumentView): void {
		this.map = map;
		this.definitions = new Map(Object.entries(shortcutTables(window.features)));
	}

	/** Runs the shortcut that the key event means; true when there is one. `language` may name a region. */
	processEvent(language: string, event: KeyboardEvent): boolean {
		if (event.type !== 'keydown') return false;
		const table = this.definitions.has(language) ? language : language.split('-')[0];
		const shortcut = this.findShortcut(table, event) ?? this.findShortcut('default', event);
		if (!shortcut) return false;
		const { vyxAction, dispatchAction, preventDefault = true } = shortcut;
		if (preventDefault) event.preventDefault();
		if (vyxAction) this.map?.sendVyxCommand(vyxAction);
		else if (dispatchAction) app.dispatcher?.dispatch(dispatchAction);
		return true;
	}

	findShortcut(table: string, event: KeyboardEvent): ShortcutDescriptor | undefined {
		const modifier = modifierOf(event);
		const docType = this.map?.getDocType();
		const viewType = this.map?.isEditMode() ? 'edit' : 'readonly';
		return this.definitions
			.get(table)
			?.find(
				(shortcut) =>
					shortcut.modifier === modifier &&
					(shortcut.key === event.key || (shortcut.keyCode ?? keyCodeOf(shortcut.key)) === event.keyCode) &&
					(!shortcut.docType || shortcut.docType === docType) &&
					(!shortcut.viewType || shortcut.viewType === viewType) &&
					(shortcut.features === undefined || window.detect(shortcut.features)),
			);
	}
}

export const keyboardShortcuts = new KeyboardShortcuts();

function modifierOf({ ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): number {
	const apple = window.detect(window.features.apple);
	return (
		((apple ? metaKey : ctrlKey) ? Mod.CTRL : 0) |
		(apple && ctrlKey ? Mod.MACCTRL : 0) |
		(altKey ? Mod.ALT : 0) |
		(shiftKey ? Mod.SHIFT : 0)
	);
}
