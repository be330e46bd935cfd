/** A text that is shown in another layout goes on at the page that was read. */

import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { ViewLayoutBase } from './ViewLayoutBase';

/** So much of a page must be in sight for it to be the one that is read. */
const MINIMUM_VISIBLE_FRACTION = 0.4;

export const readingPlace = {
	/** The top of the first page that is sufficiently in sight, else of the most visible one, in twips. */
	firstVisiblePageTop(this: ViewLayoutBase): number {
		const viewTop = this.documentAnchorPosition[1];
		const viewBottom = viewTop + this.frameSize.pY;
		let most = 0;
		let mostVisible = 0;
		for (const [x, y, , height] of app.file.pennar.pageRectangleList) {
			const top = this.documentToViewY(new SimplePoint(x, y));
			const bottom = this.documentToViewY(new SimplePoint(x, y + height));
			if (bottom <= top) continue;
			const fraction = (Math.min(bottom, viewBottom) - Math.max(top, viewTop)) / (bottom - top);
			if (fraction >= MINIMUM_VISIBLE_FRACTION) return y;
			if (fraction > most) {
				most = fraction;
				mostVisible = y;
			}
		}
		return mostVisible;
	},

	/** Scrolls to the page that the layout before this one showed first. */
	setStartYPosition(this: ViewLayoutBase): void {
		if (!this.isPennarLayout() || this.previousPageTop < 0) return;
		app.layoutingService.appendLayoutingTask(() => {
			const [firstPage] = app.file.pennar.pageRectangleList;
			// With the room above it.
			if (this.previousPageTop <= (firstPage?.[1] ?? 0)) {
				this.scroll(0, -this.scrollProperties.viewY);
				return;
			}
			const pageTop = new SimplePoint(this.viewedRectangle.x1, this.previousPageTop);
			this.scroll(0, this.documentToViewY(pageTop) - this.documentAnchorPosition[1]);
		});
	},
};
