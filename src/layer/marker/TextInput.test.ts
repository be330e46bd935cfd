/*
 * Types into the hidden element through the browser itself, with `userEvent` for keys and `cdp`
 * for input methods, and compares the messages that come out. They collect in `sent`, which is
 * shared by the setup, the stubs and the tests. `changes` empties it while reading, so each
 * expectation covers only what came since the one before.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import type { DocumentView } from '../../map/DocumentView';

let map: DocumentView;
let sent: (string | Blob)[];

beforeEach(() => {
	({ map, sent } = createTestMap());
	// With this, `_followMyCursor` returns early and needs no user list.
	addTestLayer(map, { _viewFollowsOwnCursor: () => true });
	app.activeDocument = { mouseControl: { flushPendingClick: () => sent.push('flush') } } as never;
	map.keyboard = { pressEnter: (shift: boolean) => sent.push(shift ? 'line' : 'Enter') } as never;
	map.initTextInput('text');
	map.setPermission('edit');
	map.focus();
	// Drops what the setup itself has sent. The array is emptied in place, as the test map goes on
	// writing to it.
	sent.length = 0;
});

/** "a" for a typed letter, "-2" for two characters taken away before the caret and "+1" for one behind it. */
function changes(): string[] {
	return sent
		.splice(0)
		.map(String)
		.filter((line) => line !== 'flush')
		.map((line) => {
			// Only window 0 is shortened. A message for another window comes back whole, which the
			// form control test relies on.
			const [, text] = /^textinput id=0 text=(\S+) sequence=\d+$/.exec(line) ?? [];
			if (text) return decodeURIComponent(text);
			const [, before, after] =
				/^removetextcontext id=0 before=(\d+) after=(\d+) sequence=\d+$/.exec(line) ?? [];
			// A count of 0 is left out, and two counts are joined by a comma: before=2 after=1
			// gives "-2,+1".
			if (before) return [-before || '', +after && `+${after}`].filter(Boolean).join();
			return line;
		});
}

type Composed = [text: string, committed?: 'committed'];

/** What an input method does to the text that it composes. */
async function compose(...steps: Composed[]): Promise<void> {
	for (const [text, committed] of steps) {
		const place = { selectionStart: text.length, selectionEnd: text.length };
		if (committed) await cdp().send('Input.insertText', { text } as never);
		else await cdp().send('Input.imeSetComposition', { text, ...place } as never);
	}
}

test('a letter is one message, behind a click that still waits', async () => {
	await userEvent.keyboard('a');
	// `_onBeforeInput` sends the letter and notes it in `_typed`, so the `input` event that
	// follows finds no difference and sends no second message.
	expect(sent).toEqual(['flush', 'textinput id=0 text=a sequence=1']);
});

test('the browser undoes in the document only while people write there', () => {
	const undoOrRedo = vi.fn();
	map.keyboard = { undoOrRedo } as never;
	const input = document.activeElement!;
	const undo = () => input.dispatchEvent(new InputEvent('beforeinput', { inputType: 'historyUndo' }));
	undo();
	expect(undoOrRedo.mock.calls).toEqual([[true]]);
	const field = document.createElement('input');
	document.body.append(field);
	field.focus();
	// The event still reaches the text area, but the focus is in the other field, so `hasFocus`
	// stops the call.
	undo();
	expect(undoOrRedo).toHaveBeenCalledOnce();
});

test('what is typed and deleted reaches the server, once and in order', async () => {
	await userEvent.keyboard('Ab  c');
	expect(changes()).toEqual(['A', 'b', ' ', ' ', 'c']);
	// Further back than it was typed
	await userEvent.keyboard('{Backspace>7/}');
	// Five come from the typed text. The last two take the blank at the start, which `_reset` puts
	// back each time, so the next Backspace has something to take.
	expect(changes()).toEqual(Array(7).fill('-1'));
	await userEvent.keyboard('{Delete}{Delete}x{Enter}{Shift>}{Enter}{/Shift}y');
	expect(changes()).toEqual(['+1', '+1', 'x', 'Enter', 'line', 'y']);
	await compose(['\u00a0', 'committed']);
	await userEvent.keyboard('{Delete}');
	expect(changes()).toEqual(['\u00a0', '+1']);
});

// Each step is compared with the one before: "n" to "ni" adds only "i", while "你" shares nothing
// with "ni" and so takes two away first. Committing what already stands there sends nothing. The
// family is several code points long, yet counts as one removal.
test.each<[string, Composed[], string[]]>([
	['a word chosen for its sounds', [['n'], ['ni'], ['你', 'committed']], ['n', 'i', '-2', '你']],
	['a dead key', [['´'], ['é', 'committed']], ['´', '-1', 'é']],
	['a syllable that grows', [['ㅎ'], ['하'], ['한'], ['한', 'committed']], ['ㅎ', '-1', '하', '-1', '한']],
	['a composition that is given up', [['ka'], ['']], ['ka', '-2']],
	['a family, which is one character', [['👨‍👩‍👧'], ['x', 'committed']], ['👨‍👩‍👧', '-1', 'x']],
])('%s', async (_, steps, expected) => {
	await compose(...steps);
	expect(changes()).toEqual(expected);
});

test('a composition goes on in a cell, where the caret shows only after the first letter', async () => {
	const { style } = map._textInput._textArea;
	style.height = '0px';
	await compose(['n']);
	style.height = '17px';
	await compose(['ni'], ['你', 'committed']);
	expect(changes()).toEqual(['n', 'i', '-2', '你']);
});

test('a corrected word replaces its letters, as long as the caret stays with them', async () => {
	await userEvent.keyboard('in teh');
	changes();
	const text = map._textInput._textArea.firstChild as Text;
	const at = text.data.indexOf('teh');
	getSelection()?.setBaseAndExtent(text, at, text, at + 3);
	document.execCommand('insertText', false, 'the');
	// "teh" and "the" share their "t", so only the two letters behind it are replaced.
	expect(changes()).toEqual(['-2', 'he']);

	map._textInput._emptyArea();
	expect(map._textInput._textArea.textContent).toBe(' \u2008');
	await userEvent.keyboard('a');
	expect(changes()).toEqual(['a']);
});

test('what is written behind the end takes nothing from the document', async () => {
	// Offset 2 is behind both blanks, where the browser then writes after `END`.
	const behindEnd = () => getSelection()?.collapse(map._textInput._textArea.firstChild, 2);
	behindEnd();
	await userEvent.keyboard('ab');
	behindEnd();
	// While composing, `_sendChange` leaves the caret behind the end, since a `_reset` would
	// replace the text under the input method. It follows once the composition is over.
	await compose(['ㅎ'], ['하'], ['하', 'committed']);
	await userEvent.keyboard('c');
	expect(changes()).toEqual(['a', 'b', 'ㅎ', '-1', '하', 'c']);
});

test('a long text is forgotten between two words', async () => {
	await compose(['x'.repeat(600), 'committed']);
	await userEvent.keyboard('y');
	// The 600 letters, the "y" and the two blanks around them. The text is over the limit, but is
	// kept until a blank ends the word.
	expect(map._textInput._textArea.textContent).toHaveLength(603);
	await userEvent.keyboard(' z');
	expect(changes().slice(1)).toEqual(['y', ' ', 'z']);
	expect(map._textInput._textArea.textContent).toBe(' z\u2008');
});

test('a caret that an on-screen keyboard put before everything goes back to its place', async () => {
	Browser.mobile = true;
	try {
		const misplace = () => getSelection()?.collapse(map._textInput._textArea.firstChild, 0);
		misplace();
		await userEvent.keyboard('{Backspace}{Backspace}');
		// The first Backspace is sent from `_onBeforeInput`. The browser then deletes the start
		// blank as well, and `_ignoreNextBackspace` keeps that from counting twice.
		expect(changes()).toEqual(['-1', '-1']);
		misplace();
		await userEvent.keyboard('ab');
		expect(changes()).toEqual(['a', 'b']);
	} finally {
		Browser.mobile = false;
	}
});

test('on a phone the keyboard opens when it is asked for, and not with the focus alone', () => {
	vi.spyOn(window.mode, 'isDesktop').mockReturnValue(false);
	const accepts = (acceptInput?: boolean) => {
		map.focus(acceptInput);
		return map.canAcceptKeyboardInput();
	};
	map.blur();
	// The second call asks for the keyboard. The third leaves it as it is, because the element
	// already has the focus.
	expect([accepts(), accepts(true), accepts()]).toEqual([false, true, true]);
	map.blur();
	expect(accepts()).toBe(false);
});

test('a view that only reads keeps the focus and takes no text', async () => {
	map.setPermission('readonly');
	const area = map._textInput._textArea;
	expect([area.hasAttribute('disabled'), area.contentEditable, area.ariaDisabled]).toEqual([
		true,
		'false',
		'true',
	]);
	await userEvent.keyboard('a{Backspace}');
	expect(changes()).toEqual([]);
	expect(map.hasFocus()).toBe(true);

	map.setPermission('edit');
	expect([area.hasAttribute('disabled'), area.contentEditable, area.ariaDisabled]).toEqual([
		false,
		'true',
		null,
	]);
	await userEvent.keyboard('a');
	expect(changes()).toEqual(['a']);
});

test('a form control that holds the caret gets what is typed', async () => {
	app.file.textCursor.formWindow = 12;
	await userEvent.keyboard('a{Backspace}');
	// `formWindow` goes before the map's own window id, and both kinds of message share one
	// sequence.
	expect(changes()).toEqual([
		'textinput id=12 text=a sequence=1',
		'removetextcontext id=12 before=1 after=0 sequence=2',
	]);
});
