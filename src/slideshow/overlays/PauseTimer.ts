/** The pause after which an endless show begins again. It counts the seconds. */

import { _ } from '../../core/translate';
import type { RenderContext } from '../context/RenderContext';
import { StaticTextRenderer, writeInMiddle } from './StaticTextRenderer';

export class PauseTimer {}

export class PauseTimerGl extends StaticTextRenderer {
	/** Seconds. */
	private pauseTimeRemaining: number;
	private startTime = 0;
	/** Until the pause is over, or was ended. */
	private textCanvas: HTMLCanvasElement | null;
	private drawnSeconds?: number;

	constructor(
		canvasContext: RenderContext,
		private readonly pauseDuration: number,
		private readonly onComplete: () => void,
	) {
		super(canvasContext);
		this.pauseTimeRemaining = pauseDuration;
		this.textCanvas = this.create2DCanvasWithText('');
		if (!this.textCanvas) return;
		this.prepareTransition();
	}

	startTimer(): void {
		if (this.context.isDisposed()) return;
		this.startTime = performance.now();
		requestAnimationFrame(this.count);
	}

	private readonly count = () => {
		if (this.context.isDisposed() || !this.textCanvas) return;
		const passed = (performance.now() - this.startTime) / 1000;
		this.pauseTimeRemaining = Math.max(0, this.pauseDuration - passed);
		this.drawSeconds();
		if (this.pauseTimeRemaining > 0) {
			requestAnimationFrame(this.count);
			return;
		}
		this.stopTimer();
		this.onComplete();
	};

	/** The show doesn't begin again. */
	stopTimer(): void {
		this.pauseTimeRemaining = 0;
		this.textCanvas = null;
		this.releaseResources();
	}

	/** The canvas keeps them until there are others. */
	private drawSeconds(): void {
		const seconds = Math.ceil(this.pauseTimeRemaining);
		if (!this.textCanvas || seconds === this.drawnSeconds) return;
		this.drawnSeconds = seconds;
		writeInMiddle(this.textCanvas, _('Pause... ( %SECONDS% )').replace('%SECONDS%', String(seconds)));
		if (this.textTexture) this.context.deleteTexture(this.textTexture);
		this.textTexture = this.load2dCanvasToGlCanvas(this.textCanvas);
		this.render();
	}
}

/** Without a graphics card there is no pause. */
export class PauseTimer2d extends PauseTimer {
	constructor(
		_canvasContext: RenderContext,
		_pauseDuration: number,
		private readonly onComplete: () => void,
	) {
		super();
	}

	startTimer(): void {
		this.onComplete();
	}

	stopTimer(): void {}
}
