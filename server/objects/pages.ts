/**
 * Pages that clients draw themselves. A view that has asked for one hears of each change to it. What it holds is known
 * by versions, which count all changes of the document.
 */

import { commandValues } from '../../src/protocol/commands';
import {
	readPartRequest,
	type VectorEntry,
	type VectorPrimitives,
	type VectorPrimitivesDelta,
} from '../../src/protocol/vectors/pages';
import type { View } from '../View';

export interface DrawnPage {
	/** Of its part. */
	readonly id: string;
	/** Twips. */
	readonly width: number;
	readonly height: number;
	/** At its last change. */
	readonly version: number;
	/** From back to front, each with the version of its last change. */
	entries(): readonly { version: number; entry: VectorEntry }[];
}

/** What the client has of a page. */
export interface HeldPage {
	partId: string;
	mode: number;
	version: number;
	ids: readonly number[];
}

/** Versions begin anew with the server. */
const epoch = Date.now();

/** The answer to a client that asks for a page; nothing when there is none. */
export function takePage(view: View, query: string): VectorPrimitives | undefined {
	const { partId: asked, mode, requestId } = readPartRequest(query);
	const page = view.document.drawnPage(asked, mode);
	if (!page) return undefined;
	const { id: partId, version, width, height } = page;
	const objects = page.entries().map(({ entry }) => entry);
	view.told.pages ??= new Map();
	view.told.pages.set(`${mode} ${partId}`, { partId, mode, version, ids: objects.map(({ id }) => id) });
	return {
		type: 'vectorprimitives',
		partId,
		mode,
		requestId,
		epoch,
		version,
		slideWidth: width,
		slideHeight: height,
		objects,
	};
}

/** Tells a view what has changed on the pages that it holds. */
export function tellOfPages({ told, document, client, inputSequence }: View): void {
	for (const held of told.pages?.values() ?? []) {
		const { partId, mode, version: since } = held;
		const page = document.drawnPage(partId, mode);
		// One that was deleted may come back.
		if (!page || page.version <= since) continue;
		const { version } = page;
		const entries = page.entries();
		const ids = entries.map(({ entry }) => entry.id);
		const present = new Set(ids);
		const change: VectorPrimitivesDelta = {
			type: 'vectorprimitivesdelta',
			partId,
			mode,
			epoch,
			since,
			version,
			objects: entries.filter((object) => object.version > since).map(({ entry }) => entry),
			removed: held.ids.filter((id) => !present.has(id)),
			order: ids.join() === held.ids.join() ? undefined : ids,
		};
		Object.assign(held, { version, ids });
		client.send(commandValues.write({ commandName: '', commandValues: change, inputSequence }));
	}
}
