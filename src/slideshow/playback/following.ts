/** Where the view is that presents to this one. It says each of its steps, and this view takes them too, or catches up later. */

import type { FollowedVideo } from '../../protocol/slides/following';
import type { SlideShowNavigator } from './SlideShowNavigator';

export const following = {
	// --- What this view says when it presents itself

	tellOfSlide(this: SlideShowNavigator, slide: number, effects: number): void {
		const { presenter } = this;
		presenter.sendSlideShowFollowMessage('displayslide', { currentSlide: slide });
		if (effects === Number.POSITIVE_INFINITY) presenter.sendSlideShowFollowMessage('skipalleffect');
		else if (effects > 0) presenter.sendSlideShowFollowMessage('effect', { currentEffect: effects });
	},

	/** A step that stays on the slide. */
	tellOfEffect(this: SlideShowNavigator, step: 'dispatcheffect' | 'rewindeffect'): void {
		const { presenter, slideShowHandler: handler } = this;
		presenter.sendSlideShowFollowMessage(step);
		presenter.sendSlideShowFollowMessage('effect', { currentEffect: handler.getCurrentEffect() });
	},

	// --- Where the other view is

	/** -1 as long as it has none. */
	getLeaderSlide(this: SlideShowNavigator): number {
		return this.currentLeaderSlide;
	},

	/** How many effects have played there. */
	getLeaderEffect(this: SlideShowNavigator): number {
		return this.currentLeaderEffect;
	},

	setLeaderSlide(this: SlideShowNavigator, { currentSlide }: { currentSlide?: number }): void {
		this.currentLeaderSlide = Number.isInteger(currentSlide) ? currentSlide! : -1;
	},

	setLeaderEffect(this: SlideShowNavigator, { currentEffect }: { currentEffect?: number }): void {
		this.currentLeaderEffect = Number(currentEffect) || 0;
	},

	resetLeaderSlide(this: SlideShowNavigator): void {
		this.currentLeaderSlide = -1;
	},

	resetLeaderEffect(this: SlideShowNavigator): void {
		this.currentLeaderEffect = 0;
	},

	/** Catches up with it, and goes along from there. */
	followLeaderSlide(this: SlideShowNavigator): void {
		if (this.presenter.isFollowing()) return;
		this.presenter.setFollowing(true);
		if (this.currentLeaderSlide !== this.currentSlideIndex) {
			this.followLeaderDisplaySlide(this.currentLeaderSlide, true);
		} else {
			this.slideShowHandler.goToEffect(this.currentLeaderEffect);
		}
	},

	/** It says where it is also without a step. Before the slides are known, the show begins there later. */
	followLeaderDisplaySlide(this: SlideShowNavigator, slide: number, isJump = false): void {
		const skipsTransition = isJump || slide < (this.currentSlideIndex ?? 0);
		const isThere = slide === this.wantedSlideIndex && !this.isBehindSlides;
		const isKnown = slide >= 0 && slide < this.presenter._getSlidesCount();
		if (this.wantedSlideIndex !== undefined && isKnown && !isThere) this.goTo(slide, skipsTransition);
	},

	/** It has stepped on its slide: it says that, and how far it is then, in either order. Only the last effect plays. */
	followLeaderEffect(this: SlideShowNavigator): void {
		const { slideShowHandler: handler, currentLeaderEffect: count } = this;
		const isThere = this.wantedSlideIndex === this.currentSlideIndex && !this.isBehindSlides;
		if (
			!isThere ||
			this.currentLeaderSlide !== this.currentSlideIndex ||
			handler.getCurrentEffect() === count
		)
			return;
		const isNext = handler.getCurrentEffect() < count && Number.isFinite(count);
		handler.skipTransition();
		handler.goToEffect(isNext ? count - 1 : count);
		if (isNext) handler.startNextEffect(false);
	},

	/** Effects that have played there, when a slide comes in. */
	effectsOfLeader(this: SlideShowNavigator, slide: number): number {
		return this.presenter.isFollowing() && slide === this.currentLeaderSlide ? this.currentLeaderEffect : 0;
	},

	followVideo(this: SlideShowNavigator, { slideHash = '', videoId, playing, time = 0 }: FollowedVideo): void {
		const { _metaPresentation: slides, _slideCompositor: compositor } = this.presenter;
		const video = slides?.getSlideInfo(slideHash)?.videos?.find(({ id }) => id === videoId);
		const player = video && compositor?.getVideoRenderer(slideHash, video);
		if (playing) player?.playFrom(time);
		else player?.pause();
	},
};
