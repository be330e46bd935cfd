/** Carets and selections: this view's, and those of the other people in the document. */

import { jsonForm, type MessageForm, payloadOf, type Whole } from './forms';
import { type RawRectangle, readRectangles, writeRectangles } from './rectangles';

/** ← Whether this view's caret shows. */
export const cursorVisible: MessageForm<boolean> = {
	prefix: 'cursorvisible:',
	write: (visible) => `cursorvisible: ${visible}`,
	read: (line) => payloadOf(line, 'cursorvisible:').startsWith('true'),
};

/** A caret in the text of an object, and the other end of what is selected. `index` counts UTF-16 units. */
export interface CaretPlace {
	object?: Whole;
	paragraph?: Whole;
	index?: Whole;
	anchorParagraph?: Whole;
	anchorIndex?: Whole;
}

export interface CursorReport extends CaretPlace {
	/** The view that this report is for. */
	viewId: Whole;
	/** The view whose change moved the caret, when it is another one. */
	editorViewId?: Whole;
	/** "x, y, width, height" in twips, or "EMPTY". */
	rectangle?: string;
	/** The newest input of this view that the report reflects. */
	inputSequence?: Whole;
	dropPosition?: boolean;
	mispelledWord?: '0' | '1';
	controlEvent?: boolean;
	windowId?: Whole;
	hyperlink?: { link: string; text: string };
}

/** ← Where this view's caret is. Every input that it sent is answered with one. */
export const invalidateCursor = jsonForm<CursorReport>('invalidatecursor:');

export interface TextSelectionReport {
	rectangles: RawRectangle[];
	inputSequence?: number;
}

/** ← This view's selected text; no rectangles mean no selection. */
export const textSelection = selectionForm('textselection:');
export const textSelectionStart = selectionForm('textselectionstart:');
export const textSelectionEnd = selectionForm('textselectionend:');

/** Rectangles, and the newest input that they reflect. */
export function selectionForm(prefix: string): MessageForm<TextSelectionReport> {
	return {
		prefix,
		write({ rectangles, inputSequence }) {
			const newest = inputSequence === undefined ? '' : ` inputSequence=${inputSequence}`;
			return `${prefix} ${writeRectangles(rectangles)}${newest}`;
		},
		read(line) {
			const payload = payloadOf(line, prefix);
			const newest = /\s*inputSequence=(\d+)\s*$/.exec(payload);
			return {
				rectangles: readRectangles(newest ? payload.slice(0, newest.index) : payload),
				inputSequence: newest ? Number(newest[1]) : undefined,
			};
		},
	};
}

export interface ViewCursorReport {
	viewId: Whole;
	editorViewId?: Whole;
	rectangle?: string;
	refpoint?: string;
	relrect?: string;
	part: string;
	mode?: number;
}

/** ← Where another view's caret is. */
export const invalidateViewCursor = jsonForm<ViewCursorReport>('invalidateviewcursor:');

/** ← Whether another view's caret shows. */
export const viewCursorVisible = jsonForm<{ viewId: Whole; visible: 'true' | 'false' }>('viewcursorvisible:');

export interface ViewSelectionReport {
	viewId: Whole;
	/** Rectangles as in "textselection:". */
	selection: string;
	part: string;
	mode?: number;
}

/** ← Another view's selected text. */
export const textViewSelection = jsonForm<ViewSelectionReport>('textviewselection:');

/** ← Another view's selected drawing object: its rectangle, or "EMPTY". */
export const graphicViewSelection = jsonForm<ViewSelectionReport>('graphicviewselection:');

export interface ViewLock {
	viewId: Whole;
	/** Of the locked text, or "EMPTY" when the lock has ended. */
	rectangle: string;
	part: string;
	mode?: number;
	objectId?: string;
	/** The view has just changed the text. */
	changed?: boolean;
	/** The lock is older than this view. */
	existing?: boolean;
}

/** ← Another view writes in the text of a drawing object. */
export const viewLock = jsonForm<ViewLock>('viewlock:');
