/** A picture in place of one that a model would paint: it has the words on it. */

import { createCanvas } from '@napi-rs/canvas';
import { fontOf } from '../layout/fonts';
import type { Answer } from './Request';

/**
 * Paints a gradient, wraps the wish into centred lines on it and returns the PNG as base64. All
 * sizes are in pixels; the margins leave 844 of the 1024 for text.
 */
const [WIDTH, HEIGHT, MARGIN, SIZE] = [1024, 640, 90, 56];
const MOST_LINES = 7;

export function drawPicture(wish: string): Answer {
	const canvas = createCanvas(WIDTH, HEIGHT);
	const context = canvas.getContext('2d');
	const sky = context.createLinearGradient(0, 0, 0, HEIGHT);
	for (const [at, colour] of [
		[0, '#f6c177'],
		[0.5, '#ea9a97'],
		[1, '#31588a'],
	] as const) {
		sky.addColorStop(at, colour);
	}
	context.fillStyle = sky;
	context.fillRect(0, 0, WIDTH, HEIGHT);
	context.font = fontOf(0, SIZE);
	context.textAlign = 'center';
	context.textBaseline = 'middle';
	context.fillStyle = '#14213d';
	const lines: string[] = [];
	for (const word of wish.split(/\s+/)) {
		const longer = `${lines.at(-1) ?? ''} ${word}`.trim();
		// The first word opens a line without being measured, as there is none yet that it could
		// join.
		if (lines.length && context.measureText(longer).width <= WIDTH - 2 * MARGIN)
			lines[lines.length - 1] = longer;
		else lines.push(word);
	}
	const shown = lines.slice(0, MOST_LINES);
	// Lines are placed by their middle: three of them start at (640 - 2 * 67.2) / 2 = 252.8, which
	// puts the second at 320, half the height.
	const top = (HEIGHT - (shown.length - 1) * SIZE * 1.2) / 2;
	for (const [i, line] of shown.entries()) {
		// The last argument squeezes a single word that is wider than the space.
		context.fillText(line, WIDTH / 2, top + i * SIZE * 1.2, WIDTH - 2 * MARGIN);
	}
	return { imageData: canvas.toBuffer('image/png').toString('base64') };
}
