/** One person's view of a document. Each type of document has its own, which knows where the person works. */

import type { CaretPlace } from '../src/protocol/cursors';
import { usualVersions, type VersionSettings } from '../src/protocol/versionSettings';
import type { Provider } from './assistant/provider';
import type { DialogWindow } from './dialogs/DialogWindow';
import { PaintedWindows } from './dialogs/painted/PaintedWindows';
import { WindowNews } from './dialogs/WindowNews';
import type { OpenDocument } from './OpenDocument';
import type { HeldPage } from './objects/pages';
import type { Extensions } from './scripts/Extensions';
import { Proxies } from './scripts/Proxies';
import type { Checks } from './settings/checks';
import { noWords } from './settings/words';
import type { TextView } from './text/TextView';
import { TileQueue } from './tiles/TileQueue';
import type { History } from './undo/History';
import type { HeldSheet } from './vectors/sheets';

/** The view's end of the connection. */
export interface Client {
	send(line: string): void;
	sendBinary(line: string, payload?: Uint8Array): void;
	/** Ends the connection. */
	close?(): void;
}

/** Milliseconds for which it waits. */
const KEPT_TIME = 60_000;

/** What the client was last told, so that it hears only of differences. */
interface Told {
	/** The state of document and view that the rest describes. */
	state?: string;
	caret?: string;
	/** The caret as a place in the text. */
	caretInText?: string;
	part?: string;
	selection?: string;
	/** Those that are selected on a slide, and their names for screen readers. */
	objects?: string;
	objectNames?: ReadonlyMap<number, string>;
	/** States of the commands that format text. */
	format?: Record<string, string>;
	/** Of commands, by their names. */
	states?: Record<string, boolean | string>;
	/** What is read out: the paragraph with the caret, and where the caret is in it. */
	paragraph?: { index: number; texts: string; place: string };
	/** What is read out in a sheet: the selected cells, or the text of the one that is written in. */
	readOut?: string;
	pointer?: string;
	caretInCell?: string;
	/** Where the columns and rows of the sheet lie. */
	geometry?: string;
	/** How many of them stay in place. */
	frozen?: string;
	/** The cell that can be chosen for from a list. */
	choosing?: { column: number; row: number };
	/** An object on a slide is open in its place. */
	isInPlace?: boolean;
	/** Those that are selected in a table on a slide. */
	cells?: string;
	/** The table at the cell cursor. */
	table?: string;
	isWriting?: boolean;
	/** Around what it has selected on a slide, and around the text that it writes there. */
	frame?: string;
	lock?: string;
	/** As JSON, by their ids; none before the client has asked for them. */
	comments?: Map<string, string>;
	/** Recorded changes as JSON, by their ids; none before the client has asked for them. */
	changes?: Map<string, string>;
	/** All of them, as they were last told. */
	commentReports?: readonly object[];
	/** Those that the client draws itself, by mode and part. */
	pages?: Map<string, HeldPage>;
	/** What only this view sees on them, as it was then. */
	ownLook?: object;
	/** The sheets that the client draws itself, by their hashes, and how many looks of text it knows. */
	sheets?: Map<string, HeldSheet>;
	textStyles?: number;
	/** Whole messages, by their first word. */
	lines?: Map<string, string>;
}

/** The state of a command that is no switch: it can be used as long as there is something to use it on. */
export const usable = (isUsable: boolean): string => (isUsable ? 'enabled' : 'disabled');

/** Of commands, by their names. */
export type States = Record<string, boolean | string | object>;

/**
 * The latter ones count. There are hundreds after each letter, for each view: spread into a literal, they take fifty times
 * as long.
 */
export const joinStates = (...states: readonly States[]): States => Object.assign({}, ...states);

/** Whose view it is: what follows the document in the constructor of each. */
export type Person = [id: number, userName: string, client: Client, pageId?: string];

/** What is stored of a view for the next server. */
export interface KeptView {
	id: number;
	userName: string;
	pageId: string;
	inputSequence: number;
	received: number;
	windows: number;
	/** Of the type that the document's views have. */
	place: object;
}

export abstract class View {
	readonly tiles: TileQueue;
	abstract readonly history: History<unknown>;
	/** The newest input of the view that the document reflects. */
	inputSequence = 0;
	/** How many of the page's messages have come, as delivery.ts counts them. */
	received = 0;
	/** Of the tiles that the view shows. */
	mode = 0;
	/** The scale of its tiles. */
	twipsPerPixel = 15;
	/** The page around the document is dark. */
	onDarkPage = false;
	/** The person sees the document light on dark. */
	onDark = false;
	/** Those that are right for this person, or wrong. */
	words = noWords;
	/** What they have chosen of the checks of sentences. */
	checks: Checks = {};
	/** Which earlier versions are kept when they save. */
	versionSettings: VersionSettings = usualVersions;
	/** Their own assistant. */
	provider?: Provider;
	/** In which the page speaks, such as "de"; empty for English. */
	language = '';
	/** The person only looks at the document now. */
	isReadOnly = false;
	/** Blanks, tabs and the ends of paragraphs have signs. */
	showsCodes = false;
	/** Whether a screen reader is told where the person is and what is there. */
	isReadOut = false;
	/** Whoever opens a document takes it for unchanged, with nothing selected. */
	told: Told = { selection: 'EMPTY', objects: 'EMPTY', states: { '.vyx:ModifiedStatus': false } };
	/** The windows that are open on the page, by their ids. */
	readonly dialogs = new Map<
		string,
		Pick<DialogWindow, 'take' | 'onDocumentChange'> & Partial<Pick<DialogWindow, 'close' | 'onThemeChange'>>
	>();
	readonly windows = new PaintedWindows(this);
	/** Switches of menus and bars that change nothing in a plain document: they only stay as they are put. */
	readonly switches = new Map([['.vyx:ShowResolvedAnnotations', true]]);
	/** The text in one of them in which the person writes. The commands for texts are for it. */
	windowText?: TextView;
	readonly windowNews = new WindowNews();
	/** Those that its page may call. */
	extensions!: Extensions;
	readonly proxies = new Proxies(this);
	/** While the view waits for its page to come back. */
	private readonly nobody: Client = { send: (line) => this.windowNews.note(line), sendBinary() {} };
	private expiry?: NodeJS.Timeout;

	constructor(
		readonly document: OpenDocument,
		readonly id: number,
		readonly userName: string,
		public client: Client,
		/** Which page the view belongs to: after a cut it is taken up with this. */
		readonly pageId?: string,
	) {
		this.tiles = new TileQueue(document.tiles, this, document.nextNumber);
	}

	/** The states of commands that are this view's own. */
	get states(): Record<string, boolean | string | object> {
		const { history } = this.windowText ?? this;
		return {
			'.vyx:Undo': usable(history.nextToUndo !== undefined),
			'.vyx:Redo': usable(history.nextToRedo !== undefined),
		};
	}

	/** Another one whenever something on pages has changed that only this view sees. */
	get ownLook(): object | undefined {
		return undefined;
	}

	/** For clients that know the letters themselves. */
	get caretPlace(): CaretPlace | undefined {
		return undefined;
	}

	get isParked(): boolean {
		return this.client === this.nobody;
	}

	/** Where the person is and what is selected, as far as the stored document has it; none if it can't be told. */
	protected get storedPlace(): object | undefined {
		return undefined;
	}

	protected returnTo(_place: object): void {}

	toKept(): KeptView | undefined {
		const { id, userName, pageId, inputSequence, received, storedPlace: place } = this;
		if (!pageId || !place) return undefined;
		return { id, userName, pageId, inputSequence, received, windows: this.windowNews.count, place };
	}

	takeBack({ inputSequence, received, windows, place }: KeptView): void {
		Object.assign(this, { inputSequence, received });
		this.windowNews.count = windows;
		this.returnTo(place);
	}

	/** The view is gone. */
	leave(): void {
		// Some have places in texts, which each change there takes along.
		for (const dialog of this.dialogs.values()) dialog.close?.();
		this.proxies.endRuns();
		this.tiles.clear();
	}

	/** The connection was cut, and the page is likely to come back. */
	park(expire: () => void): void {
		this.client = this.nobody;
		this.tiles.clear();
		this.expiry = setTimeout(expire, KEPT_TIME).unref();
	}

	/** The page is back, and has to be told everything again. */
	takeUp(client: Client): void {
		clearTimeout(this.expiry);
		this.client = client;
		this.tiles.clear();
		this.windows.forgetPictures();
		this.told = {};
	}

	/**
	 * Tells this view, and the others about it, what is new. `author` is the view whose message was handled; when
	 * that was numbered input, its own place is reported even where it hasn't changed, as an answer that names
	 * the number.
	 */
	abstract tell(author: View, wasInput: boolean): void;

	/** What a view that has just come hears of this one. `mode` is that of its tiles. */
	abstract introduce(mode: number): string[];

	/** Sends a message unless it is the same as the last with its first word. */
	sendNews(line: string): boolean {
		this.told.lines ??= new Map();
		const word = /^\S*/.exec(line)![0];
		if (this.told.lines.get(word) === line) return false;
		this.told.lines.set(word, line);
		this.client.send(line);
		return true;
	}

	sendToOthers(line: string | ((mode: number) => string)): void {
		for (const other of this.document.views.values()) {
			if (other !== this) other.client.send(typeof line === 'string' ? line : line(other.mode));
		}
	}
}
