/*
 * Two people write four words by turns into one text, each with a history of their own, and then
 * one leaves. The other moves the document back and forth with `repair`, using the step numbers
 * that `repairSteps` lists from the newest down. The stored text shows which steps are in force.
 */
import { expect, test } from 'vitest';
import { repairTo } from '../src/protocol/repair';
import { repair, repairSteps } from './repair';
import { readPlain } from './text/copying/html';
import { writeStored } from './text/files/stored';
import { TextDocument } from './text/TextDocument';
import { type } from './text/writing/editing';

const client = { send() {}, sendBinary() {} };

test('a document goes back to any step, also over those of people who have left, and forth again', () => {
	const document = new TextDocument('test', readPlain(''), () => 1);
	const [ada, ben] = ['Ada', 'Ben'].map((name) => document.join(client, name));
	for (const [view, text] of [
		[ada, 'one '],
		[ben, 'two '],
		[ada, 'three '],
		[ben, 'four '],
	] as const) {
		view.moveTo(document.text.end);
		type(view, readPlain(text));
	}
	const written = () => writeStored(document.text.paragraphs).trim();
	document.leave(ben);
	const { steps } = repairSteps(ada);
	expect(steps.map(({ user, label }) => `${user}: ${label}`)).toEqual([
		'Ben: Typing: four',
		'Ada: Typing: three',
		'Ben: Typing: two',
		'Ada: Typing: one',
	]);
	// The step aimed at stays done: `steps[2]` is "two", so "four" and "three" are undone.
	expect(repair(ada, repairTo(steps[2].step))).toBe(true);
	expect(written()).toBe('one two');
	expect(repairSteps(ada).steps.map(({ undone }) => undone)).toEqual([true, true, false, false]);
	repair(ada, repairTo(steps[1].step));
	expect(written()).toBe('one two three');
	repair(ada, repairTo(0));
	expect(written()).toBe('');

	// Without a step there is no number to compare, and nothing is touched.
	expect(repair(ada, {})).toBe(false);
	ada.history.mayWrite = false;
	expect(() => repair(ada, repairTo(steps[0].step))).toThrow();
	expect(written()).toBe('');
});
