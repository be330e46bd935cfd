/**
 * What lies in a 3D scene is changed: the objects have that at once, and so has the scene where it is drawn here. Where the
 * server draws it, thin lines stand for what has changed until its new picture is there.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { drawsScenes } from '../../app/vector/scenes/loading';
import { type InScene, inOneScene } from '../../geometry/handles/spaces';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { outlineAfter } from '../../geometry/scenes/outlines';
import { type ScenePage, type Turned, viewAfter } from '../../geometry/scenes/scenes';
import { setObject3D } from '../../protocol/objects/handles';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Bitmap, Primitive } from '../../protocol/vectors/primitives';
import { changeOutbox } from '../keys/ChangeOutbox';
import { selection } from '../selection';
import { currentPart, objectOf } from './page';
import { awaitsAnAnswer, changeObjects } from './pendingChanges';

/** Milliseconds, whatever becomes of the picture. */
const KEPT_FOR = 5000;

interface Sent {
	readonly sceneId: number;
	readonly lines: readonly PathPolygon[];
	readonly at: number;
}

let sent: Sent | undefined;

/** The scene alone, or some of what lies in it. */
export function changesInSpace(objectIds: readonly number[]): InScene | undefined {
	const data = selection.inPlaceObject === undefined ? currentPart() : undefined;
	return data && inOneScene(data, objectIds);
}

/** They lie in a scene that people are in. */
export function movesInSpace(objectIds: readonly number[]): InScene | undefined {
	const objects = changesInSpace(objectIds);
	return objects?.objectIds.includes(objects.sceneId) ? undefined : objects;
}

export function changeInSpace({ sceneId, objectIds }: InScene, turned: Turned): void {
	const data = currentPart();
	const view = data && viewAfter(data, sceneId, turned);
	if (!view) return;
	const lines = linesAfter(data, { sceneId, objectIds }, turned);
	const to = [...turned].map(([id, transform]) => ({ id, transform: transform.toArray() }));
	const touched = [...new Set([sceneId, ...turned.keys()])];
	const ticket = changeOutbox.send(setObject3D.write({ scene: sceneId, to }), touched);

	const {
		minX: x,
		minY: y,
		width,
		height,
	} = new Range2D(0, 0, 1, 1).transform(Matrix2D.fromArray(view.placement)!);
	const lay = (object: VectorEntry): VectorEntry =>
		object.id === sceneId
			? { ...object, scene3D: view, transform: view.placement, x, y, width, height }
			: { ...object, transform3D: turned.get(object.id)?.toArray() };
	changeObjects(touched, Matrix2D.IDENTITY, ticket, lay);
	sent = { sceneId, lines, at: performance.now() };
}

/** Of the objects, as they will be. */
export function linesAfter(page: ScenePage, { sceneId, objectIds }: InScene, turned: Turned): PathPolygon[] {
	const lines = outlineAfter(page, sceneId, turned, objectIds)?.lines ?? [];
	return lines.map(({ closed, points }) => ({ closed, points: [...points] }));
}

export function linesWhileAnswered(): readonly PathPolygon[] | undefined {
	if (!sent || drawsScenes()) return undefined;
	const picture = pictureOf(sent.sceneId);
	const isAnswered = !awaitsAnAnswer(sent.sceneId);
	const isThere = picture === undefined || RenderManager.imageFor(picture)?.complete;
	if ((isAnswered && isThere) || performance.now() - sent.at > KEPT_FOR) sent = undefined;
	return sent?.lines;
}

/** The one that the server sends along with the page. */
function pictureOf(sceneId: number): number | undefined {
	const find = (primitives: readonly Primitive[] = []): number | undefined => {
		for (const primitive of primitives) {
			const { type, checksum, children } = primitive as Bitmap;
			const found = type === 'bitmap' ? checksum : find(children);
			if (found !== undefined) return found;
		}
		return undefined;
	};
	return find(objectOf(sceneId)?.primitives);
}
