/** The view follows this view's caret, but not where somebody has scrolled away from it or put it with the pointer. */

import { CSections } from '../../../canvas/CSections';
import type { ScrollSection } from '../../../canvas/sections/scrolling/ScrollSection';
import { app, type TextCursor } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { MapEvents } from '../../../map/events';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** Milliseconds in which a followed link may move the caret. */
const FOLLOW_JUMP_TIME = 2000;

export const caretInSight = {
	/** The caret has been reported; `before` is the last record of it. */
	_followReport(
		this: CanvasTileLayer,
		before: TextCursor,
		{ isOwn, hasMoved, answersInput }: MapEvents['caretreported'],
	): void {
		const jumps = isOwn && !this.isTavlo() && performance.now() < this._followCursorJumpUntil;
		if (isOwn) this._followCursorJumpUntil = 0;
		this._isCaretByPointer = !jumps && answersInput && this._answeredInput <= this._lastMouseInput;
		if (!isOwn) this._stayWithText(before);
		else if ((hasMoved || jumps) && !this._mousePressedDuringCellEdit && !isCommentRemoved()) {
			const reach = this._reachToCaret();
			if (reach) this._bringCaretIntoSight(reach);
		}
	},

	/** What another person's edit pushes up or down stays where it is read, if the caret was in sight. */
	_stayWithText(this: CanvasTileLayer, { reported, rectangle }: TextCursor): void {
		const { activeLayout } = app.activeDocument;
		const { textCursor } = app.file;
		const pushed = textCursor.rectangle.pY1 - rectangle.pY1;
		// Where pages lie side by side, each has its place on the screen.
		if (!reported || !pushed || !textCursor.visible || activeLayout.type === 'ViewLayoutMultiPage') return;
		if (app.isRectangleVisibleInTheDisplayedArea(rectangle.toArray())) activeLayout.scroll(0, pushed);
	},

	/** Where the pointer has put the caret the eyes are already, and who only reads sees none there. */
	_reachToCaret(this: CanvasTileLayer): boolean | 'line' {
		return !this._isCaretByPointer || (this._map.isEditMode() && 'line');
	},

	/**
	 * Scrolls to the caret when it is out of sight, and when the view follows it; with "line" only until its line is
	 * whole.
	 */
	_bringCaretIntoSight(this: CanvasTileLayer, reach: true | 'line'): void {
		const { visible, rectangle } = app.file.textCursor;
		if (!visible && !app.definitions.graphicSelection.hasActiveSelection()) return;
		if (this._map._clip._selectionType === 'complex') return;
		// A scroll that still waits would take the view away again.
		app.sectionContainer.getSectionWithName<ScrollSection>(CSections.Scroll.name)!.pendingScrollEvent = null;
		const { x1, y1, x2, y2 } = rectangle;
		// Not sideways beyond the page.
		const width = this.isPennar() ? app.activeDocument.activeLayout.viewSize.x : Number.POSITIVE_INFINITY;
		const [left, right] = [x1, x2].map((x) => Math.max(0, Math.min(x, width)));
		const inSight =
			app.isPointVisibleInTheDisplayedArea([left, y1]) && app.isPointVisibleInTheDisplayedArea([right, y2]);
		if (inSight || !this._viewFollowsOwnCursor() || this._map.tavloInputBarHasFocus()) return;
		const [start, end] = [new SimplePoint(left, y1), new SimplePoint(right, y2)];
		if (reach === 'line') this.scrollUntilWhole(start, end);
		else this.scrollToPos(start);
	},

	/** The next caret report of this view scrolls to the caret, even if it did not move. */
	followNextCursorJump(this: CanvasTileLayer): void {
		this._followCursorJumpUntil = performance.now() + FOLLOW_JUMP_TIME;
	},

	_viewFollowsOwnCursor(this: CanvasTileLayer): boolean {
		// A host page may have given the id as a text.
		return app.isFollowingUser() && Number(app.getFollowedViewId()) === this._viewId;
	},
};

/** The caret has moved because a comment went away, not because anybody wants to be there. */
function isCommentRemoved(): boolean {
	const list = app.sectionContainer.getSectionWithName(CSections.CommentList.name);
	return (list as { cursorMovedByRemove?: boolean } | undefined)?.cursorMovedByRemove === true;
}
