/** The margins that menus offer, and which of them the pages have now. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';

type Side = 'Top' | 'Left' | 'Bottom' | 'Right';

export interface MarginOption {
	title: string;
	icon: string;
	/** Inches. */
	details: Record<Side, number>;
}

/** In the order in which they are shown. */
export const pageMarginOptions: Record<string, MarginOption> = {
	normal: {
		title: _('Normal'),
		icon: 'pagemargin',
		details: { Top: 0.79, Left: 0.79, Bottom: 0.79, Right: 0.79 },
	},
	wide: { title: _('Wide'), icon: 'pagemarginwide', details: { Top: 1, Left: 2, Bottom: 1, Right: 2 } },
	narrow: {
		title: _('Narrow'),
		icon: 'pagemarginnarrow',
		details: { Top: 0.5, Left: 0.5, Bottom: 0.5, Right: 0.5 },
	},
};

/** The engine's commands take hundredths of a millimetre. */
export function inchesToHMM(inches: number): number {
	return Math.round(inches * 2540);
}

export function tavloPageMarginCommand({ Left, Right, Top, Bottom }: MarginOption['details']): string {
	const [left, right, top, bottom] = [Left, Right, Top, Bottom].map(inchesToHMM);
	// The engine wants types with the first and the third only.
	return `.vyx:TavloPageMargin?Page.LeftMargin:long=${left}&Page.RightMargin=${right}&Page.TopMargin:long=${top}&Page.BottomMargin=${bottom}`;
}

export function textPageMarginCommands({ Left, Right, Top, Bottom }: MarginOption['details']): string[] {
	const [left, right, upper, lower] = [Left, Right, Top, Bottom].map(inchesToHMM);
	return textMarginCommands({ left, right, upper, lower });
}

/** Hundredths of a millimetre. */
export type PageMargins = Record<'left' | 'right' | 'upper' | 'lower', number>;

/** They go together, and are undone together. */
export function textMarginCommands({ left, right, upper, lower }: PageMargins): string[] {
	return [
		`.vyx:PageLRMargin?Page.Left:long=${left}&Page.Right:long=${right}`,
		`.vyx:PageULMargin?Page.Upper:long=${upper}&Page.Lower:long=${lower}`,
	];
}

/** Empty when the pages of the spreadsheet have other margins, or none are known. */
export function currentTavloPageMarginId(): string {
	const { left, right, top, bottom } = marginsIn('.vyx:TavloPageMargin');
	return optionWith({ Left: left, Right: right, Top: top, Bottom: bottom });
}

/** The entry for the margins of the open document. Where the engine doesn't tell a text's margins, they count as normal. */
export function currentPageMarginId(): string {
	if (app.map.getDocType() === 'spreadsheet') return currentTavloPageMarginId();
	const [{ left, right }, { upper, lower }] = ['.vyx:PageLRMargin', '.vyx:PageULMargin'].map(marginsIn);
	if (left === undefined || upper === undefined) return Object.keys(pageMarginOptions)[0];
	return optionWith({ Left: left, Right: right, Top: upper, Bottom: lower });
}

function marginsIn(command: string): Record<string, number | undefined> {
	const state = app.map.stateChangeHandler.getItemValue(command);
	return typeof state === 'object' && state ? (state as Record<string, number>) : {};
}

/** The engine keeps lengths in other units, and gives them back a little off. */
const TOLERANCE = 2;

function optionWith(margins: Record<Side, number | undefined>): string {
	const isNear = ([side, inches]: [string, number]) =>
		Math.abs((margins[side as Side] ?? Number.NaN) - inchesToHMM(inches)) <= TOLERANCE;
	const found = Object.entries(pageMarginOptions).find(([, { details }]) =>
		Object.entries(details).every(isNear),
	);
	return found?.[0] ?? '';
}

/** The margins as plain entries, for menus of spreadsheets. */
export function tavloPageMarginMenuEntries(): DropdownEntry[] {
	return Object.entries(pageMarginOptions).map(([id, { title, icon, details }]) => ({
		id,
		text: title,
		img: icon,
		vyx: tavloPageMarginCommand(details),
	}));
}
