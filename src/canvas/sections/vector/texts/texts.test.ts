/*
 * Drives a tile layer holding a six-page text with hand-made server messages, and checks which
 * pages it asks for, what it draws and when it goes over to tiles. `beforeEach` builds a new map
 * and layer and tells them the document's status. `take` then feeds answers in through the message
 * table, while `asked` and `picture` redraw to bring out requests and pixels. Both `asked` and
 * `isLeft` empty `opened.sent` as they read it, so a message counts only once and the order of
 * calls matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../../../test/testMap';
import { addMessages, rowOf } from '../../../../app/connection/messageTable';
import { RenderManager } from '../../../../app/tiles/RenderManager';
import { askForFirstPage } from '../../../../app/vector/firstPage';
import type { VectorPartData } from '../../../../app/vector/VectorPartData';
import { ViewLayoutCompareChanges } from '../../../../app/view/ViewLayoutCompareChanges';
import { ViewLayoutMultiPage } from '../../../../app/view/ViewLayoutMultiPage';
import { ViewLayoutPennar } from '../../../../app/view/ViewLayoutPennar';
import { app } from '../../../../core/app';
import { documentMessages } from '../../../../layer/tile/messages';
import { PennarTileLayer } from '../../../../layer/tile/PennarTileLayer';
import { type DocumentStatus, status as statusForm } from '../../../../protocol/session';
import type { VectorEntry } from '../../../../protocol/vectors/pages';
import type { Primitive } from '../../../../protocol/vectors/primitives';
import { noSelection } from '../../../../selection/noSelection';
import { VectorPrimitiveRenderer } from '../../../../vector/VectorPrimitiveRenderer';

Object.assign(window, { vexa: {} });
createTestMap();
// Static imports run before any statement of a module. These two wait, so that `window.vexa` and a
// map exist while they load.
await import('./feature');
const { isPlainText, linesIn } = await import('./entryExtents');
addMessages(documentMessages);

/**
 * A page and its gap take 16080, so the sixth page starts at 5 * 16080 = 80400.
 */
const [WIDTH, HEIGHT, GAP] = [12240, 15840, 240];
const PAGES = 6;
let opened: TestMap;
let layer: PennarTileLayer;

const openedText: DocumentStatus = {
	...{ type: 'text', width: WIDTH, height: PAGES * (HEIGHT + GAP), viewid: 1 },
	...{ partscount: 1, selectedpart: '0' },
	pagerectangles: Array.from({ length: PAGES }, (_, page) => [0, page * (HEIGHT + GAP), WIDTH, HEIGHT]),
	pageids: Array.from({ length: PAGES }, (_, page) => `t${page + 1}`),
};

/**
 * Hands over the status both as an object and in its written form, made from the same values so
 * that they agree. A member given as undefined replaces the usual one.
 */
const tellStatus = (more: Partial<DocumentStatus> = {}) => {
	const text = { ...openedText, ...more };
	layer._onStatusMsg(text, statusForm.write(text));
};

beforeEach(() => {
	// Has to come before the spy below, which it would otherwise undo.
	vi.restoreAllMocks();
	opened = createTestMap();
	vi.spyOn(window, 'startsDrawnFromVectors').mockReturnValue(true);
	resizeDocumentArea(1000, 1200);
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(opened.map.uiManager, { initializeSpecializedUI() {} });
	opened.map.initTextInput('text');
	layer = new PennarTileLayer({ docType: 'text', viewId: 1 });
	opened.map._docLayer = layer;
	opened.map.addLayer(layer);
	opened.map._docLoaded = true;
	tellStatus();
	// Runs the layout tasks queued so far until none is left, so that none of them runs in the
	// middle of a test.
	while (app.layoutingService.runTheTopTask());
	app.sectionContainer.setDocumentBackgroundColor('#ffffff');
	// Forgets what the setup itself sent; `asked` would count it otherwise.
	opened.sent.length = 0;
});

test('what is no primitive is passed over, as it is when it is drawn', () => {
	const broken = [null, 7, {}, { type: 'group', children: 3 }] as unknown as Primitive[];
	expect(isPlainText(broken)).toBe(true);
	expect(linesIn({} as VectorPartData, { id: 1, x: 0, y: 0, primitives: broken } as VectorEntry)).toEqual([]);
});

const take = (values: object) =>
	rowOf('commandvalues:')!.handle(layer, `commandvalues: inputSequence=0 ${JSON.stringify(values)}`);
/**
 * Redraws first, since drawing is what brings out requests, then returns the page ids in the order
 * they were sent. Messages of other kinds are dropped, but they are used up too.
 */
const asked = () => {
	app.sectionContainer.redrawNow();
	const lines = opened.sent.splice(0).map(String);
	return lines.flatMap((line) => /VectorPrimitives\?partid=(\w+)/.exec(line)?.[1] ?? []);
};

/** Fifteen of them fill a page. */
function paragraph(id: number, text: string, place = id, more: object = {}): VectorEntry {
	// Place 0 starts at 440 and place 14 at 13040. With a height of 620, neighbours at whole
	// places stay 280 apart and don't touch.
	const [x, y, width, height] = [1440, 440 + place * 900, 9360, 620];
	// `more` is spread last, so it can replace even the type of the portion.
	const line = (index: number): Primitive => ({
		type: 'textHierarchyLine',
		children: [
			{
				...{ type: 'textSimplePortion', text, fontSize: 280, italic: true, familyname: 'serif' },
				...{ matrix: [280, 0, 0, 280, x, y + 240 + index * 310], ...more },
			} as Primitive,
		],
	});
	const children = [line(0), line(1)];
	return { id, parent: 2, x, y, width, height, primitives: [{ type: 'textHierarchyParagraph', children }] };
}

/**
 * Sends a page as a whole. Its version 1 is what the first delta of a test builds on.
 */
const page = (partId: string, objects: VectorEntry[], version = 1) =>
	take({
		...{ type: 'vectorprimitives', partId, mode: 0, epoch: 1, version },
		...{ slideWidth: WIDTH, slideHeight: HEIGHT, objects },
	});

test('pages in sight are asked for first, then those nearby, a few at a time', () => {
	expect(asked()).toEqual(['t1', 't2', 't3']);
	expect(asked()).toEqual([]);
	page('t1', []);
	page('t2', []);
	// Two of the three pages have come, but with t3 still open no further one is requested.
	expect(asked()).toEqual([]);
	// Scrolls to 79200, which leaves the top of t6 only 1200 below the upper edge of the view.
	app.activeDocument.activeLayout.scrollTo(0, 5 * HEIGHT * app.twipsToPixels);
	expect(asked()).toContain('t6');
});

test('the first page is asked for before there is anything that draws it, and only once', () => {
	askForFirstPage(openedText);
	RenderManager.initialize('text');
	RenderManager.matchVectorSections();
	// Covers the early request and the redraw together, so a second request for t1 would show up
	// as a further entry.
	expect(asked()).toEqual(['t1', 't2', 't3']);
	page('t1', []);
	expect(RenderManager.requestPartById('t1', 0)).toBeDefined();
});

test('after a change a page looks as if it had been drawn whole, though only little of it was', () => {
	const ids = Array.from({ length: 15 }, (_, i) => i + 4);
	page(
		't1',
		ids.map((id) => paragraph(id, `Paragraph ${id} fjord`, id - 4)),
	);
	const picture = () => {
		app.sectionContainer.redrawNow();
		const { canvas } = app.sectionContainer;
		return app.sectionContainer.getContext().getImageData(0, 0, canvas.width, canvas.height).data;
	};
	// The first full drawing happens before the spy is set, so it isn't counted.
	picture();
	const renderEntry = vi.spyOn(VectorPrimitiveRenderer.prototype, 'noteObject');
	// Counts different ids, not calls: an object drawn twice counts once, and calls without an id
	// are left out. Reading clears the record.
	const drawn = () => new Set(renderEntry.mock.calls.splice(0).flatMap(([id]) => id ?? [])).size;
	let version = 1;
	// Members are evaluated from top to bottom, so `since` takes the old number before `version`
	// raises it: the first change goes from 1 to 2. Swapped, a delta would start from its own
	// result.
	const change = (objects: VectorEntry[], removed: number[] = [], order?: number[]) =>
		take({
			...{ type: 'vectorprimitivesdelta', partId: 't1', mode: 0, epoch: 1 },
			...{ since: version, version: ++version, objects, removed, order },
		});
	const underlined = { type: 'textDecoratedPortion', underline: true };
	// `most` limits how many objects may be drawn for a step. The page never holds more than 16,
	// the first 15 and number 30, so a limit of 16 allows a full redraw. Number 30 at place 14.3
	// starts at 13310 and overlaps number 18, which ends at 13660. The steps build on each other,
	// so their order matters.
	const steps: [most: number, objects: VectorEntry[], removed?: number[], order?: number[]][] = [
		[3, [paragraph(8, 'Another fjord', 4)]],
		[3, [paragraph(9, 'Underlined', 5, underlined)]],
		// What is underlined is drawn with whatever touches it.
		[5, [paragraph(8, 'A longer text that reaches further, fjord by fjord', 4)]],
		[16, [paragraph(30, 'New', 14.3)]],
		[3, [paragraph(8, '', 4)]],
		[16, [], [10, 12]],
		[16, [], [], [30, ...ids.filter((id) => id !== 10 && id !== 12).reverse()]],
	];
	for (const [most, ...step] of steps) {
		change(...step);
		const partly = picture();
		const count = drawn();
		expect(count).toBeGreaterThan(0);
		expect(count).toBeLessThanOrEqual(most);
		// Without the cache the same state is drawn from scratch, as the picture to compare with.
		// The count above 5 proves that this really happened.
		Object.assign(opened.map, { _debug: { vectorCacheOff: true } });
		const whole = picture();
		expect(drawn()).toBeGreaterThan(5);
		Object.assign(opened.map, { _debug: undefined });
		let others = 0;
		// Compares single colour values, four to a pixel; one that differs is enough to fail.
		for (let i = 0; i < whole.length; i++) if (whole[i] !== partly[i]) others++;
		expect(others).toBe(0);
		// Kept again from here on.
		picture();
		// Throws away the record of this redraw, or it would be added to the next step's count.
		drawn();
	}
});

test('a comparison comes as tiles, and so does a text whose pages have no ids', () => {
	const isLeft = () =>
		opened.sent.splice(0).filter((line) => String(line).includes('.vyx:DrawFromTiles')).length;
	// The kind is read after `layoutChanged`, which is what switches it. `isLeft` comes last and
	// tells how often the server was told to draw from tiles: once on the way to tiles, not at all
	// on the way back.
	const show = (layout: new () => ViewLayoutPennar | ViewLayoutMultiPage | ViewLayoutCompareChanges) => {
		app.activeDocument.activeLayout = new layout();
		const hasChanged = RenderManager.layoutChanged();
		return [hasChanged, RenderManager.kind(), isLeft()];
	};
	expect(show(ViewLayoutMultiPage)).toEqual([false, 'text', 0]);
	expect(show(ViewLayoutCompareChanges)).toEqual([true, 'tiles', 1]);
	expect(show(ViewLayoutPennar)).toEqual([true, 'text', 0]);
	expect(asked()).toContain('t1');
	tellStatus({ pageids: undefined });
	expect([RenderManager.kind(), isLeft()]).toEqual(['tiles', 1]);
	tellStatus();
	expect([RenderManager.kind(), isLeft()]).toEqual(['text', 0]);
});
