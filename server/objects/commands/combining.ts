/** Several shapes made into one: the one behind the others, which takes their place. */

import clipping, { type MultiPolygon, type Ring } from 'polygon-clipping';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { mapped, type PathPolygon, rangeOf } from '../../../src/geometry/paths/PathGeometry';
import { editObjects, withoutCurves } from '../editing';
import type { PageObject } from '../PageObject';
import { outlineOf } from '../places';
import type { ObjectCommand, ObjectCommands, Selected } from './ObjectCommand';

type Outlines = readonly (readonly PathPolygon[])[];

const areas = (join: (first: MultiPolygon, ...others: MultiPolygon[]) => MultiPolygon): ObjectCommand => ({
	run: (selected) =>
		combine(selected, (outlines) => {
			const [first, ...others] = outlines.map(areaOf);
			return join(first, ...others)
				.flat()
				.map(polygonOf);
		}),
	least: 2,
});

export const combiningCommands: ObjectCommands = {
	Merge: areas(clipping.union),
	Substract: areas(clipping.difference),
	Intersect: areas(clipping.intersection),
	/** Where two lie over each other is a hole. */
	Combine: { run: (selected) => combine(selected, (outlines) => outlines.flat()), least: 2 },
};

function combine({ view, page, objects }: Selected, join: (outlines: Outlines) => PathPolygon[]): boolean {
	const shapes = page.objects.filter((object) => objects.includes(object) && isArea(object));
	if (shapes.length < objects.length) return false;
	const path = join(shapes.map(({ fields }) => outlineOf(fields, Matrix2D.fromArray(fields.transform)!)));
	const box = Matrix2D.fromRange(rangeOf(path));
	const toUnit = box.invert();
	// They may have nothing in common.
	if (!path.length || !toUnit) return false;
	const [behind, ...others] = shapes;
	const edit = editObjects(view);
	page.change(edit, behind, {
		path: path.map((polygon) => mapped(polygon, toUnit)),
		shape: undefined,
		adjust: undefined,
		transform: box.toArray(),
	});
	page.remove(edit, ...others);
	view.objectSelection.select([behind.id]);
	return true;
}

/** Placeholders belong to their slide, and never go. */
const isArea = ({ fields: { kind, transform, placeholder } }: PageObject) =>
	(kind === 'shape' || kind === 'text') && transform !== undefined && !placeholder;

/** What lies in two of its polygons is a hole. */
function areaOf(outline: readonly PathPolygon[]): MultiPolygon {
	const [first, ...others] = outline.map((polygon): MultiPolygon => [[ringOf(polygon)]]);
	return clipping.xor(first, ...others);
}

const ringOf = (polygon: PathPolygon): Ring => withoutCurves(polygon).points.map(({ x, y }) => [x, y]);

/** The last point is the first one again. */
const polygonOf = (ring: Ring): PathPolygon => ({
	closed: true,
	points: ring.slice(0, -1).map(([x, y]) => ({ x, y })),
});
