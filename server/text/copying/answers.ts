/** What the assistant makes of a text comes back in Markdown, which knows little of how that looked: this keeps the rest. */

import { commonMarks, lookOf, withLook, withoutOwn } from '../looks/letterLooks';
import { paragraphStyles } from '../looks/paragraphStyles';
import type { Paragraph } from '../TextModel';

/** Paragraph for paragraph. What the answer has more than the old text goes on like its end. */
export function likeReplaced(answer: readonly Paragraph[], replaced: readonly Paragraph[]): Paragraph[] {
	return answer.map((paragraph, at) => {
		const old = replaced[Math.min(at, replaced.length - 1)];
		const common = lookOf(
			withoutOwn(old.runs.length ? old.runs.map(({ marks }) => marks).reduce(commonMarks) : 0),
		);
		const runs = paragraph.runs.map(({ text, marks }) => ({
			text,
			marks: withLook(marks, { ...common, ...lookOf(marks) }),
		}));
		return { ...(kindOf(old) === kindOf(paragraph) ? old : paragraph), note: paragraph.note, runs };
	});
}

/** As far as Markdown can tell. */
function kindOf({ style, list, level, columns }: Paragraph): string {
	const isBlock = style === 'quotation' || style === 'preformatted';
	return [isBlock ? style : paragraphStyles[style].level, list, level ?? 0, columns].join();
}
