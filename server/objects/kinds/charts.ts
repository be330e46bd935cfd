/** A bar for each value, with its label below. While somebody has the chart open, they take hold of the bars by themselves. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import { ObjectKind, type VectorEntry } from '../../../src/protocol/vectors/pages';
import type { MatrixValues, Primitive } from '../../../src/protocol/vectors/primitives';
import { SlideLayout } from '../../slides/SlideLayout';
import { TextModel } from '../../text/TextModel';
import type { ObjectFields } from '../fields';
import { type Place, placeOf, textBoxOf } from '../places';
import { fillOf } from './fills';
import { lineOf } from './lines';
import { textOf } from './texts';

const BARS = { color: '#729FCF' };
const AXIS = { color: '#808080', width: 0 };

/** Parts of the chart's size: the room above the bars, where they stand, and how much of its place each takes. */
const TOP = 0.08;
const GROUND = 0.84;
const WIDTH = 0.6;

export function chartOf(fields: ObjectFields, place: Place): Primitive[] {
	return [...surroundingsOf(fields, place), ...barsOf(fields).flatMap(drawBar)];
}

/** All but the bars. */
function surroundingsOf(fields: ObjectFields, place: Place): Primitive[] {
	const { labels = [] } = fields.chart ?? {};
	const axis: ObjectFields = { kind: 'line', line: AXIS, path: [{ points: [at(0.02), at(0.98)] }] };
	const written = labels.flatMap((label, i) => {
		const transform = inChart(fields, new Range2D(i / labels.length, GROUND, (i + 1) / labels.length, 1));
		const own = placeOf(transform);
		if (!own) return [];
		const runs = [{ text: String(label), marks: 0 }];
		const { paragraphs } = new TextModel([{ style: 'text', alignment: 'center', runs }]);
		return textOf({ kind: 'text' }, own, new SlideLayout(paragraphs, textBoxOf(transform), 'middle', 1));
	});
	return [...fillOf(fields, place), ...lineOf(fields, place), ...lineOf(axis, place), ...written];
}

const at = (x: number) => ({ x, y: GROUND });

function barsOf(fields: ObjectFields): ObjectFields[] {
	const values = fields.chart?.series[0]?.values ?? [];
	const largest = Math.max(...values.map(Number), 0) || 1;
	return values.map((value, i) => {
		const left = (i + (1 - WIDTH) / 2) / values.length;
		// One without a value can still be pressed.
		const height = Math.max(0.005, (Math.max(0, value ?? 0) / largest) * (GROUND - TOP));
		const box = new Range2D(left, GROUND - height, left + WIDTH / values.length, GROUND);
		return { kind: 'shape', fill: BARS, transform: inChart(fields, box) };
	});
}

function inChart({ transform }: ObjectFields, box: Range2D): MatrixValues | undefined {
	const matrix = Matrix2D.fromArray(transform);
	return matrix && Matrix2D.fromRange(box).then(matrix).toArray();
}

function drawBar(bar: ObjectFields): Primitive[] {
	const place = placeOf(bar.transform);
	return place ? fillOf(bar, place) : [];
}

/** As clients get an open chart: the bars are entries of their own, under these ids. */
export function entriesOfOpenChart(
	chart: VectorEntry,
	fields: ObjectFields,
	ids: readonly number[],
): VectorEntry[] {
	const place = placeOf(fields.transform);
	if (!place) return [chart];
	const { labels = [], series = [] } = fields.chart ?? {};
	const bars = barsOf(fields).map((bar, i): VectorEntry => {
		const { minX, minY, width, height } = new Range2D(0, 0, 1, 1).transform(
			Matrix2D.fromArray(bar.transform)!,
		);
		return {
			id: ids[i],
			objectKind: ObjectKind.shape,
			parent: chart.id,
			x: minX,
			y: minY,
			width,
			height,
			transform: bar.transform,
			primitives: drawBar(bar),
			chartPart: {},
			chartKeys: {
				...(i === 0 && { first: ids[0] }),
				next: ids[(i + 1) % ids.length],
				previous: ids.at(i - 1),
				text: `${labels[i] ?? i + 1}: ${series[0].values[i]}`,
			},
		};
	});
	return [{ ...chart, primitives: surroundingsOf(fields, place) }, ...bars];
}
