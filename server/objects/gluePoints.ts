/** The points of an object to which people tie connectors: added, moved, anchored, given ways out and deleted. */

import type { GluePoint } from '../../src/geometry/connectors/ConnectorRouting';
import {
	deleteObjectGluePoint,
	insertObjectGluePoint,
	setObjectGluePoint,
	setObjectGluePointAnchor,
	setObjectGluePointWayOut,
} from '../../src/protocol/objects/handles';
import { type MessageHandler, on } from '../messages/handler';
import { changeByHandle } from './changeByHandle';
import type { ObjectsView } from './ObjectsView';

/**
 * Moving, anchoring, redirecting and deleting all go through here: `changed` returns what takes
 * the point's place, or undefined to remove it.
 */
function changePoint(
	view: ObjectsView,
	{ id, glue }: { id: number; glue: number },
	changed: (point: GluePoint) => GluePoint | undefined,
): void {
	changeByHandle(view, id, ({ fields: { gluePoints = [] } }) => {
		// Points marked as coming from the shape are passed over, even where the number matches.
		const point = gluePoints.find((each) => each.id === glue && !each.fromTheShape);
		if (!point) return undefined;
		const now = changed(point);
		// Compared by identity, so the other points stay as they are and in order; an undefined
		// result becomes an empty array, which flatMap drops.
		return { gluePoints: gluePoints.flatMap((each) => (each === point ? (now ?? []) : [each])) };
	});
}

export const gluePointMessages: MessageHandler[] = [
	on(insertObjectGluePoint, (view: ObjectsView, { id, glue, x, y }) =>
		changeByHandle(view, id, ({ fields: { gluePoints = [] } }) => {
			// Somebody else may have taken the number since.
			const isTaken = gluePoints.some((point) => point.id === glue);
			// With 1, 2 and 5 there and 2 asked for, the new point gets 6. Points without an id
			// count as 0.
			const free = isTaken ? Math.max(...gluePoints.map((point) => point.id ?? 0)) + 1 : glue;
			return { gluePoints: [...gluePoints, { id: free, x, y }] };
		}),
	),
	on(setObjectGluePoint, (view: ObjectsView, { x, y, ...which }) =>
		changePoint(view, which, (point) => ({ ...point, x, y })),
	),
	on(setObjectGluePointAnchor, (view: ObjectsView, { anchor, ...which }) =>
		changePoint(view, which, ({ id, x, y, wayOut }) => {
			// Built from four fields only, so an earlier anchor is gone and with 'none' the point
			// scales with its object again.
			const place = { id, x, y, wayOut };
			if (anchor === 'none') return place;
			// Undefined when the anchor names neither side, which anchorOf takes as the middle,
			// 0.5.
			const fromAcross = /left|right/.exec(anchor)?.[0];
			const fromDown = /top|bottom/.exec(anchor)?.[0];
			return { ...place, keepsItsDistance: true, fromAcross, fromDown };
		}),
	),
	on(setObjectGluePointWayOut, (view: ObjectsView, { way, ...which }) =>
		changePoint(view, which, (point) => ({ ...point, wayOut: way === 'smart' ? undefined : way })),
	),
	on(deleteObjectGluePoint, (view: ObjectsView, which) => changePoint(view, which, () => undefined)),
];
