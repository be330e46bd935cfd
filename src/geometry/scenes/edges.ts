/**
 * The edges that tell the shape of a 3D object made of flat faces: its silhouette, the rims of what is open, and the
 * creases where faces meet at a sharp angle. They are joined into long lines, so that dashes run smoothly around curves.
 */

import type { Point3D } from '../Point3D';
import { Polygon3D } from '../polygons/Polygon3D';
import { forEachFace } from './faces';
import type { SceneMember } from './scenes';

/** Degrees. The edge shows where the normals of two faces stand farther apart. */
export const creaseAngle = 30;
const CREASE_COSINE = Math.cos((creaseAngle * Math.PI) / 180);

interface SeenFace {
	/** As the viewer sees it; the sign tells which way it looks. */
	area: number;
	depth: number;
	normal: Point3D;
}

/** By the numbers of their points. */
type Edge = readonly [from: number, to: number];

/** In the object's own space. */
export function edgesOf({ primitive, toScene, toView }: SceneMember): Polygon3D[] {
	const points = new PointNumbers();
	const faces: SeenFace[] = [];
	const edges = new Map<string, { edge: Edge; faces: SeenFace[] }>();
	forEachFace(primitive, ({ polygons }) => {
		const inTheWorld = polygons[0].transformed(toScene);
		if (inTheWorld.isFlat()) return true;
		const seen = polygons[0].transformed(toView);
		const depth = seen.points.reduce((sum, { z }) => sum + z, 0) / seen.points.length;
		const face = { area: seen.normal().z, depth, normal: inTheWorld.normal() };
		faces.push(face);
		for (const polygon of polygons) {
			const numbers = polygon.points.map((point) => points.numberOf(point));
			numbers.forEach((from, at) => {
				const to = numbers[(at + 1) % numbers.length];
				if (from === to) return;
				const key = from < to ? `${from} ${to}` : `${to} ${from}`;
				const known = edges.get(key);
				if (known) known.faces.push(face);
				else edges.set(key, { edge: [from, to], faces: [face] });
			});
		}
		return true;
	});
	if (!faces.length) return [];

	// Nothing lies before the nearest face, so it looks at the viewer.
	const nearest = faces.reduce((near, face) => (face.depth < near.depth ? face : near));
	const isFacing = ({ area }: SeenFace) => area * nearest.area > 0;
	const shown = [...edges.values()].filter(
		({ faces: [one, other] }) => !other || isFacing(one) !== isFacing(other) || isCrease(one, other),
	);
	return chainsOf(
		shown.map(({ edge }) => edge),
		(number) => points.all[number],
	).map((chain) =>
		chain.length > 3 && chain[0] === chain.at(-1)
			? new Polygon3D(chain.slice(0, -1))
			: new Polygon3D(chain, false),
	);
}

function isCrease(one: SeenFace, other: SeenFace): boolean {
	const lengths = one.normal.length() * other.normal.length();
	return lengths > 0 && one.normal.dot(other.normal) / lengths < CREASE_COSINE;
}

/** Corners that several faces share are one point. */
class PointNumbers {
	readonly all: Point3D[] = [];
	private readonly _numbers = new Map<string, number>();

	numberOf(point: Point3D): number {
		// As numbers again: a text would tell -0 from 0.
		const key = [point.x, point.y, point.z].map((value) => Number(value.toFixed(9))).join();
		const known = this._numbers.get(key);
		if (known !== undefined) return known;
		this._numbers.set(key, this.all.length);
		return this.all.push(point) - 1;
	}
}

/**
 * Joins edges to lines, each edge used once. Where several go on from a point, the line takes the one that bends least. A
 * line that comes back to its first point ends with it.
 */
export function chainsOf(edges: readonly Edge[], pointOf: (number: number) => Point3D): Point3D[][] {
	const edgesAt = new Map<number, Edge[]>();
	for (const edge of edges) {
		for (const end of edge) {
			const there = edgesAt.get(end);
			if (there) there.push(edge);
			else edgesAt.set(end, [edge]);
		}
	}
	const taken = new Set<Edge>();

	/** The points behind `at`, for who comes from `previous`. */
	const follow = (previous: number, at: number): number[] => {
		const found: number[] = [];
		for (;;) {
			const way = pointOf(at).minus(pointOf(previous));
			let [best, straightest]: [Edge | undefined, number] = [undefined, -Infinity];
			for (const edge of edgesAt.get(at) ?? []) {
				if (taken.has(edge)) continue;
				const next = pointOf(otherEnd(edge, at)).minus(pointOf(at));
				const cosine = way.dot(next) / (way.length() * next.length() || 1);
				if (cosine > straightest) [best, straightest] = [edge, cosine];
			}
			if (!best) return found;
			taken.add(best);
			[previous, at] = [at, otherEnd(best, at)];
			found.push(at);
		}
	};

	const chains: Point3D[][] = [];
	for (const edge of edges) {
		if (taken.has(edge)) continue;
		taken.add(edge);
		const [from, to] = edge;
		const ahead = follow(from, to);
		const behind = follow(to, from).reverse();
		chains.push([...behind, from, to, ...ahead].map(pointOf));
	}
	return chains;
}

function otherEnd([from, to]: Edge, end: number): number {
	return end === from ? to : from;
}
