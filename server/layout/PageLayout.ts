/**
 * Where the text of a document stands on its pages. All lengths are twips, measured from the top left
 * corner of the first page.
 *
 * A change lays out only the paragraphs that it touched; the lines behind them move only as long as they have to.
 */

import type { RawRectangle } from '../../src/protocol/rectangles';
import { labelOf } from '../text/looks/listLabels';
import { replaceItems } from '../text/replaceItems';
import { comparePositions, type ParagraphChange, type Position, type TextParagraph } from '../text/TextModel';
import { type Area, bandOf, bottomOf, changedArea } from './changedArea';
import {
	breakIntoLines,
	type Cell,
	type Line,
	lettersOf,
	offsetAt,
	ROW_PADDING,
	type TableRow,
	xAt,
} from './lines';
import { letterPage } from './pages';
import { stretchesBetween } from './placedLetters';
import { type PlacedPicture, pictureIn } from './placedPictures';

/** Between two pages the ground shows. */
const GAP = 240;

export class PageLayout {
	/** Whether the text stands as it does with all recorded changes. After a change it has to be laid out anew. */
	hidesChanges = false;
	private lines: Line[] = [];

	constructor(
		paragraphs: readonly TextParagraph[],
		/** After a change of it too. */
		public page = letterPage,
	) {
		this.update({ first: 0, removed: 0, inserted: paragraphs });
	}

	get pageCount(): number {
		return this.lastPageOf(this.lines.at(-1)!) + 1;
	}

	get pages(): RawRectangle[] {
		const { width, height } = this.page;
		return Array.from({ length: this.pageCount }, (_, page) => [0, this.topOf(page), width, height]);
	}

	get height(): number {
		return this.topOf(this.pageCount - 1) + this.page.height;
	}

	/** Of the last line. */
	get bottom(): number {
		return bandOf(this.lines.at(-1)!).bottom;
	}

	/** Takes over a change of the text, and gives the area that looks different now. */
	update({ first, removed, inserted }: ParagraphChange): Area | undefined {
		const start = countLeading(this.lines, ({ paragraph }) => paragraph < first);
		const end = countLeading(this.lines, ({ paragraph }) => paragraph < first + removed);
		const before = this.lines.slice(start, end);
		const after = inserted.flatMap((paragraph, i) =>
			breakIntoLines(paragraph, first + i, this.page.text, this.hidesChanges),
		);
		const added = inserted.length - removed;
		for (let i = end; added && i < this.lines.length; i++) this.lines[i].paragraph += added;
		this.lines = replaceItems(this.lines, start, end - start, after);
		const until = start + after.length;
		const movedTo = this.place(start, until);
		return changedArea(before, after, Math.max(movedTo, this.labelItems(start, until)));
	}

	caretAt(position: Position): RawRectangle {
		const line = this.lines[this.indexAt(position)];
		const x = Math.min(line.room.right, xAt(line, position.offset));
		// Beside a picture it is no larger than elsewhere.
		const { lineHeight } = line.letters;
		return [Math.round(x), bottomOf(line) - lineHeight, 0, lineHeight];
	}

	/** The picture that stands behind a place. */
	pictureAt(position: Position): PlacedPicture | undefined {
		return pictureIn(this.lines[this.indexAt(position)], position.offset);
	}

	/** Counted from 0. */
	pageOf(position: Position): number {
		return this.pageAt(this.lines[this.indexAt(position)].top);
	}

	/** The place in the text that is nearest to a point. */
	positionAt(x: number, y: number): Position {
		const index = Math.max(0, countLeading(this.lines, (line) => bandOf(line).top <= y) - 1);
		const [above, below] = this.lines.slice(index, index + 2);
		// Between two lines, as in the margins of pages, the nearer one counts.
		const isBelow = below && bandOf(below).top - y < y - bandOf(above).bottom;
		return positionIn(this.lineAt(isBelow ? index + 1 : index, x, y), x);
	}

	/** A line, or the one in its row that is nearest to a point. */
	private lineAt(index: number, x: number, y: number): Line {
		const line = this.lines[index];
		if (!line.cell) return line;
		const row = this.rowAround(index);
		if (line.isRightToLeft) row.reverse();
		const { column } = row.findLast(({ room }) => room.left <= x)?.cell ?? row[0].cell!;
		const cell = this.rowAround(index).filter((other) => other.cell!.column === column);
		return cell.findLast(({ top }) => top <= y) ?? cell[0];
	}

	/** All lines of the table's row in which one stands. */
	private rowAround(index: number): Line[] {
		let [start, end] = [index, index + 1];
		while (isBeside(this.lines[start - 1], this.lines[index])) start--;
		while (isBeside(this.lines[end], this.lines[index])) end++;
		return this.lines.slice(start, end);
	}

	/** The place in the line above or below that is nearest to a column; the same place where there is no line. */
	positionInNextLine(position: Position, x: number, step: -1 | 1): Position {
		const from = this.indexAt(position);
		const line = this.lines[from];
		let index = from + step;
		// Not into the cell beside it.
		if (this.lines[index]?.cell?.column !== line.cell?.column)
			while (isBeside(this.lines[index], line)) index += step;
		const next = this.lines[index];
		if (!next) return position;
		if (isBeside(next, line)) return positionIn(next, x);
		return positionIn(this.lineAt(index, x, -step * Number.POSITIVE_INFINITY), x);
	}

	/** The places between which a caret stays in the line where it is. */
	endsOfLineAt(position: Position): { start: Position; end: Position } {
		const { paragraph, start, end } = this.lines[this.indexAt(position)];
		return { start: { paragraph, offset: start }, end: { paragraph, offset: end } };
	}

	/** The selected text, with one rectangle a page between its first and its last line. */
	selectionBetween(from: Position, to: Position): RawRectangle[] {
		const [first, last] = [this.lines[this.indexAt(from)], this.lines[this.indexAt(to)]];
		const [startX, endX] = [this.caretAt(from)[0], this.caretAt(to)[0]];
		if (first.cell || last.cell) return this.selectionWithCells(from, to, startX, endX);
		const { top: startTop, height: startHeight } = first;
		const { top: endTop, height: endHeight } = last;
		if (startTop === endTop && first.levels) return selectedIn(first, from.offset, to.offset);
		if (startTop === endTop) return endX > startX ? [[startX, startTop, endX - startX, startHeight]] : [];
		const { text } = this.page;
		const rectangles: RawRectangle[] = [
			first.isRightToLeft
				? [text.left, startTop, startX - text.left, startHeight]
				: [startX, startTop, text.right - startX, startHeight],
		];
		const between = startTop + startHeight;
		for (let page = this.pageAt(between); page <= this.pageAt(endTop); page++) {
			const top = Math.max(between, this.topOf(page) + text.top);
			const bottom = Math.min(endTop, this.topOf(page) + text.bottom);
			if (bottom > top) rectangles.push([text.left, top, text.right - text.left, bottom - top]);
		}
		const { start: left } = last.room;
		if (last.isRightToLeft) rectangles.push([endX, endTop, text.right - endX, endHeight]);
		else if (endX > left) rectangles.push([left, endTop, endX - left, endHeight]);
		return rectangles;
	}

	/**
	 * What the rectangles of a stretch of text follow from: as long as it is the same, they are too. Nothing where that takes a
	 * closer look, as in tables.
	 */
	linesAtEnds(from: Position, to: Position): readonly unknown[] | undefined {
		const [first, last] = [this.lines[this.indexAt(from)], this.lines[this.indexAt(to)]];
		if (first.cell || last.cell) return undefined;
		return [first, first.top, from.offset, last, last.top, to.offset];
	}

	/** In the rows at its ends each line has a rectangle. */
	private selectionWithCells(from: Position, to: Position, startX: number, endX: number): RawRectangle[] {
		const [start, end] = [this.indexAt(from), this.indexAt(to)];
		const { text } = this.page;
		const rectangles: RawRectangle[] = [];
		for (let i = start; i <= end; i++) {
			const line = this.lines[i];
			const { room, cell, top, height, isRightToLeft, levels } = line;
			// Between two carets there may stand other text than what lies between their places.
			if (levels && (i === start || i === end)) {
				const ends = [i === start ? from.offset : line.start, i === end ? to.offset : line.end] as const;
				rectangles.push(...selectedIn(line, ...ends));
				continue;
			}
			const area = cell ? room : text;
			const first = i === start ? startX : undefined;
			const last = i === end ? endX : undefined;
			const [left, right] = isRightToLeft
				? [last ?? area.left, first ?? room.right]
				: [first ?? room.left, last ?? area.right];
			if (right > left) rectangles.push([left, top, right - left, height]);
		}
		return rectangles;
	}

	/** The lines that reach into a stretch of the document. */
	linesBetween(top: number, bottom: number): readonly Line[] {
		return this.lines.slice(
			countLeading(this.lines, (line) => bandOf(line).bottom <= top),
			countLeading(this.lines, (line) => bandOf(line).top < bottom),
		);
	}

	private indexAt(position: Position): number {
		const isBefore = ({ paragraph, start }: Line) =>
			comparePositions({ paragraph, offset: start }, position) <= 0;
		return countLeading(this.lines, isBefore) - 1;
	}

	/**
	 * Puts lines on their pages, from one on and at least up to another, until one stays where it is. Gives how
	 * far down the others have moved, 0 if none has.
	 */
	private place(first: number, until: number): number {
		let movedTo = 0;
		for (let i = first; i < this.lines.length; i++) {
			const line = this.lines[i];
			const before = bandOf(line);
			const top = this.topBehind(this.lines[i - 1], line);
			if (i >= until && before.top === top) break;
			const last = line.cell ? this.placeRow(i, line.cell.row, top) : i;
			if (!line.cell) line.top = top;
			if (i >= until) movedTo = Math.max(movedTo, before.bottom, bandOf(line).bottom);
			i = last;
		}
		return movedTo;
	}

	/** Each of its cells goes on on the next page where one is full. Gives the index of its last line. */
	private placeRow(first: number, row: TableRow, top: number): number {
		let bottom = top;
		let y = top;
		let i = first;
		const firstOnPages = new Map<number, Cell>();
		for (let line = this.lines[i]; line?.cell?.row === row; line = this.lines[++i]) {
			const { cell, height } = line;
			if (cell.column !== this.lines[i - 1]?.cell?.column || i === first) y = top + ROW_PADDING;
			const page = this.pageAt(y);
			const start = this.topOf(page) + this.page.text.top + ROW_PADDING;
			const isFull = y + height + ROW_PADDING > this.topOf(page) + this.page.text.bottom;
			if (isFull && y > start) y = start + this.topOf(1);
			line.top = y;
			y += height;
			bottom = Math.max(bottom, y + ROW_PADDING);
			cell.frame = undefined;
			if (!firstOnPages.has(this.pageAt(line.top))) firstOnPages.set(this.pageAt(line.top), cell);
		}
		Object.assign(row, { top, height: bottom - top });
		const { text } = this.page;
		for (const [page, cell] of firstOnPages) {
			const [start, end] = [text.top, text.bottom].map((edge) => this.topOf(page) + edge);
			const goesOn = firstOnPages.has(page + 1);
			cell.frame = { top: Math.max(top, start), bottom: goesOn ? end : bottom };
		}
		return i - 1;
	}

	/**
	 * Numbers the items of the lists around lines that have changed. Gives how far down the labels behind them are
	 * others now, 0 if none is.
	 */
	private labelItems(first: number, until: number): number {
		let start = first;
		while (this.lines[start - 1]?.item) start--;
		const numbers: number[] = [];
		let changedTo = 0;
		for (let i = start; i < until || this.lines[i]?.item; i++) {
			const line = this.lines[i];
			const { item } = line;
			if (!item) numbers.length = 0;
			if (!item || line.start > 0) continue;
			const { list, level } = item;
			numbers.length = level + 1;
			numbers[level] = list === 'numbers' ? (numbers[level] ?? 0) + 1 : 0;
			const label = labelOf(list, level, numbers[level]);
			if (i >= until && label !== line.label) changedTo = bottomOf(line);
			line.label = label;
		}
		return changedTo;
	}

	/** Where a line stands that follows another: below it, or at the top of the next page. */
	private topBehind(before: Line | undefined, line: Line): number {
		const { paragraph, metrics, startsPage, item, columns } = line;
		const { text } = this.page;
		if (!before) return text.top;
		const page = this.lastPageOf(before);
		if (startsPage) return this.topOf(page + 1) + text.top;
		const goesOn =
			before.paragraph === paragraph ||
			(columns !== undefined && before.columns === columns) ||
			(metrics.standsClose && before.metrics === metrics);
		const apart = goesOn ? 0 : before.metrics.below + metrics.above;
		// Items stand closer together than paragraphs.
		const gap = before.item && item ? apart / 2 : apart;
		const top = bandOf(before).bottom + gap;
		return top + this.roomFor(line) <= this.topOf(page) + text.bottom ? top : this.topOf(page + 1) + text.top;
	}

	/** A row that no page has room for begins where at least a line of it fits. */
	private roomFor({ height, cell }: Line): number {
		if (!cell) return height;
		const { text } = this.page;
		return cell.row.needs <= text.bottom - text.top ? cell.row.needs : height + 2 * ROW_PADDING;
	}

	/** Where a line stands, or the end of the row in which it is. */
	private lastPageOf(line: Line): number {
		return this.pageAt(bandOf(line).bottom - line.height);
	}

	topOf(page: number): number {
		return page * (this.page.height + GAP);
	}

	pageAt(y: number): number {
		return Math.floor(y / this.topOf(1));
	}
}

function selectedIn(line: Line, from: number, to: number): RawRectangle[] {
	return stretchesBetween([...lettersOf(line)], from, to).map(([left, right]) => [
		Math.round(left),
		line.top,
		Math.round(right - left),
		line.height,
	]);
}

/** In cells of the same row, or in the same one. */
function isBeside(line: Line | undefined, other: Line): boolean {
	return line?.cell !== undefined && line.cell.row === other.cell?.row;
}

function positionIn(line: Line, x: number): Position {
	return { paragraph: line.paragraph, offset: offsetAt(line, x) };
}

/** How many items pass before the first one that doesn't; none passes behind it. */
function countLeading<Item>(items: readonly Item[], passes: (item: Item) => boolean): number {
	let low = 0;
	let high = items.length;
	while (low < high) {
		const middle = (low + high) >> 1;
		if (passes(items[middle])) low = middle + 1;
		else high = middle;
	}
	return low;
}
