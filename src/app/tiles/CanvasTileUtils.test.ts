/*
 * Checks how keyframe rows and delta chunks become pixels, on tiles of SIDE × SIDE. Keyframes come
 * from the fixture's encoder, deltas are put together from small builders of single operations,
 * and the result is read back pixel by pixel. The decoders write into the arrays they are given,
 * the input included, so each test makes its own.
 */
import { expect, test } from 'vitest';
import { BrokenTileError, CanvasTileUtils } from './CanvasTileUtils';
import { BLUE, keyframeRows, type Pixel, RED, SIDE, solidKeyframe } from './encodeTile.fixture';

const CLEAR: Pixel = [0, 0, 0, 0];

function image(fill: Pixel = CLEAR): Uint8ClampedArray<ArrayBuffer> {
	const pixels = new Uint8ClampedArray(SIDE * SIDE * 4);
	for (let at = 0; at < pixels.length; at += 4) pixels.set(fill, at);
	return pixels;
}

function pixelOf(pixels: Uint8ClampedArray, x: number, y: number): number[] {
	return [...pixels.subarray((y * SIDE + x) * 4, (y * SIDE + x) * 4 + 4)];
}

/** Rows that can be told apart by their red. */
function numberedRows(): Uint8ClampedArray<ArrayBuffer> {
	const pixels = image();
	for (let y = 0; y < SIDE; y++) {
		for (let x = 0; x < SIDE; x++) pixels.set([y, 0, 0, 255], (y * SIDE + x) * 4);
	}
	return pixels;
}

function apply(pixels: Uint8ClampedArray, ...stream: number[]): void {
	// The offset 0 says that no keyframe comes first: the whole stream is read as chunks.
	CanvasTileUtils.updateImageFromDeltas(pixels, Uint8Array.from(stream), 0, SIDE);
}

const END = 't'.charCodeAt(0);
const copyRows = (count: number, from: number, to: number) => ['c'.charCodeAt(0), count, from, to];
const span = (y: number, x: number, ...pixels: Pixel[]) => [
	'd'.charCodeAt(0),
	y,
	x,
	pixels.length,
	...pixels.flat(),
];

test('a keyframe gives back the picture it was made from', () => {
	// Runs, single pixels, transparent edges, whole rows of one colour, and a half transparent column.
	const picture = (x: number, y: number): Pixel => {
		if (y % 7 === 0) return RED;
		if (x < 40 || y % 7 === 1) return CLEAR;
		if (x === 77) return [64, 0, 0, 128];
		return x < 150 ? [x, y, 7, 255] : BLUE;
	};
	const rows = Uint8Array.from(keyframeRows(picture));
	// Filled with 9s, so that a pixel the decoder skips, even a transparent one, differs from what
	// is expected.
	const output = image([9, 9, 9, 9]);
	expect(CanvasTileUtils.keyframeSize(rows, SIDE, SIDE)).toBe(rows.length);
	expect(CanvasTileUtils.unrle(rows, SIDE, SIDE, output)).toBe(rows.length);
	const expected = image();
	for (let y = 0; y < SIDE; y++) {
		for (let x = 0; x < SIDE; x++) {
			const pixel = picture(x, y);
			// Rounded up: 64 at alpha 128 gives 64 × 255 / 128 = 127.5, so 128.
			expected.set(pixel[3] === 128 ? [128, 0, 0, 128] : pixel, (y * SIDE + x) * 4);
		}
	}
	expect(output.findIndex((value, i) => value !== expected[i])).toBe(-1);
});

test('a red keyframe has the bytes that the protocol gives for it', () => {
	// A count of 1, low byte first, then the mask: only its lowest bit is 0, so the first pixel
	// takes the stored red and the other 255 repeat it.
	const row = `0100fe${'ff'.repeat(31)}ff0000ff`;
	const hex = Array.from(solidKeyframe(RED), (byte) => byte.toString(16).padStart(2, '0')).join('');
	expect(hex).toBe(`28b52ffda000260000013001${row.repeat(256)}`);
});

test('a keyframe that ends early leaves the rows it lacks', () => {
	// Ten whole rows of 34 + 4 bytes, then 20 bytes of the next, which is less than its header.
	const rows = Uint8Array.from(keyframeRows(() => RED)).subarray(0, 10 * 38 + 20);
	const output = image(BLUE);
	expect(CanvasTileUtils.unrle(rows, SIDE, SIDE, output)).toBe(rows.length);
	expect([pixelOf(output, 255, 9), pixelOf(output, 0, 10)]).toEqual([RED, BLUE]);
	expect(() => CanvasTileUtils.keyframeSize(rows, SIDE, SIDE)).toThrow(BrokenTileError);
});

// At alpha 100, 200 would become 510 and is capped at 255, while 1 gives 2.55 and becomes 3.
test.each<[Pixel, Pixel]>([
	[
		[64, 0, 0, 128],
		[128, 0, 0, 128],
	],
	[
		[200, 1, 0, 100],
		[255, 3, 0, 100],
	],
	[[50, 60, 70, 0], CLEAR],
	[
		[1, 2, 3, 255],
		[1, 2, 3, 255],
	],
])('%j becomes %j without the multiplied alpha', (multiplied, plain) => {
	const data = Uint8Array.from(multiplied);
	CanvasTileUtils.unpremultiply(data, 4);
	expect([...data]).toEqual(plain);
});

test('rows are copied from the picture as it was before the chunk', () => {
	const pixels = numberedRows();
	// Row 4 gets row 3 without the blue that the same chunk has just put there; row 5 is copied in
	// the next chunk, and gets it.
	apply(pixels, ...span(3, 0, BLUE), ...copyRows(1, 3, 4), END, ...copyRows(1, 3, 5), END);
	expect([3, 4, 5].map((y) => pixelOf(pixels, 0, y))).toEqual([BLUE, [3, 0, 0, 255], BLUE]);
});

test('copies and spans stop at the edge of the tile', () => {
	const pixels = numberedRows();
	// The first copy is cut to the 6 rows from 250 on. The last finds only 6 rows at its source,
	// so it fills 30 to 35 and leaves 36.
	apply(pixels, ...copyRows(10, 0, 250), ...copyRows(0, 9, 20), ...copyRows(10, 250, 30), END);
	const reds = (...rows: number[]) => rows.map((y) => pixelOf(pixels, 7, y)[0]);
	expect(reds(249, 250, 255, 20, 30, 35, 36)).toEqual([249, 0, 5, 20, 250, 255, 36]);

	// A span that passes the right edge runs on into the next row: 6 pixels land in row 0 and 4 in
	// row 1. Only the end of the image cuts it, here before the red.
	apply(pixels, ...span(0, 250, ...new Array<Pixel>(10).fill(BLUE)), ...span(255, 254, BLUE, BLUE, RED), END);
	expect([pixelOf(pixels, 255, 0), pixelOf(pixels, 3, 1), pixelOf(pixels, 255, 255)]).toEqual([
		BLUE,
		BLUE,
		BLUE,
	]);
});

test.each([
	['an unknown operation', [0], '[0]: ERROR: Unknown delta code 0'],
	['an end within a span', span(0, 0, RED, RED).slice(0, -1), 'ends within'],
	['an end within a copy', [END, 99, 1], 'ends within'],
])('%s is an error', (_case, stream, message) => {
	expect(() => apply(image(), ...stream)).toThrow(message);
});
