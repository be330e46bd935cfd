/*
 * Drives the import pane in a real page, on a test map that stands in for the server: events on
 * the map bring the sources, their slides and their sections, while clicks and keys go to the
 * elements that the pane draws. What comes of them is read from the selection of the session, from
 * the texts on screen and from the focus. Each test starts with a new map and eight slides, so the
 * indices run from 0 to 7.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { LayoutingService } from '../../app/LayoutingService';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { startSlideImport } from '../feature';
import type { SlideImportPane } from './SlideImportPane';

let map: DocumentView;
let pane: SlideImportPane;

/** One source whose slides 4 and 5 are a section, between an empty one and the last slide. */
beforeEach(() => {
	({ map } = createTestMap());
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="slide-import-dock-wrapper"><div id="slide-import-panel"></div></div>',
	);
	addTestLayer(map, { recalculateZoomOnResize() {} });
	app.layoutingService = new LayoutingService();
	app.slidra.partList = [{ part: 'A', visible: 1 }];
	vi.spyOn(map, 'getDocType').mockReturnValue('presentation');
	vi.spyOn(map, 'isEditMode').mockReturnValue(true);
	vi.spyOn(map, 'getCurrentPartNumber').mockReturnValue(0);
	startSlideImport();
	pane = map.slideImportPane!;
	tellSources('First');
	pane.open();
	const answer = (textMsg: string) => map.fire('remotedoccommandresult', { source: 'First', textMsg });
	const slides = Array.from({ length: 8 }, (_slide, index) => ({ part: `p${index}` }));
	answer(`presentationinfo: ${JSON.stringify({ docWidth: 1600, docHeight: 900, slides })}`);
	const section = (name: string, startIndex: number, slideCount: number) => ({
		...{ name, id: name, startIndex, slideCount },
	});
	const sections = [
		section('Start', 0, 3),
		section('None', 3, 0),
		section('Middle', 3, 2),
		section('End', 5, 3),
	];
	// Beyond starts at index 8 while the slides end at 7, so the list in the first test must have
	// no heading for it.
	answer(`slidesections: ${JSON.stringify([...sections, section('Beyond', 8, 1)])}`);
});

afterEach(() => {
	vi.restoreAllMocks();
});

/**
 * Replaces the whole list of sources. The name serves as the link too, so answers can be addressed
 * by it.
 */
function tellSources(...names: string[]): void {
	app.remoteLinks = names.map((name) => ({ persistentLink: name, name, state: 'connected' }));
	map.fire('remotelinks');
}

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(`.slide-import ${selector}`)];
const picked = () => [...pane.session.selection].sort().join('');
const insert = () => all('.slide-import-insert')[0];

test('slides are picked by clicks and keys, and folded ones never', async () => {
	const slides = all('.slide-import-slide');
	expect(all('.slide-import-list > *').map(({ textContent }) => textContent)).toEqual([
		'Start3 slides',
		'1',
		'2',
		'3',
		'None0 slides',
		'Middle2 slides',
		'4',
		'5',
		'End3 slides',
		'6',
		'7',
		'8',
		'',
	]);
	all('.slide-section-toggle')[2].click();
	slides[1].click();
	// Slides 3 and 4 are folded away, so the range from 1 to 6 comes to 1, 2, 5 and 6.
	slides[6].dispatchEvent(new MouseEvent('click', { bubbles: true, shiftKey: true }));
	expect(picked()).toBe('1256');
	// Home and two arrows set the anchor at 2. The next slide in sight is 5, so Shift picks 2 and
	// 5.
	await userEvent.keyboard('{Home}{ArrowDown}{ArrowDown}{Shift>}{ArrowDown}{/Shift}');
	expect([picked(), document.activeElement]).toEqual(['25', slides[5]]);
	// Control with an arrow moves the focus from 5 to 6 and picks nothing, the space adds 6, and
	// Control+A takes the six slides in sight without moving the focus.
	await userEvent.keyboard('{Control>}{ArrowDown}{/Control} {Control>}a{/Control}');
	expect([picked(), document.activeElement]).toEqual(['012567', slides[6]]);

	const boxes = all('.slide-section-pick') as HTMLInputElement[];
	expect(boxes.map(({ checked, indeterminate }) => [checked, indeterminate])).toContainEqual([true, false]);
	pane.session.setSelection([0, 3]);
	expect(boxes.map(({ indeterminate }) => indeterminate)).toEqual([true, false, true, false]);
	// A half picked section is completed first, 3 becoming 3 and 4; the second click drops both
	// and leaves slide 0 of another section.
	boxes[2].click();
	expect(picked()).toBe('034');
	boxes[2].click();
	expect(picked()).toBe('0');
});

test('the button says what it inserts, and keeps the focus when there is nothing', () => {
	pane.session.setSelection([3, 4]);
	expect(insert().textContent).toBe('Insert section "Middle"');
	pane.session.setSelection([3]);
	expect([insert().textContent, insert().ariaDisabled]).toEqual(['Insert 1 slide', 'false']);
	insert().focus();
	pane.session.clearSelection();
	expect([insert().textContent, insert().ariaDisabled]).toEqual(['Insert slides', 'true']);
	expect(document.activeElement).toBe(insert());
});

test('people go on typing in the filter while news of sources come', async () => {
	const names = ['First', ...Array.from({ length: 8 }, (_name, i) => `Deck <b>${i}</b>`)];
	const shown = () => all('.slide-import-source-name').map(({ textContent }) => textContent);
	const [filter] = all('.slide-import-filter');
	expect(filter.hidden).toBe(true);
	tellSources(...names);
	// Trimmed and in lower case this is part of just one name, the one at place 4.
	await userEvent.type(filter, ' DECK <B>3');
	expect(shown()).toEqual([names[4]]);
	tellSources(...names, 'deck <b>30');
	expect([shown(), document.activeElement]).toEqual([[names[4], 'deck <b>30'], filter]);
	await userEvent.keyboard('{Escape}');
	expect(shown()).toHaveLength(10);
});
