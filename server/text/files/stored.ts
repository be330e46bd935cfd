/**
 * The form in which texts are stored: one line a paragraph, which begins with the sign of its style, as "# " before a
 * title, "## " before a heading and "#quotation " before a quotation. Before that stands what differs from the style.
 * The marks of a text stand around it as elements of HTML do, <b> or <u>, its colours and font in <font>, recorded
 * changes in <ins> and <del>, a link is an <a>, and a picture an <img> with its data. The characters < and & are written
 * &lt; and &amp;. Notes are the last lines, in paragraphs that say so, and begin with the number that is in the text, too.
 */

import { linkOf, safeAddress } from '../fields/links';
import { noIndents, readIndents, writeIndents } from '../looks/indents';
import { lookMask, lookOf, readLook, UNPAIRED, withLook, writeLook } from '../looks/letterLooks';
import { lookNames, readParagraphLook } from '../looks/paragraphLooks';
import { findStyle, paragraphStyles } from '../looks/paragraphStyles';
import { characterAt, readPictureSize, writePictures } from '../pictures/pictures';
import { markTags, type Paragraph, type ParagraphFormat, type Run } from '../TextModel';

export function readStored(file: string): Paragraph[] {
	const lines = file.replace(/\r?\n$/, '').split(/\r?\n/);
	return lines.map((line) => {
		const { format, rest } = readFormat(line);
		const style = findStyle(({ sign }) => sign !== '' && rest.startsWith(sign)) ?? 'text';
		return { style, ...format, runs: readRuns(rest.slice(paragraphStyles[style].sign.length)) };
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

function writeLine({ runs, ...format }: Paragraph): string {
	const { sign } = paragraphStyles[format.style];
	const line = writeRuns(runs);
	return writeFormat(format) + (sign ? sign + line : line.replace(/^#/, '&#35;'));
}

/** What differs from the style stands before the line: "<p left=1000 tabs=500,2500 alignment=center>". */
export function writeFormat(format: ParagraphFormat): string {
	const look = lookNames
		.map((name) => [name, format[name]] as const)
		.filter(([, value]) => value !== undefined);
	const indents = Object.entries(writeIndents(format.indents ?? noIndents)).filter(([, value]) => value);
	const note = format.note === undefined ? [] : [['isNote', true]];
	const members = [...indents, ...look, ...note].map(([name, value]) => ` ${name}=${value}`);
	return members.length ? `<p${members.join('')}>` : '';
}

export function readFormat(line: string): { format?: Omit<ParagraphFormat, 'style'>; rest: string } {
	const [sign, members] = /^<p((?: \w+=[-\w,]+)+)>/.exec(line) ?? [];
	if (!sign) return { rest: line };
	const values = Object.fromEntries(
		Array.from(members.matchAll(/(\w+)=(\S+)/g), ([, name, value]) => [name, value]),
	);
	return {
		format: {
			indents: readIndents(values),
			...readParagraphLook(values),
			...(values.isNote && { note: UNPAIRED }),
		},
		rest: line.slice(sign.length),
	};
}

/** Runs with their tags, which is also how HTML writes them. */
export function writeRuns(runs: readonly Run[]): string {
	return runs
		.map(({ text, marks }) => {
			const tags = markTags.filter(([, mark]) => marks & mark).map(([tag]) => tag);
			const look = writeLook(lookOf(marks));
			const link = linkOf(marks);
			const opening =
				(look && `<font ${look}>`) +
				(link === undefined ? '' : `<a href="${escapeLink(link)}">`) +
				tags.map((tag) => `<${tag}>`).join('');
			const closing = tags
				.map((tag) => `</${tag}>`)
				.reverse()
				.concat(link === undefined ? '' : '</a>', look && '</font>')
				.join('');
			const written = writePictures(text.replaceAll('&', '&amp;').replaceAll('<', '&lt;'), lookOf(marks));
			return opening + written + closing;
		})
		.join('');
}

const escapeLink = (link: string) =>
	link.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');

function readLink(tag: string): string | undefined {
	const link = tag.slice('<a href="'.length, -'">'.length);
	return safeAddress(readSigns(link.replaceAll('&quot;', '"')));
}

const tags = new RegExp(
	`(</?(?:${markTags.map(([tag]) => tag).join('|')}|font|a)>|<font [^<>]*>|<a href="[^"]*">|<img [^<>]*>)`,
);

function readRuns(line: string): Run[] {
	const runs: Run[] = [];
	let marks = 0;
	for (const part of line.split(tags)) {
		const attributes = part.startsWith('<img') ? attributesIn(part) : {};
		const picture = attributes.src && characterAt(attributes.src);
		const mark = markTags.find(([tag]) => part === `<${tag}>` || part === `</${tag}>`)?.[1];
		if (part.startsWith('<font')) marks = withLook(marks, readLook(attributesIn(part)));
		else if (part === '</font>') marks &= ~lookMask;
		else if (part.startsWith('<a href=')) marks = withLook(marks, { link: readLink(part) });
		else if (part === '</a>') marks = withLook(marks, { link: undefined });
		else if (mark) marks = part.startsWith('</') ? marks & ~mark : marks | mark;
		else if (picture) {
			runs.push({ text: picture, marks: withLook(marks, readPictureSize(picture, attributes)) });
		} else if (part) runs.push({ text: readSigns(part), marks });
	}
	return runs;
}

function attributesIn(tag: string): Record<string, string> {
	return Object.fromEntries(Array.from(tag.matchAll(/(\w+)="([^"]*)"/g), ([, name, value]) => [name, value]));
}

const signsByName: Record<string, string> = { lt: '<', '#35': '#', '#45': '-', amp: '&' };
const readSigns = (text: string) => text.replace(/&(lt|#35|#45|amp);/g, (_, name) => signsByName[name]);
