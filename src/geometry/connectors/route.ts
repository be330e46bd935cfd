/**
 * How a connector runs, by the engine's own rules: so it can be drawn at once while somebody makes it, or moves what it is
 * tied to. The engine's run replaces ours when it comes.
 */

import { Point } from '../Point';
import type { PathPoint } from '../paths/PathGeometry';
import { Range2D } from '../Range2D';
import type { XY } from '../XY';
import type { ConnectorNode, ConnectorRouting, ConnectorTie } from './ConnectorRouting';
import { LineCode, leavesAcross, RouteInfo, type TrackPoint } from './RouteInfo';
import { directionOf, Escape, escapeAngleOf, type TiePoint, tiePoint } from './ties';
import { type Track, track } from './track';

interface RoutedTrack {
	points: TrackPoint[];
	info: RouteInfo;
}

const angles = [0, 9000, 18000, 27000];
const sides = [0, 1, 2, 3];

/** Free ends have no node. Nothing where the run was set from outside. */
export function route(
	routing: ConnectorRouting,
	startNode?: ConnectorNode,
	endNode?: ConnectorNode,
): PathPoint[] | undefined {
	const track = routeTrack(routing, startNode, endNode);
	return track && asPath(track.points);
}

/** How a connector runs, with the lines that its run has. */
export function routeTrack(
	routing: ConnectorRouting,
	startNode?: ConnectorNode,
	endNode?: ConnectorNode,
): RoutedTrack | undefined {
	const { tieAtStart, tieAtEnd, lineDeltas, trackUserDefined, curveFollowsOOXML } = routing;
	if (trackUserDefined) return undefined;
	const ends = [placeOf(tieAtStart), placeOf(tieAtEnd)] as const;
	const plain = new RouteInfo();
	plain.curveFollowsOOXML = curveFollowsOOXML === true;
	const found = best(routing, ...ends, startNode, endNode, plain);
	if (lineDeltas.every((delta) => !delta)) return found;
	// Which lines there are to move is known only now. Moving them costs nothing, so the same run wins again.
	moveLinesBy(lineDeltas, found, routing.kind);
	return best(routing, ...ends, startNode, endNode, found.info);
}

const placeOf = ({ x = 0, y = 0 }: ConnectorTie) => new Point(x, y);

function moveLinesBy(deltas: readonly number[], { points, info }: RoutedTrack, kind: string): void {
	if (kind === 'ortho' || kind === 'bezier') {
		linesWithDeltas(info).forEach((code, i) => {
			info.setLineOffset(code, points, deltas[i] ?? 0);
		});
	} else if (kind === 'three') {
		const along = (angle: number, by = 0) => (leavesAcross(angle) ? { x: by, y: 0 } : { x: 0, y: by });
		info.obj1Line2 = along(info.angle1, deltas[0]);
		info.obj2Line2 = along(info.angle2, deltas[1]);
	}
}

/** Those that the user can move, in the order in which it is kept how far. */
export function linesWithDeltas({ obj1Lines, obj2Lines, middleLineAt }: RouteInfo): LineCode[] {
	const lines: LineCode[] = [];
	if (obj1Lines >= 2) lines.push(LineCode.Obj1Line2);
	if (obj1Lines >= 3) lines.push(LineCode.Obj1Line3);
	if (middleLineAt !== undefined) lines.push(LineCode.MiddleLine);
	if (obj2Lines >= 3) lines.push(LineCode.Obj2Line3);
	if (obj2Lines >= 2) lines.push(LineCode.Obj2Line2);
	return lines.slice(0, 3);
}

/** One way to tie an end. */
interface TriedEnd extends TiePoint {
	bound: Range2D;
	beware: Range2D;
}

/** The cheapest run of all that the ends allow; the first of those that cost the same. */
export function best(
	routing: ConnectorRouting,
	first: XY,
	last: XY,
	startNode: ConnectorNode | undefined,
	endNode: ConnectorNode | undefined,
	info: RouteInfo,
): RoutedTrack {
	const { kind, tieAtStart, tieAtEnd, nodeDistances, againstSnapRectangles } = routing;
	const [startAcross, startDown, endAcross, endDown] = nodeDistances;
	const starts = waysToTie(first, startNode, tieAtStart, againstSnapRectangles, startAcross, startDown);
	const ends = waysToTie(last, endNode, tieAtEnd, againstSnapRectangles, endAcross, endDown);

	let found: RoutedTrack = { points: [], info: info.clone() };
	let cost = Infinity;
	for (const start of starts)
		for (const end of ends)
			for (const angle1 of anglesOf(start))
				for (const angle2 of anglesOf(end)) {
					const tried = info.clone();
					const { points, quality }: Track = track(
						kind,
						start.point,
						angle1,
						start.bound,
						start.beware,
						end.point,
						angle2,
						end.bound,
						end.beware,
						tried,
					);
					if (quality < cost) [found, cost] = [{ points, info: tried }, quality];
				}
	return found;
}

const anglesOf = ({ waysOut }: TriedEnd) => angles.filter((angle) => waysOut & directionOf(angle));

function waysToTie(
	place: XY,
	node: ConnectorNode | undefined,
	tie: ConnectorTie,
	againstSnapRectangles = false,
	across = 0,
	down = 0,
): TriedEnd[] {
	const free = { point: new Point(place.x, place.y), waysOut: Escape.All };
	if (!node) {
		const nowhere = new Range2D(place.x, place.y, place.x, place.y);
		return [{ ...free, bound: nowhere, beware: nowhere }];
	}
	const bound = againstSnapRectangles ? node.snap : node.bound;
	const beware = bound.expand(across, down);
	const tied =
		tie.bestVertex === true
			? sides.map((side) => tiePoint(node, { ...tie, autoVertex: true }, side))
			: [tiePoint(node, tie, tie.point ?? 0)];
	return tied.map((end) => {
		const { point, waysOut } = end ?? free;
		return { point, waysOut: waysOut || escapeAngleOf(node, point), bound, beware };
	});
}

/** The form in which paths are drawn. */
export function asPath(track: readonly TrackPoint[]): PathPoint[] {
	const path: PathPoint[] = [];
	let ahead: TrackPoint | undefined;
	let behind: TrackPoint | undefined;
	for (const point of track) {
		const { x, y, flag } = point;
		const last = path.at(-1);
		if (flag === 'control') {
			if (last && !ahead) ahead = point;
			else behind = point;
			continue;
		}
		if (last && ahead) [last.aheadX, last.aheadY] = [ahead.x, ahead.y];
		path.push({
			x,
			y,
			...(behind && { behindX: behind.x, behindY: behind.y }),
			...(flag === 'symmetric' && { continuity: 2 }),
		});
		ahead = behind = undefined;
	}
	return path;
}

export const center = (range: Range2D): Point => new Point(range.centerX, range.centerY);
export const same = (a: XY, b: XY): boolean => a.x === b.x && a.y === b.y;
