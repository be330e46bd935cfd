/** The normal view of a text document: its pages one below the other, centred in one scrollable window. */

import { ViewLayoutBase } from './ViewLayoutBase';

export class ViewLayoutPennar extends ViewLayoutBase {
	override readonly type = 'ViewLayoutPennar';

	override usesSingleWindowView(): boolean {
		return true;
	}
}
