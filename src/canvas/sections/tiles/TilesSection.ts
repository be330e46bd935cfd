/**
 * Stands for the document on the canvas: it takes the room that rulers and headers leave, every position in
 * the document is measured from its corner, and it paints the tiles. Where some are still missing,
 * it shows those of another zoom level, or empty pages.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { TileCoordData } from '../../../app/tiles/TileCoordData';
import { pxBoundsToTileRange, tileWidthAtLevel } from '../../../app/tiles/tileGrid';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { Bounds } from '../../../geometry/Bounds';
import type { Pair } from '../../../geometry/SimplePoint';
import { type Quad, SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { SheetDimension } from '../../../geometry/sheet/SheetDimension';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import type { TavloGridSection } from '../cells/TavloGridSection';
import { drawMovedTile } from './movedTiles';

/** Widths of the bars that stand for text on a page that is being loaded, as parts of the text's width. Short last lines make them read as prose. */
const PARAGRAPHS = [
	[1, 0.97, 0.94, 0.62],
	[0.98, 0.95, 0.93, 0.45],
];

/** The lines of a shadow from the paper's edge outwards. */
const SHADOW = ['--color-page-shadow', '--color-page-shadow-edge'] as const;

/** The pages of a text, else the slide; in twips. */
function papersOf(part: string): readonly Quad[] {
	const { pageRectangleList: pages } = app.file.pennar;
	if (pages.length) return pages;
	const { x, y } = app.activeDocument.activeLayout.getPartSize(part);
	return [[0, 0, x, y]];
}

/** Levels whose tiles cover the same number of these parts of the view are equally good. */
const PARTS_OF_VIEW = 20;

export class TilesSection extends CanvasSectionObject {
	override anchor = [
		[CSections.RulerSpacer.name, 'bottom', CSections.ColumnHeader.name, 'bottom', 'top'],
		[CSections.RowHeader.name, 'right', 'left'],
	] as const;
	override expand = ['top', 'left', 'bottom', 'right'] as const;

	/** The tiles of the level that a zoom has ended on aren't all there yet. */
	_followsZoom = false;

	constructor() {
		super(CSections.Tiles.name, CSections.Tiles);
	}

	override onNewDocumentTopLeft(): void {
		if (app.map._textInput?._isDebugOn) app.map._textInput.update();
	}

	override onDraw(): void {
		// The server draws such a sheet for this.
		this.mirrorOnRTLSheet();
		this.drawPageShadows();
		if (app.sectionContainer.isInZoomAnimation()) {
			this.drawZoomFrame();
			return;
		}
		let isWhole = true;
		this.forEachPane((pane) => {
			if (!this.drawPane(pane)) isWhole = false;
		});
		if (isWhole) this._followsZoom = false;
	}

	/**
	 * Runs for each pane, with the canvas open to it alone and the corner of what it shows as the origin: the part's own
	 * may lie further away than the canvas can count.
	 */
	forEachPane(draw: (pane: Pane) => void): void {
		const { context, myTopLeft } = this;
		const panes = app.activeDocument.activeLayout.getPanes();
		for (const pane of panes) {
			const { min, max } = pane.area;
			context.save();
			context.translate(pane.origin[0] + min.x - myTopLeft[0], pane.origin[1] + min.y - myTopLeft[1]);
			if (panes.length > 1) {
				context.beginPath();
				context.rect(0, 0, max.x - min.x, max.y - min.y);
				context.clip();
			}
			draw(pane);
			context.restore();
		}
	}

	/** False while something is missing. */
	private drawPane(pane: Pane): boolean {
		const tiles: Tile[] = [];
		/** An edit that the last level showed must not vanish until this one has it too. */
		const outdated: Tile[] = [];
		let hasGaps = false;
		this.forEachTileInView(pane, (tile) => {
			if (!tile?.isReadyToDraw()) hasGaps = true;
			else if (this._followsZoom && tile.needsFetch()) outdated.push(tile);
			else tiles.push(tile);
		});

		// Tiles cover the pages whole: what lies under them is only painted where it can be seen.
		if (hasGaps) this.drawPageBackgrounds(pane);
		this.drawTiles(outdated, pane);
		const isWhole = !hasGaps && !outdated.length;
		if (!isWhole) {
			this.drawTilesOfOtherLevel(pane);
			this.clearForTiles(tiles, pane);
		}
		this.drawTiles(tiles, pane);
		return isWhole;
	}

	/** The tiles of sheets are clear between their letters: what stood in for them would show. */
	private clearForTiles(tiles: readonly Tile[], { area }: Pane): void {
		const grid = app.sectionContainer.getSectionWithName<TavloGridSection>(CSections.TavloGrid.name);
		if (!grid) return;
		const side = RenderManager.tileSize;
		for (const { coords } of tiles) {
			const { x, y } = coords;
			const [left, top] = [Math.max(x, area.min.x), Math.max(y, area.min.y)];
			const [right, bottom] = [Math.min(x + side, area.max.x), Math.min(y + side, area.max.y)];
			grid.onDrawArea(new Bounds([left, top], [right, bottom]), [area.min.x, area.min.y], this.context);
		}
	}

	private drawTiles(tiles: Tile[], { area: { min } }: Pane): void {
		for (const tile of tiles) {
			const { image, coords } = tile;
			if (!drawMovedTile(this.context, tile, min))
				this.context.drawImage(image as ImageBitmap, coords.x - min.x, coords.y - min.y);
		}
	}

	/** Calls back for every tile that a pane shows some of, row by row; also for missing ones. */
	forEachTileInView(
		{ area, part, mode }: Pane,
		callback: (tile: Tile | undefined, coords: TileCoordData) => void,
	): void {
		const { tileSize } = RenderManager;
		const { min, max } = pxBoundsToTileRange(area);
		const zoom = Math.round(app.map.getZoom());
		for (let row = min.y; row <= max.y && row * tileSize < area.max.y; row++) {
			for (let column = min.x; column <= max.x && column * tileSize < area.max.x; column++) {
				const coords = new TileCoordData(column * tileSize, row * tileSize, zoom, part, mode);
				if (RenderManager.isValidTile(coords)) callback(RenderManager.get(coords), coords);
			}
		}
	}

	// --- What a page shows until its tiles are there

	/** Lifts pages and slides off the ground; a sheet has no edge. Lines, as a blur would slow each frame down. */
	drawPageShadows(): void {
		if (app.map._docLayer._docType === 'spreadsheet') return;
		const { context, myTopLeft } = this;
		const line = app.roundedDpiScale;
		context.lineWidth = line;
		for (const { area, origin, part } of app.activeDocument.activeLayout.getPanes()) {
			// Where each pane shows one page, the next one may begin at its very end.
			const top = (area.min.y + 1) * app.pixelsToTwips;
			const bottom = (area.max.y - 1) * app.pixelsToTwips;
			for (const page of papersOf(part)) {
				if (page[1] >= bottom || page[1] + page[3] <= top) continue;
				const { pX1, pY1, pWidth, pHeight } = new SimpleRectangle(...page);
				const left = pX1 + origin[0] - myTopLeft[0];
				const upper = pY1 + origin[1] - myTopLeft[1];
				for (const [at, color] of SHADOW.entries()) {
					const away = (at + 0.5) * line;
					context.strokeStyle = themeColor(color);
					context.strokeRect(left - away, upper - away + line, pWidth + 2 * away, pHeight + 2 * away);
				}
			}
		}
	}

	/** Draws the paper that a pane shows: pages of a text, or the slide. That of a sheet lies there already. */
	drawPageBackgrounds({ area, part }: Pane): void {
		if (app.map._docLayer._docType === 'spreadsheet') return;
		const { pageRectangleList: pages } = app.file.pennar;
		if (!pages.length) {
			this.context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
			const { pX, pY } = app.activeDocument.activeLayout.getPartSize(part);
			this.context.fillRect(-area.min.x, -area.min.y, pX, pY);
		}
		for (const page of pages) {
			const rectangle = new SimpleRectangle(...page);
			if (rectangle.pY1 >= area.max.y || rectangle.pY2 <= area.min.y) continue;
			const { pX1, pY1, pWidth, pHeight } = rectangle;
			this.drawPennarPageBackground(pX1 - area.min.x, pY1 - area.min.y, pWidth, pHeight);
		}
	}

	drawPennarPageBackground(left: number, top: number, width: number, height: number): void {
		this.context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
		this.context.fillRect(left, top, width, height);
		// Grey bars beside the text that a zoom takes along would look like part of it.
		if (!this._followsZoom) this.drawPennarLoadingSkeleton(left, top, width, height);
	}

	drawPennarLoadingSkeleton(left: number, top: number, width: number, height: number): void {
		const textLeft = left + Math.round(width * 0.12);
		const marginY = Math.round(height * 0.12);
		const textWidth = width - 2 * Math.round(width * 0.12);
		if (textWidth <= 0) return;

		const heading = Math.max(8, Math.round(height * 0.035));
		const line = Math.max(4, Math.round(height * 0.014));
		const lineGap = Math.max(3, Math.round(height * 0.014));
		const paragraphGap = Math.max(6, Math.round(height * 0.025));

		const bar = (y: number, share: number, thickness: number, radius: number) => {
			this.context.beginPath();
			this.context.roundRect(textLeft, y, Math.round(textWidth * share), thickness, radius);
			this.context.fill();
		};

		let y = top + marginY;
		this.context.fillStyle = themeColor('--color-skeleton-heading');
		bar(y, 0.55, heading, Math.max(3, Math.round(heading * 0.35)));
		y += heading + paragraphGap;
		this.context.fillStyle = themeColor('--color-skeleton-line');
		for (const shares of PARAGRAPHS) {
			for (const share of shares) {
				if (y + line > top + height - marginY) return;
				bar(y, share, line, Math.max(2, Math.round(line * 0.5)));
				y += line + lineGap;
			}
			y += paragraphGap;
		}
	}

	// --- Tiles of another zoom level, at the scale of this one

	drawZoomFrame(): void {
		this._followsZoom = true;
		this.forEachPane((pane) => {
			this.drawPageBackgrounds(pane);
			const level = this.zoomLevelWithMaxContentInArea(pane);
			if (level !== undefined) this.drawTilesOfLevel(level, pane);
		});
	}

	/** In the view at rest: what its own level lacks. */
	drawTilesOfOtherLevel(pane: Pane): void {
		const level = this.zoomLevelWithMaxContentInArea(pane, Math.round(app.map.getZoom()));
		if (level !== undefined) this.drawTilesOfLevel(level, pane);
	}

	/**
	 * The level whose tiles cover most of a pane; of equally good ones the nearest to the scale that is shown.
	 * Only tiles that are up to date count: an edit must not vanish for the time of a zoom.
	 */
	zoomLevelWithMaxContentInArea(pane: Pane, exceptLevel?: number): number | undefined {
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
	}

	drawTilesOfLevel(level: number, pane: Pane): void {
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
	}

	/** Calls back for the tiles of a pane's part and mode, of all levels, with the twips of their sides. */
	forEachTileWithPicture({ part, mode }: Pane, callback: (tile: Tile, side: number) => void): void {
		for (const tile of RenderManager.getTilesWithBitmaps()) {
			const { coords } = tile;
			if (tile.image && coords.part === part && coords.mode === mode) {
				callback(tile, tileWidthAtLevel(coords.z));
			}
		}
	}
}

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
