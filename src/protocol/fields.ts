/** Fields of a text document that its author lets others fill in: dates, choices, pictures. */

import { jsonForm, optional, text, tokenForm, word } from './forms';

export interface ContentControl {
	/** "popup" opens the list or the calendar of the control that shows already. */
	action: 'show' | 'hide' | 'popup' | 'change-picture';
	/** Where the field stands: "x, y, width, height" in twips, several separated by ";". */
	rectangles?: string;
	alias?: string;
	/** The entries of a list to choose from. */
	items?: string[];
	/** The index of the entry that the control shows. */
	selected?: number;
	date?: boolean;
	/** "2024-02-29T00:00:00Z" */
	currentDate?: string;
}

/** ← The caret has come into a field, or left it. */
export const contentControl = jsonForm<ContentControl>('contentcontrol:');

/**
 * → What the user has chosen for the field. "date" has the day as `selected` ("2024-02-29") and "drop-down" the
 * index of the entry; "picture" has the `name` of a staged file, and "pictureurl" an address.
 */
export const contentControlEvent = tokenForm('contentcontrolevent', {
	type: word,
	selected: optional(word),
	name: optional(text),
});

export interface FormFieldDescription {
	action: 'show' | 'hide';
	/** Where the field stands, in twips. */
	rectangle?: string;
	items?: string[];
	/** The index of the entry that the field shows. */
	selected?: number;
}

/** ← The caret has come into a form field with a list, or left it. */
export const formFieldButton = jsonForm<FormFieldDescription>('formfieldbutton:');

/** → The index of the entry that the user has chosen in the form field's list. */
export const formFieldEvent = tokenForm('formfieldevent', { type: word, selected: word });
