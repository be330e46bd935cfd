/** Scales and shifts points by axis: x becomes `a` · x + `b` and y becomes `c` · y + `d`, then both times a scale. */

import { Point } from './Point';

export class Transformation {
	constructor(
		readonly a: number,
		readonly b: number,
		readonly c: number,
		readonly d: number,
	) {}

	transform(point: Point, scale?: number): Point {
		return this._transform(point.clone(), scale);
	}

	/** As `transform`, on the point itself. */
	_transform(point: Point, scale?: number): Point {
		const factor = scale || 1;
		point.x = factor * (this.a * point.x + this.b);
		point.y = factor * (this.c * point.y + this.d);
		return point;
	}

	untransform(point: Point, scale?: number): Point {
		const factor = scale || 1;
		return new Point((point.x / factor - this.b) / this.a, (point.y / factor - this.d) / this.c);
	}
}
