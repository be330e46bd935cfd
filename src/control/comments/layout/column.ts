/** When cards get their places. */

import { app } from '../../../core/app';
import type { CommentSection } from '../CommentSection';
import { CardColumn } from './CardColumn';

export const column = {
	/** One pass serves all who ask for it, in the frame that they ask in. */
	update(this: CommentSection): void {
		if (this._layoutIsQueued || !this.hasList) return;
		this._layoutIsQueued = true;
		app.layoutingService.appendLayoutingTask(() => {
			this._layoutIsQueued = false;
			if (!this.signal.aborted) this.layout();
		});
		this.containerObject?.requestReDraw();
	},

	layout(this: CommentSection): void {
		this._followVisibility();
		this.followSelection();
		if (this.layOutOnPhone()) return;
		if (this.map._docLayer.isTavlo()) {
			this.placeCellCards();
			return;
		}
		this._column ??= new CardColumn(this);
		this._column.arrange();
	},
};
