/** Rectangles as the wire writes them: "x, y, width, height" in twips, several separated by ";", or "EMPTY". */

import { isPossible, MessageError } from './forms';

/** x, y, width, height in twips. */
export type RawRectangle = [x: number, y: number, width: number, height: number];

export const EMPTY = 'EMPTY';

export function writeRectangle(rectangle: RawRectangle): string {
	return rectangle.join(', ');
}

export function writeRectangles(rectangles: RawRectangle[]): string {
	return rectangles.length ? rectangles.map(writeRectangle).join('; ') : EMPTY;
}

/** Nothing for "EMPTY" and for a text without four whole numbers that are possible; signs are read. */
export function readRectangle(text: string): RawRectangle | undefined {
	const values = text.match(/-?\d+/g)?.slice(0, 4).map(Number);
	return isRectangle(values) ? values : undefined;
}

export function isRectangle(value: unknown): value is RawRectangle {
	return Array.isArray(value) && value.length === 4 && value.every(isPossible);
}

/**
 * The rectangles of a list, which is empty for "EMPTY" and for an empty text. A point may follow it, "::x,y", from
 * which the rectangles are measured.
 */
export function readRectangles(text: string): RawRectangle[] {
	const [list, point = ''] = text.trim().split('::');
	if (list === '' || list.startsWith(EMPTY)) return [];
	const [left = 0, top = 0] = point.match(/-?\d+/g)?.map(Number) ?? [];
	return list.split(';').map((part) => {
		const rectangle = readRectangle(part);
		if (!rectangle) throw new MessageError(`Incomplete rectangle in "${text.slice(0, 80)}"`);
		const [x, y, width, height] = rectangle;
		const place: RawRectangle = [x + left, y + top, width, height];
		if (!isRectangle(place)) throw new MessageError(`Impossible place in "${text.slice(0, 80)}"`);
		return place;
	});
}
