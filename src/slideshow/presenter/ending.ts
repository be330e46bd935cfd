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
		if (!this._checkAlreadyPresenting()) return;
		this._pauseTimer?.stopTimer();
		this._pauseTimer = null;
		if (!force && this._presentationInfo?.isEndless) {
			this.startTimer(this._getRepeatDuration());
			return;
		}
		if (!force && this.exitSlideshowWithWarning()) return;
		this.stopLoader();
		this._slideShowHandler.exitSlideShow();
		this._slideCompositor?.deleteResources();
		this._removeScreen();
		this.isAtEnd = this._presentationInfoChanged = false;
	},

	/** Whether there is a text now: without a graphics card there is none. */
	exitSlideshowWithWarning(this: SlideShowPresenter): boolean {
		const { _slideRenderer: renderer } = this;
		if (!renderer || renderer._context.is2dGl()) return false;
		renderer.pauseRendering();
		new StaticTextRenderer(renderer._context).display(_('Click to exit presentation...'));
		this.isAtEnd = true;
		return true;
	},

	startTimer(this: SlideShowPresenter, seconds: number): void {
		const { _slideRenderer: renderer, _slideShowNavigator: navigator } = this;
		if (!renderer) return;
		renderer.pauseRendering();
		const Timer = renderer._context instanceof RenderContextGl ? PauseTimerGl : PauseTimer2d;
		this._pauseTimer = new Timer(renderer._context, seconds, () => navigator.goToFirstSlide());
		this._pauseTimer.startTimer();
	},

	startLoader(this: SlideShowPresenter): void {
		try {
			this._canvasLoader = new CanvasLoaderGl(this._slideRenderer!._context);
		} catch {
			this._canvasLoader = new CanvasLoader2d();
		}
		this._canvasLoader.startLoader();
	},

	stopLoader(this: SlideShowPresenter): void {
		this._canvasLoader?.stopLoader();
		this._canvasLoader = null;
	},
};
