/**
 * The keyboard in painted windows. Keys and typed text go through the document's text input, which names the window
 * that has the keyboard. Where that takes no text, the window has an input of its own: before the document is open,
 * when nobody may write in it, and when it holds the paragraph that a screen reader reads out.
 */

import { sendInput } from '../../app/connection/sendInput';
import { app } from '../../core/app';
import { isKeyboardFree } from '../../layer/tile/carets/freeKeyboard';
import { forMac } from '../../layer/tile/messages/inputMessages';
import type { MapEvents } from '../../map/events';
import { isComposing } from '../../map/handler/keyTables';
import { makesText, windowKeyOf } from '../../map/handler/windowKeys';
import { textInput, windowKey } from '../../protocol/input';
import type { PaintedDialog, QfkDialog } from './QfkDialog';

export const focus = {
	isCursorVisible(this: QfkDialog, id: number): boolean {
		return this._dialogs.get(id)?.cursorVisible ?? false;
	},

	/** With `acceptInput`, the on-screen keyboard comes too. */
	focus(this: QfkDialog, id: number, acceptInput?: boolean): void {
		const map = this._map;
		map.setWinId(id);
		const dialog = this._dialogs.get(id);
		if (!dialog) return;
		const takesText = map._textInput && map.isEditMode() && !map._textInput.hasAccessibilitySupport();
		if (takesText) map.focus(acceptInput);
		else dialog.keyInput.focus({ preventScroll: true });
	},

	_takeKeyboard(this: QfkDialog, id: number, acceptInput?: boolean): void {
		this._map.fire('changefocuswidget', { winId: id, dialog: this, acceptInput });
	},

	/** The server may speak up at any time: who writes in a field of the page goes on there. */
	_offerKeyboard(this: QfkDialog, id: number, acceptInput?: boolean): void {
		if (this._isKeyboardFree()) this._takeKeyboard(id, acceptInput);
		else this._map.setWinId(id);
	},

	/** A window has closed: the one below it goes on, or the document. */
	_returnKeyboard(this: QfkDialog): void {
		const below = this._fromTop().find(({ frame }) => !frame.hidden);
		if (below) {
			this._offerKeyboard(below.id, below.cursorVisible || undefined);
			return;
		}
		const isFree = this._isKeyboardFree();
		this._map.fire('editorgotfocus');
		if (isFree) this._map.focus();
	},

	_isKeyboardFree(this: QfkDialog): boolean {
		const isOwn = this._map.hasFocus() || document.activeElement?.closest('.painted-window');
		return isOwn ? document.hasFocus() : isKeyboardFree();
	},

	_changeFocusWidget(this: QfkDialog, { winId, acceptInput }: MapEvents['changefocuswidget']): void {
		if (winId === 0) this._onEditorGotFocus();
		else this.focus(winId, acceptInput);
	},

	_onEditorGotFocus(this: QfkDialog): void {
		for (const { cursor } of this._dialogs.values()) cursor.hidden = true;
	},

	_updateDialogCursor(this: QfkDialog, dialog: PaintedDialog, [x, y, , height]: number[]): void {
		const { cursor, keyInput, cursorVisible, id } = dialog;
		// An input method opens its list there.
		for (const { style } of [cursor, keyInput]) Object.assign(style, { left: `${x}px`, top: `${y}px` });
		(cursor.firstElementChild as HTMLElement).style.height = `${height}px`;
		cursor.hidden = !cursorVisible;
		// Some fields hide their cursor at each key: the on-screen keyboard stays up then.
		const isWriting = cursorVisible && this._map.getWinId() === id;
		if (isWriting && !this._map.canAcceptKeyboardInput()) this._offerKeyboard(id, true);
	},

	/** What the window's own input gets. */
	_listenForKeys(this: QfkDialog, dialog: PaintedDialog): void {
		const { keyInput } = dialog;
		const id = String(dialog.id);
		const pressed = new Set<string>();
		const onKey = (event: KeyboardEvent) => {
			event.stopPropagation();
			const isPress = event.type === 'keydown';
			if (isComposing(event) || (isPress ? makesText(event) : !pressed.delete(event.code))) return;
			event.preventDefault();
			if (isPress) pressed.add(event.code);
			if (isPress && event.key === 'Escape' && !dialog.child) {
				this._onUserClose(dialog.id);
				return;
			}
			const key = forMac(windowKeyOf(event));
			app.socket.sendMessage(windowKey.write({ id, type: isPress ? 'input' : 'up', char: 0, key }));
		};
		const sendText = () => {
			const text = keyInput.value;
			keyInput.value = '';
			if (text) sendInput(textInput.write({ id, text }));
		};
		keyInput.addEventListener('keydown', onKey);
		keyInput.addEventListener('keyup', onKey);
		keyInput.addEventListener('compositionend', sendText);
		keyInput.addEventListener('input', (event) => {
			if (!(event as InputEvent).isComposing) sendText();
		});
	},
};
