/** The colour sums of the pictures of table styles. Colours are "#" and hexadecimal digits. */

function parseHexToRgb(color: string): number[] {
	const digits = color.slice(1);
	// "#FFF" and "#FFFF" have one for each channel.
	const size = digits.length < 6 ? 1 : 2;
	return [0, 1, 2].map((channel) => {
		const part = digits.slice(channel * size, (channel + 1) * size);
		return Number.parseInt(part.repeat(2 / size), 16);
	});
}

function toHex(...channels: number[]): string {
	return `#${channels.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}`;
}

/** An accent: the same hue as strong as can be, and darker by the factor. Greys only get darker. */
export function strengthenColor(color: string, factor: number): string {
	const [red, green, blue] = parseHexToRgb(color).map((value) => value / 255);
	const [most, least] = [Math.max(red, green, blue), Math.min(red, green, blue)];
	const range = most - least;
	const lightness = (most + least) / 2;
	const saturation = range && range / (1 - Math.abs(2 * lightness - 1));
	if (saturation < 0.15) return darkenColor(color, lightness > 0.5 ? 0.4 : 0.6);

	/** In sixths of the colour circle. */
	let hue = (red - green) / range + 4;
	if (most === red) hue = ((green - blue) / range + 6) % 6;
	else if (most === green) hue = (blue - red) / range + 2;
	const strong = 1 - Math.abs(2 * lightness * factor - 1);
	const between = strong * (1 - Math.abs((hue % 2) - 1));
	const [first, second, third] = [
		[strong, between, 0],
		[between, strong, 0],
		[0, strong, between],
		[0, between, strong],
		[between, 0, strong],
		[strong, 0, between],
	][Math.floor(hue)];
	const added = lightness * factor - strong / 2;
	return toHex(...[first, second, third].map((value) => (value + added) * 255));
}

export function darkenColor(color: string, factor: number): string {
	return toHex(...parseHexToRgb(color).map((value) => value * (1 - factor)));
}

/** For what is written on a colour. */
export function getContrastStroke(color: string): string {
	return getBodyContrastStroke(color, color);
}

/** For what is written on both. */
export function getBodyContrastStroke(color1: string, color2: string): string {
	return (brightnessOf(color1) + brightnessOf(color2)) / 2 < 128 ? 'white' : 'black';
}

function brightnessOf(color: string): number {
	const [red, green, blue] = parseHexToRgb(color);
	return (red * 299 + green * 587 + blue * 114) / 1000;
}
