/** Sizes what is selected, by one of the handles around it. */

import { scaledByHandle } from '../../geometry/handles/scaling';
import type { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { XY } from '../../geometry/XY';
import { framingMapping, placeOfKind } from '../handles/framing';
import { keepsTheRatioAlways } from '../handles/permissions';
import type { SelectionHandle } from '../handles/SelectionHandle';
import { transformObjects } from './moving';
import type { Held, SelectionInteraction } from './SelectionInteraction';
import { type Lines, SelectionSnap } from './SelectionSnap';

/** Twips: nothing can be made so small that nobody gets hold of it again. */
export const LEAST_SIDE = 15;

export class ScalingInteraction implements SelectionInteraction {
	private readonly isHeldToItsRatio: boolean;
	private change?: Matrix2D;
	protected isExact = false;
	readonly snap: SelectionSnap;

	constructor(
		protected readonly objectIds: readonly number[],
		private readonly handle: SelectionHandle,
	) {
		this.isHeldToItsRatio = keepsTheRatioAlways(objectIds);
		this.snap = new SelectionSnap(objectIds);
	}

	/** For keys, where Shift asks for a longer way. */
	exactlyAsTold(): this {
		this.isExact = true;
		return this;
	}

	move(to: XY, held: Held): void {
		// Others may have moved it since the press.
		const square = framingMapping(this.objectIds);
		const place = placeOfKind(this.handle.kind);
		if (!square || !place) return;
		this.snap.forget();
		const keepsRatio = this.keepsRatio(held);
		const further = this.isExact || keepsRatio ? { x: 0, y: 0 } : this.linedUp(square, place, to, held);
		const end = { x: to.x + further.x, y: to.y + further.y };
		this.change = this.changeBy(square, place, end, keepsRatio);
	}

	protected keepsRatio({ shiftKey }: Held): boolean {
		return this.isHeldToItsRatio || (shiftKey && !this.isExact);
	}

	protected changeBy(square: Matrix2D, place: XY, to: XY, keepsRatio: boolean): Matrix2D | undefined {
		return scaledByHandle(square, place, to, { keepsRatio, least: LEAST_SIDE });
	}

	/** Only upright sides can lie on a line with others. */
	private linedUp({ b, c }: Matrix2D, place: XY, to: XY, held: Held): XY {
		if (b || c) return { x: 0, y: 0 };
		const isMoved = (at: number): Lines => [at !== 0.5, false, false];
		return this.snap.look(new Range2D(to.x, to.y, to.x, to.y), held, isMoved(place.x), isMoved(place.y));
	}

	transformation(): Matrix2D | undefined {
		return this.change;
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		if (this.change) this.handOver(this.change);
	}

	protected handOver(change: Matrix2D): void {
		transformObjects(this.objectIds, change);
	}
}
