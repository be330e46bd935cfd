/*
 * Runs the engine's rich text field in a real browser and compares what it sends and shows. A new
 * page, layouting service and builder stand ready before each test, and the builder's callback
 * collects the events in "sent" as lines of id, event and data. The tests play the engine's part:
 * "build" creates a field from a model, and "update" hands it a newer one and waits until the
 * layouting tasks are done. Events from the keyboard, the mouse and the focus then show when the
 * engine hears of something, and when the field keeps its own selection against an answer.
 */
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { EditEngineModel } from '../../../protocol/dialogs/richTexts';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import { customWidgets, registerCustomWidgetHandler } from '../../jsdialog/builder/customWidgets';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../../jsdialog/builder/widgetTable';
import { editEngine, focusEditEngineHoldingFocus } from './RichTextField';

// Done once for the whole module, before a test builds anything: "describe" below asks for the
// same type and name.
addWidgets(customWidgets);
registerCustomWidgetHandler('editengine', editEngine);

let builder: JSDialogBuilder;
let dialog: HTMLElement;
let sent: string[];

/** "map" is the document, and "bold" a button of the bar above it. */
beforeEach(() => {
	const { map } = createTestMap();
	document.body.innerHTML =
		'<header id="toolbar-wrapper"><button id="bold">Bold</button></header>' +
		'<main id="main-document-content"><input id="map"></main><div class="jsdialog-window"></div>';
	dialog = document.querySelector('.jsdialog-window')!;
	// "update" waits for this queue to drain, so it must be there before a field is built, and
	// hold nothing from the test before.
	app.layoutingService = new LayoutingService();
	sent = [];
	builder = new JSDialogBuilder({
		map,
		cssClass: 'jsdialog',
		callback: (_type, event, { id }, data) => sent.push(`${id} ${event} ${data}`),
	});
});

const describe = (id: string, data: EditEngineModel) => ({
	type: 'customwidget',
	name: 'editengine',
	id,
	data,
});

function build(id: string, data: EditEngineModel = { paragraphs: [{ text: 'one two' }] }): HTMLElement {
	builder.build(dialog, [describe(id, data)]);
	return document.getElementById(id)!;
}

/**
 * The page may be compared only after this resolves, because the queue of layouting tasks has to
 * run empty first.
 */
async function update(id: string, data: EditEngineModel): Promise<void> {
	builder.updateWidget(dialog, describe(id, data));
	await new Promise<void>((done) => app.layoutingService.onDrain(done));
}

/**
 * The expected line is compared as text, so the order of the properties counts too. A key that
 * writes no character has a charCode of 0.
 */
const key = (keyCode: number, charCode = 0) => `a key ${JSON.stringify({ keyCode, charCode, repeat: 0 })}`;
/**
 * With two arguments both ends fall together: caretAt(0, 7) is a caret, while caretAt(0, 0, 0, 7)
 * selects seven letters.
 */
const caretAt = (startPara: number, startIndex: number, endPara = startPara, endIndex = startIndex) => ({
	startPara,
	startIndex,
	endPara,
	endIndex,
});

// Each row has the browser's event and what the engine should get. The charCode is a whole code
// point, so a letter of two units arrives as one number. AltGr reports Ctrl and Alt as pressed,
// yet the engine gets the plain key with its character, and the Meta key counts as Ctrl. The rows
// with an empty list are left to the browser.
test.each<[string, KeyboardEventInit, string[]]>([
	['a letter', { key: 'a', keyCode: 65 }, [key(VYXKey.A, 97)]],
	[
		'AltGr',
		{ key: '@', keyCode: 81, ctrlKey: true, altKey: true, modifierAltGraph: true },
		[key(VYXKey.Q, 64)],
	],
	['a letter of two units', { key: '𞤀', keyCode: 65 }, [key(VYXKey.A, 0x1e900)]],
	['a shortcut', { key: 'b', keyCode: 66, metaKey: true }, [key(VYXKey.B | VYXModifier.CTRL)]],
	['Shift and Tab', { key: 'Tab', keyCode: 9, shiftKey: true }, [key(VYXKey.TAB | VYXModifier.SHIFT)]],
	['copying', { key: 'C', keyCode: 67, ctrlKey: true }, []],
	['pasting as text', { key: 'V', keyCode: 86, ctrlKey: true, shiftKey: true }, []],
	['an input method', { key: 'Process', keyCode: 229 }, []],
	['Shift alone', { key: 'Shift', keyCode: 16, shiftKey: true }, []],
])('the engine gets %s', (_name, init, events) => {
	const field = build('a');
	const event = new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init });
	field.dispatchEvent(event);
	// The browser's own action is stopped exactly when something was sent. For copying and pasting
	// it has to go on, or no clipboard event would follow.
	expect([sent, event.defaultPrevented]).toEqual([events, events.length > 0]);
});

// Input that comes without a keydown, such as from a screen keyboard, a drop or a correction. Line
// breaks and deletions become keys, and text is sent as text. A row with an empty list sends
// nothing, but the browser is still kept from changing the field.
test.each<[string, InputEventInit & { text?: string }, string[]]>([
	['insertText', { data: 'ab' }, ['a text {"text":"ab"}']],
	['insertParagraph', {}, [key(VYXKey.RETURN)]],
	['insertLineBreak', {}, [key(VYXKey.RETURN | VYXModifier.SHIFT)]],
	['insertFromDrop', { text: 'new' }, ['a text {"text":"new"}']],
	['insertReplacementText', { text: '' }, []],
	['deleteWordBackward', {}, [key(VYXKey.BACKSPACE)]],
	['deleteContentForward', {}, [key(VYXKey.DELETE)]],
	['historyUndo', {}, []],
])('without a key, "%s" reaches it too', (inputType, { text, ...init }, events) => {
	const field = build('a');
	// Compared with undefined, since an empty text is a case of its own: it arrives with a
	// transfer that holds nothing.
	const dataTransfer = text === undefined ? undefined : new DataTransfer();
	dataTransfer?.setData('text/plain', text!);
	const input = () =>
		field.dispatchEvent(
			new InputEvent('beforeinput', { cancelable: true, inputType, dataTransfer, ...init }),
		);
	// dispatchEvent returns false for an event whose default was prevented.
	expect(input()).toBe(false);
	expect(sent).toEqual(events);

	// What a browser adds to a key that was sent.
	field.dispatchEvent(new KeyboardEvent('keydown', { key: 'x', keyCode: 88 }));
	// Drops what the keydown itself sent, so that the second input has to add nothing: otherwise
	// the letter would reach the engine twice.
	sent = [];
	input();
	expect(sent).toEqual([]);
});

test('the engine edits one text at a time, until people go on in the document', async () => {
	const [a, b] = [build('a'), build('b')];
	const bold = document.getElementById('bold')!;
	// Empties the list and keeps the events without data, here focus and blur: "a focus {}"
	// becomes "a focus". Selections that a click reports are passed over.
	const takeEvents = () =>
		sent
			.splice(0)
			.filter((event) => event.endsWith(' {}'))
			.map((event) => event.slice(0, -3));
	await userEvent.click(a);
	expect(takeEvents()).toEqual(['a focus']);
	// A button of the bar takes the focus, but the engine hears of no blur, as the button is to
	// work on this text. The field can then be given the focus back.
	bold.focus();
	expect([takeEvents(), focusEditEngineHoldingFocus(), document.activeElement]).toEqual([[], true, a]);
	await userEvent.click(b);
	expect(takeEvents()).toEqual(['a blur', 'b focus']);

	// It keeps the focus where it is, as the page's canvas does.
	document.getElementById('map')!.addEventListener('mousedown', (event) => event.preventDefault());
	// The press alone must end the editing, because with its default prevented no focus moves and
	// no blur event would tell of it.
	await userEvent.click(document.getElementById('map')!);
	expect([takeEvents(), focusEditEngineHoldingFocus()]).toEqual([['b blur'], false]);

	// A field that goes away while it is held must not be focused later. Neither way of leaving
	// sends a blur. The second round puts the removed field back first.
	for (const leave of [() => a.remove(), () => builder.end()]) {
		dialog.append(a);
		a.focus();
		bold.focus();
		leave();
		expect([takeEvents(), focusEditEngineHoldingFocus()]).toEqual([['a focus'], false]);
	}
});

test('an update changes the text under the caret, and marks what a button works on', async () => {
	const field = build('a', { readOnly: true });
	field.focus();
	// A field that is read only does not tell the engine of its focus. The update below lifts that
	// while the focus is there, and only then is it sent.
	expect(sent).toEqual([]);
	const paragraphs = [{ text: '' }, { text: 'three four', runs: [{ start: 0, end: 10, bold: true }] }];
	// Paragraph 7 and index 99 do not exist and stand for the end of the last paragraph, so the
	// selection runs from 6 to 10 in "three four".
	await update('a', { paragraphs, selection: caretAt(1, 6, 7, 99) });
	expect(document.getElementById('a')).toBe(field);
	expect(sent).toEqual(['a focus {}']);
	expect(getSelection()!.toString()).toBe('four');

	document.getElementById('bold')!.focus();
	await update('a', { paragraphs, selection: caretAt(1, 0, 1, 5) });
	// With the focus on the button the page has no selection of its own, so the highlight marks
	// the letters 0 to 5. Once the field is focused again, the two change places.
	const [marked] = CSS.highlights.get('editengine-menu-selection')!;
	expect([String(marked), getSelection()!.rangeCount]).toEqual(['three', 0]);
	field.focus();
	expect([getSelection()!.toString(), CSS.highlights.size]).toEqual(['three', 0]);
	expect(sent).toEqual(['a focus {}']);
});

test('what the pointer selects outlives an update during the press, which shows after it', async () => {
	const field = build('a');
	await userEvent.click(field);
	await update('a', { paragraphs: [{ text: 'one two' }], selection: caretAt(0, 7) });
	sent = [];
	field.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
	// Stands in for what a drag selects: everything from before the first child of the paragraph
	// to behind it.
	getSelection()!.setBaseAndExtent(field.firstElementChild!, 0, field.firstElementChild!, 1);
	// Arrives while the button is down, so neither its text nor its caret may show yet.
	await update('a', { paragraphs: [{ text: 'one twos' }], selection: caretAt(0, 3) });
	expect(getSelection()!.toString()).toBe('one two');
	field.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }));
	await new Promise<void>((done) => app.layoutingService.onDrain(done));
	expect(sent).toEqual([`a selection ${JSON.stringify(caretAt(0, 0, 0, 7))}`]);
	// After the release the newer text is drawn, but the selection remains the seven letters just
	// reported, not the caret at 3.
	expect([field.textContent, getSelection()!.toString()]).toEqual(['one twos', 'one two']);
	// So it does the answer to an earlier click, which comes after it.
	await update('a', { paragraphs: [{ text: 'one twos' }], selection: caretAt(0, 3) });
	expect(getSelection()!.toString()).toBe('one two');
	// The first answer repeats what was reported, which settles it. From then on the engine's
	// selection counts again, and the second one is followed.
	for (const selection of [caretAt(0, 0, 0, 7), caretAt(0, 0, 0, 3)])
		await update('a', { paragraphs: [{ text: 'one twos' }], selection });
	expect(getSelection()!.toString()).toBe('one');
});

test('a paragraph shows its formats, and counts its letters without its bullet', () => {
	const field = build('a', {
		lockedBy: 7,
		paragraphs: [
			{
				text: 'a<b>',
				bulletText: '•',
				depth: 2,
				size: 15,
				runs: [
					{ start: 0, end: 1, underline: 'wave', strikeout: true, color: '#ff0000' },
					{ start: 1, end: 4, spellError: true },
				],
			},
		],
	});
	const [paragraph] = field.children as HTMLCollectionOf<HTMLElement>;
	const { marginLeft, fontSize } = getComputedStyle(paragraph);
	// Two levels of 24 make 48px, and 15pt are 20px. The text comes back with its angle brackets,
	// as letters and not as an element, and without the bullet.
	expect([paragraph.textContent, marginLeft, fontSize]).toEqual(['a<b>', '48px', '20px']);
	const { textDecorationLine, textDecorationStyle, color } = getComputedStyle(paragraph.firstElementChild!);
	expect([textDecorationLine, textDecorationStyle]).toEqual(['underline line-through', 'wavy']);
	expect(color).toBe('rgb(255, 0, 0)');
	// The mark is an element inside the run's own span, and covers just the letters 1 to 4.
	expect(paragraph.querySelector('[aria-invalid="spelling"]')!.textContent).toBe('<b>');
	expect(field.dataset.lockedBy).toBe('Another user is editing');
});
