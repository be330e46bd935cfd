/** One person's view of a text: where the caret stands, what is selected, what can be undone. */

import type { TextDocument } from '../TextDocument';
import { type Person, View } from '../View';
import { History } from './History';
import { introduceTextView, tellOfText } from './reports';
import { comparePositions, type Paragraph, type Position, type Range } from './TextModel';

export class TextView extends View {
	/** The moving end of the selection, and its fixed one. Both stay with the text when others edit it. */
	readonly caret: Position = { paragraph: 0, offset: 0 };
	readonly anchor: Position = { paragraph: 0, offset: 0 };
	readonly history: History;
	/** The marks for the next typed text, when they were chosen without a selection. */
	chosenMarks?: number;
	/** Where Up and Down try to stay, in twips from the left. */
	column?: number;
	/** What a drag of the mouse selects by, and where it began. */
	drag?: { unit: (at: Position) => Range; start: Range };
	/** What Cut and Copy took, for the command Paste. */
	copied: Paragraph[] = [];

	constructor(
		override readonly document: TextDocument,
		...person: Person
	) {
		super(document, ...person);
		this.history = new History(document.text);
	}

	override tell(author: View, wasInput: boolean): void {
		tellOfText(this, author, wasInput);
	}

	override introduce(): string[] {
		return introduceTextView(this);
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
