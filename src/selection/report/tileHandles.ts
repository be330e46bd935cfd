/**
 * What shows the selection after each report: elsewhere the selection section, and in tiles the handles that the server reports.
 * Those are loaded with the first of them.
 */

import { loadPart } from '../../app/loadPart';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { SelectionInfo } from '../../protocol/objects/selection';
import type { GraphicSelection } from '../GraphicSelection';

type EngineHandles = typeof import('../engineHandles/ShapeHandlesSection');

let loading: Promise<EngineHandles> | undefined;
let engineHandles: EngineHandles | undefined;

export const tileHandles = {
	updateGraphicSelection(this: GraphicSelection): void {
		if (RenderManager.drawsFromObjects()) this.updateSelectionSection();
		else this.showTileHandles();
		app.map._docLayer._updateCursorAndOverlay(false);
	},

	showTileHandles(this: GraphicSelection): void {
		const { rectangle, extraInfo: info, handlesSection: before } = this;
		if (before && (!rectangle || selectionKeyOf(before.info) !== selectionKeyOf(info)))
			this.dropTileHandles();
		if (!rectangle) return;
		if (!engineHandles) {
			this.loadTileHandles();
			return;
		}
		if (!this.handlesSection) {
			this.handlesSection = new engineHandles.ShapeHandlesSection();
			app.sectionContainer.addSection(this.handlesSection);
		}
		this.handlesSection.refreshInfo(info);
	},

	loadTileHandles(this: GraphicSelection): void {
		if (loading) return;
		loading = loadPart(() => import('../engineHandles/ShapeHandlesSection'));
		loading.then(
			(loaded) => {
				engineHandles = loaded;
				if (!RenderManager.drawsFromObjects()) this.showTileHandles();
				if (this.dragPicture !== undefined) this.handlesSection?.setSVG(this.dragPicture);
			},
			(failure) => {
				// The next report tries again.
				loading = undefined;
				app.console.error(failure);
			},
		);
	},

	dropTileHandles(this: GraphicSelection): void {
		if (this.handlesSection) app.sectionContainer.removeSection(this.handlesSection.name);
		this.handlesSection = undefined;
		this.dragPicture = undefined;
	},

	/** The picture that was asked for, to show the selection while it is dragged. */
	onShapeSelectionContent(this: GraphicSelection, svg: string): void {
		this.dragPicture = svg;
		this.handlesSection?.setSVG(svg);
	},

	/** A selected diagram has a button beside it. */
	checkDiagramData(this: GraphicSelection): void {
		if (RenderManager.drawsFromObjects()) this.updateGroupButtons();
	},
};

/** Reports with the same key are of the same selection. */
function selectionKeyOf({ uniqueIds = [], id }: Partial<SelectionInfo> = {}): string {
	return uniqueIds.length ? uniqueIds.join() : String(id);
}
