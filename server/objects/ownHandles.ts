/** The handles that an object brings itself: they bend it, and belong to no frame. What people do with them ends here too. */

import { routingWithALineMoved } from '../../src/geometry/connectors/moving';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import type { PathPolygon } from '../../src/geometry/paths/PathGeometry';
import { adjustedBy, handlesOfShape } from '../../src/geometry/shapes/adjustable';
import type { ObjectHandle, VectorEntry } from '../../src/protocol/vectors/pages';
import { handlesOfCaption, withTailAt } from './captions';
import type { ObjectFields } from './fields';
import { handlesOfMeasurement, measurementTo } from './measurements';
import type { ObjectPage } from './ObjectPage';
import type { PageObject } from './PageObject';
import { alongPath } from './paths';
import { pathOf, sizeOf } from './places';

/** As the engine counts them. */
const POINT = 9;
const SHAPING = 22;

/** A straight line is what its two ends make of it. */
function isStraightLine({ kind, path }: ObjectFields): boolean {
	// Without a path `only` is undefined, and the comparison with 2 fails: such a line has no ends
	// to take hold of.
	const [only, ...others] = path ?? [];
	return kind === 'line' && !others.length && only?.points.length === 2 && !isBent(only);
}

const isBent = ({ points }: PathPolygon) =>
	points.some(({ aheadX, behindX }) => aheadX !== undefined || behindX !== undefined);

/**
 * The first case that fits decides, and `withHandleAt` goes through measurement and caption in the
 * same order. They must stay in step, or a handle would be drawn by one rule and moved by another.
 * An empty result means no handles of its own.
 */
export function handlesOfObject(fields: ObjectFields): Partial<VectorEntry> {
	const matrix = Matrix2D.fromArray(fields.transform);
	if (!matrix) return {};
	if (fields.measurement) return handlesOfMeasurement(fields);
	if (fields.caption) return handlesOfCaption(fields);
	// From the unit square of the object to the page: with the transform [3000, 0, 0, 1500, 900,
	// 5000] the point (1, 0) lies at (3900, 5000).
	const placed = ({ x, y }: { x: number; y: number }) => {
		const place = matrix.apply(x, y);
		return { x: place.x, y: place.y };
	};
	if (isStraightLine(fields)) {
		const handles = pathOf(fields)[0].points.map(
			(point, i): ObjectHandle => ({ kind: POINT, polygon: 0, point: i, ...placed(point) }),
		);
		return { handlesOfItsOwnOnly: true, handles };
	}
	const { shape, adjust, path } = fields;
	// A path of its own takes the place of the named outline, so the handles of that shape no
	// longer apply.
	const own = shape && !path ? handlesOfShape(shape, adjust, sizeOf(fields.transform)) : [];
	if (!own.length) return {};
	return {
		adjust,
		handles: own.map((handle, i) => ({
			kind: SHAPING,
			polygon: 0,
			point: i,
			rails: handle.rails,
			...placed(handle),
		})),
	};
}

/** One of them was taken to a place of the page. The ends of connectors hold on to objects, and have a message of their own. */
export function withHandleAt(
	page: ObjectPage,
	object: PageObject,
	{ point = 0, at = 0 }: Pick<ObjectHandle, 'point' | 'at'>,
	to: { x: number; y: number },
	ortho = false,
): Partial<ObjectFields> | undefined {
	const { fields } = object;
	if (fields.measurement) return measurementTo(fields, at, to, ortho);
	if (fields.caption) return withTailAt(fields, to);
	return fields.routing ? withLineAt(page, object, point, to) : withEndAt(fields, point, to);
}

function withEndAt(
	fields: ObjectFields,
	point: number,
	to: { x: number; y: number },
): Partial<ObjectFields> | undefined {
	const matrix = Matrix2D.fromArray(fields.transform);
	// Undefined means no change. The index comes from outside, and anything but 0 or 1 would put a
	// point beside the two ends.
	if (!matrix || !isStraightLine(fields) || point < 0 || point > 1) return undefined;
	// Both ends go to places of the page first, because `to` is one. The end that isn't moved thus
	// keeps its place when path and transform are made anew.
	const ends = pathOf(fields)[0]
		.points.map(({ x, y }) => matrix.apply(x, y))
		.map(({ x, y }) => ({ x, y }));
	ends[point] = to;
	return alongPath([{ points: ends }]);
}

function withLineAt(
	page: ObjectPage,
	{ fields, drawing: { entry } }: PageObject,
	point: number,
	to: { x: number; y: number },
): Partial<ObjectFields> | undefined {
	// Found by its number and not its position in the list. The way it was moved counts from where
	// it is drawn now: from x 4000 to 4500 gives 500.
	const from = entry.handles?.find((handle) => handle.point === point);
	if (!fields.routing || !from) return undefined;
	// An end that is tied to nothing has no id, and is left out.
	const tied = page.find([entry.tiedToAtStart, entry.tiedToAtEnd].filter((id) => id !== undefined));
	const data = { objects: new Map(tied.map(({ id, drawing }) => [id, drawing.entry])), order: [] };
	const by = { x: to.x - from.x, y: to.y - from.y };
	const { lineDeltas, lineDeltaCount } = routingWithALineMoved(data, entry, point, by) ?? {};
	return lineDeltas && { routing: { ...fields.routing, lineDeltas, lineDeltaCount } };
}

/** A point that bends a ready-made shape was. */
export function adjustedTo(
	{ shape, adjust, transform }: ObjectFields,
	at: number,
	to: { x: number; y: number },
): Partial<ObjectFields> | undefined {
	// Back from the page into the unit square: with [1000, 0, 0, 1000, 0, 0] the place (250, 500)
	// becomes (0.25, 0.5). A transform without an inverse yields no change.
	const place = Matrix2D.fromArray(transform)?.invert()?.apply(to.x, to.y);
	const values = place && adjustedBy(String(shape), adjust, at, place, sizeOf(transform));
	return values && { adjust: values };
}
