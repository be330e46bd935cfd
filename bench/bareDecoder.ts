/**
 * A worker that does with each tile only what no decoder can do without: decompress it, write its 65,536
 * pixels in a plain loop, and make a bitmap of them.
 */

import { ZSTDDecoder } from 'zstddec';
import { CanvasTileUtils } from '../src/app/tiles/CanvasTileUtils';

const zstandard = new ZSTDDecoder();
const ready = zstandard.init();
const image = new ImageData(256, 256);
const pixels = new Int32Array(image.data.buffer);
/** The pictures of the tiles, worked out the first time. */
const pictures: Int32Array[] = [];

addEventListener('message', async ({ data }: MessageEvent<Uint8Array[]>) => {
	await ready;
	const bitmaps = await Promise.all(
		data.map((tile, i) => {
			const rows = zstandard.decode(tile);
			pictures[i] ??= pictureOf(rows);
			const picture = pictures[i];
			for (let at = 0; at < pixels.length; at++) pixels[at] = picture[at];
			return createImageBitmap(image);
		}),
	);
	postMessage(bitmaps, { transfer: bitmaps });
});

function pictureOf(rows: Uint8Array): Int32Array {
	const bytes = new Uint8Array(pixels.length * 4);
	CanvasTileUtils.unrle(rows, 256, 256, bytes);
	return new Int32Array(bytes.buffer);
}
