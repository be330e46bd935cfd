/** For the selected table, or the one with the caret. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function tableTab(): WidgetJSON[] {
	const { small, big } = commandItems('presentation');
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
		separator('table-insert'),
		group('table-select', _('Select'), stayingTip('ST'), [
			stacked(small('table-select-table', 'SelectTable', keyTip('ST')), [
				small('table-entire-row', 'EntireRow', keyTip('SR')),
				small('table-entire-column', 'EntireColumn', keyTip('SL')),
			]),
		]),
		separator('table-select'),
		group('table-merge', _('Merge'), stayingTip('MC'), [
			big('table-merge-cells', 'MergeCells', keyTip('MC')),
			big('table-split-cell', 'SplitCell', stayingTip('PC')),
		]),
		separator('table-merge'),
		group(
			'table-size',
			_('Size'),
			stayingTip('BR'),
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
		separator('table-size'),
		group('table-align', _('Align'), stayingTip('VT'), [
			stacked(
				small('table-cell-top', 'CellVertTop', keyTip('VT')),
				small('table-cell-center', 'CellVertCenter', keyTip('VC')),
				small('table-cell-bottom', 'CellVertBottom', keyTip('VB')),
			),
		]),
	];
}
