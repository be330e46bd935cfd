/** What screen readers are told of a sheet: which cells are selected, or the text of the one that is written in. */

import {
	a11yCaretChanged,
	a11yEditingInSelectionState,
	a11yFocusChanged,
	a11ySelectionChanged,
} from '../../src/protocol/accessibility';
import { nameOfRange } from './cells/addresses';
import type { SheetView } from './SheetView';

/** The answer to input names its number even where nothing has changed. */
export function tellOfCells(view: SheetView, answersInput: boolean): void {
	const { client, sheet, selection, writing, told, inputSequence } = view;
	const { caret: position } = writing;
	const isWriting = position !== undefined;
	const name = nameOfRange(selection);
	// Of several cells, the one that came last.
	const text = isWriting ? writing.text : sheet.ownTextAt(view.end, view.language);
	if (isWriting !== (told.isWriting ?? false)) {
		told.isWriting = isWriting;
		const state = { cell: 1, enabled: Number(isWriting), selection: name, paragraph: text };
		client.send(a11yEditingInSelectionState.write(state));
	}

	const readOut = JSON.stringify([isWriting, name, text]);
	const isNews = readOut !== told.readOut;
	told.readOut = readOut;
	if (isWriting) {
		const place = { position, start: position, end: position };
		if (isNews) client.send(a11yFocusChanged.write({ content: text, ...place }));
		if (answersInput) client.send(a11yCaretChanged.write({ position, inputSequence }));
	} else if (isNews) {
		const action = sheet.merged.isOneCell(selection) ? 'create' : 'add';
		client.send(a11ySelectionChanged.write({ cell: 1, action, name, text }));
	}
}
