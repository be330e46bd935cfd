/** The cells that Cut and Copy took, for the command Paste. Others may have moved them since. */

import { type CellRange, countOfCells } from '../cells/addresses';
import { KeptCells } from '../cells/KeptCells';
import { isFormula } from '../formulas/formulas';
import { KeptFormula } from '../formulas/KeptFormula';
import type { CellFormat } from '../looks/Formats';
import type { Sheet } from '../Sheet';
import type { SheetDocument } from '../SheetDocument';
import type { CopiedBorders } from './carriedBorders';
import { readRows, writeRows } from './cellRows';

/** Where a block of cells was copied: its first column, and the rows, which needn't lie side by side. */
export interface CopiedFrom {
	column: number;
	rows: readonly number[];
}

export interface CopiedContent {
	sheet: Sheet;
	/** As `writeRows` gives it. */
	text: string;
	/** Formulas follow from there to their new place. Nothing for several blocks, and for cells that are cut. */
	from?: CopiedFrom;
	/** Row by row. */
	formats?: readonly (readonly CellFormat[])[];
	/** From the first of the copied cells. */
	merged?: readonly CellRange[];
	borders?: CopiedBorders;
	/** What the next Paste moves. */
	cut?: CellRange;
}

export class CopiedCells {
	/** Gives the content as it is after cells have moved. */
	private follow?: () => CopiedContent;

	constructor(private content: CopiedContent) {}

	get latest(): CopiedContent {
		this.content = this.follow?.() ?? this.content;
		this.follow = undefined;
		return this.content;
	}

	/** Cells are about to move: the formulas go on naming the same ones, and a cut moves the same ones. */
	stayAtCells(document: SheetDocument): void {
		this.follow ??= followCells(this.content, document);
	}
}

function followCells(content: CopiedContent, document: SheetDocument): () => CopiedContent {
	const { sheet, text, from, cut } = content;
	const sheetFor = (name?: string) => (name === undefined ? sheet : document.sheetNamed(name));
	const kept = (text.includes('=') ? readRows(text) : []).map((cells) =>
		cells.map((text) => (isFormula(text) ? new KeptFormula(text, sheetFor) : { text })),
	);
	const { columns, rows } = sheet;
	const column = from && columns.idAt(from.column);
	const rowIds = from?.rows.map((row) => rows.idAt(row)) ?? [];
	const cutCells = cut && new KeptCells(sheet, cut);
	return () => {
		const range = cutCells?.range;
		// Where others have come between them, they can't all be moved by as many rows.
		const isWhole = cut && range && countOfCells(range) === countOfCells(cut);
		return {
			...content,
			text: kept.length ? writeRows(kept.map((cells) => cells.map(({ text }) => text))) : text,
			from:
				column === undefined
					? undefined
					: {
							column: columns.countBefore(column),
							rows: rowIds.map((row) => rows.countBefore(row)),
						},
			cut: isWhole ? range : undefined,
		};
	};
}
