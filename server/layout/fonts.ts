/** The fonts of texts, the widths of their letters, and how they are named to a canvas. */

import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import { createCanvas, GlobalFonts } from '@napi-rs/canvas';
import { lookOf } from '../text/looks/letterLooks';
import { Mark } from '../text/TextModel';
import { scriptOf, scripts } from './fontFiles';

/** Those of this machine; a bare one has none. */
const installed = GlobalFonts.families.map(({ family }) => family);

/**
 * The font that every text begins with comes in one file a script; a canvas takes each letter from the first family that
 * has it.
 */
const folder = dirname(createRequire(import.meta.url).resolve('@fontsource/tinos/package.json'));

/** By which clients fetch the file of a script and cut: "latin-400-normal". */
const files = new Map<string, string>();

export function fontFileOf(id: string): string | undefined {
	return files.get(id);
}

/** The families of each cut, by the marks that ask for it. */
const families = [0, Mark.bold, Mark.italic, Mark.bold | Mark.italic].map((marks) => {
	const cut = nameOfCut(marks);
	return scripts
		.map((script) => {
			const family = `vecfont-${script}-${cut}`;
			const file = `${folder}/files/tinos-${script}-${cut}.woff2`;
			files.set(`${script}-${cut}`, file);
			if (!GlobalFonts.registerFromPath(file, family)) throw new Error(`No font in ${file}`);
			return `"${family}"`;
		})
		.join(', ');
});

function nameOfCut(marks: number): string {
	return `${marks & Mark.bold ? 700 : 400}-${marks & Mark.italic ? 'italic' : 'normal'}`;
}

interface Typeface {
	/** What a canvas calls each cut. */
	cuts: readonly string[];
	/** How wide letters of the size 1 are in each. */
	widths: readonly Map<string, number>[];
}

function makeTypeface(cuts: readonly string[]): Typeface {
	return { cuts, widths: cuts.map(() => new Map()) };
}

const first = makeTypeface(families);
const typefaces = new Map([
	['Tinos', first],
	...installed.map((name): [string, Typeface] => [
		name,
		// What the font doesn't have comes from the first one.
		makeTypeface(families.map((family) => `"${name}", ${family}`)),
	]),
]);

/** The first is that of every text. */
export const fontNames = [...typefaces.keys()];

/** Fonts that this machine doesn't have look like the first one. */
function typefaceOf(marks: number): Typeface {
	const { font } = lookOf(marks);
	return (font && typefaces.get(font)) || first;
}

/** The file in which clients find a letter. They have no files of this machine's fonts, only their names. */
export function fontIdOf(character: string, marks: number): string | undefined {
	return typefaceOf(marks) === first ? `${scriptOf(character)}-${nameOfCut(marks)}` : undefined;
}

export function fontNameOf(marks: number): string {
	const { font } = lookOf(marks);
	return font && typefaces.has(font) ? font : fontNames[0];
}

/** Parts of the font size that letters reach above and below the line they stand on. */
export const ASCENT = 0.891;
export const DESCENT = 0.216;

/** The canvas font of text with these marks; the size is in the canvas's units. */
export function fontOf(marks: number, size: number): string {
	const typeface = typefaceOf(marks);
	const font = `${size}px ${typeface.cuts[cutOf(marks)]}`;
	// The first font has a family for each cut.
	if (typeface === first) return font;
	return `${marks & Mark.italic ? 'italic ' : ''}${marks & Mark.bold ? 'bold ' : ''}${font}`;
}

/** Among those of a typeface. */
function cutOf(marks: number): number {
	return marks & (Mark.bold | Mark.italic);
}

const MEASURED_SIZE = 1000;
const measuring = createCanvas(1, 1).getContext('2d');
// A letter is as wide beside one neighbour as beside another, so widths can be added up.
measuring.fontKerning = 'none';

/** How far a character moves the pen. */
export function widthOf(character: string, marks: number, size: number): number {
	const widths = typefaceOf(marks).widths[cutOf(marks)];
	let width = widths.get(character);
	if (width === undefined) {
		measuring.font = fontOf(marks, MEASURED_SIZE);
		width = measuring.measureText(character).width / MEASURED_SIZE;
		widths.set(character, width);
	}
	return width * size;
}
