/** Normals of 3D faces: directions of length 1, by which light falls on them. */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Point3D } from '../Point3D';
import { Polygon3D } from '../polygons/Polygon3D';

const NONE = new Point3D(0, 0, 0);

/** What has no length stays as it is. */
export function unit(vector: Point3D): Point3D {
	const length = vector.length();
	return length ? new Point3D(vector.x / length, vector.y / length, vector.z / length) : vector;
}

/**
 * From its corner with the least x, of those the least y, then z. Seen from where it points to, the points run clockwise.
 * The zero vector where they lie on one line.
 */
export function planeNormal(points: readonly Point3D[]): Point3D {
	if (points.length < 3) return NONE;
	const at = points.reduce((lowest, point, at) => (isLower(point, points[lowest]) ? at : lowest), 0);
	const lowest = points[at];
	const onwards = [...points.slice(at + 1), ...points.slice(0, at)];
	const next = onwards.find((point) => isApart(point, lowest));
	const previous = onwards.findLast((point) => isApart(point, lowest));
	return next && previous ? unit(previous.minus(lowest).cross(next.minus(lowest))) : NONE;
}

function isLower(one: Point3D, other: Point3D): boolean {
	return (one.x - other.x || one.y - other.y || one.z - other.z) < 0;
}

export function isApart(one: Point3D, other: Point3D): boolean {
	const { x, y, z } = one.minus(other);
	return Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) > 1e-9;
}

/** Those that a polygon brings along, when each of its points has one. */
export function givenNormals({ polygons = [] }: SolidPrimitive): Point3D[][] | undefined {
	const normals = polygons.map(({ normals = [] }) => [...Polygon3D.fromFlat(normals).points]);
	const isWhole = polygons.every(
		({ points = [] }, at) => normals[at].length > 0 && normals[at].length >= Math.floor(points.length / 3),
	);
	return isWhole ? normals : undefined;
}
