/** Writes small GIFs, for tests of pictures that move. */

export const PALETTE = ['#ff0000', '#00ff00', '#0000ff', '#ffff00'];
/** In `pixels`: what lies below shows. */
export const CLEAR = 4;

export interface GifFrameToWrite {
	/** Numbers of colours in the palette, row by row; one is for all. */
	pixels: number | number[];
	/** All of the picture when missing. */
	place?: [x: number, y: number, width: number, height: number];
	/** Hundredths of a second. */
	delay?: number;
	disposal?: number;
	isInterlaced?: boolean;
}

const short = (value: number) => [value & 255, value >> 8];
/** Few enough codes behind each "begin anew" (128) for all of them to stay bytes. */
const MOST_PIXELS = 126;

function blocksOf(bytes: number[]): number[] {
	const blocks: number[] = [];
	for (let at = 0; at < bytes.length; at += 255) {
		const block = bytes.slice(at, at + 255);
		blocks.push(block.length, ...block);
	}
	return [...blocks, 0];
}

export function writeGif(
	width: number,
	height: number,
	frames: GifFrameToWrite[],
	loopCount?: number,
): Uint8Array<ArrayBuffer> {
	const colors = [...PALETTE, ...Array(4).fill('#000000')].flatMap((color) =>
		[1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)),
	);
	const text = (characters: string) => [...characters].map((character) => character.charCodeAt(0));
	const loop = [0x21, 0xff, 11, ...text('NETSCAPE2.0'), 3, 1, ...short(loopCount ?? 0), 0];
	return new Uint8Array([
		...text('GIF89a'),
		...[...short(width), ...short(height), 0x82, 0, 0, ...colors],
		...(loopCount === undefined ? [] : loop),
		...frames.flatMap(({ pixels, place = [0, 0, width, height], delay = 10, disposal = 0, isInterlaced }) => {
			const all = Array.isArray(pixels) ? pixels : Array(place[2] * place[3]).fill(pixels);
			const codes: number[] = [];
			for (let at = 0; at < all.length; at += MOST_PIXELS)
				codes.push(128, ...all.slice(at, at + MOST_PIXELS));
			return [
				...[0x21, 0xf9, 4, (disposal << 2) | 1, ...short(delay), CLEAR, 0],
				...[0x2c, ...place.flatMap(short), isInterlaced ? 0x40 : 0],
				...[7, ...blocksOf([...codes, 129])],
			];
		}),
		0x3b,
	]);
}
