/** The numbers of the rows, beside the cells. */

import { app } from '../../../core/app';
import { CSections } from '../../CSections';
import { Header } from './Header';

export class RowHeader extends Header {
	override anchor = [
		[CSections.CornerHeader.name, 'bottom', 'top'],
		[CSections.RowGroup.name, 'right', 'left'],
	] as const;
	override expand = ['top', 'bottom'] as const;

	constructor() {
		super(CSections.RowHeader.name, CSections.RowHeader);
		this.size[0] = Math.round(48 * app.dpiScale);
	}
}
