/** The numbers behind a chart, as a table to write in. Others see each change at once, and it follows theirs. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { readNumber } from '../../src/vector/sheets/numbers';
import {
	type ChartChange,
	type ChartWithIds,
	deleteRow,
	deleteSeries,
	insertRow,
	insertSeries,
	setLabel,
	setName,
	setValue,
	withIds,
} from '../objects/charts/changes';
import { colourOfSeries } from '../objects/charts/drawing';
import { MOST_ROWS, MOST_SERIES, numberIn } from '../objects/charts/stored';
import { editObjects } from '../objects/editing';
import type { ObjectsView } from '../objects/ObjectsView';
import type { PageObject } from '../objects/PageObject';
import { Translator } from '../translation/Translator';
import { close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';

const TABLE = 'chart-data';
/** Before the first series stand the number of the row and its label. */
const LABELS = 1;
const FIRST_SERIES = 2;

export class ChartDataDialog extends DialogWindow<ObjectsView> {
	/** The ids of the row and the series that people are in. Among the labels it is the last series. */
	private row?: number;
	private series?: number;
	private shown = '';
	/** Whoever has put in a row or a series goes on writing there. */
	private isNew = false;

	constructor(
		view: ObjectsView,
		private readonly object: PageObject,
	) {
		super(view);
	}

	private get chart(): ChartWithIds {
		return withIds(this.object.fields.chart!);
	}

	protected override describe(): DialogContent {
		const buttons = [
			{ id: 'insert-row', text: 'Insert Row Below' },
			{ id: 'delete-row', text: 'Delete Row' },
			{ id: 'insert-series', text: 'Insert Column After' },
			{ id: 'delete-series', text: 'Delete Column' },
		];
		return {
			...dialogWith([close, ...buttons], 'ChartDataDialog', 'Data Table', [this.table()]),
			// The first number: who types one at once doesn't mean the name above it.
			init_focus_id: `${TABLE}-cell-${this.chart.rowIds[0]}-${FIRST_SERIES}`,
		};
	}

	private get column(): string {
		return Translator.say(this.view.language, 'Column');
	}

	private table(): TreeViewJSON {
		const { labels, series, rowIds, seriesIds } = this.chart;
		if (!rowIds.includes(this.row!)) this.row = rowIds[0];
		if (!seriesIds.includes(this.series!)) this.series = undefined;
		const table: TreeViewJSON = {
			type: 'treelistbox',
			id: TABLE,
			aria: { label: 'Data of the chart' },
			headers: [
				{ sortable: false },
				{ text: 'Categories', sortable: false },
				...series.map(({ name }, at) => ({
					headerName: name,
					headerNameAriaLabel: `${this.column} ${at + 1}`,
					color: colourOfSeries(at),
					sortable: false,
				})),
			],
			entries: labels.map((label, at): TreeViewEntry => {
				const texts = [label, ...series.map(({ values }) => String(values[at] ?? ''))];
				return {
					row: rowIds[at],
					selected: rowIds[at] === this.row,
					columns: [{ text: String(at + 1) }, ...texts.map((text) => ({ text, editable: true }))],
				};
			}),
		};
		this.shown = JSON.stringify([labels, series, rowIds]);
		return table;
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (this.object.isGone) return;
		if (cmd === 'click') this.press(id);
		if (id !== TABLE) return;
		if (cmd === 'select') this.select(data);
		else if (cmd === 'editend') this.write(JSON.parse(data));
		else if (cmd === 'headernamechanged') {
			const { column, value } = JSON.parse(data);
			const series = this.chart.seriesIds[column - FIRST_SERIES];
			if (series !== undefined) this.change(setName(series, String(value)));
		}
	}

	private select(data: string): void {
		const { row, col = LABELS } = data.startsWith('{') ? JSON.parse(data) : { row: data };
		this.row = Number(row);
		this.series = this.chart.seriesIds[col - FIRST_SERIES];
		this.order({ control_id: TABLE, action_type: 'select', position: String(row) });
	}

	private write(written: { row: number | string; column: number; value: string }): void {
		const row = Number(written.row);
		const { column, value } = written;
		const text = String(value).trim();
		if (column === LABELS) {
			this.change(setLabel(row, text));
			return;
		}
		const series = this.chart.seriesIds[column - FIRST_SERIES];
		if (series === undefined) return;
		const number = numberIn(readNumber(text));
		if (number !== null || !text) this.change(setValue(row, series, number));
		else {
			// That is no number. The cell shows what it still holds, and waits for another one.
			this.update(this.table());
			this.writeIn(row, column);
		}
	}

	private writeIn(row: number, col: number): void {
		this.order({ control_id: TABLE, action_type: 'reedit_cell', row, col });
	}

	private press(button: string): void {
		const { labels, rowIds, series, seriesIds } = this.chart;
		const { counters } = this.view.document;
		const { row, series: chosen = seriesIds.at(-1) } = this;
		if (button === 'insert-row' && labels.length < MOST_ROWS) {
			const id = counters.take();
			[this.row, this.series, this.isNew] = [id, undefined, true];
			this.change(insertRow(id, row));
		} else if (button === 'insert-series' && series.length < MOST_SERIES) {
			const id = counters.take();
			[this.series, this.isNew] = [id, true];
			this.change(insertSeries(id, `${this.column} ${series.length + 1}`, chosen));
		} else if (button === 'delete-row' && labels.length > 1) {
			const at = rowIds.indexOf(row!);
			this.row = rowIds[at + 1] ?? rowIds[at - 1];
			this.change(deleteRow(row!));
		} else if (button === 'delete-series' && series.length > 1) this.change(deleteSeries(chosen!));
	}

	private change(change: ChartChange): void {
		const { chart } = this;
		// Who leaves a cell as it was has nothing to take back.
		if (JSON.stringify(change(chart)) === JSON.stringify(chart)) return;
		this.view.objectPage?.changeChart(editObjects(this.view), this.object, change);
	}

	override onDocumentChange(): void {
		// On a sheet it may show cells by now.
		if (this.object.isGone || this.object.fields.cells) {
			this.close();
			return;
		}
		const before = this.shown;
		const table = this.table();
		if (this.shown !== before) this.update(table);
		if (!this.isNew) return;
		this.isNew = false;
		const series = this.chart.seriesIds.indexOf(this.series!);
		this.writeIn(this.row!, series < 0 ? LABELS : FIRST_SERIES + series);
	}
}
