/** Commands for how the lines of paragraphs stand between the margins. */

import { formatParagraphs } from './editing';
import { type Alignment, alignCells, alignmentOf } from './paragraphLooks';
import type { TextView } from './TextView';
import { selectedColumns } from './tables';

const names: Record<Alignment, string[]> = {
	left: ['LeftPara', 'CommonAlignLeft'],
	center: ['CenterPara', 'CommonAlignHorizontalCenter'],
	right: ['RightPara', 'CommonAlignRight'],
	justify: ['JustifyPara', 'CommonAlignJustified'],
};
/**
 * Pairs of command and alignment, such as '.vyx:LeftPara' with 'left'. Commands and states are
 * both built from them, so a name added above gets both. The assertion is needed because
 * Object.entries gives its keys as plain strings.
 */
const rows = Object.entries(names).flatMap(([alignment, commands]) =>
	commands.map((name) => [`.vyx:${name}`, alignment as Alignment] as const),
);

/** Where the selection begins. */
export function alignmentAt(view: TextView): Alignment {
	// In a row of a table the first selected column decides, even if the others stand differently.
	return alignmentOf(view.text.paragraphs[view.selection.from.paragraph], selectedColumns(view)[0]);
}

/** In tables only the cells that the selection touches. */
export function align(view: TextView, alignment: Alignment): void {
	const cells = selectedColumns(view);
	formatParagraphs(view, (paragraph) => {
		if (paragraph.columns) return alignCells(paragraph, cells, alignment);
		const { isRightToLeft } = paragraph;
		// Asked with the direction alone, alignmentOf tells how a paragraph stands when no
		// alignment is set. Choosing just that clears the setting, so the paragraph follows its
		// direction again if that changes later.
		const isGiven = alignment === alignmentOf({ isRightToLeft });
		return { alignment: isGiven ? undefined : alignment };
	});
}

export const alignmentCommands: [name: string, run: (view: TextView) => void][] = [
	...rows.map(([name, alignment]): [string, (view: TextView) => void] => [
		name,
		(view) => align(view, alignment),
	]),
	['.vyx:ParaLeftToRight', (view) => formatParagraphs(view, { isRightToLeft: undefined })],
	['.vyx:ParaRightToLeft', (view) => formatParagraphs(view, { isRightToLeft: true })],
];

export function alignmentStates(view: TextView): [name: string, isOn: boolean][] {
	const paragraph = view.text.paragraphs[view.selection.from.paragraph];
	// Compared with each pair below, so both names of one alignment are on together.
	const here = alignmentAt(view);
	return [
		...rows.map(([name, alignment]): [string, boolean] => [name, alignment === here]),
		['.vyx:ParaLeftToRight', !paragraph.isRightToLeft],
		['.vyx:ParaRightToLeft', paragraph.isRightToLeft === true],
	];
}
