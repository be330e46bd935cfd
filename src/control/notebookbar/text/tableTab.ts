/** For the table with the caret: its rows, columns and cells. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { rowsAndColumns, tableSize } from '../sharedGroups';

/**
 * Builds a new list at each call. In the groups written out here, the staying tip of a group
 * repeats the tip of its first button: ST opens Select and is also on its first button, and MC and
 * VT do the same. Change both together.
 */
export function tableTab(): WidgetJSON[] {
	// These builders are made for 'text', those of `everywhere` for no particular kind. The
	// methods have the same names, so a mix-up of the two is easily overlooked.
	const { small, big } = commandItems('text');
	const everywhere = commandItems();
	// An array given to `stacked` shares one place of the stack, and a bare item has its place
	// alone: Select passes two pairs, Align three single buttons.
	return [
		rowsAndColumns('text'),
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
		tableSize('text', 'OR'),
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
