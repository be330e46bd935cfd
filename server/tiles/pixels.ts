/**
 * Tiles as the wire carries them, before compression. A keyframe holds every row of the picture, with repeated
 * pixels left out; a delta holds what turns one picture into another. Pixels are 32-bit words, red in the
 * lowest byte, and either opaque or nothing, so that it makes no difference whether alpha is multiplied in.
 */

/** The masks of the rows have this many bits, and the counts of a delta are bytes. */
export const LARGEST_TILE = 256;

/** Sides and pixels of a picture. */
export interface Picture {
	width: number;
	height: number;
	pixels: Uint32Array;
}

const MASK_BYTES = LARGEST_TILE / 8;
const ROW_HEAD = 2 + MASK_BYTES;

export function writeKeyframe({ width, height, pixels }: Picture): Uint8Array {
	const bytes = new Uint8Array(height * (ROW_HEAD + width * 4));
	let at = 0;
	for (let y = 0; y < height; y++) {
		const head = at;
		at += ROW_HEAD;
		let last = 0;
		for (let x = 0; x < width; x++) {
			const pixel = pixels[y * width + x];
			if (pixel === last) bytes[head + 2 + (x >> 3)] |= 1 << (x & 7);
			else {
				at = writePixel(bytes, at, pixel);
				last = pixel;
			}
		}
		const count = (at - head - ROW_HEAD) / 4;
		bytes[head] = count & 255;
		bytes[head + 1] = count >> 8;
	}
	return bytes.subarray(0, at);
}

export function readKeyframe(bytes: Uint8Array, width: number, height: number): Picture {
	const pixels = new Uint32Array(width * height);
	let at = 0;
	for (let y = 0; y < height; y++) {
		const mask = at + 2;
		at += ROW_HEAD;
		let last = 0;
		for (let x = 0; x < width; x++) {
			if (!(bytes[mask + (x >> 3)] & (1 << (x & 7)))) {
				last = (bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16) | (bytes[at + 3] << 24)) >>> 0;
				at += 4;
			}
			pixels[y * width + x] = last;
		}
	}
	return { width, height, pixels };
}

const COPY_ROWS = 'c'.charCodeAt(0);
const NEW_SPAN = 'd'.charCodeAt(0);
const END = 't'.charCodeAt(0);
const LARGEST_COUNT = 255;

/** What turns one picture into another of the same size, or nothing when they are alike. */
export function writeDelta(from: Picture, to: Picture): Uint8Array | undefined {
	const { width, height } = to;
	const changed: number[] = [];
	for (let y = 0; y < height; y++) if (!isSameRow(from, y, to, y)) changed.push(y);
	if (!changed.length) return undefined;

	const bytes = new Uint8Array(changed.length * (4 * Math.ceil(width / LARGEST_COUNT) + width * 4) + 1);
	let at = 0;
	const rowsByLook = new Map<number, number>();
	for (let y = height - 1; y >= 0; y--) rowsByLook.set(hashRow(from, y), y);
	for (let i = 0; i < changed.length; i++) {
		const y = changed[i];
		const source = rowsByLook.get(hashRow(to, y));
		if (source !== undefined && isSameRow(from, source, to, y)) {
			// Lines that have moved: as many rows as go on alike.
			let count = 1;
			while (
				count < LARGEST_COUNT &&
				changed[i + count] === y + count &&
				source + count < height &&
				isSameRow(from, source + count, to, y + count)
			) {
				count++;
			}
			bytes.set([COPY_ROWS, count, source, y], at);
			at += 4;
			i += count - 1;
		} else at = writeRow(bytes, at, from, to, y);
	}
	bytes[at++] = END;
	return bytes.subarray(0, at);
}

/** The part of a row from the first to the last pixel that differ. */
function writeRow(bytes: Uint8Array, at: number, from: Picture, to: Picture, y: number): number {
	const row = y * to.width;
	let start = row;
	let end = row + to.width;
	while (from.pixels[start] === to.pixels[start]) start++;
	while (from.pixels[end - 1] === to.pixels[end - 1]) end--;
	while (start < end) {
		const count = Math.min(LARGEST_COUNT, end - start);
		bytes.set([NEW_SPAN, y, start - row, count], at);
		at += 4;
		for (let i = 0; i < count; i++) at = writePixel(bytes, at, to.pixels[start++]);
	}
	return at;
}

function writePixel(bytes: Uint8Array, at: number, pixel: number): number {
	bytes[at] = pixel;
	bytes[at + 1] = pixel >> 8;
	bytes[at + 2] = pixel >> 16;
	bytes[at + 3] = pixel >> 24;
	return at + 4;
}

function isSameRow(a: Picture, rowA: number, b: Picture, rowB: number): boolean {
	const { width } = a;
	for (let x = 0; x < width; x++) {
		if (a.pixels[rowA * width + x] !== b.pixels[rowB * width + x]) return false;
	}
	return true;
}

function hashRow({ width, pixels }: Picture, row: number): number {
	let hash = 0;
	for (let i = row * width; i < (row + 1) * width; i++) hash = Math.imul(hash ^ pixels[i], 0x01000193);
	return hash;
}
