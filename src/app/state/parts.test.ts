/** The functions of `app.tavlo` and `app.slidra`, on records as the server's status gives them. */

import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import type { SheetPart, SlidePart } from '../../protocol/session';
import { initDocumentState } from './documentState';

// Fresh records for each test, so no sheet view or slide list carries over. The empty map has no
// document layer, which stands for a document without a status.
beforeEach(() => {
	initDocumentState();
	app.map = {} as typeof app.map;
});

/**
 * Puts a status in place in which sheets are visible and named by their index unless the given
 * fields say otherwise, as these are spread last. `selected` is the part that functions without an
 * argument go by.
 */
function showSheets(sheets: Partial<SheetPart>[], selected = 0): void {
	const parts = sheets.map((sheet, index) => ({ name: `Sheet ${index}`, visible: 1, ...sheet }));
	app.map._docLayer = {
		_lastStatusJSON: { parts },
		_selectedPart: selected,
	} as unknown as typeof app.map._docLayer;
}

test('without a status no sheet is anything', () => {
	const { tavlo } = app;
	expect([tavlo.isRTL(), tavlo.isPartHidden(0), tavlo.isPartProtected(0), tavlo.isPartSheetView(0)]).toEqual(
		Array(4).fill(false),
	);
	expect([tavlo.getHiddenPartCount(), tavlo.getVisiblePartCount(), tavlo.getHiddenPartNameArray()]).toEqual([
		0,
		0,
		[],
	]);
	// Only a protected sheet restricts editing, so without a status it is allowed; -1 means that
	// no view belongs to the sheet.
	expect([
		tavlo.isProtectedSheetEditAllowed(0, 'insertrows'),
		tavlo.getSheetViewPartForDefaultPart(0),
	]).toEqual([true, -1]);
	// -1 is the start value of `partWithActiveSheetView`, and an update without a status doesn't
	// change the answer for it.
	tavlo.updateActiveSheetView(0);
	expect(tavlo.hasActiveSheetView(-1)).toBe(true);
});

test('sheets are hidden, protected and coloured as the status says, and none beyond its list', () => {
	showSheets(
		[{}, { visible: 0, color: 'ff0000' }, { protected: 1, insertrowsallowed: 1, rtllayout: 1, color: '' }],
		2,
	);
	const { tavlo } = app;
	// -1 and 3 lie outside the three sheets and count as not hidden.
	expect([-1, 0, 1, 2, 3].map((part) => tavlo.isPartHidden(part))).toEqual([
		false,
		false,
		true,
		false,
		false,
	]);
	expect([tavlo.isAnyPartHidden(), tavlo.getVisiblePartCount(), tavlo.getHiddenPartNameArray()]).toEqual([
		true,
		2,
		['Sheet 1'],
	]);
	// An empty colour is the same as none.
	expect([1, 2].map((part) => tavlo.getPartColor(part))).toEqual(['ff0000', undefined]);
	expect(tavlo.isRTL()).toBe(true);
	// Sheet 2 is protected but permits inserting rows, and nothing else; sheet 0 isn't protected,
	// so the missing permission doesn't matter there.
	expect(tavlo.isProtectedSheetEditAllowed(2, 'insertrows')).toBe(true);
	expect(tavlo.isProtectedSheetEditAllowed(2, 'deleterows')).toBe(false);
	expect(tavlo.isProtectedSheetEditAllowed(0, 'deleterows')).toBe(true);
});

test('a sheet keeps its view in use until it is chosen itself', () => {
	// Sheet 1 is a view of sheet 0, whose hash it names as its default. Its `sheetviewid` of 0
	// must count as an identifier, though it is falsy.
	showSheets([{ hash: 'a' }, { hash: 'b', sheetviewid: 0, defaultviewhash: 'a' }, { hash: 'c' }], 1);
	const { tavlo } = app;
	expect([tavlo.isSelectedPartSheetView(), tavlo.getSheetViewPartForDefaultPart(0)]).toEqual([true, 1]);
	expect([0, 2].map((part) => tavlo.isDefaultPartOfSelectedSheetView(part))).toEqual([true, false]);
	// The steps build on each other: choosing view 1 records its default sheet 0, choosing the
	// unrelated sheet 2 leaves that alone, and choosing sheet 0 itself resets it to -1.
	const active = [1, 2, 0].map((selected) => {
		tavlo.updateActiveSheetView(selected);
		return tavlo.partWithActiveSheetView;
	});
	expect(active).toEqual([0, 0, -1]);
});

test('places in frozen panes are told by the split', () => {
	expect(app.isXOrdinateInFrozenPane(0)).toBe(false);
	showSheets([{}]);
	Object.assign(app.map._docLayer, {
		_splitPanesContext: { getSplitInCorePixels: () => ({ x: 100, y: 0 }) },
	});
	// With the split at 100 the pane covers 0 to 99: the split itself and negative places are
	// outside. The split of 0 for y means that no rows are frozen, so not even 0 is inside.
	expect([-1, 0, 99, 100].map((x) => app.isXOrdinateInFrozenPane(x))).toEqual([false, true, true, false]);
	expect(app.isYOrdinateInFrozenPane(0)).toBe(false);
});

/**
 * Fills the list with six slides whose identifiers are 100 to 105, so that an index can't be
 * mistaken for an identifier.
 */
function showSlides(selected: number[], hidden: number[] = []): void {
	app.slidra.partList = Array.from({ length: 6 }, (_, index): SlidePart => {
		const visible = hidden.includes(index) ? 0 : 1;
		return { part: String(100 + index), visible, selected: selected.includes(index) ? 1 : 0 };
	});
}

test('slides are known by their index and by their identifier', () => {
	const warn = vi.spyOn(console, 'warn').mockReturnValue();
	const { slidra } = app;
	// While the list is empty, nothing is hidden, an unknown identifier gives 0, and no warning is
	// logged.
	expect([slidra.isSlideHidden(10), slidra.areAllSlidesHidden(), slidra.getIndexFromPart('1')]).toEqual([
		false,
		false,
		0,
	]);
	expect([slidra.getSelectedSlidesCount(), slidra.getFirstSelectedSlideIndex()]).toEqual([0, -1]);
	expect(warn).not.toHaveBeenCalled();

	showSlides([3, 4], [1]);
	// Once there are slides, an index beyond them counts as hidden and is warned about, unlike
	// with the empty list.
	expect([0, 1, 10].map((index) => slidra.isSlideHidden(index))).toEqual([false, true, true]);
	expect([slidra.getSelectedSlidesCount(), slidra.getFirstSelectedSlideIndex()]).toEqual([2, 3]);
	expect([-1, 2, 3].map((index) => slidra.isSlideSelected(index))).toEqual([false, false, true]);
	// "104" is found at index 4; the unknown "999" falls back to 0 with a warning.
	expect(['104', '999'].map((part) => slidra.getIndexFromPart(part))).toEqual([4, 0]);
	expect(warn.mock.calls).toEqual([
		['Index is bigger than the part count (isSlideHidden): 10'],
		['No part with identifier (getIndexFromPart): 999'],
	]);
	showSlides([], [0, 1, 2, 3, 4, 5]);
	expect(slidra.areAllSlidesHidden()).toBe(true);
});

// The selection must match a section exactly. "Middle" starts at 2 and has 3 slides, so it needs
// 2, 3 and 4: a gap, a missing slide or one too many gives no name.
test.each([
	[[2, 3, 4], 'Middle'],
	[[2, 4], undefined],
	[[2], undefined],
	[[2, 3, 4, 5], undefined],
])('the slides %j fill the section %s', (selected, name) => {
	app.slidra.sections = [
		{ id: 's', name: 'Start', startIndex: 0, slideCount: 2 },
		{ id: 'm', name: 'Middle', startIndex: 2, slideCount: 3 },
	];
	showSlides(selected);
	expect(app.slidra.getSelectedSectionName()).toBe(name);
});

test('files of some kinds open for reading', () => {
	expect(app.isViewModeExtension('pdf')).toBe(false);
	app.file.viewModeExtensions = 'pdf|odt';
	// Case doesn't matter, but the whole extension must match: "od" is only a piece of "odt". The
	// function is passed on bare, so it must work without `this`.
	expect(['PDF', 'od', ''].map(app.isViewModeExtension)).toEqual([true, false, false]);
});

// The server's answer is read from the blob; the one about the wrong server adds a reason to the
// caller's text, while another leaves the text as it is.
test.each([
	['wrong server', 'Failed, cluster configuration error: mis-matching serverid'],
	['other', 'Failed'],
])('a failed download with the answer "%s" says: %s', async (answer, text) => {
	const showSnackbar = vi.fn();
	app.map.uiManager = { showSnackbar } as unknown as typeof app.map.uiManager;
	await app.showAsyncDownloadError(new Blob([answer]), 'Failed');
	expect(showSnackbar).toHaveBeenCalledWith(text, '', undefined, 10_000);
});
