/** The commands for how a sheet comes onto paper. Each sheet has its own pages. */

import { argumentIn } from '../../messages/arguments';
import { isPageChoice, lengthsIn, type PageChoice, paperIn } from '../../text/pageSetup';
import { usable } from '../../View';
import type { CellRange } from '../cells/addresses';
import type { SheetView } from '../SheetView';
import { editOf } from './sheetCommands';

export const pageCommands: [name: string, run: (view: SheetView, args?: unknown) => boolean][] = [
	[
		'.vyx:Orientation',
		(view, args) =>
			choosePages(view, { landscape: Number(String(argumentIn(args, 'isLandscape')) === 'true') }),
	],
	[
		'.vyx:TavloPageMargin',
		(view, args) => {
			// The order of these names is the order in which the lengths are taken apart below, so
			// Top becomes `upper` and Bottom becomes `lower`. Change both together.
			const sides = ['Left', 'Right', 'Top', 'Bottom'].map((side) => `Page.${side}Margin`);
			const [left, right, upper, lower] = lengthsIn(args, ...sides);
			return choosePages(view, { left, right, upper, lower });
		},
	],
	['.vyx:DefinePrintArea', (view) => printOnly(view, view.selections)],
	['.vyx:AddPrintArea', (view) => printOnly(view, [...view.sheet.pages.ranges, ...view.selections])],
	['.vyx:DeletePrintArea', (view) => printOnly(view, [])],
];

/** False for a paper that nobody here knows the size of. */
export function choosePaper(view: SheetView, args: unknown): boolean {
	// A paper that is not known is refused before `choosePages` runs, so no edit is made for it.
	const paper = paperIn(args);
	return paper !== undefined && choosePages(view, { paper });
}

export function choosePages(view: SheetView, choice: Partial<PageChoice>): boolean {
	// This has to come before `editOf`, which ends what the person is writing and closes the
	// history: a refused choice does neither.
	if (!isPageChoice(choice)) return false;
	const { document, sheet } = view;
	const edit = editOf(view);
	document.changeLook(() => sheet.pages.choose(edit, choice));
	return true;
}

/** All cells where none are named. */
export function printOnly(view: SheetView, ranges: readonly CellRange[]): boolean {
	const { document, sheet } = view;
	const edit = editOf(view);
	// No ranges means that everything is printed. The edit is kept with them, so `ranges` falls
	// back to an earlier choice as soon as this edit is undone.
	document.changeLook(() => sheet.pages.print(edit, ranges));
	return true;
}

export function pageStates({ sheet: { pages } }: SheetView): Record<string, string> {
	// The print area can be deleted only where one has been chosen.
	return { ...pages.states, '.vyx:DeletePrintArea': usable(pages.ranges.length > 0) };
}
