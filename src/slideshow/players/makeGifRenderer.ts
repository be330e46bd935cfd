/** The players of pictures that move. There are none yet: such a picture stands as its layer shows it. */

import type { MediaInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import type { Look } from '../presentation/AnimatedElement';

export interface GifPlayer {
	/** Of the object that holds the picture. */
	infoId?: MediaInfo['id'];
	/** The size is that of the slide, in twips. */
	prepare(gifInfo: MediaInfo, docWidth: number, docHeight: number): void;
	load(): void;
	/** Over what the context's canvas has. */
	render(look?: Look): void;
	deleteResources(): void;
}

/** The renderer of the show hears while the picture moves. */
export function makeGifRenderer(
	_sId: string,
	_context: RenderContext,
	_slideRenderer: unknown,
): GifPlayer | undefined {
	return undefined;
}
