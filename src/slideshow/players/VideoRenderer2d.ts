import type { MediaInfo } from '../../protocol/slides/show';
import type { ShownFrame } from './AnimatedContentRenderer';
import { AnimatedContentRenderer2d } from './AnimatedContentRenderer2d';
import { VideoRenderInfo } from './VideoRenderInfo';

/** Seconds before its end from which on the pictures of a video that begins again are kept. */
const END = 0.3;

export class VideoRenderer2d extends AnimatedContentRenderer2d<VideoRenderInfo> {
	/** Shows while the video jumps to its beginning: it has no picture then. */
	private lastPicture?: OffscreenCanvas;

	override prepare(videoInfo: MediaInfo, docWidth: number, docHeight: number): void {
		const { id, x, y, width, height } = videoInfo;
		const info = new VideoRenderInfo();
		info.setup(this.sId, this._slideRenderer, videoInfo);
		info.pos2d = this.getDocumentPositions(x, y, width, height, docWidth, docHeight);
		this.info = info;
		this.infoId = id;
	}

	override getDrawable(): HTMLVideoElement | OffscreenCanvas | null {
		const { info } = this;
		if (!info || info.isWaiting) return null;
		const { videoElement: video, playing } = info;
		if (!playing || !video.loop) return video;
		if (video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) return this.lastPicture ?? video;
		if (video.duration - video.currentTime < END) this.keepPicture(video);
		return video;
	}

	private keepPicture(video: HTMLVideoElement): void {
		const { videoWidth, videoHeight } = video;
		this.lastPicture ??= new OffscreenCanvas(videoWidth, videoHeight);
		this.lastPicture.getContext('2d')?.drawImage(video, 0, 0);
	}

	override currentFrame(): ShownFrame | null {
		const { info } = this;
		if (!info?.pos2d || info.isWaiting) return null;
		const { videoElement: source, pos2d: edges, mirror, playing } = info;
		// A video that plays has none for a moment whenever it begins again.
		const hasPicture = source.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA || playing;
		// A sound has no width.
		return hasPicture && source.videoWidth > 0 ? { source, edges, mirror } : null;
	}
}
