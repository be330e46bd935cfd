/** Where the ends of connectors can hold on to an object: its glue points, and the middles of its sides. */

import { app } from '../../core/app';
import type { ConnectorTie } from '../../geometry/connectors/ConnectorRouting';
import { nodeOfTheTied, tiePoint } from '../../geometry/connectors/ties';
import type { Point } from '../../geometry/Point';
import type { XY } from '../../geometry/XY';
import { HandleLook } from '../handles/HandleLook';
import { isAConnector } from '../handles/permissions';
import { objectIdsAt } from '../objects/hits';
import { currentPart, objectOf } from '../objects/page';

export interface ObjectTie {
	objectId: number;
	tie: ConnectorTie;
	/** Nothing where the object chooses the side itself. */
	point?: Point;
}

/** CSS pixels from the mouse to a place that it takes. */
const REACH = 12;

const SIDES = [0, 1, 2, 3];

/** The object in front that an end can hold on to there. Connectors hold on to no others, nor to themselves. */
export function tieTargetAt({ x, y }: XY, excluded?: number): number | undefined {
	const canHold = (id: number) => id !== excluded && objectOf(id)?.transform && !isAConnector(id);
	return objectIdsAt(x, y).find(canHold);
}

/** Beside its places an end holds on to the object as a whole, wherever the best way leaves it. */
export function tieOn(objectId: number, at: XY): ObjectTie | undefined {
	const places = placesOf(objectId);
	if (!places.length) return undefined;
	const [nearest] = places.sort((a, b) => a.point.distanceTo(at) - b.point.distanceTo(at));
	const reach = REACH * app.dpiScale * app.pixelsToTwips;
	return nearest.point.distanceTo(at) <= reach ? nearest : { objectId, tie: { bestVertex: true } };
}

/** `lit` is the one that the mouse takes. The context's unit is a twip. */
export function paintTargets(context: CanvasRenderingContext2D, objectId: number, lit?: XY): void {
	context.setLineDash([]);
	for (const { point } of placesOf(objectId)) {
		const isLit = point.equals(lit ?? { x: Number.NaN, y: Number.NaN });
		context.save();
		context.translate(point.x, point.y);
		context.scale(app.pixelsToTwips, app.pixelsToTwips);
		context.beginPath();
		const colour = HandleLook.lay(context, 'tiePoint', isLit ? HandleLook.largerBy() : 0);
		context.fillStyle = isLit ? colour : '#ffffff';
		context.strokeStyle = colour;
		context.lineWidth = app.roundedDpiScale;
		context.fill();
		context.stroke();
		context.restore();
	}
}

function placesOf(objectId: number): Required<ObjectTie>[] {
	const data = currentPart();
	const node = data && nodeOfTheTied(data, objectId);
	if (!node) return [];
	const ties: ConnectorTie[] = [
		...SIDES.map((point) => ({ autoVertex: true, point })),
		...node.gluePoints.flatMap(({ id }) => (id === undefined ? [] : [{ point: id }])),
	];
	return ties.flatMap((tie) => {
		const place = tiePoint(node, tie, tie.point!);
		return place ? [{ objectId, tie, point: place.point }] : [];
	});
}
