/**
 * A transform of space, which never changes. Outside, its sixteen values are written row by row, as the engine does: the
 * last column moves, and the last row is the perspective, by which points are divided. Angles are in radians.
 */

import { Point3D } from '../Point3D';

/** The determinants of the rows' pairs of columns; the upper two rows and the lower two meet as 0 with 5, 1 with 4. */
const pairs = [
	[0, 1],
	[0, 2],
	[0, 3],
	[1, 2],
	[1, 3],
	[2, 3],
] as const;

export class Matrix3D {
	static readonly IDENTITY = Matrix3D.of(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);

	/** Column by column, as graphics cards take them. */
	private constructor(readonly columns: Float64Array) {}

	/** Row by row; nothing when values are missing. More than sixteen are no harm. */
	static fromArray(values: readonly number[] | null | undefined): Matrix3D | undefined {
		return values && values.length >= 16 ? Matrix3D.of(...values.slice(0, 16)) : undefined;
	}

	private static of(...rows: number[]): Matrix3D {
		return new Matrix3D(transposed(rows));
	}

	static translation(x: number, y: number, z: number): Matrix3D {
		return Matrix3D.of(1, 0, 0, x, 0, 1, 0, y, 0, 0, 1, z, 0, 0, 0, 1);
	}

	static scaling(x: number, y: number, z: number): Matrix3D {
		return Matrix3D.of(x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1);
	}

	/** The y axis turns towards the z axis. */
	static turnAboutX(angle: number): Matrix3D {
		const [c, s] = [Math.cos(angle), Math.sin(angle)];
		return Matrix3D.of(1, 0, 0, 0, 0, c, -s, 0, 0, s, c, 0, 0, 0, 0, 1);
	}

	/** The x axis turns away from the z axis. */
	static turnAboutY(angle: number): Matrix3D {
		const [c, s] = [Math.cos(angle), Math.sin(angle)];
		return Matrix3D.of(c, 0, s, 0, 0, 1, 0, 0, -s, 0, c, 0, 0, 0, 0, 1);
	}

	/** The x axis turns towards the y axis. */
	static turnAboutZ(angle: number): Matrix3D {
		const [c, s] = [Math.cos(angle), Math.sin(angle)];
		return Matrix3D.of(c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
	}

	/** The perspective of an eye at the origin, onto the cube from -1 to 1. The sides are those on the near plane. */
	static frustum(
		left: number,
		right: number,
		bottom: number,
		top: number,
		near: number,
		far: number,
	): Matrix3D {
		const front = near > 0 ? near : 0.001;
		const [l, r] = apart(left, right);
		const [b, t] = apart(bottom, top);
		const back = behind(front, far > 0 ? far : 1);
		const [width, height, depth] = [r - l, t - b, back - front];
		return Matrix3D.of(
			...[(2 * front) / width, 0, (r + l) / width, 0],
			...[0, (2 * front) / height, (t + b) / height, 0],
			...[0, 0, -(back + front) / depth, (-2 * back * front) / depth],
			...[0, 0, -1, 0],
		);
	}

	/** The parallel projection onto the cube from -1 to 1. */
	static ortho(
		left: number,
		right: number,
		bottom: number,
		top: number,
		near: number,
		far: number,
	): Matrix3D {
		const [l, r] = apart(left, right);
		const [b, t] = apart(bottom, top);
		const back = behind(near, far);
		const [width, height, depth] = [r - l, t - b, back - near];
		return Matrix3D.of(
			...[2 / width, 0, 0, -(r + l) / width],
			...[0, 2 / height, 0, -(t + b) / height],
			...[0, 0, -2 / depth, -(back + near) / depth],
			...[0, 0, 0, 1],
		);
	}

	/** Row by row. */
	toArray(): number[] {
		return [...transposed(this.columns)];
	}

	get(row: number, column: number): number {
		return this.columns[4 * column + row];
	}

	/**
	 * This transform first, then `outer`. The name makes promises take a matrix for one of their own and wait
	 * forever: what is asynchronous gives back an object or a list that holds the matrix, never the bare one.
	 */
	// biome-ignore lint/suspicious/noThenProperty: the name that callers know, with the trap told above
	then(outer: Matrix3D): Matrix3D {
		const columns = new Float64Array(16);
		for (let column = 0; column < 4; column++) {
			for (let row = 0; row < 4; row++) {
				let sum = 0;
				for (let at = 0; at < 4; at++) sum += outer.get(row, at) * this.get(at, column);
				columns[4 * column + row] = sum;
			}
		}
		return new Matrix3D(columns);
	}

	/** A point on the plane of the eye, which the perspective would divide by 0, stays undivided. */
	apply({ x, y, z }: { x: number; y: number; z: number }): Point3D {
		const m = this.columns;
		const w = m[3] * x + m[7] * y + m[11] * z + m[15] || 1;
		return new Point3D(
			(m[0] * x + m[4] * y + m[8] * z + m[12]) / w,
			(m[1] * x + m[5] * y + m[9] * z + m[13]) / w,
			(m[2] * x + m[6] * y + m[10] * z + m[14]) / w,
		);
	}

	/** Nothing when the matrix flattens space. */
	invert(): Matrix3D | undefined {
		const m = this.columns;
		const determinants = (first: number) =>
			pairs.map(([a, b]) => m[first + a] * m[first + 4 + b] - m[first + b] * m[first + 4 + a]);
		const [s0, s1, s2, s3, s4, s5] = determinants(0);
		const [c0, c1, c2, c3, c4, c5] = determinants(8);
		const determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
		if (!determinant) return undefined;
		return new Matrix3D(
			Float64Array.of(
				...[m[5] * c5 - m[6] * c4 + m[7] * c3, -m[1] * c5 + m[2] * c4 - m[3] * c3],
				...[m[13] * s5 - m[14] * s4 + m[15] * s3, -m[9] * s5 + m[10] * s4 - m[11] * s3],
				...[-m[4] * c5 + m[6] * c2 - m[7] * c1, m[0] * c5 - m[2] * c2 + m[3] * c1],
				...[-m[12] * s5 + m[14] * s2 - m[15] * s1, m[8] * s5 - m[10] * s2 + m[11] * s1],
				...[m[4] * c4 - m[5] * c2 + m[7] * c0, -m[0] * c4 + m[1] * c2 - m[3] * c0],
				...[m[12] * s4 - m[13] * s2 + m[15] * s0, -m[8] * s4 + m[9] * s2 - m[11] * s0],
				...[-m[4] * c3 + m[5] * c1 - m[6] * c0, m[0] * c3 - m[1] * c1 + m[2] * c0],
				...[-m[12] * s3 + m[13] * s1 - m[14] * s0, m[8] * s3 - m[9] * s1 + m[10] * s0],
			).map((value) => value / determinant),
		);
	}

	/** Followed by turns about the axes. */
	turned(angleX: number, angleY: number, angleZ: number): Matrix3D {
		let result: Matrix3D = this;
		if (angleX) result = result.then(Matrix3D.turnAboutX(angleX));
		if (angleY) result = result.then(Matrix3D.turnAboutY(angleY));
		if (angleZ) result = result.then(Matrix3D.turnAboutZ(angleZ));
		return result;
	}
}

function transposed(values: ArrayLike<number>): Float64Array {
	return Float64Array.from({ length: 16 }, (_, at) => values[4 * (at % 4) + Math.floor(at / 4)]);
}

/** What has no width or height can't be projected. */
function apart(low: number, high: number): [low: number, high: number] {
	return low === high ? [low - 1, high + 1] : [low, high];
}

function behind(near: number, far: number): number {
	return far === near ? near + 1 : far;
}
