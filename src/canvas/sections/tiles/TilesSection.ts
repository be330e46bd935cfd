/**
 * Stands for the document on the canvas: it takes the room that rulers and headers leave, every position in
 * the document is measured from its corner, and it paints the tiles. What stands where tiles are still
 * missing is in `otherZoomLevels` and `pageBackgrounds`.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { TileCoordData } from '../../../app/tiles/TileCoordData';
import { pxBoundsToTileRange } from '../../../app/tiles/tileGrid';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import { Bounds } from '../../../geometry/Bounds';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import type { TavloGridSection } from '../cells/TavloGridSection';
import { drawMovedTile } from './movedTiles';
import { otherZoomLevels } from './otherZoomLevels';
import { pageBackgrounds } from './pageBackgrounds';

const topics = joinTopics(pageBackgrounds, otherZoomLevels);
type Topics = typeof topics;

export interface TilesSection extends Topics {}

export class TilesSection extends CanvasSectionObject {
	static {
		addTopics(TilesSection, topics);
	}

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
}
