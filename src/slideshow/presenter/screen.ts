/**
 * The screen of a show: a dialog over the whole page, so that nothing below takes a key, and whoever was writing goes on
 * there at its end. What lies in it can fill the whole screen.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import { ignoreKeysOfShow } from '../ignoreKeysOfShow';
import { SlideRenderer2d } from '../renderer/SlideRenderer2d';
import { SlideRendererGl } from '../renderer/SlideRendererGl';
import type { SlideShowPresenter } from './SlideShowPresenter';
import './screen.css';

/** CSS pixels that a finger must go across. */
const SWIPE = 50;

export const screen = {
	/** False when the browser refuses the window that the show needs. */
	_makeScreen(this: SlideShowPresenter, inWindow: boolean): boolean {
		this._screenLife = new AbortController();
		if (!inWindow && this._shellOpensSlideshowWindow()) {
			const page = this._openSlideshowWindow();
			if (page) this._createPresenterHTML(page.body, inWindow);
			return page !== null;
		}
		const isInShell = this._isInWindowsShell();
		if (!inWindow && isInShell) this._tellWindowsShell(true);
		this._createPresenterHTML(document.body, inWindow);
		if (!inWindow && !isInShell && !this._map.wopi.DownloadAsPostMessage) this._keepScreenFilled();
		return true;
	},

	/** Makes the dialog that is the screen. What else belongs to it, such as its bar, joins the canvas in the container. */
	_createPresenterHTML(this: SlideShowPresenter, parent: HTMLElement, inWindow: boolean): void {
		const dialog = DomUtil.createWithId('dialog', 'presenter-container', parent);
		const container = DomUtil.createWithId('div', 'slideshow-container', dialog);
		this._presenterContainer = dialog;
		dialog.className = 'tarnel-slideshow2';
		dialog.ariaLabel = _('Slide Show');
		this._createCanvas(container);
		this._createProgressBar(container);
		if (this._isWelcomePresentation) this._addWelcomeCloseButton(container);
		else this._createSlideNav(container, !inWindow);
		this._listenToKeys(dialog);
		// The browser has ways of its own to close a dialog, such as the back button of phones.
		const quit = () => this._presenterContainer === dialog && this._slideShowNavigator.quit();
		dialog.addEventListener('cancel', (event) => {
			event.preventDefault();
			quit();
		});
		dialog.addEventListener('close', quit);
		this._focusedBefore = document.activeElement as HTMLElement | null;
		dialog.showModal();
		this._slideShowCanvas!.focus();
	},

	_createCanvas(this: SlideShowPresenter, container: HTMLElement): void {
		const canvas = this._addCanvas(container);
		try {
			this._slideRenderer = new SlideRendererGl(canvas, this);
		} catch (error) {
			app.console.debug('No graphics card for the show:', error);
			// A canvas that was asked for the graphics card gives nothing else any more.
			canvas.remove();
			this._slideRenderer = new SlideRenderer2d(this._addCanvas(container), this);
		}
	},

	/** Makes the canvas of the slides. What it shows as a picture is also written in it, for who can't see it. */
	_addCanvas(this: SlideShowPresenter, container: HTMLElement): HTMLCanvasElement {
		const canvas = DomUtil.createWithId('canvas', 'slideshow-canvas', container);
		canvas.tabIndex = -1;
		canvas.role = 'group';
		canvas.ariaLabel = _('Slide');
		if (window.enableAccessibility) canvas.ariaLive = 'assertive';
		canvas.addEventListener('click', (event) => this._onCanvasClick(event));
		canvas.addEventListener('pointermove', (event) => this._onCanvasPointerMove(event));
		this._watchSwipes(canvas);
		// By this the browser knows to give it back. It would keep the canvas of a show that is over for that.
		canvas.addEventListener('webglcontextlost', (event) => {
			if (canvas === this._slideShowCanvas) event.preventDefault();
		});
		canvas.addEventListener('webglcontextrestored', () => this._onGraphicsCardBack(canvas));
		this._slideShowCanvas = canvas;
		return canvas;
	},

	/** Draws anew once the browser gives the graphics card back, which it may take away as when the machine wakes up. */
	_onGraphicsCardBack(this: SlideShowPresenter, canvas: HTMLCanvasElement): void {
		const { _slideRenderer: renderer } = this;
		if (canvas !== this._slideShowCanvas || !(renderer instanceof SlideRendererGl)) return;
		this._slideShowHandler.skipTransition();
		renderer.renewContext();
		// What stands behind the last slide was drawn once.
		if (this._slideShowNavigator.isBehindSlides) this.endPresentation(false);
		this.onUpdateParts();
	},

	_watchSwipes(this: SlideShowPresenter, canvas: HTMLCanvasElement): void {
		let start: number | undefined;
		canvas.addEventListener('pointerdown', ({ pointerType, isPrimary, clientX }) => {
			// With a second finger it is no swipe any more.
			start = pointerType === 'touch' && isPrimary ? clientX : undefined;
		});
		canvas.addEventListener('pointerup', ({ clientX }) => {
			const way = clientX - (start ?? clientX);
			start = undefined;
			if (Math.abs(way) >= SWIPE) this._slideShowNavigator.onSwipe(way < 0 ? 'left' : 'right');
		});
	},

	// --- Keys: only Tab is the browser's, as it would load the page anew by F5

	_listenToKeys(this: SlideShowPresenter, dialog: HTMLDialogElement): void {
		dialog.addEventListener('keydown', (event) => {
			this._onKey(event);
			event.stopPropagation();
		});
		// When nothing has the focus, or the editor's window has it and the show has one of its own.
		const onKeyElsewhere = (event: KeyboardEvent) => {
			const isOfShow = event.target === document.body || dialog.ownerDocument !== document;
			if (!isOfShow) return;
			this._onKey(event);
			event.stopPropagation();
		};
		window.addEventListener('keydown', onKeyElsewhere, { capture: true, signal: this._screenLife!.signal });
	},

	_onKey(this: SlideShowPresenter, event: KeyboardEvent): void {
		this._lastKey = event;
		const isPress = event.key === 'Enter' || event.key === ' ';
		if (isPress && (event.target as Element).matches('button, a')) return;
		if (!this._slideShowNavigator.onKeyDown(event) && event.key !== 'Tab') event.preventDefault();
	},

	// --- The whole screen

	/** Firefox leaves it for each window that opens, and comes back only when somebody presses. */
	_keepScreenFilled(this: SlideShowPresenter): void {
		void this._fillScreen();
		const onClick = () => document.fullscreenEnabled && !this.isFullscreen() && void this._fillScreen();
		this._presenterContainer?.addEventListener('click', onClick, { signal: this._screenLife?.signal });
	},

	async _fillScreen(this: SlideShowPresenter): Promise<void> {
		try {
			// The last show may still be on its way out of it, and would take this one along.
			await this._screenLeft;
			await this._slideShowCanvas?.parentElement?.requestFullscreen();
		} catch (error) {
			app.console.warn('No full screen for the show:', error);
		}
	},

	isFullscreen(this: SlideShowPresenter): boolean {
		const container = this._slideShowCanvas?.parentElement;
		return Boolean(container) && document.fullscreenElement === container;
	},

	/** The browser has ways of its own out of the full screen, which end the show. */
	_onFullScreenChange(this: SlideShowPresenter): void {
		const wasFullscreen = this._wasFullscreen;
		this._wasFullscreen = this.isFullscreen();
		// The window of who speaks has only taken it for a moment.
		if (!wasFullscreen || this._wasFullscreen || this._map.presenterConsole?.hasJustOpened()) return;
		this._slideShowNavigator.quit();
	},

	_removeScreen(this: SlideShowPresenter): void {
		const dialog = this._presenterContainer;
		if (this.isFullscreen()) this._screenLeft = document.exitFullscreen().catch(app.console.warn);
		this._screenLife?.abort();
		this._wasFullscreen = false;
		this._slideRenderer?.deleteResources();
		this._slideRenderer = undefined;
		this._presenterContainer = this._slideShowCanvas = this._progressBarContainer = null;
		this._dropSlideNav();
		dialog?.close();
		dialog?.remove();
		// The browser gives the focus back by itself, but not from the full screen.
		if (document.activeElement === document.body) this._focusedBefore?.focus();
		this._focusedBefore = null;
		// That of a button which is gone, or of what has the focus again.
		this._map.tooltip?.dismiss();
		ignoreKeysOfShow(this._lastKey);
		this._lastKey = undefined;
	},
};
