/**
 * Draws the slide of a show on its canvas, between the transitions. It draws a frame when something asks for one, and goes
 * on as long as anything on the slide moves.
 */

import { app } from '../../core/app';
import type { SlideInfo } from '../../protocol/slides/show';
import type { Picture, RenderContext, Texture } from '../context/RenderContext';
import type { SlideCompositor } from '../layers/SlideCompositor';

/** Shows the frames elsewhere, too. */
export interface SlideMirror {
	/** Whether it has drawn the slide by itself. */
	drawSlide(slideIndex: number): boolean;
}

/** Who has the show. */
export interface ShowOwner {
	_slideCompositor: SlideCompositor | null;
	readonly slideMirrors: ReadonlySet<SlideMirror>;
}

export abstract class SlideRenderer {
	_renderedSlideIndex?: number;
	_slideTexture: Texture | null = null;
	private pendingFrame?: number;
	private _paused = false;
	private readonly _activeLayers = new Set<string>();
	private readonly _playingVideos = new Set<string>();
	private readonly _playingGifs = new Set<string>();
	private _animationStarts = 0;

	constructor(
		readonly _canvas: HTMLCanvasElement,
		public _context: RenderContext,
		protected readonly presenter: ShowOwner,
	) {}

	/** The one that shows the canvas: its frames stop while it is hidden. */
	get canvasWindow(): Window {
		return this._canvas.ownerDocument.defaultView ?? window;
	}

	protected get compositor(): SlideCompositor | null {
		return this.presenter._slideCompositor;
	}

	// --- Frames

	requestRender(): void {
		if (this._paused || this.pendingFrame !== undefined) return;
		this.pendingFrame = this.canvasWindow.requestAnimationFrame(() => this.renderFrame());
	}

	/** At once, if a frame is due. */
	renderPendingFrame(): void {
		if (this.pendingFrame === undefined) return;
		this.canvasWindow.cancelAnimationFrame(this.pendingFrame);
		this.renderFrame();
	}

	private renderFrame(): void {
		this.pendingFrame = undefined;
		if (this.isDisposed()) return;
		this.render();
		if (this.isAnyAnimationPlaying()) this.requestRender();
	}

	protected abstract render(): void;

	/** A transition draws on the canvas now, until the next slide is rendered. */
	pauseRendering(): void {
		this._paused = true;
		if (this.pendingFrame !== undefined) this.canvasWindow.cancelAnimationFrame(this.pendingFrame);
		this.pendingFrame = undefined;
	}

	/** From here on the texture is this renderer's. */
	renderSlide(texture: Texture | null, { indexInSlideShow }: Pick<SlideInfo, 'indexInSlideShow'>): void {
		this.freeSlideTexture();
		this._activeLayers.clear();
		this._renderedSlideIndex = indexInSlideShow;
		this._slideTexture = texture;
		this._paused = false;
		this.requestRender();
	}

	protected freeSlideTexture(): void {
		this._slideTexture = null;
	}

	get lastRenderedSlideIndex(): number | undefined {
		return this._renderedSlideIndex;
	}

	/** As the slide looks now. Who gets the picture closes it. */
	getAnimatedSlideImage(): ImageBitmap | undefined {
		const { _renderedSlideIndex: index } = this;
		return index === undefined ? undefined : this.compositor?.getAnimatedSlide(index);
	}

	/** It needs no texture of a slide to show it, and makes one when a transition asks. */
	get drawsSlides(): boolean {
		return false;
	}

	// --- Textures, for transitions

	getSlideTexture(): Texture | null {
		return this._slideTexture;
	}

	abstract createTexture(image: Picture, isMipMapsEnable?: boolean): Texture | null;

	createEmptyTexture(): Texture | null {
		return null;
	}

	/** With the slide in it, where the graphics card can draw it there. */
	createSlideTexture(_slideIndex: number, _isMipMapEnable?: boolean): Texture | null {
		return null;
	}

	refreshSlideTexture(_texture: Texture, _slideIndex: number, _isMipMapEnable?: boolean): void {}

	// --- What moves

	notifyAnimationStarted(id: string): void {
		this._animationStarts++;
		this._activeLayers.add(id);
		this.requestRender();
	}

	notifyAnimationEnded(id: string): void {
		this._activeLayers.delete(id);
	}

	notifyVideoStarted(id: string): void {
		this._playingVideos.add(id);
		this.requestRender();
	}

	notifyVideoEnded(id: string): void {
		this._playingVideos.delete(id);
	}

	notifyGifStarted(id: string): void {
		this._playingGifs.add(id);
		this.requestRender();
	}

	notifyGifEnded(id: string): void {
		this._playingGifs.delete(id);
	}

	isAnyLayerActive(): boolean {
		return this._activeLayers.size > 0;
	}

	get isAnyVideoPlaying(): boolean {
		return this._playingVideos.size > 0;
	}

	get isAnyGifPlaying(): boolean {
		return this._playingGifs.size > 0;
	}

	isAnyAnimationPlaying(): boolean {
		return this.isAnyLayerActive() || this.isAnyVideoPlaying || this.isAnyGifPlaying;
	}

	get animationStarts(): number {
		return this._animationStarts;
	}

	/** Nothing but such videos moves. */
	isOnlyMoving(isDrawn: (id: string) => boolean): boolean {
		return !this.isAnyLayerActive() && !this.isAnyGifPlaying && [...this._playingVideos].every(isDrawn);
	}

	// --- The end

	isDisposed(): boolean {
		return this._context.isDisposed();
	}

	deleteResources(): void {
		this.pauseRendering();
	}

	/** For who shows the show elsewhere. The picture goes right after. */
	protected tellOfFrame(frame: Picture, mirrored?: boolean): void {
		app.map.fire('newslideshowframe', { frame, mirrored });
	}
}
