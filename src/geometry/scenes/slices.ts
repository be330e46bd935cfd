/**
 * Bodies that are drawn out of an outline, or turned about the y axis, as a row of cuts through them: from one end to
 * the other, with a lid before the first and behind the last where the ends are closed. All cuts of a body have the same
 * number of points. Each step is the engine's, so that corners fall on those of its pictures.
 */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix2D } from '../Matrix2D';
import { Matrix3D } from '../Matrix3D';
import { Polygon2D } from '../polygons/Polygon2D';
import { PolyPolygon2D, type PolyPolygon3D } from '../polygons/polyPolygons';

export interface Slice {
	/** "front" and "back" are lids. */
	readonly kind: 'front' | 'regular' | 'back';
	readonly outline: PolyPolygon3D;
}

const NOTHING = 1e-12;
const ALMOST = 1e-9;
const FULL_TURN = 2 * Math.PI;

export function slice(kind: Slice['kind'], outline: PolyPolygon2D, place: Matrix3D): Slice {
	return { kind, outline: outline.inSpace(place) };
}

/** From the front, at the depth, to the back at 0. */
export function extrudeSlices(primitive: SolidPrimitive): Slice[] {
	const { depth = 0, diagonal = 0, characterMode = false, closeFront, closeBack } = primitive;
	const outline = outlineOf2D(primitive);
	const { IDENTITY } = Matrix3D;
	if (Math.abs(depth) <= NOTHING) return [slice('regular', outline, IDENTITY)];

	const at = (z: number) => Matrix3D.translation(0, 0, z);
	const offset = depth * diagonal * 0.5;
	const slices: Slice[] = [];

	const front = scaled(outline, backScaleOf(primitive));
	if (closeFront) {
		const { body, lid } = withTheBevel(front, offset, characterMode);
		slices.push(slice('front', lid, at(depth)), slice('regular', body, at(depth - offset)));
	} else slices.push(slice('regular', front, at(depth)));

	if (closeBack) {
		const { body, lid } = withTheBevel(outline, offset, characterMode);
		slices.push(slice('regular', body, at(offset)), slice('back', lid, IDENTITY));
	} else slices.push(slice('regular', outline, IDENTITY));
	return slices;
}

/** From the start of the turn to its end. One that goes all round has no ends: its last slice joins the first. */
export function latheSlices(primitive: SolidPrimitive): Slice[] {
	const { rotation = 0, horizontalSegments: steps, diagonal = 0, characterMode = false } = primitive;
	const outline = outlineOf2D(primitive);
	const { IDENTITY } = Matrix3D;
	if (Math.abs(rotation) <= NOTHING || !steps) return [slice('regular', outline, IDENTITY)];

	const allRound = turnsAllRound(primitive);
	const scale = backScaleOf(primitive);
	const { minX, maxX } = outline.range();
	const offset = ((((minX + maxX) / 2) * rotation) / 12) * diagonal;
	const slices: Slice[] = [];

	let front = outline;
	if (primitive.closeFront && !allRound) {
		const { body, lid } = withTheBevel(outline, offset, characterMode);
		slices.push(slice('front', lid, Matrix3D.translation(0, 0, offset)));
		front = body;
	}
	let back = scaled(outline, scale);
	let backLid: Slice | undefined;
	if (primitive.closeBack && !allRound) {
		const { body, lid } = withTheBevel(back, offset, characterMode);
		const place = Matrix3D.translation(0, 0, -offset).then(Matrix3D.turnAboutY(rotation));
		backLid = slice('back', lid, place);
		back = body;
	}

	if (!allRound) slices.push(slice('regular', front, IDENTITY));
	for (let step = 1; step <= steps; step++) {
		const cut = scale === 1 ? front : front.interpolated(back, step / steps);
		slices.push(slice('regular', cut, Matrix3D.turnAboutY((rotation * step) / steps)));
	}
	if (backLid) slices.push(backLid);
	return slices;
}

/** Cuts the edges of a closed end off: the lid is smaller, or the body larger, than the outline. */
export function withTheBevel(
	outline: PolyPolygon2D,
	width: number,
	characters: boolean,
): { lid: PolyPolygon2D; body: PolyPolygon2D } {
	if (!(width > NOTHING)) return { lid: outline, body: outline };
	if (!characters) return { lid: outline.grownInNormalDirection(-width), body: outline };
	// The strokes of letters are too narrow to shrink: they grow, and all of it is scaled down again.
	const grown = outline.grownInNormalDirection(width);
	const [from, to] = [grown.range(), outline.range()];
	const back = Matrix2D.IDENTITY.translate(-from.minX, -from.minY)
		.scale(shareOf(to.width, from.width), shareOf(to.height, from.height))
		.translate(to.minX, to.minY);
	return { lid: outline.transformed(back), body: grown.transformed(back) };
}

export function backScaleOf({ backScale = 1 }: SolidPrimitive): number {
	if (Math.abs(backScale - 1) <= ALMOST) return 1;
	return Math.abs(backScale) <= NOTHING ? 0.000001 : backScale;
}

export function turnsAllRound(primitive: SolidPrimitive): boolean {
	const { horizontalSegments, rotation = 0 } = primitive;
	return backScaleOf(primitive) === 1 && !!horizontalSegments && Math.abs(rotation - FULL_TURN) <= ALMOST;
}

export function outlineOf2D({ outline = [] }: SolidPrimitive): PolyPolygon2D {
	return new PolyPolygon2D(outline.map(({ points = [], closed }) => Polygon2D.fromFlat(points, closed)));
}

function scaled(outline: PolyPolygon2D, scale: number): PolyPolygon2D {
	return scale === 1 ? outline : outline.scaledOnTheCenter(scale);
}

function shareOf(length: number, whole: number): number {
	return Math.abs(whole) <= NOTHING ? 1 : length / whole;
}
