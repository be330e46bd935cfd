/*
 * Takes scenes of a sample presentation through the life of their key and picture: a change of
 * looks gives a new key, a picture of a part is asked for by that key, and edits in space make the
 * scene grow or shrink. Most of it works on a document in memory, which openSample reads anew for
 * each caller, so that no test sees the edits of another. The pictures go through a running server
 * and a client instead.
 */
import { readFileSync } from 'node:fs';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { expect, test, vi } from 'vitest';
import { Matrix3D } from '../../../src/geometry/Matrix3D';
import { scenePictureRequest, vectorGraphics } from '../../../src/protocol/vectors/pages';
import type { Scene } from '../../../src/protocol/vectors/primitives';
import { SlidesDocument } from '../../slides/SlidesDocument';
import type { SlidesView } from '../../slides/SlidesView';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';
import { changeInSpace } from './changeInSpace';
import { Raster } from './Raster';

/**
 * The sample must have a slide with a scene in it, or the lookups here throw. The key is read
 * through a function because edits replace it, and a stored string would hide that.
 */
function openSample() {
	const deck = new SlidesDocument(
		'presentation',
		'a.slides',
		readFileSync('samples/shapes.slides', 'utf8'),
		() => 1,
	);
	const slide = deck.slides.find(({ objects }) =>
		objects.objects.some(({ fields }) => fields.kind === 'scene'),
	)!;
	const scene = slide.objects.objects.find(({ fields }) => fields.kind === 'scene')!;
	const keyOf = () => (scene.drawing.entry.primitives![0] as Scene).picture!;
	return { deck, slide, scene, keyOf, members: scene.members() };
}

test('a scene looks different once something in it does, and moves without a new picture', () => {
	const { deck, slide, scene, keyOf, members } = openSample();
	const { objects } = slide;
	const [before, { version }] = [keyOf(), scene];
	const turned = {};
	// Emptied first, so that what is found in it below comes from this change.
	deck.changedAreas.length = 0;
	objects.change(turned, members[0], { transform3D: Matrix3D.IDENTITY.toArray() });
	expect(scene.version).toBeGreaterThan(version);
	expect(keyOf()).not.toBe(before);
	expect(deck.changedAreas).not.toEqual([]);
	// The object given to change() stands for the edit, and setUndone takes back what was done
	// under it. The old key returns because it is a hash of the looks.
	deck.setUndone(turned, true);
	expect(keyOf()).toBe(before);
	expect(objects.boxOf([members[0]])).toEqual(objects.boxOf([scene]));
	// The placement is left out of the hash, so a scene that is moved or resized as a whole keeps
	// its key and clients keep their picture.
	objects.change({}, scene, { transform: [4000, 0, 0, 2000, 0, 0] });
	expect(keyOf()).toBe(before);
	expect(scene.drawing.entry.scene3D?.placement).toEqual([4000, 0, 0, 2000, 0, 0]);
	objects.remove({}, scene);
	expect(objects.objects.some(({ fields }) => fields.kind === 'solid')).toBe(false);
});

test('clients get pictures of parts, in the size that they ask for', async () => {
	const server = await TestServer.start();
	const client = await TestClient.open(server.address, 'samples/shapes.slides');
	const key = openSample().keyOf();
	const ask = async (message: string) => {
		client.send(message);
		const { line, payload } = await client.nextRaw('vectorgraphics:');
		return { ...vectorGraphics.read(line), payload };
	};
	// Left, top, right and bottom as shares of the whole: a strip from a quarter to half of the
	// width, in full height.
	const place = [0.25, 0, 0.5, 1];
	const { payload, ...answer } = await ask(scenePictureRequest(key, [105, 144], place));
	expect(answer).toEqual({
		picture: key,
		mime: 'image/png',
		place,
		width: 105,
		height: 144,
		ms: expect.any(Number),
	});
	const image = await loadImage(Buffer.from(payload!));
	expect([image.width, image.height]).toEqual([105, 144]);
	// The cube ends, and the ball begins.
	const context = createCanvas(105, 144).getContext('2d');
	context.drawImage(image, 0, 0);
	const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data];
	// Index 0 is red, 2 is blue and 3 is alpha: blue leads at the left, red at the right, and the
	// top is transparent.
	expect(at(5, 70)[2]).toBeGreaterThan(at(5, 70)[0] + 50);
	expect(at(90, 55)[0]).toBeGreaterThan(at(90, 55)[2] + 50);
	expect(at(60, 5)[3]).toBe(0);

	// An unknown key and a side beyond 4096 pixels are still answered, with the key and no
	// picture, so nobody waits in vain.
	for (const message of [scenePictureRequest('none', [9, 9]), scenePictureRequest(key, [1e9, 1e9])]) {
		expect(await ask(message)).not.toHaveProperty('mime');
	}
	await server.end();
});

test('what covers a picture again and again is left out at last', () => {
	const raster = new Raster(50, 50);
	let points = 0;
	const shade = () => points++;
	for (let depth = 2000; depth > 0; depth--) {
		const corner = (x: number, y: number) => ({ x, y, depth, w: 1, value: [0, 0, 0] });
		raster.draw(corner(0, 0), corner(2, 0), corner(0, 2), shade, 1);
	}
	// 2000 triangles times 50 × 50 pixels make five million, so the bounds allow from 1 to 2.2
	// calls of shade for each pixel and triangle.
	expect(points).toBeGreaterThan(5_000_000);
	expect(points).toBeLessThan(11_000_000);
});

test('a malformed scene costs only itself', () => {
	const told = vi.spyOn(console, 'error').mockReturnValue();
	const { objects } = openSample().slide;
	const scene = objects.objects.find(({ fields }) => fields.kind === 'scene')!;
	objects.change({}, scene, { scene3D: { orientation: [1, 2] } });
	expect(scene.drawing.entry.primitives).toBeUndefined();
	expect(objects.text.drawing.entry.primitives).not.toEqual([]);
	expect(told).toHaveBeenCalledOnce();
	told.mockRestore();
});

test('a scene fits what is changed in it, and leaves alone what would be flat or lies elsewhere', () => {
	const { slide, scene, members } = openSample();
	const [cube] = members;
	const view = {
		objectPage: slide.objects,
		history: { edit: () => ({}), close() {} },
	} as unknown as SlidesView;
	const { transform } = scene.fields;
	const flat = Matrix3D.scaling(1, 0, 1).toArray();
	const far = Matrix3D.translation(0, 5000, 0).toArray();
	// Squeezed to no height, not part of the scene, and nothing at all: after these three the
	// scene must stand as before.
	for (const to of [[{ id: cube.id, transform: flat }], [{ id: slide.objects.text.id, transform: far }], []])
		changeInSpace(view, scene.id, to);
	expect(scene.fields.transform).toEqual(transform);
	changeInSpace(view, scene.id, [{ id: cube.id, transform: far }]);
	expect(cube.fields.transform3D).toEqual(far);
	// Index 3 is the height: the scene grows to hold the cube that went up.
	expect(scene.fields.transform![3]).toBeGreaterThan(transform![3]);
	expect(scene.drawing.entry.scene3D?.placement).toEqual(scene.fields.transform);
});

test('whoever takes a change in a scene back finds it in sight, whatever others did there since', () => {
	const { deck, slide, scene, members } = openSample();
	const change = (edit: object, at: number, y: number) => {
		const view = { objectPage: slide.objects, history: { edit: () => edit, close() {} } };
		const transform = Matrix3D.translation(0, y, 0).toArray();
		changeInSpace(view as unknown as SlidesView, scene.id, [{ id: members[at].id, transform }]);
	};
	const [high, low] = [{}, {}];
	change(high, 0, 9000);
	const withBoth = scene.fields.transform![5];
	change(low, 0, 0);
	change({}, 1, 0);
	// Index 5 is the top edge, which comes down once the first member is back at 0. Undoing that
	// lifts the member to 9000 again, and the scene must reach up to it although another edit came
	// in between.
	expect(scene.fields.transform![5]).toBeGreaterThan(withBoth + 1000);
	deck.setUndone(low, true);
	expect(scene.fields.transform![5]).toBeLessThan(withBoth + 1000);
});
