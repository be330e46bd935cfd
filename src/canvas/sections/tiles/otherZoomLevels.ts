/**
 * Tiles of one zoom level drawn at the scale of another: in the frames of an animated zoom, whose scales have
 * no tiles, and after it, until the tiles of the new level have come.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { tileWidthAtLevel } from '../../../app/tiles/tileGrid';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import type { SheetDimension } from '../../../geometry/sheet/SheetDimension';
import type { TilesSection } from './TilesSection';

/** Levels whose tiles cover the same number of these parts of the view are equally good. */
const PARTS_OF_VIEW = 20;

export const otherZoomLevels = {
	drawZoomFrame(this: TilesSection): void {
		this._followsZoom = true;
		this.forEachPane((pane) => {
			this.drawPageBackgrounds(pane);
			const level = this.zoomLevelWithMaxContentInArea(pane);
			if (level !== undefined) this.drawTilesOfLevel(level, pane);
		});
	},

	/** In the view at rest: what its own level lacks. */
	drawTilesOfOtherLevel(this: TilesSection, pane: Pane): void {
		const level = this.zoomLevelWithMaxContentInArea(pane, Math.round(app.map.getZoom()));
		if (level !== undefined) this.drawTilesOfLevel(level, pane);
	},

	/**
	 * The level whose tiles cover most of a pane; of equally good ones the nearest to the scale that is shown.
	 * Only tiles that are up to date count: an edit must not vanish for the time of a zoom.
	 */
	zoomLevelWithMaxContentInArea(this: TilesSection, pane: Pane, exceptLevel?: number): number | undefined {
		const [x1, y1, x2, y2] = inTwips(pane);
		const area = (x2 - x1) * (y2 - y1);
		const covered = new Map<number, number>();
		const shifts = new Map<number, Pair>();
		this.forEachTileWithPicture(pane, (tile, side) => {
			const { x, y, z } = tile.coords;
			if (z === exceptLevel || tile.needsFetch()) return;
			const shift = shifts.get(z) ?? shiftOfLevel(z, pane);
			shifts.set(z, shift);
			const left = (x / RenderManager.tileSize) * side + shift[0];
			const top = (y / RenderManager.tileSize) * side + shift[1];
			const width = Math.min(left + side, x2) - Math.max(left, x1);
			const height = Math.min(top + side, y2) - Math.max(top, y1);
			if (width > 0 && height > 0) covered.set(z, (covered.get(z) ?? 0) + width * height);
		});

		const scale = app.map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
		const shown = app.activeDocument.getScaleZoom(scale);
		let best: number | undefined;
		let bestScore = 0;
		for (const [level, twips] of covered) {
			const score = Math.round((twips / area) * PARTS_OF_VIEW);
			const isNearer = best === undefined || Math.abs(level - shown) < Math.abs(best - shown);
			if (score > bestScore || (score === bestScore && isNearer)) {
				best = level;
				bestScore = score;
			}
		}
		return best;
	},

	drawTilesOfLevel(this: TilesSection, level: number, pane: Pane): void {
		const [x1, y1, x2, y2] = inTwips(pane);
		const { tileSize } = RenderManager;
		const { min } = pane.area;
		const [shiftX, shiftY] = shiftOfLevel(level, pane);
		this.forEachTileWithPicture(pane, ({ image, coords }, side) => {
			if (coords.z !== level) return;
			const x = (coords.x / tileSize) * side + shiftX;
			const y = (coords.y / tileSize) * side + shiftY;
			if (x >= x2 || x + side <= x1 || y >= y2 || y + side <= y1) return;
			// Neighbours share a whole pixel as their edge, so that no line shows between them.
			const [left, right] = [x, x + side].map((twips) => Math.round(twips * app.twipsToPixels - min.x));
			const [top, bottom] = [y, y + side].map((twips) => Math.round(twips * app.twipsToPixels - min.y));
			this.context.drawImage(image as ImageBitmap, left, top, right - left, bottom - top);
		});
	},

	/** Calls back for the tiles of a pane's part and mode, of all levels, with the twips of their sides. */
	forEachTileWithPicture(
		this: TilesSection,
		{ part, mode }: Pane,
		callback: (tile: Tile, side: number) => void,
	): void {
		for (const tile of RenderManager.getTilesWithBitmaps()) {
			const { coords } = tile;
			if (tile.image && coords.part === part && coords.mode === mode) {
				callback(tile, tileWidthAtLevel(coords.z));
			}
		}
	},
};

/**
 * How far from their own twips the tiles of a level lie, in twips. In a sheet each level has whole pixels for every row:
 * by row 90,000 that is a long way. What is first in the pane comes to its place there.
 */
function shiftOfLevel(level: number, { area: { min } }: Pane): Pair {
	const { sheetGeometry: geometry } = app.map._docLayer;
	if (!geometry) return [0, 0];
	const scale = app.map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
	const twipsPerPixel = tileWidthAtLevel(level) / RenderManager.tileSize;
	const shift = (axis: SheetDimension, corner: number) => {
		const index = axis.getIndexFromPos(corner / scale, 'corepixels');
		const place = axis.getElementData(index)!.startpos * scale * app.pixelsToTwips;
		return place - axis.getStartAtScale(index, twipsPerPixel) * twipsPerPixel;
	};
	return [shift(geometry.getColumnsGeometry(), min.x), shift(geometry.getRowsGeometry(), min.y)];
}

/** The corners of what a pane shows. */
function inTwips({ area: { min, max } }: Pane): [x1: number, y1: number, x2: number, y2: number] {
	const twips = app.pixelsToTwips;
	return [min.x * twips, min.y * twips, max.x * twips, max.y * twips];
}
