/*
 * Drives the combobox with real keys and clicks in a browser, inside a window that a dialog host
 * builds on a test map. `open` fires the window's description and waits for the layout tasks; what
 * the box then reports lands in `sent`, which `told` empties and turns into short strings. An
 * expectation on `told` therefore covers only what came since the previous call. One test at the
 * end needs no window and reads the entries directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { addWidgets } from '../builder/widgetTable';
import { IsDropdownOpen } from '../dropdown/openDropdowns';
import { JSDialogHost } from '../host/JSDialogHost';
import { firstWidgets } from '../widgets';
import { type ComboboxJSON, readEntries } from './comboboxEntries';
import { fieldWidgets } from './widgets';

// The builder finds widgets in this table, so it is filled before a test opens a window.
addWidgets(firstWidgets, fieldWidgets);

const fonts = ['Arial', 'Arial Black', 'Courier', 'Times'];
let sent: (string | Blob)[];

beforeEach(() => {
	const test = createTestMap();
	sent = test.sent;
	test.map._docLoaded = true;
	app.layoutingService = new LayoutingService();
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	// Run at once, so that no test has to wait for a frame to be drawn.
	vi.spyOn(RenderManager, 'appendAfterVisualsReady').mockImplementation((callback) => callback());
	test.map.jsdialog = new JSDialogHost().addTo(test.map);
	// Vitest runs a returned function after the test. Without it the old window would stay on the
	// page, and the lookups by id could find its box.
	return () => test.map.jsdialog!.closeAll();
});

/**
 * Building and opening go through the layout queue, so the page is looked at only after it has
 * drained.
 */
const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
/**
 * The id ends in a bare hyphen because the builder's suffix is empty here.
 */
const field = () => document.querySelector<HTMLInputElement>('#font-input-')!;
const arrow = () => document.querySelector<HTMLButtonElement>('#font .ui-combobox-button')!;

async function open(data: Partial<ComboboxJSON> = {}): Promise<void> {
	const box = { type: 'combobox', id: 'font', entries: fonts, ...data };
	app.map.fire('jsdialog', { data: { id: 7, jsontype: 'dialog', type: 'dialog', children: [box] } });
	await settled();
}

/** What the box has told since the last time. */
function told(): string[] {
	// Taking the lines out is what makes the next call start afresh. The prefix holds the window's
	// id, 7, as `open` sets it.
	const events = sent.splice(0).map((line) => JSON.parse(String(line).replace(/^dialogevent 7 /, '')));
	return events.map(({ cmd, data }) => `${cmd} ${data}`);
}

// The columns are the title, the keys, changes to the description, the text at the end and its
// selected part. In the second row the capital comes from the list: t alone already becomes Times,
// and the later letters replace only the selected rest. In the fifth, the first Backspace takes
// the added ial and the second the r, which leaves A.
test.each<[string, string, Partial<ComboboxJSON>, string, string]>([
	['the first that goes on', 'ar', {}, 'Arial', 'ial'],
	['nothing that is whole', 'times', {}, 'Times', ''],
	['nothing to what is an entry already', 'Arial', {}, 'Arial', ''],
	['nothing with other letters', 'ar', { entrycompletionmatchcase: true }, 'ar', ''],
	['nothing when it is off', 'ar', { entrycompletion: false }, 'ar', ''],
	['nothing after a letter is taken back', 'ar{Backspace}{Backspace}', {}, 'A', ''],
	['nothing in the middle of a text', 'xal{Home}{Delete}r', {}, 'ral', ''],
])('a box completes %s', async (_what, keys, data, text, selected) => {
	// Nothing is clicked first: the keys reach the box because it has the focus once the window is
	// open.
	await open(data);
	await userEvent.keyboard(keys);
	const { value, selectionStart, selectionEnd } = field();
	expect([value, value.slice(selectionStart!, selectionEnd!)]).toEqual([text, selected]);
	// Letters are reported one by one as their keys are released, so only the last report counts.
	expect(told().at(-1)).toBe(`change ${text}`);
});

test('Enter takes the completed text, and is all that some boxes report', async () => {
	await open({ changeOnEnterOnly: true });
	await userEvent.keyboard('co{Enter}');
	// The completion to Courier stays silent until Enter, which reports the change before the
	// activation.
	expect(told()).toEqual(['change Courier', 'activate Courier']);
	// The caret is behind the seventh and last letter, with nothing left selected.
	expect(field().selectionStart).toBe(7);
});

test('only what people have written is reported, also without a key', async () => {
	await open({ text: 'Arial' });
	await userEvent.keyboard('{Tab}');
	expect(document.activeElement).not.toBe(arrow());
	// Coming back and moving the caret releases keys in the field, but its text still equals the
	// one last reported.
	await userEvent.keyboard('{Shift>}{Tab}{/Shift}{ArrowLeft}');
	expect([document.activeElement, told()]).toEqual([field(), []]);
	field().select();
	// As the mouse pastes, or a voice dictates.
	document.execCommand('insertText', false, 'Times');
	// Leaving the field fires its change event, the only way this text gets reported.
	field().blur();
	expect(told()).toEqual(['change Times']);
});

test('who only looks into the list keeps the choice', async () => {
	await open({ text: 'Courier', selectedCount: 1, selectedEntries: [2] });
	// The first arrow key lands on the chosen entry and not on the one after it, so both rounds
	// report place 2.
	for (const keys of ['{Enter}', '{ArrowDown}{Enter}']) {
		arrow().click();
		await settled();
		await userEvent.keyboard(keys);
		await settled();
		expect([field().value, told()]).toEqual(['Courier', ['selected 2;Courier']]);
	}
});

test('who has chosen with the mouse goes on in the box, and an empty list takes no letters', async () => {
	await open({ text: 'Arial' });
	await userEvent.click(arrow());
	await settled();
	await userEvent.click(document.getElementById('font-entry-2')!);
	await settled();
	expect([document.activeElement, field().value]).toEqual([field(), 'Courier']);
	await userEvent.keyboard('{ArrowDown}');
	await settled();
	expect(IsDropdownOpen('font')).toBe(true);

	// The first window goes before another with the same ids opens.
	app.map.jsdialog!.closeAll();
	await open({ entries: [] });
	await userEvent.click(arrow());
	// Neither the click nor the arrow key opens an empty list, so the focus stays in the field and
	// the letters arrive there.
	await userEvent.keyboard('{ArrowDown}New');
	expect([IsDropdownOpen('font'), field().value]).toEqual([false, 'New']);
});

test('an entry is found by its letters and chosen with the keyboard alone', async () => {
	await open({ text: 'Arial', hiddenEntries: [0], labelledBy: 'none', aria: { label: 'Font' } });
	expect(arrow().ariaLabel).toBe('Open Font');
	arrow().focus();
	await userEvent.keyboard('{Enter}');
	await settled();
	expect(field().ariaExpanded).toBe('true');
	// Entries that are hidden, by the description or by the search, stay in the page with a class.
	const shown = () =>
		Array.from(
			document.querySelectorAll('.ui-combobox-entry:not(.hidden)'),
			({ textContent }) => textContent,
		);
	await userEvent.keyboard('I');
	// Arial has the letter too, but the description hides it. Capitals find small letters,
	// anywhere in the text.
	expect(shown()).toEqual(['Arial Black', 'Courier', 'Times']);
	await userEvent.keyboard('M');
	expect(shown()).toEqual(['Times']);
	await userEvent.keyboard('{Enter}');
	await settled();
	expect(told()).toEqual(['selected 3;Times']);
	expect([field().value, field().ariaExpanded, IsDropdownOpen('font')]).toEqual(['Times', 'false', false]);

	field().focus();
	// Alt with the arrow opens the list from the field, also in bars, where the arrow alone
	// doesn't.
	await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}');
	await settled();
	await userEvent.keyboard('nothing{Enter}{Escape}');
	expect([document.activeElement, IsDropdownOpen('font')]).toEqual([field(), false]);
});

test('an open list outlives an update with the same entries, and no other', async () => {
	const update = async (entries: string[], text?: string) => {
		const control = { type: 'combobox', id: 'font', entries, text };
		app.map.fire('jsdialogupdate', { data: { id: 7, jsontype: 'dialog', action: 'update', control } });
		await settled();
	};
	await open();
	arrow().click();
	await update(fonts);
	// The row still answers, so the list was neither closed nor built anew by the equal entries.
	document.getElementById('font-entry-2')!.click();
	expect([field().value, told()]).toEqual(['Courier', ['selected 2;Courier']]);
	arrow().click();
	await update(['Other'], 'Other');
	expect([IsDropdownOpen('font'), field().value]).toEqual([false, 'Other']);

	field().focus();
	field().select();
	await userEvent.keyboard('New{ArrowLeft}');
	await update(['Other', 'New'], 'Other');
	// The new entries arrive, but the text Other doesn't replace what is being written, and the
	// caret stays before the last letter.
	expect([field().value, field().selectionStart]).toEqual(['New', 2]);
});

test('the engine draws the entries, and the chosen one in the box', async () => {
	// Plays the engine's answer to a request for a drawn entry.
	const picture = (position: number) => {
		const image = `data:image/png;base64,${position}`;
		const data = { control_id: 'font', action_type: 'entrypicture', position, image };
		app.map.fire('jsdialogaction', { data: { id: 7, jsontype: 'dialog', action: 'action', data } });
	};
	const shown = () => document.querySelector<HTMLImageElement>('#font > img');
	await open({
		customEntryRenderer: true,
		renderSelectedEntry: true,
		selectedCount: 1,
		selectedEntries: ['2'],
	});
	expect(told()[0]).toMatch(/^render_entry 2;/);
	// The request counts as pending until its picture comes; the box shows no image before that.
	expect([shown(), app.pendingOnDemandRenders]).toEqual([null, 1]);
	picture(2);
	expect([shown()?.alt, app.pendingOnDemandRenders]).toEqual(['Courier', 0]);

	arrow().click();
	// Four entries need pictures and Courier has its own already, which leaves three requests. As
	// `told` empties what it counts, they must be found together in one poll.
	await expect.poll(() => told().length).toBe(3);
	picture(0);
	const row = document.getElementById('font-entry-0')!;
	expect(row.querySelector('img')?.title).toBe('Arial');
	row.click();
	expect(shown()?.alt).toBe('Arial');
});

test('pictures end at the separator that is named last', () => {
	const data = {
		type: 'combobox',
		entries: [1, 2, 3, 4, 5],
		separators: [4, '2'],
		renderSelectedEntry: true,
	};
	// The last named is 2, so places 0 to 2 are pictures, although 4 is the greater one.
	expect(readEntries(data).map(({ isPicture }) => isPicture)).toEqual([true, true, true, false, false]);
});
