/** One slide of a presentation, or one page of a drawing, centred in one scrollable window. */

import { ViewLayoutBase } from './ViewLayoutBase';

export class ViewLayoutSlidra extends ViewLayoutBase {
	override readonly type = 'ViewLayoutSlidra';

	override usesSingleWindowView(): boolean {
		return true;
	}
}
