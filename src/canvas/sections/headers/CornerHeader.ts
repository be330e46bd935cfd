/** Where the headers of columns and rows meet. Both stand against it. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

export class CornerHeader extends CanvasSectionObject {
	override anchor = [
		[CSections.ColumnGroup.name, 'bottom', 'top'],
		[CSections.RowGroup.name, 'right', 'left'],
	] as const;
	override backgroundColor = '#f4f5f6';

	constructor() {
		super(CSections.CornerHeader.name, CSections.CornerHeader);
		this.size = [Math.round(48 * app.dpiScale), Math.round(19 * app.dpiScale)];
	}
}
