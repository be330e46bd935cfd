/** What can be put into a sheet. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { describeTableStyles } from '../../gallery/tableStyles/description';
import {
	bigAction,
	commandItems,
	designModeSwitch,
	group,
	separator,
	stacked,
	stayingTip,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function insertTab(): WidgetJSON[] {
	const { small, big, menu } = commandItems('spreadsheet');
	// With this, the picture and shapes menus fit one above the other as icons beside the big
	// chart button.
	const iconOnly = { noLabel: true };
	// The table styles and their options belong together, so no separator stands between them. The
	// link button runs hyperlinkdialog but takes its state from .vyx:HyperlinkDialog, which also
	// gives its label. PT and PI both begin with P, so P alone must stay unused on this tab. What
	// designModeSwitch returns is a list and has to be spread.
	return [
		bigAction('insert-sheet', _('Sheet'), keyTip('S'), { command: 'insertsheet' }),
		separator('insert-sheet'),
		describeTableStyles(),
		tableOptions(),
		separator('insert-table-options'),
		big('insert-pivot-table', 'DataDataPilotRun', stayingTip('PT'), { text: _('Pivot Table') }),
		separator('insert-pivot-table'),
		group(
			'insert-illustrations',
			_('Illustrations'),
			stayingTip('C'),
			[
				big('insert-chart', 'InsertObjectChart', stayingTip('C')),
				stacked(
					menu('insert-graphic:InsertImageMenu', 'InsertGraphic', stayingTip('PI'), iconOnly),
					menu('insert-shapes:InsertShapesMenu', 'BasicShapes', stayingTip('IH'), {
						...iconOnly,
						text: _('Shapes'),
					}),
				),
				stacked(
					small('insert-sparkline', 'InsertSparkline', stayingTip('L')),
					small('insert-draw-text', 'DrawText', keyTip('X')),
				),
			],
			{ icon: 'lc_drawchart.svg' },
		),
		separator('insert-illustrations'),
		bigAction('insert-hyperlink', _VYX('.vyx:HyperlinkDialog'), stayingTip('K'), {
			command: 'hyperlinkdialog',
			stateCommand: '.vyx:HyperlinkDialog',
		}),
		big('insert-comment', 'InsertAnnotation', stayingTip('M')),
		separator('insert-comment'),
		group(
			'insert-values',
			_('Values'),
			stayingTip('D'),
			[
				stacked(
					small('insert-date', 'InsertCurrentDate', keyTip('D')),
					small('insert-time', 'InsertCurrentTime', keyTip('E')),
				),
				big('insert-symbol', 'InsertSymbol', stayingTip('Y')),
			],
			{ icon: 'lc_datefield.svg' },
		),
		...designModeSwitch(),
	];
}

function tableOptions(): WidgetJSON {
	// The command makes the id as well: tableheaderrow gives insert-tableheaderrow. It is a plain
	// name without .vyx:, and stateValue is the string 'true' and not a boolean. With inlineLabel
	// the text stands beside the icon.
	const tableSwitch = (command: string, text: string, letters: string): WidgetJSON => ({
		id: `insert-${command}`,
		type: 'toolitem',
		command,
		text,
		inlineLabel: true,
		stateValue: 'true',
		accessibility: keyTip(letters),
	});
	// In toolboxes they would have no labels.
	const children = [
		tableSwitch('tableheaderrow', _('Header Row'), 'HR'),
		tableSwitch('tablebandedrows', _('Banded Rows'), 'BR'),
	];
	// The vertical container puts the two switches one above the other. The group's tip HR is that
	// of the first switch.
	return group('insert-table-options', _('Table Options'), stayingTip('HR'), [
		{ type: 'container', vertical: 'true', children },
	]);
}
