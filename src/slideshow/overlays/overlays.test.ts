/*
 * Draws the loader and the pause on real WebGL canvases and checks the pixels, the texts and the
 * calls that follow. Frames and the clock are mocked, so the tests decide when a frame runs and
 * what time it sees. Each test puts the mocks back at its end, as they sit on shared globals.
 */
import { expect, test, vi } from 'vitest';
import { RenderContext2d } from '../context/RenderContext2d';
import { RenderContextGl } from '../context/RenderContextGl';
import { CanvasLoaderGl } from './CanvasLoader';
import { PauseTimer2d, PauseTimerGl } from './PauseTimer';

function showContext(width = 400, height = 200): RenderContextGl {
	// Read after the frame in which it was drawn.
	return new RenderContextGl(new OffscreenCanvas(width, height), { preserveDrawingBuffer: true });
}

/** The box around all that isn't black, from the top left, and its brightest value. */
function inkOf({ canvas }: RenderContextGl) {
	// A canvas that has a WebGL context gives no 2D one, so its picture is copied to where pixels
	// can be read.
	const context = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d')!;
	context.drawImage(canvas, 0, 0);
	const { data } = context.getImageData(0, 0, canvas.width, canvas.height);
	// One number for each pixel, with alpha in the highest byte on a little-endian machine. The
	// mask drops it, or opaque black would count as ink.
	const ink = [...new Uint32Array(data.buffer).entries()].filter(([, pixel]) => pixel & 0xffffff);
	// In a canvas 400 wide, pixel 37000 is in column 200 of row 92.
	const across = ink.map(([i]) => i % canvas.width);
	const down = ink.map(([i]) => Math.floor(i / canvas.width));
	const [left, right, top, bottom] = [
		Math.min(...across),
		Math.max(...across),
		Math.min(...down),
		Math.max(...down),
	];
	return { left, right, top, bottom, brightest: Math.max(...ink.map(([, pixel]) => pixel & 0xff)) };
}

test('the loader begins as a quarter of a ring, from the right of the middle to above it', () => {
	const context = showContext();
	const loader = new CanvasLoaderGl(context);
	// The callback is never run, so only the frame that startLoader draws itself is seen.
	const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(7);
	vi.spyOn(performance, 'now').mockReturnValue(5000);
	loader.startLoader();
	loader.startLoader();
	// With the clock standing still the angle isn't shifted. At a height of 200 the ring reaches
	// from 6.4 to 8 pixels around (200, 100), and its grey is 0.8 × 255 = 204.
	expect(frames).toHaveBeenCalledOnce();
	// Its radius is 4 % of the height.
	expect(inkOf(context)).toEqual({ left: 200, right: 207, top: 92, bottom: 99, brightest: 204 });
	loader.stopLoader();
	loader.stopLoader();
	expect([loader.program, loader.vao]).toEqual([null, null]);
	expect(context.getGl()!.getError()).toBe(0);

	// The browser has taken the graphics card away.
	const ended = vi.spyOn(window, 'cancelAnimationFrame');
	const lost = new CanvasLoaderGl(context);
	lost.startLoader();
	context.clear();
	lost.stopLoader();
	expect(ended).toHaveBeenCalledExactlyOnceWith(7);
	vi.restoreAllMocks();
	expect(() => new CanvasLoaderGl(new RenderContext2d(new OffscreenCanvas(8, 8)))).toThrow();
});

test('a pause shows the seconds that are left, and then the show goes on', () => {
	const frames: FrameRequestCallback[] = [];
	vi.spyOn(window, 'requestAnimationFrame').mockImplementation((step) => frames.push(step));
	const now = vi.spyOn(performance, 'now').mockReturnValue(0);
	const texts = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText');
	const step = (time: number) => {
		now.mockReturnValue(time);
		// splice empties the list first, so a frame asked for during this step waits for the next
		// one.
		for (const frame of frames.splice(0)) frame(time);
		return texts.mock.lastCall![0];
	};
	const onComplete = vi.fn();
	const context = showContext();
	const pause = new PauseTimerGl(context, 5, onComplete);
	pause.startTimer();
	// The seconds are rounded up: 4.99 left shows 5, and 0.001 still shows 1.
	expect([step(10), step(1000), step(4999)]).toEqual([5, 4, 1].map((left) => `Pause... ( ${left} )`));
	const { left, right, top, bottom, brightest } = inkOf(context);
	expect(brightest).toBe(255);
	expect(Math.abs(left + right - 400)).toBeLessThan(8);
	expect(Math.abs(top + bottom - 200)).toBeLessThan(8);
	expect(onComplete).not.toHaveBeenCalled();
	expect(step(5000)).toBe('Pause... ( 0 )');
	// No frame is waiting any more, so the pause can't complete twice.
	step(6000);
	expect(onComplete).toHaveBeenCalledOnce();

	const ended = new PauseTimerGl(context, 1, onComplete);
	ended.startTimer();
	ended.stopTimer();
	// stopTimer leaves the requested frame in place, but count finds no text canvas and returns
	// before onComplete.
	step(9000);
	expect(onComplete).toHaveBeenCalledOnce();
	new PauseTimer2d(context, 5, onComplete).startTimer();
	expect(onComplete).toHaveBeenCalledTimes(2);
	vi.restoreAllMocks();
});
