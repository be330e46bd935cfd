/** Draws layers on a plain canvas. Objects that an effect is at work on keep their colours there. */

import { app } from '../../core/app';
import type { SlideInfo } from '../../protocol/slides/show';
import { RenderContext2d } from '../context/RenderContext2d';
import type { LayerImageInfo, LayerRenderer, RenderProperties } from './LayerRenderer';

/**
 * Paints on a 2d context that is taken once in the constructor and dropped by `dispose`, after
 * which drawing calls do nothing. `fillColor` or `clearCanvas` covers the whole canvas first, and
 * each `drawBitmap` goes on top in the order of the calls. Bounds become a transform and alpha the
 * global alpha, both undone after each picture.
 */
const WHITE = '#FFFFFF';

export class LayerRenderer2d implements LayerRenderer {
	private readonly context2d: RenderContext2d;
	private offscreenContext?: OffscreenCanvasRenderingContext2D;
	private disposed = false;

	constructor(private readonly offscreenCanvas: OffscreenCanvas) {
		this.context2d = new RenderContext2d(offscreenCanvas);
		const context = this.context2d.get2dOffscreen();
		if (!context) throw new Error('2D Canvas context not available');
		this.offscreenContext = context;
	}

	isDisposed(): boolean {
		return this.disposed;
	}

	getRenderContext(): RenderContext2d {
		return this.context2d;
	}

	clearCanvas(): void {
		const { width, height } = this.offscreenCanvas;
		this.offscreenContext?.clearRect(0, 0, width, height);
		this.fill(WHITE);
	}

	/**
	 * True when no background picture is needed, which is also the answer after `dispose`. White
	 * goes first, so it remains where the colour can't be read.
	 */
	fillColor({ background }: Pick<SlideInfo, 'background'>): boolean {
		if (!this.offscreenContext) return true;
		this.fill(WHITE);
		if (!background) return true;
		if (!background.fillColor) return false;
		this.fill(`#${background.fillColor}`);
		app.console.log(`LayerDrawing.drawBackground: ${this.offscreenContext.fillStyle}`);
		return true;
	}

	/** What is no colour leaves the one before it. */
	private fill(color: string): void {
		const { offscreenContext: context, offscreenCanvas } = this;
		if (!context) return;
		context.fillStyle = color;
		context.fillRect(0, 0, offscreenCanvas.width, offscreenCanvas.height);
	}

	drawBitmap(picture: LayerImageInfo | ImageBitmap | undefined, properties?: RenderProperties): void {
		const { offscreenContext: context } = this;
		if (!context) return;
		if (!picture) {
			app.console.log('Canvas2DRenderer.drawBitmap: no image');
			return;
		}
		const image = picture instanceof ImageBitmap ? picture : picture.data;
		// Other picture data, such as a missing or undecoded one, throws before the context is
		// changed.
		const isSupported =
			picture instanceof ImageBitmap || picture.type === 'png' || image instanceof ImageBitmap;
		if (!image || !isSupported) throw new Error('No supported bitmap to draw found');
		const { bounds, alpha = 1 } = properties ?? {};
		context.save();
		context.globalAlpha = alpha;
		if (bounds) {
			const { width, height } = this.offscreenCanvas;
			// Three corners settle a parallelogram, so the bottom right one is skipped.
			const [bottomLeft, , { x, y }, topRight] = bounds.map(({ x, y }) => ({ x: x * width, y: y * height }));
			// Maps a square of 1 by 1 onto the corners. On 960 by 540, a box from (0.25, 0.5) to
			// (0.75, 1) gives (480, 0, 0, 270, 240, 270): 480 wide, 270 high, starting at (240,
			// 270).
			context.setTransform(topRight.x - x, topRight.y - y, bottomLeft.x - x, bottomLeft.y - y, x, y);
			context.drawImage(image, 0, 0, 1, 1);
		} else context.drawImage(image, 0, 0);
		context.restore();
	}

	dispose(): void {
		this.disposed = true;
		this.offscreenContext = undefined;
	}
}
