/** The markers of comments on slides, and on the pages of drawings. There are only those in sight. */

import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import { cssToTwips, twipsToCore } from '../../../geometry/units';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { Marker } from './Marker';

/**
 * Keeps one marker for each root comment whose first rectangle lies in a visible pane, and moves a
 * comment when its marker is dragged. placeMarkers works out which cards are in sight and then
 * brings the section's `_markers` map in line with that. Placing and the search for a free spot
 * both read the per-page lists of `_cardsOnPage`.
 */
export const slideMarkers = {
	placeMarkers(this: CommentSection): void {
		if (!this.map._docLayer.isSlidra() && !this.map._docLayer.isSketo()) return;
		const panes = app.activeDocument.activeLayout.getPanes();
		// A card that is in sight in two panes comes twice; the Map keeps the later pane, so there
		// is still one marker for it.
		const inSight = new Map(
			panes.flatMap((pane) =>
				this._cardsOnPage(pane.part)
					.filter((card) => this.show && (this.showResolved || !card.data.resolved) && isInSight(card, pane))
					.map((card) => [card, pane] as const),
			),
		);
		for (const [card, marker] of this._markers) {
			if (inSight.has(card)) continue;
			marker.remove();
			this._markers.delete(card);
		}
		for (const [card, { origin }] of inSight) {
			const marker = this._markers.get(card) ?? new Marker(card);
			this._markers.set(card, marker);
			marker.place([origin[0] / app.dpiScale, origin[1] / app.dpiScale]);
		}
	},

	/** Answers have none of their own. */
	_cardsOnPage(this: CommentSection, part: string): Comment[] {
		// The grouping holds as long as commentList is the very same array. A changed list has to
		// be a new array, or the old groups stay.
		if (this._pages?.cards !== this.commentList) {
			const roots = this.commentList.filter((card) => card.isRootComment() && card.data.rectangles.length);
			this._pages = { cards: this.commentList, byPart: Map.groupBy(roots, ({ data }) => data.part) };
		}
		return this._pages.byPart.get(part) ?? [];
	},

	/** Beside the markers that stand there already. */
	freePlaceFrom(this: CommentSection, [x, y]: Pair, width: number): Pair {
		const taken = this._cardsOnPage(this.map._docLayer.getSelectedPart()).map(
			(card) => card.data.rectangles[0],
		);
		let free = x;
		// With a width of 100 and markers at 0 and 100 in this row, a start at 0 is pushed to 100
		// and then to 200.
		while (taken.some(([left, top]) => Math.abs(left - free) < width / 2 && Math.abs(top - y) < width / 2)) {
			free += width;
		}
		return [free, y];
	},

	/** Somebody has dragged it so many CSS pixels away. It stays on its page. */
	moveMarker(this: CommentSection, card: Comment, distance: Pair): void {
		const { data } = card;
		const [x, y, width, height] = data.rectangles[0];
		const page = app.activeDocument.activeLayout.getPartSize(data.part ?? '');
		// The whole marker stays on the page: 200 wide at 700 on a page of 1000, a drag by 300
		// ends at 800, not 1000.
		const left = Math.max(0, Math.min(x + cssToTwips(distance[0]), page.x - width));
		const top = Math.max(0, Math.min(y + cssToTwips(distance[1]), page.y - height));
		card.setData({ ...data, rectangles: [[left, top, width, height]] });
		if (card.isLocal) card.data.position = [left, top];
		else this.sendPlace(card, [left, top]);
		this.update();
	},
};

function isInSight({ data }: Comment, { area: { min, max } }: Pane): boolean {
	const [x, y, width, height] = data.rectangles[0].map(twipsToCore);
	return x < max.x && x + width > min.x && y < max.y && y + height > min.y;
}
