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
