/**
 * A transform of the plane, which never changes: every operation gives a new one. It maps (x, y) to
 * (a · x + c · y + e, b · x + d · y + f), with the six values in the order in which a canvas takes them.
 */

import { Point } from './Point';
import type { Range2D } from './Range2D';

export class Matrix2D {
	static readonly IDENTITY = new Matrix2D(1, 0, 0, 1, 0, 0);

	constructor(
		readonly a: number,
		readonly b: number,
		readonly c: number,
		readonly d: number,
		readonly e: number,
		readonly f: number,
	) {}

	/** Maps the unit square onto the range. */
	static fromRange(range: Range2D): Matrix2D {
		return new Matrix2D(range.width, 0, 0, range.height, range.minX, range.minY);
	}

	/** Nothing when values are missing; more than six are no harm. */
	static fromArray(values: readonly number[] | null | undefined): Matrix2D | undefined {
		if (!values || values.length < 6) return undefined;
		const [a, b, c, d, e, f] = values;
		return new Matrix2D(a, b, c, d, e, f);
	}

	// What follows acts after the matrix: a canvas's own scale, translate and rotate act before it.

	/**
	 * This transform first, then `outer`. The name makes promises take a matrix for one of their own and wait
	 * forever: what is asynchronous gives back an object or a list that holds the matrix, never the bare one.
	 */
	// biome-ignore lint/suspicious/noThenProperty: the name that callers know, with the trap told above
	then(outer: Matrix2D): Matrix2D {
		return new Matrix2D(
			outer.a * this.a + outer.c * this.b,
			outer.b * this.a + outer.d * this.b,
			outer.a * this.c + outer.c * this.d,
			outer.b * this.c + outer.d * this.d,
			outer.a * this.e + outer.c * this.f + outer.e,
			outer.b * this.e + outer.d * this.f + outer.f,
		);
	}

	scale(sx: number, sy: number): Matrix2D {
		return this.then(new Matrix2D(sx, 0, 0, sy, 0, 0));
	}

	translate(tx: number, ty: number): Matrix2D {
		return this.then(new Matrix2D(1, 0, 0, 1, tx, ty));
	}

	/** In radians, clockwise on the screen. */
	rotateAround(cx: number, cy: number, angle: number): Matrix2D {
		const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
		return this.then(new Matrix2D(cos, sin, -sin, cos, cx - cos * cx + sin * cy, cy - sin * cx - cos * cy));
	}

	/** How much longer the matrix makes what lies along the x axis. */
	lengthOfXAxis(): number {
		return Math.hypot(this.a, this.b);
	}
	lengthOfYAxis(): number {
		return Math.hypot(this.c, this.d);
	}

	/** The turn of the x axis in radians, clockwise on the screen. */
	rotation(): number {
		return Math.atan2(this.b, this.a);
	}

	/** Whether each value differs by less than the tolerance; so with 0 nothing is equal. */
	equals(other: Matrix2D, tolerance: number): boolean {
		const values = other.toArray();
		return this.toArray().every((value, at) => Math.abs(value - values[at]) < tolerance);
	}

	/** Nothing when the matrix flattens the plane to a line or a point. */
	invert(): Matrix2D | undefined {
		const { a, b, c, d, e, f } = this;
		const determinant = a * d - b * c;
		if (!determinant) return undefined;
		return new Matrix2D(
			d / determinant,
			-b / determinant,
			-c / determinant,
			a / determinant,
			(c * f - d * e) / determinant,
			(b * e - a * f) / determinant,
		);
	}

	apply(x: number, y: number): Point {
		return new Point(this.a * x + this.c * y + this.e, this.b * x + this.d * y + this.f);
	}

	/** What is painted from here on goes through this matrix first, then through what the context held. */
	applyTo(context: CanvasTransform): void {
		context.transform(this.a, this.b, this.c, this.d, this.e, this.f);
	}

	toArray(): [a: number, b: number, c: number, d: number, e: number, f: number] {
		return [this.a, this.b, this.c, this.d, this.e, this.f];
	}
}
