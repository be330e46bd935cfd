/** Brings slides on the screen, at once or by their transitions. The navigator says which. */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { PlayedEffects } from '../../protocol/slides/following';
import type { Texture } from '../context/RenderContext';
import type { EffectWatcher, SlideAnimations } from '../engine/SlideAnimations';
import type { MetaPresentation } from '../presentation/MetaPresentation';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { advancing } from './advancing';
import { announcing } from './announcing';
import { effects } from './effects';
import { ShowClock } from './ShowClock';
import type { SlideShowNavigator } from './SlideShowNavigator';
import { TransitionActivity } from './TransitionActivity';
import { transitions } from './transitions';

const topics = joinTopics(transitions, effects, advancing, announcing);
type Topics = typeof topics;

export interface SlideShowHandler extends Topics {}

export class SlideShowHandler implements EffectWatcher {
	static {
		addTopics(SlideShowHandler, topics);
	}

	/** The first slide of a show is being brought on. */
	isStarting = false;
	theMetaPres?: MetaPresentation;
	private slideShowNavigator?: SlideShowNavigator;
	/** Stays for the slide itself when the transition has ended. */
	private enteringSlideTexture: Texture | null = null;
	private activity?: TransitionActivity;
	private bIsRewinding = false;

	// --- What happens on the slide (effects.ts)
	readonly clock = new ShowClock(() => this.presenter._slideRenderer);
	animations?: SlideAnimations;
	/** Of the slide before, which may still be seen. */
	leftAnimations?: SlideAnimations;

	// --- When it goes by itself (advancing.ts), in milliseconds
	isAutomaticAdvancePaused = false;
	automaticAdvanceTimeout?: ReturnType<typeof setTimeout>;
	automaticAdvanceStart = 0;
	automaticAdvanceRemaining = 0;

	// --- What is said of it (announcing.ts)
	readonly pendingA11yTimeouts = new Set<ReturnType<typeof setTimeout>>();
	pendingA11ySlideContent?: string;
	pendingA11ySlideContentTimeout?: ReturnType<typeof setTimeout>;

	constructor(readonly presenter: SlideShowPresenter) {}

	setNavigator(navigator: SlideShowNavigator): void {
		this.slideShowNavigator = navigator;
	}

	setMetaPresentation(metaPresentation: MetaPresentation): void {
		this.theMetaPres = metaPresentation;
	}

	isTransitionPlaying(): boolean {
		return this.activity !== undefined;
	}

	// --- From slide to slide

	/**
	 * Called by the navigator, for which the new slide is the current one already. One of which effects have played comes
	 * without a transition.
	 */
	displaySlide(
		newSlide: number,
		oldSlide: number | undefined,
		skipsTransition = false,
		played?: PlayedEffects,
	): void {
		this.skipTransition();
		this.announceSlide(newSlide, oldSlide);
		if (oldSlide !== undefined) this.cleanLeavingSlideStatus(oldSlide);
		this.leaveEffects();
		const hash = this.theMetaPres!.getSlideHash(newSlide)!;
		this.presenter._slideCompositor!.notifyTransitionStart(hash);
		app.map.fire('transitionstart', { slide: newSlide });
		const isForward = oldSlide === undefined ? this.isStarting : newSlide > oldSlide;
		if (isForward) this.announceTransition(this.theMetaPres!.getSlideInfoByIndex(newSlide)?.transitionLabel);
		const isPlayed = !skipsTransition && !played && isForward;
		if (isPlayed && this.playTransition(newSlide, oldSlide)) return;
		this.notifyTransitionEnd(newSlide, played);
	}

	/**
	 * The countdown of the slide is over. Who is leaving it already goes no further by that, and nobody gets ahead of a
	 * view that presents to them.
	 */
	advance(): void {
		if (this.slideShowNavigator?.isOnCurrentSlide && !this.presenter._isLimited()) {
			this.slideShowNavigator.switchSlide(1);
		}
	}

	/** Whether there is one to play. */
	private playTransition(newSlide: number, oldSlide: number | undefined): boolean {
		const { _slideRenderer: renderer } = this.presenter;
		const { transitionHandler } = this.theMetaPres!.getMetaSlideByIndex(newSlide)!;
		if (!renderer || renderer._context.is2dGl() || !transitionHandler.isValid()) return false;
		try {
			const parameters = this.createTransitionParameters(newSlide, oldSlide);
			this.enteringSlideTexture = parameters.next ?? null;
			const transition = transitionHandler.createSlideTransition(parameters);
			if (!transition) return false;
			const duration = transitionHandler.getDuration();
			const seconds = duration.isValue() ? duration.getValue() : 0;
			renderer.pauseRendering();
			this.presenter.stopLoader();
			this.activity = new TransitionActivity(renderer.canvasWindow, transition, seconds, () =>
				this.notifyTransitionEnd(newSlide),
			);
			return true;
		} catch (error) {
			app.console.error(`displaySlide failed: ${(error as Error).message}`);
			return false;
		}
	}

	private notifyTransitionEnd(newSlide: number, played?: PlayedEffects): void {
		this.activity = undefined;
		if (!this.presenter._checkAlreadyPresenting()) return;
		if (this.bIsRewinding) {
			this.bIsRewinding = false;
			if (this.enteringSlideTexture) {
				this.presenter._slideRenderer!._context.deleteTexture(this.enteringSlideTexture);
			}
			this.enteringSlideTexture = null;
			this.theMetaPres!.getMetaSlideByIndex(newSlide)?.hide();
			this.slideShowNavigator!.rewindToPreviousSlide();
			return;
		}
		this.presenter._slideCompositor!.notifyTransitionEnd(this.theMetaPres!.getSlideHash(newSlide)!);
		this.presentSlide(newSlide);
		this.enteringSlideTexture = null;
		this.isStarting = false;
		this.leftAnimations?.reset();
		this.leftAnimations = undefined;
		this.startEffects(newSlide, played);
		app.map.fire('transitionend', { slide: newSlide });
	}

	private presentSlide(index: number): void {
		const info = this.theMetaPres!.getSlideInfoByIndex(index)!;
		if (info.a11y) this.addA11ySlideContent(info.a11y);
		try {
			const renderer = this.presenter._slideRenderer!;
			const texture = this.enteringSlideTexture ?? (renderer.drawsSlides ? null : this.getTexture(index));
			renderer.renderSlide(texture, info);
		} catch (error) {
			app.console.error(`notifyTransitionEnd: ${(error as Error).message}`);
		}
		this.presenter.stopLoader();
	}

	/** To its end, as for who steps on meanwhile. */
	skipTransition(): void {
		this.activity?.end();
	}

	/** Back to the slide before. */
	rewindTransition(): void {
		if (!this.activity || this.bIsRewinding) return;
		this.bIsRewinding = true;
		this.activity.end();
		this.bIsRewinding = false;
	}

	cleanLeavingSlideStatus(oldSlide: number): void {
		const hash = this.theMetaPres?.getSlideHash(oldSlide);
		if (hash) this.presenter._slideCompositor?.pauseVideos(hash);
	}

	/** The screen goes. */
	exitSlideShow(): void {
		this.activity?.stop();
		this.activity = undefined;
		// It goes with its canvas.
		this.enteringSlideTexture = null;
		this.isStarting = this.isAutomaticAdvancePaused = false;
		this.leaveEffects();
		this.leftAnimations?.reset();
		this.leftAnimations = undefined;
		this.theMetaPres?.forgetEffects();
		this.clearPendingA11ySlideContent();
		this.clearPendingA11yStrings();
	}
}
