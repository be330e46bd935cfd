/** Where people take hold of selected objects, for clients that draw from tiles, and what becomes of the objects then. */

import type { ConnectorRouting } from '../../src/geometry/connectors/ConnectorRouting';
import { tieNumbered } from '../../src/geometry/connectors/ties';
import { scaledByHandle } from '../../src/geometry/handles/scaling';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import { handleKind } from '../../src/geometry/measurements/MeasurementGhost';
import type { Point } from '../../src/geometry/Point';
import type { EngineHandle, SelectionInfo } from '../../src/protocol/objects/selection';
import type { ObjectHandle } from '../../src/protocol/vectors/pages';
import { movedBy } from './editing';
import type { ObjectFields } from './fields';
import { objectAt } from './hits';
import { croppedByHandle } from './kinds/pictures';
import type { ObjectPage } from './ObjectPage';
import type { ObjectsView } from './ObjectsView';
import { adjustedTo, withHandleAt } from './ownHandles';
import type { PageObject } from './PageObject';
import { squareOf } from './places';
import { scalingHandles } from './scalingHandles';

/**
 * Strings, like the keys of scalingHandles, so that one comparison of kinds does for all handles.
 */
const TURNING = '24';
const POINT = '9';
const SHAPING = '22';
/** Pixels from the upper edge. */
const DISTANCE_OF_TURNING = 30;

interface PlacedHandle {
	object: PageObject;
	kind: string;
	/** Its number within its object, and among those that the object brings itself. */
	id: number;
	/**
	 * An index into the handles of the drawing's entry. Scaling and turning handles carry a 0 that
	 * means nothing.
	 */
	own: number;
	place: Point;
}

/** In the order in which clients number them. */
export function placeHandles(
	page: ObjectPage,
	objects: readonly PageObject[],
	twipsPerPixel: number,
): PlacedHandle[] {
	// Without a frame an object gets no handles at all, not even those of its own drawing.
	return objects.flatMap((object) => {
		const frame = frameOf(page, object);
		if (!frame) return [];
		const handles = [...scalingHandles].map(([kind, [x, y]]) => ({ kind, own: 0, place: frame.apply(x, y) }));
		if (objects.length > 1) {
			// The frame counts in heights of the object, so the distance is divided by its height:
			// at 15 twips a pixel, 30 pixels are 450 twips, and on an object 900 high the handle
			// sits at -0.5. A height of 0 is replaced by 1 to keep the division finite.
			const above = (DISTANCE_OF_TURNING * twipsPerPixel) / (frame.lengthOfYAxis() || 1);
			handles.push({ kind: TURNING, own: 0, place: frame.apply(0.5, -above) });
		}
		for (const [own, handle] of (object.drawing.entry.handles ?? []).entries()) {
			const { x, y } = handle;
			// These are in coordinates of the page already, so the frame must not be applied to
			// them.
			handles.push({ kind: kindForTiles(handle), own, place: Matrix2D.IDENTITY.apply(x, y) });
		}
		return handles.map((handle, id) => ({ ...handle, object, id }));
	});
}

/** Those of a dimension line look like the ends of a line, and like what bends a shape. */
function kindForTiles({ kind, at = 0 }: ObjectHandle): string {
	if (kind !== handleKind) return String(kind);
	return at === 2 || at === 3 ? POINT : SHAPING;
}

/** The unit square onto the object as it is turned, but never mirrored: a handle's name says where people see it. */
function frameOf(page: ObjectPage, object: PageObject): Matrix2D | undefined {
	// An object without a square of its own gets the upright box that the page finds for it.
	const own = squareOf(object);
	const box = own ? undefined : page.boxOf([object]);
	const matrix = own ?? (box && Matrix2D.fromRange(box));
	if (!matrix) return undefined;
	const { a, b, c, d, e, f } = matrix;
	if (a * d - b * c >= 0) return matrix;
	// Turns one axis round and moves the origin to its other end, so the same area is covered.
	// With a = -100, d = 50 and e = 300, a becomes 100 and e 200.
	return a < 0 ? new Matrix2D(-a, -b, c, d, e + a, f + b) : new Matrix2D(a, b, -c, -d, e + c, f + d);
}

export function reportHandles(handles: readonly PlacedHandle[]): NonNullable<SelectionInfo['handles']> {
	const objects = new Map<PageObject, number>();
	// Objects are numbered by their first handle. Unlike `id`, which starts anew with each object,
	// `index` below runs through all handles.
	for (const { object } of handles) if (!objects.has(object)) objects.set(object, objects.size);
	const kinds: Record<string, Record<string, EngineHandle[]>> = {};
	for (const [index, { object, kind, id, place }] of handles.entries()) {
		const numbers = objects.size > 1 ? { objectIndex: objects.get(object), index } : {};
		const group = scalingHandles.has(kind)
			? 'rectangle'
			: kind === TURNING
				? 'rotate'
				: kind === POINT
					? 'poly'
					: 'custom';
		kinds[group] ??= {};
		kinds[group][kind] ??= [];
		kinds[group][kind].push({
			id,
			kind,
			point: { x: Math.round(place.x), y: Math.round(place.y) },
			...numbers,
		});
	}
	return { kinds };
}

/** What becomes of objects when a handle is taken somewhere. */
export function changesByHandle(
	view: ObjectsView,
	page: ObjectPage,
	{ object, kind, own, place }: PlacedHandle,
	to: { x: number; y: number },
): [PageObject, Partial<ObjectFields>][] {
	const frame = frameOf(page, object);
	const unit = scalingHandles.get(kind);
	// Has to come before scaling, as cropping uses the same handles.
	if (unit && view.objectSelection.isCropping) {
		const change = croppedByHandle(object.fields, place, to);
		return change ? [[object, change]] : [];
	}
	if (frame && unit) {
		const change = scaledByHandle(frame, { x: unit[0], y: unit[1] }, to, { least: 1 });
		return change ? movedBy(page, [object], change) : [];
	}
	if (frame && kind === TURNING) {
		const { x, y } = frame.apply(0.5, 0.5);
		// The angle between where the handle was and where it is now, seen from the middle: from
		// straight above (-90°) to straight right (0°) is a quarter turn clockwise, as y grows
		// downwards.
		const angle = Math.atan2(to.y - y, to.x - x) - Math.atan2(place.y - y, place.x - x);
		return movedBy(page, [object], Matrix2D.IDENTITY.rotateAround(x, y, angle));
	}
	const { fields, drawing } = object;
	// `own` must still fit the current drawing, since the handle is looked up there anew.
	const handle = drawing.entry.handles![own];
	// Goes by the kind in the entry, not by the one that kindForTiles made of it. The first two
	// handles of a connector are its start and its end.
	const change =
		handle.kind === Number(SHAPING)
			? adjustedTo(fields, own, to)
			: fields.routing && own < 2
				? withConnectorEnd(view, object, fields.routing, own === 0, to)
				: withHandleAt(page, object, handle, to);
	return change ? [[object, change]] : [];
}

/** It takes hold of the object that lies there. */
function withConnectorEnd(
	view: ObjectsView,
	connector: PageObject,
	routing: ConnectorRouting,
	isStart: boolean,
	to: { x: number; y: number },
): Partial<ObjectFields> {
	// The connector itself is left out, or its end could be tied to the line being dragged.
	const target = objectAt(view, to.x, to.y, connector);
	// Over the page's own text, or an object without a transform, the end stays loose.
	const tiedTo = target?.fields.transform && target !== view.objectPage?.ownText ? target.id : undefined;
	// `to` is spread last, so the end lies where it was dropped, tied or not. A loose end also
	// sets its tied id to undefined, which overrides the former one when the change is spread over
	// the fields.
	const tie = { ...(tiedTo === undefined ? {} : tieNumbered(-1)), ...to };
	return isStart
		? { routing: { ...routing, tieAtStart: tie }, tiedToAtStart: tiedTo }
		: { routing: { ...routing, tieAtEnd: tie }, tiedToAtEnd: tiedTo };
}
