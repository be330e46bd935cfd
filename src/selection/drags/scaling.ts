/** Sizes what is selected, by one of the handles around it. */

import { scaledByHandle } from '../../geometry/handles/scaling';
import type { Matrix2D } from '../../geometry/Matrix2D';
import type { Way } from '../contexts/ClassicContext';
import { framingMapping, placeOfKind } from '../handles/framing';
import { keepsTheRatioAlways } from '../handles/permissions';
import type { SelectionHandle } from '../handles/SelectionHandle';
import { transformObjects } from './moving';
import type { Held, SelectionInteraction } from './SelectionInteraction';

/** Twips: nothing can be made so small that nobody gets hold of it again. */
const LEAST = 15;

export class ScalingInteraction implements SelectionInteraction {
	private readonly square: Matrix2D | undefined;
	private readonly isHeldToItsRatio: boolean;
	private change?: Matrix2D;
	private isExact = false;

	constructor(
		private readonly objectIds: readonly number[],
		private readonly handle: SelectionHandle,
	) {
		this.square = framingMapping(objectIds);
		this.isHeldToItsRatio = keepsTheRatioAlways(objectIds);
	}

	/** For keys, where Shift asks for a longer way. */
	exactlyAsTold(): this {
		this.isExact = true;
		return this;
	}

	move(to: Way, { shiftKey }: Held): void {
		const place = placeOfKind(this.handle.kind);
		const keepsRatio = this.isHeldToItsRatio || (shiftKey && !this.isExact);
		this.change =
			this.square && place && scaledByHandle(this.square, place, to, { keepsRatio, least: LEAST });
	}

	transformation(): Matrix2D | undefined {
		return this.change;
	}

	finish(to: Way, held: Held): void {
		this.move(to, held);
		if (this.change) transformObjects(this.objectIds, this.change);
	}
}
