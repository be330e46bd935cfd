/** Small pictures of documents, by which people know them again. */

import { createCanvas } from '@napi-rs/canvas';
import { type Page, PIXELS_PER_TWIP, sheetPages, textPages } from '../files/formats';
import type { OpenDocument } from '../OpenDocument';
import { SheetDocument } from '../sheet/SheetDocument';
import type { SlidesDocument } from '../slides/SlidesDocument';
import { TextDocument } from '../text/TextDocument';

/** Pixels of the longer side. */
const SIZE = 480;

/** Its first page, as PNG. */
export function previewOf(document: OpenDocument): Buffer {
	const page = firstPage(document);
	// The longer side becomes 480 pixels: a page of 12000 by 9000 twips gets 0.04 pixels per twip,
	// and a picture of 480 by 360.
	const pixelsPerTwip = SIZE / Math.max(page.width, page.height);
	const canvas = createCanvas(
		Math.round(page.width * pixelsPerTwip),
		Math.round(page.height * pixelsPerTwip),
	);
	const context = canvas.getContext('2d');
	// A new canvas is transparent, so the paper has to be painted before the page.
	context.fillStyle = '#fff';
	context.fillRect(0, 0, canvas.width, canvas.height);
	// The page paints at `PIXELS_PER_TWIP`. Dividing by it here cancels that out, which leaves the
	// scale of the picture.
	context.scale(pixelsPerTwip / PIXELS_PER_TWIP, pixelsPerTwip / PIXELS_PER_TWIP);
	page.paint(context, PIXELS_PER_TWIP);
	return canvas.toBuffer('image/png');
}

function firstPage(document: OpenDocument): Page {
	if (document instanceof TextDocument) return textPages(document)[0];
	if (document instanceof SheetDocument) return sheetPages(document.sheets[0])[0];
	// Whatever is neither text nor sheet is taken for slides, without a check. A slide can be
	// painted as a page itself.
	return (document as SlidesDocument).slides[0];
}
