/** Text as Markdown, and Markdown as a page that is pasted. */

import { Marked, Renderer, type Token, type Tokens } from 'marked';
import { linkOf } from '../fields/links';
import { noteOf, UNPAIRED, writeLook } from '../looks/letterLooks';
import { paragraphStyles } from '../looks/paragraphStyles';
import { NOTE_SIZE } from '../notes/notePairs';
import { pictureCharacters, pictureOf } from '../pictures/pictures';
import { Mark, markTags, type Paragraph, type Run } from '../TextModel';
import { cellsOf, formatAttribute, writePlain } from './html';

/** An empty paragraph, which Markdown has no sign for. */
const EMPTY = '<br>';

/** Empty paragraphs count only between others. */
export function writeMarkdown(written: readonly Paragraph[]): string {
	const notes = new Set(written.map(({ note }) => note));
	let isInNotes = false;
	let depth = -1;
	let before: string | undefined;
	const isFilled = ({ runs, columns }: Paragraph) => columns !== undefined || runs.some(({ text }) => text);
	const paragraphs = written.slice(written.findIndex(isFilled), written.findLastIndex(isFilled) + 1);
	return paragraphs
		.map((paragraph, at) => {
			const block = blockOf(paragraph);
			const goesOn = block !== undefined && block === before;
			before = block;
			const depthBefore = depth;
			// An item that stands more than one level deeper than the one before would be code.
			depth = paragraph.list ? Math.min(paragraph.level ?? 0, depth + 1) : -1;
			// What follows the sign of an empty paragraph would be HTML, too.
			const isBelowEmpty = depth > depthBefore && at > 0 && !isFilled(paragraphs[at - 1]);
			const gap = at === 0 ? '' : goesOn && !isBelowEmpty ? '\n' : '\n\n';
			const [number, ...says] = paragraph.runs;
			if (paragraph.note === undefined || !number || noteOf(number) === undefined) {
				const text = writeParagraph({ ...paragraph, level: depth }, goesOn, notes);
				return gap + (isInNotes ? `    ${text}` : text);
			}
			isInNotes = true;
			return `${gap}[^${number.text.trim()}]: ${writeRuns(says, notes)}`;
		})
		.join('');
}

/** What Markdown can say. */
const taggedMarks = Mark.bold | Mark.italic | Mark.underline | Mark.strikeout;

/** Those that follow the text. */
type Notes = ReadonlySet<number | undefined>;

/** Lines of the same one stand together. */
function blockOf({ style, list, columns }: Paragraph): string | undefined {
	if (columns) return `table of ${columns}`;
	return list ? 'list' : style === 'preformatted' ? style : undefined;
}

function writeParagraph(paragraph: Paragraph, goesOn: boolean, notes: Notes): string {
	const { style, runs, list, level: depth = 0, columns } = paragraph;
	if (columns) return writeRow(runs, columns, goesOn, notes);
	if (style === 'preformatted' && !list) return `    ${writePlain([paragraph])}`;
	const { level } = paragraphStyles[style];
	const sign = style === 'quotation' ? '> ' : level ? `${'#'.repeat(level)} ` : '';
	// Readers of the file count the items.
	const item = list ? '    '.repeat(depth) + (list === 'numbers' ? '1. ' : '- ') : '';
	return item + sign + (writeRuns(runs, notes) || EMPTY);
}

/** A table's first row is its head. */
function writeRow(runs: readonly Run[], columns: number, goesOn: boolean, notes: Notes): string {
	const cells = cellsOf(runs).map((cell) => writeRuns(cell, notes).replaceAll('|', '\\|').trim());
	const line = (texts: string[]) => `| ${texts.join(' | ')} |`;
	return line(cells) + (goesOn ? '' : `\n${line(Array(columns).fill('---'))}`);
}

function writeRuns(runs: readonly Run[], notes: Notes): string {
	const line = runs
		.map((run, at) => {
			const note = noteOf(run);
			if (note !== undefined && notes.has(note)) return `[^${run.text}]`;
			const isBetweenLetters = [runs[at - 1]?.text.at(-1), runs[at + 1]?.text[0]].map(isLetter);
			return link(mark(escapeSigns(run.text), run.marks, isBetweenLetters), linkOf(run.marks));
		})
		.join('');
	// At the start of a line these would begin a heading or a list.
	const begun = line.replace(/^(\s*)([#+>-]|\d+(?=[.)]))/, (_, blanks, sign) =>
		/\d/.test(sign) ? `${blanks}${sign}\\` : `${blanks}\\${sign}`,
	);
	// And blanks would end the paragraph, or make code of it.
	return begun.replace(/^[ \t]+/, (blanks) => blanks.replace(/./g, (blank) => `&#${blank.charCodeAt(0)};`));
}

function link(text: string, address?: string): string {
	if (address === undefined) return text;
	return `[${text}](${/[\s()<>\\]/.test(address) ? `<${address.replace(/[<>\\]/g, '\\$&')}>` : address})`;
}

const isLetter = (character = ' ') => /[^\s\p{P}\p{S}]/u.test(character);

/**
 * Signs count only where a letter follows or precedes them, so blanks stay outside. Between a letter and a sign of
 * another kind, as in Chinese behind a colon, it takes tags.
 */
function mark(text: string, marks: number, [followsLetter, precedesLetter]: boolean[]): string {
	const [, before, core, after] = /^(\s*)([\s\S]*?)(\s*)$/.exec(text)!;
	if (!core) return text;
	const isTight =
		(followsLetter && !before && !isLetter(core[0])) || (precedesLetter && !after && !isLetter(core.at(-1)));
	if (isTight) {
		const tags = markTags.filter(([, mark]) => marks & mark & taggedMarks).map(([tag]) => tag);
		const [opening, closing] = [tags.map((tag) => `<${tag}>`), tags.toReversed().map((tag) => `</${tag}>`)];
		return [before, ...opening, core, ...closing, after].join('');
	}
	const sign = (marks & Mark.bold ? '**' : '') + (marks & Mark.italic ? '*' : '');
	const strike = marks & Mark.strikeout ? '~~' : '';
	const marked = strike + sign + core + sign + strike;
	return before + (marks & Mark.underline ? `<u>${marked}</u>` : marked) + after;
}

/** Addresses are read as they stand. */
function escapeSigns(text: string): string {
	return text
		.replace(/(?:https?:\/\/|www\.)[^\s<>]+|[\\`*_[\]<&~]/g, (found) =>
			found.length > 1 ? found : `\\${found}`,
		)
		.replace(pictureCharacters, (character) => `![](${pictureOf(character)?.address})`);
}

/** Blanks stay as they are: pages show several as one. */
class Writer extends Renderer {
	override text(token: Tokens.Text | Tokens.Escape): string {
		const html = super.text(token);
		if ('tokens' in token && token.tokens) return html;
		return html.replace(/(?: |\t|&#32;|&#9;){2,}|\t|&#32;|&#9;/g, '<span style="white-space: pre">$&</span>');
	}

	override html(token: Tokens.HTML | Tokens.Tag): string {
		const html = super.html(token);
		return token.block && html.trim() === EMPTY ? `<p>${EMPTY}</p>` : html;
	}
}

const reader = new Marked().setOptions({ breaks: true, renderer: new Writer() }).use({
	extensions: [
		{
			name: 'noteNumber',
			level: 'inline',
			start: (text) => text.indexOf('[^'),
			tokenizer(text) {
				const [raw, number] = /^\[\^(\d+)\]/.exec(text) ?? [];
				return raw ? { type: 'noteNumber', raw, number } : undefined;
			},
			renderer: ({ number }) => `<font ${writeLook({ note: UNPAIRED })}><sup>${number}</sup></font>`,
		},
		{
			name: 'note',
			level: 'block',
			tokenizer(text) {
				const [raw, number, says] = /^\[\^(\d+)\]:[ \t]*([^\n]*(?:\n+ {4}[^\n]+)*)(?:\n+|$)/.exec(text) ?? [];
				const paragraphs = says?.split(/\n+ {4}/).map((line) => this.lexer.inlineTokens(line));
				return raw ? { type: 'note', raw, number, paragraphs } : undefined;
			},
			renderer({ number, paragraphs }) {
				const look = { size: NOTE_SIZE };
				const begin = `<font ${writeLook({ ...look, note: UNPAIRED })}><sup>${number}</sup></font>`;
				return paragraphs
					.map((tokens: Token[], at: number) => {
						const text = `<font ${writeLook(look)}>${this.parser.parseInline(tokens)}</font>`;
						return `<p${formatAttribute({ style: 'text', note: UNPAIRED })}>${at ? '' : begin}${text}</p>\n`;
					})
					.join('');
			},
		},
	],
});

export function markdownToHtml(markdown: string): string {
	return reader.parse(markdown, { async: false });
}
