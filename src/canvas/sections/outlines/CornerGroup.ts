/** Where the bars of groups meet. */

import { CSections } from '../../CSections';
import { SheetCorner } from '../headers/SheetCorner';

export class CornerGroup extends SheetCorner {
	constructor() {
		super(CSections.CornerGroup.name, CSections.CornerGroup);
	}
}
