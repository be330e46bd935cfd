/*
 * Feeds one `TileDecoder` damaged keyframes and deltas with good ones among them, and checks that
 * the good ones still come out right and that the decompression's memory stops growing. The
 * decoder and its memory are made once, so what one seed leaves behind is there for the next. Each
 * round sends a single batch and reads its results by position, as they come in the order of the
 * requests.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { BLUE, frame, keyframeRows, type Pixel, RED } from './encodeTile.fixture';
import { TileDecoder, type TileToDecode } from './TileDecoder';
import { loadZstandard } from './zstandard';

let decoder: TileDecoder;
/** What the decompression works in. */
let memory: WebAssembly.Memory;

beforeAll(async () => {
	// The spy has to be in place before the loading, as the memory is reached only through the
	// result of this call.
	const instantiate = vi.spyOn(WebAssembly, 'instantiate');
	decoder = new TileDecoder(await loadZstandard(), 256);
	const { instance } = (await instantiate.mock.results[0].value) as WebAssembly.WebAssemblyInstantiatedSource;
	memory = instance.exports.memory as WebAssembly.Memory;
	instantiate.mockRestore();
});

/** The same numbers in each run, below 1. */
function randomNumbers(seed: number): () => number {
	let state = seed;
	return () => {
		state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
		return state / 2 ** 32;
	};
}

test.each([7, 8, 9])('broken tiles, by the numbers of %i, spoil no good one between them', async (seed) => {
	const random = randomNumbers(seed);
	const below = (limit: number) => Math.floor(random() * limit);
	const rows = Uint8Array.from(keyframeRows((x, y): Pixel => ((x + y) % 128 < 64 ? RED : BLUE)));
	const spans = Array.from({ length: 40 }, (_, y) => [100, y, below(250), 2, ...RED, ...BLUE]).flat();
	const changes = Uint8Array.of(99, 20, 3, 100, ...spans, 116, ...spans, 116);
	const keyframe = frame(rows);
	const delta = frame(changes);
	const blueCorner = frame([100, 0, 0, 1, ...BLUE, 116]);

	const cut = (bytes: Uint8Array) => bytes.slice(0, below(bytes.length));
	const spoil = (bytes: Uint8Array) => {
		const spoiled = bytes.slice();
		// The limit is drawn anew at each pass, so one to eight bytes are written, and some may
		// keep their value.
		for (let i = 0; i <= below(8); i++) spoiled[below(bytes.length)] = below(256);
		return spoiled;
	};
	const anything = () => Uint8Array.from({ length: 200 }, () => [99, 100, 116, below(256)][below(4)]);
	const brokenKeyframes = () => [
		cut(keyframe),
		spoil(keyframe),
		frame(cut(rows)),
		frame(spoil(rows)),
		Uint8Array.of(...keyframe, ...frame(anything())),
	];
	const brokenDeltas = () => [
		cut(delta),
		spoil(delta),
		frame(cut(changes)),
		frame(spoil(changes)),
		frame(anything()),
		anything(),
	];

	const request = (key: string, rawDelta: Uint8Array, isKeyframe: boolean): TileToDecode => ({
		key,
		rawDelta: rawDelta.slice(),
		isKeyframe,
		newestId: 1,
	});
	let size = 0;
	let broken = 0;
	for (let round = 0; round < 50; round++) {
		// A failed delta makes the decoder forget its tile, so each broken one gets a good
		// keyframe before it; otherwise the next would fail merely for want of an image.
		const decoded = await decoder.decode([
			...brokenKeyframes().map((content) => request('a', content, true)),
			...brokenDeltas().flatMap((content) => [request('b', keyframe, true), request('b', content, false)]),
			request(round % 2 ? 'a' : 'b', keyframe, true),
			request(round % 2 ? 'a' : 'b', blueCorner, false),
		]);
		for (const { bitmap, error } of decoded) expect(!bitmap).toBe(!!error);
		// The pattern is red at 0,0, as 0 % 128 < 64, and only the last delta turns that corner
		// blue.
		expect([pixelOf(decoded.at(-2)?.bitmap), pixelOf(decoded.at(-1)?.bitmap)]).toEqual([RED, BLUE]);
		for (const { bitmap } of decoded) bitmap?.close();
		broken += decoded.filter(({ error }) => error).length;
		// Eleven rounds may enlarge the memory; the other 39 must not.
		if (round === 10) size = memory.buffer.byteLength;
	}
	// Out of 50 × 11 = 550 damaged contents, as some still decode.
	expect(broken).toBeGreaterThan(270);
	expect(memory.buffer.byteLength).toBe(size);
});

const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });

function pixelOf(bitmap: ImageBitmap | undefined): number[] {
	canvas?.drawImage(bitmap as ImageBitmap, 0, 0);
	return [...(canvas?.getImageData(0, 0, 1, 1).data ?? [])];
}
