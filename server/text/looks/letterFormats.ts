/** How letters look, but for their colours: font, size, spacing, and marks that shut out each other. */

import { fontNames } from '../../layout/fonts';
import { sizeOfStyle } from '../../layout/lines';
import { argumentIn } from '../../messages/arguments';
import { Mark, recordedMarks, wholeFormat } from '../TextModel';
import type { TextView } from '../TextView';
import { changeMarks, marksAtCaret } from '../writing/editing';
import { isFontName, type LetterLook, limitSize, lookOf, withLook, withOwnOf } from './letterLooks';
import { rowOf } from './paragraphLooks';

/** Points, as the box above the document offers them, and as Grow and Shrink go through them. */
const sizes = [
	6, 7, 8, 9, 10, 10.5, 11, 12, 13, 14, 15, 16, 18, 20, 21, 22, 24, 26, 28, 32, 36, 40, 42, 44, 48, 54, 60,
	66, 72, 80, 88, 96,
];

/** What the client can offer: the sizes of each font. */
export const fontValues = Object.fromEntries(fontNames.map((name) => [name, sizes.map(String)]));

export function fontNameOf(marks: number): string {
	return lookOf(marks).font ?? fontNames[0];
}

/** Of letters with these marks where the selection begins. */
export function fontSizeAt({ text, selection }: TextView, marks: number): number {
	return lookOf(marks).size ?? sizeOfStyle(text.paragraphs[selection.from.paragraph].style);
}

/** Nothing when there can't be a font of that name. */
export function fontLook(name: unknown): LetterLook | undefined {
	const font = String(name).trim();
	return isFontName(font) ? { font: font === fontNames[0] ? undefined : font } : undefined;
}

/** "14", or "14 pt". */
export function sizeLook(size: unknown): LetterLook | undefined {
	const points = Number.parseFloat(String(size).replace(',', '.'));
	return points > 0 ? { size: limitSize(points) } : undefined;
}

export function setFontName(view: TextView, name: unknown): boolean {
	return setLook(view, fontLook(name));
}

export function setFontSize(view: TextView, size: unknown): boolean {
	return setLook(view, sizeLook(size));
}

function setLook(view: TextView, look: LetterLook | undefined): boolean {
	if (look) changeMarks(view, (marks) => withLook(marks, look));
	return look !== undefined;
}

export const largerSize = (size: number) => limitSize(sizes.find((larger) => larger > size) ?? size + 10);
export const smallerSize = (size: number) =>
	limitSize(sizes.findLast((smaller) => smaller < size) ?? size - 1);

/** Each letter goes on from its own size. */
function resize(view: TextView, next: (size: number) => number): void {
	changeMarks(view, (marks, style) =>
		withLook(marks, { size: next(lookOf(marks).size ?? sizeOfStyle(style)) }),
	);
}

function raise(view: TextView, mark: number): void {
	const isOn = (marksAtCaret(view) & mark) !== 0;
	const both = Mark.subscript | Mark.superscript;
	changeMarks(view, (marks) => (marks & ~both) | (isOn ? 0 : mark));
}

function setSpacing(view: TextView, args: unknown): boolean {
	const spacing = Number(argumentIn(args, 'Spacing'));
	if (!Number.isInteger(spacing) || Math.abs(spacing) > 1000) return false;
	changeMarks(view, (marks) => withLook(marks, { spacing }));
	return true;
}

/** Back to what the styles say. */
function clearFormat(view: TextView): void {
	const { text, history, hasSelection } = view;
	const { from, to } = view.selection;
	history.close();
	const edit = history.edit('clearing');
	text.formatParagraphs(edit, from.paragraph, to.paragraph, (paragraph) => ({
		...wholeFormat({ style: paragraph.style }),
		...rowOf(paragraph),
	}));
	text.changeMarks(edit, from, to, (marks) => withOwnOf(marks & recordedMarks, marks));
	history.close();
	view.chosenMarks = hasSelection ? undefined : 0;
}

/** For any text. */
export const letterFormats: [name: string, run: (view: TextView, args?: unknown) => unknown][] = [
	['.vyx:SubScript', (view) => raise(view, Mark.subscript)],
	['.vyx:SuperScript', (view) => raise(view, Mark.superscript)],
	['.vyx:CharFontName', (view, args) => setFontName(view, argumentIn(args, 'CharFontName.FamilyName'))],
	['.vyx:FontHeight', (view, args) => setFontSize(view, argumentIn(args, 'FontHeight.Height'))],
	['.vyx:Grow', (view) => resize(view, largerSize)],
	['.vyx:Shrink', (view) => resize(view, smallerSize)],
	['.vyx:Spacing', setSpacing],
	['.vyx:ResetAttributes', clearFormat],
];
