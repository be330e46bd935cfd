import type { VectorEntry } from '../../protocol/vectors/pages';
import type { SceneView, SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix3D } from '../Matrix3D';
import { type ScenePage, sceneKind } from './scenes';

export const SCENE = 10;

/** Shows what lies from (0, 0, 0) to (4, 4, 4), the largest z in front, on a square of 4000 twips at (1000, 2000). */
export const view: SceneView = {
	transformation: Matrix3D.IDENTITY.toArray(),
	orientation: Matrix3D.translation(0, 0, -4).toArray(),
	projection: Matrix3D.ortho(0, 4, 0, 4, 0, 4).toArray(),
	deviceToView: Matrix3D.scaling(0.5, -0.5, 0.5)
		.then(Matrix3D.translation(0.5, 0.5, 0.5))
		.toArray(),
	placement: [4000, 0, 0, 4000, 1000, 2000],
	perspective: false,
};

export const fill = { color: '#FF0000' };

/** An object that lies in the scene, or in another holder. */
export function solid(
	id: number,
	primitive: SolidPrimitive,
	place: Matrix3D = Matrix3D.IDENTITY,
	parent = SCENE,
): VectorEntry {
	return { id, parent, transform3D: place.toArray(), primitives3D: [{ fill, ...primitive }] };
}

export function scenePage(entries: readonly VectorEntry[], scene3D: SceneView = view): ScenePage {
	const all = [{ id: SCENE, objectKind: sceneKind, scene3D }, ...entries];
	return {
		partId: 'p1',
		version: 1,
		objects: new Map(all.map((entry) => [entry.id, entry])),
		order: all.map(({ id }) => id),
	};
}
