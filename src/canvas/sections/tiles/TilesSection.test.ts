import { beforeEach, expect, test, vi } from 'vitest';
import { initDocumentState } from '../../../app/state/documentState';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { Tile } from '../../../app/tiles/Tile';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { Point } from '../../../geometry/Point';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { TilesSection } from './TilesSection';
import '../../../dom/theme.css';

const context = new OffscreenCanvas(500, 500).getContext('2d') as unknown as CanvasRenderingContext2D;

const EMPTY = '0,0,0,0';
const PAPER = '0,255,0,255';
const TILE = '255,0,0,255';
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
			getTileSectionMgr: () => ({ _paintContext: () => ({ viewBounds }) }),
			_docLayer: { getSelectedPart: () => '0' },
		},
		activeDocument: {
			activeModes: [0],
			activeLayout: {
				viewedRectangle: SimpleRectangle.fromCorePixels([...VIEW, 480, 470]),
				documentToViewX: (point: SimplePoint) => point.pX - VIEW[0] + 20,
				documentToViewY: (point: SimplePoint) => point.pY - VIEW[1] + 30,
			},
		},
		sectionContainer: { getDocumentBackgroundColor: () => '#00ff00' },
	};
	Object.assign(app, fakes);
	vi.spyOn(RenderManager, 'isValidTile').mockReturnValue(true);
});

function pixelOf(x: number, y: number): string {
	return context.getImageData(x, y, 1, 1).data.join();
}

test('tiles stand at their place, and a page without them shows paper and grey lines', async () => {
	const red = new OffscreenCanvas(256, 256);
	const pen = red.getContext('2d') as OffscreenCanvasRenderingContext2D;
	pen.fillStyle = 'red';
	pen.fillRect(0, 0, 256, 256);
	const image = await createImageBitmap(red);
	vi.spyOn(RenderManager, 'get').mockImplementation((coords) => {
		const tile = new Tile(coords);
		if (coords.x === 0 && coords.y === 256) tile.image = image;
		return tile;
	});

	const section = new TilesSection();
	section.context = context;
	section.myTopLeft = [20, 30];
	context.translate(20, 30);
	section.onDraw();

	// The tile begins 10 pixels right of the section's corner and 156 below it.
	expect([pixelOf(29, 186), pixelOf(30, 185), pixelOf(30, 186), pixelOf(285, 441)]).toEqual([
		EMPTY,
		PAPER,
		TILE,
		TILE,
	]);
	expect([pixelOf(100, 42), pixelOf(429, 190), pixelOf(430, 190)]).toEqual([LINE, PAPER, EMPTY]);
});
