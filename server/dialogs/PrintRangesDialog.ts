/** Which cells of a sheet are printed: "A1:C9, E1:F9", or nothing for all. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { readReference, writeReference } from '../sheet/formulas/formulas';
import type { SheetView } from '../sheet/SheetView';
import { printOnly } from '../sheet/wholeSheets/pageCommands';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

export class PrintRangesDialog extends DialogWindow<SheetView> {
	/**
	 * The text starts with the ranges that the sheet has now, unless the caller hands over one
	 * that was typed before.
	 */
	constructor(
		view: SheetView,
		private written = view.sheet.pages.ranges.map((range) => writeReference({ range })).join(', '),
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		return dialogWith([cancel, ok], 'PrintRangesDialog', 'Print Ranges', [
			{
				type: 'container',
				id: 'fields',
				children: [
					{ type: 'fixedtext', id: 'cells-label', text: 'Cells', labelFor: 'cells' },
					{ type: 'edit', id: 'cells', text: this.written, labelledBy: 'cells-label' },
				],
			},
		]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const { view, written } = this;
		if (id === 'cells' && cmd === 'change') this.written = data;
		if (id !== 'ok') return;
		// Commas and semicolons both separate, and blank parts are dropped. An empty field
		// therefore gives no references and no ranges, the counts agree, and the limits are
		// lifted.
		const references = written.split(/[,;]/).filter((name) => name.trim());
		const ranges = references.flatMap((name) => {
			// What can't be read, or names a sheet, adds no range. So "A1:C9, ?" has two
			// references but one range, and the window opens again with the text as it was typed.
			const { sheet, range } = readReference(name.trim()) ?? {};
			return range && sheet === undefined ? range : [];
		});
		if (ranges.length === references.length) printOnly(view, ranges);
		// Some of these are no cells of this sheet.
		else new PrintRangesDialog(view, written).open();
	}
}
