/**
 * Text as a picture for the page: the outlines of the letters, in the ink of a light or a dark page. The picture can't
 * find out itself which it is on: Safari tells it the theme of the system, not that of the page.
 */

import { createCanvas, SvgExportFlag } from '@napi-rs/canvas';
import { fontOf } from './fonts';

interface Look {
	/** All lengths are pixels. */
	width: number;
	height: number;
	/** Of the letters. */
	size: number;
	marks?: number;
	onDarkPage: boolean;
}

/** Whether any font here has a letter. */
const known = new Map<string, boolean>();

/** Letters that no font has all get the same box. */
function outlineOf(character: string): string {
	const canvas = createCanvas(1, 1, SvgExportFlag.ConvertTextToPaths);
	const context = canvas.getContext('2d');
	context.font = fontOf(0, 10);
	context.fillText(character, 0, 0);
	return canvas.getContent().toString();
}

const BOX = outlineOf('\uffff');

function canDraw(character: string): boolean {
	if (!known.has(character)) known.set(character, outlineOf(character) !== BOX);
	return known.get(character)!;
}

/**
 * In the middle of the picture, as an address. Letters that are too wide for it get narrower. Nothing where a font is
 * missing: the browser may have one.
 */
export function drawText(
	text: string,
	{ width, height, size, marks = 0, onDarkPage }: Look,
): string | undefined {
	if (!Array.from(text).every(canDraw)) return undefined;
	const canvas = createCanvas(width, height, SvgExportFlag.ConvertTextToPaths);
	const context = canvas.getContext('2d');
	context.font = fontOf(marks, size);
	context.textAlign = 'center';
	// Letters stand on one line, whichever picture they are in.
	context.fillText(text, width / 2, height / 2 + size / 3, width);
	const ink = `<style>path{fill:${onDarkPage ? '#e4e7eb' : '#20262e'}}</style>`;
	const svg = canvas
		.getContent()
		.toString()
		.replace(/<svg[^>]*>/, (opening) => opening + ink);
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
