/**
 * Asks regular users now and then what they think of the editor; `map.feedback`. The form is an outside page in
 * a dialog.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { FramedPageMessage } from '../../protocol/windowMessages/framedPages';
import { FramedPageHandler } from './FramedPageHandler';

/** False once the user has answered, or never wants to. */
const ENABLED = 'RUZFeedbackEnabled';
/** When the user was last asked, in milliseconds since the epoch. */
const LATER_DATE = 'RUZFeedbackLaterDate';
/** How many documents the user has opened since. */
const COUNT = 'RUZFeedbackCount';

/** Asked is who has opened more documents than this, and this long ago for the last time. */
const ENOUGH_DOCUMENTS = 15;
const PAUSE = 432_000_000;

export class FeedbackHandler extends FramedPageHandler {
	/** This document has been counted. */
	initialized = false;

	override addHooks(): void {
		super.addHooks();
		this.initialized = false;
		this._map.on('updateviewslist', () => this.onUpdateList(), this.signal);
	}

	/** Who joins others hasn't opened the document. */
	onUpdateList(): void {
		if (Number(this._map._docLayer?._viewId) === 0) this.onDocLoaded();
	}

	onDocLoaded(): void {
		const { prefs } = window;
		if (this.initialized) return;
		this.initialized = true;
		if (!prefs.getBoolean(ENABLED, true)) return;
		const count = (prefs.getNumber(COUNT) || 0) + 1;
		prefs.set(COUNT, count);
		const lastAsked = prefs.getNumber(LATER_DATE) || 0;
		const isDue = count > ENOUGH_DOCUMENTS && Date.now() > lastAsked + PAUSE;
		if (isDue && window.autoShowFeedback) this._askLater();
	}

	private _askLater(): void {
		const ask = () => !this.signal.aborted && this.onFeedback();
		app.timerRegistry.setTimeout('feedback', ask, this._map.options.feedbackTimeout);
	}

	onFeedback(): void {
		if (this._map.welcome?.isOpen()) this._askLater();
		else this.askForFeedbackDialog();
	}

	/** Whoever doesn't react has been asked too. */
	askForFeedbackDialog(): void {
		this.postponeFeedback();
		const open = () => void this.showFeedbackDialog();
		this._map.uiManager.showSnackbar(_('Please send us your feedback'), _('OK'), open);
	}

	postponeFeedback(): void {
		window.prefs.setMultiple({ [LATER_DATE]: Date.now(), [COUNT]: 0 });
	}

	private _stopAsking(): void {
		window.prefs.setMultiple({ [ENABLED]: false, [COUNT]: 0 });
	}

	async showFeedbackDialog(): Promise<void> {
		const { Hash, Version } = app.socket.RUZServer;
		const params = {
			mobile: window.mode.isSmallScreenDevice(),
			cssvar: DomUtil.getStyle(document.documentElement, '--ov-primary-element'),
			doctypecolor: DomUtil.getStyle(document.body, '--doc-type'),
			wsdhash: Hash,
			version_number: Version,
			wopi_host_id: window.wopiHostId,
			proxy_prefix_enabled: window.socketProxy ? 'True' : 'False',
			doc_type: this._map.getDocType(),
		};
		await this._load(window.feedbackUrl, params, {
			prefix: 'iframe-dialog',
			id: 'iframe-feedback',
			frameTitle: _('Send Feedback'),
		});
	}

	override onMessage({ MessageId: id }: FramedPageMessage): void {
		switch (id) {
			case 'feedback-show':
				this._iframeDialog?.show();
				break;
			case 'feedback-never':
				this._stopAsking();
				this.removeIframe();
				break;
			case 'feedback-later':
				this.removeIframe();
				this.postponeFeedback();
				break;
			case 'feedback-submit':
				// The form thanks first, and then closes itself.
				this._stopAsking();
				break;
			case 'iframe-feedback-load':
				if (!this._iframeDialog || this._iframeDialog.isVisible()) break;
				this.removeIframe();
				this._askLater();
				break;
			default:
				if (id.endsWith('close')) this.removeIframe();
		}
	}
}
