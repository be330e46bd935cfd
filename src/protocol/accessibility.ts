/** What a screen reader needs of the document. It comes only while screen reading is on. */

import type { ContentControl } from './fields';
import { jsonForm, textForm, type Whole } from './forms';

/** Some of the paragraph's characters, by their places in its text. */
export interface Stretch {
	start: Whole;
	end: Whole;
}

/** A stretch of the paragraph that looks different. */
export interface TextFormat extends Stretch {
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

/** A picture in the paragraph. One that is only anchored there takes no character of the text, and has no `end`. */
export interface PictureAnchor {
	position: number;
	end?: number;
	name?: string;
}

/** Where the lines of a paragraph begin in its text, but for the first one. */
export interface Lines {
	lines?: Whole[];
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
	/** Where something was written or deleted while changes were recorded. */
	changes?: Stretch[];
	links?: Stretch[];
	errors?: Stretch[];
	images?: PictureAnchor[];
	contentControls?: (Stretch & Pick<ContentControl, 'alias'>)[];
	list?: unknown;
	table?: unknown;
	/** How it lies on the page. */
	area?: Lines;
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

export interface TableSize {
	rows: Whole;
	columns: Whole;
}

/** ← The caret has come into another cell of a table in a text. */
export const a11yFocusedCellChanged = jsonForm<{
	/** How many tables it has left, and those that it has entered, from outside to inside. */
	outCount?: Whole;
	inList?: TableSize[];
	/** Both count from 0. */
	row: Whole;
	col: Whole;
	rowSpan?: Whole;
	colSpan?: Whole;
	paragraph?: string;
}>('a11yfocusedcellchanged:');

/** ← The text in a cell of a sheet, or in an object, is written in from now on, or no longer. */
export const a11yEditingInSelectionState = jsonForm<{
	/** 1 for a cell, 0 for an object. */
	cell?: Whole;
	enabled?: Whole;
	/** What it is the text of, such as "B3". */
	selection?: string;
	paragraph?: string;
}>('a11yeditinginselectionstate:');

/**
 * ← Cells or objects have been selected. The action is "create" where they are all there is, "add" where they
 * came to others, and "remove" or "delete" where they aren't selected any more.
 */
export const a11ySelectionChanged = jsonForm<{
	cell?: Whole;
	action?: string;
	/** "B3", "B3:C5" or the name of the object. */
	name?: string;
	/** Of several cells, that of the last one. */
	text?: string;
	contentControl?: ContentControl;
}>('a11yselectionchanged:');

/** The command whose values are `{ headings: Heading[] }`, all headings of a text from top to bottom. */
export const headingsCommand = '.vyx:Headings';

export interface Heading {
	text: string;
	level: number;
	/** "x,y,width,height" in twips. */
	rectangle: string;
}
