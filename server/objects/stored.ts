/** The objects of a page as they stand in a file: a line of JSON for each. */

import { log } from '../log';
import { isEffect, type StoredEffect } from '../slides/effects/StoredEffect';
import type { Counters } from './Counters';
import type { StoredObject, TableFields, TextFields } from './fields';

export function readObjects(lines: string): StoredObject[] {
	return readLines<StoredObject>(lines, (object) => {
		const { kind, transform, text, table, chart, effects = [], link = '' } = object;
		const hasPlace = transform === undefined || isList(transform);
		const hasText = text === undefined || isText(text);
		const hasCells = table === undefined ? kind !== 'table' : isTable(table);
		const hasBars = chart === undefined ? kind !== 'chart' : isList(chart?.values) && isList(chart.labels);
		const isInShow = isList(effects) && effects.every(isEffect) && typeof link === 'string';
		return (
			typeof kind === 'string' && hasPlace && hasText && hasCells && hasBars && hasEnds(object) && isInShow
		);
	});
}

const isList = Array.isArray;
function isText(text: unknown): boolean {
	const { paragraphs, insets = [] } = (text ?? {}) as Partial<TextFields>;
	return isList(paragraphs) && isList(insets);
}

/** Each row has a cell in each column. */
function isTable(table: unknown): boolean {
	const { columns, rows, cells } = (table ?? {}) as Partial<TableFields>;
	const isWhole = isList(columns) && isList(rows) && isList(cells) && rows.length > 0 && columns.length > 0;
	if (!isWhole || cells.length !== rows.length) return false;
	return cells.every((row) => isList(row) && row.length === columns.length && row.every(isText));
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
			if (record && isWhole(record)) return [record];
		} catch {
			// Told below.
		}
		log(`Passed over what is no object: ${line.slice(0, 100)}`);
		return [];
	});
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

/** The same for what others have made, who may have chosen any. */
export function underNewIds(
	objects: readonly StoredObject[],
	counters: Counters,
): (StoredObject & { id: number })[] {
	return underIds(
		objects,
		objects.map(() => counters.take()),
	);
}

/** The same with one id for each, as the caller has chosen them. */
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
