/**
 * Draws the slides of a show from their objects, which the page has anyway: at every size as sharp as the display, and as
 * they are at this moment. Where the graphics card draws, each slide is a set of layers there (`VectorSlideLayers`), and that
 * of the next one is painted while nothing else happens. Elsewhere each frame is put together on a plain canvas.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { LayerOfTarget, MediaInfo } from '../../protocol/slides/show';
import type { Context } from '../../vector/canvases';
import type { RenderContext } from '../context/RenderContext';
import { RenderContext2d } from '../context/RenderContext2d';
import { RenderContextGl } from '../context/RenderContextGl';
import type { ElementPlace } from '../engine/elements/AnimatedElement';
import type { SlideShowContext } from '../engine/SlideShowContext';
import { type Presenter, type Size, SlideCompositor } from '../layers/SlideCompositor';
import type { SlideMorph } from '../morph/SlideMorph';
import type { GifRenderer2d } from '../players/GifRenderer2d';
import { MasterVideos } from '../players/MasterVideos';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import { SlideVideos } from '../players/SlideVideos';
import { AnimatedElementVector } from './AnimatedElementVector';
import { layerSets } from './layerSets';
import { media } from './media';
import { morphing } from './morphing';
import { masterVideosLeftOut } from './paintRuns';
import { slideTrees } from './slideTrees';
import { targets } from './targets';
import { type PieceMode, type SlidePieces, textPieces } from './textPieces';
import type { VectorSlideLayers } from './VectorSlideLayers';

const topics = joinTopics(slideTrees, targets, textPieces, layerSets, media, morphing);
type Topics = typeof topics;

export interface VectorCompositor extends Topics {}

export class VectorCompositor extends SlideCompositor {
	static {
		addTopics(VectorCompositor, topics);
	}

	/** From the end of a show to the beginning of the next one. */
	disposed = false;

	// --- The plain canvas, in device pixels
	canvasWidth = 0;
	canvasHeight = 0;
	offscreenCanvas?: OffscreenCanvas;
	renderContext?: RenderContext2d;
	/** Lent to who shows it as a whole. */
	private lentPicture?: ImageBitmap;

	// --- What plays (media.ts)
	readonly videos = new SlideVideos(this);
	readonly masterVideos = new MasterVideos(this);
	/** On one slide. */
	gifs: readonly GifRenderer2d[] = [];
	gifsSlideHash?: string;

	// --- The slides (slideTrees.ts)
	readonly onDataChanged = this._onDataChanged.bind(this);
	/** Who waits for a slide that hasn't come yet. */
	pendingSlideNumber?: number;
	pendingReady?: () => void;
	readonly textPieces = new WeakMap<
		VectorPartData,
		{ version: number; byMode: Map<PieceMode, SlidePieces> }
	>();

	// --- Their layers on the graphics card (layerSets.ts): for each canvas, that of the slide drawn last comes first
	readonly layers = new Map<RenderContextGl, VectorSlideLayers[]>();
	readonly refusedContexts = new WeakSet<RenderContextGl>();
	cancelPaintingAhead?: () => void;
	/** Once its transition is over. */
	shownSlideHash?: string;
	/** The one that runs (morphing.ts). */
	morph?: SlideMorph;

	constructor(presenter: Presenter) {
		super(presenter);
		this._addHooks();
	}

	override _addHooks(): void {
		RenderManager.onVectorChanged(this.onDataChanged);
	}

	override removeHooks(): void {
		RenderManager.offVectorChanged(this.onDataChanged);
	}

	getDocWidth(): number {
		return this._metaPresentation?.getDocWidth() ?? 0;
	}

	getDocHeight(): number {
		return this._metaPresentation?.getDocHeight() ?? 0;
	}

	/** Videos play on, whatever somebody does to other slides. */
	override onUpdatePresentationInfo(): void {
		this._computeCanvasSize();
		this._stopPaintingAhead();
		this.shownSlideHash = undefined;
		this._invalidateLayers();
		this.disposed = false;
		this._fetchAllSlides();
	}

	_computeCanvasSize(): void {
		const resolution = this.computeLayerResolution(screen.width, screen.height);
		const [width, height] = this.computeLayerSize(...resolution);
		if (this.offscreenCanvas && width === this.canvasWidth && height === this.canvasHeight) return;
		// They draw on the old one.
		this._deleteMedia();
		[this.canvasWidth, this.canvasHeight] = [width, height];
		this.offscreenCanvas = new OffscreenCanvas(width, height);
		this.renderContext = new RenderContext2d(this.offscreenCanvas);
	}

	override getCanvasSize(): Size {
		return [this.canvasWidth, this.canvasHeight];
	}

	/** All pixels of the display. */
	override computeLayerResolution(width: number, height: number): Size {
		const scale = window.devicePixelRatio || 1;
		return [Math.round(width * scale), Math.round(height * scale)];
	}

	/** Never before this has returned, as who calls it isn't ready itself. */
	override fetchAndRun(slideNumber: number, callback: () => void): void {
		super.fetchAndRun(slideNumber, callback);
		queueMicrotask(() => {
			const isLast = this._initialSlideNumber === slideNumber && this._onGotSlideCallback === callback;
			if (this.disposed || !isLast) return;
			this._runWhenReady(slideNumber, () => {
				this._onGotSlideCallback = undefined;
				callback();
			});
		});
	}

	// --- Pictures of slides, put together on the plain canvas

	override getSlide(slideNumber: number): ImageBitmap | undefined {
		this.lentPicture?.close();
		this.lentPicture = this._composeSlide(slideNumber);
		return this.lentPicture;
	}

	override getAnimatedSlide(slideIndex: number): ImageBitmap | undefined {
		return this._composeSlide(slideIndex);
	}

	_composeSlide(slideNumber: number): ImageBitmap | undefined {
		const slideHash = this._metaPresentation?.getSlideHash(slideNumber) ?? '';
		const { offscreenCanvas, canvasWidth, canvasHeight } = this;
		const context = this.renderContext?.get2dOffscreen();
		const data = this.disposed ? undefined : this._drawableData(slideHash);
		if (!offscreenCanvas || !context || !data) return undefined;
		context.save();
		context.resetTransform();
		context.fillStyle = '#FFFFFF';
		context.fillRect(0, 0, canvasWidth, canvasHeight);
		context.scale(canvasWidth / data.slideWidth, canvasHeight / data.slideHeight);
		const states = this._drawStates(slideHash, data);
		RenderManager.renderInto(context as unknown as Context, data, {
			authoredColors: true,
			states: this._statesBelowMedia(slideHash, data, states),
			drawOver: this._mediaOverShapes(slideHash, data, states),
			hiddenMasterObjects: masterVideosLeftOut(this._masterOf(data), this._masterVideoIds(slideHash)),
		});
		context.restore();
		return offscreenCanvas.transferToImageBitmap();
	}

	// --- Frames on the graphics card

	override drawsFrames(): boolean {
		return !this.disposed;
	}

	override drawFrameInto(context: RenderContext, slideIndex: number, texture?: WebGLTexture): boolean {
		const slideHash = this._metaPresentation?.getSlideHash(slideIndex) ?? '';
		if (this.disposed || context.isDisposed() || !(context instanceof RenderContextGl)) return false;
		const data = this._drawableData(slideHash);
		if (!data) return false;
		this._dropDisposedLayers();
		const layers = this._slideLayers(context, slideHash, data);
		const frames = this._mediaFrames(slideHash, data);
		return layers?.draw(this._drawStates(slideHash, data), texture, frames) ?? false;
	}

	override prepareMorph(context: RenderContext, leavingIndex: number, enteringIndex: number): boolean {
		return this._paintMorph(context, leavingIndex, enteringIndex);
	}

	override drawMorphFrame(context: RenderContext, leaving: number, entering: number, time: number): boolean {
		return this._drawMorph(context, leaving, entering, time);
	}

	override createAnimatedElement(place: ElementPlace, context: SlideShowContext): AnimatedElementVector {
		return new AnimatedElementVector(place, context, this);
	}

	// --- What the server would draw

	override getAnimatedLayerInfo(): null {
		return null;
	}

	override getLayerImage(): null {
		return null;
	}

	override getLayerRendererContext(): null {
		return null;
	}

	override getLayerBounds(slideHash: string, target: string): LayerOfTarget['bounds'] | null {
		return this._boundsOfTarget(slideHash, target);
	}

	// --- Videos

	override getVideoRenderer(slideHash: string, mediaInfo: MediaInfo): VideoPlayer | undefined {
		return this.videos.get(slideHash, mediaInfo);
	}

	override pauseVideos(slideHash: string): void {
		this.videos.pause(slideHash);
	}

	override hasMasterVideos(slideIndex: number): boolean {
		return this._masterVideoRenderers(this._metaPresentation?.getSlideHash(slideIndex) ?? '').length > 0;
	}

	override getMasterVideoFrames(slideIndex: number): number {
		const { masterPage = '' } = this._metaPresentation?.getSlideInfoByIndex(slideIndex) ?? {};
		return this.masterVideos.presentedFrames(masterPage);
	}

	// --- From slide to slide

	override notifyTransitionStart(slideHash: string): void {
		this._stopPaintingAhead();
		this.shownSlideHash = undefined;
		if (this.disposed) return;
		this._refreshElements(slideHash);
		this._startMasterVideos(slideHash);
	}

	override notifyTransitionEnd(slideHash: string): void {
		if (this.disposed || !this.renderContext) return;
		this._enterMedia(slideHash);
		this.shownSlideHash = slideHash;
		this.morph = undefined;
		this._paintNextSlideAhead(slideHash);
	}

	override deleteResources(): void {
		this.disposed = true;
		this._deleteMedia();
		this.lentPicture?.close();
		this.lentPicture = this.offscreenCanvas = this.renderContext = undefined;
		this._stopPaintingAhead();
		this.shownSlideHash = this.pendingReady = this.pendingSlideNumber = undefined;
		this.morph = undefined;
		for (const sets of this.layers.values()) for (const set of sets) set.dispose();
		this.layers.clear();
	}
}
