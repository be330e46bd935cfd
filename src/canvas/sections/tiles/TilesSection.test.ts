/*
 * Reads single pixels back to check what a section paints when only one tile of the view's own
 * level is there. Fakes put on `app` before each test give one pane over one page of 400 by 600
 * pixels, at 15 twips a pixel. Each tile has a single colour, so a pixel tells which layer was
 * painted last there.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { initDocumentState } from '../../../app/state/documentState';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { Tile } from '../../../app/tiles/Tile';
import { TileCoordData } from '../../../app/tiles/TileCoordData';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { Point } from '../../../geometry/Point';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { TilesSection } from './TilesSection';
import '../../../dom/theme.css';

/**
 * Not cleared between draws: as tiles are missing in each, fresh paper covers what the last one
 * left on the page.
 */
const context = new OffscreenCanvas(500, 500).getContext('2d') as unknown as CanvasRenderingContext2D;

const SHADOW = '196,199,203,255';
const PAPER = '0,255,0,255';
const TILE = '255,0,0,255';
const OTHER_TILE = '0,0,255,255';
const LINE = '221,227,234,255';

/** Where the view begins in the document, in core pixels; the section stands at 20, 30 on the canvas. */
const VIEW = [-10, 100] as const;

beforeEach(() => {
	window.tileSize = 256;
	initDocumentState();
	Object.assign(app, { twipsToPixels: 1 / 15, pixelsToTwips: 15, dpiScale: 1 });
	app.file.pennar.pageRectangleList = [[0, 0, 400 * 15, 600 * 15]];
	const viewBounds = new Bounds(new Point(...VIEW), new Point(VIEW[0] + 480, VIEW[1] + 470));
	const fakes = {
		map: {
			getZoom: () => 10,
			getTileSectionMgr: () => ({ zoomFrameScale: () => undefined }),
			_docLayer: { getSelectedPart: () => '0', isTavloRTL: () => false, options: { tileWidthTwips: 3840 } },
		},
		activeDocument: {
			activeModes: [0],
			getScaleZoom: () => 10,
			activeLayout: {
				// The document's zero lies at 20 + 10 = 30 and 30 - 100 = -70, so forEachPane
				// translates by 30 - 10 - 20 = 0 and -70 + 100 - 30 = 0.
				getPanes: () => [{ area: viewBounds, origin: [20 - VIEW[0], 30 - VIEW[1]], part: '0', mode: 0 }],
				viewedRectangle: SimpleRectangle.fromCorePixels([...VIEW, 480, 470]),
				documentToViewX: (point: SimplePoint) => point.pX - VIEW[0] + 20,
				documentToViewY: (point: SimplePoint) => point.pY - VIEW[1] + 30,
			},
		},
		sectionContainer: {
			getDocumentBackgroundColor: () => '#00ff00',
			isInZoomAnimation: () => false,
			getSectionWithName: () => undefined,
		},
	};
	Object.assign(app, fakes);
	vi.spyOn(RenderManager, 'isValidTile').mockReturnValue(true);
});

function pixelOf(x: number, y: number): string {
	// getImageData ignores the transform: x and y count from the canvas's corner, not the
	// section's.
	return context.getImageData(x, y, 1, 1).data.join();
}

async function makeTile(coords: TileCoordData, color: string): Promise<Tile> {
	const canvas = new OffscreenCanvas(256, 256);
	const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
	pen.fillStyle = color;
	pen.fillRect(0, 0, 256, 256);
	const tile = new Tile(coords);
	tile.image = await createImageBitmap(canvas);
	tile.hold(new Uint8Array(1), true);
	return tile;
}

/** The view's level has only this tile. */
function drawWith(tile: Tile, followsZoom = false): void {
	vi.spyOn(RenderManager, 'get').mockImplementation((coords) =>
		coords.key() === tile.coords.key() ? tile : undefined,
	);
	const section = new TilesSection();
	section._followsZoom = followsZoom;
	section.context = context;
	section.myTopLeft = [20, 30];
	context.setTransform(1, 0, 0, 1, 20, 30);
	section.onDraw();
}

test('tiles stand at their place, and a page without them shows paper and grey lines', async () => {
	drawWith(await makeTile(new TileCoordData(0, 256, 10, '0'), 'red'));

	// The tile begins 10 pixels right of the section's corner and 156 below it.
	expect([pixelOf(29, 186), pixelOf(30, 185), pixelOf(30, 186), pixelOf(285, 441)]).toEqual([
		SHADOW,
		PAPER,
		TILE,
		TILE,
	]);
	// The page's top is at -70; margin 72, heading 21 and gap 15 put the first grey line at 38 to
	// 46.
	expect([pixelOf(100, 42), pixelOf(429, 190), pixelOf(430, 190)]).toEqual([LINE, PAPER, SHADOW]);
});

test("another level's tiles stand in for missing ones, and after a zoom for those that are out of date", async () => {
	const own = await makeTile(new TileCoordData(0, 256, 10, '0'), 'red');
	// Its side is a fifth longer in the view.
	const other = await makeTile(new TileCoordData(0, 256, 9, '0'), 'blue');
	// Two levels down it would cover about 9 of the view's 20 parts, against 7 for level 9: black
	// loses only because it is out of date.
	const stale = await makeTile(new TileCoordData(0, 0, 8, '0'), 'black');
	stale.forceKeyframe(5);
	vi.spyOn(RenderManager, 'getTilesWithBitmaps').mockReturnValue([own, other, stale]);
	const colors = () => [pixelOf(130, 210), pixelOf(130, 330), pixelOf(310, 330), pixelOf(336, 330)];
	drawWith(own);
	// The level 9 tile spans x from 30 to 337 and begins at y 237: the first point lies above it,
	// the second in both tiles, the others right of the own tile, which ends at 286.
	expect(colors()).toEqual([TILE, TILE, OTHER_TILE, OTHER_TILE]);
	expect(pixelOf(338, 330)).toBe(PAPER);
	own.forceKeyframe(5);
	drawWith(own, true);
	// After a zoom the outdated tile is painted first, so the other level hides it where both lie,
	// at the second point.
	expect(colors()).toEqual([TILE, OTHER_TILE, OTHER_TILE, OTHER_TILE]);
	// Somebody types: the sharp tile stays until its change comes.
	drawWith(own);
	expect(colors()).toEqual([TILE, TILE, OTHER_TILE, OTHER_TILE]);
});
