/** What the client of a view hears of its sheet: where the cells lie, what is selected, and what the cell may hold. */

import {
	type CellEnds,
	cellRanges,
	cellSelectionArea,
	sheetGeometry,
	sheetGeometryCommand,
	validityInputHelp,
	validityListButton,
	withinCells,
} from '../../src/protocol/cells';
import { stateChanged } from '../../src/protocol/commands';
import { textSelection, textViewSelection } from '../../src/protocol/cursors';
import { type RawRectangle, writeRectangles } from '../../src/protocol/rectangles';
import { tableSettingsCommand } from '../../src/protocol/tableStyles';
import { tellOfFrozenCells } from './axes/panes';
import { type CellRange, isSame } from './cells/addresses';
import type { SheetView } from './SheetView';
import { tableSettingsOf } from './tables/tableCommands';

/**
 * Silent as long as told.geometry is undefined; from then on it compares with what was sent last.
 */
export function tellOfGeometry(view: SheetView): void {
	const { told, sheet, part, client } = view;
	if (told.geometry === undefined) return;
	// The text that is compared has no number in it, so a new number alone isn't news.
	const report = { commandName: sheetGeometryCommand, part, ...sheet.geometry } as const;
	const geometry = sheetGeometry.write(report);
	// A sheet that view.seen doesn't know is reported even if its text equals the last one,
	// because the client needs its number.
	if (geometry !== told.geometry || !view.seen.isKnown(sheet)) {
		client.send(sheetGeometry.write({ ...report, number: view.seen.tell(sheet) }));
	}
	told.geometry = geometry;
	tellOfFrozenCells(view);
}

/**
 * The rectangles decide whether there is news. If they are as before, neither this client nor the
 * others hear anything.
 */
export function tellOfSelection(view: SheetView): void {
	const { told, client } = view;
	const rectangles = selectedAreas(view);
	const selection = writeRectangles(rectangles);
	if (selection === told.selection) return;
	told.selection = selection;
	// Zero becomes undefined, which leaves the number out of the message.
	const inputSequence = view.inputSequence || undefined;
	client.send(textSelection.write({ rectangles, inputSequence }));
	// While someone writes, the rectangles are those of letters, so the area of selected cells is
	// sent empty and an earlier one disappears.
	const cells = view.isWriting ? [] : rectangles.map(withinCells);
	client.send(cellSelectionArea.write({ rectangles: cells, inputSequence }));
	view.sendToOthers(viewSelection(view));
}

/**
 * The same areas as the view's own client gets, in the form for other views, with the view and the
 * sheet they belong to.
 */
export function viewSelection(view: SheetView): string {
	const selection = writeRectangles(selectedAreas(view));
	return textViewSelection.write({ viewId: view.id, selection, part: String(view.part) });
}

/** One cell alone isn't a selection, but letters in it are. */
function selectedAreas(view: SheetView): RawRectangle[] {
	const { sheet, selection, selections } = view;
	if (view.isWriting) return view.writing.selectedAreas;
	const areas = selections.map((range) => sheet.areaBetween(range));
	return areas.length === 1 && sheet.merged.isOneCell(selection) ? [] : areas;
}

/**
 * Where there is no table, the state is sent as disabled and without settings. The whole message
 * is kept for comparison, so a changed setting counts as news too.
 */
export function tellOfTable(view: SheetView): void {
	const settings = tableSettingsOf(view);
	const report = { commandName: tableSettingsCommand, enabled: settings !== undefined, state: settings };
	const state = stateChanged.write(report);
	if (state !== view.told.table) view.client.send(state);
	view.told.table = state;
}

/**
 * Column before row, and both ends included: B1:D4 becomes [1, 0, 3, 3].
 */
const endsOf = ({ first, last }: CellRange): CellEnds => [first.column, first.row, last.column, last.row];

/** The client frames the tables, and has a handle to resize each. */
export function tellOfRanges(view: SheetView): void {
	const { part, sheet } = view;
	const tables = sheet.tables
		.all()
		.map(({ range }) => ({ range: endsOf(range), editable: !sheet.isProtected }));
	const mergedCells = sheet.merged.all.map(endsOf);
	// Without merged cells the length is 0, and spreading 0 adds nothing, so the field is missing
	// rather than empty.
	view.sendNews(cellRanges.write({ part, tables, ...(mergedCells.length && { mergedCells }) }));
}

/** Beside a cell that holds one of several texts the client shows an arrow. */
export function tellOfChoices({ told, cursor, sheet, client }: SheetView): void {
	const choices = sheet.choicesAt(cursor);
	// told.choosing is the cell whose arrow is showing. The old arrow has to go before another
	// cell gets one, since one cell at a time is remembered.
	if (told.choosing && (!choices.length || !isSame(told.choosing, cursor))) {
		client.send(validityListButton.write({ ...told.choosing, shown: false }));
		told.choosing = undefined;
	}
	// A cell that already has its arrow isn't reported again.
	if (!choices.length || told.choosing) return;
	told.choosing = cursor;
	client.send(validityListButton.write({ ...cursor, shown: true }));
	client.send(validityInputHelp.write({ title: 'Valid values', content: choices.join(', ') }));
}
