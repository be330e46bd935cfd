/** The tables of a sheet: blocks of cells whose style fills their rows. */

import type { TableSettings, TableStyle } from '../../src/protocol/tableStyles';
import type { Edit } from '../text/TextModel';
import { type Address, type CellRange, contains } from './addresses';

export interface Table {
	range: CellRange;
	settings: TableSettings;
	/** Without one, the cells belong to no table any more. */
	style?: TableStyle;
}

export class Tables {
	/** The edits in their order. Those that were undone don't count. */
	private readonly changes: { edit: Edit; table: Table }[] = [];

	set(edit: Edit, table: Table): void {
		this.changes.push({ edit, table });
	}

	/** Those of another sheet, whatever becomes of them there. */
	takeFrom({ changes }: Tables): void {
		for (const change of changes) if (!change.edit.undone) this.changes.push({ ...change, edit: {} });
	}

	at(cell: Address): Table | undefined {
		const change = this.changes.findLast(({ edit, table }) => !edit.undone && contains(table.range, cell));
		return change?.table.style && change.table;
	}

	/** The corner cells of what an edit has changed. */
	cornersOf(edit: Edit): Address[] {
		return this.changes
			.filter((change) => change.edit === edit)
			.flatMap(({ table: { range } }) => [range.first, range.last]);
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
