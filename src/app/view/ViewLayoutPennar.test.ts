/*
 * Opens a document of ten pages in a frame of 1000 by 600 before each test, then drives its layout
 * by scrolling, zooming, resizing and replacement. The tests share the opened document and its
 * active layout, so one that opens another document has to assign both again. Results are read
 * from the scroll properties, the viewed rectangle, the tile list and the messages sent to the
 * server. Names with a p, such as pX1, are in core pixels; x1 and y1 are in twips, 15 to a CSS
 * pixel.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../test/testCanvas';
import { openTestDocument, type TestDocument } from '../../../test/testDocument';
import { app } from '../../core/app';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { clientVisibleArea } from '../../protocol/tiles';
import { RenderManager } from '../tiles/RenderManager';
import type { ViewLayoutBase } from './ViewLayoutBase';
import { ViewLayoutPennar } from './ViewLayoutPennar';

let opened: TestDocument;
let layout: ViewLayoutBase;

/** At the default zoom a page is 816 by 1056 CSS pixels. */
beforeEach(() => {
	// Columns left of the page count as invalid here, though the centred view begins at -92. There
	// is no upper bound.
	vi.spyOn(RenderManager, 'isValidTile').mockImplementation(({ x, y }) => x >= 0 && y >= 0);
	opened = openTestDocument(10, 1000, 600);
	layout = app.activeDocument.activeLayout;
});

const lastVisibleArea = () =>
	clientVisibleArea.read(opened.sent.findLast((line) => line.startsWith(clientVisibleArea.prefix)) as string);

describe('scrolling', () => {
	test('stops at both ends, and moves only where there is something to see', () => {
		// The page is narrower than the frame and the view is already at the top, so neither axis
		// can move.
		expect(layout.scroll(50, -10)).toBe(false);
		expect(layout.scroll(0, 100)).toBe(true);
		expect(layout.scroll(0, 1e6)).toBe(true);
		// Ten pages of 1056 make 10560; the last position still fills the frame of 600.
		expect(layout.scrollProperties.viewY).toBe(10560 - 600);
		layout.scrollTo(layout.viewedRectangle.pX1, 300);
		expect(layout.scrollProperties.viewY).toBe(300);
	});

	test('the page is centred, and the server hears once of each new area', () => {
		// (1000 - 816) / 2 leaves 92 on either side, so the view begins at -92. In twips that is
		// -92 * 15 = -1380.
		expect(layout.viewedRectangle.pToArray()).toEqual([-92, 0, 1000, 600]);
		expect(lastVisibleArea()).toEqual({ x: -1380, y: 0, width: 15000, height: 9000 });
		const messages = opened.sent.length;
		layout.updateViewData();
		expect(opened.sent).toHaveLength(messages);
		// With the remembered area dropped, the same area is sent once more.
		layout.resetClientVisibleArea();
		layout.updateViewData();
		expect(opened.sent).toHaveLength(messages + 1);
	});

	test('asks for exactly the tiles that the frame touches', () => {
		const rows = () => [...new Set(layout.currentCoordList.map((tile) => tile.y / 256))];
		expect(rows()).toEqual([0, 1, 2]);
		// Column 3 begins at 768, and the page reaches 816.
		expect(layout.currentCoordList.map((tile) => tile.x / 256)).toContain(3);
		layout.scrollTo(-92, 2 * 256 - 600);
		// The view now spans 424 to 1024. Row 4 begins exactly at 1024 and must not be asked for.
		layout.scrollTo(-92, 4 * 256 - 600);
		expect(rows()).toEqual([1, 2, 3]);
		// The other edge: a view from 256 to 856 begins exactly with row 1, so row 0 stays out.
		layout.scrollTo(-92, 256);
		expect(rows()).toEqual([1, 2, 3]);
	});

	test.each([2, 300])('with %i pages the thumb reaches the end of its track, and no further', (pages) => {
		opened = openTestDocument(pages, 1000, 600);
		layout = app.activeDocument.activeLayout;
		layout.scroll(0, 1e9);
		const { startY, verticalScrollSize, verticalScrollRatio, viewY } = layout.scrollProperties;
		expect(startY + verticalScrollSize).toBe(600);
		// A precision of -1 allows a difference of less than 5 pixels.
		expect(startY * verticalScrollRatio).toBeCloseTo(viewY, -1);
	});
});

describe('zooming', () => {
	/** How far the document moves under a point of the canvas, in core pixels. */
	function moved(place: Pair, zoom: () => void): number {
		const under = layout.canvasToDocumentPoint(SimplePoint.fromCorePixels(place));
		zoom();
		return Math.hypot(layout.documentToViewX(under) - place[0], layout.documentToViewY(under) - place[1]);
	}

	test.each([1, 1.25, 2])('the text under the pointer stays there at a device pixel ratio of %f', (ratio) => {
		app.dpiScale = ratio;
		// A tile of 256 pixels covers 3840 twips at ratio 1, and half of that at ratio 2.
		app.map._docLayer.options.tileWidthTwips = 3840 / ratio;
		app.sectionContainer.onResize(600, 500);
		layout.applyZoom(12);
		layout.scrollTo(300, 4000);
		const place: Pair = [200, 333];
		const drift = moved(place, () => {
			for (const level of [13, 14, 15, 14, 13, 12, 11, 12]) {
				// The point is taken afresh at each level, so rounding errors could add up. The
				// outer call measures the whole way from level 12 back to 12, and its limit of 5
				// is far below eight steps of 2.
				const under = layout.canvasToDocumentPoint(SimplePoint.fromCorePixels(place));
				expect(moved(place, () => layout.applyZoom(level, under, place))).toBeLessThan(2);
			}
		});
		expect(drift).toBeLessThan(5);
	});

	test('without an anchor the top of the view stays', () => {
		layout.scrollTo(-92, 5000);
		const { y1 } = layout.viewedRectangle;
		for (const level of [13, 7, 10]) layout.applyZoom(level);
		// 30 twips are two CSS pixels.
		expect(Math.abs(layout.viewedRectangle.y1 - y1)).toBeLessThan(30);
	});

	test('only a new level is announced, and the map limits it', () => {
		const levels: number[] = [];
		opened.map.on('zoomend', () => levels.push(opened.map.getZoom()));
		for (const level of [25, 18, 0.5, 9.6]) layout.applyZoom(level);
		// 25 is cut to 18, so the 18 that follows is no news; 0.5 is raised to 1. The tiles use
		// the whole level 10 for 9.6.
		expect(levels).toEqual([18, 1, 9.6]);
		expect(opened.map._docLayer._tileZoom).toBe(10);
	});
});

describe('a new size of the document area', () => {
	test('is painted once, with the page centred and the reading place kept', async () => {
		layout.scrollTo(-92, 3000);
		// Lets the paint that the scrolling asked for pass before the spy starts to count.
		await new Promise(requestAnimationFrame);
		await new Promise(requestAnimationFrame);
		const paint = vi.spyOn(opened.tiles, 'onDraw');
		const resized = new Promise<void>((done) => {
			app.events.on('resize', () => done());
		});
		resizeDocumentArea(900, 500);
		await resized;
		// Two frames, so that a second paint would be counted too.
		await new Promise(requestAnimationFrame);
		await new Promise(requestAnimationFrame);
		expect(paint).toHaveBeenCalledTimes(1);
		// (900 - 816) / 2 = 42 is the new margin.
		expect(layout.viewedRectangle.pToArray()).toEqual([-42, 3000, 900, 500]);
	});

	test('of nothing, while a panel hides the document, changes nothing', () => {
		layout.scrollTo(-92, 3000);
		const messages = opened.sent.length;
		resizeDocumentArea(0, 0);
		layout.onResize();
		expect(opened.sent).toHaveLength(messages);
		resizeDocumentArea(1000, 600);
		layout.onResize();
		expect(layout.viewedRectangle.pToArray()).toEqual([-92, 3000, 1000, 600]);
	});
});

test('a layout that replaces another goes on at the page that was read', async () => {
	// The view spans 2956.8 to 3556.8. The fourth page begins at 3168 and fills most of it, so the
	// new layout starts there.
	layout.scrollTo(-92, 2.8 * 1056);
	const next = new ViewLayoutPennar();
	app.activeDocument.activeLayout = next;
	// The new layout gets its size and anchor by hand, before the queued tasks run.
	next.viewSize = app.activeDocument.fileSize;
	next.documentAnchorPosition = app.sectionContainer.getDocumentAnchor();
	while (app.layoutingService.runTheTopTask());
	expect(next.viewedRectangle.pY1).toBe(3 * 1056);

	// The old one no longer answers to the zoom.
	const old = layout.viewedRectangle;
	next.applyZoom(12);
	// Compares identity: even an equal rectangle, set anew, would fail.
	expect(layout.viewedRectangle).toBe(old);
});
