/** A scene in space, and what is in it. The scene shows as a picture; clients may also draw it from its objects. */

import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import type { Bitmap, Primitive, Scene } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields } from '../fields';
import { checksumOf, withChecksums } from '../graphics';
import type { Place } from '../places';
import { primitive } from '../primitive';
import { noteScene, pictureOfScene } from '../scenes/pictures';

const TWIPS_PER_PIXEL = 15;
/** Of the picture that comes with the page; clients ask for larger ones. */
const MOST_PIXELS = 562_500;

export function sceneOf(_: ObjectFields, { matrix }: Place, entries: readonly VectorEntry[]): Primitive[] {
	const key = noteScene(entries);
	const [across, down] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()].map(
		(twips) => twips / TWIPS_PER_PIXEL,
	);
	const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (across * down)));
	const [width, height] = [across, down].map((pixels) => Math.max(1, Math.round(pixels * scale)));
	const image = pictureOfScene(key, [0, 0, 1, 1], width, height);
	if (!image) throw new Error('its view is incomplete');
	const checksum = checksumOf(image.toDataURL('image/png'));
	const picture = primitive<Bitmap>({ type: 'bitmap', matrix: matrix.toArray(), checksum, width, height });
	return [primitive<Scene>({ type: 'scene', picture: key, children: [picture] })];
}

/** Beside the primitives of an object: what clients draw scenes from. */
export function spaceOf({
	scene3D,
	transform3D,
	primitives3D,
	transform,
}: ObjectFields): Partial<VectorEntry> {
	return {
		...(scene3D && { scene3D: { ...scene3D, placement: transform } }),
		...(transform3D && { transform3D }),
		...(primitives3D && { primitives3D: withChecksums(primitives3D) }),
	};
}
