/** For the table with the caret: its rows, columns and cells. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function tableTab(): WidgetJSON[] {
	const { small, big } = commandItems('text');
	const everywhere = commandItems();
	return [
		group('table-insert', _('Rows & Columns'), stayingTip('IB'), [
			stacked(
				[
					small('table-insert-rows-before', 'InsertRowsBefore', keyTip('IB')),
					small('table-insert-columns-before', 'InsertColumnsBefore', keyTip('IL')),
					small('table-delete-rows', 'DeleteRows', keyTip('DR')),
				],
				[
					small('table-insert-rows-after', 'InsertRowsAfter', keyTip('IA')),
					small('table-insert-columns-after', 'InsertColumnsAfter', keyTip('IR')),
					small('table-delete-columns', 'DeleteColumns', keyTip('DC')),
				],
			),
			small('table-delete-table', 'DeleteTable', keyTip('DT')),
		]),
		separator('table-deletetable'),
		group('table-select', _('Select'), stayingTip('ST'), [
			stacked(
				[
					everywhere.small('table-select-table', 'SelectTable', keyTip('ST')),
					small('table-entire-row', 'EntireRow', keyTip('SR')),
				],
				[
					small('table-entire-cell', 'EntireCell', keyTip('SC')),
					small('table-entire-column', 'EntireColumn', keyTip('SL')),
				],
			),
		]),
		separator('table-entirecolumn'),
		group('table-merge', _('Merge'), stayingTip('MC'), [
			everywhere.big('table-merge-cells', 'MergeCells', keyTip('MC')),
			stacked(
				everywhere.small('table-split-cell', 'SplitCell', stayingTip('PC')),
				small('table-split-table', 'SplitTable', stayingTip('PT')),
			),
		]),
		separator('table-splittable'),
		group(
			'table-size',
			_('Size'),
			stayingTip('OR'),
			[
				stacked(
					[
						small('table-optimal-row-height', 'SetOptimalRowHeight', keyTip('OR')),
						small('table-distribute-rows', 'DistributeRows', keyTip('BR')),
					],
					[
						small('table-optimal-column-width', 'SetOptimalColumnWidth', keyTip('OC')),
						small('table-distribute-columns', 'DistributeColumns', keyTip('BC')),
					],
				),
			],
			more('.vyx:TableDialog', stayingTip('TD')),
		),
		separator('table-distributecolumns'),
		group('table-align', _('Align'), stayingTip('VT'), [
			stacked(
				everywhere.small('table-cell-top', 'CellVertTop', keyTip('VT')),
				everywhere.small('table-cell-center', 'CellVertCenter', keyTip('VC')),
				everywhere.small('table-cell-bottom', 'CellVertBottom', keyTip('VB')),
			),
		]),
		separator('table-cellvertbottom'),
		big('table-protect', 'Protect', keyTip('X')),
	];
}
