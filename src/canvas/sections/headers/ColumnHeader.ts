/** The letters of the columns, above the cells. */

import { columnName } from '../../../geometry/sheet/columnName';
import { CSections } from '../../CSections';
import { Header } from './Header';

export class ColumnHeader extends Header {
	override anchor = [
		[CSections.ColumnGroup.name, 'bottom', 'top'],
		[CSections.CornerHeader.name, 'right', 'left'],
	] as const;
	override expand = ['right'] as const;
	override readonly _isColumn = true;
	override readonly _headerMenuID = 'col-header-menu';

	constructor() {
		super(CSections.ColumnHeader.name, CSections.ColumnHeader);
	}

	protected override nameOf(index: number): string {
		return columnName(index);
	}
}
