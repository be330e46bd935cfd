/**
 * A laid out text as drawing primitives, for whoever draws it at any zoom. A block holds
 * paragraphs, these hold lines, and a line the runs of its letters and what stands around them.
 */

import type {
	Backdrop,
	Bitmap,
	ColoredArea,
	LineValues,
	Primitive,
	RunPrimitive,
	Stroke,
	TextField,
	TextParagraph,
} from '../../src/protocol/vectors/primitives';
import { isDark } from '../../src/vector/colors/VectorColors';
import { PARAGRAPH_SIGN, signs } from '../text/controlCodes';
import { pressedIn } from '../text/fields/fields';
import { linkOf } from '../text/fields/links';
import { colourOf, hexOf, lookOf } from '../text/looks/letterLooks';
import { pictureOf } from '../text/pictures/pictures';
import { Mark } from '../text/TextModel';
import { readBorders, Side } from '../text/tables/cellBorders';
import { bandOf, bottomOf } from './changedArea';
import { type ChangesLook, changeOf, type Look } from './changesLooks';
import { widthOf } from './fonts';
import {
	type Band,
	baselineOf,
	edgesOfColumns,
	type Letter,
	type Line,
	letterSizeOf,
	lettersOf,
	sizeOnPage,
} from './lines';
import type { PageLayout } from './PageLayout';
import { Placed, type TextPlace } from './Placed';
import { piecesOf, placeOf, textRun, type Writing } from './textRuns';
import { levelsOf, placeAsRead } from './visualOrder';

/** Twips between the label of an item and its text. */
const LABEL_GAP = 140;
/** Of letters that lead somewhere, unless they have one of their own or stand on something dark. */
const LINK_COLOUR = '#0b57c4';
/** Of the signs between letters. */
const CODE_COLOUR = '#4a74b8';

/** `behind` is the fill of the shape that the text stands in, if it has one. */
export function drawnText(layout: PageLayout, place: TextPlace, behind: Backdrop = {}): Primitive {
	const paragraphs = paragraphsOf(layout.linesBetween(0, Number.POSITIVE_INFINITY));
	const children = paragraphs.map((lines) => drawnParagraph(lines, place, behind));
	return { type: 'textHierarchyBlock', children };
}

/** The lines of each. */
export function paragraphsOf(lines: readonly Line[]): Line[][] {
	const paragraphs: Line[][] = [];
	for (const line of lines) {
		const last = paragraphs.at(-1);
		if (last?.[0].paragraph === line.paragraph) last.push(line);
		else paragraphs.push([line]);
	}
	return paragraphs;
}

/** The part of it that stands in these lines. */
export function drawnParagraph(
	lines: readonly Line[],
	place: TextPlace,
	behind: Backdrop = {},
	looks?: ChangesLook,
): TextParagraph {
	const at = new Placed(place);
	let [left, right] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];
	const children = lines.map((line) => {
		const letters = [...lettersOf(line)];
		left = Math.min(left, line.room.start);
		right = Math.max(right, letters.at(-1)?.right ?? line.room.start);
		return { type: 'textHierarchyLine', children: drawnLine(line, letters, at, behind, looks) };
	});
	const { top, bottom } = lines[0].cell?.frame ?? {
		top: bandOf(lines[0]).top,
		bottom: bandOf(lines.at(-1)!).bottom,
	};
	const bounds = at.range(left, top, right, bottom);
	return { type: 'textHierarchyParagraph', bounds, children };
}

function drawnLine(
	line: Line,
	letters: readonly Letter[],
	at: Placed,
	behind: Backdrop,
	looks?: ChangesLook,
): Primitive[] {
	const { room, columns, runs, label, metrics, letters: size } = line;
	const ground = line.ground === undefined ? undefined : hexOf(line.ground);
	const backdrop = ground ? { backdrop: ground } : behind;
	const drawn: Primitive[] = [];
	// The first line of a row has what is behind and around all of its cells.
	const band = columns ? line.cell?.frame : bandOf(line);
	if (ground && band) {
		const { left, right } = columns ? room.page : room;
		const { top, bottom } = band;
		const path = at.rectangle(left, top, right, bottom);
		drawn.push({ type: 'polyPolygonColor', path, color: ground } as ColoredArea);
	}
	if (columns && band) drawn.push(...drawnBorders(line, columns, band, at));
	const baseline = bottomOf(line) - size.lineHeight + baselineOf(size);
	if (label) drawn.push(drawnLabel(line, label, baseline, at, backdrop));
	const pressed = pressedIn(line.text);
	let first = 0;
	for (const { text, marks } of runs) {
		const count = [...text].length;
		const own = letters.slice(first, first + count);
		first += count;
		const change = changeOf(marks, metrics.hidden, looks);
		if (!count || !change) continue;
		for (const { part, type, next } of atFields(own, linkOf(marks) === undefined ? pressed : wholeLink)) {
			const children = drawnRun(line, part, marks, change, baseline, at, backdrop, next ?? letters[first]);
			if (type) drawn.push({ type: 'textHierarchyField', fieldType: type, children } as TextField);
			else drawn.push(...children);
		}
	}
	if (!letters.length) {
		const marks = metrics.marks | (runs[0]?.marks ?? 0);
		const writing = { marks, size: metrics.size, baseline, spacing: 0, look: backdrop, line };
		drawn.push(textRun([], writing, at, [line.start, room.start]));
	}
	return drawn;
}

const wholeLink: ReturnType<typeof pressedIn> = [{ from: 0, to: Number.POSITIVE_INFINITY, type: 'url' }];

/** Cut where links and fields begin and end. */
function* atFields(letters: readonly Letter[], fields: ReturnType<typeof pressedIn>) {
	let start = 0;
	while (start < letters.length) {
		const { offset } = letters[start];
		const field = fields.find(({ to }) => to > offset);
		const isInside = field !== undefined && field.from <= offset;
		const until = isInside ? field.to : (field?.from ?? Number.POSITIVE_INFINITY);
		const count = letters.slice(start).findIndex((letter) => letter.offset >= until);
		const end = count < 0 ? letters.length : start + count;
		yield { part: letters.slice(start, end), type: isInside ? field.type : undefined, next: letters[end] };
		start = end;
	}
}

/** Letters that look the same. */
function drawnRun(
	line: Line,
	letters: readonly Letter[],
	ownMarks: number,
	change: Look,
	ground: number,
	at: Placed,
	backdrop: Backdrop,
	/** Behind them in the line. */
	next?: Letter,
): Primitive[] {
	const { metrics, room } = line;
	const { highlight, spacing = 0 } = lookOf(ownMarks);
	const behind = change.ground ?? (highlight === undefined ? undefined : hexOf(highlight));
	const size = letterSizeOf(ownMarks, metrics);
	const baseline = ground + size * liftOf(ownMarks);
	const look: Partial<RunPrimitive> = { ...backdrop };
	if (colourOf(ownMarks)) look.fontcolor = hexOf(colourOf(ownMarks));
	else if (change.ink) look.fontcolor = change.ink;
	else if (linkOf(ownMarks) !== undefined && !isDark(backdrop.backdrop)) look.fontcolor = LINK_COLOUR;
	if (behind) look.fillcolor = behind;
	const writing = { marks: ownMarks | metrics.marks, size, baseline, spacing, look, line };

	const drawn: Primitive[] = [];
	let end = 0;
	for (const piece of piecesOf(withoutHanging(letters, line), writing)) {
		end += piece.length;
		const [{ character, offset, left, right }] = piece;
		const picture = pictureOf(character);
		if (picture) {
			const { width, height } = sizeOnPage(picture, ownMarks, room);
			const matrix = [at.length(width), 0, 0, at.length(height), at.x(left), at.y(ground - height)];
			drawn.push({ type: 'bitmap', matrix, checksum: picture.checksum } as Bitmap);
		} else if (character !== '\t') drawn.push(textRun(piece, writing, at));
		else {
			// Places for letters where there are none, as in the empty cells of a table.
			if (offset === 0) drawn.push(textRun([], writing, at, [0, left]));
			const isLast = !line.endsParagraph && offset >= line.end;
			if (!isLast && !isLetter(letters[end] ?? next)) {
				drawn.push(textRun([], writing, at, [offset + 1, right]));
			}
		}
	}
	const around = drawnAround(line, letters, ownMarks, change, writing, at);
	if (!around) return drawn;
	// Its first piece has it for all of them. A tab and a picture have no letters, but may be marked too.
	const [first, ...others] = isText(drawn[0])
		? drawn
		: [textRun([], writing, at, placeOf(letters[0])), ...drawn];
	return [{ ...first, ...around }, ...others];
}

/** Where the text goes on, the blanks at the end of a line are seen nowhere. */
function withoutHanging(letters: readonly Letter[], { end, endsParagraph }: Line): readonly Letter[] {
	if (endsParagraph || letters.at(-1)!.offset < end) return letters;
	return letters.slice(0, letters.findLastIndex(({ character }) => character !== ' ') + 1);
}

const isLetter = (letter?: Letter) =>
	letter !== undefined && letter.character !== '\t' && !pictureOf(letter.character);

/** What is behind letters, and the lines that run along them. */
function drawnAround(
	line: Line,
	letters: readonly Letter[],
	ownMarks: number,
	{ rule }: Look,
	{ size, baseline, look }: Writing,
	at: Placed,
): Partial<RunPrimitive> | undefined {
	const [left, right] = [letters[0].left, letters.at(-1)!.right];
	const bottom = bottomOf(line);
	const highlight = look.fillcolor !== undefined && {
		highlight: { path: at.rectangle(left, bottom - line.letters.lineHeight, right, bottom) },
	};
	const isLink = linkOf(ownMarks) !== undefined;
	const underline = Boolean(ownMarks & Mark.underline) || isLink || rule === 'below';
	const strikeout = Boolean(ownMarks & Mark.strikeout) || rule === 'through';
	if (!underline && !strikeout) return highlight || undefined;
	const tops = [...(underline ? [baseline + size / 10] : []), ...(strikeout ? [baseline - size / 4] : [])];
	const rules = tops.map(
		(top): ColoredArea => ({
			type: 'polyPolygonColor',
			path: at.rectangle(left, top, right, top + size / 16),
		}),
	);
	return {
		type: 'textDecoratedPortion',
		...highlight,
		decorationsInTextColor: rules,
		underline,
		strikeout,
	};
}

const isText = (primitive: Primitive | undefined) => primitive?.type === 'textSimplePortion';

/** It looks like the first letter. */
function drawnLabel(
	{ runs, metrics, room, isRightToLeft }: Line,
	label: string,
	baseline: number,
	at: Placed,
	backdrop: Backdrop,
): Primitive {
	const marks = (runs[0]?.marks ?? 0) | metrics.marks;
	const size = letterSizeOf(marks, metrics);
	const widths = Array.from(label, (character) => widthOf(character, marks, size));
	const width = widths.reduce((sum, width) => sum + width, 0);
	let left = isRightToLeft ? room.right + LABEL_GAP : room.start - LABEL_GAP - width;
	const letters = Array.from(label, (character, i): Letter => {
		const letter = { character, marks, offset: i, left, right: left + widths[i] };
		left = letter.right;
		return letter;
	});
	const look = { ...backdrop, ...(colourOf(marks) && { fontcolor: hexOf(colourOf(marks)) }) };
	const writing = { marks, size, baseline, spacing: 0, look };
	const levels = isRightToLeft && levelsOf(label, true);
	const pieces = levels ? piecesOf(placeAsRead(letters, levels, true), writing) : [letters];
	const children = Array.from(pieces, (piece) => textRun(piece, writing, at));
	return { type: 'textHierarchyBullet', children };
}

/** Signs for what can't be seen between the letters. */
export function drawnCodes(lines: readonly Line[], place: TextPlace): Primitive[] {
	const at = new Placed(place);
	return lines.flatMap((line) => {
		const { metrics, letters, room, endsParagraph } = line;
		const baseline = bottomOf(line) - letters.lineHeight + baselineOf(letters);
		const writing = { marks: 0, size: metrics.size, baseline, spacing: 0, look: { fontcolor: CODE_COLOUR } };
		const draw = (sign: string, left: number) => {
			const right = left + widthOf(sign, 0, metrics.size);
			return textRun([{ character: sign, marks: 0, offset: 0, left, right }], writing, at);
		};
		let end = room.start;
		const drawn: Primitive[] = [];
		for (const { character, left, right } of lettersOf(line)) {
			end = right;
			const sign = signs.get(character);
			if (sign && right > left) drawn.push(draw(sign, (left + right - widthOf(sign, 0, metrics.size)) / 2));
		}
		return endsParagraph ? [...drawn, draw(PARAGRAPH_SIGN, end)] : drawn;
	});
}

/** At a zoom of one. A line in the middle of a pixel is sharp. */
const HALF_A_PIXEL = 7.5;

/** Around the cells of a row. The lines lie on the edges; those without a width are a pixel wide. */
function drawnBorders(
	{ room, borders, isRightToLeft }: Line,
	columns: number,
	{ top: above, bottom: below }: Band,
	at: Placed,
): Stroke[] {
	const { cells, line: look } = readBorders(borders, columns);
	const { outer, distance, inner, colour } = look;
	const width = outer + distance + inner;
	const edges = edgesOfColumns(columns, room.page, isRightToLeft);
	const [before, behind] = isRightToLeft ? [Side.right, Side.left] : [Side.left, Side.right];
	const parts = inner ? [0, outer + distance] : [0];
	return parts.flatMap((part) => {
		const thickness = part ? inner : outer;
		const shift = width ? part + (thickness - width) / 2 : HALF_A_PIXEL / at.scale;
		const path = cells
			.map((sides, column) => {
				const [left, right] = edges[column];
				const across = (y: number) =>
					`M${at.x(left - width / 2)} ${at.y(y + shift)}H${at.x(right + width / 2)}`;
				const down = (x: number) =>
					`M${at.x(x + shift)} ${at.y(above - width / 2)}V${at.y(below + width / 2)}`;
				return [
					sides & before ? down(left) : '',
					sides & behind ? down(right) : '',
					sides & Side.top ? across(above) : '',
					sides & Side.bottom ? across(below) : '',
				].join('');
			})
			.join('');
		const values: LineValues = { color: hexOf(colour), width: at.length(thickness) };
		return path ? [{ type: 'polygonStroke', path, line: values }] : [];
	});
}

/** How far below the others letters stand, in parts of their size. */
function liftOf(marks: number): number {
	if (marks & Mark.superscript) return -0.55;
	return marks & Mark.subscript ? 0.25 : 0;
}
