/** Breaks paragraphs into lines. Lengths are twips; across, they are measured from the left edge of the page. */

import { toTwips } from '../../src/protocol/rulers';
import { type Indents, noIndents } from '../text/indents';
import type { ParagraphStyle } from '../text/paragraphStyles';
import { type Picture, pictureCharacters, pictureOf } from '../text/pictures';
import { Mark, type Paragraph, type Run, sliceRuns } from '../text/TextModel';
import type { Area } from './changedArea';
import { ASCENT, DESCENT, widthOf } from './fonts';

const TAB = 720;
/** A picture that leaves this much of a page's height still stands there, in a line of any style. */
const LINE_ROOM = 960;
/** Letters may reach this far out of the rectangle of their line. */
export const OVERHANG = 60;

interface StyleMetrics {
	size: number;
	/** Marks that the style adds to the text's own. */
	marks: number;
	lineHeight: number;
	/** Text with these marks takes no room. */
	hidden: number;
	/** How much narrower than others the paragraph is, on each side. */
	indent: number;
	/** Room above and below the paragraph; none above at the top of a page. */
	above: number;
	below: number;
	/** There is none between paragraphs of this style. */
	standsClose: boolean;
}

/** Sizes in twips; the styles differ from text where they say so. */
const plain = {
	size: 240,
	marks: 0,
	hidden: 0,
	lineHeight: 310,
	indent: 0,
	above: 0,
	below: 140,
	standsClose: false,
};
const heading = { ...plain, marks: Mark.bold, below: 80 };
const styles: Record<ParagraphStyle, StyleMetrics> = {
	text: plain,
	title: { ...heading, size: 560, lineHeight: 680, below: 280 },
	subtitle: { ...plain, size: 340, lineHeight: 430, below: 240 },
	heading1: { ...heading, size: 320, lineHeight: 400, above: 240 },
	heading2: { ...heading, size: 280, lineHeight: 350, above: 200 },
	heading3: { ...heading, size: 250, lineHeight: 320, above: 160 },
	heading4: { ...heading, marks: Mark.bold | Mark.italic, above: 140 },
	quotation: { ...plain, marks: Mark.italic, indent: 560 },
	preformatted: { ...plain, size: 210, lineHeight: 270, indent: 280, standsClose: true },
};

/** The same while recorded changes are hidden. */
const finalStyles = Object.fromEntries(
	Object.entries(styles).map(([name, metrics]) => [name, { ...metrics, hidden: Mark.deleted }]),
) as typeof styles;

export interface Line {
	/** The number of its paragraph in the text. */
	paragraph: number;
	/** The offsets in the paragraph between which a caret stands in this line. */
	start: number;
	end: number;
	runs: readonly Run[];
	metrics: StyleMetrics;
	/** More than that of its letters where it has a picture, which stands on the same ground as they do. */
	height: number;
	/** Where it stands in the document, once it is on a page. */
	top: number;
	room: LineRoom;
}

/** What a page has room for, less the indents. */
interface LineRoom extends Area {
	/** Where the letters begin; in the first line of a paragraph often elsewhere than at the left. */
	start: number;
	tabStops: readonly number[];
	/** Between the margins. */
	page: Area;
}

export function breakIntoLines(
	{ runs, style, indents = noIndents }: Paragraph,
	paragraph: number,
	page: Area,
	hidesChanges: boolean,
): Line[] {
	const metrics = (hidesChanges ? finalStyles : styles)[style];
	const rooms = roomsFor(indents, metrics, page);
	const ends = findEnds(runs, metrics, rooms);
	return ends.map((end, i) => {
		const room = rooms[i && 1];
		const start = ends[i - 1] ?? 0;
		const lineRuns = [...sliceRuns(runs, start, end)];
		// Where the text goes on, the place behind the last letter is the start of the next line.
		const lastLetter = i < ends.length - 1 ? [...lineRuns.at(-1)!.text.slice(-2)].at(-1)! : '';
		const height = metrics.lineHeight + risePictures(lineRuns, baselineOf(metrics), room);
		const line = { paragraph, start, end: end - lastLetter.length, runs: lineRuns };
		return { ...line, metrics, height, top: 0, room };
	});
}

/** Twips that stay for the letters of each line, however far in it begins and ends. */
const LEAST_ROOM = 720;

/** For the first line of a paragraph, and for the others. */
function roomsFor(indents: Indents, { indent }: StyleMetrics, page: Area): [LineRoom, LineRoom] {
	const left = Math.min(page.left + indent + toTwips(indents.left), page.right - LEAST_ROOM);
	const right = Math.max(page.right - indent - toTwips(indents.right), left + LEAST_ROOM);
	const tabStops = indents.tabStops.map((stop) => left + toTwips(stop));
	const others = { ...page, left, right, start: left, tabStops, page };
	const start = Math.min(left + toTwips(indents.firstLine), right - LEAST_ROOM);
	return [{ ...others, start: Math.max(page.left, start) }, others];
}

/** The offsets at which the lines of a paragraph end. */
function findEnds(runs: readonly Run[], metrics: StyleMetrics, [first, others]: LineRoom[]): number[] {
	const ends: number[] = [];
	let room = first;
	let start = 0;
	let offset = 0;
	let x = room.start;
	/** The last place where the line may end, and how far the text before it reaches. */
	let possibleEnd = { offset, x };
	for (const { text, marks } of runs) {
		for (const character of text) {
			const isBlank = character === ' ' || character === '\t';
			const isPicture = pictureOf(character) !== undefined;
			const before = { offset, x };
			if (isPicture) possibleEnd = before;
			x = advance(x, character, marks, metrics, room);
			// Blanks at the end of a line hang over the margin.
			if (x > room.right && !isBlank && offset > start) {
				const end = possibleEnd.offset > start ? possibleEnd : before;
				ends.push(end.offset);
				start = end.offset;
				room = others;
				x += room.start - end.x;
			}
			offset += character.length;
			if (isBlank || isPicture || '-–—'.includes(character)) possibleEnd = { offset, x };
		}
	}
	return [...ends, offset];
}

/** Where the pen is behind a character. */
function advance(x: number, character: string, marks: number, metrics: StyleMetrics, room: LineRoom): number {
	if (marks & metrics.hidden) return x;
	const picture = pictureOf(character);
	if (picture) return x + sizeOnPage(picture, room).width;
	if (character === '\t') return tabStopBehind(x, room);
	return x + widthOf(character, marks | metrics.marks, metrics.size);
}

/** Behind those that were set there is one at each whole distance. Text that hangs out stops at the indent too. */
function tabStopBehind(x: number, { left, tabStops }: LineRoom): number {
	if (x < left) return left;
	return tabStops.find((stop) => stop > x) ?? left + (Math.floor((x - left) / TAB) + 1) * TAB;
}

interface Letter {
	character: string;
	marks: number;
	/** Where the letter stands in its paragraph, and where it begins and ends on the page. */
	offset: number;
	left: number;
	right: number;
}

export function* lettersOf({ runs, start, metrics, room }: Line): Generator<Letter> {
	let offset = start;
	let left = room.start;
	for (const { text, marks } of runs) {
		for (const character of text) {
			const right = advance(left, character, marks, metrics, room);
			yield { character, marks, offset, left, right };
			left = right;
			offset += character.length;
		}
	}
}

/** Where the letter at an offset begins, or the line ends. */
export function xAt(line: Line, offset: number): number {
	let x = line.room.start;
	for (const letter of lettersOf(line)) {
		if (letter.offset >= offset) break;
		x = letter.right;
	}
	return x;
}

/** The offset whose place in the line is nearest to x. */
export function offsetAt(line: Line, x: number): number {
	for (const { offset, left, right } of lettersOf(line)) {
		if (offset >= line.end || x < (left + right) / 2) return offset;
	}
	return line.end;
}

/** A picture has its own size, or as much as a page has room for. */
export function sizeOnPage({ width, height }: Picture, room: Area): { width: number; height: number } {
	const highest = room.bottom - room.top - LINE_ROOM;
	const scale = Math.min(1, (room.right - room.left) / width, highest / height);
	return { width: width * scale, height: height * scale };
}

/** By how much the tallest picture of a line is higher than its letters. */
function risePictures(runs: readonly Run[], baseline: number, room: Area): number {
	let rise = 0;
	for (const { text } of runs) {
		for (const [character] of text.matchAll(pictureCharacters)) {
			rise = Math.max(rise, sizeOnPage(pictureOf(character)!, room).height - baseline);
		}
	}
	return Math.ceil(rise);
}

/** How far below the top of a line without pictures its letters stand. */
export function baselineOf({ lineHeight, size }: StyleMetrics): number {
	return (lineHeight - (ASCENT + DESCENT) * size) / 2 + ASCENT * size;
}
