/** Text as it travels over the clipboard: HTML with pictures, lists and tables, or plain lines. */

import { readMarkup } from '../../markup';
import { safeAddress, withoutNeedlessLink } from '../fields/links';
import { readFormat, writeFormat, writeRuns } from '../files/stored';
import { lookOf, noteOf, readLook, withLook } from '../looks/letterLooks';
import { limitLevel, type ParagraphLook } from '../looks/paragraphLooks';
import { allStyles, findStyle, type ParagraphStyle, paragraphStyles } from '../looks/paragraphStyles';
import { characterAt, pictureCharacters, readPictureSize } from '../pictures/pictures';
import { Mark, markTags, type Paragraph, type ParagraphFormat, type Run } from '../TextModel';

/** Names what a paragraph of ours has beyond its style, for other documents of ours. */
const FORMAT = 'data-vexa-paragraph';
const MOST_COLUMNS = 20;

/** What elements hand down to the text in them. */
interface Inherited {
	style: ParagraphStyle;
	look: Partial<ParagraphFormat>;
	marks: number;
	/** Somewhere inside an element that makes paragraphs. */
	block: boolean;
	/** Blanks and line ends count as they stand. */
	preformatted: boolean;
	/** Text that isn't for reading. */
	hidden: boolean;
}

const marksByTag = new Map<string, number>([
	...markTags,
	['strong', Mark.bold],
	['em', Mark.italic],
	['strike', Mark.strikeout],
	['del', Mark.strikeout],
	['ins', Mark.underline],
]);
const blocks = new Set([
	...'address article aside blockquote dd div dl dt figure footer h1 h2 h3 h4 h5 h6 header hr li'.split(' '),
	...'main nav ol p pre section table tr ul'.split(' '),
]);
const hiddenTags = new Set(['head', 'script', 'style', 'template', 'title']);

export function readHtml(html: string): Paragraph[] {
	const paragraphs: Paragraph[] = [];
	let runs: Run[] = [];
	const open: Inherited[] = [
		{ style: 'text', look: {}, marks: 0, block: false, preformatted: false, hidden: false },
	];
	/** The cells so far of the table's row that is being read: it becomes one paragraph. */
	let cells = 0;
	/** Behind the latest of them: one that spans others is followed by empty ones. */
	let tabs = 0;

	const add = (text: string, marks: number) => {
		const last = runs.at(-1);
		// The numbers of two notes may stand side by side.
		if (last?.marks === marks && lookOf(marks).note === undefined)
			runs[runs.length - 1] = { text: last.text + text, marks };
		else if (text) runs.push({ text, marks });
	};
	const endParagraph = () => {
		if (cells) {
			add(' ', 0);
			return;
		}
		const { style, look } = open.at(-1)!;
		paragraphs.push({ style, ...look, runs });
		runs = [];
	};
	/** Blanks around blocks are only there to make the source readable. */
	const dropBlanks = () => {
		const last = runs.pop();
		if (last) runs.push(open.at(-1)!.preformatted ? last : { ...last, text: last.text.replace(/ +$/, '') });
	};
	const endBlock = () => {
		if (cells) {
			if (/[^\s]$/.test(runs.at(-1)?.text ?? '')) add(' ', 0);
			return;
		}
		dropBlanks();
		if (runs.some(({ text }) => text)) endParagraph();
		runs = [];
	};
	// Some systems put a whole page around what was copied, and mark it.
	const copied = /<!--StartFragment-->([\s\S]*)<!--EndFragment-->/.exec(html)?.[1] ?? html;
	readMarkup(copied, {
		onopentag(name, attributes) {
			const {
				style: css = '',
				src = '',
				href,
				class: kind,
				color,
				face,
				role,
				colspan = '',
				[FORMAT]: format,
			} = attributes;
			if (blocks.has(name)) endBlock();
			if (name === 'br') endParagraph();
			const picture = name === 'img' && !open.at(-1)!.hidden && characterAt(src);
			if (picture) add(picture, withLook(0, readPictureSize(picture, attributes)));
			if (name === 'td' || name === 'th') {
				if (cells) dropBlanks();
				add('\t'.repeat(tabs), 0);
				tabs = Math.min(Math.max(1, Number.parseInt(colspan, 10) || 1), MOST_COLUMNS);
				cells += tabs;
			}
			const { style, look, marks, block, preformatted, hidden } = open.at(-1)!;
			const link = name === 'a' ? { link: safeAddress(href) } : {};
			open.push({
				style: (name === 'tr' && format && findRowStyle(kind)) || (styleOf(name, role) ?? style),
				look: format ? (readFormat(`<p ${format}>`).format ?? {}) : lookIn(name, look),
				block: block || blocks.has(name),
				marks: withLook(marksFrom(css, marks | (marksByTag.get(name) ?? 0)), {
					...readLook({ color, face, style: css, class: name === 'font' ? kind : undefined }),
					...link,
				}),
				preformatted:
					name === 'pre' || (/white-space:\s*(\w+)/.exec(css)?.[1]?.startsWith('pre') ?? preformatted),
				hidden: hidden || hiddenTags.has(name),
			});
		},
		onclosetag(name) {
			if (name === 'tr' && cells) {
				dropBlanks();
				add('\t'.repeat(tabs - 1), 0);
				const columns = cells <= MOST_COLUMNS ? cells : undefined;
				const { style, look } = open.at(-1)!;
				paragraphs.push({ style, ...look, columns, runs });
				runs = [];
				cells = tabs = 0;
			}
			if (blocks.has(name)) endBlock();
			if (open.length > 1) open.pop();
		},
		ontext(text) {
			const { marks, block, preformatted, hidden } = open.at(-1)!;
			if (hidden) return;
			if (preformatted) {
				readPlain(text).forEach((line, i) => {
					if (i) endParagraph();
					for (const run of line.runs) add(run.text, marks);
				});
				return;
			}
			const collapsed = clean(text.replace(/[ \t\r\n\f]+/g, ' '));
			const follows = runs.length ? !runs.at(-1)!.text.endsWith(' ') : !block;
			const part = follows ? collapsed : collapsed.replace(/^ /, '');
			add(part, marks);
		},
	});
	if (paragraphs.length) endBlock();
	else if (runs.length) endParagraph();
	return paragraphs.map((paragraph) => ({ ...paragraph, runs: paragraph.runs.map(withoutNeedlessLink) }));
}

/** Each line becomes a paragraph. */
export function readPlain(text: string): Paragraph[] {
	return text
		.split(/\r\n|[\r\n\u2028\u2029]/)
		.map((line) => ({ style: 'text', runs: line ? [{ text: clean(line), marks: 0 }] : [] }));
}

export function writeHtml(paragraphs: readonly Paragraph[]): string {
	const exact = 'style="white-space: pre-wrap"';
	if (paragraphs.length === 1) return `<span ${exact}>${writeRuns(paragraphs[0].runs)}</span>`;
	let open: string[] = [];
	/** Ends lists and tables, and begins others, until the text stands in these. */
	const surround = (tags: string[]) => {
		let kept = 0;
		while (kept < tags.length && tags[kept] === open[kept]) kept++;
		const ended = open.slice(kept).reverse();
		open = tags;
		return [...ended.map((tag) => `</${tag}>`), ...tags.slice(kept).map((tag) => `<${tag}>`)].join('');
	};
	const lines = paragraphs.map(
		(paragraph) => surround(surroundingsOf(paragraph)) + writeBlock(paragraph, exact),
	);
	return lines.join('\n') + surround([]);
}

export function formatAttribute(paragraph: ParagraphFormat): string {
	const format = writeFormat(paragraph).slice('<p '.length, -1);
	return format && ` ${FORMAT}="${format}"`;
}

function writeBlock(paragraph: Paragraph, exact: string): string {
	const { style, runs, list, columns } = paragraph;
	const own = formatAttribute(paragraph);
	if (columns) {
		const cells = cellsOf(runs).map((cell) => `<td ${exact}>${writeRuns(cell)}</td>`);
		return `<tr${own}${style === 'text' ? '' : ` class="${style}"`}>${cells.join('')}</tr>`;
	}
	const { tag, role } = paragraphStyles[style];
	const text = `<${tag}${role ? ` role="${role}"` : ''}${own} ${exact}>${writeRuns(runs) || '<br>'}</${tag}>`;
	return list ? `<li>${text}</li>` : text;
}

/** The elements around a paragraph: a list for each of its levels, or a table. */
function surroundingsOf({ list, level = 0, columns }: ParagraphLook): string[] {
	if (columns) return ['table'];
	return list ? Array(level + 1).fill(list === 'numbers' ? 'ol' : 'ul') : [];
}

/** Of a row in a table. */
export function cellsOf(runs: readonly Run[]): Run[][] {
	const cells: Run[][] = [[]];
	for (const { text, marks } of runs) {
		text.split('\t').forEach((part, at) => {
			if (at) cells.push([]);
			if (part) cells.at(-1)!.push({ text: part, marks });
		});
	}
	return cells;
}

/** Lists in lists are a level deeper. */
function lookIn(name: string, look: Partial<ParagraphFormat>): Partial<ParagraphFormat> {
	if (name === 'table') return {};
	if (name !== 'ul' && name !== 'ol') return look;
	const level = look.list && limitLevel((look.level ?? 0) + 1);
	return { list: name === 'ol' ? 'numbers' : 'bullets', level };
}

/** Of our own: elsewhere the cells of a table have styles. */
const findRowStyle = (name?: string) => allStyles.find((style) => style === name);

/** The style that an element gives to what is in it. Plain paragraphs take that of what they stand in. */
function styleOf(name: string, role?: string): ParagraphStyle | undefined {
	// Tables have nothing of what they stand in.
	if (name === 'table') return 'text';
	if (name === 'h6') return 'heading4';
	return findStyle((style) => (style.tag === name && style.tag !== 'p') || (!!role && style.role === role));
}

export function writePlain(paragraphs: readonly Paragraph[]): string {
	return paragraphs.map(({ runs }) => runs.map(writePlainRun).join('')).join('\n');
}

/** The number of a note has brackets, as nothing else tells it from that of a year before it. */
function writePlainRun(run: Run): string {
	return noteOf(run) === undefined
		? run.text.replace(pictureCharacters, '')
		: run.text.replace(/\d+/, '[$&]');
}

function marksFrom(css: string, marks: number): number {
	const set = (mark: number, value: string | undefined, on: RegExp) => {
		if (value) marks = on.test(value) ? marks | mark : marks & ~mark;
	};
	set(Mark.bold, /font-weight:\s*([^;]+)/.exec(css)?.[1], /bold|[6-9]00/);
	set(Mark.italic, /font-style:\s*([^;]+)/.exec(css)?.[1], /italic|oblique/);
	const decoration = /text-decoration(?:-line)?:\s*([^;]+)/.exec(css)?.[1];
	set(Mark.underline, decoration, /underline/);
	set(Mark.strikeout, decoration, /line-through/);
	return marks;
}

/** Control characters other than the tab have no place in a text, and pictures don't come as letters. */
function clean(text: string): string {
	return text
		.replace(pictureCharacters, '')
		.replace(/\p{Cc}/gu, (character) => (character === '\t' ? '\t' : ''));
}
