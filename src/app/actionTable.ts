/**
 * The client's actions by name, for the dispatcher. Every feature lists its own in its `actions.ts`, and
 * `src/main.ts` hands them in.
 */

import { app } from '../core/app';
import type { DocumentType } from '../protocol/session';

export type Action = (data?: unknown) => void;

/** An action without types of documents is there for all of them. */
export type ActionRow = readonly [name: string, run: Action, documents?: readonly DocumentType[]];

const table = new Map<string, ActionRow>();

/** Takes the lists of features. Two actions of one name are a mistake, whoever brings them. */
export function addActions(...lists: ActionRow[][]): void {
	for (const row of lists.flat()) {
		const [name] = row;
		if (table.has(name)) throw new Error(`Two actions are called "${name}"`);
		table.set(name, row);
	}
	// What comes when the document is open already must be found too.
	if (app.dispatcher) app.dispatcher = new app.definitions.dispatcher();
}

export function removeActions(names: string[]): void {
	for (const name of names) table.delete(name);
}

/** The actions that a type of document has. A page that only previews a document has none. */
export function actionsFor(docType: DocumentType | undefined): Map<string, Action> {
	if (window.mode.isInteractivePreview()) return new Map();
	const rows = [...table.values()].filter(
		([, , documents]) => !documents || (docType && documents.includes(docType)),
	);
	return new Map(rows.map(([name, run]) => [name, run]));
}

/** Actions that only some types of documents have. */
export function inDocuments(documents: readonly DocumentType[], rows: ActionRow[]): ActionRow[] {
	return rows.map(([name, run]) => [name, run, documents]);
}
