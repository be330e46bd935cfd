/*
 * Checks the two layouts that show several panes, the grid of pages and the comparison of two
 * versions, on real test documents. Each test makes its layout the active one first, because the
 * helpers and the app's own visibility check work through the active layout. One helper converts a
 * document point to the canvas and back; the other scrolls to a point that must be hidden
 * beforehand.
 */
import { expect, test } from 'vitest';
import { openTestDocument } from '../../../test/testDocument';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import { TileMode, ViewLayoutCompareChanges } from './ViewLayoutCompareChanges';
import { ViewLayoutMultiPage } from './ViewLayoutMultiPage';

/** The document point under a place on the canvas leads back to that place. */
function expectRoundTrip(point: SimplePoint): void {
	const layout = app.activeDocument.activeLayout;
	const place = SimplePoint.fromCorePixels([layout.documentToViewX(point), layout.documentToViewY(point)]);
	const found = layout.canvasToDocumentPoint(place);
	expect([found.pX, found.pY]).toEqual([point.pX, point.pY]);
}

/** A caret somewhere else in the document comes into sight. */
function expectFollowed(x: number, y: number): void {
	app.activeDocument.mouseControl = {} as typeof app.activeDocument.mouseControl;
	// Without this check, a point already in sight would pass with no scrolling at all.
	expect(app.isPointVisibleInTheDisplayedArea([x, y])).toBe(false);
	app.map._docLayer.scrollToPos(new SimplePoint(x, y));
	expect(app.isPointVisibleInTheDisplayedArea([x, y])).toBe(true);
}

test('pages stand in rows, and each place on them is found again', () => {
	openTestDocument(5, 2000, 1200);
	const layout = new ViewLayoutMultiPage();
	app.activeDocument.activeLayout = layout;
	layout.reset();
	// Two pages of 816 and a gap of 20 take 1652 of 2000, which leaves 174 at the left. Rows are
	// 1056 + 20 = 1076 apart.
	expect(layout.pages.map(({ view: [x, y] }) => [x, y])).toEqual([
		[174, 20],
		[1010, 20],
		[174, 1096],
		[1010, 1096],
		[174, 2172],
	]);
	// The second row begins at 1096, just inside the height of 1200; the third, at 2172, is out of
	// sight.
	expect(layout.getPanes()).toHaveLength(4);
	for (const page of [0, 1, 3]) expectRoundTrip(new SimplePoint(3000, page * 15840 + 1500));

	// A tile at the edge of two pages is asked for once.
	const tiles = layout.currentCoordList.map((coords) => coords.key());
	expect(new Set(tiles).size).toBe(tiles.length);

	// Below the window, though the page beside it goes on in the text and begins in sight.
	expect(layout.viewedRectangle.containsY(2 * 15840 + 8000)).toBe(true);
	// 8000 twips are about 533 pixels, so the point lies near 1096 + 533 = 1629.
	expectFollowed(3000, 2 * 15840 + 8000);
	expectFollowed(3000, 4 * 15840 + 15000);
});

test('two versions stand beside each other, and the side says which is meant', () => {
	openTestDocument(3, 1200, 800);
	const layout = new ViewLayoutCompareChanges();
	app.activeDocument.activeLayout = layout;
	app.activeDocument.activeModes = [TileMode.LeftSide, TileMode.RightSide];
	layout.adjustViewZoomLevel();
	layout.refreshView();

	const [left, right] = layout.getPanes();
	expect([left.mode, right.mode]).toEqual([1, 2]);
	expect(right.origin[0] - left.origin[0]).toBe(app.activeDocument.fileSize.pX + 2 * layout.viewGap);
	for (const mode of [TileMode.LeftSide, TileMode.RightSide]) {
		// Both versions share the same document coordinates; the mode in the point picks the side.
		expectRoundTrip(new SimplePoint(3000, 1500, -1, mode));
		expect(layout.lastTileMode).toBe(mode);
	}
	const modes = layout.currentCoordList.map((coords) => coords.mode);
	// Both sides show the same stretch, so each needs half of the tiles.
	expect(modes.filter((mode) => mode === 1)).toHaveLength(modes.length / 2);

	expectFollowed(3000, 2 * 15840);
	layout.applyZoom(12);
	const height = layout.scrollProperties.viewY;
	// This point is only 20 CSS pixels further down but near the right edge of the page, so the
	// view has to move sideways alone.
	expectFollowed(11500, 2 * 15840 + 300);
	expect(layout.scrollProperties.viewY).toBe(height);
	expect(layout.scrollProperties.viewX).toBeGreaterThan(0);
});
