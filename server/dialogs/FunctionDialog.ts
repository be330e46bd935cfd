/** All functions, to be put into the cell. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { SheetView } from '../sheet/SheetView';
import { insertFunction } from '../sheet/writing/editing';
import { functionsFor } from '../sheet/writing/functionHints';
import { type DialogContent, DialogWindow } from './DialogWindow';

/**
 * Row numbers tie the parts together: `list` numbers the functions by their place, `onEvent` keeps
 * the number that comes back, and `insert` looks it up in the functions again. The order must
 * therefore be the same in both.
 */
export class FunctionDialog extends DialogWindow<SheetView> {
	/**
	 * A place in `functions`. It starts at the first row, so Insert works before anything has been
	 * selected.
	 */
	private chosen = 0;

	protected override describe(): DialogContent {
		return {
			type: 'dialog',
			dialogid: 'FunctionDialog',
			title: 'Function Wizard',
			hasClose: true,
			init_focus_id: 'functions',
			vertical: true,
			responses: [
				{ id: 'ok', response: -5 },
				{ id: 'cancel', response: -6 },
			],
			children: [
				this.list(),
				{
					type: 'buttonbox',
					id: 'answers',
					children: [
						{ type: 'pushbutton', id: 'cancel', text: '~Cancel' },
						{ type: 'pushbutton', id: 'ok', text: '~Insert', has_default: true },
					],
				},
			],
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// Selecting a row only notes it. Activating it notes it too, then closes the dialog and
		// inserts the function, so the number has to be stored first.
		const isOfList = id === 'functions' && (cmd === 'select' || cmd === 'activate');
		if (isOfList) this.chosen = Number.parseInt(data, 10);
		if (isOfList && cmd === 'activate') this.close();
		if ((isOfList && cmd === 'activate') || (id === 'ok' && cmd === 'click')) this.insert();
	}

	private get functions() {
		return functionsFor(this.view.language).own;
	}

	private list(): WidgetJSON {
		const entries = this.functions.map(({ signature, description }, row) => ({
			row,
			selected: row === this.chosen,
			columns: [{ text: signature }, { text: description }],
		}));
		const aria = { label: 'Functions' };
		return { type: 'treelistbox', id: 'functions', role: 'listbox', aria, heightRows: 12, entries };
	}

	private insert(): void {
		// The name is what stands before the bracket: "SUM(a; b)" would give "SUM". A place that
		// is not in the list, or NaN, gives undefined, and nothing is inserted.
		const value = this.functions[this.chosen]?.signature.split('(')[0];
		if (value) insertFunction(this.view, { FunctionName: { value } });
	}
}
