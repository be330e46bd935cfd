/** Slides that go by themselves: once their effects are over, and after their time. People can hold that. */

import { _ } from '../../core/translate';
import type { SlideShowHandler } from './SlideShowHandler';

export const advancing = {
	/** Of the slide that is shown; one without effects is as far at once. */
	notifyAnimationsEnd(this: SlideShowHandler): void {
		const { presenter, theMetaPres } = this;
		const hash = theMetaPres?.getCurrentSlideHash() ?? '';
		const isRound = presenter._isWelcomePresentation || presenter._presentationInfo?.isEndless;
		if (theMetaPres?.isLastSlide(hash) && !isRound) return;
		const { nextSlideDuration = 0 } = theMetaPres?.getSlideInfo(hash) ?? {};
		if (nextSlideDuration > 0) this.startAutomaticAdvanceTimeout(nextSlideDuration);
	},

	/** In milliseconds. */
	startAutomaticAdvanceTimeout(this: SlideShowHandler, duration: number): void {
		this.cancelAutomaticAdvance();
		this.automaticAdvanceRemaining = duration;
		if (this.isAutomaticAdvancePaused) return;
		this.automaticAdvanceStart = performance.now();
		this.automaticAdvanceTimeout = setTimeout(() => this.advance(), duration);
	},

	/** The slide is left, or one of its effects is taken back. */
	cancelAutomaticAdvance(this: SlideShowHandler): void {
		clearTimeout(this.automaticAdvanceTimeout);
		this.automaticAdvanceTimeout = undefined;
		this.automaticAdvanceRemaining = 0;
	},

	/** Stays so on the next slides. */
	toggleAutomaticAdvancePause(this: SlideShowHandler): void {
		this.isAutomaticAdvancePaused = !this.isAutomaticAdvancePaused;
		this.addA11yString(this.isAutomaticAdvancePaused ? _('Paused') : _('Resumed'));
		if (!this.isAutomaticAdvancePaused) {
			if (this.automaticAdvanceRemaining) this.startAutomaticAdvanceTimeout(this.automaticAdvanceRemaining);
		} else if (this.automaticAdvanceTimeout !== undefined) {
			const waited = performance.now() - this.automaticAdvanceStart;
			const remaining = Math.max(1, this.automaticAdvanceRemaining - waited);
			this.cancelAutomaticAdvance();
			this.automaticAdvanceRemaining = remaining;
		}
	},
};
