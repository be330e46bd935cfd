/** Turns a painted picture light on dark: what was light is dark, and colours stay what they are. */

import { type Canvas, createCanvas, type Image } from '@napi-rs/canvas';

/** Of white paper. */
const GROUND = [0x1e, 0x1e, 0x1e];
export const DARK_GROUND = '#1e1e1e';

/** `pixels` are those of a canvas: red, green, blue and alpha. */
export function paintOnDark(pixels: Uint8ClampedArray): void {
	turn(pixels, (value, channel) => GROUND[channel] + (value * (255 - GROUND[channel])) / 255);
}

const turnedPictures = new WeakMap<Image, Canvas>();

/** A photo turned beforehand, so that it is itself again on the dark ground. */
export function turnedPicture(image: Image): Canvas {
	let canvas = turnedPictures.get(image);
	if (!canvas) {
		const { width, height } = image;
		canvas = createCanvas(width, height);
		const context = canvas.getContext('2d');
		context.drawImage(image, 0, 0, width, height);
		const picture = context.getImageData(0, 0, width, height);
		turn(picture.data, (value) => value);
		context.putImageData(picture, 0, 0);
		turnedPictures.set(image, canvas);
	}
	return canvas;
}

function turn(pixels: Uint8ClampedArray, place: (value: number, channel: number) => number): void {
	for (let at = 0; at < pixels.length; at += 4) {
		if (!pixels[at + 3]) continue;
		const [red, green, blue] = [pixels[at], pixels[at + 1], pixels[at + 2]];
		const by = 255 - Math.max(red, green, blue) - Math.min(red, green, blue);
		pixels[at] = place(red + by, 0);
		pixels[at + 1] = place(green + by, 1);
		pixels[at + 2] = place(blue + by, 2);
	}
}
