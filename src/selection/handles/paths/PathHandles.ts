/*
 * Ties the handles of the selection to one PathEditing over the path of the selected object. What
 * is shown is read from the editor, and what mouse, keys and menus do goes through it to the
 * ObjectPathSink. The mode in `selection.pathPoints` decides whether the points show, and whether
 * a press beside them adds a point or carries a polygon. Handle names hold indices of the path as
 * it was when the editor was made, so a name goes through `nameNow` before `travel` gets it, while
 * the editor itself takes the old names.
 */
import { isClosed, type PathPolygon } from '../../../geometry/paths/PathGeometry';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import { ShapingInteraction } from '../../drags/shaping';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { boxOfAll } from '../../objects/boxes';
import { objectHitAt } from '../../objects/hits';
import { HandleGroup } from '../HandleGroup';
import { HandleLook } from '../HandleLook';
import type { SelectionHandle } from '../SelectionHandle';
import { PointAddition, PolygonDrag } from './drags';
import { editedPath, ObjectPathSink } from './objectPath';
import { lineReach, namesAPoint, PathEditing, POINT } from './PathEditing';
import { openPointMenu } from './pointMenu';

/** Framing handles: a new point goes into the nearest line that isn't further away. */
const REACH_OF_ADDITIONS = 6;

/** The points of the selected path, and the weights that bend its curves, while people have them shown. */
export class PathHandles extends HandleGroup {
	override readonly name = 'path';
	/**
	 * PathEditing calls the first function in its constructor, to keep the path that the names
	 * refer to, so `objectIds` must be there by then. Later calls look the path up anew and see
	 * changes made since.
	 */
	private readonly editing = new PathEditing(
		() => editedPath(this.objectIds),
		new ObjectPathSink(this.objectIds[0]),
	);

	override isShown(): boolean {
		return this.selection.pathPoints.areShown() && this.hasAPath();
	}

	/**
	 * Doesn't depend on the mode. Several objects, an empty path or an object that can't be
	 * resized count as no path.
	 */
	hasAPath(): boolean {
		return editedPath(this.objectIds) !== undefined;
	}

	override handles(): SelectionHandle[] {
		return this.editing.handles();
	}

	// --- Drawing

	/** The line that the points are on, also where the object draws none. */
	override outline(): readonly PathPolygon[] | undefined {
		return this.isShown() ? this.editing.path() : undefined;
	}

	/**
	 * Only computes: the path itself stays until the drop. Where the point is gone there are no
	 * moves, and the path comes out unchanged.
	 */
	override ghost({ name }: SelectionHandle, at: SimplePoint): PathPolygon[] {
		return this.editing.pathFor(name, at);
	}

	override handlesDuring({ name }: SelectionHandle, at: SimplePoint): SelectionHandle[] {
		return this.editing.handlesDuring(name, at);
	}

	override paint(context: CanvasRenderingContext2D, shown: readonly SelectionHandle[]): void {
		this.editing.paint(context, shown);
	}

	override shape(context: CanvasRenderingContext2D, { kind, goes }: SelectionHandle, grown: number): string {
		return layPathPoint(context, kind === POINT, grown, goes);
	}

	// --- The mouse

	override reachOf(usual: number): number {
		return 2 * usual;
	}

	override takesAPress(at: XY): boolean {
		if (!this.selection.pathPoints.isAdding()) return this.editing.polygonAt(at) !== undefined;
		const [objectId] = this.objectIds;
		// While a point is being added, a press anywhere in the object's box counts, borders
		// included, and so does a hit on the object outside it. Whether a line is near enough is
		// only found out by the PointAddition.
		const box = boxOfAll([objectId]);
		const isInside = box && at.x >= box.minX && at.x <= box.maxX && at.y >= box.minY && at.y <= box.maxY;
		return Boolean(isInside) || objectHitAt(objectId, at.x, at.y);
	}

	override cursorForThePlace(): string {
		return this.selection.pathPoints.isAdding() ? 'crosshair' : 'move';
	}

	override interactionFor(handle: SelectionHandle): SelectionInteraction {
		return new ShapingInteraction(this, handle);
	}

	override interactionForThePlace(at: XY): SelectionInteraction | undefined {
		const { editing } = this;
		const { travel, pathPoints } = this.selection;
		// `lineReach()` is half the width of a framing handle, in twips. With a width of 10 pixels
		// the reach here is 6 * 5 = 30 pixels.
		if (pathPoints.isAdding())
			return new PointAddition(editing, at, REACH_OF_ADDITIONS * lineReach(), (name) => travel.goTo(name));
		const polygon = editing.polygonAt(at);
		// Compared with undefined because 0 is the first polygon.
		return polygon === undefined ? undefined : new PolygonDrag(editing, polygon, at);
	}

	/** A new point stays on the line then. */
	override answersTheClick(at: XY): boolean {
		// `finish` without a place adds no move to the addition. Outside of adding this is a
		// PolygonDrag or nothing, and the click changes no path.
		const addition = this.interactionForThePlace(at);
		if (addition instanceof PointAddition) addition.finish();
		return true;
	}

	override letGoWhereItWasPressed(handle: SelectionHandle): void {
		const now = this.editing.nameNow(handle.name);
		if (!now) return;
		this.selection.travel.goTo(now);
		// The menu gets the old name, since the editor translates it itself. If point 1 of a
		// polygon went meanwhile, 9.0.3 is now 9.0.2, and translating that once more would lead to
		// the wrong point. Weights get no menu.
		if (namesAPoint(now)) openPointMenu(this.editing, handle.name, handle, 'path-point-menu', true);
	}

	/** Whoever presses Delete next means this point, and not the object. */
	override handOver({ name }: SelectionHandle, to: SimplePoint): void {
		const now = this.editing.nameNow(name);
		// `travel` gets the present name and `moveTo` the old one, for the same reason as with the
		// menu.
		if (now) this.selection.travel.goAlong(now, () => this.editing.moveTo(name, to));
	}

	// --- The keyboard

	override moveByKey(handle: SelectionHandle, towards: XY, event: KeyboardEvent): XY {
		const to = HandleGroup.steppedBy(handle, towards, event);
		// A step ends in `moveTo` as well, so with `eliminatesPoints` on it can remove a point
		// that it puts on the line between its neighbours.
		this.handOver(handle, to);
		return to;
	}

	override pressByKey(handle: SelectionHandle, event: KeyboardEvent): boolean {
		return this.pressLikeAClick(handle, event);
	}

	override deleteThePoint({ name }: SelectionHandle): boolean {
		// The deletion may run later than this returns. The name is looked up only then, in the
		// path that the undos have left.
		changeOutbox.whenTheUndosAreIn(() => this.editing.deletePoint(name));
		return true;
	}

	// --- What menus do to the whole path

	canBeClosedOrOpened(): boolean {
		return this.editing.canBeClosedOrOpened();
	}

	isClosed(): boolean {
		return isClosed(this.editing.path());
	}

	switchClosed(): void {
		this.editing.switchClosed();
	}

	simplify(pointsOnALine: boolean): void {
		this.editing.simplify(pointsOnALine);
	}
}

/** One that goes is hollow and crossed out. */
export function layPathPoint(
	context: CanvasRenderingContext2D,
	isPoint: boolean,
	grown: number,
	goes = false,
): string {
	const fill = HandleLook.lay(context, isPoint ? 'pathPoint' : 'weight', grown);
	if (!goes) return fill;
	// The cross runs between the corners of the grown square around the origin: a width of 10 with
	// `grown` 1 gives -6 to 6. It encloses no area, so it shows only when the path is stroked.
	const half = HandleLook.widthOf('pathPoint') / 2 + grown;
	context.moveTo(-half, -half);
	context.lineTo(half, half);
	context.moveTo(-half, half);
	context.lineTo(half, -half);
	return '#ffffff';
}
