/**
 * Moves that the client makes by itself, ahead of the server: of the caret where it has the text, of the cell
 * cursor, and from slide to slide. Whoever moves brings the engine along. Each tells whether the move was made;
 * the others are the engine's.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { TavloTileLayer } from '../../layer/tile/sheets/TavloTileLayer';
import { VYXKey } from '../../protocol/keys';
import { KEY_MASK, QFButtons, VYXModifier } from '../../protocol/modifiers';
import type { Keyboard } from './Keyboard';

const { SHIFT, CTRL, ALT } = VYXModifier;
const { LEFT, RIGHT, UP, DOWN, PAGEUP, PAGEDOWN } = VYXKey;

export const localMoves = {
	/** `key` is the engine's key with its modifiers. */
	_pressMovesHere(this: Keyboard, event: KeyboardEvent, key: number): boolean {
		const moved =
			this._map.getWinId() === 0 &&
			(this._switchPartHere(event, key) ||
				this._moveCellCursorHere(key) ||
				this._moveByScreenHere(key) ||
				this._moveCaretHere(event, key));
		if (moved) {
			event.preventDefault();
			this._map._textInput._afterOtherInput();
		}
		return moved;
	},

	_switchPartHere(this: Keyboard, { keyCode }: KeyboardEvent, key: number): boolean {
		const isPageKey = key === PAGEUP || key === PAGEDOWN;
		if (!isPageKey || RenderManager.kind() !== 'slides' || app.file.textCursor.visible) return false;
		this._selectPartForKey(keyCode);
		return true;
	},

	_moveCellCursorHere(this: Keyboard, key: number): boolean {
		const steps = cellSteps.get(key & ~SHIFT);
		if (!steps || this._map.getDocType() !== 'spreadsheet') return false;
		const layer = this._map._docLayer as TavloTileLayer;
		const extend = (key & SHIFT) !== 0;
		if (!layer.canMoveCellCursorHere() || (extend && !layer.canExtendCellSelectionHere())) return false;
		const { columns = 0, rows = 0, pages } = steps;
		if (pages) {
			if (extend) layer.pageCellSelectionHere(pages);
			else layer.pageCellCursorHere(pages);
		} else {
			const mirrored = columns && layer.isTavloRTL() ? -columns : columns;
			if (extend) layer.extendCellSelectionHere(mirrored, rows);
			else layer.moveCellCursorHere(mirrored, rows);
		}
		return true;
	},

	/**
	 * Where pages lie beside each other, the next screen isn't as much further in the text as the screen is high. The
	 * caret keeps its place on the screen.
	 */
	_moveByScreenHere(this: Keyboard, key: number): boolean {
		const code = key & ~SHIFT;
		if (code !== PAGEUP && code !== PAGEDOWN) return false;
		const { activeLayout: layout } = app.activeDocument;
		if (layout?.type !== 'ViewLayoutMultiPage' || !app.isOwnCursorInView()) return false;
		const { x1, center } = app.file.textCursor.rectangle;
		const place = SimplePoint.fromCorePixels(new SimplePoint(x1, center[1]).vToArray());
		const height = layout.frameSize.pY;
		if (!layout.scroll(0, code === PAGEUP ? -height : height)) return false;
		const { x, y } = layout.canvasToDocumentPoint(place);
		for (const type of ['buttondown', 'buttonup'] as const) {
			this._map._docLayer._postMouseEvent(type, x, y, 1, QFButtons.left, key & SHIFT);
		}
		return true;
	},

	_moveCaretHere(this: Keyboard, event: KeyboardEvent, key: number): boolean {
		const code = key & KEY_MASK;
		const isSideways = code === LEFT || code === RIGHT;
		const step = code === LEFT || code === UP ? -1 : 1;
		const extend = (key & SHIFT) !== 0;
		const others = key & (CTRL | ALT);
		const input = this._map._textInput;
		// The browser moves the caret of the paragraph that the screen reader has.
		if (input.hasAccessibilitySupport()) {
			return isSideways && !extend && !others && input.stepOverAnchoredImage(step, event);
		}
		if (others) {
			const byWord = others === (Browser.mac ? ALT : CTRL);
			return isSideways && byWord && RenderManager.moveCaretByWord(step, extend);
		}
		if (isSideways) return RenderManager.moveCaretByCharacter(step, extend);
		return (code === UP || code === DOWN) && RenderManager.moveCaretByLine(step, extend);
	},
};

interface Steps {
	columns?: -1 | 1;
	rows?: -1 | 1;
	pages?: -1 | 1;
}

const cellSteps = new Map<number, Steps>([
	[LEFT, { columns: -1 }],
	[RIGHT, { columns: 1 }],
	[UP, { rows: -1 }],
	[DOWN, { rows: 1 }],
	[PAGEUP, { pages: -1 }],
	[PAGEDOWN, { pages: 1 }],
]);
