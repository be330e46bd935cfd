/** What all open documents have in common: people's views of them, their tiles, and the files around them. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import {
	type DocumentStatus,
	type DocumentType,
	lastModifiedTime,
	storageWarnings,
	warning,
	wopiProps,
} from '../src/protocol/session';
import type { Download, Formats } from './files/formats';
import type { Media } from './files/Media';
import { Shelf } from './files/Shelf';
import type { Versions } from './files/Versions';
import { languageStatus, languages } from './languages';
import type { Area } from './layout/changedArea';
import type { DrawnPage } from './objects/pages';
import { Previews } from './tiles/Previews';
import { TileStore } from './tiles/TileStore';
import type { Edit } from './undo/edits';
import type { History } from './undo/History';
import type { Client, KeptView, Person, View } from './View';

/** How many of those who have left can still be taken back what they did. */
const KEPT_HISTORIES = 20;

/** Milliseconds for which the tiles of a document are kept when everybody has left. */
const IDLE_TIME = 10_000;

const nobody: Client = { send() {}, sendBinary() {} };

/** What to paint: a rectangle of one part in pixels, at a scale. */
export interface PaintArea {
	part: string;
	mode: number;
	x: number;
	y: number;
	width: number;
	height: number;
	pixelsPerTwip: number;
	/** Twips on a pixel, exact: sheets count whole pixels by it. */
	twipsPerPixel: number;
	/** Also what stands between the letters of a text. */
	showsCodes?: boolean;
	/** Light on dark. */
	onDark?: boolean;
}

/** Where a part looks different: in the tiles of one mode, or of all. */
export interface PartArea extends Area {
	part: string;
	mode?: number;
}

export abstract class OpenDocument<Viewed extends View = View> {
	abstract readonly type: DocumentType;
	readonly views = new Map<number, Viewed>();
	readonly tiles = new TileStore(this);
	readonly previews = new Previews(this);
	/** What has changed since the views were last told. */
	readonly changedAreas: PartArea[] = [];
	/** The outline that the views know of. */
	toldOutline = '';
	/** Uploaded, and not in the document yet: characters of pictures, and the addresses of other files. */
	readonly staged = new Shelf<string>();
	/** Where videos and sounds can be put on its pages. */
	readonly media?: Media;
	/** Made of the document, and ready to be fetched. */
	readonly downloads = new Shelf<Download>();
	/** The view that edited last, as the others have heard. */
	editor?: number;
	/** How each user looked at it last. */
	readonly viewModes = new Map<string, string>();
	/** What people call it. Its address has the name that it began with. */
	title: string;
	onRenamed: () => void = () => {};
	/** There was an edit since. */
	isEdited = false;
	language = languages[0];
	/** Somebody has changed the document since it was last saved on purpose. */
	isModified = false;
	/** Called after each change of the content. */
	onEdited: () => void = () => {};
	/** Called after each message that counts, also when it changes nothing but a view. */
	onUsed: () => void = () => {};
	/** Stores the document now, and says whether that worked. */
	onSave: () => boolean = () => true;
	/** What people write can't be stored now. */
	private isStorageFailing = false;
	/** Unknown as long as nobody has ever changed it. */
	savedAt?: Date;
	/** What it was like before; copies of that have none. */
	versions?: Versions;
	/** Who has signed the document as it was then, by name. */
	signature?: { by: string; isCurrent: boolean };
	/** What each person has done, also of those who have left. */
	readonly histories: { userName: string; history: History<unknown> }[] = [];
	/** Versions of its pages and sheets count from then on. */
	readonly openedAt = Date.now();
	/** When somebody did something in it last. */
	usedAt = Date.now();
	/** As it was stored last, in characters. */
	size = 0;
	private latestViewId = 0;

	constructor(
		readonly name: string,
		/** Numbers invalidations and tile answers, over all documents. */
		readonly nextNumber: () => number,
	) {
		this.title = name;
	}

	/** What the status tells of the document: its size and its parts. */
	abstract statusFor(
		view: Viewed,
	): Pick<DocumentStatus, 'width' | 'height' | 'partscount' | 'selectedpart' | 'vector'>;

	/** Differs when the status does. */
	abstract readonly outline: string;

	abstract hasPart(part: string): boolean;

	/** A page as clients can draw it themselves. Sheets go out in blocks. */
	drawnPage(_part: string, _mode: number, _view: View): DrawnPage | undefined {
		return undefined;
	}

	/** The parts whose pages have changed since this was last asked; nothing where any may have. */
	takeChangedParts(): ReadonlySet<string> | undefined {
		return undefined;
	}

	/** Somebody has opened it whose page speaks this language, such as "de"; empty for English. */
	noteLanguage(_language: string): void {}

	/** Called before views are told of what has changed: some may have begun or ended to write in a text. */
	noteWriters(_author: View): void {}

	/** The states of commands that are the same for everybody. */
	get states(): Record<string, boolean | string | object> {
		return { '.vyx:ModifiedStatus': this.isModified, [languageStatus]: this.language };
	}

	/** The canvas is empty; where nothing is painted, the ground shows through. */
	abstract paint(context: SKRSContext2D, area: PaintArea): void;

	/** The form in which it is stored. */
	abstract write(): string;

	/** Names that pages have for what is in it, and the file hasn't. */
	get ids(): object | undefined {
		return undefined;
	}

	/** By which people know their steps again: what each edit has written, or else removed. */
	abstract readonly wordsOfEdits: ReadonlyMap<Edit, string>;

	/** Where an area lies on tiles of a scale. Only sheets have other places there. */
	areaOnTiles(area: PartArea, _twipsPerPixel: number): PartArea {
		return area;
	}

	/** As which files it can be had. */
	abstract readonly formats: Formats;

	protected abstract makeView(...person: Person): Viewed;

	join(client: Client, userName: string | undefined, pageId?: string): Viewed {
		const view = this.makeView(++this.latestViewId, userName ?? this.freeUserName(), client, pageId);
		if (!this.views.size) this.toldOutline = this.outline;
		this.views.set(view.id, view);
		this.histories.push({ userName: view.userName, history: view.history });
		return view;
	}

	/** A view that the last server has stored: its page is likely to come for it. */
	bringBack(kept: KeptView): Viewed {
		this.latestViewId = kept.id - 1;
		const view = this.join(nobody, kept.userName, kept.pageId);
		try {
			view.takeBack(kept);
		} catch (failure) {
			this.leave(view);
			throw failure;
		}
		return view;
	}

	/** The view that a page had before its connection was cut. The server may not have noticed the cut yet. */
	viewOfPage(pageId: string | undefined): Viewed | undefined {
		return pageId ? [...this.views.values()].find((view) => view.pageId === pageId) : undefined;
	}

	leave(view: Viewed): void {
		view.leave();
		const at = this.histories.findIndex(({ history }) => history === view.history);
		if (!view.history.steps.length) this.histories.splice(at, 1);
		this.views.delete(view.id);
		this.endOldHistories();
		// Up to 20 MB, and whoever comes next needs a few of them.
		const forgetTiles = () => {
			if (this.views.size) return;
			this.tiles.clear();
			this.previews.clear();
		};
		setTimeout(forgetTiles, IDLE_TIME).unref();
	}

	/** Of those who have left. */
	private endOldHistories(): void {
		const present = new Set(Array.from(this.views.values(), ({ history }) => history));
		const left = this.histories.filter(({ history }) => !present.has(history));
		for (const oldest of left.slice(0, -KEPT_HISTORIES)) {
			this.histories.splice(this.histories.indexOf(oldest), 1);
			oldest.history.end();
		}
	}

	save(): boolean {
		const isStored = this.onSave();
		if (!isStored) return false;
		const editor = this.views.get(this.editor ?? 0);
		this.versions?.keep(this.write(), editor?.userName ?? '', editor?.versionSettings);
		this.isModified = false;
		this.savedAt = new Date();
		for (const { client } of this.views.values()) this.tellOfSaving(client);
		return true;
	}

	/** People hear at once when it fails, and when it works again. */
	noteStoring(works: boolean): void {
		if (this.isStorageFailing === !works) return;
		this.isStorageFailing = !works;
		const line = warning.write(works ? storageWarnings.works : storageWarnings.fails);
		for (const { client } of this.views.values()) client.send(line);
	}

	rename(title: string): void {
		this.title = title;
		this.onRenamed();
		for (const { client } of this.views.values()) client.send(wopiProps.write({ BaseFileName: title }));
	}

	tellOfSaving(client: Client): void {
		const time = this.savedAt?.toISOString().replace('.', ',');
		if (time) client.send(lastModifiedTime.write(time));
		if (this.isStorageFailing) client.send(warning.write(storageWarnings.fails));
	}

	protected noteChange(area: PartArea): void {
		this.tiles.invalidate(area);
		this.previews.invalidate(area);
		this.changedAreas.push(area);
	}

	protected noteEdit(): void {
		this.isModified = true;
		this.isEdited = true;
		if (this.signature) this.signature.isCurrent = false;
		this.onEdited();
	}

	/** "UserA" and on, the first that nobody here has. */
	private freeUserName(): string {
		const taken = new Set([...this.views.values()].map(({ userName }) => userName));
		for (let i = 0; ; i++) {
			const name = `User${i < 26 ? String.fromCharCode(65 + i) : i + 1}`;
			if (!taken.has(name)) return name;
		}
	}
}
