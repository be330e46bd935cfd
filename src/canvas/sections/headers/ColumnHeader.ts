/** The letters of the columns, above the cells. */

import { app } from '../../../core/app';
import { CSections } from '../../CSections';
import { Header } from './Header';

export class ColumnHeader extends Header {
	override anchor = [
		[CSections.ColumnGroup.name, 'bottom', 'top'],
		[CSections.CornerHeader.name, 'right', 'left'],
	] as const;
	override expand = ['right'] as const;

	constructor() {
		super(CSections.ColumnHeader.name, CSections.ColumnHeader);
		this.size[1] = Math.round(19 * app.dpiScale);
	}
}
