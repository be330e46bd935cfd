/** The objects of a page as they stand in a file: a line of JSON for each. */

import { log } from '../log';
import type { Counters } from './Counters';
import type { StoredObject } from './fields';

export function readObjects(lines: string): StoredObject[] {
	return lines.split('\n').flatMap((line) => {
		if (!line.trim()) return [];
		try {
			const object = JSON.parse(line) as StoredObject | null;
			const hasText = object?.text === undefined || Array.isArray(object.text?.paragraphs);
			if (typeof object?.kind === 'string' && hasText && hasEnds(object)) return [object];
		} catch {
			// Told below.
		}
		log(`Passed over what is no object: ${line.slice(0, 100)}`);
		return [];
	});
}

/** A connector can't be without them. */
function hasEnds({ kind, routing }: StoredObject): boolean {
	if (kind !== 'connector' && !routing) return true;
	const { tieAtStart, tieAtEnd, lineDeltas, nodeDistances } = routing ?? {};
	return Boolean(tieAtStart && tieAtEnd) && Array.isArray(lineDeltas) && Array.isArray(nodeDistances);
}

export function writeObjects(objects: readonly StoredObject[]): string {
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

function underIds(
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
