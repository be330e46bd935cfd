/**
 * One person's view of a document in which text is written: where the caret stands, what is selected, what can be
 * undone. A text document is one such text; on slides each has its own.
 */

import type { CaretPlace } from '../../src/protocol/cursors';
import type { Context } from '../../src/protocol/notices';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { OpenDocument } from '../OpenDocument';
import type { History } from '../undo/History';
import { type Person, View } from '../View';
import type { Paintbrush } from './looks/paintbrush';
import type { PictureSelection } from './pictures/PictureSelection';
import { contextInText, introduceTextView, PLAIN_TEXT, tellOfText } from './reports';
import { comparePositions, type Paragraph, type Position, type Range, type TextModel } from './TextModel';

/** Where the letters of a text stand in their part of the document. */
export interface TextLayout {
	/** Letters that are marked as deleted take no place. */
	readonly hidesChanges?: boolean;
	caretAt(position: Position): RawRectangle;
	positionAt(x: number, y: number): Position;
	positionInNextLine(position: Position, x: number, step: -1 | 1): Position;
	endsOfLineAt(position: Position): { start: Position; end: Position };
	selectionBetween(from: Position, to: Position): RawRectangle[];
}

/** A text that is one part of a document, or stands on it. */
export interface WrittenPart {
	readonly id: string;
	/** The object whose text it is, by which clients name it. */
	readonly objectId?: number;
	readonly text: TextModel;
	readonly layout: TextLayout;
}

/** Where a document has changed; without a position it is the whole part. */
export interface PartPosition {
	part: WrittenPart;
	position?: Position;
}

export interface StoredPlace {
	caret: Position;
	anchor: Position;
	marks?: number;
}

export class TextView extends View {
	/** The moving end of the selection, and its fixed one. Both stay with the text when others edit it. */
	readonly caret: Position = { paragraph: 0, offset: 0 };
	readonly anchor: Position = { paragraph: 0, offset: 0 };
	/** The marks for the next typed text, when they were chosen without a selection. */
	chosenMarks?: number;
	brush?: Paintbrush;
	/** In a text on pages a picture can be selected as objects are. */
	readonly pictures?: PictureSelection;
	/** What this person changes is recorded, whether or not the others' changes are. */
	recordsAlone = false;
	/** Where Up and Down try to stay, in twips from the left. */
	column?: number;
	/** What a drag of the mouse selects by, and where it began. */
	drag?: { unit: (at: Position) => Range; start: Range };
	/** Where a file goes that is on its way: its person may well write on meanwhile. */
	private fileTarget?: Position;
	/** What Cut and Copy took, for the command Paste. */
	copied: Paragraph[] = [];
	/** Whether the caret shows. */
	isWriting = true;
	/** All places that a search has found, while the first of them is selected. */
	found: Range[] = [];
	/** A search has put the caret where it is: nobody has meant to write there yet. */
	isFromSearch = false;

	constructor(
		document: OpenDocument,
		protected written: WrittenPart,
		readonly history: History<PartPosition>,
		...person: Person
	) {
		super(document, ...person);
		this.text.followers.add(this.caret).add(this.anchor);
	}

	get part(): string {
		return this.written.id;
	}

	get objectId(): number | undefined {
		return this.written.objectId;
	}

	override get caretPlace(): CaretPlace | undefined {
		if (!this.isWriting) return undefined;
		const { objectId: object, caret, anchor, hasSelection } = this;
		const place = { object, paragraph: caret.paragraph, index: caret.offset };
		if (!hasSelection) return place;
		return { ...place, anchorParagraph: anchor.paragraph, anchorIndex: anchor.offset };
	}

	get text(): TextModel {
		return this.written.text;
	}

	get isTracking(): boolean {
		return this.recordsAlone || this.text.isTracking;
	}

	get layout(): TextLayout {
		return this.written.layout;
	}

	/** What the tabs of the ribbon go by. */
	get context(): Context {
		return { appId: 'com.vyx.api.text.TextDocument', contexts: [contextInText(this) ?? PLAIN_TEXT] };
	}

	override get states(): Record<string, boolean | string | object> {
		return { ...super.states, '.vyx:FormatPaintbrush': this.brush !== undefined };
	}

	protected override get storedPlace(): StoredPlace | undefined {
		return { caret: { ...this.caret }, anchor: { ...this.anchor }, marks: this.chosenMarks };
	}

	protected override returnTo({ caret, anchor, marks }: StoredPlace): void {
		this.select({ from: anchor, to: caret });
		this.chosenMarks = marks;
	}

	override tell(author: View, wasInput: boolean): void {
		tellOfText(this, author, wasInput);
	}

	override introduce(mode: number): string[] {
		return introduceTextView(this, mode);
	}

	override leave(): void {
		super.leave();
		this.stopFollowing();
	}

	get selection(): Range {
		const inOrder = comparePositions(this.anchor, this.caret) <= 0;
		return inOrder ? { from: this.anchor, to: this.caret } : { from: this.caret, to: this.anchor };
	}

	get hasSelection(): boolean {
		return comparePositions(this.anchor, this.caret) !== 0;
	}

	/** Where a place is that the client has named, as it knows the text from a version of its pages. */
	placeNow(place: Position, _version: number): Position {
		return place;
	}

	/** Goes to another text of the document. */
	show(part: WrittenPart): void {
		if (part === this.written) return;
		this.stopFollowing();
		this.written = part;
		this.select({ from: { paragraph: 0, offset: 0 }, to: { paragraph: 0, offset: 0 } });
		this.text.followers.add(this.caret).add(this.anchor);
	}

	/** Moves the caret. What is typed next is an edit of its own. */
	moveTo(position: Position, extendSelection = false): void {
		this.setCaret(position, extendSelection);
		this.history.close();
	}

	/** Moves the caret along with an edit. */
	setCaret(position: Position, extendSelection = false): void {
		// Others may have removed text since the place was found, as while the mouse drags.
		const place = this.text.nearest(position);
		Object.assign(this.caret, place);
		if (!extendSelection) Object.assign(this.anchor, place);
		this.column = undefined;
		this.chosenMarks = undefined;
		this.found = [];
		this.isFromSearch = false;
	}

	/** The place stays with the text until the next file comes. */
	keepFileTarget(): void {
		this.takeFileTarget();
		this.fileTarget = { ...this.selection.to };
		this.text.followers.add(this.fileTarget);
	}

	takeFileTarget(): Position | undefined {
		const { fileTarget } = this;
		if (fileTarget) this.text.followers.delete(fileTarget);
		this.fileTarget = undefined;
		return fileTarget;
	}

	/** Selects text, with the caret at the second place. */
	select({ from, to }: Range): void {
		this.moveTo(from);
		this.moveTo(to, true);
	}

	private stopFollowing(): void {
		this.takeFileTarget();
		this.text.followers.delete(this.caret);
		this.text.followers.delete(this.anchor);
	}
}
