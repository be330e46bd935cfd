/** Draws the slide of a show where there is no graphics card. Each frame is put together anew. */

import type { Picture } from '../context/RenderContext';
import { RenderContext2d } from '../context/RenderContext2d';
import { type ShowOwner, SlideRenderer } from './SlideRenderer';

export class SlideRenderer2d extends SlideRenderer {
	constructor(canvas: HTMLCanvasElement, presenter: ShowOwner) {
		super(canvas, new RenderContext2d(canvas), presenter);
	}

	protected override render(): void {
		const context = this._context.get2dGl();
		const image = this.getAnimatedSlideImage();
		if (!context || !image) return;
		context.clearRect(0, 0, this._canvas.width, this._canvas.height);
		this.tellOfFrame(image);
		context.drawImage(image, 0, 0);
		image.close();
	}

	override createTexture(image: Picture): Picture {
		return image;
	}

	override deleteResources(): void {
		super.deleteResources();
		this._context.clear();
	}
}
