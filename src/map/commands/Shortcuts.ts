/**
 * The client's own keyboard shortcuts, ahead of the engine's: `processEvent` finds the one that a key event
 * means and runs it. What there is stands in `shortcutTables.ts`, and in the manifests of extensions.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../DocumentView';
import { Dispatcher } from './Dispatcher';
import { addExtensionShortcuts, isEngineShortcut, parseEngineShortcut } from './extensionShortcuts';
import { Mod, type ShortcutDescriptor, shortcutTables } from './shortcutTables';

/** A shortcut's key on a US keyboard, for letters and digits. */
export function keyCodeOf(key = ''): number | undefined {
	return /^[a-z\d]$/i.test(key) ? key.toUpperCase().charCodeAt(0) : undefined;
}

export class KeyboardShortcuts {
	/** By language; "default" holds for all. */
	definitions = new Map<string, ShortcutDescriptor[]>();
	map?: DocumentView;

	initialize(map: DocumentView): void {
		this.map = map;
		this.definitions = new Map(Object.entries(shortcutTables(window.features)));
	}

	/**
	 * Runs the shortcut that the key event means; true when there is one. `language` may name a region. A key that
	 * isn't for the document runs no command of the engine, nor does the browser make anything of it.
	 */
	processEvent(language: string, event: KeyboardEvent, isForDocument = true): boolean {
		if (event.type !== 'keydown') return false;
		const shortcut = this.findShortcut(this.tableOf(language), event) ?? this.findShortcut('default', event);
		if (!shortcut) return false;
		const { vyxAction, dispatchAction, dispatchData, preventDefault = true } = shortcut;
		const action = vyxAction ?? dispatchAction;
		if (preventDefault) event.preventDefault();
		if (!isForDocument && mayEdit(shortcut)) return true;
		if (!this.map?.isEditMode() && mayEdit(shortcut)) this.map?.uiManager.showViewModeAttention();
		// Commands go that way too: none may reach the document behind a question that waits for its answer.
		else if (action) Dispatcher.current().dispatchKey(action, dispatchData);
		app.console.debug(`handled keyboard shortcut: ${action ?? 'disabled'}`);
		return true;
	}

	/** What the client does on a shortcut of the engine, which then never gets it; "" for nothing at all. */
	actionAheadOf(shortcut: string, docType: string): string | undefined {
		const { modifier, key = '' } = parseEngineShortcut(shortcut) ?? {};
		const found = [this.tableOf(app.UI.language.fromURL), 'default']
			.flatMap((table) => this.definitions.get(table) ?? [])
			.find(
				(own) =>
					own.modifier === modifier &&
					own.key?.toLowerCase() === key.toLowerCase() &&
					(own.docType ?? docType) === docType &&
					own.viewType !== 'readonly' &&
					!own.condition &&
					isHere(own),
			);
		return found && (found.vyxAction ?? found.dispatchAction ?? '');
	}

	findShortcut(table: string, event: KeyboardEvent): ShortcutDescriptor | undefined {
		return this.shortcutsFor(table, event)[0];
	}

	/** There is never more than one: the tables are tested for it, and extensions are refused. */
	shortcutsFor(table: string, event: KeyboardEvent): ShortcutDescriptor[] {
		const modifier = modifierOf(event);
		const docType = this.map?.getDocType();
		const viewType = this.map?.isEditMode() ? 'edit' : 'readonly';
		const shortcuts = this.definitions.get(table) ?? [];
		return shortcuts.filter(
			(shortcut) =>
				shortcut.modifier === modifier &&
				(shortcut.key === event.key || (shortcut.keyCode ?? keyCodeOf(shortcut.key)) === event.keyCode) &&
				(!shortcut.docType || shortcut.docType === docType) &&
				(!shortcut.viewType || shortcut.viewType === viewType) &&
				isHere(shortcut) &&
				(!shortcut.condition || shortcut.condition()),
		);
	}

	/** Whether a key has a meaning in this type of document, at least now and then. */
	collidesWithExisting(docType: string | undefined, modifier: number, key: string): boolean {
		const own = ['default', this.tableOf(app.UI.language.fromURL)];
		const shortcuts = own.flatMap((table) => this.definitions.get(table) ?? []);
		const keyCode = keyCodeOf(key) ?? Number.NaN;
		return (
			isEngineShortcut(modifier, key) ||
			shortcuts.some(
				(shortcut) =>
					shortcut.modifier === modifier &&
					(shortcut.key?.toLowerCase() === key.toLowerCase() || shortcut.keyCode === keyCode) &&
					(!shortcut.docType || shortcut.docType === docType) &&
					isHere(shortcut),
			)
		);
	}

	/** For the document's extensions, once these are known. */
	applyExtensionKeybindings(): void {
		addExtensionShortcuts(this);
	}

	private tableOf(language: string): string {
		return this.definitions.has(language) ? language : language.split('-')[0];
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

/** Whether this platform has the shortcut. */
function isHere({ features }: ShortcutDescriptor): boolean {
	return features === undefined || window.detect(features);
}

/** Commands may change the document, and nobody knows what an extension does. */
function mayEdit({ vyxAction, dispatchAction = '', showViewModeAttention }: ShortcutDescriptor): boolean {
	return showViewModeAttention !== false && (vyxAction !== undefined || /^(ext|\.vyx):/.test(dispatchAction));
}
