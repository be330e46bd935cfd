/** A connector finds its way between its ends by itself, and follows the objects that they hold on to. */

import type { ConnectorRouting } from '../../../src/geometry/connectors/ConnectorRouting';
import { placesOfLines } from '../../../src/geometry/connectors/moving';
import { route } from '../../../src/geometry/connectors/route';
import { nodeOf } from '../../../src/geometry/connectors/ties';
import { type PathPoint, rangeOf } from '../../../src/geometry/paths/PathGeometry';
import { Range2D } from '../../../src/geometry/Range2D';
import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import { build } from '../../../src/vector/previews/ConnectorLine';
import type { ObjectFields } from '../fields';
import type { Drawn } from '../kinds';

export type FindTied = (id: number) => TiedObject | undefined;

interface TiedObject {
	readonly id: number;
	readonly isGone: boolean;
	readonly fields: ObjectFields;
	readonly drawing: { readonly entry: VectorEntry };
}

export function connectorOf(fields: ObjectFields, findTied?: FindTied): Drawn | undefined {
	const { line, shadow } = fields;
	if (!fields.routing) return undefined;
	const tied = [fields.tiedToAtStart, fields.tiedToAtEnd].map((id) => {
		const object = id === undefined ? undefined : findTied?.(id);
		// What has no place of its own has no sides.
		return object?.fields.transform && object.fields.kind !== 'connector' ? object : undefined;
	});
	const runOf = (routing: ConnectorRouting, objects: readonly (TiedObject | undefined)[]) => {
		const [start, end] = objects.map((object) => nodeOf(object?.drawing.entry));
		return route(routing, start, end) ?? [];
	};

	// Whatever else has set its run, here it is always laid out.
	const { trackUserDefined, ...given } = fields.routing;
	const whole = runOf(given, tied);
	if (!whole.length) throw new Error('its ends have no places');
	// An end whose object was removed is free, and stays where it was. The other one may then hold on elsewhere.
	const held = tied.map((object) => (object?.isGone ? undefined : object));
	const run = tied.some((object) => object?.isGone) ? runOf(withEndsOf(whole, given), held) : whole;
	const routing = withEndsOf(run, given);

	const { minX, minY, width, height } = rangeOf([{ points: run }]);
	// Straight ones have a box too, so that there is a way back from the page.
	const transform = [Math.max(width, 1), 0, 0, Math.max(height, 1), minX, minY];
	const { primitives, bounds } = build(run, line, shadow);
	return {
		shape: primitives,
		text: [],
		range: Range2D.fromArray(bounds)!,
		more: {
			transform,
			routing,
			tiedToAtStart: held[0]?.id,
			tiedToAtEnd: held[1]?.id,
			line,
			shadow,
			handles: [
				...[run[0], run.at(-1)!].map(({ x, y }, point) => ({ point, x, y })),
				...placesOfLines(routing, ...held.map((object) => nodeOf(object?.drawing.entry))),
			].map((place) => ({ kind: 9, polygon: 0, ...place })),
		},
	};
}

function withEndsOf(run: readonly PathPoint[], routing: ConnectorRouting): ConnectorRouting {
	const [start, end] = [run[0], run.at(-1)!];
	return {
		...routing,
		tieAtStart: { ...routing.tieAtStart, x: start.x, y: start.y },
		tieAtEnd: { ...routing.tieAtEnd, x: end.x, y: end.y },
	};
}
