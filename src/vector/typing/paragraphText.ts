/** Which runs show the text of a paragraph, and where in them a caret stands. */

import { compareRuns, type TextRun } from './TextRun';

/** A place in a text, as the server names it. */
export interface ParagraphCaret {
	readonly paragraph: number;
	/** In UTF-16 units. */
	readonly index: number;
	/** Where a line breaks, one index is the end of it and the start of the next one: this is the end. */
	readonly atEnd?: boolean;
}

interface Place {
	run: TextRun;
	/** In what the run shows. */
	offset: number;
}

/** A number of a caret report, which may be written as digits. */
export function numberInMessage(value: unknown): number | undefined {
	if (value === undefined || value === null || String(value).trim() === '') return undefined;
	const number = Number(value);
	return Number.isNaN(number) ? undefined : number;
}

/** Nothing as soon as two of them have other texts. */
export function sharedParagraphText(runs: readonly TextRun[]): string | undefined {
	const text = runs[0]?.text ?? '';
	return runs.every((run) => run.text === text) ? text : undefined;
}

/** Fields such as dates have a text of their own: the paragraph's is what most runs have, and the longer of two. */
function paragraphTextOf(runs: readonly TextRun[]): string {
	const counts = new Map<string, number>();
	for (const { text, primitive } of runs) {
		if (!primitive.fillerBlanks) counts.set(text, (counts.get(text) ?? 0) + 1);
	}
	const [most] = [...counts].sort(([a, countA], [b, countB]) => countB - countA || b.length - a.length);
	return most?.[0] ?? '';
}

/** In reading order, without fields and fillers. */
export function paragraphTextRuns(siblings: readonly TextRun[], paragraph: number): TextRun[] {
	const runs = siblings.filter((run) => !run.rotated && run.paragraph === paragraph);
	const text = paragraphTextOf(runs);
	return runs.filter((run) => run.text === text && !run.primitive.fillerBlanks).sort(compareRuns);
}

/** Whether it is a field or a filler. */
export function showsOtherText(run: TextRun, siblings: readonly TextRun[]): boolean {
	if (run.paragraph === undefined) return false;
	if (run.primitive.fillerBlanks) return true;
	return run.text !== paragraphTextOf(siblings.filter(({ paragraph }) => paragraph === run.paragraph));
}

/** Whether the line of the run and a caret between these heights touch. */
export function onLine(run: TextRun, top: number, bottom: number): boolean {
	const { baseline, lineAscent, lineHeight, scaleY } = run;
	return baseline - lineAscent * scaleY <= bottom && baseline + (lineHeight - lineAscent) * scaleY >= top;
}

/**
 * Between two runs of a line it is the end of the first one, whose look the next letter has. `onItsLine` is a run on the
 * caret's line, if that is known.
 */
export function locate(
	siblings: readonly TextRun[],
	{ paragraph, index, atEnd }: ParagraphCaret,
	onItsLine?: TextRun,
): Place | undefined {
	const runs = paragraphTextRuns(siblings, paragraph);
	// As where the paragraph begins with a tab, which no run shows.
	if (!runs.length || index < runs[0].start) return undefined;
	const matches = runs.filter(({ start, end }) => start <= index && index <= end);
	const first = matches[0];
	const onLine = onItsLine && matches.find((run) => run.isOnLineOf(onItsLine));
	const onNextLine = !onItsLine && !atEnd && matches.find((run) => !run.isOnLineOf(first));
	const run = onLine || onNextLine || first;
	if (run) return { run, offset: index - run.start };
	// In blanks that no run shows, or behind the text.
	const before = runs.findLast(({ start }) => start <= index)!;
	return { run: before, offset: before.length };
}
