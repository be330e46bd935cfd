/**
 * How the cells of a sheet look, but for their borders. As with those, each change covers a block of cells, however
 * large, and counts until its edit is undone.
 */

import type { Edit } from '../text/TextModel';
import { type Address, type CellRange, contains } from './addresses';
import { type Axes, KeptCells } from './KeptCells';
import type { NumberFormat } from './numberFormats';

export interface CellFormat {
	/** Bits of `Mark`, and a look. */
	readonly marks: number;
	/** The colour behind the text. */
	readonly fill?: number;
	/** Numbers stand at the right and texts at the left where nothing else was said. */
	readonly across?: 'left' | 'center' | 'right';
	/** At the bottom, where nothing else was said. */
	readonly down?: 'top' | 'middle';
	readonly isWrapped?: boolean;
	readonly number?: NumberFormat;
}

export const plainFormat: CellFormat = { marks: 0 };

interface Change {
	edit: Edit;
	cells: KeptCells;
	apply: (format: CellFormat) => CellFormat;
}

export class Formats {
	private changes: readonly Change[] = [];
	/** Some cells may need more room than a plain row has. */
	hasTallCells = false;
	/** Where each change lies, and what that was made of: each cell that is painted asks for it. */
	private ranges: (CellRange | undefined)[] = [];
	private placed: unknown[] = [];

	constructor(private readonly sheet: Axes) {}

	change(edit: Edit, range: CellRange, apply: Change['apply']): void {
		this.changes = [...this.changes, { edit, cells: new KeptCells(this.sheet, range), apply }];
	}

	/** Those of another sheet, whatever becomes of them there, in the place of its own. */
	takeFrom({ changes, hasTallCells }: Formats): void {
		this.changes = [];
		for (const { edit, cells, apply } of changes) {
			if (!edit.undone && cells.range) this.change({}, cells.range, apply);
		}
		this.hasTallCells = hasTallCells;
	}

	at(cell: Address): CellFormat {
		this.place();
		let format = plainFormat;
		for (const [index, { edit, apply }] of this.changes.entries()) {
			const range = this.ranges[index];
			if (!edit.undone && range && contains(range, cell)) format = apply(format);
		}
		return format;
	}

	private place(): void {
		const { changes } = this;
		const { columns, rows } = this.sheet;
		const placed = [changes, columns.report, rows.report];
		if (placed.every((part, index) => part === this.placed[index])) return;
		this.placed = placed;
		this.ranges = changes.map(({ cells }) => cells.range);
	}

	/** The corner cells of what an edit has changed. */
	cornersOf(edit: Edit): Address[] {
		return this.changes
			.filter((change) => change.edit === edit)
			.flatMap(({ cells: { range } }) => (range ? [range.first, range.last] : []));
	}
}
