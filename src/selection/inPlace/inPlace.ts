/** An object that is open in its place: a chart, a formula or a spreadsheet, with all around it darkened. */

import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { SelectionInfo } from '../../protocol/objects/selection';
import type { RawRectangle } from '../../protocol/rectangles';
import type { GraphicSelection } from '../GraphicSelection';

export const inPlace = {
	/** The server has opened the selected object, or tells again of its frame. */
	beginInPlace(this: GraphicSelection, area: RawRectangle, info?: SelectionInfo): void {
		this.inPlaceMath = info?.isMathObject === true;
		this.inPlaceTavlo = info?.isTavloObject === true;
		this.inPlaceArea = area;
		if (this.inPlaceObject === undefined) {
			this.inPlaceObject = this.selectedObjectIDs[0];
			this.pressedOutside = undefined;
		}
		this.showInPlaceFrame();
	},

	/** The server has left it. */
	endInPlace(this: GraphicSelection): void {
		this.leftInPlace = this.inPlaceObject;
		this.inPlaceObject = undefined;
		this.inPlaceArea = undefined;
		this.inPlaceActive = false;
		this.inPlaceMath = false;
		this.inPlaceTavlo = false;
		this.darkOverlayRectangle = undefined;
		this.updateSelectionSection();
	},

	/** Its frame stands for the selection. */
	showInPlaceFrame(this: GraphicSelection): void {
		if (!this.inPlaceArea) return;
		this.placeReport(this.inPlaceArea, { id: 'inplace', uniqueIds: [] });
		this.inPlaceTileOffset = this.tileTwipsOffset;
		this.selectionAngle = 0;
		this.inPlaceActive = true;
	},

	renderDarkOverlay(this: GraphicSelection, rectangle: SimpleRectangle): void {
		this.darkOverlayRectangle = rectangle;
	},

	refreshDarkOverlay(this: GraphicSelection): void {},

	hasDarkOverlay(this: GraphicSelection): boolean {
		return false;
	},
};
