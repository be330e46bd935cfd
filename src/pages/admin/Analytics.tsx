/** How much memory, processor and network the server has needed, as lines. */

import { h } from '../../dom/markup';
import { type Statistic, series } from '../../protocol/console';
import { AdminStatsSocket } from './AdminSocket';
import { formatKilobytes } from './figures';
import { makeTabs, showPage } from './frame';
import { l10nstrings as l10n } from './labels';

/**
 * In units of the viewBox, not pixels. The margin goes off on both sides, which leaves 990 by 490
 * for the lines.
 */
const [WIDTH, HEIGHT, MARGIN] = [1010, 510, 10];

/**
 * One tab with its drawing. `view` is the id that ties the tab to its panel, and all `lines` of a
 * graph share one scale.
 */
interface Graph {
	view: string;
	tab: string;
	label: string;
	svg: string;
	lines: Statistic[];
	write(value: number): string;
}

const graphs: Graph[] = [
	{
		view: 'memview',
		tab: 'button-memview',
		label: l10n.strMemoryGraph,
		svg: 'MemVisualisation',
		lines: ['mem_stats'],
		write: formatKilobytes,
	},
	{
		view: 'cpuview',
		tab: 'button-cpuview',
		label: l10n.strCpuGraph,
		svg: 'CpuVisualisation',
		lines: ['cpu_stats'],
		write: (percent) => `${percent} %`,
	},
	{
		view: 'networkview',
		tab: 'button-networkview',
		label: l10n.strNetGraph,
		svg: 'NetVisualisation',
		lines: ['sent_activity', 'recv_activity'],
		// These series count bytes, while `formatKilobytes` takes kilobytes: 2048 is passed on as
		// 2.
		write: (bytes) => formatKilobytes(bytes / 1024),
	},
];

/**
 * The handlers are set while the graphs are made, before the socket connects, so the first answers
 * find them.
 */
export function Analytics(host: string): void {
	const socket = new AdminStatsSocket(host);
	showPage(
		'analytics',
		l10n.strAnalytics,
		<h1>{l10n.strAnalytics}</h1>,
		makeTabs(graphs.map(({ tab, label, view }) => ({ id: tab, label, view }))),
		graphs.map((graph) => makeGraph(graph, socket)),
	);
	socket.connect();
}

function makeGraph({ view, label, svg, lines, write }: Graph, socket: AdminStatsSocket): HTMLElement {
	const paths = lines.map(() => (<path fill="none" />) as unknown as SVGPathElement);
	const highest = (<text x={MARGIN} y={20} />) as unknown as SVGTextElement;
	const known: number[][] = lines.map(() => []);
	for (const [i, name] of lines.entries()) {
		// An answer replaces the values of its own line, but every path is drawn anew, since a new
		// maximum changes the scale of the others too.
		socket.on(series[name], (values) => {
			known[i] = values;
			// At least 1, so that a graph without values, or with zeros alone, doesn't divide by
			// zero.
			const most = Math.max(1, ...known.flat());
			highest.textContent = write(most);
			for (const [at, path] of paths.entries()) path.setAttribute('d', lineThrough(known[at], most));
		});
	}
	return (
		<div id={view} class="mtabs">
			<svg id={svg} viewBox={`0 0 ${WIDTH} ${HEIGHT}`} role="img" aria-label={label}>
				{paths}
				{highest}
			</svg>
		</div>
	) as HTMLElement;
}

/**
 * Spreads the values over the full width. For 0, 5, 10 with a highest of 10 the step is 495 and
 * the scale 49, which gives "M10 500L505 255L1000 10": y grows downwards in SVG, so the highest
 * value has the smallest y. No values give an empty path, which wipes the line.
 */
function lineThrough(values: readonly number[], highest: number): string {
	const step = (WIDTH - 2 * MARGIN) / Math.max(1, values.length - 1);
	const scale = (HEIGHT - 2 * MARGIN) / highest;
	const points = values.map((value, i) => `${MARGIN + i * step} ${HEIGHT - MARGIN - value * scale}`);
	return points.length ? `M${points.join('L')}` : '';
}
