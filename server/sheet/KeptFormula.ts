/** A formula that goes on naming the same cells when others are put in or taken out around them, on whichever sheet. */

import { columnName } from '../../src/geometry/sheet/columnName';
import { type CellRange, nameOfRange } from './addresses';
import { type Reference, referencesIn } from './formulas';
import { type Axes, KeptCells } from './KeptCells';

export class KeptFormula {
	private readonly references: (Reference & { cells: KeptCells })[];

	constructor(
		private readonly formula: string,
		/** Without a name, its own. */
		sheetFor: (name?: string) => Axes | undefined,
	) {
		this.references = referencesIn(formula).flatMap((reference) => {
			const sheet = sheetFor(reference.sheet);
			return sheet ? { ...reference, cells: new KeptCells(sheet, reference.range) } : [];
		});
	}

	get text(): string {
		return withCells(this.formula, this.references, ({ cells }) => cells.range);
	}
}

/** The formula with the names of other cells in their places. Cells that are gone have none. */
export function withCells<Named extends Reference>(
	formula: string,
	references: readonly Named[],
	cellsFor: (reference: Named) => CellRange | undefined,
): string {
	let text = '';
	let end = 0;
	for (const reference of references) {
		const { from, to, range } = reference;
		text += formula.slice(end, from) + renamed(formula.slice(from, to), range, cellsFor(reference));
		end = to;
	}
	return text + formula.slice(end);
}

/** "$" and the sheet stay as they were written. */
function renamed(name: string, before: CellRange, now?: CellRange): string {
	if (!now) return '#REF!';
	if (nameOfRange(now) === nameOfRange(before)) return name;
	const [sheet] = /^(?:.*[.!])?/s.exec(name)!;
	const ends = [now.first, now.last];
	const cells = name
		.slice(sheet.length)
		.split(':')
		.map((end, i) =>
			end.replace(/[a-z]+/i, columnName(ends[i].column)).replace(/\d+/, String(ends[i].row + 1)),
		);
	return sheet + cells.join(':');
}
