/** New connectors. Their ends take hold of the objects under the mouse, and they run at once as the server will have them. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { ConnectorTie } from '../../geometry/connectors/ConnectorRouting';
import { route } from '../../geometry/connectors/route';
import { glueIndexOf, nodeOfTheTied } from '../../geometry/connectors/ties';
import type { Point } from '../../geometry/Point';
import type { PathPoint, PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { ObjectKind } from '../../protocol/vectors/pages';
import { seeThroughOf } from '../../vector/previews/ConnectorLine';
import { laidAlong } from '../objects/followingConnectors';
import { currentPart } from '../objects/page';
import { type ObjectTie, paintTargets, tieOn, tieTargetAt } from '../section/ties';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';
import { ClassicLineCreateContext } from './ClassicLineCreateContext';
import { ClassicShapeCreateContext } from './ClassicShapeCreateContext';

const families = ['Connector', 'ConnectorLine', 'ConnectorCurve', 'ConnectorLines'];
/**
 * The empty ending keeps the bare family name. Four families times seven endings make 28 commands,
 * from "Connector" to "ConnectorLinesCircles".
 */
const endings = ['', 'ArrowStart', 'ArrowEnd', 'Arrows', 'CircleStart', 'CircleEnd', 'Circles'];

export class ClassicConnectorCreateContext extends ClassicLineCreateContext {
	static readonly connectors: readonly string[] = families.flatMap((family) =>
		endings.map((ending) => family + ending),
	);

	override readonly kindOfLine = ObjectKind.connector;

	/** Under the mouse: the places of this object show. */
	private aimed?: number;
	/** What the mouse would take hold of now. */
	private here?: ObjectTie;
	/** Without them the ends are free. */
	private startTie?: ObjectTie;
	private endTie?: ObjectTie;

	static override makes(command: string): boolean {
		return ClassicConnectorCreateContext.connectors.includes(command);
	}

	/**
	 * The look is asked for as the mode begins, and its result dropped here. Until it is known,
	 * drawing falls back to the parent class.
	 */
	override started(): void {
		super.started();
		this.look();
	}

	private look() {
		return ClassicShapeCreateContext.knownLook(this.shape)?.entry;
	}

	/**
	 * Besides giving the place, this sets `aimed` and `here`, on which the other methods rely. A
	 * tie goes before the snapping of the parent: its own point counts, or the bare mouse place if
	 * it has none.
	 */
	override placeOf(at: Point, modifier: number): Point {
		this.aimed = tieTargetAt(at);
		this.here = this.aimed === undefined ? undefined : tieOn(this.aimed, at);
		return this.here ? (this.here.point ?? at) : super.placeOf(at, modifier);
	}

	override mouseDown(at: Point, modifier: number): void {
		super.mouseDown(at, modifier);
		// Read after the parent's call, as `ClassicCreateContext` runs `placeOf` in its
		// `mouseDown`, and that sets `here` for this press.
		this.startTie = this.here;
		this.endTie = undefined;
	}

	/** No key changes where it runs. */
	override dragTo(from: Point, to: Point): Range2D {
		// The box that is returned loses the direction: from (500, 900) to (100, 200) it has the
		// same corners as the other way round. So both ends are kept here.
		this.start = from;
		this.end = to;
		// Callers work out `to` with `placeOf` before they call this, so `here` belongs to that
		// end.
		this.endTie = this.here;
		return Range2D.fromPoints([from, to]);
	}

	override makeAround(place: { x: number; y: number }): void {
		this.startTie = undefined;
		// `dragTo` copies this into `endTie`. Left set, a connector made by the keyboard would be
		// tied to whatever the mouse was last over.
		this.here = undefined;
		super.makeAround(place as Point);
	}

	/** How it runs, once it is known how connectors of its kind do. */
	private run(): PathPoint[] | undefined {
		const page = currentPart();
		const routing = this.look()?.routing;
		const { start, end, startTie, endTie } = this;
		if (!routing || !page || !start || !end) return undefined;
		// The deltas of the look are zeroed one by one, so their number stays: [120, -40] becomes
		// [0, 0].
		return route(
			{
				...routing,
				trackUserDefined: false,
				lineDeltas: routing.lineDeltas.map(() => 0),
				tieAtStart: tieOf(startTie, start),
				tieAtEnd: tieOf(endTie, end),
			},
			nodeOfTheTied(page, startTie?.objectId),
			nodeOfTheTied(page, endTie?.objectId),
		);
	}

	override standInPolygons(): PathPolygon[] {
		const points = this.run();
		return points ? [{ closed: false, points }] : super.standInPolygons();
	}

	override drawTheObject(context: CanvasRenderingContext2D, box: Range2D, whole: boolean): boolean {
		const run = this.run();
		const page = currentPart();
		const { line, shadow } = this.look() ?? {};
		// A missing shadow doesn't stop the drawing; a missing run, page or line does.
		if (!run || !page || !line) return super.drawTheObject(context, box, whole);
		RenderManager.renderPrimitives(context, page, seeThroughOf(run, line, shadow, whole ? 0 : 0.5));
		return true;
	}

	override drawMore(context: CanvasRenderingContext2D): void {
		const { aimed, here, startTie } = this;
		if (aimed !== undefined) paintTargets(context, aimed, here?.point);
		// The object at the start keeps showing its places while the mouse is elsewhere. Over that
		// same object, the line above has painted them already.
		if (startTie && startTie.objectId !== aimed) paintTargets(context, startTie.objectId, startTie.point);
	}

	override readingOf(_size: { width: number; height: number }): string {
		const { start, end } = this;
		// The straight distance between the ends, not the length of the run: 3000 across and 4000
		// down read as 5000 twips.
		return start && end ? ClassicCreateContext.inTheUnit(start.distanceTo(end)) : '';
	}

	override moreArguments(): EngineArguments {
		// Two numbers for each end, start first; a free end gives 0 and -1. Tied at the start to
		// object 12 with glue index 2 and free at the end, this is "12 2 0 -1".
		const ties = [this.startTie, this.endTie].flatMap((end) =>
			end ? [end.objectId, glueIndexOf(end.tie)] : [0, -1],
		);
		return { ...super.moreArguments(), Ties: { type: 'string', value: ties.join(' ') } };
	}

	override wasSent(box: Range2D): void {
		const run = this.run();
		const { routing, line, shadow } = this.look() ?? {};
		const { givenId: id, startTie, endTie, start, end } = this;
		if (!run || !routing || !line || id === undefined) {
			super.wasSent(box);
			return;
		}
		ClassicShapeCreateContext.made(this.shape);
		// `start` and `end` are set here, since `run` gives nothing without them.
		const connector = {
			id,
			objectKind: this.kindOfLine,
			// So it follows its objects before the server has told of it.
			routing: { ...routing, tieAtStart: tieOf(startTie, start!), tieAtEnd: tieOf(endTie, end!) },
			tiedToAtStart: startTie?.objectId,
			tiedToAtEnd: endTie?.objectId,
			line,
			shadow,
		};
		const laid = laidAlong(connector, run);
		// Without a laid entry, the drawing over the page that `send` has begun stays until the
		// answer or the longest wait.
		if (laid) this.takeAsCreated(laid);
	}
}

/**
 * The coordinates come last, so they replace those of the tie. A free end has nothing but them.
 */
const tieOf = (end: ObjectTie | undefined, { x, y }: Point): ConnectorTie => ({ ...end?.tie, x, y });
