/**
 * The slides, sections and presentations within this one that follow others. It knows which of them are out of date, and
 * brings in what is new: one request at a time.
 */

import { soundEntries } from '../../app/connection/soundEntries';
import { app } from '../../core/app';
import { _, _n } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import {
	breakSlideLink,
	type SlideLinkEntry,
	type slideLinksUpdated,
	updateSlideLinks,
} from '../../protocol/slides/links';
import type { RemoteLinkEntry, SourceState } from '../../protocol/slides/sources';
import { SlideImportSession } from '../sources/SlideImportSession';
import type { SourceExports } from '../sources/SourceExports';
import { LinkStatus } from './LinkStatus';

export type SlideLinkRecord = Readonly<SlideLinkEntry>;

export type LinkState = '' | 'broken' | 'outdated' | 'disconnected' | 'connected';

/**
 * A request changes on its way: `askForPages` sets `isReading` when the export begins and `file`
 * once it is written. These two tell the event handlers how far it has come.
 */
export interface LinkUpdateRequest {
	/** None: all that follows the source. */
	id?: string;
	source: string;
	/**
	 * Set for a single link; without it, everything linked to the source is meant, and every link
	 * reported as not updated counts as missed.
	 */
	asked?: ReadonlySet<string>;
	/** What the source has written for it, from then on. */
	file?: string;
	isReading?: boolean;
}

type UpdateMessage = ReturnType<typeof slideLinksUpdated.read>;

/**
 * Requests wait in `queue` until `sendNext` makes one of them `running`. That one waits for its
 * source to be connected, has the source exported, sends the file to the server and is finished by
 * `onUpdated` or `fail`. Both go through `end`, which starts the next.
 */
export class SlideLinks {
	private links: ReadonlyMap<string, SlideLinkRecord> = new Map();
	private readonly queue: LinkUpdateRequest[] = [];
	private running: LinkUpdateRequest | null = null;

	constructor(
		private readonly map: DocumentView,
		private readonly exports: SourceExports,
	) {
		const { signal } = map;
		map.on('remotelinks', () => this.onSourcesChanged(), signal);
		map.on('viewreplaced', () => this.onServerForgets(), signal);
	}

	/** Whether the answer is for that request, and not for an earlier one that was given up. */
	static answers({ file }: UpdateMessage, request: LinkUpdateRequest): boolean {
		// Until the export is written the request has no file, so no answer can match it.
		return request.file !== undefined && file === request.file;
	}

	/** The server's list. */
	take(entries: readonly SlideLinkEntry[]): void {
		// Entries without an id or source are left out, and `slides` is filled in, so the other
		// methods can use it without a check.
		const records = soundEntries<SlideLinkEntry>('link', entries, ({ id, source }) => Boolean(id && source));
		this.links = new Map(records.map((entry) => [entry.id, { ...entry, slides: entry.slides ?? [] }]));
		app.events.fire('slidelink:changed');
	}

	// --- What follows what

	getLink(id: string): SlideLinkRecord | null {
		return this.links.get(id) ?? null;
	}

	/**
	 * A part can be followed in three ways: by its own link, through the section in which it now
	 * lies, or as one of the slides that a link lists.
	 */
	linksOf(partId: string): SlideLinkRecord[] {
		const section = sectionIdOf(partId);
		return [...this.links.values()].filter(
			({ id, unit, slides }) =>
				id === partId || (unit === 'section' && id === section) || slides.includes(partId),
		);
	}

	currentPart(): string {
		return this.map._docLayer.getPartFromIndex(this.map.getCurrentPartNumber());
	}

	hasLinks(): boolean {
		return this.links.size > 0;
	}

	getPresentations(): SlideLinkRecord[] {
		return [...this.links.values()].filter(({ unit }) => unit === 'presentation');
	}

	getPresentationName(id: string): string {
		const link = this.getLink(id);
		return link ? link.name || this.getSourceName(link.source) : '';
	}

	getSourceName(source: string): string {
		const entry = entryOf(source);
		return entry ? SlideImportSession.documentName(entry) : SlideImportSession.fileNameOfLink(source);
	}

	/** Empty for a slide that is followed wherever it moves. */
	getSourceSlideName(partId: string): string {
		const link = this.getLink(partId);
		return link?.unit === 'slide' ? link.name : '';
	}

	linkedSourceOf({ persistentLink }: Pick<RemoteLinkEntry, 'persistentLink'>): string {
		return persistentLink && this.linksFrom(persistentLink).length ? persistentLink : '';
	}

	isLinkedAsWhole(persistentLink: string): boolean {
		return this.linksFrom(persistentLink).some(({ unit }) => unit === 'presentation');
	}

	isKept(persistentLink: string): boolean {
		return entryOf(persistentLink)?.kept === true;
	}

	/** By themselves or in a section. */
	countSlidesFrom(source: string): number {
		// Presentations followed as a whole are left out here, whereas `countOutdatedSlidesFrom`
		// includes them.
		return countSlides(this.linksFrom(source).filter(({ unit }) => unit !== 'presentation'));
	}

	countOutdatedSlidesFrom(source: string): number {
		return countSlides(this.linksFrom(source).filter(({ id }) => this.isOutdated(id)));
	}

	private linksFrom(source: string): SlideLinkRecord[] {
		return [...this.links.values()].filter((link) => link.source === source);
	}

	// --- How it stands with the originals

	getLinkState(id: string): LinkState {
		const link = this.getLink(id);
		if (!link) return '';
		const state = this.getSourceState(id);
		// The order decides: an unreadable source or a missing original hides that the link is out
		// of date, and being out of date hides that the source is disconnected.
		if (!LinkStatus.isReadable(state) || this.isMissing(id)) return 'broken';
		if (this.isOutdated(id)) return 'outdated';
		return state === 'disconnected' ? 'disconnected' : 'connected';
	}

	getSourceState(id: string): SourceState {
		const link = this.getLink(id);
		return link ? stateOf(link.source) : '';
	}

	/** The source is there, and has no such slide or section any more. */
	isMissing(id: string): boolean {
		// Only an empty hash means gone. Null or undefined means that the hash isn't known, and
		// `isOutdated` then looks elsewhere.
		return this.getLink(id)?.currentHash === '';
	}

	isOutdated(id: string): boolean {
		const link = this.getLink(id);
		// What is gone can't be brought up to date.
		if (!link || this.isMissing(id)) return false;
		// The surest sign comes first: the link's own hash, then the hashes of the slides it
		// holds, and only then the time at which the source was saved.
		if (isHash(link.currentHash)) return link.currentHash !== link.sourceHash;
		const held = this.slideLinksUnder(link);
		// One slide with an unknown hash is enough to fall back to the time. If all are known, the
		// recursion ends at the slides, since each is decided by its own hash or is missing.
		if (held.length && held.every(({ currentHash }) => isHash(currentHash))) {
			return held.some((slide) => this.isOutdated(slide.id));
		}
		const savedAt = entryOf(link.source)?.lastModifiedTime ?? '';
		return LinkStatus.isOutdated(link.lastModifiedTime, savedAt);
	}

	isUpdatable(id: string): boolean {
		return LinkStatus.isReadable(this.getSourceState(id));
	}

	private slideLinksUnder({ id, unit, slides }: SlideLinkRecord): SlideLinkRecord[] {
		if (unit === 'slide') return [];
		const held = [...this.links.values()].filter((link) => link.unit === 'slide');
		return held.filter((link) => slides.includes(link.id) || sectionIdOf(link.id) === id);
	}

	// --- Updating and ending

	update(id: string): void {
		const link = this.getLink(id);
		if (link) this.ask({ id, source: link.source, asked: new Set([id]) });
	}

	updateSource(source: string): void {
		this.ask({ source });
	}

	updateAll(): void {
		// The set leaves one request for each source: five links to two presentations make two
		// exports.
		this.ask(
			...Array.from(new Set([...this.links.values()].map((link) => link.source)), (source) => ({ source })),
		);
	}

	breakLink(id: string, withContents = false): void {
		// The list here stays as it is until the server sends a new one to `take`.
		if (this.links.has(id)) app.socket.sendMessage(breakSlideLink.write({ id, withContents }));
	}

	private ask(...requests: LinkUpdateRequest[]): void {
		this.queue.push(...requests);
		this.sendNext();
	}

	/**
	 * Takes requests until one is under way or the queue is empty. Those that can't be served are
	 * passed over, so they don't hold up the ones behind them.
	 */
	private sendNext(): void {
		while (!this.running) {
			const request = this.queue.shift();
			if (!request) return;
			// The link may have been broken or removed while its request was waiting.
			const isGone = request.id !== undefined && !this.links.has(request.id);
			if (isGone) continue;
			const problem = this.sourceProblem(request.source);
			if (problem) {
				// Not `end`, which would call this method again from within its own loop; nothing
				// is running yet.
				this.say(problem);
				continue;
			}
			// Has to be set before `askForPages`, which compares it with its request after waiting
			// for the export.
			this.running = request;
			// A source that isn't connected is subscribed to first; `onSourcesChanged` goes on
			// with the request once it is.
			if (stateOf(request.source) === 'connected') void this.askForPages(request);
			else SlideImportSession.subscribeRemoteLink(request.source);
		}
	}

	/** It answers nothing that it was asked before. */
	private onServerForgets(): void {
		// With a file already sent, no answer will come, so the request fails. If it was still
		// waiting for its source, the subscription is renewed. During the export nothing needs
		// doing, since the server hasn't been asked yet.
		const { running } = this;
		if (running?.file) this.fail(running);
		else if (running && !running.isReading) SlideImportSession.subscribeRemoteLink(running.source);
	}

	/** The one that is under way may have waited for its source, or have lost it. */
	private onSourcesChanged(): void {
		const { running } = this;
		// Once the export has begun, its own result decides. Without this check, each change of
		// the sources would start another export for the same request.
		if (running && !running.isReading) {
			const problem = this.sourceProblem(running.source);
			if (problem) this.end(problem);
			else if (stateOf(running.source) === 'connected') void this.askForPages(running);
		}
		if (this.hasLinks()) app.events.fire('slidelink:changed');
	}

	/** All of them: the server finds by itself which ones are followed. */
	private async askForPages(request: LinkUpdateRequest): Promise<void> {
		const { source, asked } = request;
		request.isReading = true;
		const file = await this.exports.write(source);
		// The request may have ended during the export; its file must not be sent then.
		if (this.running !== request) return;
		if (!file) {
			this.fail(request);
			return;
		}
		request.file = file;
		// For a whole source the ids are gathered after the export, so links that came or went
		// meanwhile are taken into account.
		const ids = asked ? [...asked] : this.linksFrom(source).map(({ id }) => id);
		app.socket.sendMessage(updateSlideLinks.write({ source, file, ids }));
	}

	onUpdated({ message }: { message: UpdateMessage }): void {
		const { running } = this;
		// Late answers for a request that has ended are ignored; otherwise they would end the one
		// now running.
		if (!running || !SlideLinks.answers(message, running)) return;
		const { status, count, notUpdated = [] } = message;
		if (status !== 'updated') {
			this.fail(running);
			return;
		}
		const { asked, source } = running;
		// Asked for link a alone, with a and b reported as not updated, it tells of one missed
		// link.
		const missed = asked ? notUpdated.filter((id) => asked.has(id)) : notUpdated;
		const report = this.report(source, typeof count === 'number' ? count : 0);
		this.end([report, missed.length && this.reportMissed(missed.length)].filter(Boolean).join(' '));
	}

	private fail({ source }: LinkUpdateRequest): void {
		const name = this.getSourceName(source);
		this.end(named(_('The slides linked to %1 could not be updated. They are as they were.'), name));
	}

	private end(message: string): void {
		// Cleared first, because `sendNext` does nothing while a request is running.
		this.running = null;
		this.say(message);
		this.sendNext();
	}

	/**
	 * Gives the text to show, or an empty string if the source can be read. A source that isn't
	 * listed has an empty state, which isn't readable, and gets the text saying that it cannot be
	 * found.
	 */
	private sourceProblem(source: string): string {
		const state = stateOf(source);
		if (LinkStatus.isReadable(state)) return '';
		const texts: Partial<Record<SourceState, string>> = {
			noaccess: _('You do not have permission to open %1, to which slides are linked.'),
			failed: _('%1, to which slides are linked, could not be opened.'),
		};
		const text = texts[state] ?? _('%1, to which slides are linked, cannot be found.');
		return named(text, this.getSourceName(source));
	}

	private report(source: string, count: number): string {
		const text = count
			? _n('%n slide was updated from %1.', '%n slides were updated from %1.', count)
			: _('Nothing to update from %1.');
		return named(text, this.getSourceName(source));
	}

	private reportMissed(count: number): string {
		return _n(
			'%n link was not updated: its original is gone.',
			'%n links were not updated: their originals are gone.',
			count,
		);
	}

	private say(message: string): void {
		this.map.uiManager.showSnackbar(message);
	}
}

/**
 * An empty hash counts as known: it says that the original is gone.
 */
const isHash = (hash: string | null | undefined) => hash !== null && hash !== undefined;

/** The name goes in as it is written. */
const named = (text: string, name: string) => text.replace('%1', () => name);

function entryOf(source: string): RemoteLinkEntry | undefined {
	return app.remoteLinks?.find(({ persistentLink }) => persistentLink === source);
}

const stateOf = (source: string): SourceState => entryOf(source)?.state ?? '';

function sectionIdOf(partId: string): string | undefined {
	const { partList = [], sections = [] } = app.slidra;
	const index = partList.findIndex(({ part }) => part === partId);
	// The last section that starts at or before the slide holds it, which relies on sections being
	// in order. With starts at 0, 3 and 7, slide index 5 is in the section that starts at 3.
	return index < 0 ? undefined : sections.findLast(({ startIndex }) => startIndex <= index)?.id;
}

function countSlides(links: readonly SlideLinkRecord[]): number {
	const sizes = links.map(({ id, unit, slides }) => {
		// A section counts with the slides that it has here now, not with those listed in the
		// link.
		if (unit === 'section') return app.slidra.sections?.find((section) => section.id === id)?.slideCount ?? 0;
		return unit === 'slide' ? 1 : slides.length;
	});
	return sizes.reduce((sum, size) => sum + size, 0);
}
