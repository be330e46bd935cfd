/** How a show ends, or begins again. All ways out of it meet here. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { RenderContextGl } from '../context/RenderContextGl';
import { CanvasLoader2d, CanvasLoaderGl } from '../overlays/CanvasLoader';
import { PauseTimer2d, PauseTimerGl } from '../overlays/PauseTimer';
import { StaticTextRenderer } from '../overlays/StaticTextRenderer';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const ending = {
	/** Behind the last slide a text says how to go; with `force` the screen goes at once. */
	endPresentation(this: SlideShowPresenter, force: boolean): void {
		app.console.debug('SlideShowPresenter.endPresentation');
		// Some ways out lead here twice, as the end of the full screen does.
		if (!this._checkAlreadyPresenting()) return;
		this.leaveEndScreen();
		if (!force && this._presentationInfo?.isEndless) {
			this._stopLeading();
			this.startTimer(this._getRepeatDuration());
		} else if (force || !this.exitSlideshowWithWarning()) this._endShow();
	},

	_endShow(this: SlideShowPresenter): void {
		this._stopLeading();
		this.stopLoader();
		this._slideShowNavigator.leaveShow();
		this._slideShowHandler.exitSlideShow();
		this._slideCompositor?.deleteResources();
		this._removeScreen();
		this._startingPresentation = this._presentationInfoChanged = false;
		this._restoreSurroundings();
		this.schedulePresentingSnackbarUpdate();
	},

	// --- Behind the last slide

	/** Shows the text behind the last slide. False where there is none, as without a graphics card. */
	exitSlideshowWithWarning(this: SlideShowPresenter): boolean {
		const { _slideRenderer: renderer } = this;
		if (!renderer || renderer._context.is2dGl()) return false;
		const text = _('Click to exit presentation...');
		this._leaveLastSlide();
		this._endText = new StaticTextRenderer(renderer._context);
		this._endText.display(text);
		this._slideShowHandler.addA11yString(text);
		this._map.presenterConsole?.update();
		return true;
	},

	startTimer(this: SlideShowPresenter, seconds: number): void {
		app.console.debug('SlideShowPresenter.startTimer');
		const { _slideRenderer: renderer, _slideShowNavigator: navigator } = this;
		if (!renderer) return;
		this._leaveLastSlide();
		const Timer = renderer._context instanceof RenderContextGl ? PauseTimerGl : PauseTimer2d;
		this._pauseTimer = new Timer(renderer._context, seconds, () => navigator.goToFirstSlide());
		this._pauseTimer.startTimer();
		const text = _('Pause... ( %SECONDS% )').replace('%SECONDS%', String(Math.ceil(seconds)));
		if (this._pauseTimer) this._slideShowHandler.addA11yString(text);
		this._map.presenterConsole?.update();
	},

	/** Stops what moves on the last slide, so that nothing draws over the text behind it. */
	_leaveLastSlide(this: SlideShowPresenter): void {
		const { currentSlideIndex } = this._slideShowNavigator;
		if (currentSlideIndex !== undefined) this._slideShowHandler.cleanLeavingSlideStatus(currentSlideIndex);
		this._slideRenderer?.pauseRendering();
	},

	/** Takes away what stands behind the last slide: a slide shows again, or the show ends. */
	leaveEndScreen(this: SlideShowPresenter): void {
		if (!this._endText && !this._pauseTimer) return;
		this._endText?.releaseResources();
		this._pauseTimer?.stopTimer();
		this._endText = this._pauseTimer = null;
		this._slideShowHandler.addA11yString('');
	},

	// --- Until the first slide is there

	startLoader(this: SlideShowPresenter): void {
		this._canvasLoader ??= this._makeLoader();
		this._canvasLoader.startLoader();
		this._startingPresentation = false;
	},

	_makeLoader(this: SlideShowPresenter): CanvasLoaderGl | CanvasLoader2d {
		try {
			return new CanvasLoaderGl(this._slideRenderer!._context);
		} catch {
			return new CanvasLoader2d();
		}
	},

	stopLoader(this: SlideShowPresenter): void {
		this._canvasLoader?.stopLoader();
		this._canvasLoader = null;
	},
};
