/** New lines, from the press to the release. What is at their ends shows once the server has made them. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { between } from '../../geometry/measurements/MeasurementGhost';
import { Point } from '../../geometry/Point';
import { inStepsOfFortyFiveDegrees, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { VYXModifier } from '../../protocol/modifiers';
import { HandleLook } from '../handles/HandleLook';
import { SelectionSection } from '../section/SelectionSection';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';
import { ClassicShapeCreateContext } from './ClassicShapeCreateContext';

/**
 * Turns a drag into the two ends of a straight line. Each move sets `start` and `end`, and the
 * size check, the reading, the drawing and the arguments for the server all work from these two
 * points, not from the box, which can't tell which way the line runs. A dimension line also needs
 * its look from the server; until that has come, it is drawn and read like a plain line.
 */
const DIAGONAL = 'Line_Diagonal';

export class ClassicLineCreateContext extends ClassicCreateContext {
	static readonly measureLine = 'MeasureLine';
	static readonly lines: readonly string[] = [
		'Line',
		DIAGONAL,
		ClassicLineCreateContext.measureLine,
		'LineArrowStart',
		'LineArrowEnd',
		'LineArrows',
		'LineArrowCircle',
		'LineCircleArrow',
		'LineArrowSquare',
		'LineSquareArrow',
	];
	static readonly degreeSign = '\u00b0';

	start: Point | null = null;
	end: Point | null = null;

	static makes(command: string): boolean {
		return ClassicLineCreateContext.lines.includes(command);
	}

	/** In steps of 45 degrees with Shift, or without it where the command says so; with Alt, from its middle. */
	override dragTo(from: Point, to: Point, modifier: number): Range2D {
		// Shift turns the command's own habit round: most lines are held to the steps with it,
		// `Line_Diagonal` without it.
		const isHeld = Boolean(modifier & VYXModifier.SHIFT) !== (this.shape === DIAGONAL);
		const held = isHeld ? inStepsOfFortyFiveDegrees(from, to) : to;
		const [x, y] = [held.x - from.x, held.y - from.y];
		this.end = new Point(from.x + x, from.y + y);
		// With Alt the start mirrors the end about the press: from (100, 100) to (130, 100) the
		// line runs from (70, 100) to (130, 100), twice as long as the drag.
		this.start = modifier & VYXModifier.ALT ? new Point(from.x - x, from.y - y) : from;
		return Range2D.fromPoints([this.start, this.end]);
	}

	/**
	 * Goes by the length, since the box of a level or upright line has no height or no width.
	 * Before a drag has set both ends, nothing is large enough.
	 */
	override largeEnough(_box: Range2D, least: number): boolean {
		const way = this.way();
		return way !== undefined && Math.hypot(way.x, way.y) >= least;
	}

	/** Of a dimension line, whose look the server tells: how it runs, and what it writes. */
	private measured(): ReturnType<typeof between> {
		const { start, end, shape } = this;
		if (shape !== ClassicLineCreateContext.measureLine || !start || !end) return undefined;
		const { measurement: values, transform } = ClassicShapeCreateContext.knownLook(shape)?.entry ?? {};
		const square = Matrix2D.fromArray(transform);
		return values && square && between({ values, square }, start, end);
	}

	override started(): void {
		super.started();
		// The result isn't needed here. Asking now gives the look time to arrive before `measured`
		// wants it.
		if (this.shape === ClassicLineCreateContext.measureLine) ClassicShapeCreateContext.knownLook(this.shape);
	}

	override readingOf(_size: { width: number; height: number }): string {
		const way = this.way();
		if (!way) return '';
		const value = this.measured()?.value;
		if (value) return value;
		// The y axis points down, so y is negated to count angles anticlockwise, and negative ones
		// are brought into 0 to 360: a way of (10, 10) gives -45, then 315.
		const angle = ((Math.atan2(-way.y, way.x) * 180) / Math.PI + 360) % 360;
		const length = ClassicCreateContext.inTheUnit(Math.hypot(way.x, way.y));
		return `${length}, ${angle.toFixed(1)}${ClassicLineCreateContext.degreeSign}`;
	}

	private way(): { x: number; y: number } | undefined {
		const { start, end } = this;
		return start && end ? { x: end.x - start.x, y: end.y - start.y } : undefined;
	}

	override drawTheObject(context: CanvasRenderingContext2D, _box: Range2D, whole: boolean): boolean {
		const polygons = this.standInPolygons();
		if (!polygons.length) return false;
		if (!whole) context.globalAlpha = 0.5;
		SelectionSection.strokeOutline(context, polygons, HandleLook.outlineColour);
		return true;
	}

	/** What the line is drawn as, until the server has made it. */
	standInPolygons(): PathPolygon[] {
		const measured = this.measured();
		if (measured) return measured.outline;
		const { start, end } = this;
		return start && end ? [{ closed: false, points: [start, end].map(({ x, y }) => ({ x, y })) }] : [];
	}

	override placeArguments(box: Range2D): EngineArguments {
		const { twipsArgument, pointInTheEngine } = ClassicCreateContext;
		// Without a drag the line runs from the box's minimum corner to its maximum one. Otherwise
		// the order of the ends is kept, as arrows may differ between them.
		const start = pointInTheEngine(this.start ?? { x: box.minX, y: box.minY });
		const end = pointInTheEngine(this.end ?? { x: box.maxX, y: box.maxY });
		return {
			StartX: twipsArgument(start.x),
			StartY: twipsArgument(start.y),
			EndX: twipsArgument(end.x),
			EndY: twipsArgument(end.y),
		};
	}

	override moreArguments(): EngineArguments {
		return this.idArgument();
	}

	override wasSent(box: Range2D): void {
		ClassicShapeCreateContext.made(this.shape);
		const polygons = this.standInPolygons();
		if (polygons.length) this.standInAsCreated(box, polygons);
	}
}
