/** What the headers of columns and of rows have in common. */

import { CanvasSectionObject } from '../../CanvasSectionObject';

export abstract class Header extends CanvasSectionObject {
	override backgroundColor = '#f4f5f6';

	/** Other entries are in sight, or selected. */
	_updateCanvas(): void {
		this.containerObject?.requestReDraw();
	}
}
