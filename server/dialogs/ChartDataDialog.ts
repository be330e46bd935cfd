/** The numbers behind a chart, to try out how tables are written in. There is no chart that shows them. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';
import { ListAnswers } from './ListAnswers';

const sales = [
	['Spring', '9.1', '3.2'],
	['Summer', '2.4', '8.8'],
	['Autumn', '3.1', '1.5'],
	['Winter', '4.3', '9.02'],
];

export class ChartDataDialog extends DialogWindow {
	private readonly table: TreeViewJSON = {
		type: 'treelistbox',
		id: 'chart-data',
		aria: { label: 'Data of the chart' },
		headers: [
			{ sortable: false },
			{ text: 'Categories', sortable: false },
			{ headerName: 'Tea', headerNameAriaLabel: 'Name of series 1', color: '116ade', sortable: false },
			{ headerName: 'Coffee', headerNameAriaLabel: 'Name of series 2', color: 'ca6f1e', sortable: false },
		],
		entries: sales.map((texts, row): TreeViewEntry => {
			const cells = texts.map((text) => ({ text, editable: true }));
			return { row, selected: row === 0, columns: [{ text: String(row + 1) }, ...cells] };
		}),
	};
	private readonly answers = new ListAnswers([this.table], this);

	protected override describe(): DialogContent {
		return dialogToClose('ChartDataDialog', 'Data Table', [this.table]);
	}

	override onEvent(event: WidgetEvent): void {
		this.answers.take(event);
	}
}
