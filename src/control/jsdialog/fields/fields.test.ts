/*
 * Runs the fields in a real browser with real key presses, and checks both what they show and what
 * they report. Each test gets a fresh builder and parent, and the builder's callback collects
 * every report in `reported` as "id event value". Descriptions go in through `build`, or later
 * through `builder.updateWidget`; after an update a test has to await `settled` before it looks at
 * the page. Tests that depend on a language choose it before they build.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { LocaleService } from '../../../app/LocaleService';
import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { Keyboard } from '../../../map/handler/Keyboard';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { addWidgets } from '../builder/widgetTable';
import { firstWidgets } from '../widgets';
import { followCommandState } from './followCommandState';
import { fieldWidgets } from './widgets';

addWidgets(firstWidgets, fieldWidgets);

let builder: JSDialogBuilder;
let reported: string[];
let parent: HTMLElement;

beforeEach(() => {
	const { map } = createTestMap();
	// Ctrl with Home or End asks the keyboard for `_isCtrlKey`. The bare prototype has that method
	// without the constructor having run.
	map.keyboard = Object.create(Keyboard.prototype);
	app.layoutingService = new LayoutingService();
	app.localeService = new LocaleService();
	reported = [];
	builder = new JSDialogBuilder({
		map,
		cssClass: 'jsdialog',
		// The third argument is the container for a number field and the description for a text,
		// and both have an `id`.
		callback: (_type, event, { id }, data) => reported.push(`${id} ${event} ${data}`),
	});
	parent = document.createElement('div');
	document.body.append(parent);
	// Vitest runs a returned function after each test, so no field stays in the page for the next
	// one.
	return () => parent.remove();
});

/**
 * Resolves when the layouting queue has run dry. Checked earlier, the page could still show the
 * state before the update.
 */
const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));

/**
 * The id comes first, so that `data` may bring its own. Gives the first input only.
 */
function build(data: WidgetJSON): HTMLInputElement {
	builder.build(parent, [{ id: 'field', ...data }]);
	return parent.querySelector('input')!;
}

// Language, description, text at first, text after ArrowUp, and the value reported, which has "."
// and "-" in every language. `digits` counts only from the first step on: 2 shows as "2", then as
// "3.00", and is sent as 3. With a maximum of 10, 9.5 + 1 ends at 10. An empty field steps from 0.
test.each<[string, WidgetJSON, string, string, string]>([
	['de', { type: 'spinfield', text: '2.5 cm' }, '2,5 cm', '3,5 cm', '3.5'],
	['sv', { type: 'metricfield', value: -5, unit: 'degree' }, '\u22125°', '\u22124°', '-4'],
	['en', { type: 'metricfield', value: '1.23', step: 0.05, unit: ':' }, '1.23', '1.28', '1.28'],
	['en', { type: 'metricfield', value: 2, digits: 2 }, '2', '3.00', '3'],
	['en', { type: 'spinfield', text: '9.5', max: 10 }, '9.5', '10', '10'],
	['en', { type: 'formattedfield', value: 50, text: '50%' }, '50%', '51%', '51'],
	['en', { type: 'formattedfield', value: 12, text: '12 pt' }, '12 pt', '13 pt', '13'],
	['en', { type: 'spinfield', text: '' }, '', '1', '1'],
])('in "%s" %j shows %s, and %s after a step', async (language, data, shown, next, sent) => {
	// Has to come before `build`, which already writes the number with the signs of the language.
	app.UI.language.fromURL = language;
	const field = build(data);
	expect(field.value).toBe(shown);
	field.focus();
	await userEvent.keyboard('{ArrowUp}');
	expect(field.value).toBe(next);
	// Without a callback of their own, metric and formatted fields report each change twice, under
	// two names.
	const events = data.type === 'spinfield' ? ['change'] : ['change', 'value'];
	expect(reported).toEqual(events.map((event) => `field ${event} ${sent}`));
});

// 15 mm are 15 * 1 / 10 = 1.5 cm, and 1.5 in are 1.5 * 25.4 / 10 = 3.81 cm. In the last row the
// "x" is refused, as no known unit begins with it, and "2 cm" remains.
test.each([
	['15 mm', '1.5'],
	['1,5in', '3.81'],
	['2 xcm', '2'],
])('"%s" in a field for centimetres is %s', async (typed, sent) => {
	app.UI.language.fromURL = 'de';
	const field = build({ type: 'spinfield', text: '4 cm' });
	// The first letter typed then replaces the whole "4 cm".
	field.select();
	await userEvent.keyboard(`${typed}{Enter}`);
	expect(reported).toEqual([`field change ${sent}`]);
});

test('only a number can be typed, also over a selected one', async () => {
	app.UI.language.fromURL = 'de';
	const field = build({ type: 'spinfield', text: '-3', min: -100, max: 100 });
	field.focus();
	field.select();
	// The old minus is selected and so doesn't count: a new one may be typed. The "a", the second
	// comma and the last minus are refused, which leaves "-1,5".
	await userEvent.keyboard('-a1,,5-{Enter}');
	expect(field.value).toBe('-1,5');
	expect(reported).toEqual(['field change -1.5']);
	// Some keyboards have only one of the two signs.
	field.select();
	await userEvent.keyboard('3.25{Enter}');
	expect([field.value, reported.at(-1)]).toEqual(['3,25', 'field change 3.25']);
	field.select();
	await userEvent.keyboard('500{Enter}');
	// The field keeps the 500 that was typed, while the report is held to the maximum of 100.
	expect([field.value, reported.at(-1)]).toEqual(['500', 'field change 100']);
	await userEvent.keyboard('{Control>}{Home}{/Control}');
	expect([field.value, reported.at(-1)]).toEqual(['-100', 'field change -100']);
	field.blur();
	expect(reported.at(-1)).toBe('field focus_out -100');
});

test('an update brings its value, but not over what somebody types', async () => {
	// Gives the input that stands in the page after the update, which may be another element than
	// before.
	const update = async (text: string, more = {}) => {
		builder.updateWidget(parent, { type: 'spinfield', id: 'field', text, ...more });
		await settled();
		return parent.querySelector('input')!;
	};
	const first = build({ type: 'spinfield', text: '1 cm' });
	await userEvent.click(first);
	await userEvent.keyboard('{ArrowUp}');
	const second = await update('8 cm');
	// The step has ended with a change event, so the field no longer counts as typed in: it takes
	// the new text although it has the focus.
	expect([document.activeElement, second.value]).toEqual([first, '8 cm']);

	second.select();
	// No change event follows these keys, so "12" is still being typed, with the caret at 1.
	await userEvent.keyboard('12{ArrowLeft}');
	await update('9 cm');
	expect([document.activeElement, second.value, second.selectionStart]).toEqual([first, '12', 1]);
	// What is more than a value makes a new field.
	const third = await update('9 cm', { max: 20 });
	expect(third).not.toBe(first);
	// The new element takes over the focus, the unfinished text and the caret.
	expect([document.activeElement, third.value, third.selectionStart]).toEqual([third, '12', 1]);
	expect(reported).toEqual(['field change 2']);
	third.blur();
	// The typed 12 is still owed after the exchange of the elements: leaving the field reports it,
	// and then the leaving itself.
	expect(reported.slice(1)).toEqual(['field change 12', 'field focus_out 12']);
});

test('what is around fields hands on what is new in them', async () => {
	const rows = (name: string, height: string): WidgetJSON => ({
		type: 'grid',
		id: 'rows',
		children: [
			{ type: 'edit', id: 'name', text: name, top: 0 },
			{
				type: 'container',
				id: 'size',
				top: 1,
				children: [
					{ type: 'metricfield', id: 'height', value: height, unit: 'cm' },
					{ type: 'listbox', id: 'side', entries: ['Left', 'Right'], selectedEntries: [] },
				],
			},
		],
	});
	builder.build(parent, [rows('a', '1')]);
	const [name, height] = parent.querySelectorAll('input');
	const side = parent.querySelector('select')!;
	// With no selected entry given, the list shows none, where a plain select would begin with its
	// first option.
	expect(side.selectedIndex).toBe(-1);
	await userEvent.click(name);
	await userEvent.keyboard('b');
	builder.updateWidget(parent, rows('c', '2'));
	await settled();
	// The same three elements have to remain, however deep they are nested; a new one would lose
	// what is typed.
	expect([...parent.querySelectorAll('input, select')]).toEqual([name, height, side]);
	expect([document.activeElement, name.value, height.value]).toEqual([name, 'ab', '2 cm']);
	name.blur();
	expect(reported).toEqual(['name change ab']);
});

test('of radio buttons that stand together one is on', async () => {
	const radio = (id: string, top: number, checked = false): WidgetJSON => {
		return { type: 'radiobutton', id, text: id, top, checked };
	};
	const sides = { type: 'grid', id: 'sides', children: [radio('left', 0, true), radio('right', 1)] };
	const every = {
		type: 'container',
		id: 'every',
		top: 1,
		children: [radio('some', 0), { type: 'edit', id: 'n' }],
	};
	const pages = { type: 'grid', id: 'pages', children: [radio('all', 0, true), every] };
	builder.build(parent, [{ type: 'container', id: 'both', children: [sides, pages] }]);
	await settled();
	const checked = () =>
		Array.from(parent.querySelectorAll('input:checked'), ({ id }) => id.replace('-input', ''));
	expect(checked()).toEqual(['left', 'all']);
	parent.querySelector<HTMLElement>('#some-input')!.click();
	// "some" turns off "all" although it lies one container deeper, while "left" in the other grid
	// stays on.
	expect(checked()).toEqual(['left', 'some']);
});

test('quick steps are not undone by the answers to the first of them', () => {
	// Replaces `Date` too, from which `followCommandState` learns how old the last sent value is.
	vi.useFakeTimers();
	const shown: string[] = [];
	const sent = followCommandState(builder, parent, '.vyx:Width', (state) => shown.push(state));
	const answer = (state: string) => app.map.fire('commandstatechanged', { commandName: '.vyx:Width', state });
	for (const value of [1, 2, 3]) sent(value);
	// 1 and 2 are older than the last value sent and are passed over. 3 is the last one and shows;
	// 7 was never sent, so it comes from elsewhere and shows too.
	for (const state of ['1', '2', '3', '7']) answer(state);
	for (const value of [2, 4]) sent(value);
	// Longer than the 1500 ms an answer may take: the 2 that follows no longer counts as an old
	// answer.
	vi.advanceTimersByTime(2000);
	answer('2');
	// Stands before the check, so that a failure leaves no false clock to later tests.
	vi.useRealTimers();
	expect(shown).toEqual(['3', '7', '2']);
});

test('a longer text tells of itself and of the caret, and its other forms show markup only when it is meant', async () => {
	// Building the field with `html` sanitizes at once and can't wait for the loading.
	await QFUtil.loadSanitizer();
	const fields: WidgetJSON[] = [
		{ id: 'area', text: 'one\ntwo' },
		{ id: 'rich', contenteditable: true, html: '<b>bold</b><script>0</script>' },
		{ id: 'paragraph', cursor: 'false', text: '<b>\r\nline' },
	].map((field) => ({ type: 'multilineedit', ...field }));
	builder.build(parent, fields);
	const [area, rich, paragraph] = parent.children as unknown as HTMLElement[];
	expect([rich.innerHTML, paragraph.textContent]).toEqual(['<b>bold</b>', '<b>\nline']);

	area.focus();
	(area as HTMLTextAreaElement).setSelectionRange(7, 7);
	await userEvent.keyboard('!');
	await expect.poll(() => reported).toEqual(['area change one\ntwo!', 'area textselection 4;4;1;1']);
	await userEvent.keyboard('{ArrowLeft}');
	// Gives a timer for the selection time to run, to show that an arrow key starts none.
	await new Promise((done) => setTimeout(done));
	expect(reported.slice(2)).toEqual(['area change one\ntwo!']);
});

test('a calendar opens at its date, and ends with one chosen day', async () => {
	app.UI.language.fromURL = 'de';
	builder.build(parent, [{ type: 'calendar', id: 'date', year: 2024, month: 2, day: 29 }]);
	// The calendar draws itself later, in a shadow root that a search from outside doesn't enter.
	await expect.poll(() => parent.querySelector('calendar-month')?.shadowRoot?.textContent).toContain('29');
	const month = parent.querySelector('calendar-month')!.shadowRoot!;
	const days = [...month.querySelectorAll('button')];
	expect(month.querySelector('[aria-pressed="true"]')?.textContent?.trim()).toBe('29');
	// Compares the whole text, as 15 and 25 contain a 5 too.
	days.find(({ textContent }) => textContent.trim() === '5')!.click();
	expect(reported.at(-1)).toBe('date selectdate 02/05/2024');
	expect(parent.querySelector('#date')!.children).toHaveLength(0);
});
