/** How the document is cut into tiles: which tile lies where, at which zoom level, and how far from the view. */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import type { Quad } from '../../geometry/SimpleRectangle';
import type { Pane } from '../view/panes';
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

/** The columns and rows of tiles for each pane of the view. A split sheet has up to four, and some don't scroll. */
export function pxBoundsToTileRanges(bounds: Bounds): Bounds[] {
	const panes = app.map._docLayer.getSplitPanesContext()?.getPxBoundList(bounds) ?? [bounds];
	return panes.map(pxBoundsToTileRange);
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

/**
 * Measures how far tiles are from the view: 0 for one in view, `OUT_OF_VIEW` for one that can't be, else twips from
 * the view's centre to the tile's. It serves for many tiles while the view stands still.
 */
export function distanceFromView(zoom: number): (coords: TileCoordData) => number {
	const shownPart = app.map._docLayer.getSelectedPart();
	const { activeModes, activeLayout } = app.activeDocument;
	const panes = activeLayout.hasSeveralPanes() ? activeLayout.getPanes() : undefined;
	if (panes && app.file.fileBasedView) {
		return (coords) => (panes.some((pane) => isInPane(coords, zoom, pane)) ? 0 : OUT_OF_VIEW);
	}
	const areas = panes ? [] : app.getViewRectangles();
	const [centerX, centerY] = activeLayout.viewedRectangle.center;
	const side = window.tileSize * app.pixelsToTwips;

	return (coords) => {
		const { x, y, z, part, mode } = coords;
		if (z !== zoom || part !== shownPart || !activeModes.includes(mode)) return OUT_OF_VIEW;
		const left = x * app.pixelsToTwips;
		const top = y * app.pixelsToTwips;
		const place = [left, top, side, side] as const;
		if (panes?.some((pane) => isInPane(coords, zoom, pane))) return 0;
		if (areas.some((area) => area.intersectsRectangle(place))) return 0;
		return Math.hypot(left + side / 2 - centerX, top + side / 2 - centerY);
	};
}

function isInPane(
	{ x, y, z, part, mode }: TileCoordData,
	zoom: number,
	{ area: { min, max }, ...pane }: Pane,
) {
	const side = window.tileSize;
	const isOfPane = z === zoom && part === pane.part && mode === pane.mode;
	return isOfPane && x < max.x && x + side > min.x && y < max.y && y + side > min.y;
}
