/**
 * The test storage: the samples of the document server, and what people have uploaded there, for pages that open them as
 * a host does. The editor knows a document by its path, or by its address behind `FILES_PATH`.
 */

export const DOCUMENTS_PATH = '/wopi/documents';
export const FILES_PATH = '/wopi/files/';

export interface DocumentEntry {
	name: string;
	/** "/samples/welcome.txt" */
	path: string;
	/** Bytes. */
	size: number;
	lastModifiedTime: string;
}

export interface DocumentList {
	samples: DocumentEntry[];
	uploaded: DocumentEntry[];
}

/** A type of document for each of the editor's parts, by file names that any storage of this kind has. */
export const sampleNames = {
	fodt: 'pennar-edit.fodt',
	ods: 'tavlo-edit.ods',
	fodp: 'slidra-edit.fodp',
	odg: 'sketo-edit.odg',
};

/** Of whom the storage knows only the name: "test-Ada". */
export const ACCESS_TOKEN = 'test';

export function writeAccessToken(user: string): string {
	return user && `${ACCESS_TOKEN}-${user}`;
}

export function userOfToken(token: string): string | undefined {
	return /^test-(.+)$/s.exec(token)?.[1].slice(0, 50);
}
