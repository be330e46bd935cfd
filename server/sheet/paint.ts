/** Paints part of a sheet: only the cells that it shows, whatever the sheet's length. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import type { RawRectangle } from '../../src/protocol/rectangles';
import { ASCENT, DESCENT, fontOf } from '../layout/fonts';
import type { PaintArea } from '../OpenDocument';
import { colourOf, hexOf } from '../text/letterLooks';
import { Mark } from '../text/TextModel';
import { type Address, addressOf, type CellRange, cellsIn } from './addresses';
import { lineHeightOf, linesOf, roomBelow, type WrittenLine, writtenLines } from './cellTexts';
import { isFormula, referencesIn } from './formulas';
import { PADDING, type Sheet, sizeOf, widthOfText } from './Sheet';

/** A text goes on over the empty cells behind its own, up to so many. */
export const OVERFLOW = 8;

type Scale = Pick<PaintArea, 'pixelsPerTwip' | 'twipsPerPixel'>;

interface Strip {
	colour: string;
	area: RawRectangle;
}

export function paintSheet(
	context: SKRSContext2D,
	sheet: Sheet,
	area: Omit<PaintArea, 'part' | 'mode'>,
): void {
	const { x, y, width, height, pixelsPerTwip, twipsPerPixel, showsCodes } = area;
	const places = sheet.placesAt(twipsPerPixel);
	const [first, last] = [
		[x, y],
		[x + width - 1, y + height - 1],
	].map((corner) => addressOf(places.getCellFromPos({ x: corner[0], y: corner[1] }, 'corepixels')));
	context.translate(-x, -y);
	context.fontKerning = 'none';

	const columns: [index: number, left: number, right: number][] = [];
	const fromColumn = Math.max(0, first.column - OVERFLOW);
	places.getColumnsGeometry().forEachInRange(fromColumn, last.column, (column, { startpos, size }) => {
		columns.unshift([column, startpos, startpos + size]);
	});
	places.getRowsGeometry().forEachInRange(first.row, last.row, (row, { startpos: top, size }) => {
		const bottom = top + size;
		for (const [column, left, right] of columns) {
			const fill = sheet.fillAt({ column, row });
			if (!fill) continue;
			context.fillStyle = fill;
			context.fillRect(left, top, right - left, size);
		}
		/** Where the next cell to the right begins that has a content: there the text before it ends. */
		let end = x + width + 1;
		for (const [column, left, right] of columns) {
			const at = { column, row };
			if (!sheet.shownAt(at)) continue;
			context.save();
			const formula = showsCodes && isFormula(sheet.textAt(at)) ? sheet.textAt(at) : undefined;
			paintText(context, sheet, at, { left, top, right, bottom, end }, pixelsPerTwip, formula);
			context.restore();
			end = left;
		}
	});
	paintBorders(context, sheet, { first, last }, area);
	for (const at of sheet.openCells) paintOpenCell(context, sheet, at, area);
}

/** A cell, and where its text ends at the latest. */
interface Box {
	left: number;
	top: number;
	right: number;
	bottom: number;
	end: number;
}

function paintText(
	context: SKRSContext2D,
	sheet: Sheet,
	at: Address,
	{ left, top, right, bottom, end }: Box,
	pixelsPerTwip: number,
	formula?: string,
): void {
	const { marks, isWrapped } = sheet.formats.at(at);
	const [cellLeft, , cellWidth] = sheet.areaOf(at);
	const lines = linesOf(sheet, at, formula);
	const height = lineHeightOf(marks);
	const fill = sheet.fillAt(at);
	// Part of a number would be another number.
	if (!isWrapped && !formula && sheet.isNumberAt(at) && widthOfText(lines[0], marks) > cellWidth) {
		lines[0] = '#'.repeat(Math.max(1, Math.floor((cellWidth - 2 * PADDING) / widthOfText('#', marks))));
	}
	context.beginPath();
	context.rect(left, top, (isWrapped ? right : end) - 1 - left, bottom - 1 - top);
	context.clip();
	context.font = fontOf(marks, sizeOf(marks) * pixelsPerTwip);
	const ground = bottom - roomBelow(sheet, at, lines.length) * pixelsPerTwip;
	for (const [index, line] of lines.entries()) {
		const indent = formula ? PADDING : sheet.textLeftOf(at, line) - cellLeft;
		const textLeft = left + Math.round(indent * pixelsPerTwip);
		const textRight = textLeft + context.measureText(line).width;
		// No line of the grid crosses the text.
		if (!isWrapped && textRight > right && !fill && !sheet.fillAt({ ...at, column: at.column + 1 })) {
			context.fillStyle = 'white';
			context.fillRect(right - 1, top, textRight - right + 2, bottom - top);
		}
		const lineBottom = Math.round(ground - (lines.length - 1 - index) * height * pixelsPerTwip);
		const baseline = lineBottom - baselineAbove(marks, pixelsPerTwip);
		context.fillStyle = colourOf(marks) ? hexOf(colourOf(marks)) : fill && isDark(fill) ? 'white' : 'black';
		context.fillText(line, textLeft, baseline);
		const size = sizeOf(marks) * pixelsPerTwip;
		const rule = (y: number) =>
			context.fillRect(textLeft, Math.round(y), textRight - textLeft, Math.max(1, Math.round(size / 16)));
		if (marks & Mark.underline) rule(baseline + size / 10);
		if (marks & Mark.strikeout) rule(baseline - size / 4);
	}
}

/** The text that somebody is writing lies over the cells behind it. Names of cells have their colours there. */
function paintOpenCell(
	context: SKRSContext2D,
	sheet: Sheet,
	at: Address,
	{ pixelsPerTwip, twipsPerPixel }: Scale,
): void {
	const text = sheet.textAt(at);
	const cell = { x: at.column, y: at.row };
	const [left, top, width, height] = sheet.placesAt(twipsPerPixel).getCellsArea(cell, cell, 'corepixels');
	const [cellLeft, cellTop, , cellHeight] = sheet.areaOf(at);
	const { marks } = sheet.formats.at(at);
	const bottomOf = (line: WrittenLine) =>
		Math.round(top + height + (line.top + line.height - cellTop - cellHeight) * pixelsPerTwip);
	const lines = writtenLines(sheet, at).map((line) => ({
		...line,
		baseline: bottomOf(line) - baselineAbove(marks, pixelsPerTwip),
		placeOf: (offset: number) =>
			left + (line.left - cellLeft + widthOfText(text.slice(line.start, offset), marks)) * pixelsPerTwip,
	}));
	context.fillStyle = 'white';
	context.fillRect(left, top, width - 1, height - 1);
	const bottom = top + height - 1;
	for (const [index, { end, placeOf }] of lines.entries()) {
		// All of the cell's height belongs to one of them.
		const lineTop = index ? bottomOf(lines[index - 1]) : top;
		const lineBottom = index < lines.length - 1 ? bottomOf(lines[index]) : bottom;
		context.fillRect(left, lineTop, Math.max(0, placeOf(end) - left - 1), lineBottom - lineTop);
	}
	context.font = fontOf(marks, sizeOf(marks) * pixelsPerTwip);
	const references = referencesIn(text);
	for (const { start, end, baseline, placeOf } of lines) {
		let written = start;
		const write = (until: number, colour: string) => {
			context.fillStyle = colour;
			context.fillText(text.slice(written, until), placeOf(written), baseline);
			written = until;
		};
		for (const { from, to, colour } of references) {
			if (from < start || to > end) continue;
			write(from, 'black');
			write(to, `#${colour}`);
		}
		write(end, 'black');
	}
}

/** The lower edge of a line. */
function baselineAbove(marks: number, pixelsPerTwip: number): number {
	const size = sizeOf(marks);
	return Math.round(((lineHeightOf(marks) - (ASCENT + DESCENT) * size) / 2 + DESCENT * size) * pixelsPerTwip);
}

/** Over the grid and the texts. Corners are closed, and the gaps of double lines go on around them. */
function paintBorders(
	context: SKRSContext2D,
	sheet: Sheet,
	{ first, last }: CellRange,
	{ pixelsPerTwip, twipsPerPixel }: Scale,
): void {
	const [lines, gaps]: Strip[][] = [[], []];
	const places = sheet.placesAt(twipsPerPixel);
	const [across, down] = [places.getColumnsGeometry(), places.getRowsGeometry()];
	const placeIn = (axis: SheetDimension) => (index: number) =>
		axis.getElementData(index)?.startpos ?? axis.getSize('corepixels');
	const [xOf, yOf] = [placeIn(across), placeIn(down)];
	const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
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
	const [red, green, blue] = [1, 3, 5].map((at) => Number.parseInt(fill.slice(at, at + 2), 16));
	return 0.3 * red + 0.59 * green + 0.11 * blue < 128;
}
