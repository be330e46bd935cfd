/** Which objects of a 3D scene lie under a point of the page. A scene is hit where they are, not all over its picture. */

import { Matrix2D } from '../Matrix2D';
import type { Point } from '../Point';
import { forEachFace } from './faces';
import { membersOf, type SceneMember, type ScenePage } from './scenes';

export interface SceneHit {
	id: number;
	/** From 0 at the front of the scene to 1. */
	depth: number;
}

/** Each object once, the nearest first; x and y are twips. */
export function hitsAt(page: ScenePage, sceneId: number, x: number, y: number): SceneHit[] {
	const placement = Matrix2D.fromArray(page.objects.get(sceneId)?.scene3D?.placement);
	const inScene = placement?.invert()?.apply(x, y);
	if (!placement || !inScene || !isInUnitSquare(inScene)) return [];
	const hits: SceneHit[] = [];
	for (const member of membersOf(page, sceneId) ?? []) {
		const depth = depthOfTheHit(member, placement, inScene, x, y);
		if (depth !== undefined) hits.push({ id: member.id, depth });
	}
	return hits.sort((one, other) => one.depth - other.depth);
}

export function hitAt(page: ScenePage, sceneId: number, x: number, y: number): SceneHit | undefined {
	return hitsAt(page, sceneId, x, y)[0];
}

/** Its edge belongs to it, also where the way back from the page has rounded. */
function isInUnitSquare({ x, y }: Point): boolean {
	return [x, y].every((value) => value >= -1e-9 && value <= 1 + 1e-9);
}

/** That of the nearest face under the point, which is given on the scene's unit square and on the page. */
export function depthOfTheHit(
	{ primitive, toView }: SceneMember,
	placement: Matrix2D,
	inScene: Point,
	x: number,
	y: number,
): number | undefined {
	let nearest: number | undefined;
	forEachFace(primitive, (face) => {
		const seen = face.transformed(toView);
		const onThePage = seen.flattened().transformed(placement);
		const { minX, minY, maxX, maxY } = onThePage.polygons[0].range();
		if (x < minX || x > maxX || y < minY || y > maxY || !onThePage.isInside(x, y)) return true;
		const [outline] = seen.polygons;
		const normal = outline.normal();
		// Seen on its edge, a face has no depth at a point.
		if (Math.abs(normal.z) < 1e-12) return true;
		const [corner] = outline.points;
		const depth =
			corner.z - (normal.x * (inScene.x - corner.x) + normal.y * (inScene.y - corner.y)) / normal.z;
		nearest = Math.min(nearest ?? depth, depth);
		return true;
	});
	return nearest;
}
