/** What people do with comments, in documents of every type. Each of these is undone alone. */

import { Parser } from 'htmlparser2';
import { argumentIn } from '../messages/arguments';
import type { Edit } from '../text/TextModel';
import type { View } from '../View';
import type { CommentFields, Comments } from './Comments';

type CommentCommand<Viewed> = readonly [name: string, run: (view: Viewed, args: unknown) => unknown];

/** `placeFor` is where a new comment goes: nothing where there can be none. */
export function commentCommands<Viewed extends View, Place>(
	commentsOf: (view: Viewed) => Comments<Place>,
	placeFor: (view: Viewed, args: unknown) => Place | undefined,
): CommentCommand<Viewed>[] {
	const change = (view: Viewed, id: string, fields: CommentFields): boolean =>
		commentsOf(view).change(nextEdit(view), id, fields);

	const changeThread = (view: Viewed, id: string, fields: CommentFields): boolean => {
		const thread = commentsOf(view).threadOf(id);
		const edit = nextEdit(view);
		for (const comment of thread) commentsOf(view).change(edit, comment.id, fields);
		return thread.length > 0;
	};

	const insert = (view: Viewed, args: unknown, threaded?: true): boolean => {
		const place = placeFor(view, args);
		if (!place) return false;
		commentsOf(view).add(nextEdit(view), view.userName, place, { ...contentIn(args), threaded });
		return true;
	};

	const reply = (view: Viewed, args: unknown): boolean => {
		const parent = idIn(args);
		const place = commentsOf(view).find(parent)?.place;
		if (!place) return false;
		commentsOf(view).add(nextEdit(view), view.userName, place, { ...contentIn(args), parent });
		return true;
	};

	const remove = (view: Viewed, args: unknown) => change(view, idIn(args), { removed: true });

	const isOpen = (view: Viewed, args: unknown) => !commentsOf(view).find(idIn(args))?.resolved;

	return [
		['.vyx:InsertAnnotation', (view, args) => insert(view, args)],
		['.vyx:InsertThreadedComment', (view, args) => insert(view, args, true)],
		['.vyx:EditAnnotation', (view, args) => change(view, idIn(args), contentIn(args))],
		['.vyx:ReplyComment', reply],
		['.vyx:ReplyToAnnotation', reply],
		['.vyx:DeleteComment', remove],
		['.vyx:DeleteAnnotation', remove],
		['.vyx:DeleteNote', remove],
		['.vyx:DeleteCommentThread', (view, args) => changeThread(view, idIn(args), { removed: true })],
		['.vyx:PromoteComment', (view, args) => change(view, idIn(args), { parent: '0' })],
		['.vyx:ResolveComment', (view, args) => change(view, idIn(args), { resolved: isOpen(view, args) })],
		[
			'.vyx:ResolveCommentThread',
			(view, args) => changeThread(view, idIn(args), { resolved: isOpen(view, args) }),
		],
	];
}

export function nextEdit({ history }: View): Edit {
	history.close();
	const edit = history.edit('comment');
	history.close();
	return edit;
}

export function idIn(args: unknown): string {
	return String(argumentIn(args, 'Id'));
}

function contentIn(args: unknown): CommentFields {
	const [text, html] = ['Text', 'Html'].map((name) => argumentIn(args, name));
	if (typeof html !== 'string') return { text: String(text ?? ''), html: undefined };
	return { text: plainTextOf(html), html };
}

function plainTextOf(html: string): string {
	let text = '';
	const parser = new Parser({
		ontext: (part) => {
			text += part;
		},
		onopentagname: (name) => {
			if (/^(br|div|p|li)$/.test(name) && text) text += '\n';
		},
	});
	parser.end(html);
	return text;
}
