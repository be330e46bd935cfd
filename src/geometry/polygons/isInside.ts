/** Whether a point lies in a polygon, by the even-odd rule. Its last point goes back to the first. */

import type { XY } from '../XY';

export function isInside(points: readonly XY[], x: number, y: number): boolean {
	let inside = false;
	let before = points.at(-1);
	for (const point of points) {
		if (before && point.y > y !== before.y > y) {
			const crossing = point.x + ((before.x - point.x) * (y - point.y)) / (before.y - point.y);
			if (x < crossing) inside = !inside;
		}
		before = point;
	}
	return inside;
}
