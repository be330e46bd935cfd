/** The sentence that the engine's spelling check is at, and what people do to it. */

import type { FlatSelection, TextRun } from './runs';
import type { WidgetJSON } from './widgets';

export interface SpellSentenceJSON extends WidgetJSON {
	/** Some engines write its members into the description itself. */
	data?: SpellSentenceModel;
}

export interface SpellSentenceModel {
	text?: string;
	runs?: SpellSentenceRun[];
	selection?: FlatSelection;
	/** Of the error under review, as style sheets write colours. */
	spellColor?: string;
	grammarColor?: string;
	/** Of the paper. */
	docColor?: string;
	/** The sentence has been changed, and that can be taken back. */
	undoEditMode?: boolean;
}

export interface SpellSentenceRun extends TextRun {
	field?: boolean;
	error?: boolean;
	/** The error under review. */
	active?: boolean;
	grammar?: boolean;
}

/** Puts a text in the place of another. Without a range, a deletion takes one character. */
export interface SentenceEdit extends FlatSelection {
	text: string;
	inputType: 'insertText' | 'deleteContentBackward' | 'deleteContentForward';
}
