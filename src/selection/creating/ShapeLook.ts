/** What the object of a command looks like, as the server makes it: so that the page can have it before the server does. */

import { Range2D } from '../../geometry/Range2D';
import type { ShapeGhost } from '../../protocol/objects/creating';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';

export interface ShapeLook {
	/** Where the server has made it, in twips. */
	box: Range2D;
	primitives: readonly Primitive[];
	/** The server keeps it so. */
	asWideAsHigh: boolean;
	entry: Omit<VectorEntry, 'id'>;
	/** This view's text in it, where it takes one. */
	edit?: VectorEntry;
	/** Of a text box: one that was only clicked, and gets as wide as its text. */
	grows?: ShapeLook;
}

/** Nothing where the answer tells none. */
export function lookOf(values: Partial<ShapeGhost> | undefined): ShapeLook | undefined {
	const { x = 0, y = 0, width = 0, height = 0, objects } = values ?? {};
	const [first, second] = Array.isArray(objects) ? (objects as readonly VectorEntry[]) : [];
	if (!Array.isArray(first?.primitives)) return undefined;
	const { id: _id, ...entry } = first;
	// What is laid out between its ends has no box of its own.
	const isLaidOut = 'measurement' in entry || entry.routing !== undefined;
	if (!(width > 0 && height > 0) && !isLaidOut) return undefined;
	const grows = lookOf(values?.grows);
	return {
		box: new Range2D(x, y, x + width, y + height),
		primitives: first.primitives,
		asWideAsHigh: values?.asWideAsHigh === true,
		entry,
		...(second?.kind === 'texteditoverlay' && { edit: second }),
		...(grows && { grows }),
	};
}

/** In depth first. */
export function firstRunOf(primitives: readonly Primitive[] = []): RunPrimitive | undefined {
	for (const primitive of primitives) {
		if (primitive.type === 'textSimplePortion') return primitive as RunPrimitive;
		const run = firstRunOf(primitive.children);
		if (run) return run;
	}
	return undefined;
}
