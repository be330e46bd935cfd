/**
 * The people in the document, and whom this view follows; `map.userList`. Their faces in the header come with the
 * page's other controls (`People.ts`).
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { Control } from '../Control';
import type { People } from './People';

/** One view of somebody, who may have several. */
export interface User {
	viewId: number;
	userId: string;
	username: string;
	/** "#rrggbb" */
	color: string;
	extraInfo?: { avatar?: string };
	/** Another document reads this one. */
	remoteLink: boolean;
}

export class UserList extends Control {
	readonly users = new Map<number, User>();
	people?: People;

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		map.on('addview', this._onAddView, this, signal);
		map.on('removeview', this.onRemoveView, this, signal);
		map.on('updateviewparked updateviewreadonly deselectuser', () => this.renderAll(), signal);
	}

	renderAll(): void {
		this.people?.render();
	}

	/** The host may want them left out on some devices. */
	hideUserList(): boolean {
		const { mode } = window;
		const hidden = app.map.wopi.HideUserList;
		if (window.ThisIsAnApp) return true;
		if (!Array.isArray(hidden)) return false;
		const device = mode.isSmallScreenDevice() ? 'mobile' : mode.isTablet() ? 'tablet' : 'desktop';
		return hidden.includes('true') || hidden.includes(device);
	}

	openDropdown(): void {
		this.people?.openList();
	}

	/** Called with the view's own id at each thing done in it: whoever acts follows nobody else. */
	followUser(viewId: number, _follow = false): void {
		const followed = app.getFollowedViewId();
		if (followed === viewId) return;
		if (this.users.has(followed)) app.map._setFollowing(false);
		app.setFollowingUser(viewId);
	}

	/** A view has acted. When its user is followed in another view, they are followed to this one. */
	moveFollowingToActiveView(viewId: number): void {
		const followed = app.getFollowedViewId();
		const { _viewInfo: views, _docLayer: layer } = app.map;
		if (!app.isFollowingUser() || followed === viewId || followed === layer._viewId) return;
		const userId = views.get(viewId)?.userid;
		if (!userId || userId !== views.get(followed)?.userid || app.map.isViewRemoteLink(viewId)) return;
		app.map._setFollowing(true, viewId, false);
		this.renderAll();
	}

	private _onAddView({ viewId, userId, username, extraInfo, remoteLink }: MapEvents['addview']): void {
		const color = app.QFUtil.rgbToHex(app.map.getViewColor(viewId));
		const isNew = !this._viewsOf(userId).length;
		const user = { viewId, userId, username, color, extraInfo, remoteLink };
		this.users.set(viewId, user);
		if (isNew && !remoteLink) this.people?.tellOfJoin(user);
		this.renderAll();
	}

	onRemoveView({ viewId }: Pick<MapEvents['removeview'], 'viewId'>): void {
		const user = this.users.get(viewId);
		this.users.delete(viewId);
		const other = user && this._viewsOf(user.userId)[0];
		if (app.getFollowedViewId() === viewId && viewId !== app.map._docLayer._viewId) {
			const goesOn = app.isFollowingUser() && other !== undefined;
			app.map._setFollowing(goesOn, goesOn ? other.viewId : -1, false);
		}
		if (user && !user.remoteLink && !other) this.people?.tellOfLeave(user);
		this.renderAll();
	}

	private _viewsOf(userId: string): User[] {
		return [...this.users.values()].filter((user) => user.userId === userId);
	}
}
