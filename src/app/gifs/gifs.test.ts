/*
 * Holds the GIF polyfill against the browser's own ImageDecoder: both read the same bytes, and
 * their frames are drawn on canvases and compared number by number, so the tests need a browser
 * that decodes GIFs itself. After that come files that must be refused, and sources that play a
 * GIF from an address. The log's error method is replaced before each test, so that the playing
 * tests can tell a quiet run from a failed one.
 */
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { CLEAR, writeGif } from '../../../test/gif';
import { app } from '../../core/app';
import { GifFrameSource } from './GifFrameSource';
import { GifImageDecoderPolyfill } from './GifImageDecoderPolyfill';

let error: MockInstance<typeof app.console.error>;

beforeEach(() => {
	error = vi.spyOn(app.console, 'error').mockReturnValue();
});

afterEach(() => vi.restoreAllMocks());

const addressOf = (bytes: BlobPart) => URL.createObjectURL(new Blob([bytes], { type: 'image/gif' }));

/**
 * A new canvas is transparent, so what the image doesn't cover stays 0. There are four numbers to
 * a pixel: 20 by 12 pixels give 960.
 */
function pixelsOf(image: CanvasImageSource, width: number, height: number): number[] {
	const context = new OffscreenCanvas(width, height).getContext('2d')!;
	context.drawImage(image, 0, 0);
	return [...context.getImageData(0, 0, width, height).data];
}

/** As encoders write them: 24 by 24 pixels at random, packed by longer and longer codes. */
const PACKED =
	'R0lGODlhGAAYAIAAAAAAAAAAACH5BAQAAAAALAAAAAAYABgAgQAAACVbC0q2Fm8RIQK5hBICEIMjzpgKQHdnYC6uPXwhJHRdk2BK' +
	'cpQGe1rRtVh2I5d42Yab4nHxDKFXwmZgtHaMRpGCSzyElAXJZYyAtBCGpTvhTFEaxC2y4m2sBi3KDNnKZY1gqxROZ2QLHfplczcR' +
	'hlC38RCWdILD1uZkZWJxJKmUhHB39HOoVaFB5PCVhscyinKgBCbl07Q6CHrB6BRVp8P6RAGEFpI2ydFYAyxWKNHnVXPqAwKX2MUi' +
	'OXIFcvxFhKZzUgAAOw==';

/** With each way in which a frame leaves, frames that reach over the edge, and one in four passes. */
const everything = writeGif(
	20,
	12,
	[
		{ pixels: 0, delay: 5 },
		{ pixels: 1, place: [2, 2, 8, 8], disposal: 3 },
		{ pixels: [2, CLEAR, CLEAR, 2], place: [4, 4, 2, 2], disposal: 2 },
		{
			pixels: Array.from({ length: 240 }, (_, at) => Math.floor(at / 20) % 5),
			isInterlaced: true,
			disposal: 1,
		},
		{ pixels: 3, place: [15, 8, 5, 4], disposal: 2 },
		{ pixels: CLEAR, delay: 0 },
	],
	5,
);

test('frames are put together as the browser does it, in whatever order they are asked for', async () => {
	const own = new GifImageDecoderPolyfill({ type: 'image/gif', data: everything });
	const native = new ImageDecoder({ type: 'image/gif', data: everything });
	await Promise.all([own.tracks.ready, native.tracks.ready]);
	expect(own.tracks.selectedTrack).toMatchObject({ animated: true, frameCount: 6, repetitionCount: 5 });
	// After one run forwards it goes back (5 to 3, 3 to 0) and leaps ahead (0 to 5). A frame is
	// drawn over what earlier ones left, yet must come out the same whatever was decoded just
	// before.
	for (const frameIndex of [0, 1, 2, 3, 4, 5, 3, 4, 3, 0, 5, 2]) {
		const [{ image }, { image: expected }] = [
			await own.decode({ frameIndex }),
			await native.decode({ frameIndex }),
		];
		expect(pixelsOf(image, 20, 12), `frame ${frameIndex}`).toEqual(pixelsOf(expected, 20, 12));
		// A VideoFrame keeps hold of its memory until it is closed.
		expected.close();
	}
	native.close();
	// Six frames end at index 5, so 6 is the first that must fail.
	await expect(own.decode({ frameIndex: 6 })).rejects.toThrow('frame index out of range');
	own.close();
	await expect(own.decode()).rejects.toThrow('decoder is closed');
});

// GifReader reads wider codes as its table fills. With a smallest size of 2, for instance, codes
// have 3 bits and 6 is the first free one; once 6 and 7 are taken, codes have 4 bits. A width that
// changes one code too early or too late would garble the rest of the picture.
test('a picture whose pixels are packed by longer and longer codes is read, too', async () => {
	const data = Uint8Array.from(atob(PACKED), (character) => character.charCodeAt(0));
	const own = await new GifImageDecoderPolyfill({ type: 'image/gif', data }).decode();
	const native = await new ImageDecoder({ type: 'image/gif', data }).decode();
	expect(pixelsOf(own.image, 24, 24)).toEqual(pixelsOf(native.image, 24, 24));
	native.image.close();
});

// The first row has the bytes of a proper GIF, so only the type can be the reason. The third
// breaks off before the end mark that GifReader looks for. The reader throws plain errors, so
// these names have to come from the polyfill.
test.each([
	['another picture', 'image/png', everything, 'NotSupportedError'],
	['anything', 'image/gif', new Uint8Array([1, 2, 3]), 'EncodingError'],
	['half a GIF', 'image/gif', everything.slice(0, 300), 'EncodingError'],
])('%s is refused', async (_what, type, data, name) => {
	// The constructor itself must not throw: the failure arrives through both promises.
	const decoder = new GifImageDecoderPolyfill({ type, data });
	await expect(decoder.tracks.ready).rejects.toMatchObject({ name });
	await expect(decoder.decode()).rejects.toMatchObject({ name });
});

test('a GIF is fetched once, and shows frame after frame until it is left', async () => {
	const get = vi.spyOn(window, 'fetch');
	const url = addressOf(
		writeGif(
			4,
			4,
			[0, 1, 2].map((pixels) => ({ pixels, delay: 2 })),
		),
	);
	const shown: string[] = [];
	// The type is written out because the callback refers to the variable within its own
	// initializer.
	const source: GifFrameSource = new GifFrameSource(url, () =>
		shown.push(String(pixelsOf(source.getCurrentFrame()!, 4, 4).slice(0, 3))),
	);
	const onFrame = vi.fn();
	const other = new GifFrameSource(url, onFrame);
	// Neither load is awaited, so the second starts while the first is under way, and the two have
	// to share one request.
	void source.load();
	void other.load();
	expect(source.getCurrentFrame()).toBeNull();
	// Three frames and a fourth call: only then is it seen that the GIF starts over with red.
	await expect.poll(() => shown.length).toBeGreaterThan(3);
	const [red, green, blue] = ['255,0,0', '0,255,0', '0,0,255'];
	expect(shown.slice(0, 4)).toEqual([red, green, blue, red]);
	expect(get).toHaveBeenCalledOnce();
	source.dispose();
	other.dispose();
	const count = onFrame.mock.calls.length;
	// Five times the frames' delay of 20 milliseconds, time enough for a timer that outlived its
	// source to call again.
	await new Promise((later) => setTimeout(later, 100));
	expect([onFrame.mock.calls.length, source.getCurrentFrame()]).toEqual([count, null]);
	expect(app.timerRegistry.names).not.toContain('gifframe');
	expect(error).not.toHaveBeenCalled();
});

test('a GIF that is malformed, or gone, gets a line in the log', async () => {
	const sources = [addressOf('nonsense'), '/no-such.gif'].map((url) => new GifFrameSource(url, () => {}));
	// Awaiting here also shows that load doesn't reject when it fails; the failure is told by the
	// log alone.
	for (const source of sources) await source.load();
	await expect.poll(() => error.mock.calls.length).toBe(2);
	expect(error.mock.calls.map(([line]) => line)).toEqual(Array(2).fill('GifFrameSource.load failed:'));
	expect(app.timerRegistry.names).not.toContain('gifframe');
});
