/** What changes around a show while it is on: the theme of the page, and what the native apps do for it. */

import { iconAddresses } from '../../app/icons/iconAddresses';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { dressWindow } from '../../dom/dressWindow';
import { fullscreenPresentation } from '../../protocol/slides/show';
import type { SlideShowPresenter } from './SlideShowPresenter';

/** The app knows the window of a show by the fragment. */
const ADDRESS = 'about:blank#druv-presentation';
const FEATURES = 'toolbar=0,scrollbars=0,location=0,statusbar=0,menubar=0,resizable=1,popup=true';
const WATCH_INTERVAL = 500;

export const surroundings = {
	_changeSurroundings(this: SlideShowPresenter, inWindow: boolean): void {
		this.checkDarkMode(true);
		this._isInWindow = inWindow;
		if (inWindow) this._enablePresenterConsole(true);
		this._reportAndroidSlideShow(true);
	},

	_restoreSurroundings(this: SlideShowPresenter): void {
		this._map.uiManager._showBlockNotice();
		this.checkDarkMode(false);
		this._reportAndroidSlideShow(false);
		if (this._isInWindowsShell()) this._tellWindowsShell(false);
		const hadWindow = this._slideShowWindowProxy !== null;
		this._closeSlideShowWindow();
		if (this._isInWindow || hadWindow) this._map.fire('presentinwindowclose');
		if (this._isInWindow) this._enablePresenterConsole(false);
		this._isInWindow = false;
		if (!this._isWelcomePresentation) return;
		this._isWelcomePresentation = false;
		if (window.detect(window.features.welcomeSlideshow)) app.dispatcher.dispatch('closeapp');
	},

	/** The server draws slides in the theme of the page, and they are shown in the light one. Nothing is stored of it. */
	checkDarkMode(this: SlideShowPresenter, starting: boolean): void {
		const isDark = starting ? window.prefs.getBoolean('darkTheme') : this._wasInDarkMode;
		if (isDark) this._map.uiManager.applyDarkMode(!starting, false);
		this._wasInDarkMode = starting && isDark;
	},

	/** Disables the switch of the presenter console during a show, or enables it again. */
	_enablePresenterConsole(this: SlideShowPresenter, disabled: boolean): void {
		const state = String(this._map.uiManager.shouldShowPresenterConsole());
		this._map.fire('commandstatechanged', { commandName: 'presenterconsole', disabled, state });
	},

	/** Adds the button that closes a page which does nothing but show what is new. */
	_addWelcomeCloseButton(this: SlideShowPresenter, container: HTMLElement): void {
		const button = document.createElement('button');
		button.className = 'welcome-slideshow-close-btn';
		button.ariaLabel = _('Close');
		const icon = document.createElement('img');
		icon.src = iconAddresses.getImageURL('lc_closedocument.svg');
		icon.alt = '';
		button.append(icon);
		button.addEventListener('click', () => app.dispatcher.dispatch('closeapp'));
		container.append(button);
	},

	// --- The app for Windows gives the editor's window the whole screen

	_isInWindowsShell(this: SlideShowPresenter): boolean {
		return window.mode.isOVDesktop() && !this._shellOpensSlideshowWindow();
	},

	_tellWindowsShell(isFull: boolean): void {
		app.socket.sendMessage(fullscreenPresentation(isFull));
	},

	// --- Those for Linux and the Mac give the show a window of its own

	_shellOpensSlideshowWindow(): boolean {
		return Boolean((window.ThisIsTheQtApp || window.ThisIsTheMacOSApp) && window.origOpen);
	},

	_openSlideshowWindow(this: SlideShowPresenter): Document | null {
		const opened = window.origOpen!(ADDRESS, '_blank', FEATURES);
		if (!opened) {
			const text = _(
				'Presentation was blocked. Please allow pop-ups in your browser. This lets slide shows to be displayed in separated windows, allowing for easy screen sharing.',
			);
			this._tell('popup-blocked-modal', _('Windowed Presentation Blocked'), text);
			return null;
		}
		this._slideShowWindowProxy = opened;
		void dressWindow(opened.document);
		opened.document.title = `${_('Slide Show')}: ${document.title}`;
		const quit = () => this._slideShowNavigator.quit();
		const watch = () => opened.closed && quit();
		this._windowCloseInterval = app.timerRegistry.setInterval('slideshowwindowclose', watch, WATCH_INTERVAL);
		window.addEventListener('pagehide', quit, { signal: this._screenLife!.signal });
		const notice = _('Presenting in another window');
		this._map.uiManager.showSnackbar(notice, _('Close Presentation'), quit, -1, false, true);
		opened.focus();
		return opened.document;
	},

	_closeSlideShowWindow(this: SlideShowPresenter): void {
		const opened = this._slideShowWindowProxy;
		if (!opened) return;
		this._slideShowWindowProxy = null;
		app.timerRegistry.clearInterval(this._windowCloseInterval);
		this._map.uiManager.closeSnackbarWithLabel(_('Presenting in another window'));
		opened.close();
		this._map.focus();
	},

	// --- The app for Android keeps the display on, and has a button to go back

	_reportAndroidSlideShow(this: SlideShowPresenter, active: boolean): void {
		if (window.ThisIsTheAndroidApp && active !== this._androidSlideShowReported) {
			this._postAndroidSlideShow(active);
		}
	},

	_postAndroidSlideShow(this: SlideShowPresenter, active: boolean): void {
		this._androidSlideShowReported = active;
		window.postMobileMessage?.(`SLIDESHOW ${active ? 'on' : 'off'}`);
	},

	/** Ends the show. Where there is none, the app has missed its end, and is told again. */
	_onAndroidBack(this: SlideShowPresenter): void {
		if (this._checkAlreadyPresenting()) this._slideShowNavigator.quit();
		else this._postAndroidSlideShow(false);
	},
};
