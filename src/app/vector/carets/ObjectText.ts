/**
 * The text of an object as its letters stand on the page: which place in it lies under a point, and where the letters
 * between two places are. Lengths are twips of the page.
 */

import type { TextPosition } from '../../../core/app';
import type { Matrix2D } from '../../../geometry/Matrix2D';
import type { RawRectangle } from '../../../protocol/rectangles';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { CaretGeometry } from '../../../vector/typing/CaretPosition';
import { hasRightToLeft } from '../../../vector/typing/letters';
import type { PredictionTree } from '../../../vector/typing/PredictionTree';
import { locate, onLine, paragraphTextRuns } from '../../../vector/typing/paragraphText';
import type { TextMeasurer } from '../../../vector/typing/TextMeasurer';
import { TextRun } from '../../../vector/typing/TextRun';
import { compareCarets, graphemeBoundary, type Step } from './textSteps';

/** An object of a page, or one of the paragraphs of a text that runs over several pages. */
export interface PlacedEntry {
	entry: VectorEntry;
	/** Where its page lies; nothing when places are those of the page. */
	page?: Matrix2D;
}

/** A bullet or a number in front of a paragraph. */
interface LabelledLine {
	label: TextRun;
	/** The first letters of the line; nothing in an empty paragraph. */
	first?: TextRun;
	top: number;
	bottom: number;
}

export class ObjectText {
	private readonly positions = new Map<TextRun, readonly number[]>();

	private constructor(
		private readonly entries: readonly PlacedEntry[],
		readonly runs: readonly TextRun[],
		readonly labels: readonly TextRun[],
		readonly measurer: TextMeasurer,
		/** What is read as text, without fields and fillers. */
		readonly shown = shownOf(runs),
	) {}

	/** Nothing when there is no such text, or any of it is turned. */
	static collect(entries: readonly PlacedEntry[], measurer: TextMeasurer): ObjectText | undefined {
		const runs = entries.flatMap(({ entry, page }) => TextRun.collect(entry.primitives ?? [], page));
		if (!runs.length || runs.some(({ rotated, transform: { b, c } }) => rotated || b || c)) return undefined;
		const labels = entries.flatMap(({ entry, page }) => TextRun.collectLabels(entry.primitives ?? [], page));
		return new ObjectText(entries, runs, labels, measurer);
	}

	static collectFrom({ data, measurer }: PredictionTree, objectId: number): ObjectText | undefined {
		const entry = data.objects.get(objectId);
		return entry && ObjectText.collect([{ entry }], measurer);
	}

	isCollectedFrom({ data }: PredictionTree, objectId: number): boolean {
		return this.entries.length === 1 && this.entries[0].entry === data.objects.get(objectId);
	}

	/** For steps from place to place. */
	get objectRuns(): readonly TextRun[] {
		return this.runs;
	}

	/** Where the letters of a run begin, in its own space. */
	positionsOf(run: TextRun): readonly number[] {
		let positions = this.positions.get(run);
		if (!positions) {
			positions = run.characterPositions(this.measurer);
			this.positions.set(run, positions);
		}
		return positions;
	}

	/** What the caret stands in. Where a line breaks, it is the start of the next one. */
	runAt(caret: TextPosition): TextRun | undefined {
		return locate(this.runs, caret)?.run;
	}

	geometryOf(caret: TextPosition): CaretGeometry | undefined {
		const run = this.runAt(caret);
		return run && { x: this.slideXAt(run, caret.index), top: topOf(run), height: heightOf(run) };
	}

	// --- Labels

	labelOfLineAt(y: number): LabelledLine | undefined {
		for (const label of this.labels) {
			const line = this.shown.filter((run) => areOnOneLine(run, label));
			const first = line.reduce<TextRun | undefined>((a, b) => (a && a.x <= b.x ? a : b), undefined);
			// Text from right to left has it behind.
			if (first && first.x < label.x) continue;
			const top = topOf(first ?? label);
			const bottom = top + heightOf(first ?? label);
			if (top <= y && y <= bottom) return { label, first, top, bottom };
		}
		return undefined;
	}

	/** On the strip around it, which is as high as the line. */
	isOnLabel(x: number, y: number): boolean {
		const line = this.labelOfLineAt(y);
		if (!line) return false;
		const { label, top, bottom } = line;
		const around = (bottom - top) / 10;
		return label.x - around <= x && x <= this.rightOf(label) + around;
	}

	/** The start of a line, for a press between its label and its text. */
	caretInFrontAt(x: number, y: number): TextPosition | undefined {
		const first = this.labelOfLineAt(y)?.first;
		if (!first || x >= first.x || first.paragraph === undefined || hasRightToLeft(first.text)) {
			return undefined;
		}
		return { paragraph: first.paragraph, index: first.start };
	}

	// --- Places under a point

	/** For a press. Nothing off the text. */
	caretAtPoint(x: number, y: number): TextPosition | undefined {
		const line = this.shown.filter((run) => onLine(run, y, y));
		return this.caretInFrontAt(x, y) ?? this.caretOnLine(line, x, true);
	}

	/** For a drag, which may be anywhere. */
	caretNearPoint(x: number, y: number): TextPosition | undefined {
		const distance = (run: TextRun) => Math.max(topOf(run) - y, y - topOf(run) - heightOf(run), 0);
		const nearest = nearestOf(this.shown, distance);
		return nearest && this.caretOnLine(this.lineOf(nearest), x);
	}

	/** On the line above or below that of a run. */
	caretOnNextLine(from: TextRun, x: number, step: Step): TextPosition | undefined {
		const beyond = this.shown.filter(
			(run) => !areOnOneLine(run, from) && Math.sign(run.baseline - from.baseline) === step,
		);
		const next = nearestOf(beyond, ({ baseline }) => Math.abs(baseline - from.baseline));
		// Only the server knows which lines follow each other in the cells of a table.
		if (this.hasCells(from) || (next && this.hasCells(next))) return undefined;
		const line = next && this.lineOf(next).filter((run) => !areOnOneLine(run, from));
		const caret = line && this.caretOnLine(line, x);
		// Only the server knows a paragraph between them that shows no text.
		return caret && Math.abs(caret.paragraph - from.paragraph!) <= 1 ? caret : undefined;
	}

	/** Whether it is of a table's row, in which lines have their room beside each other. */
	private hasCells({ paragraph, text, primitive }: TextRun): boolean {
		if (!text.includes('\t')) return false;
		const { lineIndent: left = 0, lineWidth: width = 0 } = primitive;
		return this.shown.some(({ paragraph: its, primitive: { lineIndent = 0, lineWidth = 0 } }) => {
			return its === paragraph && (lineIndent >= left + width || lineIndent + lineWidth <= left);
		});
	}

	private lineOf(run: TextRun): TextRun[] {
		return this.shown.filter((other) => areOnOneLine(other, run));
	}

	private caretOnLine(line: readonly TextRun[], x: number, nearOnly = false): TextPosition | undefined {
		const distance = (run: TextRun) => Math.max(run.x - x, x - this.rightOf(run), 0);
		const reached = nearOnly ? line.filter((run) => distance(run) <= run.fontSize * run.scaleX) : line;
		const run = nearestOf(reached, distance);
		if (run?.paragraph === undefined || hasRightToLeft(run.text)) return undefined;
		if (nearOnly && this.isBesideRun(run, x)) return undefined;
		const { paragraph, text, start, end } = run;
		let index = this.nearestBoundary(run, x);
		const endsLine = () =>
			this.shown.some(
				(other) => other.paragraph === paragraph && other.start === end && !areOnOneLine(other, run),
			);
		// The caret behind the last letter shows at the start of the next line.
		if (index === end && endsLine()) index = Math.max(start, graphemeBoundary(text, index, -1) ?? start);
		return { paragraph, index };
	}

	/** On something else that stands in the text, such as a picture: the press is for that. */
	private isBesideRun(run: TextRun, x: number): boolean {
		if (run.x <= x && x <= this.rightOf(run)) return false;
		const others = this.shown.filter(({ paragraph }) => paragraph === run.paragraph);
		const place = others.indexOf(run);
		const between =
			x < run.x
				? run.text.slice(others[place - 1]?.end ?? 0, run.start)
				: run.text.slice(run.end, others[place + 1]?.start);
		return between.trim() !== '';
	}

	private nearestBoundary(run: TextRun, x: number): number {
		const { text, start, end } = run;
		let nearest = start;
		let least = Number.POSITIVE_INFINITY;
		for (let index: number | undefined = start; index !== undefined && index <= end; ) {
			const distance = Math.abs(this.slideXAt(run, index) - x);
			if (distance < least) [nearest, least] = [index, distance];
			index = graphemeBoundary(text, index, 1);
		}
		return nearest;
	}

	/** Of what is selected between two places, a rectangle for each run. */
	selectionRectangles(a: TextPosition, b: TextPosition): RawRectangle[] {
		const [from, to] = compareCarets(a, b) <= 0 ? [a, b] : [b, a];
		return [...this.shown].sort(inReadingOrder).flatMap((run): RawRectangle[] => {
			const { paragraph, start, end } = run;
			if (paragraph === undefined || paragraph < from.paragraph || paragraph > to.paragraph) return [];
			const first = paragraph === from.paragraph ? Math.max(from.index, start) : start;
			const last = paragraph === to.paragraph ? Math.min(to.index, end) : end;
			if (first >= last) return [];
			const [left, right] = [first, last].map((index) => this.slideXAt(run, index));
			return [[left, topOf(run), right - left, heightOf(run)]];
		});
	}

	/** `index` counts in the paragraph; what the run doesn't show any more lies at its end. */
	private slideXAt(run: TextRun, index: number): number {
		const positions = this.positionsOf(run);
		const offset = Math.max(0, Math.min(index - run.start, positions.length - 1));
		return run.slideX(positions[offset]);
	}

	private rightOf(run: TextRun): number {
		return run.slideX(this.positionsOf(run).at(-1)!);
	}
}

const topOf = ({ baseline, lineAscent, scaleY }: TextRun) => baseline - lineAscent * scaleY;
const heightOf = ({ lineHeight, scaleY }: TextRun) => lineHeight * scaleY;

/** Letters that are raised or lowered stand on the line too. */
function areOnOneLine(a: TextRun, b: TextRun): boolean {
	return Math.abs(a.baseline - b.baseline) < Math.min(heightOf(a), heightOf(b)) / 2;
}

const inReadingOrder = (a: TextRun, b: TextRun) => a.baseline - b.baseline || a.x - b.x;

function shownOf(runs: readonly TextRun[]): TextRun[] {
	const paragraphs = new Map<number, TextRun[]>();
	for (const run of runs) {
		if (run.paragraph === undefined) continue;
		const own = paragraphs.get(run.paragraph);
		if (own) own.push(run);
		else paragraphs.set(run.paragraph, [run]);
	}
	return [...paragraphs].flatMap(([paragraph, own]) => paragraphTextRuns(own, paragraph));
}

/** The first of those that are as near. */
function nearestOf(runs: readonly TextRun[], distance: (run: TextRun) => number): TextRun | undefined {
	let nearest: TextRun | undefined;
	let least = Number.POSITIVE_INFINITY;
	for (const run of runs) {
		const its = distance(run);
		if (its < least) [nearest, least] = [run, its];
	}
	return nearest;
}
