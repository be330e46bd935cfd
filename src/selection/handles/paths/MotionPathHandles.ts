/*
 * Puts the points and curve weights of the selected object's motion paths on the page as handles,
 * and turns presses, drags and keys on them into changes of those paths. One editor stands for
 * each path and knows handles by short names. On the way out a prefix with the path's index is put
 * before the name, and on the way back it is taken off to find the editor again. Changes of points
 * and whole new paths both end in setMotionPath. What happens on the line between the handles goes
 * through one shared test, so press, drag and click agree on which line was hit.
 */
import { _ } from '../../../core/translate';
import { isClosed, type PathPolygon } from '../../../geometry/paths/PathGeometry';
import { changedPath } from '../../../geometry/paths/pathChanges';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import { colourOf, middleOf, placedOf } from '../../../vector/previews/MotionPaths';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import { ShapingInteraction } from '../../drags/shaping';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { pointerAt } from '../../objects/hits';
import { objectOf } from '../../objects/page';
import { selection } from '../../selection';
import { pictureToCrop } from '../crop/cropTo';
import { HandleGroup } from '../HandleGroup';
import { openAMenuAt } from '../menus';
import { canBeResized } from '../permissions';
import type { SelectionHandle } from '../SelectionHandle';
import { PolygonDrag } from './drags';
import { setMotionPath } from './motionPath';
import { lineReach, named, namesAPoint, PathEditing, POINT, pointName, WEIGHT } from './PathEditing';
import { layPathPoint } from './PathHandles';
import { paintMotionPath } from './paint';
import { openPointMenu } from './pointMenu';

/**
 * From the editors' kinds to those that handles carry outside. A further kind in the editors needs
 * an entry here, or its handles end up with an undefined kind.
 */
const kinds = new Map([
	[POINT, 'motionPoint'],
	[WEIGHT, 'motionWeight'],
]);

/**
 * Without the path prefix: it is compared with the editors' own names, and would match no prefixed
 * one.
 */
const FIRST_POINT = pointName(0, 0);
/** No place is so near. */
const NO_REACH = { x: -1, y: -1 };

/**
 * The reach is a square, not a circle: with a reach of 5, an offset of 5 both ways is still near,
 * 6 along one axis is not.
 */
const isNear = (one: XY, other: XY, reach: number): boolean =>
	Math.max(Math.abs(one.x - other.x), Math.abs(one.y - other.y)) <= reach;

/**
 * The pattern in placeOf reads this back, so both must change together.
 */
const prefixOf = (path: number) => `motion ${path} `;

/** The path that a handle belongs to, and its name there. */
export function placeOf(name: string): { path: number; inPath: string } | undefined {
	// "motion 1 abc" gives path 1 and "abc". Other names don't match and give undefined. A name
	// within a path must hold no white space.
	const [, path, inPath] = /^motion (\d+) (\S+)$/.exec(name) ?? [];
	return inPath === undefined ? undefined : { path: Number(path), inPath };
}

/** The paths along which the selected object moves in a show. They hang on its middle. */
export class MotionPathHandles extends HandleGroup {
	override readonly name = 'motionPath';

	override isShown(): boolean {
		return !this.selection.showsPoints() && !pictureToCrop() && this.hasPaths();
	}

	/**
	 * Also runs while the fields are set up, for the editors, so it can rely only on what the base
	 * class has set by then.
	 */
	private hasPaths(): boolean {
		return Boolean(this.object?.motionPaths?.length) && canBeResized(this.objectIds);
	}

	/** One for each path. */
	private readonly editors = this.hasPaths()
		? this.object!.motionPaths!.map((_path, at) => this.editorOf(at))
		: [];

	private editorOf(at: number): PathEditing {
		const [objectId] = this.objectIds;
		// Looked up at each call, as the object may have changed or gone since the editor was
		// made. The id and the index stay fixed.
		const path = () => {
			const object = objectOf(objectId);
			return object && placedOf(object)[at]?.polygons;
		};
		const set = (polygons: readonly PathPolygon[]) => setMotionPath(objectId, at, polygons);
		return new PathEditing(path, {
			// The changes are laid on the path as it is at that moment; a missing path counts as
			// empty.
			changePoints: (changes) => set(changedPath(path() ?? [], changes)),
			replacePath: set,
		});
	}

	/**
	 * Keeps the order, on which handles() relies to pair both lists by index.
	 */
	private withTheirNames(handles: readonly SelectionHandle[], path: number): SelectionHandle[] {
		return handles.map((handle) => ({
			...handle,
			name: prefixOf(path) + handle.name,
			kind: kinds.get(handle.kind)!,
		}));
	}

	/**
	 * Most ways begin in the middle of what they move, where people take hold of that to carry it: the first point gives
	 * way to them there.
	 */
	private givesWay({ name, point }: SelectionHandle, path: number): boolean {
		if (name !== FIRST_POINT) return false;
		const middle = this.object && middleOf(this.object, this.object.motionPaths?.[path].paragraph);
		return middle !== undefined && isNear(point, middle, lineReach());
	}

	/** The keyboard still leads to it, and from then on the mouse takes it too. */
	private forTheKeyboard(handle: SelectionHandle): SelectionHandle {
		// Taken out here because within the getter "this" would be the new handle.
		const { travel } = this.selection;
		return {
			...handle,
			// A getter, so that the answer follows the keyboard's position without building the
			// handles anew. Copying the handle with a spread freezes the value of that moment.
			get reach() {
				return travel.isOn(handle) ? undefined : NO_REACH;
			},
		};
	}

	private editorOfTheHandle({ name }: SelectionHandle) {
		const place = placeOf(name);
		const editing = place && this.editors[place.path];
		return editing && { editing, ...place };
	}

	override handles(): SelectionHandle[] {
		return this.editors.flatMap((editing, path) => {
			const handles = editing.handles();
			return this.withTheirNames(handles, path).map((handle, at) =>
				this.givesWay(handles[at], path) ? this.forTheKeyboard(handle) : handle,
			);
		});
	}

	override handlesDuring(
		handle: SelectionHandle,
		at: SimplePoint,
		known: readonly SelectionHandle[],
	): SelectionHandle[] | undefined {
		const found = this.editorOfTheHandle(handle);
		if (!found) return undefined;
		const { editing, path, inPath } = found;
		const moved = this.withTheirNames(editing.handlesDuring(inPath, at), path);
		const places = new Map(moved.map(({ name, point }) => [name, point]));
		// Handles that the drag doesn't move, such as those of other paths, keep their points.
		// Names and order stay as they were.
		return known.map((each) => ({ ...each, point: places.get(each.name) ?? each.point }));
	}

	override ghost(handle: SelectionHandle, at: SimplePoint): PathPolygon[] | undefined {
		const found = this.editorOfTheHandle(handle);
		return found?.editing.pathFor(found.inPath, at);
	}

	override paint(context: CanvasRenderingContext2D, shown: readonly SelectionHandle[]): void {
		this.editors.forEach((editing, path) => {
			const own = shown.flatMap((handle) => {
				const place = placeOf(handle.name);
				// Back to the editors' kinds and names, since they don't know the outer ones.
				const kind = handle.kind === kinds.get(POINT) ? POINT : WEIGHT;
				return place?.path === path ? [{ ...handle, name: place.inPath, kind }] : [];
			});
			paintMotionPath(context, editing.path(), colourOf(path));
			editing.paint(context, own, colourOf(path));
		});
	}

	override shape(context: CanvasRenderingContext2D, { name, kind }: SelectionHandle, grown: number): string {
		layPathPoint(context, kind === kinds.get(POINT), grown);
		return colourOf(placeOf(name)!.path);
	}

	// --- The mouse

	override reachOf(usual: number): number {
		return 2 * usual;
	}

	/** What runs over the object's text, or over a link, leaves presses there to them. */
	private lineAt(at: XY): { editing: PathEditing; path: number; polygon: number } | undefined {
		if (!this.hasPaths() || selection.textIsBeingEdited()) return undefined;
		// The first path with a line here decides. If it yields the press, later paths aren't
		// tried.
		for (const [path, editing] of this.editors.entries()) {
			const polygon = editing.polygonAt(at);
			if (polygon === undefined) continue;
			const [first] = editing.handles();
			// With a line reach of 10, a first point up to 10 from the middle gives way, and then
			// the line does too for presses up to 20 from that point.
			if (this.givesWay(first, path) && isNear(at, first.point, this.reachOf(lineReach()))) return undefined;
			return ['text', 'pointer'].includes(pointerAt(at.x, at.y)) ? undefined : { editing, path, polygon };
		}
		return undefined;
	}

	override takesAPress(at: XY): boolean {
		return this.lineAt(at) !== undefined;
	}

	override cursorForThePlace(): string {
		return 'move';
	}

	override interactionFor(handle: SelectionHandle): SelectionInteraction {
		return new ShapingInteraction(this, handle);
	}

	override interactionForThePlace(at: XY): SelectionInteraction | undefined {
		const line = this.lineAt(at);
		if (!line) return undefined;
		// Handles of other paths get undefined, so that equal short names aren't mixed up.
		const inPath = (name: string) => {
			const place = placeOf(name);
			return place?.path === line.path ? place.inPath : undefined;
		};
		return new PolygonDrag(line.editing, line.polygon, at, inPath);
	}

	override answersTheClick(at: XY): boolean {
		const line = this.lineAt(at);
		if (!line) return false;
		const { editing } = line;
		const close = isClosed(editing.path()) ? _('Open Path') : _('Close Path');
		const entry = (id: string, text: string, img: string) => ({ id, type: 'action', text, img });
		const entries = [
			{ id: 'path', type: 'header', text: _('Motion Path') },
			entry('add', _('Add Point'), 'bezierinsert'),
			{ id: 'separator', type: 'separator' },
			{ ...entry('close', close, 'bezierclose'), enabled: editing.canBeClosedOrOpened() },
			entry('curves', _('Simplify Curves'), 'beziereliminatepoints'),
			entry('all', _('Simplify All'), 'beziersimplifyall'),
		];
		const choices = new Map([
			['add', () => editing.insertPointAt(at)],
			['close', () => editing.switchClosed()],
			['curves', () => editing.simplify(false)],
			['all', () => editing.simplify(true)],
		]);
		// The header and other ids without a choice do nothing. A choice that returned true would
		// keep the menu open.
		openAMenuAt(at, 0, 'motion-path-menu', entries, (id) => choices.get(id)?.());
		return true;
	}

	override letGoWhereItWasPressed(handle: SelectionHandle): void {
		const found = this.editorOfTheHandle(handle);
		// The name may have changed since the handle was made. Without a present one nothing
		// happens.
		const now = found?.editing.nameNow(found.inPath);
		if (!found || !now) return;
		const { editing, path, inPath } = found;
		this.selection.travel.goTo(prefixOf(path) + now);
		// Weights only get the keyboard's position, no menu.
		if (!namesAPoint(inPath)) return;
		openPointMenu(editing, inPath, handle, 'motion-path-point-menu', canLosePoints(editing, inPath));
	}

	override handOver(handle: SelectionHandle, to: SimplePoint): void {
		const found = this.editorOfTheHandle(handle);
		const now = found?.editing.nameNow(found.inPath);
		if (!found || !now) return;
		// Handed on rather than run here. It uses the handle's old name, while the keyboard
		// follows the present one.
		const move = () => found.editing.moveTo(found.inPath, to);
		this.selection.travel.goAlong(prefixOf(found.path) + now, move);
	}

	// --- The keyboard

	override moveByKey(handle: SelectionHandle, towards: XY, event: KeyboardEvent): XY {
		const to = HandleGroup.steppedBy(handle, towards, event);
		this.handOver(handle, to);
		// The place asked for, not one read back from the path.
		return to;
	}

	override pressByKey(handle: SelectionHandle, event: KeyboardEvent): boolean {
		return this.pressLikeAClick(handle, event);
	}

	/** The object stays, whatever becomes of the point. */
	override deleteThePoint(handle: SelectionHandle): boolean {
		const found = this.editorOfTheHandle(handle);
		changeOutbox.whenTheUndosAreIn(() => {
			// Counted only once the undos are in, as they can change the number of points. Of
			// three points one may go, of two none; a polygon that is gone loses nothing either.
			if (found && canLosePoints(found.editing, found.inPath)) found.editing.deletePoint(found.inPath);
		});
		return true;
	}
}

/** Between fewer than two points there is no way. */
const canLosePoints = (editing: PathEditing, name: string): boolean =>
	editing.path()[named(name).polygon]?.points.length > 2;
