/** For the corners where the headers of a sheet meet, and the bars of its groups. */

import { noteWholeLines } from '../../../layer/tile/sheets/wholeRows';
import type { DocumentView } from '../../../map/DocumentView';

/** Selects the whole sheet. The keyboard is for it then, also where a field had it. */
export function selectAllAndRestoreFocus(map: DocumentView): void {
	noteWholeLines(map, { columns: true, rows: true });
	map.sendVyxCommand('.vyx:SelectAll');
	map._textInput._emptyArea();
	map.focus();
}
