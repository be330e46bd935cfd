/** The other presentations of the server, as sources of one: which of them it has open, and what they have written for it. */

import { type RemoteLinkEntry, remoteLinks } from '../../../src/protocol/slides/sources';
import { Shelf } from '../../files/Shelf';
import type { SlidesDocument } from '../SlidesDocument';
import type { SlideContent } from './contents';

/** The library, as presentations see it. */
export interface Neighbours {
	/** Those that can be opened now, by the names of their files. */
	list(): Map<string, { title: string; savedAt?: Date }>;
	open(name: string): SlidesDocument;
}

/** Slides of a source as they were when they were written. */
export interface StagedSlides {
	source: string;
	savedAt: string;
	slides: SlideContent[];
}

export class Sources {
	/** Drawings and earlier versions have none. */
	neighbours?: Neighbours;
	readonly staged = new Shelf<StagedSlides>();
	/** Those that people want to find here again. */
	readonly kept = new Set<string>();
	onKept: () => void = () => {};
	private readonly opened = new Set<string>();
	private readonly failed = new Map<string, string>();
	private readonly removed = new Set<string>();
	/** What searches for missing files have come to. */
	private readonly searches = new Map<string, string>();
	private message?: string;

	constructor(private readonly document: SlidesDocument) {}

	/** What the clients are told. */
	get line(): string | undefined {
		if (this.neighbours) this.message ??= remoteLinks.write(this.entries());
		return this.message;
	}

	/** The list may be another one now. */
	noteChange(): void {
		this.message = undefined;
	}

	savedAt(name: string): string {
		return this.neighbours?.list().get(name)?.savedAt?.toISOString() ?? '';
	}

	/** One that is listed, whether it was subscribed to or not. */
	find(name: string): SlidesDocument | undefined {
		const isThere = name !== this.document.name && this.neighbours?.list().has(name);
		return isThere ? this.neighbours!.open(name) : undefined;
	}

	/** One that was subscribed to and is still there. */
	connected(name: string): SlidesDocument | undefined {
		const source = this.opened.has(name) ? this.find(name) : undefined;
		if (!source && this.opened.delete(name)) this.noteChange();
		return source;
	}

	subscribe(name: string): void {
		this.noteChange();
		this.failed.delete(name);
		try {
			if (!this.removed.has(name) && this.find(name)) this.opened.add(name);
		} catch (failure) {
			this.failed.set(name, (failure as Error).message);
		}
	}

	resolve(name: string): void {
		this.searches.set(name, this.neighbours?.list().has(name) ? 'resolved' : 'failed');
		this.noteChange();
	}

	/** Until the server ends: there is no page around the editor that could add it again. */
	remove(name: string): void {
		this.removed.add(name);
		this.opened.delete(name);
		this.keep(name, false);
	}

	keep(name: string, isKept: boolean): void {
		if (isKept) this.kept.add(name);
		else this.kept.delete(name);
		this.onKept();
		this.noteChange();
	}

	private entries(): RemoteLinkEntry[] {
		const present = this.neighbours!.list();
		const names = new Set([...present.keys(), ...this.kept, ...this.document.links.sources]);
		return [...names]
			.filter((name) => name !== this.document.name && !this.removed.has(name))
			.map((name) => {
				const { title = name, savedAt } = present.get(name) ?? {};
				const error = this.failed.get(name) ?? '';
				const isOpen = this.opened.has(name) ? 'connected' : 'available';
				return {
					persistentLink: name,
					name: title,
					state: !present.has(name) ? 'missing' : error ? 'failed' : isOpen,
					access: this.searches.get(name) ?? '',
					error,
					lastModifiedTime: savedAt?.toISOString() ?? '',
					kept: this.kept.has(name),
				};
			});
	}
}
