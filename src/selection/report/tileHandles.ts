/**
 * What shows the selection after each report: elsewhere the selection section, and in tiles the handles that the server reports.
 * Those are loaded with the first of them.
 */

import { loadPart } from '../../app/loadPart';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Range2D } from '../../geometry/Range2D';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { SelectionInfo } from '../../protocol/objects/selection';
import type { GraphicSelection } from '../GraphicSelection';
import { DiagramButtonSection } from '../section/DiagramButtonSection';
import { isMedia } from './reports';

type EngineHandles = typeof import('../engineHandles/ShapeHandlesSection');

let loading: Promise<EngineHandles> | undefined;
let engineHandles: EngineHandles | undefined;

export const tileHandles = {
	/** The keyboard stays where it is: others change what is selected here, too. */
	updateGraphicSelection(this: GraphicSelection): void {
		const mayChange = this.mayChangeObjects();
		// Videos can be played by who only reads.
		const isShown = mayChange || !this.hasActiveSelection() || isMedia(this.extraInfo);
		if (isShown && RenderManager.drawsFromObjects()) this.updateSelectionSection();
		else if (isShown) this.showTileHandles();
		if (!RenderManager.drawsFromObjects() && !isMedia(this.extraInfo)) this.dropThePlayer();
		this.selectionSection?.setShowSection(mayChange);
		this.handlesSection?.setShowSection(mayChange);
		app.sectionContainer.requestReDraw();
		app.map._docLayer._updateCursorAndOverlay(false);
	},

	showTileHandles(this: GraphicSelection): void {
		const { rectangle, extraInfo: info, handlesSection: before } = this;
		if (before && (!rectangle || selectionKeyOf(before.info) !== selectionKeyOf(info)))
			this.dropTileHandles();
		const slide = this.coveredPreviewPart();
		this.setSelectedPreviewPart(slide);
		// A slide on the overview stays in its grid.
		if (slide >= 0) this.dropTileHandles();
		if (!rectangle || slide >= 0) return;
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
				if (!RenderManager.drawsFromObjects()) this.updateGraphicSelection();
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
		if (RenderManager.drawsFromObjects()) {
			this.updateGroupButtons();
			return;
		}
		const box = this.extraInfo?.isDiagram && this.rectangle ? rangeOf(this.rectangle) : undefined;
		if (box && this.diagramButton) this.diagramButton.placeAt(box);
		else if (box) {
			this.diagramButton = new DiagramButtonSection(box);
			app.sectionContainer.addSection(this.diagramButton);
		} else this.dropDiagramButton();
	},

	dropDiagramButton(this: GraphicSelection): void {
		if (this.diagramButton) app.sectionContainer.removeSection(this.diagramButton.name);
		this.diagramButton = undefined;
	},

	onUpdatePermission(this: GraphicSelection): void {
		this.rectangle = undefined;
		this.updateGraphicSelection();
	},
};

/** Reports with the same key are of the same selection. */
function selectionKeyOf({ uniqueIds = [], id }: Partial<SelectionInfo> = {}): string {
	return uniqueIds.length ? uniqueIds.join() : String(id);
}

export function rangeOf({ x1, y1, width, height }: SimpleRectangle): Range2D {
	return new Range2D(x1, y1, x1 + width, y1 + height);
}
