/** What a paragraph has beyond its style. What isn't there is as the style has it. */

export type Alignment = 'left' | 'center' | 'right' | 'justify';
export type ListKind = 'bullets' | 'numbers';

export interface ParagraphLook {
	readonly alignment?: Alignment;
	readonly isRightToLeft?: boolean;
	/** In which a bullet or a number stands before it. */
	readonly list?: ListKind;
	/** How deep in its list, from 0. */
	readonly level?: number;
	/** Percent of what its lines need. */
	readonly lineSpacing?: number;
	/** Twips of room around it. */
	readonly above?: number;
	readonly below?: number;
	/** The colour behind it. */
	readonly ground?: number;
	readonly startsPage?: boolean;
	/** It leads to a heading. */
	readonly isContents?: boolean;
	/** Of a row in a table: a tab stands between two cells. */
	readonly columns?: number;
	/** Of the cells in it, as `cellBorders.ts` writes them. */
	readonly borders?: string;
	/** A letter for each cell that doesn't stand as the row does. */
	readonly alignments?: string;
}

/** What makes a row of a paragraph, which no format gives or takes. */
export const rowOf = ({ columns, borders, alignments }: ParagraphLook): ParagraphLook => ({
	columns,
	borders,
	alignments,
});

/** `column` is that of a cell. */
export function alignmentOf(look: ParagraphLook, column = 0): Alignment {
	const { alignment, isRightToLeft, columns, alignments } = look;
	const ofCell = columns ? byLetter[alignments?.[column] ?? ''] : undefined;
	return ofCell ?? alignment ?? (isRightToLeft ? 'right' : 'left');
}

const byLetter: Partial<Record<string, Alignment>> = { l: 'left', c: 'center', r: 'right', j: 'justify' };
const AS_ROW = '-';

/** Aligns some cells of a row, and leaves the others as they are. */
export function alignCells(
	{ columns = 0, alignments = '' }: ParagraphLook,
	[first, last]: readonly [first: number, last: number],
	alignment: Alignment,
): ParagraphLook {
	const letters = Array.from({ length: columns }, (_, column) =>
		first <= column && column <= last ? alignment[0] : (alignments[column] ?? AS_ROW),
	);
	return { alignments: letters.join('') };
}

const DEEPEST = 8;

const limited = (least: number, most: number) => (value: string) => {
	const number = Math.round(Number(value));
	return number >= least && number <= most ? number : undefined;
};
const oneOf =
	<Value extends string>(...values: Value[]) =>
	(value: string) =>
		values.find((known) => known === value);
const isSet = (value: string) => value === 'true' || undefined;

/** How each is read where a text is stored. */
const readers: { [Name in keyof ParagraphLook]-?: (value: string) => ParagraphLook[Name] } = {
	alignment: oneOf('left', 'center', 'right', 'justify'),
	isRightToLeft: isSet,
	list: oneOf('bullets', 'numbers'),
	level: limited(1, DEEPEST),
	lineSpacing: limited(50, 1000),
	above: limited(0, 10_000),
	below: limited(0, 10_000),
	ground: limited(0, 0xffffff),
	startsPage: isSet,
	isContents: isSet,
	columns: limited(1, 20),
	borders: (value) => (/^[\da-f]+(,\d+){4}$/.test(value) ? value : undefined),
	alignments: (value) => (/^[lcrj-]{1,20}$/.test(value) ? value : undefined),
};

export const lookNames = Object.keys(readers) as (keyof ParagraphLook)[];

/** What makes no sense is left out. */
export function readParagraphLook(members: Partial<Record<string, string>>): ParagraphLook {
	const known = lookNames.filter((name) => members[name] !== undefined);
	return Object.fromEntries(known.map((name) => [name, readers[name](members[name]!)]));
}

/** The nearest level that there is; 0 isn't written down. */
export function limitLevel(level: number): number | undefined {
	return Math.min(DEEPEST, Math.max(0, level)) || undefined;
}
