/**
 * How much of each tile stays in memory. Compressed content is small and kept long; bitmaps are large, kept
 * near the view, and made again from the compressed content without asking the server. What is farthest from
 * the view goes first, and tiles in view or in the margin around it stay.
 */

import { app } from '../../core/app';
import type { BitmapTileManager } from './BitmapTileManager';
import type { Tile } from './Tile';

const MIB = 1024 * 1024;

/** Above a high mark, content or tiles go until the low mark is reached. They cover what isn't in view. */
const usualLimits = { lowBytes: 100 * MIB, highBytes: 120 * MIB, lowCount: 1920, highCount: 2048 };
let cacheLimits = usualLimits;

/** For the debug panel: so little that tiles go and come all the time. */
export function setLimitedCacheSize(): void {
	cacheLimits = { lowBytes: MIB / 8, highBytes: MIB, lowCount: 50, highCount: 100 };
}

export function setDefaultCacheSize(): void {
	cacheLimits = usualLimits;
}

export const memory = {
	/** Gives the tile its new picture, and takes one from the farthest tile when there are too many. */
	setBitmapOnTile(this: BitmapTileManager, tile: Tile, bitmap: ImageBitmap): void {
		if (tile.image) {
			tile.image.close();
			tile.image = bitmap;
			return;
		}
		if (this.tileBitmapList.length > bitmapCap()) {
			const farthest = this.tileBitmapList[this.tileBitmapList.length - 1];
			if (farthest.distanceFromView > 0) this.reclaimTileBitmapMemory(farthest);
			else app.console.warn('There are more visible tiles than the allowed cached tile count.');
		}
		this.tileBitmapList.splice(firstNotNearer(this.tileBitmapList, tile.distanceFromView), 0, tile);
		tile.image = bitmap;
	},

	sortTileBitmapList(this: BitmapTileManager): void {
		this.tileBitmapList.sort((a, b) => a.distanceFromView - b.distanceFromView);
	},

	/** Gives the tile's picture up; its next decode starts from the keyframe. */
	releaseTileImage(this: BitmapTileManager, tile: Tile): void {
		tile.image?.close();
		tile.image = undefined;
		tile.decompressedId = 0;
		tile.lastPendingId = 0;
		this.markWorkerImageCachesStale();
	},

	reclaimTileBitmapMemory(this: BitmapTileManager, tile: Tile): void {
		if (tile.image || tile.lastPendingId) this.releaseTileImage(tile);
		const at = this.tileBitmapList.indexOf(tile);
		if (at >= 0) this.tileBitmapList.splice(at, 1);
	},

	removeTile(this: BitmapTileManager, key: string): void {
		const tile = this.tiles.get(key);
		if (!tile) return;
		this.reclaimTileBitmapMemory(tile);
		this.tiles.delete(key);
	},

	/** Drops compressed content, then whole tiles, where there are more than the limits allow. */
	garbageCollect(this: BitmapTileManager): void {
		let bytes = 0;
		let count = 0;
		for (const tile of this.tiles.values()) {
			if (tile.distanceFromView === 0) continue;
			bytes += tile.heldBytes;
			count++;
		}
		const tooLarge = bytes > cacheLimits.highBytes;
		const tooMany = count > cacheLimits.highCount;
		if (!tooLarge && !tooMany) return;

		const farthestFirst = this.sortTileKeysByDistance();
		if (tooLarge) {
			for (const key of farthestFirst) {
				if (bytes <= cacheLimits.lowBytes) break;
				const tile = this.tiles.get(key) as Tile;
				if (tile.distanceFromView === 0 || !tile.hasKeyframe()) continue;
				bytes -= tile.heldBytes;
				this.reclaimTileBitmapMemory(tile);
				tile.dropContent();
				tile.forceKeyframe();
			}
		}
		if (tooMany) {
			for (const key of farthestFirst.slice(0, this.tiles.size - cacheLimits.lowCount)) {
				if (this.tiles.get(key)?.distanceFromView !== 0) this.removeTile(key);
			}
		}
	},

	sortTileKeysByDistance(this: BitmapTileManager): string[] {
		return [...this.tiles]
			.sort(([, a], [, b]) => b.distanceFromView - a.distanceFromView)
			.map(([key]) => key);
	},

	/** The zoom has changed, or the page goes into the background. */
	pruneTiles(this: BitmapTileManager): void {
		this.updateAllTileDistances();
		this.garbageCollect();
	},

	/** The tile is about to be painted. */
	touchImage(this: BitmapTileManager, tile: Tile | undefined): void {
		if (tile && !tile.image) tile.missingContent++;
	},

	// --- Making pictures from what is held

	/**
	 * Has the content decoded that hasn't been yet. Drawing waits for a tile in view, also one handed out before;
	 * but a zoom goes on, and draws what there is.
	 */
	rehydrateTile(this: BitmapTileManager, tile: Tile): void {
		const hasNews = tile.needsRehydration();
		const isWanted = tile.distanceFromView === 0 && (hasNews || !tile.isReady());
		if (isWanted && !app.sectionContainer.isInZoomAnimation()) this.waitForTiles();
		if (!hasNews) return;
		// The decoder keeps what it was given before, and goes on from there.
		const decodedUpTo = tile.rawDeltas.findIndex(({ id }) => id === tile.lastPendingId);
		this.applyCompressedDelta(tile, tile.rawDeltas.slice(decodedUpTo + 1));
	},

	/** The tile is in the view or in the margin around it. */
	makeTileCurrent(this: BitmapTileManager, tile: Tile): void {
		tile.distanceFromView = 0;
		tile.allowFastRequest();
		this.rehydrateTile(tile);
	},

	/** Shows a visible tile as far as it is known; one that waits for the server shows what it was. */
	showHeldTileContent(this: BitmapTileManager, tile: Tile, needsFetch: boolean): void {
		if (needsFetch) this.rehydrateTile(tile);
		else this.makeTileCurrent(tile);
	},

	// --- Giving memory back

	/** Gives all pictures back. Those in view are made again when somebody asks for the next paint. */
	reclaimGraphicsMemory(this: BitmapTileManager): void {
		for (const tile of this.tiles.values()) this.reclaimTileBitmapMemory(tile);
		app.sectionContainer.deferDrawing(() => this.rehydrateCurrentTiles());
	},

	rehydrateCurrentTiles(this: BitmapTileManager): void {
		// Meant to run once: left in place it would take every later request for a paint.
		app.sectionContainer.deferDrawing();
		this.beginTransaction();
		for (const tile of this.tiles.values()) if (tile.distanceFromView === 0) this.rehydrateTile(tile);
		// A zoom too, as there is nothing to draw.
		if (this.pendingDeltas.length) this.waitForTiles();
		this.endTransaction();
		// The paint that was asked for comes after the decoding, or now when there is nothing to decode.
		if (!this.pausedForCoherency) app.sectionContainer.requestReDraw();
	},

	/** Another manager takes over: this one asks for nothing more and keeps nothing. */
	discardAllCache(this: BitmapTileManager): void {
		this.stopIdleTrim();
		this.stopTileRequestTimers();
		this.removeAllTiles();
		this.stopWaitingForTiles();
	},

	// --- The idle trim: a view at rest keeps only the pictures that it shows

	noteTileActivity(this: BitmapTileManager): void {
		this.lastTileActivity = Date.now();
		if (this.idleTrimTimer === undefined) this.startIdleTrim(this.idleTrimDelayMs);
	},

	startIdleTrim(this: BitmapTileManager, delay: number): void {
		this.idleTrimTimer = app.timerRegistry.setTimeout(
			'tileIdleTrim',
			() => {
				this.idleTrimTimer = undefined;
				const left = this.lastTileActivity + this.idleTrimDelayMs - Date.now();
				if (left > 0) this.startIdleTrim(left);
				else if (this.isDecoding()) this.startIdleTrim(this.idleTrimDelayMs);
				else this.trimOffscreenTiles();
			},
			delay,
		);
	},

	stopIdleTrim(this: BitmapTileManager): void {
		app.timerRegistry.clearTimeout(this.idleTrimTimer);
		this.idleTrimTimer = undefined;
	},

	trimOffscreenTiles(this: BitmapTileManager): void {
		for (const tile of this.tileBitmapList) if (tile.distanceFromView > 0) this.releaseTileImage(tile);
		this.tileBitmapList = this.tileBitmapList.filter((tile) => tile.image);
	},
};

/** How many tiles may have a bitmap; a bitmap takes 256 KiB. */
function bitmapCap(): number {
	return screen.width * (window.devicePixelRatio || 1) >= 1280 ? 500 : 250;
}

/** Where a tile at this distance goes in a list that is sorted by distance. */
function firstNotNearer(tiles: Tile[], distance: number): number {
	let low = 0;
	let high = tiles.length;
	while (low < high) {
		const middle = (low + high) >> 1;
		if (tiles[middle].distanceFromView < distance) low = middle + 1;
		else high = middle;
	}
	return low;
}
