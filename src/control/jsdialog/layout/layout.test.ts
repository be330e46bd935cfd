/*
 * Builds frames, grids and tab controls from small descriptions, then checks the elements that
 * come out. Each test starts with a new page, a new layouting service and an empty list of events.
 * The build helper puts one widget on that page and returns its element, while its callback
 * records what the widget reports. The tests look at roles, classes, styles and the order of ids,
 * and one of them also clicks a tab and reads the recorded events.
 */
import { beforeEach, expect, test } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { addWidgets } from '../builder/widgetTable';
import { firstWidgets } from '../widgets';
import { frameWidgets } from './frames';
import { panelWidgets } from './panels';
import { tabWidgets } from './tabControl';

// Runs once when the module loads, before any test builds something of these types.
addWidgets(firstWidgets, frameWidgets, panelWidgets, tabWidgets);

let page: HTMLElement;
let events: unknown[];
beforeEach(() => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	// The test of offered tabs depends on this name: a tab is compared with it while the control
	// is built.
	map.context.context = 'Chart';
	page = document.createElement('div');
	document.body.append(page);
	events = [];
});

function build(data: WidgetJSON): HTMLElement {
	const callback = (type: string, event: string, object: { id?: string }, value: unknown) => {
		events.push([type, event, object.id, value]);
	};
	new JSDialogBuilder({ cssClass: 'jsdialog', callback }).build(page, [data]);
	// Searches in this test's page and not in the document, where the pages of earlier tests still
	// stand with the same ids.
	return page.querySelector<HTMLElement>(`#${data.id}`)!;
}

const edit = (id: string): WidgetJSON => ({ type: 'edit', id });
const caption = { type: 'fixedtext', id: 'caption', text: '~Caption' };

// Four tabs are the most that stand in a row. A fifth turns the line vertical, unless
// tabControlDepth says that the control lies inside another.
test.each([
	[4, {}, 'horizontal'],
	[5, {}, 'vertical'],
	[5, { tabControlDepth: 1 }, 'horizontal'],
])('%i tabs with %j stand in line: %s', (count, more, orientation) => {
	const tabs = Array.from({ length: count }, (_, at) => ({ id: at + 1, text: 'T', name: `page-${at}` }));
	const children = tabs.map((_, at) => ({ type: 'tabpage', children: [edit(`field-${at}`)] }));
	// The ids are numbers and selected is a text, so '2' has to find the tab with id 2. That is
	// the second one, at index 1, and its page holds field-1.
	const root = build({ type: 'tabcontrol', id: 'tabs', selected: '2', tabs, children, ...more });
	expect(root.querySelector('[role="tablist"]')?.ariaOrientation).toBe(orientation);
	const shown = () => Array.from(root.querySelectorAll('.ui-content:not(.hidden) input'), ({ id }) => id);
	expect(shown()).toEqual(['field-1-input']);
	root.querySelector<HTMLElement>('#tabs-3')!.click();
	expect(shown()).toEqual(['field-2-input']);
	// The report carries the index, not the id: the tab with id 3 is at index 2.
	expect(events).toEqual([['tabcontrol', 'selecttab', 'tabs', 2]]);
});

test('tabs are offered where they mean something', () => {
	// With "Chart" as the current context, the first matches by name, the third by "default", and
	// the last has no restriction. Only "Table" is left to be hidden.
	const contexts = ['Chart|Series', 'Table', 'Text|default', undefined];
	const tabs = contexts.map((context, at) => ({ id: `t${at}`, name: `p${at}`, context }));
	const root = build({ type: 'tabcontrol', id: 'tabs', tabs });
	expect(Array.from(root.querySelectorAll('.ui-tab.hidden'), ({ id }) => id)).toEqual(['t1']);
});

test.each<[string, WidgetJSON[], string]>([
	['two fields', [{ type: 'grid', id: 'grid', children: [edit('a'), edit('b')] }], 'FIELDSET'],
	['one field', [{ type: 'grid', id: 'grid', children: [edit('a')] }], 'DIV group'],
	['no field', [{ type: 'fixedtext', id: 'text' }], 'DIV null'],
])('a frame over %s is a group if it is one', (_, content, expected) => {
	const frame = build({ type: 'frame', id: 'frame', children: [caption, ...content] });
	// The role is compared for a div only; a fieldset is a group by its tag.
	expect(frame.tagName + (frame.tagName === 'DIV' ? ` ${frame.role}` : '')).toBe(expected);
	expect(frame.firstElementChild?.textContent).toBe('Caption');
});

test('a grid gives room to what is shown, and keeps empty cells', () => {
	const cell = (left: number, top: number, more = {}) => ({
		type: 'edit',
		id: `c${left}${top}`,
		left,
		top,
		...more,
	});
	const children = [
		cell(0, 0, { hexpand: true, visible: false }),
		cell(1, 0, { hexpand: true }),
		cell(0, 1, { width: 2 }),
		cell(1, 2),
	];
	const grid = build({ type: 'grid', id: 'grid', children });
	// Both cells of the first row ask for room, but the one in column 0 is hidden, so only column
	// 1 gets 1fr.
	expect(grid.style.gridTemplateColumns).toBe('auto 1fr');
	// c01 is two columns wide, so no empty cell follows it. In the last row column 0 is free, and
	// an empty cell without an id holds c12 in column 1.
	expect(Array.from(grid.children, ({ id }) => id)).toEqual(['c00', 'c10', 'c01', '', 'c12']);
});

test.each([999, 1_000_000])('a widget in row and column %i of a grid does no harm', (place) => {
	const far = { ...edit('far'), left: place, top: place };
	const grid = build({ type: 'grid', id: 'grid', children: [edit('near'), far] });
	expect(Array.from(grid.children, ({ id }) => id).filter(Boolean)).toEqual(['near', 'far']);
	// Filling 1,000 rows of 1,000 columns would take a million cells. The limit leaves room for
	// the two widgets and little else.
	expect(grid.childElementCount).toBeLessThan(5);
});
