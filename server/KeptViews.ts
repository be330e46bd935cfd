/**
 * Who is in a document, and where. It is kept beside the document: pages that lose their server find their views in the
 * next one, as after a short drop of the line, and send what that server hasn't taken in. The places are those of the text
 * that was stored with them.
 */

import { createHash } from 'node:crypto';
import { readFileSync, rmSync } from 'node:fs';
import { stored } from '../src/protocol/session';
import { log } from './log';
import type { OpenDocument } from './OpenDocument';
import { waitForPage } from './reports';
import type { KeptView } from './View';
import { writeWhole } from './writeWhole';

interface KeptFile {
	/** The digest of the document's text. */
	text: string;
	storedAt: number;
	views: KeptView[];
	/** As the document has them. */
	ids?: object;
}

/** Milliseconds from what somebody does to its storing. */
const DELAY = 500;
/** Who lost the last server so many milliseconds ago may find it again. Others would only see people who have gone. */
const LONGEST_AWAY = 600_000;

export class KeptViews {
	private digest: string;
	private timer?: NodeJS.Timeout;
	/** What the views have been told to be stored, of the messages of their pages. */
	private readonly told = new WeakMap<object, number>();

	constructor(
		private readonly file: string,
		private readonly document: OpenDocument,
		text: string,
		views: readonly KeptView[] = [],
	) {
		this.digest = digestOf(text);
		for (const view of views) this.bringBack(view);
	}

	/** Nothing when nobody was there lately, or not in this text. */
	static read(file: string, text: string): KeptFile | undefined {
		try {
			const kept = JSON.parse(readFileSync(file, 'utf8')) as KeptFile;
			return kept.text === digestOf(text) && Date.now() - kept.storedAt < LONGEST_AWAY ? kept : undefined;
		} catch (failure) {
			const isThere = (failure as NodeJS.ErrnoException).code !== 'ENOENT';
			if (isThere) log(`Couldn't read who was in a document: ${(failure as Error).message}`);
			return undefined;
		}
	}

	private bringBack(view: KeptView): void {
		try {
			waitForPage(this.document.bringBack(view));
		} catch (failure) {
			log(`Couldn't bring back who was in ${this.document.name}: ${(failure as Error).message}`);
		}
	}

	/** Somebody has done something. If the text has changed as well by then, it is stored with that. */
	storeLater(isTextDue: () => boolean): void {
		this.timer ??= setTimeout(() => {
			this.timer = undefined;
			if (!isTextDue()) this.store();
		}, DELAY).unref();
	}

	/** With the text, if that has been written anew. Nothing that people write is at stake: the next time will do. */
	store(text?: string): void {
		if (text !== undefined) this.digest = digestOf(text);
		const present = [...this.document.views.values()];
		const views = present.flatMap((view) => view.toKept() ?? []);
		const { ids } = this.document;
		const file: KeptFile = { text: this.digest, storedAt: Date.now(), views, ids };
		try {
			if (views.length) writeWhole(this.file, JSON.stringify(file));
			else rmSync(this.file, { force: true });
		} catch (failure) {
			log(`Couldn't store who is in ${this.document.name}: ${(failure as Error).message}`);
			return;
		}
		for (const view of present) {
			if (view.isParked || this.told.get(view) === view.received) continue;
			this.told.set(view, view.received);
			view.client.send(stored.write(view.received));
		}
	}

	/** The document is closed for everybody. */
	forget(): void {
		clearTimeout(this.timer);
		rmSync(this.file, { force: true });
	}
}

const digestOf = (text: string) => createHash('sha256').update(text).digest('base64');
