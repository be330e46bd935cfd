/** How long the worker takes for text tiles in batches of 60, against what no decoder can do without. */

import { tmpdir } from 'node:os';
import { Library } from '../server/Library';
import type { Measurement } from './measurement';

export const decoding: Measurement = {
	measured: 'decoding text tiles, against bare decompression, writing of the pixels and createImageBitmap',
	limit: 1.5,
	async run({ browser, runInPage }) {
		const tiles = textTiles().map((tile) => Buffer.from(tile).toString('base64'));
		return runInPage(await browser.newPage(), 'decodingPage', tiles);
	},
};

/** Keyframes from the middle of the pages of a long text. */
function textTiles(): Uint8Array[] {
	const { tiles } = new Library('samples', tmpdir()).documentAt('samples/long.txt');
	const size = { part: '0', width: 256, height: 256, tilewidth: 3840, tileheight: 3840 };
	return Array.from({ length: 60 }, (_, i) => {
		const place = { tileposx: 3840 * (i % 3), tileposy: 3840 * (5 + Math.floor(i / 3)), ...size };
		return tiles.tileAt(place).keyframe;
	});
}
