/** A window with a list that follows the document. What its buttons do is about the chosen row. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { View } from '../View';
import { DialogWindow } from './DialogWindow';

export interface ListRow {
	/** It stays with what the row is about. */
	number: number;
	/** The first one names the row. */
	columns: (string | undefined)[];
}

export abstract class ListDialog<Viewed extends View> extends DialogWindow<Viewed> {
	protected abstract readonly listId: string;
	protected abstract readonly title: string;
	protected readonly height: number = 8;
	/** The number of a row. */
	protected chosen?: number;
	private shown = '';

	protected abstract rows(): ListRow[];

	override onDocumentChange(): void {
		const before = this.shown;
		const list = this.list();
		if (this.shown !== before) this.update(list);
	}

	protected choose(number: number): void {
		this.chosen = number;
		this.order({ control_id: this.listId, action_type: 'select', position: String(number) });
	}

	/** When the chosen row is gone, the first takes its place. */
	protected list(): TreeViewJSON {
		const rows = this.rows();
		if (!rows.some(({ number }) => number === this.chosen)) this.chosen = rows[0]?.number;
		const entries = rows.map(({ number, columns }): TreeViewEntry => {
			const texts = columns.map((text) => ({ text }));
			return { row: number, text: columns[0], columns: texts, selected: number === this.chosen };
		});
		this.shown = JSON.stringify(entries);
		const { listId: id, title: label, height: heightRows } = this;
		return { type: 'treelistbox', id, aria: { label }, heightRows, entries };
	}
}
