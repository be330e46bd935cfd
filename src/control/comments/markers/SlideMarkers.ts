/** The markers of comments on slides, and on the pages of drawings. There are only those in sight. */

import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import { cssToTwips, twipsToCore } from '../../../geometry/units';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { Marker } from './Marker';

/**
 * Each call of place() compares the markers that exist with the cards now in sight, removes those
 * no longer needed, makes missing ones and positions all that remain. Cards are looked up by page
 * in a grouping that lasts until the list hands out another array. A finished drag comes back from
 * the marker through move(), which changes the card's data, and the list's update follows.
 */
export class SlideMarkers {
	private readonly markers = new Map<Comment, Marker>();
	/** Of these cards, and made anew when there are others. */
	private pages?: { cards: readonly Comment[]; byPart: Map<string | undefined, Comment[]> };

	constructor(private readonly list: CommentSection) {}

	place(): void {
		const { list } = this;
		const layer = list.map._docLayer;
		if (!layer.isSlidra() && !layer.isSketo()) return;
		const panes = app.activeDocument.activeLayout.getPanes();
		// Keyed by card, so one that is in sight in two panes gets a single marker, at the origin
		// of the later pane.
		const inSight = new Map(
			panes.flatMap((pane) =>
				this.cardsOnPage(pane.part)
					.filter((card) => list._isWanted(card) && isInSight(card, pane))
					.map((card) => [card, pane] as const),
			),
		);
		for (const [card, marker] of this.markers) {
			if (inSight.has(card)) continue;
			marker.remove();
			this.markers.delete(card);
		}
		for (const [card, { origin }] of inSight) {
			const marker = this.markers.get(card) ?? new Marker(card);
			this.markers.set(card, marker);
			marker.place([origin[0] / app.dpiScale, origin[1] / app.dpiScale]);
		}
	}

	remove(): void {
		for (const marker of this.markers.values()) marker.remove();
	}

	/** Answers have none of their own. */
	private cardsOnPage(part: string): Comment[] {
		const { commentList: cards } = this.list;
		// Compares the array itself, not its contents: a card pushed into the same array would go
		// unnoticed.
		if (this.pages?.cards !== cards) {
			// Placing and the test for sight read the first rectangle, so cards without one must
			// stay out.
			const roots = cards.filter((card) => card.isRootComment() && card.data.rectangles.length);
			this.pages = { cards, byPart: Map.groupBy(roots, ({ data }) => data.part) };
		}
		return this.pages.byPart.get(part) ?? [];
	}

	/** Finds a place beside the markers that stand there already. */
	freePlaceFrom([x, y]: Pair, width: number): Pair {
		const taken = this.cardsOnPage(this.list.map._docLayer.getSelectedPart()).map(
			(card) => card.data.rectangles[0],
		);
		let free = x;
		// Goes sideways only, in steps of a whole width: with 100 wide markers at 0 and 100 on the
		// same height, a wish for 0 ends at 200.
		while (taken.some(([left, top]) => Math.abs(left - free) < width / 2 && Math.abs(top - y) < width / 2)) {
			free += width;
		}
		return [free, y];
	}

	/** Moves a marker by so many CSS pixels. It stays on its page. */
	move(card: Comment, distance: Pair): void {
		const { data } = card;
		const [x, y, width, height] = data.rectangles[0];
		const page = app.activeDocument.activeLayout.getPartSize(data.part ?? '');
		// On a page 1000 wide, a marker 200 wide at 700 that is dragged by 300 stops at 800. Zero
		// wins if it is wider than the page.
		const left = Math.max(0, Math.min(x + cssToTwips(distance[0]), page.x - width));
		const top = Math.max(0, Math.min(y + cssToTwips(distance[1]), page.y - height));
		card.setData({ ...data, rectangles: [[left, top, width, height]] });
		if (!card.isLocal) this.list.sendPlace(card);
		this.list.update();
	}
}

/**
 * Both sides are in core pixels; merely touching the pane's edge doesn't count.
 */
function isInSight({ data }: Comment, { area: { min, max } }: Pane): boolean {
	const [x, y, width, height] = data.rectangles[0].map(twipsToCore);
	return x < max.x && x + width > min.x && y < max.y && y + height > min.y;
}
