/** Commands for how the lines of paragraphs stand between the margins. */

import { formatParagraphs } from './editing';
import { type Alignment, alignmentOf, type ParagraphLook } from './paragraphLooks';
import type { TextView } from './TextView';

const names: Record<Alignment, string[]> = {
	left: ['LeftPara', 'CommonAlignLeft'],
	center: ['CenterPara', 'CommonAlignHorizontalCenter'],
	right: ['RightPara', 'CommonAlignRight'],
	justify: ['JustifyPara', 'CommonAlignJustified'],
};
const rows = Object.entries(names).flatMap(([alignment, commands]) =>
	commands.map((name) => [`.vyx:${name}`, alignment as Alignment] as const),
);

export function align(view: TextView, alignment: Alignment): void {
	formatParagraphs(view, ({ isRightToLeft }) => {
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

export function alignmentStates(paragraph: ParagraphLook): [name: string, isOn: boolean][] {
	return [
		...rows.map(([name, alignment]): [string, boolean] => [name, alignment === alignmentOf(paragraph)]),
		['.vyx:ParaLeftToRight', !paragraph.isRightToLeft],
		['.vyx:ParaRightToLeft', paragraph.isRightToLeft === true],
	];
}
