/** Paints part of a laid out text: white pages, and the letters on them. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { PaintArea } from '../OpenDocument';
import { readBorders, Side } from '../text/cellBorders';
import { PARAGRAPH_SIGN, signs } from '../text/controlCodes';
import { colourOf, hexOf, lookOf } from '../text/letterLooks';
import { pictureCharacters, pictureOf } from '../text/pictures';
import { Mark } from '../text/TextModel';
import { turnedPicture } from '../tiles/darkGround';
import { bottomOf } from './changedArea';
import { fontOf } from './fonts';
import {
	baselineOf,
	columnEdges,
	type Line,
	letterSizeOf,
	lettersOf,
	OVERHANG,
	sizeOnPage,
	xAt,
} from './lines';
import type { PageLayout } from './PageLayout';

/** What to paint: a stretch of the document in pixels, at a scale. */
type PageArea = Pick<PaintArea, 'x' | 'y' | 'height' | 'pixelsPerTwip' | 'showsCodes' | 'onDark'> & {
	look?: ChangesLook;
};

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

export const unchanged: Look = { ink: 'black' };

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
	const { y, height, pixelsPerTwip, showsCodes, onDark = false, look = changesLooks.inline } = area;
	context.scale(pixelsPerTwip, pixelsPerTwip);
	context.fontKerning = 'none';
	const lines = layout.linesBetween(y / pixelsPerTwip - OVERHANG, (y + height) / pixelsPerTwip + OVERHANG);
	for (const line of lines) {
		paintLine(context, line, pixelsPerTwip, look, onDark);
		if (showsCodes) paintCodes(context, line);
	}
}

/** What isn't drawn as letters are. */
const apart = new RegExp(`(\\t|${pictureCharacters.source})`, 'u');

function paintLine(
	context: SKRSContext2D,
	line: Line,
	pixelsPerTwip: number,
	look: ChangesLook,
	onDark: boolean,
): void {
	const { start, runs, metrics, letters } = line;
	// Letters stand on whole pixels: that is sharper, and a line that moved still has the same pixels.
	const toWholePixel = (twips: number) => Math.round(twips * pixelsPerTwip) / pixelsPerTwip;
	const top = bottomOf(line) - letters.lineHeight;
	const ground = toWholePixel(top + baselineOf(letters));
	const { left: edge, right: end, stretch } = line.room;
	if (line.ground !== undefined) {
		const left = line.columns ? line.room.page.left : edge;
		context.fillStyle = hexOf(line.ground);
		context.fillRect(left, line.top, end - left, line.height);
	}
	if (line.columns) paintBorders(context, line, line.columns, 1 / pixelsPerTwip);
	if (line.label) paintLabel(context, line, ground);
	context.wordSpacing = `${stretch}px`;
	let offset = start;
	for (const { text, marks } of runs) {
		const left = xAt(line, offset);
		const right = xAt(line, offset + text.length);
		const change = marks & Mark.inserted ? look.inserted : marks & Mark.deleted ? look.deleted : unchanged;
		if (!change) {
			offset += text.length;
			continue;
		}
		const { highlight, spacing = 0 } = lookOf(marks);
		const behind = change.ground ?? (highlight === undefined ? undefined : hexOf(highlight));
		if (behind) {
			context.fillStyle = behind;
			context.fillRect(left, top, right - left, letters.lineHeight);
		}
		const size = letterSizeOf(marks, metrics);
		const baseline = ground + toWholePixel(size * liftOf(marks));
		context.fillStyle = colourOf(marks) ? hexOf(colourOf(marks)) : change.ink;
		context.font = fontOf(marks | metrics.marks, size);
		context.letterSpacing = `${spacing}px`;
		for (const part of text.split(apart)) {
			const picture = pictureOf(part);
			if (picture) {
				const { width, height } = sizeOnPage(picture, line.room);
				const image = onDark ? turnedPicture(picture.image) : picture.image;
				context.drawImage(image, xAt(line, offset), ground - height, width, height);
			}
			// A tab only moves the pen.
			else if (part.trim()) context.fillText(part, xAt(line, offset), baseline);
			offset += part.length;
		}
		const thickness = Math.max(1 / pixelsPerTwip, toWholePixel(size / 16));
		const drawRule = (at: number) => context.fillRect(left, at, right - left, thickness);
		if (marks & Mark.underline || change.rule === 'below') drawRule(baseline + toWholePixel(size / 10));
		if (marks & Mark.strikeout || change.rule === 'through') drawRule(baseline - toWholePixel(size / 4));
	}
}

/** Around the cells of a row. The lines lie on the edges, so that a row covers half of those that the one before has. */
function paintBorders(context: SKRSContext2D, line: Line, columns: number, pixel: number): void {
	const { top, height, room, start, endsParagraph, borders } = line;
	const { cells, line: look } = readBorders(borders, columns);
	const { outer, distance, inner } = look;
	const width = Math.max(pixel, outer + distance + inner);
	const before = Math.floor(width / 2 / pixel) * pixel;
	const edges = [...columnEdges(columns, room.page), room.page.right].map((edge) => edge - before);
	const [above, below] = [top - before, top + height - before];
	context.fillStyle = hexOf(look.colour);
	const parts = inner ? [0, outer + distance] : [0];
	for (const part of parts) {
		const thickness = Math.max(pixel, part ? inner : outer);
		cells.forEach((sides, column) => {
			const [left, right] = [edges[column], edges[column + 1]];
			const across = (at: number) => context.fillRect(left, at + part, right - left + width, thickness);
			const down = (at: number) => context.fillRect(at + part, above, thickness, height + width);
			if (sides & Side.left) down(left);
			if (sides & Side.right) down(right);
			if (sides & Side.top && start === 0) across(above);
			if (sides & Side.bottom && endsParagraph) across(below);
		});
	}
}

/** Twips between the label of an item and its text. */
export const LABEL_GAP = 140;

/** It looks like the first letter. */
function paintLabel(context: SKRSContext2D, { label = '', runs, metrics, room }: Line, ground: number): void {
	const marks = (runs[0]?.marks ?? 0) | metrics.marks;
	context.font = fontOf(marks, letterSizeOf(marks, metrics));
	context.letterSpacing = '0px';
	context.fillStyle = hexOf(colourOf(marks));
	context.fillText(label, room.start - LABEL_GAP - context.measureText(label).width, ground);
}

/** Of the signs between letters. */
export const CODE_COLOUR = '#4a74b8';

function paintCodes(context: SKRSContext2D, line: Line): void {
	const { metrics, letters, room } = line;
	const baseline = bottomOf(line) - letters.lineHeight + baselineOf(letters);
	context.font = fontOf(0, metrics.size);
	context.letterSpacing = '0px';
	context.fillStyle = CODE_COLOUR;
	let end = room.start;
	for (const { character, left, right } of lettersOf(line)) {
		end = right;
		const sign = signs.get(character);
		if (!sign || right === left) continue;
		context.fillText(sign, (left + right - context.measureText(sign).width) / 2, baseline);
	}
	if (line.endsParagraph) context.fillText(PARAGRAPH_SIGN, end, baseline);
}

/** How far below the others letters stand, in parts of their size. */
export function liftOf(marks: number): number {
	if (marks & Mark.superscript) return -0.55;
	return marks & Mark.subscript ? 0.25 : 0;
}
