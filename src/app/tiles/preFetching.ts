/**
 * Asking for tiles before they are in view, so that scrolling finds them there: ahead of a moving view, and
 * once around a resting one. They are decoded when the view comes near.
 */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import type { BitmapTileManager } from './BitmapTileManager';
import { tileZoom } from './tileGrid';

/** How long the view must rest, without typing, before its surroundings are asked for. */
const REST_MS = 750;

export const preFetching = {
	/** The view moves: asks for what a further move in the same direction would show. */
	initPreFetchAdjacentTiles(this: BitmapTileManager): void {
		this._adjacentTilePreFetcher ??= app.timerRegistry.setTimeout(
			'adjacentTilePreFetch',
			() => {
				this._adjacentTilePreFetcher = undefined;
				const [dx, dy] = app.activeDocument.activeLayout.getLastPanDirection();
				const view = app.activeDocument.activeLayout.getPreFetchCorePixelBounds();
				// Whole rows, and one more above and below.
				const top = Math.floor(view.min.y / this.tileSize) * this.tileSize - 1;
				const bottom = Math.ceil(view.max.y / this.tileSize) * this.tileSize + 1;
				const ahead = new Bounds(new Point(view.min.x, top), new Point(view.max.x, bottom));
				const { x: width, y: height } = ahead.getSize();
				ahead.translate(width * dx, height * dy);
				const missing = this.getMissingTiles(ahead, tileZoom());
				if (missing.length) {
					this.addTiles(missing);
					return;
				}
				ahead.translate((width / 2) * dx, (height / 2) * dy);
				this.addTiles(this.getMissingTiles(ahead, tileZoom()));
			},
			this.adjacentPreFetchIntervalMs,
		);
	},

	/** Starts the rest anew; at its end the tiles around the view are asked for. */
	resetPreFetching(this: BitmapTileManager, _resetBorder = false): void {
		app.timerRegistry.clearTimeout(this._preFetchIdle);
		this._preFetchIdle = app.timerRegistry.setTimeout(
			'tilePreFetch',
			() => {
				this._preFetchIdle = undefined;
				const around = app.activeDocument.activeLayout.getPreFetchCorePixelBounds().clone();
				around.extend(new Point(around.min.x - this.tileSize, around.min.y - this.tileSize));
				around.extend(new Point(around.max.x + this.tileSize, around.max.y + this.tileSize));
				this.addTiles(this.getMissingTiles(around, tileZoom()));
			},
			REST_MS,
		);
	},

	clearPreFetch(this: BitmapTileManager): void {
		this.clearSkippedTileRetry();
		app.timerRegistry.clearTimeout(this._preFetchIdle);
		this._preFetchIdle = undefined;
	},

	/** Nothing will ask for tiles any more unless somebody calls. */
	stopTileRequestTimers(this: BitmapTileManager): void {
		this.clearPreFetch();
		app.timerRegistry.clearTimeout(this._adjacentTilePreFetcher);
		this._adjacentTilePreFetcher = undefined;
		app.timerRegistry.clearTimeout(this._updateRetry);
		this._updateRetry = undefined;
		app.timerRegistry.clearTimeout(this._staleTilesRequest);
		app.timerRegistry.cancelAnimationFrame(this._staleTilesRequest);
		this._staleTilesRequest = undefined;
	},
};
