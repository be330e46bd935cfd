/** Drags one handle by itself. What comes of it the server works out; until then thin lines show what can be known. */

import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import type { HandleGroup } from '../handles/HandleGroup';
import type { SelectionHandle } from '../handles/SelectionHandle';
import type { Held, SelectionInteraction } from './SelectionInteraction';

/**
 * The group decides what a drag of this handle means. Each move keeps two results, the place the
 * group allows and whether Shift is down, and the outline, the handles and the painting are worked
 * out from these alone. Before the first move the handle counts as lying at its own point.
 */
export class ShapingInteraction implements SelectionInteraction {
	private at: SimplePoint;
	private ortho = false;

	constructor(
		private readonly group: HandleGroup,
		private readonly handle: SelectionHandle,
	) {
		this.at = handle.point;
	}

	move(to: XY, held: Held): void {
		const { x, y } = this.group.holdInside(this.handle, to, held);
		this.at = new SimplePoint(x, y);
		this.ortho = held.shiftKey;
	}

	/** The objects themselves stay as they are. */
	transformation(): undefined {}

	outline(): readonly PathPolygon[] | undefined {
		return this.group.ghost(this.handle, this.at, this.ortho);
	}

	/**
	 * A group may answer with a whole set of its own. Otherwise the handle with the dragged one's
	 * name is replaced by a copy at the new place, so the known handles stay unchanged.
	 */
	handles(known: readonly SelectionHandle[]): readonly SelectionHandle[] {
		const { group, handle, at, ortho } = this;
		const during = group.handlesDuring(handle, at, known, ortho);
		return during ?? known.map((each) => (each.name === handle.name ? { ...each, point: at } : each));
	}

	paint(context: CanvasRenderingContext2D): void {
		this.group.paintDuring(context, this.handle, this.at);
	}

	/**
	 * Moving first holds the last place inside too. A handle that ends on its old point sends
	 * nothing.
	 */
	finish(to: XY, held: Held): void {
		this.move(to, held);
		if (!this.at.equals(this.handle.point.toArray()))
			this.group.handOver(this.handle, this.at, held.shiftKey);
	}
}
