/** Who else is in the document, and whom this view follows. */

import { app } from '../../core/app';
import type { ViewInfo } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';

export const views = {
	/** Registers a view that the document layer has found in a "viewinfo:" list, and tells the page and its host. */
	addView(this: DocumentView, info: ViewInfo): void {
		const viewId = Number(info.id);
		this._viewInfo.set(viewId, info);
		if (info.userextrainfo?.avatar) this._viewInfoByUserName.set(info.username, info);
		this.fire('postMessage', {
			msgId: 'View_Added',
			args: {
				Deprecated: true,
				ViewId: viewId,
				UserId: info.userid,
				UserName: info.username,
				UserExtraInfo: info.userextrainfo,
				Color: app.QFUtil.rgbToHex(info.color),
				ReadOnly: info.readonly,
			},
		});
		this.fire('addview', {
			viewId,
			userId: info.userid,
			username: info.username,
			extraInfo: info.userextrainfo,
			readonly: this.isViewReadOnly(viewId),
			parked: this.isViewParked(viewId),
			remoteLink: this.isViewRemoteLink(viewId),
		});
		this.updateAvatars();
	},

	/** Forgets a view, which must be known. */
	removeView(this: DocumentView, viewId: number): void {
		const { username } = known(this, viewId);
		this._viewInfo.delete(viewId);
		// The user may be here with another view.
		const other = [...this._viewInfo.values()].find(
			(info) => info.username === username && info.userextrainfo?.avatar,
		);
		if (other) this._viewInfoByUserName.set(username, other);
		else this._viewInfoByUserName.delete(username);
		this.fire('postMessage', { msgId: 'View_Removed', args: { Deprecated: true, ViewId: viewId } });
		this.fire('removeview', { viewId, username });
	},

	/** Draws the faces beside comments anew: they are those of who wrote them. */
	updateAvatars(this: DocumentView): void {
		this._docLayer?._commentSection()?.updateAvatars();
	},

	hasInfoForView(this: DocumentView, viewId: number): boolean {
		return this._viewInfo.has(viewId);
	},

	/** The user's first view, or -1. */
	getViewId(this: DocumentView, username: string): number {
		for (const [viewId, info] of this._viewInfo) if (info.username === username) return viewId;
		return -1;
	},

	getViewName(this: DocumentView, viewId: number): string | undefined {
		return this._viewInfo.get(viewId)?.username;
	},

	/** 0xRRGGBB. The view must be known, here and in the three tests below. */
	getViewColor(this: DocumentView, viewId: number): number {
		return known(this, viewId).color;
	},

	isViewReadOnly(this: DocumentView, viewId: number): boolean {
		return known(this, viewId).readonly !== '0';
	},

	/** The view's connection has dropped, and the server waits for its browser to come back. */
	isViewParked(this: DocumentView, viewId: number): boolean {
		return known(this, viewId).parked === 'true';
	},

	isViewRemoteLink(this: DocumentView, viewId: number): boolean {
		return known(this, viewId).remotelink === 'true';
	},

	/** Scrolls to where another view is. */
	_goToViewId(this: DocumentView, viewId: number): void {
		if (viewId === -1) return;
		const layer = this._docLayer;
		if (layer._docType === 'spreadsheet') layer.goToCellViewCursor(viewId);
		else if (layer._docType === 'text') layer.goToViewCursor(viewId);
		else layer.goToOtherUserView(viewId);
	},

	/**
	 * Follows the user of the given view, else whoever edits, or nobody when `following` is false.
	 * Without `instantJump` the view scrolls with the next caret message.
	 */
	_setFollowing(this: DocumentView, following = true, viewId = -1, instantJump = false): void {
		const user = following && viewId !== -1;
		const editor = following && !user;
		if (user) {
			if (this.hasInfoForView(viewId) && this.isViewRemoteLink(viewId)) return;
			if (instantJump) this._goToViewId(viewId);
			app.setFollowingUser(viewId);
		} else if (editor) {
			const { _editorId: editorId, _viewId: ownId } = this._docLayer;
			if (editorId !== -1 && editorId !== ownId) {
				if (instantJump) this._goToViewId(editorId);
				app.setFollowingEditor(editorId);
			}
		} else {
			this.fire('deselectuser', { viewId: app.getFollowedViewId() });
			app.setFollowingOff();
		}
		this.fire('postMessage', {
			msgId: 'FollowUser_Changed',
			args: { FollowedViewId: app.getFollowedViewId(), IsFollowUser: user, IsFollowEditor: editor },
		});
	},
};

function known(map: DocumentView, viewId: number): ViewInfo {
	const info = map._viewInfo.get(viewId);
	if (!info) throw new Error(`Unknown view ${viewId}`);
	return info;
}
