/** Finds out what looks different after a change, so that no more than that is drawn again. */

import { type Band, type Line, lettersOf, OVERHANG } from './lines';

/** A rectangle of the document by its sides. */
export interface Area {
	left: number;
	right: number;
	top: number;
	bottom: number;
}

/** Of the sign that some see at the end of a paragraph, in parts of the letters' size. */
const SIGN_WIDTH = 0.46;

/** Compares the lines of the changed paragraphs. Others have moved behind them, down to `movedTo`, if any have. */
export function changedArea(
	before: readonly Line[],
	after: readonly Line[],
	movedTo: number,
): Area | undefined {
	const shorter = Math.min(before.length, after.length);
	let start = 0;
	while (start < shorter && isSame(before[start], after[start])) start++;
	let end = 0;
	while (end < shorter - start && isSame(before.at(-1 - end)!, after.at(-1 - end)!)) end++;
	const gone = before.slice(start, before.length - end);
	const come = after.slice(start, after.length - end);
	const changed = gone.concat(come);
	if (!changed.length) return undefined;

	const isOneLine =
		gone.length === 1 &&
		come.length === 1 &&
		gone[0].top === come[0].top &&
		gone[0].height === come[0].height &&
		gone[0].cell?.row.height === come[0].cell?.row.height &&
		haveSamePlace(gone[0], come[0]) &&
		!movedTo;
	const overhang = changed.reduce((most, { letters }) => Math.max(most, letters.size / 8), OVERHANG);
	const [left, right] = isOneLine ? changedPart(gone[0], come[0]) : wholeWidth(changed[0].room);
	return {
		left: Math.floor(left - overhang),
		right: Math.ceil(right + overhang),
		top: changed.reduce((top, line) => Math.min(top, bandOf(line).top), Number.POSITIVE_INFINITY) - OVERHANG,
		bottom: changed.reduce((bottom, line) => Math.max(bottom, bandOf(line).bottom), movedTo) + OVERHANG,
	};
}

/** From margin to margin: other lines may not be indented. */
function wholeWidth({ page }: Line['room']): [left: number, right: number] {
	return [page.left, page.right];
}

export function bottomOf({ top, height }: Line): number {
	return top + height;
}

/** From where to where it fills its page. Beside a line in a table there are the other cells of its row. */
export function bandOf({ top, height, cell }: Line): Band {
	return cell ? { top: cell.row.top, bottom: cell.row.top + cell.row.height } : { top, bottom: top + height };
}

function isSame(a: Line, b: Line): boolean {
	return (
		a.top === b.top &&
		a.cell?.row.height === b.cell?.row.height &&
		a.height === b.height &&
		a.metrics === b.metrics &&
		lookOf(a) === lookOf(b) &&
		haveSamePlace(a, b)
	);
}

function haveSamePlace(a: Line, b: Line): boolean {
	return (
		a.room.start === b.room.start &&
		a.room.right === b.room.right &&
		a.room.stretch === b.room.stretch &&
		a.room.tabStops.join() === b.room.tabStops.join() &&
		a.label === b.label &&
		a.columns === b.columns &&
		a.borders === b.borders &&
		a.ground === b.ground
	);
}

function lookOf({ runs }: Line): string {
	return runs.map(({ text, marks }) => marks + text).join('\n');
}

/** From where to where two states of a line differ. */
function changedPart(before: Line, after: Line): [left: number, right: number] {
	// There a new letter moves others on both sides.
	if (before.levels || after.levels) return [after.room.page.left, after.room.page.right];
	const [gone, come] = [[...lettersOf(before)], [...lettersOf(after)]];
	const same = come.findIndex(
		({ character, marks }, i) => character !== gone[i]?.character || marks !== gone[i]?.marks,
	);
	const left = (same < 0 ? come.at(-1)?.right : come[same].left) ?? after.room.start;
	const right = Math.max(left, gone.at(-1)?.right ?? 0, come.at(-1)?.right ?? 0);
	return [left, right + SIGN_WIDTH * after.metrics.size];
}
