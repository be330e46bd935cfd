/*
 * Two tests send key messages through handlers and record what comes out. The first builds a
 * handler from command names and a real text document, so that keys the text uses itself compete
 * with the shortcuts. The second puts recording handlers behind `withOwnKeys` and checks which key
 * or command reaches them for a view in another language.
 */
import { expect, test } from 'vitest';
import { key, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { readPlain, writePlain } from '../text/copying/html';
import { TextDocument } from '../text/TextDocument';
import { on } from './handler';
import { withOwnKeys } from './ownKeys';
import { keysAndShortcuts } from './shortcuts';

test('a key runs the command whose shortcut it is, unless the text itself has a use for it', () => {
	const run: string[] = [];
	const names = [
		'TrackChanges',
		'LeftPara',
		'SpacePara1',
		'GotoPage',
		'SelectAll',
		'ResetAttributes',
		'Grow',
	];
	const { handle } = keysAndShortcuts(names.map((name) => [`.vyx:${name}`, () => run.push(name)]));
	const document = new TextDocument('test', readPlain('one'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	const { CTRL, SHIFT } = VYXModifier;
	const { A, C, L, M, NUM1, DELETE } = VYXKey;
	for (const code of [
		C | CTRL | SHIFT,
		L | CTRL,
		NUM1 | CTRL,
		M | CTRL,
		// As clients send the closing bracket.
		221 | CTRL,
		A | CTRL,
		DELETE,
	]) {
		handle(view, key.write({ type: 'input', char: 0, key: code }), new Uint8Array());
	}
	expect(run).toEqual(['TrackChanges', 'LeftPara', 'ResetAttributes', 'Grow']);
	// Ctrl+A and Delete were used up by `pressKey`: one selected "one", the other removed it, so
	// the text is empty and SelectAll was not run.
	expect(writePlain(document.text.paragraphs)).toBe('');
});

test('in another language a command has its key of there, and its English one has lost it', () => {
	const taken: string[] = [];
	const handlers = [
		on(key, (_view, message) => taken.push(`key ${message.key}`)),
		on(vyx, (_view, { command }) => taken.push(command)),
	];
	const { handle } = withOwnKeys('text', new Map(handlers.map((handler) => [handler.word, handler]))).get(
		'key',
	)!;
	const document = new TextDocument('test', readPlain('one'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	// The handlers were wrapped before this view existed, so the language has to be looked up at
	// each press.
	view.language = 'de-CH';
	const { CTRL, SHIFT } = VYXModifier;
	const { B, F, I, J, M, LEFT } = VYXKey;
	const press = (code: number) =>
		handle(view, key.write({ type: 'input', char: 0, key: code }), new Uint8Array());
	// Bold, justified, nothing, an indent that no English key makes, and a key that isn't for commands.
	for (const code of [F | CTRL | SHIFT, B | CTRL, I | CTRL, M | CTRL, LEFT]) press(code);
	// Five presses give six entries, because Ctrl+M sends its command and then still passes on an
	// empty key 0.
	expect(taken).toEqual([
		`key ${B | CTRL}`,
		`key ${J | CTRL}`,
		'key 0',
		'.vyx:IncrementIndent',
		'key 0',
		`key ${LEFT}`,
	]);
});
