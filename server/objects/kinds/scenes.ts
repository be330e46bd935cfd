/** A scene in space, and what is in it. The scene shows as a picture; clients may also draw it from its objects. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import { boxOnThePage, type ScenePage, viewAfter } from '../../../src/geometry/scenes/scenes';
import { ObjectKind, type VectorEntry } from '../../../src/protocol/vectors/pages';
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

export const scenePageOf = (entries: readonly VectorEntry[]): ScenePage => ({
	partId: '',
	version: 0,
	objects: new Map(entries.map((entry) => [entry.id, entry])),
	order: entries.map(({ id }) => id),
});

/** Twips: what was fitted lies on the edge. */
const TOLERANCE = 30;

/** Two people have changed what is in it, and one of them takes that back: all of it must still be in sight. */
export function fittedToContent(
	id: number,
	fields: ObjectFields,
	members: readonly VectorEntry[],
): ObjectFields {
	const page = scenePageOf([{ id, objectKind: ObjectKind.scene, ...spaceOf(fields) }, ...members]);
	const content = boxOnThePage(page, id, [id]);
	const square = Matrix2D.fromArray(fields.transform);
	const seen = square && new Range2D(0, 0, 1, 1).transform(square).expand(TOLERANCE, TOLERANCE);
	if (!content || !seen || String(seen.union(content).toArray()) === String(seen.toArray())) return fields;
	const { placement, ...scene3D } = viewAfter(page, id, new Map()) ?? {};
	return placement ? { ...fields, scene3D, transform: placement } : fields;
}
