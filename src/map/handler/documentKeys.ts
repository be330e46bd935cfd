/** What a key does in the document: as a rule, it goes to the engine together with its modifiers. */

import { keyTakers, takesKey } from '../../app/keyTable';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import type { KeyMessageType } from '../../layer/tile/messages/inputMessages';
import { VYXKey } from '../../protocol/keys';
import { VYXModifier } from '../../protocol/modifiers';
import { keyboardShortcuts } from '../commands/Shortcuts';
import type { Keyboard } from './Keyboard';
import { handleOnKeyDownKeys, isComposing, keyCodes, passiveKeys, toVYXKeyCode, zoomKeys } from './keyTables';

const { SHIFT, CTRL, ALT } = VYXModifier;

export const documentKeys = {
	/** One key event of the document. Where it isn't stopped, the page's listener gets it too. */
	_handleKeyEvent(this: Keyboard, event: KeyboardEvent): void {
		const { keyCode } = event;
		const isPress = event.type === 'keydown';
		// Held keys repeat their press. A first press that finds a record has lost its release to another window.
		const pressWasSent = !event.repeat && this._pressed.delete(keyCode);
		if (isComposing(event) || this._isSlideShowFullscreen()) return;
		app.idleHandler.notifyActive();

		if (this._isAltGr(event)) return;
		if (this._map.getWinId() !== 0) {
			this._passToWindow(event, pressWasSent);
			return;
		}
		if (isPress && takesKey((taker) => taker.beforeShortcuts?.(event), event)) return;
		if (keyboardShortcuts.processEvent(app.UI.language.fromURL, event)) {
			this._shortcutEvent = event;
			return;
		}
		if ((event.ctrlKey || event.metaKey) && this._handleCtrlCommand(event)) return;

		const key = engineKeyOf(event);
		if (isPress && key & (CTRL | ALT)) {
			// Key tips follow Alt, so the page hears of it too.
			if (this._map.isEditMode() || isModifierNavigationKey(keyCode)) this._sendPress(event, key);
			else event.preventDefault();
			return;
		}
		if (takesKey((taker) => taker.plainKey?.(event), event)) return;
		if (!this._map.isEditMode()) {
			if (isPress) this._pressWhileReading(event, key);
		} else if (isPress) {
			if (goesAsKey(event, key)) this._sendPress(event, key);
		} else if (pressWasSent) {
			this._postKey('up', 0, key);
		}
		// Tiles beyond the view wait until the typist rests.
		if (isPress) RenderManager.resetPreFetching();
		event.stopPropagation();
	},

	/** The text input has no line of its own to break: it hands Enter over. */
	pressEnter(this: Keyboard, withShift: boolean): void {
		this._pressed.add(keyCodes.ENTER);
		this._postKey('input', keyCodes.ENTER, VYXKey.RETURN | (withShift ? SHIFT : 0));
		this._map._textInput._afterOtherInput();
	},

	_sendPress(this: Keyboard, event: KeyboardEvent, key = engineKeyOf(event)): void {
		if (this._map.isEditMode() && this._pressMovesHere(event, key)) return;
		// In the paragraph that a screen reader has, the browser moves the caret along.
		const isSideways = key === VYXKey.LEFT || key === VYXKey.RIGHT;
		if (!isSideways || !this._map._textInput?.hasAccessibilitySupport()) event.preventDefault();
		this._pressed.add(event.keyCode);
		this._postKey('input', isForServer(key) ? keyCodes.SPACE : 0, key);
		// Who switches to another window with Alt and Tab wants to find this one as it was.
		if (!passiveKeys.has(event.key)) this._map._textInput?._afterOtherInput();
	},

	_postKey(this: Keyboard, type: KeyMessageType, charCode: number, key: number): void {
		this._map._docLayer?.postKeyboardEvent(type, charCode, key);
	},

	/** A view that doesn't edit can be moved in, searched and zoomed. */
	_pressWhileReading(this: Keyboard, event: KeyboardEvent, key: number): void {
		const { keyCode } = event;
		const zoomStep = zoomKeys.get(keyCode);
		if (
			(keyCode >= keyCodes.END && keyCode <= keyCodes.DOWN) ||
			keyTakers.first((taker) => taker.selects?.(key)) ||
			keyCode === keyCodes.F5 ||
			key === VYXKey.CONTEXTMENU
		) {
			this._sendPress(event, key);
		} else if (zoomStep) {
			app.zoomControl.zoomTo(app.zoomControl.level + zoomStep * (event.shiftKey ? 3 : 1), null, true);
		} else if (event.key.length === 1 && !event.altKey && this._map._docLayer) {
			this._map.uiManager.showViewModeAttention();
		}
	},

	/**
	 * Windows reports AltGr as Ctrl and Alt. What is typed with it arrives as text, and the key events that
	 * come with it are no commands. Macs have no such key: there the right Option is like the left one.
	 */
	_isAltGr(this: Keyboard, event: KeyboardEvent): boolean {
		if (Browser.mac || !event.altKey || !(event.ctrlKey || event.metaKey)) return false;
		if (event.location === KeyboardEvent.DOM_KEY_LOCATION_RIGHT && event.type === 'keydown') {
			this._altGrHeld = true;
			return true;
		}
		if (event.location === KeyboardEvent.DOM_KEY_LOCATION_LEFT) this._altGrHeld = false;
		return this._altGrHeld && event.location === KeyboardEvent.DOM_KEY_LOCATION_STANDARD;
	},
};

/** The engine's key code with its modifier bits. */
export function engineKeyOf(event: KeyboardEvent): number {
	const { key, keyCode, shiftKey, altKey } = event;
	const command = event.ctrlKey || event.metaKey;
	if (keyCode === keyCodes.F10 && shiftKey && !command && !altKey) return VYXKey.CONTEXTMENU;

	let modifier = (shiftKey ? SHIFT : 0) | (command ? CTRL : 0) | (altKey ? ALT : 0);
	if (keyCode === keyCodes.BACKSPACE && (Browser.mac || window.ThisIsTheiOSApp)) {
		if (modifier === CTRL) return VYXKey.DELETE_TO_BEGIN_OF_PARAGRAPH;
		// Option takes a word away there, as Ctrl does elsewhere.
		if (modifier === ALT) modifier = CTRL;
	}
	// Alt and a letter type a special character on a Mac.
	if (!command && keyCode >= keyCodes.NUM0 && keyCode !== keyCodes.F12) modifier &= ~ALT;

	// These two share their browser codes with other characters on many keyboards.
	if (key === '+') return VYXKey.ADD | modifier;
	if (key === '`') return VYXKey.QUOTELEFT | modifier;
	return toVYXKeyCode(keyCode) | modifier;
}

/**
 * Shift and the space bar select the row, or type a blank where a cell is being written. What is on its way may begin or
 * end that: then only the server knows, and gets the key with its character.
 */
function isForServer(key: number): boolean {
	if (key !== (VYXKey.SPACE | SHIFT)) return false;
	const { outbox } = app.socket;
	const isSurelyWriting = app.map._textInput._typed !== '' && outbox.isTypingLast;
	return outbox.isInputDue && !isSurelyWriting;
}

/** Cells that nobody writes in. The caret comes only with the answer to the first letter. */
const selectsRows = () => !app.file.textCursor.visible && !app.map._textInput._typed;

/** Whether the press goes out as a key. The text input sends what types or deletes text. */
function goesAsKey({ keyCode, shiftKey }: KeyboardEvent, key: number): boolean {
	if (key === VYXKey.CONTEXTMENU || key === VYXKey.DELETE_TO_BEGIN_OF_PARAGRAPH) return true;
	if (keyCode === keyCodes.SPACE) {
		const isInSheet = shiftKey && app.map.getDocType() === 'spreadsheet';
		return isInSheet && (selectsRows() || isForServer(key));
	}
	// The browser makes cut and paste of them.
	if (shiftKey && (keyCode === keyCodes.INSERT || keyCode === keyCodes.DELETE)) return false;
	// Without Shift, these are the browser's.
	if (shiftKey && (keyCode === keyCodes.F3 || keyCode === keyCodes.F12)) return true;
	return handleOnKeyDownKeys.has(keyCode);
}

/** With Ctrl or Alt, these move or select and change nothing. */
function isModifierNavigationKey(keyCode: number): boolean {
	return (
		(keyCode >= keyCodes.PAGEUP && keyCode <= keyCodes.DOWN) ||
		keyCode === keyCodes.TAB ||
		keyCode === keyCodes.A ||
		(keyCode >= keyCodes.F1 && keyCode <= keyCodes.F12)
	);
}
