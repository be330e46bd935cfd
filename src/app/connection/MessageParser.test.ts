/*
 * Checks that a message survives being split into tokens and joined again, and that values, engine
 * commands and hovers are read from those tokens. Edits return new text, so each result is parsed
 * afresh where it is read back.
 */
import { expect, test } from 'vitest';
import { MessageParser } from './MessageParser';

// A new token goes before the line feed, an old one is replaced where it stands, and a double
// space survives as an empty token.
test.each([
	['key type=input char=0 key=1280\n', 5, 'key type=input char=0 key=1280 sequence=5\n'],
	['textinput id=0 text=a sequence=5 more', 6, 'textinput id=0 text=a sequence=6 more'],
	['mouse  x=1', 7, 'mouse  x=1 sequence=7'],
])('stamps %j with %i', (message, sequence, stamped) => {
	expect(new MessageParser(message).with('sequence', sequence)).toBe(stamped);
	expect(new MessageParser(stamped).sequence).toBe(sequence);
});

test('takes a token out and leaves the rest as it was', () => {
	expect(new MessageParser('key sequence=5 key=1\n').without('sequence')).toBe('key key=1\n');
	expect(new MessageParser('key  key=1 \n').without('sequence')).toBe('key  key=1 \n');
});

test.each([
	['before=2', 2],
	['before=0', 0],
	['before=-1', undefined],
	['before=1.5', undefined],
	['before=', undefined],
	['beforehand=2', undefined],
])('reads the count in "%s" as %s', (token, count) => {
	// An empty value has to be caught before the conversion, because Number('') is 0 and would
	// pass as a count.
	expect(new MessageParser(`removetextcontext id=0 ${token}`).count('before')).toBe(count);
});

test.each([
	['vyx .vyx:Undo', '.vyx:Undo', undefined],
	['vyx .vyx:ChangeTheme {"a b": {}}', '.vyx:ChangeTheme', '{"a b": {}}'],
	['commandvalues command=.vyx:ViewAnnotations', '.vyx:ViewAnnotations', undefined],
])('finds the engine command of "%s"', (message, command, json) => {
	// The JSON is cut from the message at its first brace, since splitting at spaces would break
	// the key "a b".
	expect(new MessageParser(message).vyx).toEqual({ command, json });
});

test.each(['vyx', 'commandvalues', 'key key=.vyx:Undo'])('finds no engine command in "%s"', (message) => {
	expect(new MessageParser(message).vyx).toBeUndefined();
});

test.each([
	['mouse type=move x=1 y=1 buttons=0', true],
	['mouse type=move x=1 y=1 buttons=1', false],
	['mouse type=buttonup x=1 y=1 buttons=0', false],
	['key type=move buttons=0', false],
])('"%s" is a hover: %s', (message, isHover) => {
	expect(new MessageParser(message).isHover).toBe(isHover);
});
