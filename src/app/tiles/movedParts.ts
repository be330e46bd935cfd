/** Tiles go by the index of their sheet. When sheets change places, their pictures go along until new ones come. */

import type { BitmapTileManager } from './BitmapTileManager';
import { TileCoordData } from './TileCoordData';

export const movedParts = {
	/** For each part that has left its place: where it is now, if it still is anywhere. */
	moveParts(this: BitmapTileManager, places: ReadonlyMap<string, string | undefined>): void {
		const moved = [...this.tiles].filter(([, { coords }]) => places.has(coords.part));
		const pictures = moved.flatMap(([key, tile]) => {
			const { coords, image } = tile;
			const part = places.get(coords.part);
			if (part !== undefined) tile.image = undefined;
			this.removeTile(key);
			if (!image || part === undefined) return [];
			return { image, coords: new TileCoordData(coords.x, coords.y, coords.z, part, coords.mode) };
		});
		for (const { image, coords } of pictures) this.setBitmapOnTile(this.createTile(coords), image);
	},
};
