/** Buttons, fields and lists of forms: what the engine says of them, and what people do with them. */

import { number, text, tokenForm, word } from '../forms';
import type { MatrixValues, Primitive } from './primitives';

/** A control as the engine describes it. Any other kind, or none, is a push button. */
export type FormControlKind =
	| 'pushButton'
	| 'imageButton'
	| 'checkBox'
	| 'optionButton'
	| 'label'
	| 'groupBox'
	| 'textBox'
	| 'formattedField'
	| 'numericField'
	| 'currencyField'
	| 'dateField'
	| 'timeField'
	| 'patternField'
	| 'comboBox'
	| 'fileSelection'
	| 'listBox'
	| 'imageControl'
	| 'scrollBar'
	| 'spinButton'
	| 'tableControl'
	| 'navigationBar';

export interface FormControlValues {
	readonly kind?: FormControlKind;
	/** What it is for, as screen readers tell it. */
	readonly name?: string;
	/** What stands on it, or beside its box. */
	readonly label?: string;
	/** 1 where a box is checked. */
	readonly state?: number;

	// --- Fields
	readonly text?: string;
	readonly multiLine?: boolean;
	readonly dropdown?: boolean;
	readonly spin?: boolean;
	/** "09:20:37". */
	readonly time?: string;
	readonly seconds?: boolean;
	/** The time is a length, not one of the day. */
	readonly duration?: boolean;
	/** "2024-02-29". */
	readonly date?: string;
	/** What each place of the text takes, and what it shows while it is empty. */
	readonly editMask?: string;
	readonly literalMask?: string;
	readonly strictFormat?: boolean;

	// --- Lists
	readonly items?: readonly string[];
	readonly selected?: readonly number[];
	readonly multiSelection?: boolean;

	// --- Scroll bars and spin buttons
	readonly vertical?: boolean;
	readonly min?: number;
	readonly max?: number;
	readonly value?: number;
	/** How much of the range is in sight. */
	readonly visible?: number;
	readonly step?: number;
	readonly pageStep?: number;

	/** The names of a table's columns. */
	readonly columns?: readonly string[];

	// --- The picture of an image control or button
	readonly checksum?: number;
	/** 0: in its own size. 1: as large as fits. 2: stretched. */
	readonly scaleMode?: number;

	// --- Its look
	readonly textColor?: string;
	readonly background?: string;
	/** 0: left. 1: in the middle. 2: right. */
	readonly align?: number;
	/** The height is in points. */
	readonly font?: { name?: string; height?: number; bold?: boolean; italic?: boolean };
	readonly border?: number;

	// --- Its use
	readonly disabled?: boolean;
	readonly readOnly?: boolean;
	/** Controls without one, or with 0, come last. */
	readonly tabIndex?: number;
	/** False where the Tab key passes it by. */
	readonly tabStop?: boolean;
}

export interface FormControl extends Primitive, FormControlValues {
	/** The unit square onto the page. */
	readonly matrix?: MatrixValues;
}

/**
 * → Somebody has done something with a control. The answer is a change of the page with the control in it, also when it
 * is as before.
 *
 * - "press", "check": nothing more
 * - "state": 1 or 0
 * - "text": all of it. "time": "09:20:37". "date": "2024-02-29". "spin": "up" or "down"
 * - "select": the places of the chosen entries, as "1,3"
 * - "value": a whole number
 * - "image": "pick" or "clear"
 */
export const formControlAction = tokenForm('formcontrol', { id: number, action: word, value: text });
