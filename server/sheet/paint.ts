/** Paints part of a sheet: only the cells that it shows, whatever the sheet's length. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { RawRectangle } from '../../src/protocol/rectangles';
import { ASCENT, DESCENT, fontOf } from '../layout/fonts';
import type { PaintArea } from '../OpenDocument';
import { type Address, type CellRange, cellsIn } from './addresses';
import { referencesIn } from './formulas';
import { FONT_SIZE, marksOf, ROW_HEIGHT, type Sheet, widthOfText } from './Sheet';

const GRID = '#dcdfe3';
/** A text goes on over the empty cells behind its own, up to so many. */
export const OVERFLOW = 8;

interface Strip {
	colour: string;
	area: RawRectangle;
}

export function paintSheet(
	context: SKRSContext2D,
	sheet: Sheet,
	area: Omit<PaintArea, 'part' | 'mode'>,
): void {
	const { x, y, width, height, pixelsPerTwip } = area;
	const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
	const first = sheet.cellAt(x / pixelsPerTwip, y / pixelsPerTwip);
	const last = sheet.cellAt((x + width) / pixelsPerTwip, (y + height) / pixelsPerTwip);
	const baseline = baselineAt(pixelsPerTwip);
	context.translate(-x, -y);
	context.fillStyle = 'white';
	context.fillRect(x, y, width, height);
	context.fontKerning = 'none';
	context.fillStyle = GRID;
	for (let column = first.column; column <= last.column; column++) {
		context.fillRect(toPixels(sheet.leftOf(column + 1)) - 1, y, 1, height);
	}
	for (let row = first.row; row <= last.row; row++) {
		context.fillRect(x, toPixels((row + 1) * ROW_HEIGHT) - 1, width, 1);
	}
	for (const cell of cellsIn({ first, last })) {
		const fill = sheet.tables.fillAt(cell);
		if (!fill) continue;
		// With the lines of the grid at its right and below.
		const [left, top, width, height] = sheet.areaOf(cell);
		const [right, bottom] = [left + width, top + height].map(toPixels);
		context.fillStyle = `#${fill}`;
		context.fillRect(toPixels(left), toPixels(top), right - toPixels(left), bottom - toPixels(top));
	}
	for (let row = first.row; row <= last.row; row++) {
		const [top, bottom] = [toPixels(row * ROW_HEIGHT), toPixels((row + 1) * ROW_HEIGHT)];
		/** The next cell to the right with a content, where the text before it ends. */
		let next = last.column + 1;
		for (let column = last.column; column >= Math.max(0, first.column - OVERFLOW); column--) {
			const at = { column, row };
			const text = sheet.shownAt(at);
			if (!text) continue;
			const [left, right, end] = [column, column + 1, next].map((edge) => toPixels(sheet.leftOf(edge)));
			next = column;
			context.save();
			context.beginPath();
			context.rect(left, top, end - 1 - left, bottom - top - 1);
			context.clip();
			context.font = fontOf(marksOf(at), FONT_SIZE * pixelsPerTwip);
			const textLeft = toPixels(sheet.textLeftOf(at));
			const textRight = textLeft + context.measureText(text).width;
			const fill = sheet.tables.fillAt(at);
			context.fillStyle = 'white';
			// No line of the grid crosses the text.
			if (!fill && textRight > right) context.fillRect(right - 1, top, textRight - right + 2, bottom - top);
			context.fillStyle = fill && isDark(fill) ? 'white' : 'black';
			context.fillText(text, textLeft, top + baseline);
			context.restore();
		}
	}
	paintBorders(context, sheet, { first, last }, toPixels);
	for (const at of sheet.openCells) paintOpenCell(context, sheet, at, pixelsPerTwip);
}

/** The text that somebody is writing lies over the cells behind it. Names of cells have their colours there. */
function paintOpenCell(context: SKRSContext2D, sheet: Sheet, at: Address, pixelsPerTwip: number): void {
	const text = sheet.textAt(at);
	const [left, top, width, height] = sheet.areaOf(at).map((length) => length * pixelsPerTwip);
	const placeOf = (offset: number) =>
		(sheet.textLeftOf(at) + widthOfText(text.slice(0, offset), marksOf(at))) * pixelsPerTwip;
	context.fillStyle = 'white';
	context.fillRect(left, top, Math.max(width, placeOf(text.length) - left) - 1, height - 1);
	context.font = fontOf(marksOf(at), FONT_SIZE * pixelsPerTwip);
	let written = 0;
	const write = (end: number, colour: string) => {
		context.fillStyle = colour;
		context.fillText(text.slice(written, end), placeOf(written), top + baselineAt(pixelsPerTwip));
		written = end;
	};
	for (const { from, to, colour } of referencesIn(text)) {
		write(from, 'black');
		write(to, `#${colour}`);
	}
	write(text.length, 'black');
}

/** Below the upper edge of a row. */
function baselineAt(pixelsPerTwip: number): number {
	return Math.round(((ROW_HEIGHT - (ASCENT + DESCENT) * FONT_SIZE) / 2 + ASCENT * FONT_SIZE) * pixelsPerTwip);
}

/** Over the grid and the texts. Corners are closed, and the gaps of double lines go on around them. */
function paintBorders(
	context: SKRSContext2D,
	sheet: Sheet,
	{ first, last }: CellRange,
	toPixels: (twips: number) => number,
): void {
	const [lines, gaps]: Strip[][] = [[], []];
	const xOf = (column: number) => toPixels(sheet.leftOf(column));
	const yOf = (row: number) => toPixels(row * ROW_HEIGHT);
	for (const at of cellsIn({ first, last: { column: last.column + 1, row: last.row + 1 } })) {
		for (const side of ['left', 'top'] as const) {
			const line = sheet.borders.lineAt(side, at);
			if (!line) continue;
			const [outer, gap, inner] = [line.outer, line.distance, line.inner].map((width, part) =>
				part === 0 || line.inner ? Math.max(1, toPixels(width)) : 0,
			);
			const width = outer + gap + inner;
			const start = (edge: number) => Math.max(0, edge - Math.ceil(width / 2));
			const strip = (offset: number, thickness: number, colour: string): Strip => {
				const [left, top] = [start(xOf(at.column)) + offset, start(yOf(at.row)) + offset];
				const right = side === 'left' ? left : start(xOf(at.column + 1)) + offset;
				const bottom = side === 'top' ? top : start(yOf(at.row + 1)) + offset;
				return { colour, area: [left, top, right - left + thickness, bottom - top + thickness] };
			};
			lines.push(strip(0, width, `#${line.colour.toString(16).padStart(6, '0')}`));
			if (gap) gaps.push(strip(outer, gap, 'white'));
		}
	}
	for (const { colour, area } of [...lines, ...gaps]) {
		context.fillStyle = colour;
		context.fillRect(...area);
	}
}

/** How bright a colour looks, green most of all. */
function isDark(fill: string): boolean {
	const [red, green, blue] = [0, 2, 4].map((at) => Number.parseInt(fill.slice(at, at + 2), 16));
	return 0.3 * red + 0.59 * green + 0.11 * blue < 128;
}
