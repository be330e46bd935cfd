/** The curves of a connector along a run that goes across and down. */

import type { XY } from '../XY';
import type { TrackPoint } from './RouteInfo';

const point = (flag: TrackPoint['flag'], { x, y }: XY): TrackPoint => ({ x, y, flag });
const control = (at: XY) => point('control', at);

/** The point so far on the way from one to the other. */
const towards = (from: XY, to: XY, share: number): XY => ({
	x: from.x + share * (to.x - from.x),
	y: from.y + share * (to.y - from.y),
});
const middle = (a: XY, b: XY) => towards(a, b, 0.5);

export function curved(run: TrackPoint[], followsOOXML: boolean): TrackPoint[] {
	const count = run.length;
	if (count <= 2) return run;
	if (followsOOXML) return throughTheMiddles(run);
	if (count > 6) return run;

	const [first, last] = [run[0], run[count - 1]];
	const [second, beforeLast] = [run[1], run[count - 2]];
	if (count === 3)
		return [first, control(towards(second, first, 1 / 3)), control(towards(second, last, 1 / 3)), last];

	// As far again beyond the corners as half of their lines.
	const out = control(towards(first, second, 1.5));
	const back = control(towards(last, beforeLast, 1.5));
	if (count === 4) return [first, out, back, last];
	if (count === 5) {
		const corner = run[2];
		const [ahead, behind] = [middle(out, corner), middle(corner, back)];
		return [
			first,
			out,
			control(ahead),
			point('symmetric', middle(ahead, behind)),
			control(behind),
			back,
			last,
		];
	}
	const center = middle(run[2], run[3]);
	return [first, out, control(run[2]), point('symmetric', center), control(run[3]), back, last];
}

/** It passes through the middle of each inner line. */
function throughTheMiddles(run: TrackPoint[]): TrackPoint[] {
	const count = run.length;
	const inner = run.slice(1, -2).flatMap((from, i) => {
		const to = run[i + 2];
		return [
			control(towards(from, to, 0.25)),
			point('normal', middle(from, to)),
			control(towards(from, to, 0.75)),
		];
	});
	return [
		run[0],
		control(middle(run[0], run[1])),
		...inner,
		control(middle(run[count - 2], run[count - 1])),
		run[count - 1],
	];
}
