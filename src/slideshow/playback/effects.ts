/** Steps through the effects of the slide that is shown. Each says whether there was something to do there. */

import { _ } from '../../core/translate';
import type { PlayedEffects } from '../../protocol/slides/following';
import type { SlideInfo } from '../../protocol/slides/show';
import { SlideAnimations } from '../engine/SlideAnimations';
import type { SlideShowHandler } from './SlideShowHandler';

export const effects = {
	/** Nothing for a slide on which nothing happens. */
	makeAnimations(this: SlideShowHandler, info: SlideInfo): SlideAnimations | undefined {
		const { _slideCompositor: compositor } = this.presenter;
		const { animations, interactions = [], hash: slideHash, videos = [] } = info;
		if (!animations || !compositor || !this.theMetaPres) return undefined;
		const { docWidth: slideWidth, docHeight: slideHeight } = this.theMetaPres;
		return new SlideAnimations(this.clock, animations, interactions, {
			createAnimatedElement: (id, title) =>
				compositor.createAnimatedElement({ id, title, slideHash, slideWidth, slideHeight }, this.clock),
			playerOf(object) {
				const video = videos.find(({ id }) => String(id) === object);
				return video && compositor.getVideoRenderer(slideHash, video);
			},
		});
	},

	/** The slide is there, as after these steps. */
	startEffects(this: SlideShowHandler, slide: number, played?: PlayedEffects): void {
		const animations = this.theMetaPres?.getMetaSlideByIndex(slide)?.animationsHandler;
		this.animations = animations;
		animations?.start(this);
		if (played) animations?.playTo(played);
		if (!animations) this.notifyAnimationsEnd();
		this.clock.update();
	},

	/** The slide goes, and looks as it is now until the next one is there. */
	leaveEffects(this: SlideShowHandler): void {
		this.animations?.end();
		this.leftAnimations = this.animations ?? this.leftAnimations;
		this.animations = undefined;
		this.cancelAutomaticAdvance();
	},

	getCurrentEffect(this: SlideShowHandler): number {
		return this.animations?.currentEffect ?? 0;
	},

	getPlayedEffects(this: SlideShowHandler): PlayedEffects {
		const { currentEffect = 0, clicked } = this.animations ?? {};
		return clicked?.length ? { currentEffect, clicked } : { currentEffect };
	},

	nextEffect(this: SlideShowHandler): boolean {
		this.addA11yString(_('Next'));
		return this.skipWhatPlays() || this.startNextEffect(false);
	},

	/** Without what moves: the next effect is as at its end. */
	skipPlayingOrNextEffect(this: SlideShowHandler): boolean {
		this.addA11yString(_('Skip'));
		return this.skipWhatPlays() || this.startNextEffect(true);
	},

	skipWhatPlays(this: SlideShowHandler): boolean {
		if (this.isTransitionPlaying()) {
			this.skipTransition();
			return true;
		}
		if (!this.animations?.isPlaying) return false;
		this.animations.skipPlaying();
		this.clock.update();
		return true;
	},

	startNextEffect(this: SlideShowHandler, isSkipped: boolean): boolean {
		const effect = this.animations?.nextEffect();
		if (!effect) return false;
		this.announceEffect(effect);
		if (isSkipped) this.animations!.skipPlaying();
		this.clock.update();
		return true;
	},

	/** As far as somebody else is, wherever this view was. */
	goToEffect(this: SlideShowHandler, played: PlayedEffects): void {
		this.animations?.playTo(played);
		this.clock.update();
	},

	clickObject(this: SlideShowHandler, id: string): void {
		this.animations?.click(id);
		this.clock.update();
	},

	rewindEffect(this: SlideShowHandler): boolean {
		this.addA11yString(_('Previous'));
		if (this.isTransitionPlaying()) {
			this.rewindTransition();
			return true;
		}
		if (!this.animations?.hasStarted) return false;
		this.cancelAutomaticAdvance();
		this.animations.rewindEffect();
		this.clock.update();
		return true;
	},
};
