/**
 * Pictures of 3D scenes, which clients ask for by keys. A scene that looks the same has the same key, wherever it stands.
 */

import { createHash } from 'node:crypto';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { ScenePage } from '../../../src/geometry/scenes/scenes';
import { inPixels, partSeen } from '../../../src/geometry/scenes/seenPart';
import { type VectorEntry, type VectorGraphics, vectorGraphics } from '../../../src/protocol/vectors/pages';
import type { Scene } from '../../../src/protocol/vectors/primitives';
import { type Context, keepState } from '../../../src/vector/canvases';
import { matrixOf } from '../../../src/vector/effects/scratch';
import { log } from '../../log';
import type { View } from '../../View';
import { paintScene } from './paintScene';

interface KnownScene {
	page: ScenePage;
	id: number;
}

const scenes = new Map<string, KnownScene>();
/** Clients go on with the picture that they have of an older one. */
const MOST_SCENES = 1000;
const WHOLE = [0, 0, 1, 1];
/** Pixels. */
const LONGEST_SIDE = 4096;

/** The scene comes first. Gives the key of its pictures. */
export function noteScene(entries: readonly VectorEntry[]): string {
	const [{ id, scene3D }, ...members] = entries;
	const looks = members.map(({ transform3D, primitives3D }) => [transform3D, primitives3D]);
	const content = JSON.stringify([{ ...scene3D, placement: undefined }, looks]);
	const key = createHash('sha256').update(content).digest('hex').slice(0, 16);
	const page = {
		...{ partId: key, version: 0 },
		objects: new Map(entries.map((entry) => [entry.id, entry])),
		order: entries.map((entry) => entry.id),
	};
	scenes.delete(key);
	scenes.set(key, { page, id });
	if (scenes.size > MOST_SCENES) scenes.delete(scenes.keys().next().value!);
	return key;
}

export function pictureOfScene(
	key: string,
	[left, top, right, bottom]: readonly number[],
	width: number,
	height: number,
) {
	const scene = scenes.get(key);
	return scene && paintScene(scene.page, scene.id, { left, top, right, bottom }, width, height);
}

/** On tiles, small pictures and files a scene is painted as large as it shows. */
export function drawScene(context: Context, { picture, children = [] }: Scene): boolean {
	const { matrix } = (children.at(-1) ?? {}) as { matrix?: readonly number[] };
	const onTheDevice = Matrix2D.fromArray(matrix)?.then(matrixOf(context.getTransform()));
	if (!onTheDevice || !scenes.has(String(picture))) return false;
	const seen = partSeen(onTheDevice, context.canvas.width, context.canvas.height);
	if (!seen) return true;
	const { part, width, height } = inPixels(seen, onTheDevice, LONGEST_SIDE);
	const { left, top, right, bottom } = part;
	const image = pictureOfScene(String(picture), [left, top, right, bottom], width, height);
	if (!image) return false;
	keepState(context, () => {
		const { a, b, c, d, e, f } = onTheDevice;
		context.setTransform(a, b, c, d, e, f);
		context.drawImage(image as never, left, top, right - left, bottom - top);
	});
	return true;
}

let painting = Promise.resolve();

/** One after another, and what people do meanwhile comes in between. */
export function sendScenePicture(view: Pick<View, 'client'>, picture: string, fields: URLSearchParams): void {
	painting = painting
		.then(() => answer(view, picture, fields))
		.catch((error: Error) => log(`No picture of a scene: ${error.message}`))
		.then(() => new Promise((next) => setImmediate(next)));
}

/** What isn't there any more is answered without a picture. */
function answer({ client }: Pick<View, 'client'>, picture: string, fields: URLSearchParams): void {
	const [width, height] = ['width', 'height'].map((name) => Number(fields.get(name)));
	const sides = ['left', 'top', 'right', 'bottom'].map((name) => fields.get(name));
	const place = sides.includes(null) ? WHOLE : sides.map(Number);
	const isUsable =
		[width, height].every((side) => side >= 1 && side <= LONGEST_SIDE) && place.every(Number.isFinite);
	const start = performance.now();
	const image = isUsable && pictureOfScene(picture, place, Math.round(width), Math.round(height));
	if (!image) {
		client.sendBinary(vectorGraphics.write({ picture }));
		return;
	}
	const bytes = image.toBuffer('image/png');
	const ms = Math.round(performance.now() - start);
	const head: VectorGraphics = { picture, mime: 'image/png', place, width, height, ms };
	client.sendBinary(vectorGraphics.write(head), bytes);
}
