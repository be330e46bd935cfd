/** How far in from the margins a paragraph stands, and its tab stops. The rulers show both and change them. */

import type { ParagraphIndents } from '../../src/protocol/rulers';
import { argumentIn } from '../messages/arguments';
import { formatParagraphs } from './editing';
import type { TextView } from './TextView';

/** Hundredths of a millimetre. The tab stops are in their order. */
export interface Indents extends ParagraphIndents {
	tabStops: readonly number[];
}

export const noIndents: Indents = { left: 0, right: 0, firstLine: 0, tabStops: [] };

/** Of the paragraph that the selection begins in. */
export function indentsAt({ text, selection }: TextView): Indents {
	return text.paragraphs[selection.from.paragraph].indents ?? noIndents;
}

/** As a line of a stored text begins that has some: "<p left=1000 tabs=500,2500>". */
export function writeIndents({ tabStops, ...lengths }: Indents): string {
	const members = Object.entries({ ...lengths, tabs: tabStops.join() }).filter(([, value]) => value);
	return members.length ? `<p ${members.map(([name, value]) => `${name}=${value}`).join(' ')}>` : '';
}

export function readIndents(line: string): { indents?: Indents; rest: string } {
	const [sign, members] = /^<p((?: \w+=[-\d,]+)+)>/.exec(line) ?? [];
	if (!sign) return { rest: line };
	const values = Array.from(members.matchAll(/(\w+)=(\S+)/g), ([, name, value]) => [name, value]);
	const { tabs = '', ...lengths } = Object.fromEntries(values);
	const { left, right, firstLine } = Object.assign({}, noIndents, lengths);
	const tabStops = tabs ? tabs.split(',') : [];
	return { indents: limit([left, right, firstLine], tabStops), rest: line.slice(sign.length) };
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

type IndentCommand = [name: string, run: (view: TextView, args?: unknown) => boolean];

export const indentCommands: IndentCommand[] = [
	[
		'.vyx:LeftRightParaMargin',
		(view, args) => {
			const lengths = ['Left', 'Right', 'FirstLine'].map((name) => argumentIn(args, name));
			return change(view, limit(lengths, [...indentsAt(view).tabStops]));
		},
	],
	[
		'.vyx:TabStops',
		(view, args) => {
			const { left, right, firstLine } = indentsAt(view);
			const positions = String(argumentIn(args, 'Positions') ?? '').split(',');
			return change(view, limit([left, right, firstLine], positions.filter(Boolean)));
		},
	],
	['.vyx:IncrementIndent', (view) => shift(view, STEP)],
	['.vyx:DecrementIndent', (view) => shift(view, -STEP)],
];

/** By which menus and buttons move paragraphs. */
const STEP = 1250;

function shift(view: TextView, by: number): boolean {
	const { left, right, firstLine, tabStops } = indentsAt(view);
	return change(view, limit([left + by, right, firstLine], [...tabStops]));
}

function change(view: TextView, indents: Indents | undefined): boolean {
	if (indents) formatParagraphs(view, { indents });
	return indents !== undefined;
}
