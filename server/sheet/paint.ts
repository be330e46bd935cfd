/** Paints part of a sheet: only the cells that it shows, whatever the sheet's length. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import type { RawRectangle } from '../../src/protocol/rectangles';
import { ASCENT, DESCENT, fontOf } from '../layout/fonts';
import type { PaintArea } from '../OpenDocument';
import { type Address, addressOf, type CellRange, cellsIn } from './addresses';
import { referencesIn } from './formulas';
import { FONT_SIZE, marksOf, ROW_HEIGHT, type Sheet, widthOfText } from './Sheet';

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
	const { x, y, width, height, pixelsPerTwip, twipsPerPixel } = area;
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
			const fill = sheet.tables.fillAt({ column, row });
			if (!fill) continue;
			context.fillStyle = `#${fill}`;
			context.fillRect(left, top, right - left, size);
		}
		/** Where the next cell to the right begins that has a content: there the text before it ends. */
		let end = x + width + 1;
		for (const [column, left, right] of columns) {
			const at = { column, row };
			const text = sheet.shownAt(at);
			if (!text) continue;
			context.save();
			context.beginPath();
			context.rect(left, top, end - 1 - left, size - 1);
			context.clip();
			end = left;
			context.font = fontOf(marksOf(at), FONT_SIZE * pixelsPerTwip);
			const textLeft = left + Math.round((sheet.textLeftOf(at) - sheet.areaOf(at)[0]) * pixelsPerTwip);
			const textRight = textLeft + context.measureText(text).width;
			const fill = sheet.tables.fillAt(at);
			context.fillStyle = 'white';
			// No line of the grid crosses the text.
			if (!fill && textRight > right) context.fillRect(right - 1, top, textRight - right + 2, size);
			context.fillStyle = fill && isDark(fill) ? 'white' : 'black';
			context.fillText(text, textLeft, bottom - baselineAbove(pixelsPerTwip));
			context.restore();
		}
	});
	paintBorders(context, sheet, { first, last }, area);
	for (const at of sheet.openCells) paintOpenCell(context, sheet, at, area);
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
	const start = sheet.textLeftOf(at) - sheet.areaOf(at)[0];
	const placeOf = (offset: number) =>
		left + (start + widthOfText(text.slice(0, offset), marksOf(at))) * pixelsPerTwip;
	const baseline = top + height - baselineAbove(pixelsPerTwip);
	context.fillStyle = 'white';
	context.fillRect(left, top, Math.max(width, placeOf(text.length) - left) - 1, height - 1);
	context.font = fontOf(marksOf(at), FONT_SIZE * pixelsPerTwip);
	let written = 0;
	const write = (end: number, colour: string) => {
		context.fillStyle = colour;
		context.fillText(text.slice(written, end), placeOf(written), baseline);
		written = end;
	};
	for (const { from, to, colour } of referencesIn(text)) {
		write(from, 'black');
		write(to, `#${colour}`);
	}
	write(text.length, 'black');
}

/** Letters stand at the lower edge of their row. */
function baselineAbove(pixelsPerTwip: number): number {
	return Math.round(
		((ROW_HEIGHT - (ASCENT + DESCENT) * FONT_SIZE) / 2 + DESCENT * FONT_SIZE) * pixelsPerTwip,
	);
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
	const [red, green, blue] = [0, 2, 4].map((at) => Number.parseInt(fill.slice(at, at + 2), 16));
	return 0.3 * red + 0.59 * green + 0.11 * blue < 128;
}
