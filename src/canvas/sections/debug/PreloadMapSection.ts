/** A small map of the tiles that are held of the part on the screen: those in view, and those that were asked for ahead. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { colorOf } from './TileOverlaysSection';

/** CSS pixels. */
const SIDE = 8;
const MARGIN = 20;

export class PreloadMapSection extends CanvasSectionObject {
	static readonly sectionName = 'tile preload map';

	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	constructor() {
		super(PreloadMapSection.sectionName, CSections.Debug.DebugOverlay);
		this.drawingOrder = CSections.Splitter.drawingOrder + 1;
	}

	override onDraw(): void {
		const { context, size } = this;
		const { tileSize } = RenderManager;
		const [{ area, part }] = app.activeDocument.activeLayout.getPanes();
		const zoom = Math.round(app.map.getZoom());
		const unit = app.dpiScale;
		const [side, margin] = [SIDE * unit, MARGIN * unit];
		// The middle of the view is that of the map.
		const middle = [(area.min.x + area.max.x) / 2, (area.min.y + area.max.y) / 2];
		const [centreX, centreY] = [size[0] / 4 + margin, size[1] - size[1] / 4 - margin];
		for (const tile of RenderManager.heldTiles()) {
			const { coords } = tile;
			if (coords.part !== part || coords.z !== zoom) continue;
			const x = centreX + ((coords.x - middle[0]) / tileSize) * side;
			const y = centreY + ((coords.y - middle[1]) / tileSize) * side;
			context.fillStyle = colorOf(tile);
			context.globalAlpha = tile.distanceFromView ? 0.5 : 1;
			context.fillRect(x, y, side - 1, side - 1);
		}
		context.globalAlpha = 1;
	}
}
