/** The objects of a page as they stand in a file: a line of JSON for each. */

import { isPossible } from '../../src/protocol/forms';
import { log } from '../log';
import { isEffect, type StoredEffect } from '../slides/effects/StoredEffect';
import type { Counters } from './Counters';
import { chartIn } from './charts/stored';
import type { BlockOfChart, ObjectFields, StoredObject, TableFields, TextFields } from './fields';
import type { CellRange } from './tables/places';

/** Groups in each other. Who goes through a page would come to no end of more, and those in a circle hold nothing up. */
const MOST_HOLDERS = 100;

export function readObjects(lines: string): StoredObject[] {
	const objects = readLines<StoredObject>(lines, (object) => {
		const { kind, transform, text, table, chart, picture, media, effects = [], link = '' } = object;
		const hasPlace = transform === undefined || (isList(transform) && transform.every(isPossible));
		const hasText = text === undefined || isText(text);
		const hasCells = table === undefined ? kind !== 'table' : isTable(table);
		const hasData = chart === undefined ? kind !== 'chart' : chartIn(chart) !== undefined;
		const hasFiles = [picture, media].every((each) => each === undefined || typeof each?.file === 'string');
		const isInShow = isList(effects) && effects.every(isEffect) && typeof link === 'string';
		const hasContent = hasText && hasCells && hasData && hasFiles && isOnSheet(object);
		return typeof kind === 'string' && hasPlace && hasContent && hasEnds(object) && isInShow;
	});
	const holders = new Map(objects.map(({ id, parent }) => [id, parent]));
	return objects.map((object) => {
		let holder = object.parent;
		for (let i = 0; i < MOST_HOLDERS && holder !== undefined; i++) holder = holders.get(holder);
		const { parent, ...alone } = object;
		const kept = holder === undefined ? object : alone;
		return object.chart ? { ...kept, chart: chartIn(object.chart) } : kept;
	});
}

/** The slide's own text stands elsewhere in the file. */
export const isOwnText = ({ kind, text }: ObjectFields): boolean => kind === 'text' && !text;

const isList = Array.isArray;
function isText(text: unknown): boolean {
	const { paragraphs, insets = [] } = (text ?? {}) as Partial<TextFields>;
	return isList(paragraphs) && isList(insets);
}

/** Each row has a cell in each column. */
function isTable(table: unknown): boolean {
	const { columns, rows, cells, merged = [] } = (table ?? {}) as Partial<TableFields>;
	const isWhole = isList(columns) && isList(rows) && isList(cells) && rows.length > 0 && columns.length > 0;
	if (!isWhole || cells.length !== rows.length) return false;
	const isRange = (range: Partial<CellRange> | null) => {
		const { firstColumn = -1, firstRow = -1, lastColumn = -1, lastRow = -1 } = range ?? {};
		const isInOrder = firstColumn <= lastColumn && firstRow <= lastRow;
		const isInside =
			firstColumn >= 0 && firstRow >= 0 && lastColumn < columns.length && lastRow < rows.length;
		return [firstColumn, firstRow, lastColumn, lastRow].every(Number.isInteger) && isInOrder && isInside;
	};
	if (!isList(merged) || !merged.every(isRange)) return false;
	return cells.every((row) => isList(row) && row.length === columns.length && row.every(isText));
}

/** What ties it to cells, if anything does. */
function isOnSheet({ tie, cells }: StoredObject): boolean {
	const isWhole = (value: unknown) => Number.isSafeInteger(value) && (value as number) >= 0;
	const isSpan = (span?: BlockOfChart['rows']) =>
		Boolean(span) && [span!.first, span!.last].every((end) => end === undefined || isWhole(end));
	const isBlock = (block: BlockOfChart | null) => isSpan(block?.columns) && isSpan(block?.rows);
	const isTied = tie === undefined || [tie?.column, tie?.row, tie?.x, tie?.y].every(isWhole);
	const { further = [] } = cells ?? {};
	return isTied && (cells === undefined || (isBlock(cells) && isList(further) && further.every(isBlock)));
}

/** A connector can't be without them. */
function hasEnds({ kind, routing }: StoredObject): boolean {
	if (kind !== 'connector' && !routing) return true;
	const { tieAtStart, tieAtEnd, lineDeltas, nodeDistances } = routing ?? {};
	return Boolean(tieAtStart && tieAtEnd) && isList(lineDeltas) && isList(nodeDistances);
}

export function readEffectLines(lines: string): StoredEffect[] {
	return readLines<StoredEffect>(lines, isEffect);
}

function readLines<Stored>(lines: string, isWhole: (record: Stored) => boolean): Stored[] {
	return lines.split('\n').flatMap((line) => {
		if (!line.trim()) return [];
		try {
			const record = JSON.parse(line) as Stored | null;
			if (record && isWhole(record) && isFlat(record)) return [record];
		} catch {
			// Told below.
		}
		log(`Passed over what is no object: ${line.slice(0, 100)}`);
		return [];
	});
}

/** What is nested without end can be read, but not written any more, and with it the whole document. */
function isFlat(value: unknown, levels = 100): boolean {
	if (typeof value !== 'object' || !value) return true;
	return levels > 0 && Object.values(value).every((each) => isFlat(each, levels - 1));
}

export function writeObjects(objects: readonly (StoredObject | StoredEffect)[]): string {
	return objects.map((object) => `${JSON.stringify(object)}\n`).join('');
}

/** These fields name other objects. */
const names = ['parent', 'tiedToAtStart', 'tiedToAtEnd'] as const;

/** Copies objects under ids of their own, which they keep where they are free. What names another object follows. */
export function underFreeIds(
	objects: readonly StoredObject[],
	counters: Counters,
): (StoredObject & { id: number })[] {
	return underIds(
		objects,
		objects.map(({ id }) => counters.take(id)),
	);
}

/** Copies objects that others have made under new ids, as theirs may be any. What names another object follows. */
export function underNewIds(
	objects: readonly StoredObject[],
	counters: Counters,
): (StoredObject & { id: number })[] {
	return underIds(
		objects,
		objects.map(() => counters.take()),
	);
}

/** Copies objects under the ids that the caller has taken, one for each. What names another object follows. */
export function underIds(
	objects: readonly StoredObject[],
	taken: readonly number[],
): (StoredObject & { id: number })[] {
	const ids = new Map(objects.map(({ id }, i) => [id, taken[i]]));
	return objects.map((object, i) => {
		const named = names.filter((name) => object[name] !== undefined);
		return {
			...object,
			id: taken[i],
			...Object.fromEntries(named.map((name) => [name, ids.get(object[name])])),
		};
	});
}
