/** Base of what the debug panel draws over the tiles. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { app } from '../../../core/app';
import { CanvasSectionObject, type SectionKind } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import type { TilesSection } from '../tiles/TilesSection';

/**
 * Walks over the tiles in view of each pane and leaves the drawing of each to drawMark() of the
 * subclass. Nothing is drawn while a zoom is animated. The sheet is mirrored once, before the
 * first pane, so subclasses needn't do it.
 */
export abstract class TileMarksSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	constructor(name: string, kind: SectionKind) {
		super(name, kind);
	}

	override onDraw(): void {
		if (app.sectionContainer.isInZoomAnimation()) return;
		const tiles = app.sectionContainer.getSectionWithName<TilesSection>(CSections.Tiles.name)!;
		this.mirrorOnRTLSheet();
		tiles.forEachPane((pane) => {
			const { min } = pane.area;
			// Places count from the pane's corner: a tile at 512 in a pane that starts at 300 is
			// marked at 212.
			tiles.forEachTileInView(pane, (tile, { x, y }) =>
				this.drawMark(x - min.x, y - min.y, RenderManager.tileSize, tile),
			);
		});
	}

	/** All in core pixels. There may be no tile yet. */
	protected abstract drawMark(x: number, y: number, side: number, tile: Tile | undefined): void;
}
