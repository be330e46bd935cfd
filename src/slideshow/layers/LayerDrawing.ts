/**
 * Puts slides together from the pictures that the server draws of them: the background, what the master page has, its
 * fields, and what is on the slide. Pictures that slides share are asked for once. All is drawn on one canvas, which
 * everybody shares: whoever draws there begins anew, and takes the picture away at once.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { DocumentView } from '../../map/DocumentView';
import type { SlideInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import { MasterVideos } from '../players/MasterVideos';
import type { GifPlayer } from '../players/makeGifRenderer';
import { SlideVideos } from '../players/SlideVideos';
import { arrivals, type LayerEntry, type TextFieldInfo } from './arrivals';
import { composing } from './composing';
import { gifs } from './gifs';
import type { LayerImageInfo, LayerRenderer } from './LayerRenderer';
import { LayerRenderer2d } from './LayerRenderer2d';
import { LayerRendererGl } from './LayerRendererGl';
import type { LayersCompositor } from './LayersCompositor';
import { requests } from './requests';
import { SlideCache } from './SlideCache';
import type { Size } from './SlideCompositor';
import { targets } from './targets';
import { type SlidePart, videos } from './videos';

const topics = joinTopics(requests, arrivals, composing, gifs, videos, targets);
type Topics = typeof topics;

export interface LayerDrawing extends Topics {}

export class LayerDrawing {
	static {
		addTopics(LayerDrawing, topics);
	}

	/** Finished pictures. */
	readonly slideCache = new SlideCache();

	// --- What is asked of the server (requests.ts): one slide at a time
	/** The slide that is asked for because somebody waits for it. */
	requestedSlideHash?: string;
	/** The slide that is asked for because it will probably be shown next. */
	prefetchedSlideHash?: string;
	/** Waits until `slideRequestTimeout` has run, as the one or the other. */
	nextRequestedSlideHash?: string;
	nextPrefetchedSlideHash?: string;
	slideRequestTimeout?: ReturnType<typeof setTimeout>;
	/** Those who wait, by slide. */
	readonly callers = new Map<string, (() => void)[]>();
	/** The server has failed to draw the slide once. */
	isSecondTry = false;
	/** The presentation has changed since the slide was asked for. */
	isAnswerOutdated = false;

	// --- The canvas, in device pixels; each picture of the server is as large
	resolutionWidth = 960;
	resolutionHeight = 540;
	canvasWidth = 0;
	canvasHeight = 0;
	offscreenCanvas?: OffscreenCanvas;
	layerRenderer?: LayerRenderer;

	// --- What has come (arrivals.ts)
	/** By the slide if it has a background of its own, else by its master page. */
	readonly backgroundChecksums = new Map<string, string>();
	readonly cachedBackgrounds = new Map<string, LayerImageInfo>();
	readonly cachedMasterPages = new Map<string, LayerEntry[]>();
	readonly cachedDrawPages = new Map<string, LayerEntry[]>();
	/** By slide: the checksum of each field, by its placeholder. */
	readonly slideTextFieldsMap = new Map<string, Map<string, string>>();
	readonly cachedTextFields = new Map<string, TextFieldInfo>();
	/** By slide: what moves on it (gifs.ts). */
	readonly gifRenderers = new Map<string, GifPlayer[]>();
	/** On slides, and behind them (videos.ts). */
	readonly videos: SlideVideos;
	readonly masterVideos: MasterVideos;
	/** While a slide is split at the videos behind it. */
	slideParts?: SlidePart[];
	/** By slide or master page: how often its pictures have changed. */
	readonly layersVersions = new Map<string, number>();
	allLayersVersion = 0;
	/** The one on the screen. */
	private shownSlideHash?: string;
	isTransitionActive = false;
	/** Has come during the transition, which it would hold up. */
	queuedLayers: (() => void)[] = [];

	private hooks = new AbortController();

	constructor(
		readonly map: DocumentView,
		readonly compositor: LayersCompositor,
	) {
		this.videos = new SlideVideos(compositor);
		this.masterVideos = new MasterVideos(compositor);
	}

	/** What the server is at work on. */
	get pendingSlideHash(): string | undefined {
		return this.requestedSlideHash ?? this.prefetchedSlideHash;
	}

	addHooks(): void {
		this.hooks = new AbortController();
		const { signal } = this.hooks;
		this.map.on('slidelayer', this.onSlideLayerMsg, this, signal);
		this.map.on('sliderenderingcomplete', this.onSlideRenderingComplete, this, signal);
		const onStatus = ({ statusType }: { statusType: string }) => {
			if (statusType === 'reconnected') this.askAgain();
		};
		this.map.on('statusindicator', onStatus, signal);
	}

	removeHooks(): void {
		this.hooks.abort();
	}

	/** Sizes may be others now. The canvas stays as long as it can: browsers allow a page only some 16 such. */
	onUpdatePresentationInfo(): void {
		const scale = window.devicePixelRatio || 1;
		const { compositor } = this;
		const resolution = compositor.computeLayerResolution(screen.width * scale, screen.height * scale);
		[this.resolutionWidth, this.resolutionHeight] = resolution;
		const [width, height] = compositor.computeLayerSize(...resolution);
		const isSame = width === this.canvasWidth && height === this.canvasHeight;
		if (isSame && this.layerRenderer && !this.isDisposed()) return;
		[this.canvasWidth, this.canvasHeight] = [width, height];
		this.makeCanvas();
	}

	makeCanvas(): void {
		const { canvasWidth, canvasHeight } = this;
		// They draw on the old one.
		this.deleteVideos();
		this.layerRenderer?.dispose();
		this.offscreenCanvas = new OffscreenCanvas(canvasWidth, canvasHeight);
		try {
			this.layerRenderer = new LayerRendererGl(this.offscreenCanvas);
		} catch {
			app.console.log('LayerDrawing: WebGl offscreen rendering not supported');
			// The graphics card may have taken hold of the first one.
			this.offscreenCanvas = new OffscreenCanvas(canvasWidth, canvasHeight);
			this.layerRenderer = new LayerRenderer2d(this.offscreenCanvas);
		}
	}

	/** What the server has drawn is out of date. */
	invalidateAll(): void {
		this.isAnswerOutdated = this.pendingSlideHash !== undefined;
		this.allLayersVersion++;
		this.slideCache.invalidateAll();
		this.backgroundChecksums.clear();
		this.cachedBackgrounds.clear();
		this.cachedMasterPages.clear();
		this.cachedDrawPages.clear();
		this.slideTextFieldsMap.clear();
		this.cachedTextFields.clear();
	}

	/** The show ends. Nothing happens here until the next one begins with `onUpdatePresentationInfo`. */
	deleteResources(): void {
		this.forgetRequests();
		this.invalidateAll();
		this.isTransitionActive = false;
		this.queuedLayers = [];
		this.shownSlideHash = undefined;
		this.deleteGifs();
		this.deleteVideos();
		this.layerRenderer?.dispose();
	}

	isDisposed(): boolean {
		return this.layerRenderer?.isDisposed() ?? false;
	}

	getCanvasSize(): Size {
		return [this.canvasWidth, this.canvasHeight];
	}

	getLayerRendererContext(): RenderContext | null {
		return this.layerRenderer?.getRenderContext() ?? null;
	}

	getSlide(slideNumber: number): ImageBitmap | undefined {
		return this.slideCache.get(this.compositor.getSlideHash(slideNumber) ?? '');
	}

	/** What comes from now on would hold it up. */
	notifyTransitionStart(slideHash: string): void {
		this.isTransitionActive = true;
		this.startMasterVideos(slideHash);
	}

	/** With the slide that is shown now. */
	notifyTransitionEnd(slideHash: string): void {
		this.isTransitionActive = false;
		for (const take of this.queuedLayers.splice(0)) take();
		this.shownSlideHash = slideHash;
		this.enterShownSlide();
	}

	enterShownSlide(): void {
		if (this.shownSlideHash === undefined) return;
		this.enterVideos(this.shownSlideHash);
		this.enterGifs(this.shownSlideHash);
	}

	infoOf(slideHash: string): SlideInfo | undefined {
		return this.compositor.getSlideInfo(slideHash);
	}

	infoAt(slideIndex: number): SlideInfo | undefined {
		return this.infoOf(this.compositor.getSlideHash(slideIndex) ?? '');
	}
}
