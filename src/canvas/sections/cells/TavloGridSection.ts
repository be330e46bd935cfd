/** The paper of a sheet, and the lines between its cells. They lie under the tiles, which are clear where no cell is filled. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { Bounds } from '../../../geometry/Bounds';
import type { Pair } from '../../../geometry/SimplePoint';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** Its state says whether there are lines on this sheet. */
const GRID_COMMAND = '.vyx:ToggleSheetGrid';

export class TavloGridSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;
	override sectionProperties = { strokeStyle: '' };

	constructor() {
		super(CSections.TavloGrid.name, CSections.TavloGrid);
	}

	override onInitialize(): void {
		this.resetStrokeStyle();
		app.map.on('darkmodechanged', this.resetStrokeStyle, this, this.signal);
		app.map.stateChangeHandler.follow(GRID_COMMAND, () => this.containerObject?.requestReDraw(), this.signal);
	}

	resetStrokeStyle(): void {
		this.sectionProperties.strokeStyle = themeColor('--color-tavlo-grid') || '#c0c0c0';
		this.containerObject?.requestReDraw();
	}

	override onDraw(): void {
		this.mirrorOnRTLSheet();
		for (const { area, origin } of app.activeDocument.activeLayout.getPanes()) {
			this.onDrawArea(area, [-origin[0] + this.myTopLeft[0], -origin[1] + this.myTopLeft[1]]);
		}
	}

	/** Paints an area of the sheet, in core pixels, so that `corner` of the sheet comes to the context's origin. */
	onDrawArea({ min, max }: Bounds, [left, top]: Pair, context = this.context): void {
		const geometry = app.map._docLayer.sheetGeometry;
		const [width, height] = [max.x - min.x, max.y - min.y];
		context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
		context.fillRect(min.x - left, min.y - top, width, height);
		if (!geometry || app.map.stateChangeHandler.statusOf(GRID_COMMAND).isOn === false) return;
		// A frame of a zoom shows the pixels of the level that is set, at another scale.
		const scale = app.map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
		const line = this.getLineWidth();
		context.fillStyle = this.sectionProperties.strokeStyle;
		geometry.getColumnsGeometry().forEachInCorePixelRange(min.x / scale, max.x / scale, (end) => {
			context.fillRect(Math.round(end * scale) - line - left, min.y - top, line, height);
		});
		geometry.getRowsGeometry().forEachInCorePixelRange(min.y / scale, max.y / scale, (end) => {
			context.fillRect(min.x - left, Math.round(end * scale) - line - top, width, line);
		});
	}
}
