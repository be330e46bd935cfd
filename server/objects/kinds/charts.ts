/** A chart of numbers. While somebody has it open, they take hold of what stands for each number by itself. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import { ObjectKind, type VectorEntry } from '../../../src/protocol/vectors/pages';
import type { Primitive } from '../../../src/protocol/vectors/primitives';
import { withIds } from '../charts/changes';
import { type ChartPart, type DrawnChart, drawChart } from '../charts/drawing';
import { Paper } from '../charts/Paper';
import type { ObjectFields } from '../fields';
import { type Place, placeOf } from '../places';
import { fillOf } from './fills';
import { lineOf } from './lines';

export function chartOf(fields: ObjectFields, place: Place): Primitive[] {
	const { around, parts } = draw(fields, place);
	return [...around, ...parts.flatMap(drawPart)];
}

function draw(fields: ObjectFields, place: Place): DrawnChart {
	const behind = [...fillOf(fields, place), ...lineOf(fields, place)];
	if (!fields.chart) return { around: behind, parts: [] };
	const { around, parts } = drawChart(fields.chart, new Paper(place, fields.fill?.color));
	return { around: [...behind, ...around], parts };
}

function drawPart({ shape, written = [] }: ChartPart): Primitive[] {
	const place = placeOf(shape.transform);
	return place ? [...fillOf(shape, place), ...written] : [];
}

/**
 * As clients get an open chart: what stands for a number is an entry of its own. It keeps its id as long as the chart is
 * open, whatever is put in before it, and has it again after it was away; a new one gets a new id.
 */
export function entriesOfOpenChart(
	chart: VectorEntry,
	fields: ObjectFields,
	idOf: (number: string) => number,
): VectorEntry[] {
	const place = placeOf(fields.transform);
	if (!place || !fields.chart) return [chart];
	const { labels, series, rowIds, seriesIds } = withIds(fields.chart);
	const { around, parts } = draw(fields, place);
	const ids = parts.map(({ row, series }) => idOf(`${seriesIds[series]} ${rowIds[row]}`));
	const entries = parts.map((part, i): VectorEntry => {
		const { transform } = part.shape;
		const { minX, minY, width, height } = new Range2D(0, 0, 1, 1).transform(Matrix2D.fromArray(transform)!);
		const { name, values } = series[part.series];
		const said = [series.length > 1 && name, labels[part.row] || String(part.row + 1)].filter(Boolean);
		return {
			id: ids[i],
			objectKind: ObjectKind.shape,
			parent: chart.id,
			x: minX,
			y: minY,
			width,
			height,
			transform,
			primitives: drawPart(part),
			chartPart: {},
			// It stands where its number says.
			cannotBeMoved: true,
			cannotBeResized: true,
			cannotBeTurned: true,
			cannotBeSheared: true,
			chartKeys: {
				...(i === 0 && { first: ids[0] }),
				next: ids[(i + 1) % ids.length],
				previous: ids.at(i - 1),
				text: `${said.join(', ')}: ${values[part.row]}`,
			},
		};
	});
	return [{ ...chart, primitives: around }, ...entries];
}
