/**
 * `map.editingTogether`: the others in a document of which a native app edits a local copy. Two copies can't be joined
 * later: people are asked to go on together on the server, or to wait there until who edits a copy has saved it. Only
 * loaded in apps.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { requestCollabEditing } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';

const chooseHow = _("Choose how you'd like to continue:");

export class EditingTogether {
	private readonly announced = new Set<string>();
	/** Says for whom the view waits. */
	private waitText = '';

	constructor(private readonly map: DocumentView) {}

	/** Asks how to go on with somebody who has come. Each is announced once, unless the notice doesn't say who it is. */
	onUserJoined(name: string, _avatar?: string, userId?: string): void {
		if (!this.map.isEditMode() || (userId && this.announced.has(userId))) return;
		if (userId) this.announced.add(userId);
		this.askEditor(
			_('{0} opened this document').replace('{0}', () => name),
			chooseHow,
		);
	}

	onUserLeft(userId = ''): void {
		this.announced.delete(userId);
	}

	onOtherEditing(name: string, _avatar?: string): void {
		const title = _('{0} started editing').replace('{0}', () => name);
		if (this.map.isEditMode()) this.askEditor(title, chooseHow);
		else {
			const message = _("Someone else is now editing this document. Choose how you'd like to continue:");
			this.askReader(title, message, () => this.askOthersToJoin());
		}
	}

	/** Asks who reads to join the others, who work on the server already. */
	onServerEditing(): void {
		const title = _('Others are editing this document together');
		this.askReader(title, chooseHow, () => window.switchToServerMode?.());
	}

	onRequest(name: string): void {
		const title = _('{0} asks to edit together').replace('{0}', () => name || _('Somebody'));
		this.askEditor(title, chooseHow);
	}

	/** Lets this view edit: whoever edited a copy goes on with it on the server. */
	onCopySaved(): void {
		const wasWaiting = this.waitText !== '';
		this.stopWaiting();
		app.localEditorNames = [];
		if (wasWaiting) this.map._switchToEditMode();
	}

	tellOfEditing(): void {
		window.collab?.sendMessage({ type: 'editing_started' });
	}

	/** Only lets people read as long as others edit a copy. */
	waitForOthers(): void {
		const { localEditorNames: names = [] } = app;
		if (!names.length || !this.map.isEditMode()) return;
		this.map.setPermission('readonly');
		this.onOtherEditing(names.join(', '));
	}

	private askOthersToJoin(): void {
		const { localEditorNames: names = [] } = app;
		if (!names.length) {
			this.map._switchToEditMode();
			return;
		}
		app.socket.sendMessage(requestCollabEditing);
		this.stopWaiting();
		const text = _('Waiting for {0} to save and edit together...');
		this.waitText = text.replace('{0}', () => names.join(', '));
		this.map.uiManager.showSnackbar(this.waitText, undefined, undefined, -1);
	}

	private stopWaiting(): void {
		if (this.waitText) this.map.uiManager.closeSnackbarWithLabel(this.waitText);
		this.waitText = '';
	}

	/** Asks who edits a copy: it is saved, and the document opens on the server once the storage has it. */
	private askEditor(title: string, message: string): void {
		if (window.collab?.switchedToServer) return;
		const goOnTogether = () => {
			window._switchToServerAfterSave = true;
			this.map.save(true, false);
		};
		ask(this.map, title, message, _('Continue alone'), goOnTogether);
	}

	/** Asks who only reads. */
	private askReader(title: string, message: string, join: () => void): void {
		ask(this.map, title, message, _('Keep viewing'), join);
	}
}

function ask(
	{ uiManager }: DocumentView,
	title: string,
	message: string,
	no: string,
	join: () => void,
): void {
	uiManager.showYesNoButton('edit-together', title, message, _('Edit together'), no, join, undefined, true);
}
