/** Which cells a chart shows. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { PageObject } from '../objects/PageObject';
import { showCells } from '../sheet/charts';
import { readReference, writeReference } from '../sheet/formulas';
import type { SheetView } from '../sheet/SheetView';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

export class DataRangesDialog extends DialogWindow<SheetView> {
	constructor(
		view: SheetView,
		private readonly chart: PageObject,
		private written?: string,
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		const range = this.view.objectPage.rangeOf(this.chart.fields);
		const text = this.written ?? (range ? writeReference({ range }) : '');
		return dialogWith([cancel, ok], 'DataRangesDialog', 'Data Ranges', [
			{
				type: 'container',
				id: 'fields',
				children: [
					{ type: 'fixedtext', id: 'cells-label', text: 'Cells', labelFor: 'cells' },
					{ type: 'edit', id: 'cells', text, labelledBy: 'cells-label' },
				],
			},
		]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const { view, chart, written } = this;
		if (id === 'cells' && cmd === 'change') this.written = data;
		if (id !== 'ok' || chart.isGone || written === undefined) return;
		const { sheet, range } = readReference(written.trim()) ?? {};
		if (range && sheet === undefined) showCells(view, chart, range);
		// These are no cells of this sheet.
		else new DataRangesDialog(view, chart, written).open();
	}
}
