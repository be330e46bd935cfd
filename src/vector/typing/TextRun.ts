/**
 * A run of text among the primitives of a page, with the place where it stands there. It is a view of the primitive: an
 * edit made through it changes the tree. Whoever needs the runs after an edit collects them again.
 */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { Primitive, RunPrimitive, Transform } from '../../protocol/vectors/primitives';
import { DEFAULT_SIZE } from '../text/fonts';
import type { TextMeasurer } from './TextMeasurer';

const ASCENT = 0.8;
const LINE_HEIGHT = 1.2;
/** Twips by which lines may be off, as their places are rounded. */
const SAME_LINE = 1;

/** In reading order. An empty run stands before the letters at the same place. */
export function compareRuns(a: TextRun, b: TextRun): number {
	if (!a.isOnLineOf(b)) return a.baseline - b.baseline;
	const isOneText = a.paragraph === b.paragraph && a.text === b.text;
	return (isOneText && (a.start - b.start || a.length - b.length)) || a.x - b.x;
}

/** Of the paragraph's text, what the run shows. */
export function textWindow({ text = '', textPosition = 0, textLength }: RunPrimitive): {
	start: number;
	length: number;
} {
	return { start: textPosition, length: textLength ?? Math.max(0, text.length - textPosition) };
}

export function visibleText(run: RunPrimitive): string {
	const { start, length } = textWindow(run);
	return (run.text ?? '').slice(start, start + length);
}

/** The engine's lines fit only the text for which they were made. Until it sends others, plain ones are drawn. */
export function dropDecorations(run: RunPrimitive): void {
	delete run.decorations;
	delete run.decorationsInTextColor;
}

/** What stands at a tab stop stays there, whatever is typed before it. */
export function isBehindTab(run: TextRun, from: TextRun): boolean {
	return run.text === from.text && from.text.slice(from.end, run.start).includes('\t');
}

export class TextRun {
	/** Where it begins on its baseline, in twips of the page. */
	readonly x: number;
	readonly baseline: number;
	/** It is turned or slanted, and no caret stands in it. */
	readonly rotated: boolean;

	constructor(
		readonly primitive: RunPrimitive,
		/** From the run's own space to the page. Runs below the same transforms share one. */
		readonly transform: Matrix2D,
		/** The list in the tree that holds the primitive. */
		readonly container: Primitive[],
	) {
		const own = Matrix2D.fromArray(primitive.matrix) ?? Matrix2D.IDENTITY;
		const { x, y } = transform.apply(own.e, own.f);
		this.x = x;
		this.baseline = y;
		this.rotated = own.b !== 0 || own.c !== 0;
	}

	// --- Finding runs

	static isTextRun({ type }: Primitive): boolean {
		return type === 'textSimplePortion' || type === 'textDecoratedPortion';
	}

	static childMatrix(primitive: Primitive, matrix: Matrix2D): Matrix2D {
		const own = primitive.type === 'transform' && Matrix2D.fromArray((primitive as Transform).matrix);
		return own ? own.then(matrix) : matrix;
	}

	/** In the order of the tree. The labels of lists aren't part of the text. */
	static collect(
		primitives: readonly Primitive[],
		matrix = Matrix2D.IDENTITY,
		out: TextRun[] = [],
	): TextRun[] {
		for (const primitive of primitives) {
			if (primitive.type === 'textHierarchyBullet') continue;
			if (TextRun.isTextRun(primitive)) out.push(new TextRun(primitive, matrix, primitives as Primitive[]));
			if (primitive.children) {
				TextRun.collect(primitive.children, TextRun.childMatrix(primitive, matrix), out);
			}
		}
		return out;
	}

	static collectLabels(
		primitives: readonly Primitive[],
		matrix = Matrix2D.IDENTITY,
		out: TextRun[] = [],
	): TextRun[] {
		for (const primitive of primitives) {
			const { type, children = [] } = primitive;
			if (type === 'textHierarchyBullet') TextRun.collect(children, matrix, out);
			else TextRun.collectLabels(children, TextRun.childMatrix(primitive, matrix), out);
		}
		return out;
	}

	// --- What the primitive says, also after an edit

	get fontSize(): number {
		return this.primitive.fontSize ?? DEFAULT_SIZE;
	}
	get scaleX(): number {
		return this.transform.a || 1;
	}
	get scaleY(): number {
		return Math.abs(this.transform.d) || 1;
	}
	get lineAscent(): number {
		return this.primitive.lineAscent || ASCENT * this.fontSize;
	}
	get lineHeight(): number {
		return this.primitive.lineHeight || LINE_HEIGHT * this.fontSize;
	}
	get paragraph(): number | undefined {
		return this.primitive.paragraph;
	}
	get localX(): number {
		return this.primitive.matrix?.[4] ?? 0;
	}
	get localBaseline(): number {
		return this.primitive.matrix?.[5] ?? 0;
	}

	/** Where its line begins in the run's space: raised letters and others have it in common. */
	get localLine(): number {
		return this.localBaseline - (this.primitive.lineAscent ?? 0);
	}

	/** Signs that show blanks and the like know only their baseline. */
	isOnLineOf(other: TextRun): boolean {
		if (other === this) return true;
		const [a, b] = [this.primitive.lineAscent, other.primitive.lineAscent];
		const shift = a && b ? a * this.scaleY - b * other.scaleY : 0;
		return Math.abs(this.baseline - other.baseline - shift) < SAME_LINE;
	}

	/** From a place along the run to the page. */
	slideX(local: number): number {
		return this.x + local * this.scaleX;
	}

	/** The whole paragraph. */
	get text(): string {
		return this.primitive.text ?? '';
	}
	set text(text: string) {
		this.primitive.text = text;
		dropDecorations(this.primitive);
	}

	/** Of what it shows, in the paragraph. */
	get start(): number {
		return textWindow(this.primitive).start;
	}
	set start(start: number) {
		this.primitive.textPosition = start;
		dropDecorations(this.primitive);
	}
	get length(): number {
		return textWindow(this.primitive).length;
	}
	set length(length: number) {
		this.primitive.textLength = length;
		dropDecorations(this.primitive);
	}
	get end(): number {
		return this.start + this.length;
	}
	get visibleText(): string {
		return visibleText(this.primitive);
	}

	// --- Where its letters stand

	/** The server's, if it has said them for all that shows. */
	coveringAdvances(): readonly number[] | undefined {
		const { length, primitive } = this;
		const { advances } = primitive;
		return length > 0 && advances && advances.length >= length ? advances : undefined;
	}

	/** Where each unit begins in the run's space, and behind them where the last one ends. */
	characterPositions(measurer: TextMeasurer): number[] {
		const { length, primitive, visibleText } = this;
		const steps = this.coveringAdvances() ?? measurer.unitAdvances(primitive, visibleText);
		const positions = [0];
		for (let unit = 0; unit < length; unit++) positions.push(positions[unit] + (steps[unit] ?? 0));
		return positions;
	}

	width(measurer: TextMeasurer): number {
		return this.characterPositions(measurer).at(-1)!;
	}

	// --- Changes

	/** Puts other advances in the place of those of some units. To be called before the text is another one. */
	spliceAdvances(cutFrom: number, cutTo: number, inserted: readonly number[]): void {
		const { length, primitive } = this;
		const advances = this.coveringAdvances();
		if (advances) {
			primitive.advances = [...advances.slice(0, cutFrom), ...inserted, ...advances.slice(cutTo, length)];
		} else if (length === 0 && inserted.length) primitive.advances = [...inserted];
		else delete primitive.advances;
		dropDecorations(primitive);
	}

	/** Along the page's x axis. */
	shift(delta: number): void {
		const { primitive, scaleX } = this;
		if (!primitive.matrix || primitive.matrix.length < 6) return;
		primitive.matrix = primitive.matrix.with(4, primitive.matrix[4] + delta / scaleX);
		dropDecorations(primitive);
	}
}

/** Puts the colour behind marked letters where these stand now. One run may have had it for others, too. */
export function markAgain(runs: readonly RunPrimitive[], measurer: TextMeasurer): void {
	if (!runs.some(({ highlight }) => highlight)) return;
	for (const primitive of runs) {
		if (!primitive.fillcolor) continue;
		const run = new TextRun(primitive, Matrix2D.IDENTITY, []);
		const { x: left, baseline, lineAscent, lineHeight } = run;
		const [top, right] = [baseline - lineAscent, left + run.width(measurer)];
		primitive.highlight = { path: `M${left} ${top}H${right}V${top + lineHeight}H${left}Z` };
	}
}
