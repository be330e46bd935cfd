/**
 * Plays a presentation from a file that the server makes of it: on the whole screen, or in a window of its own. Where
 * the browser refuses the whole screen, the editor makes room for the file.
 */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import { Handler } from '../../core/Handler';
import { _ } from '../../core/translate';
import { Browser } from '../../dom/Browser';
import type { MapEvents } from '../../map/events';
import { ignoreKeysOfShow } from '../ignoreKeysOfShow';
import { processLinks } from './links';
import { keepVideosInPlace } from './safariVideos';
import './slideShow.css';

const WATCH_INTERVAL = 500;
/** What the sanitiser makes of a script. */
const BLANK_URL = 'about:blank';

export class SlideShow extends Handler {
	/** A show has the whole screen, and all keys are for it. */
	fullscreen = false;
	_slideURL = '';
	_startSlideNumber = 0;
	/** It has the file, here or in the other window. */
	_slideShow: HTMLIFrameElement | null = null;
	_slideShowWindowProxy: Window | null = null;
	private _windowCloseInterval?: number;
	/** A show that has ended meanwhile leaves the file alone. */
	private _awaitsFile = false;

	override addHooks(): void {
		const { _map: map, signal } = this;
		map.on('fullscreen', (event) => this._onFullScreen(event), signal);
		map.on('presentinwindow', (event) => this._onPresentWindow(event), signal);
		map.on('slidedownloadready', (event) => this._onSlideDownloadReady(event), signal);
		map.on('error', ({ cmd }) => cmd === 'downloadas' && this._awaitsFile && this._end(), signal);
		document.addEventListener('fullscreenchange', () => this._onFullScreenChange(), { signal });
	}

	async _onFullScreen({ startSlideNumber = 0 }: MapEvents['fullscreen']): Promise<void> {
		if (!this._mayStart()) return;
		if (app.slidra.areAllSlidesHidden()) {
			inform('allslidehidden-modal', _('Empty Slide Show'), _('All slides are hidden.'));
			return;
		}
		this._startSlideNumber = startSlideNumber;
		if (this._map.wopi.DownloadAsPostMessage || (await this._fillScreen())) this._requestFile();
	}

	/** False when the show has ended meanwhile. */
	private async _fillScreen(): Promise<boolean> {
		const frame = this._addFrame(this._map.getContainer());
		this.fullscreen = true;
		try {
			await frame.requestFullscreen();
		} catch (error) {
			app.console.warn('No full screen for the show:', error);
			if (this._slideShow !== frame) return false;
			this._stopFullScreen();
			return true;
		}
		return this._slideShow === frame;
	}

	/** The browser opens windows only right after a click or a key, so this one is there before the file. */
	_onPresentWindow({ startSlideNumber = 0 }: MapEvents['presentinwindow']): void {
		if (!this._mayStart()) return;
		this._startSlideNumber = startSlideNumber;
		if (!this._map.wopi.DownloadAsPostMessage && !this._openWindow()) return;
		this._requestFile();
	}

	private _mayStart(): boolean {
		if (this._checkPresentationDisabled()) this._notifyPresentationDisabled();
		else if (this._checkAlreadyPresenting()) this._notifyAlreadyPresenting();
		else return true;
		return false;
	}

	_checkPresentationDisabled(): boolean {
		return Boolean(this._map.wopi.DisablePresentation);
	}

	_notifyPresentationDisabled(): void {
		inform(
			'presentation-disabled-modal',
			_('Presentation disabled'),
			_('Presentation mode has been disabled for this document'),
		);
	}

	_checkAlreadyPresenting(): boolean {
		if (this._slideShowWindowProxy?.closed) this._stopWindow();
		return this._slideShow !== null;
	}

	_notifyAlreadyPresenting(): void {
		inform(
			'already-presenting-modal',
			_('Already presenting'),
			_('You are already presenting this document'),
		);
	}

	private _requestFile(): void {
		// The host plays it itself, and tells nobody when that ends.
		this._awaitsFile = !this._map.wopi.DownloadAsPostMessage;
		this._map.downloadAs('slideshow.svg', 'svg', undefined, 'slideshow');
	}

	_onSlideDownloadReady({ url }: MapEvents['slidedownloadready']): void {
		if (!this._awaitsFile) return;
		this._awaitsFile = false;
		const address = new URL(window.processVexaUrl?.({ url, type: 'slideshow' }) ?? url, location.href);
		address.searchParams.append('attachment', '0');
		this._slideURL = address.href;
		app.console.debug(`slide file url : ${this._slideURL}`);
		this._startPlaying();
	}

	_startPlaying(): void {
		const frame = this._slideShow;
		const address = addressIfSafe(`${this._slideURL}&StartSlideNumber=${this._startSlideNumber}`);
		if (!frame) {
			if (Browser.safari) {
				console.error('In Safari without fixing slideshow videos, this may cause videos to be offset');
			}
			location.assign(address);
			return;
		}
		frame.addEventListener('load', () => this._onFileLoaded(frame), { once: true });
		frame.src = address;
		if (this.fullscreen) {
			this._showNotice(_('Presenting in fullscreen'), _('End Presentation'), () => this._stopFullScreen());
		}
	}

	private _onFileLoaded(frame: HTMLIFrameElement): void {
		if (window.processVexaUrl) processLinks(frame.contentDocument);
		if (Browser.safari) keepVideosInPlace(frame);
		this._takeKeys(frame);
	}

	// --- Keys

	private _takeKeys(frame: HTMLIFrameElement): void {
		frame.contentWindow?.focus();
		// Nothing where a host serves the file from elsewhere.
		frame.contentDocument?.addEventListener('keydown', (event) => this._onSlideWindowKeyPress(event));
	}

	/** What the browser would do with F5 there is to load the page anew. */
	_onSlideWindowKeyPress(event: KeyboardEvent): void {
		if (event.code === 'F5') event.preventDefault();
		else if (event.code === 'Escape') this._end();
	}

	// --- The end

	private _end(): void {
		if (this._slideShowWindowProxy) {
			window.focus();
			this._slideShowWindowProxy.close();
			this._stopWindow();
		} else this._stopFullScreen();
	}

	/** Also for the browser's own ways out of the full screen. */
	_onFullScreenChange(): void {
		if (this.fullscreen && document.fullscreenElement !== this._slideShow) this._stopFullScreen();
	}

	/** The browser leaves the full screen with the frame. */
	_stopFullScreen(): void {
		this.fullscreen = false;
		this._forget(_('Presenting in fullscreen'));
		this._map.focus();
		ignoreKeysOfShow();
	}

	/** Whoever works on beside the show keeps the keyboard. */
	private _stopWindow(): void {
		clearInterval(this._windowCloseInterval);
		this._slideShowWindowProxy = null;
		this._forget(_('Presenting in another window'));
	}

	private _forget(notice: string): void {
		this._awaitsFile = false;
		this._slideShow?.remove();
		this._slideShow = null;
		this._map.uiManager.closeSnackbarWithLabel(notice);
	}

	// --- Frame and window

	private _addFrame(parent: HTMLElement): HTMLIFrameElement {
		const frame = parent.ownerDocument.createElement('iframe');
		frame.className = 'tarnel-slideshow';
		frame.title = _('Slide Show');
		parent.append(frame);
		this._slideShow = frame;
		// What is typed until the file comes isn't meant for the document.
		this._takeKeys(frame);
		return frame;
	}

	private _openWindow(): boolean {
		const opened = window.open('', '_blank', 'popup');
		if (!opened) {
			inform(
				'popup-blocked-modal',
				_('Windowed Presentation Blocked'),
				_(
					'Presentation was blocked. Please allow pop-ups in your browser. This lets slide shows to be displayed in separated windows, allowing for easy screen sharing.',
				),
			);
			return false;
		}
		const { document } = opened;
		document.title = _('Windowed Presentation: ') + (this._map.wopi.BaseFileName ?? '');
		Object.assign(document.body.style, { margin: 0, padding: 0, height: '100%', overflow: 'hidden' });
		document.documentElement.style.height = '100%';
		this._slideShowWindowProxy = opened;
		Object.assign(this._addFrame(document.body).style, { width: '100%', height: '100%', border: 0 });
		// For when the frame has lost the keyboard.
		document.addEventListener('keydown', (event) => this._onSlideWindowKeyPress(event));
		this._windowCloseInterval = window.setInterval(() => opened.closed && this._stopWindow(), WATCH_INTERVAL);
		this._showNotice(_('Presenting in another window'), _('Close Presentation'), () => this._end(), -1);
		return true;
	}

	private _showNotice(text: string, action: string, run: () => void, timeout?: number): void {
		this._map.uiManager.showSnackbar(text, action, run, timeout, false, true);
	}
}

function inform(id: string, title: string, message: string): void {
	app.map.uiManager.showInfoModal(id, title, message, '', _('OK'));
}

/** What the sanitiser gives back is unescaped, and leads elsewhere. */
function addressIfSafe(address: string): string {
	return sanitizeUrl(address) === BLANK_URL ? BLANK_URL : address;
}
