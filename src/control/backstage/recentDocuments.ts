/** The documents that people have worked in last, the latest one first. They are kept in the browser. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentType } from '../../protocol/session';
import { templateTypeOf } from './documentTypes';

/**
 * Keeps a list of documents in local storage, from which the home view is drawn.
 * noteRecentDocument puts the open document in front and writes the list back; recentDocuments
 * reads it and lets through just the records that have the right form. Failures of the storage are
 * logged and never reach the caller.
 */
interface RecentDocument {
	/** Its address, by which the app opens it again. */
	uri: string;
	name: string;
	type: DocumentType;
	/** Milliseconds since the epoch. */
	usedAt: number;
}

const KEY = 'druv.recentDocuments';
const MOST = 30;

export function recentDocuments(): RecentDocument[] {
	try {
		// Before anything has been stored, the key gives null, which counts as an empty list.
		const stored: unknown = JSON.parse(localStorage.getItem(KEY) ?? '[]');
		if (Array.isArray(stored)) return stored.filter(isRecentDocument);
		app.console.error('The recent documents are no list:', stored);
	} catch (error) {
		app.console.error('Failed to read the recent documents:', error);
	}
	return [];
}

export function noteRecentDocument(map: DocumentView): void {
	const { doc } = map.options;
	const type = map.getDocType();
	if (!doc || !type) return;
	const name = map.wopi.BaseFileName || fileNameIn(doc);
	// A document that is opened again moves to the front and isn't listed twice.
	const others = recentDocuments().filter(({ uri }) => uri !== doc);
	const all: RecentDocument[] = [{ uri: doc, name, type, usedAt: Date.now() }, ...others];
	try {
		// The new one is already in front, so the cut takes the oldest: of 31 documents the last
		// is dropped.
		localStorage.setItem(KEY, JSON.stringify(all.slice(0, MOST)));
	} catch (error) {
		app.console.error('Failed to keep the recent documents:', error);
	}
}

export function fileNameIn(address: string): string {
	// Decoding comes last, so that an encoded slash stays in the name: docs/a%2Fb.odt?x=1 becomes
	// a%2Fb.odt and then a/b.odt.
	const name = address.replace(/[?#].*$/s, '').replace(/^.*\//s, '');
	try {
		return decodeURIComponent(name);
	} catch {
		// A percent sign that begins no valid code, as in 100%.odt, makes the decoding throw; the
		// name then stays as it is.
		return name;
	}
}

/**
 * The type must be a key of templateTypeOf, as the home view looks up the icon by it.
 */
function isRecentDocument(stored: Partial<RecentDocument> | null): stored is RecentDocument {
	return (
		typeof stored?.uri === 'string' &&
		typeof stored.name === 'string' &&
		Object.hasOwn(templateTypeOf, String(stored.type)) &&
		typeof stored.usedAt === 'number'
	);
}
