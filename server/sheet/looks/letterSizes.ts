/** How large the letters in cells are, in print twips. */

import { shapesOf, widthOfShape } from '../../layout/visualOrder';
import { lookOf } from '../../text/looks/letterLooks';

export const FONT_SIZE = 200;
/** Between a cell's edge and its text. */
export const PADDING = 40;

export function sizeOf(marks: number): number {
	const { size } = lookOf(marks);
	return size === undefined ? FONT_SIZE : size * 20;
}

export function widthOfText(text: string, marks: number): number {
	const size = sizeOf(marks);
	let width = 0;
	for (const [, shape] of shapesOf(text)) width += widthOfShape(shape, marks, size);
	return width;
}
