/**
 * The questions that many rooms ask about this view (what is on screen, what the user may do, whom the view
 * follows) and the only writers of the fields behind them. `initDocumentState` puts them on `app`.
 */

import { type AuditEntry, app, type Permission } from '../../core/app';
import { console } from '../../core/console';
import { _ } from '../../core/translate';
import type { ReadonlyPair } from '../../geometry/SimplePoint';
import type { ReadonlyQuad, SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { SplitPanesContext } from '../view/panes/SplitPanesContext';
import { writable } from './writable';

export const stateFunctions = {
	// --- what is on screen, in twips

	/** The parts of the document on screen, as copies that the caller may change: a split sheet has up to four. */
	getViewRectangles(): SimpleRectangle[] {
		return displayed().map((rectangle) => rectangle.clone());
	},
	isPointVisibleInTheDisplayedArea(point: ReadonlyPair): boolean {
		return displayed().some((rectangle) => rectangle.containsPoint(point));
	},
	isXVisibleInTheDisplayedArea(x: number): boolean {
		return displayed().some((rectangle) => rectangle.containsX(x));
	},
	isYVisibleInTheDisplayedArea(y: number): boolean {
		return displayed().some((rectangle) => rectangle.containsY(y));
	},
	/** Touching the edge of the displayed area doesn't count. */
	isRectangleVisibleInTheDisplayedArea(rectangle: ReadonlyQuad): boolean {
		return displayed().some((shown) => shown.intersectsRectangle(rectangle));
	},

	/** Whether a place of the document, in core pixels, lies in a pane that doesn't scroll. */
	isXOrdinateInFrozenPane(x: number): boolean {
		return x >= 0 && x < (splitPanes()?.getSplitInCorePixels().x ?? 0);
	},
	isYOrdinateInFrozenPane(y: number): boolean {
		return y >= 0 && y < (splitPanes()?.getSplitInCorePixels().y ?? 0);
	},

	/** CSS pixels that 15 twips take on screen: 1 at 100 %. */
	getScale(): number {
		return ((app.tile.size.pX / app.tile.size.x) * 15) / app.dpiScale;
	},

	// --- what the user may do

	/** "view" keeps the rights that the last "edit" or "readonly" gave. */
	setPermission(permission: Permission): void {
		const file = writable(app.file);
		file.permission = permission;
		if (permission === 'view') return;
		const mayEdit = permission === 'edit';
		file.readOnly = !mayEdit;
		file.editComment = mayEdit;
		file.allowManageRedlines = mayEdit;
	},
	getPermission(): Permission {
		return app.file.permission;
	},
	isReadOnly(): boolean {
		return app.file.readOnly;
	},
	isCommentEditingAllowed(): boolean {
		return app.file.editComment;
	},
	setCommentEditingPermission(allowed: boolean): void {
		writable(app.file).editComment = allowed;
	},
	isRedlineManagementAllowed(): boolean {
		return app.file.allowManageRedlines;
	},
	setRedlineManagementAllowed(allowed: boolean): void {
		writable(app.file).allowManageRedlines = allowed;
	},

	// --- the own caret, and whom the view follows

	setCursorVisibility(visible: boolean): void {
		writable(app.file.textCursor).visible = visible;
	},
	isOwnCursorInView(): boolean {
		const cursor = visibleCursor();
		return !!cursor && app.isPointVisibleInTheDisplayedArea([cursor.x2, cursor.y2]);
	},

	getFollowedViewId(): number {
		return app.following.viewId;
	},
	setFollowingOff(): void {
		console.debug('user following: OFF');
		writable(app.following).mode = 'none';
		writable(app.following).viewId = -1;
	},
	setFollowingUser(viewId: number): void {
		console.debug(`user following: USER - ${viewId}`);
		writable(app.following).mode = 'user';
		writable(app.following).viewId = viewId;
	},
	/** Follows whoever edits; -1 as long as nobody is known to. */
	setFollowingEditor(viewId = -1): void {
		console.debug(`user following: EDITOR - ${viewId}`);
		writable(app.following).mode = 'editor';
		writable(app.following).viewId = viewId;
	},
	isFollowingOff(): boolean {
		return app.following.mode === 'none';
	},
	isFollowingUser(): boolean {
		return app.following.mode === 'user';
	},
	isFollowingEditor(): boolean {
		return app.following.mode === 'editor';
	},

	/** After the user has scrolled: the view stops following its own cursor once that is out of sight. */
	updateFollowingUsers(): void {
		console.debug('user following: update');
		if (!visibleCursor()) return;
		const ownViewId = app.map._docLayer._viewId ?? -1;
		const inView = app.isOwnCursorInView();
		if (app.following.viewId === ownViewId) {
			if (!inView) app.setFollowingOff();
		} else if (app.following.viewId === -1 && inView) {
			app.setFollowingUser(ownViewId);
		}
	},

	// --- others

	/** Whether documents with this file extension open for reading. */
	isViewModeExtension(extension: string): boolean {
		return extension !== '' && app.file.viewModeExtensions.split('|').includes(extension.toLowerCase());
	},

	setServerAuditFromCore(entries: AuditEntry[]): void {
		writable(app).serverAudit = entries;
		app.map.fire('receivedserveraudit');
	},

	async showAsyncDownloadError(response: Blob, message: string): Promise<void> {
		const isWrongServer = (await response.text()) === 'wrong server';
		const detail = isWrongServer ? _(', cluster configuration error: mis-matching serverid') : '';
		app.map.uiManager.showSnackbar(message + detail, '', undefined, 10_000);
	},

	/** Whether the server says that it runs in experimental mode. */
	isExperimentalMode(): boolean {
		return !!app.socket?.RUZServer?.Options?.includes('E');
	},

	/** These bracket changes of the page in a layout task or frame, for the debugger that looks for others. */
	enterRAF(): void {
		app.map?._debug?.enterRAF();
	},
	exitRAF(): void {
		app.map?._debug?.exitRAF();
	},
};

export type StateFunctions = typeof stateFunctions;

function splitPanes(): SplitPanesContext | undefined {
	return app.map?._docLayer?._splitPanesContext;
}

/** Not for changing. */
function displayed(): SimpleRectangle[] {
	return splitPanes()?.getViewRectangles() ?? app.activeDocument.activeLayout.areasInSight();
}

/** The rectangle of the cell cursor, else of the text caret; nothing when neither shows. */
function visibleCursor(): SimpleRectangle | undefined {
	if (app.tavlo.cellCursor.visible) return app.tavlo.cellCursor.rectangle;
	return app.file.textCursor.visible ? app.file.textCursor.rectangle : undefined;
}
