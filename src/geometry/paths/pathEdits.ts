/** What people do to a path, point by point. Nothing here knows of handles or pages; `tolerance` is in the path's unit. */

import type { XY } from '../XY';
import {
	ahead,
	behind,
	edgeOf,
	isClosed,
	nearestOnEdge,
	nextOf,
	type PathPoint,
	type PathPolygon,
	type PlaceOnEdge,
} from './PathGeometry';
import {
	CORNER,
	type Continuity,
	changedPath,
	type PathChange,
	type PointPlace,
	SMOOTH,
	SYMMETRIC,
	type Weight,
	withChanges,
	withWeight,
} from './pathChanges';

type Path = readonly PathPolygon[];

export interface PointFacts {
	readonly continuity: Continuity;
	/** The edge after the point is. */
	readonly curved: boolean;
	readonly hasAnEdgeOut: boolean;
	readonly weightIn: boolean;
	readonly weightOut: boolean;
	readonly canBeSplit: boolean;
}

const pointAt = (path: Path, { polygon, point }: PointPlace): PathPoint | undefined =>
	path[polygon]?.points[point];

/** Where a point is once others have changed the path. Nothing where it is gone. */
export function placeAfter(before: Path, now: Path, place: PointPlace): PointPlace | undefined {
	const point = pointAt(before, place);
	const asItWas = { polygon: place.polygon, point: place.point };
	if (before === now || !point) return asItWas;
	const isIt = ({ x, y }: PathPoint) => Math.abs(x - point.x) < 0.5 && Math.abs(y - point.y) < 0.5;
	const there = now.flatMap(({ points }, polygon) =>
		points.flatMap((other, at) => (isIt(other) ? [{ polygon, point: at }] : [])),
	);
	const isSame = (other: PointPlace) => other.polygon === place.polygon && other.point === place.point;
	// It may have been moved, too.
	const areAsMany = now[place.polygon]?.points.length === before[place.polygon].points.length;
	return there.find(isSame) ?? there[0] ?? (areAsMany ? asItWas : undefined);
}

/** The same changes, for a path in which others have changed something. */
export function changesAfter(before: Path, now: Path, changes: readonly PathChange[]): PathChange[] {
	let [was, is] = [before, now];
	return changes.flatMap((change) => {
		// A new point comes behind the one that it came behind.
		const behind = change.does === 'add' && change.point > 0 ? 1 : 0;
		const found = placeAfter(was, is, { ...change, point: change.point - behind });
		const placed = found ? [{ ...change, ...found, point: found.point + behind }] : [];
		was = withChanges(was, [change]);
		is = withChanges(is, placed);
		return placed;
	});
}

/** The place of the point before, where an edge comes from there. */
const previousOf = ({ points, closed }: PathPolygon, index: number): number | undefined =>
	index > 0 ? index - 1 : closed ? points.length - 1 : undefined;

/** The weights of a point that bend an edge. At the ends of an open polygon one may be left over from before. */
export function weightsOf(polygon: PathPolygon, index: number): { behind?: XY; ahead?: XY } {
	const point = polygon.points[index];
	return {
		behind: previousOf(polygon, index) === undefined ? undefined : behind(point),
		ahead: nextOf(polygon, index) === undefined ? undefined : ahead(point),
	};
}

export function factsAt(path: Path, place: PointPlace): PointFacts | undefined {
	const point = pointAt(path, place);
	if (!point) return undefined;
	const polygon = path[place.polygon];
	const next = nextOf(polygon, place.point);
	const weights = weightsOf(polygon, place.point);
	return {
		continuity: continuityOf(point),
		curved: next !== undefined && edgeOf(point, polygon.points[next]).isBezier(),
		hasAnEdgeOut: next !== undefined,
		weightIn: weights.behind !== undefined,
		weightOut: weights.ahead !== undefined,
		canBeSplit: path.length === 1 && previousOf(polygon, place.point) !== undefined && next !== undefined,
	};
}

/** Outlines of shapes and strokes by hand don't say it: they go on as they look. */
function continuityOf(point: PathPoint): Continuity {
	const { continuity } = point;
	if (continuity === CORNER || continuity === SMOOTH || continuity === SYMMETRIC) return continuity;
	const [from, to] = [behind(point), ahead(point)];
	if (!from || !to) return CORNER;
	const [back, on] = [wayTo(point, from), wayTo(point, to)];
	const isStraightOn = back.x * on.x + back.y * on.y < 0;
	const bend = Math.abs(back.x * on.y - back.y * on.x) / (lengthOf(back) * lengthOf(on) || 1);
	return isStraightOn && bend < 0.02 ? SMOOTH : CORNER;
}

const wayTo = (from: XY, to: XY): XY => ({ x: to.x - from.x, y: to.y - from.y });
const lengthOf = ({ x, y }: XY) => Math.hypot(x, y);
const along = (from: XY, way: XY, length: number): XY => {
	const share = length / (lengthOf(way) || 1);
	return { x: from.x + way.x * share, y: from.y + way.y * share };
};

// --- Moving

/** Its weights go along. */
export function moveOf(path: Path, place: PointPlace, at: XY): PathChange[] {
	const point = pointAt(path, place);
	return point ? [{ ...place, does: 'move', part: 'point', at, continuity: continuityOf(point) }] : [];
}

/** The weight on the other side swings along, unless the point is a corner. */
export function moveOfAWeight(path: Path, place: PointPlace, part: Weight, at: XY): PathChange[] {
	const point = pointAt(path, place);
	if (!point) return [];
	const continuity = continuityOf(point);
	const opposite = part === 'behind' ? 'ahead' : 'behind';
	const other = weightsOf(path[place.polygon], place.point)[opposite];
	const way = wayTo(at, point);
	const moves: PathChange[] = [{ ...place, does: 'move', part, at, continuity }];
	if (other && continuity !== CORNER && lengthOf(way)) {
		const length = lengthOf(continuity === SYMMETRIC ? way : wayTo(point, other));
		moves.push({ ...place, does: 'move', part: opposite, at: along(point, way, length), continuity });
	}
	return moves;
}

export function moveOfAPolygon(path: Path, polygon: number, by: XY): PathChange[] {
	return (path[polygon]?.points ?? []).flatMap(({ x, y }, point) =>
		moveOf(path, { polygon, point }, { x: x + by.x, y: y + by.y }),
	);
}

// --- Edges

interface PlaceOnPath extends PointPlace {
	/** On the edge behind the point. */
	readonly on: PlaceOnEdge;
}

/** The first of those that are equally near. */
export function nearestEdge(path: Path, at: XY, reach: number): PlaceOnPath | undefined {
	let nearest: PlaceOnPath | undefined;
	path.forEach((polygon, index) => {
		polygon.points.forEach((from, point) => {
			const next = nextOf(polygon, point);
			if (next === undefined || !mayBeNear(from, polygon.points[next], at, reach)) return;
			const on = nearestOnEdge(edgeOf(from, polygon.points[next]), at);
			if (on.distance <= reach && on.distance < (nearest?.on.distance ?? Number.POSITIVE_INFINITY))
				nearest = { polygon: index, point, on };
		});
	});
	return nearest;
}

/** A curve never leaves the box around its points. */
function mayBeNear(from: PathPoint, to: PathPoint, { x, y }: XY, reach: number): boolean {
	const places = [from, ahead(from) ?? from, behind(to) ?? to, to];
	const isWithin = (at: number, ends: number[]) =>
		at >= Math.min(...ends) - reach && at <= Math.max(...ends) + reach;
	return (
		isWithin(
			x,
			places.map((place) => place.x),
		) &&
		isWithin(
			y,
			places.map((place) => place.y),
		)
	);
}

/** A curve begins as the line that it was; its weights are there to be pulled. */
export function curving(path: Path, place: PointPlace, curved: boolean): PathChange[] {
	const polygon = path[place.polygon];
	const from = pointAt(path, place);
	const next = polygon && nextOf(polygon, place.point);
	if (!from || next === undefined) return [];
	const to = polygon.points[next];
	const end = { ...place, point: next };
	if (!curved) {
		return [
			{ ...place, does: 'remove', part: 'ahead' },
			{ ...end, does: 'remove', part: 'behind' },
		];
	}
	const way = wayTo(from, to);
	const third = lengthOf(way) / 3;
	// What was smooth on the other side alone would be pulled out of its way.
	return [
		{ ...place, does: 'move', part: 'ahead', at: along(from, way, third), continuity: CORNER },
		{ ...end, does: 'move', part: 'behind', at: along(to, way, -third), continuity: CORNER },
	];
}

/** Both weights come to lie on one line. */
export function continuing(path: Path, place: PointPlace, continuity: Continuity): PathChange[] {
	const point = pointAt(path, place);
	const weights = point ? weightsOf(path[place.polygon], place.point) : {};
	if (!point || !(weights.behind || weights.ahead)) return [];
	const { behind: from, ahead: to } = weights;
	const move = (part: Weight, at: XY): PathChange => ({ ...place, does: 'move', part, at, continuity });
	if (!from || !to || continuity === CORNER)
		return [...(from ? [move('behind', from)] : []), ...(to ? [move('ahead', to)] : [])];
	const [back, on] = [wayTo(point, from), wayTo(point, to)];
	const [backLength, onLength] = [lengthOf(back), lengthOf(on)];
	const [unitBack, unitOn] = [along({ x: 0, y: 0 }, back, 1), along({ x: 0, y: 0 }, on, 1)];
	let way = wayTo(unitBack, unitOn);
	// Both lie on the same side: the one that leaves stays.
	if (lengthOf(way) < 0.001) way = unitOn;
	const mean = (backLength + onLength) / 2;
	const isSymmetric = continuity === SYMMETRIC;
	return [
		move('behind', along(point, way, -(isSymmetric ? mean : backLength))),
		move('ahead', along(point, way, isSymmetric ? mean : onLength)),
	];
}

// --- Points that come and go

/** On the nearest edge. Gives where the point stands then, too. */
export function additionAt(path: Path, at: XY, reach: number): (PathChange & { does: 'add' }) | undefined {
	const nearest = nearestEdge(path, at, reach);
	if (!nearest) return undefined;
	const { polygon, point, on } = nearest;
	return { polygon, point: point + 1, does: 'add', at: { x: on.x, y: on.y } };
}

/** A polygon that would be flat then goes as a whole. */
export function removalOf(path: Path, place: PointPlace): PathChange[] {
	if (!pointAt(path, place)) return [];
	const removal: PathChange = { ...place, does: 'remove' };
	const { polygon } = place;
	const { closed, points } = changedPath([path[polygon]], [{ ...removal, polygon: 0 }])[0] ?? {};
	const isBent = points?.some((point) => behind(point) || ahead(point));
	if (points && (points.length > 2 || !closed || isBent)) return [removal];
	return path[polygon].points.map((_, at, { length }) => ({
		polygon,
		point: length - 1 - at,
		does: 'remove',
	}));
}

/** Whether the path runs straight on through the point. */
export function liesOnALine(path: Path, place: PointPlace, tolerance: number): boolean {
	const polygon = path[place.polygon];
	const point = pointAt(path, place);
	const [before, after] = point
		? [previousOf(polygon, place.point), nextOf(polygon, place.point)]
		: [undefined, undefined];
	if (!point || before === undefined || after === undefined || polygon.points.length < 3) return false;
	const [from, to] = [polygon.points[before], polygon.points[after]];
	return isStraight(from, point) && isStraight(point, to) && distanceFrom(from, to, point) <= tolerance;
}

const isStraight = (from: PathPoint, to: PathPoint) => !edgeOf(from, to).isBezier();

/** From the line between two points, and not from what lies beyond them. */
const distanceFrom = (from: XY, to: XY, at: XY) =>
	nearestOnEdge(edgeOf({ x: from.x, y: from.y }, { x: to.x, y: to.y }), at).distance;

// --- The whole path

/** A closed polygon opens at the point; an open one becomes two. */
export function splitAt(path: Path, place: PointPlace): PathPolygon[] | undefined {
	if (!factsAt(path, place)?.canBeSplit) return undefined;
	const [{ closed, points }] = path;
	const point = points[place.point];
	const start = { ...withWeight(point, 'behind'), continuity: CORNER };
	const end = { ...withWeight(point, 'ahead'), continuity: CORNER };
	const [before, after] = [points.slice(0, place.point), points.slice(place.point + 1)];
	return closed
		? [{ closed: false, points: [start, ...after, ...before, end] }]
		: [
				{ closed: false, points: [...before, end] },
				{ closed: false, points: [start, ...after] },
			];
}

/** Two points have nothing between them that could be closed. */
const canBeClosed = ({ closed, points }: PathPolygon) => !closed && points.length > 2;

export const canBeClosedOrOpened = (path: Path): boolean => isClosed(path) || path.some(canBeClosed);

/** An opened polygon is without the edge that led back to its start, and gets it again when it is closed. */
export function closedOrOpened(path: Path): PathPolygon[] {
	if (isClosed(path)) return path.map((polygon) => ({ ...polygon, closed: false }));
	return path.map((polygon) => {
		if (!canBeClosed(polygon)) return polygon;
		const { points } = polygon;
		const [start, end] = [points[0], points.at(-1)!];
		const isTheSame = lengthOf(wayTo(start, end)) <= 1;
		const joined = isTheSame ? [withWeight(start, 'behind', behind(end)), ...points.slice(1, -1)] : points;
		return { ...polygon, closed: true, points: joined };
	});
}

/** Curves that run straight are lines then. With `pointsOnALine` nothing is left of points that change nothing, either. */
export function simplified(path: Path, pointsOnALine: boolean, tolerance: number): PathPolygon[] {
	const straightened = path.flatMap((polygon, at) =>
		polygon.points.flatMap((from, point) => {
			const next = nextOf(polygon, point);
			if (next === undefined) return [];
			const edge = edgeOf(from, polygon.points[next]);
			const isFlat =
				edge.isBezier() &&
				[edge.controlA, edge.controlB].every(
					(weight) => distanceFrom(edge.start, edge.end, weight) <= tolerance,
				);
			return isFlat ? curving(path, { polygon: at, point }, false) : [];
		}),
	);
	const lines = changedPath(path, straightened);
	return pointsOnALine ? lines.map((polygon) => withoutPointsOnALine(polygon, tolerance)) : lines;
}

/** Each point that goes is held against the line that takes its place, or a long bend would become one line bit by bit. */
function withoutPointsOnALine(polygon: PathPolygon, tolerance: number): PathPolygon {
	const { points, closed } = polygon;
	const least = closed ? 3 : 2;
	const kept = [points[0]];
	let left: PathPoint[] = [];
	for (let at = 1; at < points.length; at++) {
		const point = points[at];
		const next = nextOf(polygon, at);
		const after = next === undefined ? undefined : points[next];
		const rest = points.length - at;
		const goes =
			after &&
			kept.length + rest > least &&
			isStraight(points[at - 1], point) &&
			isStraight(point, after) &&
			[...left, point].every((each) => distanceFrom(kept.at(-1)!, after, each) <= tolerance);
		if (goes) left.push(point);
		else {
			kept.push(point);
			left = [];
		}
	}
	const simple = { ...polygon, points: kept };
	const isStartOnALine =
		closed && kept.length > least && liesOnALine([simple], { polygon: 0, point: 0 }, tolerance);
	return isStartOnALine ? { ...simple, points: kept.slice(1) } : simple;
}
