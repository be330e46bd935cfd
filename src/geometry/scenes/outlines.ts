/** How a 3D scene, or what lies in it, is outlined on the page: under the pointer, and while it is dragged. */

import type { MatrixValues } from '../../protocol/vectors/primitives';
import { Matrix2D } from '../Matrix2D';
import type { Polygon2D } from '../polygons/Polygon2D';
import { Range2D } from '../Range2D';
import { isSeen, liesIn, membersOf, type ScenePage, sceneOf, type Turned, viewAfter } from './scenes';
import { linesOfTheShape } from './shapeLines';

/** The last one that was asked for: the pointer rests, and each frame asks again. */
let outlineKept: { key: string; placement?: MatrixValues; outline?: Path2D } | undefined;

/** In twips. Nothing for what lies in no scene. */
export function outlineOf(page: ScenePage, id: number): Path2D | undefined {
	const key = [page.partId, id, page.version].join(':');
	const scene = sceneOf(page, id);
	const placement = scene === undefined ? undefined : page.objects.get(scene)?.scene3D?.placement;
	// A scene that comes anew has another record, whatever the page's version.
	if (outlineKept?.key === key && outlineKept.placement === placement) return outlineKept.outline;

	const place = Matrix2D.fromArray(placement);
	let outline: Path2D | undefined;
	if (scene !== undefined && place) {
		outline = new Path2D();
		for (const line of linesOf(page, scene, [id], place)) line.addTo(outline);
	}
	outlineKept = { key, placement, outline };
	return outline;
}

/** Of what is seen in these objects. */
function linesOf(
	page: ScenePage,
	sceneId: number,
	ids: readonly number[],
	placement: Matrix2D,
	turned?: Turned,
): Polygon2D[] {
	return (membersOf(page, sceneId, turned) ?? [])
		.filter((member) => isSeen(member) && ids.some((id) => liesIn(page, member.id, id)))
		.flatMap((member) => linesOfTheShape(member, placement));
}

/** The lines of the changed objects as the engine will show them, in twips, and the frame around them or their scene. */
export function outlineAfter(
	page: ScenePage,
	sceneId: number,
	turned: Turned,
	ids: readonly number[],
): { lines: Polygon2D[]; frame: Range2D } | undefined {
	const scene = page.objects.get(sceneId);
	const scene3D = viewAfter(page, sceneId, turned);
	const placement = Matrix2D.fromArray(scene3D?.placement);
	if (!scene || !placement) return undefined;
	const after = { ...page, objects: new Map(page.objects).set(sceneId, { ...scene, scene3D }) };
	const lines = linesOf(after, sceneId, ids, placement, turned);
	if (!lines.length) return undefined;
	const frame = ids.includes(sceneId)
		? new Range2D(0, 0, 1, 1).transform(placement)
		: Range2D.fromPoints(lines.flatMap(({ points }) => points));
	return { lines, frame };
}
