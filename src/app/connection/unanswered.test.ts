/*
 * Feeds `Unanswered` with messages and checks what is sent again, what is reported as dropped and
 * what isn't kept at all. The helpers build the messages, with a number where input has one. A
 * case of the table goes through `keep`, `applied` and `afterDrop` in that order, then through
 * `afterDrop` once more, since the first call changes the list that it reads.
 */
import { expect, test } from 'vitest';
import { Unanswered } from './unanswered';

const text = (sequence: number) => `textinput id=0 text=a sequence=${sequence}`;
const removal = (sequence: number) => `removetextcontext id=0 before=1 after=0 sequence=${sequence}`;
const key = (code: number, sequence: number) => `key type=input char=0 key=${code} sequence=${sequence}\n`;
const enter = (sequence: number) => key(1280, sequence);
/**
 * The extra bit must fall away under `KEY_MASK`: otherwise the key would count as a move, and be
 * sent again in the case "only text behind one".
 */
const backspace = (sequence: number) => key(1283 | 8192, sequence);
const left = (sequence: number) => key(1026, sequence);
const release = (sequence: number) => `key type=up char=0 key=0 sequence=${sequence}\n`;
const paste = new Blob(['paste mimetype=text/html\na']);
const sheet = 'setclientpart part=1';
const cut = 'vyx .vyx:Cut';

// A row holds its name, the newest number applied, what was sent, what goes out again and whether
// anything was dropped. With 1 applied, `text(1), text(2), cut` loses `text(1)`; `text(2)` has a
// higher number and so is missing, which proves that `cut` behind it hasn't arrived either.
test.each([
	['all that is newer', 2, [text(1), text(2), removal(3), left(4)], [removal(3), left(4)], false],
	['nothing when all has arrived', 2, [text(1), text(2)], [], false],
	['a command behind input that is missing', 1, [text(1), text(2), cut], [text(2), cut], false],
	['no command that may have arrived', 1, [text(1), cut], [], true],
	[
		'only text behind one',
		0,
		[cut, text(1), removal(2), enter(3), cut, backspace(4)],
		[text(1), enter(3)],
		true,
	],
	['all again from the next move on', 0, [cut, removal(1), left(2), removal(3)], [left(2), removal(3)], true],
	['no paste that may have arrived', 0, [paste, release(1), text(2)], [release(1), text(2)], true],
	['the choice of a sheet in any case', 1, [text(1), sheet, text(2)], [sheet, text(2)], false],
	['a paste behind input that is missing', 0, [text(1), paste], [text(1), paste], false],
])('sends again %s', (_case, newest, sent, again, dropped) => {
	const unanswered = new Unanswered();
	for (const message of sent) expect(unanswered.keep(message, true)).toBeDefined();
	unanswered.applied(newest);
	expect(unanswered.afterDrop()).toEqual({ again, dropped });
	// The line may break once more, before any of it has been answered.
	expect(unanswered.afterDrop()).toEqual({ again, dropped: false });
});

test('what had no line to leave on has not arrived', () => {
	const unanswered = new Unanswered();
	unanswered.keep(cut, false);
	expect(unanswered.afterDrop()).toEqual({ again: [cut], dropped: false });
	// The first call has marked it as sent, so now it may have arrived and is dropped.
	expect(unanswered.afterDrop()).toEqual({ again: [], dropped: true });
});

test('keeps no requests, no pointer that hovers, no text of a dialog, and no command whose result has come', () => {
	const unanswered = new Unanswered();
	const hover = 'mouse type=move x=1 y=1 count=1 buttons=0';
	for (const message of ['tilecombine part=0', 'useractive', hover, 'textinput id=7 text=a sequence=1']) {
		expect(unanswered.keep(message, true)).toBeUndefined();
	}
	unanswered.keep('vyx .vyx:Style?Name=a', true);
	unanswered.ran('.vyx:Copy');
	expect(unanswered.forget()).toBe(true);
	unanswered.keep('vyx .vyx:Style?Name=a', true);
	// Names are compared without arguments, so this answers `.vyx:Style?Name=a`.
	unanswered.ran('.vyx:Style');
	expect(unanswered.forget()).toBe(false);
});
