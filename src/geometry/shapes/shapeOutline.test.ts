/*
 * Checks the outlines as `shapeOutline` gives them, in the unit square: that names and labels
 * match, that each shape reaches the sides of its box, and that joints leave no double points.
 */
import { expect, test } from 'vitest';
import { shapeLabels } from '../../app/commandTexts/shapeLabels';
import { CurvePolygon2D } from '../curves/CurvePolygon2D';
import { shapeNames, shapeOutline } from './shapeOutline';

test('every shape with a label has an outline, which fills its box', () => {
	const offered = Object.keys(shapeLabels).filter((name) => !name.startsWith('FontworkShapeType.'));
	expect(shapeNames.toSorted()).toEqual(offered.toSorted());
	for (const name of shapeNames) {
		// Places on the edges are measured, as control points may lie outside the box.
		const places = shapeOutline(name)!.flatMap(({ points, closed }) => {
			const polygon = CurvePolygon2D.fromRun(points, closed);
			const edges = Array.from({ length: polygon.edgeCount() }, (_, i) => polygon.edge(i));
			return edges.flatMap((edge) => [0, 0.25, 0.5, 0.75, 1].map((share) => edge.interpolatePoint(share)));
		});
		for (const axis of ['x', 'y'] as const) {
			const values = places.map((place) => place[axis]);
			// The hand-drawn curves may miss a side by up to 6 units of 100.
			expect(Math.abs(Math.min(...values)), name).toBeLessThan(0.06);
			expect(Math.abs(Math.max(...values) - 1), name).toBeLessThan(0.06);
		}
	}
});

test('an outline has each of its points once, and names of no shape have none', () => {
	const [circle] = shapeOutline('BasicShapes.ellipse')!;
	expect(circle.closed).toBe(true);
	// The ellipse is written from the top round to the top again; the fifth point repeats the
	// first and is dropped.
	expect(circle.points.map(({ x, y }) => [x, y])).toEqual([
		[0.5, 0],
		[1, 0.5],
		[0.5, 1],
		[0, 0.5],
	]);
	// "constructor" would be found on a plain object, but not in a `Map`.
	expect(
		['rectangle', 'BasicShapes.', 'BasicShapes.constructor', '', 'constructor'].map((name) =>
			shapeOutline(name),
		),
	).toEqual(Array(5).fill(undefined));
});
