/**
 * The faces of 3D objects, each in the space of its object, corner for corner as the engine makes them: what is hit and
 * drawn here lies where its pictures show it. A face is an outline with its holes. The faces come one by one, and the
 * walk ends when `sink` answers false.
 */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Point3D } from '../Point3D';
import { Polygon3D } from '../polygons/Polygon3D';
import { PolyPolygon3D } from '../polygons/polyPolygons';
import { extrudeSlices, latheSlices, type Slice, turnsAllRound } from './slices';

/** Answers whether to go on. */
export type FaceSink = (face: PolyPolygon3D) => boolean;

const makers = new Map<string, (primitive: SolidPrimitive, sink: FaceSink) => void>([
	['cube', (_, sink) => cubeFaces(sink)],
	['sphere', sphereFaces],
	['polyPolygon', polyPolygonFace],
	['extrude', (primitive, sink) => facesOfTheSlices(extrudeSlices(primitive), false, sink)],
	['lathe', (primitive, sink) => facesOfTheSlices(latheSlices(primitive), turnsAllRound(primitive), sink)],
]);

/** Objects of other kinds have no faces. */
export const kindsMade: readonly string[] = [...makers.keys()];

export function forEachFace(primitive: SolidPrimitive, sink: FaceSink): void {
	makers.get(primitive.type)?.(primitive, sink);
}

/** The unit cube. Seen from outside, the corners run clockwise. */
const cube = [
	[1, 0, 0, 0, 0, 0, 0, 0, 1, 1, 0, 1],
	[0, 1, 0, 0, 0, 0, 1, 0, 0, 1, 1, 0],
	[0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 1, 1],
	[1, 1, 0, 1, 1, 1, 0, 1, 1, 0, 1, 0],
	[1, 0, 1, 1, 1, 1, 1, 1, 0, 1, 0, 0],
	[0, 1, 1, 1, 1, 1, 1, 0, 1, 0, 0, 1],
].map((corners) => new PolyPolygon3D([Polygon3D.fromFlat(corners)]));

export function cubeFaces(sink: FaceSink): void {
	cube.every(sink);
}

// --- Spheres, which fill the unit cube

const PIECE = Math.PI / 12;
const MOST_SEGMENTS = 512;

export function sphereFaces(primitive: SolidPrimitive, sink: FaceSink): void {
	const { around, down } = piecesOf(primitive);
	for (let ring = 0; ring < down; ring++) {
		for (let piece = 0; piece < around; piece++) {
			const face = faceOf(
				onTheSphere(piece, around, ring, down),
				onTheSphere(piece + 1, around, ring, down),
				onTheSphere(piece + 1, around, ring + 1, down),
				onTheSphere(piece, around, ring + 1, down),
			);
			if (!sink(face)) return;
		}
	}
}

export function piecesOf({ horizontalSegments, verticalSegments }: SolidPrimitive) {
	return {
		around: segmentsOf(horizontalSegments, 2 * Math.PI),
		down: segmentsOf(verticalSegments, Math.PI),
	};
}

/** How many pieces make up an angle: one for each 15 degrees unless a number is given. */
export function segmentsOf(given: number | undefined, span: number): number {
	return Math.min(Math.max(given || Math.round(span / PIECE), 1), MOST_SEGMENTS);
}

/** Rings go down from the pole at the top; pieces begin at the right and go to the back. */
export function onTheSphere(piece: number, around: number, ring: number, down: number): Point3D {
	const turn = (2 * Math.PI * piece) / around;
	const height = Math.PI / 2 - (Math.PI * ring) / down;
	return new Point3D(
		(Math.cos(height) * Math.cos(turn) + 1) / 2,
		(Math.sin(height) + 1) / 2,
		(-Math.cos(height) * Math.sin(turn) + 1) / 2,
	);
}

// --- A single face

export function polyPolygonFace({ polygons = [] }: SolidPrimitive, sink: FaceSink): void {
	const made = polygons.map(({ points = [], closed }) => Polygon3D.fromFlat(points, closed));
	if (made[0]?.points.length >= 3) sink(new PolyPolygon3D(made));
}

// --- Bodies made of slices

/** `allRound`: the last slice joins the first. */
export function facesOfTheSlices(slices: readonly Slice[], allRound: boolean, sink: FaceSink): void {
	const lid = (outline: PolyPolygon3D) => !outline.polygons.length || sink(outline);
	const count = slices.length;
	if (count === 1 && !allRound) {
		lid(slices[0].outline.reversed());
		return;
	}
	for (let at = 0; at < (allRound ? count : count - 1); at++) {
		const [one, other] = [slices[at], slices[(at + 1) % count]];
		if (one.kind !== 'regular' || other.kind !== 'regular') continue;
		const before = slices[(at + count - 1) % count];
		if (before.kind === 'front') {
			if (isSlanted(one, before) && !sides(one, before, sink)) return;
			if (!lid(before.outline.reversed())) return;
		}
		const behind = slices[(at + 2) % count];
		if (behind.kind === 'back') {
			if (isSlanted(other, behind) && !sides(behind, other, sink)) return;
			if (!lid(behind.outline)) return;
		}
		if (!sides(other, one, sink)) return;
	}
}

/** Without a bevel, the lid has the corners of the body. */
function isSlanted(body: Slice, lid: Slice): boolean {
	return !body.outline.equals(lid.outline, 1e-9);
}

/** The faces that join two slices, edge by edge. False when the walk has ended. */
export function sides(one: Slice, other: Slice, sink: FaceSink): boolean {
	return one.outline.polygons.every(({ points: near, closed }, at) => {
		const far = other.outline.polygons[at]?.points ?? [];
		const count = Math.min(near.length, far.length);
		for (let edge = 0; edge < (closed ? count : count - 1); edge++) {
			const next = (edge + 1) % count;
			if (!sink(faceOf(near[edge], far[edge], far[next], near[next]))) return false;
		}
		return true;
	});
}

function faceOf(...corners: Point3D[]): PolyPolygon3D {
	return new PolyPolygon3D([new Polygon3D(corners)]);
}
