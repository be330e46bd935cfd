/** What primitives draw as geometry: a point can take it, and an outline runs around it. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import type {
	ColoredArea,
	ColoredRectangle,
	FillGradient,
	MatrixValues,
	PathData,
	Primitive,
	Scene,
	SingleLine,
	Transform,
} from '../../protocol/vectors/primitives';
import { partsOf } from '../shapes/scenes';

export interface Geometry {
	/** A line is hit along its course, an area inside it, and a picture in its whole square. */
	readonly kind: 'line' | 'fill' | 'bitmap';
	/** None where the primitive lacks what it needs. */
	readonly shape?: PathData | PathPolygon;
}

type GeometryOf = (primitive: Primitive) => Geometry | undefined;

const line: GeometryOf = ({ path }: ColoredArea) => ({ kind: 'line', shape: path });
const area: GeometryOf = ({ path }: ColoredArea) => ({ kind: 'fill', shape: path });
/** The children are the same drawing in simpler primitives, where the engine sends them. */
const areaOrChildren: GeometryOf = (primitive) => (primitive.children?.length ? undefined : area(primitive));
const range: GeometryOf = ({ outputRange, matrix }: FillGradient & Transform) => ({
	kind: 'fill',
	shape: rectangle(outputRange) ?? unitSquare(Matrix2D.fromArray(matrix)),
});
/** Without a matrix, its children are the picture. */
const picture: GeometryOf = ({ matrix }: Transform) => squareOf(matrix);

const geometries = new Map<string, GeometryOf>([
	['polygonHairline', line],
	['polygonStroke', line],
	['polyPolygonStroke', line],
	[
		'singleLine',
		({ startX = 0, startY = 0, endX = 0, endY = 0 }: SingleLine) => ({
			kind: 'line',
			shape: {
				points: [
					{ x: startX, y: startY },
					{ x: endX, y: endY },
				],
			},
		}),
	],
	['lineRectangle', ({ bounds }: ColoredRectangle) => ({ kind: 'line', shape: rectangle(bounds) })],
	['filledRectangle', ({ bounds }: ColoredRectangle) => ({ kind: 'fill', shape: rectangle(bounds) })],
	['polyPolygonColor', area],
	['polyPolygonRGBA', area],
	['polyPolygonGradient', area],
	['polyPolygonAlphaGradient', area],
	['polyPolygonHatch', area],
	['polyPolygonGraphic', area],
	['patternFill', area],
	['svgLinearGradient', areaOrChildren],
	['svgRadialGradient', areaOrChildren],
	['slideBackgroundFill', areaOrChildren],
	['fillGradient', range],
	['fillHatch', range],
	['fillGraphic', range],
	['bitmap', picture],
	['bitmapAlpha', picture],
	['graphic', picture],
	['formControl', picture],
	['scene', ({ pictureArea }: Scene) => squareOf(pictureArea)],
]);

/** None for what holds others, which are then asked. */
export function geometryOf(primitive: Primitive): Geometry | undefined {
	return geometries.get(primitive.type)?.(primitive);
}

/** Of a scene in space only its picture counts: the other children are its shadow. */
export function childrenOf(primitive: Primitive): readonly Primitive[] | undefined {
	if (primitive.type !== 'scene') return primitive.children;
	const { picture: last } = partsOf(primitive);
	return last && [last];
}

function squareOf(matrix: MatrixValues | undefined): Geometry | undefined {
	return matrix && { kind: 'bitmap', shape: unitSquare(Matrix2D.fromArray(matrix)) };
}

export function unitSquare(matrix: Matrix2D | undefined): PathPolygon | undefined {
	if (!matrix) return undefined;
	const corners = [matrix.apply(0, 0), matrix.apply(1, 0), matrix.apply(1, 1), matrix.apply(0, 1)];
	return { closed: true, points: corners.map(({ x, y }) => ({ x, y })) };
}

function rectangle(values: readonly number[] | undefined): PathPolygon | undefined {
	const bounds = Range2D.fromArray(values);
	return bounds && unitSquare(Matrix2D.fromRange(bounds));
}

/** From the coordinates of a child with a matrix of its own to those that `matrix` leads to. */
export function matrixThrough(matrix: Matrix2D, values: MatrixValues | undefined): Matrix2D {
	return Matrix2D.fromArray(values)?.then(matrix) ?? matrix;
}
