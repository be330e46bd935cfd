/** What lies under a point of the page, in twips: which object a press there meets, and what the pointer looks like. */

import type { VectorPartData } from '../../app/vector/VectorPartData';
import { VectorPartManagerBase } from '../../app/vector/VectorPartManagerBase';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import { hitsAt } from '../../geometry/scenes/hits';
import { outlineOf } from '../../geometry/scenes/outlines';
import { takes } from '../../geometry/scenes/scenes';
import { ObjectKind, type VectorEntry } from '../../protocol/vectors/pages';
import { hit, isInUnitSquare, type PrimitiveHit, topmostEntryAt } from '../../vector/hits/VectorHitTest';
import { boxOfTheObject } from './boxes';
import { liesWithin, spansADiagram } from './nesting';
import { currentPart, entriesOf, isMember, isOwnObject, objectOf } from './page';
import { groupsAbove } from './places';
import { editedPart } from './pressed';

export interface ObjectHit {
	id: number;
	/** Which of the things that it draws. */
	hit: PrimitiveHit;
}

/** CSS pixels around a line at which it still counts, unless the user's preference says another number. */
const TOLERANCE = 8;

export function hitTolerance(): number {
	const wanted = Number(window.prefs.get('vectorHitTolerance') ?? TOLERANCE);
	return (Number.isFinite(wanted) ? wanted : TOLERANCE) * app.dpiScale * app.pixelsToTwips;
}

/** The last answer, as the pointer asks again and again for the same place. */
let last: { key: string; part: VectorPartData; found?: ObjectHit } | undefined;

export function forgetTheLastHit(): void {
	last = undefined;
}

/** What people are in comes before whatever lies over it. */
export function hitObjectInDocument(x: number, y: number): ObjectHit | undefined {
	const data = currentPart();
	if (!data) return undefined;
	const edited = editedPart();
	const key = [x, y, data.version, edited].join();
	if (last?.key === key && last.part === data) return last.found;
	const hits = walkObjectsAt(data, x, y, edited !== undefined);
	const found = (edited !== undefined && hits.find(({ id }) => liesWithin(data, id, edited))) || hits[0];
	last = { key, part: data, found };
	return found;
}

/** From the front to the back: one, or every one. */
export function walkObjectsAt(data: VectorPartData, x: number, y: number, everyOne: boolean): ObjectHit[] {
	const tolerance = hitTolerance();
	const hits: ObjectHit[] = [];
	topmostEntryAt(
		data,
		{ x, y, toleranceX: tolerance, toleranceY: tolerance },
		standsOnTheSlide,
		(entry) => VectorPartManagerBase.entryOrigin(data, entry),
		({ id, entry, range, position }) => {
			const square = Matrix2D.fromArray(entry.transform);
			const isInside = paintsInsideItsSquare(square, range, tolerance);
			if (isInside && !isInUnitSquare(square, position)) return false;
			if (takes(data, id)) {
				const solids = hitsAt(data, id, x, y).slice(0, everyOne ? undefined : 1);
				for (const solid of solids) {
					hits.push({ id: solid.id, hit: hitOfA3DObject(data, solid.id, hits.length) });
				}
				return solids.length > 0 && !everyOne;
			}
			const met = hit(entry.primitives, position, range) ?? (spansADiagram(data, id) ? HIDDEN : undefined);
			if (!met) return false;
			// It and all below it are out of reach: the control itself answers there.
			if (worksAsAControl(entry)) return true;
			hits.push({ id, hit: met });
			return !everyOne;
		},
	);
	return hits;
}

const HIDDEN: PrimitiveHit = {
	kind: 'fill',
	hidden: true,
	editView: false,
	edge: false,
	link: false,
	field: false,
};

/** Only the front one is ever outlined. */
function hitOfA3DObject(data: VectorPartData, objectId: number, hitsBefore: number): PrimitiveHit {
	return { ...HIDDEN, hidden: false, path: hitsBefore ? undefined : outlineOf(data, objectId) };
}

/** What paints beyond its square, as a dimension line does, is hit wherever it paints. */
export function paintsInsideItsSquare(
	square: Matrix2D | undefined,
	{ minX, minY, maxX, maxY }: Range2D,
	tolerance: number,
): boolean {
	if (!square) return true;
	const around = new Range2D(0, 0, 1, 1).transform(square).expand(tolerance, tolerance);
	return minX >= around.minX && minY >= around.minY && maxX <= around.maxX && maxY <= around.maxY;
}

export function standsOnTheSlide(entry: VectorEntry): boolean {
	return entry.transform !== undefined && isOwnObject(entry);
}

export function worksAsAControl({ objectKind }: VectorEntry): boolean {
	return objectKind === ObjectKind.control && !app.map.areFormControlsObjects();
}

export function objectIdAt(x: number, y: number): number | undefined {
	return hitObjectInDocument(x, y)?.id;
}

/** Everything there, from the front to the back, whatever people are in. */
export function objectIdsAt(x: number, y: number): number[] {
	const data = currentPart();
	return data ? walkObjectsAt(data, x, y, true).map(({ id }) => id) : [];
}

/** The objects whose box holds the point, or nearly. Groups are there by what is in them. */
export function objectIdsBoxedAt(x: number, y: number, margin: number): number[] {
	const data = currentPart();
	if (!data) return [];
	const entries = entriesOf(data);
	const isScene = (id: number) => data.objects.get(id)?.objectKind === ObjectKind.scene;
	const groups = new Set(
		entries.flatMap((entry) => (isMember(entry) && !isScene(entry.parent!) ? [entry.parent] : [])),
	);
	const boxed: number[] = [];
	for (const entry of entries.reverse()) {
		const { x: left = 0, y: top = 0 } = entry;
		const box = boxOfTheObject({ ...entry, x: left, y: top })!.expand(margin, margin);
		const isInside = x >= box.minX && x <= box.maxX && y >= box.minY && y <= box.maxY;
		if (groups.has(entry.id) || !standsOnTheSlide(entry) || !isInside) continue;
		if (worksAsAControl(entry)) break;
		boxed.push(entry.id);
	}
	return boxed;
}

/** Whether the object itself is there, whatever lies over it. */
export function objectHitAt(objectId: number, x: number, y: number): boolean {
	const object = objectOf(objectId);
	const tolerance = hitTolerance();
	const position = { x, y, toleranceX: tolerance, toleranceY: tolerance };
	return object !== undefined && hit(object.primitives, position, boxOfTheObject(object)) !== undefined;
}

/** As the server names the shapes of the pointer. */
type ObjectPointer = 'pointer' | 'text' | 'move' | 'default';

export function pointerAt(x: number, y: number): ObjectPointer {
	return pointerOf(hitObjectInDocument(x, y));
}

export function pointerOf(met: ObjectHit | undefined): ObjectPointer {
	if (!met) return 'default';
	if (met.hit.kind === 'text') return met.hit.link ? 'pointer' : 'text';
	const data = currentPart();
	const isInDiagram = groupsAbove([met.id]).some((id) => objectOf(id)?.isDiagram);
	return isInDiagram && !(data && spansADiagram(data, met.id)) ? 'default' : 'move';
}
