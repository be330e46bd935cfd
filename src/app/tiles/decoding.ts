/**
 * Having tiles decoded. What is asked for inside a transaction is handed out together when the outermost one
 * ends: one message for each worker, however many tiles there are. Without workers the page decodes.
 */

import { app } from '../../core/app';
import { loadPart } from '../loadPart';
import type { BitmapTileManager } from './BitmapTileManager';
import type { RawDelta } from './RawDelta';
import type { Tile } from './Tile';
import { type DecodedTile, TileDecoder, type TileToDecode } from './TileDecoder';
import type { TileWorkerAnswer, TileWorkerRequest } from './tileWorker';

export interface PendingDecode extends TileToDecode {
	/** Which worker gets it: always the same for a tile, as it keeps the image that deltas build on. */
	place: number;
}

export const decoding = {
	beginTransaction(this: BitmapTileManager): void {
		this.inTransaction++;
	},

	endTransaction(this: BitmapTileManager): void {
		if (!this.inTransaction) {
			app.console.error('Mismatched endTransaction');
			return;
		}
		if (--this.inTransaction || !this.pendingDeltas.length) return;
		try {
			this.decompressPendingDeltas();
		} catch (error) {
			app.console.error('Failed to decompress pending deltas', error);
			app.socket.disableTaskWorkers();
		}
	},

	/** Queues records of the tile for decoding: a keyframe and what follows, or what has come since the last ones. */
	applyCompressedDelta(this: BitmapTileManager, tile: Tile, rawDeltas: RawDelta[]): void {
		if (!this.inTransaction) app.console.warn('applyCompressedDelta called outside of transaction');
		const { x, y } = tile.coords;
		tile.lastPendingId = rawDeltas[rawDeltas.length - 1].id;
		this.pendingDeltas.push({
			key: tile.coords.key(),
			rawDelta: join(rawDeltas),
			isKeyframe: rawDeltas[0].isKeyframe,
			newestId: tile.lastPendingId,
			place: Math.round((x + y) / this.tileSize),
		});
	},

	/** Hands the queue to the workers; the bytes move there. */
	decompressPendingDeltas(this: BitmapTileManager): void {
		const pending = this.pendingDeltas.splice(0);
		const workers = app.socket.getTaskWorkers();
		if (!workers.length) {
			this.nPendingWorkerTasks++;
			this.decodeOnPage(pending).then((deltas) => this.takeDecodedTiles(deltas));
			return;
		}
		for (const [index, worker] of workers.entries()) {
			const deltas = pending.filter(({ place }) => place % workers.length === index);
			if (!deltas.length) continue;
			const request: TileWorkerRequest = { message: 'endTransaction', deltas, tileSize: this.tileSize };
			worker.postMessage(
				request,
				deltas.map(({ rawDelta }) => rawDelta.buffer),
			);
			this.nPendingWorkerTasks++;
		}
	},

	/** The decoder is loaded when it is first needed. */
	async decodeOnPage(this: BitmapTileManager, pending: TileToDecode[]): Promise<DecodedTile[]> {
		this._decoder ??= loadPart(() => import('./zstandard'))
			.then(({ loadZstandard }) => loadZstandard())
			.then((decompress) => new TileDecoder(decompress, this.tileSize));
		try {
			return await (await this._decoder).decode(pending);
		} catch (error) {
			this._decoder = undefined;
			return pending.map(({ key, newestId }) => ({ key, newestId, error: String(error) }));
		}
	},

	onWorkerEndTransaction(this: BitmapTileManager, { data }: { data: TileWorkerAnswer }): void {
		this.takeDecodedTiles(data.deltas);
	},

	/** Sets the bitmaps on their tiles, and goes on drawing when nothing in view is missing any more. */
	takeDecodedTiles(this: BitmapTileManager, decoded: DecodedTile[]): void {
		this.nPendingWorkerTasks--;
		if (this.thumbnailStale && !this.visibleTilesReady()) this.thumbnailSawPendingTiles = true;
		for (const { key, newestId, bitmap, error } of decoded) {
			const tile = this.tiles.get(key);
			// Removed, or its picture was given back since.
			if (!tile?.lastPendingId) {
				bitmap?.close();
				continue;
			}
			tile.decompressedId = newestId;
			if (bitmap) {
				this.setBitmapOnTile(tile, bitmap);
				if (!tile.needsFetch()) tile.failedAnswers = 0;
			} else if (tile.rawDeltas[0]?.id <= newestId) {
				// Otherwise a new picture has come meanwhile.
				this.replaceBrokenTile(tile, error);
			}
		}
		this.resumeWhenReady();
		this.tellWhenLoaded();
		if (this.fetchAgainQueue.length) this.sendTileCombineRequest(this.fetchAgainQueue.splice(0));
		this.garbageCollect();
		this.noteTileActivity();
	},

	/** Its last picture stays on the screen until a new one comes. */
	replaceBrokenTile(this: BitmapTileManager, tile: Tile, error?: string): void {
		app.console.error(`The tile ${tile.coords} can't be decoded: ${error}`);
		tile.dropContent();
		tile.lastPendingId = 0;
		tile.decompressedId = 0;
		tile.forceKeyframe();
		this.fetchAgain(tile);
	},

	/** Whether no tile in view waits for its decoding. */
	visibleTilesReady(this: BitmapTileManager): boolean {
		for (const tile of this.tiles.values()) {
			if (tile.distanceFromView === 0 && !tile.isReady()) return false;
		}
		return true;
	},

	resumeWhenReady(this: BitmapTileManager): void {
		if (!this.visibleTilesReady()) return;
		if (this.pausedForCoherency) this.stopWaitingForTiles();
		else app.sectionContainer.requestReDraw();
	},

	waitForTiles(this: BitmapTileManager): void {
		if (this.pausedForCoherency) return;
		this.pausedForCoherency = true;
		app.sectionContainer.pauseDrawing();
	},

	/** Draws what there is. */
	stopWaitingForTiles(this: BitmapTileManager): void {
		if (!this.pausedForCoherency) return;
		this.pausedForCoherency = false;
		// Paints at once.
		app.sectionContainer.resumeDrawing();
	},

	/** Tells once that the view is complete, whenever it had empty places. */
	tellWhenLoaded(this: BitmapTileManager): void {
		if (!this._hadEmptyTiles && !this.thumbnailSawPendingTiles) return;
		if (this.emptyTilesCount || !this.visibleTilesReady()) return;
		if (this._hadEmptyTiles) {
			this._hadEmptyTiles = false;
			app.map.fire('statusindicator', { statusType: 'alltilesloaded' });
		}
		if (this.thumbnailSawPendingTiles) {
			this.thumbnailStale = false;
			this.thumbnailSawPendingTiles = false;
			app.sectionContainer.redrawNow();
			app.map.requestTabThumbnail?.();
		}
	},

	/** The document will look different: its small picture in the desktop app is taken again when that is to be seen. */
	markThumbnailStale(this: BitmapTileManager): void {
		this.thumbnailStale = true;
		this.thumbnailSawPendingTiles = false;
	},

	isDecoding(this: BitmapTileManager): boolean {
		return this.nPendingWorkerTasks > 0;
	},

	/** A tile's picture was given back: the workers can forget it too. One message for all of one task. */
	markWorkerImageCachesStale(this: BitmapTileManager): void {
		if (this.workerImageCachesTrimQueued) return;
		this.workerImageCachesTrimQueued = true;
		queueMicrotask(() => {
			this.workerImageCachesTrimQueued = false;
			this.trimWorkerImageCaches();
		});
	},

	trimWorkerImageCaches(this: BitmapTileManager): void {
		const cachedTiles: string[] = [];
		for (const [key, tile] of this.tiles) if (tile.lastPendingId) cachedTiles.push(key);
		this._decoder?.then((decoder) => decoder.retain(cachedTiles));
		const request: TileWorkerRequest = { message: 'trimImageCache', cachedTiles };
		for (const worker of app.socket.getTaskWorkers()) worker.postMessage(request);
	},

	/** The workers are gone: everything is asked for anew and decoded on the page. */
	onWorkerError(this: BitmapTileManager): void {
		this.pendingDeltas = [];
		this.nPendingWorkerTasks = 0;
		this.redraw();
		this.resumeWhenReady();
	},
};

/** One piece of memory of its own, which can be given away while the tile keeps its records. */
function join(rawDeltas: RawDelta[]): Uint8Array<ArrayBuffer> {
	const joined = new Uint8Array(rawDeltas.reduce((sum, { length }) => sum + length, 0));
	let offset = 0;
	for (const { delta, length } of rawDeltas) {
		joined.set(delta, offset);
		offset += length;
	}
	return joined;
}
