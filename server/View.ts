/** One person's view of a document: where the caret stands, what is selected, what can be undone. */

import type { TextDocument } from './TextDocument';
import { History } from './text/History';
import { comparePositions, type Paragraph, type Position, type Range } from './text/TextModel';
import { TileQueue } from './tiles/TileQueue';

/** The view's end of the connection. */
export interface Client {
	send(line: string): void;
	sendBinary(line: string, payload?: Uint8Array): void;
}

/** While a view waits for its page to come back. */
const nobody: Client = { send() {}, sendBinary() {} };

/** Milliseconds for which it waits. */
const KEPT_TIME = 60_000;

interface Told {
	/** The state of text and view that the rest describes. */
	state?: string;
	caret?: string;
	selection?: string;
	marks?: number;
	modified?: boolean;
	pointer?: string;
}

export class View {
	/** The moving end of the selection, and its fixed one. Both stay with the text when others edit it. */
	readonly caret: Position = { paragraph: 0, offset: 0 };
	readonly anchor: Position = { paragraph: 0, offset: 0 };
	readonly history: History;
	readonly tiles: TileQueue;
	/** The newest input of the view that the document reflects. */
	inputSequence = 0;
	/** The marks for the next typed text, when they were chosen without a selection. */
	chosenMarks?: number;
	/** Where Up and Down try to stay, in twips from the left. */
	column?: number;
	/** What a drag of the mouse selects by, and where it began. */
	drag?: { unit: (at: Position) => Range; start: Range };
	/** What Cut and Copy took, for the command Paste. */
	copied: Paragraph[] = [];
	/** What the client was last told, so that it hears only of differences. */
	told: Told = { selection: 'EMPTY' };
	private expiry?: NodeJS.Timeout;

	constructor(
		readonly document: TextDocument,
		readonly id: number,
		readonly userName: string,
		public client: Client,
		/** Which page the view belongs to: after a cut it is taken up with this. */
		readonly pageId?: string,
	) {
		this.history = new History(document.text);
		this.tiles = new TileQueue(document.tiles, this, document.nextNumber);
	}

	get isParked(): boolean {
		return this.client === nobody;
	}

	/** The connection was cut, and the page is likely to come back. */
	park(expire: () => void): void {
		this.client = nobody;
		this.tiles.clear();
		this.expiry = setTimeout(expire, KEPT_TIME).unref();
	}

	/** The page is back, and has to be told everything again. */
	takeUp(client: Client): void {
		clearTimeout(this.expiry);
		this.client = client;
		this.tiles.clear();
		this.told = {};
	}

	get selection(): Range {
		const inOrder = comparePositions(this.anchor, this.caret) <= 0;
		return inOrder ? { from: this.anchor, to: this.caret } : { from: this.caret, to: this.anchor };
	}

	get hasSelection(): boolean {
		return comparePositions(this.anchor, this.caret) !== 0;
	}

	/** Moves the caret. What is typed next is an edit of its own. */
	moveTo(position: Position, extendSelection = false): void {
		this.setCaret(position, extendSelection);
		this.history.close();
	}

	/** Moves the caret along with an edit. */
	setCaret(position: Position, extendSelection = false): void {
		// Others may have removed text since the place was found, as while the mouse drags.
		const place = this.document.text.nearest(position);
		Object.assign(this.caret, place);
		if (!extendSelection) Object.assign(this.anchor, place);
		this.column = undefined;
		this.chosenMarks = undefined;
	}

	/** Selects text, with the caret at the second place. */
	select({ from, to }: Range): void {
		this.moveTo(from);
		this.moveTo(to, true);
	}
}
