/** Where the headers of columns and rows meet. Both stand against it. A click selects the whole sheet. */

import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { selectAllAndRestoreFocus } from './selectAll';
import { readStyle } from './styles';

export class CornerHeader extends CanvasSectionObject {
	override anchor = [
		[CSections.ColumnGroup.name, 'bottom', 'top'],
		[CSections.RowGroup.name, 'right', 'left'],
	] as const;

	private lineColor = '';

	constructor() {
		super(CSections.CornerHeader.name, CSections.CornerHeader);
		this.size = headerSize();
	}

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

	/** The window may have another pixel ratio: all that stands beside the corner moves. */
	override onResize(): void {
		const size = headerSize();
		if (size.join() === this.size.join()) return;
		this.size = size;
		this.containerObject?.reNewAllSections();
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

	/** Towards the headers, which stand a line's width away. */
	override onDraw(): void {
		const [width, height] = this.size;
		const line = this.getLineWidth();
		this.context.fillStyle = this.lineColor;
		this.context.fillRect(width, 0, line, height);
		this.context.fillRect(0, height, width, line);
	}
}

/** The width of the row header and the height of the column header, in core pixels. */
export function headerSize(): Pair {
	return [Math.round(48 * app.dpiScale), Math.round(19 * app.dpiScale)];
}
