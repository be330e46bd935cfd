/**
 * What the user is told and asked while a native app, or the engine inside the page, edits a local copy of the
 * document: how its saves fared. The page's start calls these.
 */

import { _ } from '../../core/translate';
import type { DocumentView } from '../DocumentView';

const failedId = 'save-failed-modal';

export const localCopy = {
	/** The document is where it belongs. */
	_nativeSaveSucceeded(this: DocumentView, _isAutosave: boolean): void {
		this.saveState?.showSavedStatus();
	},

	/**
	 * `conflict`: the storage has a newer version. `uploadFailed`: the local copy has the changes, the storage
	 * hasn't.
	 */
	_nativeSaveFailed(
		this: DocumentView,
		isAutosave: boolean,
		reason: string,
		conflict?: { wasSwitching: boolean },
		uploadFailed = false,
	): void {
		this.saveState?.showSaveFailedStatus();
		if (conflict) {
			askWhoseVersionStays(this, reason, conflict.wasSwitching);
			return;
		}
		// The next one comes by itself.
		if (isAutosave) return;
		const text = uploadFailed
			? _('The document is saved on this computer, but could not be stored on the server.')
			: _('The document could not be saved.');
		this.uiManager.showInfoModal(failedId, '', text, reason, _('OK'));
	},

	_closeUploadFailedPrompt(this: DocumentView): void {
		this.uiManager.closeModal(this.uiManager.generateModalId(failedId));
	},

	_showConflictOfUploadRetry(this: DocumentView, reason: string): void {
		askWhoseVersionStays(this, reason, false);
	},
};

function askWhoseVersionStays(map: DocumentView, reason: string, wasSwitching: boolean): void {
	const text = _('Somebody has changed this document on the server since you opened it.');
	const overwrite = () => {
		window._druvForceNextUpload = true;
		window._switchToServerAfterSave = wasSwitching;
		map.save(true, false);
	};
	map.uiManager.showConfirmModal('upload-conflict-modal', text, reason, _('Overwrite'), overwrite);
}
