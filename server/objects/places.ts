/** Where an object lies on its page, and how far what is painted of it reaches. */

import { CurvePolygon2D } from '../../src/geometry/curves/CurvePolygon2D';
import { frameTurnedWith } from '../../src/geometry/handles/frames';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import {
	ahead,
	behind,
	mapped,
	type PathPoint,
	type PathPolygon,
} from '../../src/geometry/paths/PathGeometry';
import { Range2D } from '../../src/geometry/Range2D';
import type { ShapeSize } from '../../src/geometry/shapes/adjustable';
import { shapeOutline } from '../../src/geometry/shapes/shapeOutline';
import type { LineEndValues, MatrixValues, RangeValues } from '../../src/protocol/vectors/primitives';
import { polygonsOf } from '../../src/vector/previews/ConnectorLine';
import type { TextBox } from '../slides/SlideLayout';
import { tailOf } from './captions';
import type { ObjectFields } from './fields';
import { outlineOfMeasurement } from './measurements';
import type { PageObject } from './PageObject';

export interface Place {
	/** The unit square onto the page. */
	matrix: Matrix2D;
	/** The object as it would lie without its turn. */
	upright: Range2D;
	/** From there to where it is; none for most. */
	turn?: Matrix2D;
}

export function placeOf(square: MatrixValues | Matrix2D | undefined): Place | undefined {
	const matrix = square instanceof Matrix2D ? square : Matrix2D.fromArray(square);
	if (!matrix) return undefined;
	const [width, height] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
	const { x, y } = matrix.apply(0.5, 0.5);
	const upright = new Range2D(x - width / 2, y - height / 2, x + width / 2, y + height / 2);
	const { a, b, c, d } = matrix;
	// What is mirrored from left to right isn't upside down.
	const isMirrored = a * d - b * c < 0 && a < 0;
	const angle = isMirrored ? Math.atan2(-b, -a) : Math.atan2(b, a);
	return { matrix, upright, turn: angle ? Matrix2D.IDENTITY.rotateAround(x, y, angle) : undefined };
}

const corner = (x: number, y: number): PathPoint => ({ x, y });
const square: PathPolygon = {
	closed: true,
	points: [corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)],
};

/** The unit square onto an object as it stands. A group has one only while it is turned. */
export function squareOf({ fields, members }: PageObject): Matrix2D | undefined {
	const own = Matrix2D.fromArray(fields.transform);
	if (own || fields.kind !== 'group') return own;
	return frameTurnedWith(members().flatMap((member) => Matrix2D.fromArray(member.fields.transform) ?? []));
}

/** The outline in the unit square. */
export function pathOf(fields: ObjectFields): readonly PathPolygon[] {
	const { path, shape, adjust, transform } = fields;
	return (
		outlineOfMeasurement(fields) ?? path ?? shapeOutline(String(shape), adjust, sizeOf(transform)) ?? [square]
	);
}

/** Of the object itself, however it is turned. */
export function sizeOf(transform: MatrixValues | undefined): ShapeSize {
	const matrix = Matrix2D.fromArray(transform) ?? Matrix2D.IDENTITY;
	return { width: matrix.lengthOfXAxis() || 1, height: matrix.lengthOfYAxis() || 1 };
}

/** The outline, put through a matrix. */
export function outlineOf(fields: ObjectFields, matrix: Matrix2D): PathPolygon[] {
	return pathOf(fields).map((polygon) => mapped(polygon, matrix));
}

export function pathDataOf(outline: readonly PathPolygon[]): string {
	return outline.map(({ points, closed }) => CurvePolygon2D.fromRun(points, closed).toSvgPath()).join('');
}

/** A mitred corner reaches this many widths of the line out. */
const MITRE = 5;

/** Lines without a width are a pixel wide, which is more on the page the smaller it is shown. */
const HAIRLINE = 30;
/** Given primitives may hang out of the object's box that far. */
const GIVEN_REACH = 300;

/** What the outline covers, with its line. */
export function shapeRange(fields: ObjectFields, matrix: Matrix2D): Range2D {
	const { line, primitives } = fields;
	const points = outlineOf(fields, matrix).flatMap((polygon) =>
		polygon.points.flatMap((point) => [point, ahead(point) ?? point, behind(point) ?? point]),
	);
	const heads = Math.max(reachOfHead(line?.lineStart), reachOfHead(line?.lineEnd));
	const reach = primitives ? GIVEN_REACH : line ? (line.width ?? 0) * MITRE + heads + HAIRLINE : 0;
	return Range2D.fromPoints([...points, ...tailOf(fields, matrix)]).expand(reach, reach);
}

/** On a short line it sticks out at the other end. */
function reachOfHead(head: LineEndValues | undefined): number {
	const ranges = polygonsOf(head?.path ?? '').flatMap((polygon) => polygon.range() ?? []);
	return Math.max(
		0,
		...ranges.map(({ minX, minY, maxX, maxY }) => Math.hypot(Math.max(-minX, maxX), Math.max(-minY, maxY))),
	);
}

export function grown(range: Range2D, by = 0): RangeValues {
	return range.expand(by, by).toArray();
}

/** Without a box there is no room, but a text that is written in must have one. */
export function textBoxOf(transform: MatrixValues | undefined, insets: readonly number[] = []): TextBox {
	const { minX = 0, minY = 0, width = 0, height = 0 } = placeOf(transform)?.upright ?? {};
	const [left = 0, top = 0, right = 0, bottom = 0] = insets;
	return {
		left: minX + left,
		top: minY + top,
		width: Math.max(0, width - left - right),
		height: Math.max(0, height - top - bottom),
	};
}
