/** People move, size and turn what is in a scene, or the scene as a whole. Its view is fitted to that. */

import { Matrix3D } from '../../../src/geometry/Matrix3D';
import { liesIn, viewAfter } from '../../../src/geometry/scenes/scenes';
import type { ObjectInSpace } from '../../../src/protocol/objects/handles';
import { editObjects } from '../editing';
import type { ObjectFields } from '../fields';
import { scenePageOf } from '../kinds/scenes';
import type { ObjectsView } from '../ObjectsView';
import type { PageObject } from '../PageObject';

export function changeInSpace(view: ObjectsView, sceneId: number, to: readonly ObjectInSpace[]): void {
	const { objectPage } = view;
	const [scene] = objectPage?.find([sceneId]) ?? [];
	if (!objectPage || !scene?.fields.scene3D) return;
	const page = scenePageOf([scene, ...scene.members()].map(({ drawing }) => drawing.entry));
	const turned = new Map(
		to.flatMap(({ id, transform }) => {
			const matrix = Matrix3D.fromArray(transform);
			// What is flat in space stays so for good.
			return matrix?.invert() && liesIn(page, id, sceneId) ? [[id, matrix] as const] : [];
		}),
	);
	const seen = turned.size ? viewAfter(page, sceneId, turned) : undefined;
	if (!seen) {
		objectPage.repeat(scene);
		return;
	}
	const { placement, ...scene3D } = seen;
	const changes = new Map<PageObject, Partial<ObjectFields>>([[scene, { scene3D, transform: placement }]]);
	for (const object of objectPage.find([...turned.keys()])) {
		if (object !== scene) changes.set(object, { transform3D: turned.get(object.id)!.toArray() });
	}
	objectPage.changeAll(editObjects(view), changes);
}
