/**
 * Drawing objects of sheets on the tiles. The server measures them in print twips from the cell that they are tied to. On
 * the tiles each column and row is a whole number of pixels: both edges of an object go where its cells have them, and
 * what is between is stretched.
 */

import type { SheetDimension } from '../../geometry/sheet/SheetDimension';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { MatrixValues, Transform } from '../../protocol/vectors/primitives';
import type { SheetObject } from '../../protocol/vectors/sheets';

/** Takes a point to (`scaleX` · x + `moveX`, `scaleY` · y + `moveY`). */
export interface ObjectPlacing {
	scaleX: number;
	scaleY: number;
	moveX: number;
	moveY: number;
}

export const tavloIdentityPlacing: ObjectPlacing = { scaleX: 1, scaleY: 1, moveX: 0, moveY: 0 };

const layerIds = new Map([
	['front', 0],
	['back', 1],
]);

/** As the engine numbers the drawing layers of sheets. */
export const tavloLayerId = (layer?: string | number): number => layerIds.get(String(layer)) ?? 2;

export type TwipsMap = (position: number) => number;

/** From print twips to those of the tiles. What lies behind the sheet's end keeps its distance from that. */
export function tavloTwipsMap(
	dimension: Pick<SheetDimension, 'getSize' | 'getTileTwipsPosFromPrint'>,
): TwipsMap {
	const [printed, onTiles] = [dimension.getSize('printtwips'), dimension.getSize('tiletwips')];
	const known = new Map<number, number>();
	return (position) => {
		if (position <= 0) return position;
		if (position >= printed) return onTiles + position - printed;
		const place = known.get(position) ?? dimension.getTileTwipsPosFromPrint(position);
		known.set(position, place);
		return place;
	};
}

/** One axis of an object's box, which begins at `start` from its cell. `direction` is -1 where that runs to the left. */
export function fitAxis(
	map: TwipsMap,
	anchor: number,
	start = 0,
	extent = 0,
	direction = 1,
): { scale: number; move: number } {
	const near = map(anchor + start);
	const scale = extent < 1 ? direction : (map(anchor + start + extent) - near) / extent;
	return { scale, move: near - scale * start };
}

export function tavloPlacedMatrix(
	{ scaleX, scaleY, moveX, moveY }: ObjectPlacing,
	[a, b, c, d, e, f]: MatrixValues,
): MatrixValues {
	return [scaleX * a, scaleY * b, scaleX * c, scaleY * d, scaleX * e + moveX, scaleY * f + moveY];
}

/** The object with all its places on the tiles. Its primitives stay as they are, below one transform. */
export function tavloPlacedObject(content: SheetObject, placing: ObjectPlacing): Omit<VectorEntry, 'id'> {
	const placed = { ...content, layer: tavloLayerId(content.layer) };
	const { scaleX, scaleY, moveX, moveY } = placing;
	if (isSamePlacing(placing, tavloIdentityPlacing)) return placed;
	const toX = (x: number) => scaleX * x + moveX;
	const toY = (y: number) => scaleY * y + moveY;
	const { x, y, width, height, transform, handles, path, routing, primitives = [] } = content;
	// Flipped, the right edge of the box becomes its left one.
	if (x !== undefined) placed.x = toX(scaleX < 0 ? x + (width ?? 0) : x);
	if (y !== undefined) placed.y = toY(y);
	if (width !== undefined) placed.width = width * Math.abs(scaleX);
	if (height !== undefined) placed.height = height * scaleY;
	if (transform && transform.length >= 6) placed.transform = tavloPlacedMatrix(placing, transform);
	const placePoint = <Point extends object>(point: Point): Point =>
		Object.fromEntries(
			Object.entries(point).map(([name, value]) => {
				if (typeof value !== 'number') return [name, value];
				if (name === 'x' || name.endsWith('X')) return [name, toX(value)];
				return [name, name === 'y' || name.endsWith('Y') ? toY(value) : value];
			}),
		) as Point;
	if (handles) placed.handles = handles.map(placePoint);
	if (path) placed.path = path.map((polygon) => ({ ...polygon, points: polygon.points.map(placePoint) }));
	if (routing) {
		const { tieAtStart, tieAtEnd } = routing;
		placed.routing = {
			...routing,
			...(tieAtStart && { tieAtStart: placePoint(tieAtStart) }),
			...(tieAtEnd && { tieAtEnd: placePoint(tieAtEnd) }),
		};
	}
	const matrix: MatrixValues = [scaleX, 0, 0, scaleY, moveX, moveY];
	placed.primitives = [{ type: 'transform', matrix, children: primitives } as Transform];
	return placed;
}

export function isSamePlacing(a: ObjectPlacing, b: ObjectPlacing): boolean {
	return a.scaleX === b.scaleX && a.scaleY === b.scaleY && a.moveX === b.moveX && a.moveY === b.moveY;
}
