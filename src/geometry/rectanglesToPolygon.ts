/** One border around a range of text, from the rectangles that the server gives for its lines. */

import type { ReadonlyQuad } from './SimpleRectangle';
import { round } from './units';

interface Row {
	left: number;
	right: number;
	top: number;
	bottom: number;
}

/**
 * The outline of the rows as a flat list x0, y0, x1, y1, …, whose last vertex repeats the first. Rectangles
 * whose tops differ by no more than `tolerance` stand in one row, which is as high as the first of them; gaps
 * within a row are bridged. `converterConstant` takes the result into another unit, in whole numbers.
 */
export function rectanglesToPolygon(
	rectangles: readonly ReadonlyQuad[],
	converterConstant = 1,
	tolerance = 5,
): number[] {
	const rows = findRows(rectangles, tolerance);
	if (rows.length === 0) return [];

	const polygon = [rows[0].right, rows[0].top];
	const goTo = (x: number, y: number) => {
		if (polygon.at(-2) !== x || polygon.at(-1) !== y) polygon.push(x, y);
	};
	for (const { left, top, bottom } of rows) {
		goTo(left, top);
		polygon.push(left, bottom);
	}
	polygon.push(rows[rows.length - 1].right, rows[rows.length - 1].bottom);
	for (const { right, top, bottom } of rows.toReversed()) {
		goTo(right, bottom);
		polygon.push(right, top);
	}
	return converterConstant === 1 ? polygon : polygon.map((value) => round(converterConstant * value));
}

/** From top to bottom. */
function findRows(rectangles: readonly ReadonlyQuad[], tolerance: number): Row[] {
	const rows: Row[] = [];
	for (const [x, y, width, height] of rectangles) {
		const row = rows.find(({ top }) => Math.abs(top - y) <= tolerance);
		if (row) {
			row.left = Math.min(row.left, x);
			row.right = Math.max(row.right, x + width);
		} else {
			rows.push({ left: x, right: x + width, top: y, bottom: y + height });
		}
	}
	return rows.sort((a, b) => a.top - b.top);
}
