import { expect, test } from 'vitest';
import { contentsCommands } from './contents';
import { noteCommands } from './notes';
import type { PageView } from './pageSetup';
import { readStored, writeStored } from './stored';
import { TextDocument } from './TextDocument';

const commands = new Map<string, (view: PageView) => unknown>([...contentsCommands, ...noteCommands]);

function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined) as PageView;
	return {
		view,
		text: () => document.text.paragraphs.map(({ text }) => text.replace('\t', ' … ')),
		stored: () => writeStored(document.text.paragraphs),
		run: (name: string) => commands.get(`.vyx:${name}`)!(view),
	};
}

test('the contents name each heading with its page, also after the text has changed', () => {
	const { view, text, run } = open('# Title\ntext\n## One\n<p startsPage=true>### Two');
	view.moveTo({ paragraph: 1, offset: 4 });
	run('InsertMultiIndex');
	expect(text()).toEqual(['Title', 'text', 'One … 1', 'Two … 2', 'One', 'Two']);
	view.text.remove({}, { paragraph: 4, offset: 0 }, { paragraph: 4, offset: 3 });
	run('UpdateCurIndex');
	expect(text()).toEqual(['Title', 'text', 'Two … 2', '', 'Two']);
	view.history.undo();
	view.history.undo();
	expect(text()).toEqual(['Title', 'text', '', 'Two']);
});

test('notes are numbered, and stand together at the end', () => {
	const { view, stored, run } = open('one two');
	for (const offset of [3, 8]) {
		view.moveTo({ paragraph: 0, offset });
		run('InsertFootnote');
	}
	const note = (number: number) =>
		`<font style="font-size: 10pt"><sup>${number}</sup></font><font style="font-size: 10pt"> </font>`;
	expect(stored()).toBe(`one<sup>1</sup> two<sup>2</sup>\n${note(1)}\n${note(2)}\n`);
	expect(view.caret).toEqual({ paragraph: 2, offset: 2 });
});
