/** A chart as it stands in a file, which anybody may have written. */

import type { ChartFields, ChartSeries } from '../fields';

const kinds = new Set<unknown>(['columns', 'lines', 'pie'] satisfies ChartFields['kind'][]);

/** Nobody could tell more apart, and each is drawn. */
export const MOST_ROWS = 500;
export const MOST_SERIES = 50;

const isList = Array.isArray;
const wordsOf = (value: unknown) =>
	typeof value === 'string' || typeof value === 'number' ? `${value}` : '';

/** Larger ones can't be added up. */
const LARGEST = 1e300;

export const numberIn = (value: unknown): number | null =>
	typeof value === 'number' && Math.abs(value) <= LARGEST ? value : null;

/** Nothing for what is no chart. Those of before had one list of `values`. */
export function chartIn(stored: unknown): ChartFields | undefined {
	const { kind, title, labels, series, values, hasLegend, hasGrid } = (stored ?? {}) as Record<
		string,
		unknown
	>;
	const all = series ?? [{ values }];
	if (!isList(labels) || !isList(all) || labels.length > MOST_ROWS || all.length > MOST_SERIES)
		return undefined;
	if (!all.every((each) => isList(each?.values))) return undefined;
	return {
		...(kinds.has(kind) && { kind: kind as ChartFields['kind'] }),
		...(title !== undefined && { title: wordsOf(title) }),
		labels: labels.map(wordsOf),
		series: all.map(
			({ name, values }: { name: unknown; values: unknown[] }): ChartSeries => ({
				name: wordsOf(name),
				values: labels.map((_, row) => numberIn(values[row])),
			}),
		),
		...(hasLegend === true && { hasLegend }),
		...(hasGrid === true && { hasGrid }),
	};
}
