/** The font of text documents, its widths, and how it is named to a canvas. */

import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import { createCanvas, GlobalFonts } from '@napi-rs/canvas';
import { Mark } from '../text/TextModel';

/** The font comes in one file a script; a canvas takes each letter from the first family that has it. */
const scripts = [
	'latin',
	'latin-ext',
	'cyrillic',
	'cyrillic-ext',
	'greek',
	'greek-ext',
	'hebrew',
	'vietnamese',
];
const folder = dirname(createRequire(import.meta.url).resolve('@fontsource/tinos/package.json'));

/** The families of each cut, by the marks that ask for it. */
const families = [0, Mark.bold, Mark.italic, Mark.bold | Mark.italic].map((marks) => {
	const cut = `${marks & Mark.bold ? 700 : 400}-${marks & Mark.italic ? 'italic' : 'normal'}`;
	return scripts
		.map((script) => {
			const family = `Tinos ${script} ${cut}`;
			const file = `${folder}/files/tinos-${script}-${cut}.woff2`;
			if (!GlobalFonts.registerFromPath(file, family)) throw new Error(`No font in ${file}`);
			return `"${family}"`;
		})
		.join(', ');
});

/** Parts of the font size that letters reach above and below the line they stand on. */
export const ASCENT = 0.891;
export const DESCENT = 0.216;

/** The canvas font of text with these marks; the size is in the canvas's units. */
export function fontOf(marks: number, size: number): string {
	return `${size}px ${families[marks & (Mark.bold | Mark.italic)]}`;
}

const MEASURED_SIZE = 1000;
const measuring = createCanvas(1, 1).getContext('2d');
// A letter is as wide beside one neighbour as beside another, so widths can be added up.
measuring.fontKerning = 'none';
const widths = families.map(() => new Map<string, number>());

/** How far a character moves the pen. */
export function widthOf(character: string, marks: number, size: number): number {
	const cut = marks & (Mark.bold | Mark.italic);
	let width = widths[cut].get(character);
	if (width === undefined) {
		measuring.font = fontOf(marks, MEASURED_SIZE);
		width = measuring.measureText(character).width / MEASURED_SIZE;
		widths[cut].set(character, width);
	}
	return width * size;
}
