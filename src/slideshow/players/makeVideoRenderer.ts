/** Makes the player of a video, for the canvas that the slide is put together on. */

import type { MediaInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import type { SlideRenderer } from './AnimatedContentRenderer';
import { VideoRenderer2d } from './VideoRenderer2d';
import { VideoRendererGl } from './VideoRendererGl';

export type VideoPlayer = VideoRenderer2d | VideoRendererGl;

/** What videos need to know of their show. */
export interface Stage {
	/** Twips. */
	getDocWidth(): number;
	getDocHeight(): number;
	readonly _slideShowPresenter: { _slideRenderer?: SlideRenderer };
}

export function makeVideoRenderer(
	sId: string,
	context: RenderContext,
	slideRenderer: SlideRenderer | undefined,
): VideoPlayer {
	const Renderer = context.is2dGl() ? VideoRenderer2d : VideoRendererGl;
	return new Renderer(sId, context, slideRenderer);
}

/** One that loads already. */
export function loadVideo(sId: string, video: MediaInfo, context: RenderContext, stage: Stage): VideoPlayer {
	const player = makeVideoRenderer(sId, context, stage._slideShowPresenter._slideRenderer);
	player.prepare(video, stage.getDocWidth(), stage.getDocHeight());
	player.load();
	return player;
}
