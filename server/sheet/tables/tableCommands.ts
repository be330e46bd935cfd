/** What people do with the table at their cell cursor, and with the styles that there are. */

import { tableRangeCommand } from '../../../src/protocol/cells';
import {
	readTableSettings,
	type TableSettings,
	tableSettingsCommand,
} from '../../../src/protocol/tableStyles';
import { argumentIn } from '../../messages/arguments';
import { type CellRange, isSame, isWithin } from '../cells/addresses';
import type { SheetView } from '../SheetView';

const NONE = 'None';

/** The settings of cells that are no table yet. */
const plainCells: TableSettings = {
	...readTableSettings(undefined),
	TableStyleName: NONE,
	ContainsHeader: true,
	UseRowStripes: true,
};

export const tableCommands: (readonly [string, (view: SheetView, args: unknown) => boolean])[] = [
	[tableSettingsCommand, (view, args) => setTable(view, readTableSettings(args))],
	[tableRangeCommand, (view, args) => resizeTable(view, String(argumentIn(args, 'Range')))],
	['.vyx:ClearTableStyle', (view) => setTable(view, plainCells)],
	[
		'.vyx:SetDefaultTableStyle',
		({ document }, args) => {
			const { tableStyles } = document;
			const style = tableStyles.find(argumentIn(args, 'StyleName'));
			if (style)
				document.changeLook(() => {
					tableStyles.usual = style;
				});
			return style !== undefined;
		},
	],
	[
		'.vyx:DuplicateTableStyle',
		({ document }, args) => {
			const { tableStyles } = document;
			const style = tableStyles.find(argumentIn(args, 'StyleName'));
			if (style) document.changeLook(() => tableStyles.duplicate(style));
			return style !== undefined;
		},
	],
];

/** The table at the cursor takes the settings. Where there is none, the selected cells become one. */
function setTable(view: SheetView, settings: TableSettings): boolean {
	const { document, sheet, part, cursor, history } = view;
	const { tableStyles } = document;
	const name = settings.TableStyleName;
	const style = name ? tableStyles.find(name) : tableStyles.usual;
	const range = sheet.tables.at(cursor)?.range ?? cellsForTable(view);
	if (!range || (!style && name !== NONE)) return false;
	view.writing.stop();
	history.close();
	document.setTable(history.edit('table'), part, {
		range,
		style,
		settings: { ...settings, TableStyleName: style?.Name },
	});
	history.close();
	return true;
}

/** Its first cell stays. What others have put in before it since is reckoned with. */
function resizeTable({ document, sheet, part, history, seen }: SheetView, range: string): boolean {
	const [column, row, lastColumn, lastRow] = range.split(',').map(Number);
	const first = seen.cellNow(sheet, { column, row });
	const last = seen.cellNow(sheet, { column: lastColumn, row: lastRow });
	const table = sheet.tables.at(first);
	if (
		!table ||
		!isSame(table.range.first, first) ||
		!(last.column >= first.column && last.row >= first.row)
	) {
		return false;
	}
	history.close();
	const edit = history.edit('table');
	document.setTable(edit, part, { ...table, style: undefined });
	document.setTable(edit, part, { ...table, range: { first, last } });
	history.close();
	return true;
}

/** Several selected cells, or all that have contents when the cursor is among them or beside them. */
function cellsForTable({ sheet, cursor, selection }: SheetView): CellRange | undefined {
	if (!sheet.merged.isOneCell(selection)) return selection;
	const first = { column: 0, row: 0 };
	const last = sheet.end;
	const reach = { first, last: { column: last.column + 1, row: last.row + 1 } };
	return isWithin(reach, cursor) ? { first, last } : undefined;
}

/** Nothing where there is no table and can't be one. */
export function tableSettingsOf(view: SheetView): TableSettings | undefined {
	return view.sheet.tables.at(view.cursor)?.settings ?? (cellsForTable(view) && plainCells);
}
