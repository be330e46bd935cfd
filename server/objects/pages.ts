/**
 * Pages that clients draw themselves. A view that has asked for one hears of each change to it. What it holds is known
 * by versions, which count all changes of the document.
 */

import { commandValues } from '../../src/protocol/commands';
import { slideViewModes } from '../../src/protocol/parts';
import { invalidateTiles, WHOLE_PART } from '../../src/protocol/tiles';
import {
	readPartRequest,
	type VectorEntry,
	type VectorPrimitives,
	type VectorPrimitivesDelta,
} from '../../src/protocol/vectors/pages';
import type { View } from '../View';

interface DrawnEntry {
	version: number;
	entry: VectorEntry;
}

export interface DrawnPage {
	/** Of its part. */
	readonly id: string;
	/** Twips. */
	readonly width: number;
	readonly height: number;
	/** The page that is drawn below it. */
	readonly masterPartId?: string;
	/** Where it begins in a document whose pages follow each other: only who is near hears what changes on it. */
	readonly top?: number;
	/** At its last change. */
	readonly version: number;
	/** From back to front, each with the version of its last change. */
	entries(): readonly DrawnEntry[];
	/** The entries as clients get them, where texts in which somebody writes stand by themselves. */
	entriesToSend?(): readonly DrawnEntry[];
}

/** What the client has of a page. */
export interface HeldPage {
	partId: string;
	mode: number;
	/** Its size in twips, and what lies below it. */
	frame: string;
	version: number;
	ids: readonly number[];
}

/** The answer to a client that asks for a page; nothing when there is none. */
export function takePage(view: View, query: string): VectorPrimitives | undefined {
	const { partId: asked, mode, requestId } = readPartRequest(query);
	const page = view.document.drawnPage(asked, mode, view);
	if (!page) return undefined;
	const { id: partId, version, width, height, masterPartId } = page;
	const objects = entriesOf(page).map(({ entry }) => entry);
	view.told.pages ??= new Map();
	const ids = objects.map(({ id }) => id);
	view.told.pages.set(keyOf(partId, mode), { partId, mode, frame: frameOf(page), version, ids });
	return {
		type: 'vectorprimitives',
		partId,
		mode,
		requestId,
		epoch: view.document.openedAt,
		version,
		slideWidth: width,
		slideHeight: height,
		masterPartId,
		objects,
		caret: view.caretPlace,
	};
}

const keyOf = (partId: string, mode: number) => `${mode} ${partId}`;
const entriesOf = (page: DrawnPage) => page.entriesToSend?.() ?? page.entries();
const frameOf = ({ width, height, masterPartId }: DrawnPage) => `${width} ${height} ${masterPartId}`;

/** The client draws from tiles again, or everything looks different now: it asks for the pages that it needs. */
export function forgetPages({ told }: View): void {
	told.pages = undefined;
}

/** Tells a view what has changed on the pages that it holds: on those of some parts, or on any. */
export function tellOfPages(view: View, changed?: ReadonlySet<string>): void {
	const { told, document, client, inputSequence, caretPlace } = view;
	for (const held of heldPages(view, changed)) {
		const { partId, mode, version: since } = held;
		const page = document.drawnPage(partId, mode, view);
		// One that was deleted may come back.
		if (!page || page.version <= since) continue;
		if (isFar(page, view) || held.frame !== frameOf(page)) {
			// It asks again once somebody looks there.
			told.pages!.delete(keyOf(partId, mode));
			const whole = { x: 0, y: 0, width: WHOLE_PART, height: WHOLE_PART };
			client.send(invalidateTiles.write({ part: partId, mode, ...whole }));
			continue;
		}
		const { version } = page;
		const entries = entriesOf(page);
		const ids = entries.map(({ entry }) => entry.id);
		const present = new Set(ids);
		const change: VectorPrimitivesDelta = {
			type: 'vectorprimitivesdelta',
			partId,
			mode,
			epoch: document.openedAt,
			since,
			version,
			objects: entries.filter((object) => object.version > since).map(({ entry }) => entry),
			removed: held.ids.filter((id) => !present.has(id)),
			order: ids.join() === held.ids.join() ? undefined : ids,
			caret: caretPlace,
		};
		Object.assign(held, { version, ids });
		client.send(commandValues.write({ commandName: '', commandValues: change, inputSequence }));
	}
}

/** People may hold hundreds, and each letter has only its own page looked at. */
function heldPages(view: View, changed?: ReadonlySet<string>): readonly HeldPage[] {
	const { told } = view;
	const { pages } = told;
	if (!pages) return [];
	const { ownLook } = view;
	const isSameLook = told.ownLook === ownLook;
	told.ownLook = ownLook;
	if (!changed || !isSameLook) return [...pages.values()];
	const modes = Object.values(slideViewModes);
	return [...changed].flatMap((part) => modes.flatMap(({ mode }) => pages.get(keyOf(part, mode)) ?? []));
}

/** A change of the first page may move the text of all others. */
function isFar({ top, height }: DrawnPage, { tiles: { visible } }: View): boolean {
	if (top === undefined) return false;
	const nearby = visible.bottom - visible.top;
	return top > visible.bottom + nearby || top + height < visible.top - nearby;
}
