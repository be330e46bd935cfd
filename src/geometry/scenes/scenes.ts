/**
 * 3D scenes, read from the entries of a page: what lies in them, how its points come onto the page, and how the view of
 * a scene is fitted again after a change. Nothing is kept, and the page never changes.
 *
 * A point of an object goes through the object's own transforms and those of the scenes that hold it, from the inside
 * out. Only the outermost scene has a view: the camera, its projection, the unit square with a depth, and its place on
 * the page.
 *
 * `turned` has transforms that stand in for those of the entries, as while something is dragged.
 */

import type { VectorEntry } from '../../protocol/vectors/pages';
import type { MatrixValues } from '../../protocol/vectors/primitives';
import type { SceneView, SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix2D } from '../Matrix2D';
import { Matrix3D } from '../Matrix3D';
import type { Point3D } from '../Point3D';
import { Range2D } from '../Range2D';
import { Box3D } from './Box3D';
import { forEachFace, kindsMade } from './faces';

/** What of a page counts here. */
export interface ScenePage {
	readonly partId: string;
	readonly version: number;
	readonly objects: ReadonlyMap<number, VectorEntry>;
	/** From back to front. */
	readonly order: readonly number[];
}

export type Turned = ReadonlyMap<number, Matrix3D>;

/** An object in a scene, with the ways out of its own space. */
export interface SceneMember {
	id: number;
	primitive: SolidPrimitive;
	/** Into that of the scene. */
	toRoot: Matrix3D;
	/** On into the world. */
	toScene: Matrix3D;
	/** On onto the unit square, with a depth. */
	toView: Matrix3D;
}

export const sceneKind = 202;
/** The unit of space is a hundredth of a millimetre. */
export const twipsPerUnit = 1440 / 2540;

/** Parents may go round in a circle. */
const MOST_LEVELS = 100;
/** A damaged file may ask for any number of them, and the page would stand still. */
const MOST_STEPS = 4000;

// --- What lies where

/** Whether all that is in the scene can be made here. Otherwise the engine's picture of it is shown. */
export function takes(page: ScenePage, sceneId: number): boolean {
	const members = page.objects.get(sceneId)?.objectKind === sceneKind && membersOf(page, sceneId);
	return !!members && members.length > 0 && members.every(({ primitive }) => isMade(primitive));
}

function isMade({ type, horizontalSegments = 0 }: SolidPrimitive): boolean {
	return kindsMade.includes(type) && (type !== 'lathe' || horizontalSegments <= MOST_STEPS);
}

/** From back to front, also what lies in inner scenes. Nothing where the scene has no complete view. */
export function membersOf(page: ScenePage, sceneId: number, turned?: Turned): SceneMember[] | undefined {
	const view = viewOf(page, sceneId, turned);
	if (!view) return undefined;
	const { transformation, orientation, projection, deviceToView } = view;
	const toView = transformation.then(orientation).then(projection).then(deviceToView);
	return objectsIn(page, sceneId, turned).map(({ id, primitive, way }) => ({
		id,
		primitive,
		toRoot: way,
		toScene: way.then(transformation),
		toView: way.then(toView),
	}));
}

function viewOf(page: ScenePage, sceneId: number, turned?: Turned) {
	const record = page.objects.get(sceneId)?.scene3D;
	const transformation = turned?.get(sceneId) ?? Matrix3D.fromArray(record?.transformation);
	const orientation = Matrix3D.fromArray(record?.orientation);
	const projection = Matrix3D.fromArray(record?.projection);
	const deviceToView = Matrix3D.fromArray(record?.deviceToView);
	if (!record || !transformation || !orientation || !projection || !deviceToView) return undefined;
	return { record, transformation, orientation, projection, deviceToView };
}

interface Placed {
	id: number;
	primitive: SolidPrimitive;
	/** Into the space of the holder. */
	way: Matrix3D;
}

/** The 3D objects that lie in an entry, at any depth. */
function objectsIn(page: ScenePage, holderId: number, turned?: Turned): Placed[] {
	const found: Placed[] = [];
	for (const id of page.order) {
		const primitive = page.objects.get(id)?.primitives3D?.[0];
		const way = primitive && wayInto(page, holderId, id, primitive, turned);
		if (way) found.push({ id, primitive, way });
	}
	return found;
}

function wayInto(
	{ objects }: ScenePage,
	holderId: number,
	id: number,
	{ transform }: SolidPrimitive,
	turned?: Turned,
): Matrix3D | undefined {
	let way = Matrix3D.fromArray(transform) ?? Matrix3D.IDENTITY;
	let entry = objects.get(id);
	for (let level = 0; entry && level <= MOST_LEVELS; level++) {
		if (entry.id === holderId) return way;
		const next = turned?.get(entry.id) ?? Matrix3D.fromArray(entry.transform3D);
		if (next) way = way.then(next);
		entry = parentOf(objects, entry);
	}
	return undefined;
}

export function objectsOf(page: ScenePage, sceneId: number): number[] {
	return membersOf(page, sceneId)?.map(({ id }) => id) ?? [];
}

/** The outermost scene that the entry is, or lies in. */
export function sceneOf(page: ScenePage, id: number): number | undefined {
	return upFrom(page, id).find(({ scene3D }) => scene3D)?.id;
}

/** At any depth; everything lies in itself. */
export function liesIn(page: ScenePage, id: number, holderId: number): boolean {
	return upFrom(page, id).some((entry) => entry.id === holderId);
}

/** An entry and all that hold it, from the inside out. */
function upFrom({ objects }: ScenePage, id: number | undefined): VectorEntry[] {
	const entries: VectorEntry[] = [];
	let entry = id === undefined ? undefined : objects.get(id);
	while (entry && entries.length < MOST_LEVELS) {
		entries.push(entry);
		entry = parentOf(objects, entry);
	}
	return entries;
}

function parentOf(objects: ScenePage['objects'], { parent }: VectorEntry): VectorEntry | undefined {
	return parent === undefined ? undefined : objects.get(parent);
}

export function isSeen({ primitive }: SceneMember): boolean {
	return !!(primitive.fill || primitive.line);
}

// --- Transforms

export function transformOf(page: ScenePage, id: number): Matrix3D | undefined {
	const entry = page.objects.get(id);
	return Matrix3D.fromArray(entry?.scene3D ? entry.scene3D.transformation : entry?.transform3D);
}

/** From the space of what holds the entry into the world. */
export function outerTransformOf(page: ScenePage, id: number): Matrix3D {
	const entry = page.objects.get(id);
	let way = Matrix3D.IDENTITY;
	if (entry?.scene3D) return way;
	for (const holder of upFrom(page, entry?.parent)) {
		way = way.then(transformOf(page, holder.id) ?? Matrix3D.IDENTITY);
		if (holder.scene3D) break;
	}
	return way;
}

/** Of all that the entry holds, before its own transform. Nothing where it holds no face. */
export function middleInItsOwnSpace(page: ScenePage, id: number): Point3D | undefined {
	const box = boxAround(objectsIn(page, id));
	return box.isEmpty() ? undefined : box.middle();
}

function boxAround(objects: readonly Placed[]): Box3D {
	const box = new Box3D();
	for (const { primitive, way } of objects) {
		forEachFace(primitive, ({ polygons }) => {
			for (const { points } of polygons) for (const point of points) box.add(way.apply(point));
			return true;
		});
	}
	return box;
}

/** What the camera sees onto the unit square, with a depth. */
export function eyeToView(page: ScenePage, sceneId: number): Matrix3D | undefined {
	const record = page.objects.get(sceneId)?.scene3D;
	const deviceToView = Matrix3D.fromArray(record?.deviceToView);
	return deviceToView && Matrix3D.fromArray(record?.projection)?.then(deviceToView);
}

/** What these objects take up on the page, in twips; nothing where no face of them is in the scene. */
export function boxOnThePage(page: ScenePage, sceneId: number, ids: readonly number[]): Range2D | undefined {
	const placement = Matrix2D.fromArray(page.objects.get(sceneId)?.scene3D?.placement);
	if (!placement) return undefined;
	const box = new Box3D();
	for (const { id, primitive, toView } of membersOf(page, sceneId) ?? []) {
		if (!ids.some((holder) => liesIn(page, id, holder))) continue;
		forEachFace(primitive, ({ polygons }) => {
			for (const { points } of polygons) {
				for (const point of points) {
					const { x, y } = toView.apply(point);
					const onThePage = placement.apply(x, y);
					box.add({ x: onThePage.x, y: onThePage.y, z: 0 });
				}
			}
			return true;
		});
	}
	return box.isEmpty() ? undefined : new Range2D(box.minX, box.minY, box.maxX, box.maxY);
}

/** How much lengths grow, taken over all directions. */
export function scaleOf(transform: Matrix3D): number {
	const [[a, b, c], [d, e, f], [g, h, i]] = [0, 1, 2].map((row) =>
		[0, 1, 2].map((column) => transform.get(row, column)),
	);
	return Math.cbrt(Math.abs(a * (e * i - f * h) - b * (d * i - f * g) + c * (d * h - e * g)));
}

// --- After a change

/**
 * The view that the engine gives the scene once it has these transforms: as large on the page as its content looks
 * through the old view, and with a projection that fits the content. Nothing where the scene has no faces.
 */
export function viewAfter(page: ScenePage, sceneId: number, turned: Turned): SceneView | undefined {
	const view = viewOf(page, sceneId, turned);
	const placement = Matrix2D.fromArray(view?.record.placement);
	if (!view || !placement) return undefined;
	const { record, transformation, orientation, projection, deviceToView } = view;
	const content = boxAround(objectsIn(page, sceneId, turned));
	if (content.isEmpty()) return undefined;
	const toEye = transformation.then(orientation);

	const seen = content.transformed(toEye.then(projection).then(deviceToView));
	const { minZ, maxZ } = content.transformed(toEye);
	const project = record.perspective ? Matrix3D.frustum : Matrix3D.ortho;
	const fit = content.transformed(toEye.then(project(-1, 1, -1, 1, -maxZ, -minZ)));
	return {
		...record,
		placement: placedAround(seen, placement),
		transformation: transformation.toArray(),
		projection: project(fit.minX, fit.maxX, fit.minY, fit.maxY, -maxZ, -minZ).toArray(),
	};
}

/** A scene that is turned or mirrored on its page stays so. */
function placedAround({ minX, minY, maxX, maxY }: Box3D, placement: Matrix2D): MatrixValues {
	const { a, b, c, d } = placement;
	if (b || c || a < 0 || d < 0)
		return Matrix2D.fromRange(new Range2D(minX, minY, maxX, maxY))
			.then(placement)
			.toArray();
	const corners = [placement.apply(minX, minY), placement.apply(maxX, maxY)];
	const [left, right] = wholeUnitsAround(corners.map(({ x }) => x));
	const [top, bottom] = wholeUnitsAround(corners.map(({ y }) => y));
	return [right - left, 0, 0, bottom - top, left, top].map((length) => length * twipsPerUnit);
}

/** From twips. What is whole but for rounding stays, or a scene would grow with each change. */
function wholeUnitsAround(values: number[]): [low: number, high: number] {
	const [low, high] = [Math.min(...values), Math.max(...values)].map((value) => value / twipsPerUnit);
	return [Math.floor(low + 0.01), Math.ceil(high - 0.01)];
}
