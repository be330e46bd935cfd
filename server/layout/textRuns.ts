/** Runs of text among drawing primitives. Each is of one font file and stands in one piece. */

import type { RunPrimitive } from '../../src/protocol/vectors/primitives';
import { pictureOf } from '../text/pictures/pictures';
import { Mark } from '../text/TextModel';
import { bottomOf } from './changedArea';
import { fontIdOf, fontNameOf } from './fonts';
import type { Letter, Line } from './lines';
import { type Placed, tenths } from './Placed';

/** What letters have in common. Lengths are twips of the text's page. */
export interface Writing {
	marks: number;
	size: number;
	baseline: number;
	/** By how much they stand further apart. */
	spacing: number;
	/** Their colours, and those behind them. */
	look: Partial<RunPrimitive>;
	/** In which they stand, unless they are no part of the text, as the labels of lists. */
	line?: Line;
}

/** On the scale of the primitives. */
const BOLD = 8;

/**
 * Each line of a paragraph comes with all of its letters, so that clients can show what is typed there ahead of the answer.
 * Where this many would come for each letter that is typed, people see it with the answer.
 */
const MOST_REPEATED = 100_000;
/** Of a letter, in parts of its size. */
const USUAL_WIDTH = 0.45;

function isRepeated({ text, metrics, room: { page }, columns = 1 }: Line): boolean {
	const lines = (text.length * metrics.size * USUAL_WIDTH * columns) / (page.right - page.left);
	return text.length * lines < MOST_REPEATED;
}

type LetterPlace = readonly [offset: number, left: number];

export const placeOf = ({ offset, left }: Letter): LetterPlace => [offset, left];

/** Without letters it is the place for some. */
export function textRun(
	letters: readonly Letter[],
	writing: Writing,
	at: Placed,
	[offset, left] = placeOf(letters[0]?.goesLeft ? { ...letters[0], left: letters.at(-1)!.left } : letters[0]),
): RunPrimitive {
	const { marks, size, baseline, look, line } = writing;
	const fontSize = at.length(size);
	const [first] = letters;
	const text = letters.map(({ character }) => character).join('');
	// A blank or a sign has the font of the word that it stands with.
	const telling = letters.find(({ character }) => /\p{L}/u.test(character)) ?? first;
	const fontId = fontIdOf(telling?.character ?? ' ', marks);
	// A letter that stands alone is as wide as ever, whatever room it has.
	const spacing = letters.length === 1 ? writing.spacing : 0;
	return {
		type: 'textSimplePortion',
		...(line && isRepeated(line)
			? { ...placeInLine(line, baseline, at), textPosition: offset, textLength: text.length }
			: { text }),
		fontSize,
		familyname: fontNameOf(marks),
		...(fontId && { fontId }),
		...(marks & Mark.bold && { weight: BOLD }),
		...(marks & Mark.italic && { italic: true }),
		...(first?.goesLeft && { rtl: true }),
		matrix: [fontSize, 0, 0, fontSize, at.x(left), at.y(baseline)],
		advances: letters.flatMap(({ character, left, right }) => {
			// Rounded where they stand, so that what is lost doesn't add up.
			const advance = tenths(at.x(right - spacing) - at.x(left));
			return character.length === 1 ? [advance] : [advance, 0];
		}),
		...look,
	};
}

/** By this clients lay letters on the text before they are answered. */
function placeInLine(line: Line, baseline: number, at: Placed): Partial<RunPrimitive> {
	const { text, paragraph, room, space, height, letters, alignment } = line;
	const { left, right } = room.page;
	return {
		text,
		paragraph,
		lineAscent: at.length(baseline - (bottomOf(line) - letters.lineHeight)),
		lineHeight: at.length(height),
		textAreaWidth: at.length(right - left),
		lineIndent: at.length(space.start - left),
		lineWidth: at.length(space.right - space.start),
		align: alignment,
	};
}

/**
 * Letters of one font file, or words that are read from right to left. Tabs and pictures stand alone, and so does each
 * letter of those that are set apart: within a run they would be drawn wider instead.
 */
export function* piecesOf(letters: readonly Letter[], { marks, spacing }: Writing): Generator<Letter[]> {
	let piece: Letter[] = [];
	let before: string | undefined;
	for (const letter of letters) {
		const { character } = letter;
		const isLeftward = letter.goesLeft === true;
		const standsAlone =
			character === '\t' || pictureOf(character) !== undefined || (spacing !== 0 && !isLeftward);
		// Blanks and accents stay with what they follow.
		const follows = before !== LEFT && /^[\s\p{M}]$/u.test(character);
		const kind = isLeftward ? LEFT : follows && piece.length ? before : fontIdOf(character, marks);
		if (piece.length && (standsAlone || kind !== before)) {
			yield piece;
			piece = [];
		}
		piece.push(letter);
		before = kind;
		if (standsAlone) {
			yield piece;
			piece = [];
		}
	}
	if (piece.length) yield piece;
}

const LEFT = 'from right to left';
