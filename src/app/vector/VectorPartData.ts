/** A page with its objects, as the client keeps it; and how its answers are read. */

import { excerpt, MessageError } from '../../protocol/forms';
import type { VectorEntry, VectorPrimitives, VectorPrimitivesDelta } from '../../protocol/vectors/pages';

/** A whole answer makes a new one. A change is put into the one that there is, with a new object for each that changed. */
export interface VectorPartData {
	readonly partId: string;
	readonly mode: number;
	readonly epoch: number;
	version: number;
	slideWidth: number;
	slideHeight: number;
	/** The page that is drawn below it. */
	masterPartId?: string;
	objects: Map<number, VectorEntry>;
	/** From back to front. */
	order: readonly number[];
}

/** Names a page by its place in a list, or by its id: the notes of a slide have the slide's. */
export const vectorIndexKey = (part: number | string, mode: number) => `${mode}:${part}`;

export function readPart(answer: VectorPrimitives): VectorPartData {
	const { partId, mode, epoch, version, slideWidth, slideHeight, masterPartId, objects } = answer;
	if (!partId || !(slideWidth > 0 && slideHeight > 0) || !areEntries(objects)) fail(answer);
	return {
		partId: String(partId),
		mode: mode ?? 0,
		epoch,
		version,
		slideWidth,
		slideHeight,
		masterPartId,
		objects: new Map(objects.map((entry) => [entry.id, entry])),
		order: objects.map(({ id }) => id),
	};
}

/** Gives the ids of the objects that aren't the same any more. Nothing has changed when it throws. */
export function applyDelta(
	data: VectorPartData,
	delta: VectorPrimitivesDelta,
	onReplace: (before: VectorEntry | undefined, now: VectorEntry) => void,
): number[] {
	const { version, objects = [], removed = [], order } = delta;
	if (!areEntries(objects) || !areIds(removed) || (order && !areIds(order))) fail(delta);
	const added = objects.filter(({ id }) => !data.objects.has(id)).map(({ id }) => id);
	for (const entry of objects) {
		onReplace(data.objects.get(entry.id), entry);
		data.objects.set(entry.id, entry);
	}
	for (const id of removed) data.objects.delete(id);
	if (order) data.order = order;
	else if (added.length || removed.length) {
		const gone = new Set(removed);
		data.order = [...data.order, ...added].filter((id) => !gone.has(id));
	}
	data.version = version;
	return [...objects.map(({ id }) => id), ...removed];
}

function areEntries(list: unknown): list is VectorEntry[] {
	return Array.isArray(list) && list.every((entry) => Number.isFinite(entry?.id));
}

function areIds(list: unknown): boolean {
	return Array.isArray(list) && list.every(Number.isFinite);
}

function fail(answer: object): never {
	throw new MessageError(`Unusable drawing of a page: ${excerpt(JSON.stringify(answer))}`);
}
