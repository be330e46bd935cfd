/** The buttons on the headings of a filter. A funnel stands on those whose column has taken rows out. */

import type { ColoredRectangle, Primitive } from '../../src/protocol/vectors/primitives';
import type { Address } from '../sheet/cells/addresses';

/** Twips from the lower right corner of the cell within which a press means the arrow. */
export const ARROW_REACH = 240;
const SIZE = 195;
/** The line of the grid, and a pixel of room. */
const ROOM = 30;

/** As lines so wide that nothing is left between them: unlike areas, these turn light on a dark page. */
const LINE_WIDTH = 26;
const arrow = 'M72 88L123 88L97 113Z';
const funnel = 'M60 62L135 62L97 100ZM97 100L97 148';

export function drawnArrow(
	{ column, row }: Address,
	width: number,
	height: number,
	isFiltering: boolean,
): Primitive[] {
	const [left, top] = [Math.max(0, width - ROOM - SIZE), Math.max(0, height - ROOM - SIZE)];
	const [x, y] = [(offset: number) => [column, left + offset], (offset: number) => [row, top + offset]];
	const bounds = [x(0), y(0), x(SIZE), y(SIZE)] as never;
	const path = (isFiltering ? funnel : arrow).replace(
		/(\d+) (\d+)/g,
		(_, across, down) => `${x(Number(across)).join(':')} ${y(Number(down)).join(':')}`,
	);
	const line = { color: isFiltering ? '#0B57A4' : '#3C4043', width: LINE_WIDTH };
	return [
		{ type: 'filledRectangle', bounds, color: '#E3E6EA' } as ColoredRectangle,
		{ type: 'polyPolygonStroke', path, line } as Primitive,
	];
}
