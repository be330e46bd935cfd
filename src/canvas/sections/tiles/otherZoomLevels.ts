/**
 * Tiles of one zoom level drawn at the scale of another: in the frames of an animated zoom, whose scales have
 * no tiles, and after it, until the tiles of the new level have come.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { tileWidthAtLevel } from '../../../app/tiles/tileGrid';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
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
		this.forEachTileWithPicture(pane, (tile, side) => {
			const { x, y, z } = tile.coords;
			if (z === exceptLevel || tile.needsFetch()) return;
			const left = (x / RenderManager.tileSize) * side;
			const top = (y / RenderManager.tileSize) * side;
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
		this.forEachTileWithPicture(pane, ({ image, coords }, side) => {
			if (coords.z !== level) return;
			const column = coords.x / tileSize;
			const row = coords.y / tileSize;
			if (column * side >= x2 || (column + 1) * side <= x1 || row * side >= y2 || (row + 1) * side <= y1)
				return;
			// Neighbours share a whole pixel as their edge, so that no line shows between them.
			const edge = side * app.twipsToPixels;
			const left = Math.round(column * edge);
			const top = Math.round(row * edge);
			const right = Math.round((column + 1) * edge);
			const bottom = Math.round((row + 1) * edge);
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

/** The corners of what a pane shows. */
function inTwips({ area: { min, max } }: Pane): [x1: number, y1: number, x2: number, y2: number] {
	const twips = app.pixelsToTwips;
	return [min.x * twips, min.y * twips, max.x * twips, max.y * twips];
}
