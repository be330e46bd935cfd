/** Writes tiles as a server does, for tests: simply, without compressing anything. */

/** Red, green, blue, alpha; colours multiplied by alpha. */
export type Pixel = readonly [number, number, number, number];

export const SIDE = 256;
export const RED: Pixel = [255, 0, 0, 255];
export const BLUE: Pixel = [0, 0, 255, 255];

/** The rows of a keyframe, from a function that gives each pixel. */
export function keyframeRows(pixelAt: (x: number, y: number) => Pixel): number[] {
	const rows: number[] = [];
	for (let y = 0; y < SIDE; y++) {
		const mask = new Array<number>(32).fill(0);
		const stored: number[] = [];
		let last = 0;
		for (let x = 0; x < SIDE; x++) {
			const pixel = pixelAt(x, y);
			const word = pixel[0] | (pixel[1] << 8) | (pixel[2] << 16) | (pixel[3] << 24);
			if (word === last) mask[x >> 3] |= 1 << (x & 7);
			else stored.push(...pixel);
			last = word;
		}
		const count = stored.length / 4;
		rows.push(count & 255, count >> 8, ...mask, ...stored);
	}
	return rows;
}

/** A Zstandard frame that holds the bytes as they are. */
export function frame(content: ArrayLike<number>): Uint8Array<ArrayBuffer> {
	const size = content.length;
	// One segment with its size in four bytes, then blocks of at most 128 KiB.
	const bytes = [0x28, 0xb5, 0x2f, 0xfd, 0xa0, ...littleEndian(size, 4)];
	for (let at = 0; at < size || at === 0; at += 0x20000) {
		const length = Math.min(0x20000, size - at);
		const isLast = at + length >= size;
		bytes.push(...littleEndian((length << 3) | Number(isLast), 3));
		for (let i = 0; i < length; i++) bytes.push(content[at + i]);
	}
	return Uint8Array.from(bytes);
}

/** A Zstandard frame of a few bytes that unpacks to one byte, repeated for so many blocks of 128 KiB. */
export function repeatedByte(byte: number, blocks: number): number[] {
	const bytes = [0x28, 0xb5, 0x2f, 0xfd, 0xa0, ...littleEndian(blocks * 0x20000, 4)];
	for (let block = 1; block <= blocks; block++) {
		bytes.push(...littleEndian((0x20000 << 3) | 2 | Number(block === blocks), 3), byte);
	}
	return bytes;
}

export function solidKeyframe(pixel: Pixel): Uint8Array<ArrayBuffer> {
	return frame(keyframeRows(() => pixel));
}

function littleEndian(value: number, bytes: number): number[] {
	return Array.from({ length: bytes }, (_, i) => (value >>> (i * 8)) & 255);
}
