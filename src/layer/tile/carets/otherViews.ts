/**
 * The other people in the document: who is there, where their carets and selections are. The dispatch
 * table passes over reports about this view itself and about views that "viewinfo:" hasn't named yet.
 */

import { CursorHeaderSection } from '../../../canvas/sections/carets/CursorHeaderSection';
import { OtherViewCellCursorSection } from '../../../canvas/sections/carets/OtherViewCellCursorSection';
import { OtherViewGraphicSelectionSection } from '../../../canvas/sections/carets/OtherViewGraphicSelectionSection';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { readCell } from '../../../protocol/cells';
import type { ViewCursorReport, ViewLock, ViewSelectionReport } from '../../../protocol/cursors';
import type { TextEditReason } from '../../../protocol/objects/textLocks';
import { readRectangle, readRectangles } from '../../../protocol/rectangles';
import type { ViewInfo } from '../../../protocol/session';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const otherViews = {
	/** "viewinfo:": everybody in the document, this view included. */
	_onViewInfoMsg(this: CanvasTileLayer, views: ViewInfo[]): void {
		const map = this._map;
		map.fire('viewinfo', { views });
		const present = new Set<number>();
		for (const view of views) {
			const viewId = Number(view.id);
			present.add(viewId);
			if (map.hasInfoForView(viewId)) {
				this._updateViewParked(viewId, view.parked);
				this._updateViewReadOnly(viewId, view.readonly);
			} else {
				this._addView(view);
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

	/** In sheets and on slides, nobody goes without a colour. */
	_addView(this: CanvasTileLayer, view: ViewInfo): void {
		const viewId = Number(view.id);
		if (!view.color && !this.isPennar()) view.color = app.QFUtil.getViewIdColor(viewId);
		this._map.addView(view);
		// A lock may be told of before the view that holds it.
		const lock = OtherViewGraphicSelectionSection.getViewLockInfo(viewId);
		if (lock) this._onViewLockInfoMsg(lock);
	},

	/** All that is drawn of the view goes before anybody hears that it left. */
	_removeView(this: CanvasTileLayer, viewId: number): void {
		app.activeDocument.removeView(viewId);
		TextCursorSection.removeView(viewId);
		OtherViewCellCursorSection.removeView(viewId);
		OtherViewGraphicSelectionSection.removeView(viewId);
		app.definitions.shapeLockLabelSection?.removeView(viewId);
		this._map.removeView(viewId);
	},

	/** A new session begins: the server deals view ids anew, and has nothing selected. */
	removeAllViews(this: CanvasTileLayer): void {
		this.showTextSelection([]);
		for (const viewId of [...this._map._viewInfo.keys()]) this._removeView(viewId);
		OtherViewGraphicSelectionSection.forgetLocks();
	},

	/** "editor:" */
	_updateEditor(this: CanvasTileLayer, viewId: number): void {
		this._editorId = viewId;
		if (app.isFollowingEditor()) app.setFollowingEditor(viewId);
		const username = this._map.getViewName(viewId);
		if (username !== undefined) this._map.fire('updateEditorName', { username });
	},

	/** "viewpart:" */
	_onViewPartMsg(this: CanvasTileLayer, viewId: number, part: string): void {
		this._map._viewInfo.get(viewId)!.part = part;
		this._map.fire('updateviewpart', { viewId, part });
	},

	/** "invalidateviewcursor:" */
	_onInvalidateViewCursorMsg(this: CanvasTileLayer, viewId: number, report: ViewCursorReport): void {
		const place = readRectangle(report.rectangle ?? '');
		TextCursorSection.addOrUpdateOtherViewCursor(
			viewId,
			this._map.getViewName(viewId) ?? '',
			place,
			report.part,
			report.mode ?? 0,
		);
		// Who is only pushed along by another person's typing keeps quiet.
		const editor = Number(report.editorViewId ?? -1);
		if (editor === -1 || editor === viewId) {
			CursorHeaderSection.showCursorHeader(viewId);
			this._map.userList.moveFollowingToActiveView(viewId);
		}
		if (app.getFollowedViewId() !== viewId) return;
		if (this.isTavlo()) this.goToCellViewCursor(viewId);
		else this.goToViewCursor(viewId);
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

	/** "cellviewcursor:" */
	_onCellViewCursorMsg(
		this: CanvasTileLayer,
		viewId: number,
		{ rectangle, part }: { rectangle: string; part: string },
	): void {
		const cell = readCell(rectangle);
		if (!cell) {
			OtherViewCellCursorSection.removeView(viewId);
			return;
		}
		const moved = OtherViewCellCursorSection.addOrUpdateOtherViewCellCursor(
			viewId,
			this._map.getViewName(viewId) ?? '',
			cell.area,
			this.getIndexFromPart(part),
			`${cell.column},${cell.row}`,
		);
		CursorHeaderSection.deletePopUpNow(viewId);
		if (!moved) return;
		OtherViewCellCursorSection.showPopUpForView(viewId);
		this._map.userList.moveFollowingToActiveView(viewId);
		if (app.getFollowedViewId() === viewId) this.goToCellViewCursor(viewId);
	},

	/** "graphicviewselection:" */
	_onGraphicViewSelectionMsg(this: CanvasTileLayer, viewId: number, report: ViewSelectionReport): void {
		const object = readRectangle(report.selection);
		OtherViewGraphicSelectionSection.addOrUpdateGraphicSelectionIndicator(
			viewId,
			object,
			report.part,
			report.mode ?? 0,
		);
		if (object) this._map.userList.moveFollowingToActiveView(viewId);
		const isFollowed = app.isFollowingUser() && app.getFollowedViewId() === viewId;
		if (isFollowed && !this.isTavlo()) this.goToOtherUserView(viewId);
	},

	/** "viewlock:". That of a view which isn't known yet waits for it. */
	_onViewLockInfoMsg(this: CanvasTileLayer, lock: ViewLock): void {
		const viewId = Number(lock.viewId);
		const isChanged = lock.changed === true;
		if (viewId === this._viewId) {
			if (isChanged) app.definitions.shapeLockCalloutSection?.onOwnInput();
			return;
		}
		const rectangle = readRectangle(lock.rectangle);
		const labels = app.definitions.shapeLockLabelSection;
		if (labels && this._map.hasInfoForView(viewId)) {
			const { part, mode = 0, objectId = '', existing = false } = lock;
			labels.setLock(viewId, rectangle, part, mode, objectId, existing);
			if (isChanged) labels.onTextChanged(viewId);
		}
		OtherViewGraphicSelectionSection.setViewLockInfo(viewId, rectangle && lock);
	},

	/** What becomes of the wish to write in a text that another person has, too. */
	_onTextEditLocked(this: CanvasTileLayer, notice: { viewId: unknown; reason: TextEditReason }): void {
		const viewId = Number(notice.viewId);
		if (viewId === this._viewId || !this._map.hasInfoForView(viewId)) return;
		app.definitions.shapeLockLabelSection?.onTextEditLocked(viewId, notice.reason);
	},

	/** The part or the view mode that is shown may be another one. */
	_updateOtherViewMarks(this: CanvasTileLayer): void {
		TextCursorSection.updateVisibilities();
		OtherViewCellCursorSection.updateVisibilities();
		OtherViewGraphicSelectionSection.updateVisibilities();
	},

	// Where others are

	/** Scrolls to a view's caret and shows whose it is. */
	goToViewCursor(this: CanvasTileLayer, viewId: number): void {
		if (viewId === this._viewId) {
			this._onUpdateCursor();
			return;
		}
		const section = TextCursorSection.getViewCursorSection(viewId);
		if (!section) return;
		if (this.isSlidra() || this.isSketo()) this._goToPartOf(section.getPartIndex());
		if (!section.showSection) return;
		section.goToSection();
		CursorHeaderSection.showCursorHeader(viewId);
	},

	/** Shows the object that a view has selected, or at least its slide. */
	goToOtherUserView(this: CanvasTileLayer, viewId: number): void {
		const frame = OtherViewGraphicSelectionSection.getViewSection(viewId);
		if (frame?.hasPlace()) {
			const part = frame.getPartIndex();
			if (part < 0) return;
			this._goToPartOf(part);
			frame.goToSection();
		} else {
			this._goToPartOf(this.getIndexFromPart(this._map._viewInfo.get(viewId)?.part ?? ''));
		}
	},

	/** Shows the cell in which a view writes, and whose it is. */
	goToCellViewCursor(this: CanvasTileLayer, viewId: number): void {
		const section = OtherViewCellCursorSection.getViewCursorSection(viewId);
		if (!section) return;
		const part = section.getPartIndex();
		if (part !== this._selectedPart) this._map.setPart(part);
		const [x, y] = section.documentPosition.toArray();
		this.extendDocumentSizeToInclude(
			new SimplePoint(x + section.size[0] * app.pixelsToTwips, y + section.size[1] * app.pixelsToTwips),
		);
		section.goToSection();
		OtherViewCellCursorSection.showPopUpForView(viewId);
	},

	/** -1 is a page that this view doesn't list. */
	_goToPartOf(this: CanvasTileLayer, part: number): void {
		if (part < 0 || part === this._selectedPart) return;
		this._map.deselectAll();
		this._map.setPart(part);
	},
};
