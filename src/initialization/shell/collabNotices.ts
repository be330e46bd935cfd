/** Tells the user what the others in a document do, of which this page edits a local copy. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { CollabClient, CollabNotice } from '../nativeShell';

export function _druvWireCollabNotifications(map: DocumentView, collab: CollabClient): void {
	if (collab.editingActive) {
		const permission = new AbortController();
		const askToJoin = () => {
			permission.abort();
			// A view that becomes read-only closes all dialogs first.
			app.timerRegistry.setTimeout('collab-editing-active', () => map._onCollabEditingActive());
		};
		app.events.on('updatepermission', askToJoin, permission.signal);
	}
	const tellOfEditing = () => {
		if (collab.signedIn && map.isEditMode()) map._sendEditingStarted();
	};
	app.events.on('updatepermission', tellOfEditing, map.signal);
	collab.addNotificationListener((notice) => passOn(map, notice));
}

function passOn(map: DocumentView, { type, user }: CollabNotice): void {
	const name = user?.name || user?.id || '';
	switch (type) {
		case 'editing_started':
			if (user) map._onOtherUserEditingStarted(name, user.avatar);
			break;
		case 'switch_to_collab':
			map._onSwitchToCollabRequest(name);
			break;
		case 'saved_and_switching':
			map._onEditorSavedAndSwitching();
			break;
		case 'user_left':
			map._onCollabUserLeft(user?.id);
			break;
		case 'user_joined':
			if (user) map._onCollabUserJoined(name, user.avatar, user.id);
	}
}
