/** A point or a direction in space. It never changes: every operation gives a new one. */
export class Point3D {
	constructor(
		readonly x: number,
		readonly y: number,
		readonly z: number,
	) {}

	plus(other: Point3D): Point3D {
		return new Point3D(this.x + other.x, this.y + other.y, this.z + other.z);
	}
	minus(other: Point3D): Point3D {
		return new Point3D(this.x - other.x, this.y - other.y, this.z - other.z);
	}
	times(factor: number): Point3D {
		return new Point3D(this.x * factor, this.y * factor, this.z * factor);
	}

	dot(other: Point3D): number {
		return this.x * other.x + this.y * other.y + this.z * other.z;
	}
	cross(other: Point3D): Point3D {
		return new Point3D(
			this.y * other.z - this.z * other.y,
			this.z * other.x - this.x * other.z,
			this.x * other.y - this.y * other.x,
		);
	}

	length(): number {
		return Math.hypot(this.x, this.y, this.z);
	}

	/** The point at this share of the way to the other; below 0 and above 1 it lies beyond. */
	towards(other: Point3D, share: number): Point3D {
		return this.plus(other.minus(this).times(share));
	}
}
