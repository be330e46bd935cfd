/** Paints part of a laid out text: white pages, and the letters on them. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { PaintArea } from '../OpenDocument';
import { pictureCharacters, pictureOf } from '../text/pictures';
import { colourOf, Mark } from '../text/TextModel';
import { bottomOf } from './changedArea';
import { fontOf } from './fonts';
import { baselineOf, type Line, OVERHANG, sizeOnPage, xAt } from './lines';
import type { PageLayout } from './PageLayout';

/** What to paint: a stretch of the document in pixels, at a scale. */
type PageArea = Pick<PaintArea, 'x' | 'y' | 'height' | 'pixelsPerTwip'> & { look?: ChangesLook };

interface Look {
	ink: string;
	/** Behind the letters. */
	ground?: string;
	rule?: 'below' | 'through';
}

/** How recorded changes look. What has no look leaves its room empty. */
interface ChangesLook {
	inserted?: Look;
	deleted?: Look;
}

const unchanged: Look = { ink: 'black' };

export const changesLooks = {
	inline: {
		inserted: { ink: '#1e7a3c', rule: 'below' },
		deleted: { ink: '#b3261e', rule: 'through' },
	},
	/** The two sides of a comparison. Their lines stand beside each other, so each has room for both texts. */
	before: { deleted: { ink: 'black', ground: '#ffd9d6' } },
	after: { inserted: { ink: 'black', ground: '#d3f2da' } },
	hidden: { inserted: unchanged },
} satisfies Record<string, ChangesLook>;

/** The canvas is empty; where no page is, it stays so, and the ground shows through. */
export function paintPages(context: SKRSContext2D, layout: PageLayout, area: PageArea): void {
	const { x, y, pixelsPerTwip } = area;
	const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
	context.translate(-x, -y);
	context.fillStyle = 'white';
	// Whole pixels, so that each is either paper or nothing.
	for (const [left, top, pageWidth, pageHeight] of layout.pages) {
		const [from, to] = [toPixels(top), toPixels(top + pageHeight)];
		context.fillRect(toPixels(left), from, toPixels(left + pageWidth), to - from);
	}
	paintText(context, layout, area);
}

/** Only the letters, on what is painted there. The canvas begins where the text does. */
export function paintText(context: SKRSContext2D, layout: PageLayout, area: PageArea): void {
	const { y, height, pixelsPerTwip, look = changesLooks.inline } = area;
	context.scale(pixelsPerTwip, pixelsPerTwip);
	context.fontKerning = 'none';
	const lines = layout.linesBetween(y / pixelsPerTwip - OVERHANG, (y + height) / pixelsPerTwip + OVERHANG);
	for (const line of lines) paintLine(context, line, pixelsPerTwip, look);
}

/** What isn't drawn as letters are. */
const apart = new RegExp(`(\\t|${pictureCharacters.source})`, 'u');

function paintLine(context: SKRSContext2D, line: Line, pixelsPerTwip: number, look: ChangesLook): void {
	const { start, runs, metrics } = line;
	// Letters stand on whole pixels: that is sharper, and a line that moved still has the same pixels.
	const toWholePixel = (twips: number) => Math.round(twips * pixelsPerTwip) / pixelsPerTwip;
	const baseline = toWholePixel(bottomOf(line) - metrics.lineHeight + baselineOf(metrics));
	let offset = start;
	for (const { text, marks } of runs) {
		const left = xAt(line, offset);
		const right = xAt(line, offset + text.length);
		const change = marks & Mark.inserted ? look.inserted : marks & Mark.deleted ? look.deleted : unchanged;
		if (!change) {
			offset += text.length;
			continue;
		}
		if (change.ground) {
			context.fillStyle = change.ground;
			context.fillRect(left, bottomOf(line) - metrics.lineHeight, right - left, metrics.lineHeight);
		}
		const colour = colourOf(marks);
		context.fillStyle = colour ? `#${colour.toString(16).padStart(6, '0')}` : change.ink;
		context.font = fontOf(marks | metrics.marks, metrics.size);
		for (const part of text.split(apart)) {
			const picture = pictureOf(part);
			if (picture) {
				const { width, height } = sizeOnPage(picture, line.room);
				context.drawImage(picture.image, xAt(line, offset), baseline - height, width, height);
			}
			// A tab only moves the pen.
			else if (part.trim()) context.fillText(part, xAt(line, offset), baseline);
			offset += part.length;
		}
		const thickness = Math.max(1 / pixelsPerTwip, toWholePixel(metrics.size / 16));
		const drawRule = (top: number) => context.fillRect(left, top, right - left, thickness);
		if (marks & Mark.underline || change.rule === 'below')
			drawRule(baseline + toWholePixel(metrics.size / 10));
		if (change.rule === 'through') drawRule(baseline - toWholePixel(metrics.size / 4));
	}
}
