/** Opens from the arrow on a heading: the values below it, each with a box. Rows whose value isn't ticked go. */

import type { TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { Address } from '../sheet/cells/addresses';
import type { SheetView } from '../sheet/SheetView';
import { chooseValues } from '../sheet/tables/filterCommands';
import { Translator } from '../translation/Translator';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

/** More are scrolled. */
const MOST_ROWS = 12;

/**
 * Holds the ticks on the server until OK hands them to `chooseValues`. The sheet, the filter and
 * the column are remembered from the opening, and `heading` checks them against the present before
 * anything is applied.
 */
export class FilterWindow extends DialogWindow<SheetView> {
	private readonly sheet = this.view.sheet;
	private readonly filter = this.sheet.filter.current;
	/**
	 * An id and not an index, so the window still finds its column when others insert or delete
	 * columns before it.
	 */
	private readonly column: number;
	private readonly values;

	constructor(
		view: SheetView,
		private readonly at: Address,
	) {
		super(view);
		this.column = this.sheet.columns.idAt(at.column);
		this.values = this.sheet.filter.valuesBelow(at);
	}

	protected override describe(): DialogContent {
		const buttons = [
			{ type: 'pushbutton', id: 'all', text: 'All' },
			{ type: 'pushbutton', id: 'none', text: 'None' },
		];
		const children = [{ type: 'container', id: 'choices', children: buttons }, this.list()];
		// The order matters: what follows the spread replaces the title, the close button and the
		// type that `dialogWith` sets, and makes a popup at the cell out of a dialog.
		return {
			...dialogWith([cancel, ok], 'FilterWindow', '', children),
			title: undefined,
			hasClose: false,
			type: 'modalpopup',
			cancellable: true,
			popupParent: '_POPOVER_',
			posx: 0,
			posy: 0,
			cell: this.at,
			init_focus_id: 'check_list_box',
			aria: { label: 'AutoFilter' },
		};
	}

	private list(): TreeViewJSON {
		const empty = `(${Translator.say(this.view.language, 'empty')})`;
		const entries = this.values.map(({ text, isChosen }, row) => {
			// An empty value would be a box without words, so a translated "(empty)" stands in for
			// it on the page only; the value keeps its own text.
			const shown = text || empty;
			return { row, text: shown, columns: [{ text: shown }], state: isChosen };
		});
		return {
			type: 'treelistbox',
			id: 'check_list_box',
			aria: { label: 'AutoFilter' },
			heightRows: Math.min(entries.length, MOST_ROWS),
			entries,
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'check_list_box' && cmd === 'change') {
			const { row, value } = JSON.parse(data);
			// The row is the index in `values`, as `list` numbers them, so their order must not
			// change while the window is open.
			const changed = this.values[row];
			if (changed) changed.isChosen = value === true;
		} else if (cmd === 'click' && (id === 'all' || id === 'none')) {
			for (const value of this.values) value.isChosen = id === 'all';
			// Here the server has changed the boxes, so the page needs the list again. After a
			// single tick the page isn't sent anything.
			this.update(this.list());
		} else if (cmd === 'click' && id === 'ok') {
			// Without a heading, OK changes nothing.
			const heading = this.heading;
			if (heading) chooseValues(this.view, heading, this.values);
		}
	}

	/** Where it is now. Nothing when it has gone, or the filter has. */
	private get heading(): Address | undefined {
		const { sheet, filter, view } = this;
		const column = sheet.columns.indexOf(this.column);
		const { headings, current } = sheet.filter;
		// All must still hold: the sheet has a filter, it is the same one, the column exists, and
		// the view shows this sheet. The row is read from the present headings, so it follows them
		// if they have moved.
		const isThere = headings && current === filter && column !== undefined && view.sheet === sheet;
		return isThere ? { column, row: headings.first.row } : undefined;
	}

	/**
	 * The document may change under the open window. It stays as long as its heading can be found.
	 */
	override onDocumentChange(): void {
		if (!this.heading) this.close();
	}
}
