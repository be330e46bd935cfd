/** What a screen reader needs of the document. It comes only while screen reading is on. */

import { jsonForm, textForm, type Whole } from './forms';

/** A stretch of the paragraph that looks different. */
export interface TextFormat {
	start: Whole;
	end: Whole;
	bold?: boolean;
	italic?: boolean;
	underline?: boolean;
}

/** Where the paragraph is commented on. One character, U+FFFC, stands for a comment on a place. */
export interface CommentAnchor {
	id: string;
	anchor?: number;
	end: number;
}

export interface ParagraphReport {
	content: string;
	position: Whole;
	start: Whole;
	end: Whole;
	listPrefixLength?: Whole;
	force?: Whole;
	/** The paragraphs around it, with their rectangles in twips, "x,y,width,height", and heading levels. */
	before?: string[];
	after?: string[];
	beforeRects?: string[];
	afterRects?: string[];
	/** 0 for a paragraph that is no heading. */
	headingLevel?: Whole;
	beforeLevels?: Whole[];
	afterLevels?: Whole[];
	formats?: TextFormat[];
	comments?: CommentAnchor[];
	list?: unknown;
	table?: unknown;
	area?: unknown;
	[name: string]: unknown;
}

/** ← The caret has come into another paragraph; or the answer to the question for the paragraph it is in. */
export const a11yFocusChanged = jsonForm<ParagraphReport>('a11yfocuschanged:');
export const a11yFocusedParagraph = jsonForm<ParagraphReport>('a11yfocusedparagraph:');

/** ← Where the caret and the selection are within it. */
export const a11yCaretChanged = jsonForm<{ position: Whole; inputSequence?: Whole }>('a11ycaretchanged:');
export const a11yCaretPosition = textForm('a11ycaretposition:');
export const a11yTextSelectionChanged = jsonForm<{ start: Whole; end: Whole; inputSequence?: Whole }>(
	'a11ytextselectionchanged:',
);

export const a11yFocusedCellChanged = jsonForm<{
	/** How many tables the caret has left, and those that it has entered. */
	outCount?: Whole;
	inList?: unknown[];
	row: Whole;
	col: Whole;
	rowSpan?: Whole;
	colSpan?: Whole;
	paragraph?: unknown;
}>('a11yfocusedcellchanged:');

export const a11yEditingInSelectionState = jsonForm<{
	cell?: Whole;
	enabled?: Whole;
	selection?: string;
	paragraph?: string;
}>('a11yeditinginselectionstate:');

export const a11ySelectionChanged = jsonForm<{
	cell?: Whole;
	action?: string;
	name?: string;
	text?: string;
	contentControl?: unknown;
}>('a11yselectionchanged:');
