/** What new objects look like, so that clients can draw them while people drag them out. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import type { ShapeGhost } from '../../../src/protocol/objects/creating';
import { newMeasurement } from '../measurements';
import type { ObjectsView } from '../ObjectsView';
import { PageObject } from '../PageObject';
import { isEven, makers, usualSize } from './newObjects';

/** Nobody changes what new shapes look like here, but dimension lines are written in the person's language. */
export function styleKeyFor(language: string): string {
	const { unit, decimalSeparator = '.' } = newMeasurement(language);
	return `k1${unit}${decimalSeparator}`;
}

export function ghostOf(view: ObjectsView, query: string): ShapeGhost | undefined {
	const shape = new URLSearchParams(query).get('Shape') ?? '';
	if (!makers.has(shape)) return undefined;
	// So long that what shorter ones write can be worked out from it.
	if (shape === 'MeasureLine') return lookOf(view, shape, new Range2D(0, 0, 1_440_000, 0));
	const { width, height } = usualSize(shape);
	const look = lookOf(view, shape, new Range2D(0, 0, width, height));
	if (shape !== 'Text') return { ...look, ...(isEven(shape) && { asWideAsHigh: true }) };
	return {
		...look,
		grows: lookOf(view, shape, new Range2D(0, 0, 1, 1), true),
	};
}

function lookOf(
	view: ObjectsView,
	shape: string,
	box: Range2D,
	isClicked = false,
): Omit<ShapeGhost, 'grows'> {
	const object = new PageObject(0, makers.get(shape)!({ box, isClicked, language: view.language }), {});
	// Whoever has made it can write in it at once.
	object.writers = [view.id];
	const matrix = Matrix2D.fromArray(object.fields.transform);
	// Texts make their box larger.
	const { minX: x, minY: y, width, height } = matrix ? new Range2D(0, 0, 1, 1).transform(matrix) : box;
	return { shape, styleKey: styleKeyFor(view.language), x, y, width, height, objects: object.entries };
}
