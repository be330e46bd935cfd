import { expect, test } from 'vitest';
import { key } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { readPlain, writePlain } from '../text/html';
import { TextDocument } from '../text/TextDocument';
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
	const { A, C, L, M, NUM1, BRACKETRIGHT, DELETE } = VYXKey;
	for (const code of [
		C | CTRL | SHIFT,
		L | CTRL,
		NUM1 | CTRL,
		M | CTRL,
		BRACKETRIGHT | CTRL,
		A | CTRL,
		DELETE,
	]) {
		handle(view, key.write({ type: 'input', char: 0, key: code }), new Uint8Array());
	}
	expect(run).toEqual(['TrackChanges', 'LeftPara', 'ResetAttributes', 'Grow']);
	expect(writePlain(document.text.paragraphs)).toBe('');
});
