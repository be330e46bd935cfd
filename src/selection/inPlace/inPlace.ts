/**
 * An object that is open in its place: a chart, a formula or a spreadsheet. Its frame stands for the selection, and all
 * around it is dark. The server's reports open and leave it; a press beside it and Escape end it here at once.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { CPointSet } from '../../geometry/CPointSet';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { CDarkOverlay } from '../../layer/overlay/CDarkOverlay';
import type { EngineHandle, SelectionInfo } from '../../protocol/objects/selection';
import type { RawRectangle } from '../../protocol/rectangles';
import type { GraphicSelection } from '../GraphicSelection';
import { objectOf } from '../objects/page';

export const inPlace = {
	/** The server has opened the selected object, or tells again of its frame. */
	beginInPlace(this: GraphicSelection, area: RawRectangle, info?: SelectionInfo): void {
		this.inPlaceMath = info?.isMathObject === true;
		this.inPlaceTavlo = info?.isTavloObject === true;
		this.showInPlaceNotebookbar();
		this.inPlaceArea = area;
		if (this.inPlaceObject === undefined) {
			this.inPlaceObject = this.selectedObjectIDs[0];
			this.pressedOutside = undefined;
		}
		this.showInPlaceFrame();
	},

	/** The server has left it. */
	endInPlace(this: GraphicSelection): void {
		const left = this.inPlaceObject;
		this.leaveInPlace();
		this.leftInPlace = left;
		if (RenderManager.drawsSlidesFromVectors()) this.updateSelectionSection();
	},

	/** Ahead of the server, which leaves it as soon as something else is selected. */
	leaveInPlace(this: GraphicSelection): void {
		this._clearDarkOverlay();
		this.inPlaceActive = false;
		this.inPlaceArea = undefined;
		this.inPlaceMath = false;
		this.inPlaceTavlo = false;
		this.inPlaceObject = undefined;
		this.leftInPlace = undefined;
		this.pressedOutside = undefined;
		this.showInPlaceNotebookbar();
	},

	showInPlaceFrame(this: GraphicSelection): void {
		if (!this.inPlaceArea) return;
		this.placeReport(this.inPlaceArea, this.inPlaceExtraInfo());
		this.inPlaceTileOffset = this.tileTwipsOffset;
		this.selectionAngle = 0;
		this.inPlaceActive = true;
		if (this.rectangle && this.hasDarkOverlay()) this.renderDarkOverlay(this.rectangle);
	},

	/** What people can take hold of on the frame, as the server would tell it. */
	inPlaceExtraInfo(this: GraphicSelection): SelectionInfo {
		const [x, y, width, height] = this.inPlaceArea!;
		const places = [
			[0, 0],
			[0.5, 0],
			[1, 0],
			[0, 0.5],
			[1, 0.5],
			[0, 1],
			[0.5, 1],
			[1, 1],
		];
		const handles = places.map(([across, down], id): [string, EngineHandle[]] => {
			const kind = String(id + 1);
			return [kind, [{ id, kind, point: { x: x + across * width, y: y + down * height } }]];
		});
		return {
			id: 'inplace',
			uniqueIds: [],
			handles: { kinds: { rectangle: Object.fromEntries(handles) } },
			isDraggable: true,
			isResizable: !(this.inPlaceMath || this.inPlaceTavlo),
			isRotatable: false,
			isMathObject: this.inPlaceMath,
		};
	},

	/** Who works on cells has the ribbon of spreadsheets. */
	showInPlaceNotebookbar(this: GraphicSelection): void {
		app.map.uiManager.showInPlaceNotebookbar(this.inPlaceTavlo ? 'spreadsheet' : null);
	},

	/** A formula grows with each key: its frame follows, or what is typed would be in the dark. */
	followTheFormula(this: GraphicSelection): void {
		vectorChanges.add(() => {
			const { inPlaceMath, inPlaceArea: area, inPlaceObject: id } = this;
			const formula = inPlaceMath && area && id !== undefined ? objectOf(id) : undefined;
			if (!formula) return;
			const { x, y, width, height } = formula;
			const now = [x, y, width, height];
			if (now.includes(undefined) || now.every((value, at) => value === area![at])) return;
			this.inPlaceArea = now as RawRectangle;
			this.showInPlaceFrame();
			app.sectionContainer.requestReDraw();
		});
	},

	// --- The dark around it, which doesn't move with the document by itself

	renderDarkOverlay(this: GraphicSelection, rectangle: SimpleRectangle): void {
		this.darkOverlayRectangle = rectangle;
		const { v1X, v1Y, v4X, v4Y } = rectangle;
		const [left, top] = app.activeDocument.activeLayout.documentAnchorPosition;
		const corners = CPointSet.fromBounds(new Bounds([v1X - left, v1Y - top], [v4X - left, v4Y - top]));
		if (this.darkOverlay) this.darkOverlay.setPointSet(corners);
		else {
			this.darkOverlay = new CDarkOverlay(corners);
			app.map._docLayer._canvasOverlay?.initPathGroup(this.darkOverlay);
		}
	},

	refreshDarkOverlay(this: GraphicSelection): void {
		if (this.darkOverlayRectangle && this.hasDarkOverlay()) this.renderDarkOverlay(this.darkOverlayRectangle);
	},

	hasDarkOverlay(this: GraphicSelection): boolean {
		return this.darkOverlay !== undefined;
	},

	_clearDarkOverlay(this: GraphicSelection): void {
		this.darkOverlayRectangle = undefined;
		if (!this.darkOverlay) return;
		app.map._docLayer._canvasOverlay?.removePathGroup(this.darkOverlay);
		this.darkOverlay = undefined;
	},
};
