/**
 * What people do to the numbers of a chart. Several do so at a time, and each takes back only their own changes: what counts
 * is made anew on the chart as it is without them. So a change names its row and its series by ids, which stay the same
 * wherever others are put in. Only open documents have these.
 */

import type { ChartFields } from '../fields';

export interface ChartWithIds extends ChartFields {
	readonly rowIds: readonly number[];
	readonly seriesIds: readonly number[];
}

export type ChartChange = (chart: ChartWithIds) => ChartFields;

/** Those that have stood there from the beginning are counted down from -1: no new one is called so. */
export function withIds(chart: ChartFields): ChartWithIds {
	const { labels, series, rowIds, seriesIds } = chart;
	const counted = (list: readonly unknown[]) => list.map((_, at) => -1 - at);
	return { ...chart, rowIds: rowIds ?? counted(labels), seriesIds: seriesIds ?? counted(series) };
}

/** `list` as it is with another member there. */
const withAt = <Member>(list: readonly Member[], at: number, member: Member) =>
	list.map((other, place) => (place === at ? member : other));

const without = <Member>(list: readonly Member[], at: number) => list.filter((_, place) => place !== at);

const withNewAt = <Member>(list: readonly Member[], at: number, member: Member) => [
	...list.slice(0, at),
	member,
	...list.slice(at),
];

/** What a change was for may be gone, where somebody has taken it out or undone that they put it in. */
const changeAt =
	(
		ids: 'rowIds' | 'seriesIds',
		id: number,
		change: (chart: ChartWithIds, at: number) => Partial<ChartFields>,
	) =>
	(chart: ChartWithIds): ChartFields => {
		const at = chart[ids].indexOf(id);
		return at < 0 ? chart : { ...chart, ...change(chart, at) };
	};

export const setLabel = (row: number, label: string): ChartChange =>
	changeAt('rowIds', row, ({ labels }, at) => ({ labels: withAt(labels, at, label) }));

export const setName = (series: number, name: string): ChartChange =>
	changeAt('seriesIds', series, ({ series: all }, at) => ({ series: withAt(all, at, { ...all[at], name }) }));

export const setValue = (row: number, series: number, value: number | null): ChartChange =>
	changeAt('rowIds', row, (chart, at) =>
		changeAt('seriesIds', series, ({ series: all }, of) => {
			const { name, values } = all[of];
			return { series: withAt(all, of, { name, values: withAt(values, at, value) }) };
		})(chart),
	);

/** Below another one, or at the end where that is gone. */
export const insertRow =
	(id: number, above?: number): ChartChange =>
	(chart) => {
		const { labels, series, rowIds } = chart;
		const at = rowIds.indexOf(above!) + 1 || rowIds.length;
		return {
			...chart,
			rowIds: withNewAt(rowIds, at, id),
			labels: withNewAt(labels, at, ''),
			series: series.map(({ name, values }) => ({ name, values: withNewAt(values, at, null) })),
		};
	};

export const deleteRow = (row: number): ChartChange =>
	changeAt('rowIds', row, ({ rowIds, labels, series }, at) => ({
		rowIds: without(rowIds, at),
		labels: without(labels, at),
		series: series.map(({ name, values }) => ({ name, values: without(values, at) })),
	}));

export const insertSeries =
	(id: number, name: string, before?: number): ChartChange =>
	(chart) => {
		const { labels, series, seriesIds } = chart;
		const at = seriesIds.indexOf(before!) + 1 || seriesIds.length;
		return {
			...chart,
			seriesIds: withNewAt(seriesIds, at, id),
			series: withNewAt(series, at, { name, values: labels.map(() => null) }),
		};
	};

export const deleteSeries = (id: number): ChartChange =>
	changeAt('seriesIds', id, ({ seriesIds, series }, at) => ({
		seriesIds: without(seriesIds, at),
		series: without(series, at),
	}));
