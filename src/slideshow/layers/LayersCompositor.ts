/** Takes the slides of a show from pictures that the server draws. `LayerDrawing` does most of it. */

import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import type { LayerOfTarget, SlideInfo } from '../../protocol/slides/show';
import type { Picture, RenderContext } from '../context/RenderContext';
import { LayerDrawing } from './LayerDrawing';
import { type Presenter, type Size, SlideCompositor } from './SlideCompositor';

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

export class LayersCompositor extends SlideCompositor {
	layerDrawing!: LayerDrawing;

	constructor(presenter: Presenter) {
		super(presenter);
		this._addHooks();
	}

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
			const isLast = this._initialSlideNumber === slideNumber && this._onGotSlideCallback === callback;
			if (!isLast) return;
			this._onGotSlideCallback = undefined;
			callback();
		});
	}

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
		const isSurpassed = ([across, down]: Size) => width * TOLERANCE > across || height * TOLERANCE > down;
		const resolution = resolutions.findLast(isSurpassed) ?? resolutions[0];
		if (!Browser.mobile) return resolution;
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

	// --- Shows have no players for videos yet
	override getVideoRenderer(): undefined {
		return undefined;
	}

	override pauseVideos(): void {}

	override hasMasterVideos(): boolean {
		return false;
	}

	override getMasterVideoFrames(): number {
		return 0;
	}

	override notifyTransitionStart(slideHash: string): void {
		this.layerDrawing.notifyTransitionStart(slideHash);
	}

	override notifyTransitionEnd(slideHash: string): void {
		this.layerDrawing.notifyTransitionEnd(slideHash);
	}

	override deleteResources(): void {
		this.layerDrawing.deleteResources();
	}
}
