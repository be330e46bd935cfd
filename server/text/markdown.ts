/** Text as Markdown. */

import { writePlain } from './html';
import { paragraphStyles } from './paragraphStyles';
import { pictureCharacters, pictureOf } from './pictures';
import { Mark, type Paragraph, type Run } from './TextModel';

export function writeMarkdown(paragraphs: readonly Paragraph[]): string {
	return paragraphs
		.map((paragraph, at) => {
			const isPreformatted = paragraph.style === 'preformatted';
			// Lines of the same block stand together.
			const goesOn = isPreformatted && paragraphs[at - 1]?.style === 'preformatted';
			const gap = at === 0 ? '' : goesOn ? '\n' : '\n\n';
			return gap + (isPreformatted ? `    ${writePlain([paragraph])}` : writeParagraph(paragraph));
		})
		.join('');
}

function writeParagraph({ style, runs }: Paragraph): string {
	const { level } = paragraphStyles[style];
	const sign = style === 'quotation' ? '> ' : level ? `${'#'.repeat(level)} ` : '';
	return sign + writeRuns(runs);
}

function writeRuns(runs: readonly Run[]): string {
	const line = runs.map(({ text, marks }) => mark(escapeSigns(text), marks)).join('');
	// At the start of a line these would begin a heading or a list.
	return line.replace(/^(\s*)([#+-]|\d+(?=[.)]))/, (_, blanks, sign) =>
		/\d/.test(sign) ? `${blanks}${sign}\\` : `${blanks}\\${sign}`,
	);
}

/** Signs count only where a letter follows or precedes them, so blanks stay outside. */
function mark(text: string, marks: number): string {
	const [, before, core, after] = /^(\s*)([\s\S]*?)(\s*)$/.exec(text)!;
	if (!core) return text;
	const sign = (marks & Mark.bold ? '**' : '') + (marks & Mark.italic ? '*' : '');
	const marked = sign + core + sign;
	return before + (marks & Mark.underline ? `<u>${marked}</u>` : marked) + after;
}

function escapeSigns(text: string): string {
	return text
		.replace(/[\\`*_[\]<>&]/g, '\\$&')
		.replace(pictureCharacters, (character) => `![](${pictureOf(character)?.address})`);
}
