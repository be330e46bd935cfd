/**
 * What a show knows of the presentation that it plays. It outlives shows: the server's news are put in by `update`.
 * Slides go by their hash, or by their place among all slides, those included that a show passes over.
 */

import type { PresentationInfo, SlideInfo } from '../../protocol/slides/show';
import { type AnimationsMaker, MetaSlide } from './MetaSlide';

/** Knows which slide is shown. */
interface Navigator {
	currentSlideIndex?: number;
}

export class MetaPresentation {
	/** Twips. A slide may turn out to be larger. */
	docWidth = 0;
	docHeight = 0;
	private slides: readonly SlideInfo[] = [];
	private metaSlides: ReadonlyMap<string, MetaSlide> = new Map();

	constructor(
		info: PresentationInfo,
		private readonly makeAnimations: AnimationsMaker,
		private readonly navigator: Navigator,
	) {
		this.update(info);
	}

	update({ slides, docWidth, docHeight }: PresentationInfo): void {
		this.docWidth = docWidth;
		this.docHeight = docHeight;
		this.slides = slides;
		const { metaSlides: before, makeAnimations } = this;
		this.metaSlides = new Map(
			slides.map((slide) => [slide.hash, new MetaSlide(slide, makeAnimations, before.get(slide.hash))]),
		);
	}

	/** The show is over, and so is the need for the pictures of what has moved. */
	forgetEffects(): void {
		for (const slide of this.metaSlides.values()) slide.forgetEffects();
	}

	get numberOfSlides(): number {
		return this.slides.length;
	}

	getCurrentSlideHash(): string | undefined {
		const { currentSlideIndex } = this.navigator;
		return currentSlideIndex === undefined ? undefined : this.getSlideHash(currentSlideIndex);
	}

	getSlideHash(index: number): string | undefined {
		return this.slides[index]?.hash;
	}

	getSlideInfo(hash: string): SlideInfo | undefined {
		return this.metaSlides.get(hash)?.info;
	}

	getSlideInfoByIndex(index: number): SlideInfo | undefined {
		return this.slides[index];
	}

	getMetaSlide(hash: string): MetaSlide | undefined {
		return this.metaSlides.get(hash);
	}

	getMetaSlideByIndex(index: number): MetaSlide | undefined {
		return this.metaSlides.get(this.getSlideHash(index) ?? '');
	}

	getMetaSlides(): ReadonlyMap<string, MetaSlide> {
		return this.metaSlides;
	}

	/** Nothing comes behind it but what a show leaves out. */
	isLastSlide(hash: string): boolean {
		const index = this.slides.findIndex((slide) => slide.hash === hash);
		return index >= 0 && this.slides.slice(index + 1).every(({ hidden }) => hidden);
	}

	getDocWidth(): number {
		return this.docWidth;
	}

	getDocHeight(): number {
		return this.docHeight;
	}

	setDocWidth(width: number): void {
		this.docWidth = width;
	}

	setDocHeight(height: number): void {
		this.docHeight = height;
	}
}
