/**
 * The run of a connector for one way out of each of its objects, and what it costs: the router tries all pairs and keeps
 * the cheapest. Angles are in hundredths of a degree: 0 leaves to the right, 9000 upwards.
 */

import type { Range2D } from '../Range2D';
import type { XY } from '../XY';
import type { ConnectorRouting } from './ConnectorRouting';
import { curved } from './curves';
import { axesOf, findMeetingPoint, high, isWithin, leavesForwards, low, type RouteEnd } from './meetingPoint';
import { LineCode, type RouteInfo, type TrackPoint } from './RouteInfo';

const PER_CORNER = 2 ** 24;
const PER_INTERSECTION = 2 ** 28;

export interface Track {
	points: TrackPoint[];
	/** The smaller, the better. */
	quality: number;
}

/**
 * Free ends have empty rectangles. `info` learns which lines the run has, and the lines are moved by its offsets, which
 * cost nothing.
 */
export function track(
	kind: ConnectorRouting['kind'],
	pt1: XY,
	angle1: number,
	boundRect1: Range2D,
	bewareRect1: Range2D,
	pt2: XY,
	angle2: number,
	boundRect2: Range2D,
	bewareRect2: Range2D,
	info: RouteInfo,
): Track {
	Object.assign(info, { angle1, angle2, obj1Lines: 1, obj2Lines: 1, middleLineAt: undefined });
	const start: RouteEnd = { point: pt1, angle: angle1, bound: boundRect1, beware: bewareRect1 };
	const end: RouteEnd = { point: pt2, angle: angle2, bound: boundRect2, beware: bewareRect2 };
	if (kind === 'one') {
		const points = [normal(pt1), normal(pt2)];
		return { points, quality: lengthOf(points) };
	}
	if (kind === 'three') return threeLines(start, end, info);

	const { points, isTight } = acrossAndDown(start, end, info);
	const quality = costOf(points, start, end, info) + (isTight ? PER_INTERSECTION : 0);
	moveLines(points, info);
	return { points: kind === 'bezier' ? curved(points, info.curveFollowsOOXML) : points, quality };
}

const normal = ({ x, y }: XY): TrackPoint => ({ x, y, flag: 'normal' });

const lineLength = (a: XY, b: XY) => Math.abs(b.x - a.x) + Math.abs(b.y - a.y);

function lengthOf(points: readonly XY[]): number {
	let length = 0;
	for (let i = 1; i < points.length; i++) length += lineLength(points[i - 1], points[i]);
	return length;
}

/** Where the way out of an object leaves what the run keeps off. */
function edgeOf(angle: number, beware: Range2D): number {
	return (leavesForwards(angle) ? high : low)(beware, axesOf(angle).along);
}

function threeLines(start: RouteEnd, end: RouteEnd, info: RouteInfo): Track {
	const outOf = ({ point, angle, beware }: RouteEnd) =>
		normal({ ...point, [axesOf(angle).along]: edgeOf(angle, beware) });
	const points = [normal(start.point), outOf(start), outOf(end), normal(end.point)];
	const quality = lengthOf(points);
	info.obj1Lines = info.obj2Lines = 2;
	const [first, second] = [axesOf(start.angle).along, axesOf(end.angle).along];
	points[1][first] += info.obj1Line2[first];
	points[2][second] += info.obj2Line2[second];
	return { points, quality };
}

function acrossAndDown(
	start: RouteEnd,
	end: RouteEnd,
	info: RouteInfo,
): { points: TrackPoint[]; isTight: boolean } {
	const { point: meeting, beware1, beware2, isTight } = findMeetingPoint(start, end);
	const run1 = objectToCenter(start.point, start.angle, beware1, meeting);
	const run2 = objectToCenter(end.point, end.angle, beware2, meeting);
	info.obj1Lines = run1.length - 1;
	info.obj2Lines = run2.length - 1;
	const points = join(run1, run2, meeting, info);
	settleForm(points, info);
	return { points, isTight };
}

/** The run out of one object towards the point where it meets the other one's, in up to three lines. */
export function objectToCenter(start: XY, angle: number, rect: Range2D, meeting: XY): TrackPoint[] {
	const { along, side } = axesOf(angle);
	const isForwards = leavesForwards(angle);
	const edge = edgeOf(angle, rect);
	const isAhead = isForwards ? meeting[along] >= edge : meeting[along] <= edge;
	const out = { ...start, [along]: isAhead ? meeting[along] : edge };
	const points = [normal(start), normal(out)];
	const isBehind = isForwards ? meeting[along] < edge : meeting[along] > edge;
	if (!isBehind) return points;

	// Back beside the object.
	const beside = {
		...out,
		[side]:
			meeting[side] < out[side]
				? Math.min(low(rect, side), meeting[side])
				: Math.max(high(rect, side), meeting[side]),
	};
	points.push(normal(beside));
	if (beside[side] !== meeting[side]) points.push(normal({ ...beside, [along]: meeting[along] }));
	return points;
}

function join(run1: TrackPoint[], run2: TrackPoint[], meeting: XY, info: RouteInfo): TrackPoint[] {
	const [end1, end2] = [run1.at(-1)!, run2.at(-1)!];
	const isSame = end1.x === end2.x && end1.y === end2.y;
	const endsAcross = (run: TrackPoint[]) => run.at(-1)!.y === run.at(-2)!.y;
	if (isSame && endsAcross(run1) === endsAcross(run2)) {
		run1.pop();
		run2.pop();
	}
	const last = run1.at(-1)!;
	const count = run1.length;
	if (end1.x !== end2.x && end1.y !== end2.y) {
		run1.push(normal(meeting));
		const difference = info.obj1Lines - info.obj2Lines;
		if (difference <= 0) info.obj1Lines++;
		if (difference >= 0) info.obj2Lines++;
		if (difference) info.middleLineAt = difference > 0 ? count - 1 : count;
	} else if (!isSame && count + run2.length >= 4) info.middleLineAt = count - 1;

	const back = run2.toReversed();
	const isRepeated = run1.length > 1 && run2.length > 1 && last.x === back[0].x && last.y === back[0].y;
	return [...run1, ...(isRepeated ? back.slice(1) : back)];
}

/** Whether four points run in a "z", and not back to the side from which they came. */
const isZigzag = (points: readonly XY[], { angle1, angle2 }: RouteInfo) =>
	points.length === 4 && angle1 !== angle2;

/** Runs of the usual forms have lines of their own that the user can move. */
function settleForm(points: readonly XY[], info: RouteInfo): void {
	const count = points.length;
	if (count >= 2 && count <= 4) {
		info.obj1Lines = info.obj2Lines = 1;
		info.middleLineAt = count === 4 ? 1 : undefined;
	} else if (count === 6 && info.angle1 !== info.angle2) {
		info.obj1Lines = info.obj2Lines = 2;
		info.middleLineAt = 2;
	}
}

// --- What it costs

function costOf(points: readonly XY[], start: RouteEnd, end: RouteEnd, info: RouteInfo): number {
	const count = points.length;
	let length = lengthOf(points);
	let corners = count;
	if (isZigzag(points, info)) {
		corners = 2;
		length = Math.max(length - bonusOf(points), 0);
	}
	let intersections = count <= 1 ? 1 : 0;
	if (count >= 2) {
		if (angleOf(points[0], points[1]) !== info.angle1) intersections++;
		if (angleOf(points[count - 1], points[count - 2]) !== info.angle2) intersections++;
	}
	intersections += intersectionsWith([start.beware, end.beware], points);
	return length + (corners >= 3 ? corners * PER_CORNER : 0) + intersections * PER_INTERSECTION;
}

/** Zigzags look best with a short middle. */
function bonusOf([a, b, c, d]: readonly XY[]): number {
	const outer = lineLength(a, b) + lineLength(c, d);
	const middle = lineLength(b, c);
	const bonus = outer >= middle ? 6 : outer >= 0.75 * middle ? 4 : outer >= 0.5 * middle ? 2 : 0;
	return a.y === b.y ? bonus : bonus + 1;
}

/** Of a line without any length it is 0; what slants has no way out. */
function angleOf(from: XY, to: XY): number {
	const [x, y] = [to.x - from.x, to.y - from.y];
	if (x && y) return 1;
	if (y) return y > 0 ? 27000 : 9000;
	return x < 0 ? 18000 : 0;
}

function intersectionsWith(ranges: readonly Range2D[], points: readonly XY[]): number {
	let all = 0;
	points.forEach((point, i) => {
		const around = ranges.filter(
			(range) => isWithin(point.x, range, 'x') && isWithin(point.y, range, 'y'),
		).length;
		const isEnd = i === 0 || i === points.length - 1;
		// An end lies in what is around its own object.
		const counted = isEnd ? Math.trunc(around / 2) : around;
		all += counted;
		if (i > 0 && !counted) all += ranges.filter((range) => cuts(points[i - 1], point, range)).length;
	});
	return all;
}

function cuts(from: XY, to: XY, range: Range2D): boolean {
	const [along, side] = from.y === to.y ? (['x', 'y'] as const) : (['y', 'x'] as const);
	return (
		isWithin(from[side], range, side) &&
		Math.min(from[along], to[along]) <= low(range, along) &&
		Math.max(from[along], to[along]) >= high(range, along)
	);
}

// --- What the user has moved

function moveLines(points: TrackPoint[], info: RouteInfo): void {
	const { obj1Lines, obj2Lines, middleLineAt } = info;
	const moved: LineCode[] = [];
	if (middleLineAt !== undefined) moved.push(LineCode.MiddleLine);
	if (obj1Lines >= 2) moved.push(LineCode.Obj1Line2);
	if (obj1Lines >= 3) moved.push(LineCode.Obj1Line3);
	if (obj2Lines >= 2) moved.push(LineCode.Obj2Line2);
	if (obj2Lines >= 3) moved.push(LineCode.Obj2Line3);
	for (const code of moved) {
		const index = info.polygonIndex(code, points);
		if (index < 0 || index + 1 >= points.length) continue;
		const axis = info.isHorizontalLine(code, points) ? 'y' : 'x';
		const by = info.offset(code)[axis];
		points[index][axis] += by;
		points[index + 1][axis] += by;
	}
}
