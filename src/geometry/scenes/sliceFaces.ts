/**
 * The faces of bodies made of slices, with what lights them: normals that run smoothly around the body, and into its
 * bevels and lids where the object asks for it. Each step is the engine's.
 *
 * Every use of a slice begins with a fresh copy without normals. Where two are joined, the later one comes first.
 */

import { Point3D } from '../Point3D';
import { Polygon3D } from '../polygons/Polygon3D';
import { PolyPolygon3D } from '../polygons/polyPolygons';
import { Box3D } from './Box3D';
import type { LitFace } from './litFaces';
import { isApart, planeNormal, unit } from './normals';
import type { Slice } from './slices';
import { boxOf, nearZero, parallelTextures, type TextureTransform } from './textures';

export interface SliceLook {
	createNormals: boolean;
	/** The body runs smoothly into what lies beyond its ends, and a turned one into itself. */
	smoothNormals: boolean;
	/** Lids run smoothly into the body or their bevel. */
	smoothLids: boolean;
	/** What the own normals count where they are mixed with others, from 0 to 1. */
	smoothNormalsMix: number;
	smoothLidsMix: number;
	/** Where a texture lies on the object in its own way. */
	textureTransform?: TextureTransform;
}

/** Lids come first. `closed`: the last slice joins the first. */
export function planesFromSlices(slices: readonly Slice[], closed: boolean, look: SliceLook): LitFace[] {
	if (!slices[0]?.outline.polygons.length) return [];
	return new SliceFaces(slices, closed, look).make();
}

/** One polygon of a slice. */
interface SlicePolygon {
	readonly points: readonly Point3D[];
	readonly closed: boolean;
	readonly normals: Point3D[];
}

class SliceFaces {
	private readonly _lids: LitFace[] = [];
	private readonly _planes: LitFace[] = [];
	private readonly _pairs: number;
	/** Where each slice lies on a texture that runs along the body, from 0 to 1. */
	private readonly _heights: readonly number[];

	constructor(
		private readonly _slices: readonly Slice[],
		closed: boolean,
		private readonly _look: SliceLook,
	) {
		this._pairs = closed ? _slices.length : _slices.length - 1;
		this._heights = _look.textureTransform ? heightsOf(_slices, this._pairs) : [];
	}

	make(): LitFace[] {
		if (!this._pairs) this._addLid(this._lidAt(0, -1), -1);
		for (let at = 0; at < this._pairs; at++) {
			if (this._sliceAt(at).kind === 'regular' && this._sliceAt(at + 1).kind === 'regular') this._addPair(at);
		}
		return [...this._lids, ...this._planes];
	}

	/** The body between two slices, and what lies beyond them when they are its ends. */
	private _addPair(at: number): void {
		const [one, other] = [this._copyOf(at), this._copyOf(at + 1)];
		if (this._look.createNormals) inBetweenNormals(other, one);
		this._finishEnd(one, at, -1);
		this._finishEnd(other, at + 1, 1);
		this._fill(other, at + 1, one, at);
	}

	/** Smooths one slice of a pair into what lies beyond it, and adds that if it is a lid. */
	private _finishEnd(section: SlicePolygon[], at: number, step: Step): void {
		const { createNormals, smoothNormals, smoothLids, smoothNormalsMix, smoothLidsMix } = this._look;
		const beyond = this._sliceAt(at + step);
		const [own, next] = [this._copyOf(at), this._copyOf(at + step)];
		const [later, earlier] = step < 0 ? [own, next] : [next, own];
		if (beyond.kind !== (step < 0 ? 'front' : 'back')) {
			// With two slices all round, the other one of the pair lies on both sides.
			if (createNormals && smoothNormals && beyond !== this._sliceAt(at - step)) {
				inBetweenNormals(later, earlier);
				mixNormals(section, own, 0.5);
			}
			return;
		}

		const lid = this._lidAt(at + step, step);
		const isSlanted = !samePoints(own, next);
		if (createNormals && isSlanted) {
			inBetweenNormals(later, earlier);
			if (smoothNormals) mixNormals(section, own, smoothNormalsMix);
			takeNormals(own, section);
			if (smoothLids) mixNormals(lid, next, smoothLidsMix);
			takeNormals(next, lid);
		} else if (createNormals) {
			if (smoothNormals) mixNormals(section, lid, smoothNormalsMix);
			if (smoothLids) {
				mixNormals(lid, section, smoothLidsMix);
				takeNormals(section, lid);
			}
		}
		if (isSlanted && step < 0) this._fill(own, at, next, at - 1);
		else if (isSlanted) this._fill(next, at + 1, own, at);
		this._addLid(lid, step);
	}

	private _sliceAt(at: number): Slice {
		const count = this._slices.length;
		return this._slices[(at + count) % count];
	}

	private _copyOf(at: number): SlicePolygon[] {
		return this._sliceAt(at).outline.polygons.map(({ points, closed }) => ({
			points,
			closed,
			normals: points.map(() => NONE),
		}));
	}

	// --- Lids look away from the body

	private _lidAt(at: number, step: Step): SlicePolygon[] {
		const lid = this._copyOf(at);
		const normal = planeNormal(lid[0].points).times(step);
		for (const { normals } of lid) normals.fill(normal);
		return lid;
	}

	private _addLid(lid: readonly SlicePolygon[], step: Step): void {
		const { createNormals, textureTransform } = this._look;
		const inOrder = <T>(list: readonly T[]): T[] =>
			step < 0 && list.length > 1 ? [list[0], ...list.slice(1).reverse()] : [...list];
		const box = step < 0 ? boxOf(this._slices[0].outline.polygons) : upright(this._sliceAt(-1));
		this._lids.push({
			face: new PolyPolygon3D(lid.map(({ points, closed }) => new Polygon3D(inOrder(points), closed))),
			normals: createNormals ? lid.map(({ normals }) => inOrder(normals)) : undefined,
			textures:
				textureTransform && lid.map(({ points }) => inOrder(parallelTextures(points, [], box, true, true))),
		});
	}

	// --- The faces between two slices, edge by edge

	private _fill(
		later: readonly SlicePolygon[],
		laterAt: number,
		earlier: readonly SlicePolygon[],
		earlierAt: number,
	): void {
		const { createNormals, textureTransform } = this._look;
		later.forEach((a, polygon) => {
			const b = earlier[polygon];
			const count = a.points.length;
			const [placesA, placesB] = textureTransform ? [placesAlong(a), placesAlong(b)] : [[], []];
			for (let edge = 0; edge < (a.closed ? count : count - 1); edge++) {
				const next = (edge + 1) % count;
				const corners = <T>(ofA: readonly T[], ofB: readonly T[]) => [
					ofA[edge],
					ofB[edge],
					ofB[next],
					ofA[next],
				];
				this._planes.push({
					face: new PolyPolygon3D([new Polygon3D(corners(a.points, b.points))]),
					normals: createNormals ? [corners(a.normals, b.normals)] : undefined,
					textures: textureTransform && [
						[
							{ x: placesA[edge], y: this._heights[laterAt] },
							{ x: placesB[edge], y: this._heights[earlierAt] },
							{ x: placesB[edge + 1], y: this._heights[earlierAt] },
							{ x: placesA[edge + 1], y: this._heights[laterAt] },
						].map(textureTransform),
					],
				});
			}
		});
	}
}

/** Towards the front, or towards the back. */
type Step = -1 | 1;

const NONE = new Point3D(0, 0, 0);

// --- Places on a texture

function heightsOf(slices: readonly Slice[], pairs: number): number[] {
	const middles = slices.map(({ outline }) => boxOf(outline.polygons).middle());
	const heights = [0];
	for (let at = 0; at < pairs; at++) {
		const length = middles[(at + 1) % slices.length].minus(middles[at]).length();
		heights.push(heights[at] + length);
	}
	return shares(heights);
}

/** From the first point to each of the others, and back to the first where the polygon is closed. */
function placesAlong({ points, closed }: SlicePolygon): number[] {
	const places = [0];
	for (let at = 1; at < (closed ? points.length + 1 : points.length); at++) {
		places.push(places[at - 1] + points[at % points.length].minus(points[at - 1]).length());
	}
	return shares(places);
}

/** Of the whole way, which ends at the last place. */
function shares(places: readonly number[]): number[] {
	const whole = places[places.length - 1];
	const share = nearZero(whole) ? 1 : 1 / whole;
	return places.map((place) => place * share);
}

/** The back of a body that has turned: its box lies along z. */
function upright({ outline }: Slice): Box3D {
	const box = boxOf(outline.polygons);
	if (box.maxZ - box.minZ <= box.maxX - box.minX) return box;
	return Box3D.around([new Point3D(box.minZ, box.minY, box.minX), new Point3D(box.maxZ, box.maxY, box.maxX)]);
}

// --- Normals, on copies of slices

function samePoints(a: readonly SlicePolygon[], b: readonly SlicePolygon[]): boolean {
	return a.every(({ points }, polygon) =>
		points.every((point, at) => !isApart(point, b[polygon].points[at])),
	);
}

/** Away from the face between the two, halfway between those of the edges that meet at a corner. */
function inBetweenNormals(later: readonly SlicePolygon[], earlier: readonly SlicePolygon[]): void {
	later.forEach(({ points, closed, normals }, polygon) => {
		const other = earlier[polygon];
		const count = points.length;
		points.forEach((current, at) => {
			const next = points[(at + 1) % count];
			const previous = points[(at + count - 1) % count];
			let depth = unit(other.points[at].minus(current));
			// A point on the axis of a turned body stays in place.
			if (!depth.length()) depth = unit(other.points[(at + 1) % count].minus(next));
			const left = unit(closed || at > 0 ? previous.minus(current) : current.minus(next));
			const right = unit(closed || at < count - 1 ? next.minus(current) : current.minus(previous));
			const normal = unit(unit(depth.cross(left)).plus(unit(right.cross(depth))));
			normals[at] = normal;
			other.normals[at] = normal;
		});
	});
}

function mixNormals(a: readonly SlicePolygon[], b: readonly SlicePolygon[], weightA: number): void {
	a.forEach(({ normals }, polygon) => {
		normals.forEach((normal, at) => {
			normals[at] = unit(normal.times(weightA).plus(b[polygon].normals[at].times(1 - weightA)));
		});
	});
}

function takeNormals(a: readonly SlicePolygon[], b: readonly SlicePolygon[]): void {
	a.forEach(({ normals }, polygon) => {
		normals.forEach((_, at) => {
			normals[at] = b[polygon].normals[at];
		});
	});
}
