/** How the document is cut into tiles: which tile lies where, at which zoom level, and how far from the view. */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import type { Quad } from '../../geometry/SimpleRectangle';
import { OUT_OF_VIEW } from './Tile';
import type { TileCoordData } from './TileCoordData';

/** The zoom level whose tiles the view shows. */
export function tileZoom(): number {
	return Math.round(app.map.getZoom());
}

/** The columns and rows, both ends included, that an area in core pixels touches. */
export function pxBoundsToTileRange({ min, max }: Bounds): Bounds {
	const side = window.tileSize;
	return new Bounds(
		new Point(Math.floor(min.x / side), Math.floor(min.y / side)),
		new Point(Math.floor(max.x / side), Math.floor(max.y / side)),
	);
}

/** The twips that a tile of this zoom level covers. */
export function tileWidthAtLevel(level: number): number {
	// Whole twips, as the server counts them: on late pages a fraction would add up to another tile.
	return Math.round(app.map._docLayer.options.tileWidthTwips / 1.2 ** (level - 10));
}

/** The tile's rectangle in twips, at its own zoom level. */
export function pixelCoordsToTwipTileBounds({ x, y, z }: TileCoordData): Quad {
	const side = tileWidthAtLevel(z);
	return [(x / window.tileSize) * side, (y / window.tileSize) * side, side, side];
}

/** The zoom level at which a tile covers that many twips. */
export function levelOfTileWidth(twips: number): number {
	return 10 + Math.round(Math.log(app.map._docLayer.options.tileWidthTwips / twips) / Math.log(1.2));
}

/** 0 for a tile in view, `OUT_OF_VIEW` for one that can't be, else twips from the view's centre to the tile's. */
export function distanceFromView({ x, y, z, part, mode }: TileCoordData, zoom: number): number {
	if (z !== zoom || part !== app.map._docLayer.getSelectedPart() || !app.activeDocument.isModeActive(mode)) {
		return OUT_OF_VIEW;
	}
	const { viewedRectangle } = app.activeDocument.activeLayout;
	const side = window.tileSize * app.pixelsToTwips;
	const left = x * app.pixelsToTwips;
	const top = y * app.pixelsToTwips;
	if (viewedRectangle.intersectsRectangle([left, top, side, side])) return 0;
	const [centerX, centerY] = viewedRectangle.center;
	return Math.hypot(left + side / 2 - centerX, top + side / 2 - centerY);
}
