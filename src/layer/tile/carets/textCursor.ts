/**
 * This view's text caret. What the server reports of it becomes the record `app.file.textCursor`, and "caretreported"
 * tells everybody who goes by it. `caretInSight.ts` has how the view follows.
 */

import { sendInput } from '../../../app/connection/sendInput';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { DropCaretSection } from '../../../canvas/sections/carets/DropCaretSection';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
import { app, type TextCursor, type TextPosition } from '../../../core/app';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { type CursorReport, textSelection } from '../../../protocol/cursors';
import { textCaret } from '../../../protocol/input';
import { EMPTY, type RawRectangle, readRectangle } from '../../../protocol/rectangles';
import { LocalCaret } from '../../LocalCaret';
import { Cursor } from '../../marker/Cursor';
import type { CanvasTileLayer } from '../CanvasTileLayer';
import { isAtToolbar, isKeyboardFree } from './freeKeyboard';

export const textCursor = {
	/** "invalidatecursor:": the caret moved, or an input of this view has been answered. */
	_onInvalidateCursorMsg(this: CanvasTileLayer, report: CursorReport): void {
		const place = readRectangle(report.rectangle ?? '');
		// Where a dragged selection would land; the caret stays.
		if (report.dropPosition) {
			if (place) DropCaretSection.showAt(new SimpleRectangle(...this._getEditCursorRectangle(place)));
			else if (report.rectangle === EMPTY) DropCaretSection.hide();
			return;
		}
		DropCaretSection.hide();
		// Each is told of every report.
		const isTypedAhead = RenderManager.keepPredictedCaret(report);
		const move = LocalCaret.ahead();
		const isAhead = LocalCaret.isAhead(report) || isTypedAhead;
		// What the client has selected itself shows already, along the letters.
		const isKnown = move !== undefined && isWhereShown(report);
		for (const textMsg of LocalCaret.takeHeld()) {
			if (!isKnown || !textMsg.startsWith(textSelection.prefix)) this._onSelectionMessage(textMsg);
		}
		if (!place) {
			app.console.error('Caret report without a rectangle:', report.rectangle);
			return;
		}

		const before = app.file.textCursor;
		if (!isAhead) {
			app.file.textCursor = { ...before, ...readCaret(report, place) };
			this._placeCaret();
		}

		const editor = Number(report.editorViewId ?? -1);
		const isOwn = (editor === -1 ? Number(report.viewId) : editor) === this._viewId;
		const hasMoved = !isAhead && (before.reported?.some((value, at) => value !== place[at]) ?? false);
		const input = Number(report.inputSequence ?? 0);
		// Later reports that name the same input are about something else.
		const answersInput = input > this._answeredInput;
		this._answeredInput = input;
		const news = { isOwn, hasMoved, answersInput };
		this._map.fire('caretreported', news);

		// The caret came back to a view that was busy elsewhere: typing goes to the document again.
		const isBack = isOwn && before.visible && !this._map.editorHasFocus();
		if (isBack && !this._map.tavloInputBarHasFocus()) this._map.fire('editorgotfocus');
		this._followReport(before, news);
		// Who has gone on to a toolbar since they typed stays there.
		this._onUpdateCursor(false, isOwn && !(answersInput && isAtToolbar()));
	},

	/** Where the tiles show what was reported: the cell with the caret may lie elsewhere now. */
	_placeCaret(this: CanvasTileLayer): void {
		const { textCursor } = app.file;
		if (!textCursor.reported) return;
		textCursor.rectangle = new SimpleRectangle(...this._getEditCursorRectangle(textCursor.reported));
	},

	/** "cursorvisible:" */
	_onCursorVisibleMsg(this: CanvasTileLayer, visible: boolean): void {
		const appears = visible && !app.file.textCursor.visible;
		if (appears) this._map._textInput.caretAppeared();
		if (!visible) for (const textMsg of LocalCaret.release()) this._onSelectionMessage(textMsg);
		app.setCursorVisibility(visible);
		// A new session repeats what is known: whoever reads elsewhere stays there.
		this._onUpdateCursor(appears && this._reachToCaret(), appears);
		app.events.fire('TextCursorVisibility', { visible });
	},

	/**
	 * Shows the caret where it is now, and scrolls to it unless `scroll` is false; with "line" no further than its
	 * line needs. Only what this view has done takes the keyboard.
	 */
	_onUpdateCursor(this: CanvasTileLayer, scroll: boolean | 'line' = true, takesKeyboard = false): void {
		// In a sheet the caret shows before its place is told: it is still in the cell that was written in before.
		if (scroll && !this.isTavlo()) this._bringCaretIntoSight(scroll);
		this._updateCursorAndOverlay(takesKeyboard);
		TextCursorSection.updateVisibilities();
	},

	/** Shows or hides the caret. The document gets the keyboard with it, unless somebody types elsewhere. */
	_updateCursorAndOverlay(this: CanvasTileLayer, takesKeyboard = true): void {
		const map = this._map;
		const input = map._textInput;
		const isInText = app.file.textCursor.visible || RenderManager.hasOpenedText();
		const shows = isInText && map.editorHasFocus() && !map.isSearching() && map.isEditMode();
		if (shows) {
			this._updateCursorPos();
			input.showCursor();
			if (input.takeKeyboardRequest()) map.focus(true);
			else if (takesKeyboard && isKeyboardFree()) map.focus();
		} else {
			input.hideCursor();
		}
		input.update();

		const { docTarget } = map.options;
		if (docTarget) {
			map.options.docTarget = '';
			this.goToTarget(docTarget);
		}
	},

	/** The caret marker goes to the caret; it is made the first time. */
	_updateCursorPos(this: CanvasTileLayer): void {
		const { rectangle } = app.file.textCursor;
		if (this._cursorMarker) this._cursorMarker.setRectangle(rectangle);
		else this._cursorMarker = new Cursor(rectangle, this._map);
	},

	/** The user is back at a page that has lost its connection. */
	_noteReturn(this: CanvasTileLayer): void {
		this._caretAtReturn = app.file.textCursor;
	},

	/**
	 * The view of a new session has its caret at the start. True when it was brought back to its place. What people have
	 * done since their return is sent again behind that, so it begins where they found the caret then.
	 */
	_returnToCaret(this: CanvasTileLayer, isSinceReturn = false): boolean {
		const caret = (isSinceReturn && this._caretAtReturn) || app.file.textCursor;
		const { reported, rectangle, object, logical } = caret;
		// Elsewhere the click could select something, or put what is typed next in a wrong place.
		if (!this.isPennar() || !reported) return false;
		const version = RenderManager.textVersion();
		if (version === undefined || object === undefined || !logical) this._clickInto(rectangle);
		// Others may have written ahead of it meanwhile, and other letters stand there now.
		else sendInput(textCaret.write({ object, ...logical, version }));
		return true;
	},

	_clickInto(this: CanvasTileLayer, { center: [x, y] }: SimpleRectangle): void {
		this._postMouseEvent('buttondown', x, y, 1, app.QFButtons.left, 0);
		this._postMouseEvent('buttonup', x, y, 1, app.QFButtons.left, 0);
	},
};

/** Whether the report has caret and anchor at the places in the text where they are shown. */
function isWhereShown({ paragraph, index, anchorParagraph, anchorIndex }: CursorReport): boolean {
	const { logical, anchor } = app.file.textCursor;
	const reported = [textPosition(paragraph, index), textPosition(anchorParagraph, anchorIndex)];
	return JSON.stringify(reported) === JSON.stringify([logical, anchor]);
}

function readCaret(report: CursorReport, reported: RawRectangle): Partial<TextCursor> {
	return {
		reported,
		logical: textPosition(report.paragraph, report.index),
		anchor: textPosition(report.anchorParagraph, report.anchorIndex),
		object: wholeNumber(report.object),
		link: report.hyperlink,
		isAtMisspelling: Number(report.mispelledWord ?? 0) !== 0,
		formWindow: report.controlEvent ? report.windowId : undefined,
	};
}

function textPosition(paragraph: unknown, index: unknown): TextPosition | undefined {
	const place = { paragraph: wholeNumber(paragraph), index: wholeNumber(index) };
	return place.paragraph === undefined || place.index === undefined ? undefined : (place as TextPosition);
}

/** Of a number or its digits. */
function wholeNumber(value: unknown): number | undefined {
	const number = Number.parseInt(String(value), 10);
	return Number.isNaN(number) ? undefined : number;
}
