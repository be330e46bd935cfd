/** A ring of tiles around one pane of the view, counted in columns and rows. Pre-fetching makes it wider and wider. */

import { Bounds } from '../../geometry/Bounds';

export class PaneBorder {
	/** How many rings lie between this one and the pane. */
	index = -1;

	/** From the pane's own tiles. Along an axis on which it doesn't scroll, nothing comes into view. */
	constructor(
		private readonly bounds: Bounds,
		private readonly isXFixed: boolean,
		private readonly isYFixed: boolean,
	) {
		this.grow();
	}

	grow(): void {
		const { min, max } = this.bounds;
		if (!this.isXFixed) {
			min.x--;
			max.x++;
		}
		if (!this.isYFixed) {
			min.y--;
			max.y++;
		}
		this.index++;
	}

	/** The side below comes first, as people read on. The corners belong to two sides. */
	get sides(): Bounds[] {
		const { min, max } = this.bounds;
		const sides: Bounds[] = [];
		if (!this.isYFixed) sides.push(new Bounds([min.x, max.y], max), new Bounds(min, [max.x, min.y]));
		if (!this.isXFixed) sides.push(new Bounds([max.x, min.y], max), new Bounds(min, [min.x, max.y]));
		return sides;
	}
}
