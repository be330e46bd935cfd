/**
 * Cites sources from the library that people keep elsewhere; `map.zotero`. The library writes the texts, in the
 * document's style; the engine keeps them in their places, with what it takes to make them anew.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import {
	BIBLIOGRAPHY,
	citationsCommand,
	insertCitation,
	readCitations,
	type StoredCitation,
	unlinkCitations,
	updateCitation,
	writeCitation,
} from '../../protocol/citations';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { commandValuesRequest } from '../../protocol/input';
import { Control } from '../Control';
import { generateModalId, sendJSON } from '../jsdialog/host/localModals';
import { describeItems, showItemList, showNoteList, showPreferences } from './dialogs';
import { Library, type LibraryAnswer, type LibraryItem, readItems, textOf } from './Library';
import { type CitationStyle, citationStyles, findStyle } from './styles';

/** What a citation is made of; the engine keeps it as a text. */
interface CitationData {
	/**
	 * Keys of the library's items. The items themselves are loaded anew whenever the texts are
	 * written.
	 */
	items: string[];
	style: string;
}

/** What somebody has chosen in one of the dialogs. */
export type Choice = CitationStyle | { type: 'note'; item: LibraryItem };

/** The service has no more than so many on one page. */
const LARGEST_PAGE = 50;

/**
 * Dialogs report what was chosen to `_onOk`, which inserts citations, changes the style or pastes
 * a note. Texts go to the engine through `write`. What the document holds comes back through
 * `onCommandValues`, which fills `citations`; `askForCitations` waits for that, so whatever relies
 * on `citations` being current has to await it first. Requests to the library go through
 * `getCachedOrFetch`.
 */
export class Zotero extends Control {
	apiKey = '';
	userID = '';
	readonly settings = { fieldType: '', wrapper: '', style: citationStyles[0].name };
	/** Those in the document, by their ids. */
	citations = new Map<string, StoredCitation>();
	/** "itemlist", "notelist" or "stylelist". */
	dialogType = '';
	readonly itemsPerPage = LARGEST_PAGE;
	totalItems = 0;
	totalPages = 0;
	/** The bibliography follows as soon as the engine has taken a citation in. */
	pendingCitationUpdate = false;
	private readonly library = new Library();
	/** Of the listing, in their order. */
	private pages: LibraryItem[][] = [];
	/**
	 * The `resolve` functions of those who wait for the engine's list of citations.
	 */
	private waiting: (() => void)[] = [];

	override onAdd(map: DocumentView): void {
		map.on('commandvalues', this.onCommandValues, this, this.signal);
		map.on('commandresult', this.onCommandResult, this, this.signal);
		this.setFieldType('', 'in-text');
	}

	// --- The library

	async updateUserID(): Promise<void> {
		// A failed answer doesn't stay in the cache, so `pathTo` can try this again later. The
		// number becomes part of each path to the items, hence digits only; a missing one turns
		// into "undefined" and is refused as well.
		const { content } = await this.getCachedOrFetch('/keys/current', true);
		const { userID } = (content ?? {}) as { userID?: unknown };
		if (!/^\d+$/.test(String(userID))) throw new Error('The library does not say whose it is');
		this.userID = String(userID);
	}

	/**
	 * Without `useCache` the service is asked anew, and its answer replaces the one that was kept.
	 */
	getCachedOrFetch(path: string, useCache: boolean): Promise<LibraryAnswer> {
		return this.library.ask(path, this.apiKey, useCache);
	}

	getZoteroItemQuery(limit: number, start: number): string {
		return this.queryOf({ sort: 'title', limit: String(limit), start: String(start) });
	}

	/**
	 * The style is part of the address and so of the cache's key: after a change of style, texts
	 * in the old one aren't found there. `more` comes last and can override the rest.
	 */
	private queryOf(more: Record<string, string>): string {
		const { style } = this.settings;
		return `?${new URLSearchParams({ format: 'json', include: 'data,citation,bib', style, ...more })}`;
	}

	private async pathTo(items: string): Promise<string> {
		if (!this.userID) await this.updateUserID();
		return `/users/${this.userID}/items${items}`;
	}

	private async loadItems(query: Record<string, string>): Promise<LibraryItem[]> {
		const path = await this.pathTo(this.queryOf({ limit: String(LARGEST_PAGE), ...query }));
		return readItems((await this.getCachedOrFetch(path, true)).content);
	}

	// --- Citing

	/** The picker of sources. The first page shows while the others are on their way. */
	async handleItemList(): Promise<void> {
		// The first page is asked for anew at each opening, since its total decides how many
		// others there are: 120 items at 50 a page make 3 pages.
		const first = await this.pathTo(`/top${this.getZoteroItemQuery(this.itemsPerPage, 0)}`);
		const { content, total } = await this.getCachedOrFetch(first, false);
		this.pages = [readItems(content)];
		this.totalItems = total;
		this.totalPages = Math.ceil(total / this.itemsPerPage);
		// Has to be set before the dialog is shown, as the modal gets its id from it.
		this.dialogType = 'itemlist';
		showItemList(this);
		if (this.totalPages > 1) await this.asyncItemLoading();
	}

	async asyncItemLoading(): Promise<void> {
		const { uiManager } = app.map;
		const label = _('Loading your library');
		uiManager.showProgressBar(label);
		// The first page is there already. With three pages the progress goes from 67 to 100.
		let loaded = 1;
		const load = async (start: number) => {
			const path = await this.pathTo(`/top${this.getZoteroItemQuery(this.itemsPerPage, start)}`);
			const { content } = await this.getCachedOrFetch(path, true);
			// Pages may arrive in any order; each goes to its own place, so a start of 100 fills
			// `pages[2]`.
			this.pages[start / this.itemsPerPage] = readItems(content);
			loaded++;
			uiManager.setSnackbarProgress((loaded / this.totalPages) * 100);
		};
		const requests: Promise<void>[] = [];
		for (let start = this.itemsPerPage; start < this.totalItems; start += this.itemsPerPage) {
			requests.push(load(start));
		}
		try {
			// One failed page rejects the whole, and the list in the dialog isn't renewed; the
			// progress bar closes either way.
			await Promise.all(requests);
		} finally {
			uiManager.closeSnackbarWithLabel(label);
		}
		// Another dialog may have been opened meanwhile, and the update would go to that one.
		if (this.dialogType === 'itemlist') this.updateControl(describeItems(this.listedItems));
	}

	get listedItems(): LibraryItem[] {
		// `flat` skips places that are still empty. The first page is always in front, so the rows
		// the dialog shows at first keep their numbers while others arrive.
		return this.pages.flat();
	}

	/** Changes a widget of the open dialog. */
	updateControl(control: WidgetJSON): void {
		sendJSON({ id: generateModalId(this.dialogType), jsontype: 'dialog', action: 'update', control });
	}

	/**
	 * An array comes from the picker of sources, a style from the preferences, anything else is a
	 * note. The flag makes `onCommandResult` refresh the document once the engine has answered;
	 * the bibliography is inserted with the same command but without the flag, so it sets off no
	 * refresh.
	 */
	_onOk(data: Choice | { item: LibraryItem }[]): void {
		if (Array.isArray(data)) {
			this.insertCitation(data.map(({ item }) => item));
			this.pendingCitationUpdate = true;
		} else if (data.type === 'style') this.setStyle(data);
		else if (this._map?._clip) this._map._clip._paste('text/html', String(data.item.data.note ?? ''));
		else app.console.warn('zotero: cannot paste a note');
	}

	insertCitation(items: LibraryItem[]): void {
		// `citations` is keyed by these ids, so each citation needs one of its own, even for the
		// same sources.
		this.write(insertCitation, crypto.randomUUID(), items);
	}

	/**
	 * With `before`, a citation keeps the type and wrapper it was stored with, whatever the
	 * settings say now. The bibliography never gets a wrapper from the settings.
	 */
	private write(command: string, id: string, items: LibraryItem[], before?: StoredCitation): void {
		const { fieldType, wrapper, style } = this.settings;
		const data: CitationData = { items: items.map(({ key }) => key), style };
		const citation: StoredCitation = {
			Id: id,
			Type: before?.Type ?? fieldType,
			Wrapper: before?.Wrapper ?? (id === BIBLIOGRAPHY ? '' : wrapper),
			Data: JSON.stringify(data),
			Text: id === BIBLIOGRAPHY ? bibliographyOf(items) : citationOf(items),
		};
		// A refresh sends only what has changed. Without `before` the text differs from
		// `undefined`, so a new citation is always sent. `Data` is compared as a text, so the
		// order of its properties counts.
		const isNews = citation.Text !== before?.Text || citation.Data !== before.Data;
		if (isNews) app.map.sendVyxCommand(command, writeCitation(citation));
	}

	async handleInsertNote(): Promise<void> {
		const notes = await this.loadItems({ itemType: 'note' });
		this.dialogType = 'notelist';
		showNoteList(this, notes);
	}

	// --- What is in the document

	private askForCitations(): Promise<void> {
		return new Promise((resolve) => {
			this.waiting.push(resolve);
			app.socket.sendMessage(commandValuesRequest.write({ command: citationsCommand }));
		});
	}

	private onCommandValues({ commandName, commandValues }: MapEvents['commandvalues']): void {
		if (commandName !== citationsCommand) return;
		// The engine's list replaces the whole map, so citations that were deleted in the document
		// disappear here too.
		this.citations = new Map(readCitations(commandValues).map((citation) => [citation.Id, citation]));
		const [first] = this.citations.values();
		// Whoever wrote the document has chosen it.
		if (first) this.settings.style = findStyle(readData(first).style).name;
		// One answer serves everybody who waits. `splice` empties the list first, so whoever asks
		// later waits for another answer.
		for (const resolve of this.waiting.splice(0)) resolve();
	}

	private onCommandResult({ commandName }: MapEvents['commandresult']): void {
		if (commandName !== insertCitation || !this.pendingCitationUpdate) return;
		this.pendingCitationUpdate = false;
		this.refreshCitationsAndBib().catch(reportFailure);
	}

	/**
	 * A bibliography that is there already is renewed in its place, together with the citations; a
	 * second one is never inserted.
	 */
	async insertBibliography(): Promise<void> {
		await this.askForCitations();
		if (this.citations.has(BIBLIOGRAPHY)) await this.writeAll();
		else if (this.citations.size) this.write(insertCitation, BIBLIOGRAPHY, await this.loadCited());
		else app.map.uiManager.showSnackbar(_('There are no citations in the document yet.'));
	}

	/**
	 * What is inserted or deleted in the document doesn't change `citations` by itself, hence the
	 * question first.
	 */
	async refreshCitationsAndBib(): Promise<void> {
		await this.askForCitations();
		await this.writeAll();
	}

	private async writeAll(): Promise<void> {
		const items = await this.loadCited();
		for (const [id, citation] of this.citations) {
			// A citation whose data can't be read has no keys, so nothing matches and it isn't
			// touched.
			const keys = new Set(readData(citation).items);
			const cited = id === BIBLIOGRAPHY ? items : items.filter(({ key }) => keys.has(key));
			// What is no longer in the library stays as it is.
			if (cited.length) this.write(updateCitation, id, cited, citation);
		}
	}

	/** Each once, whoever cites them. */
	private async loadCited(): Promise<LibraryItem[]> {
		// The bibliography is left out: its sources are those of the citations, and its own data
		// may be older than they are.
		const cited = [...this.citations.values()].filter(({ Id }) => Id !== BIBLIOGRAPHY);
		const keys = [...new Set(cited.flatMap((citation) => readData(citation).items))];
		// Cuts a slice at every key, then keeps those that begin at a multiple of the page size.
		// Of 120 keys the slices at 0, 50 and 100 remain, with 50, 50 and 20 keys, and each fits
		// one page of an answer.
		const pages = keys.map((_key, at) => keys.slice(at, at + LARGEST_PAGE));
		const requests = pages
			.filter((_keys, at) => at % LARGEST_PAGE === 0)
			.map((page) => this.loadItems({ itemKey: page.join() }));
		return (await Promise.all(requests)).flat();
	}

	unlinkCitations(): void {
		// Emptied at once, without waiting for the engine, so a change of style right after this
		// writes nothing.
		this.citations.clear();
		app.map.sendVyxCommand(unlinkCitations);
	}

	// --- The document's preferences

	async handleStyleList(): Promise<void> {
		// The answer sets the style that is selected in the dialog, and whether the way of storing
		// can still be chosen.
		await this.askForCitations();
		this.dialogType = 'stylelist';
		showPreferences(this);
	}

	/**
	 * Without citations this only counts for those to come. Nobody awaits the writing, so its
	 * failure is reported here.
	 */
	setStyle({ name }: CitationStyle): void {
		this.settings.style = name;
		if (this.citations.size) this.writeAll().catch(reportFailure);
	}

	/** `name` is what the dialog calls it. */
	setFieldType(name: string, type: string): void {
		const { settings } = this;
		// Reset first, or the wrapper of an earlier choice of notes would stay with fields and
		// bookmarks.
		settings.wrapper = '';
		if (name === _('Bookmarks')) {
			settings.fieldType = 'Bookmark';
			return;
		}
		// The pattern also matches an empty text, so there is always a result. "Paper.docx" gives
		// "docx" and so `Field`, "Paper.odt" gives `ReferenceMark`.
		const extension = /[^.]*$/.exec(app.map.wopi.BaseFileName ?? '')![0];
		settings.fieldType = extension.startsWith('doc') ? 'Field' : 'ReferenceMark';
		if (type === 'note') settings.wrapper = name === _('Endnotes') ? 'Endnote' : 'Footnote';
	}

	getFieldType(): string {
		return this.settings.fieldType;
	}

	/** How citations are kept can only be chosen before there are any. */
	enableDialogFieldTypeCombobox(type: string): void {
		this.updateControl(this.describeFieldTypes(type));
	}

	describeFieldTypes(type: string): WidgetJSON {
		const { fieldType, wrapper } = this.settings;
		const entries = type === 'note' ? [_('Footnotes'), _('Endnotes')] : [_('Fields'), _('Bookmarks')];
		// Bookmarks and endnotes are each the second entry of their list.
		const selected = fieldType === 'Bookmark' || wrapper === 'Endnote' ? 1 : 0;
		return {
			id: 'zoterotype',
			type: 'combobox',
			text: entries[selected],
			entries,
			selectedCount: '1' as unknown as number,
			selectedEntries: [String(selected)],
			labelledBy: 'zoterotype-label',
			enabled: this.citations.size === 0,
		};
	}
}

/** Nothing that the service says about a key gets into the log with it. */
export function reportFailure(error: unknown): void {
	app.console.error('zotero:', error instanceof Error ? error.message : error);
	app.map.uiManager.showSnackbar(_('Your library of sources could not be reached.'));
}

function readData({ Data }: StoredCitation): CitationData {
	try {
		// JSON that is just `null` can't be taken apart and ends in the `catch` too; data without
		// a list of items falls through to the empty result.
		const { items, style } = JSON.parse(Data);
		if (Array.isArray(items)) return { items: items.map(String), style: String(style) };
	} catch {
		// Another program may keep something else there.
	}
	return { items: [], style: '' };
}

/** Several sources stand in one pair of brackets. */
function citationOf(items: LibraryItem[]): string {
	const texts = items.map(({ citation }) => textOf(citation));
	// "(A, 2001)" and "(B, 2002)" become "(A, 2001; B, 2002)". If only one text has no brackets,
	// as in numbered styles or notes, they all stay as they are, with blanks between them.
	const areBracketed = texts.every((text) => /^\(.*\)$/.test(text));
	return areBracketed ? `(${texts.map((text) => text.slice(1, -1)).join('; ')})` : texts.join(' ');
}

function bibliographyOf(items: LibraryItem[]): string {
	const entries = items.map(({ bib }) => textOf(bib));
	// Sorted by the finished texts, since the items come in the order of the answers.
	return entries.sort((a, b) => a.localeCompare(b)).join('\n');
}
