/** Sends what is selected as a picture, which clients show while it is dragged over tiles. */

import type { Canvas } from '@napi-rs/canvas';
import { shapeSelectionContent } from '../../src/protocol/objects/selection';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { Client } from '../View';

/** Along the longer side, whatever is selected. */
export const MOST_PIXELS = 2000;

/** `box` is what it covers, in twips. */
export function sendPicture(client: Client, canvas: Canvas, box: RawRectangle): void {
	// In hundredths of a millimetre of the page.
	const [left, top, wide, high] = box.map((twips) => Math.round((twips * 2540) / 1440));
	const size = `width="${wide}" height="${high}"`;
	const picture = `data:image/png;base64,${canvas.toBuffer('image/png').toString('base64')}`;
	client.send(
		shapeSelectionContent.write(
			`<svg xmlns="http://www.w3.org/2000/svg" viewBox="${left} ${top} ${wide} ${high}" ${size}>` +
				`<image x="${left}" y="${top}" ${size} preserveAspectRatio="none" href="${picture}"/></svg>`,
		),
	);
}
