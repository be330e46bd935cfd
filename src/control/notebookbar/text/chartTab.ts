/** For a chart and its parts. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, separator, stacked } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Goes from the type of the chart through its data, titles, legend, grid and axes to its areas and
 * the 3D view. Related commands are mostly stacked in twos, the others stand alone as big buttons.
 * The list is the same on each call.
 */
export function chartTab(): WidgetJSON[] {
	// No document type is given, unlike in formTab, so nothing here names the kind of document
	// that holds the chart.
	const { small, big } = commandItems();
	return [
		big('chart-type', 'DiagramType', keyTip('CT')),
		separator('chart-type'),
		stacked(
			small('chart-data-ranges', 'DataRanges', keyTip('DR')),
			small('chart-diagram-data', 'DiagramData', keyTip('DD')),
		),
		separator('chart-data'),
		big('chart-format-selection', 'FormatSelection', keyTip('FS')),
		separator('chart-format'),
		stacked(
			small('chart-insert-titles', 'InsertMenuTitles', keyTip('TI')),
			small('chart-legend', 'Legend', keyTip('LG')),
		),
		big('chart-toggle-legend', 'ToggleLegend', keyTip('TL')),
		separator('chart-legend'),
		stacked(
			small('chart-toggle-grid-horizontal', 'ToggleGridHorizontal', keyTip('GH')),
			small('chart-toggle-grid-vertical', 'ToggleGridVertical', keyTip('GV')),
		),
		separator('chart-grid'),
		stacked(
			small('chart-diagram-axis-x', 'DiagramAxisX', keyTip('AX')),
			small('chart-diagram-axis-y', 'DiagramAxisY', keyTip('AY')),
		),
		separator('chart-axis'),
		stacked(
			small('chart-diagram-area', 'DiagramArea', keyTip('CA')),
			small('chart-diagram-wall', 'DiagramWall', keyTip('CW')),
		),
		separator('chart-area'),
		big('chart-view-3d', 'View3D', keyTip('V3')),
	];
}
