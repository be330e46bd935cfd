/**
 * Turns slides into what a show draws: a picture of each as it comes in, one of it as it looks now, and where it can,
 * frames drawn right into the graphics card. Slides go by their hash, or by their place in the presentation.
 */

import { app } from '../../core/app';
import type { LayerOfTarget, MediaInfo } from '../../protocol/slides/show';
import type { Picture, RenderContext } from '../context/RenderContext';
import type { AnimatedElement, ElementPlace } from '../engine/elements/AnimatedElement';
import type { SlideShowContext } from '../engine/SlideShowContext';
import type { SlideRenderer } from '../players/AnimatedContentRenderer';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import type { MetaPresentation } from '../presentation/MetaPresentation';

/** What compositors ask of who makes them. */
export interface Presenter {
	/** While a show runs. */
	_checkAlreadyPresenting(): boolean;
	/** Draws the show. */
	_slideRenderer?: SlideRenderer & {
		/** Whether nothing else moves. */
		isOnlyMoving(isDrawn: (id: string) => boolean): boolean;
		/** So far; it only grows. */
		readonly animationStarts: number;
		requestRender(): void;
		readonly _context?: RenderContext;
	};
}

export type Size = [width: number, height: number];

export abstract class SlideCompositor {
	_metaPresentation?: MetaPresentation;
	/** What was asked for last, and who waits for it. */
	_initialSlideNumber = 0;
	_onGotSlideCallback?: () => void;

	/** The compositor that derives from this calls `_addHooks` at the end of its own. */
	constructor(readonly _slideShowPresenter: Presenter) {}

	abstract _addHooks(): void;
	abstract removeHooks(): void;

	/** Comes first with each new description of the presentation; `onUpdatePresentationInfo` follows. */
	setMetaPresentation(metaPresentation: MetaPresentation): void {
		this._metaPresentation = metaPresentation;
	}

	abstract onUpdatePresentationInfo(): void;
	/** Of the pictures, in pixels. */
	abstract getCanvasSize(): Size;
	abstract computeLayerResolution(width: number, height: number): Size;

	/** A slide as large as fits in there. */
	computeLayerSize(width: number, height: number): Size {
		const { docWidth = 0, docHeight = 0 } = this._metaPresentation ?? {};
		const slideRatio = docWidth / docHeight;
		const ratio = width / height;
		if (slideRatio > ratio) return [width, Math.floor((width * docHeight) / docWidth)];
		if (slideRatio < ratio) return [Math.ceil((height * docWidth) / docHeight), height];
		return [width, height];
	}

	/** Calls back once the slide can be shown, unless another one was asked for meanwhile. */
	fetchAndRun(slideNumber: number, callback: () => void): void {
		this._initialSlideNumber = slideNumber;
		this._onGotSlideCallback = callback;
	}

	/** As it comes in. The picture stays the compositor's. */
	abstract getSlide(slideNumber: number): ImageBitmap | undefined;
	/** As it looks now. Who gets the picture closes it. */
	abstract getAnimatedSlide(slideIndex: number): ImageBitmap | undefined;

	/** For what an effect changes, as this compositor draws it. */
	abstract createAnimatedElement(place: ElementPlace, context: SlideShowContext): AnimatedElement;

	getAnimatedElementMap(slideHash: string): ReadonlyMap<string, AnimatedElement> | undefined {
		const metaSlide = this._metaPresentation?.getMetaSlide(slideHash);
		if (!metaSlide) {
			app.console.log(
				`SlideCompositor.getAnimatedElementMap: failed to retrieve meta slide for hash: ${slideHash}`,
			);
		}
		return metaSlide?.animationsHandler?.getAnimatedElementMap();
	}

	getAnimatedElement(slideHash: string, animatedElementHash: string): AnimatedElement | undefined {
		return this.getAnimatedElementMap(slideHash)?.get(animatedElementHash);
	}

	abstract getAnimatedLayerInfo(slideHash: string, targetElement: string): LayerOfTarget | null;
	abstract getLayerImage(slideHash: string, targetElement: string): Picture | null;
	abstract getLayerBounds(slideHash: string, targetElement: string): LayerOfTarget['bounds'] | null;
	/** Where players draw. */
	abstract getLayerRendererContext(): RenderContext | null;
	abstract getVideoRenderer(slideHash: string, mediaInfo: MediaInfo): VideoPlayer | undefined;
	abstract pauseVideos(slideHash: string): void;
	abstract hasMasterVideos(slideIndex: number): boolean;
	abstract getMasterVideoFrames(slideIndex: number): number;
	/** With the slide that comes in. */
	abstract notifyTransitionStart(slideHash: string): void;
	abstract notifyTransitionEnd(slideHash: string): void;

	/** Into the texture, or else onto the context's canvas. False leaves it to who asks, with a picture. */
	drawFrameInto(_context: RenderContext, _slideIndex: number, _texture?: WebGLTexture): boolean {
		return false;
	}

	drawMorphFrame(_context: RenderContext, _leavingIndex: number, _enteringIndex: number, _time: number) {
		return false;
	}

	prepareMorph(_context: RenderContext, _leavingIndex: number, _enteringIndex: number): boolean {
		return false;
	}

	drawsFrames(): boolean {
		return false;
	}

	/** The show ends. The same compositor serves the next one. */
	abstract deleteResources(): void;
}
