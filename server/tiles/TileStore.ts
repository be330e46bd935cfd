/**
 * The tiles of one document as it stands. Each is drawn when somebody first asks for it, and again only after
 * the document has changed under it. All views share them.
 */

import { compress, decompress, init } from '@bokuweb/zstd-wasm';
import { createCanvas } from '@napi-rs/canvas';
import type { TileFields } from '../../src/protocol/tiles';
import type { OpenDocument, PartArea } from '../OpenDocument';
import { LARGEST_TILE, multiplyByAlpha, readKeyframe, writeDelta, writeKeyframe } from './pixels';

await init();

/** A tile takes some 10 KB. */
const KEPT_TILES = 2000;
/** Higher levels take several times as long and save little. */
const COMPRESSION_LEVEL = 1;

/** The place of a tile and its size: `width` and `height` are pixels, the others twips. */
export type TilePlace = Pick<
	TileFields,
	'part' | 'mode' | 'width' | 'height' | 'tileposx' | 'tileposy' | 'tilewidth' | 'tileheight'
> & { onDark?: boolean; showsCodes?: boolean };

/** What a tile looked like at one time. */
export interface Tile {
	place: TilePlace;
	keyframe: Uint8Array;
}

const context = createCanvas(LARGEST_TILE, LARGEST_TILE).getContext('2d');

export class TileStore {
	private readonly tiles = new Map<string, Tile>();

	/** How many tiles have been drawn so far. */
	drawn = 0;

	constructor(readonly document: Pick<OpenDocument, 'paint' | 'areaOnTiles' | 'hasPart'>) {}

	tileAt(place: TilePlace): Tile {
		const key = placeKey(place);
		const tile = this.tiles.get(key) ?? { place, keyframe: this.draw(place) };
		this.tiles.set(key, tile);
		if (this.tiles.size > KEPT_TILES) this.tiles.delete(this.tiles.keys().next().value!);
		return tile;
	}

	clear(): void {
		this.tiles.clear();
	}

	/** The document looks different here. */
	invalidate(changed: PartArea): void {
		const { part, mode } = changed;
		/** By the scale of the tiles. */
		const areas = new Map<number, PartArea>();
		for (const [key, { place }] of this.tiles) {
			const { tileposx: x, tileposy: y, tilewidth, tileheight } = place;
			if (place.part !== part || (place.mode ?? 0) !== (mode ?? place.mode ?? 0)) continue;
			const scale = tilewidth / place.width;
			const area = areas.get(scale) ?? this.document.areaOnTiles(changed, scale);
			areas.set(scale, area);
			const { left, right, top, bottom } = area;
			if (x < right && x + tilewidth > left && y < bottom && y + tileheight > top) this.tiles.delete(key);
		}
	}

	private draw(place: TilePlace): Uint8Array {
		this.drawn++;
		const { part, mode = 0, tileposx, tileposy, width, height, tilewidth, onDark, showsCodes } = place;
		const pixelsPerTwip = width / tilewidth;
		const [x, y] = [tileposx, tileposy].map((twips) => Math.round(twips * pixelsPerTwip));
		context.resetTransform();
		context.clearRect(0, 0, width, height);
		const twipsPerPixel = tilewidth / width;
		this.document.paint(context, {
			part,
			mode,
			x,
			y,
			width,
			height,
			pixelsPerTwip,
			twipsPerPixel,
			showsCodes,
			onDark,
		});
		const { data } = context.getImageData(0, 0, width, height);
		multiplyByAlpha(data);
		const keyframe = writeKeyframe({ width, height, pixels: new Uint32Array(data.buffer) });
		return compress(keyframe, COMPRESSION_LEVEL);
	}
}

/** What makes one tile of another, or nothing when they look alike. */
export function deltaBetween(before: Tile, after: Tile): Uint8Array | undefined {
	const [from, to] = [before, after].map(({ keyframe, place: { width, height } }) =>
		readKeyframe(decompress(keyframe), width, height),
	);
	const delta = writeDelta(from, to);
	return delta && compress(delta, COMPRESSION_LEVEL);
}

export function placeKey(place: TilePlace): string {
	const { part, mode = 0, tileposx, tileposy, width, height, tilewidth, tileheight } = place;
	const { onDark, showsCodes } = place;
	return [part, mode, tileposx, tileposy, width, height, tilewidth, tileheight, onDark, showsCodes].join();
}
