/** Leads through a show: keys, clicks and swipes, and the buttons of its bar, become steps from slide to slide. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { XY } from '../../geometry/XY';
import type { FollowedVideo, PlayedEffects } from '../../protocol/slides/following';
import { type Box, isIn } from '../engine/elements/AnimatedElement';
import type { VideoRenderInfo } from '../players/VideoRenderInfo';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { keys } from './keys';
import type { SlideShowHandler } from './SlideShowHandler';

/** Slides to which people go back show as they have left them. */
const ALL: PlayedEffects = { currentEffect: Number.POSITIVE_INFINITY };
const all = () => ALL;

export class SlideShowNavigator {
	/** None before the first slide shows. */
	currentSlideIndex?: number;
	private prevSlide?: number;
	presenter!: SlideShowPresenter;
	/** Where the view is that presents to this one: -1 as long as it has no slide. */
	currentLeaderSlide = -1;
	currentLeaderEffect = 0;
	currentLeaderClicks: readonly string[] = [];
	/** The colour of the empty screen in the place of the slide. */
	blankScreen?: 'black' | 'white';
	pausedForBlankScreen = false;
	videosBelowBlankScreen: VideoRenderInfo[] = [];
	/** Digits of a slide's number, until Enter goes there (`keys.ts`). */
	typedDigits = '';
	private isEnabled = true;
	/** The slide that is fetched, and shows next. */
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

	/** Goes to the last slide, or as far as the view is that presents. */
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

	// --- Objects that do something when they are clicked

	/** In twips. False when a click there means nothing of its own. */
	tryExecuteInteractionAt(x: number, y: number): boolean {
		const interaction = this.interactionAt({ x, y });
		interaction?.();
		return interaction !== undefined;
	}

	/** What a click there does. An object that waits for one comes before links, also where it lies below. */
	interactionAt(point: XY): (() => void) | undefined {
		if (!this.takesClicksOnObjects()) return undefined;
		const source = this.slideShowHandler.animations?.clickSourceAt(point);
		if (source) return () => this.clickSource(source.id);
		const slide = this.presenter.getSlideInfo(this.currentSlideIndex!);
		const link = slide?.interactions?.findLast(
			({ id, link, ofLetters, ...box }) =>
				link && this.isObjectAt(id, box, point) && (!ofLetters || isIn(box, point)),
		)?.link;
		return link ? () => this.followLink(link) : undefined;
	}

	clickSource(id: string): void {
		if (!this.presenter.takeOwnStep(true)) return;
		this.slideShowHandler.clickObject(id);
		this.tellOfEffect();
	}

	takesClicksOnObjects(): boolean {
		const isThere = this.currentSlideIndex !== undefined && !this.isBehindSlides && !this.blankScreen;
		return isThere && !this.slideShowHandler.isTransitionPlaying();
	}

	/** Where it shows now, with what effects have made of it. */
	isObjectAt(id: string, box: Box, point: XY): boolean {
		return this.slideShowHandler.animations?.covers(id, box, point) ?? isIn(box, point);
	}

	/** To a slide, or to a page or an address for mails. Documents come from anywhere, and so do their links. */
	followLink(link: string): void {
		if (link.startsWith('#')) {
			const { slides } = this.presenter._presentationInfo!;
			this.jumpTo(slides.findIndex(({ hash }) => hash === link.slice(1)));
			return;
		}
		const address = sanitizeUrl(link);
		if (/^(https?|mailto):/i.test(address)) window.open(address, '_blank', 'noopener');
		else app.console.warn('A link on a slide leads to no page:', link);
	}

	// --- An empty screen in the place of the slide, while people are to look at who speaks

	/** Shows an empty screen of this colour. Where it shows already, the slide comes back. */
	toggleBlankScreen(color: 'black' | 'white'): void {
		const { slideShowHandler: handler, blankScreen: before } = this;
		this.endBlankScreen();
		if (before === color) return;
		this.blankScreen = color;
		this.presenter.getCanvas()!.dataset.blank = color;
		this.pausedForBlankScreen = !handler.isAutomaticAdvancePaused;
		if (this.pausedForBlankScreen) handler.toggleAutomaticAdvancePause();
		this.videosBelowBlankScreen = this.playingVideos();
		for (const video of this.videosBelowBlankScreen) video.pause();
		handler.addA11yString(color === 'black' ? _('Black screen') : _('White screen'));
	}

	/** Whether there was one. */
	endBlankScreen(): boolean {
		if (!this.blankScreen) return false;
		this.blankScreen = undefined;
		delete this.presenter.getCanvas()?.dataset.blank;
		if (this.pausedForBlankScreen) this.slideShowHandler.toggleAutomaticAdvancePause();
		for (const video of this.videosBelowBlankScreen.splice(0)) video.play(false);
		return true;
	}

	/** On the slide that shows. */
	playingVideos(): VideoRenderInfo[] {
		const { _metaPresentation: slides, _slideCompositor: compositor } = this.presenter;
		const hash = slides?.getCurrentSlideHash() ?? '';
		const videos = slides?.getSlideInfo(hash)?.videos ?? [];
		return videos.flatMap((video) => {
			const info = compositor?.getVideoRenderer(hash, video)?.info;
			return info?.playing ? info : [];
		});
	}

	// --- What this view says when it presents itself

	tellOfSlide(slide: number, played?: PlayedEffects): void {
		const { presenter } = this;
		presenter.sendSlideShowFollowMessage('displayslide', { currentSlide: slide });
		if (played?.currentEffect === Infinity) presenter.sendSlideShowFollowMessage('skipalleffect');
		else if (played) presenter.sendSlideShowFollowMessage('effect', played);
	}

	/** A step that stays on the slide, or a click on an object there. */
	tellOfEffect(step?: 'dispatcheffect' | 'rewindeffect'): void {
		const { presenter, slideShowHandler: handler } = this;
		if (step) presenter.sendSlideShowFollowMessage(step);
		presenter.sendSlideShowFollowMessage('effect', handler.getPlayedEffects());
	}

	// --- Another view's show, whose steps this one takes too, or catches up with later

	/** -1 as long as it has none. */
	getLeaderSlide(): number {
		return this.currentLeaderSlide;
	}

	/** How many effects have played there. */
	getLeaderEffect(): number {
		return this.currentLeaderEffect;
	}

	setLeaderSlide({ currentSlide }: { currentSlide?: number }): void {
		this.currentLeaderSlide = Number.isInteger(currentSlide) ? currentSlide! : -1;
	}

	setLeaderEffect({ currentEffect, clicked }: Partial<PlayedEffects>): void {
		this.currentLeaderEffect = Number(currentEffect) || 0;
		this.currentLeaderClicks = Array.isArray(clicked) ? clicked.map(String) : [];
	}

	resetLeaderSlide(): void {
		this.currentLeaderSlide = -1;
	}

	resetLeaderEffect(): void {
		this.setLeaderEffect({});
	}

	/** Catches up with it, and goes along from there. */
	followLeaderSlide(): void {
		if (this.presenter.isFollowing()) return;
		this.presenter.setFollowing(true);
		if (this.currentLeaderSlide !== this.currentSlideIndex) {
			this.followLeaderDisplaySlide(this.currentLeaderSlide, true);
		} else {
			this.slideShowHandler.goToEffect(this.leaderEffects());
		}
	}

	/** It says where it is also without a step. Before the slides are known, the show begins there later. */
	followLeaderDisplaySlide(slide: number, isJump = false): void {
		const skipsTransition = isJump || slide < (this.currentSlideIndex ?? 0);
		const isThere = slide === this.wantedSlideIndex && !this.isBehindSlides;
		const isKnown = slide >= 0 && slide < this.presenter._getSlidesCount();
		if (this.wantedSlideIndex !== undefined && isKnown && !isThere) this.goTo(slide, skipsTransition);
	}

	/** It has stepped on its slide: it says that, and how far it is then, in either order. Only the last effect plays. */
	followLeaderEffect(): void {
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
	}

	leaderEffects(): Required<PlayedEffects> {
		return { currentEffect: this.currentLeaderEffect, clicked: this.currentLeaderClicks };
	}

	/** The effects that have played in the leader's show when a slide comes in. */
	effectsOfLeader(slide: number): PlayedEffects | undefined {
		const isThere = this.presenter.isFollowing() && slide === this.currentLeaderSlide;
		const hasBegun = this.currentLeaderEffect > 0 || this.currentLeaderClicks.length > 0;
		return isThere && hasBegun ? this.leaderEffects() : undefined;
	}

	followVideo({ slideHash = '', videoId, playing, time = 0 }: FollowedVideo): void {
		const { _metaPresentation: slides, _slideCompositor: compositor } = this.presenter;
		const video = slides?.getSlideInfo(slideHash)?.videos?.find(({ id }) => id === videoId);
		const player = video && compositor?.getVideoRenderer(slideHash, video);
		if (playing) player?.playFrom(time);
		else player?.pause();
	}
}
