/** Makes the player of a picture that moves, for the canvas that the slide is put together on. */

import type { RenderContext } from '../context/RenderContext';
import type { AnimatedContentRenderer, SlideRenderer } from './AnimatedContentRenderer';
import { GifRenderer2d } from './GifRenderer2d';
import { GifRendererGl } from './GifRendererGl';

/** What those see of it who put slides together. */
export type GifPlayer = Pick<
	AnimatedContentRenderer,
	'infoId' | 'prepare' | 'load' | 'getDrawable' | 'render' | 'deleteResources'
>;

export function makeGifRenderer(
	sId: string,
	context: RenderContext,
	slideRenderer: SlideRenderer | undefined,
): GifPlayer {
	const Renderer = context.is2dGl() ? GifRenderer2d : GifRendererGl;
	return new Renderer(sId, context, slideRenderer);
}
