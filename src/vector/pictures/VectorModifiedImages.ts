/** Pictures with changed colours, for canvases without filters. Copies are kept while there is room for them. */

import type { ColorModifier } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import type { Bitmap } from '../VectorPrimitiveRenderer';
import { applyToPixels } from './VectorColorModifiers';

const BUDGET = 64 * 1024 * 1024;

interface Copy {
	canvas: HTMLCanvasElement;
	bytes: number;
}

export class VectorModifiedImages {
	/** A copy is larger than needed, so that a small zoom in still finds it large enough. */
	static readonly _HEADROOM = 1.25;
	/** Pixels of a side. Other pictures than SVG have no more than their own. */
	static readonly _MAX_SVG_SIZE = 4096;

	private readonly ids = new WeakMap<object, number>();
	private nextId = 0;
	/** What was drawn last is last. */
	private readonly copies = new Map<string, Copy>();
	private bytes = 0;

	constructor(private readonly budget = BUDGET) {}

	/** At least that large, where the picture has so much to show; the picture itself where there can be no copy. */
	get(
		image: Bitmap,
		modifiers: readonly ColorModifier[],
		width: number,
		height: number,
	): Bitmap | HTMLCanvasElement {
		const { naturalWidth, naturalHeight } = image;
		if (!(naturalWidth > 0 && naturalHeight > 0)) return image;
		const largest = VectorModifiedImages._MAX_SVG_SIZE;
		const limits = isSvg(image) ? [largest, largest] : [naturalWidth, naturalHeight];
		const needed = [width, height].map((size, axis) => Math.min(Math.max(Math.ceil(size), 1), limits[axis]));

		const key = `${this.idOf(image)} ${JSON.stringify(modifiers)}`;
		const known = this.copies.get(key);
		if (known) {
			if (known.canvas.width >= needed[0] && known.canvas.height >= needed[1]) {
				this.copies.delete(key);
				this.copies.set(key, known);
				return known.canvas;
			}
			this.free(key, known);
		}

		const [across, down] = needed.map((size, axis) =>
			Math.min(Math.ceil(size * VectorModifiedImages._HEADROOM), limits[axis]),
		);
		const canvas = canvases.make(across, down);
		const context = canvas.getContext('2d');
		if (!context) return image;
		context.drawImage(image, 0, 0, across, down);
		const pixels = context.getImageData(0, 0, across, down);
		applyToPixels(pixels.data, modifiers);
		context.putImageData(pixels, 0, 0);

		const copy = { canvas, bytes: across * down * 4 };
		this.copies.set(key, copy);
		this.bytes += copy.bytes;
		for (const [oldKey, old] of this.copies) {
			if (this.bytes <= this.budget || old === copy) break;
			this.free(oldKey, old);
		}
		return canvas;
	}

	release(): void {
		for (const [key, copy] of this.copies) this.free(key, copy);
	}

	private idOf(image: object): number {
		const id = this.ids.get(image) ?? this.nextId++;
		this.ids.set(image, id);
		return id;
	}

	private free(key: string, { canvas, bytes }: Copy): void {
		this.copies.delete(key);
		this.bytes -= bytes;
		// Gives the memory back at once, not when the collector comes by.
		canvas.width = 0;
		canvas.height = 0;
	}
}

/** Sharp at any size. The server's pictures have their bytes in place of an address: only markup begins with a "<". */
function isSvg(image: Bitmap): boolean {
	const src = image.src as string | Uint8Array;
	return typeof src === 'string' ? src.startsWith('data:image/svg+xml') : src[0] === 0x3c;
}
