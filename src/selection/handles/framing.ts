/** The eight handles around what is selected. */

import { app } from '../../core/app';
import { frameTurnedWith } from '../../geometry/handles/frames';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import { boxOf, boxOfAll } from '../objects/boxes';
import { standingFor, theOnesThatDraw } from '../objects/nesting';
import { holdsObjects, objectOf, transformOf } from '../objects/page';
import {
	canBeResized,
	hasHandlesOfItsOwnOnly,
	isAChartPartHeldInPlace,
	isATiedConnector,
} from './permissions';
import type { SelectionHandle } from './SelectionHandle';

/** By kind: where they stand on the unit square. */
const places = new Map<string, XY>([
	['1', { x: 0, y: 0 }],
	['2', { x: 0.5, y: 0 }],
	['3', { x: 1, y: 0 }],
	['4', { x: 0, y: 0.5 }],
	['5', { x: 1, y: 0.5 }],
	['6', { x: 0, y: 1 }],
	['7', { x: 0.5, y: 1 }],
	['8', { x: 1, y: 1 }],
]);

export const placeOfKind = (kind: string): XY | undefined => places.get(kind);

/** Those that can take the place of the kind where a change turns the object over. */
export function facing(kind: string): string[] {
	const place = places.get(kind);
	if (!place) return [kind];
	const isOneOf = (own: number, other: number) => other === own || other === 1 - own;
	return [...places].flatMap(([other, { x, y }]) =>
		isOneOf(place.x, x) && isOneOf(place.y, y) ? [other] : [],
	);
}

/** Of one object its own, turned with it; of a group that of its members, if they stand alike; else one upright box. */
export function framingMapping(objectIds: readonly number[]): Matrix2D | undefined {
	const [only, ...others] = objectIds;
	const own = others.length ? undefined : holdsObjects(only) ? turnedFrame(objectIds) : transformOf(only);
	if (own) return own;
	const boxes = objectIds.map(boxOf);
	const box = boxes.includes(undefined) ? undefined : boxOfAll(objectIds);
	return box && Matrix2D.fromRange(box);
}

/** Of several objects, or of a group, that all stand turned alike: the box around them, turned with them. */
export function turnedFrame(objectIds: readonly number[]): Matrix2D | undefined {
	return frameTurnedWith(squaresOf(objectIds));
}

const squaresOf = (objectIds: readonly number[]) =>
	theOnesThatDraw(standingFor(objectIds)).flatMap((id) => transformOf(id) ?? []);

/** Around that, upright: what the selection lines up by. What objects paint beyond their frames doesn't count. */
export function framingBox(objectIds: readonly number[]): Range2D | undefined {
	const boxes = squaresOf(objectIds).map((square) => new Range2D(0, 0, 1, 1).transform(square));
	return boxes.length ? boxes.reduce((whole, box) => whole.union(box)) : undefined;
}

export function framingOf(
	objectIds: readonly number[],
	square = framingMapping(objectIds),
): SelectionHandle[] {
	const [only, ...others] = objectIds;
	const isWithout =
		!others.length &&
		(isATiedConnector(only) || hasHandlesOfItsOwnOnly(objectOf(only)) || isAChartPartHeldInPlace(only));
	return square && !isWithout ? handlesOn(square, !canBeResized(objectIds)) : [];
}

function handlesOn(square: Matrix2D, deactivated: boolean): SelectionHandle[] {
	const pixel = app.dpiScale * app.pixelsToTwips;
	const [hasWidth, hasHeight] = [square.lengthOfXAxis() >= pixel, square.lengthOfYAxis() >= pixel];
	const across = unit(square.a, square.b);
	const down = unit(square.c, square.d);
	return [...places].flatMap(([kind, { x, y }]): SelectionHandle[] => {
		// Of a line only its ends are apart.
		if (!hasHeight && (hasWidth ? y !== 0.5 : kind !== '1')) return [];
		if (!hasWidth && hasHeight && x !== 0.5) return [];
		const place = square.apply(x, y);
		const [outX, outY] = [Math.sign(x - 0.5), Math.sign(y - 0.5)];
		const away = { x: across.x * outX + down.x * outY, y: across.y * outX + down.y * outY };
		return [
			{
				name: `${kind}.0.0`,
				kind,
				point: new SimplePoint(place.x, place.y),
				cursor: cursorAlong(away),
				awayFromItsPlace: away,
				turnedBy: Math.atan2(across.y, across.x),
				deactivated,
			},
		];
	});
}

function unit(x: number, y: number): XY {
	const length = Math.hypot(x, y) || 1;
	return { x: x / length, y: y / length };
}

const cursors = ['ew-resize', 'nwse-resize', 'ns-resize', 'nesw-resize'];

/** The one that points that way, to the nearest eighth of a turn. */
export function cursorAlong({ x, y }: XY): string {
	const eighths = Math.round(Math.atan2(y, x) / (Math.PI / 4));
	return cursors[(eighths + 8) % 4];
}

/** Of the frame that they make. */
export function middleOf(handles: readonly SelectionHandle[]): XY | undefined {
	const points = handles.filter(({ kind }) => places.has(kind)).map(({ point }) => point);
	if (!points.length) return undefined;
	const { centerX: x, centerY: y } = Range2D.fromPoints(points);
	return { x, y };
}
