/*
 * Puts handles around the selected objects, and makes a drag or an arrow key on one of them size
 * the selection. Both ways ask `canBeResized` first, then try `ScalingInSpaceInteraction`, and
 * take `ScalingInteraction` where `begin` gives nothing. A drag gets the interaction to run, while
 * a key finishes it at once. The objects are read anew from the selection at each call.
 */
import type { Matrix2D } from '../../geometry/Matrix2D';
import type { XY } from '../../geometry/XY';
import { ScalingInSpaceInteraction } from '../drags/inSpace';
import type { SelectionInteraction } from '../drags/SelectionInteraction';
import { ScalingInteraction } from '../drags/scaling';
import { pictureToCrop } from './crop/cropTo';
import { framingMapping, framingOf } from './framing';
import { HandleGroup } from './HandleGroup';
import { HandleLook } from './HandleLook';
import { canBeResized } from './permissions';
import type { SelectionHandle } from './SelectionHandle';

/** The eight around the selection: they size it. */
export class FramingHandles extends HandleGroup {
	override readonly name = 'framing';

	override isShown(): boolean {
		return !this.selection.showsPoints() && !pictureToCrop();
	}

	override handles(): SelectionHandle[] {
		return framingOf(this.objectIds);
	}

	/** The frame turns with the objects. */
	override place(_shown: readonly SelectionHandle[], change: Matrix2D): SelectionHandle[] {
		// The change is applied after the frame's own mapping. Without a mapping `framingOf` gets
		// undefined, as from `handles`.
		return framingOf(this.objectIds, framingMapping(this.objectIds)?.then(change));
	}

	override shape(context: CanvasRenderingContext2D, { turnedBy }: SelectionHandle, grown: number): string {
		return HandleLook.lay(context, 'framing', grown, turnedBy);
	}

	override interactionFor(handle: SelectionHandle): SelectionInteraction | undefined {
		if (!canBeResized(this.objectIds)) return undefined;
		return (
			ScalingInSpaceInteraction.begin(this.objectIds, handle) ??
			new ScalingInteraction(this.objectIds, handle)
		);
	}

	/** Gives where the handle has landed: it stops before the selection is too small to be seen. */
	override moveByKey(handle: SelectionHandle, towards: XY, event: KeyboardEvent): XY | undefined {
		if (!canBeResized(this.objectIds)) return undefined;
		const to = HandleGroup.steppedBy(handle, towards, event);
		const inSpace = ScalingInSpaceInteraction.begin(this.objectIds, handle);
		if (inSpace) {
			inSpace.exactlyAsTold().finish(to, event);
			return to;
		}
		const scaling = new ScalingInteraction(this.objectIds, handle).exactlyAsTold();
		scaling.finish(to, event);
		// The scaling may have stopped short of `to`, so the place comes from what it really did
		// to the handle's point; `to` serves where there is no transformation.
		return scaling.transformation()?.apply(handle.point.x, handle.point.y) ?? to;
	}
}
