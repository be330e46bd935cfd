/** The people in the document, and whom this view follows; `map.userList`. It shows no list yet. */

import { app } from '../core/app';
import { Control } from './Control';

export class UserList extends Control {
	override onAdd(): void {}

	/** The view follows this user's caret from now on; its own id ends the following of others. */
	followUser(viewId: number, _instantJump = true): void {
		app.setFollowingUser(viewId);
	}
}
