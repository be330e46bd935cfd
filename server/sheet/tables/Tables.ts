/** The tables of a sheet: blocks of cells whose style fills their rows. */

import type { TableSettings, TableStyle } from '../../../src/protocol/tableStyles';
import type { Edit } from '../../undo/edits';
import { type Address, type CellRange, isWithin } from '../cells/addresses';
import { type Axes, KeptCells } from '../cells/KeptCells';

export interface Table {
	range: CellRange;
	settings: TableSettings;
	/** Without one, the cells belong to no table any more. */
	style?: TableStyle;
}

export class Tables {
	/** The edits in their order. Those that were undone don't count. */
	private readonly changes: { edit: Edit; table: Table; cells: KeptCells }[] = [];

	constructor(private readonly sheet: Axes) {}

	set(edit: Edit, table: Table): void {
		this.changes.push({ edit, table, cells: new KeptCells(this.sheet, table.range) });
	}

	/** In their order, without those that lie under newer ones altogether. Cells may belong to none any more. */
	get counting(): Table[] {
		const newer: CellRange[] = [];
		const counting = this.changes.toReversed().flatMap(({ edit, table, cells }) => {
			const range = edit.undone ? undefined : cells.range;
			if (!range || newer.some((other) => isWithin(other, range.first) && isWithin(other, range.last)))
				return [];
			newer.push(range);
			return { ...table, range };
		});
		return counting.some(({ style }) => style) ? counting.reverse() : [];
	}

	at(cell: Address): Table | undefined {
		for (const { edit, table, cells } of this.changes.toReversed()) {
			const range = edit.undone ? undefined : cells.range;
			if (range && isWithin(range, cell)) return table.style && { ...table, range };
		}
		return undefined;
	}

	/** Those that there are now. Where two overlap, the newer one has taken the place of the other. */
	all(): Table[] {
		const newer: CellRange[] = [];
		return this.changes.toReversed().flatMap(({ edit, table, cells }) => {
			const range = edit.undone ? undefined : cells.range;
			if (!range) return [];
			const isThere = table.style && !newer.some((other) => isWithin(other, range.first));
			newer.push(range);
			return isThere ? [{ ...table, range }] : [];
		});
	}

	/** The corner cells of what an edit has changed. */
	cornersOf(edit: Edit): Address[] {
		return this.changes
			.filter((change) => change.edit === edit)
			.flatMap(({ cells: { range } }) => (range ? [range.first, range.last] : []));
	}

	/** Six hexadecimal digits, or nothing outside of tables. */
	fillAt(cell: Address): string | undefined {
		const { range, settings, style } = this.at(cell) ?? {};
		if (!range || !settings || !style) return undefined;
		const row = cell.row - range.first.row - (settings.ContainsHeader ? 1 : 0);
		const isStripe = settings.UseRowStripes && row % 2 === 0;
		const part = row < 0 ? 'HeaderRow' : isStripe ? 'FirstRowStripe' : 'WholeTable';
		const fillOf = (type: string) => style.Elements.find(({ Type }) => Type === type)?.FillColor;
		return fillOf(part) ?? fillOf('WholeTable');
	}
}
