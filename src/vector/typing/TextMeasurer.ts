/** How wide text is in the browser, and how much wider the server sets it. */

import type { RunPrimitive } from '../../protocol/vectors/primitives';
import { type Context, canvases } from '../canvases';
import { cssFont, resolveFontFamily } from '../text/fonts';
import type { TextRun } from './TextRun';

/** The width of the text in the run's font, in the run's units. */
export type TextMeasure = (run: RunPrimitive, text: string) => number;

export class TextMeasurer {
	constructor(private readonly measure: TextMeasure) {}

	/** Of letter by letter, without kerning. */
	width(run: RunPrimitive, text: string): number {
		return Array.from(text).reduce((sum, character) => sum + this.measure(run, character), 0);
	}

	/** One for each UTF-16 unit; the second of a pair has none. */
	unitAdvances(run: RunPrimitive, text: string): number[] {
		return Array.from(text).flatMap((character) => {
			const width = this.measure(run, character);
			return character.length === 1 ? [width] : [width, 0];
		});
	}

	/** Blanks count only where there is nothing else: those of a justified line are wider. */
	serverScale(run: TextRun): number {
		const advances = run.coveringAdvances();
		if (!advances) return 1;
		// Each letter is measured once, however often it is there.
		const widths = new Map<string, number>();
		const all = { server: 0, browser: 0 };
		const letters = { server: 0, browser: 0 };
		let unit = 0;
		for (const character of run.visibleText) {
			const width = widths.get(character) ?? this.measure(run.primitive, character);
			widths.set(character, width);
			const end = unit + character.length;
			let server = 0;
			for (; unit < end; unit++) server += advances[unit];
			all.server += server;
			all.browser += width;
			if (character === ' ') continue;
			letters.server += server;
			letters.browser += width;
		}
		// Blanks alone tell nothing where they fill the line.
		const sums = run.primitive.align === 'justify' ? [letters] : [letters, all];
		const sum = sums.find(({ server, browser }) => server > 0 && browser > 0);
		return sum ? sum.server / sum.browser : 1;
	}
}

let measuring: Context | null | undefined;
/** For what its font is set. */
let measured: { run?: RunPrimitive; family?: string } = {};

/** `hasFont` tells whether the engine's own font has loaded. */
export function canvasTextMeasure(hasFont?: (fontId: string) => boolean): TextMeasure {
	return (run, text) => {
		measuring ??= canvases.make(1, 1).getContext('2d');
		if (!measuring) return 0;
		const family = resolveFontFamily(run, hasFont);
		if (measured.run !== run || measured.family !== family) {
			measuring.fontKerning = 'none';
			measuring.font = cssFont(run, family);
			measured = { run, family };
		}
		return measuring.measureText(text).width;
	};
}
