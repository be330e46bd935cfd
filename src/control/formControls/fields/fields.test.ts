/*
 * Checks what the fields let in while someone types, by mask and by kind. The first table runs
 * single edits through the pure mask function, with text and selection written as one string. The
 * second test sends composition and focus events to a real input, to see that the listeners use
 * the same function and report a change once. The last table tries characters one at a time
 * against the kinds of fields.
 */
import { expect, test } from 'vitest';
import type { FormControl } from '../../../protocol/vectors/formControls';
import { takesCharacter } from './characters';
import { editByMask, typeByMask } from './masks';

/**
 * Two digits, a fixed hyphen, two digits: place 2 can neither be typed over nor deleted by itself.
 */
const TICKET = ['NNLNN', '__-__'] as const;

// In the row with AAA the ß stays small, since its capital would be two characters long, and the
// emoji is refused because it takes two places.
test.each([
	// Masks, what stands there with its selection between bars, the edit, and what comes of it
	[TICKET, '||__-__', 'insertText', '12345', '12-34||'],
	[TICKET, '12-34||', 'deleteContentBackward', '', '12-3||_'],
	[TICKET, '12-||__', 'deleteContentBackward', '', '1||_-__'],
	[TICKET, '||__-__', 'deleteContentBackward', '', '||__-__'],
	[TICKET, '12||-34', 'deleteContentForward', '', '12-||_4'],
	[TICKET, '12||-__', 'insertText', '-', '12-||__'],
	[TICKET, '12||-__', 'insertText', 'x', '12-||__'],
	[TICKET, '|12-34|', 'insertText', 'x', '|12-34|'],
	[TICKET, '1|2-3|4', 'deleteContentBackward', '', '1||_-_4'],
	[TICKET, '||', 'insertFromPaste', '9 9', '99-||__'],
	[['AAA', ''], '||   ', 'insertText', 'aß😀c', 'AßC||'],
	[['cxL', '.'], '||', 'insertText', 'é ', 'é  ||'],
])(
	'by the masks %j, "%s" becomes with %s "%s": "%s"',
	([editMask, literalMask], before, type, typed, after) => {
		// The bars mark the selection: "1|2-3|4" gives the value "12-34" with a selection from 1
		// to 4. Two bars side by side are a caret.
		const [left, selected, right] = before.split('|');
		const start = left.length;
		const text = { value: left + selected + right, start, end: start + selected.length };
		const { value, start: from, end: to } = editByMask(editMask, literalMask, text, type, typed);
		expect(`${value.slice(0, from)}|${value.slice(from, to)}|${value.slice(to)}`).toBe(after);
	},
);

test('what an input method composes goes in as one edit, and a changed text is told once', () => {
	const input = document.createElement('input');
	input.value = '__-__';
	document.body.append(input);
	typeByMask(input, ...TICKET);
	let changes = 0;
	input.addEventListener('change', () => changes++);
	input.focus();
	input.setSelectionRange(0, 0);
	input.dispatchEvent(new CompositionEvent('compositionstart'));
	// This text must vanish: the edit starts from what was noted when the composition began, and
	// puts in just the composed "12".
	input.value = 'written freely';
	input.dispatchEvent(new CompositionEvent('compositionend', { data: '12' }));
	expect(input.value).toBe('12-__');
	// Leaving the field reports the change, which also makes the new text the one to compare with.
	// The second visit alters nothing and so stays silent.
	input.blur();
	input.focus();
	input.blur();
	expect(changes).toBe(1);
	input.remove();
});

test.each<[Partial<FormControl>, taken: string, refused: string]>([
	[{ kind: 'numericField' }, "1,5 -3.:;'/", 'a€é'],
	[{ kind: 'numericField', text: '5 km' }, '7km', 'x'],
	[{ kind: 'currencyField' }, '12€$', 'E'],
	[{ kind: 'dateField' }, '3 Mai é', '€_'],
])('%j takes "%s", and none of "%s"', (model, taken, refused) => {
	const takes = (character: string) => takesCharacter({ type: 'formControl', ...model }, character);
	// Comparing lists rather than a yes or no makes a failure name the characters at fault.
	expect([...taken].filter((character) => !takes(character))).toEqual([]);
	expect([...refused].filter(takes)).toEqual([]);
});
