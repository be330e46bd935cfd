/**
 * What this view has sent to the server, as far as it matters for what shows until the answer: letters and deletions are
 * laid on the text, carets are moved, and what else there is only the server can do.
 */

import type { CaretPlace } from '../../protocol/cursors';
import { importanceOf } from '../../protocol/delivery';
import { dialogEvent } from '../../protocol/dialogs/windows';
import { inputNumberOf, key, removeTextContext, textCaret, textInput } from '../../protocol/input';
import { setObjectTransform } from '../../protocol/objects/changes';
import { numberInMessage, type ParagraphCaret } from './paragraphText';

/** Where a view writes. */
export interface TextCaret extends ParagraphCaret {
	/** The text's object; the pages of a text document have their frame. */
	readonly object: number;
	/** The other end of what is selected. */
	readonly anchor?: ParagraphCaret;
}

export type Input = (
	| { kind: 'text'; text: string }
	| { kind: 'remove'; before: number; after: number }
	/** `opens` is for a text that nobody was writing in: only the letter behind it is sent. */
	| { kind: 'caret'; caret: TextCaret; opens?: boolean }
	/** Enter, a press, a command: what it brings shows with the answer, and so does what was typed behind it. */
	| { kind: 'other' }
) & {
	/** Commands have none. They count until an answer names an input behind them. */
	sequence?: number;
	/** One without a number has changed what it had to. It may have chosen a look for the next letters. */
	isHandled?: boolean;
	/** The input has been laid on a page, and stays in sight until it is answered. */
	hasShown?: boolean;
};

/** What a change or a report of the caret says of this view: both are of one moment. */
export interface Answer {
	/** The newest input that it includes, 0 for none. */
	inputSequence: number;
	/** Where the view's caret was then. */
	caret?: TextCaret;
}

/** Nothing where the caret stands in no text that is known. */
export function readCaret(place: CaretPlace = {}): TextCaret | undefined {
	const [object, paragraph, index] = [place.object, place.paragraph, place.index].map(numberInMessage);
	if (object === undefined || paragraph === undefined || index === undefined) return undefined;
	const [ofAnchor, anchorIndex] = [place.anchorParagraph, place.anchorIndex].map(numberInMessage);
	const hasAnchor = ofAnchor !== undefined && anchorIndex !== undefined;
	return {
		object,
		paragraph,
		index,
		anchor: hasAnchor ? { paragraph: ofAnchor, index: anchorIndex } : undefined,
	};
}

/** Nothing for a message that does nothing in the document. */
export function readInput(message: string | Blob): Input | undefined {
	if (typeof message !== 'string') return { kind: 'other' };
	if (message.startsWith(textInput.prefix)) {
		const { id, text, sequence } = textInput.read(message);
		return id === '0' ? { kind: 'text', text, sequence } : undefined;
	}
	if (message.startsWith(removeTextContext.prefix)) {
		const { id, before, after, sequence } = removeTextContext.read(message);
		return id === '0' ? { kind: 'remove', before, after, sequence } : undefined;
	}
	if (message.startsWith(textCaret.prefix)) {
		const { object, paragraph, index, anchorparagraph, anchorindex, sequence } = textCaret.read(message);
		const anchor =
			anchorparagraph === undefined || anchorindex === undefined
				? undefined
				: { paragraph: anchorparagraph, index: anchorindex };
		return { kind: 'caret', caret: { object, paragraph, index, anchor }, sequence };
	}
	const importance = importanceOf(message);
	if (importance !== 'work' && importance !== 'view') return undefined;
	// Lists ask for the pictures of their entries, whatever the user does.
	if (importance === 'view' && message.startsWith(dialogEvent.prefix)) return undefined;
	if (message.startsWith(key.prefix) && key.read(message).type === 'up') return undefined;
	// The text goes along with its object.
	if (message.startsWith(setObjectTransform.prefix)) return undefined;
	return { kind: 'other', sequence: inputNumberOf(message) };
}
