/**
 * Softens pixels where the canvas has no filter for it. Three boxes in a row come close to a Gaussian, and cost the same
 * however far it reaches.
 */

const BOX_COUNT = 3;

export class VectorImageBlur {
	static readonly _BOX_COUNT = BOX_COUNT;

	/** Changes the RGBA bytes, which aren't premultiplied; `deviation` is in pixels. Beyond the border all is clear. */
	static blur(data: Uint8ClampedArray, width: number, height: number, deviation: number): void {
		if (!(deviation > 0 && width > 0 && height > 0)) return;
		const radii = VectorImageBlur.boxSizes(deviation).map((size) => (size - 1) / 2);
		const size = width * height;
		const work = new Float32Array(size);
		const blurred = (channel: Float32Array) => {
			for (const radius of radii) {
				for (let y = 0; y < height; y++) blurLine(channel, work, y * width, 1, width, radius);
				for (let x = 0; x < width; x++) blurLine(work, channel, x, width, height, radius);
			}
			return channel;
		};

		// Colours count by how much they cover, so that clear pixels bring none.
		const channels = [0, 1, 2, 3].map((offset) => {
			const channel = new Float32Array(size);
			for (let at = 0, byte = 0; at < size; at++, byte += 4) {
				channel[at] = offset === 3 ? data[byte + 3] : (data[byte + offset] * data[byte + 3]) / 255;
			}
			return blurred(channel);
		});
		const alpha = channels[3];
		for (let at = 0, byte = 0; at < size; at++, byte += 4) {
			const share = alpha[at] > 0 ? 255 / alpha[at] : 0;
			for (let offset = 0; offset < 3; offset++) data[byte + offset] = channels[offset][at] * share;
			data[byte + 3] = alpha[at];
		}
	}

	/** Odd widths, whose variances add up to that of the Gaussian as closely as can be. */
	static boxSizes(deviation: number): number[] {
		const n = BOX_COUNT;
		const variance = deviation ** 2;
		const widest = Math.floor(Math.sqrt((12 * variance) / n + 1));
		const lower = widest % 2 ? widest : widest - 1;
		const narrow = Math.round((12 * variance - n * lower ** 2 - 4 * n * lower - 3 * n) / (-4 * lower - 4));
		return Array.from({ length: n }, (_, box) => (box < narrow ? lower : lower + 2));
	}
}

/** Each value becomes the mean of those up to `radius` away. */
function blurLine(
	from: Float32Array,
	to: Float32Array,
	start: number,
	step: number,
	length: number,
	radius: number,
): void {
	const share = 1 / (2 * radius + 1);
	let sum = 0;
	for (let at = 0; at <= Math.min(radius, length - 1); at++) sum += from[start + at * step];
	for (let at = 0; at < length; at++) {
		to[start + at * step] = sum * share;
		if (at + radius + 1 < length) sum += from[start + (at + radius + 1) * step];
		if (at >= radius) sum -= from[start + (at - radius) * step];
	}
}
