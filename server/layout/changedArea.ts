/** Finds out what looks different after a change, so that no more than that is drawn again. */

import { sliceRuns } from '../text/TextModel';
import { type Block, LINE_WIDTH, type Line, lettersOf, OVERHANG } from './lines';

interface Rows {
	top: number;
	bottom: number;
}

/** A rectangle of the document by its sides. */
export interface Area extends Rows {
	left: number;
	right: number;
}

/** A line as it stood at one time. */
export interface PlacedLine extends Rows {
	block: Block;
	line: Line;
}

/** Compares the lines of the changed paragraphs before and after; `moved` is what has moved behind them. */
export function changedArea(
	before: PlacedLine[],
	after: PlacedLine[],
	moved: Rows | undefined,
	textLeft: number,
): Area | undefined {
	const shorter = Math.min(before.length, after.length);
	let start = 0;
	while (start < shorter && isSame(before[start], after[start])) start++;
	let end = 0;
	while (end < shorter - start && isSame(before.at(-1 - end)!, after.at(-1 - end)!)) end++;
	const gone = before.slice(start, before.length - end);
	const come = after.slice(start, after.length - end);

	const rows: Rows[] = [...gone, ...come, ...(moved ? [moved] : [])];
	if (!rows.length) return undefined;
	const isOneLine = gone.length === 1 && come.length === 1 && gone[0].top === come[0].top && !moved;
	const [left, right] = isOneLine ? changedPart(gone[0], come[0]) : [0, LINE_WIDTH];
	return {
		left: Math.floor(textLeft + left) - OVERHANG,
		right: Math.ceil(textLeft + right) + OVERHANG,
		top: rows.reduce((top, row) => Math.min(top, row.top), Number.POSITIVE_INFINITY) - OVERHANG,
		bottom: rows.reduce((bottom, row) => Math.max(bottom, row.bottom), 0) + OVERHANG,
	};
}

function isSame(a: PlacedLine, b: PlacedLine): boolean {
	return a.top === b.top && a.bottom === b.bottom && lookOf(a) === lookOf(b);
}

function lookOf({ block, line }: PlacedLine): string {
	const runs = [...sliceRuns(block.paragraph.runs, line.start, line.end)];
	return runs.map(({ text, marks }) => marks + text).join('\n');
}

/** From where to where two states of a line differ. */
function changedPart(before: PlacedLine, after: PlacedLine): [left: number, right: number] {
	const [gone, come] = [before, after].map(({ block, line }) => [...lettersOf(block, line)]);
	const same = come.findIndex(
		({ character, marks }, i) => character !== gone[i]?.character || marks !== gone[i]?.marks,
	);
	const left = (same < 0 ? come.at(-1)?.right : come[same].left) ?? 0;
	return [left, Math.max(left, gone.at(-1)?.right ?? 0, come.at(-1)?.right ?? 0)];
}
