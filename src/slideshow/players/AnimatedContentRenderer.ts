/**
 * Plays one piece of media on one slide of a show, and draws its picture whenever the slide is put together: over what
 * the canvas has by then, and as an effect has the object that holds it. Whoever makes a player calls `prepare` and
 * `load`, and `deleteResources` at the end.
 */

import type { MediaInfo } from '../../protocol/slides/show';
import type { Picture, RenderContext } from '../context/RenderContext';
import type { Look } from '../presentation/DrawState';
import type { AnimatedContentRenderInfo, Edges } from './AnimatedContentRenderInfo';

/** Hears which players have pictures that move: as long as there are some, it draws the slide for each frame. */
export interface SlideRenderer {
	/** The one that shows the slides, and gets the clicks and keys. */
	readonly canvasWindow: Window;
	notifyGifStarted(sId: string): void;
	notifyGifEnded(sId: string): void;
	notifyVideoStarted(sId: string): void;
	notifyVideoEnded(sId: string): void;
}

/** Of a video, for those who draw it themselves. */
export interface ShownFrame {
	source: Picture;
	edges: Edges;
	mirror: number;
}

export abstract class AnimatedContentRenderer<
	Info extends AnimatedContentRenderInfo = AnimatedContentRenderInfo,
> {
	info: Info | null = null;
	/** Of the object that holds the media. */
	infoId?: MediaInfo['id'];

	constructor(
		readonly sId: string,
		protected readonly _context: RenderContext,
		protected readonly _slideRenderer: SlideRenderer | undefined,
	) {}

	/** The size is that of the slide, in twips. */
	abstract prepare(mediaInfo: MediaInfo, docWidth: number, docHeight: number): void;
	/** Nothing as long as there is none. */
	abstract getDrawable(): Picture | null;
	abstract render(look?: Look): void;

	isDisposed(): boolean {
		return this._context.isDisposed();
	}

	getDocumentPositions(
		x: number,
		y: number,
		width: number,
		height: number,
		docWidth: number,
		docHeight: number,
	): Edges {
		return [x / docWidth, (x + width) / docWidth, y / docHeight, (y + height) / docHeight];
	}

	load(): void {
		this.info?.load();
	}

	play(): void {
		this.info?.play();
	}

	pause(): void {
		this.info?.pause();
	}

	stop(): void {
		this.info?.stop();
	}

	playFrom(seconds: number): void {
		this.info?.playFrom(seconds);
	}

	handleClick(): void {
		this.info?.handleClick();
	}

	handleUserClick(event?: Event): boolean {
		return this.info?.handleUserClick(event) ?? false;
	}

	getPresentedFrames(): number {
		return this.info?.getPresentedFrames() ?? 0;
	}

	getId(): string {
		return this.sId;
	}

	currentFrame(): ShownFrame | null {
		return null;
	}

	deleteResources(): void {
		this.info?.deleteResources(this._context);
	}
}
