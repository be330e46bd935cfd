/** The colours of a gradient as stops of a ramp: read, turned into transparency, cut into flat bands. */

import type { Gradient } from '../../protocol/vectors/primitives';
import type { VectorGradientPrimitiveRenderer } from './VectorGradientPrimitiveRenderer';

export interface RampColor {
	/** Whole numbers to 255. */
	red: number;
	green: number;
	blue: number;
	/** 0 to 1 */
	alpha: number;
}

export interface RampStop extends RampColor {
	offset: number;
}

type Drawer = VectorGradientPrimitiveRenderer;

export const ramps = {
	/** With a `fill`, the ramp has that colour all along, and is the more transparent the brighter its stops are. */
	_rampStops(this: Drawer, gradient: Gradient, fill?: RampColor): RampStop[] {
		const stops = placed(gradient.colorStops).map(({ offset, color, opacity }): RampStop => {
			if (fill) return { ...fill, alpha: 1 - luminance(this._parseColor(color)), offset };
			const own = this._parseColor(color && this._fillColor(color));
			return { ...own, alpha: typeof opacity === 'number' ? opacity : own.alpha, offset };
		});
		const { steps = 0 } = gradient;
		return steps > 0 && stops.length > 1 ? this._bandStops(stops, steps) : stops;
	},

	/** The first band between two stops has the colour of the one, the last band that of the other. */
	_bandStops(this: Drawer, stops: readonly RampStop[], steps: number): RampStop[] {
		const banded: RampStop[] = [];
		for (const [at, second] of stops.entries()) {
			const first = stops[at - 1];
			// Stops at one place are a hard edge already.
			if (!first || !(second.offset > first.offset)) continue;
			const bands = Math.max(1, Math.min(Math.floor(steps), this._bandLimit(first, second)));
			const width = (second.offset - first.offset) / bands;
			for (let band = 0; band < bands; band++) {
				const color = bands > 1 ? this._mixColor(first, second, band / (bands - 1)) : first;
				const [from, to] = [first.offset + band * width, first.offset + (band + 1) * width];
				// Rounding may carry the last one past the end, which a canvas refuses.
				banded.push({ ...color, offset: from }, { ...color, offset: Math.min(to, second.offset) });
			}
		}
		return banded.length ? banded : [...stops];
	},

	/** More bands than this can't be told apart. */
	_bandLimit(this: Drawer, first: RampColor, second: RampColor): number {
		const difference = Math.max(
			Math.abs(second.red - first.red),
			Math.abs(second.green - first.green),
			Math.abs(second.blue - first.blue),
			// Stops of a transparency differ in nothing else.
			Math.abs(second.alpha - first.alpha) * 255,
		);
		return Math.round(difference / 2);
	},

	_mixColor(this: Drawer, first: RampColor, second: RampColor, share: number): RampColor {
		const mix = (from: number, to: number) => from + (to - from) * share;
		return {
			red: Math.round(mix(first.red, second.red)),
			green: Math.round(mix(first.green, second.green)),
			blue: Math.round(mix(first.blue, second.blue)),
			alpha: mix(first.alpha, second.alpha),
		};
	},

	/** What is no colour is black. */
	_parseColor(this: Drawer, color: unknown): RampColor {
		const [, digits = '0'] = /^#([\da-f]{6})/i.exec(String(color)) ?? [];
		const value = Number.parseInt(digits, 16);
		return { red: value >> 16, green: (value >> 8) & 255, blue: value & 255, alpha: 1 };
	},

	_cssColor(this: Drawer, { red, green, blue, alpha }: RampColor): string {
		return `rgba(${red},${green},${blue},${alpha})`;
	},
};

/** Those stops that say where they are; a canvas takes no others. */
export function placed<Stop extends { offset: number }>(stops: readonly Stop[] | undefined): Stop[] {
	return (stops ?? [])
		.filter(({ offset }) => Number.isFinite(offset))
		.map((stop) => ({ ...stop, offset: Math.min(Math.max(stop.offset, 0), 1) }));
}

function luminance({ red, green, blue }: RampColor): number {
	return (0.299 * red + 0.587 * green + 0.114 * blue) / 255;
}
