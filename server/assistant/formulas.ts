/** Formulas that the stand-in writes into a sheet, once people agree. They stay with the cell they were asked for. */

import type { Dependency } from '../../src/protocol/formulaChain';
import { tellViews } from '../reports';
import { nameOf, nameOfRange, onlyCell, readName } from '../sheet/cells/addresses';
import { KeptCells } from '../sheet/cells/KeptCells';
import { type Cell, cellAskedAbout, dependenciesOf } from '../sheet/formulas/formulaChain';
import { placeForSum } from '../sheet/formulas/formulaCommands';
import { writeReference } from '../sheet/formulas/formulas';
import { KeptFormula } from '../sheet/formulas/KeptFormula';
import { SheetHistory } from '../sheet/SheetHistory';
import type { SheetView } from '../sheet/SheetView';
import { type Answer, AssistantError, REJECTED, type Request } from './Request';

/** Of the numbers above the cell, or of those that are selected. */
export async function sumUp(request: Request, wish: string): Promise<Answer> {
	// Checked before the place is looked for, so readers get the refusal even where there would be
	// nothing to sum up.
	request.checkRight();
	const view = request.view as SheetView;
	const { at, range } = placeForSum(view);
	const cell = { sheet: view.sheet, at };
	if (!range) return { content: `There are no numbers above ${linkTo(cell)} or before it.` };
	// Only the whole word counts, in capitals or not. Every other wish gets a sum, such as
	// =SUM(A2:A3) for numbers in A2 and A3.
	const name = /\baverage\b/i.test(wish) ? 'AVERAGE' : 'SUM';
	const written = await setFormula(request, cell, `=${name}(${nameOfRange(range)})`);
	return { content: written ? `${linkTo(written)} has the formula now.` : request.say(REJECTED) };
}

/**
 * Finds the cause first, then offers to wrap the formula so that it shows 0 instead of the error.
 * The cause is told even when people decline the change.
 */
export async function diagnose(request: Request): Promise<Answer> {
	const view = request.view as SheetView;
	// A cell named in the question goes before the cursor, which may have moved since.
	const cell = cellAskedAbout(view, request.question) ?? { sheet: view.sheet, at: view.cursor };
	const { sheet, at } = cell;
	const error = sheet.errorAt(at);
	if (!error) return { content: `${linkTo(cell)} has no formula with an error.` };
	// This has to come before the change, as afterwards the cell has no error left to trace.
	const cause = causeOf(view, cell, error);
	// The equals sign is cut off before wrapping: =B3+1 becomes =IFERROR(B3+1,0).
	const formula = `=IFERROR(${sheet.textAt(at).slice(1)},0)`;
	const written = await setFormula(request, cell, formula, cause);
	const outcome = written
		? `${linkTo(written)} shows 0 now where it can't be worked out.`
		: request.say(REJECTED);
	return { content: `${cause}\n\n${outcome}` };
}

/** Gives where the cell is then; nothing when people don't want it. */
async function setFormula(
	request: Request,
	{ sheet, at }: Cell,
	formula: string,
	reason?: string,
): Promise<Cell | undefined> {
	request.checkRight();
	if (sheet.isProtected)
		throw new AssistantError('sheetProtected', '', 'This sheet is protected. The menu of its tab ends that.');
	const { document, history } = request.view as SheetView;
	// A reference without a sheet means the sheet of the cell, not the one that the view happens
	// to show.
	const keep = (text: string) =>
		new KeptFormula(text, (name) => (name === undefined ? sheet : document.sheetNamed(name)));
	// Both texts are kept while people decide, so that they follow rows that move. With a row put
	// in above, =B3+1 is compared and written as =B4+1; plain strings would look like somebody's
	// change.
	const [before, wanted] = [sheet.textAt(at), formula].map(keep);
	const place = new KeptCells(sheet, onlyCell(at));
	const summary = `Put \`${formula}\` into ${linkTo({ sheet, at })}`;
	// Others can go on editing during this wait. What was read before may be out of date, so
	// everything below looks again.
	if (!(await request.approve('set_cell_formula', reason ? `${reason}\n\n${summary}` : summary))) {
		return undefined;
	}
	// The right to write may have been lost during the wait.
	request.checkRight();
	// Where the cell has moved to, or nothing if it is gone.
	const now = place.range?.first;
	// People have agreed to a change of what was there.
	if (!now || !document.isVisible(sheet) || sheet.isOpen(now) || sheet.textAt(now) !== before.text) {
		throw new AssistantError('cellChanged', '', 'Somebody has changed the cell meanwhile. Please ask again.');
	}
	// Closing before and after the edit makes it a step of its own, so one undo takes back the
	// formula and nothing else.
	history.close();
	// The sheet that the view shows may be another one, and protected.
	const edit = history.edit(SheetHistory.wholeSheets);
	// The index is looked up only now, since sheets may have changed their order meanwhile.
	document.writeCells(edit, document.sheets.indexOf(sheet), [[now, wanted.text]]);
	history.close();
	tellViews(document, request.view, false);
	return { sheet, at: now };
}

/** For the panel, where a press leads to the cell. */
function linkTo({ sheet, at }: Cell): string {
	const target = writeReference({ sheet: sheet.name, range: onlyCell(at) });
	// Round brackets and apostrophes are left alone by encodeURIComponent, but a closing bracket
	// would end the link early. They are therefore encoded by hand: "(" becomes %28.
	return `[${nameOf(at)}](cell://${encodeURIComponent(target).replace(/[()']/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`)})`;
}

/** Which cell is at fault: the last formula on the way to the error, or what that reads and can't use. */
function causeOf(view: SheetView, cell: Cell, error: string): string {
	// Goes down from formula to formula as long as one that is read has an error itself. From B4
	// with =B3+1 it gets to B3 with =A2/B2, and stops there because A2 and B2 are plain values.
	let faulty = cell;
	let dependencies = dependenciesOf(view, cell);
	for (;;) {
		// The cells within a range count as read directly, so a failing formula among them is
		// found too.
		const next = dependencies.flatMap((entry) => [
			entry,
			...(entry.type === 'range' ? (entry.dependencies ?? []) : []),
		]);
		const inner = next.find((entry) => entry.type === 'formula' && entry.error);
		if (!inner) break;
		// If the cell can't be found, the last one that could be is blamed.
		faulty = cellOf(view, inner) ?? faulty;
		dependencies = inner.dependencies ?? [];
	}
	const culprit = dependencies.find((entry) => isUseless(entry, error));
	const read = culprit && cellOf(view, culprit);
	if (!read) return `${linkTo(faulty)} is at fault: its formula gives ${error}.`;
	const what = culprit.type === 'string' ? 'is a text' : culprit.type === 'empty' ? 'is empty' : 'is 0';
	return `${linkTo(read)} is at fault: it ${what}, and so ${linkTo(faulty)} gives ${error}.`;
}

/**
 * For a division, an empty cell counts as 0, but a text doesn't. For #VALUE! only texts are to
 * blame. With other errors nothing is, and the formula itself is named.
 */
function isUseless({ type, value }: Dependency, error: string): boolean {
	if (error === '#DIV/0!')
		return type === 'empty' || (type !== 'string' && value !== undefined && Number(value) === 0);
	return error === '#VALUE!' && type === 'string';
}

/**
 * Gives nothing if either the sheet or the address can't be resolved.
 */
function cellOf({ document }: SheetView, { sheet: name = '', address = '' }: Dependency): Cell | undefined {
	const [sheet, at] = [document.sheetNamed(name), readName(address)];
	return sheet && at && { sheet, at };
}
