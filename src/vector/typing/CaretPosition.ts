/** A place between the letters of a run, as it was when it was found: after an edit it is looked up again. */

import { Range2D } from '../../geometry/Range2D';
import { hasRightToLeft, stepCodePoints } from './letters';
import { Paragraph } from './Paragraph';
import type { TextMeasurer } from './TextMeasurer';
import { isBehindTab, markAgain, type TextRun } from './TextRun';

/** Twips of the page. */
export interface CaretGeometry {
	x: number;
	top: number;
	height: number;
}

/** The server lays these out, or goes on behind them. */
const otherText = /[\n\r\t]/;

export function canPredictText(text: string): boolean {
	return text !== '' && !otherText.test(text);
}

/** Twips of the page by which the caret moves to the right. */
interface CaretShift {
	caretShift: number;
}

export class CaretPosition {
	constructor(
		readonly run: TextRun,
		/** In what the run shows. */
		readonly offset: number,
		/** What stands behind the run on its line, and moves with its end. */
		readonly rightward: readonly TextRun[],
		/** Of the run's letters, in its own space. */
		readonly positions: readonly number[],
		/** All of the object. */
		readonly objectRuns: readonly TextRun[],
		readonly measurer: TextMeasurer,
		readonly objectId?: number,
		/** No edit may change the paragraph's number of lines. */
		readonly fixedLines = false,
	) {}

	get atEnd(): boolean {
		return this.offset > 0 && this.offset === this.positions.length - 1;
	}

	/** In the paragraph's text. */
	get index(): number {
		return this.run.start + this.offset;
	}

	geometry(): CaretGeometry {
		const { run, positions, offset } = this;
		const { transform, localX, localBaseline, lineAscent, lineHeight } = run;
		if (transform.b || transform.c) {
			// The text is turned with its object; carets stand upright, in the place of theirs.
			const x = localX + (positions[offset] ?? 0);
			const ends = [localBaseline - lineAscent, localBaseline - lineAscent + lineHeight];
			const { minX, minY, height } = Range2D.fromPoints(ends.map((y) => transform.apply(x, y)));
			return { x: minX, top: minY, height };
		}
		return {
			x: run.slideX(positions[offset] ?? 0),
			top: run.baseline - run.lineAscent * run.scaleY,
			height: run.lineHeight * run.scaleY,
		};
	}

	lineRuns(): TextRun[] {
		const { paragraph } = this.run;
		return this.objectRuns.filter((run) => run.paragraph === paragraph && run.isOnLineOf(this.run));
	}

	/** From the first letter of the line to the last one. */
	lineExtent(): number {
		const runs = this.lineRuns();
		const left = Math.min(...runs.map(({ localX }) => localX));
		return Math.max(0, ...runs.map((run) => run.localX + run.width(this.measurer) - left));
	}

	/** How wide the line would be with plain blanks. */
	naturalLineWidth(): number {
		const { measurer } = this;
		return this.lineRuns().reduce(
			(sum, run) => sum + measurer.width(run.primitive, run.visibleText) * measurer.serverScale(run),
			0,
		);
	}

	/** Those that have the paragraph's text, which an edit changes for all of them. */
	bufferRuns(): readonly TextRun[] {
		const { paragraph, text } = this.run;
		if (paragraph === undefined) return [this.run];
		return this.objectRuns.filter((run) => run.paragraph === paragraph && run.text === text);
	}

	// --- Edits. Whoever needs the caret afterwards looks it up again.

	/** `advance` is the width of the text, 0 when nothing has changed. `stays` lays it on also where it has no room. */
	insert(text: string, stays = false): CaretShift & { advance: number } {
		const { run, measurer, fixedLines } = this;
		const isShown = canPredictText(text) && !hasRightToLeft(text) && !hasRightToLeft(run.text);
		const scale = isShown ? measurer.serverScale(run) : 0;
		const advance = scale * measurer.width(run.primitive, text);
		if (!(advance > 0)) return { advance: 0, caretShift: 0 };
		const paragraph = Paragraph.at(this);
		const overflows = paragraph?.lineOverflows(this, advance) ?? false;
		const mayGrow = paragraph && !fixedLines;
		const addsALine = !mayGrow && this.addsALine(paragraph, overflows, text, scale, advance);
		const needsServer = addsALine || this.reachesTabStop(advance * run.scaleX);
		if (needsServer && !stays) return { advance: 0, caretShift: 0 };
		this.insertIntoRun(text, scale);
		const onPage = advance * run.scaleX;
		// Blanks count in other ways where text isn't just laid from the left.
		if (paragraph && !addsALine && (overflows || paragraph.box.align !== 'left')) {
			paragraph.reflow();
			return { advance: onPage, caretShift: overflows ? onPage : onPage - this.shareOf(onPage) };
		}
		return { advance: onPage, caretShift: onPage - this.alignLine(onPage) };
	}

	/** Counts characters; what has been removed, in UTF-16 units. */
	delete(before: number, after: number): CaretShift & { removed: number; removedBefore: number } {
		const { run, index, measurer } = this;
		const nothing = { removed: 0, removedBefore: 0, caretShift: 0 };
		if (hasRightToLeft(run.text)) return nothing;
		const paragraph = Paragraph.at(this);
		const from = stepCodePoints(run.text, index, before, paragraph?.firstStart ?? this.startWithBlanks());
		const to = stepCodePoints(run.text, index, after, paragraph?.lastEnd ?? run.end);
		if (to <= from) return nothing;
		const scale = measurer.serverScale(run);
		const width = this.widthOf(from, to, scale) * run.scaleX;
		const widthBefore = this.widthOf(from, index, scale) * run.scaleX;
		const crossesRun = from < run.start || to > run.end;
		this.deleteRange(from, to);
		let shift = 0;
		if (!paragraph) shift = this.alignLine(-width);
		else {
			if (paragraph.lineCount === 1 && !crossesRun) shift = this.shareOf(-width);
			paragraph.reflow();
		}
		return { removed: to - from, removedBefore: index - from, caretShift: -widthBefore - shift };
	}

	/** Shows more of the paragraph's text at the end of the run, where a line has hidden it. */
	append(text: string): void {
		const { run, measurer } = this;
		const scale = measurer.serverScale(run);
		const advances = measurer.unitAdvances(run.primitive, text).map((advance) => advance * scale);
		run.spliceAdvances(run.length, run.length, advances);
		run.length += text.length;
	}

	/** Also of the blanks at which the line before ends. */
	private startWithBlanks(): number {
		const { start, text } = this.run;
		const ends = this.bufferRuns().flatMap(({ end }) => (end <= start ? end : []));
		const shown = Math.max(0, ...ends);
		return shown + text.slice(shown, start).replace(/ +$/, '').length;
	}

	/** Whether the paragraph would need another line for the text. */
	addsALine(
		paragraph: Paragraph | undefined,
		overflows: boolean,
		text: string,
		scale: number,
		advance: number,
	): boolean {
		const { primitive } = this.run;
		if (paragraph) {
			return overflows && paragraph.linesWith(text, this.index, primitive, scale) > paragraph.lineCount;
		}
		return primitive.lineWidth !== undefined && this.lineExtent() + advance > primitive.lineWidth;
	}

	/** What stands behind the next tab goes further then. */
	private reachesTabStop(advance: number): boolean {
		const { run, rightward, measurer } = this;
		const stops = this.lineRuns().filter((other) => isBehindTab(other, run));
		if (!stops.length) return false;
		const ends = [run, ...rightward].map((other) => other.slideX(other.width(measurer)));
		return Math.max(...ends) + advance >= Math.min(...stops.map(({ x }) => x));
	}

	/** In the run's units. */
	widthOf(from: number, to: number, scale: number): number {
		if (to <= from) return 0;
		const { run, positions, measurer } = this;
		const within = (index: number) => Math.max(run.start, Math.min(index, run.end)) - run.start;
		const inside = positions[within(to)] - positions[within(from)];
		const before = run.text.slice(from, Math.min(to, run.start));
		const behind = run.text.slice(Math.max(from, run.end), to);
		return inside + measurer.width(run.primitive, before + behind) * scale;
	}

	insertIntoRun(text: string, scale: number): void {
		const { run, measurer, index } = this;
		const runs = this.bufferRuns();
		const advances = measurer.unitAdvances(run.primitive, text).map((advance) => advance * scale);
		run.spliceAdvances(this.offset, this.offset, advances);
		const whole = run.text.slice(0, index) + text + run.text.slice(index);
		for (const other of runs) {
			// Before its text is another one: it may say only where its piece begins.
			const { start, length } = other;
			other.text = whole;
			other.length = other === run ? length + text.length : length;
			if (other !== run && start >= index) other.start = start + text.length;
		}
	}

	deleteRange(from: number, to: number): void {
		const { text } = this.run;
		const whole = text.slice(0, from) + text.slice(to);
		for (const run of this.bufferRuns()) {
			const { start, end, length } = run;
			const [first, last] = [Math.max(from, start), Math.min(to, end)];
			const removed = Math.max(0, last - first);
			if (removed) run.spliceAdvances(first - start, last - start, []);
			run.text = whole;
			run.length = length - removed;
			if (start >= to) run.start = start - (to - from);
			else if (start > from) run.start = from;
		}
	}

	private shareOf(delta: number): number {
		const { primitive, text } = this.run;
		const align = text.includes('\t') ? 'left' : primitive.align;
		return align === 'center' ? delta / 2 : align === 'right' ? delta : 0;
	}

	/**
	 * The line has become longer, by twips of the page. Gives how far to the left its start has moved, as it does in
	 * centered text.
	 */
	alignLine(delta: number): number {
		const share = this.shareOf(delta);
		if (share) {
			for (const run of this.lineRuns()) if (!this.rightward.includes(run)) run.shift(-share);
		}
		for (const run of this.rightward) run.shift(delta - share);
		const line = this.objectRuns.filter((run) => run.isOnLineOf(this.run));
		markAgain(
			line.map((run) => run.primitive),
			this.measurer,
		);
		return share;
	}
}
