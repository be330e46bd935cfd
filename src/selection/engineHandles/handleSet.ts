/** What the server reports for people to take hold of, in its order: which objects there are, and where their handles stand. */

import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { XY } from '../../geometry/XY';
import type { EngineHandle, SelectionInfo } from '../../protocol/objects/selection';

/** The server's handles have its kinds; the others are made here. */
export const ROTATION = 'ShapeRotationHandle';
export const DIAGRAM = 'DiagramHandle';
export const GLUE_POINT = 'GluePoint';

export interface HandleInfo {
	kind: string;
	id?: number | string;
	/** Where several objects are selected: its place among all handles, and the server's number of its object. */
	index?: number;
	objectIndex?: number;
	name?: string;
	/** Which of the squares below it belongs to. */
	objectNumber?: number;
}

export interface HandleRecord {
	info: HandleInfo;
	/** Its middle, in twips as the tiles show them. */
	point: XY;
}

export interface HandleSet {
	handles: readonly HandleRecord[];
	/** Of each object that can be sized, the unit square onto its frame. */
	squares: readonly Matrix2D[];
	/** 0 where the report gives its objects no numbers, as for a single one. */
	selectedObjectCount: number;
}

/** Those that size an object, from its upper left corner to its lower right one. */
const SCALING = ['1', '2', '3', '4', '5', '6', '7', '8'];

export const isScaling = ({ kind }: HandleInfo): boolean => SCALING.includes(kind);

/** CSS pixels between an object and the handle that turns it. */
const DISTANCE_OF_TURNING = 30;

interface Placing {
	/** From twips as printed to those of the tiles. */
	toTiles?: (point: XY) => XY;
	isSizable?: boolean;
	isTurnable?: boolean;
}

export function readHandles(
	info: SelectionInfo | undefined,
	{ toTiles = (point) => point, isSizable = true, isTurnable = true }: Placing = {},
): HandleSet {
	const kinds = info?.handles?.kinds ?? {};
	let unreadable = 0;
	const placed = (handle: HandleInfo, point: unknown, place = toTiles): HandleRecord[] => {
		const { x, y } = (point ?? {}) as { x?: unknown; y?: unknown };
		const [left, top] = [x, y].map((value) => Number.parseInt(String(value), 10));
		if (Number.isFinite(left) && Number.isFinite(top))
			return [{ info: handle, point: place({ x: left, y: top }) }];
		unreadable++;
		return [];
	};
	const listed = (group: string, kind: string) =>
		listOf<EngineHandle>(kinds[group]?.[kind]).flatMap((entry) => {
			const objectIndex = entry?.objectIndex === undefined ? undefined : Number(entry.objectIndex);
			return placed({ ...entry, kind, objectIndex }, entry?.point);
		});

	const objects = new Map<number, HandleRecord[]>();
	for (const kind of SCALING) {
		for (const handle of listed('rectangle', kind)) {
			const object = handle.info.objectIndex ?? 0;
			objects.set(object, [...(objects.get(object) ?? []), handle]);
		}
	}
	const complete = [...objects]
		.sort(([one], [other]) => one - other)
		.flatMap(([, handles]) => (handles.length === SCALING.length ? [handles] : []));
	const squares = complete.map(([{ point: start }, , { point: right }, , , { point: below }]) => {
		const across = [right.x - start.x, right.y - start.y] as const;
		return new Matrix2D(...across, below.x - start.x, below.y - start.y, start.x, start.y);
	});
	const scaling = complete.flatMap((handles, objectNumber) =>
		handles.map(({ info, point }) => ({ info: { ...info, objectNumber }, point })),
	);
	const turning = listed('rotate', '24').flatMap(({ info, point }) => {
		const sized = scaling.find((handle) => handle.info.objectIndex === info.objectIndex);
		return sized ? [{ info: { ...info, kind: ROTATION, objectNumber: sized.info.objectNumber }, point }] : [];
	});
	const points = listed('poly', '9');
	// A straight line is what its two ends make of it.
	const isLine = squares.length === 1 && points.length === 2;
	const handles = [
		...(info?.isDiagram && squares.length
			? [{ info: { kind: DIAGRAM }, point: squares[0].apply(0.5, 0.5) }]
			: []),
		...(isSizable && !isLine ? scaling : []),
		...listed('anchor', '16').slice(0, 1),
		...(isTurnable ? (turning.length ? turning : squares.slice(0, 1).map(turningHandleOf)) : []),
		...listed('custom', '22'),
		...points,
		...listOf<{ gluepoints?: unknown }>(info?.GluePoints?.shapes).flatMap((shape, at) =>
			listOf<{ point?: unknown }>(shape?.gluepoints).flatMap((glue, number) =>
				placed({ kind: GLUE_POINT, id: `${at}${number}` }, glue?.point, (point) => point),
			),
		),
	];
	if (unreadable) app.console.warn(`The server reports ${unreadable} handles without a place`);
	const numbers = handles.map(({ info }) => Number(info.objectIndex ?? -1));
	return { handles, squares, selectedObjectCount: Math.max(-1, ...numbers) + 1 };
}

/** Of a single object the server reports none: it is turned by its angle. */
function turningHandleOf(square: Matrix2D): HandleRecord {
	const { x, y } = square.apply(0.5, 0);
	const up = upOf(square);
	const distance = DISTANCE_OF_TURNING * app.dpiScale * app.pixelsToTwips;
	return {
		info: { kind: ROTATION, objectNumber: 0 },
		point: { x: x + up.x * distance, y: y + up.y * distance },
	};
}

/** The way from the middle of an object to its upper side. A line has only one that is across it. */
export function upOf({ a, b, c, d }: Matrix2D): XY {
	const [x, y] = Math.hypot(c, d) >= 1 ? [-c, -d] : [b, -a];
	const length = Math.hypot(x, y) || 1;
	return { x: x / length, y: y / length };
}

/** What the server sends may have holes. */
const listOf = <Entry>(value: unknown): (Entry | null)[] => (Array.isArray(value) ? value : []);
