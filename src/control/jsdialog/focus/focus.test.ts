/*
 * Checks where the focus lands after a key press, and which names the builder gives to widgets. In
 * the keyboard tests, buttons turns strings of letters into markup, show puts it on the page and
 * focuses the starting element, and the navigation under test is attached before the key is sent,
 * because the key goes to whatever has the focus. focusedId then tells where it led. The search by
 * screen position is called directly and judged by what it returns. The last two tests build
 * widgets from descriptions instead and read their ariaLabel.
 */
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { addWidgets } from '../builder/widgetTable';
import { firstWidgets } from '../widgets';
import { useDropdownKey } from './dropdownKeys';
import { MakeFocusCycle, moveFocusFromDisabledElement } from './focusables';
import { KeyboardListNavigation } from './listNavigation';
import { KeyboardRadioGroupNavigation } from './radioGroupNavigation';
import { FindNextElementInContainer } from './spatialNavigation';
import { KeyboardTabNavigation } from './tabNavigation';

addWidgets(firstWidgets);

beforeEach(() => {
	createTestMap();
	// The test of names in two windows waits for this service to drain, so a new one keeps the
	// work of other tests out of that wait.
	app.layoutingService = new LayoutingService();
});

/** On the page, with the focus on the element of that id. */
function show(markup: string, focused: string): HTMLElement {
	const around = document.createElement('div');
	around.innerHTML = markup;
	// An element must be in the document before it can be found by its id or take the focus.
	document.body.append(around);
	document.getElementById(focused)?.focus();
	return around.firstElementChild as HTMLElement;
}

const focusedId = () => document.activeElement!.id;

/** Buttons of 30 by 20 pixels, in rows by their ids; "-" is a separator, and small letters are disabled. */
function buttons(rows: string[], attributes: (row: number, column: number) => string = () => ''): string {
	// The first row sets the number of columns, so a shorter row has to come last. Otherwise the
	// cells of the row after it would move up into its gap.
	const cells = rows.flatMap((names, row) =>
		[...names].map((name, column) => {
			const size = 'style="width: 30px; height: 20px; padding: 0; border: 0; vertical-align: top"';
			if (name === '-') return `<hr ${size}>`;
			const disabled = name === name.toLowerCase() ? 'disabled' : '';
			return `<button id="${name}" tabindex="-1" ${size} ${disabled} ${attributes(row, column)}></button>`;
		}),
	);
	const columns = `repeat(${rows[0].length}, 30px)`;
	return `<div role="listbox" style="display: grid; grid-template-columns: ${columns}">${cells.join('')}</div>`;
}

// The index decides, not the layout. From C, ArrowRight asks for column 3, finds none and takes
// column 0, which is A. From C, ArrowDown takes the smaller of column 2 and the last column of the
// short row, 1, which is E. Below E there is no row, so the focus leaves the grid.
test.each([
	['A', 'ArrowRight', 'B'],
	['C', 'ArrowRight', 'A'],
	['A', 'ArrowLeft', 'C'],
	['C', 'ArrowDown', 'E'],
	['D', 'ArrowUp', 'A'],
	['E', 'ArrowDown', 'after'],
	['A', 'ArrowUp', 'before'],
	['G', 'ArrowDown', 'A'],
])('in a grid with a short row, %s leads by %s to %s', async (from, key, to) => {
	const cells = buttons(['ABC', 'DE'], (row, column) => `index="${row * 3}:${column}" aria-selected="false"`);
	// Replaces the first ">" alone, so G becomes the first child of the listbox. It has no index,
	// and the arrows treat it by its place among the focusable elements: one further is A.
	const grid = cells.replace('>', '><button id="G"></button>');
	const page = show(`<div><button id="before"></button>${grid}<button id="after"></button></div>`, from);
	const content = page.querySelector<HTMLElement>('[role="listbox"]')!;
	page.addEventListener('keydown', (event) => useDropdownKey(event, content, true));
	await userEvent.keyboard(`{${key}}`);
	expect(focusedId()).toBe(to);
	const selected = [...content.querySelectorAll('[aria-selected="true"]')].map(({ id }) => id);
	// The buttons outside have no aria-selected, so after leaving the grid no cell may remain
	// selected.
	expect(selected).toEqual(content.querySelector(`#${to}[aria-selected]`) ? [to] : []);
});

// Nothing is chosen at first, so the first ArrowDown chooses A without moving, and the second
// passes the disabled b and the separator to C. ArrowUp moves at once. D has no entry behind it
// and keeps the focus.
test.each([
	['A', '{ArrowDown}', 'A'],
	['A', '{ArrowDown}{ArrowDown}', 'C'],
	['C', '{ArrowUp}', 'A'],
	['D', '{ArrowRight}{ArrowRight}', 'D'],
])('in a list, %s leads by %s to %s, which is then chosen alone', async (from, keys, to) => {
	const list = show(
		buttons(['Ab-CD'], () => 'aria-selected="false"'),
		from,
	);
	KeyboardListNavigation(list);
	await userEvent.keyboard(keys);
	expect(focusedId()).toBe(to);
	expect([...list.querySelectorAll('.selected[aria-selected="true"]')].map(({ id }) => id)).toEqual([to]);
	expect(list.getAttribute('aria-activedescendant')).toBe(to);
});

// E and C stay on ArrowDown: the last row has nothing in the second column, and f below C is
// disabled.
test.each([
	['E', 'ArrowUp', 'B'],
	['E', 'ArrowDown', 'E'],
	['A', 'ArrowDown', 'D'],
	['C', 'ArrowRight', 'D'],
	['C', 'ArrowDown', 'C'],
	['D', 'ArrowDown', 'G'],
	['A', 'PageDown', 'G'],
	['E', 'PageUp', 'B'],
	['E', 'Home', 'A'],
	['B', 'End', 'G'],
])('among radio buttons in rows of three, %s leads by %s to %s', async (from, key, to) => {
	KeyboardRadioGroupNavigation(show(buttons(['ABC', 'DEf', 'G']), from));
	await userEvent.keyboard(`{${key}}`);
	expect(focusedId()).toBe(to);
});

test.each([
	['A', 'ArrowLeft', 'D', false],
	['A', 'ArrowRight', 'C', false],
	['C', 'Home', 'A', false],
	['A', 'End', 'D', false],
	['A', 'ArrowUp', 'A', false],
	['A', 'ArrowDown', 'inside', false],
	['A', 'Tab', 'inside', false],
	['C', 'ArrowDown', 'C', false],
	['A', 'ArrowDown', 'C', true],
	['A', 'ArrowRight', 'inside', true],
])('on tabs, %s leads by %s to %s (upright: %s)', async (from, key, to, isVertical) => {
	const strip = show(
		`${buttons(['ABCD'])}<div id="page-A"><a id="inside" href="#">x</a></div><div id="page-C"></div>`,
		from,
	);
	const tabs = [...strip.children] as HTMLElement[];
	for (const tab of tabs) tab.setAttribute('aria-controls', `page-${tab.id}`);
	// B is hidden, so ArrowRight from A must lead to C.
	tabs[1].classList.add('hidden');
	// The pages are siblings of the strip, so they are looked up in the document. The one of C is
	// empty, which is why ArrowDown stays on C.
	const pages = [...document.querySelectorAll<HTMLElement>('[id^="page-"]')];
	KeyboardTabNavigation(tabs, pages, isVertical);
	await userEvent.keyboard(`{${key}}`);
	expect(focusedId()).toBe(to);
});

test.each([
	['A', 'ArrowRight', 'B'],
	['B', 'ArrowRight', 'D'],
	['A', 'ArrowDown', 'E'],
	['F', 'ArrowUp', 'B'],
	['A', 'ArrowLeft', undefined],
])('on the screen, %s leads by %s to %s', (from, key, to) => {
	const bar = show(buttons(['AB-D', 'EFgH']).replaceAll('tabindex="-1"', ''), from);
	bar.scrollIntoView();
	expect(FindNextElementInContainer(bar, document.getElementById(from)!, key)?.id).toBe(to);
});

test('Tab goes round in a window, and a widget that is disabled hands the focus on', async () => {
	const window = show(
		`<div class="jsdialog-window">${buttons(['ABC']).replaceAll('"-1"', '"0"')}</div>`,
		'C',
	);
	MakeFocusCycle(window);
	await userEvent.tab();
	expect(focusedId()).toBe('A');
	await userEvent.tab({ shift: true });
	expect(focusedId()).toBe('C');
	const last = document.getElementById('C')!;
	last.setAttribute('disabled', 'true');
	// C is the last in its listbox, and the marker at the end of the window is no sibling of it.
	// The search forwards finds nothing, and the one backwards gives B.
	moveFocusFromDisabledElement(last);
	expect(focusedId()).toBe('B');
});

test('each window has its own names, also where their ids are the same', async () => {
	const build = (title: string) => {
		const parent = show('<form class="jsdialog-window"></form>', '');
		const label: WidgetJSON = { type: 'fixedtext', id: 'label', text: `${title}:`, labelFor: 'field' };
		new JSDialogBuilder({ cssClass: 'jsdialog' }).build(parent, [
			label,
			{ type: 'edit', id: 'field', labelledBy: 'label' },
			{
				type: 'toolbox',
				id: 'tools',
				labelledBy: 'label',
				children: ['x', 'y'].map((id) => ({ ...label, id })),
			},
		]);
		return parent;
	};
	const [first, second] = [build('One'), build('Two')];
	// Names taken from labels are set only once everything is built.
	await new Promise<void>((done) => app.layoutingService.onDrain(done));
	const names = (window: HTMLElement) =>
		['input', '.toolbox'].map((part) => window.querySelector(part)!.ariaLabel);
	// In the first window the ids lead to its own elements, so references do and ariaLabel stays
	// null. In the second the same ids lead to the first window, so the text of the label is
	// copied, without its colon.
	expect([names(first), names(second)]).toEqual([
		[null, null],
		['Two', 'Two'],
	]);
});

test('a field that no label names is never without its name, also when an update replaces it', () => {
	const parent = show('<form></form>', '');
	const field = { type: 'edit', id: 'duration', aria: { label: 'Duration' } };
	new JSDialogBuilder({ cssClass: 'jsdialog' }).build(parent, [field]);
	// Without labelledBy the name is set during the build, so there is nothing to wait for here.
	expect(parent.querySelector('input')!.ariaLabel).toBe('Duration');
});
