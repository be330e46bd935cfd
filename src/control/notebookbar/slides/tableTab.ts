/** For the selected table, or the one with the caret. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { rowsAndColumns, tableSize } from '../sharedGroups';

/**
 * Joins two shared parts, rowsAndColumns and tableSize, with groups made here for selecting,
 * merging and vertical alignment. Nothing depends on the document or the selection, so each call
 * describes the same items.
 */
export function tableTab(): WidgetJSON[] {
	const { small, big } = commandItems('presentation');
	// Each group made here has the letters of its own first button: ST, MC and VT. Whoever changes
	// one of them should look at the other as well.
	return [
		rowsAndColumns('presentation'),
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
		tableSize('presentation', 'BR'),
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
