/**
 * What people do with whole sheets. A command names its sheet by the hash, as others may have moved it meanwhile, and
 * does nothing when it is gone. Without a name, it is for the sheet that the person looks at.
 */

import { isSheetName, sheetCommand } from '../../../src/protocol/sheets';
import { copyComments } from '../../comments/sheetComments';
import { argumentIn } from '../../messages/arguments';
import type { Edit } from '../../undo/edits';
import { putBetween } from '../../undo/order';
import { type ChosenForSheet, Sheet } from '../Sheet';
import { SheetHistory } from '../SheetHistory';
import type { SheetView } from '../SheetView';
import { arrangeSheets, freeName } from './arrangeSheets';

type Command = (view: SheetView, sheet: Sheet, args: unknown) => unknown;

const onSheet =
	(run: Command) =>
	(view: SheetView, args: unknown): unknown => {
		const hash = argumentIn(args, 'Sheet');
		// Only sheets that are there now are searched. One that is deleted is not found, and the
		// command returns false before it makes an edit.
		const sheet = hash === undefined ? view.sheet : view.document.sheets.find((other) => other.hash === hash);
		return sheet ? run(view, sheet, args) : false;
	};

export const sheetCommands: [string, (view: SheetView, args: unknown) => unknown][] = [
	[sheetCommand.insert, insertSheet],
	[sheetCommand.duplicate, onSheet(duplicateSheet)],
	[sheetCommand.delete, onSheet(deleteSheet)],
	[sheetCommand.move, onSheet(moveSheet)],
	[sheetCommand.rename, onSheet(renameSheet)],
	[sheetCommand.color, onSheet(colourSheet)],
	[
		sheetCommand.hide,
		onSheet((view, sheet) => hasOthers(view, sheet) && change(view, sheet, { isHidden: true })),
	],
	[sheetCommand.show, onSheet((view, sheet) => change(view, sheet, { isHidden: false }))],
	[sheetCommand.protect, onSheet((view, sheet) => change(view, sheet, { isProtected: !sheet.isProtected }))],
	[sheetCommand.turn, onSheet(turnSheet)],
];

// --- Their order

function insertSheet(view: SheetView, args: unknown): void {
	const { document } = view;
	// Counts up from Sheet1 to the first name that no sheet has, whether in capitals or not.
	const name = freeName(namesOf(document.sheets), 'Sheet', 1);
	const { calculator, counters } = document;
	const sheet = new Sheet({ name, rows: [] }, document.nextHash(), calculator, counters);
	sheet.isRightToLeft = view.sheet.isRightToLeft;
	// Without a usable position, the sheet goes right behind the one that the person looks at.
	addSheet(view, sheet, positionIn(args) ?? view.part + 1);
}

function duplicateSheet(view: SheetView, sheet: Sheet): void {
	const { document } = view;
	const name = freeName(namesOf(document.sheets), `${sheet.name}_`, 2);
	const copy = sheet.copy(name, document.nextHash());
	addSheet(view, copy, document.sheets.indexOf(sheet) + 1);
	// Comes last, so that a copy that is refused on the way leaves no comments behind.
	copyComments(document, sheet, copy);
}

/** Its author goes there. */
function addSheet(view: SheetView, sheet: Sheet, position: number): void {
	const { document } = view;
	change(view, sheet, { isThere: true }, position);
	// The place is looked up only after the change, which has set the new list. It can differ from
	// `position`, which may lie beyond the end.
	view.show(document.sheets.indexOf(sheet));
}

function deleteSheet(view: SheetView, sheet: Sheet): boolean {
	return hasOthers(view, sheet) && change(view, sheet, { isThere: false });
}

function moveSheet(view: SheetView, sheet: Sheet, args: unknown): boolean {
	const to = positionIn(args);
	// As the position counts without the sheet, its present index means that it stays where it is.
	// That is no edit.
	if (to === undefined || to === view.document.sheets.indexOf(sheet)) return false;
	return change(view, sheet, {}, to);
}

/** A document shows at least one. */
function hasOthers({ document }: SheetView, sheet: Sheet): boolean {
	// Hidden sheets don't count: with One hidden and only Three showing, Three can be neither
	// hidden nor deleted.
	return document.sheets.some((other) => other !== sheet && !other.isHidden);
}

// --- What they are like

function renameSheet(view: SheetView, sheet: Sheet, args: unknown): boolean {
	const name = String(argumentIn(args, 'Name') ?? '').trim();
	// The sheet's own name is left out, so that One can become ONE.
	const others = view.document.sheets.filter((other) => other !== sheet);
	return isSheetName(name, namesOf(others)) && change(view, sheet, { name });
}

function colourSheet(view: SheetView, sheet: Sheet, args: unknown): boolean {
	const colour = Number(argumentIn(args, 'Color'));
	// Written as a negation so that NaN, from an argument that is no number, is refused too. -1
	// stands for no colour and is kept as an empty string, while 255 becomes 0000ff.
	if (!(colour >= -1 && colour <= 0xffffff)) return false;
	return change(view, sheet, { colour: colour < 0 ? '' : colour.toString(16).padStart(6, '0') });
}

/** Objects that others have put there meanwhile turn back with it too. */
function turnSheet(view: SheetView, sheet: Sheet): void {
	const { document } = view;
	const edit = editOf(view);
	const turnTo = (isRightToLeft: boolean, turning: Edit) => () => {
		sheet.isRightToLeft = isRightToLeft;
		sheet.objects.turn(turning);
		document.setSheets(document.sheets);
	};
	// Read once, before anything turns. Both functions set a fixed direction instead of the
	// opposite of the present one, so it doesn't matter how often they run.
	const { isRightToLeft: before } = sheet;
	document.change(edit, { make: turnTo(!before, edit), takeBack: turnTo(before, {}), place: { sheet } });
}

const namesOf = (sheets: readonly Sheet[]) => sheets.map(({ name }) => name);

/** The position counts without the sheet itself. */
function change(view: SheetView, sheet: Sheet, chosen: Partial<ChosenForSheet>, position?: number): true {
	const { document } = view;
	const edit = editOf(view);
	// The choice and the place are recorded under the edit first, as `arrangeSheets` works out
	// everything from them.
	sheet.chosen.set(edit, chosen);
	if (position !== undefined) {
		const others = document.sheets.filter((other) => other !== sheet);
		const at = Math.min(position, others.length);
		// At either end one neighbour is undefined. With One moved to 2 beside Two and Three, it
		// goes between Three and nothing. Deleted sheets are handed over as well, since they have
		// places that they may come back to.
		putBetween(edit, [sheet], others[at - 1], others[at], [...document.everySheet, sheet]);
	}
	const arrange = () => arrangeSheets(document, sheet);
	// The same function serves both ways: it doesn't reverse anything, but arranges the sheets
	// anew from the edits that count at that time.
	document.change(edit, { make: arrange, takeBack: arrange, place: { sheet } });
	return true;
}

/** Each command is an edit of its own. */
export function editOf(view: SheetView): Edit {
	view.writing.stop();
	// Closed before and after, so that neither earlier writing nor the next change joins this
	// edit, and one undo takes back just the command.
	view.history.close();
	const edit = view.history.edit(SheetHistory.wholeSheets);
	view.history.close();
	return edit;
}

function positionIn(args: unknown): number | undefined {
	const position = argumentIn(args, 'Position');
	// A number in a string, or a word such as "end", gives undefined: then a new sheet goes to its
	// usual place, and a move is refused. Negative positions become 0.
	return Number.isInteger(position) ? Math.max(0, position as number) : undefined;
}
