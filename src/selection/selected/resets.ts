/**
 * Nothing is selected any more, by the server's word or as the document is drawn in another way. Also what drags of the
 * selection line up with.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Range2D } from '../../geometry/Range2D';
import type { GraphicSelection } from '../GraphicSelection';
import { objectBoxes } from '../objects/boxes';
import { theOnesAChangeTouches } from '../objects/nesting';

export const resets = {
	/** The server has nothing selected. */
	resetSelectionRanges(this: GraphicSelection): void {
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
		this.rectangle = undefined;
		this.selectObjects([]);
		this.updateSelectionSection();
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
