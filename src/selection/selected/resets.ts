/**
 * Nothing is selected any more, by the server's word or as the document is drawn in another way. Also what else a selected
 * object can be, a slide on the overview, and what drags of the selection line up with.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Range2D } from '../../geometry/Range2D';
import type { GraphicSelection } from '../GraphicSelection';
import { objectBoxes } from '../objects/boxes';
import { theOnesAChangeTouches } from '../objects/nesting';

/** Twips by which the frame of a slide on the overview may differ from its selection. */
const TOLERANCE = 50;

export const resets = {
	/** The server has nothing selected. */
	resetSelectionRanges(this: GraphicSelection): void {
		this.setSelectedPreviewPart(-1);
		this.selectionChanged([]);
		this.updateSelectionSection();
		this.rectangle = undefined;
		this.extraInfo = undefined;
		this.inPlaceActive = false;
		this.dropTileHandles();
	},

	/** The document comes as tiles from here on, or no longer. */
	drawingSwitched(this: GraphicSelection): void {
		this.dropTileHandles();
		this.dropDiagramButton();
		this.rectangle = undefined;
		this.selectObjects([]);
		this.updateSelectionSection();
	},

	/** The slide that is selected on the overview; -1 for anything else. */
	coveredPreviewPart(this: GraphicSelection): number {
		const { hasOverviewPage, previewRects = [], previewEditMode } = app.slidra;
		const { rectangle: selected } = this;
		const isThere = hasOverviewPage && app.map._docLayer._selectedPart === 0 && !previewEditMode.active;
		if (!isThere || !selected) return -1;
		const sides = ['x1', 'y1', 'width', 'height'] as const;
		const covered = previewRects.find(({ rectangle }) =>
			sides.every((side) => Math.abs(rectangle[side] - selected[side]) <= TOLERANCE),
		);
		return covered?.part ?? -1;
	},

	setSelectedPreviewPart(this: GraphicSelection, part: number): void {
		if ((app.slidra.selectedPreviewPart ?? -1) === part) return;
		app.slidra.selectedPreviewPart = part;
		app.sectionContainer.requestReDraw();
	},

	/** The boxes of all that stays where it is while these are dragged, in twips. */
	snapRectangles(this: GraphicSelection, draggedIds: readonly number[]): Range2D[] {
		const rangeOf = ([x, y, width, height]: readonly number[]) => new Range2D(x, y, x + width, y + height);
		if (RenderManager.drawsFromObjects()) {
			const dragged = new Set(theOnesAChangeTouches(draggedIds));
			return [...objectBoxes()].flatMap(([id, box]) => (dragged.has(id) ? [] : [rangeOf(box)]));
		}
		const { ObjectRectangles: reported, OrdNum: own } = this.extraInfo ?? {};
		const boxes = Array.isArray(reported)
			? reported.filter((box) => Array.isArray(box) && box[4] !== own)
			: [];
		// On slides they come in hundredths of a millimetre.
		const unit = app.map._docLayer.isSlidra() ? app.slidra.twipsCorrection : 1;
		return boxes.map((box) => rangeOf(box.map((length) => length * unit)));
	},
};
