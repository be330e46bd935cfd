/** Citations in a text, and the bibliography that belongs to them. */

import { MessageError } from './forms';

/** All are texts; as arguments of a command each is a record with its type and its value. */
export interface StoredCitation {
	/** The bibliography is the one with the id "bibliography". */
	Id: string;
	/** As what it stands in the document: "Field", "ReferenceMark" or "Bookmark". */
	Type: string;
	/** "Footnote" or "Endnote"; empty in the running text. */
	Wrapper: string;
	/** What the client needs to make the text anew. The engine only keeps it. */
	Data: string;
	/** What people read. */
	Text: string;
}

export const BIBLIOGRAPHY = 'bibliography';

export const insertCitation = '.vyx:InsertCitation';
export const updateCitation = '.vyx:UpdateCitation';
export const unlinkCitations = '.vyx:UnlinkCitations';
/** Its values are a list of them, as they stand in the text. */
export const citationsCommand = '.vyx:Citations';

const members = ['Id', 'Type', 'Wrapper', 'Data', 'Text'] as const;

export function writeCitation(citation: StoredCitation): object {
	return Object.fromEntries(members.map((name) => [name, { type: 'string', value: citation[name] }]));
}

export function readCitation(args: unknown): StoredCitation {
	const given = (args ?? {}) as Record<string, { value?: unknown } | undefined>;
	const values = members.map((name) => [name, given[name]?.value]);
	if (values.some(([, value]) => typeof value !== 'string')) {
		throw new MessageError('A citation in which something is missing');
	}
	return Object.fromEntries(values);
}

export function readCitations(values: unknown): StoredCitation[] {
	const isCitation = (entry: StoredCitation | null) =>
		members.every((name) => typeof entry?.[name] === 'string');
	if (Array.isArray(values) && values.every(isCitation)) return values;
	throw new MessageError('Citations that are no list of them');
}
