/** A slide split at the videos behind it, on the graphics card: still pictures, and between them what the videos show now. */

import type { RenderContextGl } from '../context/RenderContextGl';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import type { SlideQuadsGl } from '../renderer/SlideQuadsGl';
import type { SlidePart } from './videos';

export class SlidePartsGl {
	private readonly parts: ({ texture: WebGLTexture | null } | { video: VideoPlayer })[];

	constructor(
		private readonly context: RenderContextGl,
		readonly slideHash: string,
		/** The version of the slide's pictures. */
		readonly version: number,
		parts: readonly SlidePart[],
	) {
		this.parts = parts.map((part) => {
			if ('video' in part) return part;
			const texture = context.loadTexture(part.image);
			part.image.close();
			return { texture };
		});
	}

	/** Into the frame that has begun. */
	draw(quads: SlideQuadsGl): void {
		for (const part of this.parts) {
			if ('video' in part) drawVideo(quads, part.video);
			else if (part.texture) quads.drawQuad(part.texture, [0, 0, quads.frameWidth, quads.frameHeight]);
		}
	}

	dispose(): void {
		for (const part of this.parts) {
			if ('texture' in part && part.texture) this.context.deleteTexture(part.texture);
		}
	}
}

/** As long as it has no picture, that of its layer shows. */
function drawVideo(quads: SlideQuadsGl, video: VideoPlayer): void {
	const frame = video.currentFrame();
	const texture = frame && quads.frameTexture(video.getId(), frame.source);
	if (texture) quads.drawQuad(texture, quads.frameRectangle(frame));
}
