/** Ids that a view may give to the objects that it makes, so that it needn't wait until the server names them. */

import type { ReservedIds } from '../../../src/protocol/objects/creating';
import type { ObjectsView } from '../ObjectsView';

/** Nobody makes more objects before asking again. */
const MOST = 1000;

export function reserveIds({ document, reservedIds }: ObjectsView, query: string): ReservedIds {
	const asked = Math.floor(Number(new URLSearchParams(query).get('Count')));
	const count = Math.min(MOST, Math.max(1, asked || 1));
	const first = document.counters.reserveNext(count);
	for (let id = first; id < first + count; id++) reservedIds.add(id);
	return { first, count };
}

/** Each can be used once, and only by the view that it was reserved for. */
export function useReserved({ reservedIds }: ObjectsView, id: unknown): number | undefined {
	return reservedIds.delete(Number(id)) ? Number(id) : undefined;
}
