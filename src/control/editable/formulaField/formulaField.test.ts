/*
 * Runs the formula field in a browser, with `setText` in the part of the server and a list that
 * collects what the field reports. What is selected is read from the layer below the characters,
 * which `runs` turns into a short string. Real mouse input is used where the browser itself has to
 * place the caret or hit a handle.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { realMouse } from '../../../../test/realMouse';
import { createTestMap } from '../../../../test/testMap';
import { app } from '../../../core/app';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { type FormulaFieldElement, formulabarEdit } from './formulaField';
import '../../../dom/theme.css';

let field: FormulaFieldElement;
let reported: string[];
let build: () => void;

/** Runs of the text below the characters: selected ones in brackets, the caret as "|". */
const runs = () =>
	[...field.querySelectorAll('.ui-custom-textarea-cursor-layer > *')]
		.map((run) => {
			// A line break shows as "/", also the one that ends the text. The class must be
			// exactly "cursor": a caret that a press has hidden would come out in brackets.
			if (run.tagName === 'BR') return '/';
			return run.className === 'cursor' ? '|' : run.className ? `[${run.textContent}]` : run.textContent;
		})
		.join('');
/**
 * Line breaks count as well, so an index here is that of the child in the layer.
 */
const characters = () => [
	...field.querySelectorAll<HTMLElement>(
		'.ui-custom-textarea-text-layer > span, .ui-custom-textarea-text-layer > br',
	),
];
const coloured = () =>
	characters()
		.filter(({ style }) => style.length)
		.map(({ textContent }) => textContent)
		.join('');

beforeEach(() => {
	const { map } = createTestMap();
	map.initTextInput('text');
	map._permission = 'edit';
	Object.assign(app.socket, { outbox: { isTypingDue: false } });
	app.activeDocument = { mouseControl: { flushPendingClick() {} } } as never;
	reported = [];
	const builder = new JSDialogBuilder({
		map,
		cssClass: 'formulabar',
		// Without data, `join` leaves a space at the end, which `trim` removes.
		callback: (_type, event, _object, data) => reported.push([event, data].join(' ').trim()),
	});
	// Kept as a function because the constructor decides about handles, and a test may need to
	// change the mode first.
	build = () => {
		const parent = document.createElement('div');
		document.body.append(parent);
		formulabarEdit(parent, { type: 'formulabaredit', id: 'field' }, builder);
		field = parent.querySelector('#field')!;
	};
	build();
});

test.each([
	['', [0, 0, 0, 0], '|/'],
	['one two', [5, 2, 0, 0], 'on|[e t]wo/'],
	['one\ntwo', [2, 3, 0, 1], 'on[e]/[two]|/'],
	['one', [1, 1, 4, 4], 'one/'],
])('%j shows what is selected from %j', (text, selection, shown) => {
	field.setText(text, selection);
	expect(runs()).toBe(shown);
});

test('marks colour the characters that they contain, the first of them where there are two', () => {
	field.setText('=A1+😀B2', '3;3;0;0'.split(';'));
	const mark = (selection: string | undefined, color: string) => ({
		selection,
		color,
		rectangle: '',
		part: 0,
	});
	// Columns count UTF-16 units and the end is excluded. The emoji takes 4 and 5, so 2 to 7
	// covers "1+😀B". The mark without a selection is dropped.
	field.setReferenceMarks([mark('1;3;0;0', 'ff0000'), mark('2;7;0;0', '00ff00'), mark(undefined, '0000ff')]);
	expect(coloured()).toBe('A1+😀B2'.slice(0, -1));
	expect(characters()[2].style.getPropertyValue('--reference')).toBe('#ff0000');
	// New text means new elements; the field has to colour them from the marks it keeps.
	field.setText('=A1', [0, 0, 0, 0]);
	expect(coloured()).toBe('A1');
	field.setReferenceMarks([]);
	expect(coloured()).toBe('');
});

test('the caret is in sight wherever it stands in a text that is longer than the field', async () => {
	field.style.width = '120px';
	const isInSight = () => {
		const [caret, sight] = [field.querySelector('.cursor')!, field].map((element) =>
			element.getBoundingClientRect(),
		);
		return caret.height > 0 && caret.top >= sight.top && caret.bottom <= sight.bottom;
	};
	const text = 'word '.repeat(40);
	// From the end back to the start, so the field must scroll down and then up.
	for (const place of [text.length, 100, 0]) {
		field.setText(text, [place, place, 0, 0]);
		await expect.poll(isInSight).toBe(true);
	}
});

test('what is selected with the mouse goes to the server once, whatever comes meanwhile', async () => {
	field.setText('a😀bcd', [0, 0, 0, 0]);
	const before = (letter: number) => {
		const { x, y } = characters()[letter].getBoundingClientRect();
		// One pixel into the letter, so that the browser puts its caret before it.
		return { x: x + 1, y: y + 5 };
	};
	const outside = { x: before(2).x, y: before(2).y + 200 };
	await realMouse({ type: 'mousePressed', ...before(4), buttons: 1 });
	await realMouse({ type: 'mouseMoved', ...before(2), buttons: 1 });
	// Comes during the press and is held back, so there are still five characters, not six.
	field.setText('a😀bcde', [7, 7, 0, 0]);
	expect(characters()).toHaveLength(5);
	await realMouse({ type: 'mouseReleased', ...before(2) });
	// One `grab_focus` is from the press, the other from handing over. "d" begins at column 5 and
	// "b" at 3, as the emoji counts two. The selection of the page wins over the late 7.
	expect(reported).toEqual(['grab_focus', 'grab_focus', 'textselection 5;3;0;0']);
	expect([runs(), app.map.hasFocus()]).toEqual(['a😀|[bc]de/', true]);

	reported = [];
	field.setReadOnly(true);
	// `setReadOnly` doesn't change whether a press counts: for that, the field asks the map.
	app.map._permission = 'readonly';
	await realMouse({ type: 'mousePressed', ...before(1), buttons: 1 });
	await realMouse({ type: 'mouseReleased', ...outside });
	expect(reported).toEqual([]);
});

test('a finger moves each end of the selection by its handle, or puts it back beside the text', async () => {
	// This one was built for a desktop and has no handles.
	field.parentElement!.remove();
	vi.spyOn(window.mode, 'isDesktop').mockReturnValue(false);
	build();
	field.setText('aaaaaa', [2, 4, 0, 0]);
	const drag = async (end: string, letter: number, down = 0) => {
		const { x, y } = field.querySelector(`.ui-custom-textarea-handle.${end}`)!.getBoundingClientRect();
		// Into the letter.
		const width = 0.8 * characters()[0].offsetWidth;
		await realMouse({ type: 'mousePressed', x: x + 12, y: y + 12, buttons: 1 });
		await realMouse({ type: 'mouseMoved', x: x + 12 + letter * width, y: y + 12 + down, buttons: 1 });
		await realMouse({ type: 'mouseReleased', x: x + 12 + letter * width, y: y + 12 + down });
	};
	// The end goes from 4 to 4.8 letters, into the fifth, which then belongs to the selection: 5.
	// The start goes from 2 to 0.4, into the first: 0. The last drag ends where no letter is and
	// reports nothing.
	await drag('end', 1);
	await drag('start', -2);
	await drag('start', 1, 300);
	expect(reported).toEqual(['textselection 2;5;0;0', 'textselection 0;5;0;0']);
	expect(runs()).toBe('[aaaaa]|a/');
	vi.restoreAllMocks();
});
