/** What people do with comments, in documents of every type. Each of these is undone alone. */

import { readMarkup } from '../markup';
import { argumentIn } from '../messages/arguments';
import type { Edit } from '../undo/edits';
import type { View } from '../View';
import type { CommentFields, Comments, ShownComment } from './Comments';

type CommentCommand<Viewed> = readonly [name: string, run: (view: Viewed, args: unknown) => unknown];

/** `placeFor` is where a new comment goes: nothing where there can be none. */
export function commentCommands<Viewed extends View, Place>(
	commentsOf: (view: Viewed) => Comments<Place>,
	placeFor: (view: Viewed, args: unknown) => Place | undefined,
): CommentCommand<Viewed>[] {
	// A list of one or none, so that a single comment and a thread go through the same `change`.
	// One that is removed isn't found either.
	const one = (view: Viewed, args: unknown) => {
		const comment = commentsOf(view).find(idIn(args));
		return comment ? [comment] : [];
	};
	const thread = (view: Viewed, args: unknown) => commentsOf(view).threadOf(idIn(args));

	/** False when others have removed them: there is nothing to undo then. */
	const change = (view: Viewed, comments: ShownComment<Place>[], fields: CommentFields): boolean => {
		// Checked before `nextEdit`, or an edit that changes nothing would be left to undo.
		if (!comments.length) return false;
		// One edit for all of them, so that a single undo brings back a whole thread.
		const edit = nextEdit(view);
		for (const { id } of comments) commentsOf(view).change(edit, id, fields);
		return true;
	};

	/** Once all are resolved, the same command opens them again. */
	const resolve = (view: Viewed, comments: ShownComment<Place>[]) =>
		change(view, comments, { resolved: !comments.every(({ resolved }) => resolved) });

	const insert = (view: Viewed, args: unknown, threaded?: true): boolean => {
		const place = placeFor(view, args);
		if (!place) return false;
		commentsOf(view).add(nextEdit(view), view.userName, place, { ...contentIn(args), threaded });
		return true;
	};

	const reply = (view: Viewed, args: unknown): boolean => {
		const parent = idIn(args);
		// The reply gets the very object that is its comment's place now. `Comments.move` compares
		// places by identity, so a copy would stay behind when the commented words or cells move.
		const place = commentsOf(view).find(parent)?.place;
		if (!place) return false;
		commentsOf(view).add(nextEdit(view), view.userName, place, { ...contentIn(args), parent });
		return true;
	};

	// Only marks this comment. Its answers stay, unless the command for the thread takes them
	// along.
	const remove = (view: Viewed, args: unknown) => change(view, one(view, args), { removed: true });

	return [
		['.vyx:InsertAnnotation', (view, args) => insert(view, args)],
		['.vyx:InsertThreadedComment', (view, args) => insert(view, args, true)],
		['.vyx:EditAnnotation', (view, args) => change(view, one(view, args), contentIn(args))],
		['.vyx:ReplyComment', reply],
		['.vyx:ReplyToAnnotation', reply],
		['.vyx:DeleteComment', remove],
		['.vyx:DeleteAnnotation', remove],
		['.vyx:DeleteNote', remove],
		['.vyx:DeleteCommentThread', (view, args) => change(view, thread(view, args), { removed: true })],
		['.vyx:PromoteComment', (view, args) => change(view, one(view, args), { parent: '0' })],
		['.vyx:ResolveComment', (view, args) => resolve(view, one(view, args))],
		['.vyx:ResolveCommentThread', (view, args) => resolve(view, thread(view, args))],
	];
}

/**
 * The first close keeps the edit apart from what was done before, the second from what follows,
 * even if that is another comment.
 */
export function nextEdit({ history }: View): Edit {
	history.close();
	const edit = history.edit('comment');
	history.close();
	return edit;
}

/**
 * Comments are kept under strings, '1', '2' and so on, so an id that comes as a number has to be
 * turned into one to be found.
 */
export function idIn(args: unknown): string {
	return String(argumentIn(args, 'Id'));
}

function contentIn(args: unknown): CommentFields {
	const [text, html] = ['Text', 'Html'].map((name) => argumentIn(args, name));
	// `html` is named though it is undefined: the fields of later changes are laid over earlier
	// ones, and without it a comment that is now plain text would keep its old markup.
	if (typeof html !== 'string') return { text: String(text ?? ''), html: undefined };
	// When there is markup, the plain text is made from it and the `Text` argument is ignored.
	return { text: plainTextOf(html), html };
}

function plainTextOf(html: string): string {
	let text = '';
	readMarkup(html, {
		ontext: (part) => {
			text += part;
		},
		onopentagname: (name) => {
			// A break comes only once there is some text, so none stands in front:
			// `<p>Why?</p><p>Because<br>so</p>` gives three lines, 'Why?', 'Because' and 'so'.
			if (/^(br|div|p|li)$/.test(name) && text) text += '\n';
		},
	});
	return text;
}
