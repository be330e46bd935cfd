/** Which of the selected cells are whole columns or rows of the sheet. Addresses are such as "A1:C5". */

import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';

export function spansWholeColumns(address: string): boolean {
	const [start, end] = address.split(':');
	return end !== undefined && rowOf(start) === 1 && rowOf(end) === app.tavlo.maxRowCount;
}

export function spansWholeRows(address: string): boolean {
	const [start, end] = address.split(':');
	return end !== undefined && columnOf(start) === 1 && columnOf(end) === app.tavlo.maxColumnCount;
}

function rowOf(cell: string): number {
	return Number(cell.replace(/\D/g, ''));
}

/** "A" is 1, "AA" is 27. */
function columnOf(cell: string): number {
	const letters = cell.toUpperCase().replace(/[^A-Z]/g, '');
	return [...letters].reduce((number, letter) => number * 26 + letter.charCodeAt(0) - 64, 0);
}

/** Notes which of the selected cells are whole lines of the sheet. What isn't named stays as it was. */
export function noteWholeLines(
	map: DocumentView,
	{ columns, rows }: { columns?: boolean; rows?: boolean },
): void {
	map.wholeColumnSelected = columns ?? map.wholeColumnSelected;
	map.wholeRowSelected = rows ?? map.wholeRowSelected;
}
