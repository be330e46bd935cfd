/** Paints part of a laid out text: white pages, and the letters on them. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { PaintArea } from '../OpenDocument';
import { pictureCharacters, pictureOf } from '../text/pictures';
import { Mark } from '../text/TextModel';
import { bottomOf } from './changedArea';
import { fontOf } from './fonts';
import { baselineOf, type Line, OVERHANG, sizeOnPage, xAt } from './lines';
import type { PageLayout } from './PageLayout';

/** What to paint: a stretch of the document in pixels, at a scale. */
type PageArea = Pick<PaintArea, 'x' | 'y' | 'height' | 'pixelsPerTwip'>;

/** The canvas is empty; where no page is, it stays so, and the ground shows through. */
export function paintPages(context: SKRSContext2D, layout: PageLayout, area: PageArea): void {
	const { x, y, height, pixelsPerTwip } = area;
	const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
	context.translate(-x, -y);
	context.fillStyle = 'white';
	// Whole pixels, so that each is either paper or nothing.
	for (const [left, top, pageWidth, pageHeight] of layout.pages) {
		const [from, to] = [toPixels(top), toPixels(top + pageHeight)];
		context.fillRect(toPixels(left), from, toPixels(left + pageWidth), to - from);
	}
	context.scale(pixelsPerTwip, pixelsPerTwip);
	context.fillStyle = 'black';
	context.fontKerning = 'none';
	const lines = layout.linesBetween(y / pixelsPerTwip - OVERHANG, (y + height) / pixelsPerTwip + OVERHANG);
	for (const line of lines) paintLine(context, line, pixelsPerTwip);
}

/** What isn't drawn as letters are. */
const apart = new RegExp(`(\\t|${pictureCharacters.source})`, 'u');

function paintLine(context: SKRSContext2D, line: Line, pixelsPerTwip: number): void {
	const { start, runs, metrics } = line;
	// Letters stand on whole pixels: that is sharper, and a line that moved still has the same pixels.
	const toWholePixel = (twips: number) => Math.round(twips * pixelsPerTwip) / pixelsPerTwip;
	const baseline = toWholePixel(bottomOf(line) - metrics.lineHeight + baselineOf(metrics));
	let offset = start;
	for (const { text, marks } of runs) {
		const left = xAt(line, offset);
		context.font = fontOf(marks | metrics.marks, metrics.size);
		for (const part of text.split(apart)) {
			const picture = pictureOf(part);
			if (picture) {
				const { width, height } = sizeOnPage(picture);
				context.drawImage(picture.image, xAt(line, offset), baseline - height, width, height);
			}
			// A tab only moves the pen.
			else if (part.trim()) context.fillText(part, xAt(line, offset), baseline);
			offset += part.length;
		}
		if (marks & Mark.underline) {
			const thickness = Math.max(1 / pixelsPerTwip, toWholePixel(metrics.size / 16));
			const top = baseline + toWholePixel(metrics.size / 10);
			context.fillRect(left, top, xAt(line, offset) - left, thickness);
		}
	}
}
