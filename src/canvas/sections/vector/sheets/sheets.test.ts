/*
 * Runs the drawing of spreadsheets from the server's lines to the pixels. `take` hands a line to
 * the tile layer as if it had just arrived, with `answer` and `change` building whole answers and
 * updates for it; `asked` and `color` then redraw and read back the questions sent and one pixel.
 * `opened` and `layer` are made anew before each test, while `app` is shared by them all. The
 * messages of a test have to keep their order, since an update counts only if its `since` fits the
 * version that is held.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../../../test/testMap';
import { addMessages, rowOf } from '../../../../app/connection/messageTable';
import { RenderManager } from '../../../../app/tiles/RenderManager';
import { app } from '../../../../core/app';
import { documentMessages } from '../../../../layer/tile/messages';
import { sheetMessages } from '../../../../layer/tile/sheets/messages';
import { TavloTileLayer } from '../../../../layer/tile/sheets/TavloTileLayer';
import {
	cellCursorCommand,
	sheetGeometry,
	sheetGeometryCommand,
	withinCells,
	writeCell,
} from '../../../../protocol/cells';
import { type DocumentStatus, status } from '../../../../protocol/session';
import { MOST_BLOCKS, readPartRequest } from '../../../../protocol/vectors/pages';
import type { SheetBlockUpdate } from '../../../../protocol/vectors/sheets';
import { noSelection } from '../../../../selection/noSelection';
import { VectorPrimitiveRenderer } from '../../../../vector/VectorPrimitiveRenderer';

// Has to come before the `await import` below, which publishes into `vexa`. A static import of the
// feature would run ahead of this assignment.
Object.assign(window, { vexa: {} });
createTestMap();
await import('./feature');
addMessages(documentMessages, sheetMessages);

/**
 * In twips. At 15 twips to a pixel a column is 100 pixels wide and a row 20 high, which the pixel
 * read in `color` relies on.
 */
const [WIDTH, HEIGHT] = [1500, 300];
let opened: TestMap;
let layer: TavloTileLayer;

const take = (line: string) => rowOf(line)!.handle(layer, line);
/**
 * Lists of runs, each ending at an index: one size up to `last`, and nothing hidden or filtered up
 * to there. The first number of `hidden` is the state of the first run, and each later run has the
 * opposite one: `1:0 15 ` hides column 0 and shows 1 to 15.
 */
const axis = (size: number, last: number) => ({
	sizes: `${size}:${last} `,
	hidden: `0:${last} `,
	filtered: `0:${last} `,
});
/** With the size of each column and row, in twips, and the index of the last one. */
const showGrid = (columns: [size: number, last: number], rows: [size: number, last: number], more = {}) =>
	take(
		sheetGeometry.write({
			...{ commandName: sheetGeometryCommand, part: 0, hash: 'cargo' },
			...{ maxtiledcolumn: String(columns[1]), maxtiledrow: String(rows[1]) },
			...{ columns: { ...axis(...columns), ...more }, rows: axis(...rows) },
		}),
	);

/** A sheet in which one block fills the view. */
beforeEach(() => {
	vi.restoreAllMocks();
	opened = createTestMap();
	vi.spyOn(window, 'startsDrawnFromVectors').mockReturnValue(true);
	resizeDocumentArea(1049, 620);
	Object.assign(app, { dpiScale: 1, roundedDpiScale: 1 });
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(opened.map.uiManager, { initializeSpecializedUI() {}, getHighlightMode: () => false });
	opened.map.initTextInput('spreadsheet');
	layer = new TavloTileLayer({ docType: 'spreadsheet', viewId: 1, documentWidthTwips: 100 * WIDTH });
	opened.map._docLayer = layer;
	opened.map.addLayer(layer);
	opened.map._docLoaded = true;
	const fields: DocumentStatus = {
		...{ type: 'spreadsheet', width: 10 * WIDTH, height: 30 * HEIGHT, viewid: 1 },
		...{ partscount: 1, selectedpart: '0', parts: [{ name: 'Cargo', hash: 'cargo', visible: 1 }] },
	};
	layer._onStatusMsg(fields, status.write(fields));
	// Sixteen columns and 192 rows make three blocks of 64 rows, one below the other. A view 620
	// pixels high holds about 31 rows of 20 pixels, so it stays within the first block.
	showGrid([WIDTH, 15], [HEIGHT, 191]);
	// Nothing is painted before it.
	const cell = writeCell({ column: 5, row: 9, area: withinCells([5 * WIDTH, 9 * HEIGHT, WIDTH, HEIGHT]) });
	// The cursor is in column 5, row 9, well away from the pixel that `color` reads.
	take(`commandvalues: ${JSON.stringify({ commandName: cellCursorCommand.name, commandValues: cell })}`);
	app.sectionContainer.setDocumentBackgroundColor('#ffffff');
});

/**
 * Redraws first, as it is drawing that brings up the questions. `splice(0)` empties the list, so
 * each call tells only of what was sent since the last one. Other lines give `undefined`, which
 * `?? []` makes `flatMap` drop.
 */
const asked = () => {
	app.sectionContainer.redrawNow();
	const questions = opened.sent.splice(0).map((line) => /VectorPrimitives\?(.*)/.exec(String(line))?.[1]);
	return questions.flatMap((question) => question ?? []);
};
/**
 * The drawing is one rectangle over the first four rows of the block, kept with the first of them.
 * A coordinate is the index of a cell and an offset into it in twips: for `blockRow` 1 the
 * rectangle goes from row `[64, 0]` to `[67, 300]`, the lower edge of row 67. Where it lands
 * therefore depends on the grid shown last.
 */
const block = (blockRow: number, color: string, more: Partial<SheetBlockUpdate> = {}): SheetBlockUpdate => {
	const startRow = 64 * blockRow;
	const place = { blockRow, blockColumn: 0, startRow, startColumn: 0, endRow: startRow + 63, endColumn: 15 };
	const [first, last] = [
		[0, startRow],
		[15, startRow + 3],
	];
	const ends = {
		x: [first[0], 0],
		y: [first[1], 0],
		right: [last[0], WIDTH],
		bottom: [last[1], HEIGHT],
	} as const;
	const fill = { type: 'filledRectangle', bounds: [ends.x, ends.y, ends.right, ends.bottom], color };
	const content = { ink: ends, layers: { background: [fill] } };
	return { ...place, version: 5, bounds: ends, rows: [{ row: startRow, version: 5, content }], ...more };
};
/**
 * `fields` is spread last and wins over the defaults; `change` relies on that to turn the message
 * into an update.
 */
const answer = (fields: object) =>
	take(
		`commandvalues: inputSequence=0 ${JSON.stringify({
			...{ type: 'vectorprimitives', partId: 'cargo', mode: 0, epoch: 1, version: 5 },
			...{ blockRows: 64, blockColumns: 16, ...fields },
		})}`,
	);
/**
 * Fits on top of an `answer` with its version 5. A second change in the same test has to say
 * `since: 6`.
 */
const change = (fields: object) => answer({ type: 'vectorprimitivesdelta', since: 5, version: 6, ...fields });

/** Of the second row. */
function color(): string {
	// At 15 twips to a pixel, 50 is the middle of the first column and 30 that of the second row,
	// which goes from 20 to 40. The alpha value is dropped.
	app.sectionContainer.redrawNow();
	const [{ origin }] = app.activeDocument.activeLayout.getPanes();
	const { data } = app.sectionContainer.getContext().getImageData(origin[0] + 50, origin[1] + 30, 1, 1);
	return `#${[...data.slice(0, 3)].map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}

test('each block is asked for once, the one in sight first, and again only after a gap', () => {
	// The second one lies below the view and is fetched ahead; `2:0` is not asked for yet.
	expect(asked()).toEqual(
		['0:0', '1:0'].map((key, i) => `partid=cargo&mode=0&requestid=${i + 1}&blocks=${key}`),
	);
	answer({ requestId: 1, blocks: [block(0, '#FF0000')] });
	expect(color()).toBe('#ff0000');
	// The server has none there.
	answer({ requestId: 2, blocks: [] });
	// An empty answer settles its request too, otherwise `1:0` would turn up here again.
	expect(asked()).toEqual([]);

	change({ blocks: [block(0, '#00FF00', { from: 5, version: 6 })] });
	expect(color()).toBe('#00ff00');
	// Version 6 is held, so an update since 8 lacks what happened in between. It is not applied,
	// the green stays, and the new question names 6 as the version to go on from.
	change({ since: 8, version: 9, blocks: [block(0, '#0000FF', { from: 8, version: 9 })] });
	expect(color()).toBe('#00ff00');
	expect(asked()[0]).toMatch(/blocks=0:0&since=6&epoch=1$/);
});

test('a sheet that comes back is asked for again, whatever was asked about it before it went', () => {
	const show = (...hashes: string[]) => {
		const parts = hashes.map((hash) => ({ name: hash, hash, visible: 1 }));
		const fields: DocumentStatus = {
			...{ type: 'spreadsheet', width: 10 * WIDTH, height: 30 * HEIGHT, viewid: 1 },
			...{ partscount: hashes.length, selectedpart: '0', parts },
		};
		layer._onStatusMsg(fields, status.write(fields));
	};
	expect(asked()).toHaveLength(2);
	show('ships');
	asked();
	// The two questions from the start were never answered. If they still counted as open, nothing
	// would be asked about `cargo` now.
	show('cargo', 'ships');
	expect(asked()[0]).toContain('partid=cargo&');
});

test('that cells are out of date counts in its turn, behind the answers that came before', () => {
	// `false` leaves the line in the queue. Taken ahead of it, the line would call cells out of
	// date before an older answer has brought them.
	expect(layer.filterSlurpedMessage({ textMsg: 'invalidatetiles: EMPTY, 1' })).toBe(false);
});

test('far out, no request is for more blocks than the server gives, and the others follow', () => {
	// Request ids count from 1, the indices from 0. The empty answers settle the first questions
	// before the grid changes.
	for (const requestId of asked().keys()) answer({ requestId: requestId + 1, blocks: [] });
	// Columns of 7 pixels and rows of 1 make a block 112 by 64 pixels, so about ten by ten of them
	// cover the view. Of the second request only blocks that the first did not name count towards
	// the 44.
	showGrid([105, 255], [15, 1023]);
	const [first, second] = [...asked(), ...asked()].map((question) => readPartRequest(question).blocks!);
	expect([first.length, second.filter((key) => !first.includes(key)).length]).toEqual([MOST_BLOCKS, 44]);
});

test('the text of a hidden column is gone at once, and that of merged cells stays as long as one of them shows', () => {
	const drawn = block(0, '#FF0000');
	const [{ content }] = drawn.rows;
	// The text is a blue rectangle with the bounds of the red one below it, so the pixel is blue
	// just as long as the text is drawn.
	const children = [{ ...content.layers!.background![0], color: '#0000FF' }];
	const show = (more = {}) => {
		const text = [{ type: 'tavloCellText', column: 0, row: 0, children, ...more }];
		const rows = [{ ...drawn.rows[0], content: { ...content, layers: { ...content.layers, text } } }];
		answer({ blocks: [{ ...drawn, rows }] });
		return color();
	};
	expect(show()).toBe('#0000ff');
	showGrid([WIDTH, 15], [HEIGHT, 191], { hidden: '1:0 15 ' });
	// Column 0 is hidden now, and a text of that cell alone goes with it. With `endColumn: 1` the
	// text also belongs to column 1, which still shows.
	expect([show(), show({ endColumn: 1 })]).toEqual(['#ff0000', '#0000ff']);
});

test('drawing objects lie behind the cells or in front of them', () => {
	const primitives = [{ type: 'filledRectangle', bounds: [0, 0, WIDTH, HEIGHT], color: '#0000FF' }];
	// Anchored to row 1 and one cell large, so it covers the pixel that `color` reads. Its
	// primitives are in plain twips from its own corner, not in cells.
	const object = { anchorColumn: 0, anchorRow: 1, x: 0, y: 0, width: WIDTH, height: HEIGHT, primitives };
	const show = (objects: object) => answer({ blocks: [block(0, '#FF0000')], drawOrder: [7, 8], objects });
	show({ 7: { ...object, layer: 'back' }, 8: null });
	expect(color()).toBe('#ff0000');
	show({ 7: { ...object, layer: 'front' } });
	expect(color()).toBe('#0000ff');

	const draw = vi.spyOn(VectorPrimitiveRenderer.prototype, 'renderPrimitive');
	// Each object that is drawn shows up as one primitive of type `transform`, so this counts the
	// objects in sight.
	const drawn = () => {
		draw.mockClear();
		color();
		return draw.mock.calls.filter(([, primitive]) => primitive?.type === 'transform').length;
	};
	show({ 7: { ...object, layer: 'front' }, 8: { ...object, anchorRow: 150 } });
	expect(drawn()).toBe(1);
	// Row 150 begins 45000 twips down, and `y` takes the object up again by as much. What counts
	// is where the object lies, not whether its anchor cell is in view.
	show({ 7: { ...object, layer: 'front' }, 8: { ...object, anchorRow: 150, y: -150 * HEIGHT } });
	expect(drawn()).toBe(2);
});

test('drawing objects are made, deleted and dragged ahead of the answer', () => {
	const primitives = [{ type: 'filledRectangle', bounds: [0, 0, WIDTH, HEIGHT], color: '#0000FF' }];
	const object = { anchorColumn: 0, anchorRow: 1, x: 0, y: 0, width: WIDTH, height: HEIGHT, primitives };
	const told = { drawOrder: [7], objects: { 7: object } };
	answer({ blocks: [block(0, '#FF0000')], ...told });
	expect(color()).toBe('#0000ff');
	// Object 7 is left out, with its data kept, until the empty list below ends that.
	RenderManager.drawnElsewhere([7]);
	expect(color()).toBe('#ff0000');
	RenderManager.drawnElsewhere([]);

	const ids = () => RenderManager.requestPart(0, 0)!.order;
	RenderManager.deleteLocally('cargo', [7], 1000);
	expect([ids(), color()]).toEqual([[], '#ff0000']);
	// Other cells take other places: the deletion stays.
	showGrid([WIDTH, 15], [HEIGHT, 190]);
	expect(ids()).toEqual([]);
	RenderManager.deleteRefused();
	expect([ids(), color()]).toEqual([[7], '#0000ff']);
	// This time the server confirms the deletion, so a refusal that comes later finds nothing to
	// bring back.
	RenderManager.deleteLocally('cargo', [7], 1000);
	change({ drawOrder: [], objects: {} });
	RenderManager.deleteRefused();
	expect(ids()).toEqual([]);

	// Placed in twips on the sheet, without an anchor cell. The server's object with the same id
	// then takes its place, so 8 is in the order only once.
	RenderManager.addProvisionalObject(
		'cargo',
		{ id: 8, x: 0, y: HEIGHT, width: 9, height: 9, primitives },
		1000,
	);
	expect(ids()).toEqual([8]);
	change({ since: 6, version: 7, drawOrder: [8], objects: { 8: object } });
	expect([ids(), color()]).toEqual([[8], '#0000ff']);
});

test('what is malformed costs only itself, and a line in the log', () => {
	const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	asked();
	expect(() => answer({ requestId: 1, blockRows: 0 })).toThrow('Unusable cells of a sheet');
	// Two of the three blocks are malformed and cost a line in the log each; the good one is drawn
	// although it comes last.
	answer({ blocks: [{ ...block(1, '#0000FF'), rows: 5 }, null, block(0, '#FF0000')] });
	expect([color(), log.mock.calls.length]).toEqual(['#ff0000', 2]);

	const next = block(0, '#00FF00', { from: 5, version: 6 });
	const text = { type: 'textSimplePortion', text: 5, matrix: [1, 0, 0, 1, [0, 0], [0, 0]] };
	// Unusable borders and text join a good background in the same row. The background still has
	// to turn green.
	Object.assign(next.rows[0].content.layers!, {
		borders: [{ type: 'polygonStroke', path: 'M', line: 5 }],
		text: [text],
	});
	change({ blocks: [next] });
	expect(color()).toBe('#00ff00');
	change({
		since: 6,
		version: 7,
		blocks: [{ ...next, rows: [{ row: 0, content: { layers: { text: 5 } } }] }],
	});
	// Counted from the start: two lines for the blocks above and one more for both updates
	// together.
	expect([color(), log.mock.calls.length]).toEqual(['#00ff00', 3]);
});
