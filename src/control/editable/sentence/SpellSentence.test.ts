/*
 * Types, pastes, drops and composes in the spelling sentence in a real browser, and compares the
 * edits that the engine would get. The field never applies an edit itself, so its text stays the
 * same until "answer" plays the engine and sends a new model. Every test begins with "Helo wrold"
 * and its first four letters selected, which is why a first edit often covers 0 to 4. What is sent
 * gathers in "events", and "takeEvents" empties it, so that each comparison sees only what is new.
 */
import { beforeEach, expect, test } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { SpellSentenceModel } from '../../../protocol/dialogs/sentences';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { WidgetElement } from '../../jsdialog/builder/widgetTypes';
import { getFlatSelection, setFlatCaret } from '../offsets';
import { spellSentence } from './SpellSentence';

let field: WidgetElement;
let beside: HTMLInputElement;
let events: string[];

beforeEach(() => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	events = [];
	const builder = new JSDialogBuilder({
		map,
		cssClass: 'jsdialog',
		// An edit becomes its name and its values joined by commas, as in "edit 0,4,H,insertText".
		// The values stand in the order in which the field wrote them.
		callback: (_type, event, _object, data) =>
			events.push(`${event} ${Object.values(JSON.parse(`${data}`))}`),
	});
	beside = document.createElement('input');
	const window = document.createElement('div');
	window.append(beside);
	document.body.replaceChildren(window);
	spellSentence(window, { type: 'customwidget', id: 'sentence' }, builder);
	field = window.querySelector<HTMLElement>('#sentence')!;
	answer({ text: 'Helo wrold', selection: { start: 0, end: 4 } });
});

const takeEvents = () => events.splice(0);
const answer = (data: SpellSentenceModel) => field.onEditEngineUpdate!({ type: 'customwidget', data });

/** An event as browsers make it, with text that comes from elsewhere. */
function bring(type: 'paste' | 'insertFromDrop' | 'insertReplacementText', text: string): void {
	const data = new DataTransfer();
	data.setData('text/plain', text);
	const common = { bubbles: true, cancelable: true };
	const event =
		type === 'paste'
			? new ClipboardEvent(type, { ...common, clipboardData: data })
			: new InputEvent('beforeinput', { ...common, inputType: type, dataTransfer: data });
	field.dispatchEvent(event);
	// Holds even where nothing is sent, as the browser must not put the text in by itself.
	expect(event.defaultPrevented).toBe(true);
}

test('what is selected is replaced once, and fast typists go on behind it', async () => {
	field.focus();
	// No answer arrives in between, so the positions are the field's own reckoning: "H" replaces 0
	// to 4 and leaves the caret at 1, "y" moves it to 2, Backspace back to 1, "i" and the line
	// break on to 3, where Delete leaves it.
	await userEvent.keyboard('Hy{Backspace}i{Enter}{Delete}');
	expect(takeEvents()).toEqual([
		'edit 0,4,H,insertText',
		'edit 1,1,y,insertText',
		'edit 2,2,,deleteContentBackward',
		'edit 1,1,i,insertText',
		'edit 2,2,\n,insertText',
		'edit 3,3,,deleteContentForward',
	]);
	expect(field.textContent).toBe('Helo wrold');
});

test('while people type, a caret that comes back is old, and a selection is not', async () => {
	field.focus();
	await userEvent.keyboard('abc');
	// The caret at 1 answers the first letter only, while the field is already at 3. It must
	// arrive soon after the typing, or it would count as new.
	answer({ text: 'a wrold', selection: { start: 1, end: 1 } });
	expect(getFlatSelection(field)).toEqual({ start: 3, end: 3 });
	answer({ text: 'abc wrold', selection: { start: 4, end: 9 } });
	await userEvent.keyboard('d');
	expect(takeEvents().at(-1)).toBe('edit 4,9,d,insertText');
});

test('text from elsewhere takes the place of all that is selected, and without text nothing goes', async () => {
	field.focus();
	await userEvent.keyboard('{Control>}a{/Control}');
	// Selecting with Ctrl and A sends nothing by itself, so the paste tells the engine first what
	// it replaces. The second paste goes behind the two letters of the first.
	bring('paste', 'Hi');
	bring('paste', '!');
	expect(takeEvents()).toEqual(['selection 0,10', 'paste Hi', 'selection 2,2', 'paste !']);
	setFlatCaret(field, 5, 10);
	bring('insertReplacementText', '');
	bring('insertReplacementText', 'world');
	// The browser brings the focus along.
	beside.focus();
	// A drop counts as a press of the mouse. The focus that comes next then leaves the page's
	// selection alone, where it would otherwise restore the field's own.
	field.dispatchEvent(new DragEvent('drop'));
	setFlatCaret(field, 10, 10);
	bring('insertFromDrop', '!');
	expect(takeEvents()).toEqual(['edit 5,10,world,insertText', 'edit 10,10,!,insertText']);
	const drag = new DragEvent('dragstart', { bubbles: true, cancelable: true });
	field.dispatchEvent(drag);
	expect(drag.defaultPrevented).toBe(true);
});

test('an input method sends its text at the end, and answers wait for it', async () => {
	field.focus();
	// Composes through the browser's debugging protocol, as plain key presses start no input
	// method. An empty text gives the composition up.
	const compose = (text: string) => {
		const { length } = text;
		return cdp().send('Input.imeSetComposition', {
			text,
			selectionStart: length,
			selectionEnd: length,
		} as never);
	};
	await compose('k');
	// Kept but not drawn, since new elements would break off the composition.
	answer({ text: 'late', selection: { start: 0, end: 0 } });
	await compose('か');
	await cdp().send('Input.insertText', { text: '蚊' } as never);
	await userEvent.keyboard('!');
	expect(takeEvents()).toEqual(['edit 0,4,蚊,insertText', 'edit 1,1,!,insertText']);
	// Given up, this one sends no edit. Its end is also what finally draws the answer that has
	// waited since the first.
	await compose('k');
	await compose('');
	expect(takeEvents()).toEqual([]);
	expect(field.textContent).toBe('late');
});

test('the engine hears where people go, and the focus stays where they are', async () => {
	field.focus();
	await userEvent.keyboard('{End}{Shift>}{Home}{/Shift}');
	expect(takeEvents()).toEqual(['selection 10,10', 'selection 0,10']);
	beside.focus();
	answer({ text: 'Hello wrold', selection: { start: 6, end: 11 } });
	// The new selection is only remembered. Setting it on the page now would pull the focus out of
	// the other field, so it waits for the focus below.
	expect(document.activeElement).toBe(beside);
	field.focus();
	expect(getFlatSelection(field)).toEqual({ start: 6, end: 11 });
	await userEvent.dblClick(field, { position: { x: 15, y: 15 } });
	// Polled, because the selection is reported in a layouting task after the release.
	await expect.poll(takeEvents).toEqual(['selection 0,5']);
});

test('errors are marked, and the one under review has the colour of the engine', () => {
	answer({
		text: 'Helo wrold',
		runs: [
			{ start: 0, end: 4, error: true, active: true },
			{ start: 4, end: 5 },
			{ start: 5, end: 10, error: true },
		],
		spellColor: 'rgb(200, 0, 0)',
	});
	const errors = [...field.querySelectorAll<HTMLElement>('.ui-spell-error')];
	expect(errors.map(({ textContent }) => textContent)).toEqual(['Helo', 'wrold']);
	// Both errors have the class, but only the active one is announced as invalid.
	expect(errors.map(({ ariaInvalid }) => ariaInvalid)).toEqual(['spelling', null]);
	expect(errors[0].style.color).toBe('rgb(200, 0, 0)');
});
