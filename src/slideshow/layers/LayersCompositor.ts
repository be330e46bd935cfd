/** Takes the slides of a show from pictures that the server draws. `LayerDrawing` does most of it. */

import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import type { LayerOfTarget, MediaInfo, SlideInfo } from '../../protocol/slides/show';
import type { Picture, RenderContext } from '../context/RenderContext';
import type { RenderContextGl } from '../context/RenderContextGl';
import type { ElementPlace } from '../engine/elements/AnimatedElement';
import type { SlideShowContext } from '../engine/SlideShowContext';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import { SlideQuadsGl } from '../renderer/SlideQuadsGl';
import { AnimatedElementBitmap } from './AnimatedElementBitmap';
import { LayerDrawing } from './LayerDrawing';
import { type Presenter, type Size, SlideCompositor } from './SlideCompositor';
import { SlidePartsGl } from './SlidePartsGl';

/** In which slides are drawn: the largest that the display surpasses. */
const resolutions: Size[] = [
	[960, 540],
	[1280, 720],
	[1920, 1080],
	[2560, 1440],
	[3840, 2160],
];
/** A display that is only a little smaller has it too. */
const TOLERANCE = 1.2;
/** A transition has each picture of two slides twice: phones end pages that take so much more room. */
const MOST_ON_PHONES: Size = [1920, 1080];
/** The one that leaves, and the one that comes in: each has pictures as large as the canvas. */
const MOST_SPLIT_SLIDES = 2;

/**
 * Answers most calls from `layerDrawing`, and itself draws only the frames in which nothing but
 * master videos moves. For those it keeps, by context, one set of quads and the slides that are
 * split into parts.
 */
export class LayersCompositor extends SlideCompositor {
	layerDrawing!: LayerDrawing;
	/** The canvas of the show, and those that show its frames elsewhere. */
	private readonly slidePartsByContext = new Map<
		RenderContextGl,
		{ quads: SlideQuadsGl; slides: SlidePartsGl[] }
	>();

	constructor(presenter: Presenter) {
		super(presenter);
		this._addHooks();
	}

	/**
	 * Makes a new `LayerDrawing` with empty caches each time. `removeHooks` reaches only the
	 * current one, so it has to run before this is called again.
	 */
	override _addHooks(): void {
		this.layerDrawing = new LayerDrawing(app.map, this);
		this.layerDrawing.addHooks();
	}

	override removeHooks(): void {
		this.layerDrawing.removeHooks();
	}

	override fetchAndRun(slideNumber: number, callback: () => void): void {
		super.fetchAndRun(slideNumber, callback);
		this.layerDrawing.requestSlide(slideNumber, () => {
			// An answer counts only while its slide and callback are still the ones waited for. If
			// slide 5 is asked for after slide 3, the answer for 3 runs nothing.
			const isLast = this._initialSlideNumber === slideNumber && this._onGotSlideCallback === callback;
			if (!isLast) return;
			// Cleared before the call, so that a callback which fetches another slide doesn't lose
			// the new one.
			this._onGotSlideCallback = undefined;
			callback();
		});
	}

	/**
	 * The canvas may stay if its size is the same, but the pictures go in either case, and an
	 * answer still under way is marked as outdated.
	 */
	override onUpdatePresentationInfo(): void {
		this.layerDrawing.onUpdatePresentationInfo();
		this.layerDrawing.invalidateAll();
	}

	getSlideInfo(slideHash: string): SlideInfo | undefined {
		return this._metaPresentation?.getSlideInfo(slideHash);
	}

	getSlideHash(slideIndex: number): string | undefined {
		return this._metaPresentation?.getSlideHash(slideIndex);
	}

	/**
	 * In twips, and 0 as long as there is no presentation.
	 */
	getDocWidth(): number {
		return this._metaPresentation?.getDocWidth() ?? 0;
	}

	getDocHeight(): number {
		return this._metaPresentation?.getDocHeight() ?? 0;
	}

	setDocWidth(width: number): void {
		this._metaPresentation?.setDocWidth(width);
	}

	setDocHeight(height: number): void {
		this._metaPresentation?.setDocHeight(height);
	}

	isSlideShowPlaying(): boolean {
		return this._slideShowPresenter._checkAlreadyPresenting();
	}

	getSlideSizePixel(): Size {
		return [this.getDocWidth() * app.twipsToPixels, this.getDocHeight() * app.twipsToPixels];
	}

	/** For a display of so many device pixels. */
	override computeLayerResolution(width: number, height: number): Size {
		// One side is enough. A display of 1700 by 900 counts as 2040 by 1080: its width surpasses
		// 1920 but not 2560, so it gets 1920 by 1080.
		const isSurpassed = ([across, down]: Size) => width * TOLERANCE > across || height * TOLERANCE > down;
		// Relies on the list going from small to large. A display of 800 by 450 surpasses none, as
		// 960 is not more than 960, and gets the first.
		const resolution = resolutions.findLast(isSurpassed) ?? resolutions[0];
		if (!Browser.mobile) return resolution;
		// All sizes in the list have the same proportions, so limiting each side by itself keeps
		// them: 2560 by 1440 becomes 1920 by 1080.
		return [Math.min(resolution[0], MOST_ON_PHONES[0]), Math.min(resolution[1], MOST_ON_PHONES[1])];
	}

	override getCanvasSize(): Size {
		return this.layerDrawing.getCanvasSize();
	}

	override getSlide(slideNumber: number): ImageBitmap | undefined {
		return this.layerDrawing.getSlide(slideNumber);
	}

	override getAnimatedSlide(slideIndex: number): ImageBitmap | undefined {
		return this.layerDrawing.getAnimatedSlide(slideIndex);
	}

	/**
	 * The element gets this compositor to look up its layer later, by slide and id, whenever its
	 * content is refreshed.
	 */
	override createAnimatedElement(place: ElementPlace, context: SlideShowContext): AnimatedElementBitmap {
		return new AnimatedElementBitmap(place, context, this);
	}

	override getLayerRendererContext(): RenderContext | null {
		return this.layerDrawing.getLayerRendererContext();
	}

	override getAnimatedLayerInfo(slideHash: string, targetElement: string): LayerOfTarget | null {
		return this.layerDrawing.getAnimatedLayerInfo(slideHash, targetElement);
	}

	override getLayerImage(slideHash: string, targetElement: string): Picture | null {
		return this.layerDrawing.getLayerImage(slideHash, targetElement);
	}

	override getLayerBounds(slideHash: string, targetElement: string): LayerOfTarget['bounds'] | null {
		return this.layerDrawing.getLayerBounds(slideHash, targetElement);
	}

	override getVideoRenderer(slideHash: string, mediaInfo: MediaInfo): VideoPlayer | undefined {
		return this.layerDrawing.getVideoRenderer(slideHash, mediaInfo);
	}

	override pauseVideos(slideHash: string): void {
		this.layerDrawing.pauseVideos(slideHash);
	}

	override hasMasterVideos(slideIndex: number): boolean {
		return this.layerDrawing.hasMasterVideos(slideIndex);
	}

	override getMasterVideoFrames(slideIndex: number): number {
		return this.layerDrawing.getMasterVideoFrames(slideIndex);
	}

	/**
	 * Has to be followed by `notifyTransitionEnd`: layers that are queued in between are taken in
	 * only there.
	 */
	override notifyTransitionStart(slideHash: string): void {
		this.layerDrawing.notifyTransitionStart(slideHash);
	}

	/**
	 * Takes in the queued layers first, then starts what moves on the slide, so that this finds
	 * the new pictures.
	 */
	override notifyTransitionEnd(slideHash: string): void {
		this.layerDrawing.notifyTransitionEnd(slideHash);
	}

	// --- Frames of slides on which nothing moves but the videos behind them

	override drawFrameInto(context: RenderContextGl, slideIndex: number, texture?: WebGLTexture): boolean {
		// False means that this method has drawn no frame.
		if (context.isDisposed() || !this.hasMasterVideos(slideIndex)) return false;
		const renderer = this._slideShowPresenter._slideRenderer;
		if (!renderer?.isOnlyMoving((id) => this.layerDrawing.isMasterVideo(id))) {
			// The still pictures have something else that moves.
			this.deleteSlideParts();
			return false;
		}
		const { width, height } = context.canvas;
		if (!width || !height) return false;
		const { quads, slide } = this.getSlideParts(context, slideIndex);
		// `end` belongs only to a `begin` that succeeded.
		if (!quads.begin(width, height, texture)) return false;
		slide.draw(quads);
		quads.end();
		return true;
	}

	/**
	 * Gives the parts of a slide for this context, and splits the slide again only when its
	 * version has changed.
	 */
	getSlideParts(context: RenderContextGl, slideIndex: number): { quads: SlideQuadsGl; slide: SlidePartsGl } {
		// Entries of disposed contexts are cleared out on the way; a Map allows deleting while it
		// is walked through.
		for (const [known, { quads, slides }] of this.slidePartsByContext) {
			if (!known.isDisposed()) continue;
			for (const slide of slides) slide.dispose();
			quads.dispose();
			this.slidePartsByContext.delete(known);
		}
		const entry = this.slidePartsByContext.get(context) ?? { quads: new SlideQuadsGl(context), slides: [] };
		this.slidePartsByContext.set(context, entry);
		const { quads, slides } = entry;
		const hash = this.getSlideHash(slideIndex) ?? '';
		const starts = this._slideShowPresenter._slideRenderer?.animationStarts ?? 0;
		// The sum changes when either count grows: 7 and 2 make 9, and one more change of a
		// picture or start of an animation makes 10, so the parts are made anew.
		const version = this.layerDrawing.getLayersVersion(hash) + starts;
		const known = slides.find(({ slideHash }) => slideHash === hash);
		if (known?.version === version) return { quads, slide: known };
		// The outdated parts leave the list before the new ones join it, so a slide is never in it
		// twice.
		if (known) slides.splice(slides.indexOf(known), 1)[0].dispose();
		const slide = new SlidePartsGl(context, hash, version, this.layerDrawing.getSlideParts(slideIndex));
		slides.push(slide);
		// The list is in the order of making, not of use. With A and B in it, adding C disposes A.
		if (slides.length > MOST_SPLIT_SLIDES) slides.shift()!.dispose();
		return { quads, slide };
	}

	/**
	 * The quads stay, as they belong to the context and serve whatever slide comes next.
	 */
	deleteSlideParts(): void {
		for (const { slides } of this.slidePartsByContext.values()) {
			for (const slide of slides.splice(0)) slide.dispose();
		}
	}

	/**
	 * Parts go before the quads that draw them, and both before the layers. Emptying the map lets
	 * the next show begin with new entries.
	 */
	override deleteResources(): void {
		this.deleteSlideParts();
		for (const { quads } of this.slidePartsByContext.values()) quads.dispose();
		this.slidePartsByContext.clear();
		this.layerDrawing.deleteResources();
	}
}
