/**
 * Shows a picture that moves on a slide that is drawn from its objects: the frames are placed, cut and coloured as the picture is,
 * and lie below whatever covers it. What lies under it is kept, as frames may be clear in places.
 */

import type { GifFrame } from '../../../app/gifs/GifFrameSource';
import { RenderManager } from '../../../app/tiles/RenderManager';
import type { PageOptions } from '../../../app/vector/SlidraVectorManager';
import { optionsOfView } from '../../../app/vector/slides/optionsOfView';
import type { VectorPartData } from '../../../app/vector/VectorPartData';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import { canvases, keepState } from '../../../vector/canvases';
import type { Bitmap } from '../../../vector/VectorPrimitiveRenderer';
import { AnimatedGifSection, type ShownGif } from './AnimatedGifSection';

export interface DrawnGif extends ShownGif {
	id: number;
	/** By which objects name it. */
	checksum: number;
}

/** A piece of the slide, in core pixels. */
interface Piece {
	x: number;
	y: number;
	/** Core pixels per twip. */
	scale: number;
	/** What the slide has there below the picture; and all that it has there. */
	below: HTMLCanvasElement;
	whole: HTMLCanvasElement;
}

export class DrawnGifSection extends AnimatedGifSection<DrawnGif> {
	private piece?: Piece;
	private isOutdated = true;
	private drawnFrame?: GifFrame;
	/** The frame, as it is drawn in the place of the picture. */
	image?: HTMLCanvasElement & Bitmap;

	/** `images` has those of all that move now, by their checksums: pictures may lie over each other. */
	constructor(
		gif: DrawnGif,
		private readonly images: () => ReadonlyMap<number, Bitmap>,
	) {
		super(gif);
	}

	override setFrame(frame: GifFrame): void {
		super.setFrame(frame);
		this.image ??= imageFor(frame);
		const { width, height } = this.image;
		const context = this.image.getContext('2d')!;
		context.clearRect(0, 0, width, height);
		context.drawImage(frame, 0, 0);
	}

	override outdate(): void {
		this.isOutdated = true;
	}

	override touches({ gif, piece: other }: DrawnGifSection): boolean {
		const { piece } = this;
		if (!piece || !other || gif.part !== this.gif.part) return false;
		const meets = (one: Piece, another: Piece) =>
			one.x < another.x + another.whole.width && one.y < another.y + another.whole.height;
		return meets(piece, other) && meets(other, piece);
	}

	/** A zoom scales what there is, as it does with the slide itself. */
	protected override drawFrame(frame: GifFrame, pane: Pane, [left, top]: readonly [number, number]): void {
		const { part, mode, id } = this.gif;
		const data = RenderManager.requestPartById(part, mode);
		const at = data?.order.indexOf(id) ?? -1;
		if (!data || at < 0) return;
		if (this.isOutdated) {
			this.piece = this.cutOut(data, pane);
			this.drawnFrame = undefined;
			this.isOutdated = false;
			if (this.piece) this.draw(this.piece.below, data, { paintRange: { start: 0, end: at } });
		}
		const { piece } = this;
		if (!piece) return;
		if (frame !== this.drawnFrame) {
			this.drawnFrame = frame;
			piece.whole.getContext('2d')!.drawImage(piece.below, 0, 0);
			this.draw(piece.whole, data, { paintRange: { start: at, end: Number.POSITIVE_INFINITY } });
		}
		const zoom = app.twipsToPixels / piece.scale;
		const { x, y, whole } = piece;
		this.context.drawImage(
			whole,
			...([left + x * zoom, top + y * zoom] as const),
			...([whole.width * zoom, whole.height * zoom] as const),
		);
	}

	/** As much as is in sight. */
	private cutOut({ objects }: VectorPartData, { area, part }: Pane): Piece | undefined {
		const { x = 0, y = 0, width = 0, height = 0 } = objects.get(this.gif.id) ?? {};
		const scale = app.twipsToPixels;
		const [areaX, areaY, areaWidth, areaHeight] = area.toRectangle();
		const { pX, pY } = app.activeDocument.activeLayout.getPartSize(part);
		const left = Math.floor(Math.max(x * scale, areaX, 0));
		const top = Math.floor(Math.max(y * scale, areaY, 0));
		const right = Math.ceil(Math.min((x + width) * scale, areaX + areaWidth, pX));
		const bottom = Math.ceil(Math.min((y + height) * scale, areaY + areaHeight, pY));
		if (right <= left || bottom <= top) return undefined;
		const make = () => canvases.make(right - left, bottom - top);
		const [below, whole] = [make(), make()];
		const context = below.getContext('2d')!;
		context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
		context.fillRect(0, 0, below.width, below.height);
		return { x: left, y: top, scale, below, whole };
	}

	private draw(canvas: HTMLCanvasElement, data: VectorPartData, options: PageOptions): void {
		const { x, y, scale } = this.piece!;
		const context = canvas.getContext('2d')!;
		keepState(context, () => {
			context.translate(-x, -y);
			context.scale(scale, scale);
			const drawnInstead = this.images();
			RenderManager.renderInto(context, data, { ...optionsOfView(), ...options, drawnInstead });
		});
	}
}

/** What draws pictures of the document knows images only. */
function imageFor(frame: GifFrame): HTMLCanvasElement & Bitmap {
	const isCanvas = frame instanceof HTMLCanvasElement;
	const width = isCanvas ? frame.width : frame.displayWidth;
	const height = isCanvas ? frame.height : frame.displayHeight;
	const picture = { complete: true, naturalWidth: width, naturalHeight: height, src: '' };
	return Object.assign(canvases.make(width, height), picture);
}
