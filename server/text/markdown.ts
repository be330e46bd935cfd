/** Text as Markdown, and Markdown as a page that is pasted. */

import { Marked } from 'marked';
import { cellsOf, writePlain } from './html';
import { writeLook } from './letterLooks';
import { countNotes, isNumber, NOTE_SIZE } from './notes';
import { paragraphStyles } from './paragraphStyles';
import { pictureCharacters, pictureOf } from './pictures';
import { Mark, type Paragraph, type Run } from './TextModel';

export function writeMarkdown(paragraphs: readonly Paragraph[]): string {
	// Notes are the last paragraphs: with 5 paragraphs and 2 notes, the first note is at 3.
	const firstNote = paragraphs.length - countNotes({ paragraphs });
	const notes = new Set(paragraphs.slice(firstNote).map(({ runs }) => runs[0].text));
	let before: string | undefined;
	return paragraphs
		.map((paragraph, at) => {
			// Each paragraph is compared with the one before, so they must be gone through in
			// order. Items, preformatted lines and rows of one table follow after a single line
			// break; everything else gets an empty line between.
			const block = blockOf(paragraph);
			const goesOn = block !== undefined && block === before;
			before = block;
			const gap = at === 0 ? '' : goesOn ? '\n' : '\n\n';
			if (at < firstNote) return gap + writeParagraph(paragraph, goesOn, notes);
			// The number is the note's first run. It is written as the label, and the blank that
			// may follow it stays with the rest.
			const [number, ...says] = paragraph.runs;
			return `${gap}[^${number.text}]:${writeRuns(says, notes)}`;
		})
		.join('');
}

/** The numbers of those that follow the text. */
type Notes = ReadonlySet<string>;

/** Lines of the same one stand together. */
function blockOf({ style, list, columns }: Paragraph): string | undefined {
	// Rows with another number of columns begin a new table, with a head of its own.
	if (columns) return `table of ${columns}`;
	return list ? 'list' : style === 'preformatted' ? style : undefined;
}

function writeParagraph(paragraph: Paragraph, goesOn: boolean, notes: Notes): string {
	const { style, runs, list, level: depth = 0, columns } = paragraph;
	if (columns) return writeRow(runs, columns, goesOn, notes);
	// Four blanks make a line preformatted in Markdown, where signs aren't read, so the text goes
	// in without escapes. In a list the same blanks mean depth, so items take the other way.
	if (style === 'preformatted' && !list) return `    ${writePlain([paragraph])}`;
	// Levels count the title as 1, so Heading 1 is written with two signs.
	const { level } = paragraphStyles[style];
	const sign = style === 'quotation' ? '> ' : level ? `${'#'.repeat(level)} ` : '';
	// Readers of the file count the items.
	const item = list ? '    '.repeat(depth) + (list === 'numbers' ? '1. ' : '- ') : '';
	return item + sign + writeRuns(runs, notes);
}

/** A table's first row is its head. */
function writeRow(runs: readonly Run[], columns: number, goesOn: boolean, notes: Notes): string {
	// Bars are escaped last, when the cell is whole, since a bare one would end the cell.
	const cells = cellsOf(runs).map((cell) => writeRuns(cell, notes).replaceAll('|', '\\|').trim());
	const line = (texts: string[]) => `| ${texts.join(' | ')} |`;
	return line(cells) + (goesOn ? '' : `\n${line(Array(columns).fill('---'))}`);
}

/**
 * A raised number becomes a reference only if a note has it; the 3 of a cubic metre stays text. At
 * the start of a line, "- a" becomes "\- a", but "1. a" becomes "1\. a", because a backslash
 * before a digit escapes nothing.
 */
function writeRuns(runs: readonly Run[], notes: Notes): string {
	const line = runs
		.map((run) =>
			isNumber(run) && notes.has(run.text) ? `[^${run.text}]` : mark(escapeSigns(run.text), run.marks),
		)
		.join('');
	// At the start of a line these would begin a heading or a list.
	return line.replace(/^(\s*)([#+>-]|\d+(?=[.)]))/, (_, blanks, sign) =>
		/\d/.test(sign) ? `${blanks}${sign}\\` : `${blanks}\\${sign}`,
	);
}

/** Signs count only where a letter follows or precedes them, so blanks stay outside. */
function mark(text: string, marks: number): string {
	const [, before, core, after] = /^(\s*)([\s\S]*?)(\s*)$/.exec(text)!;
	// Signs around nothing but blanks would be read as text.
	if (!core) return text;
	const sign = (marks & Mark.bold ? '**' : '') + (marks & Mark.italic ? '*' : '');
	const strike = marks & Mark.strikeout ? '~~' : '';
	const marked = strike + sign + core + sign + strike;
	// Markdown has no sign for underlining, so the HTML element stands in.
	return before + (marks & Mark.underline ? `<u>${marked}</u>` : marked) + after;
}

/** Addresses are read as they stand. */
function escapeSigns(text: string): string {
	// An address matches as a whole before its single signs can, and its length tells it from
	// them. Pictures come second, or the brackets written for them would be escaped too.
	return text
		.replace(/(?:https?:\/\/|www\.)[^\s<>]+|[\\`*_[\]<&~]/g, (found) =>
			found.length > 1 ? found : `\\${found}`,
		)
		.replace(pictureCharacters, (character) => `![](${pictureOf(character)?.address})`);
}

const reader = new Marked({
	async: false,
	breaks: true,
	extensions: [
		{
			name: 'noteNumber',
			level: 'inline',
			// Tells the lexer where plain text has to stop, so that a reference in the middle of a
			// line is found.
			start: (text) => text.indexOf('[^'),
			tokenizer(text) {
				const [raw, number] = /^\[\^(\d+)\]/.exec(text) ?? [];
				return raw ? { type: 'noteNumber', raw, number } : undefined;
			},
			renderer: ({ number }) => `<sup>${number}</sup>`,
		},
		{
			name: 'note',
			level: 'block',
			tokenizer(text) {
				// Takes one line and the line breaks after it. This runs before the lexer's own
				// rules, which would take such a line for the definition of a link.
				const [raw, number, says] = /^\[\^(\d+)\]:[ \t]*([^\n]*)(?:\n+|$)/.exec(text) ?? [];
				return raw ? { type: 'note', raw, number, tokens: this.lexer.inlineTokens(says) } : undefined;
			},
			renderer({ number, tokens = [] }) {
				// The tokenizer dropped the blanks after the colon, so one is put back between
				// number and text.
				const text = `<sup>${number}</sup> ${this.parser.parseInline(tokens)}`;
				return `<p><font ${writeLook({ size: NOTE_SIZE })}>${text}</font></p>\n`;
			},
		},
	],
});

/**
 * The reader isn't async, so parse gives a string and no promise.
 */
export function markdownToHtml(markdown: string): string {
	return reader.parse(markdown) as string;
}
