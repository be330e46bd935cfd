/** A sheet in one scrollable window. It begins in the corner, however small it is. */

import type { Pair } from '../../geometry/SimplePoint';
import { ViewLayoutBase } from './ViewLayoutBase';

export class ViewLayoutTavlo extends ViewLayoutBase {
	override readonly type = 'ViewLayoutTavlo';

	override usesSingleWindowView(): boolean {
		return true;
	}

	override getCenteringOffset(): Pair {
		return [0, 0];
	}
}
