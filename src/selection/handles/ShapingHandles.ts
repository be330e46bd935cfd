/*
 * Turns the handle data of one object into handles, follows them through a drag or an arrow key,
 * and sends the place where one was let go. A handle's name carries its kind, polygon and point,
 * and the methods read these back to tell ready-made shapes, lines, captions and connectors apart;
 * dimension lines are known by their values. `holdInside` limits a place, and `ghost` works out
 * the outline that would come of it. `handOver` sends the message and keeps the place in
 * `HeldSteps`, from which `handles` and `outline` show the object as changed until the answer
 * includes it.
 */
import { lineHandle, routeWithALineMoved, routeWithAnEnd } from '../../geometry/connectors/moving';
import { glueIndexOf } from '../../geometry/connectors/ties';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { Measurement } from '../../geometry/measurements/MeasurementGhost';
import * as MeasurementGhost from '../../geometry/measurements/MeasurementGhost';
import { mapped, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import { SimplePoint } from '../../geometry/SimplePoint';
import { adjustedBy, adjustedOutline } from '../../geometry/shapes/adjustable';
import type { XY } from '../../geometry/XY';
import { setConnectorEnd, setObjectControlPoint, setObjectHandle } from '../../protocol/objects/handles';
import type { ObjectHandle, VectorEntry } from '../../protocol/vectors/pages';
import type { Held, SelectionInteraction } from '../drags/SelectionInteraction';
import { ShapingInteraction } from '../drags/shaping';
import { changeOutbox } from '../keys/ChangeOutbox';
import { stepsHeld } from '../keys/EditSteps';
import { currentPart, transformOf } from '../objects/page';
import { type ObjectTie, paintTargets, tieOn, tieTargetAt } from '../section/ties';
import * as CaptionGhost from './ghosts/CaptionGhost';
import * as LineGhost from './ghosts/LineGhost';
import { HandleGroup } from './HandleGroup';
import { HandleLook } from './HandleLook';
import { HeldSteps } from './HeldSteps';
import { canBeResized, isAConnector } from './permissions';
import { heldOnRails } from './rails';
import type { SelectionHandle } from './SelectionHandle';

/** As the engine counts kinds: the points of a path, and what bends a ready-made shape. */
const POINT = '9';
const SHAPE = '22';
/**
 * A string, because `handleOf` makes strings of all kinds; the plain number would equal none of
 * them.
 */
const MEASUREMENT = String(MeasurementGhost.handleKind);

/** The handles that an object brings with it: the ends of a line, the roundness of corners, the tip of an arrow. */
export class ShapingHandles extends HandleGroup {
	override readonly name = 'shaping';

	override isShown(): boolean {
		return !this.selection.showsPoints();
	}

	override handles(): SelectionHandle[] {
		const { object } = this;
		if (!object?.handles || !canBeResized([object.id])) return [];
		const own = object.handles.map(handleOf);
		// On a dimension line the first held handle decides, and the places of the others are
		// worked out from it. For other objects `handlesDuring` gives undefined, and each held
		// handle is laid on its own place.
		const moved = own.find((handle) => HeldSteps.of(object.id, handle));
		const { at, ortho } = (moved && HeldSteps.of(object.id, moved)) ?? {};
		return (moved && this.handlesDuring(moved, at!, own, ortho)) ?? HeldSteps.laidOn(object.id, own);
	}

	/** A dimension line has six, which go by each other. */
	private get measurement(): Measurement | undefined {
		const { measurement: values, transform } = this.object ?? {};
		const square = Matrix2D.fromArray(transform);
		return values && square && { values, square };
	}

	override handlesDuring(
		{ at: number = 0 }: SelectionHandle,
		at: SimplePoint,
		known: readonly SelectionHandle[],
		ortho?: boolean,
	): SelectionHandle[] | undefined {
		const { measurement } = this;
		const after = measurement && MeasurementGhost.shaped(measurement, number, at, ortho);
		const places = after && MeasurementGhost.placesOfHandles(after);
		return (
			places &&
			known.map((handle) => {
				// `at` is the index into the places, 0 where the object gives none. Handles of
				// another kind stay where they are.
				const place = handle.kind === MEASUREMENT ? places[handle.at ?? 0] : undefined;
				return place ? { ...handle, point: new SimplePoint(place.x, place.y) } : handle;
			})
		);
	}

	override shape(context: CanvasRenderingContext2D, { larger }: SelectionHandle, grown: number): string {
		return HandleLook.lay(context, 'shaping', grown + (larger ? HandleLook.largerBy() : 0));
	}

	/** The tail of a caption ends where it did, wherever its box goes. */
	override keepsItsPlace({ kind }: SelectionHandle): boolean {
		return kind === POINT && this.object?.caption !== undefined;
	}

	override interactionFor(handle: SelectionHandle): SelectionInteraction {
		return new ShapingInteraction(this, handle);
	}

	/**
	 * Ends like a drag that is let go at once. `holdInside` gets no held keys here: the event has
	 * already gone into `steppedBy`, and Shift or Ctrl must not bend the place once more.
	 */
	override moveByKey(handle: SelectionHandle, towards: XY, event: KeyboardEvent): XY {
		const { x, y } = this.holdInside(handle, HandleGroup.steppedBy(handle, towards, event));
		const to = new SimplePoint(x, y);
		this.handOver(handle, to, false);
		return to;
	}

	override holdInside(handle: SelectionHandle, asked: XY, held?: Held): XY {
		const { point, rails } = handle;
		const line = this.lineOf(handle);
		// The line of a connector has one free direction, and neither held keys nor rails count
		// for it. With the handle at 1000, 500 and 1300, 620 asked for, the result is 1300, 500
		// across and 1000, 620 otherwise.
		if (line) return line.movesAcross ? { x: asked.x, y: point.y } : { x: point.x, y: asked.y };
		const at = held ? this.heldByKeys(handle, asked, held) : asked;
		const transform = rails && transformOf(this.objectIds[0]);
		const inverse = transform?.invert();
		// Rails are followed in the object's own coordinates, so both places go through the
		// inverse and the result comes back to the page. Without rails, or where the transform has
		// no inverse, only the held keys have had their say.
		if (!rails || !transform || !inverse) return at;
		const place = heldOnRails(rails, inverse.apply(at.x, at.y), inverse.apply(point.x, point.y));
		return transform.apply(place.x, place.y);
	}

	/** A line keeps its direction with Shift, and gets as long as so many steps with Ctrl or Alt. */
	private heldByKeys(handle: SelectionHandle, at: XY, held: Held): XY {
		const steps = stepsHeld(held);
		const { measurement } = this;
		if (measurement) {
			const { at: number = 0 } = handle;
			// Shift goes first and the steps are applied to its result, so that both can hold
			// together. The same order applies to a straight line below.
			const place = held.shiftKey ? MeasurementGhost.heldWithShift(measurement, number, at) : at;
			return (steps && MeasurementGhost.snapped(measurement, number, place, steps)) ?? place;
		}
		const fixed = this.otherEnd(handle);
		// Without an opposite end there is no direction or length to keep, and the held keys
		// change nothing.
		if (!fixed) return at;
		const place = held.shiftKey ? LineGhost.heldWithShift(fixed, handle, at) : at;
		return (steps && LineGhost.snapped(fixed, place, steps)) ?? place;
	}

	/** Of a connector: which of its lines the handle moves, and which way. */
	private lineOf({ kind, name }: SelectionHandle) {
		const { object } = this;
		const data = currentPart();
		// The third part of the name is the point. Numbers 0 and 1 are the ends, which can be
		// tied, so `9.0.2` is the first that can stand for a line.
		const number = Number(name.split('.')[2]);
		return kind === POINT && object?.routing && data && number > 1
			? lineHandle(data, object, number)
			: undefined;
	}

	/** Of a straight line. */
	private otherEnd(handle: SelectionHandle): XY | undefined {
		// `handles` has the held steps laid on, so the next key measures against where the other
		// end was last taken. It must not come to need this method itself, or the two would call
		// each other without end.
		return this.object && LineGhost.otherEnd(this.object, handle, this.handles());
	}

	/** What an end of a connector would hold on to there. */
	private tieAt(at: XY): ObjectTie | undefined {
		const { object } = this;
		// `ghost`, `paintDuring` and `messageOf` all ask here, so that the tie that is shown is
		// also the one that is sent.
		const target = object?.routing && tieTargetAt(at, object.id);
		return target ? tieOn(target, at) : undefined;
	}

	override ghost(handle: SelectionHandle, at: SimplePoint, ortho?: boolean): PathPolygon[] | undefined {
		const { kind, name, point } = handle;
		const { object, measurement } = this;
		if (measurement) return MeasurementGhost.outline(measurement, handle.at ?? 0, at, ortho);
		const data = currentPart();
		if (kind === SHAPE && object) return bentShape(object, Number(name.split('.')[2]), at);
		if (kind !== POINT || !object || !data) return undefined;
		if (!isAConnector(object.id)) {
			const fixed = this.otherEnd(handle);
			// A point without an opposite end is taken for the tail of a caption.
			return fixed ? LineGhost.outline(fixed, at) : CaptionGhost.outline(object, at);
		}
		if (this.lineOf(handle)) {
			// The route is bent by a way and not to a place: from 1200, 800 to 1500, 800 that is
			// 300, 0.
			const by = { x: at.x - point.x, y: at.y - point.y };
			const bent = routeWithALineMoved(data, object, Number(name.split('.')[2]), by);
			return bent && [{ points: bent }];
		}
		const tied = this.tieAt(at);
		const { x, y } = tied?.point ?? at;
		// `x` and `y` stand behind the spread, so that they win over the tie's own. Without a tie
		// the spread adds nothing, and the end follows the pointer.
		const run = routeWithAnEnd(data, object, isStart(name), { ...tied?.tie, x, y }, tied?.objectId);
		return run && [{ points: run }];
	}

	override paintDuring(context: CanvasRenderingContext2D, handle: SelectionHandle, at: SimplePoint): void {
		const tied = handle.kind === POINT && !this.lineOf(handle) ? this.tieAt(at) : undefined;
		if (tied) paintTargets(context, tied.objectId, tied.point);
	}

	/** Until the answer to a handle that was let go. */
	override outline(): PathPolygon[] | undefined {
		const { object } = this;
		// Made from the object and not taken from `handles()`, where the held place is already
		// laid on: the moved line of a connector would then have gone a way of 0, 0 and be drawn
		// unbent.
		const own = object?.handles?.map(handleOf) ?? [];
		const moved = own.find((handle) => HeldSteps.of(object!.id, handle));
		const { at, ortho } = (moved && HeldSteps.of(object!.id, moved)) ?? {};
		return moved && this.ghost(moved, at!, ortho);
	}

	override handOver(handle: SelectionHandle, to: SimplePoint, ortho: boolean): void {
		const { object } = this;
		if (!object) return;
		// The order matters. Sending gives the ticket by which the step is released later, and the
		// step has to be held before the refresh, so that `handles` finds it from then on.
		const ticket = changeOutbox.send(this.messageOf(object, handle, to, ortho), [object.id]);
		HeldSteps.hold(object.id, handle, to, ticket, ortho);
		this.selection.refresh();
		this.selection.redraw();
	}

	private messageOf(
		{ id }: VectorEntry,
		handle: SelectionHandle,
		{ x, y }: SimplePoint,
		ortho: boolean,
	): string {
		const { kind, name, at = -1 } = handle;
		// `9.0.1` gives polygon 0 and point 1. A fourth part isn't read from here, as `at` has it,
		// with -1 for none.
		const [, polygon, point] = name.split('.').map(Number);
		if (kind === SHAPE) return setObjectControlPoint.write({ id, at: point, x, y, withtheshape: 1 });
		// Only the ends of a connector get past this, since only their message can carry a tie.
		if (kind !== POINT || !isAConnector(id) || this.lineOf(handle)) {
			const values = { id, kind: Number(kind), polygon, point, at, x, y };
			return setObjectHandle.write({ ...values, ortho: ortho ? 1 : undefined });
		}
		const tied = this.tieAt({ x, y });
		return setConnectorEnd.write({
			id,
			start: isStart(name) ? 1 : 0,
			x,
			y,
			tiedto: tied?.objectId ?? 0,
			gluepoint: tied ? glueIndexOf(tied.tie) : -1,
		});
	}
}

/** A ready-made shape with a handle of its own at a place of the page. */
function bentShape(
	{ id, shapeType = '', adjust }: VectorEntry,
	handle: number,
	{ x, y }: XY,
): PathPolygon[] | undefined {
	const square = transformOf(id);
	const place = square?.invert()?.apply(x, y);
	if (!square || !place) return undefined;
	const size = { width: square.lengthOfXAxis(), height: square.lengthOfYAxis() };
	const outline = adjustedOutline(shapeType, adjustedBy(shapeType, adjust, handle, place, size), size);
	// The outline counts to 100 along each side, while `square` takes 0 to 1. So 100, 50 becomes
	// 1, 0.5, which lands halfway down the far side, however the shape is turned.
	const toThePage = new Matrix2D(0.01, 0, 0, 0.01, 0, 0).then(square);
	return outline === undefined ? undefined : read(outline).map((polygon) => mapped(polygon, toThePage));
}

/**
 * The whole name has to match, so a point with an `at` isn't taken for the start.
 */
const isStart = (name: string) => name === `${POINT}.0.0`;

function handleOf({ kind, polygon = 0, point = 0, at, x, y, rails, larger }: ObjectHandle): SelectionHandle {
	const name = [kind, polygon, point, at].filter((part) => part !== undefined).join('.');
	return { name, kind: String(kind), point: new SimplePoint(x, y), at, rails, larger, cursor: 'pointer' };
}
