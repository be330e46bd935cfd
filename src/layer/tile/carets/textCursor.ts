/** This view's text caret: where the server says it is, whether it shows, and the view that follows it. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { CSections } from '../../../canvas/CSections';
import { DropCaretSection } from '../../../canvas/sections/carets/DropCaretSection';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
import type { ScrollSection } from '../../../canvas/sections/scrolling/ScrollSection';
import { URLPopUpSection } from '../../../canvas/sections/URLPopUpSection';
import { app, type TextPosition } from '../../../core/app';
import { isTextField } from '../../../dom/textFields';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { CursorReport } from '../../../protocol/cursors';
import { EMPTY, readRectangle } from '../../../protocol/rectangles';
import { LocalCaret } from '../../LocalCaret';
import { Cursor } from '../../marker/Cursor';
import { TextSelections } from '../../TextSelections';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** Milliseconds in which a followed link may move the caret. */
const FOLLOW_JUMP_TIME = 2000;

export const textCursor = {
	/** "invalidatecursor:": the caret moved, or an input of this view has been answered. */
	_onInvalidateCursorMsg(this: CanvasTileLayer, report: CursorReport): void {
		const editor = Number(report.editorViewId ?? -1);
		const isOwn = (editor === -1 ? Number(report.viewId) : editor) === this._viewId;
		const jumps = isOwn && performance.now() < this._followCursorJumpUntil;
		if (isOwn) this._followCursorJumpUntil = 0;
		const place = readRectangle(report.rectangle ?? '');
		// Where a dragged selection would land; the caret stays.
		if (report.dropPosition) {
			if (place) DropCaretSection.showAt(new SimpleRectangle(...this._getEditCursorRectangle(place)));
			else if (report.rectangle === EMPTY) DropCaretSection.hide();
			return;
		}
		DropCaretSection.hide();
		if (!place) app.console.error('Caret report without a rectangle:', report.rectangle);
		const { contextToolbar } = this._map;
		if (contextToolbar?.hiddenForDrag) contextToolbar.endDrag();
		const keepsPredicted = RenderManager.keepPredictedCaret(report);
		for (const textMsg of LocalCaret.takeHeld()) this._onSelectionMessage(textMsg);
		if (!place) return;
		this._cursorAtMispelledWord = Number(report.mispelledWord ?? 0) !== 0;
		this._formID = report.controlEvent ? report.windowId : undefined;
		const linkBefore = this._map.hyperlinkUnderCursor;
		this._map.hyperlinkUnderCursor = report.hyperlink;

		const { textCursor } = app.file;
		const before = this.lastCursorPos;
		const wasInSight = before && app.isRectangleVisibleInTheDisplayedArea(before.toArray());
		if (!keepsPredicted) {
			textCursor.rectangle = new SimpleRectangle(...this._getEditCursorRectangle(place));
			textCursor.logical = textPosition(report.paragraph, report.index);
			textCursor.anchor = textPosition(report.anchorParagraph, report.anchorIndex);
			textCursor.object = wholeNumber(report.object);
		}
		const caret = textCursor.rectangle;
		this.lastCursorPos = caret.clone();
		if (this.isPennar()) app.sectionContainer.onCursorPositionChanged(isOwn);

		// The caret came back to a view that was busy elsewhere: typing goes to the document again.
		if (isOwn && textCursor.visible && !this._map.editorHasFocus() && !this._map.tavloInputBarHasFocus()) {
			this._map.fire('editorgotfocus');
		}

		const moved = before && !before.equals(caret.toArray());
		this._showLink(moved || !before || !isSameLink(linkBefore, report.hyperlink));
		const follows = isOwn && (moved || jumps) && !this._mousePressedDuringCellEdit && !isCommentRemoved();
		const input = Number(report.inputSequence ?? 0);
		// Later reports that name the same input are about something else.
		const answersInput = input > this._answeredInput;
		this._isCaretByPointer = !jumps && answersInput && input <= this._lastMouseInput;
		this._answeredInput = input;
		// What another person's edit pushes up or down stays where it is read, if it was in sight. Where pages lie
		// side by side, each has its place on the screen.
		const isMultiPage = app.activeDocument.activeLayout.type === 'ViewLayoutMultiPage';
		const pushed = wasInSight && !isOwn && !isMultiPage ? caret.pY1 - before.pY1 : 0;
		// Who has gone on to a toolbar since they typed stays there.
		const takesKeyboard = isOwn && !this._isReplayingMessages && !(answersInput && isAtToolbar());
		this._onUpdateCursor(follows && this._reachToCaret(), false, pushed, takesKeyboard);
		this._lastVisibleCursorRef = caret.clone();
		// The caret may be on another page.
		app.UI.horizontalRuler?.fixOffset();
		app.UI.verticalRuler?.fixOffset();
	},

	/** The pop-up of the link under the caret. One that is open stays, unless caret or link are others. */
	_showLink(this: CanvasTileLayer, changed: boolean): void {
		const link = this._map.hyperlinkUnderCursor?.link;
		if (!link || this._isSelectingWithMouse()) {
			URLPopUpSection.closeURLPopUp();
			return;
		}
		// There the link opens from the tap.
		if (window.mode.isSmallScreenDevice()) return;
		const { x1, y1 } = app.file.textCursor.rectangle;
		if (changed || !URLPopUpSection.isOpen()) URLPopUpSection.showURLPopUP(link, new SimplePoint(x1, y1));
	},

	_isSelectingWithMouse(this: CanvasTileLayer): boolean {
		return app.activeDocument.mouseControl?.startedDocumentDrag() && TextSelections.isActive();
	},

	/** "cursorvisible:" */
	_onCursorVisibleMsg(this: CanvasTileLayer, visible: boolean): void {
		const appears = visible && !app.file.textCursor.visible;
		if (appears) this._map._textInput.caretAppeared();
		if (!visible) for (const textMsg of LocalCaret.release()) this._onSelectionMessage(textMsg);
		app.setCursorVisibility(visible);
		// A new session repeats what is known: whoever reads elsewhere stays there.
		this._onUpdateCursor(appears && this._reachToCaret(), false, 0, appears);
		app.events.fire('TextCursorVisibility', { visible });
	},

	/** Where the pointer has put the caret the eyes are already, and who only reads sees none there. */
	_reachToCaret(this: CanvasTileLayer): boolean | 'line' {
		return !this._isCaretByPointer || (this._map.isEditMode() && 'line');
	},

	/**
	 * Shows the caret where it is now, and scrolls to it unless `scroll` is false or the call ends a zoom; with
	 * "line" no further than its line needs. Where it doesn't scroll to it, it scrolls by `pushed`, the core
	 * pixels by which the text at the caret has moved down. Only what this view has done takes the keyboard.
	 */
	_onUpdateCursor(
		this: CanvasTileLayer,
		scroll: boolean | 'line' = true,
		zoom = false,
		pushed = 0,
		takesKeyboard = false,
	): void {
		if (this._map.ignoreCursorUpdate()) return;
		if (app.file.textCursor.visible || app.definitions.graphicSelection.hasActiveSelection()) {
			const follows = scroll && !zoom && this._allowViewJump() && this._isCursorPlaceNews();
			if (follows) this._followCursor(scroll === 'line');
			else if (pushed) app.activeDocument.activeLayout.scroll(0, pushed);
		}
		this._updateCursorAndOverlay(takesKeyboard);
		TextCursorSection.updateVisibilities();
	},

	/** In a sheet the caret shows before its place is told: it is still in the cell that was written in before. */
	_isCursorPlaceNews(this: CanvasTileLayer): boolean {
		const last = this._lastVisibleCursorRef;
		return !this.isTavlo() || (last !== undefined && !last.equals(app.file.textCursor.rectangle.toArray()));
	},

	/**
	 * Scrolls to the caret when it is out of sight, and when the view follows it; or only until its line is whole.
	 */
	_followCursor(this: CanvasTileLayer, onlyToLine: boolean): void {
		// A scroll that still waits would take the view away again.
		scrollSection().pendingScrollEvent = null;
		const { x1, y1, x2, y2 } = app.file.textCursor.rectangle;
		// Not sideways beyond the page.
		const width = this.isPennar() ? app.activeDocument.activeLayout.viewSize.x : Number.POSITIVE_INFINITY;
		const [left, right] = [x1, x2].map((x) => Math.max(0, Math.min(x, width)));
		const inSight =
			app.isPointVisibleInTheDisplayedArea([left, y1]) && app.isPointVisibleInTheDisplayedArea([right, y2]);
		if (inSight || !this._viewFollowsOwnCursor() || this._map.tavloInputBarHasFocus()) return;
		const [start, end] = [new SimplePoint(left, y1), new SimplePoint(right, y2)];
		if (onlyToLine) this.scrollUntilWhole(start, end);
		else this.scrollToPos(start);
	},

	/** Shows or hides the caret. The document gets the keyboard with it, unless somebody types elsewhere. */
	_updateCursorAndOverlay(this: CanvasTileLayer, takesKeyboard = true): void {
		const map = this._map;
		const input = map._textInput;
		const shows =
			app.file.textCursor.visible && map.editorHasFocus() && !map.isSearching() && map.isEditMode();
		if (shows) {
			this._updateCursorPos();
			input.showCursor();
			if (input.takeKeyboardRequest()) map.focus(true);
			else if (takesKeyboard && !app.sectionContainer.isPostZoomReplay() && isKeyboardFree()) map.focus();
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

	/** The view of a new session has its caret at the start. True when a click has brought it back to its place. */
	_returnToCaret(this: CanvasTileLayer): boolean {
		// Elsewhere the click could select something, or put what is typed next in a wrong place.
		if (!this.isPennar() || !this.lastCursorPos) return false;
		this._clickInto(this.lastCursorPos);
		return true;
	},

	_clickInto(this: CanvasTileLayer, { center: [x, y] }: SimpleRectangle): void {
		this._postMouseEvent('buttondown', x, y, 1, app.QFButtons.left, 0);
		this._postMouseEvent('buttonup', x, y, 1, app.QFButtons.left, 0);
	},

	/** The next caret report of this view scrolls to the caret, even if it did not move. */
	followNextCursorJump(this: CanvasTileLayer): void {
		this._followCursorJumpUntil = performance.now() + FOLLOW_JUMP_TIME;
	},

	_viewFollowsOwnCursor(this: CanvasTileLayer): boolean {
		// A host page may have given the id as a text.
		return app.isFollowingUser() && Number(app.getFollowedViewId()) === this._viewId;
	},

	_allowViewJump(this: CanvasTileLayer): boolean {
		return this._map._clip._selectionType !== 'complex';
	},
};

function textPosition(paragraph: unknown, index: unknown): TextPosition | undefined {
	const place = { paragraph: wholeNumber(paragraph), index: wholeNumber(index) };
	return place.paragraph === undefined || place.index === undefined ? undefined : (place as TextPosition);
}

/** Of a number or its digits. */
function wholeNumber(value: unknown): number | undefined {
	const number = Number.parseInt(String(value), 10);
	return Number.isNaN(number) ? undefined : number;
}

/** The caret has moved because a comment went away, not because anybody wants to be there. */
function isCommentRemoved(): boolean {
	const list = app.sectionContainer.getSectionWithName(CSections.CommentList.name);
	return (list as { cursorMovedByRemove?: boolean } | undefined)?.cursorMovedByRemove === true;
}

function isSameLink(a?: { link: string; text: string }, b?: { link: string; text: string }): boolean {
	return a?.link === b?.link && a?.text === b?.text;
}

/**
 * Toolbars have done their work when the caret moves. A field or a dialog hasn't, nor have menus and key tips before
 * something is chosen.
 */
export function isKeyboardFree(): boolean {
	const focused = document.activeElement;
	// The page that frames this one may have it.
	if (!document.hasFocus() || isTextField(focused) || app.map.jsdialog?.hasKeyboard()) return false;
	if (focused?.closest('[role="menubar"], .accessibility-input')) return false;
	return !focused || focused === document.body || isAtToolbar();
}

function isAtToolbar(): boolean {
	return document.activeElement?.closest('#toolbar-wrapper, [role="toolbar"]') != null;
}

function scrollSection(): ScrollSection {
	return app.sectionContainer.getSectionWithName<ScrollSection>(CSections.Scroll.name)!;
}
