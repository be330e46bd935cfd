/*
 * Checks that the fields of a paragraph dialog limit their input and convert it to the person's
 * unit. Both tests join a document, send widget events straight to the dialog and compare the text
 * as it is stored.
 */
import { expect, test } from 'vitest';
import { readStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import { ParagraphDialog } from './ParagraphDialog';

test('a field takes no more than it says, so that it is there again when the text is opened', () => {
	const document = new TextDocument('test', readStored('one\n'), () => 1);
	const dialog = new ParagraphDialog(document.join({ send() {}, sendBinary() {} }, 'Ada'));
	const set = (field: number, cmd: string, data: string) =>
		dialog.onEvent({ windowId: '1', id: `field-${field}`, cmd, data, type: '' });
	// 600 is cut to the limit of 500, which is stored as 10000; uncut it would be 12000.
	set(2, 'value', '600');
	// Place 9 leaves no trace in the expected text.
	set(1, 'selected', '9');
	expect(document.write()).toBe('<p above=10000>one\n');
});

test('dialogs measure as the rulers of the person do', () => {
	const document = new TextDocument('test', readStored('one\n'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, 'Ada');
	// The same 1 is an inch for the first language, 2540 hundredths of a millimetre, and a
	// centimetre for the second, 1000.
	for (const [language, indent] of [
		['en-US', 2540],
		['en-GB', 1000],
	] as const) {
		view.language = language;
		new ParagraphDialog(view).onEvent({ windowId: '1', id: 'field-4', cmd: 'value', data: '1', type: '' });
		expect(document.write()).toBe(`<p left=${indent}>one\n`);
	}
});
