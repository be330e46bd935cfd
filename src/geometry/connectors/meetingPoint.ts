/**
 * Where the two halves of a connector meet, each of which runs out of its object. The cases are the engine's, down to the
 * last comparison: its run replaces ours as soon as it answers.
 */

import { Range2D } from '../Range2D';
import type { XY } from '../XY';
import { leavesAcross } from './RouteInfo';

/** One end of a run. */
export interface RouteEnd {
	readonly point: XY;
	/** The way out of its object, in hundredths of a degree. */
	readonly angle: number;
	/** The object. */
	readonly bound: Range2D;
	/** Around the object, with the distance that the run keeps. */
	readonly beware: Range2D;
}

type Axis = 'x' | 'y';

/** Along the way out of an object, and to its sides. */
export function axesOf(angle: number): { along: Axis; side: Axis } {
	return leavesAcross(angle) ? { along: 'x', side: 'y' } : { along: 'y', side: 'x' };
}

/** Whether it leaves to the right or down, where coordinates grow. */
export const leavesForwards = (angle: number) => angle === 0 || angle === 27000;

export const low = (range: Range2D, axis: Axis) => (axis === 'x' ? range.minX : range.minY);
export const high = (range: Range2D, axis: Axis) => (axis === 'x' ? range.maxX : range.maxY);
const middle = (range: Range2D, axis: Axis) => (axis === 'x' ? range.centerX : range.centerY);

/** Strictly: the edges don't count. */
export const isWithin = (value: number, range: Range2D, axis: Axis) =>
	value > low(range, axis) && value < high(range, axis);

const overlap = (a: Range2D, b: Range2D, axis: Axis) =>
	high(a, axis) > low(b, axis) && low(a, axis) < high(b, axis);

export interface Meeting {
	point: XY;
	/** What each half keeps off: objects close to each other make room. */
	beware1: Range2D;
	beware2: Range2D;
	/** The run passes between them although there is no room for it. */
	isTight: boolean;
}

export function findMeetingPoint(start: RouteEnd, end: RouteEnd): Meeting {
	const { beware: beware1 } = start;
	const { beware: beware2 } = end;
	const point = { x: between(beware1, beware2, 'x'), y: between(beware1, beware2, 'y') };
	const around = beware1.union(beware2);
	if (start.angle === end.angle) return besideBoth(start, end, point, around);
	if (leavesAcross(start.angle) === leavesAcross(end.angle)) return opposite(start, end, point, around);
	return acrossAndUpright(start, end, point, around);
}

function between(a: Range2D, b: Range2D, axis: Axis): number {
	if (low(a, axis) <= high(b, axis) && high(a, axis) >= low(b, axis))
		return (Math.max(low(a, axis), low(b, axis)) + Math.min(high(a, axis), high(b, axis))) / 2;
	const [first, second] = middle(a, axis) < middle(b, axis) ? [a, b] : [b, a];
	return (high(first, axis) + low(second, axis)) / 2;
}

type Find = (start: RouteEnd, end: RouteEnd, point: Record<Axis, number>, around: Range2D) => Meeting;

/** Both leave the same way, and meet on that side of both objects unless one is in the other's way. */
const besideBoth: Find = (start, end, point, around) => {
	const { along, side } = axesOf(start.angle);
	const isForwards = leavesForwards(start.angle);
	point[side] = (start.point[side] + end.point[side]) / 2;
	const isFree = (one: RouteEnd, { beware }: RouteEnd) =>
		one.point[side] <= low(beware, side) ||
		one.point[side] >= high(beware, side) ||
		(isForwards
			? high(one.beware, along) > low(beware, along)
			: low(one.beware, along) < high(beware, along));
	if (isFree(start, end) && isFree(end, start)) point[along] = (isForwards ? high : low)(around, along);
	return { point, beware1: start.beware, beware2: end.beware, isTight: false };
};

/** One leaves to the right and the other to the left, or one up and the other down. */
const opposite: Find = (start, end, point, around) => {
	const { along, side } = axesOf(start.angle);
	const isStartFirst = leavesForwards(start.angle);
	const [first, second] = isStartFirst ? [start, end] : [end, start];
	const stays = { point, beware1: start.beware, beware2: end.beware, isTight: false };
	const isInTheWay = high(first.beware, along) > low(second.beware, along);
	if (!overlap(first.beware, second.beware, side) || !isInTheWay) return stays;

	const room = low(second.bound, along) - high(first.bound, along);
	const facesTheOther =
		isWithin(start.point[side], end.beware, side) || isWithin(end.point[side], start.beware, side);
	if (high(first.bound, along) > low(second.bound, along) || !facesTheOther) {
		// Around both, on the nearer side.
		const isLow = Math.abs(low(around, side) - point[side]) <= Math.abs(high(around, side) - point[side]);
		point[side] = (isLow ? low : high)(around, side);
		const isFirstLower = middle(first.beware, side) < middle(second.beware, side);
		point[along] = isFirstLower !== isLow ? high(second.beware, along) : low(first.beware, along);
		return stays;
	}
	// They share the room between them as they would have kept it.
	const [wanted, wantedBySecond] = [
		high(first.beware, along) - high(first.bound, along),
		low(second.bound, along) - low(second.beware, along),
	];
	const all = wanted + wantedBySecond;
	const share = all === 0 ? 0 : Math.round((wanted * room) / all);
	const firstBeware = endingAt(first.beware, along, high(first.bound, along) + share);
	const secondBeware = beginningAt(second.beware, along, low(second.bound, along) - (room - share));
	const [beware1, beware2] = isStartFirst ? [firstBeware, secondBeware] : [secondBeware, firstBeware];
	return { point, beware1, beware2, isTight: true };
};

function endingAt({ minX, minY, maxX, maxY }: Range2D, axis: Axis, value: number): Range2D {
	return axis === 'x' ? new Range2D(minX, minY, value, maxY) : new Range2D(minX, minY, maxX, value);
}

function beginningAt({ minX, minY, maxX, maxY }: Range2D, axis: Axis, value: number): Range2D {
	return axis === 'x' ? new Range2D(value, minY, maxX, maxY) : new Range2D(minX, value, maxX, maxY);
}

/** One leaves across, the other upright. */
const acrossAndUpright: Find = (start, end, point, around) => {
	const isStartAcross = leavesAcross(start.angle);
	const [across, upright] = isStartAcross ? [start, end] : [end, start];
	const toTheRight = leavesForwards(across.angle);
	const down = leavesForwards(upright.angle);

	const areClose = overlap(start.beware, end.beware, 'x') && overlap(start.beware, end.beware, 'y');
	const near = (one: RouteEnd) => (areClose ? one.bound : one.beware);
	const [besideIt, belowIt] = [near(across), near(upright)];
	const facesAcross = toTheRight ? besideIt.maxX <= upright.point.x : besideIt.minX >= upright.point.x;
	const facesUpright = down ? belowIt.maxY <= across.point.y : belowIt.minY >= across.point.y;
	if (facesAcross && facesUpright) {
		const corner = { x: upright.point.x, y: across.point.y };
		return { point: corner, beware1: near(start), beware2: near(end), isTight: false };
	}

	const [a, u] = [across.beware, upright.beware];
	const isBlockedAcross = toTheRight ? a.maxX > u.minX : a.minX < u.maxX;
	const isBlockedUpright = down ? u.maxY > a.minY : u.minY < a.maxY;
	if (isBlockedAcross && isBlockedUpright) {
		point.x = toTheRight ? around.maxX : around.minX;
		point.y = down ? around.maxY : around.minY;
	}
	return { point, beware1: start.beware, beware2: end.beware, isTight: false };
};
