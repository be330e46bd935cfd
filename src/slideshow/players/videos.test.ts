/*
 * Plays a recorded red video through `SlideVideos` and `MasterVideos`, and checks what is drawn,
 * how clicks act and when a player is given up. The box covers the left half of the slide, so a
 * playing video gives `[true, false]` from `isRed`. Loading and playing take their own time, so
 * the tests poll for a state before they compare. An element without `src` is the sign that its
 * player was dropped.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { recordVideo } from '../../../test/recordVideo';
import { app } from '../../core/app';
import type { SlideInfo } from '../../protocol/slides/show';
import { LayerRenderer2d } from '../layers/LayerRenderer2d';
import { LayerRendererGl } from '../layers/LayerRendererGl';
import { MasterVideos } from './MasterVideos';
import { SlideVideos } from './SlideVideos';

const slideRenderer = {
	canvasWindow: window,
	notifyGifStarted: vi.fn(),
	notifyGifEnded: vi.fn(),
	notifyVideoStarted: vi.fn(),
	notifyVideoEnded: vi.fn(),
	isOnlyMoving: () => true,
	animationStarts: 0,
};
const stage = {
	getDocWidth: () => 1600,
	getDocHeight: () => 800,
	_slideShowPresenter: { _slideRenderer: slideRenderer },
};

let url: string;
beforeAll(async () => {
	// Before that there is no sound.
	await userEvent.click(document.body);
	url = await recordVideo('#ff0000');
});
// One test replaces `play` for all media elements, which would last into the next test. The mocks
// in `slideRenderer` are shared, too, and their calls are counted.
afterEach(() => {
	vi.restoreAllMocks();
	vi.clearAllMocks();
});

const box = { x: 0, y: 0, width: 800, height: 800 };
const slide = (info: Partial<SlideInfo>) => info as SlideInfo;
/**
 * Looks at the middles of both halves. The limits leave room for what encoding does to a colour,
 * and white fails by its green of 255.
 */
const isRed = (canvas: OffscreenCanvas) => {
	const context = new OffscreenCanvas(16, 8).getContext('2d')!;
	context.drawImage(canvas.transferToImageBitmap(), 0, 0);
	return [4, 12].map((x) => {
		const [red, green] = context.getImageData(x, 4, 1, 1).data;
		return red > 200 && green < 60;
	});
};

for (const Renderer of [LayerRendererGl, LayerRenderer2d]) {
	test(`a video plays on its slide and can be stopped by a click (${Renderer.name})`, async () => {
		vi.spyOn(app.console, 'debug').mockReturnValue();
		const canvas = new OffscreenCanvas(16, 8);
		const layers = new Renderer(canvas);
		const videos = new SlideVideos(stage);
		// Else it may be over before the first picture of it is drawn.
		const video = { id: 7, url, ...box, mute: true, loop: true };
		videos.enterSlide('h0', slide({ videos: [video] }), layers.getRenderContext());
		const player = videos.get('h0', video)!;
		const element = player.info!.videoElement;
		const drawn = () => {
			layers.clearCanvas();
			videos.render('h0', () => undefined, new Set());
			return isRed(canvas);
		};
		// Until then the slide has a picture for it.
		await expect.poll(() => element.readyState).toBeGreaterThan(1);
		// The video has data by now, but until it plays it is neither given out as a frame nor
		// drawn.
		expect([player.currentFrame(), drawn()]).toEqual([null, [false, false]]);
		player.handleUserClick();
		await expect.poll(() => player.info!.playing).toBe(true);
		await expect.poll(drawn).toEqual([true, false]);
		await expect.poll(() => player.getPresentedFrames()).toBeGreaterThan(0);
		player.handleUserClick();
		// The whole list of calls is compared, so a second notice of the same end would fail, too.
		await expect.poll(() => slideRenderer.notifyVideoEnded.mock.calls).toEqual([[player.sId]]);
		expect(element.paused).toBe(true);

		// Somebody has changed something else, and then the video itself.
		videos.enterSlide('h0', slide({ videos: [{ ...video }] }), layers.getRenderContext());
		// The new list holds a copy with equal values, and the player stays: the contents count,
		// not the object.
		expect(videos.get('h0', video)).toBe(player);
		videos.enterSlide('h0', slide({ videos: [{ ...video, x: 800 }] }), layers.getRenderContext());
		// With another `x` the old player is no longer given out, and its element has let go of
		// the video.
		expect([videos.get('h0', video) === player, element.hasAttribute('src')]).toEqual([false, false]);
		videos.deleteResources();
		layers.dispose();
	});
}

test('a video whose sound is refused begins without it, and has it back with the first click', async () => {
	vi.spyOn(app.console, 'debug').mockReturnValue();
	// Kept before the spy takes its place, or else the mock would call itself for muted videos.
	const { play } = HTMLMediaElement.prototype;
	// Acts like a browser that allows no sound before a click: it refuses to play unless the
	// element is muted.
	vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (this: HTMLMediaElement) {
		return this.muted ? play.call(this) : Promise.reject(new DOMException('No', 'NotAllowedError'));
	});
	const layers = new LayerRenderer2d(new OffscreenCanvas(16, 8));
	const videos = new MasterVideos(stage);
	const info = slide({ masterPage: 'm', masterVideos: [{ id: 9, url, ...box, loop: true }] });
	// The second start of the same master page answers false, and the player of the first goes on.
	expect([1, 2].map(() => videos.start(info, layers.getRenderContext()))).toEqual([true, false]);
	const [player] = videos.get('m');
	await expect.poll(() => player.info!.playing).toBe(true);
	expect([player.sId, player.info!.videoElement.muted, videos.isPlayer('m0')]).toEqual(['m0', true, true]);

	// The show hands the same click on to the video.
	const answers: boolean[] = [];
	const onClick = (event: Event) => answers.push(player.handleUserClick(event));
	document.body.addEventListener('click', onClick);
	document.body.click();
	// The listener runs within `click()`, so the answer is there at once. The first click only
	// gives the sound back: it answers false, and the video plays on. The next one answers true.
	expect([answers, player.info!.videoElement.muted, player.info!.playing]).toEqual([[false], false, true]);
	document.body.click();
	expect(answers).toEqual([false, true]);
	document.body.removeEventListener('click', onClick);

	videos.keepOnly('m');
	expect(videos.has('m')).toBe(true);
	// Keeping another page drops the videos of this one, though that page has none itself.
	videos.keepOnly('other');
	expect([videos.has('m'), player.info!.videoElement.hasAttribute('src')]).toEqual([false, false]);
	layers.dispose();
});

test('a video that is none leaves the slide at rest', async () => {
	vi.spyOn(app.console, 'debug').mockReturnValue();
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	const layers = new LayerRenderer2d(new OffscreenCanvas(16, 8));
	const videos = new MasterVideos(stage);
	const broken = { id: 9, url: 'data:video/webm;base64,AAAA', ...box };
	videos.start(slide({ masterPage: 'm', masterVideos: [broken] }), layers.getRenderContext());
	// The failure comes later than `start`, so the warning is awaited before the checks that
	// nothing was shown or started.
	await expect.poll(() => warn.mock.calls.length).toBe(1);
	expect(videos.get('m')[0].currentFrame()).toBeNull();
	expect(slideRenderer.notifyVideoStarted).not.toHaveBeenCalled();
	videos.deleteResources();
	layers.dispose();
});
