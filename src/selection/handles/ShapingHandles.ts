import { lineHandle, routeWithALineMoved, routeWithAnEnd } from '../../geometry/connectors/moving';
import { glueIndexOf } from '../../geometry/connectors/ties';
import { Matrix2D } from '../../geometry/Matrix2D';
import { inStepsOfFortyFiveDegrees, mapped, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import { SimplePoint } from '../../geometry/SimplePoint';
import { adjustedBy, adjustedOutline } from '../../geometry/shapes/adjustable';
import { setConnectorEnd, setObjectControlPoint, setObjectHandle } from '../../protocol/objects/handles';
import type { ObjectHandle, VectorEntry } from '../../protocol/vectors/pages';
import type { Way } from '../contexts/ClassicContext';
import type { SelectionInteraction } from '../drags/SelectionInteraction';
import { ShapingInteraction } from '../drags/shaping';
import { changeOutbox } from '../keys/ChangeOutbox';
import { currentPart, transformOf } from '../objects/page';
import { type ObjectTie, paintTargets, tieOn, tieTargetAt } from '../section/ties';
import { HandleGroup } from './HandleGroup';
import { HandleLook } from './HandleLook';
import { HeldSteps } from './HeldSteps';
import { canBeResized, isAConnector } from './permissions';
import { heldOnRails } from './rails';
import type { SelectionHandle } from './SelectionHandle';

/** As the engine counts kinds: the points of a path, and what bends a ready-made shape. */
const POINT = '9';
const SHAPE = '22';

/** The handles that an object brings with it: the ends of a line, the roundness of corners, the tip of an arrow. */
export class ShapingHandles extends HandleGroup {
	override readonly name = 'shaping';

	override isShown(): boolean {
		return !this.selection.showsPoints();
	}

	override handles(): SelectionHandle[] {
		const { object } = this;
		if (!object?.handles || !canBeResized([object.id])) return [];
		return HeldSteps.laidOn(object.id, object.handles.map(handleOf));
	}

	override shape(context: CanvasRenderingContext2D, { larger }: SelectionHandle, grown: number): string {
		return HandleLook.lay(context, 'shaping', grown + (larger ? HandleLook.largerBy() : 0));
	}

	override interactionFor(handle: SelectionHandle): SelectionInteraction {
		return new ShapingInteraction(this, handle);
	}

	override moveByKey(handle: SelectionHandle, towards: Way, event: KeyboardEvent): Way {
		const { x, y } = this.holdInside(handle, HandleGroup.steppedBy(handle, towards, event), false);
		const to = new SimplePoint(x, y);
		this.handOver(handle, to, false);
		return to;
	}

	/** With Shift a line goes in steps of half a right angle. */
	override holdInside(handle: SelectionHandle, at: Way, ortho: boolean): Way {
		const { kind, point, rails } = handle;
		const line = this.lineOf(handle);
		if (line) return line.movesAcross ? { x: at.x, y: point.y } : { x: point.x, y: at.y };
		const other = kind === POINT ? this.otherEnd(point) : undefined;
		if (other && ortho) return inStepsOfFortyFiveDegrees(other, at);
		const transform = rails && transformOf(this.objectIds[0]);
		const inverse = transform?.invert();
		if (!rails || !transform || !inverse) return at;
		const held = heldOnRails(rails, inverse.apply(at.x, at.y), inverse.apply(point.x, point.y));
		return transform.apply(held.x, held.y);
	}

	/** Of a connector: which of its lines the handle moves, and which way. */
	private lineOf({ kind, name }: SelectionHandle) {
		const { object } = this;
		const data = currentPart();
		const number = Number(name.split('.')[2]);
		return kind === POINT && object?.routing && data && number > 1
			? lineHandle(data, object, number)
			: undefined;
	}

	/** Of a line or a connector. */
	private otherEnd({ x, y }: Way): Way | undefined {
		const ends = this.handles().filter((handle) => handle.kind === POINT && !this.lineOf(handle));
		return ends.length === 2 ? ends.find(({ point }) => point.x !== x || point.y !== y)?.point : undefined;
	}

	/** What an end of a connector would hold on to there. */
	private tieAt(at: Way): ObjectTie | undefined {
		const { object } = this;
		const target = object?.routing && tieTargetAt(at, object.id);
		return target ? tieOn(target, at) : undefined;
	}

	override ghost(handle: SelectionHandle, at: SimplePoint): PathPolygon[] | undefined {
		const { kind, name, point } = handle;
		const { object } = this;
		const data = currentPart();
		if (kind === SHAPE && object) return bentShape(object, Number(name.split('.')[2]), at);
		if (kind !== POINT || !object || !data) return undefined;
		if (!isAConnector(object.id)) {
			const other = this.otherEnd(point);
			return other && [{ points: [other, at].map(({ x, y }) => ({ x, y })) }];
		}
		if (this.lineOf(handle)) {
			const by = { x: at.x - point.x, y: at.y - point.y };
			const bent = routeWithALineMoved(data, object, Number(name.split('.')[2]), by);
			return bent && [{ points: bent }];
		}
		const tied = this.tieAt(at);
		const { x, y } = tied?.point ?? at;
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
		const own = object?.handles?.map(handleOf) ?? [];
		const moved = own.find((handle) => HeldSteps.of(object!.id, handle));
		return moved && this.ghost(moved, HeldSteps.of(object!.id, moved)!.at);
	}

	override handOver(handle: SelectionHandle, to: SimplePoint, ortho: boolean): void {
		const { object } = this;
		if (!object) return;
		const ticket = changeOutbox.send(this.messageOf(object, handle, to, ortho), [object.id]);
		HeldSteps.hold(object.id, handle, to, ticket);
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
		const [, polygon, point] = name.split('.').map(Number);
		if (kind === SHAPE) return setObjectControlPoint.write({ id, at: point, x, y, withtheshape: 1 });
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
	{ x, y }: Way,
): PathPolygon[] | undefined {
	const square = transformOf(id);
	const place = square?.invert()?.apply(x, y);
	if (!square || !place) return undefined;
	const size = { width: square.lengthOfXAxis(), height: square.lengthOfYAxis() };
	const outline = adjustedOutline(shapeType, adjustedBy(shapeType, adjust, handle, place, size), size);
	const toThePage = new Matrix2D(0.01, 0, 0, 0.01, 0, 0).then(square);
	return outline === undefined ? undefined : read(outline).map((polygon) => mapped(polygon, toThePage));
}

const isStart = (name: string) => name === `${POINT}.0.0`;

function handleOf({ kind, polygon = 0, point = 0, at, x, y, rails, larger }: ObjectHandle): SelectionHandle {
	const name = [kind, polygon, point, at].filter((part) => part !== undefined).join('.');
	return { name, kind: String(kind), point: new SimplePoint(x, y), at, rails, larger, cursor: 'pointer' };
}
