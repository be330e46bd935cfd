/** Comments in a text. They stay with their words, whatever is written around them. */

import type { CommentReport } from '../../src/protocol/comments';
import { writeRectangle, writeRectangles } from '../../src/protocol/rectangles';
import { argumentIn } from '../messages/arguments';
import type { TextDocument } from '../text/TextDocument';
import { comparePositions, type Range } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { type CommentFields, describeComment } from './Comments';

export function reportTextComments({ comments, layout }: TextDocument): CommentReport[] {
	return comments.list.map((comment) => {
		const { from, to } = comment.place;
		const isPlace = comparePositions(from, to) === 0;
		const lines = isPlace ? [layout.caretAt(from)] : layout.selectionBetween(from, to);
		return describeComment(comment, {
			anchorPos: writeRectangle(lines[0]),
			textRange: writeRectangles(lines),
		});
	});
}

type CommentCommand = readonly [name: string, run: (view: TextView, args: unknown) => unknown];

export const textCommentCommands: CommentCommand[] = [
	[
		'.vyx:InsertAnnotation',
		(view, args) => {
			const { text, selection } = view;
			const place: Range = { from: { ...selection.from }, to: { ...selection.to } };
			text.followers.add(place.from).add(place.to);
			commentsOf(view).add(nextEdit(view), view.userName, place, contentIn(args));
		},
	],
	['.vyx:EditAnnotation', (view, args) => change(view, idIn(args), contentIn(args))],
	[
		'.vyx:ReplyComment',
		(view, args) => {
			const parent = idIn(args);
			const place = commentsOf(view).find(parent)?.place;
			if (!place) return false;
			commentsOf(view).add(nextEdit(view), view.userName, place, { ...contentIn(args), parent });
			return true;
		},
	],
	['.vyx:DeleteComment', (view, args) => change(view, idIn(args), { removed: true })],
	['.vyx:DeleteCommentThread', (view, args) => changeThread(view, idIn(args), { removed: true })],
	['.vyx:PromoteComment', (view, args) => change(view, idIn(args), { parent: '0' })],
	[
		'.vyx:ResolveComment',
		(view, args) => change(view, idIn(args), { resolved: !commentsOf(view).find(idIn(args))?.resolved }),
	],
	[
		'.vyx:ResolveCommentThread',
		(view, args) =>
			changeThread(view, idIn(args), { resolved: !commentsOf(view).find(idIn(args))?.resolved }),
	],
];

function commentsOf(view: TextView) {
	return (view.document as TextDocument).comments;
}

function change(view: TextView, id: string, fields: CommentFields): boolean {
	return commentsOf(view).change(nextEdit(view), id, fields);
}

function changeThread(view: TextView, id: string, fields: CommentFields): boolean {
	const thread = commentsOf(view).threadOf(id);
	const edit = nextEdit(view);
	for (const comment of thread) commentsOf(view).change(edit, comment.id, fields);
	return thread.length > 0;
}

/** Each of them is undone alone. */
function nextEdit({ history }: TextView) {
	history.close();
	const edit = history.edit('comment');
	history.close();
	return edit;
}

function idIn(args: unknown): string {
	return String(argumentIn(args, 'Id'));
}

function contentIn(args: unknown): CommentFields {
	const [text, html] = ['Text', 'Html'].map((name) => argumentIn(args, name));
	if (typeof html !== 'string') return { text: String(text ?? ''), html: undefined };
	return { text: html.replace(/<[^>]*>/g, ''), html };
}
