/** Polygons that are one area, in the plane or in space: those inside others are its holes. */

import { Matrix2D } from '../Matrix2D';
import type { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import { Range2D } from '../Range2D';
import type { Polygon2D } from './Polygon2D';
import { Polygon3D } from './Polygon3D';

/**
 * Nothing marks a polygon as outline or hole: only how many of them surround a point decides.
 * Their order matters to `interpolated`, which pairs them by index.
 */
export class PolyPolygon2D {
	constructor(readonly polygons: readonly Polygon2D[]) {}

	range(): Range2D {
		return Range2D.fromPoints(this.polygons.flatMap(({ points }) => points));
	}

	transformed(mapping: Matrix2D): PolyPolygon2D {
		return this.with((polygon) => polygon.transformed(mapping));
	}

	scaledOnTheCenter(scale: number): PolyPolygon2D {
		const { minX, minY, maxX, maxY } = this.range();
		const [x, y] = [(minX + maxX) / 2, (minY + maxY) / 2];
		// The center goes to the origin, is scaled about, and goes back. With a center of 5 and a
		// scale of 2, 10 becomes 5, then 10, then 15.
		return this.transformed(Matrix2D.IDENTITY.translate(-x, -y).scale(scale, scale).translate(x, y));
	}

	interpolated(other: PolyPolygon2D, share: number): PolyPolygon2D {
		// `other` needs at least as many polygons, each with at least as many points; what it has
		// beyond that is dropped.
		return this.with((polygon, at) => polygon.interpolated(other.polygons[at], share));
	}

	grownInNormalDirection(width: number): PolyPolygon2D {
		// The direction of each polygon counts by itself: a hole that runs against its outline
		// shrinks while the outline grows.
		return this.with((polygon) => polygon.grownInNormalDirection(width));
	}

	isInside(x: number, y: number): boolean {
		// A point in the outline and in a hole counts 2 and is outside; an island within the hole
		// makes it 3, inside again.
		return this.polygons.filter((polygon) => polygon.isInside(x, y)).length % 2 === 1;
	}

	/** The plane lies in space as `place` says. */
	inSpace(place: Matrix3D): PolyPolygon3D {
		return new PolyPolygon3D(
			this.polygons.map(({ points, closed }) => {
				const placed = points.map(({ x, y }) => place.apply(new Point3D(x, y, 0)));
				return new Polygon3D(placed, closed);
			}),
		);
	}

	addTo(path: CanvasPath): void {
		// All become subpaths of one path. Filling must use the `evenodd` rule to agree with
		// `isInside`, as by `nonzero` a hole that runs like its outline would be filled.
		for (const polygon of this.polygons) polygon.addTo(path);
	}

	private with(change: (polygon: Polygon2D, at: number) => Polygon2D): PolyPolygon2D {
		return new PolyPolygon2D(this.polygons.map(change));
	}
}

/** A face with its holes, or the outline of a cut through a body. */
export class PolyPolygon3D {
	constructor(readonly polygons: readonly Polygon3D[]) {}

	transformed(mapping: Matrix3D): PolyPolygon3D {
		return new PolyPolygon3D(this.polygons.map((polygon) => polygon.transformed(mapping)));
	}

	/** Looks the other way. */
	reversed(): PolyPolygon3D {
		return new PolyPolygon3D(this.polygons.map((polygon) => polygon.reversed()));
	}

	equals({ polygons }: PolyPolygon3D, tolerance: number): boolean {
		// The lengths are compared first, so `polygons[at]` exists. The same outline begun at
		// another point isn't equal.
		return (
			polygons.length === this.polygons.length &&
			this.polygons.every((polygon, at) => polygon.equals(polygons[at], tolerance))
		);
	}

	/** Without its depth. */
	flattened(): PolyPolygon2D {
		return new PolyPolygon2D(this.polygons.map((polygon) => polygon.flattened()));
	}
}
