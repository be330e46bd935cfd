/**
 * The others in a document of which a native app edits a local copy. Two copies can't be joined later: people are
 * asked to go on together on the server, or to wait there until who edits a copy has saved it. Only loaded in apps.
 */

import { app } from '../../core/app';
import { addTopics } from '../../core/joinTopics';
import { _ } from '../../core/translate';
import { requestCollabEditing } from '../../protocol/session';
import { DocumentView } from '../DocumentView';

const chooseHow = _("Choose how you'd like to continue:");

export const editingTogether = {
	/** Each is announced once, unless the notice doesn't say who it is. */
	_onCollabUserJoined(this: DocumentView, name: string, _avatar?: string, userId?: string): void {
		if (!this.isEditMode() || (userId && this._collabUsersNamed.has(userId))) return;
		if (userId) this._collabUsersNamed.add(userId);
		this._showCollabEditChoiceDialog(_('{0} opened this document').replace('{0}', name), chooseHow);
	},

	_onCollabUserLeft(this: DocumentView, userId = ''): void {
		this._collabUsersNamed.delete(userId);
	},

	_onOtherUserEditingStarted(this: DocumentView, name: string, _avatar?: string): void {
		const title = _('{0} started editing').replace('{0}', name);
		if (this.isEditMode()) this._showCollabEditChoiceDialog(title, chooseHow);
		else {
			const message = _("Someone else is now editing this document. Choose how you'd like to continue:");
			this._showCollabJoinDialog(title, message, () => this._askLocalEditorsToJoin());
		}
	},

	/** The others work on the server already. */
	_onCollabEditingActive(this: DocumentView): void {
		const title = _('Others are editing this document together');
		this._showCollabJoinDialog(title, chooseHow, () => window.switchToServerMode?.());
	},

	_onSwitchToCollabRequest(this: DocumentView, name: string): void {
		const title = _('{0} asks to edit together').replace('{0}', name || _('Somebody'));
		this._showCollabEditChoiceDialog(title, chooseHow);
	},

	/** Whoever edited a copy goes on there. */
	_onEditorSavedAndSwitching(this: DocumentView): void {
		const wasWaiting = this._localEditorsWaitLabel !== '';
		this._stopWaitingForLocalEditors();
		app.localEditorNames = [];
		if (wasWaiting) this._switchToEditMode();
	},

	_sendEditingStarted(this: DocumentView): void {
		window.collab?.sendMessage({ type: 'editing_started' });
	},

	/** While others edit a copy, this view waits for them. */
	_followLocalEditorsAfterLoad(this: DocumentView): void {
		const { localEditorNames: names = [] } = app;
		if (!names.length || !this.isEditMode()) return;
		this.setPermission('readonly');
		this._onOtherUserEditingStarted(names.join(', '));
	},

	_askLocalEditorsToJoin(this: DocumentView): void {
		const { localEditorNames: names = [] } = app;
		if (!names.length) {
			this._switchToEditMode();
			return;
		}
		app.socket.sendMessage(requestCollabEditing);
		this._stopWaitingForLocalEditors();
		const text = _('Waiting for {0} to save and edit together...');
		this._localEditorsWaitLabel = text.replace('{0}', names.join(', '));
		this.uiManager.showSnackbar(this._localEditorsWaitLabel, undefined, undefined, -1);
	},

	_stopWaitingForLocalEditors(this: DocumentView): void {
		if (this._localEditorsWaitLabel) this.uiManager.closeSnackbarWithLabel(this._localEditorsWaitLabel);
		this._localEditorsWaitLabel = '';
	},

	/** For who edits a copy: it is saved, and the document opens on the server once the storage has it. */
	_showCollabEditChoiceDialog(this: DocumentView, title: string, message: string): void {
		if (window.collab?.switchedToServer) return;
		const goOnTogether = () => {
			window._switchToServerAfterSave = true;
			this.save(true, false);
		};
		ask(this, title, message, _('Continue alone'), goOnTogether);
	},

	/** For who only reads. */
	_showCollabJoinDialog(this: DocumentView, title: string, message: string, join: () => void): void {
		ask(this, title, message, _('Keep viewing'), join);
	},
};

function ask(
	{ uiManager }: DocumentView,
	title: string,
	message: string,
	no: string,
	join: () => void,
): void {
	uiManager.showYesNoButton('edit-together', title, message, _('Edit together'), no, join, undefined, true);
}

addTopics(DocumentView, editingTogether);
