/**
 * The documents of the server: those of the samples folder, opened by addresses such as
 * "samples/welcome.txt", and uploaded ones. Changed ones are written to a storage folder, and opened from there the next
 * time.
 */

import { randomUUID } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, type Stats, statSync } from 'node:fs';
import { join } from 'node:path';
import { type DocumentEntry, type DocumentList, FILES_PATH, sampleNames } from '../src/protocol/storage';
import { leaveVersions, sizeOfVersions, Versions } from './files/Versions';
import { KeptViews } from './KeptViews';
import { log } from './log';
import type { OpenDocument } from './OpenDocument';
import { commentOnRows, writeLongSheet } from './sheet/files/longSheet';
import { type KeptIds as KeptSheetIds, SheetDocument } from './sheet/SheetDocument';
import type { KeptIds } from './slides/ids';
import type { Neighbours } from './slides/links/Sources';
import { writeLongDeck } from './slides/longDeck';
import { SlidesDocument } from './slides/SlidesDocument';
import { UPLOADS, Uploads } from './storage/Uploads';
import { writeLongText } from './text/files/longText';
import { readStored } from './text/files/stored';
import { readPageSetup } from './text/pageSetup';
import { TextDocument } from './text/TextDocument';
import { writeWhole } from './writeWhole';

/** Milliseconds from a change to its storing, with all that was typed meanwhile. */
const STORING_DELAY = 500;
/** What storing takes of the server's time: meanwhile nobody is answered. Pages keep what isn't stored yet. */
const STORING_SHARE = 0.1;
const LONGEST_DELAY = 5000;
/** Milliseconds before a text that couldn't be stored is tried again. */
const RETRY_DELAY = 5000;

const COMMENTED = 'commented-sheet.csv';

/** Documents that are made instead of kept. */
const madeFiles = new Map([
	['long.txt', writeLongText],
	['long-sheet.csv', writeLongSheet],
	[COMMENTED, writeLongSheet],
	['long-deck.slides', writeLongDeck],
]);

/** What the pages of hosts call them. */
const samplesOfTypes = new Map([
	[sampleNames.fodt, 'welcome.txt'],
	[sampleNames.ods, 'numbers.csv'],
	[sampleNames.fodp, 'deck.slides'],
	[sampleNames.odg, 'sketch.drawing'],
]);

type Opener = (name: string, file: string, nextNumber: () => number, ids?: object) => OpenDocument;

/** What opens a file, by the end of its name. */
const openers: Record<string, Opener> = {
	txt: (name, file, nextNumber) => {
		const { setup, text } = readPageSetup(file);
		return new TextDocument(name, readStored(text), nextNumber, setup);
	},
	csv: (name, file, nextNumber, ids) => new SheetDocument(name, file, nextNumber, ids as KeptSheetIds),
	slides: (name, file, nextNumber, ids) =>
		new SlidesDocument('presentation', name, file, nextNumber, ids as KeptIds),
	drawing: (name, file, nextNumber, ids) =>
		new SlidesDocument('drawing', name, file, nextNumber, ids as KeptIds),
};

/** Why a document can't be opened, in the words of the protocol. */
export class LoadError extends Error {
	constructor(readonly kind: 'accessdenied' | 'notfound') {
		super(kind);
	}
}

function openerOf(name: string): Opener {
	const [, kind = ''] = /\.(\w+)$/.exec(name) ?? [];
	if (!Object.hasOwn(openers, kind)) throw new LoadError('accessdenied');
	return openers[kind];
}

/** A document that nobody else has open, and that is kept nowhere. */
export function readAlone(name: string, file: string): OpenDocument {
	let latestNumber = 0;
	return openerOf(name)(name, file, () => ++latestNumber);
}

/** Addresses may leave out the server. The path of an upload is its name as it stands, whatever is in it. */
export function readAddress(address: string): URL {
	const server = 'http://localhost/';
	const path = address.replace(/^file:\/\//, '');
	const escaped = path.startsWith(UPLOADS) ? UPLOADS + encodeURIComponent(path.slice(UPLOADS.length)) : path;
	return new URL(URL.canParse(escaped, server) ? escaped : '', server);
}

/** "/samples/welcome.txt", also for an address behind that of the storage. */
function pathIn(address: string): string {
	const { pathname } = readAddress(address);
	const path = pathname.startsWith(FILES_PATH) ? `/${pathname.slice(FILES_PATH.length)}` : pathname;
	try {
		return decodeURIComponent(path);
	} catch {
		return '';
	}
}

/** A document's address may name its user: "samples/welcome.txt?username=Ada". */
export function userNameIn(address: string): string | undefined {
	return readAddress(address).searchParams.get('username')?.slice(0, 50) || undefined;
}

/** "samples/welcome.txt?question=name" has the person asked for a name first. */
export function asksForName(address: string): boolean {
	return readAddress(address).searchParams.get('question') === 'name';
}

export interface Rights {
	mayWrite: boolean;
	mayComment: boolean;
}

/** "samples/deck.slides?permission=readonly" is for somebody who may only read; with "comment", also comment. */
export function rightsIn(address: string): Rights {
	const permission = readAddress(address).searchParams.get('permission');
	const isCopy = versionIn(address) !== null;
	const mayWrite = !isCopy && permission !== 'readonly' && permission !== 'comment';
	return { mayWrite, mayComment: mayWrite || (!isCopy && permission === 'comment') };
}

/** "samples/welcome.txt?version=2" is what it was like then. */
function versionIn(address: string): string | null {
	return readAddress(address).searchParams.get('version');
}

/** "samples/welcome.txt?admin=true" is for who looks after the server. */
export function isForAdministrator(address: string): boolean {
	return readAddress(address).searchParams.get('admin') === 'true';
}

export class Library {
	/** A page that comes back learns by it whether its view has lived on, or was stored. */
	readonly run = randomUUID();
	private readonly open = new Map<string, OpenDocument>();
	private readonly unstored = new Map<OpenDocument, NodeJS.Timeout>();
	private readonly keptViews = new WeakMap<OpenDocument, KeptViews>();
	/** Milliseconds that it took last. */
	private readonly storingTimes = new WeakMap<OpenDocument, number>();
	/** Starts at the clock, so that it goes on from where it was after a restart. */
	private latestNumber = Date.now();
	private readonly uploads: Uploads;

	constructor(
		private readonly samples: string,
		private readonly storage: string,
	) {
		this.uploads = new Uploads(storage);
	}

	/** The document at an address, which may be a whole URL. Nothing but samples and uploads is ever opened. */
	documentAt(address: string): OpenDocument {
		const name = this.fileAt(pathIn(address));
		const opener = openerOf(name);
		const document = this.open.get(name) ?? this.read(name, opener);
		this.open.set(name, document);
		const version = versionIn(address);
		return version ? this.copyOf(document, version, opener) : document;
	}

	/** Empty where nothing can lie. */
	private fileAt(path: string): string {
		const name = path.slice(path.lastIndexOf('/') + 1);
		const ofType = samplesOfTypes.get(name);
		if (path === UPLOADS + name) return this.uploads.fileOf(name) ?? ofType ?? '';
		return path === `/samples/${name}` && /^[\w.-]+$/.test(name) ? (ofType ?? name) : '';
	}

	/** Any file is kept, also one that only other servers can open. */
	upload(name: string, content: Uint8Array): void {
		this.uploads.add(name, content);
	}

	list(): DocumentList {
		const entriesFor = (folder: string, files: (readonly [name: string, file: string])[]) =>
			files.flatMap(([name, file]): DocumentEntry[] => {
				const found = this.newestOf(file);
				if (!found) return [];
				const lastModifiedTime = found.mtime.toISOString();
				return [{ name, path: folder + name, size: found.size, lastModifiedTime }];
			});
		const samples = readdirSync(this.samples).map((file) => [file, file] as const);
		return {
			samples: entriesFor('/samples/', [...samples, ...samplesOfTypes]),
			uploaded: entriesFor(UPLOADS, this.uploads.all),
		};
	}

	/** The changed file, unless the sample has been changed since. */
	private newestOf(name: string): Stats | undefined {
		const [stored, sample] = [this.storage, this.samples].map((folder) =>
			statSync(join(folder, name), { throwIfNoEntry: false }),
		);
		return stored && stored.mtimeMs > (sample?.mtimeMs ?? 0) ? stored : sample;
	}

	/** Keeps a new document, and gives its address. A title that is taken gets a number. */
	add(title: string, file: string): string {
		readAlone(title, file);
		const [, start, ending] = /^(.*)(\.\w+)$/s.exec(title)!;
		const plain = start.replace(/[^\w-]+/g, '-') || 'document';
		const nameOf = (number: number) => `${plain}${number > 1 ? `-${number}` : ''}${ending}`;
		let number = 1;
		while (this.has(nameOf(number))) number++;
		writeWhole(join(this.storage, nameOf(number)), file);
		const numbered = number > 1 ? `${start} ${number}${ending}` : title;
		writeWhole(join(this.storage, `${nameOf(number)}.title`), numbered);
		return `samples/${nameOf(number)}`;
	}

	private has(name: string): boolean {
		return (
			madeFiles.has(name) || [this.samples, this.storage].some((folder) => existsSync(join(folder, name)))
		);
	}

	/** For looking at; nothing of it is stored. */
	private copyOf(document: OpenDocument, id: string, open: Opener): OpenDocument {
		const key = `${document.name}?version=${id}`;
		const version = document.versions?.find(id);
		if (!version) throw new LoadError('notfound');
		const copy = this.open.get(key) ?? open(document.name, version.content, () => ++this.latestNumber);
		if (document instanceof SheetDocument) copy.noteLanguage(document.resultLanguage ?? '');
		copy.title = `${document.title} (version ${id})`;
		this.open.set(key, copy);
		return copy;
	}

	/** Of earlier versions of all documents, in bytes. */
	get sizeOfVersions(): number {
		return sizeOfVersions(this.storage);
	}

	/** Deletes the oldest versions until no more than so many bytes are left. */
	leaveVersions(most: number): void {
		leaveVersions(this.storage, most);
		if (most) return;
		for (const { versions } of this.documents) versions!.forgetOpened();
		for (const key of this.open.keys()) if (key.includes('?version=')) this.open.delete(key);
	}

	/** Without the copies that are only looked at. */
	get documents(): OpenDocument[] {
		return [...this.open.values()].filter(({ versions }) => versions);
	}

	find(name: string): OpenDocument | undefined {
		return this.open.get(name);
	}

	isUnstored(document: OpenDocument): boolean {
		return this.unstored.has(document);
	}

	/** Whoever opens it again gets it from the storage. What can't be written there yet stays open. */
	close(document: OpenDocument): void {
		if (this.isUnstored(document) && !this.store(document)) return;
		document.onEdited = () => {};
		document.onUsed = () => {};
		this.keptViews.get(document)?.forget();
		this.open.delete(document.name);
	}

	/** Stores all changes now, and who is where. */
	storeAll(): void {
		for (const document of this.documents) {
			if (this.isUnstored(document)) this.store(document);
			else this.keptViews.get(document)?.store();
		}
	}

	private read(name: string, open: Opener): OpenDocument {
		const text = this.readStoredText(name) ?? this.readSample(name);
		const viewsFile = join(this.storage, `${name}.views`);
		const kept = KeptViews.read(viewsFile, text);
		const document = open(name, text, () => ++this.latestNumber, kept?.ids);
		document.size = text.length;
		if (name === COMMENTED) commentOnRows(document as SheetDocument);
		document.savedAt = statSync(join(this.storage, name), { throwIfNoEntry: false })?.mtime;
		document.onEdited = () => {
			if (this.unstored.has(document)) return;
			const pause = (this.storingTimes.get(document) ?? 0) / STORING_SHARE;
			this.storeLater(document, Math.min(LONGEST_DELAY, Math.max(STORING_DELAY, pause)));
		};
		const views = new KeptViews(viewsFile, document, text, kept?.views);
		this.keptViews.set(document, views);
		document.onUsed = () => views.storeLater(() => this.isUnstored(document));
		document.onSave = () => this.store(document);
		document.versions = new Versions(join(this.storage, `${name}.versions`), {
			dateTime: (document.savedAt ?? new Date()).toISOString(),
			author: '',
			content: text,
		});
		document.title = this.titleOf(name) ?? name;
		document.onRenamed = () => writeWhole(join(this.storage, `${name}.title`), document.title);
		if (document instanceof SlidesDocument && document.type === 'presentation') this.introduce(document);
		if (document instanceof SheetDocument) this.keepLanguage(document);
		return document;
	}

	/** Files of sheets say nothing of the language in which their numbers are read. */
	private keepLanguage(document: SheetDocument): void {
		const kept = join(this.storage, `${document.name}.language`);
		if (existsSync(kept)) document.resultLanguage = readFileSync(kept, 'utf8');
		document.onLanguageChosen = () => writeWhole(kept, document.resultLanguage ?? '');
	}

	/** Presentations can take slides from each other. */
	private introduce(document: SlidesDocument): void {
		const { sources, name } = document;
		const kept = join(this.storage, `${name}.sources`);
		const names = existsSync(kept) ? readFileSync(kept, 'utf8').match(/.+/g) : undefined;
		for (const each of names ?? []) sources.kept.add(each);
		sources.onKept = () => writeWhole(kept, [...sources.kept].join('\n'));
		sources.neighbours = {
			list: () => this.presentations(),
			open: (name) => this.documentAt(`samples/${name}`) as SlidesDocument,
		};
	}

	private presentations(): ReturnType<Neighbours['list']> {
		const stored = existsSync(this.storage) ? readdirSync(this.storage) : [];
		const names = new Set([...readdirSync(this.samples), ...madeFiles.keys(), ...stored]);
		const presentations = [...names].filter((name) => /^[\w.-]+\.slides$/.test(name)).sort();
		return new Map(
			presentations.map((name) => {
				const [stored, sample] = [this.storage, this.samples].map(
					(folder) => statSync(join(folder, name), { throwIfNoEntry: false })?.mtime,
				);
				// What is open is stored again and again. It counts when somebody saves it.
				const document = this.open.get(name);
				const savedAt = document ? (document.savedAt ?? sample) : (stored ?? sample);
				return [name, { title: this.titleOf(name) ?? name, savedAt }];
			}),
		);
	}

	private tellNeighbours(document: SlidesDocument): void {
		for (const other of this.open.values()) {
			if (other !== document && other instanceof SlidesDocument) other.noteNeighbour();
		}
	}

	private titleOf(name: string): string | undefined {
		const title = join(this.storage, `${name}.title`);
		return existsSync(title) ? readFileSync(title, 'utf8') : undefined;
	}

	private readSample(name: string): string {
		const make = madeFiles.get(name);
		if (make) return make();
		if (!readdirSync(this.samples).includes(name)) throw new LoadError('notfound');
		return readFileSync(join(this.samples, name), 'utf8');
	}

	/** The changed text, unless the sample has been changed since. */
	private readStoredText(name: string): string | undefined {
		const stored = join(this.storage, name);
		const changed = statSync(stored, { throwIfNoEntry: false })?.mtimeMs ?? 0;
		const sampleChanged = statSync(join(this.samples, name), { throwIfNoEntry: false })?.mtimeMs ?? 0;
		return changed > sampleChanged ? readFileSync(stored, 'utf8') : undefined;
	}

	private storeLater(document: OpenDocument, delay: number): void {
		this.unstored.set(
			document,
			setTimeout(() => this.store(document), delay),
		);
	}

	/** The text stays due until it is written. Gives whether it is. */
	private store(document: OpenDocument): boolean {
		clearTimeout(this.unstored.get(document));
		const start = performance.now();
		try {
			const text = document.write();
			writeWhole(join(this.storage, document.name), text);
			document.size = text.length;
			this.unstored.delete(document);
			document.noteStoring(true);
			this.keptViews.get(document)?.store(text);
			this.storingTimes.set(document, performance.now() - start);
			// Once it is known when it was saved, if that is what happens here.
			if (document instanceof SlidesDocument) setImmediate(() => this.tellNeighbours(document));
			return true;
		} catch (error) {
			log(`Couldn't store ${document.name}: ${(error as Error).message}`);
			document.noteStoring(false);
			this.storeLater(document, RETRY_DELAY);
			return false;
		}
	}
}
