/** How far in from the margins a paragraph stands, and its tab stops. The rulers show both and change them. */

import type { ParagraphIndents } from '../../../src/protocol/rulers';
import { argumentIn } from '../../messages/arguments';
import type { TextView } from '../TextView';
import { formatParagraphs } from '../writing/editing';
import { moveInList } from './lists';

/** Hundredths of a millimetre. The tab stops are in their order. */
export interface Indents extends ParagraphIndents {
	tabStops: readonly number[];
}

export const noIndents: Indents = { left: 0, right: 0, firstLine: 0, tabStops: [] };

/** Of the paragraph that the selection begins in. */
export function indentsAt({ text, selection }: TextView): Indents {
	return text.paragraphs[selection.from.paragraph].indents ?? noIndents;
}

/** By the names that they have in a stored text; those without a value aren't written. */
export function writeIndents({ tabStops, ...lengths }: Indents): Record<string, unknown> {
	return { ...lengths, tabs: tabStops.join() };
}

export function readIndents(members: Partial<Record<string, string>>): Indents | undefined {
	const { left = 0, right = 0, firstLine = 0, tabs } = members;
	if (!left && !right && !firstLine && !tabs) return undefined;
	return limit([left, right, firstLine], tabs?.split(',') ?? []);
}

/** Nothing stands outside the margins. */
function limit(lengths: unknown[], tabStops: unknown[]): Indents | undefined {
	const [left, right, firstLine] = lengths.map((length) => Math.round(Number(length)));
	const stops = tabStops.map((stop) => Math.round(Number(stop)));
	if (![left, right, firstLine, ...stops].every(Number.isSafeInteger)) return undefined;
	return {
		left: Math.max(0, left),
		right: Math.max(0, right),
		firstLine: Math.max(-Math.max(0, left), firstLine),
		tabStops: [...new Set(stops)].filter((stop) => stop > 0).sort((a, b) => a - b),
	};
}

type IndentCommand = [name: string, run: (view: TextView, args?: unknown) => unknown];

export const indentCommands: IndentCommand[] = [
	[
		'.vyx:LeftRightParaMargin',
		(view, args) => {
			const [left, right, firstLine] = ['Left', 'Right', 'FirstLine'].map((name) =>
				Number(argumentIn(args, name)),
			);
			return changeIndents(view, () => ({ left, right, firstLine }));
		},
	],
	[
		'.vyx:TabStops',
		(view, args) => {
			const positions = String(argumentIn(args, 'Positions') ?? '').split(',');
			const tabStops = positions.filter(Boolean).map(Number);
			return changeIndents(view, () => ({ tabStops }));
		},
	],
	['.vyx:IncrementIndent', (view) => shift(view, STEP)],
	['.vyx:DecrementIndent', (view) => shift(view, -STEP)],
];

/** By which menus and buttons move paragraphs. */
const STEP = 1250;

/** Items of lists go to another level. */
function shift(view: TextView, by: number): void {
	if (moveInList(view, Math.sign(by))) return;
	changeIndents(view, ({ left }) => ({ left: left + by }));
}

/** Of each paragraph that is selected. What isn't named stays as it is. False for what are no lengths. */
export function changeIndents(view: TextView, change: (indents: Indents) => Partial<Indents>): boolean {
	const changed = (indents: Indents) => {
		const { left, right, firstLine, tabStops } = { ...indents, ...change(indents) };
		return limit([left, right, firstLine], [...tabStops]);
	};
	if (!changed(noIndents)) return false;
	formatParagraphs(view, ({ indents = noIndents }) => ({ indents: changed(indents) }));
	return true;
}
