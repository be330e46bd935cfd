/**
 * The colours of drawing primitives, and what becomes of them on a dark document. Measures and thresholds are the
 * engine's, so that both ends draw the same.
 */

export interface Channels {
	/** Each from 0 to 1, as a byte of sRGB divided by 255. */
	r: number;
	g: number;
	b: number;
}

/** A text without a colour of its own: black or white, as its ground asks for. */
export const AUTOMATIC = 'auto';
export const DEFAULT_DOCUMENT_BACKGROUND = '#FFFFFF';

/** Where the view's background is to be read; without a view it is white. */
export const view: { background?: () => string } = {};

/** A luminance below this counts as dark. */
const LIGHT = 88 / 255;
/** What becomes dark is no lighter than this. */
const DARK = 0.2;
/** What becomes light is no darker than this. */
const BRIGHT = 0.5;
/** The engine takes the usual fill of shapes for light, though it would be dark. */
const usualFill = { r: 0x72, g: 0x9f, b: 0xcf };

/** Only "#" and six digits are a colour. */
export function parse(color: unknown): Channels | undefined {
	if (typeof color !== 'string' || !/^#[\da-f]{6}$/i.test(color)) return undefined;
	const value = Number.parseInt(color.slice(1), 16);
	return { r: (value >> 16) / 255, g: ((value >> 8) & 255) / 255, b: (value & 255) / 255 };
}

export function format({ r, g, b }: Channels): string {
	const digits = (channel: number) =>
		Math.round(clamp(channel) * 255)
			.toString(16)
			.padStart(2, '0');
	return `#${digits(r)}${digits(g)}${digits(b)}`.toUpperCase();
}

/** What is seen of a fill that lets so much of what is behind it through. */
export function blend(fill: string, behind: string, transparency: number): string {
	const [above, below] = [parse(fill), parse(behind)];
	if (!above || !below) return fill;
	const mix = (a: number, b: number) => a * (1 - transparency) + b * transparency;
	return format({ r: mix(above.r, below.r), g: mix(above.g, below.g), b: mix(above.b, below.b) });
}

/** From 0 for black to 1 for white. */
export function wcagLuminance({ r, g, b }: Channels): number {
	return 0.2126 * toLinear(clamp(r)) + 0.7152 * toLinear(clamp(g)) + 0.0722 * toLinear(clamp(b));
}

export function isDark(color: unknown): boolean {
	const channels = parse(color);
	if (!channels) return false;
	const [r, g, b] = [channels.r, channels.g, channels.b].map((channel) => Math.round(channel * 255));
	if (r === usualFill.r && g === usualFill.g && b === usualFill.b) return false;
	return Math.floor(wcagLuminance(channels) * 255) <= 87;
}

/** For lines and letters on a dark ground: of the same hue, with light and dark changed over. */
export function getLightVariant(color: string): string {
	const channels = parse(color);
	if (!channels) return color;
	const luminance = wcagLuminance(channels);
	const ceiling = 1 - BRIGHT * saturationOf(channels);
	const target = ceiling - luminance * (ceiling - BRIGHT);
	if (luminance < 0.001) {
		const grey = toSrgb(target);
		return format({ r: grey, g: grey, b: grey });
	}
	const scaled = mapChannels(channels, (channel) => (toLinear(channel) * target) / luminance);
	const largest = Math.max(scaled.r, scaled.g, scaled.b);
	const pulled =
		largest <= 1
			? scaled
			: // Towards the grey of that luminance, until all of it can be shown.
				mapChannels(scaled, (value) => target + ((value - target) * (1 - target)) / (largest - target));
	return format(mapChannels(pulled, toSrgb));
}

/** For fills on a dark document: of the same hue, the lighter the colour the closer to the background. */
export function getDarkVariant(color: string, background: string): string {
	const channels = parse(color);
	if (!channels || isDark(color)) return color;
	const behind = parse(background);
	const darkest = Math.min(behind ? wcagLuminance(behind) : 0, DARK);
	const floor = darkest + (saturationOf(channels) * (DARK - darkest)) / 2;
	const luminance = wcagLuminance(channels);
	const target = floor + clamp((1 - luminance) / (1 - LIGHT)) * (DARK - floor);
	return format(mapChannels(channels, (channel) => toSrgb((toLinear(channel) * target) / luminance)));
}

/** Of the view, as the engine last named it. */
export function documentBackground(): string {
	const color = view.background?.().trim();
	return color && parse(color) ? color : DEFAULT_DOCUMENT_BACKGROUND;
}

function clamp(value: number): number {
	return Math.min(Math.max(value, 0), 1);
}

function mapChannels({ r, g, b }: Channels, change: (channel: number) => number): Channels {
	return { r: change(r), g: change(g), b: change(b) };
}

function saturationOf({ r, g, b }: Channels): number {
	const largest = Math.max(r, g, b);
	return largest < 0.001 ? 0 : (largest - Math.min(r, g, b)) / largest;
}

function toLinear(channel: number): number {
	return channel < 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}

function toSrgb(light: number): number {
	return light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055;
}
