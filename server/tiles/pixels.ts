/**
 * Tiles as the wire carries them, before compression. A keyframe holds every row of the picture, with repeated
 * pixels left out; a delta holds what turns one picture into another. Pixels are 32-bit words, red in the
 * lowest byte, with their colours multiplied by alpha.
 */

/** The masks of the rows have this many bits, and the operands of a delta are bytes. */
export const LARGEST_TILE = 256;

/** Sides and pixels of a picture. */
export interface Picture {
	width: number;
	height: number;
	pixels: Uint32Array;
}

/** Each row begins with the number of its pixels and a bit for each column: 1 repeats the pixel before. */
const MASK = 2;
const ROW_HEAD = MASK + LARGEST_TILE / 8;

/** `pixels` are those of a canvas: red, green, blue and alpha. */
export function multiplyByAlpha(pixels: Uint8ClampedArray): void {
	for (let at = 3; at < pixels.length; at += 4) {
		const alpha = pixels[at] / 255;
		if (alpha === 1) continue;
		for (let channel = at - 3; channel < at; channel++) pixels[channel] *= alpha;
	}
}

export function writeKeyframe({ width, height, pixels }: Picture): Uint8Array {
	const parts: Uint8Array[] = [];
	for (let y = 0; y < height; y++) {
		const head = Buffer.alloc(ROW_HEAD);
		const stored = new Uint32Array(width);
		let count = 0;
		let last = 0;
		for (let x = 0; x < width; x++) {
			const pixel = pixels[y * width + x];
			if (pixel === last) head[MASK + (x >> 3)] |= 1 << (x & 7);
			else {
				stored[count++] = pixel;
				last = pixel;
			}
		}
		head.writeUInt16LE(count);
		parts.push(head, bytesOf(stored.subarray(0, count)));
	}
	return Buffer.concat(parts);
}

export function readKeyframe(bytes: Uint8Array, width: number, height: number): Picture {
	const pixels = new Uint32Array(width * height);
	const words = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
	let at = 0;
	for (let y = 0; y < height; y++) {
		const mask = at + MASK;
		at += ROW_HEAD;
		let last = 0;
		for (let x = 0; x < width; x++) {
			if (!(bytes[mask + (x >> 3)] & (1 << (x & 7)))) {
				last = words.getUint32(at, true);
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
const LONGEST_SPAN = 255;

/** What turns one picture into another of the same size, or nothing when they are alike. */
export function writeDelta(from: Picture, to: Picture): Uint8Array | undefined {
	const before = rowsOf(from);
	const rowsByLook = new Map(before.map((row, y) => [hash(row), y]));
	const parts: Uint8Array[] = [];
	for (const [y, row] of rowsOf(to).entries()) {
		if (isSame(before[y], row)) continue;
		// Lines that have moved need no pixels.
		const source = rowsByLook.get(hash(row));
		if (source !== undefined && isSame(before[source], row)) {
			parts.push(Uint8Array.of(COPY_ROWS, 1, source, y));
			continue;
		}
		let start = row.findIndex((pixel, x) => pixel !== before[y][x]);
		const end = row.findLastIndex((pixel, x) => pixel !== before[y][x]) + 1;
		for (; start < end; start += LONGEST_SPAN) {
			const span = row.subarray(start, Math.min(end, start + LONGEST_SPAN));
			parts.push(Uint8Array.of(NEW_SPAN, y, start, span.length), bytesOf(span));
		}
	}
	return parts.length ? Buffer.concat([...parts, Uint8Array.of(END)]) : undefined;
}

function rowsOf({ width, height, pixels }: Picture): Uint32Array[] {
	return Array.from({ length: height }, (_, y) => pixels.subarray(y * width, (y + 1) * width));
}

function isSame(a: Uint32Array, b: Uint32Array): boolean {
	return Buffer.compare(bytesOf(a), bytesOf(b)) === 0;
}

function hash(row: Uint32Array): number {
	let hash = 0;
	for (const pixel of row) hash = Math.imul(hash ^ pixel, 0x01000193);
	return hash;
}

function bytesOf({ buffer, byteOffset, byteLength }: Uint32Array): Uint8Array {
	return new Uint8Array(buffer, byteOffset, byteLength);
}
