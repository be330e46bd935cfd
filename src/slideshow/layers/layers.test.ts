/*
 * Runs a LayersCompositor against a test map: what it asks for is read from the lines the map was
 * sent, and the answers are events fired on that map. Layers are pictures in plain colours, each
 * starting further right than the one below, so single pixels of the finished slide tell what was
 * drawn and in which order. Most tests ask with `fetchAndRun`, deliver with `bring` and finish
 * with `end`, because the callback waits for that last message. The map, the compositor and the
 * log are shared variables, made anew before each test together with a presentation of four
 * slides.
 */
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import {
	getSlide,
	type PresentationInfo,
	type SlideInfo,
	type SlideLayerInfo,
} from '../../protocol/slides/show';
import { RenderContextGl } from '../context/RenderContextGl';
import type { AnimatedElement } from '../engine/elements/AnimatedElement';
import { makeGifRenderer } from '../players/makeGifRenderer';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import { MetaPresentation } from '../presentation/MetaPresentation';
import type { LayerImageInfo, LayerRenderer } from './LayerRenderer';
import { LayerRendererGl } from './LayerRendererGl';
import { LayersCompositor } from './LayersCompositor';

// Makes no players by itself. A test whose slides have gifs has to supply them.
vi.mock(import('../players/makeGifRenderer'), () => ({ makeGifRenderer: vi.fn() }));

/**
 * Written as `colorsOf` gives them, in lower case and with six digits, since they are compared as
 * strings.
 */
const [RED, GREEN, BLUE, YELLOW] = ['#ff0000', '#00ff00', '#0000ff', '#ffff00'];

let page: TestMap;
let compositor: LayersCompositor;
/**
 * Read anew at each call of the presenter, so a test can end the show midway.
 */
let isPlaying: boolean;
let log: MockInstance<typeof app.console.log>;

/** Slides 0 to 3 share a master page; each shows the one behind it next. */
function slide(index: number, more: Partial<SlideInfo> = {}): SlideInfo {
	// Slide 3 has no next one. Tests that ask for it see no request for a slide ahead among their
	// own.
	const hash = `h${index}`;
	return {
		...{ hash, part: hash, index, indexInSlideShow: index, next: index < 3 ? `h${index + 1}` : undefined },
		...{ empty: false, masterPage: 'm', masterPageObjectsVisibility: true, background: { isCustom: false } },
		...{ slideWidth: 1600, slideHeight: 900, videos: [], masterVideos: [], gifs: [] },
		...more,
	};
}

const presentation = (...slides: SlideInfo[]): PresentationInfo => ({
	docWidth: 1600,
	docHeight: 900,
	slides,
});

function present(...slides: SlideInfo[]): void {
	compositor.setMetaPresentation(new MetaPresentation(presentation(...slides), () => undefined, {}));
	compositor.onUpdatePresentationInfo();
}

/**
 * Other lines may be sent as well. Only the requests for slides count here.
 */
const asked = () =>
	page.sent.filter((line) => String(line).startsWith('getslide')).map((line) => getSlide.read(String(line)));
const askedFor = () => asked().map(({ hash }) => hash);

/** In a colour, from `left` on, as a part of the slide. It is small, and drawn as large as the slide. */
async function picture(color: string, left = 0): Promise<HTMLImageElement> {
	const canvas = document.createElement('canvas');
	[canvas.width, canvas.height] = [160, 90];
	const context = canvas.getContext('2d')!;
	context.fillStyle = color;
	// The rectangle is as wide as the canvas and is cut off at its edge: from 0.25 on it covers 40
	// to 160. What lies left of it stays clear and shows the layers below.
	context.fillRect(left * canvas.width, 0, canvas.width, canvas.height);
	const image = new Image();
	image.src = canvas.toDataURL();
	// Decoded before it is handed over, so that it can be drawn at once.
	await image.decode();
	return image;
}

type Layer = [group: SlideLayerInfo['group'], index: number, color: string, left: number];

async function bring(slideHash: string, ...layers: Layer[]): Promise<void> {
	for (const [group, index, color, left] of layers) {
		// Made from colour and place, so equal pictures have equal checksums and different ones
		// don't replace each other in the caches.
		const content = { type: 'png', checksum: `${color} ${left}` };
		const message = { slideHash, group, type: 'bitmap', index, content } as const;
		// One after the other, because the index of a layer must match the number that came before
		// it.
		page.map.fire('slidelayer', { message, image: await picture(color, left) });
	}
}

const end = (slideHash: string, success = true) =>
	page.map.fire('sliderenderingcomplete', { success, message: { slideHash } });

/** At these parts of the slide's width. */
function colorsOf(bitmap: ImageBitmap | undefined, ...places: number[]): string[] {
	const context = new OffscreenCanvas(bitmap!.width, bitmap!.height).getContext('2d')!;
	context.drawImage(bitmap!, 0, 0);
	return places.map((place) => {
		// One pixel at half the height. Places have to stay below 1, where the picture ends. The
		// alpha is dropped, so a clear pixel reads as black.
		const { data } = context.getImageData(place * bitmap!.width, bitmap!.height / 2, 1, 1);
		return `#${[...data.subarray(0, 3)].map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
	});
}

beforeEach(() => {
	// The map comes first, since a compositor adds its hooks while it is being made.
	page = createTestMap();
	vi.spyOn(app.console, 'debug').mockReturnValue();
	log = vi.spyOn(app.console, 'log').mockReturnValue();
	isPlaying = true;
	compositor = new LayersCompositor({ _checkAlreadyPresenting: () => isPlaying });
	present(...[0, 1, 2, 3].map((index) => slide(index)));
});

afterEach(() => {
	compositor.deleteResources();
	compositor.removeHooks();
	// One test replaces the timers. Restoring them here works even if that test fails halfway.
	vi.useRealTimers();
	vi.restoreAllMocks();
});

test('what slides share is asked for once, and the next slide comes ahead', async () => {
	const onFirst = vi.fn();
	compositor.fetchAndRun(0, onFirst);
	// Exactly one request: the slide ahead has to wait until this one is complete.
	expect(asked()).toEqual([
		expect.objectContaining({ hash: 'h0', renderBackground: 1, renderMasterPage: 1 }),
	]);
	// Strips of each layer stay visible: red up to 0.25, green up to 0.5, blue after it.
	await bring('h0', ['Background', 0, RED, 0], ['MasterPage', 0, GREEN, 0.25], ['DrawPage', 0, BLUE, 0.5]);
	expect(onFirst).not.toHaveBeenCalled();
	end('h0');
	expect(onFirst).toHaveBeenCalledOnce();
	expect(colorsOf(compositor.getSlide(0), 0.1, 0.4, 0.6)).toEqual([RED, GREEN, BLUE]);

	// The background and master page that came with h0 serve h1 too, so only its draw page is
	// needed.
	expect(asked().at(-1)).toMatchObject({ hash: 'h1', renderBackground: 0, renderMasterPage: 0 });
	// Whoever wants it meanwhile waits for the same answer.
	const onSecond = vi.fn();
	// h1 is already on its way. The list below has it once, followed by h2, which is asked for
	// ahead when h1 ends.
	compositor.fetchAndRun(1, onSecond);
	await bring('h1', ['DrawPage', 0, YELLOW, 0.5]);
	end('h1');
	expect(onSecond).toHaveBeenCalledOnce();
	expect(askedFor()).toEqual(['h0', 'h1', 'h2']);
	expect(colorsOf(compositor.getSlide(1), 0.1, 0.4, 0.6)).toEqual([RED, GREEN, YELLOW]);

	// Back at once, although the server is busy.
	compositor.fetchAndRun(0, onFirst);
	// The answer for h2 is still out, yet the callback runs within the call.
	expect(onFirst).toHaveBeenCalledTimes(2);

	const gl = compositor.getLayerRendererContext()!.getGl() as WebGL2RenderingContext;
	// Takes the context away as a browser might. The next picture has to be composed on a new
	// canvas, from layers that were kept outside the graphics card.
	gl.getExtension('WEBGL_lose_context')!.loseContext();
	expect(colorsOf(compositor.getAnimatedSlide(1), 0.1, 0.4, 0.6)).toEqual([RED, GREEN, YELLOW]);
});

test('whoever steps on quickly passes slides by', async () => {
	// Only these two are replaced, so that decoding the pictures goes on in real time.
	vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
	const calls: number[] = [];
	const onSlide = () => calls.push(compositor._initialSlideNumber);
	// h0 is asked for at once. While it is out, slide 3 takes the place of slide 1, whose callback
	// is never run.
	for (const index of [0, 1, 3]) compositor.fetchAndRun(index, onSlide);
	await bring('h0', ['DrawPage', 0, BLUE, 0]);
	end('h0');
	// The request for h3 is still held back after 499 milliseconds and goes out with the next one.
	vi.advanceTimersByTime(499);
	expect(askedFor()).toEqual(['h0']);
	vi.advanceTimersByTime(1);
	expect(askedFor()).toEqual(['h0', 'h3']);
	end('h3');
	expect(calls).toEqual([3]);

	compositor.fetchAndRun(1, () => {});
	compositor.fetchAndRun(2, () => {});
	// h1 went out at once, but slide 2 was still waiting. With the show over, its timer must send
	// nothing.
	isPlaying = false;
	vi.advanceTimersByTime(1000);
	expect(askedFor()).toEqual(['h0', 'h3', 'h1']);
});

test('nobody waits in vain for a slide', async () => {
	const onSlide = vi.fn();
	compositor.fetchAndRun(3, onSlide);
	// There may be more of it.
	await bring('h3', ['Background', 0, RED, 0], ['MasterPage', 0, GREEN, 0], ['DrawPage', 0, BLUE, 0]);
	// The answer was cut off. The background is one picture and is kept, but the master page may
	// have had more layers than the one that came, so it is asked for again.
	page.map.fire('statusindicator', { statusType: 'reconnected' });
	expect(askedFor()).toEqual(['h3', 'h3']);
	expect(asked()[1]).toMatchObject({ renderBackground: 0, renderMasterPage: 1 });
	// A first failure leads to another try, without telling who waits. The second one calls back
	// all the same, so the show can go on.
	end('h3', false);
	expect(onSlide).not.toHaveBeenCalled();
	expect(askedFor()).toEqual(['h3', 'h3', 'h3']);
	end('h3', false);
	expect(onSlide).toHaveBeenCalledOnce();
	// Next time it may work.
	compositor.fetchAndRun(3, onSlide);
	// A slide that failed isn't taken for one that is there: a new request goes out.
	expect(askedFor()).toHaveLength(4);
});

test('a slide that was drawn for an older presentation is asked for again', async () => {
	const onSlide = vi.fn();
	compositor.fetchAndRun(3, onSlide);
	await bring('h3', ['DrawPage', 0, BLUE, 0]);
	const context = compositor.getLayerRendererContext();
	// The request for h3 is still unanswered when the presentation changes.
	present(slide(3));
	// A page may have only some canvases of this kind.
	expect(compositor.getLayerRendererContext()).toBe(context);
	// Belongs to the older drawing, and so must not call back.
	end('h3');
	expect(onSlide).not.toHaveBeenCalled();
	await bring('h3', ['Background', 0, RED, 0], ['DrawPage', 0, GREEN, 0.5]);
	end('h3');
	expect(onSlide).toHaveBeenCalledOnce();
	// Slide 3 is now the only one, and its place is 0. Blue from the first answer would cover the
	// red at 0.1 if it had stayed.
	expect(colorsOf(compositor.getAnimatedSlide(0), 0.1, 0.6)).toEqual([RED, GREEN]);
});

test('pictures go with the show, or once they are out of date', async () => {
	const picturesAfter = async (leave: () => void) => {
		compositor.fetchAndRun(0, () => {});
		await bring('h0', ['DrawPage', 0, BLUE, 0]);
		end('h0');
		// Taken before leaving and measured after: a closed bitmap has a width of 0, which shows
		// that it was released and not just forgotten.
		const shown = compositor.getSlide(0)!;
		expect(shown.width).toBeGreaterThan(0);
		leave();
		const { cachedDrawPages } = compositor.layerDrawing;
		return [shown.width, compositor.getSlide(0), cachedDrawPages.size];
	};
	const nothing = [0, undefined, 0];
	present(slide(0, { next: undefined }));
	// Once with an update of the presentation and once with the end of the show. Both must close
	// the picture, forget it and empty the layers.
	expect(await picturesAfter(() => compositor.onUpdatePresentationInfo())).toEqual(nothing);
	expect(await picturesAfter(() => compositor.deleteResources())).toEqual(nothing);
});

test('a slide that arrives during a transition is complete behind it', async () => {
	const onSlide = vi.fn();
	compositor.notifyTransitionStart('h1');
	compositor.fetchAndRun(3, onSlide);
	// Both the layer and the end of the slide are held back. If only the layer were, the slide
	// would be called complete while its background was missing.
	await bring('h3', ['Background', 0, RED, 0]);
	end('h3');
	expect(onSlide).not.toHaveBeenCalled();
	compositor.notifyTransitionEnd('h1');
	expect(onSlide).toHaveBeenCalledOnce();
	expect(colorsOf(compositor.getSlide(3), 0.5)).toEqual([RED]);

	// A show that ends within one doesn't hold up the next.
	compositor.notifyTransitionStart('h1');
	// No end of the transition is ever told here. What was held back by it has to be given up with
	// the show, or h0 would never call back.
	compositor.deleteResources();
	present(slide(0));
	compositor.fetchAndRun(0, onSlide);
	end('h0');
	expect(onSlide).toHaveBeenCalledTimes(2);
});

test('a layer that is malformed gets a line in the log, and the others show', async () => {
	compositor.fetchAndRun(3, () => {});
	await bring('h3', ['Background', 0, RED, 0], ['DrawPage', 0, GREEN, 0.25]);
	const content = { type: 'png', checksum: 'c' };
	const damaged = { slideHash: 'h3', group: 'DrawPage', type: 'bitmap', index: 1, content } as const;
	// Comes without an image, so index 1 is dropped. That is why index 2 further down finds one
	// entry and logs the gap.
	page.map.fire('slidelayer', { message: damaged });
	page.map.fire('slidelayer', { message: { ...damaged, slideHash: 'other' } });
	page.map.fire('slidelayer', { message: { ...damaged, content: undefined as never } });
	await bring('h3', ['DrawPage', 2, BLUE, 0.5]);
	// Checked before the slide ends, because composing logs the master page that never came.
	expect(log.mock.calls.flat()).toEqual([
		'LayerDrawing.checkAndAttachImageData: no bitmap available.',
		'LayerDrawing.onSlideLayerMsg: no slide info available for other.',
		'LayerDrawing.onSlideLayerMsg: no layer content available.',
		'LayerDrawing.handleDrawPageLayerMsg: missed any layers ?',
	]);
	end('h3');
	expect(colorsOf(compositor.getSlide(3), 0.1, 0.4, 0.6)).toEqual([RED, GREEN, BLUE]);
});

test('fields stand where the master page has a place for them, or else above it', async () => {
	present(slide(0, { next: undefined }));
	compositor.fetchAndRun(0, () => {});
	const field = async (hash: string, color: string, left: number) => {
		const content = { hash, content: { type: 'png', checksum: color } };
		const message = { slideHash: 'h0', group: 'TextFields', type: 'bitmap', index: 0, content } as const;
		page.map.fire('slidelayer', { message, image: await picture(color, left) });
	};
	// Both fields come before the master page that has a place for one of them. Nothing is put
	// together until the end, so this order doesn't matter.
	await field('date', RED, 0);
	await field('stray', YELLOW, 0.75);
	const content = { hash: 'date', type: 'Date' };
	const message = { slideHash: 'h0', group: 'MasterPage', type: 'placeholder', index: 0, content } as const;
	page.map.fire('slidelayer', { message });
	await bring('h0', ['MasterPage', 1, GREEN, 0.25]);
	end('h0');
	// The date is red over the whole slide and lies at index 0, below the green. Drawn after the
	// master page, it would hide the green at 0.4. The stray field has no place there and covers
	// the rest from 0.75 on.
	expect(colorsOf(compositor.getSlide(0), 0.1, 0.4, 0.8)).toEqual([RED, GREEN, YELLOW]);
});

test('an object that an effect moves draws itself, once it can', async () => {
	const element = {
		isValid: vi.fn().mockReturnValue(false),
		getDrawState: () => ({}),
		updateAnimationInfo: vi.fn(),
		// `target` and `bounds` are declared further down, which works because this runs only once
		// the slide is composed.
		renderLayer: (renderer: LayerRenderer) => renderer.drawBitmap(target.content, { alpha: 1, bounds }),
	};
	// Gives the corners (0, 1), (0.5, 1), (0, 0) and (0.5, 0): the left half of the slide.
	const bounds = [0, 0.5, 0, 0.5].map((x, i) => ({ x, y: i < 2 ? 1 : 0 }));
	vi.spyOn(compositor, 'getAnimatedElement').mockImplementation((_slide, id) =>
		id === '7' ? (element as Partial<AnimatedElement> as AnimatedElement) : undefined,
	);
	const box = { x: 0, y: 0, width: 800, height: 900 };
	const target = { type: 'bitmap', hash: '7', bounds: box, content: { type: 'png', checksum: 't' } };
	compositor.fetchAndRun(3, () => {});
	await bring('h3', ['Background', 0, RED, 0]);
	const message = {
		slideHash: 'h3',
		group: 'DrawPage',
		type: 'animated',
		index: 0,
		content: target,
	} as const;
	const image = await picture(BLUE);
	page.map.fire('slidelayer', { message, image });
	end('h3');
	expect(element.updateAnimationInfo).toHaveBeenCalledExactlyOnceWith(target);
	// Not valid yet, so the still picture is drawn as large as the slide.
	expect(colorsOf(compositor.getSlide(3), 0.2, 0.8)).toEqual([BLUE, BLUE]);
	element.isValid.mockReturnValue(true);
	// Now the element draws itself into the left half, and the background shows at 0.8.
	expect(colorsOf(compositor.getAnimatedSlide(3), 0.2, 0.8)).toEqual([BLUE, RED]);
	expect([compositor.getLayerImage('h3', '7'), compositor.getLayerBounds('h3', '7')]).toEqual([image, box]);
	expect(compositor.getLayerImage('h3', '8')).toBeNull();
});

test('a picture that moves is drawn right above its layer, until the slide is left', async () => {
	const drawn: unknown[] = [];
	vi.mocked(makeGifRenderer).mockImplementation((sId) => ({
		prepare(gif) {
			// Needs `this` to be the player, as drawing finds a gif by its `infoId`.
			this.infoId = gif.id;
		},
		load() {},
		getDrawable: () => null,
		render: () => drawn.push(sId),
		deleteResources: () => drawn.push(`no ${sId}`),
	}));
	const gif = { url: '', x: 0, y: 0, width: 10, height: 10 };
	present(slide(0, { next: undefined, gifs: [5, 7].map((id) => ({ ...gif, id })) }), slide(1));
	compositor.fetchAndRun(0, () => {});
	// Only the layer at index 1 belongs to a gif, the one with id 7. Gif 5 has no layer.
	for (const [index, gifId] of [undefined, 7, undefined].entries()) {
		const content = { type: 'png', checksum: `c${index}` };
		const message = { slideHash: 'h0', group: 'DrawPage', type: 'bitmap', index, content, gifId } as const;
		page.map.fire('slidelayer', { message, image: await picture(RED) });
	}
	end('h0');
	// Makes h0 the slide that is shown, whose players are then made.
	compositor.notifyTransitionEnd('h0');
	// Kept from before the spy, which notes the checksum and then really draws.
	const { drawBitmap } = LayerRendererGl.prototype;
	vi.spyOn(LayerRendererGl.prototype, 'drawBitmap').mockImplementation(function (
		this: LayerRendererGl,
		layer,
	) {
		drawn.push((layer as LayerImageInfo).checksum);
		drawBitmap.call(this, layer);
	});
	compositor.getAnimatedSlide(0);
	// h0gif1 is gif 7, right above its layer and below c2. Gif 5 comes after the last layer.
	expect(drawn).toEqual(['c0', 'c1', 'h0gif1', 'c2', 'h0gif0']);
	compositor.notifyTransitionEnd('h1');
	expect(drawn.slice(5)).toEqual(['no h0gif0', 'no h0gif1']);
});

test('a slide on which only the video behind it moves is drawn from still pictures', async () => {
	const slideRenderer = {
		...{ canvasWindow: window, notifyGifStarted() {}, notifyGifEnded() {} },
		...{ notifyVideoStarted() {}, notifyVideoEnded() {}, isOnlyMoving: () => true, animationStarts: 0 },
		requestRender() {},
	};
	// Set after the compositor was made, and still found, as the presenter is asked each time.
	compositor._slideShowPresenter._slideRenderer = slideRenderer;
	const video = { id: 9, url: '', x: 0, y: 0, width: 1600, height: 900 };
	present(slide(0, { next: undefined, masterVideos: [video] }), slide(1, { background: { isCustom: true } }));
	const source = new OffscreenCanvas(2, 2);
	const show = (color: string) => {
		const context = source.getContext('2d')!;
		context.fillStyle = color;
		context.fillRect(0, 0, 2, 2);
	};
	const player = {
		...{ sId: 'm0', infoId: 9, getId: () => 'm0', deleteResources() {} },
		currentFrame: () => ({ source, edges: [0, 1, 0, 1], mirror: 0 }),
	};
	// Filed under the master page, not the slide, since slides with the same master page share its
	// videos.
	compositor.layerDrawing.masterVideos.renderers.set('m', [player as unknown as VideoPlayer]);
	compositor.fetchAndRun(0, () => {});
	await bring('h0', ['Background', 0, RED, 0]);
	const content = { type: 'png', checksum: 'poster' };
	const layer = {
		slideHash: 'h0',
		group: 'MasterPage',
		type: 'bitmap',
		index: 0,
		content,
		videoId: 9,
	} as const;
	page.map.fire('slidelayer', { message: layer, image: await picture(YELLOW) });
	// Half clear, so the video has to be mixed in below it and can't just be painted on top.
	await bring('h0', ['MasterPage', 1, '#0000ff80', 0.5]);

	const canvas = new OffscreenCanvas(...compositor.getCanvasSize());
	const context = new RenderContextGl(canvas);
	const composed = vi.spyOn(compositor.layerDrawing, 'composeLayers');
	// Gives false itself when the compositor declines, so that the refusal can be compared like
	// the colours.
	const drawn = (index = 0) =>
		compositor.drawFrameInto(context, index) && colorsOf(canvas.transferToImageBitmap(), 0.2, 0.8);
	show(GREEN);
	// The yellow still picture is covered by the frame. At 0.8 blue has an alpha of 128 of 255,
	// which leaves 127 of the green: 7f and 80.
	expect(drawn()).toEqual([GREEN, '#007f80']);
	show(RED);
	expect(drawn()).toEqual([RED, '#7f0080']);
	// Two frames with different videos, but the still parts were composed just once.
	expect(composed).toHaveBeenCalledOnce();
	// An effect has begun, and then a picture that moves.
	slideRenderer.animationStarts++;
	drawn();
	// The count of starts has changed, so the still parts may be out of date and are composed
	// again.
	expect(composed).toHaveBeenCalledTimes(2);
	slideRenderer.isOnlyMoving = () => false;
	// Its own background covers the video.
	expect([drawn(), drawn(1)]).toEqual([false, false]);
});

// The second and third rows stand on either side of a step: one pixel more each way turns 960 into
// 1280. Slides may be narrower than the display, as for 1600 by 900.
test.each([
	[800, 600, 960],
	[1066, 600, 960],
	[1067, 601, 1280],
	[1600, 900, 1280],
	[1920, 1080, 1920],
	[3840, 2160, 3840],
])('for a display of %i by %i, slides are %i pixels wide', (width, height, expected) => {
	expect(compositor.computeLayerResolution(width, height)[0]).toBe(expected);
});

// 4 to 3 is narrower than 1920 by 1080, so the height stays and the width becomes 1080 * 4 / 3 =
// 1440. 2 to 1 is wider, so the width stays and the height becomes 960. Equal ratios fill it.
test.each([
	[4, 3, 1440, 1080],
	[16, 9, 1920, 1080],
	[2, 1, 1920, 960],
])('slides of %i to %i fit into the resolution', (docWidth, docHeight, ...size) => {
	compositor.setDocWidth(docWidth);
	compositor.setDocHeight(docHeight);
	expect(compositor.computeLayerSize(1920, 1080)).toEqual(size);
});
