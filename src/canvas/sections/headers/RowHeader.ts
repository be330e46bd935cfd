/** The numbers of the rows, beside the cells. */

import { CSections } from '../../CSections';
import { Header } from './Header';

export class RowHeader extends Header {
	override anchor = [
		[CSections.CornerHeader.name, 'bottom', 'top'],
		[CSections.RowGroup.name, 'right', 'left'],
	] as const;
	override expand = ['top', 'bottom'] as const;
	override readonly _isColumn = false;
	override readonly _headerMenuID = 'row-header-menu';

	constructor() {
		super(CSections.RowHeader.name, CSections.RowHeader);
	}

	protected override nameOf(index: number): string {
		return String(index + 1);
	}
}
