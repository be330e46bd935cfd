/** Shows that the client is busy: in the loading overlay until there is a document, then in the UI manager's popup. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

export const busy = {
	/** Says what takes time. `bar` allows a progress bar. */
	showBusy(this: DocumentView, label: string, bar = false): void {
		// That app has a progress bar of its own, here and below.
		if (window.ThisIsTheAndroidApp) return;
		if (this._docLayer) this.fire('showbusy', { label });
		else this._progressBar.delayedStart(this, label, bar);
	},

	hideBusy(this: DocumentView): void {
		if (window.ThisIsTheAndroidApp) return;
		this.fire('hidebusy');
		this._progressBar.end();
	},

	_onUpdateProgress(this: DocumentView, event: MapEvents['statusindicator']): void {
		if (event.background) {
			this._showBackgroundProgress(event);
			return;
		}
		switch (event.statusType) {
			case 'start':
				this.showBusy(event.text || _('Please wait...'));
				if (event.forceid !== undefined) this._progressBar.forceid = event.forceid;
				break;
			case 'setvalue':
				this._progressBar.setBar(true);
				this._progressBar.setValue(event.value ?? 0);
				break;
			case 'finish':
			case 'vexaloaded':
			case 'reconnected':
				// A forced progress ends only with its own id.
				if (event.forceid !== this._progressBar.forceid) break;
				this.hideBusy();
				this._progressBar.forceid = undefined;
		}
	},

	/** Saving in the background disturbs as little as possible. */
	_showBackgroundProgress(this: DocumentView, { statusType, value = 0 }: MapEvents['statusindicator']): void {
		const { documentNameInput } = this.uiManager;
		if (statusType === 'start') {
			documentNameInput?.showProgressBar();
			this.saveState?.showSavingStatus();
		} else if (statusType === 'setvalue') documentNameInput?.setProgressBarValue(value);
		else if (statusType === 'finish') {
			documentNameInput?.hideProgressBar();
			this.saveState?.showSavedStatus();
		}
	},
};
