/**
 * Moves that the client makes by itself, ahead of the server: by a screen where pages lie beside each other, and what
 * the features know to move. Each tells whether the move was made; the others are the engine's.
 */

import { takesKey } from '../../app/keyTable';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import { VYXKey } from '../../protocol/keys';
import { QFButtons, VYXModifier } from '../../protocol/modifiers';
import type { Keyboard } from './Keyboard';

const { SHIFT } = VYXModifier;
const { LEFT, RIGHT, PAGEUP, PAGEDOWN } = VYXKey;

export const localMoves = {
	/** `key` is the engine's key with its modifiers. */
	_pressMovesHere(this: Keyboard, event: KeyboardEvent, key: number): boolean {
		// What a double click selects isn't shown while a third one may come, and the key goes on from it.
		app.activeDocument?.mouseControl?.flushPendingClick();
		const moved =
			this._map.getWinId() === 0 &&
			(this._moveByScreenHere(key) ||
				(this._isCaretOfBrowser()
					? this._stepOverImageHere(event, key)
					: takesKey((taker) => taker.move?.(key), event)));
		if (moved) {
			event.preventDefault();
			this._map._textInput._afterOtherInput();
		}
		return moved;
	},

	/**
	 * Where pages lie beside each other, the next screen isn't as much further in the text as the screen is high. The
	 * caret keeps its place on the screen.
	 */
	_moveByScreenHere(this: Keyboard, key: number): boolean {
		const code = key & ~SHIFT;
		if (code !== PAGEUP && code !== PAGEDOWN) return false;
		const { activeLayout: layout } = app.activeDocument;
		if (layout?.type !== 'ViewLayoutMultiPage') return false;
		// While the key is held, the caret is still on its way from one screen to the next.
		const turned = this._turned?.input === app.file.inputSequence ? this._turned.place : undefined;
		if (!turned && !app.isOwnCursorInView()) return false;
		const { x1, center } = app.file.textCursor.rectangle;
		const place = turned ?? SimplePoint.fromCorePixels(new SimplePoint(x1, center[1]).vToArray());
		const height = layout.frameSize.pY;
		if (!layout.scroll(0, code === PAGEUP ? -height : height)) return false;
		const { x, y } = layout.canvasToDocumentPoint(place);
		for (const type of ['buttondown', 'buttonup'] as const) {
			this._map._docLayer._postMouseEvent(type, x, y, 1, QFButtons.left, key & SHIFT);
		}
		this._turned = { place, input: app.file.inputSequence };
		return true;
	},

	/** Whether the browser itself moves the caret, in the paragraph that a screen reader has. */
	_isCaretOfBrowser(this: Keyboard): boolean {
		return app.file.textCursor.visible && this._map._textInput.hasAccessibilitySupport();
	},

	_stepOverImageHere(this: Keyboard, event: KeyboardEvent, key: number): boolean {
		if (key !== LEFT && key !== RIGHT) return false;
		return this._map._textInput.stepOverAnchoredImage(key === LEFT ? -1 : 1, event);
	},
};
