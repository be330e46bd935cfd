/**
 * Where the corners of 3D faces lie on a texture, such as a gradient or a picture. The engine knows three ways, one for x
 * and one for y: the object's own (0), straight through along z (1), and around the middle as on a globe (2). All is
 * counted on the unit square with y down, and brought to the size of the texture at the end.
 */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix3D } from '../Matrix3D';
import type { Point3D } from '../Point3D';
import { Polygon2D } from '../polygons/Polygon2D';
import type { Polygon3D } from '../polygons/Polygon3D';
import { Box3D } from './Box3D';
import type { LitFace } from './litFaces';

export interface TexturePoint {
	readonly x: number;
	readonly y: number;
}

const OWN = 0;
const PARALLEL = 1;
const AROUND = 2;
const NOWHERE: TexturePoint = { x: 0, y: 0 };

/** A plain colour needs no places. */
export function hasTexture({ fill }: SolidPrimitive): boolean {
	return !!(fill?.gradient || fill?.hatch || fill?.fillGraphic || fill?.alphaGradient);
}

export function nearZero(value: number): boolean {
	return Math.abs(value) <= 1e-9;
}

export function nearlyEqual(a: number, b: number): boolean {
	if (a === b) return true;
	return Math.abs(a - b) < 2 ** -48 * Math.min(Math.abs(a), Math.abs(b));
}

export function boxOf(polygons: readonly Polygon3D[]): Box3D {
	return Box3D.around(polygons.flatMap(({ points }) => points));
}

// --- The faces of an object

/** Bodies made of slices bring their own places along. */
export function withTextures(primitive: SolidPrimitive, faces: readonly LitFace[]): LitFace[] {
	const { type, surface, textureSize: [width, height] = [1, 1] } = primitive;
	const { textureProjectionX: modeX = OWN, textureProjectionY: modeY = OWN } = surface ?? {};
	const polygons = faces.flatMap(({ face }) => face.polygons);
	const box = boxOf(polygons);

	const steps: ((points: readonly Point3D[], textures: readonly TexturePoint[]) => TexturePoint[])[] = [];
	if (modeX === PARALLEL || modeY === PARALLEL) {
		steps.push((points, textures) =>
			parallelTextures(points, textures, box, modeX === PARALLEL, modeY === PARALLEL),
		);
	}
	if (type === 'sphere') {
		const [changeX, changeY] = [modeX, modeY].map((mode) => mode === AROUND || mode === OWN);
		const turn = Matrix3D.turnAboutY(modeX === OWN ? startOf(primitive) : 0);
		const middle = boxOf(polygons.map((polygon) => polygon.transformed(turn))).middle();
		steps.push((points, textures) => {
			const turned = points.map((point) => turn.apply(point));
			return sphereTextures(turned, textures, middle, changeX, changeY);
		});
	} else if (modeX === AROUND || modeY === AROUND) {
		const middle = box.middle();
		steps.push((points, textures) =>
			sphereTextures(points, textures, middle, modeX === AROUND, modeY === AROUND),
		);
	}
	if (type === 'cube') {
		steps.push((_, textures) => cubeTextures(textures, modeX === OWN, modeY === OWN));
	}
	steps.push((_, textures) => textures.map(({ x, y }) => ({ x: x * width, y: y * height })));

	return faces.map((lit, face) => ({
		...lit,
		textures: lit.face.polygons.map(({ points }, polygon) => {
			const given = lit.textures?.[polygon] ?? givenTextures(primitive, face, polygon);
			const start: readonly TexturePoint[] = points.map((_, at) => given?.[at] ?? NOWHERE);
			return steps.reduce((textures, step) => step(points, textures), start) as TexturePoint[];
		}),
	}));
}

/** What a polygon brings along. */
export function givenTextures(
	{ type, polygons }: SolidPrimitive,
	face: number,
	polygon: number,
): TexturePoint[] | undefined {
	const values = type === 'polyPolygon' && face === 0 && polygons?.[polygon]?.textureCoordinates;
	return values ? [...Polygon2D.fromFlat(values).points] : undefined;
}

/** The whole texture on each face. */
function cubeTextures(textures: readonly TexturePoint[], changeX: boolean, changeY: boolean): TexturePoint[] {
	const corners = [NOWHERE, { x: 1, y: 0 }, { x: 1, y: 1 }, { x: 0, y: 1 }];
	return textures.map((texture, at) => ({
		x: changeX ? corners[at].x : texture.x,
		y: changeY ? corners[at].y : texture.y,
	}));
}

/** By how much a sphere is turned before its texture is laid around it. */
function startOf({ horizontalSegments: pieces }: SolidPrimitive): number {
	return pieces ? (2 * Math.PI * (Math.floor(pieces / 2) - 1)) / pieces : 0;
}

// --- The points of a polygon

export function parallelTextures(
	points: readonly Point3D[],
	textures: readonly TexturePoint[],
	{ minX, minY, maxX, maxY }: Box3D,
	changeX: boolean,
	changeY: boolean,
): TexturePoint[] {
	const [width, height] = [maxX - minX, maxY - minY];
	return points.map((point, at) => {
		const { x, y } = textures[at] ?? NOWHERE;
		return {
			x: changeX ? (nearZero(width) ? 0 : (point.x - minX) / width) : x,
			y: changeY ? 1 - (nearZero(height) ? 0 : (point.y - minY) / height) : y,
		};
	});
}

export function sphereTextures(
	points: readonly Point3D[],
	textures: readonly TexturePoint[],
	middle: Point3D,
	changeX: boolean,
	changeY: boolean,
): TexturePoint[] {
	const around = wayAround(Box3D.around(points).middle().minus(middle));
	const places = points.map((point, at) => {
		const { x, y } = textures[at] ?? NOWHERE;
		const way = point.minus(middle);
		const height = 1 - (Math.atan2(way.y, Math.hypot(way.x, way.z)) + Math.PI / 2) / Math.PI;
		if (isAtPole(height)) return { x, y: changeY ? (height < 0.5 ? 0 : 1) : y };
		return { x: changeX ? within(wayAround(way), around) : x, y: changeY ? height : y };
	});
	if (changeX && changeY) spreadPoles(places);
	return places;
}

/** From 0 to 1; the seam is at the left. */
function wayAround({ x, z }: Point3D): number {
	return 1 - (Math.atan2(z, x) + Math.PI) / (2 * Math.PI);
}

/** A polygon over the seam goes on beyond it, rather than once all around the texture. */
function within(place: number, middle: number): number {
	if (place > middle + 0.5) return place - 1;
	return place < middle - 0.5 ? place + 1 : place;
}

function isAtPole(height: number): boolean {
	return nearZero(height) || nearlyEqual(height, 1);
}

/** A pole lies everywhere around: each face takes it between its own other corners. */
function spreadPoles(places: { x: number; y: number }[]): void {
	places.forEach((place, at) => {
		if (!isAtPole(place.y)) return;
		const before = places[(at + places.length - 1) % places.length];
		const behind = places[(at + 1) % places.length];
		if (isAtPole(before.y)) place.x = isAtPole(behind.y) ? before.x : behind.x;
		else place.x = isAtPole(behind.y) ? before.x : (before.x + behind.x) / 2;
	});
}

// --- What bodies made of slices do with their own places

export type TextureTransform = (texture: TexturePoint) => TexturePoint;

/** The texture comes as often around the outline as it keeps its proportions. */
export function extrudeTextureTransform({ outline }: SolidPrimitive): TextureTransform {
	const { points, closed } = Polygon2D.fromFlat(outline?.[0]?.points ?? [], outline?.[0]?.closed);
	let [length, area] = [0, 0];
	points.forEach((point, at) => {
		const before = points.at(at - 1) ?? point;
		if (at || closed) length += point.distanceTo(before);
		if (points.length > 2) area += before.cross(point);
	});
	const side = area ** 2 > 1e-9 ? Math.sqrt(Math.abs(area)) : 0;
	const across = Math.max(1, Math.trunc((side ? length / side : 1) - 0.5));
	return ({ x, y }) => ({ x: (1 - x) * across, y: 1 - y });
}

/** Along the turn, and down the outline. */
export function latheTextureTransform({ x, y }: TexturePoint): TexturePoint {
	return { x: y, y: 1 - x };
}
