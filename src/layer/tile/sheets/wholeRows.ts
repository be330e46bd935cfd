/** Whether an address, such as "A1:C5", spans whole columns or rows of the sheet. */

import { app } from '../../../core/app';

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
