/**
 * Stands for the document on the canvas: it takes the room that rulers and headers leave, every position in
 * the document is measured from its corner, and it paints the tiles. What stands where tiles are still
 * missing is in `otherZoomLevels` and `pageBackgrounds`.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { TileCoordData } from '../../../app/tiles/TileCoordData';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { Bounds } from '../../../geometry/Bounds';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { otherZoomLevels } from './otherZoomLevels';
import { pageBackgrounds } from './pageBackgrounds';

const topics = joinTopics(pageBackgrounds, otherZoomLevels);
type Topics = typeof topics;

export interface TilesSection extends Topics {}

export class TilesSection extends CanvasSectionObject {
	static {
		addTopics(TilesSection, topics);
	}

	override zIndex: number = CSections.Tiles.zIndex;
	override processingOrder: number = CSections.Tiles.processingOrder;
	override drawingOrder: number = CSections.Tiles.drawingOrder;
	override anchor = [
		[CSections.RulerSpacer.name, 'bottom', CSections.ColumnHeader.name, 'bottom', 'top'],
		[CSections.RowHeader.name, 'right', 'left'],
	] as const;
	override expand = ['top', 'left', 'bottom', 'right'] as const;

	/** The tiles of the level that a zoom has ended on aren't all there yet. */
	_followsZoom = false;

	constructor() {
		super(CSections.Tiles.name);
	}

	override onDraw(): void {
		if (app.sectionContainer.isInZoomAnimation()) {
			this.drawZoomFrame();
			return;
		}
		const painter = app.map.getTileSectionMgr();
		if (!painter) return;
		const { viewBounds } = painter._paintContext();
		const tiles: Tile[] = [];
		/** An edit that the last level showed must not vanish until this one has it too. */
		const outdated: Tile[] = [];
		let hasGaps = false;
		this.forEachTileInView(viewBounds, (tile) => {
			if (!tile?.isReadyToDraw()) hasGaps = true;
			else if (this._followsZoom && tile.needsFetch()) outdated.push(tile);
			else tiles.push(tile);
		});

		// Tiles cover the pages whole: what lies under them is only painted where it can be seen.
		if (hasGaps) this.drawPageBackgrounds();
		this.drawTiles(outdated);
		if (hasGaps || outdated.length) this.drawTilesOfOtherLevel();
		else this._followsZoom = false;
		this.drawTiles(tiles);
	}

	private drawTiles(tiles: Tile[]): void {
		const origin = new SimplePoint(0, 0);
		const left = origin.vX - this.myTopLeft[0];
		const top = origin.vY - this.myTopLeft[1];
		for (const { image, coords } of tiles) {
			this.context.drawImage(image as ImageBitmap, left + coords.x, top + coords.y);
		}
	}

	/** Calls back for every tile that an area of the document shows some of, row by row; also for missing ones. */
	forEachTileInView(area: Bounds, callback: (tile: Tile | undefined, coords: TileCoordData) => void): void {
		const { tileSize } = RenderManager;
		const { min, max } = RenderManager.pxBoundsToTileRange(area);
		const zoom = Math.round(app.map.getZoom());
		const part = app.map._docLayer.getSelectedPart();
		const mode = app.activeDocument.activeModes[0];
		for (let row = min.y; row <= max.y && row * tileSize < area.max.y; row++) {
			for (let column = min.x; column <= max.x && column * tileSize < area.max.x; column++) {
				const coords = new TileCoordData(column * tileSize, row * tileSize, zoom, part, mode);
				if (RenderManager.isValidTile(coords)) callback(RenderManager.get(coords), coords);
			}
		}
	}
}
