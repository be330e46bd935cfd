/**
 * A video on a slide of a show: its element, and how it plays. Browsers start no sound before somebody has clicked or pressed
 * a key; such a video begins without it, and has it back with the first click or key.
 */

import { app } from '../../core/app';
import type { MediaInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import type { SlideRenderer } from './AnimatedContentRenderer';
import { AnimatedContentRenderInfo } from './AnimatedContentRenderInfo';

const soundEvents = ['click', 'keydown'] as const;
/** The show keeps its clicks and keys to itself. */
const capture = { capture: true };

export class VideoRenderInfo extends AnimatedContentRenderInfo {
	sId = '';
	slideRenderer?: SlideRenderer;
	videoElement!: HTMLVideoElement;
	playing = false;
	/** At its end, until it plays again. */
	ended = false;
	/** The video plays without its sound, which the browser refused. */
	mutedToStart = false;
	/** The click or key that gave the sound back. The show may hand it on to the video, too. */
	soundRestoringEvent?: Event;
	presentedFrames = 0;
	private frameCallback?: number;
	private readonly restoreSoundHandler = (event: Event) => this.restoreSound(event);

	setup(sId: string, slideRenderer: SlideRenderer | undefined, { url, loop, mute }: MediaInfo): void {
		this.sId = sId;
		this.slideRenderer = slideRenderer;
		const video = document.createElement('video');
		this.videoElement = video;
		video.playsInline = true;
		// Else its pictures can't be drawn by the graphics card.
		video.crossOrigin = 'anonymous';
		video.loop = Boolean(loop);
		video.muted = Boolean(mute);
		video.addEventListener('playing', () => {
			this.playing = true;
			this.ended = false;
			this.slideRenderer?.notifyVideoStarted(this.sId);
		});
		video.addEventListener('pause', () => this.noteStop());
		video.addEventListener('ended', () => {
			this.noteStop();
			this.ended = true;
		});
		video.addEventListener('error', () => {
			this.noteStop();
			app.console.warn(`slideshow: a video can't be played: ${video.error?.message || url}`);
		});
		video.src = url;
		this.watchFrames();
	}

	/** Before it first plays, the layer below has a picture for it. One that begins again is there for a moment, too. */
	get isWaiting(): boolean {
		const { currentTime, loop } = this.videoElement;
		return currentTime <= 0 && !(loop && this.playing);
	}

	private noteStop(): void {
		this.playing = false;
		this.slideRenderer?.notifyVideoEnded(this.sId);
	}

	private watchFrames(): void {
		// Not all browsers have it.
		this.frameCallback = this.videoElement.requestVideoFrameCallback?.((_now, { presentedFrames }) => {
			this.presentedFrames = presentedFrames;
			this.watchFrames();
		});
	}

	/** Where nobody counts them, each time is taken for a new one. */
	override getPresentedFrames(): number {
		if (this.frameCallback === undefined) this.presentedFrames++;
		return this.presentedFrames;
	}

	// --- Playing

	override load(): void {
		this.videoElement.load();
	}

	override play(reset = true): void {
		if (reset) this.videoElement.currentTime = 0;
		this.start();
	}

	override pause(): void {
		app.console.debug('VideoRenderInfo.pause');
		this.videoElement.pause();
	}

	override stop(): void {
		this.pause();
		this.videoElement.currentTime = 0;
	}

	override playFrom(seconds: number): void {
		this.videoElement.currentTime = seconds;
		this.start();
	}

	private start(): void {
		this.videoElement.play().catch((error) => this.onPlayRefused(error));
	}

	private onPlayRefused(error: Error): void {
		const { videoElement: video } = this;
		if (error.name !== 'NotAllowedError' || video.muted || !video.hasAttribute('src')) {
			app.console.debug(`VideoRenderInfo.play: ${error.message}`);
			return;
		}
		this.mutedToStart = true;
		video.muted = true;
		for (const type of soundEvents) {
			this.slideRenderer?.canvasWindow.addEventListener(type, this.restoreSoundHandler, capture);
		}
		this.start();
	}

	restoreSound(event?: Event): void {
		for (const type of soundEvents) {
			this.slideRenderer?.canvasWindow.removeEventListener(type, this.restoreSoundHandler, capture);
		}
		if (!this.mutedToStart) return;
		this.mutedToStart = false;
		this.videoElement.muted = false;
		this.soundRestoringEvent = event;
	}

	/** One that gives the sound back does nothing else to a video that plays. */
	override handleUserClick(event?: Event): boolean {
		const restoresSound = this.mutedToStart || (event !== undefined && event === this.soundRestoringEvent);
		if (this.mutedToStart) this.restoreSound(event);
		if (restoresSound && this.playing) return false;
		this.handleClick();
		return true;
	}

	override handleClick(): void {
		if (this.playing) this.pause();
		else this.play(this.ended);
	}

	/** Its download ends, and no event comes any more. */
	override deleteResources(context: RenderContext): void {
		const { videoElement: video } = this;
		if (this.frameCallback !== undefined) video.cancelVideoFrameCallback(this.frameCallback);
		this.frameCallback = undefined;
		this.pause();
		video.removeAttribute('src');
		video.load();
		this.noteStop();
		this.restoreSound();
		super.deleteResources(context);
	}
}
