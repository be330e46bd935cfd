/**
 * How what lies in a 3D scene follows a handle or the pointer on the page. Each change is made in the space of the eye, which
 * looks along minus z with y upwards: out of its holders an object is taken there, and back again. Places are twips.
 */

import { Matrix2D } from '../Matrix2D';
import { Matrix3D } from '../Matrix3D';
import type { Point3D } from '../Point3D';
import type { Range2D } from '../Range2D';
import {
	eyeToView,
	liesIn,
	middleInItsOwnSpace,
	outerTransformOf,
	type ScenePage,
	sceneOf,
	type Turned,
	takes,
	transformOf,
} from '../scenes/scenes';
import type { XY } from '../XY';

/** The scene alone, or some of what lies in it. */
export interface InScene {
	readonly sceneId: number;
	readonly objectIds: readonly number[];
}

/** Nothing where the objects don't lie in one scene whose content can be made here. */
export function inOneScene(page: ScenePage, objectIds: readonly number[]): InScene | undefined {
	const [first, ...others] = objectIds;
	const sceneId = first === undefined ? undefined : sceneOf(page, first);
	if (sceneId === undefined || !takes(page, sceneId)) return undefined;
	if (first === sceneId && !others.length)
		return page.objects.get(sceneId)?.cannotBeMoved ? undefined : { sceneId, objectIds };
	const isInside = objectIds.every((id) => id !== sceneId && liesIn(page, id, sceneId));
	return isInside ? { sceneId, objectIds } : undefined;
}

interface Placed {
	readonly id: number;
	readonly before: Matrix3D;
	readonly toTheEye: Matrix3D;
	readonly fromTheEye: Matrix3D;
}

function placedIn(page: ScenePage, { sceneId, objectIds }: InScene, turned?: Turned): Placed[] | undefined {
	const orientation = Matrix3D.fromArray(page.objects.get(sceneId)?.scene3D?.orientation);
	if (!orientation) return undefined;
	const placed = objectIds.flatMap((id): Placed[] => {
		const before = turned?.get(id) ?? transformOf(page, id);
		const toTheEye = outerTransformOf(page, id).then(orientation);
		const fromTheEye = toTheEye.invert();
		return before && fromTheEye ? [{ id, before, toTheEye, fromTheEye }] : [];
	});
	return placed.length ? placed : undefined;
}

const changed = (
	placed: readonly Placed[],
	changeOf: (object: Placed) => Matrix3D,
): ReadonlyMap<number, Matrix3D> =>
	new Map(
		placed.map((object) => {
			const { id, before, toTheEye, fromTheEye } = object;
			return [id, before.then(toTheEye).then(changeOf(object)).then(fromTheEye)] as const;
		}),
	);

/** From places of the page, at a depth from 0 in front to 1. */
function intoTheEye(page: ScenePage, sceneId: number): ((place: XY, depth: number) => Point3D) | undefined {
	const toTheSquare = Matrix2D.fromArray(page.objects.get(sceneId)?.scene3D?.placement)?.invert();
	const fromTheSquare = eyeToView(page, sceneId)?.invert();
	if (!toTheSquare || !fromTheSquare) return undefined;
	return (place, z) => fromTheSquare.apply({ ...toTheSquare.apply(place.x, place.y), z });
}

/** `turned` is where the same drag has left them. What goes up can also go away from the eye, or towards it. */
export function movedInSpace(
	page: ScenePage,
	objects: InScene,
	way: XY,
	{ inDepth = false, turned }: { inDepth?: boolean; turned?: Turned } = {},
): Turned | undefined {
	const placed = placedIn(page, objects, turned);
	const into = intoTheEye(page, objects.sceneId);
	if (!placed || !into) return undefined;
	// Halfway into the scene. All that is at one depth goes equally far.
	const by = into(way, 0.5).minus(into({ x: 0, y: 0 }, 0.5));
	const move = inDepth ? Matrix3D.translation(by.x, by.z, by.y) : Matrix3D.translation(by.x, by.y, by.z);
	return changed(placed, () => move);
}

interface ScalingInSpace {
	/** Around the objects on the page. */
	readonly box: Range2D;
	/** Of the handle, on that box. */
	readonly place: XY;
	/** The middle stays, and not what faces the handle. */
	readonly aboutTheMiddle?: boolean;
	/** The larger factor counts for both sides. */
	readonly keepsRatio?: boolean;
	/** No side gets shorter. */
	readonly least: number;
}

export function scaledInSpace(
	page: ScenePage,
	objects: InScene,
	to: XY,
	{ box, place, aboutTheMiddle, keepsRatio, least }: ScalingInSpace,
): Turned | undefined {
	const placed = placedIn(page, objects);
	const into = intoTheEye(page, objects.sceneId);
	const toTheView = eyeToView(page, objects.sceneId);
	if (!placed || !into || !toTheView) return undefined;
	const on = ({ x, y }: XY): XY => ({ x: box.minX + x * box.width, y: box.minY + y * box.height });
	const start = on(place);
	const fixed = on(aboutTheMiddle ? { x: 0.5, y: 0.5 } : { x: 1 - place.x, y: 1 - place.y });
	return changed(placed, ({ id, before, toTheEye }) => {
		const middle = middleInItsOwnSpace(page, id);
		if (!middle) return Matrix3D.IDENTITY;
		const depth = toTheView.apply(toTheEye.apply(before.apply(middle))).z;
		const [from, next, stays] = [start, to, fixed].map((at) => into(at, depth));
		const factor = (axis: 'x' | 'y') => {
			const side = from[axis] - stays[axis];
			const length = Math.abs(start[axis] - fixed[axis]);
			if (place[axis] === 0.5 || !side || !length) return 1;
			const asked = (next[axis] - stays[axis]) / side;
			const smallest = Math.min(1, least / length);
			return Math.abs(asked) < smallest ? smallest * (asked < 0 ? -1 : 1) : asked;
		};
		let [x, y] = [factor('x'), factor('y')];
		if (keepsRatio) x = y = Math.abs(x) > Math.abs(y) ? x : y;
		return Matrix3D.translation(-stays.x, -stays.y, -stays.z)
			.then(Matrix3D.scaling(x, y, 1))
			.then(Matrix3D.translation(stays.x, stays.y, stays.z));
	});
}

export type Axis = 'x' | 'y' | 'z';

/** In degrees, each about an axis of the eye through the middle of the objects. What is in front follows the pointer. */
export function turnedInSpace(
	page: ScenePage,
	objects: InScene,
	turns: readonly (readonly [axis: Axis, degrees: number])[],
	turned?: Turned,
): Turned | undefined {
	const placed = placedIn(page, objects, turned);
	if (!placed) return undefined;
	const middles = placed.flatMap(({ id, before, toTheEye }) => {
		const middle = middleInItsOwnSpace(page, id);
		return middle ? [toTheEye.apply(before.apply(middle))] : [];
	});
	if (!middles.length) return undefined;
	const { x, y, z } = middles.reduce((sum, middle) => sum.plus(middle)).times(1 / middles.length);
	let turn = Matrix3D.translation(-x, -y, -z);
	for (const [axis, degrees] of turns) turn = turn.then(about[axis]((degrees * Math.PI) / 180));
	turn = turn.then(Matrix3D.translation(x, y, z));
	return changed(placed, () => turn);
}

const about: Record<Axis, (angle: number) => Matrix3D> = {
	x: Matrix3D.turnAboutX,
	y: Matrix3D.turnAboutY,
	// With the clock.
	z: (angle) => Matrix3D.turnAboutZ(-angle),
};

/** Without the turns of their own, in the place and the size that they have. Nothing where none has any. */
export function uprightInSpace(page: ScenePage, { objectIds }: InScene): Turned | undefined {
	const upright = new Map<number, Matrix3D>();
	for (const id of objectIds) {
		const before = transformOf(page, id);
		const middle = before && middleInItsOwnSpace(page, id);
		if (!middle) continue;
		const [width, height, depth] = [0, 1, 2].map((column) =>
			Math.hypot(before.get(0, column), before.get(1, column), before.get(2, column)),
		);
		const sized = Matrix3D.scaling(width, height, depth);
		const { x, y, z } = before.apply(middle).minus(sized.apply(middle));
		const after = sized.then(Matrix3D.translation(x, y, z));
		if (after.columns.some((value, at) => Math.abs(value - before.columns[at]) > 1e-6))
			upright.set(id, after);
	}
	return upright.size ? upright : undefined;
}
