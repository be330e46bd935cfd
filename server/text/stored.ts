/**
 * The form in which texts are stored: one line a paragraph, with "# " before a title and "## " before a heading.
 * Bold, italic and underlined text stands in <b>, <i> and <u>, recorded changes in <ins> and <del>, and a picture
 * is an <img> with its data. The characters < and & are written &lt; and &amp;.
 */

import { characterAt, writePictures } from './pictures';
import { markTags, type Paragraph, type ParagraphStyle, type Run } from './TextModel';

const signs: [string, ParagraphStyle][] = [
	['# ', 'title'],
	['## ', 'heading'],
];

export function readStored(file: string): Paragraph[] {
	const lines = file.replace(/\r?\n$/, '').split(/\r?\n/);
	return lines.map((line) => {
		const [sign, style] = signs.find(([sign]) => line.startsWith(sign)) ?? ['', 'text'];
		return { style, runs: readRuns(line.slice(sign.length)) };
	});
}

/** The lines of paragraphs that haven't changed since they were last stored. */
const written = new WeakMap<Paragraph, string>();

export function writeStored(paragraphs: readonly Paragraph[]): string {
	let file = '';
	for (const paragraph of paragraphs) {
		const line = written.get(paragraph) ?? writeLine(paragraph);
		written.set(paragraph, line);
		file += `${line}\n`;
	}
	return file;
}

function writeLine({ style, runs }: Paragraph): string {
	const sign = signs.find(([, signed]) => signed === style)?.[0];
	const line = writeRuns(runs);
	return sign ? sign + line : line.replace(/^#/, '&#35;');
}

/** Runs with their tags, which is also how HTML writes them. */
export function writeRuns(runs: readonly Run[]): string {
	return runs
		.map(({ text, marks }) => {
			const tags = markTags.filter(([, mark]) => marks & mark).map(([tag]) => tag);
			const opening = tags.map((tag) => `<${tag}>`).join('');
			const closing = tags
				.map((tag) => `</${tag}>`)
				.reverse()
				.join('');
			return opening + writePictures(text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')) + closing;
		})
		.join('');
}

function readRuns(line: string): Run[] {
	const runs: Run[] = [];
	let marks = 0;
	for (const part of line.split(/(<\/?(?:b|i|u|ins|del)>|<img src="[^"]*">)/)) {
		const picture = part.startsWith('<img') && characterAt(part.slice('<img src="'.length, -'">'.length));
		const mark = markTags.find(([tag]) => part === `<${tag}>` || part === `</${tag}>`)?.[1];
		if (mark) marks = part.startsWith('</') ? marks & ~mark : marks | mark;
		else if (picture) runs.push({ text: picture, marks });
		else if (part)
			runs.push({ text: part.replace(/&(lt|#35|#45|amp);/g, (_, name) => signsByName[name]), marks });
	}
	return runs;
}

const signsByName: Record<string, string> = { lt: '<', '#35': '#', '#45': '-', amp: '&' };
