/**
 * Asking for tiles before they are in view, so that scrolling finds them there: ahead of a moving view, in rings
 * around a resting one, and on the next slide. They are decoded when the view comes near.
 */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import type { BitmapTileManager } from './BitmapTileManager';
import { PaneBorder } from './PaneBorder';
import type { TileCoordData } from './TileCoordData';
import { pxBoundsToTileRange, pxBoundsToTileRanges, tileZoom } from './tileGrid';

/** How long the view must rest, without typing, before its surroundings are asked for … */
const REST_MS = 750;
/** … and how often a few more tiles of them are. */
const ROUND_MS = 250;
/** How many rings are asked for. Who can't edit reads on, and leaves the server time. */
const RINGS_WHILE_EDITING = 10;
const RINGS_WHILE_READING = 40;
const NEXT_PART_MS = 100;

export const preFetching = {
	/** The view moves: asks for what a further move in the same direction would show. */
	initPreFetchAdjacentTiles(this: BitmapTileManager): void {
		this._adjacentTilePreFetcher ??= app.timerRegistry.setTimeout(
			'adjacentTilePreFetch',
			() => {
				this._adjacentTilePreFetcher = undefined;
				this.addTiles(this.getTilesAhead());
				const layer = app.map._docLayer;
				if ((layer.isSlidra() || layer.isSketo()) && !app.file.fileBasedView) this.initPreFetchPartTiles();
			},
			this.adjacentPreFetchIntervalMs,
		);
	},

	getTilesAhead(this: BitmapTileManager): TileCoordData[] {
		const { activeLayout } = app.activeDocument;
		const [dx, dy] = activeLayout.getLastPanDirection();
		const view = activeLayout.getPreFetchCorePixelBounds();
		// Whole rows, and one more above and below.
		const top = Math.floor(view.min.y / this.tileSize) * this.tileSize - 1;
		const bottom = Math.ceil(view.max.y / this.tileSize) * this.tileSize + 1;
		const ahead = new Bounds(new Point(view.min.x, top), new Point(view.max.x, bottom));
		const { x: width, y: height } = ahead.getSize();
		ahead.translate(width * dx, height * dy);
		const further = ahead.clone();
		further.translate((width / 2) * dx, (height / 2) * dy);
		// Through sheets people move faster.
		if (app.map._docLayer.isTavlo()) ahead.extend(further.min).extend(further.max);
		const missing = this.getMissingTiles(ahead, tileZoom());
		return missing.length ? missing : this.getMissingTiles(further, tileZoom());
	},

	// --- Around the view

	/** Starts the rest anew; at its end the tiles around the view are asked for, ring by ring. */
	resetPreFetching(this: BitmapTileManager, resetBorder = false): void {
		this.clearPreFetchTimers();
		if (resetBorder) this._borders = undefined;
		this._preFetchIdle = app.timerRegistry.setTimeout(
			'tilePreFetch',
			() => {
				this._preFetchIdle = undefined;
				this._tilesPreFetcher = app.timerRegistry.setInterval(
					'tilePreFetchRounds',
					() => this.preFetchTiles(),
					ROUND_MS,
				);
			},
			REST_MS,
		);
	},

	/** One round: the next few tiles. The last one finds nothing left to ask for. */
	preFetchTiles(this: BitmapTileManager): void {
		// What is in view comes first.
		if (this.emptyTilesCount || !app.map._docLayer._canonicalIdInitialized) return;
		// Otherwise memory is looked after when tiles have been decoded, and these aren't.
		this.garbageCollect();
		if (app.file.fileBasedView) {
			this.clearPreFetchTimers();
			this.updateFileBasedView();
			return;
		}
		if (this.updateProperties() || !this._borders) this._borders = this.computeBorders();

		const rings = app.map.isEditMode() ? RINGS_WHILE_EDITING : RINGS_WHILE_READING;
		const budget = this.getMaxTileCountToPrefetch(this.tileSize);
		const missing = new Map<string, TileCoordData>();
		this.beginTransaction();
		for (const border of this._borders) {
			while (border.index < rings && this.addMissingOfRing(border, missing, budget)) border.grow();
		}
		this.endTransaction();
		this.addTiles([...missing.values()]);
		if (missing.size && this._borders.some(({ index }) => index < rings)) return;
		this.clearPreFetchTimers();
		this._borders = undefined;
	},

	/** Tells whether the ring is done: not while it has more than the budget allows, nor outside the document. */
	addMissingOfRing(
		this: BitmapTileManager,
		{ index, sides }: PaneBorder,
		missing: Map<string, TileCoordData>,
		budget: number,
	): boolean {
		const zoom = tileZoom();
		const part = app.map._docLayer.getSelectedPart();
		const ring = app.activeDocument.activeModes.flatMap((mode) =>
			sides.flatMap((side) => this.getTilesOfRange(side, zoom, part, mode)),
		);
		const now = Date.now();
		for (const coords of ring) {
			const key = coords.key();
			const tile = this.tiles.get(key);
			if (tile && !tile.needsFetch()) {
				// The next to come into view: decoded only then, it would hold up the picture.
				if (index === 0) this.rehydrateTile(tile);
			} else if (!missing.has(key) && !tile?.requestingTooFast(now)) {
				if (missing.size >= budget) return false;
				missing.set(key, coords);
			}
		}
		return ring.length > 0;
	},

	/** Whether the view isn't any more what the rings were made for. */
	updateProperties(this: BitmapTileManager): boolean {
		const { activeModes, activeLayout } = app.activeDocument;
		const layer = app.map._docLayer;
		const split = layer.getSplitPanesContext()?.getSplitPos();
		const before = this._preFetchedView;
		this._preFetchedView = [
			tileZoom(),
			layer.getSelectedPart(),
			activeModes,
			app.map.isEditMode(),
			activeLayout.getPreFetchCorePixelBounds(),
			split?.x,
			split?.y,
		].join(' ');
		return this._preFetchedView !== before;
	},

	/** The first ring of each pane that scrolls. */
	computeBorders(this: BitmapTileManager): PaneBorder[] {
		const ranges = pxBoundsToTileRanges(app.activeDocument.activeLayout.getPreFetchCorePixelBounds());
		const panes = app.map._docLayer.getSplitPanesContext()?.getPanesProperties();
		return ranges.flatMap((range, pane) => {
			const { xFixed, yFixed } = panes?.[pane] ?? { xFixed: false, yFixed: false };
			return xFixed && yFixed ? [] : new PaneBorder(range, xFixed, yFixed);
		});
	},

	/** How many tiles one round asks for: a screenful, or a quarter of it while the server is needed for editing. */
	getMaxTileCountToPrefetch(this: BitmapTileManager, tileSize: number): number {
		const columns = Math.ceil(app.sectionContainer.getWidth() / tileSize);
		const rows = Math.ceil(app.sectionContainer.getHeight() / tileSize);
		return Math.ceil((columns * rows) / 4) * (app.map.isEditMode() ? 1 : 4);
	},

	// --- The next slide

	/** Asks for the slide that comes next in the direction in which they are paged through. */
	initPreFetchPartTiles(this: BitmapTileManager): void {
		const layer = app.map._docLayer;
		const part = layer.getPartFromIndex(layer._selectedPart + app.map._partsDirection);
		app.timerRegistry.clearTimeout(this._partTilePreFetcher);
		this._partTilePreFetcher = undefined;
		if (!part) return;
		this._partTilePreFetcher = app.timerRegistry.setTimeout(
			'partTilePreFetch',
			() => {
				this._partTilePreFetcher = undefined;
				this.preFetchPartTiles(part, app.activeDocument.activeModes);
			},
			NEXT_PART_MS,
		);
	},

	/** Asks for the area of another part that is seen of this one. */
	preFetchPartTiles(this: BitmapTileManager, part: string, modes: readonly number[]): void {
		const range = pxBoundsToTileRange(app.activeDocument.activeLayout.getPreFetchCorePixelBounds());
		const zoom = tileZoom();
		const missing = modes
			.flatMap((mode) => this.getTilesOfRange(range, zoom, part, mode))
			.filter((coords) => this.tileNeedsFetch(coords.key()));
		this.createTiles(missing);
		this.sendTileCombineRequest(missing);
	},

	// --- Stopping

	clearPreFetchTimers(this: BitmapTileManager): void {
		app.timerRegistry.clearTimeout(this._preFetchIdle);
		this._preFetchIdle = undefined;
		app.timerRegistry.clearInterval(this._tilesPreFetcher);
		this._tilesPreFetcher = undefined;
	},

	clearPreFetch(this: BitmapTileManager): void {
		this.clearSkippedTileRetry();
		this.clearPreFetchTimers();
	},

	/** Nothing will ask for tiles any more unless somebody calls. */
	stopTileRequestTimers(this: BitmapTileManager): void {
		this.clearPreFetch();
		app.timerRegistry.clearTimeout(this._adjacentTilePreFetcher);
		this._adjacentTilePreFetcher = undefined;
		app.timerRegistry.clearTimeout(this._partTilePreFetcher);
		this._partTilePreFetcher = undefined;
		app.timerRegistry.clearTimeout(this._updateRetry);
		this._updateRetry = undefined;
		app.timerRegistry.clearTimeout(this._staleTilesRequest);
		app.timerRegistry.cancelAnimationFrame(this._staleTilesRequest);
		this._staleTilesRequest = undefined;
	},
};
