/** Tells the user what the others in a document do, of which this page edits a local copy. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { CollabClient, CollabNotice } from '../nativeShell';

export function _druvWireCollabNotifications(map: DocumentView, collab: CollabClient): void {
	if (collab.editingActive) {
		// Asks once: the first change of permission aborts this signal, which takes the listener
		// off before a later change can ask again.
		const permission = new AbortController();
		const askToJoin = () => {
			permission.abort();
			// A view that becomes read-only closes all dialogs first.
			app.timerRegistry.setTimeout('collab-editing-active', () => map.editingTogether.onServerEditing());
		};
		app.events.on('updatepermission', askToJoin, permission.signal);
	}
	const tellOfEditing = () => {
		if (collab.signedIn && map.isEditMode()) map.editingTogether.tellOfEditing();
	};
	app.events.on('updatepermission', tellOfEditing, map.signal);
	collab.addNotificationListener((notice) => passOn(map, notice));
}

function passOn(map: DocumentView, { type, user }: CollabNotice): void {
	// `||` rather than `??`, so that an empty name gives way to the id: `{ name: '', id: 'u1' }`
	// becomes "u1".
	const name = user?.name || user?.id || '';
	switch (type) {
		case 'editing_started':
			// Without a user there is no avatar to read, so the notice is dropped; a `user_left`
			// is still passed on, with an undefined id.
			if (user) map.editingTogether.onOtherEditing(name, user.avatar);
			break;
		case 'switch_to_collab':
			map.editingTogether.onRequest(name);
			break;
		case 'saved_and_switching':
			map.editingTogether.onCopySaved();
			break;
		case 'user_left':
			map.editingTogether.onUserLeft(user?.id);
			break;
		case 'user_joined':
			if (user) map.editingTogether.onUserJoined(name, user.avatar, user.id);
	}
}
