/**
 * The first page is asked for with the first status, while what draws the document is still being loaded. The answer
 * waits for the document's layer, as all that is about the document does.
 */

import { app } from '../../core/app';
import { RequestTracker } from '../../core/RequestTracker';
import type { DocumentStatus } from '../../protocol/session';
import { VectorMode, vectorPrimitivesRequest } from '../../protocol/vectors/pages';
import { vectorIndexKey } from './VectorPartData';

/** A session that ends takes its question with it. */
const asked = new RequestTracker();

export function askForFirstPage({ type, pageids, selectedpart }: DocumentStatus): void {
	if (type === 'spreadsheet' || !window.startsDrawnFromVectors(type)) return;
	const partId = type === 'text' ? pageids?.[0] : selectedpart;
	if (!partId) return;
	const mode = VectorMode.Slides;
	asked.request(vectorIndexKey(partId, mode), () =>
		app.socket.sendMessage(vectorPrimitivesRequest({ partId, mode })),
	);
}

/** The pages that are on their way, by `vectorIndexKey`. Who keeps them waits for them from now on. */
export function takeAskedPages(): string[] {
	const keys = asked.outKeys();
	asked.forgetAll();
	return keys;
}
