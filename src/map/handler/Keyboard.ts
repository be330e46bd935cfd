/**
 * The keys that type no text: those that move the caret, those held with Ctrl or Alt, and the shortcuts. What
 * is typed goes through the hidden text input, which has the focus while people work in the document.
 *
 * A key pressed there comes here first (`_onKeyDown`) and ends here when it was for the document; every other
 * key of the page reaches `_globalKeyEvent`.
 */

import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { Browser } from '../../dom/Browser';
import { isTextField } from '../../dom/textFields';
import { keyboardShortcuts } from '../commands/Shortcuts';
import type { DocumentView } from '../DocumentView';
import { ctrlCommands } from './ctrlCommands';
import { documentKeys } from './documentKeys';
import { isComposing, keyCodes } from './keyTables';

const topics = joinTopics(documentKeys, ctrlCommands);
type Topics = typeof topics;

export interface Keyboard extends Topics {}

export class Keyboard extends Handler {
	static {
		addTopics(Keyboard, topics);
	}

	/** Browser key codes of held keys whose press the engine has got. It gets their release too. */
	readonly _pressed = new Set<number>();
	/** The last Ctrl and Alt that went down together came from the AltGr key. */
	_altGrHeld = false;
	/** The last key of the document that was a shortcut; the page's listener leaves it alone. */
	_shortcutEvent?: KeyboardEvent;

	readonly _keyEventContainer = document.getElementById('document-container');

	constructor(map: DocumentView) {
		super(map);
		keyboardShortcuts.initialize(map);
	}

	addHooks(): void {
		const { signal } = this;
		const onDocumentKey = (event: KeyboardEvent) => this._onKeyDown(event);
		this._keyEventContainer?.addEventListener('keydown', onDocumentKey, { signal });
		this._keyEventContainer?.addEventListener('keyup', onDocumentKey, { signal });
		document.addEventListener('keydown', (event) => this._globalKeyEvent(event), { signal });
	}

	/** A key goes down or up in the document. */
	_onKeyDown(event: KeyboardEvent): void {
		if (this._map.uiManager.isUIBlocked() || isOverDocument(event.target)) return;
		if (this._map._debug.logKeyboardEvents) {
			app.console.log('keyboard handler:', event.type, event.key, event.charCode, event);
		}
		this._handleKeyEvent(event);
	}

	/** A key goes down anywhere on the page. */
	_globalKeyEvent(event: KeyboardEvent): void {
		// These mean something in the document. Without a connection, reloading is the way back to it.
		if (this._isBrowserReloadKey(event) && app.socket.connected()) event.preventDefault();
		if (this._map.uiManager.isUIBlocked() || event === this._shortcutEvent || isComposing(event)) return;
		if (keyboardShortcuts.processEvent(app.UI.language.fromURL, event)) return;
		if (document.activeElement === document.body) {
			// Nothing has the focus, as when a notice has just closed: the key is for the document.
			this._map.focus();
			if (this._map.hasFocus()) this._onKeyDown(event);
		} else if (this._passesShortcutToDocument(event)) {
			this._handleUndoRedoKey(event);
		}
	}

	/** The key that goes with letters for commands: Command on a Mac. */
	_isCtrlKey(event: KeyboardEvent): boolean {
		return Browser.mac || window.ThisIsTheiOSApp ? event.metaKey : event.ctrlKey;
	}

	_isBrowserReloadKey(event: KeyboardEvent): boolean {
		if (event.keyCode === keyCodes.F5) return true;
		return event.keyCode === keyCodes.R && this._isCtrlKey(event) && !event.altKey;
	}

	/** Undo works from the toolbar too, but not over the head of a field that has its own. */
	_passesShortcutToDocument(event: KeyboardEvent): boolean {
		return (
			!this._map.hasFocus() &&
			!event.altKey &&
			!event.defaultPrevented &&
			!this._isTextField(document.activeElement)
		);
	}

	_isTextField(element: Element | null): boolean {
		return isTextField(element);
	}
}

/** Pop-ups and the calendar stand in the document's element, and have keys of their own. */
function isOverDocument(target: EventTarget | null): boolean {
	return target instanceof Element && target.closest('.html-object, #datepicker') !== null;
}
