/*
 * Turns one stored text into another while a caret follows the edits, then undoes that single
 * edit. Both sides are compared in their stored form, so formats count as well as letters.
 */
import { expect, test } from 'vitest';
import { readStored, writeStored } from '../files/stored';
import { TextModel } from '../TextModel';
import { replaceText } from './replacing';

test.each([
	['# One\nTwo\nThree\n', '# One\nTwo\nThree\n'],
	['# One\nTwo\nThree\n', '# One\nTwo and a <b>half</b>\nThree\n'],
	['# One\nTwo\nThree\n', '# One\nThree\n'],
	['# One\nThree\n', '# One\nTwo\nThree\n'],
	['Two\n', 'One\nTwo\n'],
	['One\nTwo\n', 'Two\n'],
	['One\nOne\n', 'One\n'],
	['One\n', 'One\nOne\nOne\n'],
	['# One\n', 'One\n'],
	['One 😀\n', 'One 😁\n'],
	['One\nTwo\n', '\n'],
	['\n', '# One\n<i>Two</i>\n'],
])('%j becomes %j, and an undo takes that back', (before, after) => {
	const text = new TextModel(readStored(before));
	const caret = { paragraph: 0, offset: before.startsWith('# One') ? 1 : 0 };
	text.followers.add(caret);
	const edit = {};
	replaceText(edit, text, readStored(after));
	expect(writeStored(text.paragraphs)).toBe(writeStored(readStored(after)));
	// Where `Two` goes, the removal begins at the end of the heading. That is behind the caret,
	// which therefore must not move.
	if (before.startsWith('# One') && after.startsWith('# One'))
		expect(caret).toEqual({ paragraph: 0, offset: 1 });
	text.setUndone(edit, true);
	expect(writeStored(text.paragraphs)).toBe(writeStored(readStored(before)));
});
