/**
 * Which tiles the view needs, and asking the server for them. Requests are few: one message for a block of
 * neighbouring tiles, no tile twice while its answer is on its way.
 */

import { app } from '../../core/app';
import type { Bounds } from '../../geometry/Bounds';
import { tileCombine } from '../../protocol/tiles';
import type { BitmapTileManager } from './BitmapTileManager';
import { Tile } from './Tile';
import { TileCoordData } from './TileCoordData';
import { distanceFromView, pxBoundsToTileRange, pxBoundsToTileRanges, tileZoom } from './tileGrid';

/** How soon `update` looks again at a view that has no size yet. */
const NO_SIZE_RETRY_MS = 200;
/** For how long a view that waits for its tiles does without the margin. */
const SHRINK_MS = 100;

export const requests = {
	/** Brings the tiles of the view up to date, at the whole zoom level given or the current one. */
	update(this: BitmapTileManager, zoom?: number): void {
		const layer = app.map?._docLayer;
		if (!layer?._documentInfo || !layer._canonicalIdInitialized) return;
		this.noteTileActivity();
		if (layer.isTavlo() && !layer._gotFirstCellCursor) return;

		const layout = app.activeDocument.activeLayout;
		const frame = layout.frameSize;
		if (!frame.x || !frame.y) {
			this._updateRetry ??= app.timerRegistry.setTimeout(
				'tileUpdateRetry',
				() => {
					this._updateRetry = undefined;
					this.update();
				},
				NO_SIZE_RETRY_MS,
			);
			return;
		}

		if (this.pausedForCoherency) {
			app.timerRegistry.clearTimeout(this.shrinkCurrentId);
			this.shrinkCurrentId = app.timerRegistry.setTimeout(
				'tileMarginShrink',
				() => {
					this.shrinkCurrentId = undefined;
				},
				SHRINK_MS,
			);
		}

		if (app.file.fileBasedView) {
			this.updateFileBasedView();
			return;
		}

		const viewport = layout.getViewportCorePixelBounds();
		const missing = this.getMissingTiles(viewport, zoom || tileZoom(), true);
		// The server has to know the view before it draws for it.
		layer._sendClientZoom();
		layout.sendClientVisibleArea();
		if (missing.length) this.addTiles(missing, true);
		this.initPreFetchAdjacentTiles();
	},

	/**
	 * The tiles of an area, in core pixels, that must be fetched; what is held of the others is decoded. With
	 * `isCurrent` the area is the view: its margin is added, and what is held of it becomes current.
	 */
	getMissingTiles(
		this: BitmapTileManager,
		pixelBounds: Bounds,
		zoom: number,
		isCurrent = false,
	): TileCoordData[] {
		const { activeLayout, activeModes } = app.activeDocument;
		if (isCurrent) this.updateAllTileDistances(zoom);
		if (activeLayout.hasSeveralPanes()) {
			return this.checkRequestTiles(activeLayout.getCurrentCoordList(), false);
		}
		let ranges = pxBoundsToTileRanges(pixelBounds);
		if (isCurrent && this.shrinkCurrentId === undefined) {
			ranges = ranges.map((range) => this.expandTileRange(range));
		}
		const part = app.map._docLayer.getSelectedPart();
		const missing: TileCoordData[] = [];

		this.beginTransaction();
		for (const coords of ranges.flatMap((range) => this.getTilesOfRange(range, zoom, part, activeModes[0]))) {
			const tile = this.get(coords);
			if (!tile || tile.needsFetch()) {
				missing.push(coords);
				// Its picture may have been given back meanwhile, and the server may have nothing new to send.
				if (isCurrent && tile?.distanceFromView === 0 && !tile.image) this.rehydrateTile(tile);
			} else if (isCurrent) {
				this.makeTileCurrent(tile);
			} else {
				// Decoded when it comes into view, it would hold up the picture.
				this.rehydrateTile(tile);
			}
		}
		this.endTransaction();
		return missing;
	},

	/** The tiles of some columns and rows that lie in the document, row by row. */
	getTilesOfRange(
		this: BitmapTileManager,
		{ min, max }: Bounds,
		zoom: number,
		part: string,
		mode: number,
	): TileCoordData[] {
		const tiles: TileCoordData[] = [];
		for (let row = min.y; row <= max.y; row++) {
			for (let column = min.x; column <= max.x; column++) {
				const coords = new TileCoordData(column * this.tileSize, row * this.tileSize, zoom, part, mode);
				if (this.isValidTile(coords)) tiles.push(coords);
			}
		}
		return tiles;
	},

	/** Asks for the tiles of all parts in sight; once these are there, for those that a scroll may show. */
	updateFileBasedView(this: BitmapTileManager): void {
		const { activeLayout } = app.activeDocument;
		activeLayout.sendClientVisibleArea();
		app.map._docLayer._sendClientZoom();
		activeLayout.refreshCurrentCoordList();
		this.requestVisibleTiles(activeLayout.getCurrentCoordList());
		if (this.emptyTilesCount) return;
		const nearby = activeLayout
			.getPanesNearby()
			.flatMap(({ area, part, mode }) =>
				this.getTilesOfRange(pxBoundsToTileRange(area), tileZoom(), part, mode),
			)
			.filter((coords) => this.tileNeedsFetch(coords.key()));
		this.createTiles(nearby);
		this.sendTileCombineRequest(nearby);
	},

	/** A range of columns and rows with the view's margin around it, wider where the view moves to. */
	expandTileRange(this: BitmapTileManager, range: Bounds): Bounds {
		const [dx, dy] = app.activeDocument.activeLayout.getLastPanDirection();
		const near = this.visibleTileExpansion;
		const far = near + near * this.directionalTileExpansion;
		const expanded = range.clone();
		expanded.min.x -= dx < 0 ? far : near;
		expanded.min.y -= dy < 0 ? far : near;
		expanded.max.x += dx > 0 ? far : near;
		expanded.max.y += dy > 0 ? far : near;
		return expanded;
	},

	/** Makes records for the tiles and asks for those that need it, a block of neighbours at a time. */
	addTiles(this: BitmapTileManager, coordsQueue: TileCoordData[], isCurrent = false): void {
		const part = app.map._docLayer.getSelectedPart();
		/** Two panes may show some of one tile. */
		const queue = new Map<string, TileCoordData>();
		for (const coords of coordsQueue) {
			const key = coords.key();
			if (coords.part === part && this.tileNeedsFetch(key)) queue.set(key, coords);
		}
		for (const mode of app.activeDocument.activeModes) {
			const tiles = [...queue.values()].filter((coords) => coords.mode === mode);
			this.createTiles(tiles, isCurrent);
			tiles.sort((a, b) => a.y - b.y || a.x - b.x);
			while (tiles.length) this.sendTileCombineRequest(takeGroup(tiles, this.tileSize));
		}
	},

	createTiles(this: BitmapTileManager, coordsList: TileCoordData[], isCurrent = false): void {
		const distance = distanceFromView(tileZoom());
		for (const coords of coordsList) {
			if (!this.get(coords)) this.createTile(coords).distanceFromView = isCurrent ? 0 : distance(coords);
		}
	},

	/** Asks for the tiles, except those whose answer is still on its way. */
	sendTileCombineRequest(this: BitmapTileManager, coordsList: TileCoordData[]): void {
		const now = Date.now();
		const zoom = tileZoom();
		const asked = new Set<string>();
		const buckets = new Map<string, TileCoordData[]>();
		let skipped = false;
		for (const coords of coordsList) {
			const key = coords.key();
			// A request names its tiles by their size at the current zoom; others it would take for their neighbours.
			if (coords.z !== zoom || asked.has(key)) continue;
			const tile = this.tiles.get(key);
			if (tile?.requestingTooFast(now)) {
				skipped = true;
				continue;
			}
			tile?.updateLastRequest(now);
			this._hadEmptyTiles ||= tile?.distanceFromView === 0 && tile.isAwaited();
			asked.add(key);
			const name = `${coords.part}:${coords.mode}`;
			const bucket = buckets.get(name);
			if (bucket) bucket.push(coords);
			else buckets.set(name, [coords]);
		}
		for (const bucket of buckets.values()) this.sendTileCombineMessage(bucket);
		if (skipped) this.scheduleSkippedTileRetry();
	},

	/** One message for tiles of one part and mode. */
	sendTileCombineMessage(this: BitmapTileManager, coordsList: TileCoordData[]): void {
		const { x: width, y: height } = app.tile.size;
		app.socket.sendMessage(
			tileCombine.write({
				nviewid: 0,
				part: coordsList[0].part,
				mode: coordsList[0].mode || undefined,
				width: this.tileSize,
				height: this.tileSize,
				tileposx: coordsList.map(({ x }) => (x / this.tileSize) * width),
				tileposy: coordsList.map(({ y }) => (y / this.tileSize) * height),
				oldwid: coordsList.map((coords) => this.get(coords)?.wireId ?? 0),
				tilewidth: width,
				tileheight: height,
			}),
		);
	},

	/** Shows what is held of the listed tiles, and asks for those that are missing or out of date. Returns these. */
	checkRequestTiles(
		this: BitmapTileManager,
		currentCoordList: TileCoordData[],
		sendTileCombine = true,
	): TileCoordData[] {
		const missing: TileCoordData[] = [];
		this.beginTransaction();
		for (const coords of currentCoordList) {
			const tile = this.createTile(coords);
			const needsFetch = tile.needsFetch();
			if (needsFetch) missing.push(coords);
			this.showHeldTileContent(tile, needsFetch);
		}
		this.endTransaction();
		if (sendTileCombine) this.sendTileCombineRequest(missing);
		return missing;
	},

	/** The view has moved to these tiles. */
	requestVisibleTiles(this: BitmapTileManager, currentCoordList: TileCoordData[]): void {
		// First, so that drawing doesn't wait for tiles that have just left the view.
		this.updateAllTileDistances();
		this.checkRequestTiles(currentCoordList);
	},

	/** How many tiles of the view are still to come. */
	predictTilesToSlurp(this: BitmapTileManager): number {
		const layout = app.activeDocument?.activeLayout;
		if (!app.map?._docLayer || !layout?.frameSize.x || !layout.frameSize.y) return 0;
		return this.getMissingTiles(layout.getViewportCorePixelBounds(), tileZoom()).length;
	},

	/** The view is moving fast over these tiles: shows what is held of them, and asks for nothing. */
	showVisibleTiles(this: BitmapTileManager, currentCoordList: TileCoordData[]): void {
		this.updateAllTileDistances();
		this.beginTransaction();
		for (const coords of currentCoordList) {
			const tile = this.get(coords);
			if (tile) this.showHeldTileContent(tile, tile.needsFetch());
		}
		this.endTransaction();
	},

	/**
	 * Asks for the visible tiles that are out of date, once for all notices that have come together. Somebody who
	 * types waits for them, so they don't wait for the next frame.
	 */
	requestStaleTiles(this: BitmapTileManager): void {
		if (this._staleTilesRequest !== undefined) return;
		const ask = () => {
			this._staleTilesRequest = undefined;
			this.checkRequestTiles(app.activeDocument.activeLayout.getCurrentCoordList());
		};
		// A page in the background has no frames: it asks when it is seen again.
		this._staleTilesRequest = document.hidden
			? app.timerRegistry.requestAnimationFrame('staleTiles', ask)
			: app.timerRegistry.setTimeout('staleTiles', ask);
	},

	/** Asks again for tiles whose answer never came, even when the view no longer moves. */
	scheduleSkippedTileRetry(this: BitmapTileManager): void {
		this._skippedTileRetry ??= app.timerRegistry.setTimeout(
			'skippedTileRetry',
			() => {
				this._skippedTileRetry = undefined;
				this.requestStaleTiles();
			},
			Tile.requestWaitMs + 100,
		);
	},

	clearSkippedTileRetry(this: BitmapTileManager): void {
		app.timerRegistry.clearTimeout(this._skippedTileRetry);
		this._skippedTileRetry = undefined;
	},

	updateTileDistance(this: BitmapTileManager, tile: Tile, zoom: number): void {
		tile.distanceFromView = distanceFromView(zoom)(tile.coords);
	},

	/** Runs on every move of the view, for all tiles held. */
	updateAllTileDistances(this: BitmapTileManager, zoom = tileZoom()): void {
		const distance = distanceFromView(zoom);
		for (const tile of this.tiles.values()) tile.distanceFromView = distance(tile.coords);
		this.sortTileBitmapList();
	},

	/** Drops every tile and asks anew. */
	redraw(this: BitmapTileManager): void {
		this.removeAllTiles();
		this.update();
	},

	removeAllTiles(this: BitmapTileManager): void {
		for (const key of [...this.tiles.keys()]) this.removeTile(key);
	},

	/** No answer to the requests so far will come. */
	askAgain(this: BitmapTileManager): void {
		for (const tile of this.tiles.values()) tile.allowFastRequest();
		this.update();
	},

	/** Has every tile sent again whole, at the next request; until then it stays on the screen. */
	refreshTilesInBackground(this: BitmapTileManager): void {
		for (const tile of this.tiles.values()) {
			tile.forceKeyframe();
			// After a lost connection, the answers to earlier requests won't come.
			tile.allowFastRequest();
			tile.failedAnswers = 0;
		}
	},
};

/**
 * Takes the first tile out of the queue, which is sorted by rows, together with the neighbours that make a
 * block with it: the rest of its row, then row by row what lies below, until a gap.
 */
function takeGroup(queue: TileCoordData[], tileSize: number): TileCoordData[] {
	const group = [queue.shift() as TileCoordData];
	let { x: right, y: bottom } = group[0];
	let rowLocked = false;
	let hasHole = false;
	for (let i = 0; i < queue.length; ) {
		const { x, y } = queue[i];
		if (!hasHole && y === bottom + tileSize) {
			bottom = y;
			rowLocked = true;
		}
		if (y > bottom) break;
		if (rowLocked ? x <= right : x === right + tileSize) {
			if (!rowLocked) right = x;
			group.push(...queue.splice(i, 1));
		} else {
			if (rowLocked) hasHole = true;
			rowLocked = true;
			i++;
		}
	}
	return group;
}
