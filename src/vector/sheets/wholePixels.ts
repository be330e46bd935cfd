/**
 * Fills and borders of cells, on whole pixels: a line between two of them would be blurred, and a gap would show between
 * two cells of one colour. The block has its places already.
 */

import type { LineValues, Primitive, RangeValues } from '../../protocol/vectors/primitives';
import type { BlockPart } from '../../protocol/vectors/sheets';
import type { PlacedBlock, PlacedRange } from './blocks';

/** `pixel` is the twips of one. */
export function onWholePixels(block: PlacedBlock, pixel: number): PlacedBlock {
	const rows = new Map(Array.from(block.rows, ([row, part]) => [row, sharpPart(part, pixel)]));
	return { ...block, rows, borders: block.borders && sharpPart(block.borders, pixel) };
}

function sharpPart(part: BlockPart<PlacedRange>, pixel: number): BlockPart<PlacedRange> {
	const { background, borders } = part.content.layers ?? {};
	if (!background?.length && !borders?.length) return part;
	const sharp = (primitive: Primitive) => sharpPrimitive(primitive, pixel);
	const layers = {
		...part.content.layers,
		...(background && { background: background.map(sharp) }),
		...(borders && { borders: borders.map(sharp) }),
	};
	return { ...part, content: { ...part.content, layers } };
}

function sharpPrimitive(primitive: Primitive, pixel: number): Primitive {
	const { path, line, bounds } = primitive as { path?: string; line?: LineValues; bounds?: RangeValues };
	const fields: Record<string, unknown> = {};
	const whole = (place: number) => Math.round(place / pixel) * pixel;
	if (bounds?.length === 4) {
		const [left, top] = [whole(bounds[0]), whole(bounds[1])];
		// However thin, it shows.
		const [right, bottom] = [whole(bounds[2]), whole(bounds[3])];
		fields.bounds = [
			left,
			top,
			bounds[2] > bounds[0] ? Math.max(right, left + pixel) : right,
			bounds[3] > bounds[1] ? Math.max(bottom, top + pixel) : bottom,
		];
	}
	if (path && line?.width) fields.path = sharpLines(path, line.width, line.linecap === 'square', whole);
	else if (path && !path.includes('C'))
		fields.path = path.replace(NUMBER, (place) => `${whole(Number(place))}`);
	if (primitive.children) fields.children = primitive.children.map((child) => sharpPrimitive(child, pixel));
	return { ...primitive, ...fields };
}

const NUMBER = /-?[\d.]+(?:e[-+]?\d+)?/gi;
const UPRIGHT_LINE = /M(\S+) ([^\sL]+)L(\S+) ([^\sMLCZ]+)(?=M|$)/g;

/** The edges of each line are whole, and its ends. Slanted ones stay as they are. */
function sharpLines(
	path: string,
	width: number,
	hasSquareEnds: boolean,
	whole: (place: number) => number,
): string {
	const across = (place: number) => whole(place - width / 2) + width / 2;
	const along = hasSquareEnds ? across : whole;
	return path.replace(UPRIGHT_LINE, (line, ...places) => {
		const [x1, y1, x2, y2] = places.slice(0, 4).map(Number);
		if (y1 === y2) return `M${along(x1)} ${across(y1)}L${along(x2)} ${across(y2)}`;
		return x1 === x2 ? `M${across(x1)} ${along(y1)}L${across(x2)} ${along(y2)}` : line;
	});
}
