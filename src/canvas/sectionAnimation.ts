/** The frames of an animated section. One section animates at a time. */

import { app } from '../core/app';
import type { CanvasSectionContainer } from './CanvasSectionContainer';
import type { AnimationOptions } from './CanvasSectionObject';

export const sectionAnimation = {
	/** False when a section animates already. */
	startAnimating(this: CanvasSectionContainer, sectionName: string, options: AnimationOptions = {}): boolean {
		const section = this._sectionsByName.get(sectionName);
		if (!section || this._animation) return false;
		section.isAnimating = true;
		this._animation = {
			section,
			duration: options.duration,
			elapsedTime: 0,
			frameCount: 0,
			lastFrameStamp: 0,
			continueAnimating: true,
		};
		if (options.defer) this._requestNextFrame();
		else this._animate(Number(document.timeline.currentTime));
		return true;
	},

	/** Ends the animation; when it is called in the animation's own frame, after that frame. */
	stopAnimating(this: CanvasSectionContainer): void {
		const animation = this._animation;
		if (!animation) return;
		animation.continueAnimating = false;
		if (animation.nextFrame !== undefined) this._endAnimation();
	},

	/** The name of the section that animates. */
	getAnimatingSectionName(this: CanvasSectionContainer): string | undefined {
		return this._animation?.section.name;
	},

	/** Sets the running animation's clock and frame count back to the start. */
	resetAnimation(this: CanvasSectionContainer): void {
		if (this._animation) Object.assign(this._animation, { elapsedTime: 0, frameCount: 0, lastFrameStamp: 0 });
	},

	_requestNextFrame(this: CanvasSectionContainer): void {
		if (!this._animation) return;
		this._animation.nextFrame = app.timerRegistry.requestAnimationFrame('sectionanimation', (time) =>
			this._animate(time),
		);
	},

	_animate(this: CanvasSectionContainer, time: number): void {
		const animation = this._animation;
		if (!animation) return;
		animation.nextFrame = undefined;
		if (animation.lastFrameStamp) animation.elapsedTime += time - animation.lastFrameStamp;
		animation.lastFrameStamp = time;
		animation.frameCount++;
		try {
			animation.section.onAnimate(animation.frameCount, animation.elapsedTime);
		} catch (error) {
			// It has to end, or nothing could animate any more, the next scroll neither.
			animation.continueAnimating = false;
			app.console.error(`The section "${animation.section.name}" failed to animate:`, error);
		}
		this._paint(animation.frameCount, animation.elapsedTime);

		const { continueAnimating, duration = Number.POSITIVE_INFINITY, elapsedTime } = animation;
		if (continueAnimating && elapsedTime < duration) this._requestNextFrame();
		else this._endAnimation();
	},

	_endAnimation(this: CanvasSectionContainer): void {
		const animation = this._animation;
		if (!animation) return;
		app.timerRegistry.cancelAnimationFrame(animation.nextFrame);
		this._animation = undefined;
		animation.section.isAnimating = false;
		animation.section.onAnimationEnded(animation.frameCount, animation.elapsedTime);
	},
};
