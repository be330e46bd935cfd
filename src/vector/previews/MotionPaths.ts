/**
 * The paths along which animations move an object, laid onto the slide. They hang on the middle of what they move: who
 * moves the object moves its paths, and who turns or resizes it doesn't change their shape.
 */

import type { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import { type PathPolygon, shifted } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import { collect } from '../text/paragraphs';

export interface PlacedPath {
	/** In twips of the page. */
	polygons: PathPolygon[];
	colour: string;
}

/** Gray is for the first path alone. The others repeat. */
export const colours = [
	'#77767b',
	'#e01b24',
	'#1c71d8',
	'#2ec27e',
	'#e66100',
	'#9141ac',
	'#c64600',
	'#0e9fae',
] as const;

/** One for each path of the object, empty where what it moves isn't there. `drag` is how the object is being changed. */
export function placedOf(object: VectorEntry, drag?: Matrix2D | null): (PlacedPath | undefined)[] {
	return (object.motionPaths ?? []).map(({ path, paragraph }, index) => {
		const middle = middleOf(object, paragraph);
		if (!middle) return undefined;
		const start = drag ? drag.apply(middle.x, middle.y) : middle;
		return { polygons: path.map((polygon) => moved(polygon, start)), colour: colourOf(index) };
	});
}

export function colourOf(index: number): string {
	return index ? colours[1 + ((index - 1) % (colours.length - 1))] : colours[0];
}

export function middleOf(object: VectorEntry, paragraph?: number): Point | undefined {
	if (paragraph !== undefined) {
		const bounds = Range2D.fromArray(collect(object.primitives)[paragraph]?.bounds);
		return bounds && new Point(bounds.centerX, bounds.centerY);
	}
	const { x, y = 0, width, height = 0 } = object;
	return x === undefined || width === undefined ? undefined : new Point(x + width / 2, y + height / 2);
}

export function moved(polygon: PathPolygon, by: Point): PathPolygon {
	return { ...polygon, points: polygon.points.map((point) => shifted(point, by)) };
}
