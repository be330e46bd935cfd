/** The earlier versions of a document that a native app keeps in its file. */

import { jsonForm, text, tokenForm } from './forms';

export interface StoredVersion {
	/** By which the engine knows it. */
	id: string;
	/** ISO 8601 */
	modified?: string;
	author?: string;
}

export interface VersionHistoryReport {
	versions?: StoredVersion[];
	/** Bytes of the file that the versions take. */
	storeSize?: number;
	/** Only false says that no new versions are kept. */
	enabled?: boolean;
	/** Answers `openCopy`: the address of the copy. */
	exportedUri?: string;
}

/** ← */
export const versionHistory = jsonForm<VersionHistoryReport>('versionhistory:');

/** → */
export const openVersionCopy = tokenForm('versionhistory opencopy', { id: text });
