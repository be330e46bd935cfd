import type { MediaInfo } from '../../protocol/slides/show';
import type { ShownFrame } from './AnimatedContentRenderer';
import { AnimatedContentRenderer2d } from './AnimatedContentRenderer2d';
import { VideoRenderInfo } from './VideoRenderInfo';

export class VideoRenderer2d extends AnimatedContentRenderer2d<VideoRenderInfo> {
	override prepare(videoInfo: MediaInfo, docWidth: number, docHeight: number): void {
		const { id, x, y, width, height } = videoInfo;
		const info = new VideoRenderInfo();
		info.setup(this.sId, this._slideRenderer, videoInfo);
		info.pos2d = this.getDocumentPositions(x, y, width, height, docWidth, docHeight);
		this.info = info;
		this.infoId = id;
	}

	override getDrawable(): HTMLVideoElement | null {
		return this.info?.videoElement ?? null;
	}

	override currentFrame(): ShownFrame | null {
		const { info } = this;
		if (!info?.pos2d) return null;
		const { videoElement: source, pos2d: edges, mirror, playing } = info;
		// A video that plays has none for a moment whenever it begins again.
		const hasPicture = source.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA || playing;
		// A sound has no width.
		return hasPicture && source.videoWidth > 0 ? { source, edges, mirror } : null;
	}
}
