/** The groups of rows, beside their numbers. */

import { CSections } from '../../CSections';
import { GroupBase } from './GroupBase';

export class RowGroup extends GroupBase {
	override anchor = [[CSections.CornerGroup.name, 'bottom', 'top'], 'left'] as const;
	override expand = ['bottom'] as const;
	override readonly _isColumn = false;

	constructor() {
		super(CSections.RowGroup.name, CSections.RowGroup);
	}
}
