/** The earlier versions of a document that the server keeps, or a native app in the document's file. */

import { escapeToken, jsonForm, type MessageForm, readTokens, unescapeToken } from './forms';

export interface StoredVersion {
	/** By which the engine knows it. */
	id: string;
	/** ISO 8601 */
	dateTime?: string;
	author?: string;
}

export interface VersionHistoryReport {
	versions?: StoredVersion[];
	/** Bytes of the file that the versions take. */
	storeSize?: number;
	/** Only false says that no new versions are kept. */
	enabled?: boolean;
	/** The address of the copy that was asked for. */
	exportedUri?: string;
}

/** ← */
export const versionHistory = jsonForm<VersionHistoryReport>('versionhistory:');

/** → Asks for a copy of a version, or without an id for the list of them. */
export const versionRequest: MessageForm<{ copyOf?: string }> = {
	prefix: 'versionhistory',
	write: ({ copyOf }) =>
		copyOf === undefined ? 'versionhistory list' : `versionhistory opencopy id=${escapeToken(copyOf)}`,
	read(line) {
		const id = readTokens(line).get('id');
		return { copyOf: id === undefined ? undefined : unescapeToken(id) };
	},
};
