/**
 * Lays a dash pattern along a line where its dashes are needed as lines of their own. The pattern begins with a dash at
 * the first point; its lengths are dashes and gaps in turn, so with an odd number of them the roles swap each round.
 */

/** What the line's points are able to: they may lie in the plane or in space. */
export interface PointWays<P> {
	lengthOf(from: P, to: P): number;
	between(from: P, to: P, share: number): P;
}

/**
 * A closed line is walked from its first point back to it; no dash is joined over that point. Without a pattern the
 * whole line is one dash. `allowedPieces` limits dashes and gaps together: a finer pattern is stretched.
 */
export function applyLineDashing<P>(
	points: P[],
	closed: boolean,
	pattern: readonly number[],
	patternLength: number,
	allowedPieces: number,
	ways: PointWays<P>,
	onDash: (points: P[]) => void,
	onGap?: (points: P[]) => void,
): void {
	const lengths = points
		.slice(0, closed ? points.length : -1)
		.map((point, index) => ways.lengthOf(point, points[(index + 1) % points.length]));
	const whole = lengths.reduce((sum, length) => sum + length, 0);
	const stretched = stretchPattern(pattern, patternLength, whole, allowedPieces);
	if (!stretched || !points.length) {
		onDash(points);
		onGap?.(points);
		return;
	}

	let piece: P[] = [];
	layPattern(
		lengths.map((length) => (Math.abs(length) <= 1e-9 ? 0 : length)),
		stretched,
		isLess,
		(index, from, to, isDash) => {
			if (!isDash && !onGap) return;
			const [start, end] = [points[index], points[(index + 1) % points.length]];
			if (!piece.length) piece.push(ways.between(start, end, from / lengths[index]));
			piece.push(to === undefined ? end : ways.between(start, end, to / lengths[index]));
		},
		(isDash) => {
			if (piece.length) (isDash ? onDash : onGap)?.(piece);
			piece = [];
		},
	);
}

/** Nothing where the pattern leads nowhere. `patternLength` is that of one round; 0 stands for the sum. */
export function stretchPattern(
	pattern: readonly number[],
	patternLength: number,
	whole: number,
	allowedPieces: number,
): readonly number[] | undefined {
	const sum = pattern.reduce((total, length) => total + length, 0);
	if (!(sum > 0)) return undefined;
	// A round that is said to be longer than its lengths would let through any number of pieces.
	const round = patternLength > 0 ? Math.min(patternLength, sum) : sum;
	const allowed = (allowedPieces * round) / pattern.length;
	return whole > allowed ? pattern.map((length) => length * (whole / allowed)) : pattern;
}

/**
 * Walks along edges of these lengths and passes over those of 0. `cover` hears which stretch of an edge the dash or gap
 * under way takes, up to the edge's end where it runs on; `finish` that it ends there.
 */
export function layPattern(
	edgeLengths: readonly number[],
	pattern: readonly number[],
	less: (a: number, b: number) => boolean,
	cover: (edge: number, from: number, to: number | undefined, isDash: boolean) => void,
	finish: (isDash: boolean) => void,
): void {
	let laid = 0;
	let isDash = true;
	// Where the length under way ends, from the start of the edge.
	let reach = pattern[0];
	edgeLengths.forEach((edgeLength, edge) => {
		if (!edgeLength) return;
		let from = 0;
		while (less(reach, edgeLength)) {
			cover(edge, from, reach, isDash);
			finish(isDash);
			from = reach;
			reach += pattern[++laid % pattern.length];
			isDash = !isDash;
		}
		cover(edge, from, undefined, isDash);
		reach -= edgeLength;
	});
	finish(isDash);
}

function isLess(a: number, b: number): boolean {
	return a < b && Math.abs(a - b) > 1e-9 * Math.max(1, Math.abs(a), Math.abs(b));
}
