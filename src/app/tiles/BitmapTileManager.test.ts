/*
 * Drives a real BitmapTileManager, with real task workers, against fakes of the map, the layout,
 * the drawing container and the socket. A test feeds it tile messages through `answer` and change
 * notices through `invalidate`, waits with `decoded` where pictures are needed, then looks at
 * pixels, tiles or the lines in `sent`. The fakes read `view` whenever they are called, so a test
 * moves or resizes the view by writing to it. Timers are fake and must be advanced by hand, while
 * the workers run in real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { SimplePoint } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { startTaskWorkers } from '../../initialization/taskWorkers';
import { delta, tile as keyframe } from '../../protocol/tiles';
import { taskWorkers } from '../connection/taskWorkers';
import { initDocumentState } from '../state/documentState';
import { BitmapTileManager } from './BitmapTileManager';
import { BLUE, frame, keyframeRows, RED, repeatedByte, solidKeyframe } from './encodeTile.fixture';
import { TileCoordData } from './TileCoordData';

let manager: BitmapTileManager;
/** The lines that the client has sent. */
let sent: string[];
/** Fills in for the parts around the manager; a test changes what it needs. */
let view: {
	docType: string;
	isEditMode: boolean;
	zoom: number;
	x: number;
	y: number;
	width: number;
	height: number;
	direction: [number, number];
};

const timers = () => app.timerRegistry.names;
/**
 * The spy serves the whole file, so its calls are cleared at the end of each setup; it also keeps
 * expected errors out of the output.
 */
const errors = vi.spyOn(app.console, 'error').mockImplementation(() => {});

beforeEach(() => {
	// Requests are repeated after some seconds, which a busy machine may need for a test.
	vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
	window.tileSize = 256;
	initDocumentState();
	sent = [];
	// The view shows two tiles by two, of a document of ten by a thousand.
	view = {
		docType: 'text',
		isEditMode: true,
		zoom: 10,
		x: 0,
		y: 0,
		width: 512,
		height: 512,
		direction: [0, 0],
	};
	// A core pixel is 15 twips here, so a tile of 256 pixels covers 256 * 15 = 3840 twips.
	// Positions in messages are multiples of that, positions in TileCoordData multiples of 256.
	Object.assign(app, { twipsToPixels: 1 / 15, pixelsToTwips: 15, dpiScale: 1 });
	app.tile.size = new SimplePoint(3840, 3840);
	// The far corner belongs to the bounds, hence the - 1: a view of 512 pixels from 0 ends at
	// 511, in tile 1, and doesn't reach tile 2.
	const viewport = () =>
		new Bounds(new Point(view.x, view.y), new Point(view.x + view.width - 1, view.y + view.height - 1));
	const fakes = {
		map: {
			getZoom: () => view.zoom,
			isEditMode: () => view.isEditMode,
			_partsDirection: 1,
			fire: vi.fn(),
			_docLayer: {
				_documentInfo: '{}',
				_canonicalIdInitialized: true,
				options: { tileWidthTwips: 3840 },
				_selectedPart: 0,
				getSelectedPart: () => '0',
				// Two parts exist, "0" and "1"; an index beyond them gives an empty string.
				getPartFromIndex: (index: number) => ['0', '1'][index] ?? '',
				getSplitPanesContext: () => undefined,
				isTavlo: () => view.docType === 'spreadsheet',
				isSlidra: () => view.docType === 'presentation',
				isSketo: () => false,
				_sendClientZoom: () => sent.push('clientzoom'),
			},
		},
		activeDocument: {
			fileSize: new SimplePoint(38400, 3840000),
			activeModes: [0],
			activeLayout: {
				get frameSize() {
					return new SimplePoint(view.width * 15, view.height * 15);
				},
				get viewedRectangle() {
					return SimpleRectangle.fromCorePixels([view.x, view.y, view.width, view.height]);
				},
				getViewportCorePixelBounds: viewport,
				getPreFetchCorePixelBounds: viewport,
				getLastPanDirection: () => view.direction,
				getCurrentCoordList: () => visibleTiles(),
				getPartSize: () => app.activeDocument.fileSize,
				hasSeveralPanes: () => false,
				areasInSight: () => [app.activeDocument.activeLayout.viewedRectangle],
				sendClientVisibleArea: () => sent.push('clientvisiblearea'),
			},
		},
		sectionContainer: {
			pauseDrawing: vi.fn(),
			resumeDrawing: vi.fn(),
			requestReDraw: vi.fn(),
			deferDrawing: vi.fn(),
			isInZoomAnimation: () => false,
			redrawNow: vi.fn(),
			getWidth: () => view.width,
			getHeight: () => view.height,
		},
		socket: {
			...taskWorkers,
			workers: [],
			workerMessageHandlers: new Map(),
			workerErrorHandlers: [],
			sendMessage: (line: string) => sent.push(line),
		},
	};
	Object.assign(app, fakes);
	// The workers are taken over by a method of the socket, so the fakes have to be on `app`
	// before this.
	app.socket._takeOverWorkers(startTaskWorkers());
	manager = new BitmapTileManager();
	manager.initialize();
	errors.mockClear();
});

afterEach(() => {
	manager.discardAllCache();
	app.socket.disableTaskWorkers();
	vi.useRealTimers();
});

/**
 * The zoom level is read at the call, so a test that changes it must do so before it makes
 * coordinates.
 */
const at = (column: number, row: number) => new TileCoordData(column * 256, row * 256, view.zoom, '0', 0);

function visibleTiles(): TileCoordData[] {
	const tiles: TileCoordData[] = [];
	// Shifting by 8 divides by 256 and rounds down. With y = 256 and height 512 this gives rows 1
	// and 2; row 3 begins at 768, just where the view ends.
	for (let y = view.y >> 8; y * 256 < view.y + view.height; y++) {
		for (let x = view.x >> 8; x * 256 < view.x + view.width; x++) tiles.push(at(x, y));
	}
	return tiles;
}

/** The server answers for one tile; the batch ends when no other message follows. */
function answer(
	column: number,
	row: number,
	wid: number,
	content?: Uint8Array<ArrayBuffer>,
	form = keyframe,
): void {
	// The column and row become twips of zoom level 10, whatever `view.zoom` says.
	const line = form.write({
		nviewid: 0,
		part: '0',
		width: 256,
		height: 256,
		tileposx: column * 3840,
		tileposy: row * 3840,
		tilewidth: 3840,
		tileheight: 3840,
		wid,
	});
	manager.beginTransaction();
	// Without content the manager gets undefined, which is an answer that brings no news. The form
	// decides both the message line and the keyframe flag, so the two can't disagree.
	manager.onTileMsg(line, content && { rawData: content, isKeyframe: form === keyframe });
	manager.endTransaction();
	manager.sendProcessedResponse();
}

/** The server says that a place has changed. */
function invalidate(column: number, row: number, wid?: number): void {
	// The place spans 100 to 300 of the tile's 3840 twips both ways, so it touches no neighbour.
	const place = new SimpleRectangle(column * 3840 + 100, row * 3840 + 100, 200, 200);
	manager.overlapInvalidatedRectangleWithView('0', 0, wid, place);
}

const decoded = () => expect.poll(() => manager.isDecoding()).toBe(false);
const staleTilesAskedFor = () => expect.poll(timers).not.toContain('staleTiles');
/**
 * Taking empties the list, so each look sees only what was sent since the last one.
 */
const take = () => sent.splice(0);

/** The columns and rows that each request since the last look has named. */
const takeAsked = () =>
	take().flatMap((line) => {
		if (!line.startsWith('tilecombine')) return [];
		// The pattern matches tileposx first and tileposy second, and the two lists pair up by
		// index: "0,3840" and "0,0" become "0,0 1,0".
		const [x, y] = [...line.matchAll(/tilepos.=(\S+)/g)].map(([, list]) => list.split(',').map(Number));
		return x.map((left, i) => `${left / 3840},${y[i] / 3840}`).join(' ');
	});

function pixelOf(column: number, row: number): number[] {
	const canvas = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
	// On a canvas of one pixel only the tile's top left pixel is left to read, as red, green, blue
	// and alpha. A tile without a picture makes drawImage throw, which fails the test.
	canvas.drawImage(manager.get(at(column, row))?.image as ImageBitmap, 0, 0);
	return [...canvas.getImageData(0, 0, 1, 1).data];
}

const blueSpan = () => frame([100, 0, 0, 1, ...BLUE, 116]);

test('the view and a margin around it are asked for in one message, after the view itself', () => {
	manager.update();
	// The view covers columns and rows 0 and 1. One more tile on each side would begin at -1,
	// which the document doesn't have, so 3 by 3 tiles remain. An oldwid of 0 stands for a tile of
	// which the client holds nothing.
	expect(take()).toEqual([
		'clientzoom',
		'clientvisiblearea',
		'tilecombine nviewid=0 part=0 width=256 height=256 tileposx=0,3840,7680,0,3840,7680,0,3840,7680 ' +
			'tileposy=0,0,0,3840,3840,3840,7680,7680,7680 oldwid=0,0,0,0,0,0,0,0,0 tilewidth=3840 tileheight=3840',
	]);
	manager.update();
	expect(take(), 'while the answers are on their way').toEqual(['clientzoom', 'clientvisiblearea']);
	expect(timers()).toContain('skippedTileRetry');
});

test('the margin is wider where the view moves to', () => {
	view.direction = [1, 0];
	const range = manager.expandTileRange(new Bounds(new Point(0, 0), new Point(1, 1)));
	// Column and row -1 are still in the range; leaving out what lies before the document isn't
	// the job of this method.
	expect(range.toRectangle()).toEqual([-1, -1, 5, 3]);
});

test('nothing is asked for before the document and the size of the view are known', () => {
	const layer = app.map._docLayer;
	layer._documentInfo = '';
	manager.update();
	layer._documentInfo = '{}';
	view.width = 0;
	manager.update();
	expect(take()).toEqual([]);
	view.width = 512;
	// `update` isn't called again: a retry left behind by the refused calls sends the lines by
	// itself once the view has a size.
	vi.advanceTimersByTime(200);
	expect(take()).toHaveLength(3);
});

// Each row gives the tiles handed in and the messages expected, one string a message. The last row
// shows that a message needn't be a closed block: 0,1 travels with 2,0 and 3,0, though its only
// neighbour is 0,0.
test.each([
	['a block', ['0,0', '1,0', '0,1', '1,1'], ['0,0 1,0 0,1 1,1']],
	['a longer row below', ['0,0', '1,0', '0,1', '1,1', '2,1'], ['0,0 1,0 0,1 1,1', '2,1']],
	['a gap', ['0,0', '2,0', '0,1'], ['0,0 0,1', '2,0']],
	['a gap and a neighbour', ['0,0', '2,0', '3,0', '0,1'], ['0,0', '2,0 3,0 0,1']],
])('neighbours travel together: %s', (_case, tiles, groups) => {
	manager.addTiles(tiles.map((tile) => at(...(tile.split(',').map(Number) as [number, number]))));
	expect(takeAsked()).toEqual(groups);
});

test('keyframes and deltas become pictures, and are acknowledged', async () => {
	answer(0, 0, 5, solidKeyframe(RED));
	answer(1, 0, 6, solidKeyframe(BLUE));
	// Two tiles are being decoded, but drawing is paused just once, and resumed once when both are
	// done.
	expect(app.sectionContainer.pauseDrawing).toHaveBeenCalledOnce();
	await decoded();
	expect(app.sectionContainer.resumeDrawing).toHaveBeenCalledOnce();
	expect([pixelOf(0, 0), pixelOf(1, 0)]).toEqual([RED, BLUE]);

	answer(0, 0, 7, blueSpan(), delta);
	// An answer without content leaves the picture as it is, yet it has to be acknowledged like
	// the others.
	answer(0, 0, 8, undefined, delta);
	await decoded();
	expect(pixelOf(0, 0)).toEqual(BLUE);
	expect(take()).toEqual([
		'tileprocessed wids=5',
		'tileprocessed wids=6',
		'tileprocessed wids=7',
		'tileprocessed wids=8',
	]);
});

test('an answer that is older than the last change is asked for again at once', async () => {
	answer(0, 0, 5, solidKeyframe(RED));
	await decoded();
	take();
	// Two notices for one tile lead to one request. It names 5, the version held, and 0 for the
	// three other tiles in view. The later notice counts: version 11 is drawn but still older than
	// 12, so the tile is asked for again from 11 on; 13 settles it.
	invalidate(0, 0, 10);
	invalidate(0, 0, 12);
	expect(take(), 'more notices may come').toEqual([]);
	await staleTilesAskedFor();
	const asked = take();
	expect(asked, 'with the tiles in view that were never there').toHaveLength(1);
	expect(asked[0]).toContain('oldwid=5,0,0,0');

	answer(0, 0, 11, blueSpan(), delta);
	const again = expect.stringMatching(/^tilecombine .* tileposx=0 tileposy=0 oldwid=11 /);
	expect(take()).toEqual(['tileprocessed wids=11', again]);
	answer(0, 0, 13, undefined, delta);
	expect(take()).toEqual(['tileprocessed wids=13']);
	expect(manager.get(at(0, 0))?.needsFetch()).toBe(false);
});

test('a change marks a tile whose first picture is still on its way', () => {
	manager.update();
	// The tile has no picture, but `update` has already made an entry for it, and that is what the
	// notice marks. Version 8 is older than notice 9 and leaves the mark; version 10 removes it.
	invalidate(1, 1, 9);
	answer(1, 1, 8, solidKeyframe(RED));
	expect(manager.get(at(1, 1))?.needsFetch()).toBe(true);
	answer(1, 1, 10, solidKeyframe(RED));
	expect(manager.get(at(1, 1))?.needsFetch()).toBe(false);
});

test('on a late page and another zoom level, a change marks the tile that shows it', () => {
	view.zoom = 11;
	const [above, tile, below] = [899, 900, 901].map((row) => manager.createTile(at(0, row)));
	// 3840 / 1.2 twips a tile.
	manager.overlapInvalidatedRectangleWithView('-1', 0, 4, new SimpleRectangle(0, 900 * 3200 + 1, 10, 3198));
	expect([above, tile, below].map(({ invalidFrom }) => invalidFrom)).toEqual([undefined, 4, undefined]);
});

test('answers are filed under the zoom level they were drawn for', () => {
	const line = (tilewidth: number) =>
		`tile: nviewid=0 part=0 width=256 height=256 tileposx=${tilewidth * 2} tileposy=0 tilewidth=${tilewidth} tileheight=${tilewidth} wid=1`;
	// Each level changes the width by a factor of 1.2 and the server sends it rounded: 3840 /
	// 1.2^8 is about 893.06, for level 18, and 3840 * 1.2^9 about 19813.6, for level 1. The
	// manager has to find the level in spite of that.
	for (const width of [3840, 3200, 4608, 893, 19814]) manager.onTileMsg(line(width));
	expect([...manager.tiles.values()].map(({ coords }) => [coords.x, coords.z])).toEqual(
		[10, 11, 9, 18, 1].map((z) => [512, z]),
	);
});

test.each([
	['broken compression', Uint8Array.of(1, 2, 3, 4, 5)],
	// Some decoders never end on this one.
	['a frame that leads nowhere', Uint8Array.of(40, 181, 47, 253, 0, 163, 202, 248, 232, 138, 96, 248, 174)],
	['a tile that unpacks to 5 MB', Uint8Array.of(...solidKeyframe(RED), ...repeatedByte(116, 40))],
	[
		'a hundred bytes that copy rows for minutes',
		Uint8Array.of(...solidKeyframe(RED), ...repeatedByte(99, 31)),
	],
	['broken rows', frame(keyframeRows(() => RED).slice(0, 5000))],
	['a broken delta behind the rows', frame([...keyframeRows(() => RED), 7])],
])(
	'%s: one line in the log for each answer, and the tile is asked for again, but not for ever',
	async (_case, broken) => {
		// This neighbour must keep its picture through all the failures next to it.
		answer(1, 0, 4, solidKeyframe(BLUE));
		await decoded();
		// Five damaged answers give five lines in the log but just three new requests. Without
		// that limit, a tile that the server keeps sending damaged would be requested endlessly.
		for (let wid = 5; wid < 10; wid++) {
			answer(0, 0, wid, broken);
			await decoded();
		}
		expect(errors).toHaveBeenCalledTimes(5);
		expect(
			take().filter((line) => /^tilecombine .* tileposx=0 tileposy=0 oldwid=0 /.test(line)),
		).toHaveLength(3);
		expect(pixelOf(1, 0)).toEqual(BLUE);

		// Giving up on requests doesn't close the tile: a sound keyframe that arrives later is
		// still shown.
		answer(0, 0, 10, solidKeyframe(RED));
		await decoded();
		expect(pixelOf(0, 0)).toEqual(RED);
	},
);

test('after many changes in one place, the next brings a whole picture', async () => {
	answer(0, 0, 5, solidKeyframe(RED));
	// These are 104 deltas on one keyframe. The request after them names 0 instead of 109, so the
	// server sends a whole picture and the chain starts afresh.
	for (let wid = 6; wid < 110; wid++) answer(0, 0, wid, blueSpan(), delta);
	invalidate(0, 0, 120);
	take();
	await staleTilesAskedFor();
	expect(take()[0]).toContain('oldwid=0,0,0,0');
});

test('an answer without news leaves no place white that has no picture yet', () => {
	answer(0, 0, 5);
	// The answer is taken in, but there is nothing to show for it, so a request from 0 must follow
	// or the place would stay empty.
	expect(take().filter((line) => line.startsWith('tilecombine'))).toEqual([
		expect.stringContaining(' oldwid=0 '),
	]);
});

test('a delta for a tile whose content was dropped brings a whole picture', () => {
	// No keyframe came before, so the delta has nothing to build on. It is acknowledged all the
	// same.
	answer(0, 0, 5, blueSpan(), delta);
	expect(take()).toEqual(['tileprocessed wids=5', expect.stringMatching(/^tilecombine .* oldwid=0 /)]);
});

test('a tile line that says nothing useful is logged and skipped', () => {
	manager.onTileMsg('tile: part=0 tileposx=abc');
	expect(errors).toHaveBeenCalledOnce();
	expect(manager.tiles.size).toBe(0);
});

test('a damaged picture takes none away that has come behind it', async () => {
	answer(0, 0, 5, new Uint8Array([1, 2, 3]));
	// Both answers are under way together. When the first one fails, the second has already
	// replaced it, so the failure may neither remove the picture nor cause a request.
	answer(0, 0, 6, solidKeyframe(RED));
	await decoded();
	expect(pixelOf(0, 0)).toEqual(RED);
	expect(take().join()).not.toContain('tilecombine');
});

test('when the workers fail, everything is asked for anew and the page decodes', async () => {
	answer(0, 0, 5, solidKeyframe(RED));
	app.socket.onWorkerError(new Error('worker gone'));
	// The answer that the workers still had is given up at once; otherwise drawing would wait for
	// a result that never comes.
	expect(manager.isDecoding()).toBe(false);
	expect(take().at(-1)).toMatch(/^tilecombine /);
	// `answer` opens transactions of its own, so these are nested, and the work must still finish
	// once the outer one ends.
	manager.beginTransaction();
	answer(0, 0, 6, solidKeyframe(RED));
	answer(1, 0, 7, solidKeyframe(BLUE));
	manager.endTransaction();
	answer(1, 1, 8, solidKeyframe(RED));
	answer(1, 1, 9, blueSpan(), delta);
	await decoded();
	expect([pixelOf(0, 0), pixelOf(1, 0), pixelOf(1, 1)]).toEqual([RED, BLUE, BLUE]);
	expect(manager.pausedForCoherency).toBe(false);
});

test('pictures that were given back are made again without the server', async () => {
	answer(0, 0, 5, solidKeyframe(RED));
	answer(0, 0, 6, blueSpan(), delta);
	await decoded();
	manager.reclaimGraphicsMemory();
	expect(manager.get(at(0, 0))?.image).toBeUndefined();
	take();
	// The fake deferDrawing only records its callback, so the test runs the latest one itself. The
	// picture is then rebuilt from the keyframe and the delta that the tile still holds, which is
	// why no message goes out.
	vi.mocked(app.sectionContainer.deferDrawing).mock.lastCall?.[0]?.();
	await decoded();
	expect(pixelOf(0, 0)).toEqual(BLUE);
	expect(take()).toEqual([]);

	// The workers still know what the next delta builds on.
	answer(0, 0, 7, frame([100, 0, 0, 1, ...RED, 116]), delta);
	await decoded();
	expect(pixelOf(0, 0)).toEqual(RED);
});

test('tiles ahead of the view are decoded, and drawing waits for them when the view gets there first', async () => {
	// Row 2 lies below the view, which shows rows 0 and 1, so its content is kept but not decoded
	// yet.
	answer(0, 2, 5, solidKeyframe(RED));
	expect(manager.isDecoding()).toBe(false);
	view.direction = [0, 1];
	manager.initPreFetchAdjacentTiles();
	vi.advanceTimersByTime(50);
	expect(manager.isDecoding()).toBe(true);
	expect(app.sectionContainer.pauseDrawing).not.toHaveBeenCalled();

	// The view now shows rows 1 and 2. Nothing was awaited since decoding began, so the tile is
	// surely unfinished and drawing has to pause for it.
	view.y = 256;
	manager.requestVisibleTiles(visibleTiles());
	expect(app.sectionContainer.pauseDrawing).toHaveBeenCalledOnce();
	await decoded();
	expect(app.sectionContainer.resumeDrawing).toHaveBeenCalledOnce();
	expect(pixelOf(0, 2)).toEqual(RED);
});

test('what lies around a view at rest is asked for a few tiles at a time, once the view itself is there', async () => {
	// The document has 5 by 4 tiles and the view shows 4 by 2 of them, which leaves 12 to fetch
	// around it.
	app.activeDocument.fileSize = new SimplePoint(5 * 3840, 4 * 3840);
	Object.assign(view, { width: 1024, isEditMode: true });
	manager.requestVisibleTiles(visibleTiles());
	manager.resetPreFetching(true);
	vi.advanceTimersByTime(1500);
	// The one request is that for the view itself; as long as it is unanswered, nothing around it
	// is asked for.
	expect(takeAsked()).toHaveLength(1);
	manager.clearPreFetch();
	for (const [i, { x, y }] of visibleTiles().entries()) answer(x / 256, y / 256, i + 1, solidKeyframe(RED));
	await decoded();
	take();

	manager.resetPreFetching(true);
	vi.advanceTimersByTime(1000);
	// A screenful is 8 tiles, so a round takes 2. The 10 that remain follow within two more
	// seconds, and then the timer must be gone.
	expect(takeAsked(), 'a quarter of a screenful').toEqual(['0,2 1,2']);
	vi.advanceTimersByTime(2000);
	expect(takeAsked().join(' ').split(' ').sort()).toEqual(
		['2,2', '3,2', '4,0', '4,1', '4,2', '0,3', '1,3', '2,3', '3,3', '4,3'].sort(),
	);
	expect(timers()).not.toContain('tilePreFetchRounds');
});

test('only the panes of a split sheet that scroll have tiles fetched around them, on the sides to which they do', () => {
	Object.assign(view, { docType: 'spreadsheet', x: 1024, y: 1024, isEditMode: false });
	const pane = (x: number, y: number, width: number, height: number) =>
		new Bounds([x, y], [x + width - 1, y + height - 1]);
	const split = {
		getSplitPos: () => ({ x: 256, y: 256 }),
		getViewRectangles: () => [],
		getPxBoundList: () => [
			pane(0, 0, 256, 256),
			pane(1280, 0, 256, 256),
			pane(0, 1280, 256, 256),
			pane(1280, 1280, 256, 256),
		],
		getPanesProperties: () => [
			{ xFixed: true, yFixed: true },
			{ xFixed: false, yFixed: true },
			{ xFixed: true, yFixed: false },
			{ xFixed: false, yFixed: false },
		],
	};
	Object.assign(app.map._docLayer, { getSplitPanesContext: () => split });
	const sides = manager
		.computeBorders()
		.map((border) => border.sides.map(({ min, max }) => `${min.x},${min.y}-${max.x},${max.y}`));
	// The pane fixed both ways has no entry. The second pane scrolls sideways and lies in column
	// 5, so it gets columns 6 and 4; the third does the same with rows. The last gets all four
	// sides, each with its corners.
	expect(sides).toEqual([
		['6,0-6,0', '4,0-4,0'],
		['0,6-0,6', '0,4-0,4'],
		['4,6-6,6', '4,4-6,4', '6,4-6,6', '4,4-4,6'],
	]);
});

test('the next slide is asked for while one is looked at', () => {
	view.docType = 'presentation';
	manager.update();
	take();
	vi.advanceTimersByTime(50 + 100);
	// The request has the four tiles that fill the view, without a margin. The second `update`
	// starts the wait again but adds no request, as these are still unanswered.
	expect(take()).toEqual([expect.stringMatching(/^tilecombine nviewid=0 part=1 .* tileposx=0,3840,0,3840 /)]);
	manager.update();
	vi.advanceTimersByTime(50 + 100);
	expect(takeAsked(), 'while it is on its way').toEqual([]);
});

test('it is told once when a view with empty places is complete', async () => {
	const events = vi.mocked(app.map.fire);
	// The view is now one tile wide and two high, so the first answer leaves a gap and the second
	// closes it. The delta after that fills no empty place and must not report again.
	view.width = 256;
	manager.requestVisibleTiles(visibleTiles());
	manager.markThumbnailStale();
	app.map.requestTabThumbnail = vi.fn();
	answer(0, 0, 1, solidKeyframe(RED));
	await decoded();
	expect(events).not.toHaveBeenCalled();
	answer(0, 1, 2, solidKeyframe(RED));
	await decoded();
	answer(0, 1, 3, blueSpan(), delta);
	await decoded();
	expect(events.mock.calls).toEqual([['statusindicator', { statusType: 'alltilesloaded' }]]);
	expect(app.map.requestTabThumbnail).toHaveBeenCalledOnce();
});

// Expected tiles read as x, zoom level and mode. The notice is for mode 0 and the twips 100 to
// 300. In a sheet it also marks the tile at 256 on level 11, which begins at 3200 twips, so there
// the place isn't compared. Side by side, it marks modes 1 and 2 but not 0.
test.each([
	['in a text', 'text', 'ViewLayoutPennar', [0], ['0,10,0']],
	['in a sheet, other zoom levels', 'spreadsheet', 'ViewLayoutTavlo', [0], ['0,10,0', '256,11,0']],
	['side by side, both states', 'text', 'ViewLayoutCompareChanges', [1, 2], ['0,10,1', '0,10,2']],
])('what a change puts out of date: %s', (_case, docType, type, activeModes, outdated) => {
	view.docType = docType;
	app.activeDocument.activeModes = activeModes;
	Object.assign(app.activeDocument.activeLayout, { type });
	for (const [x, mode] of [
		[0, 0],
		[256, 0],
		[0, 1],
		[0, 2],
	]) {
		manager.createTile(new TileCoordData(x, 0, 10, '0', mode));
	}
	manager.createTile(new TileCoordData(256, 0, 11, '0', 0));
	invalidate(0, 0, 5);
	const tiles = [...manager.tiles.values()].filter((tile) => tile.invalidFrom !== undefined);
	expect(tiles.map(({ coords: { x, z, mode } }) => `${x},${z},${mode}`)).toEqual(outdated);
});

test('far tiles go when there are too many, those in view stay', () => {
	// This makes 2200 tiles, of which 280 have to go.
	for (let row = 0; row < 220; row++) {
		for (let column = 0; column < 10; column++) manager.createTile(at(column, row));
	}
	manager.pruneTiles();
	expect(manager.tiles.size).toBe(1920);
	expect([manager.get(at(1, 1)), manager.get(at(9, 219))]).toEqual([expect.anything(), undefined]);
});

test('compressed content stays below its limit; the farthest tiles lose theirs first', () => {
	// Each answer holds 1 MB, 125 MB in all. The 23 farthest rows lose their content and 102 keep
	// it.
	const large = new Uint8Array(1024 * 1024);
	for (let row = 0; row < 125; row++) {
		const tile = manager.createTile(at(0, row));
		manager.updateTileDistance(tile, 10);
		answer(0, row, row + 1, large);
	}
	manager.pruneTiles();
	const held = [...manager.tiles.values()].filter((tile) => tile.hasKeyframe());
	// Two more are in view and don't count.
	expect(held.map(({ coords }) => coords.y / 256)).toEqual(Array.from({ length: 102 }, (_, row) => row));
});

test('only so many pictures are kept, the nearest ones', async () => {
	const bitmap = () => createImageBitmap(new ImageData(1, 1));
	// The number of pictures allowed depends on the screen's width in device pixels. The loop
	// makes 20 more than that, so that many must be given up.
	const limit = screen.width * devicePixelRatio >= 1280 ? 501 : 251;
	for (let row = 0; row < limit + 20; row++) {
		const tile = manager.createTile(at(0, row));
		manager.updateTileDistance(tile, 10);
		manager.setBitmapOnTile(tile, await bitmap());
	}
	expect(manager.tileBitmapList).toHaveLength(limit);
	const { tileBitmapList: list } = manager;
	// The list runs from the nearest tile to the farthest and has no tile without a picture; the
	// first entry has none before it to compare with.
	expect(
		list.every((tile, i) => tile.image && (!i || tile.distanceFromView >= list[i - 1].distanceFromView)),
	).toBe(true);

	manager.trimOffscreenTiles();
	// Only column 0 was filled, so of the four places in view just rows 0 and 1 have a picture to
	// keep.
	expect(manager.tileBitmapList.map(({ coords }) => coords.y)).toEqual(expect.arrayContaining([0, 256]));
	expect(manager.tileBitmapList).toHaveLength(2);
});
