/**
 * The handles of one kind that a selection has. Every decision about them is the group's; what a group doesn't say is here.
 * The section makes its groups anew whenever the objects are others. Places are twips of the page.
 */

import type { Matrix2D } from '../../geometry/Matrix2D';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Held, SelectionInteraction } from '../drags/SelectionInteraction';
import { stepFor } from '../keys/EditSteps';
import { objectOf } from '../objects/page';
import type { SelectionSection } from '../section/SelectionSection';
import type { SelectionHandle } from './SelectionHandle';

export abstract class HandleGroup {
	abstract readonly name: string;

	constructor(protected readonly selection: SelectionSection) {}

	protected get objectIds(): readonly number[] {
		return this.selection.selectedObjects();
	}

	/** Nothing while several are selected. */
	protected get object(): VectorEntry | undefined {
		const [only, ...others] = this.objectIds;
		return others.length ? undefined : objectOf(only);
	}

	handles(): SelectionHandle[] {
		return [];
	}

	/** The objects are others now: what is open goes by them. */
	followTheObjects(): void {}

	/** Hidden handles can't be reached, but the frame of the selection still goes by them. */
	isShown(): boolean {
		return true;
	}

	/** Adds the figure to the path, around (0, 0) in core pixels, and gives its fill. */
	shape(_context: CanvasRenderingContext2D, _handle: SelectionHandle, _grown: number): string {
		return '';
	}

	/** Beneath its handles. The context's unit is a twip of the page. */
	paint(_context: CanvasRenderingContext2D, _shown: readonly SelectionHandle[]): void {}

	/** What will be, once the server has answered for a handle that was let go. */
	outline(): readonly PathPolygon[] | undefined {
		return undefined;
	}

	// --- The mouse

	/** Half the width of the box in which a press takes a handle, in core pixels. */
	reachOf(usual: number): number {
		return usual;
	}

	/** Whether it takes a press there that has met no handle. */
	takesAPress(_at: XY): boolean {
		return false;
	}

	/** What a drag from the handle does. */
	interactionFor(_handle: SelectionHandle, _at: XY): SelectionInteraction | undefined {
		return undefined;
	}

	/** Of the mouse, where it takes presses and has no handle. */
	cursorForThePlace(): string {
		return 'pointer';
	}

	/** What a drag does from a place that it takes presses at. */
	interactionForThePlace(_at: XY): SelectionInteraction | undefined {
		return undefined;
	}

	/** The button has come up again in the same place. */
	letGoWhereItWasPressed(_handle: SelectionHandle): void {}

	/** A click at a place that it takes presses at. */
	answersTheClick(_at: XY): boolean {
		return false;
	}

	/** By a right press on the handle. */
	opensItsMenu(_handle: SelectionHandle): boolean {
		return false;
	}

	/** By one beside all handles. */
	opensAMenuAt(_at: XY): boolean {
		return false;
	}

	/** Whether the handle stays where it is while the objects are moved or scaled. */
	keepsItsPlace(_handle: SelectionHandle): boolean {
		return false;
	}

	/**
	 * Where its handles stand while the objects are changed; nothing when they simply go along. `shown` are all that are
	 * shown, as far as they have gone along.
	 */
	place(_shown: readonly SelectionHandle[], _change: Matrix2D): readonly SelectionHandle[] | undefined {
		return undefined;
	}

	/** All handles while this one is dragged to a place. `ortho`: Shift is held. */
	handlesDuring(
		_handle: SelectionHandle,
		_at: SimplePoint,
		_known: readonly SelectionHandle[],
		_ortho?: boolean,
	): readonly SelectionHandle[] | undefined {
		return undefined;
	}

	/** As near to the place as the handle may go. `held` are the keys during a drag, which hold it to a way or to steps. */
	holdInside(_handle: SelectionHandle, at: XY, _held?: Held): XY {
		return at;
	}

	/** Thin lines that show what the object would be with the handle there. */
	ghost(_handle: SelectionHandle, _at: SimplePoint, _ortho?: boolean): readonly PathPolygon[] | undefined {
		return undefined;
	}

	/** What else shows while the handle is dragged. */
	paintDuring(_context: CanvasRenderingContext2D, _handle: SelectionHandle, _at: SimplePoint): void {}

	/** Tells the server where the handle was left. `ortho`: Shift was held. */
	handOver(_handle: SelectionHandle, _to: SimplePoint, _ortho: boolean): void {}

	// --- The keyboard, which is on one of its handles

	/** Gives the handle's new place, so that the view can follow. */
	moveByKey(_handle: SelectionHandle, _towards: XY, _event: KeyboardEvent): XY | undefined {
		return undefined;
	}

	/** Enter, Space or 0. True when it has done something. */
	pressByKey(_handle: SelectionHandle, _event: KeyboardEvent): boolean {
		return false;
	}

	/** For groups to whose handles a click does the same. */
	protected pressLikeAClick(handle: SelectionHandle, { key }: KeyboardEvent): boolean {
		const isPress = key === 'Enter' || key === ' ';
		if (isPress) this.letGoWhereItWasPressed(handle);
		return isPress;
	}

	/** Delete, while the keyboard is on it. False where the key is for the object. */
	deleteThePoint(_handle: SelectionHandle): boolean {
		return false;
	}

	static steppedBy({ point }: SelectionHandle, towards: XY, event: KeyboardEvent): SimplePoint {
		const step = stepFor(event);
		return new SimplePoint(point.x + towards.x * step, point.y + towards.y * step);
	}
}
