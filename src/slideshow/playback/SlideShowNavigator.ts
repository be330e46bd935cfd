/** Leads through a show: keys, clicks and swipes, and the buttons of its bar, become steps from slide to slide. */

import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import type { SlideShowHandler } from './SlideShowHandler';

type Step = (navigator: SlideShowNavigator) => void;

const on: Step = (navigator) => navigator.dispatchEffect();
const back: Step = (navigator) => navigator.rewindEffect();

const keys = new Map<string, Step>([
	...['ArrowRight', 'ArrowDown', 'PageDown', ' ', 'Enter', 'n', 'N'].map((key) => [key, on] as const),
	...['ArrowLeft', 'ArrowUp', 'PageUp', 'Backspace', 'p', 'P'].map((key) => [key, back] as const),
	['Home', (navigator) => navigator.goToFirstSlide()],
	['End', (navigator) => navigator.goToLastSlide()],
	['Escape', (navigator) => navigator.quit()],
]);

export class SlideShowNavigator {
	/** None before the first slide shows. */
	currentSlideIndex?: number;
	private prevSlide?: number;
	private presenter!: SlideShowPresenter;
	private isEnabled = true;
	/** A slide is fetched that will show next. */
	private isSlideLoading = false;

	constructor(private readonly slideShowHandler: SlideShowHandler) {}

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

	/** At that slide, or the first behind it that isn't hidden. */
	startPresentation(startSlide: number, skipsTransition = false): void {
		if (!skipsTransition) this.currentSlideIndex = this.prevSlide = undefined;
		this.slideShowHandler.isStarting = this.currentSlideIndex === undefined;
		const isHidden = this.presenter.isSlideHidden(startSlide);
		const first = isHidden ? this.presenter.getNextVisibleSlide(startSlide) : startSlide;
		const last = this.presenter._getSlidesCount();
		this.goTo(first < last ? first : this.presenter.getNextVisibleSlide(-1), skipsTransition);
	}

	/** As soon as the slide is there. Who steps on meanwhile goes further. */
	private goTo(index: number, skipsTransition = false): void {
		this.isSlideLoading = true;
		this.presenter._slideCompositor!.fetchAndRun(index, () => {
			this.isSlideLoading = false;
			if (this.presenter._checkAlreadyPresenting()) this.displaySlide(index, skipsTransition);
		});
	}

	displaySlide(index: number, skipsTransition = false): void {
		const old = this.currentSlideIndex;
		this.prevSlide = old;
		this.currentSlideIndex = index;
		this.slideShowHandler.displaySlide(index, old === index ? undefined : old, skipsTransition);
	}

	// --- Steps

	dispatchEffect(): void {
		if (this.slideShowHandler.isTransitionPlaying()) this.slideShowHandler.skipTransition();
		else if (this.presenter.isAtEnd) this.quit();
		else this.switchSlide(1);
	}

	rewindEffect(): void {
		if (this.slideShowHandler.isTransitionPlaying()) this.slideShowHandler.rewindTransition();
		else if (this.presenter.isAtEnd) this.showLastSlideAgain();
		else this.switchSlide(-1);
	}

	/** Over those that are hidden. */
	switchSlide(step: 1 | -1): void {
		const { presenter, currentSlideIndex: current } = this;
		if (current === undefined || this.isSlideLoading) return;
		let index = current + step;
		while (presenter.isSlideHidden(index) && index >= 0 && index < presenter._getSlidesCount()) index += step;
		if (index >= presenter._getSlidesCount()) presenter.endPresentation(false);
		else if (index >= 0) this.goTo(index, step < 0);
	}

	private showLastSlideAgain(): void {
		this.presenter.isAtEnd = false;
		this.displaySlide(this.currentSlideIndex!, true);
	}

	rewindToPreviousSlide(): void {
		if (this.prevSlide !== undefined) this.displaySlide(this.prevSlide, true);
	}

	goToFirstSlide(): void {
		this.presenter.isAtEnd = false;
		this.goTo(this.presenter.getNextVisibleSlide(-1), true);
	}

	goToLastSlide(): void {
		let index = this.presenter._getSlidesCount() - 1;
		while (index > 0 && this.presenter.isSlideHidden(index)) index--;
		this.goTo(index, true);
	}

	quit(): void {
		this.presenter.endPresentation(true);
		this.currentSlideIndex = this.prevSlide = undefined;
		this.isSlideLoading = false;
	}

	// --- Input

	/** True when the key is one of the show's. */
	onKeyDown(event: KeyboardEvent): boolean {
		const step = event.ctrlKey || event.altKey || event.metaKey ? undefined : keys.get(event.key);
		if (!step) return false;
		event.preventDefault();
		if (this.isEnabled || event.key === 'Escape') step(this);
		return true;
	}

	onClick(): void {
		if (this.isEnabled) this.dispatchEffect();
	}

	/** A finger has gone that way. */
	onSwipe(direction: 'left' | 'right'): void {
		if (!this.isEnabled) return;
		if (direction === 'left') this.dispatchEffect();
		else this.rewindEffect();
	}
}
