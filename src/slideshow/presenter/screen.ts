/**
 * The screen of a show: a dialog over the whole page, so that nothing below takes a key, and whoever was writing goes on
 * there at its end. What lies in it can fill the whole screen.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import { SlideRenderer2d } from '../renderer/SlideRenderer2d';
import { SlideRendererGl } from '../renderer/SlideRendererGl';
import type { SlideShowPresenter } from './SlideShowPresenter';
import './screen.css';

/** CSS pixels that a finger must go across. */
const SWIPE = 50;

export const screen = {
	_createPresenterHTML(this: SlideShowPresenter): void {
		const dialog = DomUtil.createWithId('dialog', 'presenter-container', document.body);
		const container = DomUtil.createWithId('div', 'slideshow-container', dialog);
		this._presenterContainer = dialog;
		dialog.className = 'tarnel-slideshow2';
		dialog.ariaLabel = _('Slide Show');
		this._createCanvas(container);
		dialog.addEventListener('keydown', (event) => {
			// On a button, these two are the button's.
			const isPress = event.key === 'Enter' || event.key === ' ';
			if (!(isPress && event.target instanceof HTMLButtonElement)) this._slideShowNavigator.onKeyDown(event);
			event.stopPropagation();
		});
		dialog.addEventListener('cancel', (event) => {
			event.preventDefault();
			this._slideShowNavigator.quit();
		});
		dialog.showModal();
		this._slideShowCanvas!.focus();
	},

	_createCanvas(this: SlideShowPresenter, container: HTMLElement): void {
		const canvas = DomUtil.createWithId('canvas', 'slideshow-canvas', container);
		canvas.tabIndex = -1;
		canvas.role = 'img';
		canvas.ariaLabel = _('Slide');
		this._slideShowCanvas = canvas;
		canvas.addEventListener('click', () => this._slideShowNavigator.onClick());
		this._watchSwipes(canvas);
		try {
			this._slideRenderer = new SlideRendererGl(canvas, this);
		} catch (error) {
			app.console.debug('No graphics card for the show:', error);
			// One that was asked for the graphics card gives nothing else any more.
			const plain = canvas.cloneNode() as HTMLCanvasElement;
			canvas.replaceWith(plain);
			this._slideShowCanvas = plain;
			plain.addEventListener('click', () => this._slideShowNavigator.onClick());
			this._watchSwipes(plain);
			this._slideRenderer = new SlideRenderer2d(plain, this);
		}
	},

	_watchSwipes(this: SlideShowPresenter, canvas: HTMLCanvasElement): void {
		let start: number | undefined;
		canvas.addEventListener('pointerdown', ({ pointerType, clientX }) => {
			start = pointerType === 'touch' ? clientX : undefined;
		});
		canvas.addEventListener('pointerup', ({ clientX }) => {
			const way = clientX - (start ?? clientX);
			start = undefined;
			if (Math.abs(way) >= SWIPE) this._slideShowNavigator.onSwipe(way < 0 ? 'left' : 'right');
		});
	},

	async _fillScreen(this: SlideShowPresenter): Promise<void> {
		try {
			await this._slideShowCanvas?.parentElement?.requestFullscreen();
		} catch (error) {
			app.console.warn('No full screen for the show:', error);
		}
	},

	isFullscreen(this: SlideShowPresenter): boolean {
		return (
			this._slideShowCanvas?.parentElement === document.fullscreenElement && this._checkAlreadyPresenting()
		);
	},

	/** The browser has ways of its own out of the full screen, which end the show. */
	_onFullScreenChange(this: SlideShowPresenter): void {
		const isFull = this.isFullscreen();
		if (this._wasFullscreen && !isFull) this._slideShowNavigator.quit();
		this._wasFullscreen = isFull;
	},

	_removeScreen(this: SlideShowPresenter): void {
		this._wasFullscreen = false;
		this._slideRenderer?.deleteResources();
		this._slideRenderer = undefined;
		this._slideShowCanvas = null;
		// Closing gives the focus back to where it was.
		this._presenterContainer?.close();
		this._presenterContainer?.remove();
		this._presenterContainer = null;
	},
};
