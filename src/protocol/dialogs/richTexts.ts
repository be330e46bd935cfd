/** How fields with formatted text are described. The engine writes in them: the page only shows what it has. */

import type { TextRun } from './runs';
import type { WidgetJSON } from './widgets';

export interface EditEngineModel {
	paragraphs?: EditEngineParagraph[];
	/** Absent, it is the caret before the first letter. */
	selection?: EditEngineSelection;
	readOnly?: boolean;
	/** The text says what to write there. */
	placeholder?: boolean;
	/** Somebody else writes in it: the id of that view. */
	lockedBy?: number;
}

/** How letters look, as far as it is said; sizes are in points. */
interface Letters {
	family?: string;
	size?: number;
	color?: string;
}

export interface EditEngineParagraph extends Letters {
	text?: string;
	/** What they don't cover doesn't show; without any, the text looks as its paragraph says. */
	runs?: EditEngineRun[];
	align?: string;
	/** The level in an outline; -1 stands for none. */
	depth?: number;
	/** Stands before the text and isn't part of it. */
	bulletText?: string;
}

export interface EditEngineRun extends TextRun, Letters {
	bold?: boolean;
	italic?: boolean;
	strikeout?: boolean;
	/** "single", "wave", or the name of another kind of line. */
	underline?: string;
	/** "super" or "sub" */
	escapement?: string;
	spellError?: boolean;
}

/** Paragraphs are counted from 0, and in each its letters in UTF-16 units. */
export interface EditEngineSelection {
	startPara: number;
	startIndex: number;
	endPara: number;
	endIndex: number;
}

export interface EditEngineJSON extends WidgetJSON {
	/** Without it, the members of the model stand beside the widget's own. */
	data?: EditEngineModel;
}

/** What "key" events carry. The code of the key has the bits of the modifiers that are held. */
export interface EditEngineKey {
	keyCode: number;
	/** Of the letter that is typed, else 0. */
	charCode: number;
	repeat: 0 | 1;
}
