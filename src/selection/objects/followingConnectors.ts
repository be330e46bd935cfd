/** Connectors find their way anew when something that they hold on to is moved, before the server has told how they run. */

import type { VectorPartData } from '../../app/vector/VectorPartData';
import { routeWithMoved, routingThrough, tiedTo } from '../../geometry/connectors/moving';
import type { Matrix2D } from '../../geometry/Matrix2D';
import { type PathPoint, rangeOf } from '../../geometry/paths/PathGeometry';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { build } from '../../vector/previews/ConnectorLine';

/** As the server has sent those that run in another way here, by their ids. */
const sent = new Map<number, { sent: VectorEntry; laid: VectorEntry }>();

/** Those among the objects, and those that hold on to one of them. */
export function connectorsOf(data: VectorPartData, objectIds: readonly number[]): number[] {
	const moved = objectIds.filter((id) => data.objects.get(id)?.routing);
	return [...new Set([...moved, ...tiedTo(data, objectIds)])];
}

/** How they look while the objects with these ids stand elsewhere. */
export function connectorsWhileMoved(
	data: VectorPartData,
	objectIds: readonly number[],
	change: Matrix2D,
): Primitive[] {
	const moved = new Set(objectIds);
	return connectorsOf(data, objectIds).flatMap((id) => {
		const connector = data.objects.get(id)!;
		return build(routeWithMoved(data, connector, moved, change) ?? [], connector.line, connector.shadow)
			.primitives;
	});
}

/** Its free ends go along; the others stay with their objects. */
export function movedConnector(connector: VectorEntry, change: Matrix2D): VectorEntry {
	return { ...connector, routing: routingThrough(connector.routing!, change) };
}

/** Nothing for a run without points. */
export function laidAlong(connector: VectorEntry, run: readonly PathPoint[]): VectorEntry | undefined {
	const { primitives, bounds } = build(run, connector.line, connector.shadow);
	if (!bounds) return undefined;
	const [left, top, right, bottom] = bounds;
	const { minX, minY, width, height } = rangeOf([{ points: [...run] }]);
	return {
		...connector,
		primitives,
		transform: [Math.max(width, 1), 0, 0, Math.max(height, 1), minX, minY],
		x: left,
		y: top,
		width: right - left,
		height: bottom - top,
	};
}

/** The objects with these ids are where they are to be shown. */
export function layTheConnectors(data: VectorPartData, objectIds: readonly number[]): void {
	for (const id of connectorsOf(data, objectIds)) {
		const connector = data.objects.get(id)!;
		const run = routeWithMoved(data, connector, new Set());
		const laid = run && laidAlong(connector, run);
		if (!laid) continue;
		data.objects.set(id, laid);
		const known = sent.get(id);
		sent.set(id, { sent: known?.laid === connector ? known.sent : connector, laid });
	}
}

/** On a page that is given they run again as the server has last told. */
export function forgetTheConnectors(data?: VectorPartData): void {
	for (const [id, { sent: before, laid }] of sent) {
		if (data?.objects.get(id) === laid) data.objects.set(id, before);
	}
	sent.clear();
}
