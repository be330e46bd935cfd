/** Which cells a chart shows. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { PageObject } from '../objects/PageObject';
import { readReference, writeReference } from '../sheet/formulas/formulas';
import { showCells } from '../sheet/objects/charts';
import type { SheetView } from '../sheet/SheetView';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

/**
 * Lets somebody type the ranges of a chart as text and hands them to `showCells` on OK. If a part
 * can't be used, a new dialog opens with the same text, since this one has closed by then.
 */
export class DataRangesDialog extends DialogWindow<SheetView> {
	constructor(
		view: SheetView,
		private readonly chart: PageObject,
		private written?: string,
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		const ranges = this.view.objectPage.rangesOf(this.chart.fields);
		// Text from a failed attempt comes before the ranges of the chart, so nobody has to type
		// it again.
		const text = this.written ?? ranges.map((range) => writeReference({ range })).join(', ');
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
		// Without a change in the field there is nothing to apply.
		if (id !== 'ok' || chart.isGone || written === undefined) return;
		const named = written.split(/[,;]/).map((name) => readReference(name.trim()));
		// Parts that can't be read, or that name a sheet, drop out here. "A1:B2, Other.C3" has two
		// parts but gives at most one range, so the lengths differ and nothing is applied.
		const ranges = named.flatMap((cells) => (cells && cells.sheet === undefined ? cells.range : []));
		if (ranges.length === named.length) showCells(view, chart, ranges);
		// These are no cells of this sheet.
		else new DataRangesDialog(view, chart, written).open();
	}
}
