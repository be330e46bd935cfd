/** The buttons on the headings of a filter. A funnel stands on those whose column has taken rows out. */

import type { ColoredArea, ColoredRectangle, Primitive } from '../../src/protocol/vectors/primitives';
import type { Address } from '../sheet/addresses';

/** Twips from the lower right corner of the cell within which a press means the arrow. */
export const ARROW_REACH = 240;
const SIZE = 195;
/** The line of the grid, and a pixel of room. */
const ROOM = 30;

const arrow = [50, 75, 145, 75, 97, 130];
const funnel = [45, 45, 150, 45, 110, 100, 110, 155, 85, 155, 85, 100];

export function drawnArrow(
	{ column, row }: Address,
	width: number,
	height: number,
	isFiltering: boolean,
): Primitive[] {
	const [left, top] = [Math.max(0, width - ROOM - SIZE), Math.max(0, height - ROOM - SIZE)];
	const [x, y] = [(offset: number) => [column, left + offset], (offset: number) => [row, top + offset]];
	const bounds = [x(0), y(0), x(SIZE), y(SIZE)] as never;
	const shape = isFiltering ? funnel : arrow;
	const places = shape.map((offset, i) => (i % 2 ? y(offset) : x(offset)).join(':'));
	const path = `M${places.join(' ').replace(/(\S+ \S+) (?=\S)/g, '$1L')}Z`;
	return [
		{ type: 'filledRectangle', bounds, color: '#E3E6EA' } as ColoredRectangle,
		{ type: 'polyPolygonColor', path, color: isFiltering ? '#0B57A4' : '#3C4043' } as ColoredArea,
	];
}
