/*
 * Plays a moving picture by the graphics card: `prepare` makes the texture and the corners once,
 * and the inherited `render` uploads the current frame at each draw.
 */
import type { GifFrame } from '../../app/gifs/GifFrameSource';
import type { MediaInfo } from '../../protocol/slides/show';
import { AnimatedContentRendererGl } from './AnimatedContentRendererGl';
import { GifRenderInfo } from './GifRenderInfo';

export class GifRendererGl extends AnimatedContentRendererGl<GifRenderInfo> {
	override prepare(gifInfo: MediaInfo, docWidth: number, docHeight: number): void {
		const info = new GifRenderInfo();
		info.setup(this.sId, this._slideRenderer, gifInfo.url);
		info.replaceTexture(this._context, this.initTexture());
		// Mirroring is settled here, in the texture coordinates of the corners; `render` doesn't
		// look at it.
		const vao = this.setupRectangleInDocumentPositions(gifInfo, docWidth, docHeight, gifInfo.mirror);
		info.replaceVao(this._context, vao);
		this.info = info;
		this.infoId = gifInfo.id;
	}

	override getDrawable(): GifFrame | null {
		return this.info?.getCurrentFrame() ?? null;
	}

	/**
	 * Fully transparent, so it adds nothing when blended.
	 */
	override placeholderPixel(): [number, number, number, number] {
		return [0, 0, 0, 0];
	}
}
