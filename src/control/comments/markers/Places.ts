/**
 * What comments are about, from the top of the document down. A frame and a move of the mouse ask for a small part of
 * it, and find that by halves, however many comments there are.
 */

import type { Quad } from '../../../geometry/SimpleRectangle';
import type { Comment } from '../Comment';

export interface Place {
	card: Comment;
	/** In a text one line of it, in twips; in a sheet its first cell and how many there are. */
	area: Quad;
}

export class Places {
	private readonly places: readonly Place[];
	/** Of the highest one. */
	private readonly height: number;

	constructor(places: Place[]) {
		this.places = places.sort((a, b) => a.area[1] - b.area[1]);
		this.height = places.reduce((height, { area }) => Math.max(height, area[3]), 0);
	}

	/** Those that lie, at least in part, between two heights. */
	*between(top: number, bottom: number): Generator<Place> {
		for (let at = this.firstFrom(top - this.height); at < this.places.length; at++) {
			const place = this.places[at];
			const [, y, , height] = place.area;
			if (y >= bottom) return;
			if (y + height > top) yield place;
		}
	}

	/** Those around a point. */
	*at(x: number, y: number): Generator<Place> {
		for (const place of this.between(y, y + 1)) {
			const [left, , width] = place.area;
			if (x >= left && x < left + width) yield place;
		}
	}

	private firstFrom(y: number): number {
		let [low, high] = [0, this.places.length];
		while (low < high) {
			const middle = (low + high) >> 1;
			if (this.places[middle].area[1] < y) low = middle + 1;
			else high = middle;
		}
		return low;
	}
}
