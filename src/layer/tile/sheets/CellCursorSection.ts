/** The frame around the cell in which this view writes. */

import { CanvasSectionObject } from '../../../canvas/CanvasSectionObject';
import { CSections } from '../../../canvas/CSections';
import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';

/** CSS pixels. */
const WIDTH = 2;

export class CellCursorSection extends CanvasSectionObject {
	override zIndex: number = CSections.CellCursor.zIndex;
	override processingOrder: number = CSections.CellCursor.processingOrder;
	override drawingOrder: number = CSections.CellCursor.drawingOrder;
	override documentObject = true;
	override interactable = false;
	override showSection = false;

	constructor() {
		super(CSections.CellCursor.name);
	}

	override onDraw(): void {
		const { context, size } = this;
		const width = WIDTH * app.roundedDpiScale;
		context.strokeStyle = themeColor('--color-primary');
		context.lineWidth = width;
		// A stroke is centred on its path, so the path runs half a width outside the cell and the
		// frame covers none of it. At a scale of 2 the width is 4: a cell 100 wide gets a path
		// from -2 to 102, inked from -4 to 0 and from 100 to 104.
		context.strokeRect(-width / 2, -width / 2, size[0] + width, size[1] + width);
	}
}
