/** The box around points in space. It grows with each point that is added; without any it is empty. */

import type { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';

export class Box3D {
	minX = Infinity;
	minY = Infinity;
	minZ = Infinity;
	maxX = -Infinity;
	maxY = -Infinity;
	maxZ = -Infinity;

	static around(points: Iterable<Point3D>): Box3D {
		const box = new Box3D();
		for (const point of points) box.add(point);
		return box;
	}

	add({ x, y, z }: Pick<Point3D, 'x' | 'y' | 'z'>): void {
		this.minX = Math.min(this.minX, x);
		this.minY = Math.min(this.minY, y);
		this.minZ = Math.min(this.minZ, z);
		this.maxX = Math.max(this.maxX, x);
		this.maxY = Math.max(this.maxY, y);
		this.maxZ = Math.max(this.maxZ, z);
	}

	isEmpty(): boolean {
		return this.minX > this.maxX;
	}

	middle(): Point3D {
		return new Point3D((this.minX + this.maxX) / 2, (this.minY + this.maxY) / 2, (this.minZ + this.maxZ) / 2);
	}

	/** Around the mapped corners; larger than the mapped box when that is turned. */
	transformed(transform: Matrix3D): Box3D {
		const corners = [this.minX, this.maxX].flatMap((x) =>
			[this.minY, this.maxY].flatMap((y) => [this.minZ, this.maxZ].map((z) => transform.apply({ x, y, z }))),
		);
		return Box3D.around(corners);
	}
}
