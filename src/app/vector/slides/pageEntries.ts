/** Which objects of a page show, and how much of them, while somebody edits one of them. */

import type { VectorEntry } from '../../../protocol/vectors/pages';

interface Page {
	readonly objects: ReadonlyMap<number, VectorEntry>;
	/** From back to front. */
	readonly order: readonly number[];
}

/** A group that was entered, or an object that works in its place. */
export interface EditedObject {
	objectId: number;
	/** All that isn't in it steps back. */
	paleOutside: boolean;
}

const OUTSIDE = 0.5;
const IN_FRONT = 0.5;

/** Of the texts that views write in, the one that shows for each object: this view's, or else the first. */
export function drawnTextEdits({ objects, order }: Page, viewId: number | undefined): ReadonlySet<number> {
	const drawn = new Map<number, VectorEntry>();
	for (const id of order) {
		const entry = objects.get(id);
		if (entry?.kind !== 'texteditoverlay') continue;
		const other = drawn.get(entry.parent ?? 0);
		const isOwn = viewId !== undefined && entry.viewId === viewId;
		if (!other || (isOwn && other.viewId !== viewId)) drawn.set(entry.parent ?? 0, entry);
	}
	return new Set([...drawn.values()].map(({ id }) => id));
}

/** What has the text of an object: the object, or while somebody writes there what stands above it. */
export function textEntryOf({ objects, order }: Page, objectId: number): VectorEntry | undefined {
	const isWritten = (entry?: VectorEntry) => entry?.kind === 'texteditoverlay' && entry.parent === objectId;
	const written = order.find((id) => isWritten(objects.get(id)));
	return objects.get(written ?? objectId);
}

/** From 0 to 1, for each object of the page; for others the same as for what lies behind the edited one. */
export function opacityBeside(page: Page, edited: EditedObject | undefined): (id: number) => number {
	if (!edited || !page.objects.has(edited.objectId)) return () => 1;
	const { objectId, paleOutside } = edited;
	const inside = new Set([objectId]);
	// Whatever is in a group comes behind it.
	for (const id of page.order) if (inside.has(page.objects.get(id)?.parent ?? 0)) inside.add(id);
	const inFront = new Set(page.order.slice(page.order.findLastIndex((id) => inside.has(id)) + 1));
	return (id) => {
		if (inside.has(id)) return 1;
		return (paleOutside ? OUTSIDE : 1) * (inFront.has(id) ? IN_FRONT : 1);
	};
}
