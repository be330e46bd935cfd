/** Tables of contents: a line for each heading, with the page where it stands. */

import { fromTwips } from '../../../src/protocol/rulers';
import type { Edit } from '../../undo/edits';
import type { Indents } from '../looks/indents';
import { paragraphStyles } from '../looks/paragraphStyles';
import type { PageView } from '../pageSetup';
import type { Paragraph } from '../TextModel';
import { tableAt } from '../tables/tables';
import { insertParagraphs, removeParagraphs } from '../wholeParagraphs';

/** Hundredths of a millimetre: how far in each level stands, and how much room the page numbers have. */
const [STEP, NUMBERS] = [600, 900];

function linesFor({ document: { layout, text } }: PageView): Paragraph[] {
	const line = (content: string, indents?: Indents): Paragraph => {
		return { style: 'text', isContents: true, indents, runs: [{ text: content, marks: 0 }] };
	};
	const { left, right } = layout.page.text;
	const width = fromTwips(right - left) - NUMBERS;
	const lines = text.paragraphs.flatMap(({ style, text: heading }, paragraph): Paragraph[] => {
		// The title of the document has the first level.
		const level = paragraphStyles[style].level - 2;
		if (level < 0 || !heading.trim()) return [];
		const indents = { left: level * STEP, right: 0, firstLine: 0, tabStops: [width - level * STEP] };
		const page = layout.pageOf({ paragraph, offset: 0 }) + 1;
		return [line(`${heading}\t${page}`, indents)];
	});
	return lines.length ? lines : [line('Headings will be listed here.')];
}

/** Where the first one stands; `end` is behind it. */
function findContents({ document: { text } }: PageView): { start: number; end: number } | undefined {
	const start = text.paragraphs.findIndex(({ isContents }) => isContents);
	if (start < 0) return undefined;
	const end = text.paragraphs.findIndex(({ isContents }, at) => at > start && !isContents);
	return { start, end: end < 0 ? text.paragraphs.length : end };
}

function insertContents(view: PageView): void {
	const { paragraph, offset } = view.caret;
	const around = tableAt(view);
	write(view, around ? around.last + 1 : paragraph + Number(offset > 0));
}

function updateContents(view: PageView): void {
	const place = findContents(view);
	if (!place) insertContents(view);
	else write(view, place.start, (edit) => removeParagraphs(view.text, edit, place.start, place.end - 1));
}

function write(view: PageView, at: number, prepare: (edit: Edit) => void = () => {}): void {
	const { text, history } = view;
	history.close();
	const edit = history.edit('contents');
	prepare(edit);
	insertParagraphs(text, edit, at, linesFor(view));
	// The new lines may have moved headings to other pages.
	const lines = linesFor(view);
	removeParagraphs(text, edit, at, at + lines.length - 1);
	insertParagraphs(text, edit, at, lines);
	history.close();
}

export const contentsCommands: [name: string, run: (view: PageView) => void][] = [
	['.vyx:InsertMultiIndex', insertContents],
	['.vyx:UpdateCurIndex', updateContents],
];
