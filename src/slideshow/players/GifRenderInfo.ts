/** A picture that moves, on one slide of a show: from `load` to the end, whatever effects and people do. */

import { type GifFrame, GifFrameSource } from '../../app/gifs/GifFrameSource';
import type { RenderContext } from '../context/RenderContext';
import type { SlideRenderer } from './AnimatedContentRenderer';
import { AnimatedContentRenderInfo } from './AnimatedContentRenderInfo';

export class GifRenderInfo extends AnimatedContentRenderInfo {
	sId = '';
	slideRenderer?: SlideRenderer;
	decoderUrl = '';
	source: GifFrameSource | null = null;
	/** The renderer has been told. */
	renderLoopStarted = false;

	setup(sId: string, slideRenderer: SlideRenderer | undefined, url: string): void {
		this.sId = sId;
		this.slideRenderer = slideRenderer;
		this.decoderUrl = url;
	}

	override load(): void {
		this.source = new GifFrameSource(this.decoderUrl, () => {
			if (this.renderLoopStarted) return;
			this.renderLoopStarted = true;
			this.slideRenderer?.notifyGifStarted(this.sId);
		});
		void this.source.load();
	}

	getCurrentFrame(): GifFrame | null {
		return this.source?.getCurrentFrame() ?? null;
	}

	override deleteResources(context: RenderContext): void {
		this.slideRenderer?.notifyGifEnded(this.sId);
		this.source?.dispose();
		this.source = null;
		super.deleteResources(context);
	}
}
