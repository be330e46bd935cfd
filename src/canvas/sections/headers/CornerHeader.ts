/** Where the headers of columns and rows meet. Both stand against it. */

import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import { CSections } from '../../CSections';
import { SheetCorner } from './SheetCorner';

export class CornerHeader extends SheetCorner {
	override anchor = [
		[CSections.ColumnGroup.name, 'bottom', 'top'],
		[CSections.RowGroup.name, 'right', 'left'],
	] as const;

	constructor() {
		super(CSections.CornerHeader.name, CSections.CornerHeader);
		this.size = headerSize();
	}

	/** The window may have another pixel ratio: all that stands beside the corner moves. */
	override onResize(): void {
		const size = headerSize();
		if (size.join() === this.size.join()) return;
		this.size = size;
		this.containerObject?.reNewAllSections();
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
