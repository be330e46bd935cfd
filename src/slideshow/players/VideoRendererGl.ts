/*
 * Copies the current picture of a video to a canvas that is kept and used again. `prepare` must
 * come first, as without `info` there is neither a picture nor a frame. `getDrawable` copies anew
 * at each call while the video has data, and `currentFrame` goes through it, so both hand out the
 * same canvas, which the next copy draws over.
 */
import type { MediaInfo } from '../../protocol/slides/show';
import type { ShownFrame } from './AnimatedContentRenderer';
import { AnimatedContentRendererGl } from './AnimatedContentRendererGl';
import { VideoRenderInfo } from './VideoRenderInfo';

export class VideoRendererGl extends AnimatedContentRendererGl<VideoRenderInfo> {
	/** Browsers hand some videos to the graphics card as they were filmed, and not upright. */
	private frameCanvas?: OffscreenCanvas;
	private frameContext?: OffscreenCanvasRenderingContext2D | null;

	override prepare(videoInfo: MediaInfo, docWidth: number, docHeight: number): void {
		const { id, x, y, width, height } = videoInfo;
		const info = new VideoRenderInfo();
		info.setup(this.sId, this._slideRenderer, videoInfo);
		info.pos2d = this.getDocumentPositions(x, y, width, height, docWidth, docHeight);
		info.replaceTexture(this._context, this.initTexture());
		info.replaceVao(this._context, this.setupRectangleInDocumentPositions(videoInfo, docWidth, docHeight));
		this.info = info;
		this.infoId = id;
	}

	/** At its end the last picture stays. */
	override getDrawable(): OffscreenCanvas | null {
		const { info } = this;
		if (!info || info.isWaiting) return null;
		const hasPicture = info.videoElement.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;
		// Without data, as when a video jumps back to its beginning, the canvas still holds the
		// last copy; before the first copy the answer is null.
		return hasPicture ? this.getOrientedFrame(info.videoElement) : (this.frameCanvas ?? null);
	}

	private getOrientedFrame(video: HTMLVideoElement): OffscreenCanvas | null {
		const { videoWidth, videoHeight } = video;
		// A sound.
		if (!videoWidth || !videoHeight) return null;
		this.frameCanvas ??= new OffscreenCanvas(videoWidth, videoHeight);
		this.frameContext ??= this.frameCanvas.getContext('2d');
		// Setting a size empties a canvas even if the number stays the same, so it is set only
		// when the video's has changed.
		if (this.frameCanvas.width !== videoWidth) this.frameCanvas.width = videoWidth;
		if (this.frameCanvas.height !== videoHeight) this.frameCanvas.height = videoHeight;
		this.frameContext?.drawImage(video, 0, 0);
		return this.frameCanvas;
	}

	override currentFrame(): ShownFrame | null {
		const source = this.getDrawable();
		const { pos2d, mirror = 0 } = this.info ?? {};
		return source && pos2d ? { source, edges: pos2d, mirror } : null;
	}

	override placeholderPixel(): [number, number, number, number] {
		return [0, 0, 255, 255];
	}
}
