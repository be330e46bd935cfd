/** The normal view of a text document: its pages one below the other, centred in one scrollable window. */

import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { ViewLayoutBase } from './ViewLayoutBase';

export class ViewLayoutPennar extends ViewLayoutBase {
	override readonly type = 'ViewLayoutPennar';

	override usesSingleWindowView(): boolean {
		return true;
	}

	override isPennarLayout(): boolean {
		return true;
	}

	override ensureViewSizeCoversComments(extraWidth: number): void {
		const { pX, pY } = this.getBaseViewSize();
		const size = SimplePoint.fromCorePixels([pX + extraWidth, pY]);
		if (size.equals(this.viewSize.toArray())) return;
		this.viewSize = size;
		this.updateViewData();
	}

	/** On a page that runs from right to left, comments come first. */
	override getCenteringOffset(): Pair {
		const [x, y] = super.getCenteringOffset();
		const isMirrored = document.documentElement.dir === 'rtl';
		return [isMirrored ? x + this.viewSize.pX - this.getBaseViewSize().pX : x, y];
	}
}
