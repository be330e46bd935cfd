/** When cards get their places, and where: beside the page, beside their cell, or in the phone's wizard. */

import { app } from '../../../core/app';
import type { CommentSection } from '../CommentSection';
import { CardColumn } from './CardColumn';

export class CardLayout {
	private isQueued = false;
	/** In all but spreadsheets. */
	private column?: CardColumn;

	constructor(private readonly list: CommentSection) {}

	/** Places the cards once for all who ask for it, in the frame that they ask in. */
	queue(): void {
		const { list } = this;
		// Nothing is laid out before there is a list.
		if (this.isQueued || !list.hasList) return;
		this.isQueued = true;
		app.layoutingService.appendLayoutingTask(() => {
			this.isQueued = false;
			if (!list.signal.aborted) this.arrange();
		});
		list.containerObject?.requestReDraw();
	}

	/** Places them at once, for who needs them in their places. */
	arrange(): void {
		const { list } = this;
		list._followVisibility();
		list.followSelection();
		if (list.phone) list.phone.update();
		else if (list.map._docLayer.isTavlo()) list.cellCards.place();
		else {
			this.column ??= new CardColumn(list);
			this.column.arrange();
		}
	}

	/** There is no room beside the page: an open card covers words. */
	get isOverText(): boolean {
		return this.column?.isCollapsed ?? false;
	}

	/** Keeps the column beside a view that has moved. */
	follow(): void {
		this.column?.follow();
	}

	remove(): void {
		this.column?.remove();
	}
}
