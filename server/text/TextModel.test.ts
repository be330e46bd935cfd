/*
 * Checks that edits of one shared text can be undone per person without disturbing anybody else's.
 * Before each test a fresh model of two paragraphs gets two histories, which stand for two people
 * at work on it. Typing and removing go through a history, which supplies the edit that the model
 * notes on its pieces, and the outcome is read back as plain text. Some tests go straight to the
 * model with bare edit objects instead. Two long runs use seeded numbers, so a failure comes back
 * the same way each time.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Edit } from '../undo/edits';
import { History } from '../undo/History';
import { readPlain, writePlain } from './copying/html';
import { Mark, type Position, TextModel } from './TextModel';

let text: TextModel;
let ada: History<Position>;
let ben: History<Position>;

beforeEach(() => {
	text = new TextModel(readPlain('one two three\nfour five six'));
	ada = new History(text);
	ben = new History(text);
});

const at = (paragraph: number, offset: number): Position => ({ paragraph, offset });
const content = () => writePlain(text.paragraphs);

/**
 * Typing straight on shares one step: in the first test a single undo takes back both insertions.
 * The place returned lies behind the typed text, ready for the next call.
 */
function type(who: History<Position>, place: Position, typed: string): Position {
	return text.insert(who.edit('typing'), place, readPlain(typed));
}

/**
 * Closing first makes the removal a step of its own, so that undoing it leaves earlier typing
 * alone.
 */
function remove(who: History<Position>, from: Position, to: Position): void {
	who.close();
	text.remove(who.edit('removal'), from, to);
}

/**
 * The seed must not be 0, or it would stay 0. Products stay below 2 to the power of 53, so the
 * remainders are exact. Results run from 0 to `limit` - 1.
 */
function randomNumbers(seed: number): (limit: number) => number {
	return (limit) => {
		seed = (seed * 48271) % 2147483647;
		return seed % limit;
	};
}

test('text goes in at a place, with its paragraphs, and the place behind it comes back', () => {
	expect(type(ada, at(0, 3), '!\n?')).toEqual(at(1, 1));
	expect(content()).toBe('one!\n? two three\nfour five six');
	expect(type(ada, at(1, 1), '…')).toEqual(at(1, 2));
	ada.undo();
	expect(content()).toBe('one two three\nfour five six');
});

test('undo leaves what another view typed into the text that goes away', () => {
	type(ada, at(0, 4), 'big ');
	type(ben, at(0, 6), 'BEN');
	expect(content()).toBe('one biBENg two three\nfour five six');
	ada.undo();
	expect(content()).toBe('one BENtwo three\nfour five six');
	ada.redo();
	expect(content()).toBe('one biBENg two three\nfour five six');
});

test('removed text comes back whole, wherever the others have written since', () => {
	// The break between the paragraphs goes too, which is why the rest of the second continues the
	// first.
	remove(ada, at(0, 4), at(1, 5));
	expect(content()).toBe('one five six');
	type(ben, at(0, 0), 'zero\n');
	remove(ben, at(1, 0), at(1, 4));
	expect(content()).toBe('zero\nfive six');
	ada.undo();
	expect(content()).toBe('zero\ntwo three\nfour five six');
	ben.undo();
	ben.undo();
	expect(content()).toBe('one two three\nfour five six');
});

test('text that two views removed stays away until both have undone it', () => {
	remove(ada, at(0, 0), at(0, 7));
	text.remove(ben.edit('removal'), at(0, 0), at(0, 6));
	ada.undo();
	expect(content()).toBe('one two\nfour five six');
	remove(ben, at(0, 0), at(0, 3));
	// Now both removals lie on "one". Undoing Ada's leaves Ben's counting, so just " two" returns.
	ada.redo();
	ada.undo();
	expect(content()).toBe(' two\nfour five six');
});

test('undo passes over edits that no longer show', () => {
	type(ada, at(0, 0), 'first ');
	ada.close();
	type(ada, at(1, 0), 'second ');
	remove(ben, at(1, 0), at(1, 7));
	// Taking back "second " changes nothing visible, as Ben has removed it. The same undo
	// therefore goes on to "first ".
	ada.undo();
	expect(content()).toBe('one two three\nfour five six');
});

test('formats of two views on the same words are undone each for itself', () => {
	text.format(ada.edit('format'), at(0, 0), at(0, 7), Mark.bold, true);
	text.format(ben.edit('format'), at(0, 4), at(0, 13), Mark.italic, true);
	expect(text.paragraphs[0].runs).toEqual([
		{ text: 'one ', marks: Mark.bold },
		{ text: 'two', marks: Mark.bold | Mark.italic },
		{ text: ' three', marks: Mark.italic },
	]);
	ada.undo();
	// "two" and " three" have equal marks once bold is gone, so they become a single run.
	expect(text.paragraphs[0].runs).toEqual([
		{ text: 'one ', marks: 0 },
		{ text: 'two three', marks: Mark.italic },
	]);
});

test('carets stay with the text around them', () => {
	const caret = at(1, 5);
	// The model writes into this very object, so it must not be a copy.
	text.followers.add(caret);
	type(ada, at(0, 0), 'a\nb\n');
	expect(caret).toEqual(at(3, 5));
	remove(ada, at(2, 4), at(3, 2));
	// Four letters remain before the cut, and the caret was three behind its end: 4 + 5 - 2 = 7.
	expect(caret).toEqual(at(2, 7));
	remove(ada, at(2, 0), at(2, 9));
	expect(caret).toEqual(at(2, 0));
	ada.undo();
	ada.undo();
	ada.undo();
	expect(content()).toBe('one two three\nfour five six');
	// A follower keeps its place but not its text. It collapsed to the start with the removal, and
	// the returning words don't carry it back to "five".
	expect(caret).toEqual(at(0, 0));
});

test('a held range has its text again once that is back, and nothing that is written beside it', () => {
	const range = text.hold({ from: at(0, 4), to: at(0, 7) });
	const held = () => text.read(range.from, range.to).flatMap(({ runs }) => runs.map((run) => run.text));
	remove(ada, at(0, 2), at(1, 3));
	expect(held()).toEqual([]);
	type(ben, at(0, 0), 'zero ');
	ada.undo();
	expect(content()).toBe('zero one two three\nfour five six');
	expect(held()).toEqual(['two']);
	// Offsets 9 and 16 are exactly the edges of "two" at that moment. What is written at either
	// edge has to stay outside.
	type(ben, at(0, 9), 'and ');
	type(ben, at(0, 16), ' and');
	expect(content()).toBe('zero one and two and three\nfour five six');
	expect(held()).toEqual(['two']);
});

test('whatever several views do in turn, undoing all of it gives back the text', () => {
	const random = randomNumbers(7);
	const place = () => {
		const paragraph = random(text.paragraphs.length);
		// One more than the length, so that the end of a paragraph can be chosen too.
		return at(paragraph, random(text.paragraphs[paragraph].text.length + 1));
	};
	const original = content();
	const views = [ada, ben, new History(text)];
	for (let i = 0; i < 500; i++) {
		const view = views[random(3)];
		// A removal needs its places in the order of the text.
		const [from, to] = [place(), place()].sort((a, b) => a.paragraph - b.paragraph || a.offset - b.offset);
		const action = random(6);
		// A removal across more than two paragraphs isn't done. It falls through to the redo at
		// the end.
		if (action < 3) type(view, from, ['x', 'long words', 'a\nb'][action]);
		else if (action === 3 && to.paragraph - from.paragraph < 2) remove(view, from, to);
		else if (action === 4) view.undo();
		else view.redo();
	}
	// Otherwise the last check could pass without anything having been changed.
	expect(content()).not.toBe(original);
	// One view is emptied after the other, not in the reverse order of the edits, as the result
	// mustn't depend on that.
	for (const view of views) while (view.undo());
	expect(content()).toBe(original);
});

test('the style of a paragraph is undone by itself, whatever has been typed since', () => {
	const model = new TextModel([{ style: 'text', runs: [{ text: 'one', marks: 0 }] }]);
	const styling: Edit = {};
	model.formatParagraphs(styling, 0, 0, { style: 'heading1' });
	// The first inserted paragraph goes on in the one that is there, so its own style has no
	// effect on the heading.
	model.insert({}, { paragraph: 0, offset: 3 }, [{ style: 'text', runs: [{ text: ' two', marks: 0 }] }]);
	expect(model.paragraphs[0]).toMatchObject({ style: 'heading1', text: 'one two' });
	expect(model.setUndone(styling, true)).toBeDefined();
	expect(model.paragraphs[0]).toMatchObject({ style: 'text', text: 'one two' });
});

test('a letter costs no more after thousands of others, and what was done lately can still be undone', () => {
	for (let i = 0; i < 2000; i++) {
		const [who, place] = [i % 2 ? ada : ben, at(0, i % 13)];
		const end = type(who, place, 'word');
		// Either way the word is gone again, so each round leaves the text as it found it.
		if (i % 3) remove(who, place, end);
		else who.undo();
	}
	type(ada, at(0, 0), 'last ');
	// Both are gone through for it.
	expect(text.paragraphs[0].pieces.length).toBeLessThan(200);
	// The rounds made 2000 insertions and 1333 removals, so a number this low means that old edits
	// have been forgotten.
	expect(text.wordsOfEdits.size).toBeLessThan(1500);
	expect(content()).toBe('last one two three\nfour five six');
	// As many steps forward as back must end at the same text, even where a step shows no
	// difference.
	for (let i = 0; i < 400; i++) ada.undoStep();
	for (let i = 0; i < 400; i++) ada.redoStep();
	expect(content()).toBe('last one two three\nfour five six');
});

test('a text that forgets what is final looks like one that remembers it', () => {
	const random = randomNumbers(11);
	// Just the first model forgets. Both get the same changes, but with separate edit objects,
	// since an edit's state is kept on the object itself.
	const models = [text, new TextModel(readPlain(content()))];
	let steps: Edit[][] = [];
	for (let i = 0; i < 300; i++) {
		const paragraph = random(text.paragraphs.length);
		const { length } = text.paragraphs[paragraph].text;
		const [from, to] = [random(length + 1), random(length + 1)].sort((a, b) => a - b);
		const end = random(4) ? at(paragraph, to) : text.end;
		const action = random(7);
		// Serves three actions: whether a mark is set, which style is given, and whether an
		// earlier edit is undone.
		const isUndone = random(2) > 0;
		// Before the first step there is nothing to pick, and the last action is then skipped.
		const step = steps[random(steps.length || 1)];
		const edits = models.map((): Edit => ({}));
		for (const [which, model] of models.entries()) {
			const [edit, start] = [edits[which], at(paragraph, from)];
			if (action < 3) model.insert(edit, start, readPlain(['x', 'some words', 'a\n'.repeat(60)][action]));
			else if (action === 3) model.remove(edit, start, end);
			else if (action === 4) model.format(edit, start, end, [Mark.bold, Mark.italic][from % 2], isUndone);
			else if (action === 5)
				model.formatParagraphs(edit, paragraph, paragraph, { style: isUndone ? 'title' : 'text' });
			else if (step) model.setUndone(step[which], isUndone);
		}
		if (action < 6) steps.push(edits);
		if (i % 40 === 39) {
			// Final edits also leave `steps`, because what has been forgotten can't be undone or
			// redone later. The ten latest stay within reach.
			for (const [edit] of steps.slice(0, -10)) edit.isFinal = true;
			steps = steps.slice(-10);
			text.forgetFinal();
		}
		// Pieces are left out, as they may differ after forgetting. Text, runs and formats may
		// not.
		const [forgetful, other] = models.map(({ paragraphs }) =>
			paragraphs.map(({ pieces, ...shown }) => shown),
		);
		expect(forgetful).toEqual(other);
	}
});
