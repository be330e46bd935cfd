/*
 * Checks how slides are drawn from the server's vector data, from the text of a message to the
 * pixels on the canvas. Each test starts with a deck of three slides with `b` selected; `page`
 * delivers a whole slide, `change` an update to it, and `halves` redraws and reads a pixel in each
 * half. `asked` does not redraw, so a test that expects a question has to draw or request the page
 * first. Counting the calls of `renderPrimitive` tells whether a slide was drawn anew or its
 * earlier picture was used again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../../test/testMap';
import { addMessages, rowOf } from '../../../app/connection/messageTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import type { PageOptions } from '../../../app/vector/SlidraVectorManager';
import type { DrawState } from '../../../app/vector/slides/drawStates';
import { vectorChanges } from '../../../app/vector/VectorChangeListeners';
import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import { Matrix3D } from '../../../geometry/Matrix3D';
import { solid, view } from '../../../geometry/scenes/scenePage.fixture';
import { documentMessages } from '../../../layer/tile/messages';
import { SlidraTileLayer } from '../../../layer/tile/slides/SlidraTileLayer';
import { type DocumentStatus, status as statusForm } from '../../../protocol/session';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { PointArray, Primitive } from '../../../protocol/vectors/primitives';
import { noSelection } from '../../../selection/noSelection';
import { VectorPrimitiveRenderer } from '../../../vector/VectorPrimitiveRenderer';

// As on the page, where the document view is there first.
Object.assign(window, { vexa: {} });
createTestMap();
await import('./slides');
/**
 * Imported dynamically as well, so that it too runs after the setup above.
 */
const { VectorPageGrid } = await import('./VectorPageGrid');
addMessages(documentMessages);

/**
 * In twips, 1440 to the inch, which makes a slide of 11 by 6.1875 inches.
 */
const [WIDTH, HEIGHT] = [15840, 8910];
let opened: TestMap;

beforeEach(() => {
	vi.restoreAllMocks();
	opened = createTestMap();
	vi.spyOn(window, 'startsDrawnFromVectors').mockReturnValue(true);
	resizeDocumentArea(1000, 600);
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(opened.map.uiManager, { initializeSpecializedUI() {} });
	opened.map.initTextInput('presentation');
	const layer = new SlidraTileLayer({ docType: 'presentation', viewId: 1 });
	opened.map._docLayer = layer;
	opened.map.addLayer(layer);
	opened.map._docLoaded = true;
	const deck: DocumentStatus = {
		type: 'presentation',
		width: WIDTH,
		height: HEIGHT,
		viewid: 1,
		partscount: 3,
		selectedpart: 'b',
		parts: [...'abc'].map((part) => ({ part, visible: 1 })),
	};
	layer._onStatusMsg(deck, statusForm.write(deck));
	app.sectionContainer.setDocumentBackgroundColor('#ffffff');
	app.sectionContainer.redrawNow();
});

const take = (line: string, payload?: Uint8Array) => rowOf(line)!.handle(opened.map._docLayer, line, payload);
/**
 * Takes every line out of `sent` but returns only those about vectors, so a question is reported
 * once and the other lines are lost to later checks.
 */
const asked = () => opened.sent.splice(0).filter((line) => String(line).includes('.vyx:Vector'));
const question = (part: string, id: number, held = '') =>
	`commandvalues command=.vyx:VectorPrimitives?partid=${part}&mode=0&requestid=${id}${held}`;

/**
 * The id picks the half: even ids fill the left one, odd ids the right one. An id of 3 gives the
 * path `M7920 0H15840V8910H7920Z`. Two objects in the same half cover each other completely, so
 * the pixel shows the upper one.
 */
const half = (id: number, color: string, more: Partial<Primitive> = {}): VectorEntry => {
	const left = id % 2 ? WIDTH / 2 : 0;
	const path = `M${left} 0H${left + WIDTH / 2}V${HEIGHT}H${left}Z`;
	return { id, primitives: [{ type: 'polyPolygonColor', path, color, ...more } as Primitive] };
};
/**
 * A whole drawing of slide `b` at version 5, unless `more`, which is spread last, says otherwise.
 */
const page = (objects: unknown, more: object = {}) =>
	take(
		`commandvalues: inputSequence=0 ${JSON.stringify({
			...{ type: 'vectorprimitives', partId: 'b', mode: 0, epoch: 1, version: 5 },
			...{ slideWidth: WIDTH, slideHeight: HEIGHT, objects, ...more },
		})}`,
	);
/**
 * Leads from version 5 to 6 and so fits right after `page`. The next one needs `since: 6, version:
 * 7`, or it counts as known already.
 */
const change = (objects: unknown, more: object = {}) =>
	take(
		`commandvalues: inputSequence=0 ${JSON.stringify({
			...{ type: 'vectorprimitivesdelta', partId: 'b', mode: 0, epoch: 1, since: 5, version: 6 },
			...{ objects, removed: [], ...more },
		})}`,
	);

/** The colours of the slide's left and right half. */
function halves(): string[] {
	// Reads halfway down, at a quarter and at three quarters of the width, far from the edge where
	// the halves meet. The slide does not begin at the corner of the canvas, hence `origin`.
	app.sectionContainer.redrawNow();
	const [{ origin }] = app.activeDocument.activeLayout.getPanes();
	return [0.25, 0.75].map((x) => {
		const at = [origin[0] + x * WIDTH * app.twipsToPixels, origin[1] + 0.5 * HEIGHT * app.twipsToPixels];
		const { data } = app.sectionContainer.getContext().getImageData(at[0], at[1], 1, 1);
		return `#${[...data.slice(0, 3)].map((value) => value.toString(16).padStart(2, '0')).join('')}`;
	});
}

test('a slide is asked for once, and drawn again only when something on it has changed', () => {
	expect(halves()).toEqual(['#ffffff', '#ffffff']);
	expect(asked()).toEqual([question('b', 1)]);
	page([half(2, '#FF0000'), half(3, '#0000FF')], { requestId: 1 });
	const draw = vi.spyOn(VectorPrimitiveRenderer.prototype, 'renderPrimitive');
	expect(halves()).toEqual(['#ff0000', '#0000ff']);
	// The next ones to be looked at.
	expect(asked()).toEqual([question('c', 2), question('a', 3)]);
	// One call for each of the two primitives. The next `halves` adds none although it redraws the
	// section, because the finished picture of the slide is used again.
	expect(draw).toHaveBeenCalledTimes(2);
	halves();
	expect(draw).toHaveBeenCalledTimes(2);
	change([half(3, '#00FF00')]);
	expect(halves()).toEqual(['#ff0000', '#00ff00']);
	change([], { since: 6, version: 7, removed: [2] });
	expect(halves()).toEqual(['#ffffff', '#00ff00']);

	// Settles the questions about the neighbours, so that a new one can only come from their data
	// having been given up.
	for (const partId of ['c', 'a']) page([], { partId });
	// As soon as nobody works here.
	RenderManager.reclaimGraphicsMemory();
	halves();
	// The neighbours' data is gone, yet nothing is asked until the window has the focus again.
	// `b`, which is in view, is kept and not asked for even then.
	expect(asked()).toEqual([]);
	window.dispatchEvent(new Event('focus'));
	halves();
	expect(asked()).toEqual([question('c', 4), question('a', 5)]);
});

test('after a change of a text only what is near it is drawn again, and nobody can tell', () => {
	// The points stay within the 1000 by 1000 box that the entry states, but the line, 60 wide,
	// reaches beyond it at the tips. Redrawing just the stated box would leave traces of the old
	// outline.
	const star = (id: number, left: number, top: number, color = '#3465A4'): VectorEntry => {
		const path = `M${left + 500} ${top}l400 990l-890 -690h990l-900 700Z`;
		const line = { color: '#FF0000', width: 60 };
		return {
			...{ id, x: left, y: top, width: 1000, height: 1000 },
			...(id === 37 && { kind: 'texteditoverlay', parent: 36 }),
			primitives: [
				{ type: 'polyPolygonColor', path, color } as Primitive,
				{ type: 'polygonStroke', path, line } as Primitive,
			],
		};
	};
	const ground = { ...half(1, '#DDE8CB'), x: WIDTH / 2, y: 0, width: WIDTH / 2, height: HEIGHT };
	// Ten stars in a row and eight rows, with ids 2 to 81. The rows are 980 apart and the stars
	// 1000 high, so neighbours overlap and a partial redraw has to keep their order. The star with
	// id 37 starts at 7400, 3270, and the change below moves it as well as recolouring it.
	const stars = Array.from({ length: 80 }, (_, at) =>
		star(at + 2, (at % 10) * 1480, 330 + Math.floor(at / 10) * 980),
	);
	page([ground, ...stars]);
	halves();
	const draw = vi.spyOn(VectorPrimitiveRenderer.prototype, 'renderPrimitive');
	// Clears the count before the redraw, so the number is that of this one alone, and returns
	// every pixel as one string to compare.
	const pixels = () => {
		draw.mockClear();
		app.sectionContainer.redrawNow();
		const { canvas } = app.sectionContainer;
		const { data } = app.sectionContainer.getContext().getImageData(0, 0, canvas.width, canvas.height);
		return [draw.mock.calls.length, data.join()];
	};
	// Both the old and the new place of the star have to be drawn again, but far fewer than all
	// 161 primitives.
	change([star(37, 7900, 3800, '#FFD966')]);
	const [few, changed] = pixels();
	expect(few).toBeLessThan(40);
	// Something may look different that no object tells of, such as a picture that has come.
	vectorChanges.fire([]);
	// An empty list says that something changed but not what, so everything is drawn: one
	// primitive of the ground and two for each of 80 stars, 161 in all. The pixels have to equal
	// those of the partial redraw before.
	const [all, whole] = pixels();
	expect(all).toBe(161);
	// Compared outside of `expect`, so that a failure prints a boolean and not the whole canvas.
	expect(changed === whole).toBe(true);
	// A letter that is typed here.
	const { objects } = RenderManager.requestPartById('b', 0)!;
	const text = objects.get(37)!;
	(text.primitives![0] as { color?: string }).color = '#6FA8DC';
	// The entry is replaced by a copy whose `primitives` are still the same array, already changed
	// in place. That has to lead to drawing as well.
	objects.set(37, { ...text });
	vectorChanges.fire([]);
	expect(pixels()[0]).toBeGreaterThan(0);
	// `order` names all that is left on the slide. The other stars and the ground are gone, and
	// two stars of two primitives each make 4.
	change([star(38, 0, 0)], { since: 6, version: 7, order: [38, 37] });
	expect(pixels()[0]).toBe(4);
});

test('a slide shows once its master page is there, whose objects lie below its own', () => {
	const background = { id: 1, kind: 'page', primitives: [{ type: 'backgroundColor', color: '#FFFF00' }] };
	page([background, half(3, '#0000FF')], { masterPartId: 'm' });
	asked();
	expect(halves()).toEqual(['#ffffff', '#ffffff']);
	expect(asked()).toContainEqual(expect.stringContaining('partid=m&mode=1&'));
	// The master page has a background of its own with a black left half. It must not show, as the
	// slide brings its own background, while the master's red object lies above that background
	// and below the slide's blue one.
	page([{ ...background, primitives: half(2, '#000000').primitives }, half(3, '#FF0000')], {
		partId: 'm',
		mode: 1,
	});
	expect(halves()).toEqual(['#ffff00', '#0000ff']);
	// Removes object 3 of the slide only. The master page has a 3 too, and that one comes into
	// view.
	change([], { removed: [3] });
	expect(halves()).toEqual(['#ffff00', '#ff0000']);
});

test('what is malformed or out of turn leaves the slide as it was', () => {
	page([half(2, '#FF0000')]);
	// JSON leaves out a field that is `undefined`, so the first case is a page without any
	// objects. The change gets 0 in its place, to have a value that is present and wrong.
	for (const objects of [undefined, 'many', [{}], [null]]) {
		expect(() => page(objects)).toThrow('Unusable drawing of a page');
		expect(() => change(objects ?? 0)).toThrow('Unusable drawing of a page');
	}
	halves();
	asked();
	// One that is known already.
	change([half(2, '#00FF00')], { since: 3, version: 4 });
	expect(asked()).toEqual([]);
	// After a gap, and from a server that has begun anew: both are asked about once, however many more come.
	for (const gap of [{ since: 7, version: 8 }, { epoch: 2 }]) {
		for (const color of ['#00FF00', '#0000FF']) change([half(2, color)], gap);
		// The pattern ends with the request id: the slide is asked for as a whole, with no version
		// to go on from.
		expect(asked()).toEqual([expect.stringMatching(/partid=b&mode=0&requestid=\d+$/)]);
		expect(halves()[0]).toBe('#ff0000');
		// Settles the question and goes back to epoch 1 and version 5, so that the second case
		// starts from the same state as the first.
		page([half(2, '#FF0000')]);
	}
});

test('what can not be drawn costs only its own object, and one line in the log', () => {
	const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	// The left object has `children` that are no list. The right one comes after it and still has
	// to be drawn.
	page([half(2, '#FF0000', { children: 5 } as never), half(3, '#0000FF')]);
	expect(halves()[1]).toBe('#0000ff');
	change([half(3, '#00FF00')]);
	expect(halves()[1]).toBe('#00ff00');
	// The slide was drawn twice with the broken object in it, but that is reported only the first
	// time.
	expect(log).toHaveBeenCalledOnce();
});

test('a new picture takes the place of the old one when it is there', async () => {
	const warn = vi.spyOn(app.console, 'warn').mockImplementation(() => {});
	const { VectorResources } = await import('../../../app/vector/VectorResources');
	const { RequestTracker } = await import('../../../core/RequestTracker');
	const onArrival = vi.fn();
	const resources = new VectorResources(new RequestTracker(), onArrival);
	const entry = (checksum: number): VectorEntry => ({
		id: 2,
		primitives: [{ type: 'bitmap', checksum } as Primitive],
	});
	// The width is what tells the pictures apart afterwards, by their `naturalWidth`.
	const svg = (width: number) =>
		new TextEncoder().encode(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="1"/>`);
	const mime = 'image/svg+xml';
	resources.request([entry(1), entry(1)]);
	expect(asked()).toContain('commandvalues command=.vyx:VectorRenderingGraphics?checksum=1');
	await resources.take({ checksum: 1, mime }, svg(10));
	// Picture 2 stands in for 3, and 1 for 2. As 2 never arrives, the search has to go along the
	// chain to 1, whose width is 10.
	resources.noteStandIns(entry(1), entry(2));
	resources.noteStandIns(entry(2), entry(3));
	expect(resources.imageFor(3)).toBeUndefined();
	expect(resources.bitmapToDraw(3)?.naturalWidth).toBe(10);
	await resources.take({ checksum: 3, mime }, svg(20));
	expect(resources.bitmapToDraw(3)?.naturalWidth).toBe(20);
	// A damaged one counts as answered.
	await resources.take({ checksum: 4, mime }, new Uint8Array([1, 2, 3]));
	// Asking again for a picture that can't be decoded would bring the same bytes each time.
	resources.request([entry(4)]);
	expect(asked()).toEqual([]);
	// One warning for the damaged picture. Three arrivals, for 1, 3 and 4, as the damaged one is
	// reported too.
	expect([warn.mock.calls.length, onArrival.mock.calls.length]).toEqual([1, 3]);
});

test('a 3D scene is a picture of the server, or drawn here where that is switched on', async () => {
	// A matrix that maps the unit square to the whole slide, so the picture covers both halves.
	const place = [WIDTH, 0, 0, HEIGHT, 0, 0];
	const scene = { id: 4, objectKind: 202, scene3D: { ...view, placement: place, shadeMode: 3 } };
	const picture = { type: 'scene', picture: 'k', pictureArea: place };
	// In the left half.
	page([{ ...scene, primitives: [picture] }, solid(5, { type: 'cube' }, Matrix3D.scaling(2, 4, 4), 4)]);
	// Gathers the questions over all rounds of the poll, since `asked` empties the list each time.
	const questions: string[] = [];
	await expect
		.poll(() => {
			halves();
			questions.push(
				...asked()
					.filter((line) => String(line).includes('picture=k'))
					.map(String),
			);
			return questions.length;
		})
		.toBeGreaterThan(0);
	const blue = new OffscreenCanvas(9, 9);
	const context = blue.getContext('2d')!;
	context.fillStyle = '#0000FF';
	context.fillRect(0, 0, 9, 9);
	const bytes = new Uint8Array(await (await blue.convertToBlob()).arrayBuffer());
	take('vectorgraphics: {"picture":"k","mime":"image/png"}', bytes);
	// Decoding takes time, so the halves are read until the picture shows. It covers the right
	// half as well, which the cube does not.
	await expect.poll(halves).toEqual(['#0000ff', '#0000ff']);

	const { Scene3DPainter } = await import('../../../app/vector/scenes/feature');
	Scene3DPainter.setOn(true);
	// The cube is drawn here now, in the left half only. White on the right shows that the
	// server's picture is no longer drawn beneath it.
	expect(halves()).toEqual(['#ff0000', '#ffffff']);
	// Checks the way back, and also keeps the switch from staying on for the tests that follow.
	Scene3DPainter.setOn(false);
	expect(halves()).toEqual(['#0000ff', '#0000ff']);
});

test('a page is drawn in parts, in states, and beside what is edited', () => {
	const background = { id: 1, kind: 'page', primitives: [{ type: 'backgroundColor', color: '#FFFF00' }] };
	// Has nothing to draw itself. Object 3 is its child, so a state given to 4 shows on the right
	// half.
	const group = { id: 4, primitives: [] };
	page([background, half(2, '#FF0000'), group, { ...half(3, '#0000FF'), parent: 4 }]);
	const data = RenderManager.requestPartById('b', 0)!;
	const canvas = document.createElement('canvas');
	Object.assign(canvas, { width: 40, height: 20 });
	const context = canvas.getContext('2d')!;
	/** The colours of both halves. */
	const drawn = (options: PageOptions) => {
		// The scale of the last call would still apply otherwise, and `clearRect` would clear
		// another area than these 40 by 20 pixels.
		context.resetTransform();
		context.clearRect(0, 0, 40, 20);
		context.scale(40 / WIDTH, 20 / HEIGHT);
		RenderManager.renderInto(context, data, options);
		// With the alpha value, so that a spot where nothing was drawn differs from one painted in
		// a colour.
		return [10, 30].map((x) => [...context.getImageData(x, 10, 1, 1).data].join());
	};
	const [yellow, red, blue, nothing] = ['255,255,0,255', '255,0,0,255', '0,0,255,255', '0,0,0,0'];
	const frame = [0, 0, WIDTH, HEIGHT] as const;
	const clip = { transform: [1, 0, 0, 1, 0, 0], frame, pieces: [] };
	const of = (state: DrawState, id = 4) => ({ states: new Map([[id, state]]) });
	// The background counts as layer 0 and object 2 as layer 1. An alpha of 0.2 leaves 0.8 of the
	// yellow, 204, and adds 0.2 of the blue, 51. The move by half a slide puts blue over red and
	// bares the yellow. A clip without pieces shows nothing, and inverted it shows all. Outside an
	// entered group the red is half transparent over yellow, hence 127. The last case hides the
	// red object below the window, but not the background.
	const cases: [string, PageOptions, string[]][] = [
		['whole', {}, [red, blue]],
		['the first layer of a show', { paintRange: { start: 0, end: 1 } }, [yellow, yellow]],
		['a later one', { paintRange: { start: 1, end: 2 } }, [red, nothing]],
		['the state of its group', of({ hidden: true }), [red, yellow]],
		['half there', of({ alpha: 0.2 }), [red, '204,204,51,255']],
		['moved', of({ transform: Matrix2D.IDENTITY.translate(-WIDTH / 2, 0) }), [blue, yellow]],
		['other colours', of({ colorOverride: { fill: '#00FF00' } }), [red, '0,255,0,255']],
		['nothing of it', of({ clip }), [red, yellow]],
		['all but nothing', of({ clip: { ...clip, inverted: true } }), [red, blue]],
		['a group that was entered', { edited: { objectId: 4, paleOutside: true } }, ['255,127,0,255', blue]],
		['a window that hides what is below', { activeInPlace: { objectId: 4, area: frame } }, [yellow, blue]],
	];
	// The name is part of both sides, so that a failure tells which case it was.
	for (const [name, options, expected] of cases)
		expect([name, ...drawn(options)]).toEqual([name, ...expected]);

	const over = vi.fn();
	drawn({ drawOver: new Map([[3, over]]) });
	expect(over).toHaveBeenCalledExactlyOnceWith(context);
	halves();
	RenderManager.drawnElsewhere([3]);
	// Unlike a deletion this leaves the data as it is, so the empty list below brings the object
	// back.
	expect(halves()).toEqual(['#ff0000', '#ffff00']);
	RenderManager.drawnElsewhere([]);
	expect(halves()).toEqual(['#ff0000', '#0000ff']);
});

test('of the texts that several people write in, each sees their own', () => {
	// The drawing is that of object 3, in the right half, and only the id is replaced: views 0, 1
	// and 2 get -2, -3 and -4. All of them lie on the same spot, so the pixel tells whose text was
	// chosen.
	const written = (viewId: number, color: string) => ({
		...half(3, color),
		...{ id: -2 - viewId, kind: 'texteditoverlay', parent: 3, viewId },
	});
	page([
		half(2, '#FF0000'),
		half(3, '#0000FF'),
		written(0, '#00FF00'),
		written(1, '#FFFF00'),
		written(2, '#000000'),
	]);
	// The layer was made with `viewId: 1`, so yellow is the text of this view.
	expect(halves()).toEqual(['#ff0000', '#ffff00']);
	change([], { removed: [-3] });
	// Without a text of its own the view shows that of view 0, not the one of view 2, which comes
	// last in the list.
	expect(halves()).toEqual(['#ff0000', '#00ff00']);
});

test('what is made or deleted here shows at once, until the server has its say', () => {
	// Has to come before the first object with a time limit, or its timer would be a real one that
	// `advanceTimersByTime` does not reach.
	vi.useFakeTimers();
	try {
		const order = () => RenderManager.requestPartById('b', 0)?.order;
		const onEnd = vi.fn();
		page([half(2, '#FF0000'), half(3, '#0000FF'), half(4, '#000000')]);
		// No such page is held, so there is nothing to add to. In the same way, deleting an
		// unknown object 9 returns `false` below.
		expect(RenderManager.addProvisionalObject('z', half(6, '#00FF00'), 100)).toBe(false);
		expect(RenderManager.addProvisionalObject('b', half(6, '#00FF00'), 100, onEnd)).toBe(true);
		expect(RenderManager.addProvisionalObject('b', half(7, '#00FF00'), 100, onEnd)).toBe(true);
		expect(RenderManager.deleteLocally('b', [9], 100)).toBe(false);
		expect(RenderManager.deleteLocally('b', [2, 3], 100)).toBe(true);
		// Objects made here come after those of the server, in the order in which they were added.
		expect(order()).toEqual([4, 6, 7]);
		// It knows of one of each.
		change([half(7, '#00FF00')], { removed: [2] });
		// Object 7 belongs to the server's list now, and 6, still provisional, moves behind it.
		expect(order()).toEqual([4, 7, 6]);
		vi.advanceTimersByTime(100);
		// The time is up for what was left open: 6 goes, and 3, whose deletion nobody confirmed,
		// comes back. Object 2 stays away and 7 stays, as the server has spoken about both.
		expect(order()).toEqual([3, 4, 7]);
		expect(onEnd).toHaveBeenCalledOnce();

		RenderManager.deleteLocally('b', [3, 4], 100);
		// With a list only these come back; the call without one gives up all deletions still
		// open.
		RenderManager.deleteRefused([4]);
		expect(order()).toEqual([4, 7]);
		RenderManager.deleteRefused();
		expect(order()).toEqual([3, 4, 7]);
		// Whole pages count, too.
		RenderManager.deleteLocally('b', [3, 4], 100);
		// The new page no longer has 4, which confirms that deletion. It still has 3, which
		// therefore stays hidden until its time is up.
		page([half(3, '#0000FF'), half(7, '#00FF00')], { version: 9 });
		expect(order()).toEqual([7]);
		vi.advanceTimersByTime(100);
		expect(order()).toEqual([3, 7]);
	} finally {
		// Later tests poll and need real timers even if a check above fails.
		vi.useRealTimers();
	}
});

// At a scale of 0.02, steps of 1000 and 250 are 20 and 5 pixels apart and stay as they are. At
// 0.01 a step of 500 would be 5 pixels and comes out as 1000; its fifth, 100, would be a single
// pixel and comes out as 400, which fits twice into 1000. No subdivisions mean no small steps,
// without a division by zero.
test.each([
	[1000, 4, 0.02, { step: 1000, smallStep: 250, smallSteps: 4 }],
	[500, 5, 0.01, { step: 1000, smallStep: 400, smallSteps: 2 }],
	[500, 0, 0.01, { step: 1000, smallStep: 0, smallSteps: 0 }],
])('a grid of %i in %i steps at a scale of %f', (coarse, subdivisions, scale, expected) => {
	expect(VectorPageGrid.stepsOf(coarse, subdivisions, scale)).toEqual(expected);
});

test('the page grid is switched here, and lies below the objects', () => {
	const draw = vi.spyOn(VectorPrimitiveRenderer.prototype, 'renderPrimitive');
	const drawn = () => {
		draw.mockClear();
		app.sectionContainer.redrawNow();
		return draw.mock.calls.map(([, primitive]) => primitive as PointArray);
	};
	// In hundredths of a millimetre, while the points are drawn in twips. Set on `b`, which is at
	// index 1.
	const grid = { width: 4000, height: 3000, leftBorder: 500, gridCoarseWidth: 1000, gridCoarseHeight: 1000 };
	Object.assign(app.slidra.partList![1], grid);
	page([half(2, '#FF0000')]);
	expect(drawn().map(({ type }) => type)).toEqual(['polyPolygonColor']);
	opened.sent.length = 0;
	opened.map.sendVyxCommand('.vyx:GridVisible');
	// The engine would switch its own.
	expect(opened.sent).toEqual([]);
	// The server still reports its own grid as off. That must not undo what was switched here.
	take('statechanged: .vyx:GridVisible=false');
	expect(opened.map.stateChangeHandler.statusOf('.vyx:GridVisible').isOn).toBe(true);
	// The calls come in the order of drawing, so the first one, the grid, lies lowest.
	const [{ type, points }, above] = drawn();
	expect([type, above.type]).toEqual(['pointArray', 'polyPolygonColor']);
	// None on the left and upper edges of the margins.
	const inHundredths = points!.map(({ x, y }) => [x, y].map((value) => Math.round((value * 2540) / 1440)));
	// The columns start at the left border, so the first inner one is at 500 + 1000 = 1500.
	// Without an upper border the rows are at 1000 and 2000, and the lower edge at 3000 gets none.
	// Rounding takes out the error of the conversion from twips.
	expect(inHundredths).toEqual([1500, 2500, 3500].flatMap((x) => [1000, 2000].map((y) => [x, y])));
	// Nothing has changed since, so the picture of the slide is used again, grid included.
	expect(drawn()).toEqual([]);
	opened.map.sendVyxCommand('.vyx:GridVisible');
	expect(drawn().map(({ type }) => type)).toEqual(['polyPolygonColor']);
});

test('a zoom scales the slide that was drawn, until that is too coarse', () => {
	page([half(2, '#FF0000'), half(3, '#0000FF')]);
	halves();
	const draw = vi.spyOn(VectorPrimitiveRenderer.prototype, 'renderPrimitive');
	const { activeLayout } = app.activeDocument;
	activeLayout.beginZoom();
	const drawsAt = (scale: number) => {
		draw.mockClear();
		activeLayout.stepZoom(scale);
		app.sectionContainer.redrawNow();
		return draw.mock.calls.length > 0;
	};
	// The order matters, as each step builds on the picture of the last. At 2 the first picture is
	// too coarse and the slide is drawn anew; 2.2 is only 1.1 times that, so the new picture is
	// scaled.
	expect([0.8, 1.2, 2, 2.2].map(drawsAt)).toEqual([false, false, true, false]);
	// It has too little of the slide now.
	expect(drawsAt(0.8)).toBe(true);
	activeLayout.endZoom(opened.map.getZoom());
	expect(halves()).toEqual(['#ff0000', '#0000ff']);
});

test('a master page is asked for by its place while the slides are shown', () => {
	const ask = () => RenderManager.requestPart(0, 1);
	asked();
	// The second call finds the question still open and must not send another.
	expect([ask(), ask()]).toEqual([undefined, undefined]);
	const [line, ...others] = asked();
	expect([line, others]).toEqual([expect.stringContaining('?partid=0&mode=1&requestid='), []]);
	// The answer calls the page `m`, but it was asked for as place 0. The request id, read from
	// the end of the question, is what ties the two together.
	page([half(2, '#FF0000')], { partId: 'm', mode: 1, requestId: Number(/\d+$/.exec(String(line))![0]) });
	expect([RenderManager.partIdAt(0, 1), ask()?.partId, asked()]).toEqual(['m', 'm', []]);
	// A place may hold another page after this, so what was learnt about it is forgotten.
	RenderManager.partListChanged();
	expect(RenderManager.partIdAt(0, 1)).toBeUndefined();
});
