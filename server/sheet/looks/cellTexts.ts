/** How much room the text of a cell takes, and where its lines stand. Lengths are print twips. */

import type { Letter } from '../../layout/lines';
import { lineAsRead, shapesOf, widthOfShape } from '../../layout/visualOrder';
import type { Address } from '../cells/addresses';
import { ROW_HEIGHT } from '../cells/WrittenCells';
import type { Sheet } from '../Sheet';
import { FONT_SIZE, PADDING, sizeOf, widthOfText } from './letterSizes';

export function lineHeightOf(marks: number): number {
	return Math.round((ROW_HEIGHT * sizeOf(marks)) / FONT_SIZE);
}

/** A merged one has the room of all its cells. */
function sizeOfCell(sheet: Sheet, at: Address): { width: number; height: number } {
	if (!sheet.merged.at(at)) {
		return { width: sheet.columns.sizeOf(at.column), height: sheet.rows.sizeOf(at.row) };
	}
	const [, , width, height] = sheet.areaOf(at);
	return { width, height };
}

/** One line, unless the cell wraps what is longer than it is wide. */
export function linesOf(sheet: Sheet, at: Address, text = sheet.writtenAt(at)): string[] {
	const { isWrapped, marks } = sheet.formats.at(at);
	if (!isWrapped) return [text];
	const room = sizeOfCell(sheet, at).width - 2 * PADDING;
	return text.split('\n').flatMap((line) => wrap(line, marks, room));
}

/** A line of a text that is being written: its place in the text, and on the sheet. */
export interface WrittenLine {
	start: number;
	end: number;
	left: number;
	top: number;
	height: number;
}

/** Only people break those. */
export function writtenLines(sheet: Sheet, at: Address): WrittenLine[] {
	const [, cellTop, , cellHeight] = sheet.areaOf(at);
	const height = lineHeightOf(sheet.formats.at(at).marks);
	const lines = sheet.ownTextAt(at).split('\n');
	const bottom = cellTop + cellHeight - roomBelow(sheet, at, lines.length);
	let end = -1;
	return lines.map((line, index) => {
		const start = end + 1;
		end = start + line.length;
		const top = bottom - (lines.length - index) * height;
		return { start, end, left: sheet.textLeftOf(at, line), top, height };
	});
}

/** Lines end behind a blank, or within a word that fills one alone. */
function wrap(text: string, marks: number, room: number): string[] {
	const lines: string[] = [];
	let [start, wordStart, offset, width] = [0, 0, 0, 0];
	const endAt = (end: number) => {
		lines.push(text.slice(start, end).trimEnd());
		start = wordStart = end;
		width = widthOfText(text.slice(end, offset), marks);
	};
	for (const character of text) {
		const isBlank = character === ' ';
		width += widthOfText(character, marks);
		if (width > room && !isBlank && offset > start) {
			endAt(wordStart > start ? wordStart : offset);
			width += widthOfText(character, marks);
		}
		offset += character.length;
		if (isBlank) wordStart = offset;
	}
	return [...lines, text.slice(start)];
}

/** Between the last line of a text and the lower edge of its cell. */
export function roomBelow(sheet: Sheet, at: Address, lines = 1): number {
	const { down, marks } = sheet.formats.at(at);
	const free = sizeOfCell(sheet, at).height - lines * lineHeightOf(marks);
	return down === 'top' ? free : down === 'middle' ? free / 2 : 0;
}

/** Of a row, for its largest letters and its longest wrapped text. */
export function optimalHeight(sheet: Sheet, row: number): number {
	let height = ROW_HEIGHT;
	if (!sheet.formats.hasTallCells) return height;
	for (let column = 0; column <= sheet.end.column; column++) {
		const at = { column, row };
		const { marks, isWrapped } = sheet.formats.at(at);
		const line = lineHeightOf(marks);
		if ((!isWrapped && line <= height) || !sheet.textAt(at) || sheet.merged.at(at)) continue;
		height = Math.max(height, linesOf(sheet, at).length * line);
	}
	return height;
}

/**
 * On a sheet from right to left each run of a line is turned over where it stands, so that it can be read once the sheet is.
 * This takes some letters of a line to where theirs then stands.
 */
export function turnedInLine(letters: readonly Letter[], line: readonly Letter[]): Letter[] {
	const by = sumOfEnds(line) - sumOfEnds(letters);
	return letters.map((letter) => ({ ...letter, left: letter.left + by, right: letter.right + by }));
}

/** Where each letter of such a line is seen, as places are counted on the sheet. */
export function turnedLetters(line: readonly Letter[]): Letter[] {
	const sum = sumOfEnds(line);
	return line.map(({ left, right, goesLeft, ...letter }) => ({
		...letter,
		left: sum - right,
		right: sum - left,
		goesLeft: !goesLeft,
	}));
}

function sumOfEnds(letters: readonly Letter[]): number {
	let [start, end] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];
	for (const { left, right } of letters) [start, end] = [Math.min(start, left), Math.max(end, right)];
	return letters.length ? start + end : 0;
}

/** Of a line that begins at `left`, each where it is read. */
export function lettersOf(text: string, marks: number, left: number): Letter[] {
	const size = sizeOf(marks);
	let offset = 0;
	const letters = Array.from(shapesOf(text), ([character, shape]) => {
		const right = left + widthOfShape(shape, marks, size);
		const letter = { character, marks, offset, left, right };
		offset += character.length;
		left = right;
		return letter;
	});
	return lineAsRead(letters);
}
