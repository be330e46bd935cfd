/*
 * Plays a moving picture on a plain canvas: `prepare` keeps its source and its place as parts of
 * the slide, and the inherited `render` asks for the current frame at each draw.
 */
import type { GifFrame } from '../../app/gifs/GifFrameSource';
import type { MediaInfo } from '../../protocol/slides/show';
import { AnimatedContentRenderer2d } from './AnimatedContentRenderer2d';
import { GifRenderInfo } from './GifRenderInfo';

export class GifRenderer2d extends AnimatedContentRenderer2d<GifRenderInfo> {
	override prepare(gifInfo: MediaInfo, docWidth: number, docHeight: number): void {
		const { id, url, x, y, width, height, mirror = 0 } = gifInfo;
		const info = new GifRenderInfo();
		info.setup(this.sId, this._slideRenderer, url);
		info.pos2d = this.getDocumentPositions(x, y, width, height, docWidth, docHeight);
		info.mirror = mirror;
		this.info = info;
		this.infoId = id;
	}

	/**
	 * Null before `prepare` and after `deleteResources`; `render` then draws nothing.
	 */
	override getDrawable(): GifFrame | null {
		return this.info?.getCurrentFrame() ?? null;
	}
}
