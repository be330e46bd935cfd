/**
 * The tiles of one document as it stands. Each is drawn when somebody asks for it, and again only after the
 * document has changed under it. All views share them.
 */

import { compress, decompress, init } from '@bokuweb/zstd-wasm';
import { createCanvas } from '@napi-rs/canvas';
import type { Area } from '../layout/changedArea';
import type { PageLayout } from '../layout/PageLayout';
import { paintPages } from '../layout/paint';
import { LARGEST_TILE, type Picture, readKeyframe, writeDelta, writeKeyframe } from './pixels';

await init();

/** A tile takes some 10 KB. */
const KEPT_TILES = 2000;
/** Higher levels take several times as long and save little. */
const COMPRESSION_LEVEL = 1;

/** The place of a tile in twips, and its size in pixels and in twips. */
export interface TilePlace {
	x: number;
	y: number;
	width: number;
	height: number;
	tileWidth: number;
	tileHeight: number;
}

/** What a tile looked like at one time. Views keep the one they were sent, to get the next as a delta. */
export class Rendition {
	/** The latest change that led here, as most views ask for just that one. */
	private change?: { from: WeakRef<Rendition>; delta: Uint8Array };

	private constructor(
		private readonly width: number,
		private readonly height: number,
		readonly keyframe: Uint8Array,
	) {}

	/** The rendition of a picture, which is the one before when nothing has changed. */
	static of(picture: Picture, before?: Rendition): Rendition {
		const delta = before && writeDelta(before.read(), picture);
		if (before && !delta) return before;
		const keyframe = compress(Buffer.from(writeKeyframe(picture)), COMPRESSION_LEVEL);
		const rendition = new Rendition(picture.width, picture.height, keyframe);
		if (before && delta) {
			rendition.change = {
				from: new WeakRef(before),
				delta: compress(Buffer.from(delta), COMPRESSION_LEVEL),
			};
		}
		return rendition;
	}

	deltaFrom(held: Rendition): Uint8Array | undefined {
		if (this.change?.from.deref() === held) return this.change.delta;
		const delta = writeDelta(held.read(), this.read());
		return delta && compress(Buffer.from(delta), COMPRESSION_LEVEL);
	}

	private read(): Picture {
		return readKeyframe(decompress(Buffer.from(this.keyframe)), this.width, this.height);
	}
}

interface KeptTile {
	place: TilePlace;
	rendition: Rendition;
	outOfDate: boolean;
}

const canvas = createCanvas(LARGEST_TILE, LARGEST_TILE);
const context = canvas.getContext('2d');

export class TileStore {
	/** By place; the one that was asked for last is last. */
	private readonly tiles = new Map<string, KeptTile>();

	constructor(private readonly layout: PageLayout) {}

	/** The tile as the document is now. */
	tileAt(place: TilePlace): Rendition {
		const key = placeKey(place);
		const kept = this.tiles.get(key);
		const rendition =
			kept && !kept.outOfDate ? kept.rendition : Rendition.of(this.draw(place), kept?.rendition);
		this.tiles.delete(key);
		this.tiles.set(key, { place, rendition, outOfDate: false });
		if (this.tiles.size > KEPT_TILES) this.tiles.delete(this.tiles.keys().next().value!);
		return rendition;
	}

	/** The document looks different here. */
	invalidate({ left, right, top, bottom }: Area): void {
		for (const tile of this.tiles.values()) {
			const { x, y, tileWidth, tileHeight } = tile.place;
			if (x < right && x + tileWidth > left && y < bottom && y + tileHeight > top) tile.outOfDate = true;
		}
	}

	private draw({ x, y, width, height, tileWidth }: TilePlace): Picture {
		const pixelsPerTwip = width / tileWidth;
		context.resetTransform();
		context.clearRect(0, 0, width, height);
		const [left, top] = [Math.round(x * pixelsPerTwip), Math.round(y * pixelsPerTwip)];
		paintPages(context, this.layout, { x: left, y: top, width, height, pixelsPerTwip });
		const { data } = context.getImageData(0, 0, width, height);
		return { width, height, pixels: new Uint32Array(data.buffer) };
	}
}

export function placeKey({ x, y, width, height, tileWidth, tileHeight }: TilePlace): string {
	return [x, y, width, height, tileWidth, tileHeight].join();
}
