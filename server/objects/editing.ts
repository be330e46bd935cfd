/** What people do to objects of the slide that they are at, by whichever message, key or command. Each is one edit. */

import { routingThrough } from '../../src/geometry/connectors/moving';
import { CurvePolygon2D } from '../../src/geometry/curves/CurvePolygon2D';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import type { PathPolygon } from '../../src/geometry/paths/PathGeometry';
import type { ObjectConversion, PlacedObject } from '../../src/protocol/objects/changes';
import { editOf } from '../slides/wholeSlides';
import type { Edit } from '../undo/edits';
import type { ObjectFields } from './fields';
import { placedAt } from './gluePlaces';
import type { ObjectPage } from './ObjectPage';
import type { ObjectsView } from './ObjectsView';
import type { PageObject } from './PageObject';
import { pathOf } from './places';

/** Whoever undoes it stands where they are: it was done to objects as a whole, also what it did to their texts. */
export const OBJECTS_EDIT = 'objects';
/** They are moved in steps that follow each other. */
export const STEPS_EDIT = 'steps of objects';

export const editObjects = (view: ObjectsView): Edit => editOf(view, OBJECTS_EDIT);

/** Placeholders are emptied instead: these stay, and are given back. */
export function deleteObjects(view: ObjectsView, objects: readonly PageObject[]): PageObject[] {
	const page = view.objectPage;
	if (!page || !objects.length) return [];
	const edit = editObjects(view);
	const placeholders = page.withMembers(objects).filter(({ fields }) => fields.placeholder);
	for (const { text } of placeholders) text?.remove(edit, { paragraph: 0, offset: 0 }, text.end);
	const others = objects.filter((object) => !placeholders.includes(object));
	if (others.length) page.remove(edit, ...others);
	return placeholders;
}

/** Whoever places a group places all that is in it. */
export function placeObjects(view: ObjectsView, places: readonly PlacedObject[]): void {
	const page = view.objectPage;
	const changes = new Map<PageObject, Partial<ObjectFields>>();
	for (const { id, transform } of places) {
		const [object] = page?.find([id]) ?? [];
		if (!object) continue;
		if (object.fields.transform) changes.set(object, placedAt(object.fields, transform));
		else for (const [member, change] of placeGroup(page!, object, transform)) changes.set(member, change);
	}
	if (changes.size) page!.changeAll(editObjects(view), changes);
}

function placeGroup(page: ObjectPage, group: PageObject, transform: PlacedObject['transform']) {
	const box = page.boxOf([group]);
	const change = box && Matrix2D.fromRange(box).invert()?.then(Matrix2D.fromArray(transform)!);
	return change ? movedBy(page, [group], change) : [];
}

/**
 * What is selected goes that far, by the mouse or by arrow keys. Steps that follow each other are one edit. Whoever is only
 * reading uses both, too.
 */
export function moveObjects(view: ObjectsView, across: number, down: number, steps?: 'steps'): void {
	if (view.isReadOnly) return;
	const { objectPage: page, objectSelection, history } = view;
	const changes = page
		? movedBy(page, objectSelection.objects, Matrix2D.IDENTITY.translate(across, down))
		: [];
	if (!changes.length) return;
	page!.changeAll(steps ? history.edit(STEPS_EDIT) : editObjects(view), new Map(changes));
}

/** What becomes of objects and all in them when they go through a matrix. */
export function movedBy(
	page: ObjectPage,
	objects: readonly PageObject[],
	change: Matrix2D,
): [PageObject, Partial<ObjectFields>][] {
	return page.withMembers(objects).flatMap((object): [PageObject, Partial<ObjectFields>][] => {
		const fields = placedThrough(object, change);
		if (!fields?.routing) return fields ? [[object, fields]] : [];
		const { tiedToAtStart, tiedToAtEnd } = object.drawing.entry;
		// An end whose object was removed goes along from now on.
		const freed = { ...(!tiedToAtStart && { tiedToAtStart }), ...(!tiedToAtEnd && { tiedToAtEnd }) };
		return [[object, { ...fields, ...freed }]];
	});
}

/** Nothing for a group, which lies where its members do. */
export function placedThrough(
	{ fields, drawing }: PageObject,
	change: Matrix2D,
): Partial<ObjectFields> | undefined {
	const { routing } = drawing.entry;
	if (routing) return { routing: routingThrough(routing, change) };
	const matrix = Matrix2D.fromArray(fields.transform);
	return matrix && placedAt(fields, matrix.then(change).toArray());
}

/** Into how many straight edges a curve goes. */
const EDGES_OF_CURVE = 12;

/** The shape becomes a path of its own points, and keeps its id and its look. */
export function convertObjects(
	view: ObjectsView,
	objects: readonly PageObject[],
	to: ObjectConversion,
): boolean {
	const page = view.objectPage;
	const drawn = (page?.withMembers(objects) ?? []).filter(
		({ fields }) => outlined.has(fields.kind) && !fields.measurement,
	);
	if (!drawn.length) return false;
	const changes = drawn.map(({ fields }) => {
		const path = pathOf(fields);
		return { path: to === 'polygon' ? path.map(withoutCurves) : path, shape: undefined };
	});
	page!.changeAll(editObjects(view), new Map(drawn.map((object, i) => [object, changes[i]])));
	return true;
}

const outlined = new Set<string>(['shape', 'line', 'text'] satisfies ObjectFields['kind'][]);

export function withoutCurves({ closed, points }: PathPolygon): PathPolygon {
	const curves = CurvePolygon2D.fromRun(points, closed);
	const straight = points.slice(0, 1).map(({ x, y }) => ({ x, y }));
	for (let i = 0; i < curves.edgeCount(); i++) {
		const edge = curves.edge(i);
		const steps = edge.isBezier() ? EDGES_OF_CURVE : 1;
		for (let step = 1; step <= steps; step++) {
			const { x, y } = edge.interpolatePoint(step / steps);
			straight.push({ x, y });
		}
	}
	// The last edge leads back to where the first began.
	return { closed, points: closed ? straight.slice(0, -1) : straight };
}
