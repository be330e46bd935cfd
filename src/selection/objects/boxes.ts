/** How much room objects take up on their page, in twips. */

import type { VectorPartData } from '../../app/vector/VectorPartData';
import type { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import { boxOnThePage, sceneOf } from '../../geometry/scenes/scenes';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { SceneView } from '../../protocol/vectors/scenes';
import { currentPart, entriesOf, isOwnObject } from './page';

const UNIT = new Range2D(0, 0, 1, 1);

export function boxOfTheObject({ x, y, width = 0, height = 0 }: VectorEntry): Range2D | undefined {
	return x === undefined || y === undefined ? undefined : new Range2D(x, y, x + width, y + height);
}

/** With the text that is being written in it. */
export function boxOf(objectId: number): Range2D | undefined {
	const data = currentPart();
	const object = data?.objects.get(objectId);
	if (!object) return undefined;
	const isWrittenIn = ({ kind, parent }: VectorEntry) => kind === 'texteditoverlay' && parent === objectId;
	const inScene = object.transform3D && boxInItsScene(data!, objectId);
	if (inScene) return inScene;
	return around([object, ...(object.textEdit ? entriesOf(data!).filter(isWrittenIn) : [])]);
}

/** By the records of scenes, which are others after each change. */
const boxesInScenes = new WeakMap<SceneView, Map<number, Range2D | undefined>>();

function boxInItsScene(data: VectorPartData, objectId: number): Range2D | undefined {
	const sceneId = sceneOf(data, objectId);
	const scene = sceneId === undefined ? undefined : data.objects.get(sceneId)?.scene3D;
	if (sceneId === undefined || !scene) return undefined;
	const known = boxesInScenes.get(scene) ?? new Map<number, Range2D | undefined>();
	boxesInScenes.set(scene, known);
	if (!known.has(objectId)) known.set(objectId, boxOnThePage(data, sceneId, [objectId]));
	return known.get(objectId);
}

/** Of those that the page holds. */
export function boxOfAll(objectIds: readonly number[]): Range2D | undefined {
	return union(objectIds.map(boxOf));
}

export function boxOfAllObjects(): Range2D | undefined {
	const data = currentPart();
	return data && around(entriesOf(data).filter(({ kind }) => !kind));
}

/** For drags to snap to: left, top, width and height of each object that people can select. */
export function objectBoxes(): Map<number, readonly [x: number, y: number, width: number, height: number]> {
	const data = currentPart();
	return new Map(
		(data ? entriesOf(data) : []).flatMap((object) => {
			const { id, x = 0, y = 0, width, height } = object;
			if (!isOwnObject(object) || width === undefined || height === undefined) return [];
			return [[id, [x, y, width, height]] as const];
		}),
	);
}

/**
 * The box after a turn or a slant: what the object paints beyond its square, it still does. So many small turns don't
 * make it larger.
 */
export function boxTurnedWith(box: Range2D, mapping: Matrix2D, change: Matrix2D): Range2D {
	const before = UNIT.transform(mapping);
	const after = UNIT.transform(mapping.then(change));
	return new Range2D(
		after.minX - Math.max(0, before.minX - box.minX),
		after.minY - Math.max(0, before.minY - box.minY),
		after.maxX + Math.max(0, box.maxX - before.maxX),
		after.maxY + Math.max(0, box.maxY - before.maxY),
	);
}

const around = (entries: readonly VectorEntry[]) => union(entries.map(boxOfTheObject));

function union(boxes: readonly (Range2D | undefined)[]): Range2D | undefined {
	const present = boxes.filter((box) => box !== undefined);
	return present.length ? present.reduce((whole, box) => whole.union(box)) : undefined;
}
