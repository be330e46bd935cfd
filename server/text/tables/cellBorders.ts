/**
 * The lines around the cells in the rows of tables. Each cell has its four; where two cells meet, both have the line
 * between them. A row that says nothing has all of them.
 */

import type { Line } from '../../sheet/looks/Borders';

/** The left one is towards the first column, also where that stands at the right. */
export const Side = { left: 1, right: 2, bottom: 4, top: 8 } as const;

/** Twips. */
const WIDEST = 90;

export interface RowBorders {
	/** A sum of sides for each cell. */
	cells: number[];
	line: Line;
}

/** As a paragraph keeps it: a digit a cell, then the widths and the colour of the lines. */
export function readBorders(text: string | undefined, columns: number): RowBorders {
	const [digits = '', outer = 0, distance = 0, inner = 0, colour = 0x8a929c] = text?.split(',') ?? [];
	const cells = Array.from({ length: columns }, (_, column) => Number.parseInt(digits[column] ?? 'f', 16));
	const [width, gap, second] = [outer, distance, inner].map((twips) => Math.min(WIDEST, Number(twips)));
	return { cells, line: { outer: width, distance: gap, inner: second, colour: Number(colour) } };
}

export function writeBorders({ cells, line }: RowBorders): string {
	const digits = cells.map((sides) => sides.toString(16)).join('');
	return [digits, line.outer, line.distance, line.inner, line.colour].join();
}

/** What has a sign for each cell follows them when a column comes or goes. What comes looks like what it stands beside. */
export function withColumn(signs: string | undefined, column: number, comes: boolean): string | undefined {
	if (!signs) return undefined;
	const rest = signs.slice(column + Number(!comes));
	return signs.slice(0, column + Number(comes)) + rest;
}
