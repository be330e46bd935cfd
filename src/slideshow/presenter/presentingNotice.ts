/** Tells those who aren't in the show that somebody presents to all, and how to join. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const presentingNotice = {
	/** `me` says that nobody else presents, so this view may. */
	showFollow(this: SlideShowPresenter, me: boolean): void {
		const { uiManager } = this._map;
		// Drawings and phones have no such buttons.
		if (!uiManager.notebookbar || this._map.getDocType() !== 'presentation') return;
		uiManager.showButton('slide-presentation-follow', !me);
		uiManager.enableButton('slide-presentation-follow-me', me);
	},

	/** Waits a moment, as several reports may come at once. */
	schedulePresentingSnackbarUpdate(this: SlideShowPresenter): void {
		this._presentingSnackbarTimer ??= app.timerRegistry.setTimeout(
			'presentingsnackbar',
			() => {
				this._presentingSnackbarTimer = null;
				this.updatePresentingSnackbar();
			},
			0,
		);
	},

	updatePresentingSnackbar(this: SlideShowPresenter): void {
		const { uiManager } = this._map;
		const viewId = this._presenterViewId;
		const name = viewId === null ? undefined : this._map.getViewName(viewId);
		const isBusy = this._presentingSnackbarDismissed || this._isLeader || this._checkAlreadyPresenting();
		const label = name && !isBusy ? _('%1 is presenting').replace('%1', () => name) : null;
		if (this._presentingSnackbarLabel && this._presentingSnackbarLabel !== label) {
			uiManager.closeSnackbarWithLabel(this._presentingSnackbarLabel);
			this._presentingSnackbarLabel = null;
		}
		if (!label || uiManager.hasSnackbar(label)) return;
		this._presentingSnackbarLabel = label;
		const follow = () => app.dispatcher.dispatch('followpresentation');
		const dismiss = () => {
			this._presentingSnackbarDismissed = true;
		};
		const action = _('Follow Presentation');
		uiManager.showSnackbar(label, action, follow, -1, false, true, false, dismiss, viewId!);
	},
};
