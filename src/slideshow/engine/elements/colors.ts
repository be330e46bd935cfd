/**
 * Colours while effects change them. Sums may lie outside of what can be shown: only what is drawn is cut off there. They
 * never change in place.
 */

const clamp = (value: number) => Math.min(1, Math.max(0, value));
/**
 * Exactly the first value at 0 and the second at 1. A time outside of that goes on beyond them.
 */
const mix = (from: number, to: number, time: number) => from * (1 - time) + to * time;

/** Each from 0 to 1. */
export class RGBColor {
	static readonly black = new RGBColor(0, 0, 0);

	constructor(
		readonly red: number,
		readonly green: number,
		readonly blue: number,
	) {}

	static interpolate(from: RGBColor, to: RGBColor, time: number): RGBColor {
		return new RGBColor(
			mix(from.red, to.red, time),
			mix(from.green, to.green, time),
			mix(from.blue, to.blue, time),
		);
	}

	equal({ red, green, blue }: RGBColor): boolean {
		// Compares what is stored, not what is drawn: a red of 1.2 and one of 1 look the same but
		// are not equal.
		return this.red === red && this.green === green && this.blue === blue;
	}

	add({ red, green, blue }: RGBColor): RGBColor {
		// Not cut off, so that nothing is lost on the way: 0.8 + 0.4 stays at 1.2, and adding -0.4
		// later leads back to about 0.8.
		return new RGBColor(this.red + red, this.green + green, this.blue + blue);
	}

	scale(factor: number): RGBColor {
		return new RGBColor(this.red * factor, this.green * factor, this.blue * factor);
	}

	convertToHSL(): HSLColor {
		// Cut off first, since the sums below count on channels from 0 to 1.
		const [red, green, blue] = this.channels();
		const most = Math.max(red, green, blue);
		const least = Math.min(red, green, blue);
		const range = most - least;
		const luminance = (most + least) / 2;
		// A grey has no hue, and a range of 0 would be a division by zero below.
		if (range === 0) return new HSLColor(0, 0, luminance);
		// The range against the widest one that this luminance allows. For (1, 0.5, 0) the
		// luminance is 0.5, so it is 1 / (1 + 0) = 1.
		const saturation = range / (luminance > 0.5 ? 2 - most - least : most + least);
		// Which channel is greatest picks the part of the circle: red around 0, green around 2,
		// blue around 4. For (1, 0.5, 0) it is 0.5, a hue of 30. With red it can be negative: (1,
		// 0, 0.5) gives -30, which the constructor turns into 330.
		let sixth = 4 + (red - green) / range;
		if (red === most) sixth = (green - blue) / range;
		else if (green === most) sixth = 2 + (blue - red) / range;
		return new HSLColor(sixth * 60, saturation, luminance);
	}

	private channels(): number[] {
		return [this.red, this.green, this.blue].map(clamp);
	}

	/** With an alpha of 1. */
	toFloat32Array(): Float32Array {
		return new Float32Array([...this.channels(), 1]);
	}

	toString(): string {
		return `rgb(${this.channels()
			.map((channel) => Math.round(channel * 255))
			.join(',')})`;
	}
}

/** The hue in degrees, from 0 to less than 360; the others from 0 to 1. */
export class HSLColor {
	readonly hue: number;

	constructor(
		hue: number,
		readonly saturation: number,
		readonly luminance: number,
	) {
		// The remainder keeps the sign of its left side, hence the second round: -30 becomes 330,
		// 360 becomes 0 and 400 becomes 40.
		this.hue = ((hue % 360) + 360) % 360;
	}

	/** Clockwise towards lower hues. From a hue to the same one that is once around. */
	static interpolate(from: HSLColor, to: HSLColor, time: number, counterClockwise: boolean): HSLColor {
		// One end is moved by a full turn where the way would otherwise run in the wrong
		// direction. Clockwise from 10 to 350 runs from 370 down to 350; counterclockwise from 350
		// to 10 runs from 350 up to 370. The constructor brings what lies beyond 360 back.
		let [start, end] = [from.hue, to.hue];
		if (!counterClockwise && start <= end) start += 360;
		if (counterClockwise && start > end) end += 360;
		return new HSLColor(
			mix(start, end, time),
			mix(from.saturation, to.saturation, time),
			mix(from.luminance, to.luminance, time),
		);
	}

	add({ hue, saturation, luminance }: HSLColor): HSLColor {
		// Only the hue wraps, so 350 + 20 is 10. The other two may leave their range until the
		// colour is converted.
		return new HSLColor(this.hue + hue, this.saturation + saturation, this.luminance + luminance);
	}

	scale(factor: number): HSLColor {
		return new HSLColor(this.hue * factor, this.saturation * factor, this.luminance * factor);
	}

	convertToRGB(): RGBColor {
		const [saturation, luminance] = [clamp(this.saturation), clamp(this.luminance)];
		// The greatest and the least channel lie equally far from the luminance: full saturation
		// at 0.5 gives 1 and 0.
		const most = luminance + saturation * Math.min(luminance, 1 - luminance);
		const least = 2 * luminance - most;
		// The three channels follow one curve over the circle: up for 60 degrees, high for 120,
		// down for 60, low for 120. Each reads it from a different place. A hue of 30 gives red at
		// 150, which is high; green at 30, halfway up; blue at 270, low: (1, 0.5, 0).
		const channel = (turn: number) => {
			// The extra 360 keeps the remainder from being negative when the turn is -120.
			const hue = (this.hue + turn + 360) % 360;
			if (hue < 60) return least + ((most - least) * hue) / 60;
			if (hue < 180) return most;
			if (hue < 240) return least + ((most - least) * (240 - hue)) / 60;
			return least;
		};
		return new RGBColor(channel(120), channel(0), channel(-120));
	}
}

const NUMBER = String.raw`\s*([-+]?\d+(?:\.\d+)?)`;
/**
 * Each unit follows its number directly, so plain "rgb" and "rgb" with percentages can't match
 * each other's texts.
 */
const listOf = (name: string, ...units: string[]) =>
	new RegExp(`${name}\\(${units.map((unit) => `${NUMBER}${unit}\\s*`).join(',')}\\)`);

const HEX = /#([\da-f]{2})([\da-f]{2})([\da-f]{2})/i;
const HSL = listOf('hsl', '', '%', '%');
const RGB = listOf('rgb', '', '', '');
const RGB_PARTS = listOf('rgb', '%', '%', '%');

/** "#RRGGBB", "rgb(255,0,0)", "rgb(100%,0%,0%)" or "hsl(0,100%,50%)". Nothing for what is no colour. */
export function colorParser(text: string): RGBColor | HSLColor | undefined {
	// A form that doesn't match gives undefined, which lets the next one try. The map also passes
	// an index, which is why parseInt is wrapped below: it would take the index for its radix.
	const read = (form: RegExp, parse: (digits: string) => number) => form.exec(text)?.slice(1).map(parse);
	const hsl = read(HSL, Number);
	if (hsl) return new HSLColor(hsl[0], hsl[1] / 100, hsl[2] / 100);
	const rgb =
		read(HEX, (digits) => Number.parseInt(digits, 16) / 255) ??
		read(RGB, (digits) => Number(digits) / 255) ??
		read(RGB_PARTS, (digits) => Number(digits) / 100);
	return rgb && new RGBColor(rgb[0], rgb[1], rgb[2]);
}
