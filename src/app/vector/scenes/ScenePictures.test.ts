/*
 * Checks which pictures of 3D scenes are asked for and which pieces a drawing gets, with no server
 * behind it. Requests land in `sent` as parsed fields, and `answer` takes them out and feeds blank
 * pictures of the same size back to `handle`. Asking is a side effect of `piecesFor`, so the tests
 * draw, look at `sent`, answer and draw again. The last one has `ScenesAhead` and `fetchAhead` do
 * the asking.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { ScenePlacement } from '../../../vector/pictures/scenePictures';
import type { VectorPartData } from '../VectorPartData';
import { ScenePictures } from './ScenePictures';
import { ScenesAhead } from './ScenesAhead';

const sent: URLSearchParams[] = [];
let pictures: ScenePictures;
const loaded = vi.fn();

beforeEach(() => {
	sent.length = 0;
	pictures = new ScenePictures((message) => sent.push(new URLSearchParams(message.split('?')[1])), loaded);
});

/** A square of five inches, that many device pixels large. */
function shown(side: number, more: Partial<ScenePlacement> = {}): ScenePlacement {
	// With the defaults a side of 1000 reaches below a device 500 high, so only the upper half is
	// in sight. 7200 twips are 480 pixels at 100 percent, so the default zoom limit of 400 allows
	// 1920.
	return {
		toDevice: new Matrix2D(side, 0, 0, side, 0, 0),
		...{ deviceWidth: 1000, deviceHeight: 500, fallbackWidth: 400, fallbackHeight: 400 },
		...{ twipsWidth: 7200, twipsHeight: 7200, pixelRatio: 1, ...more },
	};
}

const sizes = () => sent.map((fields) => fields.get('width'));

/** As the server does, in the order of the requests or in another one. */
async function answer(requests = sent.splice(0), ms = 0): Promise<void> {
	// One after another, as `measure` counts the time of an answer from the one before it. A
	// request without `left` is for the whole, and its answer carries no place either.
	for (const fields of requests) {
		const [width, height] = ['width', 'height'].map((name) => Number(fields.get(name)));
		const place = ['left', 'top', 'right', 'bottom'].map((name) => Number(fields.get(name)));
		const picture = new OffscreenCanvas(width, height);
		// A canvas that never had a context may be refused by `convertToBlob`.
		picture.getContext('2d');
		const bytes = new Uint8Array(await (await picture.convertToBlob()).arrayBuffer());
		await pictures.handle({
			...{ picture: fields.get('picture')!, mime: 'image/png', bytes, width, height, ms },
			...(fields.has('left') && { place }),
		});
	}
}

test('the first picture serves as long as it is about as large as it shows', () => {
	// Against a first picture of 400 these are 0.75, 1 and 1.1 times its size, all within the
	// range from above 0.71 up to 1.1 where it serves.
	for (const side of [300, 400, 440]) expect(pictures.piecesFor('k', shown(side))).toEqual([]);
	expect(sent).toEqual([]);
	pictures.piecesFor('k', shown(200));
	expect(sizes()).toEqual(['256']);
	// Caps the 4000 pixels at 480, and the next power of √2 is 512.
	pictures.takeLimits({ mostZoom: 100 });
	pictures.piecesFor('k', shown(4000));
	expect(sizes()).toEqual(['256', '512']);
});

test('a large scene is the picture of the whole with tiles over what is in sight, and a ring once they are there', async () => {
	expect(pictures.piecesFor('k', shown(1000))).toEqual([]);
	pictures.piecesFor('k', shown(1000));
	// Step 20 is a hair above 1024 in floating point, so tiles of at most 512 make a grid of 3 by
	// 3, each 341 wide. Two of its rows are in sight. The whole stops at 724, as 1024 squared
	// exceeds the 562,500 pixels allowed.
	expect(sizes()).toEqual(['724', ...Array(6).fill('341')]);
	await answer(sent.splice(0).reverse());
	const pieces = pictures.piecesFor('k', shown(1000));
	expect(pieces.map(({ place }) => place[1])).toEqual([0, 0, 0, 0, 1 / 3, 1 / 3, 1 / 3]);
	expect(pieces.map(({ image }) => (image as ImageBitmap).width)).toEqual([724, ...Array(6).fill(341)]);
	expect(sent.map((fields) => fields.get('top'))).toEqual(Array(3).fill(`${2 / 3}`));
	expect(loaded).toHaveBeenCalled();
});

test('scenes that together want more than there is room for come coarser, and are not asked for again and again', async () => {
	const large = shown(3840, { twipsWidth: 14400, twipsHeight: 14400, deviceWidth: 3840, deviceHeight: 3840 });
	const draw = () => [pictures.piecesFor('a', large), pictures.piecesFor('b', large)];
	let asked = 0;
	for (let round = 0; round < 8; round++) {
		draw();
		asked = sent.length;
		await answer();
	}
	// Both want 4096, which with the whole is over the budget even for one. `a` settles at 2896
	// and `b`, in the room left, at 2048; the last round must then ask for nothing.
	expect(asked).toBe(0);
	const [a, b] = draw();
	expect(a.length).toBeGreaterThan(1);
	expect(b.length).toBeGreaterThan(0);
	const bytes = [...a, ...b].reduce((sum, { image }) => {
		const { width, height } = image as ImageBitmap;
		return sum + width * height * 4;
	}, 0);
	expect(bytes).toBeLessThanOrEqual(ScenePictures.budget);
});

test('an answer that comes late or never, is damaged or has no picture costs only itself', async () => {
	const now = vi.spyOn(performance, 'now').mockReturnValue(1000);
	pictures.piecesFor('k', shown(640));
	const [late] = sent.splice(0);
	// Eleven seconds on, the request has timed out but is still listed, so its late answer finds
	// it and is kept.
	now.mockReturnValue(12_000);
	pictures.piecesFor('k', shown(200));
	expect(sizes()).toEqual(['256']);
	await answer([late]);
	expect(pictures.piecesFor('k', shown(640)).map(({ image }) => (image as ImageBitmap).width)).toEqual([724]);
	await answer();
	now.mockRestore();

	pictures.piecesFor('broken', shown(640));
	const bytes = new Uint8Array([1]);
	await pictures.handle({ picture: 'broken', mime: 'image/png', bytes, width: 724, height: 724 });
	expect(pictures.piecesFor('broken', shown(640))).toEqual([]);
	// No bytes means no such scene. That also deletes the requests of the key, so from here on
	// only the remembered key keeps a drawing from asking again.
	await pictures.handle({ picture: 'broken' });
	sent.length = 0;
	expect(pictures.piecesFor('broken', shown(640))).toEqual([]);
	expect(sent).toEqual([]);
});

test('a picture that is being decoded is not asked for again, and goes when the document is closed', async () => {
	const blank = new OffscreenCanvas(9, 9);
	blank.getContext('2d');
	const bytes = new Uint8Array(await (await blank.convertToBlob()).arrayBuffer());
	const draw = () => pictures.piecesFor('k', shown(640));
	draw();
	// Not awaited yet: the request stays listed while the picture is decoded, which holds back a
	// second one. `drop` clears the list, so the decoded image is closed instead of kept.
	const decoded = pictures.handle({ picture: 'k', mime: 'image/png', bytes, width: 724, height: 724 });
	draw();
	expect(sent).toHaveLength(1);
	pictures.drop();
	await decoded;
	expect(draw()).toEqual([]);
});

test('after a drop of the line, pictures that were on their way are asked for again', () => {
	for (let session = 1; session <= 2; session++) {
		pictures.piecesFor('k', shown(640));
		expect(sent).toHaveLength(session);
		pictures.forgetRequests();
	}
});

test('where pictures take long, smaller ones come first', async () => {
	pictures.piecesFor('j', shown(700));
	// 3000 ms for 724 by 724 pixels is about 0.0057 ms each. At 1000 the sharp pictures would take
	// some 6 seconds, so the size goes down two steps to 512; a third, 362, would be no larger
	// than the first picture.
	await answer(sent.splice(0), 3000);
	const widths = () => pictures.piecesFor('k', shown(1000)).map(({ image }) => (image as ImageBitmap).width);
	// `widths` has to run before `sizes`, since it is the drawing that sends the requests.
	expect([widths(), sizes()]).toEqual([[], ['512']]);
	await answer();
	expect([widths(), sizes()]).toEqual([[512], ['724', ...Array(6).fill('341')]]);
	await answer(sent.splice(0, 3));
	// The rest is on its way.
	expect(widths()).toEqual([512, 724, 341, 341]);
	await answer();
	expect(widths()).toEqual([724, ...Array(6).fill(341)]);
});

test('scenes that nobody looks at yet come one by one, and take no room of those in view', async () => {
	const bitmap = { type: 'bitmap', matrix: [7200, 0, 0, 7200, 0, 0], width: 480, height: 480 };
	const scene = (key: string) => ({ type: 'scene', picture: key, children: [bitmap] });
	const objects = [{ id: 2, primitives: [{ type: 'group', children: [scene('a'), scene('b')] }] }];
	const page = { objects: new Map(objects.map((entry) => [entry.id, entry])) } as unknown as VectorPartData;
	const ahead = new ScenesAhead(pictures);
	app.twipsToPixels = 0.1;
	ahead.add(page);
	const keys = () => sent.map((fields) => fields.get('picture'));
	await expect.poll(keys).toEqual(['a']);
	await answer();
	ahead.goOn();
	await expect.poll(keys).toEqual(['b']);
	await answer();
	// A first picture of 0 pixels is too coarse at any scale, so only what is already known keeps
	// a scene from being fetched: `a` has its picture, `c` has none.
	const scenes = ['c', 'a'].map((key) => ({ ...shown(1), key, pictureWidth: 0, pictureHeight: 0 }));
	expect([pictures.fetchAhead(scenes.slice(1), 0.1, 1), pictures.fetchAhead(scenes, 0.1, 1)]).toEqual([
		false,
		true,
	]);
	expect(keys()).toEqual(['c']);
});
