/** The cards in a column beside the document: each at the height of what it is about, or below the one before it. */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { anchorOf } from '../records/CommentData';

/** CSS pixels. */
const CARD_WIDTH = 260;
const GAP = 20;
const REPLY_GAP = 2;
const END_MARGIN = 8;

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
		this.followSelection();
		this.placeMarkers();
		if (this.map._docLayer.isTavlo()) {
			this.placeCellCards();
			return;
		}
		const [width, height] = [this.containerObject!.getWidth(), this.containerObject!.getHeight()].map(
			(length) => length / app.dpiScale,
		);
		const documentEnd = new SimplePoint(app.activeDocument.fileSize.x, 0).vX / app.dpiScale;
		const x = Math.min(documentEnd + GAP, width - CARD_WIDTH - END_MARGIN);
		let below = Number.NEGATIVE_INFINITY;
		for (const card of this.commentList) {
			const isShown = this.isCardShown(card);
			const [left, top] = anchorOf(card.data);
			const anchor = new SimplePoint(left, top);
			const y = Math.max(below, anchor.vY / app.dpiScale);
			if (isShown) below = y + card.height + (this._endsThread(card) ? GAP : REPLY_GAP);
			card.place(isShown && y < height && y + card.height > 0 ? [x, y] : undefined);
		}
	},

	_endsThread(this: CommentSection, card: Comment): boolean {
		return this.commentList[this.commentList.indexOf(card) + 1]?.isRootComment() ?? true;
	},
};
