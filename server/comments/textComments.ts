/** Comments in a text. They stay with their words, whatever is written around them. */

import type { CommentReport } from '../../src/protocol/comments';
import { writeRectangle, writeRectangles } from '../../src/protocol/rectangles';
import type { TextDocument } from '../text/TextDocument';
import type { Range } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { describeComment } from './Comments';
import { commentCommands } from './commentCommands';

export function reportTextComments({ comments, layout }: TextDocument): CommentReport[] {
	return comments.list.map((comment) => {
		const { from, to } = comment.place;
		const words = layout.selectionBetween(from, to);
		// They may be hidden, or deleted.
		const lines = words.length ? words : [layout.caretAt(from)];
		return describeComment(comment, {
			anchorPos: writeRectangle(lines[0]),
			textRange: writeRectangles(lines),
		});
	});
}

export const textCommentCommands = commentCommands<TextView, Range>(
	({ document }) => (document as TextDocument).comments,
	(view) => {
		const place = view.text.hold(view.selection);
		// Whoever writes on doesn't mean to replace the words that the comment is about.
		view.moveTo(place.to);
		return place;
	},
);
