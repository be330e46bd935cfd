/**
 * Places in the text of a cell, as the field of the formula bar shows it. The server has the text; the field tells
 * what people select in it.
 */

import { excerpt, MessageError } from '../forms';

/**
 * From where the selection was begun to where the caret is, which may lie before it. X counts UTF-16 units in a line,
 * Y the lines.
 */
export interface FormulaSelection {
	startX: number;
	endX: number;
	startY: number;
	endY: number;
}

/** "startX;endX;startY;endY" */
export const formulaSelection = {
	write: ({ startX, endX, startY, endY }: FormulaSelection) => [startX, endX, startY, endY].join(';'),

	read(text: string): FormulaSelection {
		const numbers = text.split(';').map(Number);
		if (numbers.length !== 4 || !numbers.every((number) => Number.isInteger(number) && number >= 0)) {
			throw new MessageError(`No selection in a formula: ${excerpt(text)}`);
		}
		const [startX, endX, startY, endY] = numbers;
		return { startX, endX, startY, endY };
	},
};

/** The field's id in the formula bar. */
export const FORMULA_FIELD = 'sc_input_window';
