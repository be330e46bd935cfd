/** Where the bars of groups meet. A click selects the whole sheet, as on the corner of the headers. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { selectAllAndRestoreFocus } from '../headers/selectAll';
import { readStyle } from '../headers/styles';

export class CornerGroup extends CanvasSectionObject {
	constructor() {
		super(CSections.CornerGroup.name, CSections.CornerGroup);
	}

	override onInitialize(): void {
		app.map.on('darkmodechanged', this.readColors, this, this.signal);
		this.readColors();
	}

	private readColors(): void {
		readStyle('spreadsheet-header-row', ({ backgroundColor }) => {
			this.backgroundColor = backgroundColor;
		});
	}

	override onClick(): void {
		selectAllAndRestoreFocus(app.map);
	}

	override onMouseEnter(): void {
		this.containerObject!.getCanvasStyle().cursor = 'pointer';
	}

	override onMouseLeave(): void {
		this.containerObject!.getCanvasStyle().cursor = 'default';
	}
}
