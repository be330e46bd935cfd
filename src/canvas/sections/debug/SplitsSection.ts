/** Marks the edges of the panes of a sheet whose first columns or rows stay in place. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

export class SplitsSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	constructor() {
		super(CSections.Debug.Splits.name, CSections.Debug.Splits);
	}

	override onDraw(): void {
		const { context } = this;
		context.strokeStyle = 'red';
		context.lineWidth = 2 * app.dpiScale;
		this.mirrorOnRTLSheet();
		for (const { area, origin } of app.activeDocument.activeLayout.getPanes()) {
			const [x, y, width, height] = area.toRectangle();
			context.strokeRect(x + origin[0] - this.myTopLeft[0], y + origin[1] - this.myTopLeft[1], width, height);
		}
	}
}
