/** The groups of columns, above their letters. */

import { CSections } from '../../CSections';
import { GroupBase } from './GroupBase';

export class ColumnGroup extends GroupBase {
	override anchor = ['top', [CSections.CornerGroup.name, 'right', 'left']] as const;
	override expand = ['right'] as const;
	override readonly _isColumn = true;

	constructor() {
		super(CSections.ColumnGroup.name, CSections.ColumnGroup);
	}
}
