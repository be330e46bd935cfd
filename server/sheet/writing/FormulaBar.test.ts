/*
 * Tests the field above the sheet, where the contents of a cell are written. Keys, text and
 * selections go as client lines through the sheet's message handlers. The tests then read the last
 * text, selection and reference marks that the person was sent. Positions count UTF-16 units, and
 * a selection may run backwards.
 */
import { beforeEach, expect, test } from 'vitest';
import { type ReferenceMark, referenceMarks } from '../../../src/protocol/cells';
import { FORMULA_FIELD } from '../../../src/protocol/dialogs/formulaField';
import { dialogEvent, jsDialog, type WindowAction, WindowId } from '../../../src/protocol/dialogs/windows';
import { key, removeTextContext, textInput } from '../../../src/protocol/input';
import { VYXKey as K } from '../../../src/protocol/keys';
import { VYXModifier } from '../../../src/protocol/modifiers';
import { sheetMessages } from '../messages';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';

let document: SheetDocument;

/** Somebody who has opened the sheet. */
class Person {
	private readonly sent: string[] = [];
	private readonly view: SheetView = document.join(
		{ send: (line) => this.sent.push(line), sendBinary() {} },
		undefined,
	);

	private send(line: string): void {
		const word = /^\S*/.exec(line)![0];
		sheetMessages.findLast((handler) => handler.word === word)!.handle(this.view, line, new Uint8Array());
	}

	type(text: string): void {
		this.send(textInput.write({ id: '0', text }));
	}

	press(...keys: number[]): void {
		for (const code of keys) this.send(key.write({ type: 'input', char: 0, key: code }));
	}

	remove(before: number, after: number): void {
		this.send(removeTextContext.write({ id: '0', before, after }));
	}

	/** In the field: "startX;endX;startY;endY". */
	select(data: string): void {
		const event = { windowId: String(WindowId.Formulabar), id: FORMULA_FIELD, type: 'drawingarea' };
		// The field takes the focus first, then the selection is set in it.
		this.send(dialogEvent.write({ ...event, cmd: 'grab_focus', data: '' }));
		this.send(dialogEvent.write({ ...event, cmd: 'textselection', data }));
	}

	/** The text of the field, and what is selected in it. */
	get field(): string[] {
		// The latest line counts, as the field is sent again while somebody writes.
		const line = this.sent.findLast((sent) => sent.includes('"setText"'))!;
		const { data } = jsDialog.read(line) as WindowAction;
		return [data.text!, data.selection!];
	}

	get marks(): ReferenceMark[] {
		return referenceMarks.read(this.sent.findLast((sent) => sent.startsWith(referenceMarks.prefix))!).marks;
	}
}

beforeEach(() => {
	let number = 0;
	document = new SheetDocument('test', 'Name,Count\nTar,3\nTea,4\n', () => ++number);
});

test('a formula shows with its cells while it is written, and is changed in the middle', () => {
	const ada = new Person();
	// From A1 to C2, where the formula goes.
	ada.press(K.DOWN, K.RIGHT, K.RIGHT);
	ada.type('=SUM(B2,$B$3:B3,B2)&"B1"');
	expect(ada.field).toEqual(['=SUM(B2,$B$3:B3,B2)&"B1"', '24;24;0;0']);
	const [tar, tea, again] = ada.marks;
	// The second B2 gets a mark of its own, but the B1 in quotes is text and gets none.
	expect([tar.selection, tea.selection, again.selection, ada.marks.length]).toEqual([
		'5;7;0;0',
		'8;15;0;0',
		'16;18;0;0',
		3,
	]);
	expect([again.color, again.rectangle]).toEqual([tar.color, tar.rectangle]);
	expect(tea.color).not.toBe(tar.color);

	// Selects backwards from the end to 18, so the bracket typed next replaces `)&"B1"`.
	ada.select('24;18;0;0');
	ada.type(')');
	ada.press(K.LEFT, K.LEFT | VYXModifier.SHIFT);
	expect(ada.field).toEqual(['=SUM(B2,$B$3:B3,B2)', '18;17;0;0']);
	// Replaces the 2 of the last B2. The sum is now B2, B3 and B3 again: 3 + 4 + 4 = 11.
	ada.type('3');
	ada.press(K.RETURN);
	expect([document.sheets[0].shownAt({ column: 2, row: 1 }), ada.marks]).toEqual(['11', []]);
});

test('an emoji goes as a whole, though it is two units long', () => {
	const ada = new Person();
	ada.type('a😀b');
	ada.press(K.F2, K.LEFT, K.LEFT);
	// The text is four units long. The caret goes from 4 to 3, and then over both halves of the
	// emoji to 1.
	expect(ada.field[1]).toBe('1;1;0;0');
	// Asks for one unit after the caret, but half an emoji can't stay, so both go.
	ada.remove(0, 1);
	expect(ada.field).toEqual(['ab', '1;1;0;0']);
});

test('two people write in the same cell, and each letter stays where it was typed', () => {
	const [ada, ben] = [new Person(), new Person()];
	ada.type('tea');
	// Ben joins in the text that Ada is still writing, and puts his caret before it.
	ben.select('0;0;0;0');
	for (const letter of 'hot ') {
		ben.type(letter);
		ada.type('!');
	}
	// Each letter of Ben's moves Ada's caret on by one, so her marks still land at the end. His
	// own caret stays at 4, behind what he typed.
	expect([ada.field, ben.field]).toEqual([
		['hot tea!!!!', '11;11;0;0'],
		['hot tea!!!!', '4;4;0;0'],
	]);
});
