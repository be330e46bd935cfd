/** Comments in a text. They stay with their words, whatever is written around them. */

import type { CommentReport } from '../../src/protocol/comments';
import { writeRectangle, writeRectangles } from '../../src/protocol/rectangles';
import type { PageLayout } from '../layout/PageLayout';
import type { TextDocument } from '../text/TextDocument';
import type { Range } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { describeComment, type ShownComment } from './Comments';
import { commentCommands } from './commentCommands';
import { type CommentedWords, wordsOf } from './cutComments';
import { sharedReport } from './shared';

/** As it was last told, and where its words stood then. */
const known = new WeakMap<ShownComment<Range>, { place: readonly unknown[]; report: CommentReport }>();

export const reportTextComments = sharedReport<TextDocument>(
	({ comments, text }) => [comments.version, text.version],
	({ comments, layout }) => comments.list.map((comment) => reportOf(comment, layout)),
);

function reportOf(comment: ShownComment<CommentedWords>, layout: PageLayout): CommentReport {
	const { from, to } = wordsOf(comment.place);
	const place = layout.linesAtEnds(from, to);
	const before = known.get(comment);
	if (place && before?.place.every((it, i) => it === place[i])) return before.report;
	const words = layout.selectionBetween(from, to);
	// They may be hidden, or deleted.
	const lines = words.length ? words : [layout.caretAt(from)];
	const report = describeComment(comment, {
		anchorPos: writeRectangle(lines[0]),
		textRange: writeRectangles(lines),
	});
	if (place) known.set(comment, { place, report });
	else known.delete(comment);
	return report;
}

export const textCommentCommands = commentCommands<TextView, CommentedWords>(
	({ document }) => (document as TextDocument).comments,
	(view) => {
		const place = view.text.hold(view.selection);
		// Whoever writes on doesn't mean to replace the words that the comment is about.
		view.moveTo(place.to);
		return place;
	},
);
