/**
 * The mouse and the keyboard on their way to the server. Who takes the input decides what it means; here it
 * becomes a message with a number. Typed text leaves through the hidden text input.
 */

import { sendInput } from '../../../app/connection/sendInput';
import { app } from '../../../core/app';
import { Browser } from '../../../dom/Browser';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { key, mouse, windowKey } from '../../../protocol/input';
import { VYXKey } from '../../../protocol/keys';
import { QFButtons, VYXModifier } from '../../../protocol/modifiers';
import { Cursor } from '../../marker/Cursor';
import type { CanvasTileLayer } from '../CanvasTileLayer';
import { noteWholeLines } from '../sheets/wholeRows';

export type MouseMessageType = 'buttondown' | 'buttonup' | 'move';
export type KeyMessageType = 'input' | 'up';

const { SHIFT, CTRL, ALT } = VYXModifier;

/** What Mac users press, and the engine's key for it. The Command key arrives as Ctrl. */
const macKeys = new Map(
	[
		[CTRL + VYXKey.UP, CTRL + VYXKey.HOME],
		[CTRL + VYXKey.DOWN, CTRL + VYXKey.END],
		[CTRL + VYXKey.LEFT, VYXKey.HOME],
		[CTRL + VYXKey.RIGHT, VYXKey.END],
		[ALT + VYXKey.LEFT, CTRL + VYXKey.LEFT],
		[ALT + VYXKey.RIGHT, CTRL + VYXKey.RIGHT],
	].flatMap(([pressed, sent]) => [
		[pressed, sent],
		[pressed + SHIFT, sent + SHIFT],
	]),
);

/** What the engine gets for a key with its modifier bits. */
export function forMac(key: number): number {
	return Browser.mac ? (macKeys.get(key) ?? key) : key;
}

export const inputMessages = {
	/** `x` and `y` are document twips, `buttons` and `modifier` the engine's bits. */
	_postMouseEvent(
		this: CanvasTileLayer,
		type: MouseMessageType,
		x: number,
		y: number,
		count: number,
		buttons: number,
		modifier: number,
	): void {
		const map = this._map;
		if (!map._docLoaded) return;
		if (type === 'buttondown') app.definitions.objects?.ClassicTableContext.noteInputSent();
		// Who writes a formula only presses cells, or drags over them.
		const isHover = type === 'move' && buttons === 0;
		if (isHover && map.tavloInputBarHasFocus()) return;
		if (this.isTavlo() && buttons === QFButtons.left) {
			this._mousePressedDuringCellEdit = app.file.textCursor.visible;
		}
		map.contextToolbar?.setLastInputEventType({ input: 'mouse', type });
		const message = mouse.write({ type, x: Math.round(x), y: Math.round(y), count, buttons, modifier });
		// A hover move has no number: it may overtake typed text that still waits to go out.
		if (isHover) {
			app.socket.sendMessage(message);
		} else {
			sendInput(message);
			this._lastMouseInput = app.file.inputSequence;
		}
		if (type === 'buttonup') this._openPageLink(new SimplePoint(x, y));
		if (type === 'buttondown') this._clearSearchResults();

		// Who presses somewhere follows nobody else any more. A preview is only looked at.
		if (type === 'move' || this._viewId === undefined || window.mode.isInteractivePreview()) return;
		map.userList.followUser(this._viewId, false);
	},

	/** `keyCode` is the engine's key code with its modifier bits. */
	postKeyboardEvent(this: CanvasTileLayer, type: KeyMessageType, charCode: number, keyCode: number): void {
		const map = this._map;
		if (!map._docLoaded) return;
		if (type === 'input') app.definitions.objects?.ClassicTableContext.noteInputSent();
		this._mousePressedDuringCellEdit = false;
		keyCode = forMac(keyCode);
		map.contextToolbar?.setLastInputEventType({ input: 'key', type });
		const trace = app.socket.createCompleteTraceEvent?.('K.TileSectionManager.postKeyboardEvent', {
			type,
			charCode,
		});
		const windowId = map.getWinId();
		if (windowId === 0) {
			if (this.isTavlo() && type === 'input') {
				// Before the server has selected them.
				if (keyCode === VYXModifier.CTRL + VYXKey.SPACE) noteWholeLines(map, { columns: true });
				const isRow = keyCode === VYXModifier.SHIFT + VYXKey.SPACE && !app.file.textCursor.visible;
				if (isRow) noteWholeLines(map, { rows: true });
			}
			sendInput(key.write({ type, char: charCode, key: keyCode }));
			map._textInput?.noteKeySequence?.(keyCode, app.file.inputSequence, type);
		} else {
			app.socket.sendMessage(windowKey.write({ id: String(windowId), type, char: charCode, key: keyCode }));
		}
		trace?.finish();
	},

	/** "mousepointer:": the pointer that the server wants over the document. */
	_onMousePointerMsg(this: CanvasTileLayer, name: string): void {
		// Anything else than a plain name could have the browser fetch a picture from elsewhere.
		this._coreMousePointer = Cursor.getCustomCursor(name) ?? (/^[a-z-]*$/.test(name) ? name : '');
		app.activeDocument.mouseControl.onEnginePointer();
	},
};
