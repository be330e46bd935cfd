/**
 * Reads what a GIF consists of: its frames, each a rectangle that is drawn over what the ones before it have left. Only
 * browsers without a decoder of their own need it. It throws at a file that it can't make out.
 */

interface Frame {
	readonly x: number;
	readonly y: number;
	readonly width: number;
	readonly height: number;
	/** Hundredths of a second. */
	readonly delay: number;
	/** What becomes of it before the next one: 2 leaves nothing in its place, 3 what was there before it. */
	readonly disposal: number;
	/** Red, green and blue in turn. */
	readonly colors: Uint8Array;
	/** The colour that isn't drawn. */
	readonly transparent?: number;
	readonly isInterlaced: boolean;
	/** Where its packed pixels begin. */
	readonly start: number;
}

/** Rows come in four passes: where each begins, and how far apart its rows lie. */
const INTERLACED = [
	[0, 8],
	[4, 8],
	[2, 4],
	[1, 2],
] as const;

const MOST_CODES = 4096;

export class GifReader {
	readonly width: number;
	readonly height: number;
	readonly frames: readonly Frame[];
	/** 0 is for ever. Missing where the file doesn't say. */
	loopCount?: number;
	private at = 6;

	constructor(private readonly bytes: Uint8Array) {
		if (!/^GIF8[79]a/.test(String.fromCharCode(...bytes.subarray(0, 6)))) throw new Error('Not a GIF');
		[this.width, this.height] = [this.short(), this.short()];
		const flags = this.byte();
		this.at += 2;
		const frames: Frame[] = [];
		const colors = this.colorTable(flags);
		let control = { delay: 0, disposal: 0 };
		for (let block = this.byte(); block !== 0x3b; block = this.byte()) {
			if (block === 0x21) control = this.extension() ?? control;
			else if (block === 0x2c) {
				frames.push(this.frame(control, colors));
				control = { delay: 0, disposal: 0 };
			} else throw new Error(`Unknown block ${block}`);
		}
		if (!frames.length) throw new Error('No frames');
		this.frames = frames;
	}

	/** Over the pixels of the whole picture: red, green, blue and alpha in turn. */
	drawFrame(index: number, pixels: Uint8ClampedArray): void {
		const frame = this.frames[index];
		const { x, y, width, colors, transparent } = frame;
		const indexes = this.unpack(frame);
		let at = 0;
		for (const row of rowsOf(frame)) {
			for (let column = 0; column < width; column++) {
				const color = indexes[at++];
				if (color === transparent || x + column >= this.width || y + row >= this.height) continue;
				const target = ((y + row) * this.width + x + column) * 4;
				for (let channel = 0; channel < 3; channel++) {
					pixels[target + channel] = colors[color * 3 + channel];
				}
				pixels[target + 3] = 255;
			}
		}
	}

	private byte(): number {
		if (this.at >= this.bytes.length) throw new Error('The file ends too early');
		return this.bytes[this.at++];
	}

	private short(): number {
		return this.byte() | (this.byte() << 8);
	}

	private colorTable(flags: number): Uint8Array {
		const length = flags & 0x80 ? 3 * (2 << (flags & 7)) : 0;
		this.at += length;
		return this.bytes.subarray(this.at - length, this.at);
	}

	/** What it says of the next frame, if that is what it is about. */
	private extension(): { delay: number; disposal: number; transparent?: number } | undefined {
		const label = this.byte();
		const start = this.at + 1;
		const isLoop =
			label === 0xff && /^NETSCAPE2\.0/.test(String.fromCharCode(...this.bytes.subarray(start, start + 11)));
		this.skipBlocks();
		const { bytes } = this;
		if (isLoop && bytes[start + 11] === 3) this.loopCount = bytes[start + 13] | (bytes[start + 14] << 8);
		if (label !== 0xf9) return undefined;
		const flags = bytes[start];
		return {
			delay: bytes[start + 1] | (bytes[start + 2] << 8),
			disposal: (flags >> 2) & 7,
			transparent: flags & 1 ? bytes[start + 3] : undefined,
		};
	}

	private frame(
		control: { delay: number; disposal: number; transparent?: number },
		shared: Uint8Array,
	): Frame {
		const [x, y, width, height] = [this.short(), this.short(), this.short(), this.short()];
		const flags = this.byte();
		const own = this.colorTable(flags);
		const start = this.at++;
		this.skipBlocks();
		const colors = own.length ? own : shared;
		return { ...control, x, y, width, height, colors, isInterlaced: Boolean(flags & 0x40), start };
	}

	private skipBlocks(): void {
		for (let length = this.byte(); length; length = this.byte()) this.at += length;
	}

	/** The colours of the frame's pixels. Each code stands for a row of them: that of an earlier code, and one more. */
	private unpack({ start, width, height }: Frame): Uint8Array {
		const { bytes } = this;
		const pixels = new Uint8Array(width * height);
		const smallest = bytes[start];
		if (smallest > 11) throw new Error('Damaged pixels');
		const [clear, end] = [1 << smallest, (1 << smallest) + 1];
		const before = new Uint16Array(MOST_CODES);
		const last = new Uint8Array(MOST_CODES);
		const first = new Uint8Array(MOST_CODES);
		const lengths = new Uint16Array(MOST_CODES);
		for (let code = 0; code < clear; code++) {
			last[code] = first[code] = code;
			lengths[code] = 1;
		}
		let [codes, size, previous] = [end + 1, smallest + 1, -1];
		let [bits, bitCount, filled] = [0, 0, 0];
		for (let block = start + 1; bytes[block]; block += bytes[block] + 1) {
			for (const byte of bytes.subarray(block + 1, block + 1 + bytes[block])) {
				bits |= byte << bitCount;
				bitCount += 8;
				while (bitCount >= size) {
					const code = bits & ((1 << size) - 1);
					bits >>>= size;
					bitCount -= size;
					if (code === end) return pixels;
					if (code === clear) {
						[codes, size, previous] = [end + 1, smallest + 1, -1];
						continue;
					}
					if (code > codes || (code === codes && previous < 0)) throw new Error('Damaged pixels');
					if (previous >= 0 && codes < MOST_CODES) {
						before[codes] = previous;
						first[codes] = first[previous];
						last[codes] = first[code === codes ? previous : code];
						lengths[codes] = lengths[previous] + 1;
						codes++;
						if (codes === 1 << size && size < 12) size++;
					}
					const until = filled + lengths[code];
					for (let at = until, rest = code; at > filled; rest = before[rest]) pixels[--at] = last[rest];
					filled = until;
					previous = code;
				}
			}
		}
		return pixels;
	}
}

function rowsOf({ height, isInterlaced }: Frame): number[] {
	const passes = isInterlaced ? INTERLACED : [[0, 1] as const];
	return passes.flatMap(([start, step]) =>
		Array.from({ length: Math.max(0, Math.ceil((height - start) / step)) }, (_, row) => start + row * step),
	);
}
