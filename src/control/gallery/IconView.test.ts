/*
 * Drives icon views in a real browser, since what they do depends on layout, focus and scrolling.
 * Before each test a new builder and an attached window are set up, and the builder's callback
 * logs what the view reports to the server. Calling onSelect or executeAction plays the server's
 * part. Within a test the builder outlives the views, so a view shown again finds the pictures
 * kept from the one before.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../test/testMap';
import { LayoutingService } from '../../app/LayoutingService';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { IconViewEntry, IconViewJSON } from '../../protocol/dialogs/iconViews';
import { VYXKey } from '../../protocol/keys';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { iconView } from './IconView';

let builder: JSDialogBuilder;
let window: HTMLElement;
let events: [event: string, data: unknown][];

beforeEach(() => {
	const { map } = createTestMap();
	map._docLoaded = true;
	app.layoutingService = new LayoutingService();
	vi.spyOn(RenderManager, 'appendAfterVisualsReady').mockImplementation((callback) => callback());
	events = [];
	builder = new JSDialogBuilder({
		map,
		cssClass: 'jsdialog',
		useScrollAnimation: false,
		callback: (_type, event, _object, data) => events.push([event, data]),
	});
	// It has to be in the document, as an element without layout has no height and its entries
	// would never be placed; the width limits the columns.
	window = document.createElement('div');
	window.style.width = '300px';
	document.body.replaceChildren(window);
});

/**
 * Empties the log, so each expectation covers only what came since the last one.
 */
const takeEvents = () => events.splice(0);
const selected = () => Array.from(window.querySelectorAll('[aria-checked="true"]'), ({ id }) => id);
const named = (...names: string[]): IconViewEntry[] => names.map((text, row) => ({ row, text }));

/** With its entries in their places. */
async function show(entries: IconViewEntry[], more: Partial<IconViewJSON> = {}) {
	window.replaceChildren();
	iconView(window, { type: 'iconview', id: 'view', entries, ...more }, builder);
	// Entries get their index attribute from the resize observer once the view has a height;
	// separators get none.
	await expect
		.poll(() => window.querySelectorAll('[index]').length)
		.toBe(entries.filter(({ separator }) => !separator).length);
	return window.firstElementChild as HTMLElement & { onSelect(position: number): void };
}

test('an entry is picked by pointer and keys, and the server says what is selected', async () => {
	const view = await show([{ separator: true, text: 'Letters' }, ...named('a', 'b', 'c')]);
	expect(selected()).toEqual(['view_0']);
	// The heading is child 0, so child 2 is "b", whose row is 1.
	await userEvent.click(view.children[2]);
	expect(takeEvents()).toEqual([['select', 1]]);
	await userEvent.keyboard('{ArrowRight}{Enter}');
	expect(takeEvents()).toEqual([
		['keypress', VYXKey.RIGHT],
		['select', 2],
		['keyrelease', VYXKey.RIGHT],
		['select', 2],
		['keypress', VYXKey.RETURN],
		['keyrelease', VYXKey.RETURN],
	]);
	// Keys only report; the mark stays on the clicked entry until the server answers.
	expect(selected()).toEqual(['view_1']);
	// Counts children, heading included: 3 is "c", with the id view_2.
	view.onSelect(3);
	expect(selected()).toEqual(['view_2']);
	view.onSelect(-1);
	expect(selected()).toEqual([]);
});

test('the keys lead up and down a column, over headings and short rows', async () => {
	const heading = { separator: true, text: 'More' };
	await show([...named('a', 'b'), heading, { row: 2, text: 'c' }, heading, { row: 3 }, { row: 4 }]);
	document.getElementById('view_1')!.focus();
	// The row of "c" has nothing in the second column, so Down from view_1 passes it and lands on
	// view_4.
	await userEvent.keyboard('{ArrowDown}');
	expect(document.activeElement!.id).toBe('view_4');
	await userEvent.keyboard('{ArrowLeft}{ArrowUp}');
	expect(document.activeElement!.id).toBe('view_2');
});

test('a view that is disabled, also by a later order, says nothing', async () => {
	const view = await show(named('a', 'b'));
	// The listeners look for this attribute at each event, so it works on a view already built.
	view.setAttribute('disabled', 'true');
	(view.children[1] as HTMLElement).click();
	view.querySelector('div')!.focus();
	await userEvent.keyboard(' ');
	expect(takeEvents()).toEqual([]);
	await expect.poll(() => view.ariaDisabled).toBe('true');
});

test('a picture is asked for once it is in sight, and again only when its entry has changed', async () => {
	const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
	const entries = Array.from({ length: 500 }, (_, row) => ({ row, text: `${row}`, ondemand: true }));
	const asked = () => takeEvents().map(([, data]) => Number.parseInt(String(data), 10));
	await show(entries);
	await expect.poll(() => events.length).toBeGreaterThan(1);
	const first = asked();
	expect(first.slice(0, 2)).toEqual([0, 1]);
	expect(first.length).toBeLessThan(100);
	for (const position of first) {
		const picture = { control_id: 'view', action_type: 'entrypicture', position, image: PICTURE };
		builder.executeAction(window, picture);
	}
	await expect.poll(() => window.querySelectorAll('img').length).toBe(first.length);

	// The same builder makes this a replacement: kept pictures show at once, but the changed text
	// has dropped that of row 1.
	await show(entries.map((entry) => (entry.row === 1 ? { ...entry, text: 'new' } : entry)));
	expect(window.querySelectorAll('img')).toHaveLength(first.length - 1);
	await expect.poll(asked).toEqual([1]);
});

test('the server hears which row people scroll to, and nothing of its own scrolling', async () => {
	const view = await show(named(...'abcdefghijklmnopqrstuvwxyzabcdefghijklmnopqrstuvwxyz'), {
		notifytoprowscrolled: true,
	});
	view.onSelect(50);
	// Silence can't be polled for, so a late report gets time to arrive.
	await new Promise((done) => setTimeout(done, 200));
	expect(takeEvents()).toEqual([]);
	view.dispatchEvent(new WheelEvent('wheel'));
	const columns = new Set(Array.from(view.children, (entry) => (entry as HTMLElement).offsetLeft)).size;
	view.scrollTop = (view.children[columns] as HTMLElement).offsetTop;
	// The last entry of the second row is reported: with 5 columns, that row holds 5 to 9, giving
	// "9".
	await expect.poll(takeEvents).toEqual([['toprowscrolled', String(2 * columns - 1)]]);
});
