/**
 * Where the text of a document stands on letter pages. All lengths are twips, measured from the top left
 * corner of the first page.
 *
 * A change lays out only the paragraphs that it touched; those behind them move only as long as they have to.
 */

import type { RawRectangle } from '../../src/protocol/rectangles';
import type { ParagraphChange, Position, TextParagraph } from '../text/TextModel';
import { type Area, changedArea, type PlacedLine } from './changedArea';
import { type Block, breakIntoLines, LINE_WIDTH, type Line, lastOffset, offsetAt, reachOf } from './lines';

export const PAGE_WIDTH = 12240;
const PAGE_HEIGHT = 15840;
const MARGIN = (PAGE_WIDTH - LINE_WIDTH) / 2;
/** From the top of one page to the top of the next; the ground shows between them. */
const PAGE_STEP = PAGE_HEIGHT + 240;

export const TEXT_LEFT = MARGIN;
export const TEXT_RIGHT = TEXT_LEFT + LINE_WIDTH;

export class PageLayout {
	private blocks: readonly Block[] = [];

	constructor(paragraphs: readonly TextParagraph[]) {
		this.blocks = paragraphs.map(breakIntoLines);
		this.place(0, this.blocks.length);
	}

	get pageCount(): number {
		return pageAt(this.blocks.at(-1)!.lines.at(-1)!.top) + 1;
	}

	get pages(): RawRectangle[] {
		return Array.from({ length: this.pageCount }, (_, page) => [
			0,
			page * PAGE_STEP,
			PAGE_WIDTH,
			PAGE_HEIGHT,
		]);
	}

	get height(): number {
		return (this.pageCount - 1) * PAGE_STEP + PAGE_HEIGHT;
	}

	/** Takes over a change of the text, and gives the area that looks different now. */
	update({ first, removed, inserted }: ParagraphChange): Area | undefined {
		const before = this.blocks.slice(first, first + removed).flatMap(placedLines);
		const fresh = inserted.map(breakIntoLines);
		this.blocks = this.blocks.slice(0, first).concat(fresh, this.blocks.slice(first + removed));
		const moved = this.place(first, first + fresh.length);
		return changedArea(before, fresh.flatMap(placedLines), moved, TEXT_LEFT);
	}

	caretAt({ paragraph, offset }: Position): RawRectangle {
		const block = this.blocks[paragraph];
		const line = lineWith(block, offset);
		const x = TEXT_LEFT + Math.min(LINE_WIDTH, reachOf(block, line, offset));
		return [Math.round(x), line.top, 0, block.metrics.lineHeight];
	}

	/** The place in the text that is nearest to a point. */
	positionAt(x: number, y: number): Position {
		const paragraph = lastIndex(this.blocks, ({ lines }) => lines[0].top <= y);
		const { lines, metrics } = this.blocks[paragraph];
		const index = lastIndex(lines, ({ top }) => top <= y);
		const above = { paragraph, offset: lines[index].start };
		const below = this.lineBeside(above, 1);
		// Between two lines, as in the margins of pages, the nearer one counts.
		const isNearer = below && below.line.top - y < y - (lines[index].top + metrics.lineHeight);
		const nearest = isNearer ? below : { paragraph, line: lines[index] };
		return this.positionIn(nearest, x);
	}

	/** The place in the line above or below that is nearest to a column; the same place where there is no line. */
	positionInNextLine(position: Position, x: number, step: -1 | 1): Position {
		const beside = this.lineBeside(position, step);
		return beside ? this.positionIn(beside, x) : { ...position };
	}

	/** The offsets between which a caret stays in the line where it is. */
	lineAt({ paragraph, offset }: Position): { start: number; end: number } {
		const block = this.blocks[paragraph];
		const line = lineWith(block, offset);
		return { start: line.start, end: lastOffset(block, line) };
	}

	/** The selected text, with one rectangle a page between its first and its last line. */
	selectionBetween(from: Position, to: Position): RawRectangle[] {
		const [startX, startTop, , startHeight] = this.caretAt(from);
		const [endX, endTop, , endHeight] = this.caretAt(to);
		if (startTop === endTop) return endX > startX ? [[startX, startTop, endX - startX, startHeight]] : [];
		const rectangles: RawRectangle[] = [[startX, startTop, TEXT_RIGHT - startX, startHeight]];
		const between = startTop + startHeight;
		for (let page = pageAt(between); page <= pageAt(endTop); page++) {
			const top = Math.max(between, page * PAGE_STEP + MARGIN);
			const bottom = Math.min(endTop, page * PAGE_STEP + PAGE_HEIGHT - MARGIN);
			if (bottom > top) rectangles.push([TEXT_LEFT, top, LINE_WIDTH, bottom - top]);
		}
		if (endX > TEXT_LEFT) rectangles.push([TEXT_LEFT, endTop, endX - TEXT_LEFT, endHeight]);
		return rectangles;
	}

	/** The lines that reach into a stretch of the document. */
	*linesBetween(top: number, bottom: number): Generator<PlacedLine> {
		const first = lastIndex(this.blocks, ({ lines }) => lines[0].top <= top);
		for (let i = first; i < this.blocks.length; i++) {
			for (const placed of placedLines(this.blocks[i])) {
				if (placed.top >= bottom) return;
				if (placed.bottom > top) yield placed;
			}
		}
	}

	private positionIn({ paragraph, line }: { paragraph: number; line: Line }, x: number): Position {
		return { paragraph, offset: offsetAt(this.blocks[paragraph], line, x - TEXT_LEFT) };
	}

	private lineBeside(
		{ paragraph, offset }: Position,
		step: -1 | 1,
	): { paragraph: number; line: Line } | undefined {
		const block = this.blocks[paragraph];
		const line = block.lines[block.lines.indexOf(lineWith(block, offset)) + step];
		if (line) return { paragraph, line };
		const beside = this.blocks[paragraph + step];
		return beside && { paragraph: paragraph + step, line: beside.lines.at(step > 0 ? 0 : -1)! };
	}

	/**
	 * Puts blocks on their pages, from one on and at least up to another, until one stays where it is. Gives the
	 * height from which and to which the others have moved, if any have.
	 */
	private place(first: number, until: number): { top: number; bottom: number } | undefined {
		let moved: { top: number; bottom: number } | undefined;
		let y = first ? bottomOf(this.blocks[first - 1]) + this.blocks[first - 1].metrics.below : MARGIN;
		for (let i = first; i < this.blocks.length; i++) {
			const block = this.blocks[i];
			const { lines, metrics } = block;
			if (y !== pageAt(y) * PAGE_STEP + MARGIN) y += metrics.above;
			y = fitOnPage(y, metrics.lineHeight);
			if (i >= until && lines[0].top === y) break;
			const [oldTop, oldBottom] = [lines[0].top, bottomOf(block)];
			for (const line of lines) {
				line.top = fitOnPage(y, metrics.lineHeight);
				y = line.top + metrics.lineHeight;
			}
			if (i >= until) {
				moved ??= { top: Math.min(oldTop, lines[0].top), bottom: 0 };
				moved.bottom = Math.max(moved.bottom, oldBottom, y);
			}
			y += metrics.below;
		}
		return moved;
	}
}

function pageAt(y: number): number {
	return Math.floor(y / PAGE_STEP);
}

/** The same height, or the top of the next page when a line doesn't fit here any more. */
function fitOnPage(y: number, lineHeight: number): number {
	const page = pageAt(y);
	return y + lineHeight > page * PAGE_STEP + PAGE_HEIGHT - MARGIN ? (page + 1) * PAGE_STEP + MARGIN : y;
}

function bottomOf({ lines, metrics }: Block): number {
	return lines.at(-1)!.top + metrics.lineHeight;
}

function lineWith({ lines }: Block, offset: number): Line {
	return lines[lastIndex(lines, ({ start }) => start <= offset)];
}

function placedLines(block: Block): PlacedLine[] {
	return block.lines.map((line) => ({
		block,
		line,
		top: line.top,
		bottom: line.top + block.metrics.lineHeight,
	}));
}

/** The index of the last item that passes. Those that do come first, and the first one counts as passing. */
function lastIndex<Item>(items: readonly Item[], passes: (item: Item) => boolean): number {
	let low = 0;
	let high = items.length;
	while (high - low > 1) {
		const middle = (low + high) >> 1;
		if (passes(items[middle])) low = middle;
		else high = middle;
	}
	return low;
}
