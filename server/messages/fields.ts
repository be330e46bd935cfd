/** What people choose for the fields of a text. */

import { contentControl, contentControlEvent } from '../../src/protocol/fields';
import { MessageError } from '../../src/protocol/forms';
import { readPlain } from '../text/copying/html';
import { fieldOf, isDate, weekdays } from '../text/fields/fields';
import type { TextView } from '../text/TextView';
import { insertPicture, type } from '../text/writing/editing';
import { on } from './handler';

/**
 * A choice names either an uploaded picture, looked up by `name` among the document's staged
 * files, or a text given by `selected`. When neither is found, the handler throws before it
 * touches the selection.
 */
export const fields = [
	on(contentControlEvent, (view: TextView, { type: kind, selected = '', name = '' }) => {
		const field = fieldOf(view);
		if (!field) return;
		const picture = kind === 'picture' ? view.document.staged.get(name) : undefined;
		// What isn't taken as a date is read as an index into `weekdays`: '2' gives the third
		// entry, while 'abc' becomes NaN and finds nothing.
		const text = kind === 'date' && isDate(selected) ? selected : weekdays[Number(selected)];
		if (!picture && (kind === 'picture' || kind === 'pictureurl' || !text)) {
			throw new MessageError(`Nothing for a field of the text: ${kind} ${selected}${name}`);
		}
		// Neither call below is told a place, so the field's content has to be selected first.
		view.select(field.content);
		if (picture) insertPicture(view, picture);
		else type(view, readPlain(text));
		view.history.close();
	}),
];

/** Alt and Down, and a click on the place of a picture. */
export function openField(view: TextView): void {
	const field = fieldOf(view);
	if (field) view.client.send(contentControl.write({ action: field.isPicture ? 'change-picture' : 'popup' }));
}
