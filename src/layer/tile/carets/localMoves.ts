/** Moves of the caret that the client makes itself, where it knows the text. The server hears of them, and follows. */

import { sendLatestInput } from '../../../app/connection/sendInput';
import { app, type TextPosition } from '../../../core/app';
import { textCaret } from '../../../protocol/input';
import type { RawRectangle } from '../../../protocol/rectangles';
import { LocalCaret } from '../../LocalCaret';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** Where the caret goes, in the server's twips. */
export interface ShownCaret {
	object: number;
	caret: TextPosition;
	rectangle: RawRectangle;
	/** The other end of what is selected, and all of that. */
	anchor?: TextPosition;
	selected: readonly RawRectangle[];
	byPointer: boolean;
	/** By what somebody else has written. The view goes along. */
	isPushed?: boolean;
	/** Of the pages that the place was found on. */
	version?: number;
}

export const localMoves = {
	_moveCaretHere(this: CanvasTileLayer, move: ShownCaret): void {
		const { object, caret, anchor, byPointer, version } = move;
		sendLatestInput(
			textCaret.write({
				object,
				...caret,
				...(anchor && { anchorparagraph: anchor.paragraph, anchorindex: anchor.index }),
				version,
			}),
		);
		const { inputSequence } = app.file;
		const { _textInput, contextToolbar } = this._map;
		if (byPointer) {
			this._lastMouseInput = inputSequence;
			this._clearSearchResults();
			_textInput._afterOtherInput();
		}
		contextToolbar?.setLastInputEventType(
			byPointer ? { input: 'mouse', type: 'buttondown' } : { input: 'key', type: 'input' },
		);
		this._isCaretByPointer = byPointer;
		LocalCaret.moved({ object, caret, sequence: inputSequence });
		this._showCaretHere(move);
	},

	/** Until the server says anything else. */
	_showCaretHere(this: CanvasTileLayer, move: ShownCaret): void {
		const { object, caret, anchor, rectangle, selected, isPushed } = move;
		const before = app.file.textCursor;
		const reported = rectangle.map(Math.round) as RawRectangle;
		app.file.textCursor = { ...before, reported, logical: caret, anchor, object };
		this._placeCaret();
		if (selected.length || before.anchor) this.showTextSelection(selected);
		this._map.fire('caretreported', { isOwn: true, hasMoved: true, answersInput: false });
		if (isPushed) this._stayWithText(before);
		this._onUpdateCursor(!isPushed && this._reachToCaret());
	},
};
