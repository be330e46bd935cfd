/**
 * Draws a document from tiles: square pictures that the server renders. The manager knows which ones the
 * view needs, asks for them, keeps them compressed, has those near the view decoded by workers, and gives
 * memory back.
 *
 * This file holds its fields and the store of tiles. A tile's way runs through the files beside it:
 * `requests` → `messages` → `decoding`, with `memory` watching and `preFetching` asking ahead.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { decoding, type PendingDecode } from './decoding';
import { memory } from './memory';
import { messages } from './messages';
import { movedParts } from './movedParts';
import type { PaneBorder } from './PaneBorder';
import { preFetching } from './preFetching';
import type { Renderer, RenderKind } from './Renderer';
import { RenderManagerBase } from './RenderManagerBase';
import { requests } from './requests';
import { Tile } from './Tile';
import type { TileCoordData } from './TileCoordData';
import type { TileDecoder } from './TileDecoder';

const topics = joinTopics(requests, messages, movedParts, decoding, memory, preFetching);
type Topics = typeof topics;

export interface BitmapTileManager extends Topics {}

export class BitmapTileManager extends RenderManagerBase implements Renderer {
	static {
		addTopics(BitmapTileManager, topics);
	}

	/** By the key of their coordinates, in the order in which they were made. */
	readonly tiles = new Map<string, Tile>();
	readonly tileSize = window.tileSize;

	// --- Requests
	/** Tiles asked for beyond each edge of the view … */
	visibleTileExpansion = 1;
	/** … and how many times as many more on the side that the view moves towards. */
	directionalTileExpansion = 2;
	/** While this timer runs, the view is asked for without its margin. */
	shrinkCurrentId?: number;
	_skippedTileRetry?: number;
	/** The next try of an `update` that found the view without a size. */
	_updateRetry?: number;
	/** The timer, or the frame, in which visible tiles that are out of date are asked for. */
	_staleTilesRequest?: number;

	/** Tiles in view were asked for that had nothing to show; nobody has been told yet that all have come. */
	_hadEmptyTiles = false;

	// --- Pre-fetching
	/** The least time in ms between two requests ahead of a moving view. */
	adjacentPreFetchIntervalMs = 50;
	_adjacentTilePreFetcher?: number;
	_partTilePreFetcher?: number;
	/** Until the view has rested, and then between the rounds. */
	_preFetchIdle?: number;
	_tilesPreFetcher?: number;
	/** The rings that the next round goes on with, and what they were made for. */
	_borders?: PaneBorder[];
	_preFetchedView = '';

	// --- Messages
	/** What the server hasn't been told yet: the counts of the tile messages taken. */
	queuedProcessed: number[] = [];
	/** Tiles to ask for again, as their last answer left them out of date. */
	fetchAgainQueue: TileCoordData[] = [];

	// --- Decoding
	/** How many transactions are open, one in the other. */
	inTransaction = 0;
	pendingDeltas: PendingDecode[] = [];
	/** Batches handed out that haven't come back. */
	nPendingWorkerTasks = 0;
	workerImageCachesTrimQueued = false;
	/** Decodes on the page, where there are no workers. */
	_decoder?: Promise<TileDecoder>;
	/** Drawing waits until all tiles in view are decoded, so that none shows an older state than its neighbour. */
	pausedForCoherency = false;
	/** The desktop app's picture of the document is older than its theme … */
	thumbnailStale = false;
	/** … and the tiles of the theme are coming. */
	thumbnailSawPendingTiles = false;

	// --- Memory
	/** The tiles that have a bitmap, nearest to the view first. */
	tileBitmapList: Tile[] = [];
	idleTrimDelayMs = 30000;
	idleTrimTimer?: number;
	lastTileActivity = 0;

	kind(): RenderKind {
		return 'tiles';
	}

	initialize(): void {
		app.socket.setTaskHandler('endTransaction', (event) => this.onWorkerEndTransaction(event));
		app.socket.addTaskErrorHandler(() => this.onWorkerError());
	}

	get(coords: TileCoordData): Tile | undefined {
		return this.tiles.get(coords.key());
	}

	tileCount(): number {
		return this.tiles.size;
	}

	/** The tile held at the coordinates, or a new one. */
	createTile(coords: TileCoordData): Tile {
		const key = coords.key();
		let tile = this.tiles.get(key);
		if (!tile) {
			tile = new Tile(coords);
			this.tiles.set(key, tile);
		}
		return tile;
	}

	/**
	 * How many tiles in the view, or in the margin that was asked for with it, have nothing to show while their first
	 * answer is on its way.
	 */
	get emptyTilesCount(): number {
		let count = 0;
		for (const tile of this.tiles.values()) if (tile.distanceFromView === 0 && tile.isAwaited()) count++;
		return count;
	}

	tileNeedsFetch(key: string): boolean {
		return this.tiles.get(key)?.needsFetch() ?? true;
	}

	/** Whether the tile lies in the document. Nothing does while no part is shown. */
	isValidTile({ x, y, part }: TileCoordData): boolean {
		const size = app.activeDocument.activeLayout.getPartSize(part);
		const isWithin = x * app.pixelsToTwips < size.x && y * app.pixelsToTwips < size.y;
		return part !== '' && x >= 0 && y >= 0 && isWithin;
	}
}
