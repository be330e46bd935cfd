/*
 * Runs the comment commands on whole text documents, with views whose clients swallow what they
 * are sent, and checks what the reports say and which words each comment is about. The first tests
 * look at reports: places on the page, and whether threads are resolved. The later ones share
 * `open`, which lets several people work on one document by selecting words and running commands,
 * and then compare the comments' places before and after cutting, pasting and undoing.
 */
import { expect, test } from 'vitest';
import { writeRectangles } from '../../src/protocol/rectangles';
import { textTable } from '../messages/commands';
import { readPlain } from '../text/copying/html';
import { readStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import { type Range, rangeIn, textIn } from '../text/TextModel';
import { changeCommands } from '../text/writing/changes';
import { wordsOf } from './cutComments';
import { reportTextComments, textCommentCommands } from './textComments';

test('a comment keeps its place where its words take no room', () => {
	const document = new TextDocument('test', readStored('one <del>two</del> three\n'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, 'Ada');
	view.select({ from: { paragraph: 0, offset: 4 }, to: { paragraph: 0, offset: 7 } });
	textCommentCommands.find(([name]) => name === '.vyx:InsertAnnotation')![1](view, {});
	const [x, y] = reportTextComments(document)[0].anchorPos!.split(',');
	// From here the deleted word isn't shown, so the report falls back on the caret at its
	// beginning. Only x and y are compared, since a caret needn't be as wide as the word.
	document.showChanges(false);
	expect(reportTextComments(document)[0].anchorPos!.split(',').slice(0, 2)).toEqual([x, y]);
});

test('after each change everybody hears of the places that a document has which is opened now', () => {
	const words = Array(30).fill('The quick brown fox').join(' ');
	const begin = `One two three\n${words}\n<p columns=2>left side\tright side\nThe last one\n`;
	const document = new TextDocument('test', readStored(begin), () => 1);
	const { text, comments } = document;
	const at = (paragraph: number, offset: number) => ({ paragraph, offset });
	const places = [
		[at(0, 4), at(0, 7)],
		[at(1, 10), at(1, 300)],
		[at(2, 0), at(2, 14)],
		[at(1, 500), at(3, 3)],
		[at(3, 4), at(3, 8)],
	].map(([from, to]) => text.hold({ from, to }));
	// The comments get the very ranges that `places` holds, so these tell further down where the
	// words are after each change.
	for (const place of places) comments.add({}, 'Ada', place, {});
	// Shared by the removal and by `setUndone`, which takes back just that edit.
	const edit = {};
	const changes = [
		() => text.insert({}, at(0, 13), readPlain(' four')),
		() => text.insert({}, at(0, 0), readPlain('Zero ')),
		() => text.insert({}, at(2, 12), readPlain(words)),
		() => text.insert({}, at(1, 200), readPlain('\n')),
		() => text.remove(edit, at(1, 100), at(2, 40)),
		() => document.setUndone(edit, true),
		() => document.choosePages({}, { landscape: 1 }),
	];
	for (const change of changes) {
		// Fills the reports that are kept for each comment. Without this a change would find
		// nothing to reuse, and an outdated report couldn't show up.
		reportTextComments(document);
		change();
		// Made anew from the same paragraphs and pages, this layout owes nothing to earlier ones,
		// so it tells what the document's own layout should have arrived at step by step.
		const { layout } = new TextDocument('test', text.paragraphs, () => 1, document.pages);
		const expected = places.map(({ from, to }) => writeRectangles(layout.selectionBetween(from, to)));
		expect(reportTextComments(document).map(({ textRange }) => textRange)).toEqual(expected);
	}
});

test('a thread is resolved as a whole, and nobody has to undo what came too late', () => {
	const document = new TextDocument('test', readStored('one\n'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, 'Ada');
	// The comments are numbered from 1 as they are added: here the first is "1" and its reply "2".
	const run = (name: string, id = '1') =>
		textCommentCommands.find(([known]) => known === `.vyx:${name}`)![1](view, { Id: { value: id } });
	const resolved = () => reportTextComments(document).map((comment) => comment.resolved);
	run('InsertAnnotation');
	run('ReplyComment');
	run('ResolveComment');
	expect(resolved()).toEqual(['true', 'false']);
	// With one of two resolved, the command for the thread resolves the rest. Given again, when
	// all are resolved, it opens all of them.
	run('ResolveCommentThread');
	expect(resolved()).toEqual(['true', 'true']);
	run('ResolveCommentThread');
	expect(resolved()).toEqual(['false', 'false']);

	run('DeleteComment', '2');
	// The comment is gone, so the command does nothing and leaves no step behind. That is why a
	// single undo is enough to bring the reply back.
	expect(run('EditAnnotation', '2')).toBe(false);
	view.history.undo();
	expect(resolved()).toHaveLength(2);
});

/**
 * Handlers for different kinds of views fit into one table because their view is typed as `never`.
 * Whoever calls one has to cast the view.
 */
const commands = new Map<string, (view: never, args?: unknown) => unknown>([
	...textTable,
	...changeCommands,
	...textCommentCommands,
]);

/** Where some people work. */
function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const { text, comments } = document;
	const join = (name: string) => {
		const view = document.join({ send() {}, sendBinary() {} }, name);
		return {
			run: (command: string, id = '1') =>
				commands.get(`.vyx:${command}`)!(view as never, { Id: { value: id } }),
			select(words: string) {
				// Takes the first paragraph that has the words, and their first occurrence in it,
				// so the words must be in the text.
				const paragraph = text.paragraphs.findIndex(({ text }) => text.includes(words));
				view.select(rangeIn(paragraph, text.paragraphs[paragraph].text.indexOf(words), words.length));
			},
		};
	};
	/** What is before each comment in its line, and what it is about. */
	const places = () =>
		comments.list.map(({ place }) => {
			// Given as "before|words": a comment on "tea" in "We gave tea" becomes "We gave |tea".
			const { from, to } = wordsOf(place);
			const before: Range = { from: { ...from, offset: 0 }, to: from };
			return [before, { from, to }].map((range) => textIn(text, range)).join('|');
		});
	return { join, places };
}

test('a comment goes along with words that are cut and pasted, and Undo brings it back', () => {
	const { join, places } = open(
		'We gave tea<sup>1</sup> at nine\n<p columns=2>then\tcake\n<sup>1</sup> with milk',
	);
	const [ada, ben] = ['Ada', 'Ben'].map(join);
	for (const words of ['tea', 'at nine', 'milk']) {
		ben.select(words);
		ben.run('InsertAnnotation');
	}
	const before = ['We gave |tea', 'We gave tea1 |at nine', '1 with |milk'];
	expect(places()).toEqual(before);
	// This takes all words of the first comment, but only "at" of the second one's "at nine",
	// which therefore stays behind with " nine".
	ada.select('gave tea1 at');
	ada.run('Cut');
	// Ben answers while the words are cut. His reply has to arrive with the first comment, which
	// makes it the fourth place in `pasted`.
	ben.run('ReplyComment');
	const cut = places();
	ada.select('cake');
	ada.run('Paste');
	// The second one is still about what is left of its words.
	const pasted = ['then\tgave |tea', 'We | nine', '1 with |milk', 'then\tgave |tea'];
	expect(places()).toEqual(pasted);
	// The words come a second time, but their comments are already in the text and must neither
	// move nor double.
	ada.run('Paste');
	expect(places()).toEqual(pasted);
	// The first Undo takes back the second paste, which had changed no places. The next one takes
	// back the first paste, which leads to the state after the cut.
	for (const expected of [pasted, cut]) {
		ada.run('Undo');
		expect(places()).toEqual(expected);
	}
	ada.run('Undo');
	// Ada's cut is undone, but Ben's reply isn't hers and stays, at the place of the comment it
	// answers.
	expect(places()).toEqual([...before, before[0]]);
	// By now it is a copy.
	ada.select('then');
	ada.run('Paste');
	expect(places()).toEqual([...before, before[0]]);
});

test('while changes are recorded, a comment is at its words in their new place, or when that is rejected in the old one', () => {
	const { join, places } = open('We gave <del>no</del> tea\nthen');
	const ada = join('Ada');
	ada.select('tea');
	ada.run('InsertAnnotation');
	ada.run('TrackChanges');
	ada.select('no tea');
	ada.run('Cut');
	ada.select('then');
	ada.run('Paste');
	// The replaced "then" is still there as a recorded deletion, so it stands before the comment.
	// "no" had been deleted before the cut and doesn't come along.
	expect(places()).toEqual(['then |tea']);
	ada.run('RejectAllTrackedChanges');
	expect(places()).toEqual(['We gave no |tea']);
	ada.run('Undo');
	ada.run('AcceptAllTrackedChanges');
	// Undo has taken back the rejection. Accepting now removes "then" for good, and only the
	// pasted space is left before "tea".
	expect(places()).toEqual([' |tea']);
});
