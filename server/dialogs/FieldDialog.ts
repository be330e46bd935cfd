/** Writes what the document knows of itself, or what the clock says, at the caret. It stays open for the next one. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { TextView } from '../text/TextView';
import { insertions } from '../text/writing/insertions';
import { close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';

/**
 * Offers a list of fields and runs the insert command of the chosen one on the text view. The
 * names serve as labels and as parts of the command names, so changing a word here also changes
 * which command is looked up. The server holds the choice, and inserting leaves the window open.
 */
const fields = ['Date', 'Time', 'Title', 'Author'];
const commands = new Map(insertions);

export class FieldDialog extends DialogWindow<TextView> {
	private chosen = 0;

	protected override describe(): DialogContent {
		const entries = fields.map(
			(text, row): TreeViewEntry => ({ row, text, columns: [{ text }], selected: row === this.chosen }),
		);
		const list: TreeViewJSON = {
			type: 'treelistbox',
			id: 'fields',
			role: 'listbox',
			aria: { label: 'Fields' },
			heightRows: fields.length,
			entries,
		};
		const insert = { id: 'insert', text: 'Insert', has_default: true };
		return dialogWith([close, insert], 'FieldDialog', 'Field', [list]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// Takes only rows that exist: "3" is an index of the list, while "4" or text that is no
		// number is not.
		if (id === 'fields' && Number(data) in fields) {
			this.chosen = Number(data);
			this.order({ control_id: id, action_type: 'select', position: data });
		}
		const isAnswer = (id === 'insert' && cmd === 'click') || (id === 'fields' && cmd === 'activate');
		// "Date" gives ".vyx:InsertDateField". Each name in `fields` needs such an entry in
		// `insertions`, otherwise the call throws.
		if (isAnswer) commands.get(`.vyx:Insert${fields[this.chosen]}Field`)!(this.view);
	}
}
