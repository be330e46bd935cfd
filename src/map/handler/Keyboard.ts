/**
 * The keys that type no text: those that move the caret, those held with Ctrl or Alt, and the shortcuts. What
 * is typed goes through the hidden text input, which has the focus while people work in the document.
 *
 * A key pressed there comes here first (`_onKeyDown`) and ends here when it was for the document; every other
 * key of the page reaches `_globalKeyEvent`.
 */

import { keyboardOwner, takesKey } from '../../app/keyTable';
import type { JSDialogHost } from '../../control/jsdialog/host/JSDialogHost';
import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { Browser } from '../../dom/Browser';
import { isTextField } from '../../dom/textFields';
import type { SimplePoint } from '../../geometry/SimplePoint';
import { keyboardShortcuts } from '../commands/Shortcuts';
import type { KeyTips } from '../controls';
import type { DocumentView } from '../DocumentView';
import { ctrlCommands } from './ctrlCommands';
import { documentKeys } from './documentKeys';
import { holdsNothing, isComposing, keyCodes } from './keyTables';
import { localMoves } from './localMoves';
import { windowKeys } from './windowKeys';

const topics = joinTopics(documentKeys, ctrlCommands, localMoves, windowKeys);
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
	/** Where on the screen the caret stood when the page was turned last, and the input that took it on. */
	_turned?: { place: SimplePoint; input: number };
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
		// Ahead of whoever stops them
		document.addEventListener('keydown', (event) => this._hideTooltipOnPaging(event), {
			signal,
			capture: true,
		});
		document.addEventListener('keyup', (event) => this._globalKeyUp(event), { signal, capture: true });
		document.addEventListener('mousedown', () => this._globalMouseDown(), { signal, capture: true });
	}

	/** A key goes down or up in the document. */
	_onKeyDown(event: KeyboardEvent): void {
		if (this._map.uiManager.isUIBlocked() || isOverDocument(event.target)) return;
		if (keyboardOwner()) return;
		this._map._debug.panel?.onDocumentKey(event);
		this._handleKeyEvent(event);
	}

	/** A key goes down anywhere on the page, and the document hasn't used it up. */
	_globalKeyEvent(event: KeyboardEvent): void {
		// These mean something in the document. Without a connection, reloading is the way back to it.
		if (this._isBrowserReloadKey(event) && app.socket.connected()) event.preventDefault();
		if (this._map.uiManager.isUIBlocked() || isComposing(event)) return;
		for (const tips of keyTips()) tips.onDocumentKeyDown(event);
		if (event === this._shortcutEvent) return;
		const { jsdialog } = this._map;
		if (jsdialog?.hasKeyboard()) {
			this._keyInWindow(event, jsdialog);
			return;
		}
		if (isInForm(event.target) || this._map.backstageView?.isOpen()) {
			this._keyBesideDocument(event);
			return;
		}
		if (!this._isAltGr(event) && keyboardShortcuts.processEvent(app.UI.language.fromURL, event)) return;

		if (jsdialog?.dialogs.size && !this._map.hasFocus() && !event.defaultPrevented) {
			if (jsdialog.handleKeyEvent(event)) event.preventDefault();
			// While nothing has the focus, the other keys are for the document.
			if (event.defaultPrevented || document.activeElement !== document.body) return;
		}
		const comment = app.definitions.Comment?.isAnyEdit();
		const isInComment = comment?.container.contains(document.activeElement);
		if (comment && !isInComment && event.ctrlKey && event.key === 'Enter') comment.onCommentKeyDown(event);

		if (this._passesShortcutToDocument(event)) {
			if (takesKey((taker) => taker.besideDocument?.(event), event)) return;
			if (this._handleUndoRedoKey(event)) return;
		}
		const owner = keyboardOwner();
		if (owner) {
			owner.ownKey?.(event);
		} else if (document.activeElement === document.body && !comment && !this._isDocumentCovered()) {
			// Nothing has the focus, as when a notice has just closed: the key is for the document.
			this._map.focus();
			if (this._map.hasFocus()) this._onKeyDown(event);
		}
	}

	private _keyInWindow(event: KeyboardEvent, jsdialog: JSDialogHost): void {
		if (event.defaultPrevented) return;
		if (jsdialog.handleKeyEvent(event)) event.preventDefault();
		else this._keyBesideDocument(event);
	}

	/**
	 * What a window, the control of a form or the backstage leaves may be a shortcut of the client's, such as F6. Nothing of it reaches
	 * the document.
	 */
	private _keyBesideDocument(event: KeyboardEvent): void {
		if (event.defaultPrevented) return;
		// Paging and the like are for the widget, which has no listener for what the browser does.
		const isForWidget = holdsNothing(event) && !/^F\d/.test(event.key);
		if (isForWidget || this._isAltGr(event)) return;
		keyboardShortcuts.processEvent(app.UI.language.fromURL, event, false);
	}

	/** What it explains moves away under it. */
	_hideTooltipOnPaging({ keyCode }: KeyboardEvent): void {
		if (keyCode === keyCodes.PAGEUP || keyCode === keyCodes.PAGEDOWN) this._map.tooltip?.dismiss();
	}

	_globalKeyUp(event: KeyboardEvent): void {
		if (this._map.uiManager.isUIBlocked()) return;
		for (const tips of keyTips()) {
			if (document.activeElement !== tips.accessibilityInputElement) tips.onDocumentKeyUp(event);
		}
	}

	_globalMouseDown(): void {
		for (const tips of keyTips()) tips.onDocumentMouseDown();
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
			!isTextField(document.activeElement) &&
			!this._isDocumentCovered() &&
			!app.definitions.Comment?.isAnyEdit()
		);
	}

	_isSlideShowFullscreen(): boolean {
		const { slideShow, slideShowPresenter } = this._map;
		return Boolean(slideShow?.fullscreen || slideShowPresenter?._checkAlreadyPresenting());
	}

	private _isDocumentCovered(): boolean {
		return this._isSlideShowFullscreen() || Boolean(this._map.backstageView?.isOpen());
	}
}

/** Those of the ribbon and of the classic toolbar, where they are. */
function keyTips(): KeyTips[] {
	const { notebookbarAccessibility, compactViewAccessibility } = app.UI;
	return [notebookbarAccessibility, compactViewAccessibility].filter((tips) => tips !== undefined);
}

/** Pop-ups, the calendar and the debug panel stand in the document's element, and have keys of their own. */
function isOverDocument(target: EventTarget | null): boolean {
	const isOver =
		target instanceof Element && target.closest('.html-object, #datepicker, #debug-panel') !== null;
	return isOver || isInForm(target);
}

/** Forms of slides are filled in where they stand. */
function isInForm(target: EventTarget | null): boolean {
	return target instanceof Element && target.closest('.vector-form-control') !== null;
}
