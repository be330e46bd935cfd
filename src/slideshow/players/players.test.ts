/*
 * Checks that a GIF comes out alike from the WebGL and the 2D layers: mirrored, hidden, moved,
 * turned and see-through. The slide of 1600 by 800 is drawn on a canvas of 16 by 8, so the picture
 * fills the left 8 by 8 pixels and has a colour in each quarter. `drawn` empties the canvas,
 * renders one player and reads a pixel per quarter of both halves, which makes eight colours to
 * compare.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { writeGif } from '../../../test/gif';
import { app } from '../../core/app';
import type { MediaInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import { LayerRenderer2d } from '../layers/LayerRenderer2d';
import { LayerRendererGl } from '../layers/LayerRendererGl';
import type { Look } from '../presentation/DrawState';
import { type GifPlayer, makeGifRenderer } from './makeGifRenderer';

const [RED, GREEN, BLUE, YELLOW, WHITE] = ['#ff0000', '#00ff00', '#0000ff', '#ffff00', '#ffffff'];

/** One frame, a colour in each corner, on the left half of the slide. */
const url = URL.createObjectURL(
	new Blob([
		writeGif(8, 8, [{ pixels: Array.from({ length: 64 }, (_, at) => +(at % 8 > 3) + 2 * +(at > 31)) }]),
	]),
);
const gif: MediaInfo = { id: 7, url, x: 0, y: 0, width: 800, height: 800 };

const slideRenderer = {
	canvasWindow: window,
	notifyGifStarted: vi.fn(),
	notifyGifEnded: vi.fn(),
	notifyVideoStarted: vi.fn(),
	notifyVideoEnded: vi.fn(),
};

/** At the middles of the quarters of both halves: of the left one from left to right and down, then of the right one. */
const places = [0, 8].flatMap((left) => [
	[left + 2, 2],
	[left + 6, 2],
	[left + 2, 6],
	[left + 6, 6],
]);

/**
 * Taking the bitmap works for a canvas of either kind, and a 2D context can then read its pixels.
 * It also takes the picture away from the canvas, so a canvas has to be drawn again before it is
 * read again.
 */
function colorsOf(canvas: OffscreenCanvas): string[] {
	const context = new OffscreenCanvas(16, 8).getContext('2d')!;
	context.drawImage(canvas.transferToImageBitmap(), 0, 0);
	return places.map(([x, y]) => {
		const { data } = context.getImageData(x, y, 1, 1);
		return `#${[...data.subarray(0, 3)].map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
	});
}

// The tests share `slideRenderer`: with the calls of the first run left in it, the second wouldn't
// wait for its own four GIFs.
afterEach(() => vi.clearAllMocks());

const state = (state: Look['state']): Look => ({ state, slideWidth: 1600, slideHeight: 800 });
const blank = Array(4).fill(WHITE);

for (const Renderer of [LayerRendererGl, LayerRenderer2d]) {
	test(`a GIF looks the same whoever draws it (${Renderer.name})`, async () => {
		vi.spyOn(app.console, 'debug').mockReturnValue();
		const canvas = new OffscreenCanvas(16, 8);
		const layers = new Renderer(canvas);
		const context: RenderContext = layers.getRenderContext();
		const drawn = (player: GifPlayer, look?: Look) => {
			layers.clearCanvas();
			player.render(look);
			return colorsOf(canvas);
		};
		const players = [0, 1, 2, 3].map((mirror) => {
			const player = makeGifRenderer(`gif${mirror}`, context, slideRenderer);
			player.prepare({ ...gif, mirror }, 1600, 800);
			return player;
		});
		const [plain] = players;
		for (const player of players) player.load();
		// `load` has only begun here, so nothing is drawn yet and both halves are white.
		expect(drawn(plain)).toEqual([...blank, ...blank]);
		await expect.poll(() => slideRenderer.notifyGifStarted.mock.calls.length).toBe(4);

		// Bit 1 of `mirror` swaps left and right, bit 2 top and bottom, and 3 does both: red, at
		// the top left for 0, ends at the bottom right.
		expect(players.map((player) => drawn(player).slice(0, 4))).toEqual([
			[RED, GREEN, BLUE, YELLOW],
			[GREEN, RED, YELLOW, BLUE],
			[BLUE, YELLOW, RED, GREEN],
			[YELLOW, BLUE, GREEN, RED],
		]);
		expect(drawn(plain, state({ hidden: true }))).toEqual([...blank, ...blank]);
		// The last two numbers of the matrix are the shift: 800 is half the slide, so the picture
		// leaves the left half and fills the right one.
		expect(drawn(plain, state({ transform: [1, 0, 0, 1, 800, 0] }))).toEqual([
			...blank,
			...[RED, GREEN, BLUE, YELLOW],
		]);
		// A quarter turn about the middle of the picture.
		expect(drawn(plain, state({ transform: [0, 1, -1, 0, 800, 0] })).slice(0, 4)).toEqual([
			...[BLUE, RED, YELLOW, GREEN],
		]);
		expect(drawn(plain, state({ alpha: 0 }))).toEqual([...blank, ...blank]);
		// Red at half strength over white keeps red at ff and brings green and blue to about 127.
		// They may be rounded either way, but must be equal.
		expect(drawn(plain, state({ alpha: 0.5 }))[0]).toMatch(/^#ff(7e|7f|80)\1$/);

		for (const player of players) player.deleteResources();
		expect(slideRenderer.notifyGifEnded.mock.calls.flat()).toEqual(['gif0', 'gif1', 'gif2', 'gif3']);
		layers.dispose();
	});
}
