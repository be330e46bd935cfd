/**
 * The form in which texts are stored: one line a paragraph, which begins with the sign of its style, as "# " before a
 * title, "## " before a heading and "#quotation " before a quotation. Before that stands how far in the paragraph is.
 * Bold, italic and underlined text stands in <b>, <i> and <u>, text with a colour in <font>, recorded changes in <ins>
 * and <del>, and a picture is an <img> with its data. The characters < and & are written &lt; and &amp;.
 */

import { readIndents, writeIndents } from './indents';
import { findStyle, paragraphStyles } from './paragraphStyles';
import { characterAt, writePictures } from './pictures';
import { colourMask, colourOf, markTags, type Paragraph, type Run } from './TextModel';

export function readStored(file: string): Paragraph[] {
	const lines = file.replace(/\r?\n$/, '').split(/\r?\n/);
	return lines.map((line) => {
		const { indents, rest } = readIndents(line);
		const style = findStyle(({ sign }) => sign !== '' && rest.startsWith(sign)) ?? 'text';
		return { style, indents, runs: readRuns(rest.slice(paragraphStyles[style].sign.length)) };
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

function writeLine({ style, indents, runs }: Paragraph): string {
	const { sign } = paragraphStyles[style];
	const line = writeRuns(runs);
	return (indents ? writeIndents(indents) : '') + (sign ? sign + line : line.replace(/^#/, '&#35;'));
}

/** Runs with their tags, which is also how HTML writes them. */
export function writeRuns(runs: readonly Run[]): string {
	return runs
		.map(({ text, marks }) => {
			const tags = markTags.filter(([, mark]) => marks & mark).map(([tag]) => tag);
			const colour = colourOf(marks) ? `<font color="#${hexOf(colourOf(marks))}">` : '';
			const opening = colour + tags.map((tag) => `<${tag}>`).join('');
			const closing = tags
				.map((tag) => `</${tag}>`)
				.reverse()
				.concat(colour && '</font>')
				.join('');
			return opening + writePictures(text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')) + closing;
		})
		.join('');
}

function hexOf(colour: number): string {
	return colour.toString(16).padStart(6, '0');
}

function readRuns(line: string): Run[] {
	const runs: Run[] = [];
	let marks = 0;
	for (const part of line.split(
		/(<\/?(?:b|i|u|ins|del)>|<font color="#[0-9a-f]{6}">|<\/font>|<img src="[^"]*">)/,
	)) {
		const picture = part.startsWith('<img') && characterAt(part.slice('<img src="'.length, -'">'.length));
		const mark = markTags.find(([tag]) => part === `<${tag}>` || part === `</${tag}>`)?.[1];
		if (part.startsWith('<font')) marks |= Number.parseInt(part.slice('<font color="#'.length), 16) << 8;
		else if (part === '</font>') marks &= ~colourMask;
		else if (mark) marks = part.startsWith('</') ? marks & ~mark : marks | mark;
		else if (picture) runs.push({ text: picture, marks });
		else if (part)
			runs.push({ text: part.replace(/&(lt|#35|#45|amp);/g, (_, name) => signsByName[name]), marks });
	}
	return runs;
}

const signsByName: Record<string, string> = { lt: '<', '#35': '#', '#45': '-', amp: '&' };
