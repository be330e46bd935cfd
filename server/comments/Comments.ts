/**
 * The comments of one document. As in a text, nothing is ever taken out: each knows the edits that made and changed it,
 * and what they did counts until they are undone.
 */

import type { CommentReport } from '../../src/protocol/comments';
import { type Edit, joinFinal } from '../undo/edits';

/** What can be changed of a comment. */
export interface CommentFields {
	text?: string;
	html?: string;
	resolved?: boolean;
	removed?: boolean;
	/** The id of the comment that it answers, or "0". */
	parent?: string;
	threaded?: true;
}

interface StoredComment<Place> {
	readonly id: string;
	readonly author: string;
	/** In UTC. */
	readonly dateTime: string;
	/** Replies stand where their comment does. */
	readonly place: Place;
}

interface Change<Place> {
	edit: Edit;
	fields: CommentFields & { place?: Place };
}

interface Entry<Place> extends StoredComment<Place> {
	/** The first one has made it. */
	changes: Change<Place>[];
}

export type ShownComment<Place> = StoredComment<Place> & CommentFields;

export class Comments<Place> {
	private readonly entries = new Map<string, Entry<Place>>();
	private latestId = 0;
	private shown?: { version: number; list: readonly ShownComment<Place>[] };
	/** Changes whenever a comment may have changed, or has come to another place. */
	version = 0;

	add(edit: Edit, author: string, place: Place, fields: CommentFields): void {
		this.version++;
		const id = String(++this.latestId);
		const dateTime = new Date().toISOString().slice(0, 19);
		this.entries.set(id, { id, author, dateTime, place, changes: [{ edit, fields }] });
	}

	/** False when there is no such comment. */
	change(edit: Edit, id: string, fields: CommentFields & { place?: Place }): boolean {
		this.version++;
		if (!this.find(id)) return false;
		this.entries.get(id)!.changes.push({ edit, fields });
		return true;
	}

	/** Takes along all that stand at a place, also those that are removed: they may come back. */
	move(edit: Edit, place: Place, to: Place): void {
		this.version++;
		for (const { place: first, changes } of this.entries.values()) {
			const moved = changes.findLast(({ edit, fields }) => fields.place && !edit.undone);
			if ((moved?.fields.place ?? first) === place) changes.push({ edit, fields: { place: to } });
		}
	}

	find(id: string): ShownComment<Place> | undefined {
		const entry = this.entries.get(id);
		return entry && asShown(entry);
	}

	/** Those that there are now, each as it is now. They stay the same ones until any has changed. */
	get list(): readonly ShownComment<Place>[] {
		const { version } = this;
		if (this.shown?.version !== version) {
			const list = [...this.entries.values()].flatMap((entry) => asShown(entry) ?? []);
			this.shown = { version, list };
		}
		return this.shown.list;
	}

	/** A comment and all that answer it, the last answers first. */
	threadOf(id: string): ShownComment<Place>[] {
		const answers = this.list
			.filter(({ parent }) => parent === id)
			.flatMap((reply) => this.threadOf(reply.id));
		const comment = this.find(id);
		return comment ? [...answers, comment] : answers;
	}

	/** Some edits have become final. */
	forgetFinal(): void {
		for (const [id, entry] of this.entries) {
			const [{ edit: made }] = entry.changes;
			entry.changes = joinFinal(entry.changes, (before, { edit, fields }) => ({
				edit,
				fields: { ...before.fields, ...fields },
			}));
			const [first, ...others] = entry.changes;
			const isRemoved = !others.length && first?.edit.isFinal && first.fields.removed;
			if ((made.isFinal && made.undone) || isRemoved) this.entries.delete(id);
		}
	}

	/** The place of a comment that an edit has changed. */
	placeOf(edit: Edit): Place | undefined {
		const entries = [...this.entries.values()];
		return entries.find(({ changes }) => changes.some((change) => change.edit === edit))?.place;
	}
}

/** Nothing while it is removed. */
function asShown<Place>({ changes, ...comment }: Entry<Place>): ShownComment<Place> | undefined {
	if (changes[0].edit.undone) return undefined;
	const fields = changes.filter(({ edit }) => !edit.undone).map((change) => change.fields);
	const shown: ShownComment<Place> = Object.assign({ ...comment }, ...fields);
	return shown.removed ? undefined : shown;
}

export function describeComment<Place>(
	{ id, author, dateTime, text = '', html, resolved, parent = '0', threaded }: ShownComment<Place>,
	place: Partial<CommentReport>,
): CommentReport {
	return {
		id,
		parent,
		author,
		text,
		html,
		dateTime,
		dateTimeUtc: dateTime,
		resolved: resolved ? 'true' : 'false',
		threaded: threaded && 'true',
		...place,
	};
}
