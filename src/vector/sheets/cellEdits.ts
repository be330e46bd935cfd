/** Texts that are being written in cells: how one begins, and where it stands once letters have been laid on it. */

import type { ColoredRectangle, Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import type { CellPosition, CellText } from '../../protocol/vectors/sheets';
import type { TextMeasurer } from '../typing/TextMeasurer';
import { TextRun } from '../typing/TextRun';
import { type SheetVectorData, tavloBlockKey } from './blocks';
import { readNumber } from './numbers';

export interface CellAddress {
	column: number;
	row: number;
}

/** Behind what is written; the client's colours turn it dark where sheets are. */
export const PAPER = '#FFFFFF';
/** A line of the grid, in twips. */
const LINE = 15;

/** The place for letters, with the look of the cell; nothing where that isn't known. `height` is the cell's, in twips. */
export function emptyCellText(
	{ plainText, blocks, blockRows, blockColumns }: SheetVectorData,
	{ column, row }: CellAddress,
	height: number,
): RunPrimitive | undefined {
	const block = blocks.get(tavloBlockKey(Math.floor(row / blockRows), Math.floor(column / blockColumns)));
	if (!plainText || !block) return undefined;
	const { run: plain, left, above } = plainText;
	const texts = (block.rows.get(row)?.content.layers?.text ?? []) as readonly CellText[];
	const own = lastRunIn(texts.find((cell) => cell.column === column && cell.row === row)?.children);
	const size = own?.fontSize ?? plain.fontSize ?? 0;
	const [, offset] = (own?.matrix?.[5] ?? [row, height - above]) as unknown as CellPosition;
	const scale = size / (plain.fontSize || size || 1);
	const { advances: _, backdrop: __, ...look } = own ?? plain;
	return {
		...look,
		...{ text: '', textPosition: 0, textLength: 0, paragraph: 0 },
		lineAscent: (plain.lineAscent ?? 0) * scale,
		lineHeight: (plain.lineHeight ?? 0) * scale,
		matrix: [size, 0, 0, size, left, offset],
	};
}

/** Text stands at the bottom of its cell, so the last line is where one alone would be. */
function lastRunIn(primitives: readonly Primitive[] = []): RunPrimitive | undefined {
	for (const primitive of primitives.toReversed()) {
		const run = TextRun.isTextRun(primitive) ? primitive : lastRunIn(primitive.children);
		if (run) return run;
	}
	return undefined;
}

/**
 * Puts the lines where the server will have them in a cell of this width: numbers at the right, other text at the left,
 * unless the cell says something else. What reaches over the cells behind covers them.
 */
export function alignCellText(
	primitives: Primitive[],
	{ width, padding }: { width: number; padding: number },
	measurer: TextMeasurer,
): void {
	const runs = TextRun.collect(primitives);
	const lines = Map.groupBy(runs, ({ paragraph }) => paragraph);
	const isNumber = lines.size === 1 && !Number.isNaN(readNumber(runs[0].text));
	const grounds: Primitive[] = [];
	for (const line of lines.values()) {
		const [{ primitive, localBaseline, lineAscent, lineHeight }] = line;
		const { align = isNumber ? 'right' : 'left' } = primitive;
		const start = Math.min(...line.map(({ localX }) => localX));
		const length = Math.max(...line.map((run) => run.localX + run.width(measurer))) - start;
		const free = Math.max(0, width - 2 * padding - length);
		const left = padding + (align === 'right' ? free : align === 'center' ? free / 2 : 0);
		if (left !== start) for (const run of line) run.shift(left - start);
		const [right, top] = [left + length, localBaseline - lineAscent];
		if (right <= width) continue;
		const bounds = [width - LINE, top, right + LINE, top + lineHeight - LINE];
		grounds.push({ type: 'filledRectangle', bounds, color: PAPER } as ColoredRectangle);
	}
	const others = primitives.filter(({ type }) => type !== 'filledRectangle');
	primitives.splice(0, primitives.length, ...grounds, ...others);
}

/**
 * A sheet that runs from right to left is drawn turned over, and each of its runs is turned back. So the runs of a line stand
 * there from its end to its beginning. This takes them to where they are read, and from there to where they stand.
 */
export function turnCellText(primitives: readonly Primitive[], measurer: TextMeasurer): Primitive[] {
	const turned = primitives.map((primitive) => ({ ...primitive }));
	for (const line of Map.groupBy(TextRun.collect(turned), ({ paragraph }) => paragraph).values()) {
		const ends = sumOfEnds(line, measurer);
		for (const run of line) {
			const by = ends - 2 * run.localX - run.width(measurer);
			if (by) run.shift(by);
		}
	}
	return turned;
}

/** Where a caret is seen there that would else stand at `x`. */
export function turnedCaret(
	x: number,
	primitives: readonly Primitive[],
	paragraph: number | undefined,
	measurer: TextMeasurer,
): number {
	const line = TextRun.collect(primitives).filter((run) => run.paragraph === paragraph);
	return line.length ? sumOfEnds(line, measurer) - x : x;
}

function sumOfEnds(line: readonly TextRun[], measurer: TextMeasurer): number {
	const ends = line.map((run) => run.localX + run.width(measurer));
	return Math.min(...line.map(({ localX }) => localX)) + Math.max(...ends);
}
