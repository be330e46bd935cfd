/** Paints part of a sheet: only the cells that it shows, whatever the sheet's length. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { ASCENT, DESCENT, fontOf } from '../layout/fonts';
import type { PaintArea } from '../OpenDocument';
import { Mark } from '../text/TextModel';
import { FONT_SIZE, PADDING, ROW_HEIGHT, type Sheet } from './Sheet';

const GRID = '#dcdfe3';
const NUMBER = /^[-+]?[\d.,]+ ?[%€$£]?$/;

export function paintSheet(context: SKRSContext2D, sheet: Sheet, area: PaintArea): void {
	const { x, y, width, height, pixelsPerTwip } = area;
	const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
	const first = sheet.cellAt(x / pixelsPerTwip, y / pixelsPerTwip);
	const last = sheet.cellAt((x + width) / pixelsPerTwip, (y + height) / pixelsPerTwip);
	const baseline = toPixels((ROW_HEIGHT - (ASCENT + DESCENT) * FONT_SIZE) / 2 + ASCENT * FONT_SIZE);
	context.translate(-x, -y);
	context.fillStyle = 'white';
	context.fillRect(x, y, width, height);
	context.fontKerning = 'none';
	for (let row = first.row; row <= last.row; row++) {
		for (let column = first.column; column <= last.column; column++) {
			const [left, top, cellWidth, cellHeight] = sheet.areaOf({ column, row });
			const [right, bottom] = [toPixels(left + cellWidth), toPixels(top + cellHeight)];
			context.fillStyle = GRID;
			context.fillRect(right - 1, toPixels(top), 1, bottom - toPixels(top));
			context.fillRect(toPixels(left), bottom - 1, right - toPixels(left), 1);
			const text = sheet.textAt({ column, row });
			if (!text) continue;
			context.save();
			context.beginPath();
			context.rect(toPixels(left), toPixels(top), right - toPixels(left) - 1, bottom - toPixels(top) - 1);
			context.clip();
			context.fillStyle = 'black';
			// The first row tells what stands below it.
			context.font = fontOf(row === 0 ? Mark.bold : 0, FONT_SIZE * pixelsPerTwip);
			const isNumber = NUMBER.test(text);
			context.textAlign = isNumber ? 'right' : 'left';
			const edge = isNumber ? toPixels(left + cellWidth - PADDING) - 1 : toPixels(left + PADDING);
			context.fillText(text, edge, toPixels(top) + baseline);
			context.restore();
		}
	}
}
