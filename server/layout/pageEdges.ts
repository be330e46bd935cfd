/** What stands above and below the text of each page: the document's name, and the number of the page. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { PaintArea } from '../OpenDocument';
import { fontOf } from './fonts';
import type { PageLayout } from './PageLayout';

/** Twips. */
const SIZE = 200;

/** In a context whose units are twips. */
export function paintEdges(
	context: SKRSContext2D,
	{ page, pages }: PageLayout,
	{ y, height, pixelsPerTwip }: PaintArea,
	title: string,
): void {
	const { text, hasHeader, hasFooter } = page;
	if (!hasHeader && !hasFooter) return;
	context.font = fontOf(0, SIZE);
	context.letterSpacing = context.wordSpacing = '0px';
	context.fillStyle = '#5b6470';
	const write = (line: string, at: number) =>
		context.fillText(line, (text.left + text.right - context.measureText(line).width) / 2, at + SIZE / 3);
	const [from, to] = [y, y + height].map((pixels) => pixels / pixelsPerTwip);
	for (const [index, [, top]] of pages.entries()) {
		if (top > to || top + page.height < from) continue;
		if (hasHeader) write(title, top + text.top / 2);
		if (hasFooter) write(String(index + 1), top + (text.bottom + page.height) / 2);
	}
}
