/**
 * The slides that are about to come in from another presentation: which are picked, how they are to come, and how far
 * an insert is. The import pane shows it. What the server is asked about sources goes through here, too.
 */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { SlideSection } from '../../protocol/parts';
import { insertSlides, type slidesInserted } from '../../protocol/slides/inserts';
import {
	exportedSlides,
	type RemoteLinkEntry,
	remoteCommand,
	remoteLink,
} from '../../protocol/slides/sources';

/** "closed": there is no source. */
type SessionState = 'closed' | 'opening' | 'ready' | 'inserting';

export interface SessionError {
	message: string;
	retry?: () => void;
}

export interface PendingInsert {
	source: string;
	/** All of the source goes in, as one presentation of that name. */
	whole: boolean;
	name: string;
	/** Of the source, in their order; none of a whole one. */
	slides: number[];
	/** The slide behind which they go, and its index when they were let go. None: the front. */
	after?: { part: string; index: number };
	/** What the source has written, once it was sent off. */
	file?: string;
}

/** The formats that forget where slides have come from. */
const withoutLinks = /^(ppt|pps|pot)[xm]$/i;

const unreadable = () => _('The slides could not be read from their file. Nothing was inserted.');

export class SlideImportSession {
	state: SessionState = 'closed';
	readonly selection = new Set<number>();
	slideCount = 0;
	error?: SessionError;
	insertAsSection = true;
	linkToSource = false;
	canLink = false;
	linkByPosition = false;
	keepDesign = false;
	fileName = '';
	pendingInsert?: PendingInsert;
	/** The files of which the server hasn't said yet what has become of them. */
	private readonly sent = new Set<string>();
	/** Of the source in use. */
	private areSlidesShown = false;

	constructor(private readonly map: DocumentView) {
		const { signal } = map;
		app.events.on('slideimport:dropinsert', ({ detail }) => this.insertDropped(detail), signal);
		// Who comes back to a server that has forgotten the view gets no answer any more.
		map.on('viewreplaced', () => this.loseAnswers(), signal);
	}

	// --- What the server does with sources

	/** Follows a linked presentation. The next list of sources tells what has come of it. */
	static subscribeRemoteLink(persistentLink: string): void {
		app.socket.sendMessage(remoteLink.write({ action: 'subscribe', link: persistentLink }));
	}

	static resolveRemoteLink(persistentLink: string): void {
		app.socket.sendMessage(remoteLink.write({ action: 'resolve', link: persistentLink }));
	}

	static removeRemoteLink(persistentLink: string): void {
		app.socket.sendMessage(remoteLink.write({ action: 'remove', link: persistentLink }));
	}

	static keepRemoteLink(persistentLink: string, keep: boolean): void {
		app.socket.sendMessage(remoteLink.write({ action: keep ? 'keep' : 'release', link: persistentLink }));
	}

	/** The answer comes as "remotedoccommandresult". */
	static sendRemoteCommand(persistentLink: string, command: string): void {
		app.socket.sendMessage(remoteCommand.write({ link: persistentLink, text: command }));
	}

	static documentName({ name, persistentLink = '' }: RemoteLinkEntry): string {
		return name || SlideImportSession.fileNameOfLink(persistentLink);
	}

	static fileNameOfLink(text: string): string {
		const path = text.replace(/[?#].*$/s, '').replace(/\/+$/, '');
		const name = path.slice(path.lastIndexOf('/') + 1);
		try {
			return decodeURIComponent(name);
		} catch {
			return name;
		}
	}

	static stagedExportName(json: string): string {
		try {
			const { file } = exportedSlides.read(`${exportedSlides.prefix} ${json}`) ?? {};
			return typeof file === 'string' ? file : '';
		} catch (error) {
			app.console.error(`Bad remote exportslides: ${error}`);
			return '';
		}
	}

	// --- The source and its slides

	setSource(persistentLink: string): void {
		this.fileName = persistentLink;
		this.canLink = persistentLink !== '' && this.formatKeepsLinks();
		this.areSlidesShown = false;
		this.error = undefined;
		this.goOn();
	}

	slidesShown(): void {
		this.areSlidesShown = true;
		this.goOn();
	}

	/** An insert that is under way goes on, whatever source people look at. */
	private goOn(): void {
		if (!this.pendingInsert) this.state = this.areSlidesShown ? 'ready' : 'opening';
		app.events.fire('slideimport:statechange');
	}

	close(): void {
		this.state = 'closed';
		this.fileName = '';
		this.canLink = false;
		this.areSlidesShown = false;
		this.slideCount = 0;
		this.selection.clear();
		this.pendingInsert = undefined;
		this.error = undefined;
		app.events.fire('slideimport:statechange');
	}

	/** The source has gone, perhaps in the middle of an insert. */
	loseSource(): void {
		const isWaiting = this.pendingInsert && !this.pendingInsert.file;
		this.close();
		if (!isWaiting) return;
		this.error = { message: unreadable() };
		app.events.fire('slideimport:error');
	}

	setSelection(indices: Iterable<number>): void {
		const picked = [...indices];
		this.selection.clear();
		this.setSelected(picked, true);
	}

	clearSelection(): void {
		this.setSelection([]);
	}

	selectOnly(index: number): void {
		this.setSelection([index]);
	}

	toggleSelection(index: number): void {
		this.setSelected([index], !this.selection.has(index));
	}

	setSelected(indices: Iterable<number>, take: boolean): void {
		for (const index of indices) {
			if (take) this.selection.add(index);
			else this.selection.delete(index);
		}
		app.events.fire('slideimport:selection');
	}

	// --- How they come

	setInsertAsSection(flag: boolean): void {
		this.insertAsSection = flag;
	}

	setLinkToSource(flag: boolean): void {
		this.linkToSource = flag;
	}

	setLinkByPosition(flag: boolean): void {
		this.linkByPosition = flag;
	}

	setKeepDesign(flag: boolean): void {
		this.keepDesign = flag;
	}

	formatKeepsLinks(): boolean {
		return !withoutLinks.test(QFUtil.getFileExtension(this.map));
	}

	/** Behind the last selected slide, or else the one that is shown. Counted from 1; 0 is the end. */
	insertAfter(): number {
		const { partList = [] } = app.slidra;
		const selected = partList.findLastIndex((slide) => slide.selected === 1);
		const index = selected < 0 ? this.map.getCurrentPartNumber() : selected;
		return partList[index] ? index + 1 : 0;
	}

	// --- The way of an insert

	getPendingInsert(): PendingInsert | undefined {
		return this.pendingInsert;
	}

	/** Inserts that the server hasn't answered. */
	get pendingInserts(): number {
		return this.sent.size;
	}

	insertSelected(): void {
		if (!this.selection.size) return;
		const slides = [...this.selection].sort((a, b) => a - b);
		this.begin({ whole: false, name: '', slides, after: this.placeOf(this.lastInFront()) });
	}

	insertWhole(name: string): void {
		this.begin({ whole: true, name, slides: [], after: this.placeOf(this.lastInFront()) });
	}

	private insertDropped({ pos, slides }: { pos: number; slides: readonly number[] }): void {
		const ordered = [...new Set(slides)].sort((a, b) => a - b);
		if (ordered.length) this.begin({ whole: false, name: '', slides: ordered, after: this.placeOf(pos) });
	}

	private lastInFront(): number {
		return (this.insertAfter() || (app.slidra.partList?.length ?? 0)) - 1;
	}

	private placeOf(index: number): PendingInsert['after'] {
		const part = app.slidra.partList?.[index]?.part;
		return part === undefined ? undefined : { part, index };
	}

	/** One at a time. */
	private begin(insert: Omit<PendingInsert, 'source'>): void {
		if (this.state !== 'ready') {
			this.map.uiManager.showSnackbar(_('The slides are not ready yet. Please try again in a moment.'));
			return;
		}
		this.pendingInsert = { source: this.fileName, ...insert };
		this.error = undefined;
		this.state = 'inserting';
		app.events.fire('slideimport:statechange');
		app.events.fire('slideimport:exportwanted');
	}

	exportFailed(): void {
		const pending = this.pendingInsert;
		if (pending) this.fail(pending, unreadable());
	}

	private fail(pending: PendingInsert, message: string, mayRetry = true): void {
		const retry = () => {
			if (this.fileName !== pending.source) return;
			const { source, file, ...insert } = pending;
			this.begin(insert);
		};
		this.pendingInsert = undefined;
		this.error = { message, ...(mayRetry && { retry }) };
		app.events.fire('slideimport:error');
		this.goOn();
	}

	/** Slides that others have moved, added or deleted meanwhile don't change where these belong. */
	insertStaged(stagedName: string, section: SlideSection | null): void {
		const pending = this.pendingInsert;
		if (!pending) return;
		const { partList = [] } = app.slidra;
		const { part, index = -1 } = pending.after ?? {};
		const now = partList.findIndex((slide) => slide.part === part);
		const link = pending.whole || (this.linkToSource && this.canLink);
		pending.file = stagedName;
		this.sent.add(stagedName);
		app.socket.sendMessage(
			insertSlides.write({
				file: stagedName,
				after: now < 0 ? Math.min(index, partList.length - 1) : now,
				source: pending.source,
				link,
				byPosition: link && !pending.whole && this.linkByPosition,
				keepDesign: this.keepDesign,
				section,
				whole: pending.whole ? pending.name : '',
			}),
		);
	}

	/** The server tells it again to who comes back after a cut: what is known is passed over. */
	onImportMessage({ message }: { message: ReturnType<typeof slidesInserted.read> }): void {
		const { status, count = 0, file = [...this.sent][0] } = message;
		if (!status || !this.sent.delete(file)) return;
		const pending = this.pendingInsert?.file === file ? this.pendingInsert : undefined;
		const failure = _('The slides could not be inserted. This presentation is as it was.');
		if (status !== 'inserted') {
			if (pending) this.fail(pending, failure);
			else this.map.uiManager.showSnackbar(failure);
			return;
		}
		if (!pending) return;
		this.pendingInsert = undefined;
		if (!pending.whole && pending.source === this.fileName) this.selection.clear();
		this.goOn();
		app.events.fire('slideimport:inserted', { count });
	}

	private loseAnswers(): void {
		this.sent.clear();
		const pending = this.pendingInsert;
		if (!pending) return;
		const message = _('The connection was lost. Please check whether the slides have been inserted.');
		this.fail(pending, message, false);
	}
}
