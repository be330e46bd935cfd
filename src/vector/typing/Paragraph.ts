/**
 * Breaks the lines of a paragraph again, once letters no longer fit or words may move up. What the server has laid out
 * and nobody has touched stays as wide as it was. All lengths are in the space that the paragraph's runs share.
 */

import type { RunPrimitive } from '../../protocol/vectors/primitives';
import type { CaretPosition } from './CaretPosition';
import { sharedParagraphText } from './paragraphText';
import type { TextMeasurer } from './TextMeasurer';
import { compareRuns, dropDecorations, markAgain, type TextRun } from './TextRun';

/** Where the server has laid the paragraph's lines. */
export interface WrapBox {
	areaLeft: number;
	firstIndent: number;
	firstWidth: number;
	/** Of the other lines. */
	restIndent: number;
	restWidth: number;
	/** Where the first line begins, as `TextRun.localLine` has it. */
	firstLine: number;
	lineHeight: number;
	align: RunPrimitive['align'];
	/** What an empty line looks like. */
	template: RunPrimitive;
}

export interface WrapCharacter {
	character: string;
	/** Has its look. */
	source: RunPrimitive;
	/** In the paragraph's text. */
	offset: number;
	width: number;
}

/** A stretch of a line that looks the same. */
export interface LineSpan {
	source: RunPrimitive;
	text: string;
	start: number;
	advances: number[];
}

/** A line may end behind them, as behind blanks. */
const hyphens = '-–—';
/** The server's letters stand at rounded places. */
const ROUNDED = 0.5;

export class Paragraph {
	constructor(
		/** In reading order. */
		readonly runs: readonly TextRun[],
		readonly box: WrapBox,
		readonly measurer: TextMeasurer,
	) {}

	/** The paragraph with the caret, if its lines can be broken here. */
	static at(position: CaretPosition): Paragraph | undefined {
		const runs = Paragraph.collect(position);
		return runs && new Paragraph(runs, Paragraph.captureBox(runs, position.measurer), position.measurer);
	}

	static collect({ run, objectRuns }: CaretPosition): TextRun[] | undefined {
		const { textAreaWidth, lineHeight } = run.primitive;
		if (run.paragraph === undefined || !textAreaWidth || !lineHeight) return undefined;
		const runs = objectRuns.filter(({ paragraph }) => paragraph === run.paragraph).sort(compareRuns);
		if (runs.some(({ rotated, transform }) => rotated || transform !== run.transform)) return undefined;
		// A field has a text of its own.
		const text = sharedParagraphText(runs);
		return text !== undefined && isPlain(text, runs) ? runs : undefined;
	}

	static captureBox(runs: readonly TextRun[], measurer: TextMeasurer): WrapBox {
		const [first] = runs;
		const template = first.primitive;
		const { textAreaWidth = 0, lineHeight = 0, align = 'left', lineIndent = 0 } = template;
		const firstWidth = template.lineWidth ?? textAreaWidth;
		const firstLine = runs.filter((run) => run.isOnLineOf(first));
		const left = Math.min(...firstLine.map(({ localX }) => localX));
		const right = Math.max(
			...firstLine.map((run) => {
				const length = run.visibleText.trimEnd().length;
				return run.localX + run.characterPositions(measurer)[length];
			}),
		);
		const lefts = {
			left,
			justify: left,
			right: right - firstWidth,
			center: (left + right - firstWidth) / 2,
		};
		const other = runs.find((run) => !run.isOnLineOf(first))?.primitive;
		return {
			areaLeft: lefts[align] - lineIndent,
			firstIndent: lineIndent,
			firstWidth,
			restIndent: other ? (other.lineIndent ?? 0) : lineIndent,
			restWidth: other ? (other.lineWidth ?? textAreaWidth) : firstWidth,
			firstLine: first.localLine,
			lineHeight,
			align,
			template,
		};
	}

	lineBox(index: number): { left: number; width: number } {
		const { areaLeft, firstIndent, firstWidth, restIndent, restWidth } = this.box;
		return index === 0
			? { left: areaLeft + firstIndent, width: firstWidth }
			: { left: areaLeft + restIndent, width: restWidth };
	}

	get lineCount(): number {
		return this.runs.filter((run, i) => i === 0 || !run.isOnLineOf(this.runs[i - 1])).length;
	}

	/** Of the text that shows. */
	get firstStart(): number {
		return this.runs[0].start;
	}
	get lastEnd(): number {
		return this.runs.at(-1)!.end;
	}

	/** Whether the caret's line would have no room for that much more. */
	lineOverflows(position: CaretPosition, advance: number): boolean {
		const isStretched = this.box.align === 'justify';
		const width = isStretched ? position.naturalLineWidth() : position.lineExtent();
		return width + advance > (position.run.primitive.lineWidth ?? this.box.firstWidth) + ROUNDED;
	}

	/** How many lines there would be with more text at a place. */
	linesWith(text: string, offset: number, source: RunPrimitive, scale: number): number {
		const characters = this.characters();
		const place = characters.findIndex((other) => other.offset >= offset);
		const added = Array.from(text, (character) => ({
			character,
			source,
			offset,
			width: this.measurer.width(source, character) * scale,
		}));
		characters.splice(place < 0 ? characters.length : place, 0, ...added);
		return this.wrap(characters).length;
	}

	static lineWidth(characters: readonly WrapCharacter[]): number {
		return characters.reduce((sum, { width }) => sum + width, 0);
	}

	// --- Breaking lines

	/** Also the blanks at which lines end, which no run shows. */
	characters(): WrapCharacter[] {
		const { runs, measurer, box } = this;
		const characters: WrapCharacter[] = [];
		let offset = this.firstStart;
		let before: TextRun | undefined;
		for (const run of runs) {
			if (before) {
				const { primitive } = before;
				const scale = measurer.serverScale(before);
				for (; offset < run.start; offset++) {
					const character = run.text[offset];
					const width = measurer.width(primitive, character) * scale;
					characters.push({ character, source: primitive, offset, width });
				}
			}
			const advances = run.coveringAdvances();
			const scale = measurer.serverScale(run);
			let unit = 0;
			for (const character of run.visibleText) {
				const end = unit + character.length;
				// The server has stretched the blanks of a justified line.
				const isKnown = advances && !(box.align === 'justify' && character === ' ');
				const width = isKnown
					? advances.slice(unit, end).reduce((sum, advance) => sum + advance, 0)
					: measurer.width(run.primitive, character) * scale;
				characters.push({ character, source: run.primitive, offset: run.start + unit, width });
				unit = end;
			}
			offset = run.end;
			before = run;
		}
		return characters;
	}

	/** Blanks at the end of a line hang over its edge. A word is never broken. */
	wrap(characters: readonly WrapCharacter[]): WrapCharacter[][] {
		const lines: WrapCharacter[][] = [];
		let line: WrapCharacter[] = [];
		let width = 0;
		/** The characters of the line in front of the last place where it may end. */
		let possibleEnd = 0;
		for (const character of characters) {
			line.push(character);
			width += character.width;
			const isBlank = character.character === ' ';
			if (!isBlank && possibleEnd > 0 && width > this.lineBox(lines.length).width + ROUNDED) {
				const ended = line.slice(0, possibleEnd);
				const end = ended.findLastIndex((other) => other.character !== ' ') + 1;
				// A line of blanks alone goes on.
				if (end > 0) {
					lines.push(ended.slice(0, end));
					line = line.slice(possibleEnd);
					width = Paragraph.lineWidth(line);
					possibleEnd = 0;
				}
			}
			if (isBlank || hyphens.includes(character.character)) possibleEnd = line.length;
		}
		return [...lines, line];
	}

	// --- Laying them out

	reflow(): void {
		const text = sharedParagraphText(this.runs) ?? '';
		const lines = this.wrap(this.characters());
		const made = lines.flatMap((line, index) => {
			return this.lineRuns(line, index, index === lines.length - 1, text);
		});
		markAgain(made, this.measurer);
		this.replaceRuns(made);
	}

	private lineRuns(
		line: readonly WrapCharacter[],
		index: number,
		isLast: boolean,
		text: string,
	): RunPrimitive[] {
		const { align, areaLeft, firstLine, lineHeight, template } = this.box;
		const { left, width } = this.lineBox(index);
		const top = firstLine + index * lineHeight;
		const inLine = { text, lineIndent: left - areaLeft, lineWidth: width };
		const spans = Paragraph.lineSpans(line);
		// Blanks at the end hang over the margin.
		const words = line.slice(0, line.findLastIndex(({ character }) => character !== ' ') + 1);
		const free = width - Paragraph.lineWidth(words);
		if (align === 'justify' && !isLast) Paragraph.stretch(spans, free);
		const shares = { left: 0, justify: 0, right: 1, center: 0.5 };
		let x = left + free * shares[align ?? 'left'];
		if (!spans.length) {
			const empty = { source: template, text: '', start: 0, advances: [] };
			return [{ ...Paragraph.makeSpanRun(empty, left, top), ...inLine }];
		}
		return spans.map((span) => {
			const run = { ...Paragraph.makeSpanRun(span, x, top), ...inLine };
			x += sum(span.advances);
			return run;
		});
	}

	static lineSpans(line: readonly WrapCharacter[]): LineSpan[] {
		const spans: LineSpan[] = [];
		for (const { character, source, offset, width } of line) {
			let span = spans.at(-1);
			if (span?.source !== source) {
				span = { source, text: '', start: offset, advances: [] };
				spans.push(span);
			}
			span.text += character;
			span.advances.push(width, ...(character.length > 1 ? [0] : []));
		}
		return spans;
	}

	/** Gives the room that the line has left to its blanks, in whatever font they are. */
	static stretch(spans: readonly LineSpan[], free: number): void {
		const blanks = spans.reduce((count, { text }) => count + text.split(' ').length - 1, 0);
		if (free <= 0 || !blanks) return;
		for (const { text, advances } of spans) {
			for (const [unit, advance] of advances.entries()) {
				if (text[unit] === ' ') advances[unit] = advance + free / blanks;
			}
		}
	}

	/** `top` is where the line begins. */
	static makeSpanRun({ source, text, start, advances }: LineSpan, x: number, top: number): RunPrimitive {
		const [a = 1, , , d = 1] = source.matrix ?? [];
		const run: RunPrimitive = {
			...source,
			textPosition: start,
			textLength: text.length,
			advances,
			matrix: [a, 0, 0, d, x, top + (source.lineAscent ?? 0)],
			children: undefined,
		};
		dropDecorations(run);
		return run;
	}

	private replaceRuns(made: readonly RunPrimitive[]): void {
		const { container, primitive } = this.runs[0];
		const place = container.indexOf(primitive);
		for (const run of this.runs) run.container.splice(run.container.indexOf(run.primitive), 1);
		container.splice(place, 0, ...made);
	}
}

/**
 * Whether the runs show all of the text but the blanks at which lines end. A tab has a place of its own, and so has a
 * picture; the rest may stand on another page.
 */
function isPlain(text: string, runs: readonly TextRun[]): boolean {
	if (text.includes('\t') || text.slice(runs.at(-1)!.end).trim()) return false;
	return runs.every((run, i) => {
		const before = runs[i - 1];
		if (!before) return run.start === 0;
		const between = text.slice(before.end, run.start);
		const isWordBroken = !between && !before.isOnLineOf(run) && !hyphens.includes(text[before.end - 1]);
		return !between.trim() && !isWordBroken;
	});
}

function sum(lengths: readonly number[]): number {
	return lengths.reduce((whole, length) => whole + length, 0);
}
