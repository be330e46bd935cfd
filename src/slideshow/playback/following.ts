/** Where the view is that presents to this one. It says each of its steps, and this view takes them too, or catches up later. */

import type { FollowedVideo, PlayedEffects } from '../../protocol/slides/following';
import type { SlideShowNavigator } from './SlideShowNavigator';

export const following = {
	// --- What this view says when it presents itself

	tellOfSlide(this: SlideShowNavigator, slide: number, played?: PlayedEffects): void {
		const { presenter } = this;
		presenter.sendSlideShowFollowMessage('displayslide', { currentSlide: slide });
		if (played?.currentEffect === Infinity) presenter.sendSlideShowFollowMessage('skipalleffect');
		else if (played) presenter.sendSlideShowFollowMessage('effect', played);
	},

	/** A step that stays on the slide, or a click on an object there. */
	tellOfEffect(this: SlideShowNavigator, step?: 'dispatcheffect' | 'rewindeffect'): void {
		const { presenter, slideShowHandler: handler } = this;
		if (step) presenter.sendSlideShowFollowMessage(step);
		presenter.sendSlideShowFollowMessage('effect', handler.getPlayedEffects());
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

	setLeaderEffect(this: SlideShowNavigator, { currentEffect, clicked }: Partial<PlayedEffects>): void {
		this.currentLeaderEffect = Number(currentEffect) || 0;
		this.currentLeaderClicks = Array.isArray(clicked) ? clicked.map(String) : [];
	},

	resetLeaderSlide(this: SlideShowNavigator): void {
		this.currentLeaderSlide = -1;
	},

	resetLeaderEffect(this: SlideShowNavigator): void {
		this.setLeaderEffect({});
	},

	/** Catches up with it, and goes along from there. */
	followLeaderSlide(this: SlideShowNavigator): void {
		if (this.presenter.isFollowing()) return;
		this.presenter.setFollowing(true);
		if (this.currentLeaderSlide !== this.currentSlideIndex) {
			this.followLeaderDisplaySlide(this.currentLeaderSlide, true);
		} else {
			this.slideShowHandler.goToEffect(this.leaderEffects());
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
		const { slideShowHandler: handler, currentLeaderSlide, currentSlideIndex } = this;
		if (!this.isOnCurrentSlide || currentLeaderSlide !== currentSlideIndex) return;
		const { currentEffect, clicked } = this.leaderEffects();
		const { currentEffect: own, clicked: ownClicked = [] } = handler.getPlayedEffects();
		if (own === currentEffect && String(ownClicked) === String(clicked)) return;
		handler.skipTransition();
		if (own < currentEffect && Number.isFinite(currentEffect)) {
			handler.goToEffect({ currentEffect: currentEffect - 1, clicked });
			handler.startNextEffect(false);
		} else if (own === currentEffect && ownClicked.length < clicked.length) {
			handler.goToEffect({ currentEffect, clicked: clicked.slice(0, -1) });
			handler.clickObject(clicked.at(-1)!);
		} else {
			handler.goToEffect({ currentEffect, clicked });
		}
	},

	leaderEffects(this: SlideShowNavigator): Required<PlayedEffects> {
		return { currentEffect: this.currentLeaderEffect, clicked: this.currentLeaderClicks };
	},

	/** That have played there when a slide comes in. */
	effectsOfLeader(this: SlideShowNavigator, slide: number): PlayedEffects | undefined {
		const isThere = this.presenter.isFollowing() && slide === this.currentLeaderSlide;
		const hasBegun = this.currentLeaderEffect > 0 || this.currentLeaderClicks.length > 0;
		return isThere && hasBegun ? this.leaderEffects() : undefined;
	},

	followVideo(this: SlideShowNavigator, { slideHash = '', videoId, playing, time = 0 }: FollowedVideo): void {
		const { _metaPresentation: slides, _slideCompositor: compositor } = this.presenter;
		const video = slides?.getSlideInfo(slideHash)?.videos?.find(({ id }) => id === videoId);
		const player = video && compositor?.getVideoRenderer(slideHash, video);
		if (playing) player?.playFrom(time);
		else player?.pause();
	},
};
