/** Draws the numbers of a chart as columns, lines or a pie, with all that stands around them. */

import { Range2D } from '../../../src/geometry/Range2D';
import type { Primitive } from '../../../src/protocol/vectors/primitives';
import { shadesOf } from '../../text/looks/colours';
import type { ChartFields, ObjectFields } from '../fields';
import { type Axis, axisFor } from './axis';
import type { Paper, Point } from './Paper';

/** What stands for one number. */
export interface ChartPart {
	/**
	 * The place of its number in `values`. A missing number has no part, so the rows of the parts
	 * may have gaps.
	 */
	row: number;
	series: number;
	shape: ObjectFields;
	/** Letters on it. */
	written?: Primitive[];
}

/**
 * In a chart of lines the strokes are in `around`, as they stand for no single number; only the
 * dots are parts.
 */
export interface DrawnChart {
	around: Primitive[];
	/** Series by series. */
	parts: ChartPart[];
}

/** These can be told from white and from black paper, and so stay as they are in a dark view. */
const colours = [
	shadesOf('Blue')[2],
	shadesOf('Orange')[3],
	shadesOf('Green')[2],
	shadesOf('Purple')[1],
	shadesOf('Red')[2],
	shadesOf('Teal')[2],
	shadesOf('Yellow')[4],
];
/**
 * Without the `#`, which `fillOfSeries` puts before it. After seven series the colours begin
 * again: series 7 looks like series 0.
 */
export const colourOfSeries = (series: number): string => colours[series % colours.length];
const fillOfSeries = (series: number) => `#${colourOfSeries(series)}`;
/** The last slice lies beside the first, and mustn't look like it. */
const fillOfSlice = (row: number, count: number) =>
	fillOfSeries(row && row === count - 1 && row % colours.length === 0 ? row + 3 : row);

const AXIS = { color: '#808080', width: 0 };
const GRID = { ...AXIS, transparence: 0.6 };

/** How much of its place a group of columns takes. */
const WIDTH = 0.7;
/** A column without a height can still be pressed. */
const LEAST_HEIGHT = 15;
/** How much larger the letters of the title are. */
const TITLE = 1.3;
/** How much of the width names may take beside the chart. */
const MOST_BESIDE = 0.35;
/** In heights of a line: words that are cut off further say nothing. */
const LEAST_WORD = 5;

/**
 * Each step takes its strip of the paper and hands on the rest: the title from the top, the legend
 * from the right, and the plot or pie gets what is left. So the order counts.
 */
export function drawChart(chart: ChartFields, paper: Paper): DrawnChart {
	const gap = paper.line / 2;
	// On paper smaller than its margins the right edge would lie left of the left one. With a line
	// of 400 and a width of 300 it would be at 100 and the left one at 200; so it is put at 201.
	const whole = new Range2D(
		gap,
		gap,
		Math.max(gap + 1, paper.width - gap),
		Math.max(gap + 1, paper.height - gap),
	);
	const [title, below] = drawTitle(chart, paper, whole);
	const [legend, room] = drawLegend(chart, paper, below);
	const { around, parts } =
		chart.kind === 'pie' ? drawPie(chart, paper, room) : drawOnAxes(chart, paper, room);
	return { around: [...title, ...legend, ...around], parts };
}

/** With the room that is left. */
type Beside = [drawn: Primitive[], room: Range2D];

function drawTitle({ title }: ChartFields, paper: Paper, { minX, minY, maxX, maxY }: Range2D): Beside {
	if (!title) return [[], new Range2D(minX, minY, maxX, maxY)];
	const bottom = minY + paper.line * TITLE;
	const line = paper.cut(title, maxX - minX, TITLE);
	const box = new Range2D(minX, minY, maxX, bottom);
	// The rest keeps at least half a line of height, even if it then reaches below the paper.
	return [
		paper.write([line], box, { scale: TITLE }),
		new Range2D(minX, bottom + paper.line / 2, maxX, Math.max(maxY, bottom + paper.line)),
	];
}

function drawLegend(chart: ChartFields, paper: Paper, room: Range2D): Beside {
	// Slices are named by their rows, columns and lines by their series. A series without a name
	// is called by its number, counted from 1.
	const names =
		chart.kind === 'pie' ? chart.labels : chart.series.map(({ name }, i) => name || String(i + 1));
	if (!chart.hasLegend || !names.length) return [[], room];
	const { line } = paper;
	const { minX, minY, maxX, maxY } = room;
	const fitting = Math.max(1, Math.floor((maxY - minY) / line));
	// The "…" takes one of the places: of 10 names with room for 6, the first 5 are shown. With
	// room for one, there is only the "…".
	const shown = names.length > fitting ? [...names.slice(0, fitting - 1), '…'] : names;
	const mostWidth = (maxX - minX) * MOST_BESIDE - line;
	const written = shown.map((name) => paper.cut(name, mostWidth));
	// The widest name decides how far left the signs stand. The line that is taken off here is for
	// the sign and the gap after it.
	const left = maxX - Math.max(...written.map((name) => paper.widthOf(name))) - line;
	const top = (minY + maxY - shown.length * line) / 2;
	// Counts all names, not only those shown, as `fillOfSlice` treats the last slice differently
	// and `drawPie` gives it the full count too.
	const fillOf = (i: number) => (chart.kind === 'pie' ? fillOfSlice(i, names.length) : fillOfSeries(i));
	const drawn = written.flatMap((name, i) => {
		const y = top + i * line;
		const sign = new Range2D(left, y + line * 0.25, left + line * 0.5, y + line * 0.75);
		// The "…" isn't the name whose place it takes, and so gets no sign.
		const isSign = i < names.length && shown[i] === names[i];
		return [
			...(isSign ? paper.paint(paper.box(sign, fillOf(i))) : []),
			...paper.write([name], new Range2D(left + line * 0.8, y, maxX + line, y + line), { alignment: 'left' }),
		];
	});
	return [drawn, new Range2D(minX, minY, Math.max(minX + 1, left - line / 2), maxY)];
}

/**
 * The margins depend on each other in this order: the height gives the number of steps, the width
 * of their numbers gives the left edge, that gives the slot of a row, and the labels folded into
 * slots give the bottom.
 */
function drawOnAxes(chart: ChartFields, paper: Paper, room: Range2D): DrawnChart {
	const { labels, series, kind, hasGrid } = chart;
	const { line } = paper;
	// How many lines the labels need isn't known yet, so two are set aside. Each step gets 1.6
	// lines: a room of 12 lines has (12 - 2) / 1.6, so 6 steps.
	const steps = Math.floor((room.height - 2 * line) / (line * 1.6));
	const axis = axisFor(
		series.flatMap(({ values }) => values),
		Math.max(1, Math.min(8, steps)),
	);
	const numbers = Math.max(...axis.marks.map(({ text }) => paper.widthOf(text))) + line / 3;
	const left = Math.min(room.minX + numbers, room.maxX - 1);
	const slot = (room.maxX - left) / Math.max(1, labels.length);

	// Where there is no room for each label, every second one stands there, or every third.
	const words = labels.flatMap((label) => label.split(/\s+/));
	const longest = Math.max(0, ...words.map((word) => paper.widthOf(word)));
	// With a line of 300, a longest word of 900 and slots of 400, a label needs 900 + 100, which
	// is 2.5 slots: every third one is written. Very long words count as five lines only, so that
	// one of them can't push out most labels.
	const every = Math.max(1, Math.ceil((Math.min(longest, LEAST_WORD * line) + line / 3) / slot));
	// Rows that are passed over stay as empty lists, as the place in this list is the row.
	const written = labels.map((label, row) => (row % every ? [] : paper.fold(label, slot * every - line / 3)));
	const lines = Math.max(0, ...written.map(({ length }) => length));
	const bottom = Math.max(room.minY + line, room.maxY - lines * line - line / 4);
	// Half a line stays free at the top, as the highest number is written around the height of its
	// mark.
	const plot = new Range2D(left, room.minY + line / 2, room.maxX, bottom);

	const at = heightOn(axis, plot);
	const across = (value: number, look: typeof AXIS) =>
		paper.stroke(
			[
				{ x: plot.minX, y: at(value) },
				{ x: plot.maxX, y: at(value) },
			],
			look,
		);
	// The grid leaves out 0, where the axis itself is drawn.
	const around = [
		...axis.marks.flatMap(({ value, text }) => [
			...(hasGrid && value ? across(value, GRID) : []),
			...paper.write(
				[text],
				new Range2D(room.minX - line, at(value) - line / 2, left - line / 3, at(value) + line / 2),
				{
					alignment: 'right',
				},
			),
		]),
		...across(0, AXIS),
		...written.flatMap((label, row) => {
			const middle = left + (row + 0.5) * slot;
			// A label may be as wide as all the slots up to the next written one, half of that on
			// each side of its own middle.
			const half = (slot * every) / 2;
			const box = new Range2D(middle - half, bottom + line / 4, middle + half, room.maxY);
			return paper.write(label, box, { anchor: 'top' });
		}),
	];
	// A chart that names no kind gets columns.
	const draw = kind === 'lines' ? drawLines : drawColumns;
	const { around: lower, parts } = draw(chart, paper, plot, at);
	return { around: [...around, ...lower], parts };
}

/**
 * A place on the paper, not a length: y for a number.
 */
type Height = (value: number) => number;

/**
 * y grows downwards, so larger numbers come out smaller. On an axis from 0 to 10 in a plot from
 * 100 to 1100, 5 is at 1100 - 0.5 * 1000 = 600. Numbers beyond the axis stay at its ends.
 */
function heightOn({ least, most }: Axis, { minY, maxY }: Range2D): Height {
	return (value) =>
		maxY - ((Math.max(least, Math.min(most, value)) - least) / (most - least)) * (maxY - minY);
}

/** One for each number that is there. */
function partsOf(
	{ series }: ChartFields,
	make: (value: number, row: number, series: number) => ObjectFields,
): ChartPart[] {
	// [3, null, 5] gives parts for the rows 0 and 2.
	return series.flatMap(({ values }, at) =>
		values.flatMap((value, row) =>
			value === null ? [] : [{ row, series: at, shape: make(value, row, at) }],
		),
	);
}

function drawColumns(chart: ChartFields, paper: Paper, plot: Range2D, at: Height): DrawnChart {
	const slot = plot.width / chart.labels.length;
	// In a slot of 1000 two series get 350 each: the columns begin at 150 and 500, and 150 is left
	// free on both sides.
	const width = (slot * WIDTH) / chart.series.length;
	const parts = partsOf(chart, (value, row, series) => {
		const left = plot.minX + slot * (row + (1 - WIDTH) / 2) + series * width;
		const [ground, end] = [at(0), at(value)];
		// Up is the smaller y, so a column for 0 stands 15 above the ground, and one just below 0
		// hangs 15 under it.
		const far = Math.abs(end - ground) < LEAST_HEIGHT ? ground + (value < 0 ? 1 : -1) * LEAST_HEIGHT : end;
		const box = new Range2D(left, Math.min(ground, far), left + width, Math.max(ground, far));
		return paper.box(box, fillOfSeries(series));
	});
	return { around: [], parts };
}

function drawLines(chart: ChartFields, paper: Paper, plot: Range2D, at: Height): DrawnChart {
	const slot = plot.width / chart.labels.length;
	// Dots and strokes both take their places from here, so that they meet. The middle of the slot
	// is also where the label is.
	const placeOf = (value: number, row: number) => ({ x: plot.minX + slot * (row + 0.5), y: at(value) });
	// At most a third of a slot, so that dots of neighbouring rows don't touch.
	const radius = Math.min(paper.line / 5, slot / 3);
	const parts = partsOf(chart, (value, row, series) => {
		const { x, y } = placeOf(value, row);
		const box = new Range2D(x - radius, y - radius, x + radius, y + radius);
		return paper.box(box, fillOfSeries(series), 'BasicShapes.circle');
	});
	const around = chart.series.flatMap(({ values }, series) =>
		runsIn(values).flatMap((run) =>
			paper.stroke(
				run.map(([value, row]) => placeOf(value, row)),
				{ color: fillOfSeries(series), width: paper.line / 8 },
			),
		),
	);
	return { around, parts };
}

/** A line ends where a number is missing. */
function runsIn(values: readonly (number | null)[]): [value: number, row: number][][] {
	// Begins with an empty run, so there is always a last one to add to.
	const runs: [number, number][][] = [[]];
	for (const [row, value] of values.entries()) {
		if (value === null) runs.push([]);
		else runs.at(-1)!.push([value, row]);
	}
	// [1, null, 2, 3] leaves only the run of 2 and 3. The 1 has nothing to be joined to and is
	// just a dot. Empty runs, from several gaps in a row, go too.
	return runs.filter(({ length }) => length > 1);
}

const FULL = 2 * Math.PI;
/** Between the corners of a slice, which nobody sees then. */
const LEAST_TURN = FULL / 180;
/** Thinner slices have no area. */
const LEAST_SLICE = FULL / 10_000;

/** Of the first series. What is below 0 is no part of a whole. */
function drawPie(
	{ labels, series: [first], hasLegend }: ChartFields,
	paper: Paper,
	room: Range2D,
): DrawnChart {
	// Missing and negative numbers become 0 and aren't taken out, so that places still match the
	// rows of the labels.
	const values = (first?.values ?? []).map((value) => Math.max(0, value ?? 0));
	const sum = values.reduce((sum, value) => sum + value, 0);
	const [x, y] = [(room.minX + room.maxX) / 2, (room.minY + room.maxY) / 2];
	const radius = Math.max(1, Math.min(room.width, room.height) / 2);
	// Turns are clockwise from the top: 0 is straight above the middle, a quarter is to the right.
	// `part` is how far out, from 0 in the middle to 1 on the edge.
	const at = (turn: number, part = 1): Point => ({
		x: x + Math.sin(turn) * radius * part,
		y: y - Math.cos(turn) * radius * part,
	});
	let end = 0;
	const parts = values.flatMap((value, row): ChartPart[] => {
		// Where all is 0 there is no turn, and so no slice.
		const [start, turn] = [end, sum ? (value / sum) * FULL : 0];
		// Must come before slices are left out: the next one begins where this one would have
		// ended.
		end += turn;
		if (turn < LEAST_SLICE) return [];
		// A slice of 1 % is 1.8 times `LEAST_TURN`: it gets 2 steps and so 3 points on the edge.
		const steps = Math.ceil(turn / LEAST_TURN);
		const edge = Array.from({ length: steps + 1 }, (_, i) => at(start + (turn * i) / steps));
		const color = fillOfSlice(row, values.length);
		const middle = at(start + turn / 2, turn === FULL ? 0 : 0.65);
		// With a legend the names are there already, so the share is written. Each is rounded by
		// itself: three equal slices say 33 %.
		const text = hasLegend ? `${Math.round((value / sum) * 100)} %` : (labels[row] ?? '');
		// Straight across the slice, where it is narrowest; half of the pie has room anywhere.
		const across = turn < FULL / 2 ? 2 * Math.sin(turn / 2) * radius * 0.65 : radius;
		const box = new Range2D(
			middle.x - across / 2,
			middle.y - paper.line,
			middle.x + across / 2,
			middle.y + paper.line,
		);
		const written = across > paper.line ? paper.write([paper.cut(text, across)], box, { on: color }) : [];
		// Exact, as a number divided by itself is 1. Such a pie is its edge alone; with the middle
		// as a corner there would be a cut from there to the top.
		const isWhole = turn === FULL;
		return [{ row, series: 0, shape: paper.area(isWhole ? edge : [{ x, y }, ...edge], color), written }];
	});
	return { around: [], parts };
}
