/**
 * A transform of space, which never changes: every operation gives a new one. Outside it is sixteen numbers row by row;
 * a point (x, y, z, 1) is multiplied from the right, and what comes out is divided by its fourth value. So the last column
 * moves, and the last row makes a perspective. Angles are in radians.
 */

import { Point3D } from './Point3D';

/** Four columns, one after another. */
type Columns = readonly number[];

export class Matrix3D {
	static readonly IDENTITY = new Matrix3D([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);

	private constructor(readonly columns: Columns) {}

	/** Row by row. Nothing when values are missing; more than sixteen are no harm. */
	static fromArray(values: readonly number[] | null | undefined): Matrix3D | undefined {
		return values && values.length >= 16 ? new Matrix3D(transposed(values)) : undefined;
	}

	static translation(x: number, y: number, z: number): Matrix3D {
		return fromRows([1, 0, 0, x], [0, 1, 0, y], [0, 0, 1, z]);
	}

	static scaling(x: number, y: number, z: number): Matrix3D {
		return fromRows([x, 0, 0, 0], [0, y, 0, 0], [0, 0, z, 0]);
	}

	/** The y axis towards the z axis. */
	static turnAboutX(angle: number): Matrix3D {
		const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
		return fromRows([1, 0, 0, 0], [0, cos, -sin, 0], [0, sin, cos, 0]);
	}

	/** The z axis towards the x axis. */
	static turnAboutY(angle: number): Matrix3D {
		const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
		return fromRows([cos, 0, sin, 0], [0, 1, 0, 0], [-sin, 0, cos, 0]);
	}

	/** The x axis towards the y axis. */
	static turnAboutZ(angle: number): Matrix3D {
		const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
		return fromRows([cos, -sin, 0, 0], [sin, cos, 0, 0], [0, 0, 1, 0]);
	}

	/**
	 * The perspective onto the cube from -1 to 1. The sides are measured on the near plane; both planes are distances
	 * from the eye, which looks along minus z. What can't be seen through is put right.
	 */
	static frustum(
		left: number,
		right: number,
		bottom: number,
		top: number,
		near: number,
		far: number,
	): Matrix3D {
		const front = near > 0 ? near : 0.001;
		const back = apart(front, far > 0 ? far : 1);
		const [west, east] = widened(left, right);
		const [south, north] = widened(bottom, top);
		const [width, height, depth] = [east - west, north - south, back - front];
		return fromRows(
			[(2 * front) / width, 0, (east + west) / width, 0],
			[0, (2 * front) / height, (north + south) / height, 0],
			[0, 0, -(back + front) / depth, (-2 * back * front) / depth],
			[0, 0, -1, 0],
		);
	}

	/** The parallel projection onto the same cube. Its planes may lie behind the eye. */
	static ortho(
		left: number,
		right: number,
		bottom: number,
		top: number,
		near: number,
		far: number,
	): Matrix3D {
		const back = apart(near, far);
		const [west, east] = widened(left, right);
		const [south, north] = widened(bottom, top);
		const [width, height, depth] = [east - west, north - south, back - near];
		return fromRows(
			[2 / width, 0, 0, -(east + west) / width],
			[0, 2 / height, 0, -(north + south) / height],
			[0, 0, -2 / depth, -(back + near) / depth],
		);
	}

	/** Row by row. */
	toArray(): number[] {
		return transposed(this.columns);
	}

	get(row: number, column: number): number {
		return this.columns[4 * column + row];
	}

	/** This transform first, then `outer`. As with `Matrix2D`, a promise must never be for the bare matrix. */
	// biome-ignore lint/suspicious/noThenProperty: the name that callers know, with the trap told above
	then(outer: Matrix3D): Matrix3D {
		const [inside, outside] = [this.columns, outer.columns];
		const columns: number[] = [];
		for (let start = 0; start < 16; start += 4) {
			for (let row = 0; row < 4; row++) {
				columns.push(
					outside[row] * inside[start] +
						outside[row + 4] * inside[start + 1] +
						outside[row + 8] * inside[start + 2] +
						outside[row + 12] * inside[start + 3],
				);
			}
		}
		return new Matrix3D(columns);
	}

	/** Turned about x, then y, then z. */
	turned(angleX: number, angleY: number, angleZ: number): Matrix3D {
		let turned: Matrix3D = this;
		if (angleX) turned = turned.then(Matrix3D.turnAboutX(angleX));
		if (angleY) turned = turned.then(Matrix3D.turnAboutY(angleY));
		if (angleZ) turned = turned.then(Matrix3D.turnAboutZ(angleZ));
		return turned;
	}

	/** A point that the perspective puts nowhere, with a fourth value of 0, isn't divided. */
	apply({ x, y, z }: { readonly x: number; readonly y: number; readonly z: number }): Point3D {
		const c = this.columns;
		const w = c[3] * x + c[7] * y + c[11] * z + c[15] || 1;
		return new Point3D(
			(c[0] * x + c[4] * y + c[8] * z + c[12]) / w,
			(c[1] * x + c[5] * y + c[9] * z + c[13]) / w,
			(c[2] * x + c[6] * y + c[10] * z + c[14]) / w,
		);
	}

	/** Nothing when the matrix flattens space. */
	invert(): Matrix3D | undefined {
		const [a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p] = this.columns;
		// The determinants of two rows each, of the first two columns and of the last two.
		const [ab, ac, ad, bc, bd, cd] = [
			a * f - b * e,
			a * g - c * e,
			a * h - d * e,
			b * g - c * f,
			b * h - d * f,
			c * h - d * g,
		];
		const [ij, ik, il, jk, jl, kl] = [
			i * n - j * m,
			i * o - k * m,
			i * p - l * m,
			j * o - k * n,
			j * p - l * n,
			k * p - l * o,
		];
		const determinant = ab * kl - ac * jl + ad * jk + bc * il - bd * ik + cd * ij;
		if (!determinant) return undefined;
		return new Matrix3D(
			[
				f * kl - g * jl + h * jk,
				c * jl - b * kl - d * jk,
				n * cd - o * bd + p * bc,
				k * bd - j * cd - l * bc,
				g * il - e * kl - h * ik,
				a * kl - c * il + d * ik,
				o * ad - m * cd - p * ac,
				i * cd - k * ad + l * ac,
				e * jl - f * il + h * ij,
				b * il - a * jl - d * ij,
				m * bd - n * ad + p * ab,
				j * ad - i * bd - l * ab,
				f * ik - e * jk - g * ij,
				a * jk - b * ik + c * ij,
				n * ac - m * bc - o * ab,
				i * bc - j * ac + k * ab,
			].map((value) => value / determinant),
		);
	}
}

type Row = [number, number, number, number];

function fromRows(first: Row, second: Row, third: Row, last: Row = [0, 0, 0, 1]): Matrix3D {
	return Matrix3D.fromArray([...first, ...second, ...third, ...last]) as Matrix3D;
}

/** Rows of columns, and columns of rows. */
function transposed(values: readonly number[]): number[] {
	return Array.from({ length: 16 }, (_, at) => values[4 * (at % 4) + (at >> 2)]);
}

/** The far plane, never on the near one. */
function apart(near: number, far: number): number {
	return near === far ? near + 1 : far;
}

function widened(low: number, high: number): [low: number, high: number] {
	return low === high ? [low - 1, high + 1] : [low, high];
}
