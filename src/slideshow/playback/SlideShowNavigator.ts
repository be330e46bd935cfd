/** Leads through a show: keys, clicks and swipes, and the buttons of its bar, become steps from slide to slide. */

import { addTopics, joinTopics } from '../../core/joinTopics';
import type { PlayedEffects } from '../../protocol/slides/following';
import type { VideoRenderInfo } from '../players/VideoRenderInfo';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { blanking } from './blanking';
import { following } from './following';
import { interactions } from './interactions';
import { keys } from './keys';
import type { SlideShowHandler } from './SlideShowHandler';

/** Slides to which people go back show as they have left them. */
const ALL: PlayedEffects = { currentEffect: Number.POSITIVE_INFINITY };
const all = () => ALL;

const topics = joinTopics(following, interactions, blanking);
type Topics = typeof topics;

export interface SlideShowNavigator extends Topics {}

export class SlideShowNavigator {
	static {
		addTopics(SlideShowNavigator, topics);
	}

	/** None before the first slide shows. */
	currentSlideIndex?: number;
	private prevSlide?: number;
	presenter!: SlideShowPresenter;
	/** Of the view that presents to this one (following.ts). */
	currentLeaderSlide = -1;
	currentLeaderEffect = 0;
	currentLeaderClicks: readonly string[] = [];
	/** In the place of the slide (blanking.ts). */
	blankScreen?: 'black' | 'white';
	pausedForBlankScreen = false;
	videosBelowBlankScreen: VideoRenderInfo[] = [];
	/** Of the number of a slide (keys.ts). */
	typedDigits = '';
	private isEnabled = true;
	/** It is fetched, and shows next. */
	private pendingSlideIndex?: number;

	constructor(readonly slideShowHandler: SlideShowHandler) {}

	setPresenter(presenter: SlideShowPresenter): void {
		this.presenter = presenter;
	}

	/** Input does nothing meanwhile. */
	disable(): void {
		this.isEnabled = false;
	}

	enable(): void {
		this.isEnabled = true;
	}

	/** What people see, or will see in a moment. */
	get wantedSlideIndex(): number | undefined {
		return this.pendingSlideIndex ?? this.currentSlideIndex;
	}

	/** The last one was left, and none is asked for. */
	get isBehindSlides(): boolean {
		return (
			this.pendingSlideIndex === undefined && Boolean(this.presenter._endText || this.presenter._pauseTimer)
		);
	}

	/** It shows, and no other one is asked for. It may be on its way once more, as somebody has changed it. */
	get isOnCurrentSlide(): boolean {
		const { _endText, _pauseTimer } = this.presenter;
		return this.wantedSlideIndex === this.currentSlideIndex && !_endText && !_pauseTimer;
	}

	/**
	 * At that slide, or the first behind it that isn't hidden. A show that was on already stays at its slide, whatever
	 * became of it.
	 */
	startPresentation(startSlide: number, isRestart = false, played?: () => PlayedEffects): void {
		const staysBlank = isRestart && this.isOnCurrentSlide;
		this.prevSlide = undefined;
		this.currentSlideIndex = isRestart ? startSlide : undefined;
		this.slideShowHandler.isStarting = !isRestart;
		const { presenter } = this;
		let first = startSlide;
		if (!isRestart && presenter.isSlideHidden(startSlide)) first = presenter.getNextVisibleSlide(startSlide);
		this.goTo(
			first < presenter._getSlidesCount() ? first : presenter.getNextVisibleSlide(-1),
			isRestart,
			played,
			staysBlank,
		);
	}

	/** As soon as the slide is there. Who steps on meanwhile goes further. `played` tells which of its effects have by then. */
	goTo(index: number, skipsTransition = false, played?: () => PlayedEffects, staysBlank = false): void {
		this.pendingSlideIndex = index;
		this.presenter._slideCompositor!.fetchAndRun(index, () => {
			if (this.pendingSlideIndex !== index) return;
			if (!staysBlank) this.endBlankScreen();
			this.displaySlide(index, skipsTransition, played?.());
		});
	}

	displaySlide(index: number, skipsTransition = false, played = this.effectsOfLeader(index)): void {
		this.pendingSlideIndex = undefined;
		this.presenter.leaveEndScreen();
		const old = this.currentSlideIndex;
		this.prevSlide = old;
		this.currentSlideIndex = index;
		this.tellOfSlide(index, played);
		this.slideShowHandler.displaySlide(index, old === index ? undefined : old, skipsTransition, played);
	}

	// --- Steps

	/** The user's own, who may follow another one's show. */
	stepOn(): void {
		this.typedDigits = '';
		if (this.endBlankScreen() || !this.presenter.takeOwnStep(true)) return;
		if (this.presenter._navigateSkipTransition) this.skipEffect();
		else this.dispatchEffect();
	}

	stepBack(): void {
		if (!this.endBlankScreen() && this.presenter.takeOwnStep(false)) this.rewindEffect();
	}

	/** Those who follow another view say that it has stepped. */
	dispatchEffect(isOwn = true): void {
		if (isOwn) this.goOn(() => this.slideShowHandler.nextEffect());
		else this.followLeaderEffect();
	}

	/** Without what moves. */
	skipEffect(): void {
		this.goOn(() => this.slideShowHandler.skipPlayingOrNextEffect(), true);
	}

	/** As long as there is an effect left, that means the next one. */
	private goOn(takeEffect: () => boolean, skipsTransition = false): void {
		if (this.presenter._pauseTimer) this.goToFirstSlide();
		else if (this.presenter._endText) this.quit();
		else if (this.isOnCurrentSlide && takeEffect()) this.tellOfEffect('dispatcheffect');
		else this.switchSlide(1, skipsTransition);
	}

	rewindEffect(): void {
		if (this.isBehindSlides) this.returnToLastSlide();
		else if (this.isOnCurrentSlide && this.slideShowHandler.rewindEffect()) {
			this.tellOfEffect('rewindeffect');
		} else this.switchSlide(-1);
	}

	/** Over those that are hidden. */
	switchSlide(step: 1 | -1, skipsTransition = step < 0): void {
		const { presenter, wantedSlideIndex } = this;
		// Who is in a hurry misses no first slide. One that never comes keeps nobody.
		const isWaiting = this.currentSlideIndex === undefined;
		if (wantedSlideIndex === undefined || (isWaiting && !presenter.hasWaitedForFirstSlide())) return;
		let index = wantedSlideIndex + step;
		while (presenter.isSlideHidden(index) && index >= 0 && index < presenter._getSlidesCount()) index += step;
		if (index >= presenter._getSlidesCount()) this.leaveLastSlide();
		else if (index >= 0) this.goTo(index, skipsTransition, step < 0 ? all : undefined);
	}

	private leaveLastSlide(): void {
		// It may still be on its way.
		this.pendingSlideIndex = undefined;
		this.presenter.endPresentation(false);
	}

	/** As it was left. */
	private returnToLastSlide(): void {
		this.goTo(this.currentSlideIndex ?? this.presenter._startSlide, true, () =>
			this.slideShowHandler.getPlayedEffects(),
		);
	}

	/** The first slide of a show stays. */
	rewindToPreviousSlide(): void {
		if (this.prevSlide === undefined) this.displaySlide(this.currentSlideIndex!, true);
		else this.displaySlide(this.prevSlide, true, ALL);
	}

	goToFirstSlide(): void {
		this.goTo(this.presenter.getNextVisibleSlide(-1), true);
	}

	/** Or as far as the view is that presents. */
	goToLastSlide(): void {
		let index = this.presenter.getLastOpenSlide();
		while (index > 0 && this.presenter.isSlideHidden(index)) index--;
		this.goTo(index, true);
	}

	/** With its transition, if it comes later in the show. Nowhere, if there is no such slide. */
	jumpTo(index: number): void {
		const { presenter } = this;
		const isForward = index > this.currentSlideIndex!;
		if (index >= 0 && index <= presenter.getLastOpenSlide() && presenter.takeOwnStep(isForward)) {
			this.goTo(index, !isForward);
		}
	}

	quit(): void {
		this.presenter.endPresentation(true);
	}

	/** The screen goes, and with it what was on its way. */
	leaveShow(): void {
		this.disable();
		this.videosBelowBlankScreen = [];
		this.endBlankScreen();
		this.currentSlideIndex = this.prevSlide = this.pendingSlideIndex = undefined;
	}

	// --- Input

	/** What somebody does with a show that has just covered their text isn't meant for it. */
	takesInput(): boolean {
		return this.isEnabled && !this.presenter.hasJustTakenOver();
	}

	/** True when the key is one of the show's. */
	onKeyDown(event: KeyboardEvent): boolean {
		const step = event.ctrlKey || event.altKey || event.metaKey ? undefined : keys.get(event.key);
		if (!step) return false;
		event.preventDefault();
		const { typedDigits } = this;
		this.typedDigits = '';
		const isTaken = this.isEnabled || event.key === 'Escape';
		if (isTaken && !this.presenter.hasJustTakenOver()) step(this, typedDigits);
		return true;
	}

	onClick(): void {
		if (this.takesInput()) this.stepOn();
	}

	/** A finger has gone that way. */
	onSwipe(direction: 'left' | 'right'): void {
		if (!this.takesInput()) return;
		if (direction === 'left') this.stepOn();
		else this.stepBack();
	}
}
