/** The faces and lines of a 3D object as numbers for whoever paints them, in the object's own space. */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import type { Point3D } from '../Point3D';
import type { Polygon3D } from '../polygons/Polygon3D';
import { Box3D } from './Box3D';
import { ownLines } from './lines';
import { litFacesOf } from './litFaces';
import { planeNormal } from './normals';
import { triangulate } from './Triangulator';

/** Of a corner, or of a piece of a line: its name, and of how many numbers it is made. */
export type Attribute = readonly [name: string, size: number];

export interface MadeGeometry {
	values: Float32Array<ArrayBuffer>;
	/** How many of them are a corner, or a piece of a tube. */
	size: number;
	tubes: boolean;
	/** Of the tubes. */
	radius: number;
	/** Around all points. */
	box: Box3D;
}

export const cornerAttributes: readonly Attribute[] = [
	['position', 3],
	['normal', 3],
	['textureCoordinate', 2],
];

/** With smooth shading the light runs over the whole face, so each corner brings all corners of its face. */
export const wholeFaceAttributes: readonly Attribute[] = [
	['faceCorners', 1],
	...[0, 1, 2, 3].flatMap((k): Attribute[] => [
		[`faceCorner${k}`, 3],
		[`faceNormal${k}`, 3],
	]),
];

export const pieceAttributes: readonly Attribute[] = [
	['ownStart', 3],
	['ownEnd', 3],
	['ownRadius', 1],
	['ends', 2],
];

const sizeOf = (attributes: readonly Attribute[]) => attributes.reduce((sum, [, size]) => sum + size, 0);
export const cornerSize = sizeOf(cornerAttributes);
export const wholeFaceCornerSize = cornerSize + sizeOf(wholeFaceAttributes);
export const pieceSize = sizeOf(pieceAttributes);

/** Two triangles for each side of a box around a piece of a tube: along it, across it, and up from it. */
export const boxCorners = new Float32Array(
	[
		[0, 1, 3, 2],
		[4, 6, 7, 5],
		[0, 4, 5, 1],
		[2, 3, 7, 6],
		[0, 2, 6, 4],
		[1, 5, 7, 3],
	].flatMap(([a, b, c, d]) =>
		[a, b, c, a, c, d].flatMap((corner) => [4, 2, 1].map((bit) => (corner & bit ? 1 : -1))),
	),
);

const flat = ({ x, y, z }: Point3D) => [x, y, z];

/** `isFlat`: lit by its plane alone. `wholeFaces`: for smooth shading. */
export function facesOf(primitive: SolidPrimitive, isFlat: boolean, wholeFaces: boolean): MadeGeometry {
	const values: number[] = [];
	const box = new Box3D();
	for (const { face, normals, textures } of litFacesOf(primitive)) {
		const plane = planeNormal(face.polygons[0]?.points ?? []);
		if (!plane.length()) continue;
		const points = face.polygons.flatMap((polygon) => polygon.points);
		for (const point of points) box.add(point);
		const ofCorners = isFlat ? [] : (normals?.flat() ?? []);
		const places = textures?.flat() ?? [];
		const whole = wholeFaces ? wholeFaceOf(face.polygons, ofCorners, plane) : [];
		const flattened = face.polygons.map((polygon) => laidFlat(polygon, plane));
		const numbers = triangulate(flattened);
		for (let at = 0; at < numbers.length; at += 3) {
			for (const number of facing(plane, points, numbers.slice(at, at + 3))) {
				const { x, y } = places[number] ?? { x: 0, y: 0 };
				values.push(...flat(points[number]), ...flat(ofCorners[number] ?? plane), x, y, ...whole);
			}
		}
	}
	const size = wholeFaces ? wholeFaceCornerSize : cornerSize;
	return { values: new Float32Array(values), size, tubes: false, radius: 0, box };
}

function wholeFaceOf(polygons: readonly Polygon3D[], normals: readonly Point3D[], plane: Point3D): number[] {
	const corners = polygons.length === 1 && polygons[0].points.length === 4 ? polygons[0].points : undefined;
	return [
		corners ? 4 : 0,
		...[0, 1, 2, 3].flatMap((k) => [
			...flat(corners?.[k] ?? plane),
			...flat((corners && normals[k]) ?? plane),
		]),
	];
}

/** Without the axis that the face looks along most. */
function laidFlat({ points }: Polygon3D, plane: Point3D): { x: number; y: number }[] {
	const [across, up, along] = flat(plane).map(Math.abs);
	if (along >= across && along >= up) return points.map(({ x, y }) => ({ x, y }));
	if (up >= across) return points.map(({ x, z }) => ({ x: z, y: x }));
	return points.map(({ y, z }) => ({ x: y, y: z }));
}

/** All triangles run as the outlines do: clockwise for who sees the front. */
function facing(plane: Point3D, points: readonly Point3D[], [a, b, c]: number[]): number[] {
	const across = points[b].minus(points[a]).cross(points[c].minus(points[a]));
	return across.dot(plane) > 0 ? [a, c, b] : [a, b, c];
}

export function linesOf(primitive: SolidPrimitive): MadeGeometry {
	const { lines = [], radius = 0, look } = ownLines(primitive) ?? {};
	const values: number[] = [];
	const box = new Box3D();
	const tubes = radius > 0;
	for (const { points, closed } of lines) {
		if (points.length < 2) continue;
		const pieces = closed ? points.length : points.length - 1;
		for (let at = 0; at < pieces; at++) {
			let [from, to] = [points[at], points[(at + 1) % points.length]];
			if (!tubes) {
				values.push(...flat(from), 0, 0, 0, 0, 0, ...flat(to), 0, 0, 0, 0, 0);
			} else {
				const length = to.minus(from).length();
				if (!length) continue;
				const isOpen = [!closed && at === 0, !closed && at === pieces - 1];
				if (look?.cap === 'square') {
					const step = to.minus(from).times(radius / length);
					[from, to] = [isOpen[0] ? from.minus(step) : from, isOpen[1] ? to.plus(step) : to];
				}
				const ends = isOpen.map((open) => Number(open ? look?.cap !== 'round' : look?.join === 'none'));
				values.push(...flat(from), ...flat(to), radius, ...ends);
			}
			box.add(from);
			box.add(to);
		}
	}
	return { values: new Float32Array(values), size: tubes ? pieceSize : cornerSize, tubes, radius, box };
}
