/** What people do with the table at their cell cursor, and with the styles that there are. */

import { readTableSettings, type TableSettings, tableSettingsCommand } from '../../src/protocol/tableStyles';
import { argumentIn } from '../messages/arguments';
import { type CellRange, contains, isSame } from './addresses';
import type { SheetView } from './SheetView';

const NONE = 'None';

export const tableCommands: (readonly [string, (view: SheetView, args: unknown) => boolean])[] = [
	[tableSettingsCommand, (view, args) => setTable(view, readTableSettings(args))],
	[
		'.vyx:ClearTableStyle',
		(view) => setTable(view, { ...readTableSettings(undefined), TableStyleName: NONE }),
	],
	[
		'.vyx:SetDefaultTableStyle',
		({ document: { tableStyles } }, args) => {
			const style = tableStyles.find(argumentIn(args, 'StyleName'));
			if (style) tableStyles.usual = style;
			return style !== undefined;
		},
	],
	[
		'.vyx:DuplicateTableStyle',
		({ document: { tableStyles } }, args) => {
			const style = tableStyles.find(argumentIn(args, 'StyleName'));
			if (style) tableStyles.duplicate(style);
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
	view.stopWriting();
	history.close();
	document.setTable(history.edit('table'), part, {
		range,
		style,
		settings: { ...settings, TableStyleName: style?.Name },
	});
	history.close();
	return true;
}

/** Several selected cells, or all that have contents when the cursor is among them. */
export function cellsForTable({ sheet, cursor, selection }: SheetView): CellRange | undefined {
	if (!isSame(selection.first, selection.last)) return selection;
	const used = { first: { column: 0, row: 0 }, last: sheet.end };
	return contains(used, cursor) ? used : undefined;
}
