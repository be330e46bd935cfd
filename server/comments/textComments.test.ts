import { expect, test } from 'vitest';
import { readStored } from '../text/stored';
import { TextDocument } from '../text/TextDocument';
import { reportTextComments, textCommentCommands } from './textComments';

test('a comment keeps its place where its words take no room', () => {
	const document = new TextDocument('test', readStored('one <del>two</del> three\n'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, 'Ada');
	view.select({ from: { paragraph: 0, offset: 4 }, to: { paragraph: 0, offset: 7 } });
	textCommentCommands.find(([name]) => name === '.vyx:InsertAnnotation')![1](view, {});
	const [x, y] = reportTextComments(document)[0].anchorPos!.split(',');
	document.showChanges(false);
	expect(reportTextComments(document)[0].anchorPos!.split(',').slice(0, 2)).toEqual([x, y]);
});

test('a thread is resolved as a whole, and nobody has to undo what came too late', () => {
	const document = new TextDocument('test', readStored('one\n'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, 'Ada');
	const run = (name: string, id = '1') =>
		textCommentCommands.find(([known]) => known === `.vyx:${name}`)![1](view, { Id: { value: id } });
	const resolved = () => reportTextComments(document).map((comment) => comment.resolved);
	run('InsertAnnotation');
	run('ReplyComment');
	run('ResolveComment');
	expect(resolved()).toEqual(['true', 'false']);
	run('ResolveCommentThread');
	expect(resolved()).toEqual(['true', 'true']);
	run('ResolveCommentThread');
	expect(resolved()).toEqual(['false', 'false']);

	run('DeleteComment', '2');
	expect(run('EditAnnotation', '2')).toBe(false);
	view.history.undo();
	expect(resolved()).toHaveLength(2);
});
