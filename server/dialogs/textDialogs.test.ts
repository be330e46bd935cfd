/*
 * Drives the dialogs of a text document without a page: events go straight to `onEvent`, and the
 * stored text shows what they did. `open` makes the document and one person's view of it, and
 * `event` builds what a page would send. Each test compares the result of `write`, so the stored
 * form is part of what is checked.
 */
import { expect, test } from 'vitest';
import { readStored } from '../text/files/stored';
import type { PageView } from '../text/pageSetup';
import { TextDocument } from '../text/TextDocument';
import { ChangesDialog } from './ChangesDialog';
import { FieldDialog } from './FieldDialog';
import { TableDialog } from './TableDialog';

function open(stored: string) {
	// What the document sends to this person is dropped.
	const document = new TextDocument('test', readStored(stored), () => 1);
	return { document, view: document.join({ send() {}, sendBinary() {} }, 'Ada') as PageView };
}
const event = (id: string, cmd: string, data = '') => ({ windowId: '1', id, cmd, data, type: '' });

test('recorded changes are chosen in their list, and accepted or rejected there', () => {
	const { document, view } = open('one<ins> two</ins>,<del> three</del>,<ins> four</ins>');
	const dialog = new ChangesDialog(view);
	dialog.open();
	dialog.onEvent(event('changes', 'select', '2'));
	// `one two,` takes up offsets 0 to 8 and ` three` the next six, so the second change is the
	// deletion from 8 to 14.
	expect(view.selection).toEqual({ from: { paragraph: 0, offset: 8 }, to: { paragraph: 0, offset: 14 } });
	dialog.onEvent(event('accept', 'click'));
	// The dialog must hear of the change before the next click. Accepting took out ` three`;
	// rejecting now takes out ` two`, and ` four` stays marked.
	dialog.onDocumentChange();
	dialog.onEvent(event('reject', 'click'));
	expect(document.write()).toBe('one,,<ins> four</ins>\n');
	dialog.onEvent(event('accept-all', 'click'));
	expect(document.write()).toBe('one,, four\n');
});

test('a field is written at the caret', () => {
	const { document, view } = open('');
	const dialog = new FieldDialog(view);
	dialog.onEvent(event('fields', 'select', '2'));
	dialog.onEvent(event('insert', 'click'));
	dialog.onEvent(event('fields', 'activate', '3'));
	// The second field is the name of the document, the third the name of the person.
	expect(document.write()).toBe('testAda\n');
});

test('a table is told how it looks', () => {
	const { view } = open('<p columns=2>a\tb');
	const dialog = new TableDialog(view);
	dialog.onEvent(event('field-0', 'selected', '1;Blue'));
	dialog.onEvent(event('field-1', 'selected', '2;Right'));
	// Of the two columns only the first becomes `r`.
	expect(view.document.write()).toBe('<p ground=10274047 columns=2 alignments=r->a\tb\n');
});
