/*
 * Runs the commands for contents on a document with page breaks, and checks the lines they write
 * after an insertion, an update and two undos.
 */
import { expect, test } from 'vitest';
import { readStored } from '../files/stored';
import type { PageView } from '../pageSetup';
import { TextDocument } from '../TextDocument';
import { contentsCommands } from './contents';

const commands = new Map<string, (view: PageView) => unknown>(contentsCommands);

function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined) as PageView;
	return {
		view,
		text: () => document.text.paragraphs.map(({ text }) => text.replace('\t', ' … ')),
		run: (name: string) => commands.get(`.vyx:${name}`)!(view),
	};
}

test('the contents name each heading with its page, also after the text has changed', () => {
	const { view, text, run } = open('# Title\ntext\n## One\n<p startsPage=true>### Two');
	// Behind the first letter of a paragraph the contents go below it, so they begin at paragraph
	// 2.
	view.moveTo({ paragraph: 1, offset: 4 });
	run('InsertMultiIndex');
	expect(text()).toEqual(['Title', 'text', 'One … 1', 'Two … 2', 'One', 'Two']);
	// This edit is a bare object outside the view's history, so the two undos take back the update
	// and the insertion, and the heading stays empty.
	view.text.remove({}, { paragraph: 4, offset: 0 }, { paragraph: 4, offset: 3 });
	run('UpdateCurIndex');
	expect(text()).toEqual(['Title', 'text', 'Two … 2', '', 'Two']);
	view.history.undo();
	view.history.undo();
	expect(text()).toEqual(['Title', 'text', '', 'Two']);
});
