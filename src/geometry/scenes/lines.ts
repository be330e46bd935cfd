/** The line of a 3D object, in the object's own space. It runs along all edges that the engine gives the object's kind. */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { LineLook } from '../curves/LineLook';
import { Matrix3D } from '../Matrix3D';
import { Polygon3D } from '../polygons/Polygon3D';
import { onTheSphere, piecesOf } from './faces';
import { scaleOf, twipsPerUnit } from './scenes';
import { extrudeSlices, latheSlices, type Slice, turnsAllRound } from './slices';

export interface OwnLines {
	/** Dashes, where the line is dashed. */
	lines: Polygon3D[];
	/** Half its width; 0 is a hairline. */
	radius: number;
	look: LineLook;
}

/** Width and dashes are as long as they say at the size that the object's own transform gives it. */
export function ownLines(primitive: SolidPrimitive): OwnLines | undefined {
	if (!primitive.line) return undefined;
	const look = new LineLook(primitive.line);
	const own = Matrix3D.fromArray(primitive.transform) ?? Matrix3D.IDENTITY;
	const radius = look.width / twipsPerUnit / 2 / (scaleOf(own) || 1);
	const lines = linesOf(primitive);
	const back = look.isDashed() && own.invert();
	if (!back) return { lines, radius, look };

	const pattern = look.dashes.map((length) => length / twipsPerUnit);
	const dashes: Polygon3D[] = [];
	for (const line of lines) {
		line
			.transformed(own)
			.applyLineDashing(pattern, look.dashesLength / twipsPerUnit, (dash) =>
				dashes.push(dash.transformed(back)),
			);
	}
	return { lines: dashes, radius, look };
}

/** All edges. */
export function linesOf(primitive: SolidPrimitive): Polygon3D[] {
	switch (primitive.type) {
		case 'cube':
			return cubeLines;
		case 'sphere':
			return sphereLines(primitive);
		case 'polyPolygon':
			return (primitive.polygons ?? []).map(({ points = [], closed }) => Polygon3D.fromFlat(points, closed));
		case 'extrude':
			return linesOfTheSlices(extrudeSlices(primitive), false);
		case 'lathe':
			return linesOfTheSlices(latheSlices(primitive), turnsAllRound(primitive));
		default:
			return [];
	}
}

const cubeLines = [
	Polygon3D.fromFlat([0, 0, 1, 0, 1, 1, 1, 1, 1, 1, 0, 1]),
	Polygon3D.fromFlat([0, 0, 0, 0, 1, 0, 1, 1, 0, 1, 0, 0]),
	Polygon3D.fromFlat([0, 0, 0, 0, 0, 1], false),
	Polygon3D.fromFlat([0, 1, 0, 0, 1, 1], false),
	Polygon3D.fromFlat([1, 1, 0, 1, 1, 1], false),
	Polygon3D.fromFlat([1, 0, 0, 1, 0, 1], false),
];

function sphereLines(primitive: SolidPrimitive): Polygon3D[] {
	const { around, down } = piecesOf(primitive);
	return [
		...Array.from({ length: down - 1 }, (_, at) => ringOf(at + 1, around, down)),
		...Array.from({ length: around }, (_, piece) => meridianOf(piece, around, down)),
	];
}

export function ringOf(ring: number, around: number, down: number): Polygon3D {
	return new Polygon3D(Array.from({ length: around }, (_, piece) => onTheSphere(piece, around, ring, down)));
}

/** From pole to pole. */
export function meridianOf(piece: number, around: number, down: number): Polygon3D {
	const points = Array.from({ length: down + 1 }, (_, ring) => onTheSphere(piece, around, ring, down));
	return new Polygon3D(points, false);
}

/** Along the body through each point, then around each slice. */
function linesOfTheSlices(slices: readonly Slice[], allRound: boolean): Polygon3D[] {
	const along = (slices[0]?.outline.polygons ?? []).flatMap(({ points }, polygon) =>
		points.map((_, point) => lineThrough(slices, polygon, point, allRound)),
	);
	return [...along, ...slices.flatMap(({ outline }) => outline.polygons)];
}

/** All slices of a body have the same points. */
export function lineThrough(
	slices: readonly Slice[],
	polygon: number,
	point: number,
	closed: boolean,
): Polygon3D {
	return new Polygon3D(
		slices.map(({ outline }) => outline.polygons[polygon].points[point]),
		closed,
	);
}
