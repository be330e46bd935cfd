/** Where the bars beside a sheet meet. A click selects the whole sheet. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { selectAllAndRestoreFocus } from './selectAll';
import { readStyle } from './styles';

/**
 * Reads its two colours from the page's header style, at the start and after each change of dark
 * mode. The line colour is left for subclasses to draw with.
 */
export abstract class SheetCorner extends CanvasSectionObject {
	protected lineColor = '';

	override onInitialize(): void {
		app.map.on('darkmodechanged', this.readColors, this, this.signal);
		this.readColors();
	}

	private readColors(): void {
		readStyle('spreadsheet-header-row', (style) => {
			this.backgroundColor = style.backgroundColor;
			this.lineColor = style.borderTopColor;
		});
	}

	override onClick(): void {
		selectAllAndRestoreFocus(app.map);
	}

	override onMouseEnter(): void {
		// The cursor belongs to the whole canvas, so leaving the corner has to set it back.
		this.containerObject!.getCanvasStyle().cursor = 'pointer';
	}

	override onMouseLeave(): void {
		this.containerObject!.getCanvasStyle().cursor = 'default';
	}
}
