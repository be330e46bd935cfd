/** Where an object lies on its page, and how far what is painted of it reaches. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import type { MatrixValues, RangeValues } from '../../src/protocol/vectors/primitives';
import type { TextBox } from '../slides/SlideLayout';
import type { ObjectFields, Polygon, ShadowValues } from './fields';

export interface Place {
	/** The unit square onto the page. */
	matrix: Matrix2D;
	/** The object as it would lie without its turn. */
	upright: Range2D;
	/** From there to where it is; none for most. */
	turn?: Matrix2D;
}

export function placeOf(transform: MatrixValues | undefined): Place | undefined {
	const matrix = Matrix2D.fromArray(transform);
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

const square: readonly Polygon[] = [
	{
		closed: true,
		points: [
			{ x: 0, y: 0 },
			{ x: 1, y: 0 },
			{ x: 1, y: 1 },
			{ x: 0, y: 1 },
		],
	},
];

/** Path data of the outline, put through a matrix. */
export function outlineOf(path: readonly Polygon[] = square, matrix: Matrix2D): string {
	const at = (x: number, y: number) => {
		const point = matrix.apply(x, y);
		return `${round(point.x)} ${round(point.y)}`;
	};
	return path
		.map(({ closed, points }) => {
			const ring = closed ? [...points, points[0]] : points;
			const steps = ring.map(({ x, y, behindX, behindY }, i) => {
				if (!i) return `M${at(x, y)}`;
				const before = ring[i - 1];
				if (before.aheadX === undefined && behindX === undefined) return `L${at(x, y)}`;
				const [ahead, behind] = [
					at(before.aheadX ?? before.x, before.aheadY ?? before.y),
					at(behindX ?? x, behindY ?? y),
				];
				return `C${ahead} ${behind} ${at(x, y)}`;
			});
			return steps.join('') + (closed ? 'Z' : '');
		})
		.join('');
}

/** Hundredths of a twip can't be seen at any zoom. */
const round = (twips: number) => Math.round(twips * 100) / 100;

/** A mitred corner reaches this many widths of the line out. */
const MITRE = 5;

/** Lines without a width are a pixel wide, which is more on the page the smaller it is shown. */
const HAIRLINE = 30;
/** Given primitives may hang out of the object's box that far. */
const GIVEN_REACH = 300;

/** What the outline covers, with its line. */
export function shapeRange({ path, line, primitives }: ObjectFields, matrix: Matrix2D): Range2D {
	const points = (path ?? square).flatMap((polygon) =>
		polygon.points.flatMap(({ x, y, aheadX = x, aheadY = y, behindX = x, behindY = y }) => [
			matrix.apply(x, y),
			matrix.apply(aheadX, aheadY),
			matrix.apply(behindX, behindY),
		]),
	);
	const reach = primitives ? GIVEN_REACH : line ? (line.width ?? 0) * MITRE + HAIRLINE : 0;
	return Range2D.fromPoints(points).expand(reach, reach);
}

export function shadowMatrix(shadow: ShadowValues, { minX, minY, width, height }: Range2D): Matrix2D {
	const { offsetX = 0, offsetY = 0, sizeX = 1, sizeY = 1, alignX = 0, alignY = 0 } = shadow;
	const [x, y] = [minX + alignX * width, minY + alignY * height];
	return Matrix2D.IDENTITY.translate(-x, -y)
		.scale(sizeX, sizeY)
		.translate(x + offsetX, y + offsetY);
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
