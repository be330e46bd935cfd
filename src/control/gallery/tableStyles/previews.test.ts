/*
 * Checks the colour sums by their results and the pictures by their pixels. Each SVG is decoded by
 * the browser, drawn on a canvas at 40 pixels per unit of its 32-unit view box, and sampled at
 * five points. The colours given in are pure and distinct, so a sample tells which fill or line
 * lies on top there.
 */
import { expect, test } from 'vitest';
import { getBodyContrastStroke, strengthenColor } from './colors';
import { customTableStyleSvg, darkTableStyleSvg, lightTableStyleSvg, mediumTableStyleSvg } from './previews';

// Pure red by 0.25 goes from lightness 0.5 to 0.125, which gives a red of 0.25 * 255, rounded to
// 64 or 40 in hexadecimal. The two middle greys lie on either side of half lightness: 128 loses 40
// percent and becomes 77, 127 loses 60 percent and becomes 51.
test.each([
	['#FFFF', 0.25, '#999999'],
	['#000000', 0.45, '#000000'],
	['#FF0000', 0.25, '#400000'],
	['#FF0000', 0.45, '#730000'],
	['#808080', 0.25, '#4d4d4d'],
	['#7F7F7F', 0.25, '#333333'],
	['#BBDEFB', 0.45, '#006cc5'],
])('the accent of %s by %f is %s', (color, factor, accent) => {
	expect(strengthenColor(color, factor)).toBe(accent);
});

// Black with white averages 127.5, just below the limit of 128, and gets white. The grey is
// exactly 128 and gets black.
test('what is written on two colours stands out from both', () => {
	const strokes = ['#FFFFFF', '#010101', '#000000'].map((color) => getBodyContrastStroke('#000000', color));
	expect([...strokes, getBodyContrastStroke('#808080', '#808080')]).toEqual([
		'white',
		'white',
		'white',
		'black',
	]);
});

const [HEADER, BODY, STRIPE, WHITE, BLACK] = ['#0000ff', '#ffff00', '#ff0000', '#ffffff', '#000000'];
const ACCENT = { light: '#400000', medium: '#730000' };

/** From top to bottom: the header, the line below it and two rows; then the left edge. */
test.each([
	['light 1', lightTableStyleSvg(HEADER, BODY, STRIPE, 1), [BODY, ACCENT.light, STRIPE, BODY, STRIPE]],
	['light 8', lightTableStyleSvg(HEADER, BODY, STRIPE, 8), [HEADER, WHITE, WHITE, WHITE, HEADER]],
	[
		'light 21',
		lightTableStyleSvg(HEADER, BODY, STRIPE, 21),
		[BODY, ACCENT.light, STRIPE, BODY, ACCENT.light],
	],
	['medium 7', mediumTableStyleSvg(HEADER, BODY, STRIPE, 7), [HEADER, STRIPE, STRIPE, BODY, ACCENT.medium]],
	['medium 15', mediumTableStyleSvg(HEADER, BODY, STRIPE, 15), [HEADER, WHITE, STRIPE, BODY, STRIPE]],
	['medium 16', mediumTableStyleSvg(HEADER, BODY, STRIPE, 16), [HEADER, BLACK, STRIPE, BODY, STRIPE]],
	['medium 0', mediumTableStyleSvg(HEADER, BODY, STRIPE, 0), [HEADER, STRIPE, STRIPE, BODY, ACCENT.medium]],
	['dark 9', darkTableStyleSvg(HEADER, BODY, STRIPE, 9), [HEADER, STRIPE, STRIPE, BODY, STRIPE]],
	['custom', customTableStyleSvg(HEADER, STRIPE, BODY), [HEADER, STRIPE, STRIPE, BODY, STRIPE]],
])('the picture of the style %s has its colours in their places', async (_, svg, colors) => {
	const image = new Image(1280, 1280);
	image.src = `data:image/svg+xml;charset=UTF-8,${encodeURIComponent(svg)}`;
	// Without waiting, the image might not be ready and the canvas would stay empty.
	await image.decode();
	const context = new OffscreenCanvas(1280, 1280).getContext('2d')!;
	context.drawImage(image, 0, 0, 1280, 1280);
	const colorAt = (x: number, y: number) => {
		const [red, green, blue] = context.getImageData(x * 40, y * 40, 1, 1).data;
		return `#${[red, green, blue].map((value) => value.toString(16).padStart(2, '0')).join('')}`;
	};
	// At 6.5 across, a sample misses both the text marks and the column line at 7.3. At 1.75 it
	// hits the frame, where there is one.
	const places = [
		[6.5, 4.5],
		[6.5, 8.85],
		[6.5, 10],
		[6.5, 15],
		[1.75, 10],
	];
	expect(places.map(([x, y]) => colorAt(x, y))).toEqual(colors);
});
