/** Turns a painted picture light on dark: what was light is dark, and colours stay what they are. */

/** Of white paper. */
const GROUND = [0x1c, 0x1e, 0x21];

/** `pixels` are those of a canvas: red, green, blue and alpha. */
export function paintOnDark(pixels: Uint8ClampedArray): void {
	for (let at = 0; at < pixels.length; at += 4) {
		if (!pixels[at + 3]) continue;
		const [red, green, blue] = [pixels[at], pixels[at + 1], pixels[at + 2]];
		const turn = 255 - Math.max(red, green, blue) - Math.min(red, green, blue);
		pixels[at] = onGround(red + turn, 0);
		pixels[at + 1] = onGround(green + turn, 1);
		pixels[at + 2] = onGround(blue + turn, 2);
	}
}

function onGround(value: number, channel: number): number {
	return GROUND[channel] + (value * (255 - GROUND[channel])) / 255;
}
