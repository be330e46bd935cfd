/** Where the ends of a connector hold on to their objects, and which ways they may leave there. */

import type { VectorEntry } from '../../protocol/vectors/pages';
import { Matrix2D } from '../Matrix2D';
import { Point } from '../Point';
import { Range2D } from '../Range2D';
import type { XY } from '../XY';
import type { ConnectorNode, ConnectorTie } from './ConnectorRouting';

/** The ways out that an end allows, as bits. */
export const Escape = {
	/** It follows from where the point lies on its object. */
	Smart: 0,
	Left: 1,
	Right: 2,
	Horizontal: 3,
	Top: 4,
	Bottom: 8,
	Vertical: 12,
	All: 15,
} as const;

const directions = new Map<string | undefined, number>([
	['left', Escape.Left],
	['right', Escape.Right],
	['top', Escape.Top],
	['bottom', Escape.Bottom],
	['horizontal', Escape.Horizontal],
	['vertical', Escape.Vertical],
]);

export interface TiePoint {
	point: Point;
	waysOut: number;
}

/** Twips that make no difference. */
const TOLERANCE = 3;

const unitSquare = new Range2D(0, 0, 1, 1);

export function nodeOf(object: VectorEntry | undefined): ConnectorNode | undefined {
	const transform = Matrix2D.fromArray(object?.transform);
	if (!object || !transform) return undefined;
	const { x, y, width = 0, height = 0, gluePoints = [], sideGluePoints = [] } = object;
	const snap = unitSquare.transform(transform);
	const bound = x === undefined || y === undefined ? snap : new Range2D(x, y, x + width, y + height);
	return { transform, snap, bound, gluePoints, sideGluePoints };
}

/** Of the object with that id on a page. */
export function nodeOfTheTied(
	{ objects }: { readonly objects: ReadonlyMap<number, VectorEntry> },
	objectId: number | undefined,
): ConnectorNode | undefined {
	return objectId === undefined ? undefined : nodeOf(objects.get(objectId));
}

/** Nothing where the object has no such glue point. */
export function tiePoint(node: ConnectorNode, tie: ConnectorTie, number: number): TiePoint | undefined {
	const { transform, snap, bound, gluePoints, sideGluePoints } = node;
	if (tie.autoVertex) {
		const given = sideGluePoints[number];
		const point = given ? transform.apply(given.x, given.y) : sideMiddle(snap, number);
		return { point, waysOut: Escape.Smart };
	}
	if (tie.autoCorner) {
		const x = number === 1 || number === 2 ? bound.maxX : bound.minX;
		const y = number === 0 || number === 1 ? bound.minY : bound.maxY;
		return { point: new Point(x, y), waysOut: Escape.Smart };
	}
	const glue = gluePoints.find(({ id }) => id === number);
	return glue && { point: transform.apply(glue.x, glue.y), waysOut: escapeOf(glue.wayOut) };
}

function sideMiddle(range: Range2D, side: number): Point {
	if (side === 0) return new Point(range.centerX, range.minY);
	if (side === 2) return new Point(range.centerX, range.maxY);
	return new Point(side === 1 ? range.maxX : range.minX, range.centerY);
}

export function escapeOf(wayOut: string | undefined): number {
	return directions.get(wayOut) ?? Escape.Smart;
}

/** To the nearest side; to several where they are equally near. */
export function escapeAngleOf(node: ConnectorNode | undefined, point: XY): number {
	if (!node) return Escape.All;
	const { minX, minY, maxX, maxY } = node.snap;
	const [left, top, right, bottom] = [point.x - minX, point.y - minY, maxX - point.x, maxY - point.y];
	const isSame = (a: number, b: number) => Math.abs(a - b) < TOLERANCE;
	const isInMiddleAcross = isSame(left, right);
	const isInMiddleDown = isSame(top, bottom);
	if (isInMiddleAcross && isInMiddleDown) return Escape.All;

	const across = isInMiddleAcross ? Escape.Horizontal : left < right ? Escape.Left : Escape.Right;
	const upright = isInMiddleDown ? Escape.Vertical : top < bottom ? Escape.Top : Escape.Bottom;
	const [toSide, toTopOrBottom] = [Math.min(left, right), Math.min(top, bottom)];
	if (isSame(toSide, toTopOrBottom)) return across | upright;
	return toSide < toTopOrBottom ? across : upright;
}

/** The bit of an angle in hundredths of a degree. */
export function directionOf(angle: number): number {
	if (angle === 0) return Escape.Right;
	if (angle === 9000) return Escape.Top;
	return angle === 18000 ? Escape.Left : Escape.Bottom;
}

// --- As commands name them

/** Below 0 it is any side; glue points that people have made come behind the four sides. */
const SIDES = 4;

/** The number by which commands name what a tie holds on to. */
export function glueIndexOf({ bestVertex, autoVertex, point = 0 }: ConnectorTie): number {
	if (bestVertex) return -1;
	return autoVertex ? point : SIDES + point;
}

export function tieNumbered(glueIndex: number): ConnectorTie {
	if (glueIndex < 0) return { bestVertex: true };
	return glueIndex < SIDES ? { autoVertex: true, point: glueIndex } : { point: glueIndex - SIDES };
}
