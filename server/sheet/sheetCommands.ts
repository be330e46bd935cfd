/**
 * What people do with whole sheets. A command names its sheet by the hash, as others may have moved it meanwhile, and
 * does nothing when it is gone. Without a name, it is for the sheet that the person looks at.
 */

import { isSheetName, sheetCommand } from '../../src/protocol/sheets';
import { copyComments } from '../comments/sheetComments';
import { argumentIn } from '../messages/arguments';
import type { Edit } from '../text/TextModel';
import { Sheet } from './Sheet';
import type { PassedOver, SheetDocument } from './SheetDocument';
import { SheetHistory } from './SheetHistory';
import type { SheetView } from './SheetView';

/** Everything that an edit can set. */
type Look = Pick<Sheet, 'name' | 'isHidden' | 'isProtected' | 'colour'>;

type Change = (view: SheetView, sheet: Sheet, args: unknown) => unknown;

const onSheet =
	(change: Change) =>
	(view: SheetView, args: unknown): unknown => {
		const hash = argumentIn(args, 'Sheet');
		const sheet = hash === undefined ? view.sheet : view.document.sheets.find((other) => other.hash === hash);
		return sheet ? change(view, sheet, args) : false;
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
		onSheet((view, sheet) => hasOthers(view, sheet) && set(view, sheet, { isHidden: true })),
	],
	[sheetCommand.show, onSheet((view, sheet) => set(view, sheet, { isHidden: false }))],
	[sheetCommand.protect, onSheet((view, sheet) => set(view, sheet, { isProtected: !sheet.isProtected }))],
	[sheetCommand.turn, onSheet(turnSheet)],
];

// --- Their order

function insertSheet(view: SheetView, args: unknown): void {
	const { document } = view;
	const name = freeName(document, 'Sheet', 1);
	const { calculator, counters } = document;
	const sheet = new Sheet({ name, rows: [] }, document.nextHash(), calculator, counters);
	sheet.isRightToLeft = view.sheet.isRightToLeft;
	addSheet(view, sheet, positionIn(args) ?? view.part + 1);
}

function duplicateSheet(view: SheetView, sheet: Sheet): void {
	const { document } = view;
	const copy = sheet.copy(freeName(document, `${sheet.name}_`, 2), document.nextHash());
	addSheet(view, copy, document.sheets.indexOf(sheet) + 1);
	copyComments(document, sheet, copy);
}

/** Its author goes there. */
function addSheet(view: SheetView, sheet: Sheet, position: number): void {
	const { document } = view;
	const at = Math.min(position, document.sheets.length);
	document.change(editOf(view), {
		make: () => putIn(document, sheet, at),
		takeBack: () => remove(document, sheet),
		place: { sheet },
	});
	view.show(document.sheets.indexOf(sheet));
}

function deleteSheet(view: SheetView, sheet: Sheet): boolean {
	if (!hasOthers(view, sheet)) return false;
	const { document } = view;
	const at = document.sheets.indexOf(sheet);
	document.change(editOf(view), {
		make: () => remove(document, sheet),
		takeBack: () => putIn(document, sheet, at),
		place: { sheet },
	});
	return true;
}

function moveSheet(view: SheetView, sheet: Sheet, args: unknown): boolean {
	const { document } = view;
	const [from, to] = [document.sheets.indexOf(sheet), positionIn(args)];
	if (to === undefined || to === from) return false;
	const moveTo = (position: number) => () => {
		const others = document.sheets.filter((other) => other !== sheet);
		if (others.length < document.sheets.length) document.setSheets(others.toSpliced(position, 0, sheet));
	};
	document.change(editOf(view), { make: moveTo(to), takeBack: moveTo(from), place: { sheet } });
	return true;
}

/** Others may have brought it back already, or have given its name to another one. */
function putIn(document: SheetDocument, sheet: Sheet, at: number): void {
	const { sheets } = document;
	if (sheets.includes(sheet)) return;
	if (isTaken(sheet.name, sheets)) sheet.name = freeName(document, `${sheet.name}_`, 2);
	document.setSheets(sheets.toSpliced(at, 0, sheet));
}

/** Somebody may have hidden all others since: then the one beside it shows again. If there are none, it has to stay. */
function remove(document: SheetDocument, sheet: Sheet): void {
	const { sheets } = document;
	const at = sheets.indexOf(sheet);
	const others = sheets.filter((other) => other !== sheet);
	if (!others.length) return;
	if (others.every(({ isHidden }) => isHidden)) others[Math.max(0, at - 1)].isHidden = false;
	document.setSheets(others);
}

/** A document shows at least one. */
function hasOthers({ document }: SheetView, sheet: Sheet): boolean {
	return document.sheets.some((other) => other !== sheet && !other.isHidden);
}

// --- What they are like

function renameSheet(view: SheetView, sheet: Sheet, args: unknown): boolean {
	const name = String(argumentIn(args, 'Name') ?? '').trim();
	return isSheetName(name, namesBeside(view.document, sheet)) && set(view, sheet, { name });
}

function colourSheet(view: SheetView, sheet: Sheet, args: unknown): boolean {
	const colour = Number(argumentIn(args, 'Color'));
	if (!(colour >= -1 && colour <= 0xffffff)) return false;
	return set(view, sheet, { colour: colour < 0 ? '' : colour.toString(16).padStart(6, '0') });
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
	const { isRightToLeft: before } = sheet;
	document.change(edit, { make: turnTo(!before, edit), takeBack: turnTo(before, {}), place: { sheet } });
}

/** Taken back, it leaves alone what others have set since. */
function set(view: SheetView, sheet: Sheet, look: Partial<Look>): boolean {
	const { document } = view;
	let passedOver: PassedOver = new Map();
	const before = Object.fromEntries(Object.keys(look).map((key) => [key, sheet[key as keyof Look]]));
	const change = (from: Partial<Look>, to: Partial<Look>) => () => {
		const isChanged = Object.entries(from).some(([key, value]) => sheet[key as keyof Look] !== value);
		const isTaken = to.name !== undefined && !isSheetName(to.name, namesBeside(document, sheet));
		if (isChanged || isTaken) return;
		if (to.name !== undefined) passedOver = document.renameSheet(sheet, to.name, passedOver);
		Object.assign(sheet, to);
		document.setSheets(document.sheets);
	};
	const make = change(before, look);
	document.change(editOf(view), { make, takeBack: change(look, before), place: { sheet } });
	return true;
}

function namesBeside(document: SheetDocument, sheet: Sheet): string[] {
	return document.sheets.filter((other) => other !== sheet).map(({ name }) => name);
}

function isTaken(name: string, sheets: readonly Sheet[]): boolean {
	return sheets.some((sheet) => sheet.name.toLowerCase() === name.toLowerCase());
}

/** Files may have names that nobody could give a sheet here. Their copies are called like them. */
function freeName({ sheets }: SheetDocument, start: string, first: number): string {
	for (let number = first; ; number++) if (!isTaken(start + number, sheets)) return start + number;
}

/** Each command is an edit of its own. */
export function editOf(view: SheetView): Edit {
	view.writing.stop();
	view.history.close();
	const edit = view.history.edit(SheetHistory.wholeSheets);
	view.history.close();
	return edit;
}

function positionIn(args: unknown): number | undefined {
	const position = argumentIn(args, 'Position');
	return Number.isInteger(position) ? Math.max(0, position as number) : undefined;
}
