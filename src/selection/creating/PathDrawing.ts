/**
 * A path while somebody draws it: the parts that are done, the points of the one that is under way, and the piece from
 * there to the mouse. It knows nothing of the page; places are in its unit.
 */

import * as PathFit from '../../geometry/curves/PathFit';
import { Point } from '../../geometry/Point';
import {
	inStepsOfFortyFiveDegrees,
	type PathPoint,
	type PathPolygon,
} from '../../geometry/paths/PathGeometry';
import type { XY } from '../../geometry/XY';

/** How the path of a command is drawn. */
export interface PathKind {
	/** The path may have several parts. Otherwise it is finished with its first one. */
	readonly multi?: boolean;
	/** All parts are closed, and filled. */
	readonly closes?: boolean;
	/** Edges go in steps of 45 degrees unless Shift is held; in others, while it is. */
	readonly inSteps?: boolean;
	/** Points have control points, which are pulled out of them. */
	readonly curves?: boolean;
	/** Parts are strokes by hand. */
	readonly freehand?: boolean;
}

/** Whether the path is there to be made, still being drawn, or given up. "partEnded" tells that another may begin. */
export type Outcome = 'goesOn' | 'partEnded' | 'finished' | 'nothingLeft';

/** Points with the same control points on both sides. */
const SYMMETRIC = 2;

export class PathDrawing {
	private readonly parts: PathPolygon[] = [];
	private part: PathPoint[] = [];
	/** Where the next point would be. */
	private following?: XY;
	private startIsHeldOff = false;
	/** The curve point that was pressed, until it is let go. */
	private pulled?: PathPoint;
	private stroke?: Point[];
	private step = 0;
	private tolerance = 0;
	private cornerReach = 0;

	/** A point so near to the start of its part is meant to be there. */
	constructor(
		private readonly kind: PathKind,
		private readonly reach: number,
	) {}

	strokesTaken(step: number, tolerance: number, cornerReach: number): void {
		Object.assign(this, { step, tolerance, cornerReach });
	}

	/** A point or a stroke may end right beside the start, and the part goes on. */
	holdOffTheStart(on: boolean): void {
		this.startIsHeldOff = on;
	}

	// --- Points

	beforeThePart(): boolean {
		return !this.part.length && !this.stroke;
	}

	moveTo(point: XY, shift: boolean): void {
		const last = this.part.at(-1);
		const isHeld = last && Boolean(this.kind.inSteps) !== shift;
		const { x, y } = isHeld ? inStepsOfFortyFiveDegrees(last, point) : point;
		const [start] = this.part;
		const isAtStart = this.part.length > 1 && this.isNear(start, point);
		this.following = isAtStart ? { x: start.x, y: start.y } : { x, y };
	}

	mouseLeft(): void {
		this.following = undefined;
	}

	/** The start of the part, while the mouse is drawn onto it. */
	startOnTheMouse(): PathPoint | null {
		const { following, pulled } = this;
		const [start, ...others] = this.part;
		const at = pulled ?? following;
		return others.length && at && at.x === start.x && at.y === start.y ? start : null;
	}

	setThePoint(last: boolean): Outcome {
		if (this.startOnTheMouse()) return this.endThePart();
		this.takeThePoint();
		return last ? this.endThePart() : 'goesOn';
	}

	private takeThePoint(): void {
		const { following, part } = this;
		const before = part.at(-1);
		if (following && !(before?.x === following.x && before.y === following.y)) part.push({ ...following });
	}

	// --- Points of curves

	press(_at: XY): void {
		const start = this.startOnTheMouse();
		if (!start) this.takeThePoint();
		this.pulled = start ?? this.part.at(-1);
	}

	pulling(): boolean {
		return this.pulled !== undefined;
	}

	pull(at: XY, shift: boolean): void {
		const { pulled: point } = this;
		if (!point) return;
		const { x, y } = shift ? inStepsOfFortyFiveDegrees(point, at) : at;
		// The hand trembles.
		const isPulled = Math.hypot(x - point.x, y - point.y) > this.reach / 2;
		const [behindX, behindY] = isPulled ? [2 * point.x - x, 2 * point.y - y] : [];
		if (this.startOnTheMouse() !== point) {
			const [aheadX, aheadY] = isPulled ? [x, y] : [];
			const continuity = isPulled ? SYMMETRIC : undefined;
			Object.assign(point, { behindX, behindY, aheadX, aheadY, continuity });
		} else if (isPulled && this.kind.closes) {
			// Only the way back can still change.
			Object.assign(point, { behindX, behindY, continuity: undefined });
		}
	}

	release(last: boolean): Outcome {
		const isAtStart = this.pulled !== undefined && this.startOnTheMouse() === this.pulled;
		this.pulled = undefined;
		return last || isAtStart ? this.endThePart() : 'goesOn';
	}

	pointOfTheWeights(): PathPoint | null {
		return this.pulled ?? null;
	}

	// --- Strokes

	strokeFrom({ x, y }: XY): void {
		this.stroke = [new Point(x, y)];
	}

	strokeTo({ x, y }: XY): Outcome {
		const { stroke, reach } = this;
		const at = new Point(x, y);
		if (!stroke || stroke.at(-1)!.distanceTo(at) < this.step) return 'goesOn';
		stroke.push(at);
		const [start] = stroke;
		const isBack = this.isNear(start, at) && stroke.some((place) => place.distanceTo(start) > 2 * reach);
		return this.kind.closes && isBack ? this.strokeEnd() : 'goesOn';
	}

	stroking(): boolean {
		return this.stroke !== undefined;
	}

	strokeWent(): boolean {
		return (this.stroke?.length ?? 0) > 1;
	}

	strokeEnd(): Outcome {
		const { stroke = [], tolerance, cornerReach, kind } = this;
		this.stroke = undefined;
		this.part = PathFit.fit(stroke, tolerance, cornerReach, Boolean(kind.closes));
		return this.endThePart();
	}

	strokeDropped(): void {
		this.stroke = undefined;
	}

	// --- Parts

	private endThePart(): Outcome {
		this.keepThePart();
		return this.kind.multi ? 'partEnded' : this.finish();
	}

	/** A single point is none. */
	private keepThePart(): void {
		const { part: points, kind } = this;
		if (points.length > 1) this.parts.push({ closed: Boolean(kind.closes), points });
		this.part = [];
		this.pulled = undefined;
	}

	finish(): Outcome {
		if (this.strokeWent()) this.strokeEnd();
		this.stroke = undefined;
		this.keepThePart();
		return this.parts.length ? 'finished' : 'nothingLeft';
	}

	/** Only with the parts that are done. */
	stopHere(): Outcome {
		this.part = [];
		this.stroke = undefined;
		return this.finish();
	}

	back(): Outcome {
		if (this.kind.freehand) return this.dropThePart();
		if (!this.part.length) this.part = this.parts.pop()?.points ?? [];
		this.part.pop();
		this.pulled = undefined;
		return this.isEmpty() ? 'nothingLeft' : 'goesOn';
	}

	dropThePart(): Outcome {
		if (this.beforeThePart()) this.parts.pop();
		this.part = [];
		this.stroke = undefined;
		this.pulled = undefined;
		return this.isEmpty() ? 'nothingLeft' : 'goesOn';
	}

	isEmpty(): boolean {
		return !this.parts.length && !this.part.length;
	}

	/** As it would be if the next click were the last. A stroke shows as its places. */
	shown(): PathPolygon[] {
		const { parts, part, following, pulled, stroke, kind } = this;
		const isOpen = following && part.length > 0 && !pulled && !this.startOnTheMouse();
		const points = stroke?.map(({ x, y }) => ({ x, y })) ?? (isOpen ? [...part, following] : part);
		return points.length ? [...parts, { closed: Boolean(kind.closes) && !stroke, points }] : parts;
	}

	path(): PathPolygon[] {
		return this.parts;
	}

	private isNear(start: XY, { x, y }: XY): boolean {
		return !this.startIsHeldOff && Math.hypot(x - start.x, y - start.y) <= this.reach;
	}
}
