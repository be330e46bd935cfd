/** Answers what people do in lists, tables and trees: it has what is in them, and changes it. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetAction, WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';

/** How widgets are changed on the page. */
export interface Page {
	update(widget: WidgetJSON): void;
	order(action: WidgetAction): void;
}

/**
 * The lists are held by reference and changed in place, so whoever handed them over finds the
 * changes in the same objects. Some answers then send the whole list to the page, and others send
 * it a single order or nothing.
 */
export class ListAnswers {
	private dragged?: { list: TreeViewJSON; row: string };

	constructor(
		private readonly lists: TreeViewJSON[],
		private readonly page: Page,
	) {}

	/**
	 * An event for an unknown list, of another type or with a word that has no answer is passed
	 * over.
	 */
	take({ id, type, cmd, data }: WidgetEvent): void {
		const list = this.lists.find((known) => known.id === id);
		if (list && type === 'treeview') this.answers[cmd]?.(list, data);
	}

	/** By the word of the event. */
	private readonly answers: Record<string, (list: TreeViewJSON, data: string) => void> = {
		select: (list, data) => {
			// The row comes either bare or inside a JSON object. Both become text, so that 3 and
			// "3" are the same row.
			const row = data.startsWith('{') ? String(JSON.parse(data).row) : data;
			for (const entry of allEntries(list)) entry.selected = String(entry.row) === row;
			this.page.order({ control_id: list.id!, action_type: 'select', position: row });
		},
		expand: (list, data) => {
			const entry = find(list, data);
			if (!entry) return;
			entry.collapsed = false;
			// Children are made only at the first expanding, as the mark is cleared here. Later
			// ones just open the entry again. Row 4 gets the children 400, 410 and 420.
			if (!entry.ondemand) return;
			entry.ondemand = false;
			entry.children = ['One', 'Two', 'Three'].map((text, at) => {
				return { row: `${entry.row}${at}0`, text, columns: [{ text }] };
			});
			this.page.update(list);
		},
		collapse: (list, data) => {
			const entry = find(list, data);
			if (entry) entry.collapsed = true;
		},
		change: (list, data) => {
			const { row, col, value } = JSON.parse(data);
			const entry = find(list, String(row));
			const cell = entry?.columns?.find(({ togglecolumn }) => togglecolumn === col);
			// Without the check of the column, a cell that has no toggle column would match an
			// event that names none.
			if (cell && col !== undefined) cell.toggle = value;
			else if (list.checkboxtype === 'radio') {
				// Choosing one turns off all others, at every depth, so the page needs the whole
				// list again.
				for (const other of allEntries(list)) other.state = other === entry;
				this.page.update(list);
			} else if (entry) entry.state = value;
		},
		columnclick: (list, data) => {
			const column = Number(data);
			const clicked = list.headers?.[column];
			if (!clicked) return;
			// This has to be read before the arrows are cleared. A first click sorts upwards with
			// the arrow down, the next one downwards.
			const isDown = clicked.arrow !== 'down';
			for (const header of list.headers!) header.arrow = undefined;
			clicked.arrow = isDown ? 'down' : 'up';
			const textOf = ({ columns }: TreeViewEntry) => columns?.[column]?.text ?? '';
			// Numbers inside texts count as numbers: "Row 2" comes before "Row 10".
			const collator = new Intl.Collator('en', { numeric: true });
			list.entries?.sort((a, b) => (isDown ? 1 : -1) * collator.compare(textOf(a), textOf(b)));
			this.page.update(list);
		},
		editend: (list, data) => {
			const { row, column, value } = JSON.parse(data);
			const cell = find(list, String(row))?.columns?.[column];
			if (cell) cell.text = value;
			this.page.update(list);
		},
		headernamechanged: (list, data) => {
			const { column, value } = JSON.parse(data);
			if (list.headers?.[column]) list.headers[column].headerName = value;
			this.page.update(list);
		},
		dragstart: (list, row) => {
			this.dragged = { list, row };
		},
		dragend: (list, row) => {
			const from = this.dragged;
			const entry = from?.row === row ? find(from.list, row) : undefined;
			if (!from || !entry) return;
			// The entry is taken out before it is appended, so a drop in its own list moves it to
			// the end: a, b, c becomes b, c, a when a is dragged.
			from.list.entries = from.list.entries!.filter((other) => other !== entry);
			list.entries = [...(list.entries ?? []), entry];
			// The set sends a list only once when it is both source and target.
			for (const changed of new Set([from.list, list])) this.page.update(changed);
		},
		render_entry: (list, data) => {
			const [position] = data.split(';');
			const text = find(list, position)?.text ?? '';
			const image = pictureOf(text);
			this.page.order({ control_id: list.id!, action_type: 'entrypicture', position, image });
		},
	};
}

/**
 * Parents come before their children, and missing children count as none.
 */
function allEntries({ entries = [] }: Pick<TreeViewJSON, 'entries'>): TreeViewEntry[] {
	return entries.flatMap((entry) => [entry, ...allEntries({ entries: entry.children })]);
}

function find(list: TreeViewJSON, row: string): TreeViewEntry | undefined {
	return allEntries(list).find((entry) => String(entry.row) === row);
}

/** An entry as the engine might draw it, as an address. */
export function pictureOf(text: string, width = 120, font = 'italic 600 15px serif'): string {
	const style = `font: ${font}; fill: #1f6feb`;
	const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="22"><text y="16" style="${style}">${text}</text></svg>`;
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
