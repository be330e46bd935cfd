/** Lines of text on their way into cells: where they are split, and what the columns are. */

import type { CsvColumnChoice, CsvGrid, CsvTypeChoice } from '../../../src/protocol/dialogs/csvGrids';
import type { WidgetEvent } from '../../../src/protocol/dialogs/windows';
import { splitFields } from './csv';

/** As many lines are shown. */
const PREVIEW = 50;
const SHORTEST_RULER = 40;

/** What a column can be, and what becomes of its texts. Without the latter the column stays out. */
export const columnTypes: readonly { name: string; read?: (text: string) => string }[] = [
	{ name: 'Standard', read: (text) => withoutZeros(text.trim()) },
	{ name: 'Text', read: (text) => text.trimEnd() },
	{ name: 'Date (DMY)', read: (text) => readDate(text, [3, 2, 1]) },
	{ name: 'Date (MDY)', read: (text) => readDate(text, [3, 1, 2]) },
	{ name: 'Hide' },
];

/** "0012" and "1,240" are numbers. */
function withoutZeros(text: string): string {
	return /^-?(\d+|[1-9]\d{0,2}(,\d{3})+)(\.\d+)?$/.test(text)
		? text.replaceAll(',', '').replace(/^(-?)0+(?=\d)/, '$1')
		: text;
}

/** "24/12/2026" becomes "2026-12-24". The order is that of year, month and day. */
function readDate(text: string, order: number[]): string {
	const parts = /^\s*(\d{1,2})[./-](\d{1,2})[./-](\d{4})\s*$/.exec(text);
	return parts ? order.map((part) => parts[part].padStart(2, '0')).join('-') : text.trim();
}

export class TextImport {
	isFixed = false;
	separators = ',';
	firstLine = 0;
	private readonly splits = new Set<number>();
	private readonly types: number[] = [];
	private readonly selected = new Set([0]);
	private latest = 0;

	constructor(private readonly lines: string[]) {}

	/** What people do in the preview. False when the event is about something else. */
	take({ cmd, data }: Pick<WidgetEvent, 'cmd' | 'data'>): boolean {
		if (cmd === 'togglesplit') this.toggleSplit(Number(data));
		else if (cmd === 'selectcolumn') this.selectColumn(JSON.parse(data));
		else if (cmd === 'setcolumntype') {
			const { column, type }: CsvTypeChoice = JSON.parse(data);
			this.setType(column, type);
		} else return false;
		return true;
	}

	toggleSplit(position: number): void {
		if (!Number.isInteger(position) || position < 1 || position >= this.length) return;
		if (!this.splits.delete(position)) this.splits.add(position);
	}

	selectColumn({ column, ctrl, shift }: CsvColumnChoice): void {
		if (!ctrl) this.selected.clear();
		if (shift) {
			const [first, last] = [column, this.latest].sort((a, b) => a - b);
			for (let at = first; at <= last; at++) this.selected.add(at);
			return;
		}
		if (!this.selected.delete(column)) this.selected.add(column);
		this.latest = column;
	}

	setType(column: number, type: number): void {
		if (columnTypes[type]) this.types[column] = type;
	}

	setTypeOfSelected(type: number): void {
		for (const column of this.selected) this.setType(column, type);
	}

	/** That of the selected columns, where they are alike. */
	get selectedType(): number | undefined {
		const types = new Set([...this.selected].map((column) => this.types[column] ?? 0));
		return types.size === 1 ? [...types][0] : undefined;
	}

	/** What goes into the cells, by the number of the line. */
	get cells(): Map<number, string[]> {
		const read = (fields: string[]) =>
			fields.flatMap((text, column) => columnTypes[this.types[column] ?? 0].read?.(text) ?? []);
		return new Map(
			this.lines.flatMap((line, at) => (at < this.firstLine ? [] : [[at, read(this.split(line))]])),
		);
	}

	get grid(): Required<CsvGrid> {
		const rows = this.lines.slice(0, PREVIEW).map(this.split, this);
		const places = [0, ...this.places, this.length];
		const widthOf = (column: number) =>
			this.isFixed
				? places[column + 1] - places[column]
				: Math.max(8, ...rows.map((fields) => (fields[column]?.length ?? 0) + 1));
		const count = Math.max(1, ...rows.map(({ length }) => length));
		const columns = Array.from({ length: this.isFixed ? places.length - 1 : count }, (_, index) => ({
			index,
			width: widthOf(index),
			selected: this.selected.has(index),
			typeName: columnTypes[this.types[index] ?? 0].name,
		}));
		return {
			posCount: columns.reduce((sum, { width }) => sum + width, 0),
			isFixedMode: this.isFixed,
			splits: this.places,
			columns,
			rows: rows.map((fields, lineIndex) => ({
				lineIndex,
				cells: columns.map(({ index }) => ({ text: fields[index] })),
			})),
			firstImportedLine: this.firstLine,
			typeNames: columnTypes.map(({ name }) => name),
		};
	}

	/** Of the ruler. */
	private get length(): number {
		return this.lines.reduce((longest, { length }) => Math.max(longest, length + 1), SHORTEST_RULER);
	}

	private get places(): number[] {
		return [...this.splits].sort((a, b) => a - b);
	}

	private split(line: string): string[] {
		if (!this.isFixed) return splitFields(line, this.separators);
		const places = [0, ...this.places];
		return places.map((place, at) => line.slice(place, places[at + 1]));
	}
}
