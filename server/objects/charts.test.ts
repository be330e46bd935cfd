/*
 * Checks charts from the whole way between client and server down to the numbers on an axis. One
 * test talks to a running server and waits for what it sends, so the order of its steps matters.
 * Two others have Ada and Ben share a document in memory: they write through the events of their
 * own data dialogs, and what comes of it is read from the one chart both have selected. The rest
 * feed damaged charts to the document and odd values to the axis.
 */
import { expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import { key, mouse, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { graphicSelection, selectObjects } from '../../src/protocol/objects/selection';
import { load, status } from '../../src/protocol/session';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { ChartDataDialog } from '../dialogs/ChartDataDialog';
import { SlidesDocument } from '../slides/SlidesDocument';
import type { SlidesView } from '../slides/SlidesView';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';
import { axisFor } from './charts/axis';
import type { ChartFields } from './fields';

test('a chart opens in its place, where its bars are selected by themselves', async () => {
	const server = await TestServer.start();
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/deck.slides' }));
	const { selectedpart } = await client.next(status);
	client.send(vyx.write({ command: '.vyx:InsertObjectChart' }));
	client.send(vectorPrimitivesRequest({ partId: String(selectedpart), mode: 0 }));
	const next = async (type: string) => {
		const isIt = ({ commandValues: page }: { commandValues: unknown }) =>
			(page as VectorPrimitives).type === type;
		return (await client.next(commandValues, isIt)).commandValues as VectorPrimitivesDelta;
	};
	const chart = (await next('vectorprimitives')).objects.at(-1)!;
	expect(chart.objectKind).toBe(23);

	const press = (x: number, y: number, count: number) =>
		client.input(mouse, { type: 'buttondown', x, y, count, buttons: 1, modifier: 0 });
	// A double press opens the chart. The point is inside the rectangle expected below, which
	// reaches from 4320 to 11520 across and from 2205 to 6705 down.
	press(8000, 4500, 2);
	const { objects } = await next('vectorprimitivesdelta');
	const bars = objects.filter(({ chartPart }) => chartPart);
	expect(bars.map(({ parent }) => parent)).toEqual(Array(8).fill(chart.id));
	expect(bars[1].chartKeys).toMatchObject({
		previous: bars[0].id,
		next: bars[2].id,
		text: 'Column 1, Row 2: 2.4',
	});
	const { line } = await client.nextRaw(graphicSelection.prefix);
	expect(line).toMatch(/^graphicselection: 4320, 2205, 7200, 4500, "INPLACE", \{/);

	// The id of a bar leaves the chart open and changes just what is reported as selected. With an
	// id from elsewhere among them, the chart would be closed.
	client.send(selectObjects.write({ ids: [bars[2].id] }));
	expect(await client.next(graphicSelection)).toMatchObject({ info: { uniqueIds: [bars[2].id] } });
	// That isn't for the whole chart.
	client.input(key, { type: 'input', char: 0, key: VYXKey.DELETE });
	client.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE });
	// Had Delete taken the chart, its own id would be among the removed. Closing removes the bars
	// and nothing else.
	expect((await next('vectorprimitivesdelta')).removed).toEqual(bars.map(({ id }) => id));
	expect(await client.next(graphicSelection)).toEqual({ state: 'left' });
	expect(await client.next(graphicSelection)).toMatchObject({ info: { uniqueIds: [chart.id] } });

	press(8000, 4500, 2);
	// This is outside the chart, so it closes and nothing stays selected: the client hears that
	// the place was left before it hears that there is no selection.
	press(300, 8000, 1);
	expect(await client.next(graphicSelection)).toMatchObject({ state: 'inPlace' });
	expect(await client.next(graphicSelection)).toEqual({ state: 'left' });
	expect(await client.next(graphicSelection)).toEqual({ state: 'none' });
	await server.end();
});

/** A slide with charts, where Ada and Ben have selected the first. */
function open(...charts: unknown[]) {
	const objects = charts.map((chart) =>
		JSON.stringify({ kind: 'chart', transform: [6000, 0, 0, 4000, 900, 2000], chart }),
	);
	const document = new SlidesDocument(
		'presentation',
		'test',
		`# One\n--- objects\n${objects.join('\n')}\n`,
		() => 1,
	);
	// Looked up anew at each call, so that tests see the fields as they are after an edit or Undo.
	const found = () => document.slides[0].objects.objects.filter(({ fields }) => fields.kind === 'chart');
	const people = ['Ada', 'Ben'].map((name) => {
		const view = document.join({ send() {}, sendBinary() {} }, name);
		view.objectSelection.select([found()[0].id]);
		return { view, ...tableOf(view, () => found()[0].fields.chart!) };
	});
	return { document, found, people, chart: () => found()[0].fields.chart! };
}

function tableOf(view: SlidesView, chart: () => ChartFields) {
	// The dialog takes the first selected object, so the view must have selected the chart before.
	const dialog = new ChartDataDialog(view, view.objectSelection.objects[0]);
	dialog.open();
	const tell = (id: string, cmd: string, data = '') =>
		dialog.onEvent({ windowId: '', type: '', id, cmd, data });
	// Rows are named by id, not by place, so that a row inserted by somebody else doesn't shift
	// what is written. As long as the chart has no ids, row 0 goes by -1 and row 1 by -2.
	const idOf = (row: number) => chart().rowIds?.[row] ?? -1 - row;
	return {
		write: (row: number, column: number, value: string) =>
			tell('chart-data', 'editend', JSON.stringify({ row: idOf(row), column, value })),
		go: (row: number, col: number) => tell('chart-data', 'select', JSON.stringify({ row: idOf(row), col })),
		press: (button: string) => tell(button, 'click'),
		undo: () => view.history.undo(),
	};
}

test('several people write in the table of a chart, and each takes back only their own changes', () => {
	const { document, people, chart } = open({ labels: ['a', 'b'], values: [1, 2] });
	const [ada, ben] = people;
	const rows = () =>
		chart().labels.map((label, row) => [label, ...chart().series.map(({ values }) => values[row])]);
	// Column 1 holds the labels and column 2 the first series, so this replaces the 2 of row b.
	// The comma is read as parting thousands.
	ada.write(1, 2, '-1,200.5');
	// This is no number, and the 1 stays.
	ada.write(0, 2, 'many');
	ben.go(0, 1);
	// The new row comes after the one where Ben stands, so b moves from row 1 to row 2, and Ada
	// has to go there for it.
	ben.press('insert-row');
	ben.write(1, 1, 'new');
	ada.go(2, 2);
	ada.press('insert-series');
	ada.write(1, 3, '7');
	ben.write(2, 1, 'B');
	expect(rows()).toEqual([
		['a', 1, null],
		['new', null, 7],
		['B', -1200.5, null],
	]);

	// Ids of rows serve only while people edit: the file is written without them, and reading it
	// gives plain labels and series.
	const stored = document.write();
	expect(stored).not.toContain('Ids');
	const again = new SlidesDocument('presentation', 'again', stored, () => 1);
	expect(again.slides[0].objects.objects.at(-1)!.fields.chart).toEqual({
		labels: chart().labels,
		series: chart().series.map(({ name, values }) => ({ name, values })),
	});

	// Ben's label and his new row go, with what Ada has written in that.
	for (let i = 0; i < 3; i++) ben.undo();
	expect(rows()).toEqual([
		['a', 1, null],
		['b', -1200.5, null],
	]);
	// Ada's 7 has already gone with Ben's row. Her series and her -1200.5 are still there to be
	// taken back.
	for (let i = 0; i < 3; i++) ada.undo();
	expect(rows()).toEqual([
		['a', 1],
		['b', 2],
	]);
});

test('while a chart is open, what stands for a number keeps its id, and a new one gets another', () => {
	const { people, found } = open({ labels: ['a', 'b'], series: [{ values: [1, 2] }, { values: [3, null] }] });
	const [ada, ben] = people;
	const [chart] = found();
	ada.view.objectSelection.open(chart);
	const parts = () => chart.entries.slice(1);
	const before = parts().map(({ id }) => id);
	// Four cells, but the empty one has no part.
	expect(before).toHaveLength(3);
	ada.view.objectSelection.select([before[1]]);
	ben.go(0, 1);
	ben.press('insert-row');
	ben.write(1, 2, '5');
	const now = parts().map(({ id }) => id);
	// Parts go series by series: 1, the new 5, 2, then 3. So the new id is second, and the old
	// ones close around it.
	expect([now[0], now[2], now[3]]).toEqual(before);
	expect(before).not.toContain(now[1]);
	// Keys lead through all of them, and around.
	expect(parts().map(({ chartKeys }) => chartKeys?.next)).toEqual([...now.slice(1), now[0]]);
	// One step takes back just the 5. The row stays, but being empty it adds no part.
	ben.undo();
	expect(parts().map(({ id }) => id)).toEqual(before);
	for (const kind of ['lines', 'pie'] as const) {
		ada.view.objectPage!.changeChart(ada.view.history.edit(kind), chart, (data) => ({ ...data, kind }));
		// A pie shows the first series alone, so the part of the 3 is missing there.
		expect(parts().map(({ id }) => id)).toEqual(kind === 'pie' ? before.slice(0, 2) : before);
	}
});

test('a damaged chart in a file costs only itself, and odd numbers are drawn', () => {
	const many = Array.from({ length: 100_000 }, (_, i) => i);
	// The first chart has to survive, as everybody selects it on joining.
	const { found } = open(
		{ labels: ['a', 5, null], values: [1e308, '3', -0.001], kind: '__proto__', title: {} },
		{ labels: many, values: many },
		{ labels: 'ab', values: [1] },
		{ labels: ['a'], series: [null] },
		{ labels: [], series: [] },
	);
	// Two of five are left. In the first, 1e308 and the text '3' become gaps, the label 5 becomes
	// text, and the unknown kind is dropped. A chart without any rows is valid.
	expect(found().map(({ fields }) => fields.chart)).toEqual([
		{ title: '', labels: ['a', '5', ''], series: [{ name: '', values: [null, null, -0.001] }] },
		{ labels: [], series: [] },
	]);
	for (const { drawing } of found()) expect(drawing.entry.primitives).toBeDefined();
});

test('the numbers of an axis are round, and reach around all that is shown', () => {
	// The 5 is no exact count of marks: 12 and -31 give seven of them, in steps of 10.
	const marks = (...values: number[]) => axisFor(values, 5).marks.map(({ text }) => text);
	expect(marks(12, -31)).toEqual(['-40', '-30', '-20', '-10', '0', '10', '20']);
	// So small a negative number counts as zero, or the axis would begin at -5.
	expect(marks(12, -1e-12)).toEqual(['0', '5', '10', '15']);
	expect(marks(0.07)).toEqual(['0', '0.02', '0.04', '0.06', '0.08']);
	expect(marks(2_400_000)).toEqual(['0', '0.5M', '1.0M', '1.5M', '2.0M', '2.5M']);
	expect(marks()).toEqual(['0', '0.2', '0.4', '0.6', '0.8', '1.0']);
	expect(marks(1e300, -1e300)).toHaveLength(5);
});
