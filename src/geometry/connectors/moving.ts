/**
 * How connectors run while somebody drags what they are tied to, one of their ends, a glue point or one of their lines.
 * Nothing is changed or sent: the engine's run replaces these after the drag. Whoever moves an object or an end has the
 * connector laid out anew, even if its run was set from outside.
 */

import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Matrix2D } from '../Matrix2D';
import type { PathPoint } from '../paths/PathGeometry';
import { Range2D } from '../Range2D';
import type { XY } from '../XY';
import type { ConnectorNode, ConnectorRouting, ConnectorTie } from './ConnectorRouting';
import { LineCode, leavesAcross, type RouteInfo } from './RouteInfo';
import { linesWithDeltas, route, routeTrack } from './route';
import { nodeOfTheTied } from './ties';

/** A page, as the client keeps it. */
interface Page {
	readonly objects: ReadonlyMap<number, VectorEntry>;
	readonly order: readonly number[];
}

interface LineHandle {
	/** It moves its line along x, otherwise along y. */
	movesAcross: boolean;
	/** The place of what it changes in `lineDeltas`. */
	delta: number;
}

const unitSquare = new Range2D(0, 0, 1, 1);

/** The ids of the connectors that hold on to any of these objects, from back to front. */
export function tiedTo({ objects, order }: Page, objectIds: Iterable<number>): number[] {
	const ids = new Set<number | undefined>(objectIds);
	return order.filter((id) => {
		const { routing, tiedToAtStart, tiedToAtEnd } = objects.get(id) ?? {};
		return routing && (ids.has(tiedToAtStart) || ids.has(tiedToAtEnd));
	});
}

/** While the objects with these ids stand elsewhere; without a matrix, as they are. */
export function routeWithMoved(
	data: Page,
	connector: VectorEntry,
	moved: ReadonlySet<number>,
	matrix?: Matrix2D,
): PathPoint[] | undefined {
	if (!connector.routing) return undefined;
	let routing = layOut(connector.routing);
	if (matrix && moved.has(connector.id)) routing = routingThrough(routing, matrix);
	return routeThrough(data, connector, routing, (id, node) =>
		matrix && moved.has(id) ? nodeThrough(node, matrix) : node,
	);
}

/** Also one that was set from outside. */
const layOut = (routing: ConnectorRouting): ConnectorRouting => ({ ...routing, trackUserDefined: false });

/** Of a connector that is moved itself. Ends that hold on to an object stay there all the same. */
export function routingThrough(routing: ConnectorRouting, matrix: Matrix2D): ConnectorRouting {
	const { tieAtStart, tieAtEnd } = routing;
	return { ...routing, tieAtStart: through(tieAtStart, matrix), tieAtEnd: through(tieAtEnd, matrix) };
}

function through(tie: ConnectorTie, matrix: Matrix2D): ConnectorTie {
	const { x, y } = tie;
	if (x === undefined || y === undefined) return tie;
	const place = matrix.apply(x, y);
	return { ...tie, x: place.x, y: place.y };
}

/** While a glue point stands elsewhere on the unit square of its object. */
export function routeWithAGluePoint(
	data: Page,
	connector: VectorEntry,
	objectId: number,
	index: number,
	{ x, y }: XY,
): PathPoint[] | undefined {
	if (!connector.routing) return undefined;
	return routeThrough(data, connector, layOut(connector.routing), (id, node) =>
		id === objectId
			? { ...node, gluePoints: node.gluePoints.map((glue, i) => (i === index ? { ...glue, x, y } : glue)) }
			: node,
	);
}

/** Each tied object goes through `changed`. */
export function routeThrough(
	data: Page,
	{ tiedToAtStart, tiedToAtEnd }: VectorEntry,
	routing: ConnectorRouting,
	changed: (objectId: number, node: ConnectorNode) => ConnectorNode,
): PathPoint[] | undefined {
	const [start, end] = [tiedToAtStart, tiedToAtEnd].map((id) => {
		const node = nodeOfTheTied(data, id);
		return node && changed(id!, node);
	});
	return route(routing, start, end);
}

/** While an end is dragged: to another object, or to nowhere. */
export function routeWithAnEnd(
	data: Page,
	connector: VectorEntry,
	atStart: boolean,
	tie: ConnectorTie,
	tiedTo: number | undefined,
): PathPoint[] | undefined {
	if (!connector.routing) return undefined;
	const routing = { ...layOut(connector.routing), [atStart ? 'tieAtStart' : 'tieAtEnd']: tie };
	const dragged = nodeOfTheTied(data, tiedTo);
	const other = nodeOfTheTied(data, atStart ? connector.tiedToAtEnd : connector.tiedToAtStart);
	return atStart ? route(routing, dragged, other) : route(routing, other, dragged);
}

export function nodeThrough(node: ConnectorNode, matrix: Matrix2D): ConnectorNode {
	const transform = node.transform.then(matrix);
	return {
		...node,
		transform,
		snap: unitSquare.transform(transform),
		bound: node.bound.transform(matrix),
	};
}

// --- Handles of lines

/** The engine's first two handles are the ends; those of the lines follow. */
const FIRST_LINE_HANDLE = 2;

export function lineOfTheHandle(info: RouteInfo, handleNumber: number): LineCode | undefined {
	const { obj1Lines, obj2Lines, middleLineAt } = info;
	let at = handleNumber - FIRST_LINE_HANDLE;
	if (at < 0) return undefined;
	const ofStart = Math.max(obj1Lines - 1, 0);
	if (at < ofStart) return at === 0 ? LineCode.Obj1Line2 : LineCode.Obj1Line3;
	at -= ofStart;
	const ofEnd = Math.max(obj2Lines - 1, 0);
	if (at < ofEnd) return at === 0 ? LineCode.Obj2Line2 : LineCode.Obj2Line3;
	return at === ofEnd && middleLineAt !== undefined ? LineCode.MiddleLine : undefined;
}

/** Nothing where it moves no line. */
export function lineHandle(
	data: Page,
	{ routing, tiedToAtStart, tiedToAtEnd }: VectorEntry,
	handleNumber: number,
): LineHandle | undefined {
	const track =
		routing && routeTrack(routing, nodeOfTheTied(data, tiedToAtStart), nodeOfTheTied(data, tiedToAtEnd));
	if (!track) return undefined;
	const { info, points } = track;
	const { kind } = routing;
	if (kind === 'three') {
		const delta = handleNumber - FIRST_LINE_HANDLE;
		if (delta !== 0 && delta !== 1) return undefined;
		return { movesAcross: leavesAcross(delta ? info.angle2 : info.angle1), delta };
	}
	if (kind !== 'ortho' && kind !== 'bezier') return undefined;
	const code = lineOfTheHandle(info, handleNumber);
	const delta = code === undefined ? -1 : linesWithDeltas(info).indexOf(code);
	return delta < 0 ? undefined : { movesAcross: !info.isHorizontalLine(code!, points), delta };
}

/** Where the handles stand that move lines: in their middles, or where a run of three lines turns. */
export function placesOfLines(
	routing: ConnectorRouting,
	startNode?: ConnectorNode,
	endNode?: ConnectorNode,
): (XY & { point: number })[] {
	if (routing.kind === 'one') return [];
	// A curve follows the lines of an angled run.
	const kind = routing.kind === 'bezier' ? 'ortho' : routing.kind;
	const track = routeTrack({ ...routing, kind }, startNode, endNode);
	if (!track) return [];
	const { info, points } = track;
	if (kind === 'three') {
		const [start, first, second, end] = points;
		// A free end has no line of its own to leave by.
		return [[first, start] as const, [second, end] as const].flatMap(([{ x, y }, outer], at) =>
			x === outer.x && y === outer.y ? [] : [{ point: FIRST_LINE_HANDLE + at, x, y }],
		);
	}
	const movable = linesWithDeltas(info);
	return [0, 1, 2, 3, 4].flatMap((number) => {
		const point = FIRST_LINE_HANDLE + number;
		const code = lineOfTheHandle(info, point);
		const at = code === undefined || !movable.includes(code) ? -1 : info.polygonIndex(code, points);
		const [from, to] = [points[at], points[at + 1]];
		return from && to ? [{ point, x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 }] : [];
	});
}

/** `by` is how far its handle was dragged since the run that the connector has. */
export function routingWithALineMoved(
	data: Page,
	connector: VectorEntry,
	handleNumber: number,
	by: XY,
): ConnectorRouting | undefined {
	const { routing } = connector;
	const handle = lineHandle(data, connector, handleNumber);
	if (!routing || !handle) return undefined;
	const { movesAcross, delta } = handle;
	const lineDeltas = [...routing.lineDeltas];
	while (lineDeltas.length <= delta) lineDeltas.push(0);
	lineDeltas[delta] += movesAcross ? by.x : by.y;
	const lineDeltaCount = Math.max(routing.lineDeltaCount ?? 0, delta + 1);
	return { ...routing, lineDeltas, lineDeltaCount };
}

export function routeWithALineMoved(
	data: Page,
	connector: VectorEntry,
	handleNumber: number,
	by: XY,
): PathPoint[] | undefined {
	const routing = routingWithALineMoved(data, connector, handleNumber, by);
	return routing && routeThrough(data, connector, routing, (_id, node) => node);
}
