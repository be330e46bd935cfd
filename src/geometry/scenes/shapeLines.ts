/**
 * The few lines that tell the shape of a 3D object, while the pointer is over it or it is dragged, whether it has a line of
 * its own or not. Nothing is hidden by what lies in front.
 */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import type { Matrix2D } from '../Matrix2D';
import type { Point3D } from '../Point3D';
import type { Polygon2D } from '../polygons/Polygon2D';
import type { Polygon3D } from '../polygons/Polygon3D';
import { edgesOf } from './edges';
import { piecesOf } from './faces';
import { lineThrough, meridianOf, ringOf } from './lines';
import type { SceneMember } from './scenes';
import { latheSlices, type Slice, turnsAllRound } from './slices';

/** On the page, in twips. */
export function linesOfTheShape(member: SceneMember, placement: Matrix2D): Polygon2D[] {
	return linesInItsSpace(member).map((line) =>
		line.transformed(member.toView).flattened().transformed(placement),
	);
}

function linesInItsSpace(member: SceneMember): Polygon3D[] {
	const { primitive } = member;
	if (primitive.type === 'lathe') return linesOfALathe(primitive);
	if (primitive.type === 'sphere') return linesOfASphere(primitive);
	return edgesOf(member);
}

export function linesOfASphere(primitive: SolidPrimitive): Polygon3D[] {
	const { around, down } = piecesOf(primitive);
	const meridians = Math.min(around, 8);
	const bands = Math.min(down, 6);
	return [
		...Array.from({ length: meridians }, (_, at) =>
			meridianOf(Math.round((at * around) / meridians), around, down),
		),
		...Array.from({ length: bands - 1 }, (_, at) =>
			ringOf(Math.round(((at + 1) * down) / bands), around, down),
		),
	];
}

// --- Turned bodies

const EIGHTH = Math.PI / 4;
const MOST_RINGS = 6;

/** The lids, the outline at each eighth of the turn, and how its ends and its farthest points travel. */
export function linesOfALathe(primitive: SolidPrimitive): Polygon3D[] {
	const slices = latheSlices(primitive);
	const sections = slices.filter(({ kind }) => kind === 'regular');
	if (!sections.length) return [];
	const allRound = turnsAllRound(primitive);
	const eighths = Math.max(1, Math.round(Math.abs(primitive.rotation ?? 0) / EIGHTH));
	const lids = slices.filter(({ kind }) => kind !== 'regular');
	return [
		...[...lids, ...profilesOf(sections, eighths, allRound)].flatMap(({ outline }) => outline.polygons),
		...ringsOf(sections, allRound),
	];
}

function profilesOf(sections: readonly Slice[], eighths: number, allRound: boolean): Slice[] {
	const count = sections.length;
	if (allRound) {
		const profiles = Math.min(count, eighths);
		return Array.from({ length: profiles }, (_, at) => sections[Math.round((at * count) / profiles) % count]);
	}
	const steps = Math.min(count - 1, eighths);
	return Array.from(
		{ length: steps + 1 },
		(_, at) => sections[steps ? Math.round((at * (count - 1)) / steps) : 0],
	);
}

/** A ring around an end or point that lies on the axis is none. */
function ringsOf(sections: readonly Slice[], allRound: boolean): Polygon3D[] {
	const { polygons } = sections[0].outline;
	const ends = polygons.map(({ points, closed }) => (closed || !points.length ? [] : [0, points.length - 1]));
	const extremes = polygons.flatMap(({ points }, polygon) =>
		extremesOf(points)
			.filter((point) => !ends[polygon].includes(point))
			.map((point) => [polygon, point]),
	);
	return [
		...ends.flatMap((points, polygon) => points.map((point) => [polygon, point])),
		...extremes.slice(0, MOST_RINGS),
	]
		.map(([polygon, point]) => lineThrough(sections, polygon, point, allRound))
		.filter((ring) => ring.longestEdge() > 1e-9);
}

/** The lowest and the highest point, the farthest from the axis and the nearest, each of them once. */
function extremesOf(points: readonly Point3D[]): number[] {
	if (!points.length) return [];
	const firstLeast = (measure: (point: Point3D) => number) =>
		points.reduce((least, point, at) => (measure(point) < measure(points[least]) ? at : least), 0);
	const distance = ({ x, z }: Point3D) => Math.hypot(x, z);
	const found = [
		firstLeast(({ y }) => y),
		firstLeast(({ y }) => -y),
		firstLeast((point) => -distance(point)),
		firstLeast(distance),
	];
	return [...new Set(found)];
}
