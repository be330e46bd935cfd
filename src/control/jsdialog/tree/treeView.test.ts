/*
 * Builds lists with a real JSDialogBuilder in a browser, works them with keys, clicks and drags,
 * and compares the page and the reported events with what is expected. The tests play the server
 * themselves, by calling `onSelect` or `onReeditCell` on the list or by handing the builder a
 * changed description. Layout work is put off, so they wait for `settled` before they look at what
 * depends on it. `takeEvents` empties the record, so a check covers what was reported since the
 * one before. A few tests call the functions of `description` directly, without a page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { TreeViewEntry, TreeViewJSON } from '../../../protocol/dialogs/trees';
import { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { addWidgets } from '../builder/widgetTable';
import type { WidgetElement } from '../builder/widgetTypes';
import { TypeAhead } from '../focus/TypeAhead';
import { kindOf, preprocessColumnData, TreeViewHasSearchField } from './description';
import { treeWidgets } from './treeView';

addWidgets(treeWidgets);

let builder: JSDialogBuilder;
/**
 * Hides the global `window` in this module; the lists are built into this element.
 */
let window: HTMLElement;
let events: unknown[];

beforeEach(() => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	events = [];
	builder = new JSDialogBuilder({
		map,
		cssClass: 'jsdialog',
		// Keeps the event and its data, so that tests can compare plain pairs.
		callback: (_type, event, _object, data) => events.push([event, data]),
	});
	window = document.createElement('div');
	document.body.append(window);
});

/**
 * `more` comes last and can therefore replace the text or the columns as well.
 */
const entry = (row: number, text: string, more: Partial<TreeViewEntry> = {}): TreeViewEntry => ({
	row,
	text,
	columns: [{ text }],
	...more,
});
const fruits = ['Apple', 'Avocado', 'Banana'].map((name, row) => entry(row, name));
const numbers = Array.from({ length: 3000 }, (_, row) => entry(row, `Number ${row}`));

function describe(entries: TreeViewEntry[], more: Partial<TreeViewJSON> = {}): TreeViewJSON {
	// Cloned because `fruits` and `numbers` are shared between tests, while `preprocessColumnData`
	// changes entries in place.
	return { type: 'treelistbox', id: 'list', entries: structuredClone(entries), ...more };
}

function show(entries: TreeViewEntry[], more: Partial<TreeViewJSON> = {}): WidgetElement {
	builder.build(window, [describe(entries, more)]);
	// Looked up by the id from `describe`, so `more` must not bring another one.
	return document.getElementById('list')!;
}

const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
const focused = () => document.activeElement!.id;
const press = (keys: string) => userEvent.keyboard(keys);
const takeEvents = () => events.splice(0);

test.each<[string, Partial<TreeViewJSON>, string]>([
	['texts', { entries: fruits }, 'listbox'],
	['texts with checkboxes', { entries: [entry(0, 'a', { state: true }), entry(1, 'b')] }, 'grid'],
	['links', { entries: [{ row: 0, columns: [{ text: 'a', link: 'b:c' }] }] }, 'grid'],
	['headings', { entries: fruits, headers: [{ text: 'Fruit' }] }, 'grid'],
	['children', { entries: [entry(0, 'a', { children: fruits })] }, 'treegrid'],
	['children in the navigator', { id: 'Navigator1', entries: [entry(0, 'a', { children: fruits })] }, 'tree'],
	['what it says itself', { entries: fruits, role: 'tree' }, 'tree'],
])('a list of %s', (_content, data, role) => {
	// A role in the data wins over what the entries suggest: the last case has the same entries as
	// the first, which comes out as a listbox.
	expect(kindOf({ type: 'treelistbox', ...data }).role).toBe(role);
});

test('only long lists of texts have a search field', () => {
	// The limit lies between 25 and 26 entries. The other two cases have 26 as well, so it is the
	// flag or the id that takes the field away.
	const has = (count: number, more = {}) => TreeViewHasSearchField(describe(numbers.slice(0, count), more));
	expect([has(25), has(26), has(26, { noSearchField: true }), has(26, { id: 'check_list_box' })]).toEqual([
		false,
		true,
		false,
		false,
	]);
});

test('a short entry has its text in the column of texts', () => {
	const entries = [
		{ row: 0, columns: [{ collapsed: 'a.svg' }, { text: 'a' }, { text: 'b' }] },
		{ row: 1, columns: [{ text: 'c' }] },
		{ row: 2, columns: [{ separator: true }] },
	];
	preprocessColumnData(entries);
	// The lone `c` moves to index 1, where the first entry has its first text, and is padded to
	// three cells. The separator is left with none.
	expect(entries.slice(1).map(({ columns }) => columns)).toEqual([
		[{ text: '' }, { text: 'c' }, { text: '' }],
		[],
	]);
});

test('the arrows and typed letters lead the focus, and the server selects', async () => {
	const list = show(fruits);
	document.getElementById('list_0')!.focus();
	// On a busy machine, letters in a row would count as begun anew.
	const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now());
	await press('a');
	expect(focused()).toBe('list_1');
	await press('a');
	expect(focused()).toBe('list_1');
	clock.mockRestore();
	await press('{ArrowDown}{ArrowDown}{ArrowUp}');
	// The first letter goes on from Apple to Avocado, row 1; the second stays there and reports
	// nothing. ArrowDown gives 2, the next one is at the end and reports nothing, and ArrowUp
	// gives 1.
	expect(takeEvents()).toEqual([
		['select', 1],
		['select', 2],
		['select', 1],
	]);
	expect(list.querySelector('.selected')).toBeNull();

	// The answers to the first two choices come when people are further on.
	list.onSelect!(1);
	list.onSelect!(2);
	expect([focused(), list.querySelector('.selected')]).toEqual(['list_1', null]);
	// The awaited choices were 1, 2, 1. The first answer left 2, 1 and the second left 1, so both
	// were passed over. This one leaves none, and so it selects.
	list.onSelect!(1);
	expect(list.querySelector('.selected')!.id).toBe('list_1');
	// Nobody has asked for row 0, and no choice is awaited any more, so it is selected at once.
	// The focus goes along because it was on a row.
	list.onSelect!(0);
	expect(focused()).toBe('list_0');
});

test('a tree opens and closes by keys, and tells in which order things happen', async () => {
	show([entry(0, 'a', { collapsed: true, children: [entry(1, 'b')] }), entry(2, 'c')]);
	document.getElementById('list_0')!.focus();
	await press('{Enter}');
	expect(takeEvents()).toEqual([
		['activate', 0],
		['expand', 0],
		['select', 0],
	]);
	await press('{ArrowRight}{ArrowLeft}{ArrowLeft}{ArrowDown}');
	// ArrowRight in the open row goes to its child, 1. ArrowLeft goes back to the parent, and the
	// next one closes it, which reports the row once more. ArrowDown then skips the hidden child
	// and reaches 2.
	expect(takeEvents()).toEqual([
		['select', 1],
		['select', 0],
		['collapse', 0],
		['select', 0],
		['select', 2],
	]);
});

test('an update leaves people where they were in a long list', async () => {
	const list = show(numbers);
	await settled();
	// There are 3000 rows, but only those near the view have their cells.
	expect(list.querySelectorAll('.ui-treeview-cell').length).toBeLessThan(100);
	const search = document.getElementById('list-search-input') as HTMLInputElement;
	search.focus();
	await press('er 29');
	// `er 29` fits the numbers that begin with 29: 29 itself, 290 to 299 and 2900 to 2999, so 1 +
	// 10 + 100 = 111. Polled, since the list is filtered a little after the typing.
	await expect.poll(() => list.querySelectorAll('.ui-treeview-entry:not(.hidden)').length).toBe(111);
	// In the midst of the text, as a caret at its end could also come from setting the value anew.
	search.setSelectionRange(2, 2);
	list.scrollTop = 500;
	builder.updateWidget(window, describe([...numbers, entry(3000, 'Number 29 again')]));
	await settled();

	expect(document.getElementById('list')).toBe(list);
	expect(list.scrollTop).toBe(500);
	// The added row fits the search too, so the filter has to be applied to it as well: 111 + 1.
	expect(list.querySelectorAll('.ui-treeview-entry:not(.hidden)').length).toBe(112);
	expect(document.activeElement).toMatchObject({ id: search.id, value: 'er 29', selectionStart: 2 });
	await press('{ArrowDown}{End}');
	expect(focused()).toBe('list_3000');
	// A row far down gets its cells when the focus comes to it, since `_setTabStops` fills it
	// first.
	expect(document.activeElement!.textContent).toBe('Number 29 again');
});

test('what was searched for is chosen in place of a row that is hidden then', async () => {
	show(numbers.map((each, row) => (row ? each : { ...each, selected: true })));
	const search = document.getElementById('list-search-input') as HTMLInputElement;
	search.focus();
	// Faster than the list is filtered.
	search.value = 'er 29';
	search.dispatchEvent(new Event('input'));
	await press('{ArrowDown}');
	// Row 0 was selected but doesn't fit the search, so the key leads to the first row that does.
	expect(focused()).toBe('list_29');
	expect(takeEvents()[0]).toEqual(['select', 29]);
});

test('the rows of a tree stay as people have them while the server changes some', async () => {
	// The children of row 0 are numbered from 10 by their place, so another name at the same place
	// is a change to the same row. `isOn` applies to them and to row 1.
	const tree = (name: string, isOn: boolean, ...names: string[]) => [
		entry(0, 'a', { state: false, children: names.map((text, at) => entry(10 + at, text, { state: isOn })) }),
		entry(1, name, { state: isOn, children: [entry(20, 'inner')] }),
	];
	const list = show(tree('b', false, 'c', 'd'));
	// Takes in the rows of closed groups too, so the children of `a` are still listed after it is
	// closed.
	const shown = () =>
		Array.from(document.querySelectorAll('.ui-treeview-entry'), (row) => row.textContent).join();
	// Looked up afresh each time, because an update may put another element in its place.
	const box = (row: number) => document.getElementById(`list-checkbox-${row}`) as HTMLInputElement;
	(list.querySelector('#list_0 .ui-treeview-expander') as HTMLElement).click();
	box(1).focus();
	const update = async (entries: TreeViewEntry[]) => {
		builder.updateWidget(window, describe(entries));
		await settled();
		return [shown(), box(1).checked, focused()];
	};
	expect(await update(tree('B', true, 'c', 'D', 'e'))).toEqual(['a,c,D,e,B,inner', true, 'list-checkbox-1']);
	expect(await update(tree('B', false, 'c'))).toEqual(['a,c,B,inner', false, 'list-checkbox-1']);
	expect(document.getElementById('list')).toBe(list);
	// The click above closed this row, and the updates, which don't speak of that, leave it
	// closed.
	expect(list.querySelector('#list_0')).toMatchObject({ ariaExpanded: 'false' });
	const [first, second] = tree('b', true, 'c', 'd');
	// Row 1 now comes before row 0 with a new one between them. Its checkbox has to keep the focus
	// although the order has changed.
	expect(await update([second, entry(5, 'new', { state: true }), first])).toEqual([
		'b,inner,new,a,c,d',
		true,
		'list-checkbox-1',
	]);
	// A list of another kind is built anew, and people are at the same place in it.
	expect(await update([entry(1, 'B', { state: true })])).toEqual(['B', true, 'list-checkbox-1']);
	expect(document.getElementById('list')).not.toBe(list);
});

test('tables are sorted on the page, children with their row', async () => {
	const toggle = (row: number, text: string, on: boolean) => ({
		row,
		columns: [{ text }, { toggle: on, togglecolumn: 1 }],
	});
	show([toggle(0, 'b', false), toggle(1, 'A', true), toggle(2, 'c', false)], {
		headers: [{ text: 'Name' }, { text: 'On' }],
		sortLocally: true,
	});
	// The last character of the id is enough to tell rows 0 to 2 apart.
	const order = () =>
		[...document.querySelectorAll('.ui-treeview-entry')].map(({ id }) => id.at(-1)).join('');
	const sort = (at: number) => document.getElementById(`list-header-${at}-button`)!.click();
	const orders = [0, 0, 1, 1].map((at) => {
		sort(at);
		return order();
	});
	// By name, ignoring case, it is A, b, c and then the reverse. By checkbox row 1 comes first,
	// while 2 and 0 are equal and keep their order from the sorting before, hence 120; the last
	// click puts the unchecked ones first.
	expect(orders).toEqual(['102', '201', '120', '201']);
	// Sorting on the page tells the server nothing.
	expect(takeEvents()).toEqual([]);
});

test('only rows are dropped on a list', () => {
	const list = show(fruits);
	const drop = () => {
		const dataTransfer = new DataTransfer();
		dataTransfer.setData('text', '1');
		list.dispatchEvent(new DragEvent('drop', { dataTransfer }));
	};
	// No drag of a row has begun, so this is ignored although it carries a fitting text.
	drop();
	expect(takeEvents()).toEqual([]);
	const dataTransfer = new DataTransfer();
	// It has to bubble, since the container listens and not the row.
	document
		.getElementById('list_1')!
		.dispatchEvent(new DragEvent('dragstart', { bubbles: true, dataTransfer }));
	drop();
	// The first drop has ended the drag, so this one reports nothing.
	drop();
	// The row comes back as text, because that is what a DataTransfer holds.
	expect(takeEvents()).toEqual([
		['dragstart', 1],
		['dragend', '1'],
	]);
});

test('who writes in a table goes on writing while the server changes it', async () => {
	window.id = 'ChartDataDialog';
	const table = (...rows: string[][]) =>
		rows.map((texts, row): TreeViewEntry => {
			// An empty cell that can't be edited stands in front, so the given texts begin at
			// column 1.
			const columns = ['', ...texts].map((text, at) => ({ text, editable: at > 0 }));
			return { row, columns, selected: row === 0 };
		});
	show(table(['a', 'b'], ['c', 'd']));
	await settled();
	(document.querySelector('.ui-treeview [tabindex="0"]') as HTMLElement).focus();
	expect(focused()).toBe('list-cell-0-1');
	await press('{ArrowRight}{ArrowRight}{Enter}B{Tab}Cc');
	// The second ArrowRight is at the last column and reports nothing. Tab ends the editing of `B`
	// and goes on to the first editable cell of the next row, where `Cc` is still being written.
	expect(takeEvents()).toEqual([
		['select', { row: 0, col: 2 }],
		['editend', { row: 0, column: 2, value: 'B' }],
		['select', 1],
		['select', { row: 1, col: 1 }],
	]);

	builder.updateWidget(window, describe(table(['a', 'B'], ['c', 'd'])));
	await settled();
	await press('c{Enter}');
	// The update came with the old `c`, yet the begun `Cc` has stayed and takes one more letter.
	expect(takeEvents()).toEqual([['editend', { row: 1, column: 1, value: 'Ccc' }]]);
	expect([focused(), document.activeElement!.textContent]).toEqual(['list-cell-1-1', 'Ccc']);

	(document.getElementById('list') as WidgetElement).onReeditCell!(0, 1);
	await press('x{Escape}');
	expect(takeEvents()).toEqual([]);
	// Escape drops the `x`: nothing is reported, and the cell shows its former text.
	expect([focused(), document.activeElement!.textContent]).toEqual(['list-cell-0-1', 'a']);

	// Whoever types numbers fills one cell after the other.
	await press('-4.5{Enter}');
	builder.updateWidget(window, describe(table(['-4.5', 'B'], ['Ccc', 'd'])));
	await settled();
	await press('7{Enter}');
	// Enter leads down to the same column of row 1, so the 7 lands there even after the update.
	// Below that there is no row, and no further choice is reported.
	expect(takeEvents()).toEqual([
		['editend', { row: 0, column: 1, value: '-4.5' }],
		['select', 1],
		['editend', { row: 1, column: 1, value: '7' }],
	]);
});

test('a digit right behind a letter is searched for in a table, and begins a number later', async () => {
	window.id = 'ChartDataDialog';
	const entries = ['Q1', 'Q2', 'Q3'].map((text, row): TreeViewEntry => {
		return { row, columns: [{ text: String(row + 1) }, { text, editable: true }], selected: row === 0 };
	});
	show(entries);
	await settled();
	(document.querySelector('.ui-treeview [tabindex="0"]') as HTMLElement).focus();
	await press('q3');
	// Right behind the `q`, the 3 belongs to the search and doesn't open the cell for writing.
	expect(focused()).toBe('list-cell-2-1');
	// Moves the clock on by the time after which typed letters count as a new beginning, without
	// waiting for it.
	vi.spyOn(performance, 'now').mockReturnValue(performance.now() + TypeAhead.TYPE_AHEAD_RESET_TIMEOUT);
	await press('5{Enter}');
	vi.restoreAllMocks();
	expect(takeEvents().at(-1)).toEqual(['editend', { row: 2, column: 1, value: '5' }]);
});
