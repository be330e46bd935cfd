/**
 * Turns the compressed bytes of tiles into bitmaps, and keeps what the next delta of each needs. There is one
 * in every worker, or one on the page when there are no workers.
 */

import { BrokenTileError, CanvasTileUtils } from './CanvasTileUtils';
import type { Decompress } from './zstandard';

/** What the tile manager asks for: a tile's content, or what has come since the last time. */
export interface TileToDecode {
	/** The key of the tile's coordinates. */
	key: string;
	/** Whole Zstandard frames: a keyframe and deltas, or only deltas. */
	rawDelta: Uint8Array<ArrayBuffer>;
	isKeyframe: boolean;
	/** The id of the tile's newest record in it. */
	newestId: number;
}

export interface DecodedTile {
	key: string;
	newestId: number;
	bitmap?: ImageBitmap;
	/** Why there is no bitmap. */
	error?: string;
}

type Image = Uint8ClampedArray<ArrayBuffer>;

export class TileDecoder {
	/**
	 * By tile: its compressed content, until the first delta comes for it; from then on its image. Most tiles
	 * never change while they are in sight, and an image takes ten times the room.
	 */
	private readonly _held = new Map<string, Uint8Array | Image>();
	/** Keyframes are decoded here: new memory for each would cost more than the decoding. */
	private readonly _scratch: Image;

	constructor(
		private readonly _decompress: Decompress,
		private readonly _tileSize: number,
	) {
		this._scratch = this._newImage();
	}

	/** Decodes the tiles in order. One that is broken leaves the others alone. */
	decode(tiles: TileToDecode[]): Promise<DecodedTile[]> {
		return Promise.all(
			tiles.map(async ({ key, rawDelta, isKeyframe, newestId }) => {
				try {
					const image = isKeyframe ? this._decodeKeyframe(key, rawDelta) : this._applyDelta(key, rawDelta);
					// It copies the image before it returns, so that the next tile may use the same memory.
					const bitmap = await createImageBitmap(new ImageData(image, this._tileSize, this._tileSize));
					return { key, newestId, bitmap };
				} catch (error) {
					this._held.delete(key);
					return { key, newestId, error: String(error) };
				}
			}),
		);
	}

	/** Forgets all tiles but these. */
	retain(keys: Iterable<string>): void {
		const kept = new Set(keys);
		for (const key of this._held.keys()) if (!kept.has(key)) this._held.delete(key);
	}

	private _decodeKeyframe(key: string, compressed: Uint8Array): Image {
		this._drawKeyframe(compressed, this._scratch);
		this._held.set(key, compressed);
		return this._scratch;
	}

	private _applyDelta(key: string, compressed: Uint8Array): Image {
		const held = this._held.get(key);
		if (!held) throw new BrokenTileError('Delta without an image to apply it to');
		let image = held as Image;
		if (!(held instanceof Uint8ClampedArray)) {
			image = this._newImage();
			this._drawKeyframe(held, image);
			this._held.set(key, image);
		}
		CanvasTileUtils.updateImageFromDeltas(image, this._decompress(compressed), 0, this._tileSize);
		return image;
	}

	private _drawKeyframe(compressed: Uint8Array, image: Image): void {
		const stream = this._decompress(compressed);
		const end = CanvasTileUtils.keyframeSize(stream, this._tileSize, this._tileSize);
		CanvasTileUtils.unrle(stream, this._tileSize, this._tileSize, image);
		CanvasTileUtils.updateImageFromDeltas(image, stream, end, this._tileSize);
	}

	private _newImage(): Image {
		return new Uint8ClampedArray(this._tileSize * this._tileSize * 4);
	}
}
