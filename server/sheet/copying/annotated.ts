/** Selected cells as Markdown from which a reader can tell which cell is which. */

import { columnName } from '../../../src/geometry/sheet/columnName';
import { type Address, type CellRange, nameOf } from '../cells/addresses';
import { isFormula } from '../formulas/formulas';
import type { SheetView } from '../SheetView';
import { copyCells, usedCells } from '../writing/editing';

export const ANNOTATED_MARKDOWN = 'application/x-quenfield-markdown-annotated';

/** What the cells show, with the names of their columns and rows; then their formulas. */
export function writeAnnotated(view: SheetView): string {
	// Of a cell that is open these are only some letters.
	if (view.isWriting) return copyCells(view);
	const cells = view.selections.map((range) => [...usedCells(view, range)]);
	const tables = view.selections.map((range, i) => writeTable(view, range, cells[i]));
	const formulas = cells
		.flat()
		.filter((at) => isFormula(view.sheet.textAt(at)))
		.map((at) => `- ${nameOf(at)}: ${view.sheet.textAt(at)}`);
	return [
		...tables.filter(Boolean),
		...(formulas.length ? [['Formulas:', ...formulas].join('\n')] : []),
	].join('\n\n');
}

function writeTable({ sheet }: SheetView, { first }: CellRange, cells: readonly Address[]): string {
	if (!cells.some((at) => sheet.textAt(at))) return '';
	const rows: string[][] = [];
	for (const at of cells) {
		rows[at.row - first.row] ??= [String(at.row + 1)];
		rows[at.row - first.row].push(escapeCell(sheet.writtenAt(at)));
	}
	const lines = rows.filter(Boolean);
	const heading = ['Row', ...lines[0].slice(1).map((_, i) => columnName(first.column + i))];
	return [heading, heading.map(() => '---'), ...lines].map((row) => `| ${row.join(' | ')} |`).join('\n');
}

function escapeCell(text: string): string {
	return text.replace(/[\\|]/g, '\\$&').replaceAll('\n', '<br>');
}
