/** Text as Markdown, and Markdown as a page that is pasted. */

import { marked } from 'marked';
import { cellsOf, writePlain } from './html';
import { paragraphStyles } from './paragraphStyles';
import { pictureCharacters, pictureOf } from './pictures';
import { Mark, type Paragraph, type Run } from './TextModel';

export function writeMarkdown(paragraphs: readonly Paragraph[]): string {
	let before: string | undefined;
	return paragraphs
		.map((paragraph, at) => {
			const block = blockOf(paragraph);
			const goesOn = block !== undefined && block === before;
			before = block;
			const gap = at === 0 ? '' : goesOn ? '\n' : '\n\n';
			return gap + writeParagraph(paragraph, goesOn);
		})
		.join('');
}

/** Lines of the same one stand together. */
function blockOf({ style, list, columns }: Paragraph): string | undefined {
	if (columns) return `table of ${columns}`;
	return list ? 'list' : style === 'preformatted' ? style : undefined;
}

function writeParagraph(paragraph: Paragraph, goesOn: boolean): string {
	const { style, runs, list, level: depth = 0, columns } = paragraph;
	if (columns) return writeRow(runs, columns, goesOn);
	if (style === 'preformatted' && !list) return `    ${writePlain([paragraph])}`;
	const { level } = paragraphStyles[style];
	const sign = style === 'quotation' ? '> ' : level ? `${'#'.repeat(level)} ` : '';
	// Readers of the file count the items.
	const item = list ? '    '.repeat(depth) + (list === 'numbers' ? '1. ' : '- ') : '';
	return item + sign + writeRuns(runs);
}

/** A table's first row is its head. */
function writeRow(runs: readonly Run[], columns: number, goesOn: boolean): string {
	const cells = cellsOf(runs).map((cell) => writeRuns(cell).replaceAll('|', '\\|').trim());
	const line = (texts: string[]) => `| ${texts.join(' | ')} |`;
	return line(cells) + (goesOn ? '' : `\n${line(Array(columns).fill('---'))}`);
}

function writeRuns(runs: readonly Run[]): string {
	const line = runs.map(({ text, marks }) => mark(escapeSigns(text), marks)).join('');
	// At the start of a line these would begin a heading or a list.
	return line.replace(/^(\s*)([#+>-]|\d+(?=[.)]))/, (_, blanks, sign) =>
		/\d/.test(sign) ? `${blanks}${sign}\\` : `${blanks}\\${sign}`,
	);
}

/** Signs count only where a letter follows or precedes them, so blanks stay outside. */
function mark(text: string, marks: number): string {
	const [, before, core, after] = /^(\s*)([\s\S]*?)(\s*)$/.exec(text)!;
	if (!core) return text;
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

export function markdownToHtml(markdown: string): string {
	return marked.parse(markdown, { async: false, breaks: true });
}
