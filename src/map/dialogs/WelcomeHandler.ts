/**
 * Shows each user once what is new in a version of the server; `map.welcome`. In a browser that is a page in a
 * dialog. The desktop apps play a presentation, and only have to be asked for it.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { welcomeSlideshow } from '../../protocol/session';
import type { FramedPageMessage, WelcomeTexts } from '../../protocol/windowMessages/framedPages';
import type { DocumentView } from '../DocumentView';
import { FramedPageHandler } from './FramedPageHandler';

/** The version for which the user has seen it. */
const SEEN = 'RUZWelcomeVersion';
/** The page has failed to load, and stays away for the rest of this day. */
const DISABLED = 'RUZWelcomeDisabled';
const DISABLED_DATE = 'RUZWelcomeDisabledDate';

const RETRY_TIME = 200;

export class WelcomeHandler extends FramedPageHandler {
	readonly _url = window.makeWsUrl(app.QFUtil.getURL('/welcome/welcome.html'));
	/** How often a page that doesn't show itself is loaded again. */
	_retries = 3;
	private _retryTimer?: number;

	constructor(map: DocumentView) {
		super(map);
		map.on('updateviewslist', () => this._onViews(), map.signal);
	}

	override addHooks(): void {
		if (!this._hasSlideshow()) super.addHooks();
	}

	private _hasSlideshow(): boolean {
		return window.detect(window.features.welcomeSlideshow);
	}

	private _onViews(): void {
		if (!this.isGuest() && window.autoShowWelcome && this.shouldWelcome()) this.showWelcomeDialog();
		else if (this.shouldWelcomeWithSlideshow()) this.showWelcomeSlideshow(true);
	}

	/** A guest has no preferences that would last. */
	isGuest(): boolean {
		const { _docLayer: layer, _viewInfo: views } = this._map;
		return Boolean(views.get(layer?._viewId as number)?.userextrainfo?.is_guest);
	}

	shouldWelcome(): boolean {
		const { prefs } = window;
		const date = prefs.get(DISABLED_DATE);
		const wasDisabled = prefs.getBoolean(DISABLED) && date !== undefined;
		if (wasDisabled && date === today()) return false;
		if (wasDisabled) for (const key of [DISABLED, DISABLED_DATE]) prefs.remove(key);
		return this._isNew();
	}

	shouldWelcomeWithSlideshow(): boolean {
		return this._hasSlideshow() && this._isNew();
	}

	private _isNew(): boolean {
		return window.prefs.get(SEEN) !== app.socket.RUZServer.Version;
	}

	private _markSeen(): void {
		window.prefs.set(SEEN, app.socket.RUZServer.Version);
	}

	/** `automatic`: nobody has asked for it. */
	showWelcomeSlideshow(automatic = false): void {
		// This page is the presentation itself.
		if (window.vexaParams.get('welcome') === 'true') return;
		app.socket.sendMessage(welcomeSlideshow(automatic));
		this._markSeen();
	}

	async showWelcomeDialog(): Promise<void> {
		const params = { ui_theme: window.prefs.getBoolean('darkTheme') ? 'dark' : 'light' };
		await this._load(this._url, params, {
			prefix: 'iframe-welcome',
			frameTitle: _('Welcome Dialog'),
		});
	}

	isOpen(): boolean {
		return this._retryTimer !== undefined || this._iframeDialog?.queryContainer() !== undefined;
	}

	remove(): void {
		this.removeIframe();
	}

	override close(): void {
		const wasOpen = this.isOpen();
		this._cancelRetry();
		this.remove();
		if (wasOpen) this._map.fire('welcomeclosed');
	}

	override onMessage(message: FramedPageMessage): void {
		const dialog = this._iframeDialog;
		switch (message.MessageId) {
			case 'welcome-show':
				dialog?.show();
				break;
			case 'welcome-translate':
				dialog?.clearTimeout();
				dialog?.postMessage({ ...message, strings: translate((message as WelcomeTexts).strings) });
				break;
			case 'welcome-close':
				this._markSeen();
				this.close();
				break;
			case 'iframe-welcome-load':
				if (dialog && !dialog.isVisible()) this._onFailure();
		}
	}

	private _onFailure(): void {
		if (this._retries > 0) {
			this._retries--;
			this.remove();
			this._cancelRetry();
			this._retryTimer = app.timerRegistry.setTimeout('welcome', () => this._retry(), RETRY_TIME);
		} else {
			window.prefs.setMultiple({ [DISABLED]: true, [DISABLED_DATE]: today() });
			this.close();
		}
	}

	private _retry(): void {
		this._retryTimer = undefined;
		this.showWelcomeDialog();
	}

	private _cancelRetry(): void {
		app.timerRegistry.clearTimeout(this._retryTimer);
		this._retryTimer = undefined;
	}
}

/** "Wed-Jan-01-2025" */
function today(): string {
	return new Date().toDateString().replaceAll(' ', '-');
}

function translate(strings: WelcomeTexts['strings']): WelcomeTexts['strings'] {
	const translated = Object.keys(strings).map((text) => [
		text,
		_(text).replace('{vexaversion}', () => window.vexawsdVersion),
	]);
	return Object.fromEntries(translated);
}
