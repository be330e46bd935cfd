/** An end that moves while another one stays: along a line through that, or in whole steps away from it. */

import type { XY } from '../XY';

/** The nearest place on the line that leads through `fixed` along `way`. */
export function heldTo(fixed: XY, way: XY, at: XY): XY {
	const length = way.x ** 2 + way.y ** 2;
	if (!length) return at;
	const share = ((at.x - fixed.x) * way.x + (at.y - fixed.y) * way.y) / length;
	return { x: fixed.x + way.x * share, y: fixed.y + way.y * share };
}

/** On the way to `at`, a whole number of steps from `fixed`, and one at least. */
export function snapped(fixed: XY, at: XY, step: number): XY | undefined {
	const [x, y] = [at.x - fixed.x, at.y - fixed.y];
	const distance = Math.hypot(x, y);
	if (!distance || !step) return undefined;
	const share = (Math.max(1, Math.round(distance / step)) * step) / distance;
	return { x: fixed.x + x * share, y: fixed.y + y * share };
}
