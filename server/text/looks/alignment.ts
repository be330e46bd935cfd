/** Commands for how the lines of paragraphs stand between the margins. */

import type { TextView } from '../TextView';
import { selectedColumns, tableAt } from '../tables/tables';
import { formatParagraphs } from '../writing/editing';
import { type Alignment, alignCells, alignmentOf } from './paragraphLooks';

const names: Record<Alignment, string[]> = {
	left: ['LeftPara', 'CommonAlignLeft'],
	center: ['CenterPara', 'CommonAlignHorizontalCenter'],
	right: ['RightPara', 'CommonAlignRight'],
	justify: ['JustifyPara', 'CommonAlignJustified'],
};
/**
 * Pairs such as '.vyx:LeftPara' and 'left'. Commands and states are both made from them, so the
 * two names of an alignment do the same and are on together.
 */
const rows = Object.entries(names).flatMap(([alignment, commands]) =>
	commands.map((name) => [`.vyx:${name}`, alignment as Alignment] as const),
);

/** Where the selection begins. */
export function alignmentAt(view: TextView): Alignment {
	const paragraph = view.text.paragraphs[view.selection.from.paragraph];
	return alignmentOf(paragraph, selectedColumns(view, paragraph)[0]);
}

/** In tables only the cells that the selection touches. */
export function align(view: TextView, alignment: Alignment): void {
	// Decided for each paragraph, since a selection can hold table rows as well as plain
	// paragraphs.
	formatParagraphs(view, (paragraph) => {
		if (paragraph.columns) return alignCells(paragraph, selectedColumns(view, paragraph), alignment);
		const { isRightToLeft } = paragraph;
		// What the direction of the paragraph gives anyway is stored as nothing. Such a paragraph
		// has no alignment of its own and goes on following its direction when that changes.
		const isGiven = alignment === alignmentOf({ isRightToLeft });
		return { alignment: isGiven ? undefined : alignment };
	});
}

/** The rows of a table begin on the same side. */
function direct(view: TextView, isRightToLeft?: true): void {
	const { text, history, selection } = view;
	const { first = selection.to.paragraph, last = 0 } = tableAt(view) ?? {};
	// Widens the selection to the whole table. With rows 4 to 9 and a selection from 2 to 6, this
	// gives 2 to 9. Without a table, the defaults leave the selection as it is.
	const [from, to] = [Math.min(first, selection.from.paragraph), Math.max(last, selection.to.paragraph)];
	history.close();
	// Left to right is the absence of the mark: undefined takes it away, and false is never
	// stored.
	text.formatParagraphs(history.edit('paragraphs'), from, to, { isRightToLeft });
	history.close();
}

export const alignmentCommands: [name: string, run: (view: TextView) => void][] = [
	...rows.map(([name, alignment]): [string, (view: TextView) => void] => [
		name,
		(view) => align(view, alignment),
	]),
	['.vyx:ParaLeftToRight', (view) => direct(view)],
	['.vyx:ParaRightToLeft', (view) => direct(view, true)],
];

/**
 * Tells of the place where the selection begins, even if later paragraphs differ. Exactly one of
 * the two directions is on.
 */
export function alignmentStates(view: TextView): [name: string, isOn: boolean][] {
	const paragraph = view.text.paragraphs[view.selection.from.paragraph];
	const here = alignmentAt(view);
	return [
		...rows.map(([name, alignment]): [string, boolean] => [name, alignment === here]),
		['.vyx:ParaLeftToRight', !paragraph.isRightToLeft],
		['.vyx:ParaRightToLeft', paragraph.isRightToLeft === true],
	];
}
