/** A window with a list, from which people take a row: by the button below it, by Enter or by a double click. */

import { app } from '../../core/app';
import type { TreeViewJSON } from '../../protocol/dialogs/trees';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { Control } from '../Control';
import { generateModalId, selectInModal } from '../jsdialog/host/localModals';
import { DISMISSED } from './modals';

interface ListWindow<Row> {
	title: string;
	/** What the list is called for who can't see it. */
	label: string;
	headers: string[];
	/** One text a header. */
	textsOf: (row: Row) => (string | undefined)[];
	heightRows?: number;
	above?: WidgetJSON[];
	below?: WidgetJSON[];
	/** On the buttons. */
	takeText: string;
	leaveText: string;
}

/** Without rows, it only says what stands around the list. */
export abstract class ListDialog<Row> extends Control {
	protected rows: readonly Row[] = [];
	/** Its place among the rows. */
	protected selected = 0;

	/** Of the window. The ids of its widgets begin with it. */
	protected abstract readonly id: string;
	/** The window closes after it. */
	protected abstract take(row: Row): void;

	override onAdd(): void {}

	isVisible(): boolean {
		return this._map !== undefined;
	}

	protected showList(described: ListWindow<Row>): void {
		const { title, above = [], below = [], takeText, leaveText } = described;
		const { id } = this;
		const { uiManager } = app.map;
		const [list, take, leave] = ['list', 'take', 'leave'].map((name) => `${id}-${name}`);
		const hasRows = this.rows.length > 0;
		const buttons: WidgetJSON[] = [{ id: leave, type: 'pushbutton', text: leaveText }];
		if (hasRows) buttons.push({ id: take, type: 'pushbutton', text: takeText, has_default: true });
		const widgets: WidgetJSON[] = [
			...above,
			...(hasRows ? [this.describeList(list, described)] : []),
			...below,
			{ id: '', type: 'buttonbox', layoutstyle: 'end', children: buttons },
		];

		const select = (row: number) => {
			this.selected = row;
			selectInModal(id, list, row);
		};
		const takeSelected = () => {
			this.take(this.rows[this.selected]);
			uiManager.closeModal(generateModalId(id));
			this.remove();
		};
		const end = () => this.remove();
		uiManager.showModal(
			uiManager._modalDialogJSON(id, title, true, widgets, hasRows ? list : leave),
			[
				{ id: list, type: 'select', func: (_type, _event, _list, row) => select(Number(row)) },
				{ id: list, type: 'activate', func: takeSelected },
				{ id: take, func: takeSelected },
				{ id: leave, func: end },
				{ id: DISMISSED, func: end },
			],
			leave,
		);
	}

	private describeList(id: string, { label, headers, textsOf, heightRows }: ListWindow<Row>): TreeViewJSON {
		return {
			id,
			type: 'treelistbox',
			aria: { label },
			heightRows,
			headers: headers.map((text) => ({ text, sortable: false })),
			entries: this.rows.map((row, place) => ({
				row: place,
				columns: textsOf(row).map((text) => ({ text })),
				selected: place === this.selected,
			})),
		};
	}
}
