/**
 * The other people in the document: who is there, where their carets and selections are. The dispatch
 * table passes over reports about this view itself and about views that "viewinfo:" hasn't named yet.
 */

import { CursorHeaderSection } from '../../../canvas/sections/carets/CursorHeaderSection';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
import { app } from '../../../core/app';
import type { ViewCursorReport, ViewSelectionReport } from '../../../protocol/cursors';
import { readRectangle, readRectangles } from '../../../protocol/rectangles';
import type { ViewInfo } from '../../../protocol/session';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const otherViews = {
	/** "viewinfo:": everybody in the document, this view included. */
	_onViewInfoMsg(this: CanvasTileLayer, listed: ViewInfo[]): void {
		const map = this._map;
		// Somebody without a number could never be taken off the page again.
		const views = listed.filter((view) => /^\d+$/.test(String(view?.id)));
		map.fire('viewinfo', { views });
		const present = new Set<number>();
		for (const view of views) {
			const viewId = Number(view.id);
			present.add(viewId);
			if (map.hasInfoForView(viewId)) {
				this._updateViewParked(viewId, view.parked);
				this._updateViewReadOnly(viewId, view.readonly);
			} else {
				map.addView(view);
			}
		}
		for (const viewId of [...map._viewInfo.keys()]) if (!present.has(viewId)) this._removeView(viewId);
		map.fire('updateviewslist');
	},

	_updateViewParked(this: CanvasTileLayer, viewId: number, parked: ViewInfo['parked']): void {
		const view = this._map._viewInfo.get(viewId);
		if (!view || view.parked === parked) return;
		view.parked = parked;
		this._map.fire('updateviewparked', { viewId, parked: this._map.isViewParked(viewId) });
	},

	_updateViewReadOnly(this: CanvasTileLayer, viewId: number, readonly: ViewInfo['readonly']): void {
		const view = this._map._viewInfo.get(viewId);
		if (!view || view.readonly === readonly) return;
		view.readonly = readonly;
		this._map.fire('updateviewreadonly', { viewId, readonly: this._map.isViewReadOnly(viewId) });
	},

	/** All that is drawn of the view goes before anybody hears that it left. */
	_removeView(this: CanvasTileLayer, viewId: number): void {
		app.activeDocument.removeView(viewId);
		CursorHeaderSection.deletePopUpNow(viewId);
		TextCursorSection.removeView(viewId);
		this._printTwipsMessagesForReplay?.removeView(viewId);
		this._map.removeView(viewId);
	},

	/** A new session begins: the server deals view ids anew, and has nothing selected. */
	removeAllViews(this: CanvasTileLayer): void {
		this.showTextSelection([]);
		for (const viewId of [...this._map._viewInfo.keys()]) this._removeView(viewId);
		this._printTwipsMessagesForReplay = undefined;
	},

	/** "invalidateviewcursor:" */
	_onInvalidateViewCursorMsg(this: CanvasTileLayer, viewId: number, report: ViewCursorReport): void {
		TextCursorSection.addOrUpdateOtherViewCursor(
			viewId,
			this._map.getViewName(viewId) ?? '',
			readRectangle(report.rectangle ?? ''),
			report.part,
			report.mode ?? 0,
		);
		// Who is only pushed along by another person's typing keeps quiet.
		const editor = Number(report.editorViewId ?? -1);
		const acts = (editor === -1 || editor === viewId) && !this._isReplayingMessages;
		if (acts) CursorHeaderSection.showCursorHeader(viewId);
		if (app.getFollowedViewId() === viewId) this.goToViewCursor(viewId);
	},

	/** "viewcursorvisible:" */
	_onViewCursorVisibleMsg(this: CanvasTileLayer, viewId: number, visible: boolean): void {
		const section = TextCursorSection.getViewCursorSection(viewId);
		if (!section) return;
		section.sectionProperties.showCursor = visible;
		section.applyVisibility();
		if (!section.showSection) CursorHeaderSection.deletePopUpNow(viewId);
	},

	/** "textviewselection:" */
	_onTextViewSelectionMsg(this: CanvasTileLayer, viewId: number, report: ViewSelectionReport): void {
		app.activeDocument
			.getView(viewId)
			.updateSelectionRawData(
				report.mode ?? 0,
				this.getIndexFromPart(report.part),
				readRectangles(report.selection),
			);
	},

	/** Scrolls to a view's caret and shows whose it is. */
	goToViewCursor(this: CanvasTileLayer, viewId: number): void {
		if (viewId === this._viewId) {
			this._onUpdateCursor();
			return;
		}
		const section = TextCursorSection.getViewCursorSection(viewId);
		if (!section?.showSection) return;
		section.goToSection();
		CursorHeaderSection.showCursorHeader(viewId);
	},
};
