/** Rectangles on the canvas of a show, in whole pixels. */

import type { Rectangle } from '../renderer/SlideQuadsGl';

/** On every side, for soft edges. */
export const MARGIN = 2;
/** Accents and slanted letters reach so far over their paragraph, as a part of its height. */
export const PARAGRAPH_OVERHANG = 0.3;

/** The edges are twips: left, top, right and bottom. */
export function toPixels(edges: readonly number[], scaleX: number, scaleY: number): Rectangle {
	const [left, top, right, bottom] = edges;
	return around(left * scaleX, top * scaleY, right * scaleX, bottom * scaleY);
}

/** Around points in pixels, x and y in turns. */
export function boundsOf(points: readonly number[]): Rectangle {
	const xs = points.filter((_, at) => at % 2 === 0);
	const ys = points.filter((_, at) => at % 2 === 1);
	return around(Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys));
}

function around(left: number, top: number, right: number, bottom: number): Rectangle {
	const [x, y] = [Math.floor(left) - MARGIN, Math.floor(top) - MARGIN];
	return [x, y, Math.ceil(right) + MARGIN - x, Math.ceil(bottom) + MARGIN - y];
}

/** Nothing where they have nothing in common. */
export function cut([x, y, width, height]: Rectangle, other: Rectangle): Rectangle | undefined {
	const [left, top] = [Math.max(x, other[0]), Math.max(y, other[1])];
	const right = Math.min(x + width, other[0] + other[2]);
	const bottom = Math.min(y + height, other[1] + other[3]);
	return right > left && bottom > top ? [left, top, right - left, bottom - top] : undefined;
}

/** To the canvas and as much again on every side. */
export function cutAround(rectangle: Rectangle, width: number, height: number): Rectangle | undefined {
	return cut(rectangle, [-width, -height, 3 * width, 3 * height]);
}
