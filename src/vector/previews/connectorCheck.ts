/** For developers: whether connectors run here as the engine has drawn them. The log gets a line for each. */

import { console } from '../../core/console';
import { route } from '../../geometry/connectors/route';
import { nodeOfTheTied } from '../../geometry/connectors/ties';
import { Point } from '../../geometry/Point';
import type { PathPoint } from '../../geometry/paths/PathGeometry';
import type { XY } from '../../geometry/XY';
import type { VectorEntry } from '../../protocol/vectors/pages';
import { extract } from '../hits/VectorLineGeometryExtractor';

/** Twips between two runs that count as the same. */
const TOLERANCE = 4;

export function checkAgainstTheEngine(data: {
	readonly objects: ReadonlyMap<number, VectorEntry>;
	readonly order: readonly number[];
}): void {
	for (const id of data.order) {
		const object = data.objects.get(id);
		const engine = object?.routing && trackOf(object);
		if (!engine || engine.length < 2) continue;
		const { routing, tiedToAtStart, tiedToAtEnd } = object;
		const routed = route(routing!, nodeOfTheTied(data, tiedToAtStart), nodeOfTheTied(data, tiedToAtEnd));
		if (!routed) {
			console.log(`ROUTEPROBE id=${id} kept, the run was set from outside`);
			continue;
		}
		const worst = furthestApart(engine, routed);
		const isMismatch = worst > TOLERANCE;
		const counts = `kind=${routing!.kind} engine=${engine.length} routed=${routed.length}`;
		const distance = worst === Infinity ? 'count' : worst.toFixed(1);
		console.log(`ROUTEPROBE id=${id} ${counts} worst=${distance}${isMismatch ? ' MISMATCH' : ''}`);
		if (isMismatch) console.log(`ROUTEPROBE engine ${write(engine)} routed ${write(routed)}`);
	}
}

/** How the engine has drawn a connector. */
export function trackOf({ primitives = [] }: VectorEntry): PathPoint[] | undefined {
	return extract(primitives)[0]?.points;
}

function furthestApart(engine: readonly XY[], routed: readonly XY[]): number {
	const count = routed.length;
	if (engine.length !== count || count < 2) return Infinity;
	const inner = engine
		.slice(1, -1)
		.flatMap(({ x, y }, i) => [Math.abs(x - routed[i + 1].x), Math.abs(y - routed[i + 1].y)]);
	// The drawn line ends under its arrow heads.
	return Math.max(
		...inner,
		offTheLine(engine[0], routed[0], routed[1]),
		offTheLine(engine[count - 1], routed[count - 2], routed[count - 1]),
	);
}

/** The distance from the straight line through two points. */
export function offTheLine(point: XY, a: XY, b: XY): number {
	const fromA = new Point(point.x - a.x, point.y - a.y);
	const line = new Point(b.x - a.x, b.y - a.y);
	const length = line.length();
	return length ? Math.abs(fromA.cross(line)) / length : fromA.length();
}

const write = (points: readonly XY[]) =>
	JSON.stringify(points.map(({ x, y }) => [Math.round(x), Math.round(y)]));
