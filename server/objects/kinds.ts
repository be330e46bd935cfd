/** What is drawn of an object, by its kind, as primitives in twips of the page. */

import type { Range2D } from '../../src/geometry/Range2D';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { Primitive } from '../../src/protocol/vectors/primitives';
import type { SlideLayout } from '../slides/SlideLayout';
import { drawnTailOf } from './captions';
import type { ObjectFields } from './fields';
import { chartOf } from './kinds/charts';
import { connectorOf, type FindTied } from './kinds/connectors';
import { controlOf } from './kinds/controls';
import { rangeWithEffects, withEffects } from './kinds/effects';
import { fillOf } from './kinds/fills';
import { lineOf } from './kinds/lines';
import { measurementOf } from './kinds/measurements';
import { mediaOf } from './kinds/media';
import { pictureOf } from './kinds/pictures';
import { sceneOf } from './kinds/scenes';
import { tableOf } from './kinds/tables';
import { textOf } from './kinds/texts';
import { type Place, placeOf, shapeRange } from './places';

/** `entries` are the object and all that is in it, as clients get them. */
type Draw = (fields: ObjectFields, place: Place, entries: readonly VectorEntry[]) => Primitive[];

const drawShape: Draw = (fields, place) => [
	...fillOf(fields, place),
	...lineOf(fields, place),
	...drawnTailOf(fields, place.matrix),
];

/** An object of any other kind draws nothing, but what is in it shows. */
const kinds = new Map<string, Draw>(
	Object.entries({
		text: drawShape,
		shape: drawShape,
		line: (fields, place) => (fields.measurement ? measurementOf(fields) : lineOf(fields, place)),
		picture: (fields, place) => [
			...fillOf(fields, place),
			...pictureOf(fields, place),
			...lineOf(fields, place),
		],
		control: controlOf,
		// Has no place of its own.
		connector: () => [],
		media: mediaOf,
		chart: chartOf,
		// Its cells have the texts.
		table: tableOf,
		// What is in it are objects too.
		group: () => [],
		scene: sceneOf,
		// It is in the picture of its scene.
		solid: () => [],
	} satisfies Record<ObjectFields['kind'], Draw>),
);

export interface Drawn {
	/** What clients learn of it beside that. */
	more?: Partial<VectorEntry>;
	shape: readonly Primitive[];
	/** In front of it. */
	text: readonly Primitive[];
	/** All that they cover. */
	range: Range2D;
}

export function drawObject(
	fields: ObjectFields,
	layout?: SlideLayout,
	findTied?: FindTied,
	entries: readonly VectorEntry[] = [],
): Drawn | undefined {
	if (fields.kind === 'connector') return connectorOf(fields, findTied);
	const place = placeOf(fields.transform);
	if (!place) return undefined;
	const { outline, whole, range } = coveredBy(fields, place, layout);
	const shape = kinds.get(fields.kind)?.(fields, place, entries) ?? [];
	const text = textOf(fields, place, layout);
	// Letters throw a shadow where there is nothing else that could.
	const drawn = shape.length
		? { shape: withEffects(fields, place, shape, outline), text }
		: { shape, text: withEffects(fields, place, text, whole) };
	return { ...drawn, range };
}

function coveredBy(fields: ObjectFields, place: Place, layout?: SlideLayout) {
	const outline = shapeRange(fields, place.matrix);
	const letters = layout?.range;
	const whole = letters ? outline.union(place.turn ? letters.transform(place.turn) : letters) : outline;
	return { outline, whole, range: rangeWithEffects(fields, place, whole) };
}

/** What a chart covers, whatever its numbers are. */
export function rangeOfChart(fields: ObjectFields): Range2D | undefined {
	const place = placeOf(fields.transform);
	return place && coveredBy(fields, place).range;
}
