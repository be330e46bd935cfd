/** What the time is, put into the selected cell or into the text that is being written. */

import type { SheetView } from '../SheetView';
import { type, writeTexts } from './editing';

const insertNow =
	(locale: string, parts: Intl.DateTimeFormatOptions) =>
	(view: SheetView): void => {
		const text = new Date().toLocaleString(locale, parts);
		if (!view.isWriting) writeTexts(view, [[view.cursor, text]]);
		else type(view, text);
	};

export const insertions: [name: string, run: (view: SheetView) => void][] = [
	// Years come first there, as in the dates that formulas understand.
	['.vyx:InsertCurrentDate', insertNow('sv', { dateStyle: 'short' })],
	['.vyx:InsertCurrentTime', insertNow('sv', { timeStyle: 'short' })],
];
