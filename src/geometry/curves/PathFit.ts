/**
 * Smooth paths for lines that people draw by hand: as few curves as stay near the places of the mouse. Where the hand has
 * turned sharply, the path keeps the corner.
 */

import { Point } from '../Point';
import type { PathPoint } from '../paths/PathGeometry';

/** A cubic curve: its ends, and the control points between them. */
type Curve = readonly [Point, Point, Point, Point];

/** A turn by more than this is a corner. */
const SHARP = Math.PI / 3;
/** How often the places are matched anew with a curve that almost fits, and how far it may be off for that. */
const ROUNDS = 4;
const ALMOST = 4;

/** Through all places, in their unit. A closed path ends where it began, and doesn't name that point again. */
export function fit(
	places: readonly { readonly x: number; readonly y: number }[],
	tolerance: number,
	cornerReach: number,
	closed: boolean,
): PathPoint[] {
	const line = (closed ? [...places, ...places.slice(0, 1)] : places)
		.filter(({ x, y }, at, all) => !at || x !== all[at - 1].x || y !== all[at - 1].y)
		.map(({ x, y }) => new Point(x, y));
	const last = line.length - 1;
	const path: PathPoint[] = line.slice(0, 1).map(({ x, y }) => ({ x, y }));
	if (last < 1) return path;

	const corners = [0, ...cornersOf(line, cornerReach), last];
	const seam = closed ? smoothSeam(line, cornerReach) : undefined;
	corners.slice(1).forEach((end, at) => {
		const run = line.slice(corners[at], end + 1);
		const out = at === 0 && seam ? seam : wayFrom(run, 0, 1, cornerReach);
		const back = end === last && seam ? seam.multiplyBy(-1) : wayFrom(run, run.length - 1, -1, cornerReach);
		if (!seam && isStraight(run, tolerance)) path.push({ x: line[end].x, y: line[end].y });
		else addCurves(run, out, back, tolerance, cornerReach, path);
	});
	if (closed && path.length > 2) {
		const { behindX, behindY } = path.pop()!;
		Object.assign(path[0], behindX !== undefined && { behindX, behindY });
	}
	return path;
}

// --- Corners

function cornersOf(line: readonly Point[], reach: number): number[] {
	// A tight bend turns as far, but not all at once.
	const turns = line.map((_, at) => Math.min(turnAt(line, at, reach), turnAt(line, at, reach / 3)));
	const isSharpestAround = (at: number) =>
		[-1, 1].every((step) => {
			for (let other = at + step; line[other]?.distanceTo(line[at]) < reach; other += step) {
				if (turns[other] > turns[at] || (step < 0 && turns[other] === turns[at])) return false;
			}
			return true;
		});
	return line.flatMap((_, at) => (turns[at] > SHARP && isSharpestAround(at) ? [at] : []));
}

function turnAt(line: readonly Point[], at: number, reach: number): number {
	const [before, after] = [firstBeyond(line, at, -1, reach), firstBeyond(line, at, 1, reach)];
	return before && after ? turnBetween(line[at].subtract(before), after.subtract(line[at])) : 0;
}

/** The first place that lies so far away; nothing where the line ends before. */
function firstBeyond(line: readonly Point[], from: number, step: number, reach: number): Point | undefined {
	let at = from + step;
	while (line[at]?.distanceTo(line[from]) < reach) at += step;
	return line[at];
}

const turnBetween = (one: Point, other: Point) => Math.abs(Math.atan2(one.cross(other), one.dot(other)));

/** The way in which a closed line goes on over its start; nothing where it has a corner there. */
function smoothSeam(line: readonly Point[], reach: number): Point | undefined {
	const out = wayFrom(line, 0, 1, reach);
	const arriving = wayFrom(line, line.length - 1, -1, reach).multiplyBy(-1);
	return turnBetween(arriving, out) > SHARP ? undefined : unit(out.add(arriving));
}

/** The direction of the line at one of its places. Single places tremble with the hand. */
function wayFrom(line: readonly Point[], from: number, step: number, reach: number): Point {
	const to = firstBeyond(line, from, step, reach / 2) ?? line.at(step > 0 ? -1 : 0)!;
	return unit(to.subtract(line[from]));
}

function unit(way: Point): Point {
	return way.multiplyBy(1 / (Math.hypot(way.x, way.y) || 1));
}

// --- Curves

function isStraight(run: readonly Point[], tolerance: number): boolean {
	const [start, end] = [run[0], run.at(-1)!];
	const way = end.subtract(start);
	const length = Math.hypot(way.x, way.y);
	return run.every((place) => {
		const to = place.subtract(start);
		const along = way.dot(to) / (length || 1);
		return (
			Math.abs(way.cross(to)) <= tolerance * length && along >= -tolerance && along <= length + tolerance
		);
	});
}

/** From the last point of the path on. The line leaves by `out`, and is looked back into by `back`. */
function addCurves(
	run: readonly Point[],
	out: Point,
	back: Point,
	tolerance: number,
	reach: number,
	path: PathPoint[],
): void {
	let shares = sharesOf(run);
	let split = 0;
	for (let round = 0; round < ROUNDS; round++) {
		const curve = curveThrough(run, shares, out, back);
		const off = run.map((place, at) => place.distanceTo(pointOn(curve, shares[at])));
		const most = Math.max(...off.slice(1, -1), 0);
		if (most <= tolerance) {
			const [, ahead, behind, { x, y }] = curve;
			Object.assign(path.at(-1)!, { aheadX: ahead.x, aheadY: ahead.y });
			path.push({ x, y, behindX: behind.x, behindY: behind.y });
			return;
		}
		split = off.indexOf(most, 1);
		if (most > ALMOST * tolerance) break;
		shares = run.map((place, at) => nearer(curve, shares[at], place));
	}
	const way = unit(wayFrom(run, split, 1, reach).subtract(wayFrom(run, split, -1, reach)));
	addCurves(run.slice(0, split + 1), out, way.multiplyBy(-1), tolerance, reach, path);
	addCurves(run.slice(split), way, back, tolerance, reach, path);
}

/** Where the places are on their way, from 0 to 1. */
function sharesOf(run: readonly Point[]): number[] {
	let length = 0;
	const lengths = run.map((place, at) => {
		length += at ? place.distanceTo(run[at - 1]) : 0;
		return length;
	});
	return lengths.map((along) => along / (length || 1));
}

/** The curve with these directions at its ends that is nearest to the places, by least squares. */
function curveThrough(run: readonly Point[], shares: readonly number[], out: Point, back: Point): Curve {
	const [start, end] = [run[0], run.at(-1)!];
	let [outOut, outBack, backBack, outRest, backRest] = [0, 0, 0, 0, 0];
	run.forEach((place, at) => {
		const t = shares[at];
		const rest = 1 - t;
		const [first, second] = [3 * rest * rest * t, 3 * rest * t * t];
		const ends = start.multiplyBy(rest ** 3 + first).add(end.multiplyBy(t ** 3 + second));
		const missing = place.subtract(ends);
		outOut += first * first;
		outBack += first * second * out.dot(back);
		backBack += second * second;
		outRest += first * out.dot(missing);
		backRest += second * back.dot(missing);
	});
	const whole = outOut * backBack - outBack * outBack;
	const reaches = [outRest * backBack - backRest * outBack, outOut * backRest - outBack * outRest];
	const length = start.distanceTo(end);
	const [first, second] = reaches.map((reach) => reach / whole);
	// Control points behind the ends, or far off, would make loops.
	const isSound = [first, second].every((reach) => reach > length / 1000 && reach < 4 * length);
	const [ahead, behind] = isSound ? [first, second] : [length / 3, length / 3];
	return [start, start.add(out.multiplyBy(ahead)), end.add(back.multiplyBy(behind)), end];
}

function pointOn([start, first, second, end]: Curve, t: number): Point {
	const rest = 1 - t;
	const [a, b, c, d] = [rest ** 3, 3 * rest * rest * t, 3 * rest * t * t, t ** 3];
	return new Point(
		a * start.x + b * first.x + c * second.x + d * end.x,
		a * start.y + b * first.y + c * second.y + d * end.y,
	);
}

/** One step of Newton's towards the share of the curve that lies nearest to the place. */
function nearer(curve: Curve, t: number, place: Point): number {
	const [start, first, second, end] = curve;
	const rest = 1 - t;
	const [one, two, three] = [first.subtract(start), second.subtract(first), end.subtract(second)];
	const speed = one
		.multiplyBy(3 * rest * rest)
		.add(two.multiplyBy(6 * rest * t))
		.add(three.multiplyBy(3 * t * t));
	const bend = two
		.subtract(one)
		.multiplyBy(6 * rest)
		.add(three.subtract(two).multiplyBy(6 * t));
	const off = pointOn(curve, t).subtract(place);
	const slope = speed.dot(speed) + off.dot(bend);
	return slope ? Math.min(1, Math.max(0, t - off.dot(speed) / slope)) : t;
}
