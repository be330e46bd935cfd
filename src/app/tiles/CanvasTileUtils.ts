/**
 * The pixel formats that travel inside a tile's compressed bytes, and how they become the image data of a
 * canvas. Runs in the decode workers, and on the page where there are none.
 *
 * A keyframe gives each row as a count, a mask of 256 bits (0: take the next stored pixel, 1: repeat the
 * last one) and the stored pixels. A delta is a list of chunks of operations on the image so far. Pixels
 * are red, green, blue, alpha; the server multiplies colours by alpha, image data wants them without.
 */

/** Count and mask of a keyframe row. */
const ROW_HEADER = 34;
const COPY_ROWS = 99;
const NEW_SPAN = 100;
const END_OF_CHUNK = 116;

/**
 * Far more than the changes of one tile: chunks in a stream, and how often a chunk copies the height of the tile.
 * A hundred broken bytes can unpack to copies that take minutes, while no other tile gets decoded.
 */
const MAX_CHUNKS = 1000;
const MAX_HEIGHTS_COPIED = 4;

/** The bytes of a tile are not what the format says. */
export class BrokenTileError extends Error {}

export class CanvasTileUtils {
	private static unpremultiplyTable?: Uint8Array;
	/** The image as it was before a chunk. One buffer serves all tiles. */
	private static previousImage = new Uint8ClampedArray(0);

	/** The plain value of a colour at alpha × 256 + its multiplied value. */
	static getUnpremultiplyTable(): Uint8Array {
		if (!CanvasTileUtils.unpremultiplyTable) {
			const table = new Uint8Array(256 * 256);
			for (let alpha = 1; alpha < 256; alpha++) {
				for (let value = 0; value < 256; value++) {
					table[alpha * 256 + value] = Math.min(255, Math.ceil((value * 255) / alpha));
				}
			}
			CanvasTileUtils.unpremultiplyTable = table;
		}
		return CanvasTileUtils.unpremultiplyTable;
	}

	/** Converts pixels in place to colours that are not multiplied by alpha. */
	static unpremultiply(data: Uint8Array, byteLength: number, byteOffset = 0): void {
		for (let at = byteOffset; at < byteOffset + byteLength; at += 4) {
			const alpha = data[at + 3];
			if (alpha === 255) continue;
			if (alpha === 0) {
				// Beside the page. Most documents have nothing else that isn't opaque, and never need the table.
				data.fill(0, at, at + 3);
				continue;
			}
			const table = CanvasTileUtils.getUnpremultiplyTable();
			const row = alpha * 256;
			data[at] = table[row + data[at]];
			data[at + 1] = table[row + data[at + 1]];
			data[at + 2] = table[row + data[at + 2]];
		}
	}

	/** The length of a keyframe's rows. Without an error, what follows them are delta chunks. */
	static keyframeSize(data: Uint8Array, width: number, height: number): number {
		let offset = 0;
		for (let y = 0; y < height; y++) {
			const count = data[offset] | (data[offset + 1] << 8);
			offset += ROW_HEADER + count * 4;
			// Also when the count itself lies beyond the end.
			if (!(count <= width && offset <= data.length)) throw new BrokenTileError(`Broken keyframe row ${y}`);
		}
		return offset;
	}

	/**
	 * Decodes keyframe rows into `output`, whose place in its buffer is a multiple of 4, and returns how many
	 * bytes of `data` they took. Rows that `data` doesn't hold whole leave the output as it was.
	 *
	 * Within a row nothing depends on the picture but the number of steps: a branch per pixel would be guessed
	 * wrong at every edge of a letter, and take twice as long.
	 */
	static unrle(
		data: Uint8Array,
		width: number,
		height: number,
		output: Uint8ClampedArray | Uint8Array,
		outputOffset = 0,
	): number {
		const input = new DataView(data.buffer, data.byteOffset, data.byteLength);
		const pixels = new Int32Array(output.buffer, output.byteOffset + outputOffset, width * height);
		let offset = 0;
		let to = 0;
		for (let y = 0; y < height; y++) {
			const stored = offset + ROW_HEADER;
			if (stored > data.length) return data.length;
			const next = stored + input.getUint16(offset, true) * 4;
			if (next > data.length) return data.length;

			let everyAlpha = -1;
			for (let at = stored; at < next; at += 4) everyAlpha &= input.getInt32(at, true);
			if (everyAlpha >>> 24 !== 255) CanvasTileUtils.unpremultiply(data, next - stored, stored);

			const rowEnd = to + width;
			if (next === stored + 4 && !(data[offset + 2] & 1)) {
				// One colour from the first pixel on, as between two lines.
				pixels.fill(input.getInt32(stored, true), to, rowEnd);
				to = rowEnd;
				offset = next;
				continue;
			}

			// `from` is where the last pixel is read from. Before the first stored one that is the end of the
			// mask, which stands in for a transparent pixel until the row is done.
			let from = stored - 4;
			const lastMask = input.getInt32(from, true);
			input.setInt32(from, 0, true);
			for (let maskAt = offset + 2; to < rowEnd; maskAt += 4) {
				let fresh = ~(maskAt === stored - 4 ? lastMask : input.getInt32(maskAt, true));
				const end = Math.min(to + 32, rowEnd);
				if (fresh === 0) {
					const repeated = input.getInt32(from, true);
					while (to < end) pixels[to++] = repeated;
				} else {
					while (to < end) {
						from += (fresh & 1) << 2;
						fresh >>>= 1;
						pixels[to++] = input.getInt32(from, true);
					}
				}
			}
			input.setInt32(stored - 4, lastMask, true);
			offset = next;
		}
		return offset;
	}

	/** Applies the delta chunks that begin at `keyframeDeltaSize` to the image of a tile. */
	static updateImageFromDeltas(
		imageData: Uint8ClampedArray,
		deltas: Uint8Array,
		keyframeDeltaSize: number,
		tileSize: number,
	): void {
		let offset = keyframeDeltaSize;
		for (let chunks = 1; offset < deltas.length; chunks++) {
			if (chunks > MAX_CHUNKS) throw new BrokenTileError('Too many changes');
			const chunk = deltas.subarray(offset);
			const before = CanvasTileUtils.hasRowCopy(chunk) ? CanvasTileUtils.snapshot(imageData) : imageData;
			offset += CanvasTileUtils.applyDeltaChunk(imageData, chunk, before, tileSize, tileSize);
		}
	}

	/** Applies the first chunk of `delta` and returns its length. Row copies read `oldData`. */
	static applyDeltaChunk(
		imgData: Uint8ClampedArray,
		delta: Uint8Array,
		oldData: Uint8ClampedArray,
		width: number,
		height: number,
	): number {
		const rowLength = width * 4;
		let copiedRows = 0;
		let at = 0;
		while (at < delta.length) {
			const code = delta[at];
			if (code === END_OF_CHUNK) return at + 1;
			if (code !== COPY_ROWS && code !== NEW_SPAN) {
				throw new BrokenTileError(`[${at}]: ERROR: Unknown delta code ${code}`);
			}
			const length = code === NEW_SPAN ? delta[at + 3] * 4 : 0;
			const next = at + 4 + length;
			if (!(next <= delta.length)) throw new BrokenTileError(`[${at}]: The delta ends within an operation`);
			if (code === COPY_ROWS) {
				const [count, source, destination] = delta.subarray(at + 1, at + 4);
				const from = source * rowLength;
				const rows = Math.min(count, height - destination);
				copiedRows += rows;
				if (copiedRows > MAX_HEIGHTS_COPIED * height) throw new BrokenTileError('Too many rows copied');
				if (rows > 0) imgData.set(oldData.subarray(from, from + rows * rowLength), destination * rowLength);
			} else {
				const to = delta[at + 1] * rowLength + delta[at + 2] * 4;
				CanvasTileUtils.unpremultiply(delta, length, at + 4);
				if (to < imgData.length)
					imgData.set(delta.subarray(at + 4, Math.min(next, at + 4 + imgData.length - to)), to);
			}
			at = next;
		}
		return at;
	}

	/** Whether the first chunk of `delta` copies rows. */
	static hasRowCopy(delta: Uint8Array): boolean {
		let at = 0;
		while (delta[at] === NEW_SPAN) at += 4 + delta[at + 3] * 4;
		return delta[at] === COPY_ROWS;
	}

	static snapshot(image: Uint8ClampedArray): Uint8ClampedArray {
		if (CanvasTileUtils.previousImage.length !== image.length) {
			CanvasTileUtils.previousImage = new Uint8ClampedArray(image.length);
		}
		CanvasTileUtils.previousImage.set(image);
		return CanvasTileUtils.previousImage;
	}
}
