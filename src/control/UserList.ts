/** The people in the document, and whom this view follows; `map.userList`. It shows no list yet. */

import { app } from '../core/app';
import { Control } from './Control';

export class UserList extends Control {
	override onAdd(): void {}

	/** The view follows this user's caret from now on; its own id ends the following of others. */
	followUser(viewId: number, _instantJump = true): void {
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
	}
}
