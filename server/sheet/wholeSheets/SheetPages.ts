/** How a sheet comes onto paper: its pages, as texts have them too, and the cells that are printed. */

import { PageSetup, usualPages } from '../../text/pageSetup';
import type { Edit } from '../../undo/edits';
import type { CellRange } from '../cells/addresses';
import { type Axes, KeptCells } from '../cells/KeptCells';

/** What is made smaller until it goes onto one page: nothing, all columns, or all columns and rows. */
export const Fit = { none: 0, columns: 1, all: 2 } as const;

/** The margins that the menus call normal. */
const MARGIN = 2007;
const usual = { ...usualPages, left: MARGIN, right: MARGIN, upper: MARGIN, lower: MARGIN, fit: Fit.none };

export class SheetPages extends PageSetup {
	private readonly printed: { edit: Edit; cells: readonly KeptCells[] }[] = [];

	constructor(private readonly sheet: Axes) {
		super(usual);
	}

	/** None where all cells are. */
	get ranges(): CellRange[] {
		const { cells = [] } = this.printed.findLast(({ edit }) => !edit.undone) ?? {};
		return cells.flatMap(({ range }) => range ?? []);
	}

	print(edit: Edit, ranges: readonly CellRange[]): void {
		this.printed.push({ edit, cells: ranges.map((range) => new KeptCells(this.sheet, range)) });
	}

	override isChangedBy(edit: Edit): boolean {
		return super.isChangedBy(edit) || this.printed.some((change) => change.edit === edit);
	}

	override get states(): Record<string, string> {
		const { paper, landscape, left, right, upper: top, lower: bottom } = this.chosen;
		return {
			'.vyx:TavloPageSize': String(paper),
			'.vyx:Orientation': landscape ? 'isLandscape' : 'isPortrait',
			'.vyx:TavloPageMargin': JSON.stringify({ left, right, top, bottom }),
		};
	}
}
