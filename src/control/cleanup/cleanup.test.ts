/*
 * Drives the cleanup panel through its real buttons and through made-up engine events, then checks
 * what it shows and what it sends. Before each test a panel is opened on a test map, which already
 * sends request 1, a list. Tests use hear to play the engine, requests to decode what was sent,
 * and says to read the panel's text.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { vyx } from '../../protocol/input';
import {
	CLEANUP,
	type CleanupEvent,
	type CleanupRequest,
	type CleanupRow,
} from '../../protocol/slides/cleanup';
import { CleanupSidebar } from './CleanupSidebar';

let map: DocumentView;
let sent: string[];
let canEdit: boolean;

/**
 * Slides count from 0, so ids 1 and 2 show up as slides 2 and 3.
 */
const rows: CleanupRow[] = [1, 2].map((id) => ({
	...{ id, category: 'hiddenSlide', slide: id, imageNumber: 0, currentBytes: 0, saving: 0, canFix: true },
}));

beforeEach(() => {
	// Lets a test pass the 30 seconds of silence at once.
	vi.useFakeTimers();
	const page = createTestMap();
	({ map } = page);
	sent = page.sent as string[];
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="sidebar-dock-wrapper"><h2 id="sidebar-dock-wrapper-heading"></h2><div id="sidebar-panel"></div></div>',
	);
	addTestLayer(map, { recalculateZoomOnResize() {} });
	canEdit = true;
	// Reads the variable at each call, so a test can take the right to edit away halfway through.
	vi.spyOn(map, 'isEditMode').mockImplementation(() => canEdit);
	Object.assign(map.uiManager, { setDocTypePref() {}, reportToggleState() {} });
	new CleanupSidebar(map).toggle();
});

const requests = (): CleanupRequest[] =>
	sent
		.filter((line) => line.includes(CLEANUP))
		.map((line) => (vyx.read(line).arguments as { DataJson: { value: string } }).DataJson.value)
		.map((text) => JSON.parse(text));
const hear = (result: CleanupEvent) =>
	map.fire('commandresult', { commandName: CLEANUP, success: true, result });
const press = (id: string) => document.getElementById(id)!.click();
const says = () => document.querySelector('.cleanup')!.textContent;

test('findings show, and go as they are mended', () => {
	expect(requests()).toEqual([{ request: 1, action: 'list' }]);
	press('cleanup-scan');
	expect(requests()[1]).toMatchObject({ action: 'scan', options: { resolution: 150 } });
	// The broken row is dropped and the two others stay, hence the two things counted below.
	hear({ event: 'list', run: 4, rows: [...rows, { id: 'bad' } as unknown as CleanupRow], status: 'idle' });
	expect(says()).toContain('Slide 3 is hidden');
	expect(says()).toContain('2 things to clean up');
	press('cleanup-row-1-fix');
	expect(requests()[2]).toEqual({ request: 3, action: 'fix', run: 4, row: 1 });
	// Run 3 is not the run of the list, so slide 3 has to remain.
	hear({ event: 'fixed', run: 3, removed: [2] });
	// 2048 bytes saved read as 2 KB, and the saved figure goes before the number of things left.
	hear({ event: 'fixed', run: 4, request: 3, removed: [1], total: { saved: 2048 } });
	expect(says()).not.toContain('Slide 2 is hidden');
	expect(says()).toContain('Slide 3 is hidden');
	expect(says()).toContain('Saved 2 KB');
});

test('who works with the keys in the findings is not taken out of them', () => {
	const group = 'cleanup-check-hiddenSlide';
	hear({ event: 'list', run: 1, rows, status: 'measuring' });
	document.getElementById(group)!.focus();
	// Redraws the findings, so the focus must be found again by its id.
	hear({ event: 'measured', run: 1, rows: [{ id: 1, saving: 9 }] });
	expect(document.activeElement?.id).toBe(group);
	// The group no longer exists and the run is over, which leaves the scan button.
	hear({ event: 'list', run: 2, rows: [] });
	expect(document.activeElement?.id).toBe('cleanup-scan');
});

test('a run that has gone quiet is given up, and what it still says changes nothing', () => {
	hear({ event: 'list', run: 1, rows });
	press('cleanup-fix-all');
	vi.advanceTimersByTime(30_000);
	expect(says()).toContain('The cleanup did not answer. Please try again.');
	// The stop is request 3 and the list request 4, after the first list and the fixAll.
	expect(requests().slice(-2)).toMatchObject([{ action: 'stop' }, { action: 'list' }]);
	// Has the right run number and is dropped all the same, because no reply to a request after
	// the stop has come yet.
	hear({ event: 'fixed', run: 1, removed: [1, 2] });
	expect(says()).toContain('Slide 2 is hidden');
	// Answers the list request, which is later than the stop, so events count again.
	hear({ event: 'reply', request: requests().at(-1)!.request, ok: true });
	hear({ event: 'list', run: 1, reason: 'request', rows: rows.slice(1) });
	expect(says()).not.toContain('did not answer');
});

test('who may only read is told so, and asks for nothing', () => {
	canEdit = false;
	// The panel hears this and compares the edit mode with what it knew.
	app.events.fire('updatepermission', { perm: 'readonly' });
	hear({ event: 'reply', request: 1, ok: false, reason: 'readOnly' });
	expect(says()).toContain('This document cannot be changed here');
	expect(requests().at(-1)!.action).not.toBe('scan');
});
