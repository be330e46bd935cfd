/** Breaks paragraphs into lines. Lengths are twips; across, they are measured from the left edge of the page. */

import { toTwips } from '../../src/protocol/rulers';
import { noIndents } from '../text/looks/indents';
import { lookOf } from '../text/looks/letterLooks';
import { type Alignment, alignmentOf, type ListKind } from '../text/looks/paragraphLooks';
import type { ParagraphStyle } from '../text/looks/paragraphStyles';
import { type Picture, pictureCharacters, pictureOf } from '../text/pictures/pictures';
import { Mark, type ParagraphFormat, type Run, sliceRuns, type TextParagraph } from '../text/TextModel';
import type { Area } from './changedArea';
import { ASCENT, DESCENT } from './fonts';
import { offsetAmong, xAmong } from './placedLetters';
import { type Levels, levelsOf, placeAsRead, shapesOf, widthOfShape } from './visualOrder';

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

/** Other metrics than those of the styles, which are the same for all paragraphs that ask for the same. */
const otherMetrics = new Map<string, StyleMetrics>();

function metricsOf(format: ParagraphFormat, hidesChanges: boolean): StyleMetrics {
	const { style, above, below } = format;
	const metrics = styles[style];
	if (above === undefined && below === undefined && !hidesChanges) return metrics;
	const key = [style, above, below, hidesChanges].join();
	const hidden = hidesChanges ? Mark.deleted : 0;
	const other = otherMetrics.get(key) ?? {
		...metrics,
		hidden,
		above: above ?? metrics.above,
		below: below ?? metrics.below,
	};
	otherMetrics.set(key, other);
	return other;
}

/** Twips around a paragraph that says nothing of them. */
export function gapsOfStyle(style: ParagraphStyle): Pick<StyleMetrics, 'above' | 'below'> {
	return styles[style];
}

export interface Line {
	/** The number of its paragraph in the text. */
	paragraph: number;
	/** The offsets in the paragraph between which a caret stands in this line. */
	start: number;
	end: number;
	runs: readonly Run[];
	metrics: StyleMetrics;
	/** What its letters need. */
	letters: LetterRoom;
	/** More than that of its letters where it has a picture, which stands on the same ground as they do. */
	height: number;
	/** Of a paragraph that begins a page; the other lines of one don't. */
	startsPage: boolean;
	endsParagraph: boolean;
	/** Of its paragraph. */
	text: string;
	/** Unless all of it is read from the left. */
	levels?: Levels;
	isRightToLeft?: boolean;
	alignment: Alignment;
	/** What it could fill, wherever its letters stand in it. */
	space: Pick<LineRoom, 'start' | 'right'>;
	/** In which its paragraph is an item. */
	item?: { list: ListKind; level: number };
	/** Of the table in which its paragraph is a row. */
	columns?: number;
	/** Of its cells. */
	borders?: string;
	/** Where it stands in that row. */
	cell?: Cell;
	/** Before the first line of an item, once these are numbered. */
	label?: string;
	/** The colour behind its paragraph. */
	ground?: number;
	/** Where it stands in the document, once it is on a page. */
	top: number;
	room: LineRoom;
}

/** The lines of a table's row stand in cells beside each other, and come one cell after the other. */
export interface Cell {
	/** The row of the table, as one object for all its cells. */
	row: TableRow;
	column: number;
	/** What the row fills of a page. Only the first of its lines there has it. */
	frame?: Band;
}

export interface TableRow {
	/** Where it stands, once it is on a page. One that goes on over several has what is between them too. */
	top: number;
	height: number;
	/** What its longest cell needs. */
	needs: number;
}

export interface Band {
	top: number;
	bottom: number;
}

/** Of the largest of them. */
type LetterRoom = Pick<StyleMetrics, 'size' | 'lineHeight'>;

/** What a page has room for, less the indents. */
interface LineRoom extends Area {
	/** Where the letters begin; in the first line of a paragraph often elsewhere than at the left. */
	start: number;
	/** Where the distances of the tab stops count from. */
	stopsFrom: number;
	tabStops: readonly number[];
	/** By how much blanks are wider, so that the line fills the room. */
	stretch: number;
	/** Between the margins. */
	page: Area;
}

export function breakIntoLines(
	text: TextParagraph,
	paragraph: number,
	page: Area,
	hidesChanges: boolean,
): Line[] {
	const metrics = metricsOf(text, hidesChanges);
	if (text.columns) return breakIntoCells(text, paragraph, page, metrics, text.columns);
	const rooms = isPlain(text) ? plainRooms(metrics, page) : roomsFor(text, metrics, page);
	return breakPart(text, paragraph, metrics, [0, text.text.length], rooms, alignmentOf(text));
}

/** Twips above and below the text of a cell. */
export const ROW_PADDING = 50;

/** Between two cells there is a tab, which is in no line. */
function breakIntoCells(
	text: TextParagraph,
	paragraph: number,
	page: Area,
	metrics: StyleMetrics,
	columns: number,
): Line[] {
	const row = { top: 0, height: 0, needs: 0 };
	let start = 0;
	return roomsForCells(columns, page, text.isRightToLeft).flatMap((room, column) => {
		const tab = column < columns - 1 ? text.text.indexOf('\t', start) : -1;
		const end = tab < 0 ? text.text.length : tab;
		// There are too few.
		if (start > end) return [];
		const alignment = alignmentOf(text, column);
		const lines = breakPart(text, paragraph, metrics, [start, end], [room, room], alignment);
		start = end + 1;
		let needs = 2 * ROW_PADDING;
		for (const line of lines) {
			line.cell = { row, column };
			needs += line.height;
		}
		row.needs = Math.max(row.needs, needs);
		return lines;
	});
}

/** `from` and `to` are offsets in the paragraph. */
function breakPart(
	text: TextParagraph,
	paragraph: number,
	metrics: StyleMetrics,
	[from, to]: [from: number, to: number],
	rooms: [LineRoom, LineRoom],
	alignment: Alignment,
): Line[] {
	const { list, level = 0, lineSpacing = 100, ground, isRightToLeft } = text;
	const levels = levelsOf(text.text, isRightToLeft);
	const runs = [...sliceRuns(text.runs, from, to)];
	const ends = findEnds(runs, metrics, rooms).map((end) => from + end);
	const item = list && { list, level };
	return ends.map((end, i) => {
		const start = ends[i - 1] ?? from;
		const isLast = i === ends.length - 1;
		const lineRuns = [...sliceRuns(runs, start - from, end - from)];
		const space = rooms[i && 1];
		const room = align({ runs: lineRuns, start, metrics, room: space }, alignment, isLast);
		// Where the text goes on, the place behind the last letter is the start of the next line.
		const lastLetter = isLast ? '' : [...lineRuns.at(-1)!.text.slice(-2)].at(-1)!;
		const letters = roomForLetters(lineRuns, metrics);
		const spacing = letters.lineHeight * (lineSpacing / 100 - 1);
		const rise = risePictures(lineRuns, baselineOf(letters), room);
		return {
			paragraph,
			start,
			end: end - lastLetter.length,
			runs: lineRuns,
			metrics,
			letters,
			height: letters.lineHeight + Math.max(Math.round(spacing), rise),
			startsPage: start === 0 && text.startsPage === true,
			endsParagraph: isLast && to === text.text.length,
			text: text.text,
			levels,
			isRightToLeft,
			alignment,
			space,
			item,
			columns: text.columns,
			borders: text.borders,
			ground,
			top: 0,
			room,
		};
	});
}

/** Moves what a line has too much room for to one side, to both, or between its words. */
function align(line: LineContent, alignment: Alignment, isLast: boolean): LineRoom {
	const { room } = line;
	if (alignment === 'left' || (alignment === 'justify' && isLast)) return room;
	// Blanks at the end hang over the margin.
	const words = [...lettersInOrder(line)];
	while (words.at(-1)?.character === ' ') words.pop();
	const free = room.right - (words.at(-1)?.right ?? room.start);
	if (alignment !== 'justify') {
		const shift = alignment === 'right' ? free : free / 2;
		return { ...room, start: room.start + shift, stopsFrom: room.stopsFrom + shift };
	}
	const blanks = words.filter(({ character, left, right }) => character === ' ' && right > left).length;
	const hasTab = words.some(({ character }) => character === '\t');
	return blanks && !hasTab ? { ...room, stretch: free / blanks } : room;
}

function roomForLetters(runs: readonly Run[], metrics: StyleMetrics): LetterRoom {
	let size = 0;
	for (const { marks } of runs) {
		if (!(marks & metrics.hidden)) size = Math.max(size, lineSizeOf(marks, metrics));
	}
	if (!size || size === metrics.size) return metrics;
	return { size, lineHeight: Math.round((metrics.lineHeight * size) / metrics.size) };
}

const TWIPS_PER_POINT = 20;

/** Of a whole letter: those that stand higher or lower are smaller. */
function lineSizeOf(marks: number, { size }: StyleMetrics): number {
	const points = lookOf(marks).size;
	return points ? points * TWIPS_PER_POINT : size;
}

const RAISED = 0.6;

export function letterSizeOf(marks: number, metrics: StyleMetrics): number {
	const size = lineSizeOf(marks, metrics);
	return marks & (Mark.subscript | Mark.superscript) ? size * RAISED : size;
}

/** Points that letters have without a size of their own. */
export function sizeOfStyle(style: ParagraphStyle): number {
	return styles[style].size / TWIPS_PER_POINT;
}

/** Twips that stay for the letters of each line, however far in it begins and ends. */
const LEAST_ROOM = 720;

/** How far in the items of a list stand, by levels. */
const LIST_STEP = 500;

const isPlain = ({ indents, list, isRightToLeft }: ParagraphFormat) => !indents && !list && !isRightToLeft;

const latestRooms = new WeakMap<Area, { metrics: StyleMetrics; rooms: [LineRoom, LineRoom] }>();

/** Most paragraphs have the same as the one before them: a long text that is pasted is there sooner. */
function plainRooms(metrics: StyleMetrics, page: Area): [LineRoom, LineRoom] {
	const latest = latestRooms.get(page);
	if (latest?.metrics === metrics) return latest.rooms;
	const rooms = roomsFor({ style: 'text' }, metrics, page);
	latestRooms.set(page, { metrics, rooms });
	return rooms;
}

/** For the first line of a paragraph, and for the others. */
function roomsFor(
	{ indents = noIndents, list, level = 0, isRightToLeft }: ParagraphFormat,
	metrics: StyleMetrics,
	page: Area,
): [LineRoom, LineRoom] {
	const indent = metrics.indent + (list ? LIST_STEP * (level + 1) : 0);
	const before = indent + toTwips(indents.left);
	const after = metrics.indent + toTwips(indents.right);
	const left = Math.min(page.left + (isRightToLeft ? after : before), page.right - LEAST_ROOM);
	const right = Math.max(page.right - (isRightToLeft ? before : after), left + LEAST_ROOM);
	const tabStops = indents.tabStops.map(toTwips);
	const others = { ...page, left, right, start: left, stopsFrom: left, tabStops, stretch: 0, page };
	// There the label has its place.
	if (list) return [others, others];
	if (isRightToLeft) {
		const inset = Math.max(
			right - page.right,
			Math.min(toTwips(indents.firstLine), right - left - LEAST_ROOM),
		);
		// Its letters are set from the left, and then put where they are read.
		return [{ ...others, right: right - inset, stopsFrom: left - inset }, others];
	}
	const start = Math.min(left + toTwips(indents.firstLine), right - LEAST_ROOM);
	return [{ ...others, start: Math.max(page.left, start) }, others];
}

/** Twips between the border of a cell and its text. */
const CELL_PADDING = 90;

function roomsForCells(columns: number, page: Area, isRightToLeft?: boolean): LineRoom[] {
	return edgesOfColumns(columns, page, isRightToLeft).map((edges) => {
		const left = edges[0] + CELL_PADDING;
		const right = edges[1] - CELL_PADDING;
		return { ...page, left, right, start: left, stopsFrom: left, tabStops: [], stretch: 0, page };
	});
}

/** Where the columns of a table stand, the first one first: at the right where people read from there. */
export function edgesOfColumns(
	columns: number,
	{ left, right }: Area,
	isRightToLeft = false,
): [left: number, right: number][] {
	const edge = (column: number) => left + ((right - left) * column) / columns;
	return Array.from({ length: columns }, (_, column) => {
		const place = isRightToLeft ? columns - 1 - column : column;
		return [edge(place), edge(place + 1)];
	});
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
		for (const [character, shape] of shapesOf(text)) {
			const isBlank = character === ' ' || character === '\t';
			const isPicture = pictureOf(character) !== undefined;
			const before = { offset, x };
			if (isPicture) possibleEnd = before;
			x = advance(x, shape, marks, metrics, room);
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
	if (picture) return x + sizeOnPage(picture, marks, room).width;
	if (character === '\t') return tabStopBehind(x, room);
	const spacing = (lookOf(marks).spacing ?? 0) + (character === ' ' ? room.stretch : 0);
	return x + widthOfShape(character, marks | metrics.marks, letterSizeOf(marks, metrics)) + spacing;
}

/** Behind those that were set there is one at each whole distance. Text that hangs out stops at the indent too. */
function tabStopBehind(x: number, { stopsFrom, tabStops }: LineRoom): number {
	const distance = x - stopsFrom;
	if (distance < 0) return stopsFrom;
	return stopsFrom + (tabStops.find((stop) => stop > distance) ?? (Math.floor(distance / TAB) + 1) * TAB);
}

export interface Letter {
	character: string;
	marks: number;
	/** Where the letter stands in its paragraph, and where it begins and ends on the page. */
	offset: number;
	left: number;
	right: number;
	/** In words that are read from the right. */
	goesLeft?: boolean;
}

/** What its letters stand by. */
type LineContent = Pick<Line, 'runs' | 'start' | 'metrics' | 'room'>;

/** In the order of the text, each where it is seen. */
export function lettersOf(line: Line): Iterable<Letter> {
	const letters = lettersInOrder(line);
	return line.levels ? placeAsRead([...letters], line.levels, line.isRightToLeft) : letters;
}

function* lettersInOrder({ runs, start, metrics, room }: LineContent): Generator<Letter> {
	let offset = start;
	let left = room.start;
	for (const { text, marks } of runs) {
		for (const [character, shape] of shapesOf(text)) {
			const right = advance(left, shape, marks, metrics, room);
			yield { character, marks, offset, left, right };
			left = right;
			offset += character.length;
		}
	}
}

/** Where the letter at an offset begins, or the line ends. */
export function xAt(line: Line, offset: number): number {
	return xAmong(lettersOf(line), offset, line.room.start);
}

/** The offset whose place in the line is nearest to x. */
export function offsetAt(line: Line, x: number): number {
	if (line.levels) return offsetAmong([...lettersOf(line)], line.end, x);
	for (const { offset, left, right } of lettersOf(line)) {
		if (offset >= line.end || x < (left + right) / 2) return offset;
	}
	return line.end;
}

export interface Size {
	width: number;
	height: number;
}

/** A picture has its own size or the one that it was given, or as much as a page has room for. */
export function sizeOnPage(picture: Picture, marks: number, room: Area): Size {
	const { width = picture.width, height = picture.height } = lookOf(marks);
	const most = roomForPicture(room);
	const scale = Math.min(1, most.width / width, most.height / height);
	return { width: width * scale, height: height * scale };
}

export function roomForPicture({ left, right, top, bottom }: Area): Size {
	return { width: right - left, height: bottom - top - LINE_ROOM };
}

/** By how much the tallest picture of a line is higher than its letters. */
function risePictures(runs: readonly Run[], baseline: number, room: Area): number {
	let rise = 0;
	for (const { text, marks } of runs) {
		for (const [character] of text.matchAll(pictureCharacters)) {
			rise = Math.max(rise, sizeOnPage(pictureOf(character)!, marks, room).height - baseline);
		}
	}
	return Math.ceil(rise);
}

/** How far below the top of a line without pictures its letters stand. */
export function baselineOf({ lineHeight, size }: LetterRoom): number {
	return (lineHeight - (ASCENT + DESCENT) * size) / 2 + ASCENT * size;
}
